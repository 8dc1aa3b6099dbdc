// The camera shows both people in a fight. The study films kicks in rooms, in corridors and outside, with the camera on
// all sides, and prints in how many frames both people are visible. Its output is to be read; nothing is checked:
//     build/quorvane-tests -ns -tc="study: fights"
#include <doctest/doctest.h>

#include <algorithm>
#include <cstdio>
#include <string>

#include "combat/dying.h"
#include "core/first_day.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/screen.h"
#include "engine/ui/widget.h"
#include "npc/states.h"
#include "player/camera/tps_camera.h"

namespace {
struct Fight : FirstDay {
    Ref<Character> player;
    Ref<TPSCamera> eye;
    Ref<Camera> camera;
    Fight() {
        play();
        player = person(main->playerNo);
        eye = player->cameraTransform->get<TPSCamera>();
        camera = player->cameraTransform->get<Camera>();
        pass(1);
    }
    /// Places the player in front of a person with time. `view` is the camera's angle in degrees.
    void meet(Character& other, vec3 at, float heading, float view) {
        const vec3 ahead = yaw(heading) * vec3(0, 0, 0.8f);
        other.stopTaklingEachOther();
        other.stopAll();
        other.giveBackClaims();
        other.standUp();
        other.setEnabled(false);
        main->warp(player, at);
        player->hp = player->hpMax, player->hungry = 0;
        eye->face(heading + view);
        other.object().setPosition(at + ahead);
        pass(1.2f);
        player->object().setRotation(yaw(heading));
        other.setEnabled(true);
        other.state = st::idle, other.timer2 = 0, other.power = 100, other.urine = other.hungry = 0;
        other.object().setPose(player->object().position() + ahead, yaw(heading + 180));
    }
    void endFight(Character& other) {
        if (player->isDead || Main::isGameOver) bringToLife(*player);
        player->clearMurderNo(player->no);
        main->warp(other, vec3(-60, 0, -200));
        pass(2);
    }

    static bool isThin(const Character& who) { return who.modelObject->get<Figure>()->solid < 0.5f; }
    static std::vector<vec3> body(const Character& who) {
        const vec3 feet = who.object().position(), head = who.playerHead->position(),
                   hips = who.playerHipmaster ? who.playerHipmaster->position() : (head + feet) / 2.f;
        std::vector<vec3> points{head, (head + hips) / 2.f, hips};
        if (who.isNoRagDoll) points.insert(points.end(), {(hips + feet) / 2.f, feet + vec3(0, 0.08f, 0)});
        return points;
    }
    bool isCovered(vec3 point, const Character& whose) const {
        constexpr float body = 0.17f;
        const vec3 from = camera->object().position(), way = normalized(point - from);
        const float length = glm::distance(point, from);
        return std::ranges::any_of(Main::chcc, [&](const Ref<Character>& who) {
            return who && who.get() != &whose && !who->isExit && !isThin(*who) &&
                   std::ranges::any_of(Fight::body(*who), [&](vec3 part) {
                       const float along = glm::dot(part - from, way);
                       return along > 0 && along < length - body && glm::distance(from + way * along, part) < body;
                   });
        });
    }
    /// True if more than half of the person's body is visible.
    bool sees(const Character& who) const {
        const std::vector<vec3> points = body(who);
        const auto seen = std::ranges::count_if(points, [&](vec3 point) {
            return camera->seesPoint(point) && !lineBlocked(camera->drawnFrom(point), point) && !isCovered(point, who);
        });
        return !isThin(who) && 2 * size_t(seen) > points.size();
    }
    float heading() const { return yawOf(camera->object().forward()); }
};
}  // namespace

TEST_CASE("the camera shows both people when the player kicks somebody" * doctest::skip(slow)) {
    Fight game;
    Character& other = Fight::pupil();
    for (float view : {0.f, 90.f, 180.f}) {
        CAPTURE(view);
        game.meet(other, {-60, 0, 20}, 0, view);
        Fight::press("x");
        Fight::pass(0.8f);
        CHECK(game.sees(*game.player));
        CHECK(game.sees(other));
        game.endFight(other);
    }
    // After an arrest the camera looks ahead again.
    endGame(*game.player);
    Fight::pass(1);
    bringToLife(*game.player);
    Fight::pass(0.1f);
    CHECK(std::abs(angleBetween(game.heading(), game.player->object().angles().y)) < 10);
}

