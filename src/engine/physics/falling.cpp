// Falling bodies, which the physics library simulates. Its world holds only what is near a body that is awake.
#include "engine/base/log.h"
#include "engine/physics/parts.h"

namespace {
constexpr uint32_t solidLayers = seesStandard | seesPeople | seesItems | seesEffects;
/// Physics steps after which a thing leaves the library's world if nothing awake comes near it.
constexpr long longAlone = 50;
/// Fast bodies are swept along their path as balls. Their radius is this share of the body's own.
constexpr float sweptShare = 0.6f;
BodyPart& partOf(const btBroadphaseProxy* proxy) {
    return *static_cast<BodyPart*>(static_cast<btCollisionObject*>(proxy->m_clientObject)->getUserPointer());
}

std::unique_ptr<btCollisionShape> shapeOf(const Form& f, bool falls) {
    switch (f.shape) {
        case Collider::Shape::box:
            return std::make_unique<btBoxShape>(toBullet(f.half));
        case Collider::Shape::sphere:
            return std::make_unique<btSphereShape>(f.half.x);
        case Collider::Shape::capsule:
            return std::make_unique<btCapsuleShape>(f.half.x, 2 * f.half.y);
        case Collider::Shape::cylinder:
            return std::make_unique<btCylinderShape>(btVector3(f.half.x, f.half.y, f.half.x));
        case Collider::Shape::mesh:
            break;
    }
    if (!falls) return std::make_unique<btScaledBvhTriangleMeshShape>(f.triangles->tree.get(), btVector3(1, 1, 1));
    auto hull = std::make_unique<btConvexHullShape>();  // the library can only let convex shapes fall
    for (vec3 p : f.triangles->points) hull->addPoint(toBullet(p), false);
    hull->recalcLocalAabb();
    hull->optimizeConvexHull();
    return hull;
}

/// Rough volume of a shape, to find the centre of mass of a body that has several.
float volumeOf(const Form& f) {
    if (f.shape == Collider::Shape::mesh) return 1;
    if (f.shape == Collider::Shape::box) return 8 * f.half.x * f.half.y * f.half.z;
    return 6.3f * f.half.x * f.half.x * (f.half.y + (f.isRound() ? f.half.x * 0.67f : 0));
}

bool isFinite(vec3 v) { return std::isfinite(v.x + v.y + v.z); }
}  // namespace

struct PhysicsParts::Library {
    struct Filter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
            return PhysicsParts::get().collide(partOf(a), partOf(b));
        }
    };
    /// Reserves memory for 256 contacts, where the library would begin with 4 MB. It grows when a crowd falls.
    static btDefaultCollisionConstructionInfo fewContacts() {
        btDefaultCollisionConstructionInfo info;
        info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 256;
        return info;
    }
    btDefaultCollisionConfiguration configuration{fewContacts()};
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    Filter filter;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    Library() {
        broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
        world.setForceUpdateAllAabbs(false);
        world.setGravity({0, -9.81f, 0});
        world.getSolverInfo().m_numIterations = 16;
        gDeactivationTime = 0.5f;
        // Finds several contact points in each step. With one, a can on its side tumbles from end to end and sinks in.
        configuration.setConvexConvexMultipointIterations();
    }
};

PhysicsParts::PhysicsParts() { restart(); }
PhysicsParts::~PhysicsParts() = default;

void PhysicsParts::restart() {
    while (!inside.empty()) leave(*inside.back());
    library = std::make_unique<Library>();
    strangers.clear();
    goneAt = {};
    steps = bodyNumber = meetings = 0;
}

bool PhysicsParts::collide(const BodyPart& a, const BodyPart& b) const {
    if (!a.falls() && !b.falls()) return false;
    if (a.family && a.family == b.family) return false;
    if (a.layer == Layer::zone || b.layer == Layer::zone) return false;
    if (a.layer == Layer::effect || b.layer == Layer::effect)
        return a.layer == Layer::standard || b.layer == Layer::standard;
    // People pass through each other, standing or fallen; only the fallen lie on top of each other.
    if (a.layer == Layer::ignoreRaycast && b.layer == Layer::ignoreRaycast && !(a.falls() && b.falls())) return false;
    if (!strangers.empty())
        for (ColliderPart* one : a.colliders)
            for (ColliderPart* other : b.colliders)
                if (ignored(*one, *other)) return false;
    return true;
}

