// The graduation: students fetch their diplomas from the principal one by one, and one of them plays the piano.
#include <set>

#include "character/everybody.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/ceremony.h"
#include "npc/events.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
constexpr Speech opening[] = {
    {emcee, "卒業式を\n始めます", "We will start \n the graduation celemony", 3},
    {head, "本日は卒業\nおめでとうございます", "Congratulations\non your graduation today.", 2},
    {pupils, "", "", 2, "Greet"},
    {emcee, "卒業証書授与", "awarding\na diploma", 0}};
constexpr Speech closing[] = {{emcee, "これにて\n卒業式を\n終わります", "The graduation \nceremony is over.", 3},
                              {emcee, "一同礼！", "Rei!", 1},
                              {pupils, "", "", 5, "Greet"}};
constexpr Speech farewell[] = {{emcee, "解散！", "dissolve", 3}};

/// The state of the ceremony. It belongs to the principal's routine and ends with it.
struct Ceremony {
    static inline Ceremony* now = nullptr;
    bool hasMusic = true;
    int turn = -1;  ///< slot of the student who fetches a diploma
    int next = -1;  ///< slot of the next one, who waits in front of the stage
    std::set<int> done;

    Ceremony() { now = this; }
    Ceremony(const Ceremony&) = delete;
    ~Ceremony() { now = nullptr; }
};

bool hasTurn(const Character& who) { return Ceremony::now && Ceremony::now->turn == who.no; }
bool isCalled(const Character& who) { return hasTurn(who) || (Ceremony::now && Ceremony::now->next == who.no); }

vec3 placeOf(const Character& who) {
    const ObjectRef piano = who.no == slot::pianist ? landmark(who.main2, mark::piano) : nullptr;
    return piano ? piano->position() : placeInRows(who);
}
/// True if the student is within a few steps of their place: others may push past.
bool isInPlace(const Character& who) { return who.isGoal && flatDistance(who.object().position(), placeOf(who)) < 3; }

void playPiano(Character& who, bool plays) {
    who.pose("SitDown", !plays);
    who.pose("Piano", plays);
    who.main->graduation = plays;
}

/// Plays the piano during the ceremony. False if the piano can't be reached.
Routine<bool> accompany(Character& who) {
    const ObjectRef piano = landmark(who.main2, mark::piano);
    who.standUp();
    if (!co_await who.walkTo(piano)) co_return false;
    ::destroy(who.tempItem);  // playing needs both hands
    if (!who.sitDown(*piano)) co_return false;
    for (bool plays = false; goesOn(st::graduation) && !isCalled(who); co_await nextFrame())
        if (const bool music = Ceremony::now && Ceremony::now->hasMusic; music != plays) playPiano(who, plays = music);
    playPiano(who, false);
    who.standUp();
    co_return true;
}

/// Walks to the principal and back.
Routine<> fetchDiploma(Character& who) {
    const ObjectRef podium = landmark(who.main2, mark::podium);
    const vec3 beforeStage = podium->position() - podium->forward() * 6.f - vec3(0, 0.9f, 0);
    who.speed = randomFloat(3.5f, 4);
    if (!hasTurn(who)) co_await who.move(beforeStage, podium->rotation());
    while (isCalled(who) && !hasTurn(who)) co_await nextFrame();
    if (hasTurn(who) && !co_await who.move(podium) && hasTurn(who)) {  // can't get through
        Ceremony::now->done.insert(who.no);
        Ceremony::now->turn = -1;
    }
    while (hasTurn(who)) co_await nextFrame();
    who.speed = randomFloat(4, 5);
    if (who.no != slot::pianist && co_await who.walkNear(placeOf(who)))
        who.object().setPose(placeOf(who), landmark(who.main2, mark::gym)->rotation());
}

Routine<> graduate(Character& who) {
    who.event = who.state;
    who.speed = randomFloat(1.5f, 2.5f);
    if (who.no != slot::pianist && !co_await standInGym(who)) co_return;
    while (goesOn(st::graduation)) {
        if (who.no == slot::pianist && !co_await accompany(who)) co_return;
        if (isCalled(who)) co_await fetchDiploma(who);
        co_await nextFrame();
    }
}

