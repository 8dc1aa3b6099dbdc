// Tells people where they are.
#pragma once
#include "engine/physics/physics.h"

class Character;
class Main;
class Main2;

/// On every person. Zones are recognised by their names.
class water final : public Component {
public:
    ObjectRef root;
    Ref<Character> cc;
    Ref<Main> main;
    Ref<Main2> main2;

    static constexpr uint32_t hears = seesZones;
    void onStart() override;
    void onTouch(const Touch& touch) override;
    void onTouchEnd(const Touch& touch) override;

private:
    bool isShut(const Object& zone) const;
    bool turnBack(const Touch& touch);
    void setPlace(Name zone, bool there);
    void enterPool(Name zone);
    void leavePool();
    void changeForBath();
    void stowRifle();
    void changeBack();
    Routine<> changeBackAshore();
    Routine<> takeRacket();
    Routine<> explainStand(int stand);  ///< to whoever stays behind it
    void putRacketAway();
    Routine<> bat();
    void startBatting();
    void stopBatting();
    void findPitcher();
    void sendFollowersToBuffet();
    bool isInBox_ = false;  ///< the player stands in the batter's box
};
