// What begins when a lesson does: mostly nothing but a chime, for pupils know where to go. One class has a special
// lesson; some days there is an assembly or an examination instead.
#include "core/lessons.h"

#include "character/everybody.h"
#include "core/steps.h"
#include "core/whole_cast.h"
#include "engine/base/random.h"
#include "npc/activities.h"
#include "npc/events.h"
#include "ui/texts.h"

namespace {
struct Lesson {
    const char *japanese, *second;
    int teacher;                              ///< what the class teacher does meanwhile
    const char *japanesePlace, *secondPlace;  ///< where it is
};
constexpr int teaCeremony = 10, teaMaster = 62;
/// By the numbers of the clubs.
constexpr Lesson lessons[] = {{"", "", st::freetime, "", ""},
                              {"テニス", "tennis", st::toTennisClub, "テニスコート", "at the tennis court"},
                              {"水泳", "swimming", st::toSwimmingClub, "プール", "in the pool"},
                              {"ゲーム", "game", st::toGameClub, "視聴覚室", "in the audio-visual room"},
                              {"空手", "karate", st::toKarateClub, "空手道場", "in the karate hall"},
                              {"バスケット", "baske", st::toBaskeClub, "バスケットコート", "at the basketball court"},
                              {"園芸", "gardening", st::toGardeningClub, "庭園", "in the garden"},
                              {"音楽", "music", st::toMusicClub, "2階の音楽室", "in the music room on 2F"},
                              {"調理", "cooking", st::toCookingClub, "3階の調理室", "in the cooking room on 3F"},
                              {"サッカー", "soccker", st::toSoccerClub, "サッカー場", "on the soccer field"},
                              {"茶道", "sadoh", st::freetime, "1階の茶道室", "in the tea room on 1F"}};

const Lesson& lessonWith(int number) { return lessons[number > 0 && number <= teaCeremony ? number : 0]; }

std::string whereItIs(const Lesson& lesson) {
    return filled(words("あなたの組は{lesson}の授業です。\n{place}へ", "Your class has {lesson},\n{place}"),
                  {{"lesson", words(lesson.japanese, lesson.second)},
                   {"place", words(lesson.japanesePlace, lesson.secondPlace)}});
}
}  // namespace

bool isLessonOpen(const Character& who) {
    const size_t room = size_t(Main::getMyClassNo(who.no) - 1);
    return room < Main::startStudy.size() && Main::startStudy[room];
}

int lessonOfClass(const Character& pupil) {
    for (const Character& one : everybody())
        if (one.type == student && one.taikuNo && Main::getMyClassNo(one.no) == Main::getMyClassNo(pupil.no))
            return one.taikuNo;
    return 0;
}

std::string whereLessonIs(const Character& pupil) {
    const int lesson = pupil.main->isLessonHour() ? lessonOfClass(pupil) : 0;
    return lesson ? whereItIs(lessonWith(lesson)) : std::string();
}

void Main::GotoClassRoom() {
    if (isOneOf(state, {st::gotoClassRoom, st::allSchoolMeetings, st::physicalMeasure, st::graduation})) return;
    if (timeSchedule == 3 && canBegin(principal) && chance(0.2f)) return AllSchoolMeetings();
    if (timeSchedule == 4 && canBegin(::nurse) && chance(0.15f)) return physicalMeasure();
    endLessons();
    chime(*this);
    int kind = randomInt(1, teaCeremony);
    if (kind == gameClub) kind = swimmingClub;
    for (Character& who : everybody()) who.taikuNo = 0;  // whoever missed the end of an earlier one
    TaikuClass(randomInt(0, classMax - 1), kind);
    state = st::gotoClassRoom;
    wholeCast(schoolEvents, [](Character& who) {
        if (isDelinquent(who.type)) request(who, st::bad);
    });
}

void Main::TaikuClass(int classNo, int taikuNo) {
    if (classNo < 0 || classNo >= classMax) return;
    const Lesson& lesson = lessonWith(taikuNo);
    // The player's own class comes first.
    tellPlayer(
        getMyClassNo(playerNo) == classNo + 1
            ? whereItIs(lesson)
            : filled(words("あなたの組は教室で授業です\n({class}組は{lesson})",
                           "Your class has a lesson in its classroom\n(class {class}: {lesson})"),
                     {{"class", std::to_string(classNo + 1)}, {"lesson", words(lesson.japanese, lesson.second)}}));
    startStudy[size_t(classNo)] = false;
    int guests = 0;
    wholeCast({st::graduation, st::allSchoolMeetings, st::physicalMeasure}, [&](Character& who) {
        if (isTownsfolk(who) || isSteered(who) || getMyClassNo(who.no) != classNo + 1) return;
        if (who.type == student && who.state != st::gotoLocker) {
            who.taikuNo = taikuNo;
            if (taikuNo == teaCeremony) who.mySadohNo = guests++;
            request(who, st::gotoLocker);
        } else if (who.type == classTeacher && who.state != lesson.teacher && who.taikuNo != taikuNo) {
            who.taikuNo = taikuNo;
            request(who, lesson.teacher);
        }
    });
    if (Ref<Character> master = person(teaMaster); master && taikuNo == teaCeremony) {
        master->mySadohNo = -1;
        master->taikuNo = taikuNo;
        request(*master, st::sadouClub);
    }
}

void Main::AllSchoolMeetings() {
    if (state == st::allSchoolMeetings || !canBegin(principal)) return;
    tellPlayer(words("これより全校集会が行われます", "All School Meetings"));
    endLessons();
    chime(*this);
    state = st::allSchoolMeetings;
    wholeCast({st::sea}, [&](Character& who) {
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
    wholeCast({st::sea}, [&](Character& who) {
        if (isSteered(who)) return;
        bool examined = who.type == ::nurse || (who.type == student && who.sex == sex);
        request(who, examined ? st::physicalMeasure : st::freetime);
    });
}

void Main::Graduation() {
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
        if (!isTownsfolk(who) && !isSteered(who)) request(who, st::graduation);
    });
}
