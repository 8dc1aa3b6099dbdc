// The stage show: some people dance in the gym, and everybody else claps. It lasts until a bell after its
// beginning, or until nobody dances.
#include <cmath>

#include "character/everybody.h"
#include "character/poses.h"
#include "character/walking.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/ceremony.h"
#include "npc/events.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
// `livePos` numbers the dancers from 0, and from 10 once they are on the stage.
constexpr int coming = -1, watching = -2, onStage = 10;
constexpr const char* dance = "Dance6";

template <class F>
int count(F&& which) {
    int found = 0;
    for (Character& who : everybody()) found += takesPart(who, st::live) && which(who);
    return found;
}
int missingDancers() {
    return count([](const Character& who) { return who.livePos >= 0 && who.livePos < onStage; });
}

/// True when most of the audience has arrived.
bool isFull() {
    const int guests = count([](const Character& who) { return who.livePos < 0; });
    const int there = count([](const Character& who) { return who.livePos == watching; });
    return float(there) > 0.8f * float(guests) || guests == 0;
}

Routine<> watchShow(Character& who, ObjectRef stage) {
    while (goesOn(st::live)) {
        while (who.isCommunicate) co_await nextFrame();
        who.LookAtNow(stage->position());
        if (who.anim && chance(0.05f))
            who.anim->trigger("Greet2");
        else if (who.isAnime("idle"))
            takePose(who, "Pose11");
        who.showTalkText(!who.sex && chance(0.05f) ? words("きゃー", "Yahaa!") : "");
        co_await seconds(2);
    }
}

/// True at the start of a round, when late dancers can join.
bool isOnBeat() {
    constexpr float round = 6;
    for (Character& who : everybody())
        if (who.state == st::live && who.livePos >= onStage && who.isAnime(dance))
            return std::fmod(who.anim->stateTime(), round) < 2 * frameTime;
    return true;
}

/// The dancer's place in the line, without gaps for missing dancers.
vec3 placeOnStage(const Character& who, const Object& stage) {
    const int before = count(
        [&](const Character& other) { return other.livePos >= 0 && other.livePos % onStage < who.livePos % onStage; });
    const float all = float(count([](const Character& other) { return other.livePos >= 0; }));
    return stage.position() + vec3(-2, 0, 0.8f * (float(before) - 0.5f * all));
}

Routine<> danceOnStage(Character& who, ObjectRef stage) {
    who.speed = randomFloat(2, 3);
    if (!co_await who.move(placeOnStage(who, *stage), stage->rotation())) co_return;
    who.livePos += onStage;
    auto hasNoTimeToTalk = [&who] { who.timer2 = 5; };
    while (const int left = missingDancers()) {
        hasNoTimeToTalk();
        who.showTalkText(words("あと" + std::to_string(left) + "人", std::to_string(left)));
        co_await nextFrame();
    }
    who.showTalkText(words("ゴー", "Let's go!"));
    const vec3 place = placeOnStage(who, *stage);
    runTo(who, place);
    co_await who.scaledWait(1, 1);
    co_await seconds(1);
    who.showTalkText("");
    for (;; co_await nextFrame()) {
        hasNoTimeToTalk();
        if (who.isCommunicate || who.isAnime(dance) || !isOnBeat()) continue;
        who.object().setPose(place, stage->rotation());
        takePose(who, dance, true);
    }
}
}  // namespace

bool isShowDue() { return missingDancers() > 0; }

Routine<> attendShow(Character& who) {
    const ObjectRef stage = landmark(who.main2, mark::stage), rows = landmark(who.main2, mark::gym);
    // Back after an interruption: the dance goes on without this person.
    if (who.event == st::live) who.livePos = coming;
    who.event = st::live;
    who.standUp();
    who.speed = randomFloat(3, 4);
    who.showTalkText(words("ダンスを\n見に行きます", "I'll go to the show\n in the gym"));
    if (stage && rows && co_await who.walkNear(placeInRows(who))) {
        who.showTalkText("");
        who.object().setPose(placeInRows(who), rows->rotation());
        if (who.livePos == coming) who.livePos = watching;
        while (!isFull()) co_await seconds(1.5);
        if (who.livePos >= 0)
            co_await danceOnStage(who, stage);
        else
            co_await watchShow(who, stage);
    }
    who.livePos = coming;
    who.goOnWith(leaveEvent(who));
}
