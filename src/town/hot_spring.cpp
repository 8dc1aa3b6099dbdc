// Warm pools, for girls on one side and boys on the other, all in bath robes. Before the first bath one washes.
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "town/pastimes.h"
#include "town/trips.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
/// Whoever leaves the baths changes back (world/zone_sensor.cpp).
void putOnRobe(Character& who) {
    if (who.type > lecturer || (!who.inOnsen && !who.inOnsen2 && !who.inOnsen3) || (!who.sex && who.model > 1)) return;
    who.putDownBag();
    who.main->costumeEyeChange(who.no, who.sex ? 5 : 4, who.eyeColor);
}

Routine<> washHair(Character& who, const Pastime& pastime) {
    return restOn(who, who.sex ? who.main2->BathChairs2 : who.main2->BathChairs, pastime);
}

Routine<> soak(Character& who, const Pastime& pastime) {
    constexpr size_t pools[] = {0, 0, 1, 1, 2, 3, 3};
    const ObjectRef pool = landmark(who.main2, (who.sex ? mark::boysPools : mark::girlsPools) + pools[randomInt(0, 6)]);
    if (!pool || !co_await who.walkNear(pool->position() + vec3(randomFloat(-0.5f, 0.5f), 0, randomFloat(-0.5f, 0.5f))))
        co_return co_await who.scaledWait(1, 6);
    who.personalSpace();
    who.object().setRotation(yaw(randomFloat(0, 360)));
    Holding still(who, &Character::wait);
    takePose(who, pastime.pose);
    if (chance(0.3f)) {
        who.showTalkText(chance(0.3f) ? words("ゔぁ~", "Smashing") : words("気持ちいい", "Awesome"));
        who.smileSakura();
    }
    co_await who.scaledWait(pastime.shortest, pastime.longest);
    who.showTalkText("");
    takePose(who, Pose::stand);
}

constexpr Pastime wash{3, washHair, 15, 60};
constexpr Pastime pastimes[] = {wash, {7, soak, 20, 80, Pose::bathe}};
}  // namespace

Routine<> visitHotSpring(Character& who) {
    const size_t changing = who.sex ? mark::boysBathChanging : mark::girlsBathChanging;
    const ObjectRef place = landmark(who.main2, changing);
    if (!place) co_return who.goOnWith(st::freetime);
    const Outing baths{changing, 0, pastimes, {}, putOnRobe};
    if (!who.inOnsen2 && !who.inOnsen3) {
        who.showTalkText(words("温泉に行きます", "I'll go to\n the hot spring bath"));
        who.speed = randomFloat(2.5f, 3);
        if (!co_await who.gotoPosBias(place->position())) co_return who.goOnWith(st::freetime);
        who.object().setRotation(place->rotation());
        who.personalSpace();
        who.showTalkText(words("湯あみ着にチェンジ", "I changed to bath towel"));
        putOnRobe(who);
        co_await who.scaledWait(2, 5);
        who.showTalkText("");
        co_await washHair(who, wash);
    }
    co_await spendTime(who, baths);
}
