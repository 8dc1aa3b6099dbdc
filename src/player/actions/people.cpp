// Talking to the person in front of the player, and asking them to follow.
#include <cmath>

#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/information.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "npc/requests.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "social/affection.h"
#include "social/closeness.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/courtesies.h"
#include "social/presents.h"
#include "social/ratings.h"
#include "town/errands.h"
#include "ui/lottery.h"
#include "ui/phone.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

namespace {
/// Turns the player to the person, whatever the answer is.
Routine<> turnTo(Ref<Character> player, Ref<Character> other) {
    constexpr float longest = 0.5f;
    for (float time = 0; time < longest; time += frameTime) {
        if (!player || !other || player->ax != 0 || player->ay != 0 || faces(*player, *other)) co_return;
        turnTowards(*player, *other);
        co_await nextFrame();
    }
}

void askAlong(Character& player, Character& other) {
    player.start(turnTo(&player, &other));
    const bool isSaved = other.mayuFlag;
    if (!isSaved && (rating(other, player.no) < 0 || isBeyondCall(other))) return other.exclaim(words("嫌です", "No!"));
    player.showTalkText(words("ついてきて", "Follow me"));
    if (isSaved) takePose(other, Pose::stand);
    if (finishesAnswer(other)) other.stopTalking();
    send(other, st::FollowMe, player);
    if (isSaved) other.start(ThankYou(&other));
}

/// True for a follower beside the player. They are near anyway, and not the reason why the player is here.
bool isCompany(const Moment& now, const Character& other) { return !now.player.isBus && comesAlong(other, now.player); }

/// True if the person has nothing to eat and a free hand for the player's dish.
bool wantsDish(const Character& player, const Character& other) {
    return isMeal(player.holdItem) && !isMeal(other.holdItem) && canTake(other);
}
/// True if this follower sits at a table, and the player brings food.
bool isServed(const Moment& now, const Character& other) {
    return other.isSitdown && !now.player.isSitdown && comesAlong(other, now.player) && wantsDish(now.player, other);
}

/// "(A)Talk", or what it is for instead. Empty if the person would refuse.
std::string wordTo(const Moment& now, const Character& other) {
    if (finishesAnswer(other)) return "";
    if (isServed(now, other)) return words("(A)渡す", "(A)Give");
    const bool sells = sellsTicket(now.player, other);
    if (!sells && !mayBeAsked(other, now.player)) return "";
    const int seconds = sells ? 0 : int(std::ceil(promisedPause(other, now.player)));
    if (seconds > 0)
        return filled(words("(A)話す({seconds}秒後)", "(A)Talk in {seconds} s"),
                      {{"seconds", std::to_string(seconds)}});
    return wantsDish(now.player, other) ? words("(A)話す・渡す", "(A)Talk or give") : words("(A)話す", "(A)Talk");
}

/// The person who came because the player called, and who can be asked to follow.
Ref<Character> waitingGuest(const Character& player) {
    const Ref<Character> guest = phoneGuest();
    return guest && apart(*guest, player) <= farthestTalk && listensTo(*guest, player) ? guest : nullptr;
}

/// True if (B) opens the menu of the thing in the hand beside a friend, since friends are always near. A waiting guest
/// comes first.
bool offersItemMenu(const Moment& now, const Character& other) {
    const Character& player = now.player;
    return isCompany(now, other) && !waitingGuest(player) && !hasBurden(player) && !isLow(player) &&
           !isOnSeat(player) && !itemMenuLine(player).empty();
}

/// What (B) does beside a person: its text and the action.
struct UseOfB {
    std::string words;
    void (*act)(Moment& now, Character& other) = [](Moment&, Character&) {};
};
UseOfB useOfB(const Moment& now, const Character& other) {
    if (hasBurden(now.player))
        return {words(" (B)離す", " (B)Put down"), [](Moment& now, Character&) { letGo(now.player); }};
    if (now.player.isBus)
        return {words(" (B)降りる", " (B)Get off"), [](Moment& now, Character&) { getOff(now.player); }};
    if (offersItemMenu(now, other))
        return {" " + onButton('B', std::string(itemMenuLine(now.player))),
                [](Moment& now, Character&) { openItemMenu(now); }};
    if (isCompany(now, other) || isLow(now.player) || isOnSeat(now.player)) return {};  // (B) is for standing up
    const std::string along = words(" (B)ついてきて", " (B)Follow me");
    // Asks the guest, although another person is in front.
    if (const Ref<Character> guest = waitingGuest(now.player); guest && guest != &other)
        return {along + " " + Character::getName(guest->no),
                [](Moment& now, Character&) { askAlong(now.player, *waitingGuest(now.player)); }};
    return {along, [](Moment& now, Character& other) { askAlong(now.player, other); }};
}

/// The line about romance. If both could crouch for a piggyback but may not, also the reason.
std::string hopes(const Character& player, const Character& other) {
    const bool crouches = offersBack(other) || (player.isCrouch && comesAlong(other, player));
    const std::string affection = KissAskOutInterval(player, other),
                      refusal = crouches ? whyNot(Closeness::piggyback, player, other) : "";
    return (affection.empty() ? "" : ":") + affection + (refusal.empty() ? "" : "\n") + refusal;
}

void meetAnybody(Moment& now, const Ref<Character>& other) {
    if (!other || !listensTo(*other, now.player) || now.player.isSleep) return;
    Character& player = now.player;
    const ObjectRef dish = player.holdItem ? player.holdItem : now.thing();
    if (player.isSitdown && Character::isFoods(dish)) return;  // at a table the player eats first
    const UseOfB forB = useOfB(now, *other);
    std::string text = stopLine(player) + wordTo(now, *other) + forB.words + words(" (L)情報", " (L)Info");
    const ObjectRef stolen = holderOf(now.thing()) == other ? loot(now) : nullptr;
    if (stolen) text.insert(text.find("(L)"), stealingLine(player, stolen) + " ");
    const bool isRead = player.informationWindow && player.informationNo == other->no;
    if (isRead) {  // the panel needs the space
        text.replace(text.find("(L)"), text.npos, wording("(L)情報を閉じる", "(L)Close info"));
    } else {
        text += "\n" + tag(*other) + hopes(player, *other) + lotteryLine(player, *other);
    }
    // Beside a friend the player can still crouch, jump and so on.
    const bool takesFrame = hasBurden(player) || (player.holdItem && !waitingGuest(player)) || !isCompany(now, *other);
    if (now.mustWait(text, takesFrame)) return;
    player.addressee = other->no;
    player.addressedAt = timeNow();
    if (player.lookTarget != other->no) player.LookAtTarget(other->no);
    const char button = takesFrame ? now.offer(text) : now.suggest(text);
    switch (button) {
        case 'A':
            player.start(turnTo(&player, other));
            if (player.informationWindow) lookOver(player, player.informationNo);  // the panel would cover the two
            if (isServed(now, *other)) return givePresent(player, *other);
            return sellsTicket(player, *other) ? buyTicket(player, *other) : talkTo(player, *other);
        case 'B':
            return forB.act(now, *other);
        case 'L':
            return lookOver(player, other->no);
        case 'R':
            return rob(player, stolen);
    }
}

/// The same for a person in reach. They can still be addressed a moment after they have walked past.
void meetHere(Moment& now, const Ref<Character>& other) {
    meetAnybody(now, other);
    const Character& player = now.player;
    if (player.addressee != other->no || player.addressedAt != timeNow() || isCompany(now, *other)) return;
    now.player.passerBy = other->no;
    now.player.passedAt = timeNow();
}

/// Remembers how long a person has been in front of the player. Passers-by don't take (A) from the thing in the hand.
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

/// Offers a talk with the person in front of the player, before places and the thing in the hand.
void meet(Moment& now) {
    const Ref<Character> other = now.listener();
    if (!other) return;
    const bool waitsAtTable = isServed(now, *other), isGuest = comesWhenCalled(*other, now.player);
    if (isCompany(now, *other) && !waitsAtTable) return;
    if (waitsAtTable || isGuest ? !now.looksAt(*other) : !faces(now.player, *other)) return;
    if (faced.isMeant(other->no) || !now.player.holdItem) meetHere(now, other);
}
void meetBeside(Moment& now) {
    const Ref<Character> other = now.listener();
    if (!other) return;
    const bool ridesInstead =
        offersBack(*other) && hasFreeArms(now.player) && may(Closeness::piggyback, now.player, *other);
    if (isCompany(now, *other) && ridesInstead) return;
    // (A) is for the thing in the hand. A friend in the middle of the picture is meant at once, since friends soon move
    // away, but not while they are walking.
    const bool steps = isWalking(*other);
    const bool isSettled = faced.isMeant(other->no) || (isCompany(now, *other) && !steps);
    const bool isMeant = (now.looksAt(*other) && isSettled) || (waitsForWord(*other) && !steps);
    if (now.player.holdItem && !isMeant) return;
    meetHere(now, other);
}
/// Keeps a passer-by available for a moment if nothing else is offered, so that a thumb has time to press.
void meetPasserBy(Moment& now) {
    constexpr double moment = 1;
    const Ref<Character> last = timeNow() - now.player.passedAt < moment ? person(now.player.passerBy) : nullptr;
    const bool isLeft = !now.listener() || now.keepsWaiting();
    if (last && isLeft && now.at(last->object(), farthestTalk)) meetAnybody(now, last);
}

/// Lets the player ask a waiting guest to follow from anywhere, also at a door or counter.
void askGuestAlong(Moment& now) {
    Character& player = now.player;
    if (player.isBus || player.isSleep || hasBurden(player) || isLow(player) || !now.isFree('B')) return;
    const Ref<Character> guest = waitingGuest(player);
    if (!guest) return;
    if (now.press(wording(" (B)ついてきて", " (B)Follow me").substr(1))) askAlong(player, *guest);
}

constexpr Action all[] = {meet}, along[] = {meetBeside, meetPasserBy}, called[] = {askGuestAlong};
}  // namespace

const Actions actions::people = all, actions::friends = along, actions::guests = called;
