// The snowboard that the player rides down the slope.
#pragma once
#include <optional>

#include "engine/scene/component.h"

class Body;
class Character;

/// Lays a board flat on the snow while its rider stays upright.
class BoardOnSnow {
public:
    /// The board's rotation without the slope.
    quat level(const Object& board) const { return glm::inverse(slope_) * board.rotation(); }
    /// Tilts the board to the snow. `stands` is the rider's rotation on the board.
    void lay(Object& board, Character& rider, const quat& level, const quat& stands, float time);

private:
    quat slope_{1, 0, 0, 0};
};

/// Steers a board while somebody stands on it. It goes where the stick points, and coasts when the stick rests.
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
    vec3 lying_{0}, middle_{0};  ///< collider of the unused board
    float grip_ = 0;             ///< friction of the unused board, so that nobody kicks it down the slope
    std::optional<vec3> pace_;   ///< speed before a pause, while the game is paused
};

void rideBoard(Character& who, const ObjectRef& board);
/// Rides the lift to the top of the slope, with the snowboard.
Routine<> rideSkiLift(Character& who);
/// Rides the lift back down. Not used yet.
Routine<> rideSkiLiftDown(Character& who);
