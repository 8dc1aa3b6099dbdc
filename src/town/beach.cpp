// A day at the beach. Everybody wears swim shirts and shorts.
#include "core/main_manager.h"
#include "costume/bathing_suit.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "town/pastimes.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"
#include "world/rides/water_slide.h"

namespace {
/// Each person has their own swimwear. It is changed back when they leave the beach (world/zone_sensor.cpp).
void putOnSwimwear(Character& who) {
    if (!who.inBeach) return;
    who.putDownBag();
    if (putOnBathingSuit(who) || !isOfSchool(who.type)) return;
    constexpr int first = girls::bathingSuit, last = girls::lastBathingSuit;
    constexpr int suits[] = {girls::swimsuit, first, girls::swimsuit, first + 1, last}, staffSuit = first + 2;
    const int suit = who.sex                    ? int(boys::swimmingTrunks)
                     : who.model == build::slim ? first
                     : who.type == student      ? suits[who.no % 5]
                                                : staffSuit;
    changeInto(who, suit);
}

/// Only students use the loungers.
Routine<> lieOnLounger(Character& who, const Pastime& pastime) {
    if (who.type == student) co_await restOn(who, who.main2->SeaChairs, pastime);
}

Routine<> slide(Character& who, const Pastime&) {
    const ObjectRef top = landmark(who.main2, chance(0.5f) ? mark::slideTop1 : mark::slideTop2);
    if (!top || who.type == reimu) co_return;
    who.showTalkText(words("スライダーに行きます", "I'll go to\nslider"));
    if (!co_await who.walkNear(top->position())) co_return;
    while (!isSlideFree(top->position())) co_await seconds(0.5);
    who.showTalkText(words(who.sex ? "うわあああ" : "きゃあああ", "Ahhhhhhhh!"));
    slideDown(who, top->position());
    while (carrierOf(who)) co_await nextFrame();
    co_await seconds(3);  // still laughing
}

/// Rests, or says hello to their love if that person is at the beach, too.
Routine<> restOrMeetLove(Character& who, const Pastime& pastime) {
    const Ref<Character> love = person(who.lover);
    if (!love || Character::unknown(love->no) || !love->inBeach) co_return co_await rest(who, pastime);
    who.showTalkText(words("好き", "I love someone"));
    who.goal = nullptr;
    who.goalNo = love->no;
    const bool arrived = co_await who.walkToGoal();
    who.goalNo = -1;
    if (!arrived || !love) co_return;
    who.personalSpace();
    who.LookAtNow(love->no);
    if (who.anim && chance(0.5f)) who.anim->trigger(chance(0.6f) ? "Greet" : "Greet2");
    co_await who.scaledWait(3, 15);
}

constexpr Pastime pastimes[] = {{20, restOrMeetLove, 5, 30},
                                {5, strikePose, 5, 10},
                                {5, restOrMeetLove, 30, 60, Pose::kneel},
                                {5, restOrMeetLove, 30, 60, Pose::ground},
                                {5, rest, 30, 60, Pose::lie},
                                {5, rest, 30, 60, Pose::sleep},
                                {5, slide},
                                {10, lieOnLounger, 60, 100},
                                {40}};
constexpr int stands[] = {1};
constexpr Outing beach{mark::beach, 10, pastimes, stands, 0.2f, 0.05f, putOnSwimwear};
}  // namespace

Routine<> spendDayAtBeach(Character& who) {
    who.nextState = -1;
    if (!co_await goThere(who, beach, words("海に行きます", "I'll go to\nsea."))) co_return who.goOnWith(st::freetime);
    putOnSwimwear(who);
    who.showTalkText(changesToBathe(who) ? words("水着にチェンジ", "I changed to swimware") : "");
    co_await seconds(3);  // long enough to be read
    co_await spendTime(who, beach);
}
