// Where the camera is at its worst, found by program: the player stands at some hundred places, turns once round at
// each, and runs about. The frames say whether the player was in sight and how far the eye jumped. To be read, not
// passed:
//     build/quorvane-tests -ns -tc="study: the camera everywhere"
#include <doctest/doctest.h>

#include <cstdio>

#include "core/first_day.h"
#include "engine/input/queue.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "player/tps_camera.h"

namespace {
struct Manner {
    const char* name;
    float turns, tilt;  ///< the right stick; degrees
    bool runs = false;
};
constexpr Manner manners[] = {{"turning round", 0.9f, 12},
                              {"looking up", 0.5f, -20},
                              {"looking down", 0.5f, 60},
                              {"running about", 0.6f, 12, true}};

/// What one saw at a place. All figures but the last two count frames.
struct Look {
    std::string where;
    vec3 at{0};
    int frames = 0, hidden = 0, faint = 0, inside = 0;
    float leap = 0;    ///< metres by which the eye came nearer or went away within a frame
    float lowest = 9;  ///< of the eye, over the player's feet
    float badness() const { return float(hidden + 2 * inside) + 0.2f * float(faint) + 20 * leap; }
};

struct Study : FirstDay {
    Ref<Character> player;
    std::vector<std::pair<std::string, vec3>> places;

    Study() {
        play();
        player = person(main->playerNo);
        for (int i = 0; i < 60; i++) Engine::frame();
        for (int slot = 0; slot < 36; slot++)
            if (ObjectRef desk = main->getMyDesk(slot))
                places.emplace_back("desk " + std::to_string(slot), desk->position() - desk->forward() * 0.7f);
        // And a net over school and town, on every floor.
        const vec3 gate = player->object().position();
        for (float floor : {0.f, 4.4f, 8.8f, 12.2f})
            for (float x = -160, step = floor > 0 ? 5 : 9; x < 60; x += step)
                for (float z = -60; z < 70; z += step)
                    if (vec3 found; nav::nearest({x, floor, z}, 1.5f, found) && nav::canReach(gate, found))
                        places.emplace_back("ground", found);
    }

    bool isSeen() const {
        const Camera& camera = *main->mainCamera;
        const vec3 eye = camera.object().position();
        const vec3 feet = player->object().position(), head = player->playerHead->position();
        for (vec3 point : {head + vec3(0, 0.2f, 0), head - vec3(0, 0.35f, 0), glm::mix(feet, head, 0.4f)})
            if (camera.seesPoint(point) && !lineBlocked(eye, point)) return true;
        return false;
    }

    Look lookRound(const std::string& where, vec3 place, float facing, const Manner& manner) {
        Look look{.where = where, .at = place};
        main->warp(player, place);
        player->object().setRotation(yaw(facing));
        Engine::frame();
        const Object& eye = *player->cameraTransform;
        Ref<TPSCamera> camera = eye.get<TPSCamera>();
        camera->verticalAngle = manner.tilt;
        for (int i = 0; i < 20; i++) Engine::frame();
        input::sendAxis("right x", manner.turns);
        if (manner.runs) input::sendAxis("left y", 1);
        float turned = 0, angle = camera->horizontalAngle, before = -1;
        for (; turned < 360 && look.frames < 900; look.frames++) {
            Engine::frame();
            turned += std::abs(angleBetween(angle, camera->horizontalAngle));
            angle = camera->horizontalAngle;
            const vec3 at = eye.position();
            const float away = glm::distance(at, player->playerHead->position());
            if (before >= 0) look.leap = std::max(look.leap, std::abs(away - before));
            before = away;
            look.hidden += !isSeen();
            look.faint += player->modelObject->get<Figure>()->solid < 0.5f;
            look.inside += !touchingSphere(at, 0.1f, seesStandard, false).empty();
            look.lowest = std::min(look.lowest, at.y - player->object().position().y);
        }
        for (const char* stick : {"right x", "left y"}) input::sendAxis(stick, 0);
        Engine::frame();
        return look;
    }
};

void print(const char* name, std::vector<Look>& looks) {
    std::sort(looks.begin(), looks.end(), [](const Look& a, const Look& b) { return a.badness() > b.badness(); });
    Look all;
    int leaps = 0;
    for (const Look& look : looks) {
        all.frames += look.frames, all.hidden += look.hidden, all.inside += look.inside, all.faint += look.faint;
        leaps += look.leap > 0.4f;
    }
    std::printf(
        "\n%s at %zu places, %d frames: without the player %d, with a faint one %d, inside something %d; "
        "places with a leap %d\n",
        name, looks.size(), all.frames, all.hidden, all.faint, all.inside, leaps);
    for (size_t i = 0; i < std::min<size_t>(looks.size(), 12); i++) {
        const Look& look = looks[i];
        std::printf("%-8s %7.1f %5.1f %6.1f  hidden %3d  faint %3d  inside %3d  leap %.2f  lowest %.2f\n",
                    look.where.c_str(), double(look.at.x), double(look.at.y), double(look.at.z), look.hidden,
                    look.faint, look.inside, double(look.leap), double(look.lowest));
    }
}
}  // namespace

TEST_CASE("study: the camera everywhere" * doctest::skip()) {
    for (const Manner& manner : manners) {
        Study study;  // an hour later somebody would have been sent to bed
        std::vector<Look> looks;
        float facing = 0;
        for (const auto& [name, place] : study.places)
            looks.push_back(study.lookRound(name, place, facing += 77, manner));
        print(manner.name, looks);
    }
}
