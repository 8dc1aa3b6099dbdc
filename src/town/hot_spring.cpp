// The hot spring: warm pools for girls on one side and for boys on the other, in bath robes or swim shirts. Guests wash
// their hair before the first bath, and lend each other shampoo.
#include <optional>

#include "character/bystanders.h"
#include "character/claims.h"
#include "core/main_manager.h"
#include "costume/bathing_suit.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "social/closeness.h"
#include "town/pastimes.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
/// Each person has their own bathing clothes. They are changed back on leaving the baths (world/zone_sensor.cpp).
void putOnRobe(Character& who) {
    if (!who.inOnsen && !isInBaths(who)) return;
    who.putDownBag();
    if (putOnBathingSuit(who) || !takesOutfits(who.model)) return;
    const int shirt = girls::bathingSuit + (who.model == build::slim ? 0 : who.no / 2 % 3);
    changeInto(who, who.sex ? int(boys::robe) : who.no % 2 ? int(girls::robe) : shirt);
}

/// Puts something on a person's head as long as this object lives.
class Headwear {
public:
    Headwear(Character& who, const char* kind) : who_(who), thing_(create(kind)) {
        who.AcceEquip(thing_);
        who.TowelOrShampooHat = true;
    }
    Headwear(const Headwear&) = delete;
    Headwear& operator=(const Headwear&) = delete;
    ~Headwear() {
        destroy(thing_);
        if (who_) who_->TowelOrShampooHat = false;
    }

private:
    Ref<Character> who_;
    ObjectRef thing_;
};

const std::vector<ObjectRef>& stools(const Character& who) {
    return who.sex ? who.main2->BathChairs2 : who.main2->BathChairs;
}

Routine<> washHair(Character& who, const Pastime& pastime) {
    std::optional<Headwear> hat;
    if (chance(0.4f)) hat.emplace(who, "ShampooHat");
    who.backWashNo = -1;
    co_await restOn(who, stools(who), pastime);
    who.backWashNo = -1;
}

/// The person who washes on this stool, if they are of the same age group and nobody has lent them shampoo yet.
Ref<Character> batherOn(const Object& stool, const Character& who) {
    Ref<Character> bather = person(whoHas(stool));
    const bool washes = bather && areOfOneAge(*bather, who) && bather->isAnime("bathSitDown");
    return washes && (bather->backWashNo < 0 || bather->backWashNo == who.no) ? bather : nullptr;
}

/// Walks to a free place in a pool, so far from others that nobody wades into them. False if there is no room.
Routine<bool> enterPool(Character& who) {
    constexpr size_t pools[] = {0, 0, 1, 1, 2, 3, 3};
    constexpr float half = 1.2f, between = 1.5f;  // metres
    for (int tries = 0; tries < 12; tries++) {
        const ObjectRef pool =
            landmark(who.main2, (who.sex ? mark::boysPools : mark::girlsPools) + pools[randomInt(0, 6)]);
        if (!pool) break;
        const vec3 place = pool->position() + vec3(randomFloat(-half, half), 0, randomFloat(-half, half));
        if (isTakenUp(place, between, who)) continue;
        if (co_await who.walkNear(place) && !isAnybodyAt(who.object().position(), between, who)) co_return true;
    }
    co_return false;
}

Routine<> soak(Character& who, const Pastime& pastime) {
    if (!co_await enterPool(who)) co_return co_await who.scaledWait(1, 6);
    who.object().setRotation(yaw(randomFloat(0, 360)));
    Holding still(who, &Character::wait);
    takePose(who, pastime.pose);
    const Headwear towel(who, "HandTowel");
    if (chance(0.3f)) {
        who.showTalkText(words("いいお湯だね", "The water is\nnice and warm"));
        who.smileSakura();
    }
    co_await stay(who, pastime.shortest, pastime.longest);
    who.showTalkText("");
    who.standUp();
}

constexpr Pastime wash{1, washHair, 15, 60}, bath{4, soak, 20, 80, Pose::bathe};

/// Lends shampoo to a guest who washes, from a step behind, then goes into a pool. If nobody washes there, they wash
/// their own hair.
Routine<> lendShampoo(Character& who, const Pastime& pastime) {
    ObjectRef stool;
    for (const ObjectRef& one : stools(who))
        if (one && batherOn(*one, who) && (!stool || chance(0.5f))) stool = one;
    if (!stool) co_return co_await washHair(who, wash);
    Ref<Character> bather = batherOn(*stool, who);
    const Claim turn(bather, bather->backWashNo, who.no);
    if (!co_await who.walkNear(stool->toWorld({0, 0, -1.1f})) || batherOn(*stool, who) != bather) co_return;
    {
        const Holding still(who, &Character::wait);
        who.LookAtNow(bather->no);
        who.anim->trigger("Greet2");
        bather->showTalkText(words("ありがとう", "thanks"));
        bather->smileSakura();
        co_await stay(who, pastime.shortest, pastime.longest);
    }
    co_await soak(who, bath);
}

constexpr Pastime pastimes[] = {wash, bath, {5, lendShampoo, 2, 4}};
}  // namespace

Routine<> visitHotSpring(Character& who) {
    const size_t changing = who.sex ? mark::boysBathChanging : mark::girlsBathChanging;
    const ObjectRef place = landmark(who.main2, changing);
    if (!place) co_return who.goOnWith(st::freetime);
    const Outing baths{changing, 0, pastimes, {}, 0, 0, putOnRobe};
    if (!isInBaths(who)) {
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
