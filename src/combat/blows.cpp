#include "combat/blows.h"

#include <optional>

#include "character/everybody.h"
#include "character/reaching.h"
#include "character/walking.h"
#include "combat/blades.h"
#include "combat/blood.h"
#include "combat/bodies.h"
#include "combat/bombs.h"
#include "combat/contact.h"
#include "combat/dying.h"
#include "combat/harm.h"
#include "combat/police.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "social/company.h"
#include "social/conversations.h"
#include "world/animals/animals.h"
#include "world/glass.h"
#include "world/rides/riding.h"
#include "world/rides/traffic.h"

namespace {
/// A movement that can hit people, with its force. Other people hit softer than the player.
struct Stroke {
    const char* movement;
    bool byFoot;
    float push, damage, ofOthers;
};
constexpr Stroke strokes[] = {
    {"Kick", true, 16, 3, 10},     {"Kick2", true, 30, 100, 10},  {"Swing", false, 13, 80, 50},
    {"Swing2", false, 13, 80, 50}, {"Swing3", false, 15, 70, 50}, {"DoubleSword", false, 13, 80, 50},
    {"Claw", false, 13, 50, 50},   {"kama", false, 13, 80, 50},   {"HitterHitting", false, 13, 80, 50}};

/// The line that hits: shin and foot, or the weapon from the hand to its tip.
Edge edgeOf(const Character& who, const Stroke& stroke) {
    const float size = sizeOf(who);
    if (stroke.byFoot) {
        const vec3 knee = who.anim->bone(Bone::rightLeg)->position(),
                   foot = who.anim->bone(Bone::rightFoot)->position();
        return {knee, foot + (foot - knee) * 0.3f, 0.14f * size};
    }
    const vec3 hand = who.playerRightHand->position();
    if (!who.holdItem) return {hand, hand, 0.14f * size};
    float length = 0.4f, thick = 0.1f;
    vec3 along = who.holdItem->forward();
    if (Ref<Collider> shape = who.holdItem->get<Collider>()) {
        constexpr float inPalm = 0.15f;  // things farther from the hand hang from it, such as a chair held by its back
        if (glm::distance(who.holdItem->position(), hand) > inPalm * size) {
            const bool isLong = shape->shape == Collider::Shape::capsule || shape->shape == Collider::Shape::cylinder;
            along = -who.holdItem->up(), thick = 0.2f;
            length = isLong ? shape->size.y : std::max({shape->size.x, shape->size.y, shape->size.z});
        } else {
            length = (shape->centre.z + shape->size.z / 2) * who.holdItem->localSize().z;
        }
    }
    return {hand, hand + along * (length * size), thick * size};
}

/// Moves the attacker closer to a person in front if the weapon or the legs are short.
void stepUp(Character& who, const Edge& edge) {
    constexpr float arm = 0.52f, farthest = 1.5f, pace = 2;
    const float size = sizeOf(who), length = glm::distance(edge.from, edge.to);
    const float reach =
        arm * size + (edge.thick < 0.15f * size ? length : length / 2);  // hanging things reach half as far
    const vec3 here = who.object().position();
    vec3 nearest(0);
    float away = farthest * size;
    for (const Character& other : everybody()) {
        const vec3 way = other.object().position() - here;
        const float far = glm::length(vec3(way.x, 0, way.z));
        if (&other == &who || far >= away || std::abs(way.y) > size ||
            glm::dot(way, who.object().forward()) < 0.8f * far || isWallBetween(who, other))
            continue;
        nearest = way, away = far;
    }
    if (nearest == vec3(0) || away <= reach) return;
    const float step = std::min(pace * size * frameTime, away - reach);
    who.object().setPosition(nav::walkStraight(here, here + nearest * (step / away)));
}

bool isProp(const Collider& thing) {
    Ref<Body> body = thing.object().get<Body>();
    return body && !body->kinematic && thing.object().layer() == Layer::item;
}

/// Lowers the line of a blow at a person who crawls, crouches, sits or lies.
Edge aimedAt(const Character& other, Edge edge) {
    if (!other.playerHead) return edge;
    const float over = std::min(edge.from.y, edge.to.y) - other.playerHead->position().y;
    if (over <= 0) return edge;
    const float toChest = over + (other.isNoRagDoll ? 0.25f * sizeOf(other) : 0);
    edge.from.y -= toChest;
    edge.to.y -= toChest;
    return edge;
}

/// Bends an attacker down to a victim on the ground, and up again afterwards.
class Stoop final : public Component {
public:
    Ref<Character> to;
    void onPose() override {
        constexpr float changes = 5, deep = 0.38f;
        Character& who = *object().get<Character>();
        low_ = moveTowards(low_, to ? 1 : 0, changes * frameTime);
        if (to) at_ = chestOf(*to);
        if (low_ <= 0 || !who.anim || !who.isNoRagDoll) return object().remove(this);
        const vec3 feet[] = {who.anim->limb(Limb::leftFoot), who.anim->limb(Limb::rightFoot)};
        who.anim->moveBody(who.anim->bodyCentre() - vec3(0, deep * sizeOf(who) * low_, 0));
        who.anim->reach(Limb::leftFoot, feet[0]);
        who.anim->reach(Limb::rightFoot, feet[1]);
        who.anim->lookAt(at_, {.all = low_, .body = 1, .head = 0.3f, .eyes = 0.3f, .clamp = 1});
    }

private:
    vec3 at_{0};
    float low_ = 0;
};

/// The nearest person on the ground in front of the attacker.
Ref<Character> lyingBefore(const Character& who) {
    float near = 1.7f * sizeOf(who);
    Ref<Character> nearest;
    for (const Ref<Character>& other : Main::chcc) {
        if (!other || other == &who || other->isExit || other->isGone || !other->playerTorso) continue;
        const vec3 way = flat(chestOf(*other) - who.object().position());
        const float away = glm::length(way);
        if (away < near && glm::dot(way, who.object().forward()) > 0.3f * away) near = away, nearest = other;
    }
    return nearest && !nearest->isNoRagDoll ? nearest : nullptr;
}

/// Bends the attacker down for as long as this lives, however the blow ends.
struct BentDown {
    Ref<Stoop> stoop;
    BentDown(Character& who, const Ref<Character>& lying) {
        if (!lying) return;
        stoop = who.object().getOrAdd<Stoop>();
        stoop->to = lying;
    }
    BentDown(const BentDown&) = delete;
    ~BentDown() {
        if (stoop) stoop->to = nullptr;
    }
};

/// Moves the line of a kick to the middle: a leg swings out to the side, but is meant for a person straight ahead.
Edge straightAhead(const Character& who, Edge edge) {
    const vec3 aside = who.object().right();
    const vec3 back = aside * glm::dot(who.object().position() - edge.to, aside);
    edge.from += back;
    edge.to += back;
    return edge;
}

/// All colliders that the blade touches, starting from its tip.
std::vector<Ref<Collider>> touchedBy(const Edge& edge) {
    std::vector<Ref<Collider>> all;
    for (float along : {1.f, 0.65f, 0.3f})
        for (Ref<Collider>& thing : touchingSphere(edge.from + (edge.to - edge.from) * along, edge.thick + 0.1f,
                                                   seesItems | seesStandard | seesPeople, false))
            all.push_back(std::move(thing));
    return all;
}

/// The player hits a thing: cars are dented, and loose things fly away. False if nothing was hit.
bool strikeThing(Character& who, const Stroke& stroke, const Edge& edge) {
    const vec3 ahead = who.object().forward();
    for (const Ref<Collider>& thing : touchedBy(edge)) {
        if (!thing) continue;
        if (Ref<Goat> goat = thing->object().get<Goat>()) {
            if (!stroke.byFoot && !who.holdItem) return false;
            goat->getDamage(stroke.byFoot && stroke.damage < 50 ? 5.f : 10.f, edge.to);
            return true;
        }
        if (Ref<Car> car = thing->object().getAbove<Car>()) {
            if (!stroke.byFoot && !who.holdItem) return false;
            car->fire(ahead, stroke.byFoot && stroke.damage > 50 ? 20.f : 5.f);
            return true;
        }
        if (Ref<Soldier> soldier = thing->object().get<Soldier>()) {
            soldier->getDamage2(edge.to);
            return true;
        }
        if (isPane(thing->object())) {
            if (!stroke.byFoot && !who.holdItem) return false;
            breakPane(thing->object(), edge.to);
            who.setNowSwing();
            return true;
        }
        if (!isProp(*thing) || thing->object().parent()) continue;
        thing->object().get<Body>()->push(ahead * 5.f + vec3(0, 5, 0));
        makeDangerous(who, thing->object());
        arm(thing->object());
        return true;
    }
    return false;
}

/// Marks the player's attack while this lives, so that both feet stay roughly in place.
struct Attack {
    Ref<Main> main;
    explicit Attack(const Ref<Main>& main) : main(main) { main->inAttack = true; }
    Attack(const Attack&) = delete;
    ~Attack() {
        if (main) main->inAttack = false;
    }
};

bool swingsToy(const Character& who) {
    const Blade* blade = bladeNamed(who.holdItem);
    return isPlayer(who) && blade && blade->is(Blade::toy);
}

Harm harmOf(const Character& who, const Stroke& stroke, const Character& other, const Contact& contact) {
    Harm harm{.by = who.no, .along = who.object().forward(), .push = stroke.push, .damage = stroke.damage};
    harm.part = contact.part;
    harm.at = contact.at;
    if (!isPlayer(who)) {
        harm.damage = stroke.ofOthers;
        harm.push = 13;
    } else if (stroke.byFoot) {
        if (who.clubNo == karateClub) {
            harm.damage *= harm.damage < 50 ? 2 : 1.5f;
            harm.push *= 1.25f;
        }
        // An ordinary kick only pushes people.
        if (stroke.damage < 50 && other.type < zombie && who.main->caniOS()) {
            harm.damage = 0;
            harm.push = 13;
        }
    } else if (swingsToy(who)) {
        harm.push = 5;
        harm.damage = 3;
    }
    return harm;
}

/// A toy weapon hurts zombies and people on the ground like a real one.
const HarmKind& kindOf(const Character& who, const Character& other) {
    return swingsToy(who) && !other.zomFlag && !isLimp(other) ? harm::toy : harm::blow;
}

Routine<> strike(Character& who, const Stroke& stroke) {
    std::optional<Attack> attack;
    if (isPlayer(who)) attack.emplace(who.main);
    bool& first = isPlayer(who) ? who.main->FirstAttack : who.firstAttack;
    first = true;
    std::vector<int> struck;
    bool knocked = false;
    // The previous movement counts until it has faded out.
    for (int i = 0; i < 20 && who.anim && !who.anim->playing(stroke.movement); i++) co_await nextFrame();
    const BentDown bent(who, stroke.byFoot || !who.holdItem ? nullptr : lyingBefore(who));
    float time = 0;  // since the blow began; the legs may walk or stand in the meantime
    for (; who.anim && who.anim->playing(stroke.movement) && !who.isDead && who.playerRightHand; time += frameTime) {
        if (time < 0.4f && (stroke.byFoot ? sizeOf(who) < 1 : bool(who.holdItem))) stepUp(who, edgeOf(who, stroke));
        // At the very beginning and end a swing hurts nobody.
        if (time > 0.15f && time < 0.9f) {
            Edge edge = edgeOf(who, stroke);
            edge.thick *= 1 + 0.8f * time;
            for (const Ref<Character>& other : Main::chcc) {
                if (!other || other == &who || other->isExit || isCarried(*other, who) ||
                    std::find(struck.begin(), struck.end(), other->no) != struck.end() ||
                    glm::distance(other->object().position(), who.object().position()) > 3 * std::max(1.f, who.titan))
                    continue;
                Contact contact = meets(aimedAt(*other, edge), *other);
                if (!contact && stroke.byFoot) contact = meets(aimedAt(*other, straightAhead(who, edge)), *other);
                if (!contact || isWallBetween(who, *other)) continue;
                struck.push_back(other->no);
                if (stroke.byFoot && activityOf(*other) == st::toKarateClub) {  // karate club members are used to it
                    other->LookAtNow(who.no);
                    other->start(takeInGoodPart(*other));
                    continue;
                }
                if (isPlayer(who)) stainPlayer();
                takeHarm(*other, kindOf(who, *other), harmOf(who, stroke, *other, contact));
                first = false;
                if (!isPlayer(who)) co_return;
            }
            if (!knocked && isPlayer(who)) knocked = strikeThing(who, stroke, edge);
        }
        co_await nextFrame();
    }
    first = false;
}

void begin(Character& who, const char* movement) {
    if (!who.anim) return;
    who.anim->trigger(movement);
    for (const Stroke& stroke : strokes)
        if (stroke.movement == std::string_view(movement)) who.start(strike(who, stroke));
}

/// Makes a flying thing hurt people until it is slow or somebody takes it.
class Flying final : public Component {
public:
    int owner = -1;
    void onFrame() override {
        const Ref<Body> body = object().get<Body>();
        if (!body || body->kinematic || glm::length(body->velocity()) <= harmless) object().remove(this);
    }
    void onTouch(const Touch& touch) override {
        if (touch.speed <= harmless || !touch.otherObject) return;
        if (isPane(*touch.otherObject) && !Character::isFoods(object()))
            return breakPane(*touch.otherObject, touch.point);
        Ref<Character> who = touch.otherObject->getAbove<Character>();
        if (!who || who->no == owner || !who->isNoRagDoll) return;
        const bool isHeavy = object().name() == "Rock";
        Ref<Body> body = object().get<Body>();
        takeHarm(*who, harm::blast,
                 {.by = owner,
                  .at = touch.point,
                  .along = body ? normalized(body->velocity()) : vec3(0),
                  .push = 15,
                  .damage = isHeavy ? 50.f : 5.f});
    }

private:
    static constexpr float harmless = 4;  // metres a second below which it is harmless
};

/// Makes a vehicle hit people only once while they stay in its way.
class Bumper final : public Component {
public:
    std::vector<int> touches;
};

bool isInWay(const Object& vehicle, const Collider& body, const Character& who) {
    constexpr float thick = 0.3f;
    const vec3 at = vehicle.toLocal(who.object().position()) - body.centre, half = body.size * 0.5f;
    return std::abs(at.x) < half.x + thick && std::abs(at.z) < half.z + thick && at.y < half.y &&
           at.y + 1.6f * sizeOf(who) > -half.y;
}
/// Hurts people who stand as high as the helicopter's rotor.
void cutWithRotor(const Character& pilot) {
    constexpr float reach = 3.5f, thick = 0.3f;
    const vec3 hub = pilot.BikeZenrin->position();
    for (Character& who : everybody()) {
        const vec3 feet = who.object().position();
        if (&who == &pilot || who.ridesWith == pilot.no || flatDistance(feet, hub) > reach || hub.y < feet.y - thick ||
            hub.y > feet.y + 1.6f * sizeOf(who) + thick)
            continue;
        takeHarm(who, harm::blow,
                 {.by = pilot.no,
                  .at = {feet.x, hub.y, feet.z},
                  .along = pilot.Mobile->forward(),
                  .push = 50,
                  .damage = 50});
    }
}

/// Lets the driver's followers jump aside, since they know that the vehicle starts. True if the follower is safe.
bool jumpAside(Character& who, const Character& driver, const Collider& body) {
    if (!comesAlong(who, driver)) return false;
    constexpr float room = 0.9f, fastest = 7;
    const Object& vehicle = *driver.Mobile;
    const vec3 here = who.object().position(), at = vehicle.toLocal(here) - body.centre, half = body.size * 0.5f;
    const vec3 over = half + vec3(room) - glm::abs(at);
    if (over.x <= 0 || over.z <= 0 || at.y > half.y) return true;
    const float side = std::copysign(1.f, at.x);
    vec3 away = vehicle.right() * side * over.x;
    if (flatDistance(nav::walkStraight(here, here + away), here + away) > 0.1f)  // a wall
        away = vehicle.right() * -side * (half.x + room + std::abs(at.x));
    const vec3 place = nav::walkStraight(here, here + away);
    who.object().setPosition(moveTowards(here, place, std::max(fastest, 2 * driver.speed) * frameTime));
    setPace(who, 3);
    return true;
}
}  // namespace

