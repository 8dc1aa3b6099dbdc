#include "world/zone_sensor.h"

#include "character/everybody.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/bathing_suit.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "npc/lockers.h"
#include "player/actions/actions.h"
#include "social/company.h"
#include "town/purse.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/rides/rides.h"

namespace {
ComponentType<water> type("ZoneSensor");

struct Place {
    const char* zone;
    bool Character::* flag;
    bool closedToZombies = false;
};
constexpr Place places[] = {{"beach", &Character::inBeach},
                            {"shrine", &Character::inShrine},
                            {"ski", &Character::inSki},
                            {"amuse", &Character::inAmuse},
                            {"island", &Character::inIsland},
                            {"onsen", &Character::inOnsen},
                            {"onsen2", &Character::inOnsen2},
                            {"onsen3", &Character::inOnsen3},
                            {"buffets", &Character::inBuffets},
                            {"tennisCourt", &Character::inTennisCourt},
                            {"indoors", &Character::isIndoors},
                            {"MensToiletArea", &Character::inMensToilet, true},
                            {"WomensToiletArea", &Character::inWomensToilet, true},
                            {"DressingArea", &Character::inDressingArea, true},
                            {"BasementArea", &Character::inBasement, true},
                            {"waterCollider", &Character::inWater, true},
                            {"swimCollider", &Character::isSwim, true}};

/// Whoever has put the school bag down there takes it along.
void fetchBag(Character& who, const Object& zone, const Collider& room) {
    if (!who.myBag || who.myBag->getAbove<Character>()) return;
    const vec3 at = glm::abs(zone.toLocal(who.myBag->position())), half = room.size / 2.f;
    if (at.x <= half.x && at.z <= half.z) who.takeBag();
}

bool isPool(Name zone) { return zone == "poolInTrigger" || zone == "waterCollider" || zone == "swimCollider"; }
bool isBath(Name zone) { return zone == "onsen2" || zone == "onsen3"; }
}  // namespace

void water::onStart() {
    root = object().root();
    cc = root->get<Character>();
    main = gameManager();
    if (ObjectRef landmarks = find("/Main2")) main2 = landmarks->get<Main2>();
}

bool water::isShut(const Object& zone) const {
    return zone.tag() == (cc->sex ? "girls" : "boys") && !Main::Auto && !carrierOf(*cc) && !cc->object().parent();
}

/// Back out of the door. Who is farther in, or between two such rooms, has found another way, and has to see how that
/// ends.
bool water::turnBack(const Touch& touch) {
    constexpr float threshold = 1, step = 0.3f;
    const Object& zone = *touch.otherObject;
    vec3 at = zone.toLocal(root->position());
    const vec3 half = touch.other->size / 2.f;
    const float x = half.x - std::abs(at.x), z = half.z - std::abs(at.z);
    if (std::min(x, z) > threshold) return false;
    float& along = x < z ? at.x : at.z;
    along += std::copysign(std::max(std::min(x, z), 0.f) + step, along);
    const vec3 outside = zone.toWorld(at);
    for (const Ref<Collider>& next : touchingSphere(outside, step / 2, ~0u))  // which would send us back in here
        if (next->trigger && isShut(next->object())) return false;
    root->setPosition(outside);
    cc->going = vec3(0);
    cc->showTalkText(words("立入禁止", "off limits"));
    cc->showMessage(cc->sex ? words("こちらは女子用です", "This side is for girls")
                            : words("こちらは男子用です", "This side is for boys"));
    return true;
}

void water::setPlace(Name zone, bool there) {
    for (const Place& place : places)
        if (zone == place.zone && !(there && place.closedToZombies && cc->type >= zombie)) (*cc).*place.flag = there;
}

