// What happens when a lesson begins. Usually only a bell rings, since students know where to go. Sometimes a class has
// a special lesson, or there is an assembly or a health check for everybody.
#include "core/lessons.h"

#include <cmath>

#include "character/everybody.h"
#include "core/steps.h"
#include "core/whole_cast.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "npc/activities.h"
#include "npc/events.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
// One row of the lesson table. Each text comes as a pair for words(), Japanese first, so both
// halves have to be filled in together.
struct Lesson {
    const char *japanese, *second;
    int teacher;                              ///< the class teacher's activity during the lesson
    const char *japanesePlace, *secondPlace;  ///< the place, as texts name it
};
/// By club number.
constexpr Lesson lessons[] = {
    {"", "", st::freetime, "", ""},
    {"テニス", "tennis", st::toTennisClub, "体育館の裏のテニスコート", "at the tennis court behind the gym"},
    {"水泳", "swimming", st::toSwimmingClub, "テニスコートの隣のプール", "in the pool beside the tennis court"},
    {"ゲーム", "game", st::toGameClub, "2階の視聴覚室", "in the audio-visual room on 2F"},
    {"空手", "karate", st::toKarateClub, "体育館の隣の空手道場", "in the karate hall beside the gym"},
    {"バスケット", "baske", st::toBaskeClub, "体育館の隣のバスケットコート", "outside, at the court beside the gym"},
    {"園芸", "gardening", st::toGardeningClub, "中庭の花壇", "at the flower beds in the courtyard"},
    {"音楽", "music", st::toMusicClub, "2階、正門から遠い端の音楽室", "in the music room, 2F, far from the gate"},
    {"調理", "cooking", st::toCookingClub, "3階、正門から遠い端の調理室", "in the cooking room, 3F, far from the gate"},
    {"サッカー", "soccker", st::toSoccerClub, "テニスコートの隣のサッカー場", "on the field beside the tennis court"},
    {"茶道", "sadoh", st::freetime, "1階、トイレの先の茶道室", "in the tea room, 1F, past the restrooms"}};

// Rows are found by position, so the table needs one row for each club number from 0 to sadohClub,
// in that order. A number outside 1 to sadohClub, such as -1, gives the empty row 0 and never
// reads past the table.
const Lesson& lessonWith(int number) { return lessons[number > 0 && number <= sadohClub ? number : 0]; }

/// Fills in {lesson}, {place} and, for a coming lesson, {clock}.
std::string about(const std::string& text, const Lesson& lesson, const std::string& clock = {}) {
    // Texts about a lesson that already runs contain no {clock}, so the empty default is enough
    // for them.
    return filled(text, {{"clock", clock},
                         {"lesson", words(lesson.japanese, lesson.second)},
                         {"place", words(lesson.japanesePlace, lesson.secondPlace)}});
}

// Tells a pupil to stay if they are already at the meeting place, and gives directions otherwise.
// The tea ceremony has no place in clubRoom, so it always leads to directions.
std::string whereClassIs(const Character& pupil, int kind) {
    // Height is tested apart from the horizontal distance, so that a person on the floor above
    // doesn't count as present. Someone 9 away along x and 12 along z is at exactly 15, which is
    // no longer "there".
    constexpr float around = 15, sameFloor = 2;
    constexpr vec3 eyes{0, 1.4f, 0};
    const ObjectRef place = clubRoom(*pupil.main, kind);
    const auto isThere = [&](const Character& one) {
        const vec3 way = one.object().position() - place->position();
        return std::hypot(way.x, way.z) < around && std::abs(way.y) < sameFloor;
    };
    // The test for a place has to come first, because isThere reads its position.
    if (place && isThere(pupil)) {
        bool isAlone = true;
        // Everyone with this lesson's number counts, the class teacher included, since TaikuClass
        // gives the number to both.
        for (const Character& one : everybody())
            if (&one != &pupil && one.taikuNo == kind && isThere(one)) isAlone = false;
        // The others stop at the lockers first, so a student who goes there directly is alone for some minutes.
        if (isAlone)
            return words("ここで合っています。\nみんなもすぐに来ます",
                         "You are in the right place.\nThe others are on their way");
        // The place may be next to the student's own classroom.
        if (!lineBlocked(place->position() + eyes, pupil.object().position() + eyes))
            return words("ここで合っています。\nチャイムまでいれば出席です",
                         "You are in the right place.\nStay until the bell");
    }
    // This is also reached by a pupil who is near enough but has a wall between them and the place
    // while the others are already there.
    return about(words("あなたの組は{lesson}の授業です。\n{place}へ", "Your class has {lesson},\n{place}"),
                 lessonWith(kind));
}

