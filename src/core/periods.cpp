// The periods of a school day, and where people go when one begins.
#include "character/claims.h"
#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "combat/captivity.h"
#include "combat/dying.h"
#include "combat/fire.h"
#include "combat/harm.h"
#include "combat/undead.h"
#include "core/steps.h"
#include "core/whole_cast.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "npc/homes.h"
#include "social/company.h"
#include "social/conversations.h"
#include "ui/missions.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

namespace {
/// True at the person's own desk, or wherever the class has its lesson.
bool isInClass(const Main& main, const Character& who) {
    constexpr float sameRoom = 15;  // metres: the same room, or the same pool
    constexpr int some = 3;
    auto isNear = [&](vec3 place, float within) { return glm::distance(place, who.object().position()) <= within; };
    const ObjectRef desk = main.getMyDesk(who.no);
    // Within two metres of their own desk a person is in class, whatever the others do. Without a
    // desk, or farther from it, the classmates around them decide.
    if (desk && isNear(desk->position(), 2)) return true;
    // The count runs over the whole cast, the person included, who is at distance 0 from
    // themselves. With a taikuNo of their own, two such classmates within 15 metres are enough;
    // without it, three are needed.
    return std::count_if(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& other) {
               return other && other->taikuNo && Main::getMyClassNo(other->no) == Main::getMyClassNo(who.no) &&
                      isNear(other->object().position(), sameRoom);
           }) >= some;
}

void show(const Ref<Renderer>& part) {
    if (part) part->setEnabled(true);
}
void showBody(Character& who) {
    for (const Ref<Renderer>& part : {who.skinRender, who.myHair, who.myHair2, who.myHair3, who.myMegane}) show(part);
}
/// The dead stay dead, except for staff, who return in the morning.
bool isBuried(const Character& who) { return who.isDead && !isStaff(who.type); }
}  // namespace

// Credits the player with the lesson that is just ending. It reads main.state and, through
// isInClass, taikuNo, so a period has to call it before it sets its own state or clears taikuNo.
// Afterwards the lesson would no longer count.
void learnInClass(Main& main) {
    const Ref<Character> player = person(Main::playerNo);
    if (!isHere(player) || !isSteered(*player) || !isInClass(main, *player)) return;
    // A health check takes only girls or boys out of their lesson.
    const bool othersLearn = main.state == st::physicalMeasure && !player->isToBeMeasured;
    if (main.state != st::gotoClassRoom && !othersLearn) return;
    learn(*player);
    main.SetMissionComplete(mission::wholeLesson);
    // Checked after learn has added its 5 points, so a player who comes with 95 completes this in
    // the same lesson.
    if (player->inteli >= 100) main.SetMissionComplete(mission::clever);
}

void learn(Character& who) {
    who.pointText(Main::TL("+5 inteligence"), 0xFFFFFF);
    who.inteli += 5;
}

void openCells() {
    for (const Ref<Character>& who : Main::chcc)
        if (who && who->isJailed && hasServedTime(*who)) regainFreedom(*who);
}

// The bell is also the moment when prisoners who have served their time go free. A period that
// begins without it, such as FreeTime, doesn't look into the cells.
void chime(Main& main) {
    main.playSound(Main::se);
    openCells();
}

// Gives the list exactly classMax entries, all false, whatever size it had before, so it also
// prepares the flags on the first call.
void endLessons() { Main::startStudy.assign(size_t(Main::classMax), false); }

// Does nothing for people who never left, nor a second time, because isExit is cleared at once.
// This matters since passMorning and GotoSchool both run beginDay. The dead keep isExit and are
// left as they are.
void bringBack(Character& who) {
    if (!who.isExit || who.isDead) return;
    who.isExit = false;
    if (who.rb && !who.rb->kinematic) who.restoreRagDoll(true);
    if (who.anim) who.anim->setEnabled(true);
    showBody(who);
    if (who.Baloon) who.Baloon->setOn(true);
    // showBody doesn't turn on the arm band, because not everybody wears one.
    if (who.isArmBand) show(who.armBand);
    // People who live elsewhere all left at the same two places, so this spreads them.
    if (who.type != student || who.no >= homes::outOfTown) {
        Object& body = who.object();
        const vec3 here = body.position();
        vec3 beside;
        // The move needs a point near the shifted place and a way from there to where the person
        // stands. If either is missing, the person stays put. The order matters, too: `beside` is
        // filled by the first call and read by the second.
        if (nav::nearest(here + Main::getStartPos(body, 4), 0.5f, beside) && nav::canReach(beside, here))
            body.setPosition(beside);
    }
}

