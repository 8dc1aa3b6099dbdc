// Stands before everything that the player might use, with an empty hand, a full one and a bag, presses what the screen
// names, and prints the place, the prompt and what changed: see tools/look. Then it comes walking and presses without
// letting go of the stick. A button without effect, a name from the code and a thing that is never offered show there.
//     quorvane-prompts [part of a name ...]
//     quorvane-prompts cost
//     quorvane-prompts friends [part of a name ...]      what friends hide from whoever they come along with
//     quorvane-prompts arrivals [part of a name ...]     where (A) becomes something else after the player has stopped
//     quorvane-prompts thrice [part of a name ...]       what has become of everything after three presses in a row
//     quorvane-prompts talks [gamepad|keys|finger] [all] [boy] [0..6]
//                                                        how long it takes in each break of a day until those answer
//                                                        whom the player walks up to; "all" tells it of each; as a
//                                                        boy; on another day than Monday
//     quorvane-prompts crowds [gamepad|keys|finger] [all] [part of a place]
//                                                        how often a button becomes something else in ten crowded
//                                                        places, while the player stands and while it strolls
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

#include "bodies_stage.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "crowds.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "first_words.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "npc/requests.h"
#include "player/tps_camera.h"
#include "social/affection.h"
#include "social/company.h"
#include "social/talk_window.h"
#include "town/goods.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

