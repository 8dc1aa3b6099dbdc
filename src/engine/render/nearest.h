#pragma once
#include "engine/render/mesh.h"

/// The point on the faces of a mesh that is nearest to `point`: where a hand takes hold. Leaves don't count.
vec3 nearestOn(const Mesh& mesh, vec3 point);