/// Moves the right hand to this point above the lectern, where the two hands meet.
void reachOut(Character& who, vec3 point) {
    who.reachesFor = nullptr;
    who.reachAt = point;
    who.reach = Character::reachTime;
}

Routine<> award(Character& principal, Ceremony& ceremony, Ref<Character> pupil) {
    const ObjectRef podium = landmark(principal.main2, mark::podium);
    auto comes = [&] { return pupil && takesPart(*pupil, st::graduation) && hasTurn(*pupil); };
    while (comes() && !(pupil->isGoal && flatDistance(pupil->object().position(), podium->position()) < 0.1f))
        co_await nextFrame();
    if (!comes()) co_return;

    ::destroy(principal.tempItem);
    principal.tempItem = create("diploma");
    principal.itemEquipRightHand(principal.tempItem);
    pupil->LookAtNow(principal.no);
    principal.LookAtNow(pupil->no);
    co_await principal.scaledWait(0.5f, 0.5f);
    if (!comes()) co_return;
    principal.showTalkText("#" + std::to_string(pupil->no + 1) + ":" + Character::getName(pupil->no));
    co_await principal.scaledWait(1.5f, 1.5f);
    if (!comes()) co_return;
    principal.showTalkText(words("卒業\nおめでとう", "Congratulations\non your graduation"));
    const vec3 between = (principal.object().position() + pupil->object().position()) * 0.5f + vec3(0, 1.1f, 0);
    reachOut(principal, between);
    reachOut(*pupil, between);
    co_await principal.scaledWait(0.5f, 0.5f);
    if (!comes()) co_return;
    ceremony.done.insert(pupil->no);
    ::destroy(pupil->tempItem);
    pupil->tempItem = std::exchange(principal.tempItem, nullptr);
    pupil->itemEquipRightHand(pupil->tempItem);
    if (pupil->anim) pupil->anim->trigger("Greet");
    co_await principal.scaledWait(1, 1);
}

bool isWaitedFor(const Character& who, const Ceremony& ceremony) {
    return who.type == student && takesPart(who, st::graduation) && !ceremony.done.contains(who.no);
}

/// Calls one student after the other. Waits a while for students who are late.
Routine<> awardDiplomas(Character& principal, Ceremony& ceremony) {
    constexpr float patience = 30;
    bool isComplete = false;
    for (float waited = 0; waited < patience && !isComplete; waited += frameTime * Main::speed4) {
        ceremony.turn = std::exchange(ceremony.next, -1);
        if (ceremony.turn >= 0) waited = 0;
        isComplete = true;
        for (Character& who : everybody()) {
            if (!isWaitedFor(who, ceremony)) continue;
            isComplete = false;
            if (ceremony.next < 0 && who.no != ceremony.turn && isInPlace(who)) ceremony.next = who.no;
        }
        if (Ref<Character> pupil = person(ceremony.turn)) co_await award(principal, ceremony, *pupil);
        principal.showTalkText("");
        co_await nextFrame();
    }
    ceremony.turn = ceremony.next = -1;
}

Routine<> holdGraduation(Character& principal) {
    co_await principal.scaledWait(10, 10);
    turnToFront(st::graduation);
    Ceremony ceremony;
    co_await playSpeeches(principal, opening);
    co_await awardDiplomas(principal, ceremony);
    principal.object().setRotation(find("/WayPoint/Gym0")->rotation());
    co_await playSpeeches(principal, closing);
    ceremony.hasMusic = false;
    co_await playSpeeches(principal, farewell);
    for (Character& who : everybody())
        if (who.state == st::graduation) dismiss(who);
}
}  // namespace

Routine<> attendGraduation(Character& who) {
    if (who.type == student) {
        co_await graduate(who);
    } else if (co_await standInGym(who)) {
        if (who.type == principal) co_await holdGraduation(who);
        co_await stayInGym(who);
    }
    who.goOnWith(leaveEvent(who));
}