void beginDay(Main& main) {
    putOutFires(vec3(0), everywhere);
    constexpr int enough = 1500;
    for (const Ref<Character>& who : Main::chcc) {
        if (!who) continue;
        leaveCell(*who);
        bringBack(*who);
        sleepOffBite(*who);
        takeOffMask(*who);
        if (!who->isDead && isPetrified(*who)) uncover(*who);
        // Types from zombie upwards get nothing. The weekend matters only for the player, who gets
        // nothing then.
        const bool isPaid = who->type < zombie && (!isPlayer(*who) || !main.isWeekend());
        // Fills up to the amount instead of adding it: 400 becomes 1500 and 2000 stays 2000. A
        // second run right afterwards changes nothing.
        if (isPaid) who->money = std::max(who->money, enough);
    }
}

void refreshForMorning(Main& main, Character& who) {
    who.showTalkText("");  // clears yesterday's words
    // The player keeps sitting, lying or bathing.
    const bool bathes = who.inPool || isInBaths(who);
    // A player who sleeps or is dead isn't spared and goes through the whole reset below. One who
    // stays skips the steps that change shoes, clothes and place.
    const bool stays = isSteered(who) && !who.isDead && !who.sleep && (isOffFeet(who) || bathes || who.isMobile);
    if (stays) {
        uncover(who);
        return rest(who);
    }
    who.shoes = who.taikuNo = 0;
    // passMorning and GotoSchool leave out the buried, so the dead whom they send here are staff.
    if (canComeBack(who) && who.type != student) {
        bringToLife(who);
        stepOff(who);  // the person may have fallen in the bus
        // Either mark is as likely as the other. If the scene lacks the chosen one, the person
        // keeps their place but still gets the state gotoGate. The quaternion is no rotation, so
        // everybody placed here faces the same way.
        if (ObjectRef start = landmark(main.main2, chance(0.5f) ? mark::startA : mark::startB))
            who.object().setPose(start->position(), quat(1, 0, 0, 0));
        who.isGoal = who.isGoal2 = false;
        who.state = st::gotoGate;
    }
    if (!who.isDead) who.restoreRagDoll(true);  // also for people who slept on the ground
    endSleep(who);
    uncover(who);
    Holding::release(who);
    wearDayClothes(who);
    showBody(who);
    who.standUp();  // also out of bed: otherwise they would lie under the quilt wherever they are sent
    if (who.anim) who.anim->set("speed", 0);
    rest(who);
}

void setOutForSchool(Main& main, Character& who) {
    main.setStartPos(who.type, who.no);
    who.state = st::gotoGate;
    who.newGoal();
}

// On a free day this ends after beginDay, so nobody goes through refreshForMorning. Unlike
// GotoSchool, it sets neither the clock nor the school's state.
void passMorning(Main& main) {
    beginDay(main);
    if (main.isWeekend()) return;
    wholeCast({}, [&](Character& who) {
        if (!isTownsfolk(who) && !isBuried(who) && !bearerOf(who)) refreshForMorning(main, who);
    });
}

void Main::GotoSchool() {
    // Without this, a repeated call would set the clock back to seven and send everybody out
    // again.
    if (state == st::gotoSchool) return;
    endLessons();
    datetime = clockAt(7);
    state = st::gotoSchool;
    beginDay(*this);
    wholeCast({st::sea}, [&](Character& who) {
        if (who.type >= zombie || isBuried(who) || bearerOf(who)) return;
        // The first match wins, so hairdressers, delinquents and reimu get their own duty before
        // isTownsfolk is asked. Whoever is left goes to the gate.
        int duty = who.type == hairdresser  ? st::barber
                   : isDelinquent(who.type) ? st::bad
                   : who.type == reimu      ? st::reimu
                   : isTownsfolk(who)       ? st::freetime
                                            : st::gotoGate;
        if (duty == st::gotoGate) refreshForMorning(*this, who);
        // refreshForMorning may just have set the state to gotoGate itself, so an equal state
        // doesn't prove that the request was made. The other duties aren't requested again from
        // people who already have them.
        if (who.state != duty || duty == st::freetime || duty == st::gotoGate) request(who, duty);
    });
}

