// The board that the player rides down the slope.
#pragma once
#include <optional>

#include "engine/scene/component.h"

class Body;
class Character;

/// Lays a board flat on the snow, while whoever rides it stays upright.
class BoardOnSnow {
public:
    /// How it is turned, apart from the slope.
    quat level(const Object& board) const { return glm::inverse(slope_) * board.rotation(); }
    /// `stands` is how the rider is turned on it.
    void lay(Object& board, Character& rider, const quat& level, const quat& stands, float time);

private:
    quat slope_{1, 0, 0, 0};
};

/// On a board as long as somebody stands on it: it goes where the stick points, and coasts when that rests.
class SkiBoard final : public Component {
public:
    Ref<Character> rider;
    void onCreate() override;
    void onDestroy() override;
    void onPhysicsStep() override;

private:
    bool rest(Body& body);
    void steer(Body& body, quat& level);
    BoardOnSnow snow_;
    vec3 lying_{0}, middle_{0};  ///< its shape, while nobody stands on it
    float grip_ = 0;             ///< ... and its friction: nobody kicks it down the slope when walking up to it
    std::optional<vec3> pace_;   ///< how fast it was, as long as it rests
};

void rideBoard(Character& who, const ObjectRef& board);
/// Up to the top of the mountain, with the board.
Routine<> rideSkiLift(Character& who);
/// Back to its foot, in the same way.
Routine<> rideSkiLiftDown(Character& who);
