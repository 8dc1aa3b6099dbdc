// Meshes written as data: a list of shapes, in metres. Detail such as bricks, panes, planks and leaves is painted by
// the surfaces, so that a wall with forty windows is one board.
//
//     "shapes": [{"box": [1.2, 0.7, 0.6], "at": [0, 0, 0], "turn": 90, "colour": "wood", "surface": "boards"}, ...]
//
//     "box": [width, height, depth]     "at" is the middle of its underside; "top": "white" gives its upper face
//                                       another colour, "topSurface" another surface
//     "bar": [[x, y, z], [x, y, z]]     round, from one point to the other; "radius": 0.04 or [0.05, 0.02],
//                                       "closed": true
//     "ball": 0.5 or [0.5, 0.4, 0.5]    radii; "at" is its middle
//     "disc": 0.4                       a round plate that looks along "facing", up if not said
//     "lathe": [[height, radius], ...]  turned about the upright axis, from below; "at" is its foot
//     "board": [width, height]          a rectangle that looks along "facing", towards -z if not said; "at" is its
//                                       middle
//     "quad": [a, b, c, d]              four corners, anticlockwise from the lower left as seen from outside
//     "ground": [x0, z0, x1, z1]        flat, looking up
//     "wall": [[x, z], [x, z], ...]     upright along a line, "height": 2.4, "thick": 0.2; it has both sides
//     "crown": [x, y, z]                leaves of a tree or a hedge: radii; "cards": 40, "shade": a second colour
//     "sign": [width, height]           a board with letters on it: "text": "Bakery"; "facing" as for a board
//     "mesh": "desk"                    another builder's mesh
//
// All of them take "at", "turn" (degrees, or [x, y, z]), "colour" (a name of palette.json or six digits), "surface"
// (plain when not said; the names stand in mesh.h), and "repeat": {"count": 5, "step": [1, 0, 0]}; "sides" for what is
// round.
#pragma once
#include "engine/render/mesh.h"

class Data;

/// Adds the shapes of a list. Unknown words are reported with file and line.
void addShapes(Mesh& mesh, const Data& list);
/// Adds leaves on an ellipsoid: light above, darker below, each sprig turned its own way.
void addCrown(Mesh& mesh, vec3 radii, int cards, Paint light, Paint shade);
/// Finds a surface by its name. False if there is none.
bool surfaceNamed(std::string_view name, Surface& surface);
/// Reads the name of a surface. An unknown one is reported, and `otherwise` is returned.
Surface readSurface(const Data& data, Surface otherwise = Surface::plain);
