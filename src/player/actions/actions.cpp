#include "player/actions/actions.h"

#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/reaching.h"
#include "combat/bodies.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/actions/prompts.h"
#include "player/joypad.h"
#include "player/stance.h"
#include "player/tps_camera.h"
#include "social/company.h"
#include "social/conversations.h"
#include "town/purse.h"

namespace {
/// From here on (R) is held, and lifts off.
constexpr float longPress = 0.25f;

/// What a press may change at once: where the player is, and what it has.
struct Situation {
    vec3 place{0};
    bool aboard = false;  ///< of a vehicle, at the blackboard, in the photo booth
    bool carries = false, sits = false, reads = false;
    const Object* inHand = nullptr;  ///< only to be compared
    int money = 0;

    Situation() = default;
    explicit Situation(const Character& player)
        : place(player.object().position()),
          aboard(player.isMobile || player.isSki || player.isBus || player.object().parent() || Main::isBlackBoard ||
                 player.main->inPrecra),
          carries(hasBurden(player)),
          sits(player.isSitdown),
          reads(player.itemWindow || player.lockerWindow),
          inHand(player.holdItem.get()),
          money(player.money) {}

    /// Everything that stood there before is out of reach.
    bool isElsewhere(const Situation& before) const {
        constexpr float leap = 3;
        return aboard != before.aboard || carries != before.carries || glm::distance(place, before.place) > leap;
    }
    /// Took something, bought something, sat down, opened a window.
    bool hasTaken(const Situation& before) const {
        return inHand != before.inHand || sits != before.sits || reads > before.reads || money < before.money;
    }
};

/// Whoever presses twice means the same thing twice: right after a press that did something, its button rests.
class DoublePress {
public:
    /// In each frame, before anything is offered.
    void follow(const Character& player) {
        constexpr float moment = 0.5f;
        constexpr double atOnce = 0.25;
        const Situation now(player);
        rests_ -= frameTime;
        if (now.money < before_.money) paidAt_ = timeNow();
        const bool isDone = now.isElsewhere(before_) || (button_ == 'A' && now.hasTaken(before_));
        if (isDone && std::abs(timeNow() - pressedAt_) < atOnce) rests_ = moment;
        before_ = now;
    }
    /// Nor does anybody crouch who says "Follow me" twice.
    bool isSecond(char letter, bool isHelp) const {
        constexpr double moment = 0.8;
        const bool changesPosture = letter == 'B' && isHelp && !wasHelp_;
        return button_ == letter && (rests_ > 0 || (changesPosture && std::abs(timeNow() - pressedAt_) < moment));
    }
    bool hasJustPaid() const {
        constexpr double justNow = 8;
        return std::abs(timeNow() - paidAt_) < justNow;
    }
    void remember(char letter, bool isHelp) {
        button_ = letter;
        wasHelp_ = isHelp;
        pressedAt_ = timeNow();
    }

private:
    Situation before_;
    char button_ = 0;       ///< the last one
    bool wasHelp_ = false;  ///< it was about the player alone
    double pressedAt_ = 0, paidAt_ = -100;
    float rests_ = 0;  ///< seconds for which it does nothing
} doublePress;

Prompts prompts;

constexpr float rightBefore = 0.85f;  // the body, or the eye: 32 degrees to either side

/// 1 for whoever stands right before the player, 0 beside, -1 behind.
float howFarAhead(const Character& player, const Character& who) {
    const vec3 way = who.object().position() - player.object().position();
    return glm::dot(player.object().forward(), normalized({way.x, 0, way.z}));
}

/// Whoever stands close beside the player doesn't hide whom it has turned to, and friends hide nobody before it.
Ref<Character> whomPlayerMeans(Character& player) {
    constexpr float reach = 1;
    const Ref<Character> nearest = person(player.GetNearestAll());
    if (!nearest) return nearest;
    const bool isFriend = comesAlong(*nearest, player), isFaced = faces(player, *nearest);
    if (!isFriend && isFaced) return nearest;
    auto mayBeMeant = [&](const Character& one) {
        const bool isOneMoreFriend = comesAlong(one, player) && (isFaced || !faces(player, one));
        return !isOneMoreFriend && !isCarried(one, player);
    };
    Ref<Character> found = nearest;
    float best = rightBefore;
    if (isFriend) best = isFaced ? howFarAhead(player, *nearest) : 0;
    for (Character& one : everybody()) {
        if (&one == &player || apart(one, player) >= reach || !mayBeMeant(one)) continue;
        const float ahead = howFarAhead(player, one);
        if (ahead <= best || !player.lookable(one.no, reach)) continue;
        found = one;
        best = ahead;
    }
    return found;
}

bool isInReach(const Character& player, const Character& who) {
    constexpr float room = 0.45f;    // before the toes of a giant, for each of its sizes
    constexpr float farther = 0.5f;  // whoever walks off is called back
    const float away = apart(player, who);
    const float usual = player.isBus || !isAddressed(who) ? 1 : hasBeenAsked(who) ? farthestTalk : 1 + farther;
    return away > 0.1f && away < std::max(usual, room * std::max(player.titan, who.titan));
}

/// Which way the eye looks, along the ground.
vec3 viewOf(const Character& player) {
    if (!player.cameraTransform) return player.object().forward();
    const vec3 ahead = player.cameraTransform->forward();
    return normalized({ahead.x, 0, ahead.z});
}

/// Goes by, and the player has neither come for it nor asked it anything.
bool passesBy(const Character& who) { return isWalking(who) && !isAddressed(who) && !waitsForWord(who); }

/// Whoever would listen and is seen best; `ahead` tells how well.
Ref<Character> whomPlayerSees(Character& player, float& ahead) {
    constexpr float steady = 0.03f;  // between two who are seen alike it stays with one
    constexpr float passing = 0.6f;  // nobody who goes by comes between two who stand there
    const vec3 view = viewOf(player);
    Ref<Character> found;
    float best = -2;
    for (Character& one : everybody()) {
        if (&one == &player || !isInReach(player, one) || isCarried(one, player) || !listensTo(one, player)) continue;
        const vec3 way = one.object().position() - player.object().position();
        const float seen = glm::dot(view, normalized({way.x, 0, way.z}));
        const float now = seen + (isAddressed(one) ? steady : passesBy(one) ? -passing : 0);
        if (now <= best || lineBlocked(facePoint(player), facePoint(one))) continue;
        best = now, ahead = seen, found = one;
    }
    return found;
}

/// Of two in one line the nearer one is meant.
bool standsBehind(const Character& one, const Character& other, const Character& player) {
    constexpr float inLine = 0.9f, behind = 0.2f;
    const auto way = [&](const Character& who) {
        const vec3 to = who.object().position() - player.object().position();
        return vec3(to.x, 0, to.z);
    };
    const vec3 far = way(one), near = way(other);
    return glm::length(far) > glm::length(near) + behind && glm::dot(normalized(far), normalized(near)) > inLine;
}

ObjectRef called(const ObjectRef& thing, std::initializer_list<const char*> names) {
    return names.size() == 0 || isCalled(thing, names) ? thing : nullptr;
}
}  // namespace

