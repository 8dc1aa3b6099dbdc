// The suburb beside the town: a grid of streets and blocks of houses, different on every start.
//
//     "AutoCity": {"topx": 160, "topy": 265, "keepFree": [[x0, z0, x1, z1]]}      its north-western corner
#pragma once
#include <vector>

#include "engine/scene/component.h"

class AutoCity final : public Component {
public:
    int topx = -230, topy = 250;
    std::vector<vec4> keepFree;  ///< areas for the streets that come from the town
    ObjectRef pa;                ///< parent of all houses and streets

    void read(const Data& data) override;
    void onStart() override;

private:
    void mapRender();
    void putHouse(float x, float y);  ///< fills the block around this point
    void put(float x, float y, const char* model, vec3 turn);
    bool isFree(float x, float z, float radius) const;
    std::vector<vec2> offices_;  ///< office buildings of the current block
};
