/*
 * Puts the player before usable things and prints how the button prompts behave there: which of
 * them get lost among friends, whether the deed on (A) changes after arriving, and what pressing a
 * button three times does. A last study times the player's update among few and among many things.
 * The first three walk through everything(main, wanted), call prepare() before each try and then
 * check that the thing still exists, because earlier tries may have used it up. They let frames
 * pass before reading prompts and write only to the standard output, so judging the results is
 * left to the reader.
 */
#include "prompt_studies.h"

#include <chrono>
#include <cstdio>

#include "bodies_stage.h"
#include "character/everybody.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "npc/requests.h"
#include "social/affection.h"
#include "usable.h"

namespace {
/// The prompt of (A) without the button: "Sit down".
std::string deedOf(const Character& player) {
    // Cuts off "(A)" and stops at the line break: with the break at 11, the 8 letters from 3 on
    // remain. Without a break the length is still huge, and substr() takes all the rest.
    for (const std::string& button : buttonsOf(player))
        if (button.starts_with("(A)")) return oneLine(button.substr(3, button.find('\n') - 3));
    return "";
}
}  // namespace

// Notes the prompts that the player gets alone, gathers up to four students around and looks
// again. Prints the places where a prompt from before has become rare, and what was shown instead.
void withFriends(const Main& main, std::span<const std::string> wanted, const char* inHand) {
    constexpr int looks = 12, friends = 4;
    Character& player = *person(Character::playerNo);
    int places = 0, worse = 0;
    for (const Usable& place : everything(main, wanted)) {
        if (!place.thing) continue;
        std::set<std::string> alone;
        int spot = 0;
        // Tries up to six spots and stops at the first with a prompt, so the player is still
        // standing there when the friends come.
        for (; spot < 6 && alone.empty(); spot++) {
            prepare(player, inHand, "");
            if (!place.thing || !standBefore(player, *place.thing, spot)) break;
            frames(25);
            if (!player.preAction1.empty()) alone = buttonsOf(player);
        }
        if (alone.empty()) continue;
        places++;
        std::vector<Character*> group;
        // Living students only, in the order of everybody(), and never the player.
        for (Character& one : everybody())
            if (int(group.size()) < friends && one.type == student && one.no != player.no && !one.isDead)
                group.push_back(&one);
        const vec3 at = player.object().position();
        for (size_t i = 0; i < group.size(); i++) {
            Character& one = *group[i];
            one.hungry = one.urine = 0;
            one.stopTaklingEachOther();
            // Around the player at 45, 135, 225 and 315 degrees, 1.1 away, which leaves the way
            // straight ahead to the thing free. walkStraight() then decides how far towards that
            // point the friend gets.
            const vec3 beside = at + player.object().rotation() * yaw(45 + float(i) * 90) * vec3(0, 0, 1.1f);
            player.main->warp(&one, nav::walkStraight(at, beside));
            send(one, st::FollowMe, player);
        }
        if (player.lover < 0) becomeLovers(player, *group[0]);
        frames(60);
        std::map<std::string, int> seen;
        // Friends move about and prompts come and go with them, so one look would be chance.
        // Twelve looks, 20 frames apart, are counted instead.
        for (int look = 0; look < looks; look++) {
            for (const std::string& button : buttonsOf(player)) seen[button]++;
            frames(20);
        }
        std::string lost;
        // Lost means seen in fewer than 6 of the 12 looks; exactly 6 still passes.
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

// Lets the player walk up to a thing as somebody with a stick would and watches whether the deed
// on (A) changes after it has appeared. Such a change could make a thumb already on its way press
// something else.
void arrive(const Main& main, std::span<const std::string> wanted) {
    constexpr int sides = 6, blink = 6, watched = 60;  // frames
    Character& player = *person(Character::playerNo);
    int arrivals = 0, changes = 0;
    for (const Usable& place : everything(main, wanted)) {
        for (int side = 0; side < sides; side++) {
            prepare(player, "", "");
            if (!place.thing || !standBefore(player, *place.thing, side)) break;
            // standBefore() finds the goal; the player then starts up to 1.6 behind it, facing it.
            const vec3 there = player.object().position();
            player.main->warp(&player, nav::walkStraight(there, there - player.object().forward() * 1.6f));
            player.object().setRotation(lookYaw(there - player.object().position(), player.object().rotation()));
            lookAt(player, place.thing->position());
            frames(25);
            const std::string before = deedOf(player);
            input::sendAxis("left y", 0.8f);
            std::string first;
            // Walks until (A) offers something other than at the start, for 60 frames at most.
            for (int i = 0; i < 60 && (first.empty() || first == before); i++) {
                Engine::frame();
                first = deedOf(player);
            }
            // Let go before anything can skip to the next side, so the stick never stays pushed
            // there.
            input::sendAxis("left y", 0);
            if (first.empty() || first == before) continue;
            // A change within these first frames is forgiven: the deed is read again and only what
            // follows counts.
            frames(blink);
            first = deedOf(player);
            arrivals++;
            std::string seen = first;
            for (int i = 0; i < watched; i++) {
                Engine::frame();
                // first moves along with each change, so a deed that comes back is noted as well,
                // with the frame in which it happened.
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

// Presses (A) and then (B) three times before each thing and prints what differs afterwards in the
// state of player and thing.
void pressThrice(const Main& main, std::span<const std::string> wanted) {
    constexpr size_t asGoodAsSame = 22;  // letters of a prompt; longer beginnings count as the same
    Character& player = *person(Character::playerNo);
    std::set<std::string> known;
    for (const Usable& place : everything(main, wanted)) {
        for (char letter : {'A', 'B'}) {
            prepare(player, "", "");
            if (!place.thing || !standBefore(player, *place.thing)) break;
            frames(40);
            const std::string prompt = oneLine(player.preAction1 + player.preAction2);
            // Skips prompts without this button and those already tried. The letter is part of the
            // key, so the same prompt is still tried once for each button; insert() is only
            // reached when the button is there.
            if (prompt.find(std::string{'(', letter, ')'}) == prompt.npos ||
                !known.insert(letter + prompt.substr(0, asGoodAsSame)).second)
                continue;
            const auto before = stateOf(player, *place.thing);
            for (int i = 0; i < 3; i++) {
                tap(letter);
                frames(11);
            }
            // Time for the deeds to end before the states are compared.
            frames(60);
            // Ends the whole study: a deed may have ended the game, and the lines below need it.
            if (!gameManager()) return std::puts("the game is over"), void();
            std::string changed;
            // A thing that was used up can't be asked any more, so the player's object stands in
            // for it.
            for (const auto& [what, now] : stateOf(player, place.thing ? *place.thing : player.object()))
                if (now != before.at(what)) changed += " " + what + ": " + oneLine(now) + ";";
            std::printf("%-28s %c  %s\n        ->%s\n", place.name.c_str(), letter, prompt.c_str(), changed.c_str());
            std::fflush(stdout);
        }
    }
}

// Compares the time of Player2() among 30 and among 3,000 apples. A ratio near 1 means that the
// number of things around hardly matters.
void cost(Character& player) {
    prepare(player, "", "");
    player.main->warp(&player, {-70, 0, -60});
    // The best of four rounds each, by turns, since other work on the machine can only make a
    // round slower.
    double times[2] = {1e9, 1e9};
    for (int round = 0; round < 8; round++) {
        std::vector<ObjectRef> things;
        // Rows of 60 apples, 2 apart, starting where the player stands: 30 make half a row and
        // 3,000 make 50 rows.
        for (int i = 0; i < (round % 2 ? 3000 : 30); i++)
            things.push_back(create("foods/apple", vec3(-70 + i % 60 * 2.f, 0.1f, -60 + i / 60 * 2.f)));
        frames(30);
        const auto begin = std::chrono::steady_clock::now();
        // Called directly, without frames between, so drawing and the other characters aren't in
        // the time.
        for (int i = 0; i < 20000; i++) player.Player2();
        const std::chrono::duration<double> took = std::chrono::steady_clock::now() - begin;
        times[round % 2] = std::min(times[round % 2], took.count());
        for (const ObjectRef& thing : things) destroy(thing);
        frames(2);
    }
    // Seconds for 20,000 calls become microseconds for one: 0.1 s would be 5 us.
    std::printf("%.1f us a frame; among 3,000 things %.2f times what it is among 30\n", times[0] / 20000 * 1e6,
                times[1] / times[0]);
}
