/*
 * Gives loose balls their behaviour: floating, being kicked and passed on, scoring in a hoop,
 * growing with distance and being thrown to people. A kick starts a short timer on the ball, and
 * touches don't kick it again until onFrame() has counted that down. throwBall() starts a flight
 * by storing the thrower and a time limit in a ball2, which then looks for people within reach in
 * its own onFrame(). A catch, a hit or the end of the time closes the flight through fall(). An
 * owner below 0 means that no flight is going on.
 */
#include "world/games/balls.h"

#include "character/everybody.h"
#include "combat/harm.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "npc/activities.h"
#include "npc/requests.h"
#include "ui/texts.h"
#include "world/sea.h"

namespace {
ComponentType<ball> balls("Ball");
ComponentType<Goal> hoops("Goal");

/// Lets a ball float with a third of it in the water. At rest it lies still until something touches it.
class Floating final : public Component {
public:
    void onFrame() override {
        constexpr float weight = 9.8f, lift = 3 * weight, resistance = 2;
        const Ref<Body> body = object().get<Body>();
        const Ref<Collider> shape = object().get<Collider>();
        if (!body || !shape || body->kinematic) return;
        const float size = shape->size.x;
        // Share of the ball's height below the surface, with size taken as its radius. With a
        // radius of 0.3 and the middle 0.1 above the water it is (0.3 - 0.1) / 0.6 = 0.33, just
        // where lift and weight cancel out.
        const float sunk = std::clamp((waterSurface + size - object().position().y) / (2 * size), 0.f, 1.f);
        const vec3 speed = body->velocity();
        // Both tests are needed: a bobbing ball passes the balanced depth at speed, and at its
        // turning points it is slow at another depth. Gravity goes off at rest because no lift is
        // added then to hold the ball up.
        const bool rests = std::abs(sunk - weight / lift) < 0.02f && glm::length(speed) < 0.02f;
        body->setGravity(!rests);
        if (rests || sunk <= 0) return;
        body->setVelocity(speed * (1 - resistance * sunk * frameTime) + vec3(0, lift * sunk * frameTime, 0));
    }
};
ComponentType<Floating> floating("Floating");
}  // namespace

void ball::onFrame() { timer = std::max(timer - frameTime, 0.f); }

void kick(Object& thing, vec3 impulse) {
    // One contact can report several touches, so the ball ignores them for 0.4 seconds. Things
    // without this component can be kicked too, but have no such pause.
    if (const Ref<ball> rules = thing.get<ball>()) rules->timer = 0.4f;
    const Ref<Body> body = thing.get<Body>();
    if (!body) return;
    body->setVelocity(vec3(0));
    body->push(impulse);
}

/// The speed of a pass that flies in a flat arc and lands at the receiver's feet.
static vec3 passTo(vec3 from, vec3 feet) {
    constexpr float pace = 9, gravity = 9.8f;
    const vec3 way(feet.x - from.x, 0, feet.z - from.z);
    // The upward speed is half of what gravity takes away during the flight, so the ball is back
    // at its starting height when it arrives. For 9 metres the flight lasts 1 second and starts
    // upwards at 4.9.
    const float lasts = glm::length(way) / pace;
    return normalized(way) * pace + vec3(0, gravity * lasts / 2, 0);
}

void ball::onTouch(const Touch& touch) {
    // Only the body counts: the player's collider reaches much farther.
    const Ref<Character> who = touch.otherObject ? touch.otherObject->get<Character>() : nullptr;
    if (!who || timer > 0 || !isFree(*who)) return;
    const vec3 up(0, 0.5f, 0), here = object().position(), ahead = who->object().forward();
    const vec3 away = normalized(flat(here - who->object().position()));
    const bool isBehind = glm::dot(ahead, away) < 0;  // the person's own legs are in the way
    // The half added upwards lifts the ball off the ground. With a level direction of length 1,
    // the force of 4 splits into about 3.6 along the ground and 1.8 up.
    if (isPlayer(*who)) return kick(object(), 4.f * normalized((isBehind ? away : ahead) + up));
    // People who run after the ball kick it themselves, see ball_clubs.cpp.
    if (isBehind || who->goal == object()) return;
    constexpr float nearest = 3, farthest = 10, inView = 0.6f;
    Ref<Character> receiver;
    for (Character& one : everybody()) {
        const float distance = glm::distance(one.object().position(), here);
        // The lower limit also rules out the kicker, who stands close to the ball. If nobody is
        // left, the ball isn't kicked and its timer stays at 0.
        if (distance <= nearest || distance >= farthest || who->getDot(one.no) <= inView) continue;
        if (!receiver || distance < glm::distance(receiver->object().position(), here)) receiver = one;
    }
    if (receiver) kick(object(), passTo(here, receiver->object().position()));
}

void Goal::onStart() { main = gameManager(); }
void Goal::onTouch(const Touch& touch) {
    // A ball that hangs on another object, such as one being carried, doesn't score.
    if (!touch.otherObject || touch.otherObject->name() != "bball" || touch.otherObject->parent()) return;
    if (Ref<Character> player = person(Character::playerNo)) {
        rejoice(*player);
        player->wow(false);
    }
}

