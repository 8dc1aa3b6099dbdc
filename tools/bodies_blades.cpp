/*
 * Measures how reliably weapons land at several distances, and films them, by letting the player
 * swing at another person on an open field. measureBlades moves everybody else away, then has Bout
 * repeat set-up, button press and check for each chosen weapon, and prints a row of counts.
 * Standing victims are judged by lost health, dead ones by the player's emotion. The same two
 * people serve for all blows, so begin() must run before each press() to restore places, health
 * and timers.
 */
#include "bodies_blades.h"

#include <cstdio>

#include "bodies_stage.h"
#include "character/everybody.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "items/holding.h"

namespace {
constexpr vec3 field(-66, 0, -62);  // an open field
constexpr int blows = 8;

struct Bout {
    Main& main;
    Character &player, &other;

    void begin(float away, bool lies = false) {
        place(player, field);
        place(other, field + vec3(0, 0, away), lies ? 90 : 180);
        main.warp(&player, field);
        player.object().setRotation(yaw(0));
        player.wait = player.freeze = false;
        player.timer4 = other.timer3 = 0;
        other.hp = other.hpMax = 1000;
        frames(2);
    }
    void press() {
        input::sendPad("x", true);
        frames(3);
        input::sendPad("x", false);
    }
    // Gives 0 to 8. begin() sets health to 1000, so anything below that after 75 frames is a hit,
    // however weak. Against a body the sign is an emotion above 0.
    int hits(float away, bool lies = false) {
        int count = 0;
        for (int i = 0; i < blows; i++) {
            begin(away, lies);
            if (lies) fall(away);
            press();
            // Cleared after the press, so that an emotion left by the kill or by an earlier blow
            // doesn't count as a hit.
            if (lies) player.emotion = 0;
            frames(75);
            count += lies ? player.emotion > 0 : other.hp < 1000;
            Main::isGameOver = false;
            player.clearMurderNo(player.no);
        }
        return count;
    }
    void fall(float away) {
        other.kill(vec3(0), 0);
        frames(150);
        // Puts the player this far from the body, so that it lies across their way.
        place(player, other.playerTorso->position() * vec3(1, 0, 1) - vec3(0, 0, away));
        frames(2);
    }
    /// Films a blow from the player's right.
    void film(const std::string& path, bool lies = false) {
        begin(1.1f, lies);
        if (lies) fall(0.8f);
        Sheet side{.columns = 1, .rows = 1};
        side.look(field + vec3(3, 1.1f, 0.5f), field + vec3(0, 1.1f, 0.5f), 45);
        press();
        for (int i = 0; i < 14; i++) side.take(path + "-" + std::to_string(100 + i));
    }
};
}  // namespace

void measureBlades(const std::string& folder, const std::string& only) {
    Ref<Main> main = gameManager();
    Character& player = *person(Character::playerNo);
    Ref<Character> other;
    for (Character& who : everybody())
        if (who.type == student && who.no > 10 && !other) other = who;
    // Lines up the others 60 units off in x, spread by number modulo 20, so that no blow meets
    // them instead.
    for (Character& who : everybody())
        if (&who != &player && &who != &*other)
            who.object().setPosition(field + vec3(-60, 0, float(who.no % 20) * 1.5f));
    main->mainCamera->object().setPosition(field + vec3(0, 2, -3));
    Bout bout{*main, player, *other};
    std::printf("%-10s", "of 8 at");
    constexpr float distances[] = {0.7f, 0.9f, 1.1f, 1.3f};
    for (float away : distances) std::printf("%6.1f m", double(away));
    std::printf("  %s\n", "and who lies at 0.6 and 0.9 m");
    for (std::string thing : {"Claw", "Flail", "Halberd", "Bat", "Bat2", "TeddyBear", "Shovel", "Sword", "chair", "Axe",
                              "katana", "kodachi", "two", "Claymore", "trashcan", "notepc"}) {
        // An empty `only` keeps all weapons, and "Bat" keeps Bat2 as well.
        if (!thing.starts_with(only)) continue;
        player.takeInHand(create(thing == "two" ? "kodachi" : thing));
        if (thing == "two") player.stow(create("kodachi"));
        std::printf("%-10s", thing.c_str());
        // The headings "%6.1f m" are 8 characters wide, as are these counts. Flushing shows each
        // count as soon as it is known.
        for (float away : distances) std::printf("%8d", bout.hits(away)), std::fflush(stdout);
        for (float away : {0.6f, 0.9f}) std::printf("%8d", bout.hits(away, true));
        std::printf("\n");
        bout.film(folder + "/" + thing);
        bout.film(folder + "/" + thing + "-lies", true);
        frames(60);
        player.itemDelete();
        if (thing == "two") player.ItemDrop2();
    }
}