namespace {
constexpr float morning = 7.6f * 3600;

struct Place {
    std::string name;
    ObjectRef thing;
};

/// One of each kind: things, seats, doors and goods, and the places that have only a name.
std::vector<Place> everything(const Main& main) {
    std::vector<Place> places;
    std::set<std::string> known;
    auto add = [&](const std::string& name, const ObjectRef& thing) {
        if (thing && known.insert(name).second) places.push_back({name, thing});
    };
    const Character& player = *person(Character::playerNo);
    const std::pair<const char*, ObjectRef> named[] = {
        {"own desk", main.getMyDesk(player.no)},
        {"own locker", player.myLocker},
        {"scales", player.nurse3},
        {"height gauge", player.nurse2},
        {"principal's desk", player.principalDesk},
        {"dressing place", player.dress},
        {"home", player.home},
        {"school", player.spawnp},
        {"drinks 1", player.drink},
        {"drinks 2", player.drink2},
        {"drinks 3", player.drink3},
        {"drinks 4", player.drink4},
        {"school store", player.shop},
        {"girls' cabin 1", Main::Toilet01Pos},
        {"girls' cabin 2", Main::Toilet02Pos},
        {"girls' cabin 3", landmark(player.main2, mark::girlsRoom2Cabin)}};
    for (const auto& [name, thing] : named) add(name, thing);
    for (size_t i = 1; i < main.points.size(); i++)
        if (main.points[i]) add("point " + std::to_string(i) + " " + main.points[i]->name().text(), main.points[i]);
    for (Ref<Collider> part : everyOf<Collider>()) {
        const ObjectRef thing = part->object();
        if (thing->layer() != Layer::item || thing->getAbove<Character>()) continue;
        Ref<buy> good = thing->get<buy>();
        add(good ? "for sale: " + good->name() + " " + std::to_string(good->no)
                 : thing->name().text() + (thing->tag().empty() ? "" : " (" + thing->tag().text() + ")"),
            thing);
    }
    return places;
}

/// Looks for the thing, or it would stand at the rim of the picture.
void lookAt(const Character& player, vec3 thing) {
    Ref<TPSCamera> eye = player.mainCamera ? player.mainCamera->object().get<TPSCamera>() : nullptr;
    if (!eye) return;
    eye->horizontalAngle = player.object().angles().y;
    eye->verticalAngle = std::clamp(42 - 38 * (thing.y - player.object().position().y), -20.f, 50.f);
}

/// In front of it, or wherever one can stand near by; the first places are passed over.
bool standBefore(Character& player, const Object& thing, int passOver = 0) {
    const vec3 at = thing.position();
    const float ahead = yawOf(thing.forward());
    const bool isSpot = thing.components().empty();
    for (float away : {isSpot ? 0.3f : 0.7f, 0.95f, 1.25f, 0.4f})
        for (float turn : {0.f, 45.f, -45.f, 90.f, -90.f, 135.f, -135.f, 180.f}) {
            const vec3 wish = at + yaw(ahead + turn) * vec3(0, 0, away);
            vec3 ground;
            if (!nav::nearest(wish - vec3(0, std::min(0.9f, std::max(0.f, at.y - wish.y)), 0), 1.3f, ground)) continue;
            if (flatDistance(ground, wish) > 0.15f || at.y - ground.y > 2 || ground.y - at.y > 0.7f) continue;
            if (passOver-- > 0) continue;
            player.main->warp(&player, ground);
            player.object().setPose(ground, lookYaw(at - ground, player.object().rotation()));
            lookAt(player, at);
            return true;
        }
    return false;
}

/// The same, from some steps away and with the thumb on the stick, until the prompt shows.
bool walkUpTo(Character& player, const Object& thing, int passOver, const std::string& prompt) {
    if (!standBefore(player, thing, passOver)) return false;
    constexpr float run = 1.6f;
    const vec3 there = player.object().position(), ahead = player.object().forward();
    player.main->warp(&player, nav::walkStraight(there, there - ahead * run));
    player.object().setRotation(lookYaw(there - player.object().position(), player.object().rotation()));
    lookAt(player, thing.position());
    frames(25);
    input::sendAxis("left y", 0.8f);
    constexpr int thumb = 20;  // frames from the line to the button
    for (int i = 0, read = 0; i < 120; i++) {
        read = player.preAction1 + player.preAction2 == prompt ? read + 1 : 0;
        if (read > thumb) return true;
        Engine::frame();
    }
    input::sendAxis("left y", 0);
    return false;
}

std::string placeOf(const Object& thing) {
    const vec3 at = thing.position();
    char place[60];
    std::snprintf(place, sizeof place, "%.0f %.0f %.0f", double(at.x), double(at.y), double(at.z));
    return place;
}

std::map<std::string, std::string> stateOf(Character& player, const Object& thing) {
    auto name = [](const ObjectRef& thing) { return thing ? thing->name().text() : "nothing"; };
    std::string answers;
    for (const Character& one : everybody())
        if (one.no != player.no && one.fukidasi &&
            glm::distance(one.object().position(), player.object().position()) < 1.5f)
            answers += one.fukidasi->text();
    return {{"hand", name(player.holdItem)},
            {"back", name(player.holdItem2)},
            {"money", std::to_string(player.money)},
            {"pose", player.isSleep            ? "sleeps"
                     : player.isSitdown        ? "sits"
                     : player.isBath           ? "bathes"
                     : player.isPoseDanceAnime ? "poses"
                     : player.isCrouch         ? "crouches"
                                               : "stands"},
            {"window", player.itemWindow          ? "thing"
                       : player.lockerWindow      ? "locker"
                       : player.informationWindow ? "somebody"
                                                  : "none"},
            {"looks", std::to_string(player.cosNo) + " " + std::to_string(player.hairNo) + " " +
                          std::to_string(player.hairColor)},
            {"wears", std::to_string(std::ranges::count_if(player.main->env1.acceList,
                                                           [](const std::string& name) { return !name.empty(); }))},
            {"held still", player.freeze || player.wait ? "yes" : "no"},
            {"talks with", std::to_string(player.talkingNo)},
            {"carries", std::to_string(std::max({player.isDakko, player.isDrag, player.isDrag2, player.isStraddle}))},
            {"flies", player.isJump ? "yes" : "no"},
            {"reads", player.gameMessage ? player.gameMessage->text() : ""},
            {"answer", answers},
            {"it is at", placeOf(thing)},
            {"goes on", oneLine(player.preAction2)},
            {"health", Main::isGameOver ? "the game is over" : "well"},
            {"rides", player.isMobile || player.isBus || player.isSki ? "yes" : "no"},
            {"says", player.fukidasi ? player.fukidasi->text() : ""},
            {"near", name(player.triggerItemObj)},
            {"at", placeOf(player.object())}};
}

void tap(char letter) {
    static const std::map<char, const char*> pad = {
        {'A', "a"}, {'B', "b"}, {'X', "x"}, {'Y', "y"}, {'L', "left shoulder"}, {'R', "right shoulder"}};
    input::sendPad(pad.at(letter), true);
    frames(4);
    input::sendPad(pad.at(letter), false);
}

void press(char letter, bool walks) {
    tap(letter);
    frames(walks ? 12 : 0);
    input::sendAxis("left y", 0);
    frames(walks ? 58 : 70);
}

/// As before: on its feet, with these things and enough money.
void prepare(Character& player, const char* inHand, const char* onBack) {
    input::sendAxis("left y", 0);
    if (const Ref<Character> other = person(player.talkingNo)) waveOff(player, *other);
    if (player.isCommunicate) player.stopTaklingEachOther();
    setFree(player);
    getOff(player);
    player.main->datetime = morning;
    player.hp = float(player.hpMax);
    for (int i = 0; i < 400 && (player.freeze || player.wait || player.isStateEat); i++) Engine::frame();
    for (ObjectRef thing : {player.holdItem, player.holdItem2}) destroy(thing);
    player.holdItem = player.holdItem2 = nullptr;
    player.itemWindow = player.lockerWindow = player.informationWindow = false;
    player.main->inventory.assign(player.main->inventory.size(), nullptr);
    player.seat.giveBack();
    takePose(player, Pose::stand);
    player.money = 20000;
    player.hungry = player.urine = 30;
    player.showTalkText("");
    if (*onBack) player.stow(create(onBack));
    if (*inHand) player.takeInHand(create(inHand));
    for (Character& other : everybody()) {  // whoever passes has prompts of its own
        if (other.state == st::FollowMe) send(other, st::freetime);
        if (other.type == student && other.no != player.no &&
            glm::distance(other.object().position(), player.object().position()) < 4)
            other.object().setPosition(other.home ? other.home->position() : vec3(0));
    }
}

/// A new game; also after "Try again", which makes the world anew.
Ref<Main> begin() {
    if (!gameManager()) loadScene("Velmora");
    frames(3);
    const Ref<Main> main = gameManager();
    main->afterLookingAd();
    while (!main->loadComplete3) Engine::frame();
    return main;
}

/// "(A)Sit down", "(L)Info" ...
std::set<std::string> buttonsOf(const Character& player) {
    std::set<std::string> all;
    const std::string text = player.preAction1 + player.preAction2 + player.preActionStatic;
    for (size_t at = text.find('('); at != text.npos;) {
        const size_t next = text.find('(', at + 1);
        std::string button = text.substr(at, next - at);
        while (!button.empty() && std::isspace(button.back())) button.pop_back();
        if (button.size() > 3 && button[2] == ')') all.insert(button);
        at = next;
    }
    return all;
}

/// Stands before each thing alone, then with three friends and a sweetheart, and prints what the friends take away.
void withFriends(const Main& main, std::span<const std::string> wanted, const char* inHand) {
    constexpr int looks = 12, friends = 4;
    Character& player = *person(Character::playerNo);
    int places = 0, worse = 0;
    for (const Place& place : everything(main)) {
        const auto isMeant = [&](const std::string& part) { return place.name.find(part) != part.npos; };
        if (!place.thing || (!wanted.empty() && std::ranges::none_of(wanted, isMeant))) continue;
        std::set<std::string> alone;
        int spot = 0;
        for (; spot < 6 && alone.empty(); spot++) {
            prepare(player, inHand, "");
            if (!place.thing || !standBefore(player, *place.thing, spot)) break;
            frames(25);
            if (!player.preAction1.empty()) alone = buttonsOf(player);
        }
        if (alone.empty()) continue;
        places++;
        std::vector<Character*> group;
        for (Character& one : everybody())
            if (int(group.size()) < friends && one.type == student && one.no != player.no && !one.isDead)
                group.push_back(&one);
        const vec3 at = player.object().position();
        for (size_t i = 0; i < group.size(); i++) {
            Character& one = *group[i];
            one.hungry = one.urine = 0;
            one.stopTaklingEachOther();
            const vec3 beside = at + player.object().rotation() * yaw(45 + float(i) * 90) * vec3(0, 0, 1.1f);
            player.main->warp(&one, nav::walkStraight(at, beside));
            send(one, st::FollowMe, player);
        }
        if (player.lover < 0) becomeLovers(player, *group[0]);
        frames(60);
        std::map<std::string, int> seen;
        for (int look = 0; look < looks; look++) {
            for (const std::string& button : buttonsOf(player)) seen[button]++;
            frames(20);
        }
        std::string lost;
        for (const std::string& button : alone)
            if (seen[button] < looks / 2)
                lost += " " + button + " " + std::to_string(seen[button]) + "/" + std::to_string(looks);
        if (lost.empty()) continue;
        worse++;
        std::string instead;
        for (const auto& [button, times] : seen)
            if (!alone.contains(button) && times) instead += " " + button + " " + std::to_string(times);
        std::printf("%-28s lost:%s\n        instead:%s\n", place.name.c_str(), oneLine(lost).c_str(),
                    oneLine(instead).c_str());
        std::fflush(stdout);
    }
    std::printf("%s: %d places, %d with less than for somebody alone\n", *inHand ? inHand : "empty hand", places,
                worse);
}

/// What (A) does: "Sit down".
std::string deedOf(const Character& player) {
    for (const std::string& button : buttonsOf(player))
        if (button.starts_with("(A)")) return oneLine(button.substr(3, button.find('\n') - 3));
    return "";
}

/// Walks up to each thing from several sides, stops as soon as (A) does anything, and watches whether it goes on to do
/// that: a thumb needs a moment.
void arrive(const Main& main, std::span<const std::string> wanted) {
    constexpr int sides = 6, blink = 6, watched = 60;  // frames
    Character& player = *person(Character::playerNo);
    int arrivals = 0, changes = 0;
    for (const Place& place : everything(main)) {
        const auto isMeant = [&](const std::string& part) { return place.name.find(part) != part.npos; };
        if (!wanted.empty() && std::ranges::none_of(wanted, isMeant)) continue;
        for (int side = 0; side < sides; side++) {
            prepare(player, "", "");
            if (!place.thing || !standBefore(player, *place.thing, side)) break;
            const vec3 there = player.object().position();
            player.main->warp(&player, nav::walkStraight(there, there - player.object().forward() * 1.6f));
            player.object().setRotation(lookYaw(there - player.object().position(), player.object().rotation()));
            lookAt(player, place.thing->position());
            frames(25);
            const std::string before = deedOf(player);
            input::sendAxis("left y", 0.8f);
            std::string first;
            for (int i = 0; i < 60 && (first.empty() || first == before); i++) {
                Engine::frame();
                first = deedOf(player);
            }
            input::sendAxis("left y", 0);
            if (first.empty() || first == before) continue;
            frames(blink);
            first = deedOf(player);
            arrivals++;
            std::string seen = first;
            for (int i = 0; i < watched; i++) {
                Engine::frame();
                if (const std::string now = deedOf(player); now != first)
                    seen += " -> " + (first = now) + " (" + std::to_string(i) + ")";
            }
            if (seen == first) continue;
            changes++;
            std::printf("%-28s %d  %s\n", place.name.c_str(), side, seen.c_str());
            std::fflush(stdout);
        }
    }
    std::printf("%d arrivals, %d with another deed under the thumb\n", arrivals, changes);
}

/// Each prompt once: what has become of everything when its button is pressed three times in a row.
void pressThrice(const Main& main, std::span<const std::string> wanted) {
    constexpr size_t asGoodAsSame = 22;  // letters of a prompt
    Character& player = *person(Character::playerNo);
    std::set<std::string> known;
    for (const Place& place : everything(main)) {
        const auto isMeant = [&](const std::string& part) { return place.name.find(part) != part.npos; };
        if (!wanted.empty() && std::ranges::none_of(wanted, isMeant)) continue;
        for (char letter : {'A', 'B'}) {
            prepare(player, "", "");
            if (!place.thing || !standBefore(player, *place.thing)) break;
            frames(40);
            const std::string prompt = oneLine(player.preAction1 + player.preAction2);
            if (prompt.find(std::string{'(', letter, ')'}) == prompt.npos ||
                !known.insert(letter + prompt.substr(0, asGoodAsSame)).second)
                continue;
            const auto before = stateOf(player, *place.thing);
            for (int i = 0; i < 3; i++) {
                tap(letter);
                frames(11);
            }
            frames(60);
            if (!gameManager()) return std::puts("the game is over"), void();
            std::string changed;
            for (const auto& [what, now] : stateOf(player, place.thing ? *place.thing : player.object()))
                if (now != before.at(what)) changed += " " + what + ": " + oneLine(now) + ";";
            std::printf("%-28s %c  %s\n        ->%s\n", place.name.c_str(), letter, prompt.c_str(), changed.c_str());
            std::fflush(stdout);
        }
    }
}

/// What it takes to find out what can be done, among 30 loose things and among 3,000.
void cost(Character& player) {
    prepare(player, "", "");
    player.main->warp(&player, {-70, 0, -60});
    double times[2] = {1e9, 1e9};
    for (int round = 0; round < 8; round++) {
        std::vector<ObjectRef> things;
        for (int i = 0; i < (round % 2 ? 3000 : 30); i++)
            things.push_back(create("foods/apple", vec3(-70 + i % 60 * 2.f, 0.1f, -60 + i / 60 * 2.f)));
        frames(30);
        const auto begin = std::chrono::steady_clock::now();
        for (int i = 0; i < 20000; i++) player.Player2();
        const std::chrono::duration<double> took = std::chrono::steady_clock::now() - begin;
        times[round % 2] = std::min(times[round % 2], took.count());
        for (const ObjectRef& thing : things) destroy(thing);
        frames(2);
    }
    std::printf("%.1f us a frame; among 3,000 things %.2f times what it is among 30\n", times[0] / 20000 * 1e6,
                times[1] / times[0]);
}
struct Hand {
    const char *name, *inHand, *onBack;
};
constexpr Hand hands[] = {{"bag", "foods/apple", "bag"}, {"full", "foods/apple", ""}, {"empty", "", ""}};

/// Tries each button at everything, standing there and on the way past.
class Trial {
public:
    explicit Trial(Main& main) : main_(&main), places_(everything(main)) {}

