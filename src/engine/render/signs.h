// Lettering of signs, blackboards and road markings: all of it in one picture, drawn when a text is first used.
#pragma once
#include <string>

#include "engine/render/mesh.h"

/// Adds a board with letters on it; `\n` begins a new line, and a board that is much taller than wide has its letters
/// one below the other. With `Surface::marking` only the letters are there: chalk, paint on the road.
void addSign(Mesh& mesh, vec3 middle, vec3 normal, float width, float height, const std::string& text, Paint paint);
