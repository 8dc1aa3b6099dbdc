#include "world/rides/ski_board.h"

#include <algorithm>
#include <glm/gtx/quaternion.hpp>

#include "character/character.h"
#include "character/claims.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/camera/turn_view.h"
#include "player/steering.h"
#include "social/company.h"
#include "ui/texts.h"
#include "world/rides/rides.h"
#include "world/scenery/slopes.h"

/// Gives the board a round collider and little friction while somebody rides it: a thin board would cut into the snow.
void SkiBoard::onCreate() {
    constexpr float waxed = 0.05f;
    if (Ref<Body> body = object().get<Body>()) grip_ = std::exchange(body->friction, waxed);
    if (Ref<Collider> shape = object().get<Collider>()) {
        lying_ = shape->size, middle_ = shape->centre;
        shape->setShape(Collider::Shape::capsule, {0.3f, 0.6f, 0}, {0, 0.27f, 0});
    }
}

void SkiBoard::onDestroy() {
    if (Ref<Body> body = object().get<Body>()) body->friction = grip_;
    if (Ref<Collider> shape = object().get<Collider>()) shape->setShape(Collider::Shape::box, lying_, middle_);
    if (Ref<Body> body = object().get<Body>(); body && pace_) body->setKinematic(false);
}

/// Holds the board while a menu pauses the game, and gives it its speed back afterwards. True while it is held.
bool SkiBoard::rest(Body& body) {
    const bool holds = rider->main && rider->main->pause;
    if (holds && !pace_ && !body.kinematic) {
        pace_ = body.velocity();
        body.setKinematic(true);
    } else if (!holds && pace_) {
        body.setKinematic(false);
        body.setVelocity(*pace_);
        pace_.reset();
    }
    return holds;
}

namespace {
/// True if the board would climb the wooded hillside beside the slope, where nobody gets higher.
bool climbsIntoWood(const Object& board) {
    constexpr float above = 0.5f, reach = 1.5f;
    const Hit ground = castRay(board.position() + vec3(0, above, 0), {0, -1, 0}, reach);
    return ground && ground.object->get<SolidMesh>() && glm::dot(ground.normal, board.forward()) < 0;
}

/// The rotation from level ground to the snow below the board; no rotation in the air.
quat slopeBelow(const Object& board) {
    constexpr float above = 0.5f, reach = 1.5f;
    for (const Hit& ground : castRayThrough(board.position() + vec3(0, above, 0), {0, -1, 0}, reach, seesStandard))
        if (ground.object->get<Hill>()) return glm::rotation(vec3(0, 1, 0), ground.normal);
    return {1, 0, 0, 0};
}

/// True on grass and paving, where no board glides.
bool isOffSnow(const Object& board) {
    constexpr float above = 0.5f, reach = 1;
    for (const Hit& ground : castRayThrough(board.position() + vec3(0, above, 0), {0, -1, 0}, reach, seesStandard))
        if (!ground.object->isBelow(board)) return !ground.object->get<Hill>() && !ground.object->get<SolidMesh>();
    return false;
}

/// Slows the board down to the speed of pushing along with one foot.
void scrape(Body& board) {
    constexpr float crawl = 1.5f, brake = 10;
    const vec3 velocity = board.velocity(), flat(velocity.x, 0, velocity.z);
    const float pace = glm::length(flat);
    if (pace > crawl) board.setVelocity(velocity - flat / pace * std::min(pace - crawl, brake * physicsTime));
}
}  // namespace

void BoardOnSnow::lay(Object& board, Character& rider, const quat& level, const quat& stands, float time) {
    constexpr float rate = 10;  // share per second by which the board's tilt follows the snow
    slope_ = blend(slope_, slopeBelow(board), rate * time);
    board.setRotation(slope_ * level);
    rider.object().setLocalRotation(glm::inverse(board.rotation()) * level * stands);
}