    void tryEverything(std::span<const std::string> wanted) {
        for (size_t number = 0; number < places_.size(); number++) {
            const std::string& name = places_[number].name;
            const auto isIn = [&](const std::string& part) { return name.find(part) != part.npos; };
            if (wanted.empty() || std::any_of(wanted.begin(), wanted.end(), isIn)) tryThing(number);
        }
        std::printf("%d buttons without effect, %d for who walks on; %d things never offered\n", dumb_, rough_,
                    silent_);
    }

private:
    struct Press {
        const Hand& hand;
        char letter;
        std::string prompt{};  ///< that was answered
        bool did = false;      ///< anything, for whoever stood there

        std::string button() const { return {'(', letter, ')'}; }
        bool refuses() const { return prompt.find('(') == prompt.npos || prompt.find("enough") != prompt.npos; }
        bool isAboutOwnThings() const {
            return prompt.empty() || prompt.find("tem menu") != prompt.npos || prompt.find("of the bag") != prompt.npos;
        }
    };

    /// Where it is by now: the last press may have ended the game, and this one is of a new world.
    ObjectRef find(size_t number) {
        if (main_ && Main::isGameOver) {
            loadScene("Velmora");
            frames(2);
        }
        if (!main_) {
            main_ = begin();
            std::map<std::string, ObjectRef> now;
            for (const Place& one : everything(*main_)) now[one.name] = one.thing;
            for (Place& one : places_) one.thing = now[one.name];
        }
        return places_[number].thing;
    }

