/*
 * Turns a table of choices into the buttons of the player's talk window and carries out the one
 * that is pressed. Opening or updating the window runs each row's test to show or hide its button.
 * A press closes the window, looks the partner up again, repeats the test and, if it passes, calls
 * the row's action. Kissing, hugging and confessing share the partner's kissTimer, so using one of
 * them holds back all three until it runs out.
 */
#include "social/talk_window.h"

#include "character/clubs.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/kinds.h"
#include "social/affection.h"
#include "social/closeness.h"
#include "social/conversations.h"
#include "social/courtesies.h"
#include "social/games.h"
#include "social/presents.h"
#include "social/ratings.h"
#include "town/errands.h"
#include "town/furniture.h"
#include "town/purse.h"
#include "ui/missions.h"
#include "ui/texts.h"

namespace {
/// The player and the partner in the talk.
struct Pair {
    Character &player, &other;
    Main& main = *player.main;
};

// --- words
void praise(Pair now) {
    leaveTalk(now.player);
    now.player.showTalkText(now.player.praise(now.other));
    now.main.SetMissionComplete(mission::praise);
    now.other.sendEval(now.player.no, float(randomInt(15, 34)));
}

void tease(Pair now) {
    leaveTalk(now.player);
    now.player.showTalkText(now.player.insult(now.other));
    now.other.sendEval(now.player.no, -float(randomInt(5, 14)));
}

void cancel(Pair now) { waveOff(now.player, now.other); }

// --- things
bool buys(const Pair& now) { return now.other.type == clerk; }
bool hasPresent(const Pair& now) {
    const ObjectRef thing = now.player.holdItem;
    return thing && !isFurniture(thing) && (!buys(now) || worthOf(thing) > 0);
}

void sell(Pair now) {
    leaveTalk(now.player);
    sellTo(now.player, now.other);
}

void giveOrSell(Pair now) {
    // Clerks come first, so the rating and full hands are checked for a present but not for a
    // sale.
    if (buys(now)) return sell(now);
    // The talk goes on after a refusal.
    if (rating(now.other, now.player.no) < 0) return now.other.showTalkText(words("いらない", "Not for me"));
    if (!canTake(now.other)) return now.other.showTalkText(words("手がいっぱい", "My hands are full"));
    leaveTalk(now.player);
    givePresent(now.player, now.other);
}

// --- affection
bool isLover(const Pair& now) {
    return now.other.lover == now.player.no && now.other.kissTimer <= 0 && may(Closeness::kiss, now.player, now.other);
}
bool isSweetOn(const Pair& now) {
    // Tests the lover the opposite way to isLover, so the buttons for a kiss and a confession are
    // never offered together.
    return now.other.lover != now.player.no && now.other.kissTimer <= 0 && canRate(now.player, now.other.no) &&
           rating(now.player, now.other.no) >= fond && may(Closeness::confess, now.player, now.other);
}
/// Two girls or two boys may hug before one of them confesses.
bool areCloseFriends(const Pair& now) { return isSweetOn(now) && now.player.sex == now.other.sex; }
bool mayHug(const Pair& now) {
    return isLover(now) || (areCloseFriends(now) && may(Closeness::kiss, now.player, now.other));
}
std::string hopes(const Pair& now) {
    const std::string affection = KissAskOutInterval(now.player, now.other),
                      refusal = areCloseFriends(now) ? whyNot(Closeness::kiss, now.player, now.other) : "";
    // Cuts leading spaces. Two spaces before a word give position 2, where the text then starts.
    // For empty or blank text the search gives npos, which min lowers to the length, so substr
    // returns an empty string instead of throwing.
    return affection.substr(std::min(affection.find_first_not_of(' '), affection.size())) +
           (refusal.empty() ? "" : "\n") + refusal;
}

/// Sometimes a partner isn't in the mood.
bool isAgreeable(Pair now) {
    now.other.kissTimer = betweenKisses;
    if (!chance(0.1f)) return true;
    // Must come before the next two lines: it sets timer2 to 5, which they replace by 0. The
    // partner can be spoken to again at once, while the 15 seconds in kissTimer keep the kiss and
    // hug buttons hidden.
    waveOff(now.player, now.other);
    now.other.kissTimer = 15;
    now.other.timer2 = 0;
    now.other.showTalkText(words(now.other.sex ? "ちょっと待ってろ" : "えー\nちょっと待ってよ", "kiss\nJust a moment"));
    return false;
}
void askForKiss(Pair now) {
    if (isAgreeable(now)) now.player.start(kiss(now.player, now.other));
}
void askForHug(Pair now) {
    if (isAgreeable(now)) now.player.start(hug(now.player, now.other));
}
void confess(Pair now) {
    now.other.kissTimer = betweenKisses;
    now.player.start(LoveYou(now.player, now.other));
}

// --- clubs and the council
constexpr int ordinaryMember = treasurer;
/// The club or office that the player can join by talking to this person; 0 if there is none.
int clubOf(const Pair& now) {
    if (now.other.clubNo == president) return ordinaryMember;
    const std::vector<int>& leaders = now.main.leaders;
    // Runs down from the last club to 1 and leaves out 0, which means no club. With four entries
    // it tests 3, 2 and 1; with none it ends at once. If somebody leads several clubs, the highest
    // number counts.
    for (size_t club = leaders.size(); club-- > 1;)
        if (leaders[club] == now.other.no) return int(club);
    return noClub;
}
bool leadsClub(const Pair& now) { return clubOf(now) != noClub; }

std::string clubName(int club) { return words(Character::clubNameJ[size_t(club)], Character::clubNameE[size_t(club)]); }
std::string clubCaption(const Pair& now) {
    const int club = clubOf(now);
    const bool leaves = now.player.clubNo == club;
    if (club == ordinaryMember)
        return leaves ? words("生徒会退会", "Quit Council") : words("生徒会入会", "Join Council");
    return filled(leaves ? words("{club}部 退部", "Quit {club} club") : words("{club}部 入部", "Join {club} club"),
                  {{"club", clubName(club)}});
}

void joinOrLeave(Pair now) {
    // Both lines are read before belongTo is called, because the messages below must still tell
    // whether this press joined or left.
    const int club = clubOf(now);
    const bool leaves = now.player.clubNo == club, isCouncil = club == ordinaryMember;
    leaveTalk(now.player);
    if (!leaves) now.main.SetMissionComplete(mission::joinClub);
    belongTo(now.player, leaves ? int(noClub) : club);
    now.other.showTalkText(leaves ? words("じゃあね", "Bye") : words("歓迎する", "Welcome!"));
    std::string text;
    if (isCouncil)
        text = leaves ? words("{name}は生徒会を退会した", "{name} quit Council")
                      : words("{name}は生徒会に入会した", "{name} joined Council");
    else
        text = leaves ? words("{name}は{club}部を退部した", "{name} quit {club} club")
                      : words("{name}は{club}部に入部した", "{name} joined {club} club");
    now.player.showMessage(filled(
        text, {{"name", Character::getName(now.player.no)}, {"club", isCouncil ? std::string() : clubName(club)}}));
    showGesture(now.other, "Greet2");
    showGesture(now.player, "Greet");
    now.main.envSave();
}

// --- contacts
bool mayGiveContact(const Pair& now) {
    // A negative slot becomes a huge number here and fails the size test, so email isn't read out
    // of bounds.
    const size_t slot = size_t(now.other.no);
    return givesContacts(now.other) && slot < now.main.env1.email.size() && now.main.env1.email[slot] != 1;
}
std::string contactCaption(const Pair& now) {
    return isStaff(now.other.type) ? words("学校のメール", "School mail") : words("SNS交換", "Swap contacts");
}
void askForContact(Pair now) { now.player.start(GetEmail(now.player, now.other)); }

// --- rock, paper, scissors
template <Hand hand>
void play(Pair now) {
    leaveTalk(now.player);
    playJanken(now.player, now.other, hand);
}

bool always(const Pair&) { return true; }

// One row of the table. The number is both part of the button's name, as in Button3, and what a
// press reports. The functions are plain pointers and can't carry data, which is why play takes
// its hand as a template argument.
struct Choice {
    int button;
    bool (*isOffered)(const Pair& now);
    void (*choose)(Pair now);
    std::string (*caption)(const Pair& now) = nullptr;  ///< set if the text changes
};
constexpr Choice choices[] = {
    {1, always, praise},
    {2, always, tease},
    {3, hasPresent, giveOrSell,
     [](const Pair& now) {
         return buys(now) ? words("売る", "Sell") + priceBehind(worthOf(now.player.holdItem)) : words("わたす", "Give");
     }},
    {4, isLover, askForKiss},
    {5, leadsClub, joinOrLeave, clubCaption},
    {6, mayGiveContact, askForContact, contactCaption},
    {7, isSweetOn, confess},
    {8, always, cancel},
    {9, always, play<Hand::rock>},
    {10, always, play<Hand::paper>},
    {11, always, play<Hand::scissors>},
    {12, mayHug, askForHug},
};
}  // namespace