void water::onTouch(const Touch& touch) {
    if (!touch.otherObject || !main || !cc) return;
    const Name zone = touch.otherObject->name();
    const bool isPlayer = cc->no == cc->playerNo;
    if (!touch.trigger) return;
    if (isPlayer && isShut(*touch.otherObject) && turnBack(touch)) return;
    setPlace(zone, true);
    if (isPool(zone) && cc->type < zombie) enterPool(zone);
    if (isBath(zone) && cc->holdItem && cc->holdItem->name() == "M4a1" && !cc->holdItem2) stowRifle();
    if (isBath(zone) && isPlayer) changeForBath();
    if (!isPlayer) return;

    for (size_t i = 0; main->playerStandStoreNo == -1 && i < main->standStores.size(); i++)
        if (main->standStores[i] && main->standStores[i]->clerkArea == touch.otherObject) {
            main->playerStandStoreNo = int(i);
            start(explainStand(int(i)));
        }
    if (zone == "buffets") sendFollowersToBuffet();
    if (zone == "DressingArea" && !cc->inOnsen && !knowsOwnLocker)  // where all lockers look alike
        cc->showMessage(cc->sex ? words("あなたのロッカーは一番奥", "Your locker is the last one, at the far end")
                                : words("あなたのロッカーは窓側の列、奥から3番目",
                                        "Your locker is in the row by the windows,\nthird from the far end"));
    if (zone == "onsen" && main2)
        for (const ObjectRef& steam : main2->pat)
            if (Ref<Particles> cloud = steam ? steam->get<Particles>() : nullptr) cloud->play();
    if (zone == "tennisCourt" && !cc->holdItem) start(takeRacket());
    if (zone == "inBatterBox" && !std::exchange(isInBox_, true)) start(bat());
}

void water::onTouchEnd(const Touch& touch) {
    if (!touch.otherObject || !main || !cc) return;
    const Name zone = touch.otherObject->name();
    const bool isPlayer = cc->no == cc->playerNo;
    setPlace(zone, false);
    if (isBath(zone) && !isInBaths(*cc)) changeBack();
    const bool goesByItself = !isSteered(*cc);
    if ((zone == "beach" || zone == "onsen") && goesByItself) start(changeBackAshore());
    if ((zone == "beach" || zone == "onsen" || zone == "shrine") && goesByItself && touch.other)
        fetchBag(*cc, *touch.otherObject, *touch.other);
    if (zone == "tennisCourt") putRacketAway();
    if (zone == "poolInTrigger") leavePool();
    if (!isPlayer) return;

    if (const Ref<Store> stand =
            main->playerStandStoreNo >= 0 ? main->standStores[size_t(main->playerStandStoreNo)] : nullptr;
        stand && stand->clerkArea == touch.otherObject)
        main->playerStandStoreNo = -1;
    if (zone == "onsen" && main2)
        for (const ObjectRef& steam : main2->pat)
            if (Ref<Particles> cloud = steam ? steam->get<Particles>() : nullptr) cloud->stop();
    if (zone == "inPrikura") main->inPrecra = false;
    if (zone == "inBatterBox") {
        isInBox_ = false;
        if (main->inBatterBox) stopBatting();
    }
}

/// Pupils go into the water in the school's swimming suits.
void water::enterPool(Name zone) {
    if (!cc->inPool && cc->type == student && !putOnBathingSuit(*cc))
        changeInto(*cc, cc->sex ? int(boys::swimmingTrunks) : int(girls::swimsuit));
    cc->inPool = true;
    if (zone == "swimCollider") cc->inWater = true;
}

void water::leavePool() {
    if (cc->inPool && cc->type == student) wearDayClothes(*cc);
    cc->inPool = false;
}

/// The player bathes in a bathing suit. Those who came along wait outside.
void water::changeForBath() {
    if (cc->sex) return changeInto(*cc, boys::robe);
    if (putOnBathingSuit(*cc)) return;
    const int suit = chance(0.5f)               ? int(girls::robe)
                     : cc->model == build::slim ? int(girls::bathingSuit)
                                                : girls::bathingSuit + randomInt(0, 2);
    changeInto(*cc, suit);
}

void water::stowRifle() {
    cc->itemEquipTorso(cc->holdItem);
    cc->holdItem2 = std::exchange(cc->holdItem, nullptr);
    cc->isItemHave2 = std::exchange(cc->isItemHave, -1);
}

