/*
 * Moves, hides and throws small things in answer to the engine's frame, physics and touch calls,
 * after their settings and parts have been looked up. The two kinds of obstacle share passerBy,
 * which picks out people other than the player, and goRound, which holds such a person for a
 * moment and then has them look for a path again. Nothing here lights a rocket or gives a rope its
 * velocity: that comes in through the public fields timer and fw.
 */
#include "world/props.h"

#include "character/character.h"
#include "character/claims.h"
#include "character/elbow_room.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "ui/texts.h"
#include "world/rides/vehicles.h"

namespace {
ComponentType<getAttacked> flung("GetAttacked");
ComponentType<bikeTear> bicycles("BikeTear");
ComponentType<rotate> turning("Rotate");
ComponentType<Obstacle> obstacles("Obstacle");
ComponentType<Obstacle1> quietObstacles("Obstacle1");
ComponentType<LODdynamic> clutter("LODdynamic");
ComponentType<FireWorks> rockets("FireWorks");
ComponentType<flowers> bunches("Flowers");
ComponentType<himo> ropes("Rope");

constexpr float stops = 1.2f;  // seconds that people stop

/// The person who touched something; none for the player.
Ref<Character> passerBy(const Touch& touch) {
    // The touch may come from a limb, so the name is checked at the root of the object.
    ObjectRef visitor = touch.otherObject ? touch.otherObject->root() : nullptr;
    return visitor && visitor->name() == "npc" ? visitor->get<Character>() : nullptr;
}

// Needs a person at the start. They may vanish during a pause, so the reference is checked again
// after each one.
Routine<> goRound(Ref<Character> who) {
    Holding still(*who, &Character::wait);
    constexpr float moment = 0.2f;
    for (float left = stops; left > 0 && who; left -= moment) {
        standApart(*who);  // makes room for the next person on the same path
        co_await seconds(moment);
    }
    if (who) who->calcPath();
}
}  // namespace

void getAttacked::onStart() { rb = object().get<Body>(); }

void getAttacked::onTouch(const Touch& touch) {
    Ref<Character> player = person(Character::playerNo);
    // Only the player's own driving counts, so nothing is thrown while isMobile is off.
    if (!rb || !touch.otherObject || !player || !player->isMobile) return;
    for (const Vehicle& row : vehicles)
        if (touch.otherObject->name() == row.name) {
            constexpr vec3 middle(0, 0.8f, 0);  // aims the push upwards, so that the thing is thrown into the air
            const vec3 away = normalized(object().position() + middle - touch.otherObject->position());
            // The push grows with the player's speed up to a limit: speed 4 gives 1 times
            // row.push, and from speed 10 on it is 2.5 times.
            rb->push(away * row.push * std::min(0.25f * player->speed, 2.5f));
        }
}

// Parts are found by a piece of their name. One that is missing stays empty, and onFrame skips it.
void bikeTear::onStart() {
    zenrin = object().findContaining("Cylinder098");
    kourin = object().findContaining("Cylinder105");
    pedal = object().findContaining("PedalPivot");
    was_ = object().position();
}

void bikeTear::onFrame() {
    // Degrees per metre; a longer step than `leap` metres is a teleport.
    constexpr float wheels = 300, pedals = 45, leap = 1;
    // was_ moves on before the checks below, so a teleport is dropped once and doesn't count again
    // in the next frame.
    const vec3 at = object().position(), gone = at - std::exchange(was_, at);
    // Only movement along the bicycle's own direction counts; rolling backwards gives a negative
    // distance and turns the parts back.
    const float metres = glm::dot(gone, object().forward());
    if (std::abs(metres) < 1e-4f || std::abs(metres) > leap) return;
    angle = std::fmod(angle + wheels * metres, 360.f);
    // Each part turns by the step, not to `angle`. For 0.1 metres the wheels turn 30 degrees and
    // the pedals 4.5.
    for (const ObjectRef& part : {zenrin, kourin, pedal})
        if (part)
            part->setLocalRotation(part->localRotation() * euler(0, 0, (part == pedal ? pedals : wheels) * metres));
}

