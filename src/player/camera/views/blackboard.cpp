// The blackboard of the classroom or the window glass, while the player draws on it.
#include "core/main_manager.h"
#include "player/camera/view.h"

std::optional<Framing> blackboard(Shot&) {
    if (!Main::isBlackBoard) return {};
    const vec3 place = Main::isBlackBoard == 1 ? vec3(-86.6f, 6.129f, 25.27f) : vec3(-41, 1.7f, 15.2f);
    return Framing{
        .position = place, .rotation = euler(0, 90, 0), .playerSolid = 0};  // the head would hide the drawing
}
