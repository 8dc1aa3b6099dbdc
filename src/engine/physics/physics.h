// Solid things, things that let others through, rays, and bodies that fall.
//
// | layer         | holds                                             | seen by                          |
// | standard      | ground, walls, doors, furniture that blocks sight | sight lines, ground, camera rays |
// | ignoreRaycast | people, held things                               | aim rays, hits                   |
// | zone          | area volumes                                      | one sensor per person            |
// | item          | loose things, seats, machines                     | the player's pick-up sensor      |
// | effect        | shards, sand, flashes                             | nothing                          |
//
// What is thrown or shot lies on `item` and meets heads and hands. A trigger on `standard` is a house or a door, and
// one on `zone` an area: both meet only the one collider of a person that is a sensor.
#pragma once
#include <functional>
#include <optional>

#include "engine/scene/object.h"

// The inner side of things stays out of this header.
struct PhysicsParts;
struct ColliderPart;
struct BodyPart;
struct JointPart;

/// A shape that touches others. Several on one object are allowed. Solid ones stop bodies and rays; triggers only tell
/// who is inside. A trigger meets triggers too, and things moved by code meet walls.
///     "Collider": {"box": [1, 2, 0.1], "at": [0, 1, 0], "trigger": true}
///     "Collider": [{"capsule": [0.2, 1.5]}, {"sphere": 0.3, "at": [0, 1.6, 0], "sensor": true}]
class Collider final : public Component {
public:
    enum class Shape : uint8_t { box, sphere, capsule, cylinder, mesh };
    Shape shape = Shape::box;
    vec3 centre{0};
    vec3 size{1};  ///< of a box; a sphere has radius size.x, a capsule or cylinder radius size.x and height size.y
    quat turn{1, 0, 0, 0};  ///< of the shape within its object; capsules and cylinders stand along y
    bool trigger = false;
    /// People have many colliders; exactly one of them meets zones, doors, houses and traffic.
    bool sensor = false;

    void setShape(Shape shape, vec3 size, vec3 centre = vec3(0));
    /// Triangles that the object's own mesh has; `shape` becomes `mesh`.
    void setMesh(std::vector<vec3> points, std::vector<uint32_t> corners);
    const std::vector<vec3>& meshPoints() const;
    const std::vector<uint32_t>& meshCorners() const;
    void setTrigger(bool trigger);
    /// Asks the shape itself, not its bounding box.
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

/// Makes an object with colliders a thing that moves: by forces, or (kinematic) by code.
class Body final : public Component {
public:
    float mass = 1;  ///< kg; impulses are absolute, so loose things weigh 1 and those of the effect layer 0.1
    bool kinematic = false, gravity = true;
    float drag = 0, angularDrag = 0.05f;
    float friction = 0.7f;  ///< near 0 slides down any slope
    float spinLimit = 7;    ///< radians a second
    vec3 torque{0};         ///< newton metres that turn it all the time: knives and stars that fly

    void setKinematic(bool kinematic);
    void setGravity(bool on);
    vec3 velocity() const;
    void setVelocity(vec3 velocity);
    vec3 spin() const;  ///< radians a second
    void setSpin(vec3 spin);
    /// Newton seconds: what a thing of 1 kg gains in metres a second.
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

/// Ties this body to another. Without a partner it does nothing.
class Joint final : public Component {
public:
    enum class Kind : uint8_t { fixed, hinge, ball, limb };
    Kind kind = Kind::fixed;
    Ref<Body> partner;
    vec3 anchor{0}, axis{1, 0, 0};  ///< in this object's space
    float from = 0, to = 0;         ///< degrees a hinge may turn; both 0 is free
    vec3 swing{30, 30, 10};         ///< degrees of a limb: two ways to swing, and twist
    float breakForce = 0;           ///< 0 never breaks
    float strength = 850;           ///< newtons of a ball: an arm that lifts a person, and flings nobody about
    /// How this object is turned in the space of its partner when the joint is at rest; none: as it is when connected.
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

/// A capsule that is moved by code, climbs steps, slides along walls and stands on floors, moving ones too. For the
/// player and for vehicles only: everybody else follows the navigation mesh, which costs a tenth.
class Mover final : public Component {
public:
    float radius = 0.25f, height = 1.6f, stepHeight = 0.35f, steepest = 50;
    vec3 centre{0, 0.8f, 0};

    /// Moves by at most this much and returns what was possible. Call it every frame, with a pull downwards: what the
    /// floor did meanwhile is made up for first.
    vec3 move(vec3 by);
    /// Sits or lies here, inside of a chair or a bed. The next moves lead to the nearest free place beside it.
    void rest() { rests_ = true, grounded_ = false; }
    /// Water carries it here: it climbs out as from a floor.
    void swim() { grounded_ = true; }
    bool grounded() const { return grounded_; }
    ObjectRef ground() const { return ground_; }  ///< what it stands on
    bool hitSide() const { return hitSide_; }
    bool hitHead() const { return hitHead_; }
    /// Is there room for a capsule of this height here, or a hand's breadth beside it?
    bool fits(float height) const;
    void read(const Data& data) override;

private:
    friend struct PhysicsParts;
    bool grounded_ = false, hitSide_ = false, hitHead_ = false, rests_ = false;
    ObjectRef ground_;
    vec3 foothold_{0}, footholdThen_{0};  ///< the same point of the floor: in its own space, and in the world
    float groundYaw_ = 0;
    vec3 leaves_{0};  ///< the rest of the way out of a seat
};

/// Which layers a test sees.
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
    vec2 place{0};  ///< 0..1 across the face of a box that was hit: where on a blackboard a finger points
    explicit operator bool() const { return bool(collider); }
};

/// Nearest hit; nothing for a ray that starts inside a shape. Triggers are seen only when asked for.
Hit castRay(vec3 from, vec3 direction, float reach, uint32_t layers = seesStandard, bool triggersToo = false);
/// All hits, nearest first.
std::vector<Hit> castRayThrough(vec3 from, vec3 direction, float reach, uint32_t layers, bool triggersToo = false);
/// Anything between two points? The object named is looked through.
bool lineBlocked(vec3 from, vec3 to, uint32_t layers = seesStandard, ObjectRef lookThrough = nullptr);
/// A sphere that flies: for balls and bullets, however fast they are. It passes the object named.
Hit castSphere(vec3 from, vec3 direction, float radius, float reach, uint32_t layers, bool triggersToo = false,
               ObjectRef passes = nullptr);
std::vector<Ref<Collider>> touchingSphere(vec3 centre, float radius, uint32_t layers, bool triggersToo = true);
std::vector<Ref<Collider>> touchingBox(vec3 centre, vec3 size, const quat& turn, uint32_t layers,
                                       bool triggersToo = true);
/// Has anything solid come, gone or moved in a sphere since the last time? `since` keeps when that was. What went may
/// have been elsewhere.
bool hasStirred(vec3 centre, float radius, uint32_t layers, long& since);
void ignoreCollision(Ref<Collider> a, Ref<Collider> b, bool ignore = true);

/// For the frame loop.
namespace physics {
void start();
void step();  ///< 0.02 s, followed by the contact messages
void stop();
struct Load {
    int bodies, awake, colliders, triggers;
};
Load load();
}  // namespace physics