void rotate::onPhysicsStep() {
    // The remainder keeps the angle small, so that it stays exact however long the thing turns.
    angle = std::fmod(angle + speed * physicsTime, 360.f);
    object().setRotation(yaw(angle));  // also out of sight, since things lie on it
}

void rotate::read(const Data& data) { speed = data.number("speed", speed); }

void Obstacle::onTouch(const Touch& touch) {
    Ref<Character> who = passerBy(touch);
    if (!who) return;
    if (!who->isDead && !who->zomFlag)
        who->showTalkText(chance(0.5f) ? words("通して！", "Let me pass!") : words("通れない！", "It's in the way!"));
    // From now on pushes don't move the thing, so it stays where the box for the paths is.
    if (Ref<Body> body = object().get<Body>()) body->setKinematic(true);
    // One box at a time: whoever bumps into the thing during these 11.2 seconds finds it already
    // closed. The box outlasts the stop by 10 seconds, so it is still there when goRound
    // calculates the new path.
    if (timeNow() > closedUntil_) {
        constexpr float lasts = stops + 10;
        closedUntil_ = timeNow() + lasts;
        nav::addObstacle(object().position() + vec3(0, 0.8f, 0), vec3(0.8f, 1.6f, 0.8f), yawOf(object().forward()),
                         lasts);
    }
    start(goRound(who));
}

void Obstacle1::onTouch(const Touch& touch) {
    Ref<Character> who = passerBy(touch);
    if (who) start(goRound(who));
}

void LODdynamic::onStart() {
    main_ = gameManager();
    if (!main_) return;
    camera_ = find("/Camera");
    render_ = object().get<Renderer>();
    if (!render_) mesh_ = Main::FindDeep2(object(), "mesh");
    // Hidden until the first measurement, which comes after 3 seconds.
    show(false);
}

void LODdynamic::onFrame() {
    if (!main_ || !camera_) return;
    // With LODonoff off, everything shows and no distance is measured.
    if (!main_->LODonoff) return show(true);
    timer -= frameTime;
    if (timer > 0) return;
    timer = 2;
    const vec3 here = object().position(), viewer = camera_->position();
    dist = glm::distance(here, viewer);
    // A thing 12 metres away and 3 metres higher gets 60, which is beyond the limit of 50. Things
    // below the viewer keep their true distance.
    if (dist > 10 && here.y > viewer.y + 2) dist = 60;
    show(dist <= 50);
}

void LODdynamic::show(bool on) {
    if (render_ && render_->enabled() != on) render_->setEnabled(on);
    if (mesh_ && mesh_->isOn() != on) mesh_->setOn(on);
}

void FireWorks::read(const Data& data) { type = data.whole("type", type); }
void FireWorks::onFrame() {
    if (timer <= 0) return;
    object().setRotation(yaw(object().angles().y));  // stands upright, however it fell
    timer -= frameTime;
    if (timer > 0) return;
    takeFromHolder(object());  // in case somebody has picked it up
    // Started on the manager and not on the rocket, which is destroyed in the next line.
    if (Ref<Main> main = gameManager()) main->start(main->doFireWorks(type, object().position()));
    object().destroy();
}

void flowers::read(const Data& data) { unit = data.whole("unit", unit); }
void flowers::onFrame() {
    constexpr float pause = 1.5f;
    doze(pause);
    constexpr int player = 2;
    // While the player holds the bunch, its tilt is left alone.
    if (Ref<Character> who = person(player); who && who->holdItem == &object()) return;
    object().setRotation(yaw(object().angles().y));
}

void himo::onFrame() {
    if (!flag) return;
    // Once the rope has caught something, it stops growing, and its holder moves with the same
    // velocity instead.
    if (flag2) {
        if (ObjectRef holder = object().parent()) holder->setPosition(holder->position() + fw * frameTime);
        return;
    }
    const vec3 at = object().localPosition() + fw * frameTime;
    // The rope's length follows its distance from the holder: at a local z of 4, its y size is 4.
    object().setLocalPose(at, object().localRotation(), {0.1f, at.z, 0.1f});
}
void himo::onTouch(const Touch& touch) {
    if (touch.otherObject && touch.otherObject->layer() == Layer::standard) flag2 = true;
}