Moment::Moment(Character& player) : player(player), main(*player.main) {
    doublePress.follow(player);
    prompts.follow(player);
    if (main.buttonRdown())
        player.heldR += frameTime;
    else if (!main.buttonR())  // in the frame of the release it still tells what became of it
        player.heldR = 0, player.hasLifted = false;
}

ObjectRef Moment::thing(std::initializer_list<const char*> names) const { return called(player.pickupItemObj, names); }
ObjectRef Moment::held(std::initializer_list<const char*> names) const { return called(player.holdItem, names); }

bool Moment::at(const ObjectRef& place, float reach) const {
    return place && glm::distance(place->position(), player.object().position()) < reach;
}

Ref<Character> Moment::nearest() {
    if (!std::exchange(looked_, true)) nearest_ = whomPlayerMeans(player);
    return nearest_;
}

float Moment::distance() {
    Ref<Character> who = nearest();
    return who ? glm::distance(who->object().position(), player.object().position()) : 0;
}

Ref<Character> Moment::other() {
    const Ref<Character> who = nearest();
    return who && isInReach(player, *who) ? who : nullptr;
}

Ref<Character> Moment::listener() {
    if (std::exchange(listened_, true)) return listener_;
    const Ref<Character> seen = whomPlayerSees(player, seen_), near = other(), clerk = person(player.ordered.clerk);
    const bool isFaced = near && faces(player, *near);
    const bool isHidden =
        seen && near && listensTo(*near, player) && !passesBy(*near) && standsBehind(*seen, *near, player);
    const bool isMeant = seen && !isHidden && (seen_ > rightBefore || !isFaced || waitsForWord(*seen));
    listener_ = clerk && isInReach(player, *clerk) ? clerk : isMeant ? seen : near;
    // The thumb was on its way to whoever stood in the line then.
    const Ref<Character> meant = person(prompts.whomPressed() - 1);
    if (meant && apart(player, *meant) < farthestTalk && listensTo(*meant, player)) listener_ = meant;
    return listener_;
}

bool Moment::looksAt(const Character& who) { return faces(player, who) || (listener() == &who && seen_ > rightBefore); }

bool Moment::isPressed(char letter, std::string_view text, bool isHelp) const {
    if (!pressesButton(main, letter) || (letter == 'R' && player.hasLifted)) return false;
    if (doublePress.isSecond(letter, isHelp) || !prompts.isMeant(letter, text, isHelp)) return false;
    doublePress.remember(letter, isHelp);
    return true;
}

char Moment::pressedOf(std::string_view text) const {
    for (size_t at = 0; at + 2 < text.size(); at++)
        if (text[at] == '(' && text[at + 2] == ')' && isPressed(text[at + 1], text, false)) return text[at + 1];
    return 0;
}

