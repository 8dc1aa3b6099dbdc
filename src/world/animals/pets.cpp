// Pets. They stroll about until somebody calls them; then they follow, and fetch what is thrown.
#include "character/character.h"
#include "character/unobserved.h"
#include "combat/carrying.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "items/holding.h"
#include "world/animals/animals.h"

namespace {
ComponentType<animal> pets("Animal");

// The values index `bodies` in onStart and `trunks` below, so all three keep the same order.
enum Kind { catKind, goatKind, dogKind };

/// Half the length of each kind's trunk, and the distance from its middle to its underside.
struct Trunk {
    float length, girth;
};
constexpr Trunk trunks[] = {{0.17f, 0.065f}, {0.34f, 0.14f}, {0.28f, 0.12f}};

/// The thing that the owner threw, until somebody picks it up.
ObjectRef thrownBy(Character& owner) {
    // A thing with a parent is already in somebody's hands or mouth, so the pet stops running for
    // it.
    if (owner.throwedItem && owner.throwedItem->parent()) owner.throwedItem = nullptr;
    return owner.throwedItem;
}
}  // namespace

void animal::read(const Data& data) { type = data.whole("type", type); }

void animal::onStart() {
    constexpr const char* bodies[] = {"animal/cat", "animal/goat", "animal/dog"};
    // Keeps the index inside `bodies` and `trunks`: a 7 in the data becomes 2, a dog. lieOnHands
    // relies on this as well.
    type = std::clamp(type, 0, 2);
    obj = create(bodies[type], object());
    anim = obj->get<Animator>();
    audioSource = object().getOrAdd<SoundSource>();
    home = object().position();
    timer = randomFloat(2, 6);
}

void animal::walkAnim(float pace) {
    if (!anim) return;
    const bool runs = pace >= 2.5f, walks = pace > 0 && !runs;
    if (type == goatKind) return anim->fadeTo(runs ? "run" : walks ? "walk" : "Idle_1.001", 0.2f);
    if (type == dogKind) anim->set("Bite", false);
    anim->set(type == dogKind ? "IsRunning" : "Run", runs);
    anim->set(type == dogKind ? "IsWalking" : "Walk", walks);
}

// walkAnim comes first because it clears the dog's "Bite", which is set again below and then lasts
// until the next walkAnim.
void animal::eatAnim() {
    walkAnim(0);
    if (anim && type == catKind) anim->trigger("Eat");
    if (anim && type == goatKind) anim->fadeTo("eat", 0.2f);
    if (anim && type == dogKind) anim->set("Bite", true);
    audioSource->playOnce(Main::se24);
}

// Earlier cases win: being carried, then a pause or a meal, then the owner, then the current
// stroll, and last the choice of a new one.
void animal::onFrame() {
    if (wait || isPaused()) return;
    stepAsSeen(object());
    if (holdItem && holdItem->parent() != object()) holdItem = nullptr;  // somebody took it from the pet's mouth
    if (meal && meal->parent()) meal = nullptr;                          // somebody picked the food up
    // One timer serves both rests and meals. Food vanishes when it runs out, unless the line above
    // has dropped `meal` because somebody took the food.
    if (timer > 0) {
        timer -= stepTime() * Main::speed4;
        if (timer <= 0 && meal) meal->destroy();
        return;
    }
    if (Ref<Character> owner = person(goalNo)) return accompany(*owner);
    if (!trail.ended()) {
        walkAnim(speed);
        trail.follow(object(), speed * Main::speed2 * Main::speed4);
        if (!trail.ended()) return;
        walkAnim(0);
        timer = randomFloat(3, 12);
        return;
    }
    vec3 spot;
    // If there is no spot or no path, the trail stays ended, and the pause below keeps the pet
    // from searching again in every frame.
    if (nav::randomPoint(home, 5, spot)) trail.seek(object().position(), spot);
    speed = randomFloat(0.7f, 1.5f);
    if (trail.ended()) timer = randomFloat(2, 6);
}

void animal::accompany(Character& owner) {
    const ObjectRef thrown = holdItem ? nullptr : thrownBy(owner);
    const vec3 at = object().position(), mark = thrown ? thrown->position() : owner.object().position();
    // `far` counts height and `beside` doesn't. With the owner 3 m up on the floor above and 0.5 m
    // aside, the pet waits below but keeps what it holds, since it lets go only when `far` is 1.5
    // m or less.
    const float far = glm::distance(at, mark), beside = flatDistance(at, mark);
    if (thrown && beside < 0.6f && std::abs(mark.y - at.y) < 1) return take(owner, *thrown);
    if (!thrown && (far <= 1.5f || beside <= 1)) {
        if (far <= 1.5f) letGo();
        trail.stop();
        return walkAnim(0);
    }
    // The mark may move, so the path is sought anew every half second, not in every frame.
    research -= stepTime();
    if (research <= 0) {
        // Gives up on things that no path reaches.
        tries = thrown && trail.ended() ? tries + 1 : 0;
        // The fourth search in a row that starts with an ended trail clears the owner's throw.
        // From the next frame on the pet heads for the owner again.
        if (tries > 3) owner.throwedItem = nullptr;
        trail.seek(at, mark);
        research = 0.5f;
    }
    speed = far > 10 ? 3 : far > 5 ? 2.5f : 2;
    walkAnim(trail.ended() ? 0 : speed);
    trail.follow(object(), speed * Main::speed2 * Main::speed4);
}

