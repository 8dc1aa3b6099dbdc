/*
 * Runs a claw machine and the toys in it. A coroutine takes the claw through a fixed run of
 * states, out to the far corner, down, and back to its rest; on the way it grabs a toy and later
 * drops it, by a slip or at the end. The tag "Toy" marks one that can still be won: catching
 * removes it, and a slip gives it back. Meanwhile toys that physics moves are kept inside and may
 * wander by themselves. onStart must have found the claw's parent before the claw can move.
 */
#include "world/games/crane.h"

#include "core/played_time.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"

namespace {
ComponentType<CrawTrigger> claws("CrawTrigger");
ComponentType<toy> toys("Toy");

// Opposite corners of the claw's range. move() clamps between them, so `rest` must not be below
// `farthest` on any axis.
constexpr vec3 rest{0.4f, 1.4f, 0.4f}, farthest{-0.4f, 0.9f, -0.3f};

// A toy that isn't solid is a kinematic trigger: physics doesn't push it out of the claw, and
// toy::onFrame leaves it alone.
void setSolid(const ObjectRef& thing, bool solid) {
    if (Ref<Collider> shape = thing->get<Collider>()) shape->setTrigger(!solid);
    if (Ref<Body> body = thing->get<Body>()) body->setKinematic(!solid);
}

/// Seconds until a toy slips from the claw, by its distance from the claw's middle; 0 if it holds.
float holdsFor(float distance) {
    struct Row {
        int chance;  ///< out of 10,000, that it holds all the same
        float distance, seconds;
    };
    static constexpr Row rows[] = {{-1, 0.21f, 1},   {2000, 0.2f, 1.4f}, {3000, 0.18f, 1.7f}, {4000, 0.15f, 1.9f},
                                   {4500, 0.12f, 2}, {5000, 0.1f, 2.1f}, {7000, 0.09f, 2.2f}, {9000, 0.08f, 2.6f}};
    const int luck = randomInt(0, 9999);
    // The rows run from far to near, and the first that fits decides. At distance 0.16, a luck of
    // 5000 fits the 0.15 row and gives 1.9 seconds, varied by a fifth; 3500 fits none, so the toy
    // holds. Beyond 0.21 it always slips, at 0.08 or less never.
    for (const Row& row : rows)
        if (luck > row.chance && distance > row.distance) return row.seconds * randomFloat(0.8f, 1.2f);
    return 0;
}
}  // namespace

Name toyKind(const std::string& model) {
    for (const char* kind : {"Bear", "Bunny", "Cat"})
        if (model.starts_with(kind)) return kind;
    return isOneOf(model, {"Naoko_toy", "Naoko_toy2", "ZomGirl_toy", "Sakura_toy"}) ? Name("Naoko_toy") : Name(model);
}

bool isPlush(const ObjectRef& thing) {
    constexpr float head = 0.2f;
    const Ref<Collider> shape = isCalled(thing, {"Bear", "Bunny", "Cat"}) ? thing->get<Collider>() : nullptr;
    return shape && shape->size.x < head;
}

void toy::onStart() {
    poseToy(object());
    walks_ = toyKind(object().name().text()) != Name("Naoko_toy") && chance(0.25f);
}

/// True if the toy can walk there. In the machine it stays among the other toys, away from the chute.
bool toy::hasRoom(vec3 to) const {
    const ObjectRef heap = object().parent();
    if (heap) {
        constexpr float wall = 0.47f, chute = 0.08f;
        const vec3 at = heap->toLocal(to);
        // The chute is the corner where both x and z exceed 0.08: (0.3, 0.3) is refused, (0.3,
        // -0.2) is not.
        if (std::abs(at.x) > wall || std::abs(at.z) > wall || (at.x > chute && at.z > chute)) return false;
    }
    const vec3 middle = object().position() + vec3(0, 0.12f, 0), way = to - object().position();
    // The ray starts 0.09 ahead, to clear the toy's own shape, and ends 0.17 ahead. `to` must
    // differ from the toy's position, as a zero vector can't be normalised.
    return !castRay(middle + glm::normalize(way) * 0.09f, glm::normalize(way), 0.08f);
}

/// Puts a toy that got out of the machine without being won back among the others.
void toy::stayInside(Body& body) {
    const ObjectRef heap = object().parent();
    if (!heap || object().tag() != "Toy") return;
    constexpr float glass = 0.62f, floor = 0.4f;
    const vec3 at = heap->toLocal(object().position());
    if (std::abs(at.x) < glass && std::abs(at.z) < glass && at.y > floor) return;
    object().setPosition(heap->toWorld({-0.2f, 0.7f, -0.2f}));
    body.setVelocity(vec3(0));
}

void toy::onFrame() {
    constexpr float seen = 8;  // farther from the camera toys don't move
    constexpr float pause = 0.5f;
    const Ref<Body> body = object().get<Body>();
    // Comes before the distance check and the walk, so that toys which don't walk are put back
    // too.
    if (body && !body->kinematic) stayInside(*body);
    const Ref<Camera> eye = Camera::main();
    if (!body || body->kinematic || !eye) return;
    if (glm::distance(eye->object().position(), object().position()) > seen) return doze(pause);
    if (object().up().y < 0.98f) object().setRotation(yaw(object().angles().y));
    if (!walks_) return;
    if ((timer_ -= frameTime) <= 0) {
        object().setRotation(yaw(object().angles().y + randomFloat(-120, 120)));
        speed_ = randomFloat(0, 0.2f), timer_ = randomFloat(2, 10);
    }
    const vec3 step = object().forward() * (speed_ * frameTime);
    // Looks four steps ahead. A blocked toy stands still until the timer gives it a new heading
    // and speed.
    if (speed_ > 0.01f && hasRoom(object().position() + step * 4.f))
        object().setPosition(object().position() + step);
    else
        speed_ = 0;
}

