/*
 * Runs the incinerator as a small state machine that is steered through the command in sw. Each
 * frame slides the doors, lights the fire or lets it burn on, and the step that finishes clears sw
 * and sets the new state. While it burns, people in its middle die at checks one second apart;
 * when it ends, the bodies near it are buried. keepOutOfFire() uses the same state and middle to
 * move a person out of the flames.
 */
#include "world/incinerator.h"

#include "character/everybody.h"
#include "combat/bodies.h"
#include "combat/dying.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "social/rumours.h"
#include "ui/texts.h"

static ComponentType<incinerator> type("Incinerator");

void incinerator::onStart() {
    main = gameManager();
    if (!main) return;
    doorL = object().childNamed("doorL");
    doorR = object().childNamed("doorR");
    central = object().childNamed("central");
    auto fire = [&](const char* name) -> Ref<Particles> {
        ObjectRef flame = object().childNamed(name);
        return flame ? flame->get<Particles>() : nullptr;
    };
    p1 = fire("p1"), p2 = fire("p2");
    if (!doorL || !doorR) return;
    StartL = doorL->localPosition(), StartR = doorR->localPosition();
    EndL = StartL + vec3(0, 0, 0.7f), EndR = StartR - vec3(0, 0, 0.7f);
}

namespace {
// Living people die within heart of the middle; embers is the wider reach for pushing bodies in,
// burying them and moving the revived out.
constexpr float burns = 30, heart = 0.8f, embers = 1.7f;  // seconds, metres
}

void incinerator::onFrame() {
    if (!main || main->pause || !doorL || !doorR || !central) return;
    // A fire comes first: until it is out, no command is looked at, and burn() drops whatever was
    // given meanwhile.
    if (state == 2)
        burn();
    else if (sw == 2 && state == 0)
        slide(EndL, EndR, 1);
    else if (sw == 1 && state == 1)
        pushIn(), slide(StartL, StartR, 0);
    else if (sw == 3) {
        for (const Ref<Particles>& fire : {p1, p2})
            if (fire) fire->play();
        timer = 1;
        burnTimer = burns;
        state = 2;
    }
}

/// Pushes bodies in the doorway inside while the doors close.
void incinerator::pushIn() const {
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || !isBody(*who) || bearerOf(*who) || !who->modelObject) continue;
        vec3 way = central->position() - who->object().position();
        way.y = 0;
        const Ref<Ragdoll> limbs = who->modelObject->get<Ragdoll>();
        if (limbs && limbs->fallen() && glm::length(way) < embers) limbs->moveBy(way * std::min(1.f, 4 * frameTime));
    }
}

void incinerator::slide(const vec3& toL, const vec3& toR, int then) {
    doorL->setLocalPosition(blend(doorL->localPosition(), toL, 2 * frameTime));
    doorR->setLocalPosition(blend(doorR->localPosition(), toR, 2 * frameTime));
    // The blend covers a share of the remaining way and would hardly ever arrive, so the last 0.03
    // is jumped. One door is tested for both, as each has 0.7 to go at the same rate.
    if (glm::distance(doorR->localPosition(), toR) >= 0.03f) return;
    doorL->setLocalPosition(toL);
    doorR->setLocalPosition(toR);
    sw = 0;
    state = then;
}

/// Shows a message if the player is near.
void incinerator::tell(const std::string& text) {
    constexpr float near = 20;
    const Ref<Character> player = person(Character::playerNo);
    const bool isNear = player && flatDistance(player->object().position(), central->position()) < near;
    tellInPassing(isNear ? text : "", told_);
}

void incinerator::burn() {
    timer -= frameTime;
    if (timer <= 0) {
        timer = 1;
        consume();
    }
    burnTimer -= frameTime;
    if (burnTimer > 0)
        return tell(
            filled(words("焼却中:残り{time}秒", "Burning: remaining {time}sec"), {{"time", formatNumber(burnTimer)}}));
    tell("");
    sw = 0;
    // The fire can start with the doors half open, so their place decides: 0.35 from shut gives 1,
    // open, and 0.1 or less gives 0, shut. sw is cleared as well, or its 3 would light the fire
    // again.
    state = glm::distance(doorR->localPosition(), StartR) > 0.1f;  // the doors stay as they are after a fire
    for (const Ref<Particles>& fire : {p1, p2})
        if (fire) fire->stop();
    for (const Ref<Character>& who : Main::chcc)
        if (who && isBody(*who) && !isPlayer(*who) &&
            glm::distance(who->object().position(), central->position()) < embers)
            bury(*who);
}

void incinerator::consume() {
    auto isIn = [&](const Object& thing) { return glm::distance(thing.position(), central->position()) < heart; };
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->isExit) continue;
        // A bag burns only when it is off its owner. This comes before the test for death, so that
        // a dead person's bag burns too.
        if (who->myBag && !who->myBag->isBelow(who->object()) && isIn(*who->myBag)) {
            destroy(who->myBag);
            who->myBag = nullptr;
        }
        if (who->isDead || !isIn(who->object())) continue;
        who->killedVoice();
        dieOf(*who, DeathBy::fire);
    }
}

void keepOutOfFire(Character& who) {
    constexpr float beforeDoors = 1;
    const Ref<incinerator> fire = who.main->incinerator;
    // onFrame() sets state 2 only after it has found both doors, so they are used here without a
    // test.
    if (!fire || fire->state != 2 || !fire->central) return;
    const vec3 middle = fire->central->position();
    if (glm::distance(who.object().position(), middle) >= embers) return;
    const vec3 doors = blend(fire->doorL->position(), fire->doorR->position(), 0.5f);
    const vec3 out = normalized({doors.x - middle.x, 0, doors.z - middle.z});
    vec3 place = doors + out * beforeDoors;
    nav::nearest(place, 2, place);
    who.object().setPosition(place);
}
