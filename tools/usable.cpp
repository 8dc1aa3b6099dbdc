/*
 * Drives single uses of things in a running game: finds objects and places that can be used, puts
 * the player in front of one, sends pad input and reads the outcome back as text. The calls build
 * on each other: begin supplies the loaded world, prepare a known starting state, walkUpTo an
 * approach that ends with the stick still pushed, and press the button and the release of the
 * stick. stateOf and buttonsOf only read, so a snapshot before a press can be compared with one
 * after it. Waiting means running frames, so game time passes inside these calls.
 */
#include "usable.h"

#include <cstdio>

#include "bodies_stage.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/ui/widget.h"
#include "npc/requests.h"
#include "player/camera/tps_camera.h"
#include "social/talk_window.h"
#include "town/goods.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

namespace {
// Seconds since midnight: 7.6 * 3600 = 27360, which is 07:36.
constexpr float morning = 7.6f * 3600;

std::string placeOf(const Object& thing) {
    const vec3 at = thing.position();
    char place[60];
    std::snprintf(place, sizeof place, "%.0f %.0f %.0f", double(at.x), double(at.y), double(at.z));
    return place;
}
}  // namespace

// The first object with a name wins and later ones with that name are dropped, so the named places
// take precedence over points, and points over loose things. The player must exist already.
std::vector<Usable> everything(const Main& main, std::span<const std::string> wanted) {
    std::vector<Usable> places;
    std::set<std::string> known;
    auto add = [&](const std::string& name, const ObjectRef& thing) {
        const auto isIn = [&](const std::string& part) { return name.find(part) != name.npos; };
        if (!thing || (!wanted.empty() && std::ranges::none_of(wanted, isIn))) return;
        if (known.insert(name).second) places.push_back({name, thing});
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
        // Goods with the same name but another number are listed separately, while ten chairs with
        // one name and tag give a single entry.
        add(good ? "for sale: " + good->name() + " " + std::to_string(good->no)
                 : thing->name().text() + (thing->tag().empty() ? "" : " (" + thing->tag().text() + ")"),
            thing);
    }
    return places;
}

void lookAt(const Character& player, vec3 thing) {
    Ref<TPSCamera> eye = player.mainCamera ? player.mainCamera->object().get<TPSCamera>() : nullptr;
    if (!eye) return;
    eye->horizontalAngle = player.object().angles().y;
    // The camera looks down at low things and up at high ones: for a thing at the height of the
    // feet the angle is 42, one unit higher it is 42 - 38 = 4, and from about 1.63 up it stays at
    // -20.
    eye->verticalAngle = std::clamp(42 - 38 * (thing.y - player.object().position().y), -20.f, 50.f);
}

// Tries four distances with eight directions each, 32 places at most, beginning right in front of
// the thing. The player is moved only when a place is accepted, so after false they stand where
// they were.
bool standBefore(Character& player, const Object& thing, int passOver) {
    const vec3 at = thing.position();
    const float ahead = yawOf(thing.forward());
    const bool isSpot = thing.components().empty();
    for (float away : {isSpot ? 0.3f : 0.7f, 0.95f, 1.25f, 0.4f})
        for (float turn : {0.f, 45.f, -45.f, 90.f, -90.f, 135.f, -135.f, 180.f}) {
            const vec3 wish = at + yaw(ahead + turn) * vec3(0, 0, away);
            vec3 ground;
            if (!nav::nearest(wish - vec3(0, std::min(0.9f, std::max(0.f, at.y - wish.y)), 0), 1.3f, ground)) continue;
            // Ground found too far sideways means that the wished place itself can't be stood on.
            // The height limits refuse ground that belongs to another level.
            if (flatDistance(ground, wish) > 0.15f || at.y - ground.y > 2 || ground.y - at.y > 0.7f) continue;
            // Only accepted places count: with passOver = 2 the first two are skipped and the
            // third is taken.
            if (passOver-- > 0) continue;
            player.main->warp(&player, ground);
            player.object().setPose(ground, lookYaw(at - ground, player.object().rotation()));
            lookAt(player, at);
            return true;
        }
    return false;
}

