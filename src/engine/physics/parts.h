// The inside of the physics: what stands behind each collider, body and joint.
//
// Two worlds lie side by side. Ours knows every collider, in one tree for each layer: rays, flights and touches are
// answered from it. The library's world, which makes things fall, holds only what lies near something awake; while
// nothing falls it is not asked at all.
#pragma once
#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <btBulletDynamicsCommon.h>

#include "engine/physics/convert.h"
#include "engine/physics/shapes.h"
#include "engine/scene/scene.h"

struct BodyPart;
struct JointPart;
struct PairPart;

/// What components want to hear of touches.
struct Wishes {
    uint32_t layers = 0;
    bool stays = false;  ///< at every step, not only when a touch begins and ends
    explicit Wishes(const Object& object) {
        for (Component* c : object.components())
            if (c && !c->perished()) layers |= c->heard(), stays |= bool(c->steps() & Component::touchStay);
    }
    Wishes() = default;
    bool operator==(const Wishes&) const = default;
    Wishes operator|(const Wishes& other) const {
        Wishes both = *this;
        both.layers |= other.layers, both.stays |= other.stays;
        return both;
    }
};

struct ColliderPart {
    ColliderPart(Collider& c) : collider(c), object(c.object()), layer(object.layer()) {}
    Collider& collider;
    Object& object;
    Layer layer;
    Form form;
    Bounds bounds;  ///< of the form
    vec3 size{1};   ///< of the object, when the form was measured
    std::vector<vec3> points;
    std::vector<uint32_t> corners;
    std::unique_ptr<Triangles> triangles;

    btDbvtNode* leaf = nullptr;  ///< none: it takes no part
    btDbvt* tree = nullptr;
    BodyPart* owner = nullptr;       ///< the body that it belongs to
    std::unique_ptr<BodyPart> wall;  ///< what stands for it in the library's world when no body does
    uint32_t reparented = 0;         ///< the count of `Scene` when its body was looked for
    std::vector<PairPart*> pairs;
    vec3 before{0};      ///< where it was a step ago
    vec3 inOwner{0};     ///< its mark in the space of its body, when the body's shape was built
    long changedAt = 0;  ///< the step after which it moved last
    Wishes wishes;       ///< of the components on its own object
    Wishes hears;        ///< of those on its body, too
    bool waiting = false, changed = false, search = false, started = false, wandered = false;
    bool newMesh = false;
    /// On whose limbs it hangs, if it stops nothing and hears nothing: see `PhysicsParts::followWorn`.
    const Object* wearer = nullptr;
    bool lost = false;  ///< worn, and nobody has asked where it was in the last step

    bool solid() const { return !collider.trigger; }
    bool hearsOf(const ColliderPart& other) const { return hears.layers >> uint32_t(other.layer) & 1; }
    bool moves() const { return owner || wandered || collider.sensor; }
    bool falls() const;
    bool pushes() const;  ///< code that moves it wakes what sleeps in its way
    /// A point that moves whenever the shape moves or turns.
    vec3 mark() const { return form.centre + form.axes * vec3(0.3f, 0.5f, 0.7f); }
};

/// A thing in the library's world: a body, or a wall that has none.
struct BodyPart {
    BodyPart(Object& o, Body* b) : object(o), body(b) {}
    Object& object;
    Body* body;
    long number = 0;
    std::vector<ColliderPart*> colliders;
    std::vector<JointPart*> joints;
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::unique_ptr<btRigidBody> rigid;
    btTransform frame = btTransform::getIdentity();  ///< of the rigid body in the space of the object
    vec3 velocity{0}, spin{0};                       ///< while there is no rigid body
    vec3 speedBefore{0};                             ///< before the last step: with which it met what it met
    vec3 writtenAt{0};                               ///< the pose that we gave the object last
    quat writtenTurn{1, 0, 0, 0};
    vec3 lay{0};               ///< where it came to rest last
    Object* family = nullptr;  ///< limbs of one person don't meet
    bool rides = false;        ///< lies in what moves: its parents take it along, and it feels nothing of that
    vec3 carried{0};           ///< by which they moved it since the last step
    Layer layer = Layer::standard;
    long lastNear = 0;
    Wishes wishes;  ///< of the components on the object
    int depth = 0;
    bool stale = true, moved = true, inside = false, awake = false, mover = false, runs = false;
    bool shrunk = false;  ///< to nothing, in a bag: it keeps still there

    bool falls() const { return body && !body->kinematic && !shrunk && body->runs(); }
    bool pushes() const { return !falls() && (mover || layer != Layer::ignoreRaycast); }
};

inline bool ColliderPart::falls() const { return owner && owner->falls(); }
inline bool ColliderPart::pushes() const { return solid() && !falls() && (!owner || owner->pushes()); }

struct JointPart {
    JointPart(Joint& j) : joint(j) {}
    Joint& joint;
    std::unique_ptr<btTypedConstraint> tie;
    BodyPart *ours = nullptr, *theirs = nullptr;
    vec3 anchorThere{0};
    quat turnThere{1, 0, 0, 0};  ///< how our object is turned in the space of the partner while the joint is at rest
    bool inside = false;
};

/// Two colliders that are near each other.
struct PairPart {
    ColliderPart *a, *b;
    long checked = 0, number = 0;
    bool touching = false, told = false, flown = false;
    bool reports = false, stays = false, pushes = false;
};

struct PhysicsParts {
    static PhysicsParts& get();
    PhysicsParts();
    ~PhysicsParts();