    /// From which something is offered: a chair stands at its desk.
    int spotBefore(size_t number) {
        constexpr int last = 12;
        for (int spot = 0; spot < last; spot++) {
            const ObjectRef thing = find(number);
            if (!thing) return spot;
            Character& player = *person(Character::playerNo);
            prepare(player, "", "");
            const bool stands = thing && standBefore(player, *thing, spot);
            frames(25);
            if (!player.preAction1.empty()) return stands ? spot : 0;
            if (!stands) return 0;
        }
        return 0;
    }

    void tryThing(size_t number) {
        const std::string name = places_[number].name;
        const int spot = spotBefore(number);
        isOffered_ = false;
        instead_ = "nowhere to stand before it";
        for (const Hand& hand : hands)
            for (char letter : {'A', 'B', 'X', 'L', 'R'}) {
                Press now{hand, letter};
                if (press(number, spot, now, false) && now.did) press(number, spot, now, true);
            }
        if (isOffered_) return;
        silent_++;
        const vec3 at = places_[number].thing ? places_[number].thing->position() : vec3(0);
        std::printf("%-28s NEVER OFFERED at %.1f %.1f %.1f: %s\n", name.c_str(), at.x, at.y, at.z,
                    oneLine(instead_).c_str());
        std::fflush(stdout);
    }