// Takes the goal from standBefore, moves the player back from it and lets them walk there. After
// true the stick is still pushed, and press releases it; after false this call leaves no push
// behind.
bool walkUpTo(Character& player, const Object& thing, int passOver, const std::string& prompt) {
    if (!standBefore(player, thing, passOver)) return false;
    constexpr float run = 1.6f;
    // Both must be read before the warp changes them. The player may end up elsewhere than the
    // full 1.6 behind, so the heading is computed again afterwards.
    const vec3 there = player.object().position(), ahead = player.object().forward();
    player.main->warp(&player, nav::walkStraight(there, there - ahead * run));
    player.object().setRotation(lookYaw(there - player.object().position(), player.object().rotation()));
    // The stick is relative to the camera, as Whims::walk shows, so the camera has to face the
    // goal before a push means forward.
    lookAt(player, thing.position());
    frames(25);
    input::sendAxis("left y", 0.8f);
    constexpr int thumb = 20;  // frames from reading to pressing
    for (int i = 0, read = 0; i < 120; i++) {
        // Counts consecutive frames with exactly this prompt and starts again when it changes. The
        // 21st such frame returns true, so with 120 rounds the prompt has to appear by round 100.
        read = player.preAction1 + player.preAction2 == prompt ? read + 1 : 0;
        if (read > thumb) return true;
        Engine::frame();
    }
    input::sendAxis("left y", 0);
    return false;
}

// Gives the same keys each time, so two results can be compared entry by entry. Where several
// conditions hold, the first in the chain names the state: somebody who sleeps on a seat counts as
// sleeping.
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
    // The button must be down across frames, or the game would never see it between press and
    // release.
    frames(4);
    input::sendPad(pad.at(letter), false);
}

void press(char letter, bool walks) {
    tap(letter);
    // Either way 70 frames pass after the tap, 12 + 58 or 0 + 70, so outcomes are read after the
    // same time.
    frames(walks ? 12 : 0);
    input::sendAxis("left y", 0);
    frames(walks ? 58 : 70);
}

void prepare(Character& player, const char* inHand, const char* onBack) {
    input::sendAxis("left y", 0);
    if (const Ref<Character> other = person(player.talkingNo)) waveOff(player, *other);
    if (player.isCommunicate) player.stopTaklingEachOther();
    setFree(player);
    getOff(player);
    player.main->datetime = morning;
    player.hp = float(player.hpMax);
    // Gives a running action up to 400 frames to end before the held things are destroyed, and
    // goes on even if it hasn't.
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
    // An empty string stands for nothing; a null pointer isn't allowed, as the first character is
    // read.
    if (*onBack) player.stow(create(onBack));
    if (*inHand) player.takeInHand(create(inHand));
    for (Character& other : everybody()) {  // people who pass would have prompts of their own
        if (other.state == st::FollowMe) send(other, st::freetime);
        if (other.type == student && other.no != player.no &&
            glm::distance(other.object().position(), player.object().position()) < 4)
            other.object().setPosition(other.home ? other.home->position() : vec3(0));
    }
}

Ref<Main> begin() {
    if (!gameManager()) loadScene("Velmora");
    frames(3);
    const Ref<Main> main = gameManager();
    main->afterLookingAd();
    while (!main->loadComplete3) Engine::frame();
    return main;
}

std::set<std::string> buttonsOf(const Character& player) {
    std::set<std::string> all;
    const std::string text = player.preAction1 + player.preAction2 + player.preActionStatic;
    // Cuts the text before each opening parenthesis: "(A)Sit down (L)Info" gives "(A)Sit down" and
    // "(L)Info". For the last piece next is npos, and substr then takes the rest.
    for (size_t at = text.find('('); at != text.npos;) {
        const size_t next = text.find('(', at + 1);
        std::string button = text.substr(at, next - at);
        while (!button.empty() && std::isspace(button.back())) button.pop_back();
        if (button.size() > 3 && button[2] == ')') all.insert(button);
        at = next;
    }
    return all;
}
