#include "player/camera/look_input.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "player/joystick.h"
#include "player/steering.h"
#include "world/rides/rides.h"

namespace {
/// Where the left stick points, in degrees.
float leftStickOf(const Character& player) { return glm::degrees(std::atan2(player.ax, player.ay)); }

bool hasOutsideView(const Main& main) { return !main.env1.Fps && Main::vr != Main::gogglesView; }

/// Degrees by which the mouse drags the view, however fast it is.
vec2 mouse(const Main& main) {
    constexpr float wholeScreen = 150;
    vec2 moved(0);
    for (const input::Finger& finger : input::fingers())
        if (!finger.onWidget) moved += finger.moved;
    return vec2(moved.x, -moved.y) * (wholeScreen * main.env1.cameraSpeed / screen::size().x);
}
}  // namespace

bool LookInput::usesSticks(const Character& player) const {
    return looksRound() || player.main->joystickLx() != 0 || player.main->joystickLy() != 0;
}

/// Turns the view to the player's back. Behind a vehicle it stays, unless the player looks back to turn round.
void LookInput::turnBehind(const Character& player) {
    const float away = angleBetween(horizontalAngle, player.object().angles().y);
    if (!isDriving(player)) {
        if (std::abs(away) >= 30 && std::abs(away) <= 150) horizontalAngle += std::copysign(50 * frameTime, away);
        return;
    }
    if (std::abs(away) < 5) comesRound_ = false;
    const float rate = comesRound_ ? 3 : 1.5f, most = comesRound_ ? 130 : 70;
    if (comesRound_ || (player.speed > 0 && std::abs(away) < 150))
        horizontalAngle += std::clamp(rate * away, -most, most) * frameTime;
}

void LookInput::keepAhead(const Character& player) {
    if (!keepsAhead) keepsAhead = horizontalAngle, pushed_ = leftStickOf(player);
}

/// Forgets `keepsAhead` when the left stick points elsewhere, or when a hand turns the view of somebody on foot.
void LookInput::forgetAhead(const Character& player) {
    constexpr float otherWay = 30;
    const bool isKept = pushesStick(player) && std::abs(angleBetween(pushed_, leftStickOf(player))) <= otherWay &&
                        (isDriving(player) || !looksRound()) && hasOutsideView(*player.main);
    if (!isKept) keepsAhead.reset();
}

/// Drivers who come towards the camera don't see what lies ahead. After a moment the camera swings to their back.
void LookInput::comeRound(const Character& driver) {
    constexpr float patience = 0.4f, back = 150;
    if (!isDriving(driver) || looksRound()) comesRound_ = false;
    const float away = angleBetween(horizontalAngle, driver.object().angles().y);
    const bool isBlind = isDriving(driver) && pushesStick(driver) && hasOutsideView(*driver.main) && !keepsAhead &&
                         !looksRound() && std::abs(away) > back && std::abs(leftStickOf(driver)) > back;
    blind_ = isBlind ? blind_ + frameTime : 0;
    if (blind_ < patience) return;
    keepAhead(driver);
    comesRound_ = true;
}

void LookInput::turn(const Character& player, float speed) {
    const Main& main = *player.main;
    stick = {main.joystickRx(), main.joystickRy()};
    if (main._joystickR) {
        if (stick.x == 0) stick.x = main._joystickR->Position.x;
        if (stick.y == 0) stick.y = main._joystickR->Position.y;
    }
    // A stick held at its rim turns faster and faster: a glance is exact, and looking back takes a second.
    const bool isHeld = std::abs(stick.x) > 0.95f && !Main::isGunUse;
    haste_ = isHeld ? moveTowards(haste_, 1, 1.5f * frameTime) : 0;
    stick.x *= 1 + haste_;
    if (!input::playsOnScreen()) stick += mouse(main) / (frameTime * speed);
    forgetAhead(player);
    comeRound(player);
    if ((main.env1.autoCam || isDriving(player)) && !looksRound() && !main.inBatterBox) turnBehind(player);
    if (Main::vr == Main::usualView || Main::vr == Main::splitView) {
        horizontalAngle += stick.x * frameTime * speed * 1.2f;
        verticalAngle += (main.selfieMode ? stick.y : -stick.y) * frameTime * speed;
        verticalAngle = std::clamp(verticalAngle, player.isCrouch ? 0.f : -20.f, 70.f);
    }
    if (main.cameraEffect != 0) horizontalAngle += frameTime * main.cameraEffectRotateSpeed;
    horizontalAngle = std::fmod(horizontalAngle + 360, 360.f);
}
