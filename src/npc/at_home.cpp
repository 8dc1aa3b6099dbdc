// Evenings and nights of those who have a home of their own: the sofa, a stroll, and bed from ten to six.
#include "character/character.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "npc/doing.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/seats.h"

namespace {
Routine<> liveAtHome(Character& who, ObjectRef seat, ObjectRef bed);
}  // namespace

Routine<> Character::stateHome() {
    struct Home {
        size_t sofa, bed;
    };
    constexpr Home homes[] = {{point::sofa0, point::bed0},
                              {point::sofa1, point::bed1},
                              {point::sofa2, point::bed2},
                              {point::sofa3, point::bed3}};
    if (no >= 4) co_return void(isExit = true);
    co_await liveAtHome(*this, main->pointAt(homes[no].sofa), main->pointAt(homes[no].bed));
}

Routine<> Character::stateHome2() {
    Ref<OneRoom> flat = getFlat();
    if (no > 7 || !flat) co_return void(isExit = true);
    co_await liveAtHome(*this, flat->chair, flat->bed);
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
        who_->main->costumeEyeChange(who_->no, who_->cosNo, who_->eyeColor);
    }

private:
    Ref<Character> who_;
    bool on_ = false;
};

Routine<> liveAtHome(Character& who, ObjectRef seat, ObjectRef bed) {
    constexpr size_t sharedPlaces[] = {point::townStore, point::fountain, point::arbour};
    who.stackPoint = 0;
    if (hasOwnDress(who.model)) who.setSchoolUniform();
    Nightwear nightwear(who);
    for (;;) {
        if (!who.isCommunicate) who.showTalkText("");
        const int wish = who.main->isNight() ? 250 : randomInt(0, 999);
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
            nightwear.wear(true);
            who.sitDown(*seat);
            co_await stay(who, 6, 20);
        } else if (who.goal && who.goal == bed) {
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
}  // namespace