    /// False when nobody can stand there, or that button is for something else.
    bool press(size_t number, int spot, Press& now, bool walks) {
        const ObjectRef thing = find(number);
        if (!thing) return false;
        Character& player = *person(Character::playerNo);
        prepare(player, now.hand.inHand, now.hand.onBack);
        if (!thing) return false;
        if (walks) {
            if (!walkUpTo(player, *thing, spot, now.prompt)) return false;
        } else {
            if (!standBefore(player, *thing, spot)) return false;
            if (instead_.starts_with("nowhere")) instead_.clear();
            frames(25);
            now.prompt = player.preAction1 + player.preAction2;
        }
        if (!thing) isOffered_ = true;  // a coin is picked up by whoever steps on it
        if (!thing) return false;
        if (!now.isAboutOwnThings()) instead_ = now.prompt;
        const bool isNamed = now.prompt.find(now.button()) != now.prompt.npos;
        if (now.isAboutOwnThings() || (!isNamed && !(now.letter == 'A' && now.refuses()))) return false;

        const ObjectRef taken = player.pickupItemObj ? player.pickupItemObj : thing, hungOn = taken->parent();
        const vec3 at = taken->position();
        const quat turn = taken->rotation();
        const std::string changed = whatComesOf(player, thing, now, walks);
        isOffered_ = true;
        if (main_ && taken) {  // as before, for the next one
            if (player.holdItem == taken) player.ItemDrop();
            if (player.holdItem2 == taken) player.ItemDrop2();
            if (taken->position() != at) {
                putDown(taken);
                taken->setParent(hungOn);
                taken->setPose(at, turn);
            }
        }
        tell(places_[number].name, now, walks, changed);
        return true;
    }