void Moment::show(std::string_view text, Line line) {
    static std::string shown;  // keeps its room: this happens in every frame
    shown.clear();
    for (char letter : text)  // a line begins at its edge
        if (letter != ' ' || (!shown.empty() && shown.back() != '\n')) shown += letter;
    for (size_t i = 0; i < helped.size(); i++)
        if (text.find(std::string{'(', helped[i], ')'}) != text.npos) isOffered_[i] = true;
    prompts.show(text);
    line == Line::usual ? player.showActionText1(shown) : player.showActionText2(shown);
}

char Moment::offer(std::string_view text, std::string_view sound, Line line) {
    if (line == Line::usual && mustWait(text, true)) return 0;  // what lasts is of the player's own doing
    over_ = true;
    return ask(text, sound, line);
}

char Moment::suggest(std::string_view text, std::string_view sound, Line line) {
    if (mustWait(text, false)) return 0;
    const bool wantsA = text.find("(A)") != text.npos;
    if (!over_ && wantsA && std::exchange(isAGiven_, true)) return 0;  // one button, one meaning
    return ask(text, sound, line);
}

char Moment::ask(std::string_view text, std::string_view sound, Line line) {
    show(text, line);
    const char button = pressedOf(text);
    if (!button) return 0;
    over_ = pressed_ = true;
    if (!sound.empty()) player.playSound(sound);
    return button;
}

char Moment::askForFreeHand(const std::string& thing, int price, std::string text) {
    if (!doublePress.hasJustPaid()) text = freeYourHand(thing, price) + (text.empty() ? "" : "\n") + text;
    return text.empty() ? char(0) : suggest(text, "");
}

void Moment::refuse(std::string_view reason) {
    if (mustWait(reason, true)) return;
    over_ = true;
    show(reason, Line::usual);
}

bool Moment::press(char letter) {
    const size_t place = helped.find(letter);
    const std::string_view text = place != helped.npos ? help_[place] : "";
    if (!isPressed(letter, text, true)) return false;
    over_ = pressed_ = true;
    return true;
}

bool Moment::press(std::string_view text) {
    // Whoever comes first would also have the press.
    if (const size_t place = helped.find(text[1]); place != helped.npos && !isWanted_[place]) {
        help_[place] = text;
        isWanted_[place] = true;
        prompts.help(text);
    }
    return press(text[1]);
}

bool Moment::isFree(char letter) const {
    const size_t place = helped.find(letter);
    return !pressed_ && place != helped.npos && !isWanted_[place] && !isOffered_[place];
}

void Moment::help(std::string_view text) {
    if (const size_t place = helped.find(text[1]); place != helped.npos && help_[place].empty()) {
        help_[place] = text;
        prompts.help(text);
    }
}

bool Moment::isHelped(char letter) const {
    const size_t place = helped.find(letter);
    return place != helped.npos && !help_[place].empty();
}

bool Moment::isNamed(char letter) const { return isFree(letter) && isHelped(letter); }

bool Moment::mustWait(std::string_view text, bool takesFrame) const {
    return !over_ && prompts.mustWait(text, takesFrame);
}

bool Moment::keepsWaiting() const { return !over_ && prompts.hasWaited(); }

bool Moment::beginsAnew() {
    if (pressed_ || !prompts.hasWaitedInVain()) return false;
    prompts.letGo();
    player.showActionText1("");
    player.showActionText2("");
    help_ = {};
    isWanted_ = isOffered_ = {};
    over_ = isAGiven_ = false;
    return true;
}

void Moment::showHelp() const {
    static std::string text;
    if (!pressed_) {  // or the line would blink at every press
        text.clear();
        if (Main::vr != Main::gogglesView && !Main::isBlackBoard)
            for (size_t i = 0; i < help_.size(); i++)
                if (!help_[i].empty() && !isOffered_[i]) (text += text.empty() ? "" : "\n") += help_[i];
    }
    prompts.finish(pressed_);
    player.showActionStatic(text);
}

bool Moment::hold(char letter) const { return letter == 'R' ? player.heldR >= longPress : holdsButton(main, letter); }

bool faces(const Character& player, const Character& who) { return howFarAhead(player, who) > rightBefore; }

std::string onButton(char letter, std::string text) {
    const size_t first = text.find('(');
    if (first + 2 < text.size() && text[first + 2] == ')') text[first + 1] = letter;
    return text;
}

std::string leaveB(const Character& player, std::string text) {
    size_t from = text.find("(B)");
    if (!isLow(player) || from == text.npos) return text;
    const auto isButton = [&](size_t at) { return text[at] == '(' && at + 2 < text.size() && text[at + 2] == ')'; };
    size_t to = from + 3;
    while (to < text.size() && !isButton(to)) to++;
    while (from > 0 && (text[from - 1] == ' ' || text[from - 1] == '\n')) from--;
    return text.erase(from, to - from);
}

std::string tag(const Character& who) { return " #" + std::to_string(who.no + 1) + " " + Character::getName(who.no); }

void turnView(const Character& player, float compass) {
    if (Ref<TPSCamera> eye = player.mainCamera ? player.mainCamera->object().get<TPSCamera>() : nullptr)
        eye->face(compass);
}

void lookFromHead(const Character& player) {
    const vec3 feet = player.object().forward();
    if (glm::dot(viewOf(player), feet) < 0) turnView(player, yawOf(feet));
}
