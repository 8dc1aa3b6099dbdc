// Finds the worst views of the camera. At about a hundred places in the school, in town and on stairs the
// player turns round once, runs about, and drives each vehicle forwards and backwards. For each place it prints in how
// many frames the player was visible, how long they weren't, and how far the camera jumped:
// tools/look camera everywhere
#include <doctest/doctest.h>

#include <cstdio>
#include <memory>

#include "core/first_day.h"
#include "engine/input/queue.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "player/camera/tps_camera.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"
#include "world/scenery/fence.h"

namespace {
struct Manner {
    const char* name;
    float turns, tilt;  ///< speed of the right stick, and pitch in degrees
    bool runs = false;
};
constexpr Manner manners[] = {{"turning round", 0.9f, 12},
                              {"looking up", 0.5f, -20},
                              {"looking down", 0.5f, 60},
                              {"running about", 0.6f, 12, true}};

constexpr float leapt = 0.4f;  ///< metres in one frame

/// What was seen at one place. The whole numbers count frames.
struct Look {
    std::string where;
    vec3 at{0};
    int frames = 0, hidden = 0, faint = 0, inside = 0;
    int longest = 0;   ///< frames in a row without the player
    float leap = 0;    ///< metres by which the distance to the camera changed in a single frame
    float lowest = 9;  ///< the camera's least height above the player's feet
    float badness() const { return float(longest + 2 * inside) + 0.2f * float(hidden + faint) + 20 * leap; }
};

struct Study : FirstDay {
    Ref<Character> player;
    std::vector<std::pair<std::string, vec3>> places;
    int unseen = 0;    ///< frames since the player was last visible
    float before = 0;  ///< the camera's distance in the previous frame

    Study() {
        play();
        player = person(main->playerNo);
        for (int i = 0; i < 60; i++) Engine::frame();
        for (int slot = 0; slot < 36; slot++)
            if (ObjectRef desk = main->getMyDesk(slot))
                places.emplace_back("desk " + std::to_string(slot), desk->position() - desk->forward() * 0.7f);
        // Also adds a grid of places over the school and the town, on every floor.
        const vec3 gate = player->object().position();
        for (float floor : {0.f, 2.2f, 4.4f, 6.2f, 8.8f, 12.2f})
            for (float x = -160, step = floor > 0 ? 5 : 9; x < 60; x += step)
                for (float z = -60; z < 70; z += step)
                    if (vec3 found; nav::nearest({x, floor, z}, 1.5f, found) && nav::canReach(gate, found))
                        places.emplace_back("ground", found);
    }

    /// Fences hide nothing above their opaque part, since the player is visible between the bars.
    bool hides(const Hit& hit) const {
        if (player->Mobile && hit.object->isBelow(*player->Mobile)) return false;
        const Ref<Fence> fence = hit.object->getAbove<Fence>();
        return !fence || hit.point.y < fence->object().position().y + fence->opaque;
    }
    bool isSeen() const {
        const Camera& camera = *main->mainCamera;
        const vec3 feet = player->object().position(), head = player->playerHead->position();
        for (vec3 point : {head + vec3(0, 0.2f, 0), head - vec3(0, 0.35f, 0), glm::mix(feet, head, 0.4f)}) {
            if (!camera.seesPoint(point)) continue;
            const vec3 eye = camera.drawnFrom(point), way = point - eye;
            const std::vector<Hit> between =
                castRayThrough(eye, normalized(way), glm::length(way), seesStandard, false);
            if (std::none_of(between.begin(), between.end(), [&](const Hit& hit) { return hides(hit); })) return true;
        }
        return false;
    }
    /// Keeps the player alive, since the study takes hours of game time.
    void keepWell() { player->hungry = 0, player->hp = player->hpMax; }
    /// Plays one frame and records what it shows.
    void watch(Look& look) {
        Engine::frame();
        const vec3 at = player->cameraTransform->position();
        const float away = glm::distance(at, player->playerHead->position());
        if (look.frames++ > 0) look.leap = std::max(look.leap, std::abs(away - before));
        before = away;
        unseen = isSeen() ? 0 : unseen + 1;
        look.hidden += unseen > 0;
        look.longest = std::max(look.longest, unseen);
        look.faint += player->modelObject->get<Figure>()->solid < 0.5f;
        // Intended: the walls are cut away.
        const bool outside = player->cameraTransform->get<Camera>()->cuts != Camera::uncut;
        for (const Ref<Collider>& one : touchingSphere(at, 0.1f, seesStandard, false))
            look.inside += !outside && (!player->Mobile || !one->object().isBelow(*player->Mobile));
        look.lowest = std::min(look.lowest, at.y - player->object().position().y);
    }

