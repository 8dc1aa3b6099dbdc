/*
 * Runs the game through fights, bites and whims, then measures what state they leave behind. Chaos
 * makes people strike each other, checks them about once a game minute and gathers faults for one
 * report. Day only watches: it samples the town every 20 frames and prints sums that can be
 * compared between games. watchChaos keeps one Chaos over the fights, the quiet morning and the
 * report, because its counters must carry over, while watchAftermath drops its Chaos after the
 * fights and takes a new Day for each of the two days it measures.
 */
#include "bodies_chaos.h"

#include <cstdio>
#include <map>
#include <set>

#include "bodies_stage.h"
#include "character/everybody.h"
#include "combat/blows.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/clubs.h"
#include "social/conversations.h"
#include "ui/buttons.h"
#include "whims.h"
#include "world/animals/animals.h"
#include "world/games/balls.h"
#include "world/markers.h"
#include "world/rides/rides.h"
#include "world/seats.h"

namespace {
class Chaos {
public:
    explicit Chaos(Main& main) : main_(main) {}
    /// Plays until this time of a day, counted from 0. Everybody but the player takes part.
    void play(int day, float clock, bool isFight);
    void lookAtMorning();
    void tell() const;

private:
    void strike(Character& who);
    void look(Character& who);
    void complain(const Character& who, const std::string& what);

