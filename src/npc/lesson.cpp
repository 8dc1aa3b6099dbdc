// A lesson: students run to the classroom, greet the teacher, and watch the blackboard fill until the bell.
#include "character/character.h"
#include "character/poses.h"
#include "core/lessons.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/clubs.h"
#include "npc/doing.h"
#include "npc/events.h"
#include "ui/texts.h"
#include "world/seats.h"

namespace {
Routine<> giveLesson(Character& who);
Routine<> attendLesson(Character& who);

void show(const ObjectRef& thing) {
    if (thing) thing->setOn(true);
}
/// Shows the chalk during the lesson.
struct InHand {
    ObjectRef thing;
    explicit InHand(ObjectRef what) : thing(std::move(what)) { show(thing); }
    InHand(const InHand&) = delete;
    ~InHand() {
        if (thing) thing->setOn(false);
    }
};

/// The blackboard in the room where this person teaches.
ObjectRef boardOf(const Character& who) {
    const ObjectRef room = who.goal ? who.goal->parent() : nullptr;
    return room ? room->childNamed("board") : nullptr;
}

/// Says a sentence of the lesson, or only writes it. It stays on the blackboard until the next one.
std::string teach(const Character& who) {
    const std::string said = Character::lecture();
    if (const ObjectRef board = boardOf(who))
        for (size_t i = 0; i < Phrases::teach.size(); i++)
            if (ObjectRef written = board->childNamed(std::to_string(i)))
                written->setOn(said == words(Phrases::teachJ[i], Phrases::teach[i]));
    return chance(0.5f) ? "...." : said;
}
}  // namespace

int lessonElsewhere(const Character& who) {
    if (!who.taikuNo) return st::none;
    if (who.type == student) return st::gotoLocker;
    const ClubHour* hour = clubHourOf(who.taikuNo);
    return hour ? hour->state : int(st::none);
}

bool Character::hasLesson() const {
    if ((type != student && type != classTeacher) || !main->isLessonHour() || inBeach) return false;
    // If an assembly replaced a lesson, nobody makes up for the rest of it.
    return !isOneOf(main->state, {st::allSchoolMeetings, st::graduation}) && eventFor(*this) == st::none;
}

void Character::stateCheckUpdate() {
    if (state != st::freetime) return;
    int next = afterInterruption(*this);  // people who belong to an assembly or the health check go back there first
    if (next == st::freetime && hasLesson()) next = taikuNo ? lessonElsewhere(*this) : int(st::gotoClassRoom);
    if (next == st::freetime || next == st::none) return;
    state = next;
    goalNo = -1;
    newGoal();
}

/// Keeps trying until the person is at the desk.
Routine<> goToMyDesk(Character& who) {
    while (!co_await who.walkTo(who.main->getMyDesk(who.no))) continue;
}

Routine<> Character::stateGotoClassRoom() {
    stackPoint = 0;
    showTalkText(words("授業が始まる", "My class starts soon."));
    standUp();
    if (type == student && (isInSportswear(*this) || isDressedToSwim(*this)))
        setSchoolUniform();  // the bell rang before they reached the locker
    co_await goToMyDesk(*this);
    showTalkText("");
    if (!goal) co_return;
    object().setRotation(goal->rotation());

    if (type == classTeacher)
        co_await giveLesson(*this);
    else
        co_await attendLesson(*this);
}