    Look lookRound(const std::string& where, vec3 place, float facing, const Manner& manner) {
        Look look{.where = where, .at = place};
        keepWell();
        main->warp(player, place);
        player->object().setRotation(yaw(facing));
        Engine::frame();
        const Object& eye = *player->cameraTransform;
        Ref<TPSCamera> camera = eye.get<TPSCamera>();
        camera->verticalAngle = manner.tilt;
        for (int i = 0; i < 20; i++) Engine::frame();
        input::sendAxis("right x", manner.turns);
        if (manner.runs) input::sendAxis("left y", 1);
        float turned = 0, angle = camera->horizontalAngle;
        for (unseen = 0; turned < 360 && look.frames < 900;) {
            watch(look);
            turned += std::abs(angleBetween(angle, camera->horizontalAngle));
            angle = camera->horizontalAngle;
        }
        for (const char* stick : {"right x", "left y"}) input::sendAxis(stick, 0);
        Engine::frame();
        return look;
    }

    /// Drives away from the camera, towards it, and sideways, starting at an open place.
    Look drive(int code, vec3 place, float facing) {
        Look look{.where = vehicles[code].name, .at = place};
        keepWell();
        if (Ref<Character> other = person(driverOf(code))) getOff(*other);  // a delinquent may be riding it
        mountVehicle(*player, code);
        if (!player->isMobile) return look;
        player->Mobile->setPose(place, yaw(facing));
        player->cameraTransform->get<TPSCamera>()->horizontalAngle = facing;
        for (int i = 0; i < 60; i++) Engine::frame();
        unseen = 0;
        for (vec2 stick : {vec2(0, 1), vec2(0, -1), vec2(1, 0.2f), vec2(0), vec2(-0.7f, -0.7f)}) {
            input::sendAxis("left x", stick.x), input::sendAxis("left y", stick.y);
            for (int i = 0; i < 120; i++) watch(look);
        }
        input::sendAxis("left x", 0), input::sendAxis("left y", 0);
        getOff(*player);
        Engine::frame();
        return look;
    }
};

void print(const char* name, std::vector<Look>& looks) {
    std::sort(looks.begin(), looks.end(), [](const Look& a, const Look& b) { return a.badness() > b.badness(); });
    Look all;
    int leaps = 0, without = 0;
    for (const Look& look : looks) {
        without += look.longest >= 60;
        all.frames += look.frames, all.hidden += look.hidden, all.inside += look.inside, all.faint += look.faint;
        leaps += look.leap > leapt;
    }
    std::printf(
        "\n%s at %zu places, %d frames: without the player %d, with a faint one %d, inside something %d; "
        "places with a leap %d, with a second without the player %d\n",
        name, looks.size(), all.frames, all.hidden, all.faint, all.inside, leaps, without);
    for (size_t i = 0; i < looks.size(); i++) {
        const Look& look = looks[i];
        if (i >= 12 && look.leap <= leapt) continue;
        std::printf("%-8s %7.1f %5.1f %6.1f  hidden %3d (%3d)  faint %3d  inside %3d  leap %.2f  lowest %.2f\n",
                    look.where.c_str(), double(look.at.x), double(look.at.y), double(look.at.z), look.hidden,
                    look.longest, look.faint, look.inside, double(look.leap), double(look.lowest));
    }
}

/// Runs the studies one after the other. If the player dies or is arrested, continues in a new game.
struct Studies {
    std::unique_ptr<Study> study = std::make_unique<Study>();
    const std::vector<std::pair<std::string, vec3>> places = study->places;
    float facing = 0;

    template <typename Looking>
    Look tryAt(Looking&& look) {
        facing += 77;
        const Look seen = look(*study);
        if (!study->player->isDead && !Main::isGameOver) return seen;
        study.reset();
        study = std::make_unique<Study>();
        return look(*study);
    }
};
}  // namespace

TEST_CASE("the camera everywhere on foot") {
    Studies all;
    for (const Manner& manner : manners) {
        std::vector<Look> looks;
        for (const auto& [name, place] : all.places)
            looks.push_back(all.tryAt([&](Study& study) { return study.lookRound(name, place, all.facing, manner); }));
        print(manner.name, looks);
    }
}

TEST_CASE("the camera everywhere at the wheel") {
    Studies all;
    std::vector<Look> drives;
    int code = 0;
    for (const auto& [name, place] : all.places) {
        constexpr float roomAbove = 8;
        if (place.y > 1 || castRay(place + vec3(0, 1, 0), {0, 1, 0}, roomAbove)) continue;
        code = (code + 1) % int(std::size(vehicles));
        if (code != vehicle::boat)
            drives.push_back(all.tryAt([&](Study& study) { return study.drive(code, place, all.facing); }));
    }
    print("driving", drives);
}
