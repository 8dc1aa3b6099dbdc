// The player's ball games: batting, serving, shooting, and kicking balls that lie around.
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/played_time.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "world/games/balls.h"

namespace {
void begin(Character& player, const char* movement, float pause) {
    getUp(player);
    player.timer4 = pause;
    player.anim->trigger(movement);
}

/// The direction in which the player looks. If the camera shows the player's face, it is straight ahead.
vec3 sightOf(const Character& player) {
    const vec3 ahead = player.object().forward();
    const vec3 view = player.mainCamera ? player.mainCamera->object().forward() : ahead;
    return glm::dot(ahead, view) < 0 ? ahead : view;
}

/// The direction from this point to the target under the crosshair.
vec3 aimOf(const Character& player, vec3 from) {
    const vec3 ahead = player.object().forward();
    if (!player.gunTarget || !player.mainCamera || glm::dot(ahead, player.mainCamera->object().forward()) < 0)
        return ahead;
    return normalized(player.gunTarget->position() - from);
}

// --- tennis
constexpr float usual = 10;  ///< metres a second

/// The direction of a serve. On the court it goes over the net into the other half, on the side where the player looks.
vec3 serveFrom(const Character& player, vec3 from) {
    constexpr float high = 1.25f, line = 0.5f;  // height above the net, and distance to the lines that stays free
    const vec3 sight = sightOf(player);
    const float toNet = court::net - from.z, toEnd = court::ends[toNet > 0 ? 0 : 1] - from.z;
    if (!player.inTennisCourt || sight.z * toNet <= 0) return aimOf(player, from);
    const float x =
        std::clamp(from.x + sight.x / sight.z * toEnd, court::sidelines[0] + line, court::sidelines[1] - line);
    const vec3 way(x - from.x, 0, toEnd);
    return normalized(way + vec3(0, (high - from.y) * toEnd / toNet, 0));
}

/// Removes a served ball after a while, unless somebody holds it.
Routine<> tidyUp(ObjectRef served) {
    constexpr float lies = 180;
    for (float left = lies; served && left > 0; co_await nextFrame()) {
        showFromAfar(*served);
        left = served->parent() ? lies : left - frameTime;
    }
    if (served) served->destroy();
}

constexpr float struck = 5.5f;              ///< seconds until the racket hits the ball
constexpr vec3 struckAt{0.2f, 2.1f, 0.4f};  ///< where the racket hits the ball, relative to the feet

/// Moves the ball with the serving movement: held, bounced and thrown up, until the racket hits it.
class ServedBall final : public Component {
public:
    Ref<Character> who;

