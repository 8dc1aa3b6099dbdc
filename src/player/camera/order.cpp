// All views of the player's camera, in the order in which they are asked: the first that answers has the picture.
// To add one, write a file in views/, then declare and list it here. A view without a memory is a function, as `phone`.
// One with a memory is made by a function, as `talk()`.
#include "player/camera/view.h"

std::optional<Framing> blackboard(Shot&), photoBooth(Shot&), outfits(Shot&), phone(Shot&), miniGame(Shot&),
    selfie(Shot&), scope(Shot&), firstPerson(Shot&), withoutDistance(Shot&);
CameraView gameOver(), talk(), crane(), lesson(), thirdPerson();

namespace {
/// Not a view: turns with the sticks and comes along with the player, for all views below.
std::optional<Framing> followPlayer(Shot& now) {
    const FollowTarget::Wish wish = now.target.wish(now.player, now.fight, now.camera.object().right());
    now.target.rideAlong(now.player, now.look);
    now.look.turn(now.player, wish.speed);
    now.turn.goBeside(now);
    now.turn.findRoom(now);
    now.target.follow(now.player, wish, now.look);
    return {};
}

/// Not a view: finds the place without walls, for all views below.
std::optional<Framing> placeFreely(Shot& now) {
    now.desired.update(now);
    return {};
}
}  // namespace

// clang-format off
std::vector<CameraView> cameraViews() {
    return {
        blackboard,
        photoBooth,
        followPlayer,
        gameOver(),
        outfits,
        talk(),
        placeFreely,
        phone,
        miniGame,
        selfie,
        scope,
        firstPerson,
        crane(),
        withoutDistance,
        lesson(),
        thirdPerson(),
    };
}
// clang-format on
