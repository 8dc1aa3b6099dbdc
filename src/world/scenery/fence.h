// Fences, walls, hedges and nets along a line, with openings where there are gates.
//
//     "Fence": {"kind": "school", "line": [[x, z], [x, z], ...], "gates": [{"at": [x, z], "width": 8}]}
//
// Kinds: school (bricks below, iron above), rail (white posts), iron, hedge, net (high posts and wires), boards.
#pragma once
#include "engine/scene/component.h"

class Fence final : public Component {
public:
    float opaque = 0;  ///< height in metres below which nobody sees through
    void read(const Data& data) override;
};
