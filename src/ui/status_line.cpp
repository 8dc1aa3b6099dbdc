// The status line of the game: day, period, time, numbers of people. It also chooses the music.
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/sound/sound.h"
#include "engine/ui/widget.h"
#include "npc/events.h"
#include "ui/status_board.h"
#include "ui/texts.h"

namespace {
/// The event that the whole school is at, even if it takes longer than planned.
int eventNow() {
    // If several go on at once, the first in this order wins.
    for (int event : {st::graduation, st::allSchoolMeetings, st::physicalMeasure})
        if (goesOn(event)) return event;
    return st::none;
}

// The checks run from strongest to weakest: weekend, night, a school event, the clock, then the
// state of the school. An event that overruns therefore keeps its name even after 18:00.
std::string periodName(const Main& main) {
    if (main.isWeekend()) return words("休日", "Holiday");
    if (main.datetime < clockAt(5)) return words("夜", "Night");
    const int event = eventNow();
    if (event == st::none && main.datetime >= clockAt(18)) return words("放課後", "AfterSchool");
    if (event == st::none && main.datetime >= clockAt(11, 30) && main.timeSchedule == periods::lunch)
        return words("昼休み", "LunchTime");
    switch (event == st::none ? main.state : event) {
        case st::gotoClassRoom:
            // Lesson numbers are one behind the schedule: a timeSchedule of 2 gives "Study #1".
            return words("授業中 #", "Study #") + formatNumber(main.timeSchedule - 1);
        case st::gotoSchool:
        case st::gotoGate:
            return words("朝", "Morning");
        case st::cleanSchool:
            return words("掃除時間", "SanityTime");
        case st::finStudyAll:
            return words("部活時間", "ClubTime");
        case st::graduation:
            return words("卒業式", "Graduation");
        case st::allSchoolMeetings:
            return words("全校集会", "AllMeetings");
        case st::physicalMeasure:
            return words("身体測定", "PhysicalMeasure");
        case st::finStudy:
        case st::freetime:
            return words("自由時間", "FreeTime");
        default:
            // From 8:00 on, a state without a name of its own leaves the period empty.
            return main.datetime < clockAt(8) ? words("朝", "Morning") : "";
    }
}

/// Counts people of each kind, and giants separately.
int countPeople(const Main& main) {
    // These counts are shared by the whole program and are added to below, so they must start from
    // 0 on each call.
    Main::stuCount = Main::teaCount = Main::polCount = Main::zomCount = Main::oniCount = Main::vampCount = 0;
    int giants = 0;
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || !isAlive(*who)) continue;
        // Giants are counted on top of their kind: a giant student appears in both numbers.
        if (who->titan > 1) giants++;
        // A studentMax of -1 means no limit; otherwise numbers up to and including it count.
        bool enrolled = main.env1.studentMax == -1 || who->no <= main.env1.studentMax;
        // The order matters, as each person falls into the first kind that fits: a student who
        // became a zombie counts as a zombie only. Students beyond the limit appear in no kind.
        if (who->zomFlag)
            Main::zomCount++;
        else if (who->killerFlag)
            Main::oniCount++;
        else if (who->vampFlag)
            Main::vampCount++;
        else if (isDelinquent(who->type) || (who->type == student && enrolled))
            Main::stuCount++;
        else if (isStaff(who->type))
            Main::teaCount++;
        else if (who->type == sakura)
            Main::polCount++;
    }
    return giants;
}

std::vector<std::string> headCount(const Main& main) {
    // Must run before the list is built, because it fills the counts read below.
    int giants = countPeople(main);
    // Students and staff are listed even at 0, the others only above 0. Without police, zombies
    // move up to third place, so the board's second line depends on the number of entries, not on
    // their kind.
    std::vector<std::string> all{words("\n生徒", " Students ") + std::to_string(Main::stuCount),
                                 words(" 教", " Staff ") + std::to_string(Main::teaCount)};
    auto add = [&](int count, const char* japanese, const char* second) {
        if (count > 0) all.push_back(words(japanese, second) + std::to_string(count));
    };
    add(Main::polCount, " 警", " Police ");
    add(Main::zomCount, " ゾ", " Zom");
    add(Main::oniCount, " 鬼", " Oni");
    add(Main::vampCount, " 吸", " Vmp");
    add(giants, " 巨", " Gia");
    return all;
}

