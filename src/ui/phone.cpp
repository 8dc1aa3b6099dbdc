// The phone: the player's contacts, and for each of them a timeline with the latest messages.
#include "ui/phone.h"

#include <optional>

#include "character/everybody.h"
#include "character/information.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "character/unobserved.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/requests.h"
#include "social/closeness.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/side_by_side.h"
#include "ui/buttons.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
constexpr int contacts = 70;  ///< slots of people who can be contacts
constexpr int longestList = 11;
constexpr size_t longestTimeline = 20;

/// Adds a row with a text, or one with buttons for calling a person, seeing their timeline, and deleting them.
void addRow(Main& main, const std::string& text, int contact = -1) {
    ObjectRef row = create(contact < 0 ? "Node" : "Node2", main.MobileView);
    row->getBelow<Text>()->setText(text);
    if (contact < 0) return;
    UiPanel panels[] = {UiPanel::CallContact, UiPanel::ContactTimeline, UiPanel::DeleteContact};
    std::vector<Ref<Button>> buttons = row->getAllBelow<Button>();
    for (size_t i = 0; i < std::size(panels); i++)
        buttons[i]->onClick(
            [game = Ref<Main>(main), panel = int(panels[i]), contact] { game->onButtonClick(panel, contact); });
}

std::string describe(const Character& who) {
    static constexpr const char* clubs[] = {"",       "Tennis",    "Swimming", "Game",    "Karate",
                                            "Basket", "Gardening", "Music",    "Cooking", "Soccker"};
    std::string text = Character::getName(who.no);
    if (who.no < Main::classMax * Main::classStudentMax) {
        text += "\n" + classAndNumber(who) + " ";
        if (who.clubNo > 0 && who.clubNo < int(std::size(clubs))) text += words(clubs[who.clubNo], clubs[who.clubNo]);
    }
    return text + (who.lover == who.playerNo ? words(" [Lover]", " [Lover]") : "");
}

void clearList(Main& main) {
    if (main.MobileView) main.MobileView->get<ScrollList>()->clearRows();
}

void listContacts(Main& main, Character& player) {
    clearList(main);
    int listed = 0;
    for (int slot = 0; slot < contacts && listed < longestList; slot++) {
        Ref<Character> who = person(slot);
        if (!who || slot == player.no || main.env1.email[size_t(slot)] != 1) continue;
        addRow(main, describe(*who), slot);
        listed++;
    }
    if (!listed)
        addRow(main,
               words("まだ連絡先がありません。会話で聞いてみよう", "No contacts yet. Ask for one while you talk"));
}

constexpr PanelButton buttons[] = {{1, [](Main& main, Character&) { closeWindows(main); }},
                                   {2, listContacts},
                                   {3, [](Main& main, Character& player) { main.showTimeline(player.no); }},
                                   {4, raiseCamera}};

// Metres within which a guest still follows the caller, round a corner or into the house.
constexpr float roundTheCorner = 30;

/// True if the guest has reached the place from which the caller had called.
bool isAtGoal(const Character& who) { return !who.isBus && glm::distance(who.object().position(), who.goalPos) < 3; }
/// True if the guest is with the caller, or as near as allowed.
bool hasArrived(const Character& who, const Character& caller) {
    const float away = apart(who, caller);
    return away < 3 || (isAtGoal(who) && away < roundTheCorner && !mayFollow(who, caller));
}
/// True if the caller has gone somewhere else.
bool isLost(const Character& who, const Character& caller) {
    return isAtGoal(who) && apart(who, caller) >= roundTheCorner;
}

Ref<Character> arrived;  ///< the last guest who came

bool isCalledBy(const Character& who, const Character& caller) {
    return activityOf(who) == st::Call && who.reportNo == caller.no;
}

/// Brings the guest close enough to be spoken to, and into view.
void comeCloser(Character& who, const Character& caller) {
    constexpr long often = 18;  // frames between two checks while the guest stands
    constexpr float near = 2.5f;
    if (who.isGoal && takesTurn(who, often) && apart(who, caller) < near) standBeside(who, caller);
}

/// The visit of a person who was called by the player. They say when they arrive, and say goodbye if they have to leave
/// before they are sent away, also on the way.
Routine<> visit(Ref<Character> who, Ref<Character> caller) {
    const int today = caller->main->day;
    auto isCalled = [&] { return who && caller && isCalledBy(*who, *caller); };
    bool wasLost = false;
    while (isCalled() && !hasArrived(*who, *caller)) {
        const bool lost = isLost(*who, *caller);
        if (lost && !wasLost)
            caller->showMessage(filled(words("{name}は電話した場所に来たが、\n見つからない。もう一度電話しよう",
                                             "{name} is where you called from,\nand can't find you. Call again"),
                                       {{"name", Character::getName(who->no)}}));
        if (!lost && who->state == st::Call && who->isGoal) send(*who, st::Call, caller->object().position());
        wasLost = lost;
        co_await seconds(0.3);
    }
    std::string news;
    auto tell = [&](const std::string& text) {
        news = filled(text, {{"name", Character::getName(who->no)}});
        if (who->leaderNo < 0) caller->showMessage(news);
    };
    if (isCalled()) arrived = who;
    for (std::optional<bool> waited; isCalled(); co_await nextFrame()) {
        const bool waits = !mayFollow(*who, *caller);
        if (waits != waited && waits) {
            tell(words("{name}が外で待っている", "{name} waits outside"));
        } else if (waits != waited && hasArrived(*who, *caller)) {
            if (isFree(*who) && who->state == st::Call) who->showTalkText(words("来たよ", "Here I am"));
            tell(words("{name}が来た。\n「ついてきて」と言わないと、すぐ帰る",
                       "{name} is here, but soon has to go\nunless you say 'Follow me'"));
        } else if (waits != waited) {
            continue;  // still on the way in
        }
        waited = waits;
        comeCloser(*who, *caller);
    }
    if (arrived == who) arrived = nullptr;
    if (caller && caller->gameMessage && caller->gameMessage->text() == news) caller->showMessage("");
    const bool isSentAway = !who || !caller || who->reportNo != caller->no;
    if (isSentAway || caller->main->day != today || !isAwake(*who) || who->freeze || who->leaderNo >= 0 ||
        comesAlong(*who, *caller))
        co_return;
    if (!hasBiggerWorries(*who)) takeLeave(*who, *caller);
}

