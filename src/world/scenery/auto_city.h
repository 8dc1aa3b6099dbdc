// The suburb beside the town: streets on a grid, and blocks filled with houses, other ones on every start.
//
//     "AutoCity": {"topx": 160, "topy": 265, "keepFree": [[x0, z0, x1, z1]]}      its north-western corner
#pragma once
#include <vector>

#include "engine/scene/component.h"

class AutoCity final : public Component {
public:
    int topx = -230, topy = 250;
    std::vector<vec4> keepFree;  ///< where the streets of the town come in
    ObjectRef pa;                ///< everything hangs below it

    void read(const Data& data) override;
    void onStart() override;

private:
    void mapRender();
    void putHouse(float x, float y);  ///< fills the block around x and z
    void put(float x, float y, const char* model, vec3 turn);
    bool isFree(float x, float z, float radius) const;
    std::vector<vec2> offices_;  ///< of the block being filled
};