void PhysicsParts::wake(BodyPart& body) {
    if (!body.falls()) return;
    if (body.rigid) body.rigid->activate(true);
    if (body.awake) return;
    body.awake = true;
    awake.push_back(&body);
}

void PhysicsParts::wakeAround(const Bounds& bounds) {
    near(bounds.grown(0.05f), solidLayers, [&](ColliderPart& part) {
        if (part.falls() && part.solid()) wake(*part.owner);
    });
}

BodyPart& PhysicsParts::carrier(ColliderPart& part) {
    if (part.owner) return *part.owner;
    if (!part.wall) {
        part.wall = std::make_unique<BodyPart>(part.object, nullptr);
        part.wall->number = bodyNumber++;
        part.wall->colliders = {&part};
        part.wall->layer = part.layer;
    }
    return *part.wall;
}

void PhysicsParts::applySettings(BodyPart& body) {
    if (!body.rigid || !body.falls()) return;
    const Body& b = *body.body;
    btRigidBody& rigid = *body.rigid;
    btVector3 inertia(1, 1, 1);
    float mass = std::max(b.mass, 1e-3f);
    if (rigid.getCollisionShape()->getShapeType() != EMPTY_SHAPE_PROXYTYPE)
        rigid.getCollisionShape()->calculateLocalInertia(mass, inertia);
    else
        inertia *= mass * 0.01f;
    // Limits how unevenly a body turns: the solver can't turn a thin blade of grass a thousand times a second.
    inertia.setMax(btVector3(1, 1, 1) * (inertia[inertia.maxAxis()] * 0.1f));
    rigid.setMassProps(mass, inertia);
    rigid.updateInertiaTensor();
    rigid.setDamping(std::clamp(b.drag, 0.f, 1.f), std::clamp(b.angularDrag, 0.f, 1.f));
    rigid.setFlags(b.gravity ? 0 : BT_DISABLE_WORLD_GRAVITY);
    rigid.setGravity(b.gravity ? library->world.getGravity() : btVector3(0, 0, 0));
}

namespace {
/// A collider of a body, in the body's space.
struct Piece {
    btCollisionShape* shape;
    btTransform at;
    float volume;
    const Form* form;
};

/// Joins the pieces into one shape. `body.frame` becomes their centre of mass.
btCollisionShape* joined(BodyPart& body, const std::vector<Piece>& pieces) {
    body.frame.setIdentity();
    if (pieces.empty()) return body.shapes.emplace_back(new btEmptyShape).get();
    if (pieces.size() == 1) {
        body.frame = pieces[0].at;
        return pieces[0].shape;
    }
    btVector3 middle(0, 0, 0);
    float volume = 0;
    for (const Piece& p : pieces) {
        middle += p.at.getOrigin() * p.volume;
        volume += p.volume;
    }
    body.frame.setOrigin(middle / volume);
    auto* all = new btCompoundShape(true, int(pieces.size()));
    for (const Piece& p : pieces) all->addChildShape(body.frame.inverse() * p.at, p.shape);
    return body.shapes.emplace_back(all).get();
}
}  // namespace