void SkiBoard::onPhysicsStep() {
    Ref<Body> body = object().get<Body>();
    if (!rider || !rider->isSki || rider->carrier != object()) {
        if (ObjectRef trail = object().findNamed("SkiTrail", true)) trail->setOn(false);
        return object().remove(this);
    }
    if (!body || rest(*body) || rider->freeze || rider->isDead) return;
    body->setSpin(vec3(0));
    rider->object().setLocalPosition(vec3(0));
    rider->isJump = false;
    if (rider->anim) rider->anim->set("FlyMove", 0);
    quat level = snow_.level(object());
    steer(*body, level);
    snow_.lay(object(), *rider, level, quat(1, 0, 0, 0), physicsTime);
}

/// Turns the board by the stick, and pushes it along.
void SkiBoard::steer(Body& body, quat& level) {
    const bool scrapes = isOffSnow(object());
    if (scrapes) scrape(body);
    const float push = rider->ax * rider->ax + rider->ay * rider->ay;
    if (push == 0 || !rider->cameraTransform) return;
    if (gyroView() || rider->main->env1.Fps) {  // the camera turns with the board, so the stick steers
        level = yaw(rider->cameraRotateSpeed * rider->ax * physicsTime) * level;
    } else {
        const vec3 way = aheadOf(*rider) * vec3(rider->ax, 0, rider->ay);
        level = blend(level, yaw(yawOf(way)), 10 * physicsTime);
    }
    if (climbsIntoWood(object())) return;
    const float wish = push * 3.5f;
    rider->speed = wish < 3 ? wish : 3.5f;
    constexpr float swift = 5;  // metres a second
    const vec3 velocity = body.velocity();
    if (scrapes && glm::length(velocity) > 1) return;
    const float strength = glm::length(velocity) < swift ? 16 : 3.5f;
    body.setVelocity(velocity + level * vec3(0, 0, rider->speed * strength * physicsTime));
}

/// The yaw in which a ride begins: down the slope, or ahead of the rider elsewhere.
static float startOf(const Character& who, vec3 at) {
    constexpr float above = 0.5f, reach = 2;
    for (const Hit& ground : castRayThrough(at + vec3(0, above, 0), {0, -1, 0}, reach, seesStandard))
        if (Ref<Hill> hill = ground.object->get<Hill>()) return hill->downhill(at);
    return yawOf(who.object().forward());
}

void rideBoard(Character& who, const ObjectRef& board0) {
    letGo(who);
    takePose(who, Pose::stand);
    if (who.anim) who.anim->set("speed", 0);
    board0->setRotation(yaw(startOf(who, board0->position())));
    board(who, board0, vec3(0));
    who.isSki = true;
    who.skiRb = board0->get<Body>();
    if (ObjectRef trail = board0->findNamed("SkiTrail", true)) trail->setOn(true);
    board0->getOrAdd<SkiBoard>()->rider = &who;
}

