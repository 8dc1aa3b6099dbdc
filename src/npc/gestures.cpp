// The parts of most activities: sitting, standing up, gestures, waiting, saying goodbye.
#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "npc/doing.h"
#include "ui/texts.h"
#include "world/seats.h"

void Character::pose(std::string_view name, bool on) {
    if (anim) anim->set(name, on);
}

Routine<> Character::gesture(const char* movement) {
    if (!anim) co_return;
    anim->trigger(movement);
    for (int i = 0; i < 3; i++) co_await nextFrame();
    while (anim && anim->playing(movement)) co_await nextFrame();
}

Routine<> Character::scaledWait(float from, float to) {
    co_await seconds(double(randomFloat(from, to) / Main::speed4));
}

Routine<> stay(Character& who, float from, float to) {
    co_await who.scaledWait(from, to);
    while (who.isCommunicate) co_await nextFrame();
}

bool Character::sitDown(const Object& seat) {
    if (const int other = takenBy(seat, *this); other >= 0) {
        personalSpace();
        LookAtNow(other);
        return false;
    }
    takePose(*this, Pose::sit);
    placeOn(*this, seat);
    return true;
}

void Character::standUp() {
    const bool rests = isSitdown || isSleep || isBath || isPoseDanceAnime;
    if (rests && isNoRagDoll && !isMobile && !object().parent()) object().setPosition(beforeSeat(*this, object()));
    takePose(*this, Pose::stand);
}

void takeTool(Character& who, const char* kind) {
    if (who.holdItem && !who.holdItem2) who.ItemHandToInventry();  // a hand holds one thing
    ::destroy(who.tempItem);
    who.tempItem = create(kind);
    who.itemEquipRightHand(who.tempItem);
}

Routine<> Character::sayGoodbye() {
    int other = GetNearestHuman();
    if (other < 0) co_return;
    LookAtNow(other);
    showTalkText(words("さようなら", "Good bye"));
    co_await gesture("Greet2");
    co_await scaledWait(2, 4);
    showTalkText("");
}

namespace {
struct BagPlace {
    const char* bag;
    vec3 at, turn;
};
/// Where school bags hang beside the desk.
constexpr BagPlace bagPlaces[] = {{"bag", {0.39f, 0.055f, 0.0018f}, {0, 90, 0}},
                                  {"bag2", {0.3168f, 0.2237f, 0.004f}, {-86.1f, 92.26f, -90.85f}},
                                  {"bag3", {0.368f, 0.379f, 0.004f}, {-86.1f, 92.26f, -90.85f}}};
const BagPlace* placeOf(const ObjectRef& thing) {
    for (const BagPlace& place : bagPlaces)
        if (thing && thing->name() == place.bag) return &place;
    return nullptr;
}
}  // namespace

void Character::hangUpBag(ObjectRef& slot, int& code) {
    const BagPlace* place = myDesk ? placeOf(slot) : nullptr;
    if (!place) return;
    slot->setParent(myDesk);
    slot->setLocalPose(place->at, euler(place->turn));
    strap(slot, false);
    slot = nullptr;
    code = -1;
}

void Character::takeBag() {
    if (isPlayer(*this) || !myBag || holdItem2) return;
    if (Ref<Character> player = person(playerNo); player && holderOf(myBag) == player) {  // the player has taken it
        forgetThing(*player, myBag);
        emptyBag(*player, myBag);
        player->showMessage(
            filled(words("{name}がカバンを取り返した", "{name} took the school bag back"), {{"name", getName(no)}}));
    }
    constexpr int bag = 14;
    itemEquipTorso(myBag);
    myBag->setOn(true);  // it is switched off while its owner is away
    isItemHave2 = bag;
    holdItem2 = myBag;
}

void Character::putDownBag() {
    if (!placeOf(holdItem2)) return;
    putDown(holdItem2);
    emptyBack(*this);
}
