// The straps of a satchel, cut to what its wearer has on.
#pragma once
#include "engine/render/mesh.h"

class Character;

/// From the top of the bag over both shoulders, and back to it below the arms. They bend with the body like its
/// clothes.
MeshRef strapsOver(const MeshRef& clothes);
/// Whoever has a satchel on the back, in other clothes or a new body, has it on properly.
void fitStraps(Character& who);
