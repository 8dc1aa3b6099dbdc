// Restrooms, with a few closed cabins.
#include "character/claims.h"
#include "character/everybody.h"
#include "character/walking.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "town/errands.h"
#include "ui/texts.h"
#include "world/doors.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
constexpr float urgent = 80, atEase = 20;

struct Unseen {
    ObjectRef who;
    explicit Unseen(Object& who) : who(who) { who.setHidden(true); }
    Unseen(const Unseen&) = delete;
    ~Unseen() {
        if (who) who->setHidden(false);
    }
};
}  // namespace

bool isCabinFree(const ObjectRef& cabin, const Character& who) {
    constexpr float inside = 0.9f;
    return cabin && !isTaken(*cabin, who) &&
           std::none_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& body) {
               return body && isBody(*body) && glm::distance(body->object().position(), cabin->position()) < inside;
           });
}

namespace {
Seat takeCabin(const Character& who, std::vector<ObjectRef> cabins) {
    std::erase_if(cabins, [&](const ObjectRef& cabin) { return !isCabinFree(cabin, who); });
    return takeNearest(who, cabins);
}
}  // namespace

namespace {
/// A few steps through the door, where no path leads. Ends early for somebody who is taken elsewhere.
Routine<> stepTo(Character& who, vec3 to) {
    constexpr float pace = 1.2f, longest = 1.5f, elsewhere = 2;
    for (float left = longest; left > 0 && who.object().position() != to; left -= frameTime) {
        if (glm::distance(who.object().position(), to) > elsewhere) break;
        const vec3 here = who.object().position(), next = moveTowards(here, to, pace * Main::speed4 * frameTime);
        who.object().setPose(next, lookYaw(to - here, who.object().rotation()));
        setPace(who, pace);
        co_await nextFrame();
    }
    setPace(who, 0);
}

Routine<> openCabin(Character& who, const Object& cabin) {
    constexpr float opens = 0.4f;
    if (const Ref<FoldingDoor> door = FoldingDoor::at(cabin.position())) door->open();
    co_await who.scaledWait(opens, opens);
}
}  // namespace

Routine<> useCabin(Character& who, ObjectRef cabin) {
    constexpr float shuts = 0.9f;
    const bool isPlayer = ::isPlayer(who);
    letGo(who);
    const vec3 before = who.object().position();
    auto isInside = [&] { return cabin && glm::distance(who.object().position(), cabin->position()) < 1.5f; };
    const bool needed = who.urine >= atEase;
    who.showTalkText("");
    Holding busy(who, isPlayer ? &Character::freeze : &Character::wait);
    co_await openCabin(who, *cabin);
    if (!isInside()) co_return;
    co_await stepTo(who, cabin->toWorld({0.08f, 0, -0.05f}));
    co_await who.scaledWait(shuts, shuts);
    {
        const Unseen behindDoor(who.object());
        who.object().setRotation(cabin->rotation());
        const float stay = isPlayer ? randomFloat(2, 3) : randomFloat(6, 12);
        for (float left = stay / Main::speed4; left > 0 && isInside(); left -= frameTime) co_await nextFrame();
        if (!isInside()) co_return;  // the person was moved elsewhere
        who.urine = 0;
        who.playSound(Main::se12);
    }
    co_await openCabin(who, *cabin);
    if (!isInside()) co_return;
    co_await stepTo(who, before);
    if (!needed) co_return;
    who.showTalkText(words("すっきり", "I feel so much better"));
    who.smileSakura();
    who.emotion += 10;
}

namespace {
/// Walks to a cabin and uses it.
Routine<> goToCabin(Character& who, ObjectRef cabin) {
    who.goalBias = vec3(0);
    if (cabin && co_await who.walkTo(cabin) && who.urine >= atEase) co_await useCabin(who, cabin);
}

/// The nearest restroom that this person may use. Nothing if all are far away.
ObjectRef restroomNear(const Character& who) {
    const ObjectRef rooms[] = {who.main->pointAt(point::toilet),
                               who.sex ? landmark(who.main2, mark::boysRoom) : who.toilet03,
                               who.sex ? nullptr : landmark(who.main2, mark::girlsRoom2)};
    ObjectRef nearest;
    float best = 25;  // metres
    for (const ObjectRef& room : rooms)
        if (const float away = room ? glm::distance(room->position(), who.object().position()) : best; away < best)
            nearest = room, best = away;
    return nearest;
}

/// False for people who are busy, at a table, or in a vehicle with a friend. They go later.
bool canLeave(const Character& who) {
    return !who.wait && !who.freeze && !who.isJailed && !who.isCommunicate && !who.isSitdown && !isDriving(who) &&
           !who.object().parent();
}
}  // namespace

std::string whereRestroomIs(const Character& who) {
    if (who.urine < urgent) return {};
    return who.sex ? words("学校のトイレは1階、職員室の先の角を曲がったところ。\n自宅にもある",
                           "At school the restroom is on 1F, past the staff\nroom and round the corner. There is one "
                           "at home, too")
                   : words("学校のトイレは1階、職員室の先の角を曲がったところ。\nカフェの横と、自宅にもある",
                           "At school the restroom is on 1F, past the staff\nroom and round the corner. Others: by the "
                           "cafe, and at home");
}

