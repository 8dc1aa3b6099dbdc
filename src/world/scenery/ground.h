// The ground of the world: one level surface, divided into areas of grass, paving, sand and streets. Later areas
// replace earlier ones, so that no two faces overlap and flicker.
//
//     "Ground": {
//         "kinds": {"grass": {"colour": "grass", "surface": "grass"}, ...},
//         "areas": [{"name": "campus", "kind": "grass", "rect": [x0, z0, x1, z1]}, ...],
//         "roads": {"width": 7.6, "pavement": 3, "lines": [[[x, z], [x, z]], ...], "crossings": [[x, z], ...]},
//         "squares": [...],                            areas that lie over the pavement at the end of a road
//         "holes": [[x0, z0, x1, z1], ...],            for pools and ponds
//         "floors": [[x0, z0, x1, z1], ...]}           solid, but not drawn: the floors of buildings lie there
#pragma once
#include "engine/scene/component.h"

enum class Surface : uint8_t;

class Ground final : public Component {
public:
    void read(const Data& data) override;
    /// The surface of open ground; boards inside buildings.
    static Surface surfaceAt(vec3 place);
};
