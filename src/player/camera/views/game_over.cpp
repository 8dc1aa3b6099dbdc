// The end of the game: the player who fell or was caught, and the person who did it. The right stick still looks round.
#include "character/character.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "player/camera/view.h"
#include "world/rides/rides.h"

namespace {
constexpr vec3 up{0, 1, 0};

struct GameOver {
    bool isOver = false;
    bool isHeldOver = false;  ///< the right stick has been held since before the end
    float turnsLeft = 0;      ///< degrees that the camera still goes round
    float heading = 0;        ///< the yaw from which the end is shown
    vec3 scene{0};            ///< the place that the camera looks at
    vec3 carAt{0};            ///< where the vehicle with the player was in the last frame

    std::optional<Framing> operator()(Shot& now);
    void begin(Shot& now, vec3 middle, const Ref<Character>& by, vec3 line, float away);
    void goRoundFallen(Shot& now, float away);
};

/// The player's body: its hips on the ground, or its chest when the player bows.
vec3 bodyOf(const Character& player) {
    constexpr float chest = 0.4f;
    if (player.isDead && player.playerHipmaster) return player.playerHipmaster->position();
    return (player.playerHead ? player.playerHead->position() : facePoint(player)) - chest * up;
}
}  // namespace

/// Leaves the side of the feet, and places from which a fallen player would fill the picture.
void GameOver::goRoundFallen(Shot& now, float away) {
    constexpr float beside = 100, pace = 90;  // degrees; degrees a second
    constexpr float enough = 2.2f, fromFeet = 1;
    const Character& player = now.player;
    if (!player.isDead || player.isNoRagDoll || !player.playerHead || !player.playerHipmaster) return;
    const vec3 length = player.playerHead->position() - player.playerHipmaster->position();
    if (flatDistance(length, vec3(0)) < 0.25f) return;  // still falling
    auto worth = [&](float turn) {
        const float to = now.look.horizontalAngle + turn;
        const bool seesSoles = std::abs(angleBetween(yawOf(length), to)) < beside;
        return std::min(roomBehind(scene, now.look.verticalAngle, to, away), enough) - (seesSoles ? fromFeet : 0);
    };
    if (now.look.looksRound()) turnsLeft = 0;
    if (!now.look.looksRound() && turnsLeft == 0 && worth(0) < enough) {
        float best = worth(0) + 0.2f;
        for (float turn = 15; turn <= 180; turn += 15)
            for (float side : {turn, -turn})
                if (const float found = worth(side); found > best) best = found, turnsLeft = side;
    }
    now.look.horizontalAngle += takeTurn(turnsLeft, pace);
}

/// Chooses the side with the most room, from where the two are beside each other.
void GameOver::begin(Shot& now, vec3 middle, const Ref<Character>& by, vec3 line, float away) {
    constexpr float tilt = 20, knee = 0.5f, hidden = 1.5f, behind = 50;
    const Character& player = now.player;
    const float along = by ? yawOf(line) : now.look.horizontalAngle + 90;
    float most = -100;  // low enough for any place to be the best
    for (float turn : {-90.f, 90.f, -60.f, 60.f, -120.f, 120.f, -30.f, 30.f, -150.f, 150.f, 180.f}) {
        float free = roomBehind(middle, tilt, along + turn, away);
        const vec3 eye = middle + 0.3f * up + euler(tilt, along + turn, 0) * vec3(0, 0, -free);
        for (const vec3& feet : {player.object().position(), by ? by->object().position() : eye - knee * up})
            if (!isWayFree(eye, feet + knee * up, {})) free -= hidden;  // a shelf would hide the legs
        // Nobody who bows is shown from behind.
        if (!player.isDead && std::abs(angleBetween(along + turn, yawOf(player.object().forward()))) < behind)
            free -= hidden;
        if (free > most + 0.3f) most = free, now.look.horizontalAngle = along + turn;
    }
    heading = now.look.horizontalAngle;
    now.look.verticalAngle = tilt;
    scene = middle;
    turnsLeft = 0;
}

std::optional<Framing> GameOver::operator()(Shot& now) {
    const Character& player = now.player;
    const bool ends = player.isDead || Main::isGameOver, begins = ends && !isOver;
    if (!ends && isOver)  // the game goes on, and the camera looks ahead
        now.look.verticalAngle = usualTilt, now.look.face(player.object().angles().y);
    isOver = ends;
    if (!ends || Main::vr != Main::usualView) return {};
    constexpr float far = 7, nearest = 3.4f, chest = 0.4f, tilt = 20, above = 11;  // the words stand below the two
    const vec3 self = bodyOf(player);
    Ref<Character> by = person(player.endedBy);
    if (by && (by == &player || by->isExit || glm::distance(self, by->object().position()) >= far)) by = nullptr;
    const vec3 others = by ? facePoint(*by) - chest * up : self, middle = (self + others) / 2.f;
    const float away = nearest + 0.8f * glm::distance(self, others);
    now.partner = by;
    if (begins) begin(now, middle, by, others - self, away);
    isHeldOver = (begins || isHeldOver) && now.look.looksRound();
    if (isHeldOver) now.look.horizontalAngle = heading, now.look.verticalAngle = tilt;  // it still aims as in the fight
    if (const ObjectRef car = carrierOf(player)) {
        const vec3 at = car->position();
        if (!begins) scene += at - carAt;
        carAt = at;
    }
    constexpr float behind = 0.6f;  // metres: a player who falls from high up stays in the picture
    scene = blend(scene, middle, 3 * frameTime);
    scene.y = std::clamp(scene.y, middle.y - behind, middle.y + behind);
    // The stick turns no farther than to a wall: before one the back of a head would fill the picture.
    constexpr float headAway = 2.2f;
    auto room = [&](float to) { return roomBehind(scene, now.look.verticalAngle, to, away); };
    if (now.look.looksRound() && room(now.look.horizontalAngle) < std::min(headAway, room(heading)))
        now.look.horizontalAngle = heading;
    goRoundFallen(now, away);
    heading = now.look.horizontalAngle;
    const quat view = euler(now.look.verticalAngle, now.look.horizontalAngle, 0);
    const vec3 eye = glideEye(scene + 0.3f * up, view * vec3(0, 0, -away));
    return Framing{.position = eye,
                   .rotation = view * euler(above, 0, 0),
                   .fieldOfView = 46,
                   .subject = scene,
                   .through = std::max(0.f, glm::distance(eye, scene) - 1.5f),
                   .showsPlayer = true,
                   .playerStands = true};
}

CameraView gameOver() { return GameOver(); }