namespace {
size_t roomOf(const Character& who) { return size_t(Character::getMyClassNo(who.no) - 1); }

Routine<> openLesson(Character& who) {
    who.showTalkText(words("授業を始めます", "Let's start\n the class"));
    Main::startStudy[roomOf(who)] = true;
    Ref<Character> player = person(Character::playerNo);
    ObjectRef seat = who.main->getMyDesk(Character::playerNo);
    if (roomOf(who) == 0 && player && seat && glm::distance(player->object().position(), seat->position()) < 2) {
        if (player->anim) player->anim->trigger("Greet");
        player->showTalkText(words("お願いします", "Yes,please."));
    }
    co_await who.scaledWait(3, 3);
    co_await seconds(2);
}

/// The step that brings the chalk of an outstretched arm to the board.
vec3 stepToBoard(const Character& who) {
    constexpr float arm = 0.46f;
    const ObjectRef board = boardOf(who);
    const vec3 ahead = who.object().forward();
    return board ? ahead * (glm::dot(board->position() - who.object().position(), ahead) - arm * sizeOf(who)) : vec3(0);
}

/// Teaches the lesson. Goes on with it after an interruption.
Routine<> giveLesson(Character& who) {
    if (roomOf(who) >= Main::startStudy.size()) co_return;
    const InHand chalk(who.ob2);
    if (!isLessonOpen(who)) co_await openLesson(who);
    auto turnRound = [&who] { who.object().setRotation(who.object().rotation() * yaw(180)); };
    for (;;) {
        turnRound();
        const vec3 step = stepToBoard(who);
        who.object().setPosition(who.object().position() + step);
        who.pose("BlackBoard", true);
        who.showTalkText(teach(who));
        co_await who.scaledWait(7, 14);
        co_await seconds(2);
        who.pose("BlackBoard", false);
        who.object().setPosition(who.object().position() - step);
        turnRound();
        who.showTalkText(words("わかりましたか？", "Do you understand?"));
        co_await who.scaledWait(7, 14);
        co_await seconds(2);
    }
}

}  // namespace

void askForSeat(Character& who, const Object& seat) {
    who.personalSpace();
    who.showTalkText(words(who.lover == Character::playerNo ? "やあ" : who.sex ? "どけよ" : "どいてよ", "EXCUSE ME!!"));
    who.LookAtNow(takenBy(seat, who));
}

Routine<bool> waitForSeat(Character& who, ObjectRef seat) {
    constexpr float each = 2.5f;
    for (float patience = 20; seat && isTaken(*seat, who); patience -= each) {
        if (patience <= 0) co_return false;
        askForSeat(who, *seat);
        co_await seconds(each);
        who.showTalkText("");
    }
    co_return seat != nullptr;
}

namespace {
/// Sits at the desk, and stands up once to greet the teacher.
Routine<> attendLesson(Character& who) {
    who.hangUpBag(who.holdItem2, who.isItemHave2);
    const ObjectRef desk = who.goal, mine = who.myChair ? who.myChair : desk->root();
    who.seat = takeSeat(who, mine);
    auto waitForSeat = [&]() -> Routine<> {
        while (mine && !who.seat) {
            who.seat = takeSeat(who, mine);
            if (!who.seat) co_await nextFrame();
        }
    };
    auto sit = [&](float often) {
        const bool writes = !chance(often) && who.titan <= 1;  // a giant can't write with the desk on their lap
        takePose(who, writes ? Pose::write : Pose::sit);
        placeOn(who, *mine);
    };
    if (who.seat) {
        sit(0.7f);
        who.NormalFace();
        co_await who.stateGetItemFromDesk();
    } else {
        askForSeat(who, *mine);
    }
    if (isLessonOpen(who)) {
        co_await who.scaledWait(3, 3);
        who.showTalkText("");
        if (who.seat) co_return;
        co_await waitForSeat();
        if (mine) sit(0.6f);
        co_return;
    }
    while (!isLessonOpen(who)) co_await nextFrame();

    if (desk) who.object().setRotation(desk->rotation());
    if (int teacher = who.GetNearestTeacher(); teacher >= 0) {
        who.LookAtTarget(teacher);
        who.standUp();
        while (getsUp(who)) co_await nextFrame();
        who.LookAtNow(teacher);
        who.showTalkText(words("お願いします", "Yes,please."));
        show(who.ob1);
        co_await who.gesture("Greet");
        co_await waitForSeat();
        if (mine && who.seat) sit(0.6f);
    }
    co_await who.scaledWait(3, 3);
    who.showTalkText("");
}
}  // namespace
