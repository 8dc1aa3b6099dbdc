// Evenings and nights of those who have a home of their own: the sofa, a stroll, and bed from ten to six. Those who
// live in the houses of the town are out of play, and at home as soon as the player comes in (world/scenery/house.cpp).
#include "character/character.h"
#include "character/poses.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "npc/doing.h"
#include "npc/homes.h"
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
/// Pyjamas, from the first rest indoors. Whoever is called out of home is dressed.
class Nightwear {
public:
    explicit Nightwear(Character& who) : who_(who) {}
    Nightwear(const Nightwear&) = delete;
    ~Nightwear() {
        if (who_ && who_->main) wear(false);
    }
    void wear(bool on) {
        if (std::exchange(on_, on) == on || who_->sex) return;
        if (on) return changeIntoPajamas(*who_);
        wearDayClothes(*who_);
    }

private:
    Ref<Character> who_;
    bool on_ = false;
};

/// The player in the same room. Nobody changes or goes to bed before that one has left.
bool hasVisitor(const Character& who, const ObjectRef& seat) {
    constexpr float room = 7;  // metres
    const Ref<Character> player = person(Character::playerNo);
    auto isIn = [&](const Character& one) { return glm::distance(one.object().position(), seat->position()) < room; };
    return seat && player && who.no != player->no && isIn(who) && isIn(*player) &&
           !lineBlocked(facePoint(who), facePoint(*player));
}

/// Friends are welcome. Others are asked what they want, until they go.
Routine<> askVisitor(Character& who, ObjectRef seat) {
    for (;; co_await seconds(0.5)) {
        if (!hasVisitor(who, seat) || isAsleep(who) || who.isCommunicate) continue;
        const bool isFriend = rating(who, Character::playerNo) >= fond;
        who.showTalkText(isFriend ? words("歓迎する", "Welcome!") : words("何か用？", "What are you \ndoing here?"));
        co_await seconds(4);
        if (!who.isCommunicate) who.showTalkText("");
        for (int left = 12; hasVisitor(who, seat) && (isFriend || left > 0); left--) co_await seconds(1);
    }
}

Routine<> liveAtHome(Character& who, ObjectRef seat, ObjectRef bed) {
    constexpr size_t sharedPlaces[] = {point::townStore, point::fountain, point::arbour};
    who.stackPoint = 0;
    if (hasOwnDress(who.model)) who.setSchoolUniform();
    Nightwear nightwear(who);
    who.start(askVisitor(who, seat));
    bool hasBeenOut = chance(0.8f);  // once in an evening at most: the ways are long, and friends call in
    for (;;) {
        const bool isVisited = hasVisitor(who, seat);
        if (!who.isCommunicate && !isVisited) who.showTalkText("");
        int wish = who.main->isNight() ? 250 : randomInt(0, 999);
        if (isVisited) wish = isAsleep(who) ? 250 : 0;
        const bool goesOut = wish >= 300 && wish < 600;
        if (goesOut && std::exchange(hasBeenOut, true)) wish -= 300;
        who.goalNo = -1;
        if (wish < 200)
            who.goal = seat;
        else if (wish < 300)
            who.goal = bed;
        else
            who.goal = wish < 600 ? who.main->pointAt(sharedPlaces[(wish - 300) / 100]) : nullptr;
        if (who.goal && who.goal == bed && isAsleep(who)) {
            co_await who.scaledWait(20, 30);
            continue;
        }
        if (isVisited && who.isSitdown) {
            co_await who.scaledWait(3, 6);
            continue;
        }
        if (who.goal && who.goal == seat && who.isSitdown && who.seat.place == seat) {  // nobody gets up to sit down
            co_await stay(who, 6, 20);
            continue;
        }
        who.standUp();
        // Whoever finds somebody in the bed has the sofa.
        if (who.goal && who.goal == bed && isTaken(*bed, who)) who.goal = seat;
        who.seat = takeSeat(who, who.goal == bed || who.goal == seat ? who.goal : nullptr);
        if (who.goal == bed || who.goal == seat) who.goal = who.seat.place;
        if (!who.goal) who.goalPos = who.getPosInSight(4);
        if (wish >= 300 && wish < 600) nightwear.wear(false);
        if (!co_await who.walkToGoal()) {
            co_await who.scaledWait(1, 2);
        } else if (who.goal && who.goal == seat) {
            if (!hasVisitor(who, seat)) nightwear.wear(true);
            who.sitDown(*seat);
            co_await stay(who, 6, 20);
        } else if (who.goal && who.goal == bed) {
            if (hasVisitor(who, seat)) continue;
            nightwear.wear(true);
            lieDownOn(who, *bed);
            who.pose("Sleep", true);
            co_await stay(who, 10, 20);
        } else {
            who.personalSpace();
            co_await who.scaledWait(3, 10);
        }
    }
}

/// As the visitor has found it: in bed, or up and dressed until that one has gone.
Routine<> receive(Character& who, ObjectRef room) {
    wearDayClothes(who);
    Nightwear nightwear(who);
    const ObjectRef bed = room->childNamed("bed");
    std::vector<ObjectRef> places{bed};
    for (const Ref<chair>& seat : room->getAllBelow<chair>()) places.push_back(seat->object());
    who.seat = takeNearest(who, places);
    const ObjectRef place = who.seat.place;
    if (place) co_await who.walkNear(place->position());
    if (place && place == bed) {
        nightwear.wear(true);
        who.showTalkText("");
        lieDownOn(who, *bed);
        who.pose("Sleep", true);
    } else if (place) {
        who.sitDown(*place);
    }
    Running question = who.start(askVisitor(who, place));
    while (room) co_await nextFrame();
    question.stop();
    who.standUp();
    who.main->setStartPos(who.type, who.no);  // the doorstep
}
}  // namespace