void PhysicsParts::build(BodyPart& body) {
    leave(body);
    body.depth = 0;
    for (const Object* o = &body.object; o; o = o->parent().get()) body.depth++;

    vec3 velocity = body.velocity, spin = body.spin;
    if (body.rigid && body.falls()) {
        velocity = fromBullet(body.rigid->getLinearVelocity());
        spin = fromBullet(body.rigid->getAngularVelocity());
    }
    for (JointPart* joint : body.joints) joint->tie = nullptr;
    body.rigid = nullptr;
    body.shapes.clear();
    body.stale = false;

    vec3 at = body.object.position();
    quat turn = glm::normalize(body.object.rotation());
    btTransform pose(toBullet(turn), toBullet(at)), back = pose.inverse();
    std::vector<Piece> pieces;
    for (ColliderPart* part : body.colliders) {
        part->inOwner = body.object.toLocal(part->mark());
        if (!part->solid()) continue;
        const Form& f = part->form;
        btCollisionShape* shape = body.shapes.emplace_back(shapeOf(f, body.falls())).get();
        pieces.push_back({shape, back * btTransform(toBullet(f.axes), toBullet(f.centre)), volumeOf(f), &f});
    }

    btRigidBody::btRigidBodyConstructionInfo info(0, nullptr, joined(body, pieces));
    info.m_startWorldTransform = pose * body.frame;
    bool ball = pieces.size() == 1 && pieces[0].form->shape == Collider::Shape::sphere;
    info.m_friction = body.family ? 0.8f : body.body ? body.body->friction : 0.7f;
    info.m_restitution = !body.falls() ? 1.f : ball ? 0.6f : body.family ? 0.f : 0.15f;
    // Rolling friction stops balls, bottles and cans after some metres, and ends the spin of what stands on its edge.
    if (body.falls() && !body.family) info.m_rollingFriction = info.m_spinningFriction = ball ? 0.008f : 0.012f;
    body.rigid = std::make_unique<btRigidBody>(info);
    btRigidBody& rigid = *body.rigid;
    rigid.setUserPointer(&body);
    if (!body.falls()) {
        rigid.setCollisionFlags(rigid.getCollisionFlags() | btCollisionObject::CF_KINEMATIC_OBJECT);
        return;
    }
    applySettings(body);
    rigid.setLinearVelocity(toBullet(velocity));
    rigid.setAngularVelocity(toBullet(spin));
    body.velocity = body.spin = vec3(0);
    body.writtenAt = at;
    body.writtenTurn = body.object.rotation();
    if (pieces.size() == 1) {  // sweeps fast bodies along their path, or they would pass through panes
        float thin = pieces[0].form->shape == Collider::Shape::mesh ? 0.05f : pieces[0].form->innerRadius();
        rigid.setCcdMotionThreshold(thin);
        rigid.setCcdSweptSphereRadius(thin * sweptShare);
    }
    if (body.family)
        rigid.setSleepingThresholds(0.5f, 1.2f);
    else
        rigid.setSleepingThresholds(0.15f, 0.6f);
}

btRigidBody* PhysicsParts::rigid(BodyPart& body) {
    sync();
    if (body.stale) build(body);
    return body.rigid.get();
}

/// Puts a body into the library's world, or updates its pose there.
void PhysicsParts::bring(BodyPart& body) {
    bool again = body.lastNear >= steps - 1;
    if (body.lastNear == steps && body.inside && !body.stale) return;
    body.lastNear = steps;
    if (body.stale) build(body);
    btRigidBody& rigid = *body.rigid;
    if (!body.falls() && body.moved) {
        body.moved = false;
        btTransform pose =
            btTransform(toBullet(glm::normalize(body.object.rotation())), toBullet(body.object.position())) *
            body.frame;
        bool leaps = (pose.getOrigin() - rigid.getWorldTransform().getOrigin()).length2() > 1;
        rigid.setWorldTransform(pose);
        if (!body.inside || !again || leaps) rigid.setInterpolationWorldTransform(pose);
        // The library works out its speed, which carries what lies on it.
        if (body.inside && body.pushes()) rigid.activate(true);
        if (body.inside) library->world.updateSingleAabb(&rigid);
    }
    if (!body.inside) {
        body.inside = true;
        inside.push_back(&body);
        library->world.addRigidBody(&rigid);
        body.carried = vec3(0);
        body.lay = body.object.position();
        if (!body.falls()) {
            rigid.setLinearVelocity({0, 0, 0});
            rigid.setAngularVelocity({0, 0, 0});
            rigid.forceActivationState(ISLAND_SLEEPING);
        }
    }
    for (JointPart* joint : body.joints) tie(*joint);
}

void PhysicsParts::leave(BodyPart& body) {
    if (!body.inside) return;
    for (JointPart* joint : body.joints) untie(*joint);
    library->world.removeRigidBody(body.rigid.get());
    body.inside = false;
    std::erase(inside, &body);
}

void PhysicsParts::rest(BodyPart& body) {
    leave(body);
    if (body.awake) std::erase(awake, &body);
    body.awake = false;
}

void PhysicsParts::forget(BodyPart& body) {
    rest(body);
    for (ColliderPart* part : body.colliders)
        if (part->owner == &body) {
            endPairs(*part);
            part->owner = nullptr;
            refresh(*part);
        }
    body.colliders.clear();
    for (JointPart* joint : body.joints) {
        joint->tie = nullptr;
        (joint->ours == &body ? joint->ours : joint->theirs) = nullptr;
    }
    body.joints.clear();
}

