#pragma once
#include "engine/render/mesh.h"

/// The point of its faces, not of its leaves, that is nearest to another: where a hand takes hold.
vec3 nearestOn(const Mesh& mesh, vec3 point);