bool isTalkWindowOpen(const Character& player) { return player.main->talkWindow && player.main->talkWindow->isOn(); }

void updateTalkWindow(Character& player, Character& other) {
    Main& main = *player.main;
    if (!main.talkWindow) return;
    const Pair now{player, other};
    for (const Choice& choice : choices)
        if (ObjectRef button = main.talkWindow->childNamed("Button" + std::to_string(choice.button))) {
            const bool isOffered = choice.isOffered(now);
            button->setOn(isOffered);
            // Captions rely on their tests: the selling price needs a thing in the player's hand,
            // and clubCaption needs a club other than noClub. So they are built only for offered
            // buttons.
            if (isOffered && choice.caption) button->childNamed("Text")->get<Text>()->setText(choice.caption(now));
        }
    if (main.talkInfo2Window) main.talkInfo2Window->setText(hopes(now));
}

void openTalkWindow(Character& player, Character& other) {
    Main& main = *player.main;
    if (!main.talkWindow) return;
    const Pair now{player, other};
    // Filled before the window is switched on, so that the previous partner's buttons don't show.
    updateTalkWindow(player, other);
    if (main.talkInfoWindow) main.talkInfoWindow->setText(player.information0(other.no));
    if (player.PanelImage) player.PanelImage->setEnabled(false);
    main.talkWindow->setOn(true);
    // Button3 is off unless hasPresent agrees, for example with a meal that is worth nothing to a
    // clerk. The focus then goes to Button1.
    const bool bringsFood = isMeal(player.holdItem) && hasPresent(now);
    // Not the button of the previous talk.
    ui::setFocus(main.talkWindow->childNamed(bringsFood ? "Button3" : "Button1"));
}

