/*
 * Keeps a camera behind one person's head and lets the sticks turn it. `onStart` finds "/Target"
 * and sets a first pose; the rest happens in `onLateFrame`, once `findWhom` has a head. The
 * sticks, walking and `lookAbout` turn the target, `offset` derives the camera's place from the
 * target's axes, and `focus` shortens that offset while the view is blocked. The camera glides
 * towards the result, so `isBlocked` tests the place that it reached in the frame before.
 */
#include "player/camera/follow_camera.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/files/data.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/joystick.h"

namespace {
ComponentType<FPScamera> type("FPScamera");

constexpr float lowest = -20, highest = 70;  ///< limits of the pitch in degrees, as those of the player's camera
constexpr float hips = 0.85f;                ///< lowest place in metres over the feet: it shows nobody from below
constexpr vec3 up{0, 1, 0};
}  // namespace

void FPScamera::read(const Data& data) {
    targetNo = data.whole("follows", targetNo);
    cameraZ = data.number("distance", cameraZ);
}

void FPScamera::onStart() {
    main = gameManager();
    target = find("/Target");
    if (!target) return;
    target->setRotation(euler(tilt, target->angles().y, 0));
    object().setPose(target->position() + offset(), target->rotation());
    // In the top menu this pose stays, as `onLateFrame` returns early there.
    if (main && Main::isTopMenu) object().setPose({-70.75f, 1.61f, 22.95f}, euler(10, 110, 0));
}

/// Looks for the person's head until the cast is there.
bool FPScamera::findWhom() {
    // While `head` is set nobody is looked up again, so a later change of `targetNo` has no
    // effect.
    if (head) return true;
    if (main) {
        who = person(targetNo);
        followed = who ? ObjectRef(who->object()) : nullptr;
    } else {
        followed = find("f02_h_ragdoll");
    }
    head = followed ? followed->findContaining("Head") : nullptr;
    return false;  // from the next frame on
}

vec3 FPScamera::offset() const {
    return target->up() * cameraY + target->right() * cameraX - target->forward() * cameraZ;
}

void FPScamera::choosePlace(bool walks) {
    if (Main::isGunUse) {
        cameraX = 0.5f, cameraY = 0.1f, cameraZ = walks ? 1.6f : 2;
        if (walks) alpha *= 3;
    } else {
        cameraX = 0, cameraY = -0.4f;
        // With a running game this replaces the distance from `read` in each frame without a gun.
        if (main) cameraZ = main->cameraDistance;
    }
}

void FPScamera::turn(vec2 stick) {
    if (stick == vec2(0)) return;
    rest = 5;
    alpha *= 3;
    // The pitch goes on from `tilt`, not from the target's angles, which `lookAbout` and walking
    // blend towards the person's rotation.
    tilt = std::clamp(tilt - stick.y, lowest, highest);
    target->setRotation(euler(tilt, target->angles().y + stick.x * (Main::isGunUse ? 2.5f : 4.f), 0));
}

bool FPScamera::isBlocked() const {
    return !(who && who->inWater) && lineBlocked(target->position(), object().position());
}

/// Turns over one shoulder of a walking person, or into the player's face after the autopilot has brought them
/// somewhere.
void FPScamera::lookAbout(bool rests) {
    if (!who || !rests) return;
    const float side = toTheRight ? 1 : -1;
    auto turnTo = [&](float degrees) {
        target->setRotation(blend(target->rotation(), followed->rotation() * yaw(degrees), frameTime));
    };
    // With a goal but without the autopilot the view stays as it is.
    if (!who->isGoal)
        turnTo(20 * side);
    else if (Main::Auto)
        turnTo(-160 * side);
}

void FPScamera::onLateFrame() {
    if (!target || (main && Main::isTopMenu) || !findWhom()) return;
    vec2 left(input::axis("left x"), input::axis("left y")), right(input::axis("right x"), input::axis("right y"));
    if (main) {
        left = {main->joystickLx(), main->joystickLy()}, right = {main->joystickRx(), main->joystickRy()};
        if (main->_joystickR)
            for (int i = 0; i < 2; i++)
                if (right[i] == 0) right[i] = main->_joystickR->Position[i];
    }
    const bool walks = left != vec2(0);
    choosePlace(walks);
    turn(right);
    // A held stick triples this each frame and so keeps it at 1; at rest it loses 8% a frame and
    // is down to 0.001 after about 83 frames. It must stay above 0, or tripling could not raise it
    // again.
    alpha = std::clamp(alpha, 0.001f, 1.f);
    rest -= frameTime;
    if (isBlocked()) {
        constexpr int longEnough = 50;
        // At `alpha` 1 the distance shrinks from the whole to a fifth in about eight frames; at
        // 0.001 it hardly changes.
        focus -= alpha * 0.1f;
        if (++blocked == longEnough) {
            blocked = 0;
            toTheRight = !toTheRight;
        }
    } else {
        focus += alpha * 0.1f;
        lookAbout(rest <= 0 && !walks && right == vec2(0));
    }
    alpha *= 0.92f;
    focus = std::clamp(focus, 0.2f, 1.f);

    target->setPosition(head->position() + 0.05f * up);
    if (walks) target->setRotation(blend(target->rotation(), followed->rotation() * yaw(-15), frameTime * 0.6f));
    vec3 eye = target->position() + offset() * focus;
    // With feet at 0 and the target at 1.65 the eye stays above 0.85; if the person lies with the
    // target at 0.35, that is the limit.
    eye.y = std::max(eye.y, std::min(target->position().y, followed->position().y + hips));
    object().setPose(blend(object().position(), eye, frameTime * speed),
                     blend(object().rotation(), target->rotation(), frameTime * speed));
}

/// Backs away from a head that it touches.
void FPScamera::onTouch(const Touch& touch) {
    // The sum may exceed 1 here; the next `onLateFrame` limits it before use.
    if (touch.otherObject && touch.otherObject->name() == "Head") focus += alpha * 0.2f;
}
