/*
 * Plays without a plan, one step per call of play. Each whim stores in until_ the frame at which
 * it ends; before that frame play only steers, and from it on it either lets go of a held button
 * and rests, or has decide start the next whim. decide tries an open talk first, then sneaking, an
 * offered button, a rest and finally a new destination. Durations are counted in frames, not in
 * real time.
 */
#include "whims.h"

#include <algorithm>

#include "character/everybody.h"
#include "character/poses.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "feet.h"
#include "ui/buttons.h"
#include "ui/windows.h"

namespace {
struct Pad {
    const char *shown, *pad;
};
constexpr Pad pads[] = {
    {"(A)", "a"}, {"(B)", "b"}, {"(X)", "x"}, {"(Y)", "y"}, {"(L)", "left shoulder"}, {"(R)", "right shoulder"}};
/// Numbers of the buttons in a talk.
constexpr int goodbye = 8, answers = 13;
}  // namespace

void Whims::rest(float time) {
    walks_ = false;
    input::sendAxis("left x", 0), input::sendAxis("left y", 0);
    until_ = frameNumber() + long(time / frameTime);
}

// Only sets the button down. play releases it once until_ is reached and then rests, so that the
// game has time to react.
void Whims::press(const char* button) {
    constexpr float tap = 0.1f;
    input::sendPad(button, true);
    held_ = button;
    until_ = frameNumber() + long(tap / frameTime);
}

/// Chooses a destination: a person nearby, a place a few steps away, or sometimes somebody far away.
void Whims::choose(const Character& player) {
    constexpr float near = 25, patience = 12, travels = 0.05f;
    const vec3 here = player.object().position();
    std::vector<vec3> places;
    const bool goesFar = chance(travels);
    for (const Character& one : everybody())
        if (one.no != player.no && (goesFar || glm::distance(one.object().position(), here) < near))
            places.push_back(one.object().position());
    // In 30 % of the nearby choices a random point replaces the people, but they remain the choice
    // if no point is found.
    if (places.empty() || (!goesFar && chance(0.3f))) {
        vec3 ground;
        if (nav::randomPoint(here, near, ground)) places = {ground};
    }
    if (places.empty()) return rest(1);
    to_ = places[size_t(randomInt(0, int(places.size()) - 1))];
    if (goesFar) {  // uses the menu to go there
        // Aims beside the person, so that the two don't end up in each other.
        if (vec3 ground; nav::nearest(to_ + vec3(1, 0, 0), 1.5f, ground)) player.main->warp(person(player.no), ground);
        return rest(1);
    }
    walks_ = true;
    // A walk that doesn't arrive within this time is given up, so a blocked player gets a new
    // whim.
    until_ = frameNumber() + long(patience / frameTime);
}

void Whims::walk(const Character& player) {
    const float arrives = sneaks_ ? 0.1f : 0.7f;
    const vec3 here = player.object().position();
    if (flatDistance(here, to_) < arrives) return rest(randomFloat(0.3f, 1));
    if (frameNumber() % 6) return;
    // Turns the direction to the next corner of the way into a stick position relative to the
    // camera: 0 degrees gives (0, 1), straight ahead, and 90 degrees (1, 0). The stick keeps it
    // until the next sixth frame.
    const float ahead = yawOf(player.cameraTransform->forward()),
                aside = glm::radians(angleBetween(ahead, yawOf(nextCorner(here, to_) - here)));
    input::sendAxis("left x", std::sin(aside)), input::sendAxis("left y", std::cos(aside));
}

/// Sneaks up to one of the nearest standing people.
void Whims::sneak(Character& player) {
    constexpr size_t nearest = 4;
    constexpr float patience = 6;
    if (player.isCommunicate) return rest(1);  // waits for the end of the talk
    if (!player.isCrouch) takePose(player, Pose::crouch);
    const vec3 here = player.object().position();
    std::vector<vec3> places;
    for (const Character& one : everybody())
        if (one.no != player.no && !isOffFeet(one) && !one.isCrouch) places.push_back(one.object().position());
    std::sort(places.begin(), places.end(),
              [&](vec3 a, vec3 b) { return glm::distance(a, here) < glm::distance(b, here); });
    if (places.empty()) return rest(1);
    to_ = places[size_t(randomInt(0, int(std::min(nearest, places.size())) - 1))];
    // Covers only the long part: to_ stays the person's place, so the last two metres are still
    // walked.
    if (vec3 ground; glm::distance(to_, here) > 12 && nav::nearest(to_ + vec3(2, 0, 0), 1.5f, ground))
        player.main->warp(person(player.no), ground);
    walks_ = true;
    until_ = frameNumber() + long(patience / frameTime);
}

void Whims::decide(Character& player) {
    if (isOpen("Talk")) {
        player.main->onButtonClick(int(UiPanel::Talk), chance(0.4f) ? goodbye : randomInt(0, answers));
        return rest(randomFloat(1, 4));
    }
    if (sneaks_) return sneak(player);
    const std::string text =
        player.preAction + player.preAction1 + player.preAction2 + player.preActionStatic;  // what the screen says
    std::vector<const char*> offered;
    for (const Pad& button : pads)
        if (text.find(button.shown) != text.npos) offered.push_back(button.pad);
    // With a button on offer this gives 45 % presses, 0.55 * 0.2 = 11 % rests and 44 % new
    // destinations.
    if (!offered.empty() && chance(0.45f)) return press(offered[size_t(randomInt(0, int(offered.size()) - 1))]);
    if (chance(0.2f)) return rest(randomFloat(1, 8));
    choose(player);
}

void Whims::play() {
    const Ref<Character> player = person(Character::playerNo);
    if (!player || !player->cameraTransform) return;
    Main& main = *player->main;
    main.pause = false;
    if (Main::isGameOver || player->isDead) {
        constexpr float readsScreen = 3;
        // Remembers the first frame of the end, so that the revival comes three seconds later and
        // not at once.
        if (over_ == 0) over_ = frameNumber();
        if (frameNumber() < over_ + long(readsScreen / frameTime)) return;
        over_ = 0;
        Main::isGameOver = false;
        player->Heal(player->no);
        takePose(*player, Pose::stand);  // also after an arrest
    }
    if (frameNumber() < until_) {
        if (walks_) walk(*player);
        return;
    }
    if (held_) {
        input::sendPad(held_, false);
        held_ = nullptr;
        return rest(randomFloat(0.3f, 2));
    }
    decide(*player);
}