void closeTalkWindow(Character& player) {
    if (isTalkWindowOpen(player)) player.main->talkWindow->setOn(false);
}

// Talkable turns down two people who talked to each other last, so lastCommunicateNo is cleared on
// both sides. The partner's 5 seconds pass quickly: while the player addresses them, pauseBefore
// divides by at least 10, which leaves half a second at most. Through leavePlayerAlone the partner
// starts no talk themselves until the period, the day or the player changes.
void waveOff(Character& player, Character& other) {
    player.stopTaklingEachOther();
    other.lastCommunicateNo = player.lastCommunicateNo = -1;
    other.timer2 = 5;
    player.timer2 = 0;
    leavePlayerAlone(other);
}

void Main::talkWindowButtonClick(int button) {
    Ref<Character> player = person(playerNo);
    if (!player) return;
    // Comes before the checks on the partner, so that the window also closes if they have left.
    closeTalkWindow(*player);
    Ref<Character> other = partnerOf(*player);
    if (!other || !isAlive(*other)) return player->stopTaklingEachOther();  // the partner has left
    const Pair now{*player, *other};
    // The test is repeated because timers, ratings or the held thing may have changed since the
    // buttons were last updated. If it fails now, no action runs.
    for (const Choice& choice : choices)
        if (choice.button == button && choice.isOffered(now)) {
            if (button != 3 || !buys(now)) player->playSound(se22);
            return choice.choose(now);
        }
}
