// Prisoners sit in the cell until the next bell, but at least for a while and never all night. In the player's basement
// people play hide-and-seek.
#include "combat/captivity.h"

#include <span>

#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "character/walking.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "core/steps.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "npc/requests.h"
#include "social/closeness.h"
#include "ui/texts.h"
#include "world/landmarks.h"

bool isArrested(const Character& who) {
    if (isPlayer(who) && Main::isGameOver) return !who.isDead;
    const Ref<Character> captor = person(who.isDakkoed);
    return who.isJailed || (captor && captor->state == st::gotoPrison);
}

namespace {
double now(const Main& main) { return main.day * double(clockAt(24)) + double(main.datetime); }

double endOfCell(const Main& main) {
    constexpr float least = clockAt(0, 10), most = clockAt(1);
    const float bell = nextBell(main) - main.datetime;
    return now(main) + double(bell < 0 ? most : std::clamp(bell, least, most));
}

void lockUp(Character& captor, Character& who, const ObjectRef& cell) {
    who.isJailed = true;
    who.cellOpens = endOfCell(*who.main);
    letGo(captor);
    vec3 place = cell->position();
    for (int tries = 0; tries < 10; tries++) {
        const vec3 at = cell->position() + vec3(randomFloat(-2, 2), 0, randomFloat(-2.5f, 2.5f));
        if (!isAnybodyAt(at, 0.8f, who)) {
            place = at;
            break;
        }
    }
    who.object().setPosition(place);
    who.sadSakura();
    who.state = st::basement;
    who.newGoal();
    captor.LookAtNow(who.no);
}
}  // namespace

Routine<> Character::stateGotoPrison() {
    const ObjectRef door = landmark(main2, mark::prisonDoor), cell = landmark(main2, mark::prisonCell);
    Ref<Character> captive = person(isDakko);
    if (!captive || !door || !cell) co_return goOnWith(st::freetime);
    const FreeHand hand(*this);  // a rifle would stick through the captive
    speed = 4;
    showTalkText(words("連行します", "I'll go to prison"));
    angrySakura();
    constexpr float patience = 120;  // walking to the town takes half of this
    runTo(*this, door->position());
    for (float time = 0; !isGoal && time < patience && isDakko == captive->no; time += frameTime * Main::speed4) {
        if (isGoal2) {
            co_await scaledWait(2, 2);
            runTo(*this, door->position());
        }
        co_await nextFrame();
        if (!captive) break;
    }
    if (captive && isDakko == captive->no) {
        if (!isGoal) object().setPosition(door->position());
        showTalkText(words("反省しろ", "You should reflect"));
        angrySakura();
        lockUp(*this, *captive, cell);
        co_await scaledWait(10, 10);
    }
    goOnWith(st::freetime);
}

bool isBelowHouse(const Character& who) {
    constexpr float farthest = 12;
    const ObjectRef basement = landmark(who.main2, mark::basement);  // the cell is marked as a basement, too
    return who.inBasement && basement && glm::distance(basement->position(), who.object().position()) < farthest;
}

namespace {
/// True for people who play hide-and-seek in the basement. They aren't captives, and the game ends.
bool playsHiding(const Character& who) { return isBelowHouse(who) && !who.isJailed && !who.mayuFlag; }

struct Line {
    const char *japanese, *second;
};
constexpr Line hiding[] = {{"もういいよ", "Ready or not!"},
                           {"ここなら\n見つからないよね", "Nobody will\nfind me here"},
                           {"まだかなあ", "Are you still\nlooking for me?"}};
constexpr Line pleas[] = {{"助けて", "help me"}, {"家に帰りたい", "I want to go home"}, {"怖い!", "I'm scared!"}};

/// Sometimes one of these lines, mostly nothing.
std::string nowAndThen(std::span<const Line> lines) {
    const auto drawn = size_t(randomInt(0, 9));
    return drawn < lines.size() ? words(lines[drawn].japanese, lines[drawn].second) : "";
}

/// Sends a person up the basement stairs by which the player came. Adults appear in front of the house, and so does
/// everybody who would otherwise stand at a bed.
void climbOut(Character& who) {
    who.hidFor = 0;
    who.inBasement = false;
    who.standUp();
    if (const ObjectRef room = landmark(who.main2, mark::playersRoom)) who.object().setPosition(room->position());
    if (const ObjectRef street = find("/WayPoint/home");
        street && (isGrownUp(who) || privacyOf(who) >= Privacy::bedroom))
        who.object().setPosition(street->position());
    who.personalSpace();
    who.showTalkText(words("勝った！", "I've won!"));
    who.smileSakura();
}
}  // namespace

Routine<> Character::stateBasement() {
    constexpr float wholeGame = 150;
    if (!isSteered(*this) && !playsHiding(*this)) {
        showTalkText(words(pleas[0].japanese, pleas[0].second));
        sadSakura();
    }
    for (double before = timeNow();; before = timeNow()) {
        if (isSteered(*this)) co_return showTalkText("");
        const bool hides = playsHiding(*this);
        if (hides && hidFor > wholeGame) {
            climbOut(*this);
            co_return goOnWith(st::freetime);
        }
        if (!isJailed && !isBelowHouse(*this) && !mayuFlag) co_return goOnWith(st::freetime);  // got out somehow
        standUp();
        speed = randomFloat(0.4f, 1.3f);
        runTo(*this, getEscapePos(2));
        for (float time = 0; !hasArrived(*this) && time < 10; time += frameTime) co_await nextFrame();
        isGoal = true;
        showTalkText(nowAndThen(hides ? std::span(hiding) : std::span(pleas)));
        hides ? smileSakura() : sadSakura();
        if (chance(0.2f)) {
            takePose(*this, Pose::ground);
            co_await scaledWait(10, 20);
        } else {
            co_await scaledWait(1, 20);
        }
        hidFor = playsHiding(*this) ? hidFor + float(timeNow() - before) : 0;
    }
}

bool hasServedTime(const Character& who) {
    constexpr double longest = clockAt(1);  // the clock may have been turned back
    const double left = who.cellOpens - now(*who.main);
    return left <= 0 || left > longest;
}

void leaveCell(Character& who) {
    if (!std::exchange(who.isJailed, false)) return;
    who.captureReason = -1;
    who.state = st::freetime;
    who.inBasement = false;
    who.standUp();
    who.isGoal = true;  // otherwise the person would walk back through the bars
    const ObjectRef door = landmark(who.main2, mark::prisonDoor);
    if (!door) return;
    if (isPlayer(who))
        who.main->warp(&who, door->position());
    else
        who.object().setPosition(door->position());
    who.personalSpace();
}

void regainFreedom(Character& who) {
    leaveCell(who);
    who.newGoal();
}

void serveTime(Character& who) {
    constexpr float farthest = 8;  // people who were carried out of the cell, or grew too tall for it, are free
    const ObjectRef cell = landmark(who.main2, mark::prisonCell);
    if (cell && glm::distance(cell->position(), who.object().position()) > farthest)
        who.isJailed = false;
    else if (who.cellOpens > 0 && hasServedTime(who))
        regainFreedom(who);
}
