// The third-person camera in a fight: it shows the opponent or the target, not the player's back.
#pragma once
#include <functional>

#include "engine/scene/object.h"

class Character;

class FightView {
public:
    /// The room for the camera.
    struct Room {
        std::function<float(float)> back;  ///< metres that are free behind the player, for a heading of the view
        float usual;                       ///< metres without walls
        float halfWidth;                   ///< half the picture's width, in degrees
    };
    /// Once a frame, before the others are asked.
    void watch(const Character& player);
    /// True while the camera looks past the shoulder, along the barrel: also until a thrown knife or star has struck.
    bool takesAim() const { return takesAim_; }
    /// True while the camera looks past the shoulder for a racket or ball: with a crosshair, and while the ball flies.
    bool looksPast() const { return looksPast_; }
    /// How far to the right the camera looks past the shoulder, in metres: more if the target is near, as the player's
    /// back would hide it.
    float beside(const Character& player, vec3 right, float size, float back) const;
    /// How far the camera goes round the player to show both who fight, in degrees from the heading of the view.
    float stepAside(const Character& player, float heading, bool byHand, const Room& room);
    /// How far the view turns after an opponent who flies or runs out of the picture, in degrees. The player stays in
    /// it.
    float lookAfter(vec3 eye, float heading, float halfWidth);
    /// While a hand turns the view, it takes over the degrees of `stepAside`: answers how many in this frame.
    float handOver();
    /// After a fight that was shown from far round the player, the view stays there and takes over these degrees.
    float stay();
    /// True if the player fights with this person, who then doesn't thin out completely.
    bool isWith(const Character& who) const;

private:
    float badness(const Character& player, vec3 there, float heading, float back, const Room& room) const;
    float bestSide(const Character& player, float heading, const Room& room) const;

    bool takesAim_ = false, looksPast_ = false;
    ObjectRef sent_;                         ///< the weapon that the player aimed with
    double playedAt_ = -100;                 ///< when the player last held a racket or a ball
    double foughtAt_ = -100;                 ///< when the player last struck or aimed
    double struckAt_ = -100;                 ///< when the player last struck
    double sentAt_ = -100;                   ///< when the player last aimed
    bool strikes_ = false;                   ///< the player did in the last frame
    bool isTurned_ = false;                  ///< a hand has turned the view since the last blow began
    Ref<Character> opponent_;                ///< the person before the player, in this frame
    Ref<Character> met_;                     ///< the last person there
    float goal_ = 0, aside_ = 0, pace_ = 0;  ///< of `stepAside`: degrees, and degrees a second
    float looks_ = 0;                        ///< degrees of `lookAfter`
    long stepped_ = -1;                      ///< the last frame that called `stepAside`
};
