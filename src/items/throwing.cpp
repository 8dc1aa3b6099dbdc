// Dropping, throwing and rolling the thing in the hand. A throw takes a moment; if the hand holds something else by
// then, nothing is thrown.
#include "character/character.h"
#include "combat/blows.h"
#include "combat/bombs.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "world/props.h"

namespace {
/// Takes the thing from the hand or the back and makes it solid again. Fireworks are lit.
void release(Character& who, ObjectRef thing) {
    if (Ref<FireWorks> rocket = thing->get<FireWorks>()) rocket->timer = 5;
    forgetThing(who, thing);
    putDown(thing);
    arm(*thing);
}

/// The velocity of a thrown thing: an arc ahead. If the nearest person stands ahead within 6 m, it goes to their chest
/// instead of over them.
vec3 throwAt(Character& who, vec3 from) {
    constexpr float speed = 10, up = 3, gravity = 9.8f, far = 6;
    const vec3 ahead = who.object().forward();
    const Ref<Character> target = person(who.GetNearest0(Character::living));
    if (!target || !target->playerTorso) return ahead * speed + vec3(0, up, 0);
    const vec3 way = target->playerTorso->position() - from, flat = normalized({way.x, 0, way.z});
    const float away = flatDistance(way, vec3(0)), time = away / speed;
    if (away > far || glm::dot(flat, ahead) < 0.85f) return ahead * speed + vec3(0, up, 0);
    return flat * speed + vec3(0, way.y / std::max(time, 0.05f) + gravity * time / 2, 0);
}

/// Moves a thing that hung on the back to the front of the chest, so that it's thrown from there. It stays behind if a
/// wall is in front.
void bringForward(const Character& who, Object& thing) {
    constexpr float chest = 1.25f, arms = 0.6f;
    const float size = sizeOf(who);
    const vec3 from = who.object().position() + vec3(0, chest * size, 0),
               to = from + who.object().forward() * (arms * size);
    if (!lineBlocked(from, to)) thing.setPosition(to);
}
}  // namespace

void Character::ItemDrop() {
    if (!holdItem) return;
    throwedItem = holdItem;
    release(*this, holdItem);
}
void Character::ItemDrop2() {
    if (holdItem2) release(*this, holdItem2);
}

void takeFromHolder(const ObjectRef& thing) {
    Ref<Character> who = holderOf(thing);
    if (!who) return;
    if (who->holdItem == thing)
        who->ItemDrop();
    else
        who->ItemDrop2();
}

Routine<> Character::ItemDrop(bool throws) {
    const ObjectRef thing = holdItem;
    if (throws && thing) {
        if (anim) anim->trigger("Swing3");
        co_await seconds(0.4);
    }
    if (!thing || thing != holdItem) co_return;  // the thing has left the hand meanwhile
    const bool hung = hangsBehindHands(thing);
    ItemDrop();
    if (!throws) co_return;
    if (hung) bringForward(*this, *thing);
    if (isOneOf(thing->name(), {"Bear", "Bunny", "Cat", "Naoko_toy"})) thing->setRotation(yaw(thing->angles().y));
    makeDangerous(*this, *thing);
    if (Ref<Body> body = thing->get<Body>()) body->push(throwAt(*this, thing->position()));
}

Routine<> Character::ItemRolling() {
    const ObjectRef thing = holdItem;
    if (!thing) co_return;
    if (anim) anim->trigger("Swing3");
    co_await seconds(0.9);
    if (thing != holdItem) co_return;
    release(*this, thing);
    const float force = float(randomInt(25, 39)) * (speed * 0.5f + 1) * main->titanSpeed(no);
    if (Ref<Body> body = thing->get<Body>()) body->push(object().forward() * force - vec3(0, 0.3f * force, 0));
}
