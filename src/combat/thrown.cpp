#include "combat/thrown.h"

#include "character/character.h"
#include "combat/guns.h"
#include "combat/harm.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "world/glass.h"
#include "world/rides/traffic.h"

namespace {
ComponentType<bullet2> shellType("bullet2");

// --- arrows, knives and blades: they stay where they struck, until their time is over

/// True if the blade can hit this person: only living people, and not once it sticks in somebody.
bool isLoose(const Projectile& shot, const Character& who) { return !shot.object().parent() && !who.isDead; }
Then stab(Projectile& shot, Character& who, const std::string& part) {
    Object& thing = shot.object();
    takeHarm(
        who, harm::blow,
        {.by = shot.owner, .part = part, .at = thing.position(), .along = shot.way, .push = 10, .damage = shot.damage});
    thing.setPosition(thing.position() + shot.way * 0.2f);
    const ObjectRef bone = part == "Head" ? who.playerHead : who.playerTorso;
    thing.setParent(bone ? bone : ObjectRef(who.object()));
    return Then::sticks;
}
Then stick(Projectile&, const Hit&) { return Then::sticks; }
void drop(Projectile& shot) {
    shot.rest();
    shot.object().setParent(nullptr);
    putDown(shot.object());
}
constexpr ShotKind edged(const char* model, float life) {
    return {.model = model,
            .speed = 10,
            .life = life,
            .damage = 60,
            .hurts = isLoose,
            .meets = stab,
            .strikes = stick,
            .expires = drop};
}

// --- the star: out, and back into the hand

constexpr float leg = 4;  // seconds until the star turns back

void turnBack(Projectile& star) {
    if (std::exchange(star.isBack, true)) return;
    star.way = normalized(star.start - star.object().position());
    star.timer = leg;
}
void spin(Projectile& star) {
    star.object().setRotation(star.object().rotation() * yaw(1500 * frameTime));
    if (!star.isBack && star.timer <= leg) turnBack(star);
    Ref<Character> thrower = person(star.owner);
    if (!star.isBack || !thrower) return;
    constexpr float arm = 0.7f;
    const vec3 chest = thrower->object().position() + vec3(0, 1.1f * sizeOf(*thrower), 0);
    if (glm::distance(star.object().position(), chest) > arm * sizeOf(*thrower)) return;
    const ObjectRef thing = star.object();
    star.rest();
    thrower->holdItem ? putDown(thing) : thrower->takeInHand(thing);
}
Then cut(Projectile& star, Character& who, const std::string& part) {
    takeHarm(
        who, harm::blow,
        {.by = star.owner, .part = part, .at = star.object().position(), .along = star.way, .push = 5, .damage = 50});
    turnBack(star);
    return Then::goesOn;
}
Then glance(Projectile& star, const Hit& hit) {
    constexpr float level = 0.7f;
    if (!isPane(*hit.object)) {
        if (hit.normal.y < level)
            drop(star);
        else  // it skims over the ground
            star.way = normalized({star.way.x, 0, star.way.z});
        return Then::goesOn;
    }
    breakPane(*hit.object, hit.point);
    turnBack(star);
    return Then::goesOn;
}

// --- the wire: out, and back with a chair

Then grab(Projectile& wire, const Hit& hit) {
    if (wire.isBack || !isOneOf(hit.object->name(), {"chair", "Chair"})) return wire.isBack ? Then::goesOn : Then::ends;
    wire.isBack = true;
    if (Ref<Body> body = hit.object->get<Body>()) body->setKinematic(true);
    hit.object->setParent(wire.object());
    return Then::goesOn;
}
void reelIn(Projectile& wire) {
    Ref<Character> thrower = person(wire.owner);
    if (!wire.isBack || !thrower) return;
    const vec3 way = thrower->object().position() + vec3(0, 0.9f, 0) - wire.object().position();
    const float away = glm::length(way);
    wire.way = normalized(way);
    wire.speed = away * 5;  // slower and slower
    if (away > 1.1f) return;
    for (Object& caught : wire.object().children()) putDown(ObjectRef(caught));
    wire.object().destroy();
}
bool nobody(const Projectile&, const Character&) { return false; }
void fall(Projectile&) {}

// --- by the player

/// Plays the movement, and lets the shot go when the hand does, after some seconds.
Routine<> loose(Character& who, const ShotKind& kind, const char* movement, float leaves) {
    const ObjectRef bundle = who.holdItem;
    addBullets(who, -1, 0);
    who.anim->trigger(movement);
    if (isCalled(bundle, {"bow"})) {
        const ObjectRef arrow = create(kind.model);
        hang(arrow, who.gunfire, {});
        arrow->destroy(leaves);
    }
    co_await seconds(leaves);
    if (who.isDead || !who.gunTarget || !who.gunfire) co_return;
    who.playSound(Main::se39);
    who.setNowSwing();
    const vec3 from = who.gunfire->position();
    shoot(kind, {.by = who.no, .from = from, .way = who.gunTarget->position() - from});
    if (bundle == who.holdItem && isCalled(bundle, {"ThrowingKnife"}) && who.reload < 1) who.itemDelete();
}
}  // namespace

const ShotKind shot::arrow = edged("arrow", 30), shot::throwingKnife = edged("ThrowingKnife", 30),
               shot::blade = edged("blade", 20),
               shot::star{.model = "suriken",
                          .speed = 5,
                          .life = 2 * leg,
                          .meets = cut,
                          .strikes = glance,
                          .flies = spin,
                          .expires = drop},
               shot::wire{.model = "Wire",
                          .speed = 15,
                          .life = 10,
                          .hurts = nobody,
                          .strikes = grab,
                          .bursts = fall,
                          .flies = reelIn};

void shootArrow(Character& who) { who.start(loose(who, shot::arrow, "ShootArrow", 0.3f)); }
void throwKnife(Character& who) { who.start(loose(who, shot::throwingKnife, "Swing3", 0.4f)); }

void throwStar(Character& who) {
    const ObjectRef star = who.holdItem;
    if (!star || !who.gunTarget) return;
    const vec3 from = star->position();
    emptyHand(who);
    star->setParent(nullptr);
    who.playSound(Main::se39);
    shoot(shot::star, {.by = who.no, .from = from, .way = who.gunTarget->position() - from, .thing = star});
}

Routine<> Main::setSuriken(int) { co_await seconds(1); }

void restock(Character& who, const ObjectRef& thing) {
    const Ref<weapon> more = ammunitionOf(thing);
    addBullets(who, more ? more->bullets : 1, 0);
    destroy(thing);
}

void bullet2::onTouch(const Touch& touch) {
    if (!touch.otherObject) return;
    Object& other = *touch.otherObject;
    if (Ref<Car> car = other.getAbove<Car>()) car->fire(object().forward(), 5);
    if (isPane(other)) breakPane(other, object().position());
    if (Ref<Main> main = gameManager()) main->playSound(Main::se34);
    create("Explosion", object().position())->destroy(2);
    object().destroy();
}
