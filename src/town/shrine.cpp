// A visit to the shrine: people pray, then enjoy the grounds. The girl who lives there receives them.
#include "character/claims.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "town/pastimes.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
constexpr Pastime pastimes[] = {{10, rest, 30, 60, Pose::ground}, {10, strikePose, 10, 20}, {10, rest, 10, 20}, {70}};
constexpr int stands[] = {0, 0, 0, 2, 2};
constexpr Outing shrine{.middle = mark::shrine, .reach = 7, .pastimes = pastimes, .stands = stands, .appetite = 5};

/// Girls wear a yukata there. They change back at school or on the bus.
void putOnYukata(Character& who) {
    who.putDownBag();  // taken back on leaving (world/zone_sensor.cpp)
    if (who.sex || !takesOutfits(who.model) || !isOfSchool(who.type)) return;
    who.model = who.model == build::slim ? build::slimInDress : build::usualInDress;
    who.cosNo = dresses::yukata;
    who.main->costumeChangePlus(who.no);
}

Routine<> pray(Character& who) {
    Holding still(who, &Character::wait);
    co_await who.scaledWait(1, 5);
    const Posing prays(who, "Pose7");
    co_await stay(who, 10, 20);
}
}  // namespace

Routine<> visitShrine(Character& who) {
    const ObjectRef place = landmark(who.main2, mark::shrine);
    if (!place) co_return who.goOnWith(st::freetime);
    if (glm::distance(place->position(), who.object().position()) > 15) {
        who.showTalkText(words("神社に行きます", "I'll go to\n the shrine"));
        who.speed = randomFloat(2.5f, 4);
        const vec3 middle = place->position();
        const vec3 before =
            drawFreePlace(who, middle, [&] { return middle + vec3(randomFloat(-3, 3), 0, randomFloat(-3, 0)); });
        if (!co_await who.move(before, quat{1, 0, 0, 0})) co_return who.goOnWith(st::freetime);
        who.personalSpace();
        who.showTalkText("");
        putOnYukata(who);
        co_await pray(who);
    }
    co_await spendTime(who, shrine);
}

/// The shrine's girl stays at her place, where the lottery is sold.
Routine<> receiveVisitors(Character& who) {
    const ObjectRef place = landmark(who.main2, mark::shrineGirl);
    if (!place) co_return;
    co_await seconds(2);
    who.showTalkText("");
    who.speed = randomFloat(1, 2);
    who.goalBias = who.getEscapePos(1) - who.object().position();
    for (int tries = 0; tries < 3; tries++)
        if (co_await who.walkNear(place->position())) break;
    who.object().setRotation(place->rotation());
}
