// The straps of a satchel, fitted to the clothes of the person who wears it.
#pragma once
#include "engine/render/mesh.h"

class Character;

/// The mesh of straps for these clothes. They run from the top of the bag over both shoulders, and below the arms back
/// to it. They bend with the body, as the clothes do.
MeshRef strapsOver(const MeshRef& clothes);
/// Fits the straps of the satchel on a person's back to their clothes. Needed after they change clothes or body.
void fitStraps(Character& who);
