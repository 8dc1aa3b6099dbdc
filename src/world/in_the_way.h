// What is left where people walk: a vehicle, a cart, a barricade, a chair.
#pragma once
#include <vector>

#include "engine/scene/component.h"

/// People walk round it once it has stood there for a second, whether somebody sits in it or not, and no longer when it
/// is moved or picked up. Where that would leave no way, in a door or a gate, they get through as before.
class InTheWay final : public Component {
public:
    void onFrame() override;
    void onDestroy() override { open(); }
    float awayFrom(vec3 place) const;  ///< metres across the floor

private:
    void open();
    void close();

    std::vector<int> obstacles_;  ///< none where it leaves no way
    vec3 at_{1e9f};
    float turn_ = 0;
    double since_ = 0;  ///< when it came to stand there
    bool isSettled_ = false;
};