bool isFreshlyWon(const Object& thing) {
    constexpr float near = 1.5f;  // metres; the toy may have slid out of the chute
    // A toy in the claw is untagged as well, but it still has a parent.
    const Ref<Main> main = thing.get<toy>() && thing.tag() != "Toy" && !thing.parent() ? gameManager() : nullptr;
    return main && std::any_of(main->craw.begin(), main->craw.end(), [&](const Ref<CrawTrigger>& claw) {
               const ObjectRef glass = claw && claw->craw ? claw->craw->parent() : nullptr;
               return glass && flatDistance(glass->position(), thing.position()) < near;
           });
}

void CrawTrigger::onStart() {
    craw = object().parent();
    if (!craw) return;
    RightCraw = craw->childNamed("RightCraw");
    LeftCraw = craw->childNamed("LeftCraw");
    resetCraw();
}

void CrawTrigger::resetCraw() {
    craw->setLocalPosition(rest);
    for (ObjectRef arm : {RightCraw, LeftCraw})
        if (arm) arm->setLocalRotation(quat(1, 0, 0, 0));
}

bool CrawTrigger::move(vec3 by) {
    const vec3 wanted = craw->localPosition() + by * frameTime, at = glm::clamp(wanted, farthest, rest);
    craw->setLocalPosition(at);
    // They differ only when the clamp has cut the step, so true means that the end is reached: a
    // wanted z of -0.305 becomes -0.3.
    return at != wanted;
}

/// Takes the toy closest below the claw, if the arms reach it.
void CrawTrigger::grab() {
    constexpr float reach = 0.25f;
    const ObjectRef machine = craw->parent(), prizes = machine ? machine->childNamed("prizes") : nullptr;
    if (!prizes) return;
    // Starting at the reach means that a toy 0.25 or more away is never taken.
    float nearest = reach;
    for (Object& one : prizes->children()) {
        const float away = flatDistance(one.position(), object().position());
        if (one.tag() == "Toy" && away < nearest) {
            catchToy = one;
            nearest = away;
        }
    }
    if (!catchToy) return;
    catchToy->setTag("Untagged");
    setSolid(catchToy, false);
    catchToy->setParent(object());
    slips_ = holdsFor(nearest);
    held_ = 0;
}

/// Drops the toy. Above the chute it is won; elsewhere it falls back among the others.
void CrawTrigger::dropItem() {
    // Emptying catchToy first makes a second call harmless: after a slip, the claw still opens at
    // the end and finds nothing to drop.
    const ObjectRef fallen = std::exchange(catchToy, nullptr);
    if (!fallen) return;
    const bool won = crawState == opening;
    const ObjectRef machine = craw->parent();
    fallen->setParent(won || !machine ? nullptr : machine->childNamed("prizes"));
    fallen->setTag(won ? "Untagged" : "Toy");
    hasWon |= won;
    if (won) fallen->rename(toyKind(fallen->name()));
    setSolid(fallen, true);
}

Routine<> CrawTrigger::ToyCrawMoving() {
    constexpr float slow = 0.1f, fast = 0.15f, closes = 20, closingRate = 6, openingRate = 10;
    struct Ends {
        CrawTrigger& machine;
        // A destructor does this so that the state also returns to idle when the coroutine is
        // destroyed halfway.
        ~Ends() { machine.crawState = idle; }
    } ends{*this};
    catchToy = nullptr;
    hasWon = false;
    resetCraw();
    crawState = back;
    for (float closed = 0; crawState != idle;) {
        co_await nextPlayedFrame();
        held_ += frameTime;
        // Relies on the order of the states: slipping is possible from `up` on, but not while
        // opening, where a drop counts as won.
        if (crawState >= up && slips_ > 0 && held_ >= slips_ && crawState != opening) dropItem();
        if (catchToy) {  // the toy moves to the middle of the arms, and the claw sways
            const vec3 at = catchToy->localPosition();
            catchToy->setLocalPosition(moveTowards(at, {0, at.y, 0}, fast * frameTime));
            // The sway fades as held_ grows: at most 2.5 degrees at first, 0.5 after 4 seconds.
            craw->setLocalRotation(euler(0, 0, 2.5f * std::sin(held_ * 5) / (1 + held_)));
        }
        switch (crawState) {
            case back:
                if (move({0, 0, -slow})) crawState = aside;
                break;
            case aside:
                if (move({-slow, 0, 0})) crawState = down;
                break;
            case down:
                if (move({0, -fast, 0})) crawState = closing;
                break;
            case closing:
                closed += closingRate * frameTime;
                if (closed >= closes) {
                    grab();
                    crawState = up;
                }
                break;
            case up:
                if (move({0, fast, 0})) crawState = toChute;
                break;
            case toChute:
                if (move({fast, 0, 0})) crawState = forward;
                break;
            case forward:
                if (move({0, 0, fast})) crawState = opening;
                break;
            case opening:
                closed -= openingRate * frameTime;
                if (closed <= 0) {
                    dropItem();
                    crawState = idle;
                }
                break;
        }
        if (RightCraw) RightCraw->setLocalRotation(euler(0, 0, -closed));
        if (LeftCraw) LeftCraw->setLocalRotation(euler(0, 0, closed));
    }
    // Takes out what is left of the sway, which resetCraw() doesn't touch.
    craw->setLocalRotation(quat(1, 0, 0, 0));
    resetCraw();
}