TEST_CASE("the player's body doesn't hide the crosshair when they aim at a nearby wall" * doctest::skip(slow)) {
    Fight game;
    Character& player = *game.player;
    game.main->warp(player, {36.8f, 0, 60.4f});  // at the table of the police station
    player.takeInHand(create("Pistol"));
    player.AimWeaponOn();
    for (float heading : {0.f, 25.f}) {
        CAPTURE(heading);
        game.eye->face(heading);
        player.object().setRotation(yaw(heading));
        Fight::pass(1.5f);
        REQUIRE(player.crosshair2->enabled());
        REQUIRE(glm::distance(player.gunTarget->position(), player.object().position()) < 3);
        CHECK(!game.isCovered(player.gunTarget->position(), Fight::pupil()));
    }
}

TEST_CASE("the status line doesn't cover the player's head while they aim" * doctest::skip(slow)) {
    Fight game;
    game.main->warp(*game.player, vec3(-60, 0, 20));
    game.player->takeInHand(create("Pistol"));
    game.player->AimWeaponOn();
    Fight::pass(1.5f);
    REQUIRE(Main::isGunUse);
    constexpr vec3 face(0, 0.15f, 0);  // above the neck
    const float line = screen::size().y - game.player->StatusText2->object().get<Widget>()->rectangle().y;
    CHECK(game.camera->toScreen(game.player->playerHead->position() + face).y > line);
}

TEST_CASE("an aiming player doesn't fade out when they hide a person from the camera" * doctest::skip(slow)) {
    Fight game;
    Character& other = Fight::pupil();
    game.meet(other, {-60, 0, 20}, 0, 0);
    game.player->takeInHand(create("Pistol"));
    game.player->AimWeaponOn();
    Fight::pass(1);
    const vec3 at = game.player->object().position();
    for (float left : {0.2f, 0.4f, 0.6f}) {
        CAPTURE(left);
        for (int i = 0; i < 30; i++) {
            other.object().setPosition(at + vec3(-left, 0, 2));
            Engine::frame();
            REQUIRE(!Fight::isThin(*game.player));
        }
    }
}

TEST_CASE("study: fights" * doctest::skip()) {
    Fight game;
    const struct {
        const char* name;
        vec3 at;
        float heading;
    } places[] = {{"class", {-88.5f, 4.4f, 24.5f}, 0}, {"aisle", {-91, 4.4f, 26}, 180},
                  {"corridor", {-110, 0, 19.2f}, 90},  {"yard", {-60, 0, 20}, 0},
                  {"shop", {-16, 0, 55}, 0},           {"park", {20, 0, 110}, 0}};
    constexpr int rounds = 5, frames = 120;
    int which = 0, all = 0, allBoth = 0;
    for (const auto& place : places) {
        vec3 at = place.at;
        nav::nearest(place.at, 3, at);
        std::printf("%-9s", place.name);
        for (float view = 0; view < 360; view += 45) {
            int seen = 0, count = 0;
            float turned = 0;
            for (int round = 0; round < rounds; round++) {
                Character& other = Fight::pupil(which++ % 20);
                game.meet(other, at, place.heading, view);
                input::sendPad("x", true);
                for (int i = 0; i < frames; i++) {
                    const float before = game.heading();
                    Engine::frame();
                    if (i == 2) input::sendPad("x", false);
                    seen += game.sees(*game.player) && game.sees(other), count++;
                    turned += std::abs(angleBetween(before, game.heading()));
                }
                game.endFight(other);
            }
            std::printf("  %3.0f: %3d %% %3.0f°", double(view), 100 * seen / count, double(turned / rounds));
            all += count, allBoth += seen;
        }
        std::printf("\n");
    }
    std::printf("both are seen in %d %% of the frames\n", 100 * allBoth / all);
}
