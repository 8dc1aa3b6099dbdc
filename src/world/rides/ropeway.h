// The cars of the ropeway, up the mountain and down again.
#pragma once
#include <array>
#include <vector>

#include "engine/scene/component.h"
#include "world/landmarks.h"

class Main;

/// A car that goes round four landmarks for ever. In the valley it takes six who wait, and at the top it lets them out.
class lift final : public Component {
public:
    int no = 0;                        ///< whom it carries bears this number; gondolas have 0 to 11
    static constexpr float reach = 5;  ///< metres; whoever waits farther from it isn't taken
    static constexpr std::array cross{mark::ropewayValley, mark::ropewayTop, mark::ropewayReturnTop,
                                      mark::ropewayReturnValley};
    int next = 1;  ///< the landmark ahead, as its place in `cross`
    float speed = 7;
    void onStart() override;
    void onFrame() override;
    void read(const Data& data) override;

private:
    void takeWaiting();
    void letOut();
    void moveGates();
    Ref<Main> main_;
    ObjectRef gates_;                ///< of the station at the top
    std::vector<ObjectRef> opened_;  ///< by this car
};