    Main& main_;
    int blows_ = 0, deaths_ = 0, arrests_ = 0, living_ = 0, seated_ = 0;
    // The clock time from which the next round of look() is due.
    float nextLook_ = 0;
    std::map<int, int> held_, jailed_;  ///< minutes without a break
    std::set<int> dead_, locked_;
    std::set<std::string> known_;
    std::vector<std::string> faults_;
};

void Chaos::complain(const Character& who, const std::string& what) {
    const vec3 at = who.object().position();
    // The clock counts seconds: 30000 gives minute 500, printed as 08:20.
    const int minute = int(main_.datetime) / 60;
    char text[160];
    std::snprintf(text, sizeof text, "#%d %s %s (first on day %d at %02d:%02d, %.0f %.0f %.0f)", who.no,
                  std::string(st::name(who.state)).c_str(), what.c_str(), main_.day, minute / 60, minute % 60,
                  double(at.x), double(at.y), double(at.z));
    // The key is the number plus the complaint, so a fault that lasts is listed once per person,
    // with the state, time and place of its first sighting.
    if (known_.insert(std::to_string(who.no) + what).second) faults_.push_back(text);
}

// Hits the first person found within 1.5 m, not the nearest, and does nothing if nobody is that
// close. About 7 of 10 blows are kicks; the others deal 5 to 60 damage directly.
void Chaos::strike(Character& who) {
    constexpr float reach = 1.5f;
    if (!isFree(who) || who.isSitdown) return;
    for (Character& other : everybody()) {
        if (&other == &who || flatDistance(other.object().position(), who.object().position()) > reach) continue;
        blows_++;
        who.LookAtNow(other.no);
        if (chance(0.7f)) return kickAt(who);
        other.timer3 = 0;
        return other.getDamage2(who.no, "Spine", other.object().position() + vec3(0, 1, 0), who.object().forward(), 13,
                                randomFloat(5, 60));
    }
}

/// Checks a person once a minute.
void Chaos::look(Character& who) {
    constexpr int longHeld = 90, day = 24 * 60;
    if (who.isExit) return;
    // insert() reports true just for a new number, so a body seen minute after minute counts as
    // one death. The erase below lets somebody who was revived count again. Arrests work the same
    // way with locked_.
    if (who.isDead) return void(deaths_ += dead_.insert(who.no).second);
    dead_.erase(who.no);
    if (who.isJailed)
        arrests_ += locked_.insert(who.no).second;
    else
        locked_.erase(who.no);
    // Counts checks in a row and falls back to 0 at the first one without a hold. People attached
    // to a parent object don't count as held. The complaint comes at the 91st check in a row.
    held_[who.no] = (who.freeze || who.wait) && !who.object().parent() ? held_[who.no] + 1 : 0;
    jailed_[who.no] = who.isJailed ? jailed_[who.no] + 1 : 0;
    if (held_[who.no] > longHeld) complain(who, "is held");
    if (jailed_[who.no] > day) complain(who, "has been locked up for a day");
    // Carrying is recorded on both sides, so the bearer must exist and name this person in return.
    const Ref<Character> bearer = person(who.isDakkoed);
    if (who.isDakkoed >= 0 && (!bearer || bearer->isDakko != who.no)) complain(who, "is carried by nobody");
    if (who.targetedTeacher >= 0) complain(who, "is cared for, though alive");
}

// Stops once both the day and the clock have been reached. With a clock of 0 that is as soon as
// the day begins; a later call with the same day and 8:20 plays on into that morning.
void Chaos::play(int day, float clock, bool isFight) {
    for (long i = 0; main_.day < day || main_.datetime < clock; i++) {
        frames(1);
        // Cleared after every frame, and the player is healed below, so that the run goes on when
        // the player dies.
        Main::isGameOver = false;
        if (Ref<Character> player = person(Character::playerNo); player->isDead) player->Heal(player->no);
        // Every 60th frame each person but the player has a 3% chance to strike.
        if (isFight && i % 60 == 0)
            for (Character& who : everybody())
                if (who.no != Character::playerNo && chance(0.03f)) strike(who);
        // A larger difference means that a new day has begun.
        if (main_.datetime < nextLook_ && nextLook_ - main_.datetime <= 120) continue;
        // Counts from the present clock, not from the old value, so minutes skipped at high speed
        // aren't made up for, and a clock that has started again gets a fitting next time.
        nextLook_ = main_.datetime + 60;
        for (const Ref<Character>& who : Main::chcc)
            if (who && who->no != Character::playerNo) look(*who);
    }
}

void Chaos::lookAtMorning() {
    for (Character& who : everybody()) {
        if (who.no == Character::playerNo || who.type > classTeacher) continue;
        living_++;
        const ObjectRef desk = main_.getMyDesk(who.no);
        // Being within 2 m of one's own desk is enough; whether the person really sits isn't
        // asked. Those with taikuNo set pass without a desk, and others without a desk are
        // reported.
        const bool sits = who.taikuNo || (desk && flatDistance(desk->position(), who.object().position()) < 2);
        seated_ += sits;
        if (!sits) complain(who, "isn't in the lesson");
        if (who.freeze || who.wait) complain(who, "is held in the morning");
    }
    // A seat should be given up when its owner dies or leaves, or else nobody new can be told from
    // its former owner.
    for (const Ref<chair>& seat : everyOf<chair>())
        if (Ref<Character> owner = person(whoHas(seat->object())); owner && (owner->isDead || owner->isExit))
            complain(*owner, "keeps " + seat->object().path());
}

void Chaos::tell() const {
    std::printf("%d blows, %d deaths, %d arrests; on the next morning %d live and %d are in the lesson\n", blows_,
                deaths_, arrests_, living_, seated_);
    for (const std::string& what : faults_) std::printf("    %s\n", what.c_str());
}
}  // namespace

namespace {
/// Figures of a day in town, to compare two games.
class Day {
public:
    explicit Day(Main& main) : main_(main) {}
    void play(int day);
    void tell() const;

private:
    void look();
    void count(const Character& who);