void frameView(Main& main, bool on) {
    if (main.SmartPhoneFrame) main.SmartPhoneFrame->setEnabled(on);
}
}  // namespace

void raiseCamera(Main& main, Character& player) {
    closeWindows(main);
    if (player.informationWindow) lookOver(player, player.informationNo);  // otherwise it would hide the picture
    // Otherwise the picture would spin with the dancer.
    if (player.anim && player.anim->rootMotion) takePose(player, Pose::stand);
    player.messageWindow = true;
    // The background of the window for speaking to everybody.
    if (player.PanelImage) player.PanelImage->setEnabled(false);
    frameView(main, true);
}

void lowerCamera(Main& main, Character& player) {
    player.messageWindow = main.selfieMode = false;
    frameView(main, false);
}

bool isCameraUp(const Main& main) { return main.SmartPhoneFrame && main.SmartPhoneFrame->enabled(); }

PanelButtons phoneButtons() { return buttons; }

void togglePhone(Main& main, Character& player) {
    if (toggleWindow(main, "SmartPhone")) listContacts(main, player);
}

void Main::showTimeline(int b) {
    if (b < 0 || b >= contacts || !person(b)) return;
    clearList(*this);
    addRow(*this, Character::getName(b) + words(" timeline", " timeline"), b == playerNo ? -1 : b);
    if (size_t(b) >= timeLine.size() || timeLine[size_t(b)].empty())
        return addRow(*this, words("まだ何もありません", "Nothing has happened yet"));
    const std::vector<std::string>& lines = timeLine[size_t(b)];
    for (size_t i = lines.size(); i-- > 0;) addRow(*this, lines[i]);
}

void Main::addTimeline(int no2, int no3, const std::string& text) {
    Ref<Character> of = person(no2), to = person(no3);
    if (!of || !to || no2 >= contacts || no3 >= contacts || of->zomFlag || to->zomFlag) return;
    timeLine.resize(contacts);
    std::vector<std::string>& lines = timeLine[size_t(no2)];
    if (lines.size() == longestTimeline) lines.erase(lines.begin());
    lines.push_back(text + words(" to:", " to:") + Character::getName(no3) + " " + clockText(datetime));
}

Ref<Character> phoneGuest() {
    const Ref<Character> player = person(Character::playerNo);
    return arrived && player && isCalledBy(*arrived, *player) ? arrived : nullptr;
}

void Main::callContact(int no2) {
    Ref<Character> who = person(no2);
    if (!who) return;
    if (who->isCommunicate) who->stopTaklingEachOther();
    closeWindows(*this);
    if (areOfOneAge(*who, *cc) && !mayVisit(*who, *cc))
        return cc->showMessage(Character::getName(no2) +
                               words("「もう遅いから、また明日」", ": \"It's late. See you tomorrow\""));
    if (!mayVisit(*who, *cc))
        return cc->showMessage(filled(
            words("{name}は家には来ない。\n外から電話しよう", "{name} doesn't come to homes.\nCall from outside"),
            {{"name", Character::getName(no2)}}));
    if (!isFree(*who) || isBeyondCall(*who))
        return cc->showMessage(
            filled(words("{name}は出ない", "{name} doesn't answer"), {{"name", Character::getName(no2)}}));
    addTimeline(playerNo, no2, words("来て", "Come here"));
    addTimeline(no2, playerNo, words("今から行く", "I'm comming"));
    if (comesAlong(*who, *cc)) {  // already a follower
        who->exclaim(words("来たよ", "Here I am"));
    } else {
        // Already on the way, and told the new place.
        const bool isComing = activityOf(*who) == st::Call && who->reportNo == playerNo;
        who->reportNo = playerNo;
        who->showTalkText("");  // clears words about another destination
        send(*who, st::Call, cc->object().position());
        if (!isComing) start(visit(who, cc));
    }
    cc->showMessage(Character::getName(no2) + words("「今から行きます」", "\"I'm comming\""));
}

void Main::deleteContact(int no2) {
    if (no2 < 0 || no2 >= contacts) return;
    env1.email[size_t(no2)] = 0;
    envSave();
    listContacts(*this, *cc);
}
