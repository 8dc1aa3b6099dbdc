// What the eye behind the player does in a fight: it shows whom the player strikes or aims at, not the player's back.
#pragma once
#include <functional>

#include "engine/scene/object.h"

class Character;

class FightView {
public:
    /// What there is for the eye.
    struct Room {
        std::function<float(float)> back;  ///< metres from the player to the eye, for each heading of the view
        float usual, halfWidth;            ///< as many as it would like; and degrees of the picture
    };
    /// Once a frame, before the others are asked.
    void watch(const Character& player);
    /// Does the eye look past the shoulder, along the barrel? Until what was thrown has struck, too.
    bool takesAim() const { return takesAim_; }
    /// Does it look past the shoulder for a racket or a ball? Only the crosshair asks for it, and the ball on its way.
    bool looksPast() const { return looksPast_; }
    /// Metres to the right from where the eye looks past the shoulder, so far back: more before a wall, where the own
    /// back would hide what is aimed at.
    float beside(const Character& player, vec3 right, float size, float back) const;
    /// Degrees by which it goes round the player, so that both who fight are seen: softly there, and softly back. From
    /// the heading that the view has.
    float stepAside(const Character& player, float heading, bool byHand, const Room& room);
    /// Degrees that it looks farther aside, at whoever flies or runs out of the picture: the player stays in it.
    float lookAfter(vec3 eye, float heading, float halfWidth);
    /// A hand that turns the view keeps what it sees: degrees that are its own from now on.
    float handOver();
    /// After a fight that was seen from far round the player it doesn't swing back to where one saw less: the degrees
    /// that are the view's own from now on.
    float stay();
    /// Is the player in a fight with them? Who is struck isn't thin air.
    bool isWith(const Character& who) const;
    /// How much the eye sees of the player, 0..1: less while that hides the other one, and nothing else helps.
    float solid(const Character& player, vec3 eye);
    float solid() const { return solid_; }

private:
    float badness(const Character& player, vec3 there, float heading, float back, const Room& room) const;
    float bestSide(const Character& player, float heading, const Room& room) const;

    bool takesAim_ = false, looksPast_ = false;
    ObjectRef sent_;                         ///< what was held for it
    double playedAt_ = -100;                 ///< when the player last held a racket or a ball
    double foughtAt_ = -100;                 ///< when the player last struck or aimed
    double struckAt_ = -100;                 ///< and last struck
    double sentAt_ = -100;                   ///< and last had something to throw or shoot with
    bool strikes_ = false;                   ///< in the last frame
    bool isTurned_ = false;                  ///< by hand, since the last blow began
    Ref<Character> opponent_;                ///< before the player, in this frame
    Ref<Character> met_;                     ///< the last one there
    float goal_ = 0, aside_ = 0, pace_ = 0;  ///< see `stepAside`: degrees, and degrees a second
    float looks_ = 0;                        ///< see `lookAfter`
    long stepped_ = -1;                      ///< the last frame that asked for that
    float solid_ = 1;
};
