// The inner side of physics: the data behind each collider, body and joint.
//
// There are two worlds. Ours holds every collider, in search trees for each layer, and answers rays, sweeps and
// touches. The physics library's world lets things fall. It holds only what is near a body that is awake, and doesn't
// run while nothing falls.
#pragma once
#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <btBulletDynamicsCommon.h>

#include "engine/physics/convert.h"
#include "engine/physics/shapes.h"
#include "engine/scene/scene.h"

struct BodyPart;
struct JointPart;
struct PairPart;

/// Which touches the components of an object want to hear of.
struct Wishes {
    uint32_t layers = 0;
    bool stays = false;  ///< in every step, not only when a touch begins and ends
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
    Bounds bounds;  ///< the box round `form`
    vec3 size{1};   ///< size of the object when the form was measured
    std::vector<vec3> points;
    std::vector<uint32_t> corners;
    std::unique_ptr<Triangles> triangles;

    btDbvtNode* leaf = nullptr;  ///< null while the collider takes no part, for example when it is switched off
    btDbvt* tree = nullptr;
    BodyPart* owner = nullptr;       ///< the body that it belongs to
    std::unique_ptr<BodyPart> wall;  ///< stands for the collider in the library's world if it belongs to no body
    uint32_t reparented = 0;         ///< value of `Scene::reparented` when its body was looked up
    std::vector<PairPart*> pairs;
    vec3 before{0};      ///< its centre one step ago
    vec3 inOwner{0};     ///< its `mark` in the space of its body, when the body's shape was built
    long changedAt = 0;  ///< number of the step in which it moved last
    Wishes wishes;       ///< what the components on its own object want to hear of
    Wishes hears;        ///< of the components on its own object and on its body
    bool waiting = false, changed = false, search = false, started = false, wandered = false;
    bool newMesh = false;
    /// The person who wears or holds it, if it is neither solid nor listens: see `PhysicsParts::followWorn`.
    const Object* wearer = nullptr;
    bool lost = false;  ///< worn, and its place in the last step is unknown because nobody asked for it

    bool solid() const { return !collider.trigger; }
    bool hearsOf(const ColliderPart& other) const { return hears.layers >> uint32_t(other.layer) & 1; }
    bool moves() const { return owner || wandered || collider.sensor; }
    bool falls() const;
    bool pushes() const;  ///< true if it wakes the sleeping bodies that it is moved against
    /// A point that moves whenever the shape moves or turns.
    vec3 mark() const { return form.centre + form.axes * vec3(0.3f, 0.5f, 0.7f); }
};

/// A body in the library's world, or a wall that has no `Body`.
struct BodyPart {
    BodyPart(Object& o, Body* b) : object(o), body(b) {}
    Object& object;
    Body* body;
    long number = 0;
    std::vector<ColliderPart*> colliders;
    std::vector<JointPart*> joints;
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::unique_ptr<btRigidBody> rigid;
    btTransform frame = btTransform::getIdentity();  ///< pose of the rigid body in the space of the object
    vec3 velocity{0}, spin{0};                       ///< kept here while there is no rigid body
    vec3 speedBefore{0};                             ///< velocity before the last step, with which it hit things
    vec3 writtenAt{0};                               ///< the pose that physics gave the object last
    quat writtenTurn{1, 0, 0, 0};
    vec3 lay{0};               ///< where it came to rest last
    Object* family = nullptr;  ///< the person whose limb it is; limbs of one person don't collide
    bool rides = false;        ///< lies in a vehicle, whose movement carries it along but gives it no speed of its own
    vec3 carried{0};           ///< how far its parents moved it since the last step
    Layer layer = Layer::standard;
    long lastNear = 0;
    Wishes wishes;  ///< what the components on the object want to hear of
    int depth = 0;
    bool stale = true, moved = true, inside = false, awake = false, mover = false, runs = false;
    bool shrunk = false;  ///< its object has size 0, as in a bag: it doesn't fall there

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
    quat turnThere{1, 0, 0, 0};  ///< rotation of our object in the partner's space while the joint is at rest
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
    void refresh(ColliderPart& part);  ///< measures it again before the next query or step
    void refreshBelow(Object& object);
    void withdraw(ColliderPart& part);  ///< takes it out of the search trees
    void remove(ColliderPart& part);
    void sync(uint32_t layers = ~0u);  ///< updates the trees; people only if `layers` includes them
    void followWorn();
    void followWorn(const Bounds& asked, uint32_t layers);  ///< updates what people near `asked` wear or hold
    const Form& exact(ColliderPart& part);                  ///< of a collider in a tree; a worn one is placed first
    Form formOf(ColliderPart& part);                        ///< the current form, also while it is switched off

    // --- falling (falling.cpp)
    void restart();  ///< forgets everything that fell before, so that runs repeat
    void wake(BodyPart& body);
    void rest(BodyPart& body);  ///< takes it out of the library's world; it keeps its speed
    void wakeAround(const Bounds& bounds);
    btRigidBody* rigid(BodyPart& body);  ///< builds it if need be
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

    /// Calls `body` for every collider in `layers` whose box meets `bounds`. In the layers `listeners` it only finds
    /// colliders that listen for touches.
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
    /// Two for each layer. The second holds the colliders that listen to more than zones, so that a search for
    /// listeners never looks at thousands of seats and walls.
    std::array<btDbvt, 2 * layerCount> trees;
    std::array<long, layerCount> goneAt{};  ///< for each layer, the step in which a solid collider left it last
    std::vector<ColliderPart*> waiting;     ///< colliders to be measured again
    std::vector<ColliderPart*> changed;     ///< colliders that changed since the last step
    std::vector<ColliderPart*> lookedAt;    ///< changed colliders that are handled in this step
    std::vector<ColliderPart*> worn;
    std::vector<BodyPart*> awake, inside;
    std::vector<BodyPart*> moved;  ///< bodies that moved in the last step
    std::vector<PairPart*> staying;
    std::vector<std::pair<Ref<Collider>, Ref<Collider>>> strangers;  ///< pairs of colliders that ignore each other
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
        std::array<ObjectRef, 2> hearsA, hearsB;  ///< who is told: the collider's object, and its body
        vec3 point{0}, normal{0};
        float speed = 0;
        bool trigger = false;
        Layer layerA = Layer::standard, layerB = Layer::standard;
    };
    void report(What what, PairPart& pair, const Gap& gap = {});
    void tell(const News& news, bool first);
    std::vector<News> news, telling;

    struct Library;  ///< the physics library's world, in which things fall
    std::unique_ptr<Library> library;
};
