/*
 * Creates splashes and puddles, and paints stains on the player, each only if bloodAllowed agrees.
 * A puddle then runs by itself: it spreads for a few seconds, lies still, and destroys itself when
 * its time is up or a brush reaches it. The list of puddles only serves to limit their number.
 */
#include "combat/blood.h"

#include <deque>

#include "character/character.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<Blood> type("Blood");

std::deque<ObjectRef> puddles;
constexpr size_t mostPuddles = 40;

bool isBrush(const Object& thing) { return isOneOf(thing.name(), {"Broom", "deckbrush"}); }
}  // namespace

bool bloodAllowed() {
    Ref<Main> main = gameManager();
    return Main::BloodOk && main && main->caniOS();
}

void splashBlood(vec3 at) {
    if (bloodAllowed()) create(gameManager()->bloodEffect, at)->destroy(3);
}

void spillBlood(vec3 at) {
    if (!bloodAllowed()) return;
    // Starting 0.3 higher finds the ground even if the point lies on it or slightly below; the ray
    // ends 2.7 below the point.
    const Hit ground = castRay(at + vec3(0, 0.3f, 0), {0, -1, 0}, 3);
    if (!ground) return;
    // Puddles also vanish by themselves, so empty references must go before the count and before
    // the oldest is destroyed.
    std::erase_if(puddles, [](const ObjectRef& one) { return !one; });
    if (puddles.size() >= mostPuddles) {
        puddles.front()->destroy();
        puddles.pop_front();
    }
    puddles.push_back(create("Blood", ground.point));
}

void stainPlayer() {
    Ref<Character> player = person(Character::playerNo);
    if (!bloodAllowed() || !player || !player->main->env1.BloodOK2 || player->main->paintTimer > 0) return;
    player->main->paintTimer = 0.3f;
    // Counts the stain even if there is no skin to paint it on.
    player->bloody++;
    if (!player->skinRender || !player->playerTorso) return;
    // In the player's own directions: a little to either side, up to 0.3 above the torso's
    // position and just in front, from where it is painted backwards onto the body.
    const vec3 where(randomFloat(-0.12f, 0.12f), randomFloat(0, 0.3f), 0.08f);
    decals::paint(player->skinRender->object(),
                  player->playerTorso->position() + player->object().rotation() * where * sizeOf(*player),
                  -player->object().forward(), randomFloat(0.05f, 0.1f), 0x8E1A22);
}

void washOff(Character& who) {
    if (std::exchange(who.bloody, 0) && who.skinRender) decals::clean(who.skinRender->object());
}

void Blood::onStart() {
    vec = vec3(randomFloat(-1, 1), 0, randomFloat(-1, 1)) * 0.001f;
    timer = randomFloat(4, 7);
    object().setPose(object().position() + vec3(randomFloat(-0.2f, 0.2f), 0, randomFloat(-0.2f, 0.2f)),
                     yaw(randomFloat(0, 360)));
    object().setLocalSize({0.1f, 1, randomFloat(0.07f, 0.13f)});
}

/// True if a broom sweeps the puddle away. A broom in the hand has no solid collider and touches no puddle, so the
/// distance is checked here.
bool Blood::isSwept() const {
    constexpr float spread = 0.4f;
    constexpr long often = 6;
    if (frameNumber() % often != 0) return false;
    // The reach grows with the puddle, from 0.04 at the start to about 0.4 once it is one unit
    // wide.
    const float reach = spread * object().localSize().x;
    for (const Ref<Collider>& thing : touchingSphere(object().position(), reach, seesItems))
        if (isBrush(thing->object())) return true;
    return false;
}

void Blood::onFrame() {
    timer2 -= frameTime;
    if (timer2 < 0 || isSwept()) return object().destroy();
    if (timer <= 0) return;
    timer -= frameTime;
    // After 4 seconds of spreading the speed is 0.6, and the puddle has grown from 0.1 to about
    // 1.06 in width.
    speed = std::max(0.2f, speed - 0.1f * frameTime);
    object().setLocalSize(object().localSize() + vec3(0.3f, 0, 0.3f) * (frameTime * speed));
    object().setPosition(object().position() + vec * frameTime);
}

void Blood::onTouch(const Touch& touch) {
    if (touch.otherObject && isBrush(*touch.otherObject)) object().destroy();
}
