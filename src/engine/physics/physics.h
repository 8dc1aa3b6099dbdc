// Solid colliders, triggers, rays and falling bodies.
//
// | layer         | holds                                             | seen by                          |
// | standard      | ground, walls, doors, furniture that blocks sight | sight lines, ground, camera rays |
// | ignoreRaycast | people, held things                               | aim rays, hits                   |
// | zone          | area volumes                                      | one sensor per person            |
// | item          | loose things, seats, machines                     | the player's pick-up sensor      |
// | effect        | shards, sand, flashes                             | nothing                          |
//
// Thrown and shot things are on `item` and hit heads and hands. Triggers on `standard` are houses and doors, triggers
// on `zone` are areas: both touch only one collider of each person, the sensor.
#pragma once
#include <functional>
#include <optional>

#include "engine/scene/object.h"

// Defined in parts.h, which keeps the physics library out of this header.
struct PhysicsParts;
struct ColliderPart;
struct BodyPart;
struct JointPart;

/// A shape that touches others. An object may have several. Solid ones stop bodies and rays; triggers only report who
/// is inside. Triggers also touch triggers, and things moved by code touch walls.
///     "Collider": {"box": [1, 2, 0.1], "at": [0, 1, 0], "trigger": true}
///     "Collider": [{"capsule": [0.2, 1.5]}, {"sphere": 0.3, "at": [0, 1.6, 0], "sensor": true}]
class Collider final : public Component {
public:
    enum class Shape : uint8_t { box, sphere, capsule, cylinder, mesh };
    Shape shape = Shape::box;
    vec3 centre{0};
    vec3 size{1};  ///< of a box; a sphere has radius size.x, a capsule or cylinder radius size.x and height size.y
    quat turn{1, 0, 0, 0};  ///< rotation of the shape within its object; capsules and cylinders stand along y
    bool trigger = false;
    /// Set on exactly one collider of each person: the one that touches zones, doors, houses and traffic.
    bool sensor = false;

    void setShape(Shape shape, vec3 size, vec3 centre = vec3(0));
    /// Sets the triangles of the object's mesh as its shape, which becomes `mesh`.
    void setMesh(std::vector<vec3> points, std::vector<uint32_t> corners);
    const std::vector<vec3>& meshPoints() const;
    const std::vector<uint32_t>& meshCorners() const;
    void setTrigger(bool trigger);
    /// Tests the shape itself, not its bounding box. Always false for a mesh.
    bool contains(vec3 worldPoint) const;
    vec3 closestPoint(vec3 worldPoint) const;

    void onCreate() override;
    void onStart() override;
    void onSwitched(bool runs) override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    friend struct PhysicsParts;
    ColliderPart* part_ = nullptr;
};

/// Lets an object with colliders move: by forces, or if it is kinematic, by code.
class Body final : public Component {
public:
    float mass = 1;  ///< kg; pushes are fixed impulses, so loose things weigh 1 and those on the effect layer 0.1
    bool kinematic = false, gravity = true;
    float drag = 0, angularDrag = 0.05f;
    float friction = 0.7f;  ///< near 0, it slides down any slope
    float spinLimit = 7;    ///< radians a second
    vec3 torque{0};         ///< newton metres, applied all the time: spins thrown knives and stars

    void setKinematic(bool kinematic);
    void setGravity(bool on);
    vec3 velocity() const;
    void setVelocity(vec3 velocity);
    vec3 spin() const;  ///< radians a second
    void setSpin(vec3 spin);
    /// Impulse in newton seconds: a body of 1 kg gains this many metres a second.
    void push(vec3 impulse);
    bool asleep() const;

    void onCreate() override;
    void onStart() override;
    void onSwitched(bool runs) override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    friend struct PhysicsParts;
    BodyPart* part_ = nullptr;
};

/// Connects this body to another. Without a partner it does nothing.
class Joint final : public Component {
public:
    enum class Kind : uint8_t { fixed, hinge, ball, limb };
    Kind kind = Kind::fixed;
    Ref<Body> partner;
    vec3 anchor{0}, axis{1, 0, 0};  ///< in this object's space
    float from = 0, to = 0;         ///< degrees that a hinge may turn; both 0: no limit
    vec3 swing{30, 30, 10};         ///< degrees that a limb may swing in each of two directions, and twist
    float breakForce = 0;           ///< newtons at which the joint breaks; 0: never
    /// Newtons with which a ball joint pulls: lifts a person by the arm without flinging them about.
    float strength = 850;
    /// Rotation of this object in its partner's space when the joint is at rest. If unset, the rotation they have when
    /// they are connected.
    std::optional<quat> neutral;