// Draws the next special lesson once and keeps it, so that what is announced before the bell is
// also what GotoClassRoom starts. A negative room means that nothing has been drawn yet.
const ComingLesson& comingLesson(Main& main) {
    ComingLesson& coming = main.comingLesson;
    if (coming.room >= 0) return coming;
    // The room counts from 0, while getMyClassNo counts from 1. The lot is kept with the lesson
    // because eventInstead compares it again at each call.
    coming = {randomInt(0, Main::classMax - 1), randomInt(1, sadohClub), randomFloat(0, 1)};
    // The game lesson is never given to a class, so swimming comes up for two of the drawn
    // numbers.
    if (coming.kind == gameClub) coming.kind = swimmingClub;
    return coming;
}

/// The event that replaces this lesson for everybody; `st::none` if there is none.
int eventInstead(Main& main, int period) {
    // The lot is stored, so repeated calls agree as long as canBegin gives the same answer. A lot
    // of 0.17 means an assembly in period 3, but no health check in period 4, where the limit is
    // 0.15.
    const float lot = comingLesson(main).lot;
    if (period == 3 && lot < 0.2f && canBegin(principal)) return st::allSchoolMeetings;
    if (period == 4 && lot < 0.15f && canBegin(::nurse)) return st::physicalMeasure;
    return st::none;
}

/// Tells a student about the event that replaces their lesson. It may last longer than one lesson.
std::string whatReplacesLesson(const Character& pupil) {
    // Asks for the event of this one person, so two pupils can get different answers at the same
    // time. Callers take an empty text as "no event".
    switch (eventFor(pupil)) {
        case st::allSchoolMeetings:
            return words("今は全校集会。\nみんな体育館にいる", "Assembly now: everybody\nis in the gym");
        case st::graduation:
            return words("今は卒業式。\nみんな体育館にいる", "Graduation now: everybody\nis in the gym");
        case st::physicalMeasure:
            return words("今は身体測定。\n授業はない", "Health check now,\nin place of lessons");
        default:
            return {};
    }
}

/// The next lesson, told before the bell. Empty during a lesson, and when there are no more today.
std::string whatComes(const Character& pupil, bool onlyElsewhere) {
    Main& main = *pupil.main;
    const LessonBell bell = nextLesson(main);
    // A negative clock means that no lesson is left today, so this has to be ruled out before the
    // clock is turned into text.
    if (bell.clock < 0 || main.isLessonHour() || main.datetime < clockAt(5)) return {};
    const std::string clock = clockText(bell.clock);
    // An event goes before the special lesson here, in the same order as in GotoClassRoom.
    switch (eventInstead(main, bell.period)) {
        case st::allSchoolMeetings:
            return filled(words("{clock}から全校集会。\n体育館へ", "{clock}: assembly for everybody,\nin the gym"),
                          {{"clock", clock}});
        case st::physicalMeasure:
            return filled(words("{clock}から女子か男子の身体測定。\nほかの人は授業",
                                "{clock}: health check for girls or boys,\nlessons for the others"),
                          {{"clock", clock}});
        default:
            break;
    }
    const ComingLesson& coming = comingLesson(main);
    // The stored room 2 is class 3, hence the + 1.
    if (Main::getMyClassNo(pupil.no) == coming.room + 1)
        return about(words("{clock}から{lesson}の授業。\n{place}へ", "{clock}: your class has {lesson},\n{place}"),
                     lessonWith(coming.kind), clock);
    // Without the test for a chair, a pupil who has none and sits nowhere would count as seated,
    // because both sides would be empty.
    const bool isSeated = pupil.myChair && pupil.seat.place == pupil.myChair;
    // With the bell at 9:00, a seated pupil gets this hint at 8:20, but not at 8:30, when exactly
    // half an hour is left.
    if (isSeated && bell.clock - main.datetime > clockAt(0, 30))
        return filled(
            words("{clock}からこの教室で授業。\n歩く人のボタンの「30分あと」で時間が進む",
                  "{clock}: lesson here, in your classroom. If you\ndon't want to wait, the walker has 30 min later"),
            {{"clock", clock}});
    // The remaining texts are about an ordinary lesson in the classroom, which whereLessonIs
    // leaves out and adviceOnLessons wants.
    if (onlyElsewhere) return {};
    if (isSeated)
        return filled(words("{clock}からこの教室で授業", "{clock}: lesson here,\nin your classroom"),
                      {{"clock", clock}});
    if (isInOwnClassroom(pupil))
        return filled(words("{clock}からこの教室で授業。\n歩く人のボタンの「自分の席」で席に着く",
                            "{clock}: lesson here, in your classroom.\nThe walker takes you to your seat"),
                      {{"clock", clock}});
    return filled(
        words("{clock}から教室で授業。2階の正門側の端。\n歩く人のボタンの「自分の席」ならすぐ着く",
              "{clock}: lesson in your classroom, on 2F at the end\nby the main gate. The walker takes you there"),
        {{"clock", clock}});
}
}  // namespace