void animal::take(Character& owner, Object& thing) {
    trail.stop();
    // Cleared before the test for fixed things, or the pet would come back to such a thing in
    // every frame.
    owner.throwedItem = nullptr;
    Ref<Body> body = thing.get<Body>();
    if (!body || body->kinematic) return;  // a fixed thing
    body->setKinematic(true);
    if (Character::isFoods(thing)) {
        // Food isn't parented to the pet: it stays on the ground, and onFrame takes a parent as
        // the sign that somebody picked it up.
        meal = thing;
        timer = randomFloat(2, 4);
        return eatAnim();
    }
    holdItem = thing;
    if (Ref<Collider> shape = thing.get<Collider>()) shape->setTrigger(true);
    thing.setParent(object());
    thing.setLocalPosition(type == catKind ? vec3(0, 0.2f, 0.3f) : vec3(0, 0.42f, 0.5f));
}

void animal::letGo() {
    if (holdItem) putDown(std::exchange(holdItem, nullptr));
}

// Moves the centre of later strolls here and makes accompany seek a path at once. A running meal
// keeps its timer, which also decides when the food vanishes.
void animal::call(int owner) {
    goalNo = owner;
    home = object().position();
    trail.stop();
    research = 0;
    if (!meal) timer = 0;
}

// Ends whatever the pet was doing before it is attached. From then on `wait` stops onFrame, so
// nothing but the carrier moves the pet until drop clears it.
void animal::carry(int no2) {
    Ref<Character> who = person(no2);
    if (!who) return;
    letGo();
    meal = nullptr;  // food it hasn't finished stays on the ground
    timer = 0;
    walkAnim(0);
    if (anim) anim->fadeTo("carried", 0.2f);
    who->dakkoAnimal = *this;
    who->isDakko = petInArms;
    who->dakkoType = 0;
    wait = true;
    object().setParent(who->object());
    object().setLocalPose({0, 0.8f, 0.3f}, yaw(90));
}

void animal::lieOnHands(const Character& who) {
    const ObjectRef trunk = obj->findNamed("Body");
    if (!trunk || !who.anim) return;
    // Half the trunk's length spreads the hands, and its girth keeps the body out of the chest.
    // For a cat on a carrier of size 1, the middle lies 0.13 + 0.065 = 0.195 m before the spine.
    const auto [length, girth] = trunks[type];
    // The pet lies across the chest, with its legs hanging down, even if its carrier stoops.
    constexpr float before = 0.13f, above = 0.07f;
    const vec3 chest = who.anim->bone(Bone::spine)->position() +
                       (who.object().forward() * (before + girth) + vec3(0, above, 0)) * sizeOf(who);
    // Moves the whole pet by the gap between trunk and chest, because the trunk isn't at the pet's
    // origin. The hands below need the trunk's new position.
    object().setPosition(object().position() + chest - trunk->position());
    // The right hand stays with a held thing; the left always supports the pet. For a goat at size
    // 1 they lie 0.6 * 0.34 = 0.204 m to each side and 0.16 m below the middle.
    for (auto [hand, side] : {std::pair(Limb::rightHand, 1.f), {Limb::leftHand, -1.f}})
        if (hand == Limb::leftHand || !who.holdItem)
            who.anim->reach(
                hand, trunk->position() +
                          (who.object().right() * (side * 0.6f * length) - vec3(0, girth + 0.02f, 0)) * sizeOf(who));
}

void animal::drop(int no2) {
    Ref<Character> who = person(no2);
    // Comes before the test for the carrier, so the pet gets free even if that person no longer
    // exists.
    object().setParent(nullptr);
    object().setLocalSize(vec3(1));
    wait = false;
    if (anim) anim->fadeTo("Idle_1.001", 0.2f);
    if (!who) return;
    who->isDakko = -1;
    // Sets the pet down where people can walk. From a roof or out of the water it gets back to the ground by itself.
    vec3 feet = who->object().position();
    nav::nearest(feet, 3, feet);
    object().setPose(nav::walkStraight(feet, feet + who->object().forward() * 0.6f), yaw(who->object().angles().y));
    home = object().position();
    // The old trail starts where the pet was picked up, so it is useless here.
    trail.stop();
}