/// Whoever leaves by boat may come back to the beach.
Routine<> water::changeBackAshore() {
    constexpr float settled = 0.3f;
    if (carrierOf(*cc)) {
        while (carrierOf(*cc)) co_await nextFrame();
        co_await seconds(settled);
    }
    if (!cc->inBeach && !cc->inOnsen) changeBack();
}

void water::changeBack() {
    if (changesToBathe(*cc)) wearDayClothes(*cc);
}

Routine<> water::explainStand(int stand) {
    co_await seconds(1.5);
    if (main->playerStandStoreNo == stand && isSteered(*cc))
        cc->showMessage(words("ここに立つと、あなたが売り子。\nお客さんの注文の品を選ぶと、お金になる",
                              "You mind this stand now: choose what\na guest asks for, and you are paid"));
}

/// As soon as both hands are free: whoever comes on a bicycle, or carries somebody, gets it afterwards. On the
/// autopilot one only crosses the court, or gets it from the lesson.
Routine<> water::takeRacket() {
    while (cc->inTennisCourt && (cc->isMobile || hasBurden(*cc) || !isSteered(*cc))) co_await nextFrame();
    if (!cc->inTennisCourt || cc->holdItem) co_return;
    cc->takeInHand(isCalled(cc->holdItem2, {"Racket"}) ? cc->holdItem2 : create("Racket"));
}

/// What was in the hand before is there again; what is worn stays on.
void water::putRacketAway() {
    if (!isCalled(cc->holdItem, {"Racket"})) return;
    cc->itemDelete();
    cc->ItemInventryToHand();
}

/// As long as there is a bat in the hand, also one that is picked up there.
Routine<> water::bat() {
    constexpr double patience = 3;  // seconds until somebody else is looked for who would pitch
    for (double asked = timeNow(); isInBox_; co_await nextFrame()) {
        const bool isReady = !cc->isMobile && isCalled(cc->holdItem, {"Bat", "Bat2"});
        if (isReady != main->inBatterBox) {
            isReady ? startBatting() : stopBatting();
        } else if (!isReady || main->pitcherNo != -1) {
            asked = timeNow();
        } else if (timeNow() - asked > patience) {
            asked = timeNow();
            findPitcher();
        }
    }
}

void water::startBatting() {
    main->inBatterBox = true;
    main->stopSound2();
    cc->pose("Hitter", true);
    if (main->bat0) {
        main->bat0->setParent(root);
        main->bat0->setLocalPose(vec3(0), yaw(180));
    }
    if (const ObjectRef mound = landmark(main2, mark::pitchersMound)) {
        turnView(*cc, yawOf(mound->position() - root->position()));
        cc->stickWaits = true;  // or the thumb that led into the box leads out again
    }
    if (main->pitcherNo == -1) findPitcher();
}

void water::stopBatting() {
    main->inBatterBox = false;
    cc->pose("Hitter", false);
    if (main->bat0) main->bat0->setParent(nullptr);
}

/// Somebody near by, as long as there is nobody on the mound.
void water::findPitcher() {
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who == cc || !who->isNoRagDoll || who->type >= zombie || !main->canChangeEventNPC(who->no))
            continue;
        if (glm::distance(who->object().position(), root->position()) >= 10) continue;
        cc->showTalkText(words("野球しよう", "Let's play"));
        who->showTalkText(words("いいよ", "Okay"));
        main->pitcherNo = who->no;
        who->state = st::toBaseBallClub;
        return who->newGoal();
    }
    cc->showMessage(words("投手が必要です。友達を連れてこよう", "Somebody has to pitch:\nbring a friend along"));
}

void water::sendFollowersToBuffet() {
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who == cc || !comesAlong(*who, *cc) || who->money < mealPrice) continue;
        if (!isAwake(*who) || isCarried(*who, cc)) continue;
        who->showTalkText(words("ビッフェに行きます", "I'll go to\nthe buffets"));
        who->state = st::buffets;
        who->newGoal();
    }
}