    void connect(Ref<Body> partner);
    void onCreate() override;
    void onStart() override;
    void onSwitched(bool runs) override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    friend struct PhysicsParts;
    JointPart* part_ = nullptr;
};

/// A capsule that code moves. It climbs steps, slides along walls and stands on floors, moving ones too. Only for the
/// player and for vehicles: everybody else follows the navigation mesh, which costs a tenth.
class Mover final : public Component {
public:
    float radius = 0.25f, height = 1.6f, stepHeight = 0.35f, steepest = 50;
    vec3 centre{0, 0.8f, 0};

    /// Moves by at most `by` and returns how far it got. Call it in every frame, with a pull downwards. If the floor
    /// moved since the last call, the capsule follows it first.
    vec3 move(vec3 by);
    /// Call it while a person sits or lies inside the collider of a chair or bed. The next moves lead to the nearest
    /// free place beside it.
    void rest() { rests_ = true, grounded_ = false; }
    /// Counts as standing although water carries it, so that it can climb out.
    void swim() { grounded_ = true; }
    void onSwitched(bool /*runs*/) override { ground_ = nullptr; }  ///< or the floor that it left would still carry it
    bool grounded() const { return grounded_; }
    ObjectRef ground() const { return ground_; }  ///< the object that the capsule stands on
    bool hitSide() const { return hitSide_; }
    /// True if a capsule of this height has room here, or up to 0.2 m aside.
    bool fits(float height) const;
    void read(const Data& data) override;

private:
    friend struct PhysicsParts;
    bool grounded_ = false, hitSide_ = false, rests_ = false;
    ObjectRef ground_;
    /// The point of the floor below it: in the floor's space, and in the world at the last move.
    vec3 foothold_{0}, footholdThen_{0};
    float groundYaw_ = 0;
    vec3 leaves_{0};  ///< the rest of the offset that leads out of a seat
};

/// Which layers a query looks at.
enum Layers : uint32_t {
    seesStandard = 1u << uint32_t(Layer::standard),
    seesPeople = 1u << uint32_t(Layer::ignoreRaycast),
    seesZones = 1u << uint32_t(Layer::zone),
    seesItems = 1u << uint32_t(Layer::item),
    seesEffects = 1u << uint32_t(Layer::effect),
};

struct Hit {
    vec3 point{0}, normal{0, 1, 0};
    float distance = 0;
    ObjectRef object;
    Ref<Collider> collider;
    vec2 place{0};  ///< 0..1 across the face that was hit: where on a blackboard a finger points
    explicit operator bool() const { return bool(collider); }
};

/// The nearest hit. A ray doesn't hit a shape in which it starts, and hits triggers only if `triggersToo`.
Hit castRay(vec3 from, vec3 direction, float reach, uint32_t layers = seesStandard, bool triggersToo = false);
/// All hits, nearest first.
std::vector<Hit> castRayThrough(vec3 from, vec3 direction, float reach, uint32_t layers, bool triggersToo = false);
/// True if anything is between two points. `lookThrough` doesn't count.
bool lineBlocked(vec3 from, vec3 to, uint32_t layers = seesStandard, ObjectRef lookThrough = nullptr);
/// Sweeps a sphere along a line, for balls and bullets of any speed. `passes` doesn't stop it.
Hit castSphere(vec3 from, vec3 direction, float radius, float reach, uint32_t layers, bool triggersToo = false,
               ObjectRef passes = nullptr);
std::vector<Ref<Collider>> touchingSphere(vec3 centre, float radius, uint32_t layers, bool triggersToo = true);
std::vector<Ref<Collider>> touchingBox(vec3 centre, vec3 size, const quat& turn, uint32_t layers,
                                       bool triggersToo = true);
/// True if anything solid appeared, vanished or moved within a sphere since the last call, whose time `since` keeps.
/// Things that vanished count wherever they were.
bool hasStirred(vec3 centre, float radius, uint32_t layers, long& since);
void ignoreCollision(Ref<Collider> a, Ref<Collider> b, bool ignore = true);

/// For the frame loop.
namespace physics {
void start();
void step();  ///< takes 0.02 s, then calls `onTouch` and the like
void stop();
struct Load {
    int bodies, awake, colliders, triggers;
};
Load load();
}  // namespace physics