    static ColliderPart*& of(Collider& c) { return c.part_; }
    static BodyPart*& of(Body& b) { return b.part_; }
    static JointPart*& of(Joint& j) { return j.part_; }

    // --- following the scene (follow.cpp)
    void refresh(ColliderPart& part);  ///< soon: before the next question or step
    void refreshBelow(Object& object);
    void withdraw(ColliderPart& part);  ///< it takes no part any more
    void remove(ColliderPart& part);
    void sync(uint32_t layers = ~0u);  ///< people only where they are asked about
    void followWorn();
    void followWorn(const Bounds& asked, uint32_t layers);  ///< what hangs on whoever is near
    const Form& exact(ColliderPart& part);                  ///< of one that takes part: a worn one is placed now
    Form formOf(ColliderPart& part);                        ///< as it stands now, hidden ones too

    // --- falling (falling.cpp)
    void restart();  ///< as if nothing had ever fallen: runs repeat
    void wake(BodyPart& body);
    void rest(BodyPart& body);  ///< out of the library's world, with its speed kept
    void wakeAround(const Bounds& bounds);
    btRigidBody* rigid(BodyPart& body);  ///< built if need be
    void leave(BodyPart& body);
    void untie(JointPart& joint);
    void forget(BodyPart& body);
    void applySettings(BodyPart& body);
    void simulate();
    bool collide(const BodyPart& a, const BodyPart& b) const;

    // --- touches (touches.cpp)
    void findTouches();
    void deliver();
    void endPairs(ColliderPart& part);
    bool ignored(const ColliderPart& a, const ColliderPart& b) const;

    /// Everything in some layers whose bounds meet these; of the others only those that listen.
    template <class F>
    void near(const Bounds& bounds, uint32_t layers, F&& body, uint32_t listeners = 0) {
        for (size_t i = 0; i < trees.size(); i++)
            if ((layers | (i < layerCount ? 0 : listeners)) >> i % layerCount & 1 && trees[i].m_root)
                walk(trees[i].m_root, bounds, body);
    }
    static void countTriggers(const btDbvtNode* node, int& count) {
        if (node->isleaf()) {
            count += !static_cast<ColliderPart*>(node->data)->solid();
            return;
        }
        countTriggers(node->childs[0], count);
        countTriggers(node->childs[1], count);
    }
    static Bounds boundsOf(const btDbvtNode& n) { return {fromBullet(n.volume.Mins()), fromBullet(n.volume.Maxs())}; }

    static constexpr size_t layerCount = size_t(Layer::count);
    /// One for each layer, and one more for those of it that listen to more than zones: whoever walks past thousands of
    /// seats and walls, and doesn't listen either, never looks at them.
    std::array<btDbvt, 2 * layerCount> trees;
    std::array<long, layerCount> goneAt{};  ///< the step after which something solid left a layer last
    std::vector<ColliderPart*> waiting;     ///< to be measured again
    std::vector<ColliderPart*> changed;     ///< since the last step
    std::vector<ColliderPart*> lookedAt;    ///< in this one
    std::vector<ColliderPart*> worn;
    std::vector<BodyPart*> awake, inside;
    std::vector<BodyPart*> moved;  ///< in the last step
    std::vector<PairPart*> staying;
    std::vector<std::pair<Ref<Collider>, Ref<Collider>>> strangers;  ///< told to ignore each other
    long steps = 0, bodyNumber = 0, meetings = 0;
    int bodies = 0, colliders = 0;

private:
    template <class F>
    static void walk(const btDbvtNode* node, const Bounds& bounds, F& body) {
        if (!boundsOf(*node).meets(bounds)) return;
        if (node->isleaf()) return body(*static_cast<ColliderPart*>(node->data));
        walk(node->childs[0], bounds, body);
        walk(node->childs[1], bounds, body);
    }
    void follow(Object& object);
    Form measure(ColliderPart& part);
    void place(ColliderPart& part);
    bool giveRoom(ColliderPart& part, const Bounds& bounds);
    void setWearer(ColliderPart& part, const Object* wearer);
    void settle(ColliderPart& part);
    void change(ColliderPart& part);
    void bodyMoved(BodyPart& body);
    void build(BodyPart& body);
    void bring(BodyPart& body);
    void tie(JointPart& joint);
    BodyPart& carrier(ColliderPart& part);
    void takeFloorsSpeed();
    void giveBackFloorsSpeed();
    void writeBack();

    void searchPairs(ColliderPart& part);
    void flight(ColliderPart& part);
    void test(PairPart& pair);
    void drop(PairPart& pair);
    PairPart* pairOf(ColliderPart& a, ColliderPart& b);
    bool judge(PairPart& pair) const;
    PairPart* makePair(ColliderPart& a, ColliderPart& b);
    vec3 speedOf(const ColliderPart& part) const;

    enum class What : uint8_t { begins, stays, ends };
    struct News {
        What what;
        long number;
        Ref<Collider> a, b;
        ObjectRef objectA, objectB;
        std::array<ObjectRef, 2> hearsA, hearsB;  ///< the objects themselves, and their bodies
        vec3 point{0}, normal{0};
        float speed = 0;
        bool trigger = false;
        Layer layerA = Layer::standard, layerB = Layer::standard;
    };
    void report(What what, PairPart& pair, const Gap& gap = {});
    void tell(const News& news, bool first);
    std::vector<News> news, telling;

    struct Library;  ///< the world in which things fall
    std::unique_ptr<Library> library;
};
