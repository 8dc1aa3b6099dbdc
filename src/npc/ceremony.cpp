#include "npc/ceremony.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/events.h"
#include "npc/requests.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
/// An object that marks where people of this kind stand, and which way they face.
ObjectRef frontFor(const Character& who) {
    return who.type == student     ? landmark(who.main2, mark::gym)
           : who.type == principal ? find("/WayPoint/Gym0")
                                   : find("/WayPoint/Gym2");
}

vec3 placeInGym(const Character& who, const Object& front) {
    if (who.type == student) return placeInRows(who);
    if (who.type == principal) return front.position();
    const int along = who.type == lecturer ? 7 : who.no % 10;
    return front.position() + vec3(0, 0, 0.5f * float(along));
}
}  // namespace

vec3 placeInRows(const Character& who) {
    ObjectRef rows = landmark(who.main2, mark::gym);
    return rows ? rows->position() + vec3(-1.5f * float(who.no % 8), 0, 1.2f * float(who.no / 8))
                : who.object().position();
}

namespace {
/// Waits until the principal is the last to arrive, so that nobody comes in during the speech.
Routine<> letSchoolGoFirst(const Character& principal, vec3 stage) {
    constexpr int patience = 40;
    for (int waited = 0; waited < patience; waited++) {
        float last = 0;
        for (const Character& one : everybody())
            if (&one != &principal && takesPart(one, principal.event) && !one.isGoal && !one.isGoal2 && one.speed > 0)
                last = std::max(last, flatDistance(one.object().position(), stage) / one.speed);
        if (last <= flatDistance(principal.object().position(), stage) / principal.speed) co_return;
        co_await seconds(1 / std::max(1.f, Main::speed4));
    }
}
}  // namespace

Routine<bool> standInGym(Character& who) {
    const ObjectRef front = frontFor(who);
    if (!isOfSchool(who.type) || who.type == clerk || !front) co_return false;
    who.event = who.state;
    who.standUp();
    who.speed = who.type == principal ? 1 : who.type == classTeacher ? 2.5f : randomFloat(1.5f, 2.5f);
    const vec3 place = placeInGym(who, *front);
    if (who.type == principal) co_await letSchoolGoFirst(who, place);
    if (!co_await who.walkNear(place)) co_return false;
    who.object().setPose(place, front->rotation());
    co_return true;
}

Routine<> stayInGym(Character& who) {
    while (goesOn(who.event)) co_await seconds(0.5);
}

void turnToFront(int event) {
    for (Character& who : everybody())
        if (const ObjectRef front = who.state == event && who.isGoal && !isOffFeet(who) ? frontFor(who) : nullptr)
            who.object().setRotation(front->rotation());
}

Routine<> playSpeeches(Character& principal, std::span<const Speech> speeches) {
    Ref<Character> host = person(principal.no - 2);
    for (const Speech& line : speeches) {
        const std::string text = words(line.japanese, line.second);
        const bool hosts = host && takesPart(*host, principal.event);
        if (line.who == emcee && !hosts) continue;
        if (line.who != pupils && hosts) host->showTalkText(line.who == emcee ? text : "");
        if (line.who == head) principal.showTalkText(text);
        for (Character& pupil : everybody()) {
            if (line.who != pupils || pupil.type != student || pupil.sleep || pupil.isAnime("Piano")) continue;
            if (line.movement && pupil.anim) pupil.anim->trigger(line.movement);
            pupil.showTalkText(text);
        }
        co_await principal.scaledWait(line.pause, line.pause);
    }
}

void dismiss(Character& who) {
    constexpr float talkPause = 20;
    who.timer2 = talkPause;
    request(who, leaveEvent(who));
}