// Compares the pupil's position with their own desk. Distance alone isn't enough, because a spot
// in the next room can be closer than 12, so the line between the two must be clear as well.
bool isInOwnClassroom(const Character& pupil) {
    constexpr float length = 12;
    // Raises both ends of the line above the floor, so that it doesn't run along the ground.
    constexpr vec3 eyes{0, 1.4f, 0};
    const ObjectRef desk = pupil.main->getMyDesk(pupil.no);
    if (!desk) return false;
    const vec3 seat = desk->position() + eyes, here = pupil.object().position() + eyes;
    return glm::distance(seat, here) < length && !lineBlocked(seat, here);
}

// Callers must be ready for an empty result, which comes for the tea ceremony, for 0 and for
// unknown numbers. The game club is needed here although comingLesson never picks it, because
// whereClubMeets asks for clubs too.
ObjectRef clubRoom(const Main& main, int club) {
    switch (club) {
        case tennisClub:
            return landmark(main.main2, mark::tennisCourt);
        case swimmingClub:
            return find("/WayPoint/pool");
        case gameClub:
            return find("/WayPoint/game");
        case karateClub:
            return find("/WayPoint/karate");
        case basketClub:
            return find("/WayPoint/baske");
        case gardeningClub:
            return landmark(main.main2, mark::flowerBeds);
        case musicClub:
            return landmark(main.main2, mark::musicRoom);
        case cookingClub:
            return landmark(main.main2, mark::cookingRoom);
        case soccerClub:
            return landmark(main.main2, mark::soccerField);
        default:
            return nullptr;
    }
}

std::string whereClubMeets(const Character& pupil) {
    constexpr float around = 15;
    // This is the distance in all three directions, without the separate test for the floor that
    // whereClassIs makes. A club without a place gives an empty text as well.
    const ObjectRef place = clubRoom(*pupil.main, pupil.clubNo);
    if (!place || glm::distance(place->position(), pupil.object().position()) < around) return {};
    return about(words("あなたの部は今、活動中です。\n{place}へ", "Your club meets now,\n{place}"),
                 lessonWith(pupil.clubNo));
}

bool isLessonOpen(const Character& who) {
    // The conversion to an unsigned number makes one comparison enough: class 0 becomes a huge
    // index and fails the test below, just like a class beyond the end.
    const size_t room = size_t(Main::getMyClassNo(who.no) - 1);
    return room < Main::startStudy.size() && Main::startStudy[room];
}

// Looks at the classmates and not only at the pupil, because TaikuClass skips steered people,
// whose own number stays 0 while their class has a special lesson.
int lessonOfClass(const Character& pupil) {
    for (const Character& one : everybody())
        if (one.type == student && one.taikuNo && Main::getMyClassNo(one.no) == Main::getMyClassNo(pupil.no))
            return one.taikuNo;
    return 0;
}

std::string whereLessonIs(const Character& pupil) {
    if (const std::string event = whatReplacesLesson(pupil); !event.empty()) return event;
    // In a lesson hour without a special lesson this is 0, and whatComes then returns an empty
    // text.
    const int lesson = pupil.main->isLessonHour() ? lessonOfClass(pupil) : 0;
    return lesson ? whereClassIs(pupil, lesson) : whatComes(pupil, true);
}

std::string adviceOnLessons(const Character& pupil) {
    Main& main = *pupil.main;
    if (main.isLessonHour() || !whatReplacesLesson(pupil).empty()) return whereLessonIs(pupil);
    constexpr float soon = clockAt(1);
    // With the bell at 13:00 nothing is said at 11:30. When no lesson is left, the negative clock
    // passes this test, and whatComes returns the empty text.
    if (nextLesson(main).clock - main.datetime > soon) return {};  // lunch comes first
    // Returns a text only every other time, to leave room for other advice.
    const std::string text = whatComes(pupil, false);
    // Flips the flag and uses its old value: the first call finds false and returns the text, the
    // second finds true and returns nothing. The text has to be made before, since drawing a new
    // lesson there rewrites the record that holds the flag.
    const bool isTold = std::exchange(main.comingLesson.isTold, !main.comingLesson.isTold);
    return isTold ? std::string() : text;
}

