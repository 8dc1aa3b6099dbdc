// At the shrine people pray, and then enjoy the grounds.
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/claims.h"
#include "town/pastimes.h"
#include "town/trips.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
constexpr Pastime pastimes[] = {{10, rest, 30, 60, Pose::bathe}, {10, strikePose, 10, 20}, {10, rest, 10, 20}, {70}};
constexpr int stands[] = {0, 2};
constexpr Outing shrine{mark::shrine, 7, pastimes, stands};

Routine<> pray(Character& who) {
    Holding still(who, &Character::wait);
    co_await who.scaledWait(1, 5);
    if (who.anim) who.anim->fadeTo("Pose7");
    who.isPoseDanceAnime = true;
    co_await who.scaledWait(10, 20);
    takePose(who, Pose::stand);
}
}  // namespace

Routine<> visitShrine(Character& who) {
    const ObjectRef place = landmark(who.main2, mark::shrine);
    if (!place) co_return who.goOnWith(st::freetime);
    if (glm::distance(place->position(), who.object().position()) > 15) {
        who.showTalkText(words("神社に行きます", "I'll go to\n the shrine"));
        who.speed = randomFloat(2.5f, 4);
        const vec3 before = place->position() + vec3(randomFloat(-3, 3), 0, randomFloat(-3, 0));
        if (!co_await who.move(before, quat{1, 0, 0, 0})) co_return who.goOnWith(st::freetime);
        who.personalSpace();
        who.showTalkText("");
        co_await pray(who);
    }
    co_await spendTime(who, shrine);
}
