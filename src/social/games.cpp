#include "social/games.h"

#include "character/everybody.h"
#include "character/walking.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "social/together.h"
#include "town/purse.h"
#include "ui/texts.h"
#include "world/games/balls.h"

namespace {
/// Shows a hand, and says which one it is.
Posing show(Character& who, Hand hand) {
    constexpr const char* poses[] = {"JankenGu", "JankenChoki", "JankenPa"};
    who.showTalkText(hand == Hand::rock       ? words("グー", "Rock")
                     : hand == Hand::scissors ? words("チョキ", "Scissors")
                                              : words("パー", "Paper"));
    return {who, poses[size_t(hand)]};
}

/// The winner rejoices even if the other has no money.
void settle(Character& who, bool wins, int stake, const std::string& text) {
    constexpr uint32_t yellow = 0xFFEB04, red = 0xFF0000;
    who.showTalkText(text);
    showGesture(who, wins ? "Joy" : "Sad");
    if (stake > 0) who.pointText((wins ? "+" : "-") + priceText(stake), wins ? yellow : red);
    who.money += wins ? stake : -stake;
}

std::string winning(int inARow) {
    return inARow < 2 ? words("勝ち!", "Win!")
                      : filled(words("{count}連勝!", "{count} Win!"), {{"count", std::to_string(inARow)}});
}

Routine<> jankenResult(Ref<Character> player, Hand mine, Ref<Character> other, Hand theirs) {
    constexpr int stake = 100, prize = 300;
    {
        const Posing one = show(*other, theirs), two = show(*player, mine);
        co_await seconds(3);
    }
    if (!isHere(player) || !isHere(other)) co_return;
    const int lead = (int(theirs) - int(mine) + 3) % 3;
    if (lead == 0) {
        for (const Ref<Character>& who : {player, other}) who->showTalkText(words("あいこ", "Draw"));
    } else if (lead == 1) {
        player->jankenCombo++;
        const int won = prize * player->jankenCombo;
        settle(*player, true, won, winning(player->jankenCombo));
        settle(*other, false, won, words("負け", "Lost"));
    } else {
        const int lost = std::min(stake * (std::exchange(player->jankenCombo, 0) + 1), std::max(player->money, 0));
        settle(*player, false, lost, words("負け", "Lost"));
        settle(*other, true, lost, winning(1));
    }
}
}  // namespace

void playJanken(Character& player, Character& other, Hand hand) {
    const Hand theirs = Hand(randomInt(0, 2));
    player.main->start(jankenResult(player, hand, other, theirs));
}

namespace {
/// Makes the person drop the ball if they are called away.
struct CaughtBall {
    explicit CaughtBall(Character& who) : who(who), thing(who.holdItem) {}
    CaughtBall(const CaughtBall&) = delete;
    CaughtBall& operator=(const CaughtBall&) = delete;
    ~CaughtBall() {
        if (isHeld()) who->ItemDrop();
    }
    bool isHeld() const { return who && thing && who->holdItem == thing; }
    Ref<Character> who;
    ObjectRef thing;
};

/// Throws the thing in an arc into the other person's hands.
void tossTo(Character& who, const ObjectRef& thing, const Character& other) {
    constexpr float gravity = 9.8f, fastest = 8, live = 5;
    const vec3 way = other.object().position() + vec3(0, 1, 0) - thing->position();
    const float time = std::max(glm::length(way) / fastest, 0.6f);
    emptyHand(who);
    throwBall(who, thing, way / time + vec3(0, gravity * time / 2, 0), live, false);
}
}  // namespace

Routine<> Character::stateCatchBall() {
    const CaughtBall caught(*this);
    const Ref<Character> other = person(targetNo);
    auto plays = [&] { return isHere(other) && !isPetrified(*other) && caught.isHeld(); };
    auto turnAndWait = [&](float from, float to) {
        LookAtNow(other->no);
        return scaledWait(from, to);
    };
    if (plays()) {
        const Holding still(*this, &Character::wait);
        co_await turnAndWait(2, 3);
    }
    constexpr float far = 10;
    auto distance = [&] { return glm::distance(object().position(), other->object().position()); };
    for (int tries = 3; plays() && tries > 0; tries--) {  // follows a player who walks away, but only three times
        standUp();
        const bool isFar = distance() > far;
        speed = isFar ? randomFloat(1.5f, 3) : randomFloat(0.4f, 1.3f);
        runTo(*this, getEscapePos((isFar ? *other : *this).object().position(), 2));
        while (plays() && !hasArrived(*this) && (!isFar || distance() > far / 2)) co_await nextFrame();
        isGoal = true;
        if (plays() && distance() <= far) break;
    }
    if (plays()) co_await turnAndWait(1, 3);
    if (plays() && distance() < 2 * far) {
        LookAtNow(other->no);
        playSound(Main::se27);
        if (anim) anim->trigger(isCalled(holdItem, {"sball"}) ? "Kick" : "Swing3");
        co_await seconds(0.4);
    }
    if (plays() && distance() < 2 * far) {
        tossTo(*this, caught.thing, *other);
        showTalkText(words("いくよー", "Here,\ncatch!"));
        co_await turnAndWait(1, 3);
    }
    targetNo = -1;
    goOnWith(st::freetime);
}