void PhysicsParts::untie(JointPart& joint) {
    if (joint.inside) library->world.removeConstraint(joint.tie.get());
    joint.inside = false;
}

namespace {
std::unique_ptr<btTypedConstraint> constraintFor(const JointPart& joint) {
    const Joint& j = joint.joint;
    btRigidBody &a = *joint.ours->rigid, &b = *joint.theirs->rigid;
    vec3 size = joint.ours->object.size();
    // The library expects the axis of a hinge along z, and that of other joints along x.
    vec3 axis = normalized(j.axis);
    if (axis == vec3(0)) axis = vec3(1, 0, 0);
    vec3 side = normalized(glm::cross(std::abs(axis.y) < 0.9f ? vec3(0, 1, 0) : vec3(0, 0, 1), axis));
    glm::mat3 basis = j.kind == Joint::Kind::hinge ? glm::mat3(side, glm::cross(axis, side), axis)
                                                   : glm::mat3(axis, side, glm::cross(axis, side));
    btTransform here = joint.ours->frame.inverse() * btTransform(toBullet(basis), toBullet(j.anchor * size));
    btTransform there = joint.theirs->frame.inverse() *
                        btTransform(toBullet(glm::mat3_cast(joint.turnThere) * basis), toBullet(joint.anchorThere));
    switch (j.kind) {
        case Joint::Kind::fixed:
            return std::make_unique<btFixedConstraint>(a, b, here, there);
        case Joint::Kind::ball: {
            auto ball = std::make_unique<btPoint2PointConstraint>(a, b, here.getOrigin(), there.getOrigin());
            ball->m_setting.m_impulseClamp = j.strength * physicsTime;
            return ball;
        }
        case Joint::Kind::hinge: {
            auto hinge = std::make_unique<btHingeConstraint>(b, a, there, here);
            if (j.from < j.to) hinge->setLimit(glm::radians(-j.to), glm::radians(-j.from), 0.9f, 0.3f, 0.f);
            return hinge;
        }
        case Joint::Kind::limb: {
            auto cone = std::make_unique<btConeTwistConstraint>(b, a, there, here);
            cone->setLimit(glm::radians(j.swing.x), glm::radians(j.swing.y), glm::radians(j.swing.z), 1.f, 0.3f, 1.f);
            return cone;
        }
    }
    return nullptr;
}
}  // namespace

void PhysicsParts::tie(JointPart& joint) {
    if (!joint.ours || !joint.theirs || !joint.joint.runs()) return;
    bring(*joint.ours);  // in every step: a side that code moves may have no shape, and then nothing else updates it
    bring(*joint.theirs);
    if (joint.inside || !joint.ours->inside || !joint.theirs->inside) return;
    if (!joint.tie) {
        joint.tie = constraintFor(joint);
        if (joint.joint.breakForce > 0) joint.tie->setBreakingImpulseThreshold(joint.joint.breakForce * physicsTime);
    }
    library->world.addConstraint(joint.tie.get(), true);
    joint.inside = true;
}

/// During a step, bodies on a moving floor get the speed of the floor. Sleeping ones get it, too: a neighbour may wake
/// them within the step.
void PhysicsParts::takeFloorsSpeed() {
    constexpr float leap = 1;
    for (BodyPart* body : inside) {
        if (!body->rides || !body->falls()) continue;
        if (!(glm::length(body->carried) < leap)) body->carried = vec3(0);  // the floor was teleported
        btRigidBody& rigid = *body->rigid;
        rigid.setLinearVelocity(rigid.getLinearVelocity() + toBullet(body->carried) / physicsTime);
        rigid.setCcdMotionThreshold(0);  // a sweep would hit the floor and walls at their old places
    }
}

/// Takes the floor's speed and movement off again after the step: the parents of these bodies had already moved them
/// along with the floor.
void PhysicsParts::giveBackFloorsSpeed() {
    for (BodyPart* body : inside) {
        if (!body->rides || !body->falls()) continue;
        btRigidBody& rigid = *body->rigid;
        const btVector3 way = toBullet(std::exchange(body->carried, vec3(0)));
        rigid.setCcdMotionThreshold(rigid.getCcdSweptSphereRadius() / sweptShare);
        rigid.setLinearVelocity(rigid.isActive() ? rigid.getLinearVelocity() - way / physicsTime : btVector3(0, 0, 0));
        if (!rigid.isActive()) continue;
        btTransform pose = rigid.getWorldTransform();
        pose.setOrigin(pose.getOrigin() - way);
        rigid.setWorldTransform(pose);
    }
}