void Main::GotoClassRoom() {
    // A bell that rings during an event or a running lesson changes nothing, so an event can go on
    // past the next bell.
    if (isOneOf(state, {st::gotoClassRoom, st::allSchoolMeetings, st::physicalMeasure, st::graduation})) return;
    // Has to come before the reset below, because it reads the lot of the announced lesson.
    // Afterwards it would draw a new one, and the announcement could turn out wrong.
    const int event = eventInstead(*this, int(timeSchedule));
    const ComingLesson now = std::exchange(SchoolDay::comingLesson, {});
    // Both events end the lessons and ring the bell themselves, so this returns before that is
    // done here.
    if (event == st::allSchoolMeetings) return AllSchoolMeetings();
    if (event == st::physicalMeasure) return physicalMeasure();
    endLessons();
    chime(*this);
    for (Character& who : everybody()) who.taikuNo = 0;  // clears what was left from an earlier lesson
    // Must follow the loop above, which would otherwise wipe the numbers that this call hands out.
    TaikuClass(now.room, now.kind);
    state = st::gotoClassRoom;
    wholeCast(schoolEvents, [](Character& who) {
        if (isDelinquent(who.type)) request(who, st::bad);
    });
}

void Main::TaikuClass(int classNo, int taikuNo) {
    // Classes count from 0 here, and a number out of range is ignored.
    if (classNo < 0 || classNo >= classMax) return;
    const Lesson& lesson = lessonWith(taikuNo);
    // The player's own class comes first.
    if (const Ref<Character> player = person(playerNo); player && eventFor(*player) == st::none)
        tellPlayer(
            getMyClassNo(playerNo) == classNo + 1
                ? whereClassIs(*player, taikuNo)
                : filled(words("あなたの組は教室で授業です\n({class}組は{lesson})",
                               "Your class has a lesson in its classroom\n(class {class}: {lesson})"),
                         {{"class", std::to_string(classNo + 1)}, {"lesson", words(lesson.japanese, lesson.second)}}));
    // From here on isLessonOpen is false for this class.
    startStudy[size_t(classNo)] = false;
    int guests = 0;
    wholeCast({st::graduation, st::allSchoolMeetings, st::physicalMeasure}, [&](Character& who) {
        if (isTownsfolk(who) || isSteered(who) || getMyClassNo(who.no) != classNo + 1) return;
        // A student who is already on the way to the lockers isn't sent a second time.
        if (who.type == student && who.state != st::gotoLocker) {
            who.taikuNo = taikuNo;
            // Guests are numbered 0, 1, 2 and so on in the order of the loop. The tea master gets
            // -1 below, so she never shares a number with a guest.
            if (taikuNo == sadohClub) who.mySadohNo = guests++;
            request(who, st::gotoLocker);
        } else if (who.type == classTeacher && who.state != lesson.teacher && who.taikuNo != taikuNo) {
            who.taikuNo = taikuNo;
            request(who, lesson.teacher);
        }
    });
    // She is handled outside the loop because she takes part whichever class has the ceremony.
    if (Ref<Character> master = person(reimuNo); master && taikuNo == sadohClub) {  // she is the tea master
        master->mySadohNo = -1;
        master->taikuNo = taikuNo;
        request(*master, st::sadouClub);
    }
}

void Main::AllSchoolMeetings() {
    // Repeats the test for the principal, since this can also be called without going through
    // eventInstead.
    if (state == st::allSchoolMeetings || !canBegin(principal)) return;
    tellPlayer(words("これより全校集会が行われます", "All School Meetings"));
    endLessons();
    chime(*this);
    state = st::allSchoolMeetings;
    wholeCast({st::sea}, [&](Character& who) {
        // Townsfolk get free time instead of the assembly, and steered people are left alone.
        if (!isSteered(who)) request(who, isTownsfolk(who) ? st::freetime : st::allSchoolMeetings);
    });
}

void Main::physicalMeasure() {
    if (state == st::physicalMeasure || !canBegin(::nurse)) return;
    tellPlayer(words("これより身体測定が行われます", "Physical measurement"));
    endLessons();
    chime(*this);
    state = st::physicalMeasure;
    const int sex = chance(0.3f);
    // Sets the mark anew for everybody, which also clears marks from an earlier check. It has to
    // be complete before the loop below reads it.
    for (Character& who : everybody()) who.isToBeMeasured = who.type == student && who.sex == sex;
    wholeCast({st::sea}, [&](Character& who) {
        if (isSteered(who)) return;
        request(who, who.type == ::nurse || who.isToBeMeasured ? st::physicalMeasure : st::freetime);
    });
}

void Main::Graduation() {
    // Unlike the assembly and the health check, a ceremony that can't start tells the player why.
    if (goesOn(st::graduation))
        return tellPlayer(words("卒業式はまだ続いています", "The graduation ceremony is still going on"));
    if (!canBegin(principal))
        return tellPlayer(
            words("校長先生がいないので卒業式はできません", "No graduation ceremony: the principal can't come"));
    tellPlayer(words("これより卒業式が行われます", "Graduation ceremony"));
    endLessons();
    chime(*this);
    state = st::graduation;
    wholeCast({st::sea, st::ski}, [&](Character& who) {
        // Townsfolk get no request at all here, so they carry on with what they are doing.
        if (!isTownsfolk(who) && !isSteered(who)) request(who, st::graduation);
    });
}
