// The player's aim: a ray from the hand or the barrel, an aiming line, and two crosshairs on the screen.
#include "character/character.h"
#include "combat/deeds.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/screen.h"
#include "engine/ui/widget.h"
#include "items/kinds.h"
#include "ui/phone.h"

namespace {
constexpr uint32_t aimed = seesStandard | seesPeople;

/// Places a crosshair over a point of the world.
void point(const Ref<Picture>& crosshair, const Camera& camera, vec3 at) {
    Ref<Widget> widget = crosshair->object().get<Widget>();
    vec4 now = widget ? widget->rectangle() : vec4(0);
    if (!widget || now.z <= now.x || widget->extent.x <= 0) return;
    vec3 seen = camera.toScreen(at);
    float unit = (now.z - now.x) / widget->extent.x;
    vec2 by = vec2(seen.x, screen::size().y - seen.y) - vec2(now.x + now.z, now.y + now.w) / 2.f;
    widget->object().setLocalPosition(widget->object().localPosition() + vec3(by / unit, 0));
}

/// Shows or hides a crosshair. The autopilot never shows one.
void show(const Ref<Picture>& crosshair, bool on) {
    on = on && !Main::Auto;
    if (crosshair && crosshair->enabled() != on) crosshair->setEnabled(on);
}

bool isThrown(const ObjectRef& thing) {
    return isCalled(thing, {"vball", "sball", "Racket", "bball", "ThrowingKnife", "bow", "Wand", "suriken"});
}

/// The person under the crosshair. The barrel is beside the camera, so a shot straight ahead could miss them and hit
/// the wall behind.
Hit coveredBy(vec3 crosshair, const Character& shooter, vec3 from) {
    const vec3 eye = shooter.mainCamera->object().position(), way = normalized(crosshair - eye);
    // Skips people beside the shooter.
    const float start = glm::dot(from - eye, way), length = glm::distance(eye, crosshair);
    if (start >= length) return {};
    const Hit met = castRay(eye + way * glm::max(start, 0.f), way, length - glm::max(start, 0.f), aimed);
    const Ref<Character> who = met ? met.object->getAbove<Character>() : nullptr;
    return who && who.get() != &shooter ? met : Hit();
}
}  // namespace

void Character::gunLine(vec3 p1, vec3 p2) {
    if (!LR) return;
    LR->points = {p1, p2};
    if (bool shown = p1 != p2 && !Main::Auto; LR->enabled() != shown) LR->setEnabled(shown);
}

void Character::aim() {
    const bool throws = isThrown(holdItem) && !isMobile, flies = isMobile && Main::isGunUse;
    const bool photographs = main->inPrecra || isCameraUp(*main);
    if ((!gunfire && !throws) || !gunTarget || !mainCamera || isDead || Main::isGameOver || photographs ||
        (!throws && !Main::isGunUse)) {
        show(crosshair, false);
        show(crosshair2, false);
        return gunLine(vec3(0), vec3(0));
    }
    vec3 look = flies ? gunfire->forward() : mainCamera->object().forward();
    const float high = (isSitdown || isCrouch ? 0.4f : 1.f) * sizeOf(*this);
    vec3 from = throws ? object().position() + vec3(0, high, 0) : gunfire->position();
    bool loaded = throws || flies || reload >= 1;

    float facing = glm::dot(object().forward(), mainCamera->object().forward());
    if (!flies && facing < (throws ? 0 : 0.1f)) {  // the camera shows the player's face
        show(crosshair, false);
        show(crosshair2, false);
        gunTarget->setPosition(from + (throws ? object().forward() : gunfire->forward()) * 20.f);
        return throws || !loaded ? gunLine(vec3(0), vec3(0)) : gunLine(from, gunTarget->position());
    }

    const bool scope = main->isSniper;
    const vec3 eye = scope ? mainCamera->object().position() : from;
    bool everything = holdItem && holdItem->name() == "RocketLauncher";
    hit = castRay(eye, look, 150, everything ? ~0u : aimed);
    vec3 at = hit ? hit.point : eye + look * (scope ? 150.f : flies ? 40.f : 20.f);
    Ref<Character> target = hit ? hit.object->getAbove<Character>() : nullptr;
    if (target == this) target = nullptr;
    if (const Hit covered = target || scope || flies ? Hit() : coveredBy(at, *this, from)) {
        hit = covered;
        at = hit.point;
        target = hit.object->getAbove<Character>();
    }
    gunTarget->setPosition(at);
    show(crosshair, bool(target));
    show(crosshair2, !target);
    if (Ref<Picture> shown = target ? crosshair : crosshair2) point(shown, *mainCamera, gunTarget->position());
    if (throws || flies) return gunLine(from, at);

    anim->lookAt(at, {.all = 1, .body = 1, .head = 0.3f, .eyes = 0.3f, .clamp = 1});
    if (loaded && !scope)
        gunLine(gunfire->position(), at);  // the gun has turned with the body
    else
        gunLine(vec3(0), vec3(0));
    if (target && target->killerFlag && target->targetNo != no)
        fleeFrom(*target, no);  // the killer steps back once, and then attacks
}