void PhysicsParts::simulate() {
    for (size_t i = 0; i < awake.size(); i++) {
        BodyPart& body = *awake[i];
        bring(body);
        vec3 speed = fromBullet(body.rigid->getLinearVelocity()) * physicsTime;
        Bounds room{body.object.position(), body.object.position()};
        bool solid = false;
        for (ColliderPart* part : body.colliders)
            if (part->solid()) room = room.joined(part->bounds), solid = true;
        if (!solid) continue;
        room = room.joined({room.low + speed, room.high + speed}).grown(0.15f);
        near(room, solidLayers, [&](ColliderPart& part) {
            if (!part.solid() || part.owner == &body) return;
            BodyPart& other = carrier(part);
            if (collide(body, other)) bring(other);
        });
    }
    for (BodyPart* body : awake) {
        body->speedBefore = fromBullet(body->rigid->getLinearVelocity());
        if (body->body->torque != vec3(0)) {
            body->rigid->activate(true);
            body->rigid->applyTorqueImpulse(toBullet(body->body->torque * physicsTime));
        }
        btVector3 spin = body->rigid->getAngularVelocity();
        float limit = body->body->spinLimit;
        if (spin.length2() > limit * limit) body->rigid->setAngularVelocity(spin.normalized() * limit);
    }
    takeFloorsSpeed();
    library->world.stepSimulation(physicsTime, 0);
    giveBackFloorsSpeed();
    std::vector<Joint*> broken;
    for (BodyPart* body : awake)
        for (JointPart* joint : body->joints)
            if (joint->tie && !joint->tie->isEnabled()) broken.push_back(&joint->joint);
    for (Joint* joint : broken) joint->connect(nullptr);
    writeBack();
}

void PhysicsParts::writeBack() {
    for (BodyPart* body : awake) body->awake = false;
    moved.clear();
    awake.clear();
    for (size_t i = 0; i < inside.size(); i++) {
        BodyPart* body = inside[i];
        if (body->falls() && body->rigid->isActive()) {
            moved.push_back(body);
            continue;
        }
        if (body->falls()) body->lay = body->object.position();
        if (steps - body->lastNear > longAlone) {
            leave(*body);
            i--;
        }
    }
    // Parents first: moving a parent also moves the bodies below it, which then get their own pose.
    std::sort(moved.begin(), moved.end(), [](BodyPart* a, BodyPart* b) {
        return a->depth != b->depth ? a->depth < b->depth : a->number < b->number;
    });
    std::vector<BodyPart*> lost;
    for (BodyPart* body : moved) {
        btTransform pose = body->rigid->getWorldTransform() * body->frame.inverse();
        vec3 at = fromBullet(pose.getOrigin());
        constexpr float bottom = -100;
        // It was pushed through the ground: put it back where it lay.
        if (at.y < bottom && body->lay.y > bottom && body->joints.empty()) {
            lost.push_back(body);
            continue;
        }
        if (!isFinite(at) || at.y < -2000) {  // it fell out of the world: stop it there
            body->rigid->setLinearVelocity({0, 0, 0});
            body->rigid->setAngularVelocity({0, 0, 0});
            if (!isFinite(at)) {
                logFault(body->object.path() + " was thrown out of the world");
                body->stale = true;
            }
            body->rigid->forceActivationState(ISLAND_SLEEPING);
            continue;
        }
        body->awake = true;
        awake.push_back(body);
        body->object.setPose(at, fromBullet(pose.getRotation()));
        body->writtenAt = body->object.position();
        body->writtenTurn = body->object.rotation();
    }
    for (BodyPart* body : moved) {  // their parents may have moved them since
        body->writtenAt = body->object.position();
        body->writtenTurn = body->object.rotation();
    }
    for (BodyPart* body : lost) {
        body->rigid->setLinearVelocity({0, 0, 0});
        body->rigid->setAngularVelocity({0, 0, 0});
        body->object.setPosition(body->lay + vec3(0, 0.5f, 0));
    }
    sync();
}
