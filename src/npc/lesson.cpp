// A lesson: everybody runs to the classroom, the first one of the day is opened with a bow, and the teacher fills the
// blackboard until the bell.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/markers.h"

namespace {
void show(const ObjectRef& thing) {
    if (thing) thing->setOn(true);
}
}  // namespace

bool Character::hasLesson() const {
    const float now = main->datetime;
    const int hour = int(now) / 3600;
    const bool begins = std::fmod(now, 3600.f) < 1800 && ((hour >= 8 && hour <= 11) || hour == 13 || hour == 14);
    return begins && !main->isWeekend();
}

void Character::stateCheckUpdate() {
    if (!hasLesson() || state != st::freetime || (type != student && type != classTeacher)) return;
    state = st::gotoClassRoom;
    goalNo = -1;
    newGoal();
}

/// However often the way is blocked.
Routine<> Character::goToMyDesk() {
    do {
        goal = main->getMyDesk(no);
        goalNo = -1;
    } while (!co_await walkToGoal());
}

Routine<> Character::stateGotoClassRoom() {
    stackPoint = 0;
    showTalkText(words("授業が始まる", "My class starts soon."));
    standUp();
    co_await goToMyDesk();
    showTalkText("");
    if (!goal) co_return;
    object().setRotation(goal->rotation());

    if (type == classTeacher)
        co_await giveLesson();
    else
        co_await attendLesson();
}

bool Character::isLessonOpen() const {
    const size_t room = size_t(getMyClassNo(no) - 1);
    return room < Main::startStudy.size() && Main::startStudy[room];
}

Routine<> Character::giveLesson() {
    const size_t room = size_t(getMyClassNo(no) - 1);
    if (isLessonOpen() || room >= Main::startStudy.size()) {
        co_await scaledWait(3, 3);
        co_return showTalkText("");
    }
    showTalkText(words("授業を始めます", "Let's start\n the class"));
    show(ob2);
    Main::startStudy[room] = true;
    Ref<Character> player = person(playerNo);
    ObjectRef seat = main->getMyDesk(playerNo);
    if (room == 0 && player && seat && glm::distance(player->object().position(), seat->position()) < 2) {
        if (player->anim) player->anim->trigger("Greet");
        player->showTalkText(words("お願いします", "Yes,please."));
    }
    co_await scaledWait(3, 3);
    co_await seconds(2);
    auto turnRound = [this] { object().setRotation(object().rotation() * yaw(180)); };
    for (;;) {
        turnRound();
        object().setPosition(object().position() + object().forward() * 0.4f);
        pose("BlackBoard", true);
        showTalkText(chance(0.5f) ? "...." : lecture());
        co_await scaledWait(7, 14);
        co_await seconds(2);
        pose("BlackBoard", false);
        object().setPosition(object().position() - object().forward() * 0.4f);
        turnRound();
        showTalkText(words("わかりましたか？", "Do you understand?"));
        co_await scaledWait(7, 14);
        co_await seconds(2);
    }
}

/// Sits at the desk, and stands up once to greet whoever opens the day's first lesson.
Routine<> Character::attendLesson() {
    hangUpBag(holdItem2, isItemHave2);
    const ObjectRef mine = goal->root();
    seat = takeSeat(*this, mine);
    auto sit = [&](float often) {
        pose(chance(often) ? "SitDown" : "SitDown2", true);
        isSitdown = true;
        object().setPose(mine->position(), yaw(mine->angles().y));
    };
    if (seat) {
        sit(0.7f);
        NormalFace();
        co_await stateGetItemFromDesk();
    } else {
        personalSpace();
        showTalkText(words(lover == playerNo ? "やあ" : sex ? "どけよ" : "どいてよ", "EXCUSE ME!!"));
        LookAtNow(whoHas(*mine));
    }
    if (isLessonOpen()) {
        co_await scaledWait(3, 3);
        co_return showTalkText("");
    }
    while (!isLessonOpen()) co_await nextFrame();

    object().setRotation(goal->rotation());
    if (int teacher = GetNearestTeacher(); teacher >= 0) {
        LookAtTarget(teacher);
        standUp();
        for (int i = 0; i < 3 || (anim && anim->playing("SitDown")); i++) co_await nextFrame();
        LookAtNow(teacher);
        showTalkText(words("お願いします", "Yes,please."));
        show(ob1);
        co_await gesture("Greet");
        while (mine && !seat) {
            seat = takeSeat(*this, mine);
            if (!seat) co_await nextFrame();
        }
        sit(0.6f);
    }
    co_await scaledWait(3, 3);
    showTalkText("");
}