void Main::FreeTime() {
    if (isOneOf(state, {st::freetime, st::finStudy})) return;
    learnInClass(*this);
    endLessons();
    state = st::finStudy;
    wholeCast(schoolEvents, [&](Character& who) {
        // Remembered before taikuNo is cleared, because it decides below: people from a special
        // lesson get freetime, those at gotoClassRoom get finStudy, and other people who aren't
        // townsfolk carry on as they are.
        bool special = who.taikuNo != 0;
        if (isDelinquent(who.type)) return request(who, st::bad);
        if (special) who.taikuNo = 0;
        if (special || isTownsfolk(who))
            request(who, st::freetime);
        else if (activityOf(who) == st::gotoClassRoom)  // also in the middle of a talk
            request(who, st::finStudy);
    });
}

void Main::lunchTime() {
    if (state == st::gotoShop) return;
    learnInClass(*this);
    chime(*this);
    state = st::gotoShop;
    timeSchedule = periods::lunch;
    datetime = clockAt(11, 30);
    ObjectRef store = landmark(main2, mark::schoolStore);
    wholeCast({st::waitShop, st::graduation, st::allSchoolMeetings, st::physicalMeasure}, [&](Character& who) {
        if (isWeekend() && comesBack(who)) return;  // out with a friend, and eats where they are
        if (isTownsfolk(who)) return strollInTown(who);
        if (who.type == clerk) {
            who.showTalkText(words("忙しくなるわよ", "I'll be busy!"));
            request(who, st::freetime);
        } else if (activityOf(who) != st::sea) {
            // Ends a special lesson, which isInClass would otherwise still count later.
            // learnInClass has already read the number above.
            who.taikuNo = 0;
            request(who, st::gotoShop, store);
        }
    });
}

void Main::CleanSchool() {
    if (state == st::cleanSchool) return;
    learnInClass(*this);
    // This is 52200 seconds, or 29 half hours since midnight. The number is odd, so isLessonHour
    // is false as soon as cleaning begins.
    datetime = clockAt(14, 30);
    timeSchedule = periods::cleaning;
    chime(*this);
    state = st::cleanSchool;
    wholeCast({st::sea, st::graduation, dueShow()}, [](Character& who) {
        who.taikuNo = 0;
        request(who, who.type == student ? st::cleanSchool : st::freetime);
    });
}

void Main::ClubTime() {
    // The club states belong here, too: once clubs have begun, another call must not turn the
    // clock back to 14:45 and call everybody out of them.
    if (isOneOf(state,
                {st::freetime, st::finStudyAll, st::toTennisClub, st::toSwimmingClub, st::toGameClub, st::toKarateClub,
                 st::toBaskeClub, st::toMusicClub, st::toSoccerClub, st::toCookingClub, st::toGardeningClub}))
        return;
    endLessons();
    chime(*this);
    timeSchedule = periods::clubs;
    datetime = clockAt(14, 45);
    state = st::finStudyAll;
    wholeCast(schoolEvents, [&](Character& who) {
        if (isTownsfolk(who)) return request(who, st::freetime);
        who.taikuNo = 0;
        request(who, st::finStudyAll);
    });
}

// Leaves the school's state as it was; AfterSchool2 sets it to afterSchool. There is no guard, so
// each call sets the clock to 18:00 and rings the bell.
void Main::AfterSchool() {
    datetime = clockAt(18);
    timeSchedule = periods::wayHome;
    chime(*this);
    wholeCast({st::busStop2, st::graduation, dueShow()}, [](Character& who) {
        if (isTownsfolk(who)) {
            if (activityOf(who) != st::freetime) strollInTown(who);
        } else if (!isOneOf(activityOf(who), {st::sea, st::gotoGate2})) {
            // People at the sea are passed over here. AfterSchool2 fetches them with leaveBeach.
            request(who, st::gotoGate2);
        }
    });
}

void Main::AfterSchool2() {
    state = st::afterSchool;
    timeSchedule = periods::evening;
    if (!isWeekend()) datetime = clockAt(19);  // free days end at six
    wholeCast({st::afterSchool, st::home, st::home2, st::busStop2, st::graduation}, [](Character& who) {
        if (comesBack(who)) return;  // out with a friend for the evening
        if (isTownsfolk(who)) {
            if (activityOf(who) != st::freetime) strollInTown(who);
        } else if (activityOf(who) == st::sea) {
            leaveBeach(who, st::afterSchool);
        } else {
            request(who, st::afterSchool);
        }
    });
}
