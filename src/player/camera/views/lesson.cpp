// A lesson, from the player's own desk: blackboard and teacher are in the middle of the picture, below the panels.
#include "character/character.h"
#include "character/reaching.h"
#include "core/lessons.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "player/camera/view.h"
#include "world/seats.h"

namespace {
/// True if the player sits at the own desk while the class is taught.
bool isInLesson(const Character& player) {
    return player.main->isLessonHour() && player.isSitdown && player.myChair && whoHas(*player.myChair) == player.no &&
           isLessonOpen(player);
}

struct Lesson {
    bool isOn = false;
    float seesSelf = 0;  ///< 0..1: the player is only drawn when the view looks down; ears and hats hide nothing then

    std::optional<Framing> operator()(Shot& now) {
        const Character& player = now.player;
        const bool wasOn = std::exchange(isOn, isInLesson(player) && Main::vr == Main::usualView);
        if (!isOn) return {};
        if (!wasOn) {
            const ObjectRef teacher = find("/School/ClassRoom/Teacher"), seat = player.myChair;
            now.look.horizontalAngle = teacher ? yawOf(teacher->position() - seat->position()) : seat->angles().y;
            now.look.verticalAngle = usualTilt;
            seesSelf = 0;
        }
        constexpr float looksDown = 4, rate = 6;  // degrees; a second
        seesSelf = moveTowards(seesSelf, now.look.verticalAngle > usualTilt + looksDown, rate * frameTime);
        const quat heading = yaw(now.look.horizontalAngle);
        return Framing{.position = glideEye(facePoint(player), heading * vec3(0, 0.5f, -0.6f)),
                       .rotation = heading * euler(now.look.verticalAngle - usualTilt, 0, 0),
                       .fieldOfView = 52,
                       .playerSolid = seesSelf,
                       .keepsHeading = true};
    }
};
}  // namespace

CameraView lesson() { return Lesson(); }
