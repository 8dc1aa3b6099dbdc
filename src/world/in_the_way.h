// Movable things that stand where people walk: vehicles, carts, barricades, chairs.
#pragma once
#include <vector>

#include "engine/scene/component.h"

/// Makes paths avoid the thing once it has stood still for a second, and no longer when it moves or is picked up. It
/// doesn't matter whether somebody sits in it. Where that would close the only way, such as a door or a gate, paths
/// ignore the thing.
class InTheWay final : public Component {
public:
    void onFrame() override;
    void onDestroy() override { open(); }
    float awayFrom(vec3 place) const;  ///< horizontal distance in metres

private:
    void open();
    void close();

    std::vector<int> obstacles_;  ///< in the navigation mesh; none where they would close the only way
    vec3 at_{1e9f};
    float turn_ = 0;
    double since_ = 0;  ///< time at which it stopped moving
    bool isSettled_ = false;
};