void showFromAfar(Object& tennisBall) {
    constexpr float least = 1.7f, perMetre = 0.13f;
    const Ref<Character> player = person(Character::playerNo);
    if (!player || !player->cameraTransform) return;
    const float distance = glm::distance(player->cameraTransform->position(), tennisBall.position());
    // The size stays at 1.7 up to about 13 metres, grows to 2.6 at 20 metres and stops at 3.4 from
    // about 26 metres.
    tennisBall.setLocalSize(vec3(std::clamp(perMetre * distance, least, 2 * least)));
}

void rejoice(Character& player) {
    player.main->playSound(Main::se40);
    if (player.anim) player.anim->trigger("Jump");
    player.showTalkText(words("やったー！", "Yeah!"));
    player.emotion = std::min(player.emotion + 10, 100.f);
    player.pointText(words("+10感情", "+10 emotion"), 0xFF8080);
}

namespace {
/// The flight of a thrown ball.
class ball2 final : public Component {
public:
    int owner = -1;   ///< slot of the thrower; -1 once it is caught or falls
    float timer = 0;  ///< seconds until it no longer counts as thrown

    /// Lets the ball fly through the thrower, whose arms it would otherwise hit.
    void passThrower(bool on) {
        // Uses the current owner, so a change of owner has to come after switching this off for
        // the old one and before switching it on for the new one.
        const Ref<Character> thrower = person(owner);
        if (!thrower) return;
        for (const Ref<Collider>& limb : thrower->object().getAllBelow<Collider>())
            ignoreCollision(limb, object().get<Collider>(), on);
    }
    void onFrame() override {
        if (owner < 0) return;
        // The first person within reach ends this frame's work, even if they turn out to be too
        // busy to catch. The order of the character types decides between a catch and a hit.
        for (Character& who : everybody())
            if (who.no != owner && isReached(who)) return who.type < zombie ? catchIt(who) : hurt(who);
        if ((timer -= frameTime) <= 0) fall();
    }
    void onTouch(const Touch& touch) override {
        if (owner < 0 || touch.trigger || !touch.otherObject || touch.otherObject->name() == "Ground") return;
        // People are left to the reach test in onFrame(), so touching their colliders must not
        // make the ball drop.
        if (touch.otherObject->getAbove<Character>()) return;
        const Ref<Body> other = touch.otherObject->get<Body>();
        if (other && !other->kinematic) other->push(normalized(body()->velocity()) * 5.f + vec3(0, 5, 0));
        // The ball starts to drop but keeps its owner, so it can still be caught on the rebound
        // until the timer runs out.
        body()->setGravity(true);
    }

private:
    Ref<Body> body() const { return object().get<Body>(); }
    void fall() {
        // Must come before the owner is cleared, or the thrower could no longer be found and the
        // ball would keep passing through them.
        passThrower(false);
        owner = -1;
        body()->setGravity(true);
    }
    bool isReached(const Character& who) const {
        constexpr float reach = 0.45f;
        const vec3 feet = who.object().position(), at = object().position();
        // Reach is an upright cylinder around the person that grows with their size. At size 1 it
        // has a radius of 0.45 and goes from 0.1 below the feet to 1.9 above them.
        const float high = at.y - feet.y, size = who.titan;
        return flatDistance(at, feet) < reach * size && high > -0.1f && high < 1.9f * size;
    }
    void catchIt(Character& who) {
        // Somebody who is busy lets the ball fly on: the owner stays set and the flight continues.
        if (!isFree(who) || hasTrait(who.state, isEmergency) ||
            isOneOf(who.state, {st::gotoClassRoom, st::actToilet, st::mensToilet, st::talking}))
            return;
        // Has to be read before fall() sets the owner to -1.
        who.targetNo = owner;
        fall();
        who.ItemDrop();
        who.takeInHand(object());
        who.playSound(Main::se22);
        if (!isSteered(who)) send(who, st::catchball);
    }
    void hurt(Character& who) {
        const vec3 way = normalized(body()->velocity());
        // The thrower is named as the cause, so this too comes before fall().
        takeHarm(who, harm::blow, {.by = owner, .at = object().position(), .along = way, .push = 10, .damage = 30});
        fall();
    }
};
}  // namespace

void throwBall(const Character& thrower, const ObjectRef& thing, vec3 speed, float live, bool isStraight) {
    // Frees the ball from whatever holds it before it gets its speed. The thing must have a Body,
    // which is used below without a test.
    putDown(thing);
    const Ref<Body> body = thing->get<Body>();
    body->setGravity(!isStraight);
    body->setVelocity(speed);
    const Ref<ball2> flight = thing->getOrAdd<ball2>();
    flight->passThrower(false);  // of the previous flight
    flight->owner = thrower.no;
    flight->timer = live;
    flight->passThrower(true);
}