    std::string whatComesOf(Character& player, const ObjectRef& thing, const Press& now, bool walks) {
        const auto before = stateOf(player, *thing);
        const vec3 from = player.object().position();
        ::press(now.letter, walks);
        if (!main_) return " a new game;";
        std::string changed;
        const bool strolls = walks && flatDistance(player.object().position(), from) < 1.3f;
        for (const auto& [what, after] : stateOf(player, thing ? *thing : player.object()))
            if (after != before.at(what) && !(strolls && what == "at") && !(walks && what == "near"))
                changed += " " + what + ": " + oneLine(after) + ";";
        const std::string prompt = player.preAction1 + player.preAction2;
        if (prompt != now.prompt && !walks) changed += " prompt: " + oneLine(prompt) + ";";
        return changed;
    }

    void tell(const std::string& name, Press& now, bool walks, const std::string& changed) {
        if (walks) {
            if (!changed.empty()) return;
            rough_++;
            std::printf("        -> NOTHING for who walks on\n");
            return;
        }
        now.did = !changed.empty() && !now.refuses();
        if (changed.empty() && !now.refuses()) dumb_++;
        std::printf("%-28s %-6s %s  %s\n        ->%s\n", name.c_str(), now.hand.name, now.button().c_str(),
                    oneLine(now.prompt).c_str(), changed.empty() ? " NOTHING" : changed.c_str());
        std::fflush(stdout);
    }

    Ref<Main> main_;
    std::vector<Place> places_;
    bool isOffered_ = false;  ///< anything, at the present one
    std::string instead_;     ///< what the screen says there
    int dumb_ = 0, silent_ = 0, rough_ = 0;
};

using Words = std::span<const std::string>;
struct Study {
    std::string_view name;
    void (*run)(Main&, Words);
};
constexpr Study studies[] = {{"cost", [](Main&, Words) { cost(*person(Character::playerNo)); }},
                             {"friends",
                              [](Main& main, Words wanted) {
                                  for (const char* inHand : {"", "foods/apple"}) withFriends(main, wanted, inHand);
                              }},
                             {"arrivals", [](Main& main, Words wanted) { arrive(main, wanted); }},
                             {"thrice", [](Main& main, Words wanted) { pressThrice(main, wanted); }},
                             {"talks", sayFirstWords},
                             {"crowds", standInCrowds}};
}  // namespace

int main(int count, char** words) {
    const std::vector<std::string> wanted(words + 1, words + count);
    const struct Folder {  // of its own, as several may run at once
        std::string path = std::filesystem::temp_directory_path() / ("quorvane-prompts-" + std::to_string(getpid()));
        ~Folder() { std::filesystem::remove_all(path); }
    } data;
    Engine::start({.mode = Settings::Mode::headless,
                   .language = "en",
                   .platform = "desktop",
                   .clock = "2027-04-05 07:30",
                   .data = data.path});
    Main& main = *begin();
    const auto study = std::find_if(std::begin(studies), std::end(studies),
                                    [&](const Study& one) { return !wanted.empty() && wanted[0] == one.name; });
    if (study != std::end(studies))
        study->run(main, Words(wanted).subspan(1));
    else
        Trial(main).tryEverything(wanted);
    Engine::stop();
}