    void onLateFrame() override {
        constexpr float begins = 0.3f, bounces[] = {0.6f, 1.4f}, lasts = 0.8f, tossed = 4.65f;
        age_ += frameTime;
        const ObjectRef hand = who && who->anim ? who->anim->bone(Bone::leftHand) : nullptr;
        if (!hand || age_ >= struck || (age_ > begins && !who->isAnime("TennisServe"))) return object().destroy();
        const Object& body = who->object();
        const vec3 palm = body.toLocal(hand->toWorld({0.02f, -0.1f, 0.03f}));
        vec3 at = palm;
        for (float since : bounces) {
            const float falls = 1 - std::abs(2 * (age_ - since) / lasts - 1);  // 1 when it touches the ground
            if (falls > 0) at = {left_.x, std::min(palm.y, glm::mix(left_.y, radius, falls * falls)), left_.z};
        }
        if (age_ > tossed) {
            constexpr float flies = struck - tossed, gravity = 9.8f;
            const float time = age_ - tossed;
            at = glm::mix(left_, struckAt, time / flies) + vec3(0, gravity / 2 * time * (flies - time), 0);
        } else if (at == palm) {
            left_ = palm;
        }
        object().setPosition(body.toWorld(at));
    }

private:
    static constexpr float radius = 0.036f;
    float age_ = 0;
    vec3 left_{0};  ///< where the ball left the hand, relative to the feet
};
ComponentType<ServedBall> servedBall("ServedBall");

Routine<> serveTennis(Character& player) {
    const ObjectRef racket = player.holdItem;
    create("tball2", player.object().position())->add<ServedBall>()->who = &player;
    co_await seconds(struck);
    if (!racket || player.holdItem != racket) co_return;
    player.playSound(Main::se27);
    const ObjectRef served = create("tball", player.object().toWorld(struckAt));
    co_await nextFrame();  // until then the ball has no weight
    throwBall(player, served, serveFrom(player, served->position()) * usual, 3);
    player.main->start(tidyUp(served));
}

void serve(Moment& now) {
    if (!now.held({"Racket"}) || !canStrike(now)) return;
    if (!now.press(wording("(X)サーブ", "(X)Serve")) || now.player.isAnime("TennisServe")) return;
    begin(now.player, "TennisServe", 4);
    now.player.start(serveTennis(now.player));
}

// --- balls in the hand, or at the feet
struct Shot {
    const char *ball, *movement;
    float pause, delay, speed, straight;
    std::string_view (*text)();
};
constexpr Shot shots[] = {
    {"bball", "BasketShoot", 4, 1, usual / 2, 3, [] { return wording("(X)シュート", "(X)Shoot", "(X)Disparar"); }},
    {"vball", "Swing3", 1, 0.5f, usual, 3, [] { return wording("(X)投げる", "(X)Throw"); }},
    {"sball", "Kick", 1, 0.5f, usual, 4, [] { return wording("(X)キック", "(X)Kick", "(X)Patada"); }}};

/// The direction of a shot at the basket. If the player looks towards one, the shot goes to its rim, since near a
/// basket the camera can't look up far enough.
vec3 shotFrom(const Character& player, vec3 from) {
    constexpr float farthest = 13, beside = 1.1f;
    if (player.crosshair && player.crosshair->enabled()) return aimOf(player, from);  // the crosshair is on a person
    for (const Ref<Goal>& one : everyOf<Goal>()) {
        const Object& hoop = one->object();
        const vec3 at = hoop.toLocal(from), sight = glm::conjugate(hoop.rotation()) * sightOf(player);
        if (at.z <= 0 || at.z > farthest || sight.z >= 0 || std::abs(at.x - at.z * sight.x / sight.z) > beside)
            continue;
        return normalized(hoop.toWorld(hoop.get<Collider>()->centre) - from);
    }
    return aimOf(player, from);
}

Routine<> shootBall(Character& player, const Shot& shot) {
    const ObjectRef thing = player.holdItem;
    co_await seconds(double(shot.delay));
    if (!thing || player.holdItem != thing) co_return;
    player.playSound(Main::se27);
    const vec3 way =
        isCalled(thing, {"bball"}) ? shotFrom(player, thing->position()) : aimOf(player, thing->position());
    emptyHand(player);
    throwBall(player, thing, way * shot.speed, shot.straight);
    player.AimWeaponOff();
}

void shoot(Moment& now) {
    for (const Shot& shot : shots) {
        if (!now.held({shot.ball}) || !canStrike(now)) continue;
        if (!now.press(shot.text()) || now.player.isAnime(shot.movement)) return;
        begin(now.player, shot.movement, shot.pause);
        now.player.start(shootBall(now.player, shot));
    }
}

// --- the bat
/// Swings the bat. The result depends on where it meets the ball.
Routine<> bat0Swing(Ref<Main> main) {
    constexpr float whole = 1.3f;
    main->stateBaseBall = pitch::swungAt;
    for (float left = whole; left > 0 && main->bat0; left -= frameTime) {
        main->bat0->setLocalRotation(yaw(180 * left / whole));
        co_await nextPlayedFrame();
    }
    if (main->bat0) main->bat0->setLocalRotation(yaw(180));
}

void bat(Moment& now) {
    if (!now.main.inBatterBox || !now.held({"Bat", "Bat2"}) || !canStrike(now) ||
        !now.press(wording("(X)斬撃", "(X)Swing", "(X)Golpear")))
        return;
    now.player.timer4 = 1.5f;
    now.player.pose("Hitter", true);
    now.player.anim->trigger("HitterHitting");
    if (now.main.stateBaseBall == pitch::thrown) now.main.start(bat0Swing(&now.main));
}

// --- balls that lie about
struct Loose {
    ObjectRef Haunts::* ball;
    float reach;
    const char *japanese, *second, *movement;
    void (Character::*hit)();
};
constexpr Loose looseBalls[] = {{&Haunts::ball, 0.6f, "(A)ボールを蹴る", "(A)Kick ball", "Kick", &Character::kick},
                                {&Haunts::ball2, 1, "(A)ボールを打つ", "(A)Punch ball", "Punch", &Character::punch},
                                {&Haunts::ball3, 1, "(A)ボールを蹴る", "(A)Kick ball", "Kick2", &Character::kick2}};

/// Measures from the whole body: in the pool, balls float high above the feet.
bool isNear(const Character& player, const ObjectRef& thing, float reach) {
    if (!thing) return false;
    const vec3 feet = player.object().position(), at = thing->position();
    return glm::distance(at, vec3(feet.x, std::clamp(at.y, feet.y, feet.y + 1.2f), feet.z)) < reach;
}

/// True if the ball is in reach, or was a moment ago. That way (A) doesn't change to a person behind a ball that rolls
/// past.
bool isInReach(const Character& player, const Loose& one) {
    constexpr double moment = 0.5;
    static double seen[std::size(looseBalls)] = {};
    double& last = seen[&one - looseBalls];
    const bool isClose = isNear(player, player.*one.ball, one.reach);
    if (isClose) last = timeNow();
    return isClose || (std::abs(timeNow() - last) < moment && isNear(player, player.*one.ball, 2 * one.reach));
}

void hitLooseBall(Moment& now) {
    if (dragsSomebody(now.player)) return;  // stays low while dragging somebody
    for (const Loose& one : looseBalls) {
        if (!isInReach(now.player, one)) continue;
        if (!now.offer(wording(one.japanese, one.second))) return;
        crouch(now.player, false);
        now.player.anim->trigger(one.hit == &Character::kick && chance(0.3f) ? "Kick2" : one.movement);
        return now.player.later(0.4f, one.hit);
    }
}

constexpr Action byHand[] = {serve, shoot, bat}, onGround[] = {hitLooseBall};
}  // namespace

const Actions actions::ballGames = byHand, actions::looseBalls = onGround;
