// Evenings and nights of people with a home of their own: the sofa, a walk, and bed from ten to six. People who live in
// the town's houses leave the game for the night, and are at home as soon as the player enters
// (world/scenery/house.cpp).
#include "character/character.h"
#include "character/poses.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "npc/doing.h"
#include "npc/homes.h"
#include "player/stance.h"
#include "social/ratings.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/seats.h"

namespace {
Routine<> liveAtHome(Character& who, ObjectRef seat, ObjectRef bed);
Routine<> receive(Character& who, ObjectRef room);
}  // namespace

Routine<> Character::stateHome() {
    if (no < homes::flats) co_return co_await stateHome2();
    const ObjectRef room = main->targetRoom;
    if (room && room->parent() == townHouseOf(*this)) co_await receive(*this, room);
    isExit = true;
}

Routine<> Character::stateHome2() {
    const auto [door, chair, bed] = roomsOf(*this);
    if (!chair) co_return void(isExit = true);
    co_await liveAtHome(*this, chair, bed);
}

namespace {
/// Puts on pajamas at the first rest indoors, and the day's clothes when the person leaves home.
class Nightwear {
public:
    explicit Nightwear(Character& who) : who_(who) {}
    Nightwear(const Nightwear&) = delete;
    ~Nightwear() {
        if (who_ && who_->main) wear(false);
    }
    void wear(bool on) {
        if (who_->sex || (on ? who_->wornNo == pajamasFor(*who_) : !on_)) return;
        on_ = on;
        on ? changeIntoPajamas(*who_) : wearDayClothes(*who_);
    }

private:
    Ref<Character> who_;
    bool on_ = false;
};

/// True if the player is in the same room. Until the player leaves, nobody changes, goes to bed or falls asleep again.
bool hasVisitor(const Character& who, const ObjectRef& seat) {
    constexpr float room = 7;  // metres
    const Ref<Character> player = person(Character::playerNo);
    auto isIn = [&](const Character& one) { return glm::distance(one.object().position(), seat->position()) < room; };
    return seat && player && who.no != player->no && isIn(who) && isIn(*player) &&
           !lineBlocked(facePoint(who), facePoint(*player));
}

/// Welcomes friends. Asks other visitors what they want until they leave.
Routine<> askVisitor(Character& who, ObjectRef seat) {
    for (;; co_await seconds(0.5)) {
        if (!hasVisitor(who, seat) || isAsleep(who) || who.isCommunicate) continue;
        Character& visitor = *person(Character::playerNo);
        if (visitor.isSleep) getUp(visitor);  // out of the host's bed
        const bool isFriend = rating(who, Character::playerNo) >= fond;
        who.showTalkText(isFriend ? words("歓迎する", "Welcome!") : words("何か用？", "What are you \ndoing here?"));
        co_await seconds(4);
        if (!who.isCommunicate) who.showTalkText("");
        for (int left = 12; hasVisitor(who, seat) && (isFriend || left > 0); left--) co_await seconds(1);
    }
}

/// The next place to go: the bed at night, mostly the sofa in the evening, and a place in town at most once, since it
/// is far and friends may visit. Nothing means a few steps through the room. People with a visitor stay.
ObjectRef nextPlace(const Character& who, const ObjectRef& sofa, const ObjectRef& bed, bool& hasBeenOut) {
    constexpr size_t inTown[] = {point::townStore, point::fountain, point::arbour};
    constexpr int toSofa = 200, atHome = 300, anywhere = 600;  // of a thousand
    const bool isNight = who.main->isNight();
    const int lot = isNight ? 0 : randomInt(0, 999);
    if (hasVisitor(who, sofa)) return sofa;
    if (isNight) return bed;
    if (lot >= anywhere) return nullptr;
    if (lot >= atHome && !std::exchange(hasBeenOut, true)) return who.main->pointAt(inTown[(lot - atHome) / 100]);
    return lot % atHome < toSofa ? sofa : bed;
}

void lieDown(Character& who, const Object& bed, Nightwear& nightwear) {
    nightwear.wear(true);
    lieDownOn(who, bed);
    takePose(who, Pose::sleep);
}

/// Sleeps on until a visitor comes.
Routine<> sleepOn(Character& who, const ObjectRef& sofa) {
    for (int left = randomInt(10, 20); left > 0 && !hasVisitor(who, sofa); left--) co_await seconds(1);
    while (who.isCommunicate) co_await nextFrame();
}

Routine<> liveAtHome(Character& who, ObjectRef sofa, ObjectRef bed) {
    who.stackPoint = 0;
    if (hasOwnDress(who.model)) who.setSchoolUniform();
    Nightwear nightwear(who);
    who.start(askVisitor(who, sofa));
    for (bool hasBeenOut = chance(0.8f);;) {
        const bool isVisited = hasVisitor(who, sofa);
        if (!who.isCommunicate && !isVisited) who.showTalkText("");
        ObjectRef place = nextPlace(who, sofa, bed, hasBeenOut);
        // People who lie or sit there already don't get up first.
        if (place && place == bed && isAsleep(who)) {
            co_await sleepOn(who, sofa);
            continue;
        }
        if (isVisited && isAsleep(who)) nightwear.wear(false);
        if (isVisited && who.isSitdown) {
            co_await who.scaledWait(3, 6);
            continue;
        }
        if (place == sofa && who.isSitdown && who.seat.place == sofa) {
            co_await stay(who, 6, 20);
            continue;
        }
        who.standUp();
        const bool goesOut = place && place != sofa && place != bed;
        if (goesOut) {
            who.seat.giveBack();
            nightwear.wear(false);
        } else {
            who.seat = takeSeat(who, place && place == bed && isTaken(*bed, who) ? sofa : place);
            place = who.seat.place;
        }
        if (!co_await (place ? who.walkTo(place) : who.walkNear(who.getPosInSight(4)))) {
            co_await who.scaledWait(1, 2);
        } else if (place && place == sofa) {
            if (!hasVisitor(who, sofa)) nightwear.wear(true);
            who.sitDown(*sofa);
            co_await stay(who, 6, 20);
        } else if (place && place == bed) {
            if (hasVisitor(who, sofa)) continue;
            lieDown(who, *bed, nightwear);
            co_await sleepOn(who, sofa);
        } else {
            who.personalSpace();
            co_await who.scaledWait(3, 10);
        }
    }
}

/// Stays up and dressed until the visitor has left, even at night.
Routine<> receive(Character& who, ObjectRef room) {
    wearDayClothes(who);
    std::vector<ObjectRef> places;
    for (const Ref<chair>& seat : room->getAllBelow<chair>()) places.push_back(seat->object());
    who.seat = takeNearest(who, places);
    const ObjectRef place = who.seat.place;
    if (place) co_await who.walkTo(place);
    if (place) who.sitDown(*place);
    Running question = who.start(askVisitor(who, place));
    while (room) co_await nextFrame();
    question.stop();
    who.standUp();
    who.main->setStartPos(who.type, who.no);  // in front of the door
}
}  // namespace