    Main& main_;
    // Sums of samples, not numbers of people: somebody alive during 100 looks adds 100 to "alive".
    // The map also sorts the printed lines by name, which makes two outputs easy to compare.
    std::map<std::string, double> sums_;
    std::map<const Object*, vec3> pets_;
    std::map<int, Order::Stage> orders_;
    bool isBeyond_ = false;
};

void Day::count(const Character& who) {
    if (who.type >= zombie) return;
    sums_["alive"]++;
    if (who.zomFlag) sums_["zombies"]++;
    const int activity = activityOf(who);
    const bool isLesson = main_.isLessonHour() && main_.state == st::gotoClassRoom;
    if (isLesson && who.type == student) {
        const bool isThere = activity == st::gotoClassRoom && who.isSitdown;
        sums_[isThere ? "in class" : std::string("misses it: ") + st::name(activity)]++;
    }
    // Clubs are numbered in a row from tennisClub, and the first number without an hour ends the
    // loop.
    for (int club = tennisClub; const ClubHour* hour = clubHourOf(club); club++)
        if (activity == hour->state) sums_[std::string("club ") + st::name(activity)]++;
    if (who.isCommunicate) sums_["talks"]++;
    if (const ObjectRef car = carrierOf(who)) sums_["rides " + car->name().text()]++;
    const Order::Stage stage = who.ordered.stage;
    // The exchange remembers the stage last seen, so an order adds one when it turns to served and
    // nothing while it stays so.
    if (std::exchange(orders_[who.no], stage) != stage && stage == Order::served)
        sums_["served at " + std::to_string(int(who.ordered.counter))]++;
}

void Day::look() {
    for (Character& who : everybody())
        if (!isPlayer(who)) count(who);
    for (const Ref<animal>& pet : everyOf<animal>()) {
        // A pet seen for the first time starts from its present place and so adds no distance.
        vec3& before = pets_.try_emplace(&pet->object(), pet->object().position()).first->second;
        sums_["pets' metres"] += double(flatDistance(std::exchange(before, pet->object().position()), before));
    }
    if (main_.tball1) {
        // Counts changes of side in either direction. A ball that crosses and returns between two
        // looks goes unnoticed.
        const bool isBeyond = main_.tball1->position().z > court::net;
        if (std::exchange(isBeyond_, isBeyond) != isBeyond) sums_["tennis balls over the net"]++;
    }
}

void Day::play(int day) {
    // Runs until the given day is over, so main_.day is one higher afterwards; tell() subtracts
    // that one again.
    for (long i = 0; main_.day <= day; i++) {
        frames(1);
        constexpr int often = 20;
        if (i % often == 0) look();
    }
}

void Day::tell() const {
    std::printf("day %d\n", main_.day - 1);
    for (const auto& [what, sum] : sums_) std::printf("    %-28s %8.0f\n", what.c_str(), sum);
    std::fflush(stdout);
}

/// Plays with random bites, while the player acts on whims.
void runWild(Main& main, int days) {
    Whims whims;
    for (long i = 0; main.day < days; i++) {
        whims.play();
        frames(1);
        constexpr int often = 6000;
        // Acts on frame 0 and every 6000th after it: one random free person is turned, then
        // another random pick is killed if already a zombie.
        if (i % often) continue;
        const int no = randomInt(3, 60);
        if (const Ref<Character> who = person(no); who && isFree(*who)) who->makeZombie(no);
        if (const Ref<Character> who = person(randomInt(3, 60)); who && who->zomFlag)
            who->kill(who->object().forward(), 8);
    }
}
}  // namespace

void watchAftermath(int days) {
    Main& main = *gameManager();
    Main::speed4 = 7;
    if (days < 0) beginDay(main, -days);
    // With 6 days, whims and bites run until day 3 and fights until day 6. With 0, 1 or a negative
    // number this is skipped.
    if (days > 1) {
        runWild(main, days / 2);
        Chaos(main).play(days, 0, true);
    }
    person(Character::playerNo)->RestoreZombie(Character::playerNo);  // otherwise others would follow them for ever
    main.onButtonClick(int(UiPanel::SetupMenu), 44);
    main.pause = false;
    Main::speed4 = 3;
    for (int quiet = 0; quiet < 2; quiet++) {
        Day day(main);
        day.play(main.day);
        day.tell();
    }
}

void watchChaos(int days) {
    Main::speed4 = 7;
    Chaos chaos(*gameManager());
    chaos.play(days, 0, true);
    // Without new fights from here on, so that what is still wrong at 8:20 has outlasted them.
    chaos.play(days, clockAt(8, 20), false);
    chaos.lookAtMorning();
    chaos.tell();
}
