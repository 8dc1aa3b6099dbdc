// Things that are used in place: blackboard, slide, wheel, swing, crane machine, vaulting box.
#include "engine/input/input.h"
#include "items/holding.h"
#include "player/actions/actions.h"
#include "town/purse.h"
#include "ui/blackboard.h"
#include "world/games/crane.h"
#include "world/rides/rides.h"
#include "world/rides/water_slide.h"
#include "world/swings.h"

namespace {
// Actions take the current Moment, return early when their thing isn't in reach or can't be used,
// then offer a button line and act only on a press. Drawing takes two of them in turn: blackboard
// starts it, and chalk, which sits in a table of its own, changes the colour and ends it. The
// crane game runs over many frames, with the state of the claw deciding which button comes next,
// while a routine waits to tell the result.
void vault(Moment& now) {
    if (!now.thing({"vaulting horse"})) return;
    if (!now.offer(wording("(A)跳び箱", "(A)Tobibako "), "")) return;
    freeHands(now.player);
    now.player.start(now.player.tobibako());
    Main::SendAnalyticsEvent("tobinako");
}

void chalk(Moment& now) {
    if (!Main::isBlackBoard) return;
    const std::string_view next[] = {wording("(A)止める (B)色変更(消す)", "(A)fin (B)change color(erase)"),
                                     wording("(A)止める (B)色変更(白)", "(A)fin (B)change color(white)"),
                                     wording("(A)止める (B)色変更(ピンク)", "(A)fin (B)change color(pink)"),
                                     wording("(A)止める (B)色変更(黄色)", "(A)fin (B)change color(yellow)")};
    // The line names the colour that (B) switches to, not the one in use, so the texts must stay
    // in the order of the colour numbers. From colour 3, (3 + 1) % 4 gives 0 and the first text,
    // the eraser.
    const int after = (now.main.chokeColor + 1) % 4;
    const char button = now.offer(next[after], Main::se22, Moment::Line::lasting);
    if (button == 'A') stopDrawing(now.main);
    if (button == 'B') now.main.chokeColor = after;
    if (input::playsOnScreen() || input::lastUsed() == input::Device::mouse) return;
    const bool byKeys = input::lastUsed() != input::Device::gamepad;
    now.suggest(byKeys
                    ? filled(words("{keys}で動かして\n(X)押している間描く", "{keys}: move the chalk\n(X)Hold to draw"),
                             {{"keys", input::walkingKeys()}})
                    : words("スティックで動かして\n(X)押している間描く", "Move with the stick\n(X)Hold to draw"),
                "");
}

void blackboard(Moment& now) {
    const ObjectRef board = now.thing({"BlackBoard", "BlackBoard2"});
    if (board && now.offer(board == now.main.blackBoard2 ? wording("(A)ガラスに落書き", "(A)draw window")
                                                         : wording("(A)黒板に落書き", "(A)draw black board")))
        startDrawing(now.main, board);
}

/// The crane machine in reach. Toys behind its glass count as the machine.
Ref<CrawTrigger> craneAt(const Moment& now) {
    // The place of a name here is also the index into main.craw: toycraw2 is 1 and takes the
    // second claw. A machine without an entry there gives null, and crane then offers nothing.
    constexpr const char* machines[] = {"toycraw", "toycraw2", "toycraw3"};
    for (ObjectRef one = now.thing(); one; one = one->parent())
        for (size_t i = 0; i < std::size(machines); i++)
            if (one->name() == machines[i]) return i < now.main.craw.size() ? now.main.craw[i] : nullptr;
    return nullptr;
}

/// Tells the result of a crane game to a player who is still there.
Routine<> tellResult(Character& player, Ref<CrawTrigger> claw) {
    constexpr float watching = 5;  // metres; the capsule machines are farther away, and have messages of their own
    // False as well if the claw reference is empty, so the loop and the message below read its
    // state and result only after this check.
    const auto isNear = [&] {
        return claw && glm::distance(claw->object().position(), player.object().position()) < watching;
    };
    while (isNear() && claw->crawState != CrawTrigger::idle) co_await nextFrame();
    // The loop ends when the claw is idle again or the player has walked off; asking once more
    // tells the two apart.
    if (isNear())
        player.showMessage(claw->hasWon
                               ? words("取れた！ 景品は取り出し口にあります", "You won a toy! It lies in the chute")
                               : words("残念！ 何も取れなかった", "Bad luck! Nothing was won"));
}

void crane(Moment& now) {
    constexpr int price = 50;
    const Ref<CrawTrigger> claw = craneAt(now);
    if (!claw) return;
    switch (claw->crawState) {
        case CrawTrigger::idle:
            if (now.player.money < price) return now.refuse(tooPoor(price));
            if (!now.offer(words("(A)↑前進", "(A)FORWARD") + priceBehind(price), Main::se11)) return;
            pay(now.player, price);
            freeHands(now.player);  // a tray would hide the glass
            // tellResult takes idle as the end of the game, so the claw is started first. If
            // crawState were still idle at its first check, it would announce a result at once.
            claw->start(claw->ToyCrawMoving());
            now.player.start(tellResult(now.player, claw));
            return;
        case CrawTrigger::back:
            if (now.offer(words("(B)→右", "(B)Right"))) claw->crawState = CrawTrigger::aside;
            return;
        case CrawTrigger::aside:
            if (now.offer(words("(A)↓降下", "(A)Lower"))) claw->crawState = CrawTrigger::down;
            return;
        default:
            return now.end();  // takes the frame, so that people seen through the glass aren't offered
    }
}

void slide(Moment& now) {
    const ObjectRef top = now.thing({"slide"});
    if (!top || !now.offer(wording("(A)滑る", "(A)go sliding"))) return;
    freeHands(now.player);
    slideDown(now.player, top->position());
    Main::SendAnalyticsEvent("go sliding");
}

void wheel(Moment& now) {
    if (!now.thing({"kanran"}) || carrierOf(now.player) || now.player.titan > 1) return;
    if (!now.offer(wording("(A)観覧車に乗る", "(A)Ride the ferris wheel"))) return;
    setDownBeside(now.player, now.player.object());
    boardFerrisWheel(now.player);
    Main::SendAnalyticsEvent("ride ferrisWheel");
}

void swing(Moment& now) {
    const ObjectRef seat = now.thing({"swing", "swing2"});
    // Unlike the wheel, this rules out only the seat the player is already on; being carried by
    // something else doesn't prevent the offer.
    if (!seat || carrierOf(now.player) == seat || now.player.titan > 1) return;
    if (now.offer(wording("(A)ブランコに乗る", "(A)play on a swing"))) getOnSwing(now.player, seat);
}

constexpr Action chalking[] = {chalk}, all[] = {blackboard, slide, wheel, swing, crane, vault};
}  // namespace

const Actions actions::drawing = chalking, actions::playground = all;