void trample(Character& giant) {
    const float pace = giant.anim ? giant.anim->value("speed") : 0;
    const bool minds = giant.isGoal && !isSteered(giant);  // only steps back from people who come near
    if (pace <= (isPlayer(giant) ? 0.5f : 0.7f) || giant.isMobile || minds) return;
    const vec3 foot = giant.anim->bone(Bone::rightFoot)->position();
    for (Character& who : everybody())
        if (who.titan <= 1 && who.no != giant.isDakko && who.state != st::gotoCapture &&
            glm::distance(who.object().position() + vec3(0, 0.8f, 0), foot) < 0.14f * giant.titan + 0.4f)
            takeHarm(who, harm::blow,
                     {.by = giant.no, .at = foot, .along = giant.object().forward(), .push = 10, .damage = 30});
}

void runOver(Character& driver) {
    const Ref<Collider> body = driver.Mobile ? driver.Mobile->get<Collider>() : nullptr;
    if (!body || isOneOf(driver.mobileNo, {int(vehicle::bicycle), int(vehicle::boat)}) || !driver.main->caniOS())
        return;
    if (driver.mobileNo == vehicle::helicopter && driver.BikeZenrin) cutWithRotor(driver);
    const Ref<Bumper> bumper = driver.Mobile->getOrAdd<Bumper>();
    const std::vector<int> before = std::exchange(bumper->touches, {});
    for (Character& who : everybody()) {
        // Zombies don't jump aside.
        if (&who == &driver || who.zomFlag || who.isMobile || who.object().parent() || jumpAside(who, driver, *body) ||
            !isInWay(*driver.Mobile, *body, who))
            continue;
        bumper->touches.push_back(who.no);
        if (driver.speed <= 0.5f || std::find(before.begin(), before.end(), who.no) != before.end()) continue;
        const float force = std::min(driver.speed * 0.4f, 2.f);
        const bool careful = Character::isTeacher(who.type);
        takeHarm(who, harm::blow,
                 {.by = driver.no,
                  .at = chestOf(who),
                  .along = driver.Mobile->forward(),
                  .push = force * (careful ? 10.f : 50.f),
                  .damage = force * (careful ? 5.f : 40.f)});
    }
}

void kickAt(Character& who, bool hard) { begin(who, hard ? "Kick2" : "Kick"); }
void swingAt(Character& who, const char* movement) { begin(who, movement); }

void makeDangerous(Character& thrower, Object& thing) {
    if (isOneOf(thing.name(), {"sball", "bball", "vball", "baseball"})) return;  // these balls are made to be caught
    thing.getOrAdd<Flying>()->owner = thrower.no;
}