void feelBladder(Character& player) {
    if (player.urine < urgent || player.zomFlag || player.isDead || player.isSleep || player.sleep) return;
    constexpr double pause = 60;
    constexpr float lasts = 6;
    const bool isFirst = player.grumbled < 0, isUrgent = player.urine >= 100;
    const bool isSilent = !player.fukidasi || player.fukidasi->text().empty();
    if (isFirst && !isUrgent && player.mesTimer > 0) return;  // waits until the player has read the current message
    if (isSilent && !player.isCommunicate && timeNow() - player.grumbled > pause) {
        if (isFirst) player.showMessage(whereRestroomIs(player));
        player.grumbled = timeNow();
        player.showTalkText(words("トイレ行きたい", "I need\n the restroom."));
        player.ballonTalkTimer = lasts;
    }
    const ObjectRef room = isUrgent && canLeave(player) ? restroomNear(player) : nullptr;
    if (!room) return;
    player.showTalkText(words("間に合った…", "I just made it."));
    player.urine = 0;
    player.emotion -= 20;
    player.main->warp(&player, room->position());
    player.showMessage(
        words("もう我慢できず、トイレに駆け込んだ", "You couldn't wait any longer,\nand ran to the restroom"));
}

ObjectRef cabinOfHost(const Character& who) {
    constexpr float atHome = 15;
    const Ref<Character> host = person(who.leaderNo);
    const ObjectRef cabin = who.main->pointAt(point::toilet);
    auto isThere = [&](const Character& one) {
        return glm::distance(one.object().position(), cabin->position()) < atHome;
    };
    return host && cabin && isThere(*host) && isThere(who) ? cabin : nullptr;
}

Routine<> Character::stateGotoToilet() {
    // The hall with the wash basins, where people wait.
    const ObjectRef own = cabinOfHost(*this), hall = own ? own : goal;
    std::vector<ObjectRef> cabins = {Main::Toilet01Pos, Main::Toilet02Pos};
    if (own) goal = own, goalBias = vec3(0), cabins = {own};  // goes exactly there, since the garden is right beside it
    if (hall && hall == landmark(main2, mark::girlsRoom2)) cabins = {landmark(main2, mark::girlsRoom2Cabin)};

    co_await scaledWait(2, 3);
    speed = randomFloat(2, 4);
    standUp();
    if (urine < urgent || !hall || !co_await walkToGoal()) co_return goOnWith(st::freetime);
    personalSpaceMini();
    Seat mine = takeCabin(*this, cabins);
    if (!mine) {
        showTalkText(words("早く出ろー", "hurry up"));
        angrySakura();
    }
    while (!mine) {
        if (urine < urgent) co_return goOnWith(st::freetime);
        co_await nextFrame();
        mine = takeCabin(*this, cabins);
    }
    co_await goToCabin(*this, mine.place);
    mine.giveBack();
    if (own) co_return goOnWith(st::freetime);
    goal = hall;
    if (co_await walkToGoal() && goal) object().setRotation(goal->rotation());
    personalSpaceMini();
    co_await scaledWait(3, 4);
    goOnWith(st::freetime);
}

namespace {
/// Boys are surprised to see a girl in their restroom.
Routine<> wonderAtGirl(Character& who) {
    constexpr float near = 5;
    for (Character& girl : everybody()) {
        if (girl.sex || !isAlive(girl) || !girl.inMensToilet || !who.lookable(girl.no, near)) continue;
        const Holding still(who, &Character::wait);
        who.LookAtNow(girl.no);
        who.showTalkText(words("なんで\nいるの？", "Why？"));
        co_await who.scaledWait(3, 6);
        co_return;
    }
}
}  // namespace

Routine<> Character::stateMensToilet() {
    const ObjectRef own = cabinOfHost(*this), room = own ? own : landmark(main2, mark::boysRoom);
    if (urine < atEase || !room) co_return goOnWith(st::freetime);
    if (fukidasi && fukidasi->text().empty())  // during a lesson the person has told the teacher already
        showTalkText(words("男子トイレに行きます", "I'll go to\n the boys restroom."));
    standUp();
    for (bool wonders = true; urine >= atEase;) {
        if (glm::distance(object().position(), room->position()) > 2) {
            if (!co_await walkNear(room->position())) {
                co_await scaledWait(1, 3);
                continue;
            }
            personalSpaceMini();
        }
        if (inMensToilet && std::exchange(wonders, false)) co_await wonderAtGirl(*this);
        if (Seat cabin = takeCabin(*this, own ? std::vector{own} : main2->mensToilets)) {
            co_await goToCabin(*this, cabin.place);
            continue;
        }
        showTalkText(words("早く出ろー", "hurry up"));
        angrySakura();
        co_await scaledWait(2, 4);
    }
    goOnWith(st::freetime);
}
