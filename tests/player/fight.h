// The player and somebody in front of them, seen by the camera.
#pragma once
#include <algorithm>

#include "combat/dying.h"
#include "core/first_day.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "npc/states.h"
#include "player/camera/tps_camera.h"

// A test calls meet(), lets something happen, asks sees() about both people and then calls
// endFight(), so that the next meeting in the same world starts afresh. `eye` steers the view,
// while `camera` tells what is in the picture.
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
        // Disabled until both stand in place, so that the person doesn't walk off or react during
        // the 1.2 seconds in which the player and the camera settle.
        other.setEnabled(false);
        main->warp(player, at);
        player->hp = player->hpMax, player->hungry = 0;
        eye->face(heading + view);
        other.object().setPosition(at + ahead);
        pass(1.2f);
        player->object().setRotation(yaw(heading));
        other.setEnabled(true);
        other.state = st::idle, other.timer2 = 0, other.power = 100, other.urine = other.hungry = 0;
        // Measured from where the player stands after the wait, not from `at`. The extra 180
        // degrees turn the two face to face.
        other.object().setPose(player->object().position() + ahead, yaw(heading + 180));
    }
    void endFight(Character& other) {
        if (player->isDead || Main::isGameOver) bringToLife(*player);
        player->clearMurderNo(player->no);
        main->warp(other, vec3(-60, 0, -200));
        pass(2);
    }

    static bool isThin(const Character& who) { return who.modelObject->get<Figure>()->solid < 0.5f; }
    // Head, chest and hips, plus knees and feet if isNoRagDoll is set. Without a hip bone the hips
    // are taken to be halfway between head and feet.
    static std::vector<vec3> body(const Character& who) {
        const vec3 feet = who.object().position(), head = who.playerHead->position(),
                   hips = who.playerHipmaster ? who.playerHipmaster->position() : (head + feet) / 2.f;
        std::vector<vec3> points{head, (head + hips) / 2.f, hips};
        if (who.isNoRagDoll) points.insert(points.end(), {(hips + feet) / 2.f, feet + vec3(0, 0.08f, 0)});
        return points;
    }
    // Treats the other people as balls of 0.17 m round their body points. A ball covers the point
    // if the line of sight passes through it well before its end: for a point 3 m away, between 0
    // and 2.83 m from the camera. Faded people cover nothing.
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
        // Of five points three must be visible (6 > 5), of three points two (4 > 3).
        return !isThin(who) && 2 * size_t(seen) > points.size();
    }
    float heading() const { return yawOf(camera->object().forward()); }
};
