// Lets scripts walk: they push the sticks as a player would, along a path round walls, and look where they go.
//
//     go -90 4.4 25                       to a place, with the gamepad's sticks
//     go /School/shop2 by finger          to a thing, with two thumbs on the screen; also: by keys
//     go desk                             to the player's own
//     wait until arrived == yes within 60 s
//     place -90 4.4 25 180                at once; the last number is where the player looks
//     place over /Orca 3                  in the air, three metres above a thing
//     place before 5                      two steps before somebody, face to face; a number more says how far
//     aim 5                               the right stick keeps the crosshair on somebody, until: aim off
//     wait until aimed == yes within 3 s
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "engine/script/script.h"
#include "player/camera/tps_camera.h"
#include "player/thumbs.h"

namespace {
class ScriptedWalk final : public Component {
public:
    Thumbs thumbs{"gamepad"};
    bool arrived = false;
    float near = 0.25f;  ///< metres from the goal at which the walk may end, so that nobody walks into a chair

    bool go(vec3 to) {
        Ref<Character> player = person(Character::playerNo);
        if (!player) return false;
        plan(player->object().position(), to);
        arrived = careful = false;
        return true;
    }

    void onFrame() override {
        Ref<Character> player = person(Character::playerNo);
        if (!player || arrived) return;
        vec3 at = player->object().position();
        auto reach = [&](vec3 corner) {
            if (glm::distance(corner, way.back()) < near) return near;
            return careful ? 0.12f : 0.35f;
        };
        while (next < way.size() && flatDistance(at, way[next]) < reach(way[next])) next++;
        arrived = next == way.size();
        if (arrived) {
            thumbs.push(vec2(0), 0);
            return;
        }
        // A player who is stuck at a corner steps aside and plans a new way.
        if (frameNumber() % 30 == 0) {
            if (std::exchange(caught, flatDistance(at, before) < 0.2f)) plan(at, way.back());
            careful = careful || caught;
            before = at;
        }
        float heading = yawOf(way[next] - at);
        if (caught) heading += frameNumber() / 60 % 2 ? 80 : -80;
        const Ref<TPSCamera> eye = player->cameraTransform->get<TPSCamera>();
        float aside = angleBetween(yawOf(eye->object().forward()) - eye->peeks, heading);
        // Slows down towards the end, and before a sharp turn near a wall.
        float speed = flatDistance(at, way[next]) < 0.7f ? 0.6f : 1;
        thumbs.push(speed * vec2(std::sin(glm::radians(aside)), std::cos(glm::radians(aside))),
                    std::abs(aside) < 8 ? 0 : std::clamp(aside / 40, -1.f, 1.f));
    }

private:
    void plan(vec3 from, vec3 to) {
        way = nav::findPath(from, to).corners;
        way.push_back(to);
        next = way.size() > 1;  // the first corner is the start
    }

    std::vector<vec3> way;
    size_t next = 0;
    vec3 before{0};  ///< position half a second ago
    bool caught = false;
    bool careful = false;  ///< was stuck on this way, and no longer cuts corners
};

Ref<ScriptedWalk> walk() {
    static Ref<ScriptedWalk> one;
    if (!one) one = createObject("ScriptedWalk")->add<ScriptedWalk>();
    return one;
}

/// Turns the right stick to keep a person under the crosshair.
class ScriptedAim final : public Component {
public:
    int whom = -1;

    void onFrame() override {
        const Ref<Character> player = person(Character::playerNo), other = person(whom);
        if (!player || !other) return;
        constexpr float chest = 1, eyes = 1.2f, perStick = 3;
        const bool lies = other->isDead || other->isCrouch;
        const vec3 from =
            player->gunfire ? player->gunfire->position() : player->object().position() + vec3(0, eyes, 0);
        const vec3 way = other->object().position() + vec3(0, lies ? 0.3f : chest, 0) - from;
        const vec3 look = player->cameraTransform->forward();
        const float up = glm::degrees(std::atan2(way.y, flatDistance(way, vec3(0))) - std::asin(look.y));
        const float aside = angleBetween(yawOf(look), yawOf(way));
        const auto push = [](float degrees) { return std::clamp(degrees / perStick, -1.f, 1.f); };
        input::sendAxis("right x", push(aside));
        input::sendAxis("right y", push(up));
    }
};

Ref<ScriptedAim> thumb() {
    static Ref<ScriptedAim> one;
    if (!one) one = createObject("ScriptedAim")->add<ScriptedAim>();
    return one;
}

float number(const script::Words& words, size_t which) {
    return which < words.size() ? std::strtof(words[which].c_str(), nullptr) : 0;
}

std::string place(const script::Words& words) {
    Ref<Character> player = person(Character::playerNo);
    if (!player) return "nobody is there to place";
    if (words.size() > 1 && words[0] == "before") {
        Ref<Character> other = person(int(number(words, 1)));
        if (!other) return "there is no such person";
        const Object& place = other->object();
        player->main->warp(player, place.position() + place.forward() * (words.size() > 2 ? number(words, 2) : 2));
        player->object().setRotation(yaw(place.angles().y + 180));
        return "";
    }
    if (words.size() > 1 && words[0] == "over") {
        const ObjectRef thing = find(words[1]);
        if (!thing) return "there is no " + words[1];
        player->main->warp(player, thing->position() + vec3(0, number(words, 2), 0));
        return "";
    }
    player->main->warp(player, {number(words, 0), number(words, 1), number(words, 2)});
    player->object().setRotation(yaw(number(words, 3)));
    return "";
}

std::string go(const script::Words& words) {
    if (words.empty()) return "where to?";
    vec3 to(number(words, 0), number(words, 1), number(words, 2));
    if (words[0] == "desk" || words[0][0] == '/') {
        Ref<Character> player = person(Character::playerNo);
        ObjectRef thing;
        if (words[0] != "desk")
            thing = find(words[0]);
        else if (player)
            thing = player->main->getMyDesk(2);
        if (!thing) return "there is no " + words[0];
        to = thing->position();
        walk()->near = 0.9f;
    } else {
        walk()->near = 0.25f;
    }
    const std::string& device = words.back();
    walk()->thumbs = Thumbs(device == "finger" || device == "keys" ? device : "gamepad");
    return walk()->go(to) ? "" : "nobody is there to walk";
}

std::string aimAt(const script::Words& words) {
    const bool ends = words.empty() || words[0] == "off";
    thumb()->whom = ends ? -1 : int(number(words, 0));
    for (const char* axis : {"right x", "right y"}) input::sendAxis(axis, 0);
    return ends || person(thumb()->whom) ? "" : "there is no such person";
}

std::string isAimed(const script::Words&) {
    const Ref<Character> player = person(Character::playerNo);
    const Ref<Character> seen = player && player->hit ? player->hit.object->getAbove<Character>() : nullptr;
    return seen && seen->no == thumb()->whom ? "yes" : "no";
}

const bool known = [] {
    script::addStep("aim", aimAt);
    script::addFact("aimed", isAimed);
    script::addStep("go", go);
    script::addStep("place", place);
    script::addFact("arrived", [](const script::Words&) { return std::string(walk()->arrived ? "yes" : "no"); });
    return true;
}();
}  // namespace
