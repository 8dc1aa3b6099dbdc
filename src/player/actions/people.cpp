// Whoever stands before the player: a word, a walk together.
#include "character/information.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "npc/requests.h"
#include "player/actions/actions.h"
#include "social/affection.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/courtesies.h"
#include "social/ratings.h"
#include "ui/lottery.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

namespace {
void askAlong(Character& player, Character& other) {
    const bool isSaved = other.mayuFlag;
    if (!isSaved && (rating(other, player.no) < 0 || isBeyondCall(other)))
        return other.showTalkText(words("嫌です", "No!"));
    player.showTalkText(words("ついてきて", "跟我来"));
    if (isSaved) takePose(other, Pose::stand);
    send(other, st::FollowMe, player);
    if (isSaved) other.start(ThankYou(&other));
}

/// Nearest to the player, but no reason to come here.
bool isCompany(const Moment& now, const Character& other) { return !now.player.isBus && comesAlong(other, now.player); }

std::string offerTo(const Moment& now, const Character& other) {
    if (hasBurden(now.player)) return words("(A)話す (B)離す (L)情報", "(A)Talk (B)Put down (L)Info");
    if (now.player.isBus) return words("(A)話す (B)降りる (L)情報", "(A)Talk (B)Get off (L)Info");
    if (isCompany(now, other)) return words("(A)話す (L)情報", "(A)Talk (L)Info");
    return words("(A)話す (B)ついてきて (L)情報", "(A)Talk (B)Follow me (L)Info");
}

void meetAnybody(Moment& now, const Ref<Character>& other) {
    if (!other || !listensTo(*other, now.player) || now.player.isSleep) return;
    Character& player = now.player;
    const ObjectRef dish = player.holdItem ? player.holdItem : now.thing();
    if (player.isSitdown && Character::isFoods(dish)) return;  // at table one eats first
    if (player.lookTarget != other->no) player.LookAtTarget(other->no);
    std::string text = stopLine(player) + offerTo(now, *other);
    const ObjectRef stolen = holderOf(now.thing()) == other ? loot(now) : nullptr;
    if (stolen) text.insert(text.find("(L)"), stealingLine(player, stolen) + " ");
    const bool isRead = player.informationWindow && player.informationNo == other->no;
    if (isRead) {  // the panel needs the room
        text.replace(text.find("(L)"), text.npos, wording("(L)情報を閉じる", "(L)Close info"));
    } else {
        const std::string affection = KissAskOutInterval(player, *other);
        text += "\n" + tag(*other) + (affection.empty() ? "" : ":") + affection + lotteryLine(player, *other);
    }
    player.askedToTalk = timeNow();
    const bool isLaden = hasBurden(player);
    // Beside a friend one still crouches, jumps and so on.
    switch (isLaden || player.holdItem || !isCompany(now, *other) ? now.offer(text) : now.suggest(text)) {
        case 'A':
            return sellsTicket(player, *other) ? buyTicket(player, *other) : talkTo(player, *other);
        case 'B':
            if (isLaden) return letGo(player);
            return player.isBus ? getOff(player) : askAlong(player, *other);
        case 'L':
            return lookOver(player, other->no);
        case 'R':
            return rob(player, stolen);
    }
}

/// Somebody who only crosses the player's way doesn't take (A) from the thing in its hand.
struct Faced {
    int who = -1;
    double since = 0, last = 0;

    bool isMeant(int other) {
        constexpr double crossing = 0.5, blink = 0.1;
        if (other != who || std::abs(timeNow() - last) > blink) who = other, since = timeNow();
        last = timeNow();
        return last - since > crossing;
    }
} faced;

/// Whom the player has turned to comes before the place and the thing in the hand, whoever else is near after them.
void meet(Moment& now) {
    const Ref<Character> other = now.other();
    if (!other) return;
    const bool isServed = other->isSitdown && Character::isFoods(now.player.holdItem);
    if (isCompany(now, *other) && !isServed) return;
    now.player.passerBy = other->no;
    now.player.passedAt = timeNow();
    if (!faces(now.player, *other)) return;
    if (faced.isMeant(other->no) || !now.player.holdItem) meetAnybody(now, other);
}
void meetBeside(Moment& now) {
    const Ref<Character> other = now.other();
    if (!other || (isCompany(now, *other) && offersBack(*other))) return;
    // (A) is for what is in the hand. Friends make room soon: whoever turns to one means it at once, but not to one who
    // steps by.
    const bool steps = other->anim && other->anim->value("speed") > 0.1f;
    if (now.player.holdItem && (steps || !isCompany(now, *other) || !faces(now.player, *other))) return;
    meetAnybody(now, other);
}
/// Whoever has just gone by is still there for a moment, where nothing else is offered: a thumb needs that long.
void meetPasserBy(Moment& now) {
    constexpr double moment = 0.5;
    const Ref<Character> last = timeNow() - now.player.passedAt < moment ? person(now.player.passerBy) : nullptr;
    if (last && !now.other() && !now.player.holdItem && now.at(last->object(), farthestTalk)) meetAnybody(now, last);
}

constexpr Action all[] = {meet}, along[] = {meetBeside, meetPasserBy};
}  // namespace

const Actions actions::people = all, actions::friends = along;
