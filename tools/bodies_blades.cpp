#include "bodies_blades.h"

#include <cstdio>

#include "bodies_stage.h"
#include "character/everybody.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "items/holding.h"

namespace {
constexpr vec3 field(-66, 0, -62);  // where there is room
constexpr int blows = 8;

struct Bout {
    Main& main;
    Character &player, &other;

    void begin(float away) {
        place(player, field);
        place(other, field + vec3(0, 0, away), 180);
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
    int hits(float away) {
        int count = 0;
        for (int i = 0; i < blows; i++) {
            begin(away);
            press();
            frames(75);
            count += other.hp < 1000;
            Main::isGameOver = false;
            player.clearMurderNo(player.no);
        }
        return count;
    }
    /// From the player's right.
    void film(const std::string& path) {
        begin(1.1f);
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
    for (Character& who : everybody())
        if (&who != &player && &who != &*other)
            who.object().setPosition(field + vec3(-60, 0, float(who.no % 20) * 1.5f));
    main->mainCamera->object().setPosition(field + vec3(0, 2, -3));
    Bout bout{*main, player, *other};
    std::printf("%-10s", "of 8 at");
    constexpr float distances[] = {0.7f, 0.9f, 1.1f, 1.3f};
    for (float away : distances) std::printf("%6.1f m", double(away));
    std::printf("\n");
    for (std::string thing : {"Claw", "Flail", "Halberd", "Bat", "Bat2", "TeddyBear", "Shovel", "Sword", "chair", "Axe",
                              "katana", "kodachi", "two", "Claymore", "trashcan", "notepc"}) {
        if (!thing.starts_with(only)) continue;
        player.takeInHand(create(thing == "two" ? "kodachi" : thing));
        if (thing == "two") player.stow(create("kodachi"));
        std::printf("%-10s", thing.c_str());
        for (float away : distances) std::printf("%8d", bout.hits(away)), std::fflush(stdout);
        std::printf("\n");
        bout.film(folder + "/" + thing);
        frames(60);
        player.itemDelete();
        if (thing == "two") player.ItemDrop2();
    }
}