// The order is that of the clips in chooseMusic, and BGMmode holds the same numbers, so both must
// change together.
enum Music { everyday, chase, zombies, seaside, playing, gameOver, hotSpring, graduation };

// The first match wins: the end of the game beats zombies, zombies beat a chase, and a chase beats
// places such as the baths.
Music musicFor(const Main& main) {
    Ref<Character> player = person(main.playerNo);
    if (Main::isGameOver || (player && player->isDead)) return gameOver;
    if (main.isZombie) return zombies;
    for (const Ref<Character>& who : Main::chcc)
        if (who && isAlive(*who) && who->state == st::gotoCapture) return chase;
    if (main.graduation) return graduation;
    if (player && isInBaths(*player)) return hotSpring;
    if (main.playMusic == 1) return playing;
    if (!player) return everyday;
    vec3 at = player->object().position();
    // Either far enough out and low enough, or in a boat, wherever that is.
    bool atSea = (at.z <= -182 && at.y < 5) || (player->isMobile && player->mobileNo == vehicle::boat);
    return atSea ? seaside : everyday;
}

void chooseMusic(Main& main) {
    sound::setCalm(main.isBetween(clockAt(18), clockAt(6)));
    static constexpr const char* clips[] = {Main::se19, Main::se18, Main::se17, Main::se32,
                                            Main::se37, Main::se20, Main::se51, Main::se52};
    const Music music = musicFor(main), before = Music(main.BGMmode);
    // Returning to the current music also drops the waiting time gathered so far.
    if (music == before) return void(main.otherMusicDue = 0);
    // Calm music starts after some seconds, so that it doesn't change each time the player steps into the sea and out
    // again.
    const bool isCalm = music == everyday || music == seaside || music == hotSpring;
    const bool lingers = before != playing && before != gameOver && before != graduation;
    constexpr int settles = 4;  // seconds
    // Counts calls, so the seconds hold if this runs once a second: three calls return here and
    // the fourth changes the music. Other music skips the count and starts at once, and so does
    // calm music after playing, gameOver or graduation.
    if (isCalm && lingers && ++main.otherMusicDue < settles) return;
    main.otherMusicDue = 0;
    main.BGMmode = music;
    Ref<Character> who = person(slot::pianist);  // the ceremony's music goes on until the pianist's speech is over
    if (music == everyday && who && who->state == st::graduation) return;
    main.playBGM(clips[music], isCalm);
}
}  // namespace

std::string Main::numberName(int num) {
    return std::to_string(num) + (num == 1 ? "st" : num == 2 ? "nd" : num == 3 ? "rd" : "th");
}

void Main::updateStatusText() {
    const size_t weekday = size_t(day % 7);
    // Days are stored from 0 and shown from 1, so day 0 is the "1st day". Building this also
    // refreshes the shared head counts, even without a StatusText.
    const StatusParts now{.day = filled(words("{n}day", "{nth} day", "Día {n}"),
                                        {{"n", std::to_string(day + 1)}, {"nth", numberName(day + 1)}}),
                          .weekday = words(weekly[weekday], weeklyE[weekday]),
                          .period = periodName(*this),
                          .clock = getDatetime(),
                          .people = headCount(*this),
                          .step = int(timeSchedule)};
    if (StatusText) {
        const bool isShown = vr == usualView && UImode <= 0;
        std::string line = now.day + "(" + now.weekday + ") " + now.period + " " + now.clock;
        for (const std::string& count : now.people) line += count;
        // While hidden, the line is emptied and the board shrunk; both get their contents back on
        // the next call in the usual view.
        StatusText->setText(isShown ? line : "");
        const Ref<StatusBoard> board = StatusText->object().parent()->childNamed("Status")->get<StatusBoard>();
        isShown ? board->show(now) : board->hide();
    }
    // Stays outside the check above, so that the music follows the game without a status text,
    // too.
    chooseMusic(*this);
    // Entries with an empty name aren't counted.
    MovableKaguCount = int(std::count_if(env1.kaguList.begin(), env1.kaguList.end(),
                                         [](const std::string& name) { return !name.empty(); }));
}
