// The cabins of the ropeway.
#pragma once
#include <array>
#include <vector>

#include "engine/scene/component.h"
#include "world/landmarks.h"

class Main;

/// A cabin that goes round four landmarks for ever. In the valley it takes up to six waiting people, and at the top it
/// lets them out.
class lift final : public Component {
public:
    int no = 0;                        ///< its number, noted by its passengers; the Ferris wheel's cabins have 0 to 11
    static constexpr float reach = 5;  ///< metres; people farther away aren't taken
    static constexpr std::array cross{mark::ropewayValley, mark::ropewayTop, mark::ropewayReturnTop,
                                      mark::ropewayReturnValley};
    int next = 1;  ///< index in `cross` of the next landmark
    float speed = 7;
    void onStart() override;
    void onFrame() override;
    void read(const Data& data) override;

private:
    void takeWaiting();
    void letOut();
    void moveGates();
    Ref<Main> main_;
    ObjectRef gates_;                ///< gates of the top station
    std::vector<ObjectRef> opened_;  ///< the gates that this cabin has opened
};
