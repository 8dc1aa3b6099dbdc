// What the eye behind the player does in a fight: it shows whom the player strikes or aims at, not the player's back.
#pragma once
#include <functional>

#include "engine/scene/object.h"

class Character;

class FightView {
public:
    /// Once a frame, before the others are asked.
    void watch(const Character& player);
    /// Does the eye look past the shoulder, along the barrel? Until what was thrown has struck, too.
    bool takesAim() const { return takesAim_; }
    /// The same with a racket or a ball: only the crosshair asks for it, and the ball on its way.
    bool looksPast() const { return looksPast_; }
    /// Degrees by which it goes round the player, so that both who fight are seen: softly there, and softly back. From
    /// the heading that the view has; and it is asked which of them have room.
    float stepAside(const Character& player, float heading, bool byHand, const std::function<bool(float)>& hasRoom);
    /// A hand that turns the view keeps what it sees: degrees that are its own from now on.
    float handOver();
    /// How much the eye sees of the player, 0..1: less while that hides the other one, and nothing else helps.
    float solid(const Character& player, vec3 eye);
    float solid() const { return solid_; }

private:
    bool takesAim_ = false, looksPast_ = false;
    ObjectRef sent_;                         ///< what was held for it
    double playedAt_ = -100;                 ///< when the player last held a racket or a ball
    double foughtAt_ = -100;                 ///< when the player last struck or aimed
    double struckAt_ = -100;                 ///< and last struck
    double sentAt_ = -100;                   ///< and last had something to throw or shoot with
    Ref<Character> opponent_;                ///< before the player, in this frame
    Ref<Character> met_;                     ///< the last one there
    bool mayMeetAnybody_ = false;            ///< something was aimed or flew last, not a fist or a foot
    float goal_ = 0, aside_ = 0, pace_ = 0;  ///< see `stepAside`: degrees, and degrees a second
    long stepped_ = -1;                      ///< the last frame that asked for that
    float solid_ = 1;
};