namespace {
/// Keeps the snowboard kinematic during a lift ride, however the ride ends.
class HeldBoard {
public:
    explicit HeldBoard(Ref<Body> board) : board_(board) { hold(true); }
    HeldBoard(const HeldBoard&) = delete;
    HeldBoard& operator=(const HeldBoard&) = delete;
    ~HeldBoard() { hold(false); }

private:
    void hold(bool on) {
        if (board_) board_->setKinematic(on);
    }
    Ref<Body> board_;
};

/// Hangs the rider's snowboard behind the chair during a lift ride: on the back it would stick through the seat.
class HungBoard {
public:
    HungBoard(Character& rider, const ObjectRef& chair) : rider_(&rider) {
        constexpr vec3 behindBackrest{0.65f, 0.95f, -0.5f};  // beside the rider
        for (const ObjectRef& thing : {rider.holdItem, rider.holdItem2})
            if (!board_ && isCalled(thing, {"Ski"}))
                hang(board_ = thing, chair, {.at = behindBackrest, .along = {0, 1, 0}, .upper = {0, 0, -1}});
    }
    HungBoard(const HungBoard&) = delete;
    HungBoard& operator=(const HungBoard&) = delete;
    ~HungBoard() {
        if (!board_ || !rider_) return;
        if (rider_->holdItem == board_) rider_->itemEquipRightHand(board_);
        if (rider_->holdItem2 == board_) rider_->itemEquipTorso(board_);
    }

private:
    Ref<Character> rider_;
    ObjectRef board_;
};

/// The lift's chair for two, hung on the rope during the ride.
class LiftChair {
public:
    explicit LiftChair(Character& rider) : chair_(create("vehicles/lift chair", rider.object())) {
        chair_->setLocalPosition({0, 0, underHips});
        hung_.emplace(rider, chair_);
    }
    LiftChair(const LiftChair&) = delete;
    LiftChair& operator=(const LiftChair&) = delete;
    ~LiftChair() {
        if (isTaken()) stepOff(*beside_);
        hung_.reset();
        destroy(chair_);
    }
    /// Seats one companion who is near: the sweetheart, or the best friend. The others walk up.
    void takeCompany(const Character& rider) {
        constexpr float near = 5, apart = 0.5f;
        std::vector<Ref<Character>> company = companyOf(rider);
        const auto love = std::ranges::find(company, rider.no, [](const Ref<Character>& who) { return who->lover; });
        if (love != company.end()) std::rotate(company.begin(), love, love + 1);
        for (const Ref<Character>& each : company) {
            Character& who = *each;
            if (!isAwake(who) || who.freeze || who.carrier || who.titan != 1 ||
                glm::distance(who.object().position(), rider.object().position()) > near)
                continue;
            if (isTaken()) {
                who.exclaim(words("席がないから\n走ってくね", "No seat for me.\nI'll run along"));
                continue;
            }
            if (who.isCommunicate) who.stopTaklingEachOther();
            boardSeat(who, chair_, {apart, 0, -underHips});
            rideWith(who, rider);
            beside_ = each;
        }
    }
    void letOut() {
        if (isTaken()) getOff(*beside_);
    }

private:
    static constexpr float underHips = 0.17f;  ///< the hips are this far ahead of the feet
    bool isTaken() const { return beside_ && carrierOf(*beside_) == chair_; }
    ObjectRef chair_;
    std::optional<HungBoard> hung_;
    Ref<Character> beside_;
};

/// Extra height of the rope between the stations, so that feet and board pass over the snow.
float aboveSnow(vec3 at, vec3 from, vec3 to) {
    constexpr float most = 0.9f, climb = 0.12f;
    const float end = std::min(glm::distance(at, from), glm::distance(at, to));
    return std::min(most, climb * end);
}

Routine<> rideLift(Character& who, ObjectRef from, ObjectRef to) {
    if (!from || !to) co_return;
    constexpr float share = 0.3f, there = 2, elsewhere = 0.5f;
    const Holding still(who, &Character::freeze);
    const Ref<Body> board = who.isSki ? who.skiRb : nullptr;
    const HeldBoard held(board);
    LiftChair chair(who);
    chair.takeCompany(who);
    takePose(who, Pose::sit);
    who.object().setRotation(lookYaw(to->position() - from->position(), who.object().rotation()));
    const auto moved = [&]() -> Object& { return board ? board->object() : who.object(); };
    vec3 along = from->position();
    moved().setPosition(along);
    while (glm::distance(along, to->position()) > there) {
        along = blend(along, to->position(), who.main->pause ? 0 : share * frameTime);
        const vec3 next = along + vec3(0, aboveSnow(along, from->position(), to->position()), 0);
        moved().setPosition(next);
        who.stoodAt = who.object().position();  // keeps the body from counting this as a very fast step
        co_await nextFrame();
        if (glm::distance(moved().position(), next) > elsewhere) break;  // the menu has moved the player elsewhere
    }
    if (glm::distance(along, to->position()) <= there) {
        moved().setPosition(to->position());
        moved().setRotation(yaw(startOf(who, to->position())));
        turnView(who, yawOf(moved().forward()));
    }
    takePose(who, Pose::stand);
    chair.letOut();
}
}  // namespace

Routine<> rideSkiLift(Character& who) { return rideLift(who, who.main->liftStart, who.main->liftGoal); }
Routine<> rideSkiLiftDown(Character& who) { return rideLift(who, who.main->liftGoal, who.main->liftStart); }
