/*
 * Runs the physics in small worlds and checks touches, queries, loose things, joints and the
 * walking Mover. A test places boxes and balls, lets a number of frames pass and compares
 * positions or the messages a Listener has counted; changes need at least a frame before touches
 * are reported, while queries see them at once. The frames are sixtieths of a second, so 60 of
 * them move a thing by its speed in metres. Expected heights and distances come from half sizes
 * and radii, and a World is set up before anything is placed.
 */
#include "engine/physics/physics.h"

#include <doctest/doctest.h>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/small_world.h"

namespace {
/// Counts the touches that begin, go on and end.
struct Listener final : Component {
    int begun = 0, stayed = 0, ended = 0;
    Touch last;
    bool destroysOther = false;
    void onTouch(const Touch& touch) override {
        begun++;
        last = touch;
        // Destroys the partner while the touch is still being reported, which the sender of the
        // message has to survive.
        if (destroysOther) touch.otherObject->destroy();
    }
    void onTouchStay(const Touch&) override { stayed++; }
    void onTouchEnd(const Touch&) override { ended++; }
    // Holds only if each beginning is followed by exactly one end; a lost or doubled message
    // shifts the count for good.
    int inside() const { return begun - ended; }
};
}  // namespace

TEST_CASE("which colliders notice each other") {
    World world;
    struct Row {
        const char* what;
        Layer layer;  // of the thing that stays in place
        bool trigger;
        bool sensor, personTrigger;  // of the collider of a person who walks in
        bool met;
    };
    // Each row changes the layer, the trigger flags or the sensor, and both sides must agree on
    // the result. The sensor decides whether a person meets zones and house triggers, but not
    // whether a hand meets an item.
    for (const Row& row : {Row{"a zone meets the sensor", Layer::zone, true, true, true, true},
                           Row{"a zone doesn't meet a hand", Layer::zone, true, false, true, false},
                           Row{"a house meets the sensor", Layer::standard, true, true, true, true},
                           Row{"a house doesn't meet a foot", Layer::standard, true, false, true, false},
                           Row{"a fist meets a window", Layer::standard, false, false, true, true},
                           Row{"somebody who walks meets a wall", Layer::standard, false, false, false, true},
                           Row{"a hand meets a seat", Layer::item, true, false, true, true},
                           Row{"a trigger meets a person's trigger", Layer::ignoreRaycast, true, false, true, true},
                           Row{"people walk through each other", Layer::ignoreRaycast, false, false, false, false},
                           Row{"nobody meets a flash", Layer::effect, true, true, true, false}}) {
        CAPTURE(row.what);
        auto thing = box("Thing", {0, 0, 0}, vec3(2), row.layer, row.trigger);
        auto person = ball("Anna", {5, 0, 0}, 0.3f, Layer::ignoreRaycast);
        person->trigger = row.personTrigger;
        person->sensor = row.sensor;
        bodyOf(person, true);
        auto here = thing->object().add<Listener>(), there = person->object().add<Listener>();
        frames(4);
        person->object().setPosition({0.5f, 0, 0});  // a teleport
        frames(2);
        // The flag converts to 1 or 0, so a touch that is reported twice fails as well as one that
        // is missing.
        CHECK(here->begun == row.met);
        CHECK(there->begun == row.met);
        frames(6);
        CHECK((here->stayed > 2) == row.met);
        // Inside the corner of the box's bounds, but out of the ball's reach.
        person->object().setPosition({1.27f, 0.0f, 1.27f});
        // On each axis the ball reaches back to 1.27 - 0.3 = 0.97, inside the box's edge at 1. The
        // edge itself is 0.27 * 1.41 = 0.38 away, more than the radius of 0.3.
        frames(2);
        CHECK(here->ended == row.met);
        CHECK(there->ended == row.met);
        thing->object().destroy();
        person->object().destroy();
        frames(2);
    }
}

TEST_CASE("a thing that is hidden, destroyed or put away counts as having left a zone") {
    World world;
    int faults = faultCount();
    auto zone = box("beach", {0, 0, 0}, vec3(4), Layer::zone, true);
    auto anna = ball("Anna", {0, 0, 0}, 0.3f, Layer::ignoreRaycast);
    anna->sensor = true;
    auto watcher = zone->object().add<Listener>();
    frames(3);
    // The subcases need a touch that has begun, or there would be none to end.
    REQUIRE(watcher->inside() == 1);
    // Doctest runs the whole test once for each subcase, so Anna leaves in just one way per run
    // and the rest follows each time.
    SUBCASE("hidden") { anna->object().setOn(false); }
    SUBCASE("destroyed") { anna->object().destroy(); }
    SUBCASE("without its collider") { anna->object().remove(anna); }
    SUBCASE("in a bag") { anna->object().setLocalSize(vec3(0)); }
    SUBCASE("on another layer") { anna->object().setLayer(Layer::effect); }
    frames(2);
    // The zone gets exactly one end, whichever way she left, even if there is no collider any more
    // that could be asked.
    CHECK(watcher->ended == 1);
    // Only the hidden Anna still exists and is switched off. Shown again where she was, she has to
    // enter once more without having moved.
    if (anna && !anna->object().isOn()) {
        anna->object().setOn(true);
        frames(2);
        CHECK(watcher->inside() == 1);
    }
    watcher->destroysOther = true;  // in the middle of the message
    auto ben = ball("Ben", {0, 0, 0}, 0.3f, Layer::ignoreRaycast);
    ben->sensor = true;
    auto his = ben->object().add<Listener>();
    frames(3);
    // The reference is empty because the zone destroyed Ben during its first touch message, and
    // with him the listener.
    CHECK(!his);
    CHECK(faultCount() == faults);
}

TEST_CASE("a zone knows how many things are inside after any random changes") {
    World world;
    // A fixed seed repeats the same changes in each run, so a failure can be reproduced.
    seedRandom(7);
    auto room = box("Room", vec3(0), vec3(6), Layer::standard, true);
    auto watcher = room->object().add<Listener>();
    std::vector<ObjectRef> things;
    auto somewhere = [] { return vec3(randomFloat(-6, 6), randomFloat(-6, 6), randomFloat(-6, 6)); };
    for (int i = 0; i < 3000; i++) {
        // References to destroyed things are dropped first. One thing is added while there are
        // fewer than 12, so the list is never empty when one is picked.
        std::erase_if(things, [](ObjectRef& o) { return !o; });
        if (things.size() < 12) {
            auto thing = ball("Thing", somewhere(), randomFloat(0.1f, 1));
            thing->trigger = chance(0.5f);
            bodyOf(thing, chance(0.5f))->gravity = false;
            things.push_back(thing->object());
        }
        ObjectRef one = anyOf(things), other = anyOf(things);
        switch (randomInt(0, 8)) {
            case 0:
                one->setOn(!one->isOn());
                break;
            case 1:
                one->setPosition(somewhere());
                break;
            case 2:
                // A parent that hangs below the thing itself would close a loop, so in that case
                // the thing is set free instead.
                one->setParent(chance(0.5f) || other->isBelow(*one) ? nullptr : other);
                break;
            case 3:
                // Size 0 comes up often, because a thing without extent has to count as outside
                // and return when it grows again.
                one->setLocalSize(vec3(chance(0.3f) ? 0 : randomFloat(0.5f, 2)));
                break;
            case 4:
                one->get<Collider>()->setTrigger(chance(0.5f));
                break;
            case 5:
                one->get<Collider>()->setShape(Collider::Shape(randomInt(0, 3)), vec3(randomFloat(0.2f, 2)));
                break;
            case 6:
                one->get<Body>()->setKinematic(chance(0.5f));
                break;
            case 7:
                one->get<Body>()->push(somewhere());
                break;
            case 8:
                if (chance(0.3f)) one->destroy();
                break;
        }
        frames(1);
        if (i % 100) continue;
        // Three quiet frames let the messages catch up with the last change. Then the count kept
        // from messages must equal a fresh query over the same box.
        frames(3);
        CHECK(watcher->inside() == int(touchingBox(vec3(0), vec3(6), yaw(0), seesItems).size()));
    }
    for (ObjectRef& thing : things) destroy(thing);
    frames(2);
    CHECK(watcher->inside() == 0);
    // Only the room is left; a higher number would mean that colliders of destroyed things stay
    // behind in the physics.
    CHECK(physics::load().colliders == 1);
}

TEST_CASE("a bag on a person's body collides where the body is") {
    World world;
    struct Limbs final : Placer {
        ObjectRef hips;
        float high = 0;
        int asked = 0;
        // Places the hips at the wanted height, and counts how often it is asked, since working
        // out a pose is work the physics should avoid.
        void place() override { asked++, hips->placed({0, high, 0}, quat(1, 0, 0, 0)); }
    } limbs;
    ObjectRef anna = createObject("Anna");
    limbs.hips = createObject("Hips", createObject("Body", anna));
    limbs.hips->setPlacer(&limbs);
    auto bag = ball("bag", vec3(0), 0.2f);
    bag->trigger = true;
    bodyOf(bag, true);
    bag->object().setParent(limbs.hips);
    auto watcher = box("Shelf", {20, 2, 0}, vec3(0.5f), Layer::item, true)->object().add<Listener>();
    auto walk = [&](float x, float high) {
        limbs.high = high;
        anna->setPosition({x, 0, 0});
        // Marks the pose as out of date; place runs only when somebody needs it.
        limbs.hips->placeLater();
        frames(3);
    };
    // These two walks let the first placing pass before the counter is set back to 0.
    walk(1, 1), walk(2, 1);
    limbs.asked = 0;
    for (float x = 3; x < 10; x++) walk(x, 1);
    // Nothing was near the bag during seven moves, so its exact place was never needed. The query
    // after this still has to find it at the last one, x 9 and height 1.
    CHECK(limbs.asked == 0);
    CHECK(touchingSphere({9, 1, 0}, 0.1f, seesItems).size() == 1);
    walk(20, 1);
    // The bag reaches up to 1 + 0.2 = 1.2, and the shelf begins at 2 - 0.25 = 1.75.
    CHECK(watcher->begun == 0);
    walk(20, 2);  // lifted up to the bag
    CHECK(watcher->inside() == 1);
    // Lifting the bag 1 m within a single frame would be 60 m/s if it counted as speed; the touch
    // must report less.
    CHECK(watcher->last.speed < 60);
    walk(20, 1);
    CHECK(watcher->inside() == 0);
    bag->object().setParent(nullptr);
    bag->object().setPosition({20, 2, 0});
    frames(3);
    CHECK(watcher->inside() == 1);
    // The placer lives on the stack and goes before the world does, so the hips must let go of it
    // here.
    limbs.hips->setPlacer(nullptr);
}

TEST_CASE("a body is told when something touches one of its parts") {
    World world;
    auto goat = createObject("goat");
    auto body = goat->add<Body>();
    body->kinematic = true;
    // The listener sits on the goat and the collider on its head, so the message has to travel
    // from the part to the object that carries the body.
    auto listener = goat->add<Listener>();
    auto head = createObject("Head", goat)->add<Collider>();
    head->size = vec3(0.4f);
    auto stick = ball("Bat", {3, 0, 0}, 0.1f);
    stick->trigger = true;
    frames(3);
    stick->object().setPosition({0, 0, 0});
    frames(2);
    REQUIRE(listener->begun == 1);
    CHECK(listener->last.mine == head);
    CHECK(listener->last.otherObject == stick->object());
    CHECK(listener->last.trigger);
    head->object().setParent(nullptr);  // taken off: its touches no longer count for the person
    // The stick goes away first, so that its return would be a new touch and raise the count if
    // the head still belonged to the goat.
    stick->object().setPosition({3, 0, 0});
    frames(2);
    stick->object().setPosition({0, 0, 0});
    frames(2);
    CHECK(listener->begun == 1);
}

TEST_CASE("fast bullets and stones always hit a window in their way") {
    World world;
    auto pane = box("bigWin", {0, 0, 0}, {4, 4, 0.05f});
    auto window = pane->object().add<Listener>();
    SUBCASE("a bullet that code moves a metre a frame") {
        // The bullet stops at z -0.4 and next at 0.6, so it never overlaps the pane, which is 0.05
        // thick. Only a check of the way between two frames can find the hit.
        auto bullet = ball("Bullet", {0.3f, 0, -5.4f}, 0.05f);
        bullet->trigger = true;
        auto hit = bullet->object().add<Listener>();
        frames(2);
        for (int i = 0; i < 12; i++) {
            bullet->object().setPosition(bullet->object().position() + vec3(0, 0, 1));
            frames(1);
        }
        CHECK(window->begun == 1);
        CHECK(window->ended == 1);
        REQUIRE(hit->begun == 1);
        // The point lies on the side the bullet came from, half the thickness before the centre,
        // and the normal points back at the bullet.
        CHECK(hit->last.point.z == doctest::Approx(-0.025f).epsilon(0.01));
        CHECK(hit->last.normal.z == doctest::Approx(-1));
    }
    SUBCASE("a stone that flies by itself") {
        auto stone = bodyOf(ball("Rock", {0, 0, -5}, 0.05f));
        stone->gravity = false;
        stone->setVelocity({0, 0, 60});
        frames(30);
        // At 60 m/s the stone covers a metre a frame and would be far behind the pane by now; it
        // must have bounced back.
        CHECK(stone->object().position().z < 0);
        CHECK(window->begun == 1);
        CHECK(window->last.speed == doctest::Approx(60).epsilon(0.1));
    }
}

TEST_CASE("rays and shape queries find the colliders in their way") {
    World world;
    auto board = box("BlackBoard", {0, 1, 5}, {4, 2, 0.1f});
    auto goat = ball("goat", {0, 1, 3}, 0.5f, Layer::ignoreRaycast);
    box("shrine", {0, 1, 2}, vec3(1), Layer::zone, true);
    Hit hit = castRay({-1, 1.5f, 0}, {0, 0, 2}, 10);
    REQUIRE(hit.collider == board);
    // The near face is at 5 - 0.05 = 4.95. The direction has length 2, so the distance is in
    // metres and not in multiples of the direction.
    CHECK(hit.distance == doctest::Approx(4.95));
    CHECK(hit.normal.z == doctest::Approx(-1));
    // The place on the face runs from 0 to 1: x is (-1 + 2) / 4 = 0.25, and height 1.5 of 2 gives
    // 0.75. Seen from behind, x runs the other way, so the same spot gives 0.75.
    CHECK(hit.place.x == doctest::Approx(0.25));
    CHECK(hit.place.y == doctest::Approx(0.75));
    CHECK(castRay({-1, 1.5f, 10}, {0, 0, -1}, 10).place.x == doctest::Approx(0.75));
    // The goat's layer is left out by default, so the rays above pass it; here the mask includes
    // people.
    CHECK(castRay({0, 1, 0}, {0, 0, 1}, 10, seesStandard | seesPeople).collider == goat);
    CHECK(!castRay({0, 1, 0}, {0, 0, 1}, 4));
    CHECK(!castRay({0, 1, 3}, {0, 0, 1}, 1, seesPeople));  // rays don't hit the shape they start in
    CHECK(!castRay({0, 1, 0}, vec3(0), 10));
    // With all layers and the last argument true, the ray collects the shrine, the goat and the
    // board, the shrine being a trigger.
    CHECK(castRayThrough({0, 1, 0}, {0, 0, 1}, 10, ~0u, true).size() == 3);
    CHECK(lineBlocked({0, 1, 0}, {0, 1, 9}));
    CHECK(!lineBlocked({0, 1, 0}, {0, 1, 9}, seesStandard, board->object()));
    // The sphere touches with its front, so its centre stops a radius earlier: 4.95 - 0.25 = 4.7.
    CHECK(castSphere({0, 1, 0}, {0, 0, 1}, 0.25f, 10, seesStandard).distance == doctest::Approx(4.7));
    // The goat begins at z 2.5 and overlaps the sphere. The shrine ends at 2.5, 0.25 from the
    // sphere's centre and so out of its reach of 0.2.
    CHECK(touchingSphere({0, 1, 2.75f}, 0.2f, seesPeople | seesZones).size() == 1);
    // Turned by 45 degrees, the box reaches 1.41 along z, up to 3.41. That takes in the shrine and
    // the goat, but not the board.
    CHECK(touchingBox({0, 1, 2}, vec3(2), yaw(45), ~0u).size() == 2);
    board->object().setPosition({0, 1, 7});  // rays see the new place at once, before the next physics step
    CHECK(castRay({0, 1, 0}, {0, 0, 1}, 10).distance == doctest::Approx(6.95));
    // The mesh replaces the box shape: a flat square of 2 x 2 at the board's z of 7. It is hit
    // from both sides, and a ray at x 1.5 passes, though the old board was 4 wide.
    board->setMesh({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}}, {0, 1, 2, 0, 2, 3});
    CHECK(castRay({0.5f, 1.5f, 0}, {0, 0, 1}, 10).distance == doctest::Approx(7));
    CHECK(castRay({0.5f, 1.5f, 9}, {0, 0, -1}, 10).distance == doctest::Approx(2));
    CHECK(!castRay({1.5f, 1.5f, 0}, {0, 0, 1}, 10));
    board->object().setLocalSize(vec3(0));
    // With size 0 the board has no surface left to hit.
    CHECK(!castRay({0.5f, 1.5f, 0}, {0, 0, 1}, 10));
}

TEST_CASE("the game notices when a solid thing nearby moves or disappears") {
    World world;
    auto door = box("door", {0, 1, 2}, {1, 2, 0.1f}), shed = box("shed", {0, 1, 50}, vec3(1));
    auto zone = box("zone", {0, 1, 0}, vec3(1), Layer::standard, true);
    // Keeps the state of the last question between the calls, so each call reports only what has
    // moved since the one before.
    long since = 0;
    auto stirs = [&] {
        frames(2);
        return hasStirred({0, 1, 0}, 3, seesStandard, since);
    };
    auto restsAgain = [&] { return stirs(), !stirs(); };  // the first call may still report the last movement
    CHECK(stirs());
    CHECK(restsAgain());
    shed->object().setPosition({0, 1, 40});
    zone->object().setPosition({0, 1, 1});
    // Neither counts: the shed is far outside the 3 m, and the zone is a trigger, which isn't
    // solid.
    CHECK(!stirs());
    // Turning on the spot is enough to stir; the door's position stays the same.
    door->object().setRotation(yaw(10));
    CHECK(stirs());
    CHECK(restsAgain());
    door->object().destroy();
    CHECK(stirs());
    CHECK(restsAgain());
}

TEST_CASE("things fall when their support is removed, and in the same way each time") {
    // Does everything in a fresh world and returns a sum over the cups' poses, so that two runs
    // can be compared bit by bit.
    auto run = [] {
        World world;
        auto table = box("Table", {0, 0, 0}, {2, 1, 2});
        box("Ground", {0, -2.5f, 0}, {50, 1, 50});
        std::vector<Ref<Body>> cups;
        for (int i = 0; i < 6; i++)
            cups.push_back(bodyOf(box("Cup", {i % 2 * 0.1f, 1 + i * 0.3f, 0}, vec3(0.25f), Layer::item)));
        frames(400);
        // The table's top is at 0.5 and a cup is 0.25 high, so its centre rests at 0.5 + 0.125 =
        // 0.625.
        CHECK(cups[0]->object().position().y == doctest::Approx(0.625).epsilon(0.01));
        CHECK(physics::load().awake == 0);
        table->object().destroy();
        frames(400);
        // Sleeping cups have to wake when the table goes. The ground's top is at -2, so the lowest
        // one ends at -2 + 0.125 = -1.875.
        CHECK(cups[0]->object().position().y == doctest::Approx(-1.875).epsilon(0.01));
        CHECK(cups[0]->asleep());
        const auto lower = bodyOf(box("Cup", {5, -1.8f, 0}, vec3(0.25f), Layer::item)),
                   upper = bodyOf(box("Cup", {5, -1.5f, 0}, vec3(0.25f), Layer::item));
        frames(200);
        // The upper cup rests on the lower one: -2 + 0.25 + 0.125 = -1.625.
        CHECK(upper->object().position().y == doctest::Approx(-1.625).epsilon(0.01));
        // The lower cup becomes a kinematic trigger and is moved away without any push, and the
        // one that rested on it must still notice and fall to the ground.
        lower->setKinematic(true);  // taken into a hand
        lower->object().get<Collider>()->setTrigger(true);
        lower->object().setPosition({8, 0, 0});
        frames(100);
        CHECK(upper->object().position().y == doctest::Approx(-1.875).epsilon(0.01));
        cups[0]->push({0, 3, 0});
        // The push adds to the speed at once, before a frame has passed, and it also wakes the
        // sleeping cup.
        CHECK(cups[0]->velocity().y == doctest::Approx(3));
        frames(10);
        CHECK(cups[0]->object().position().y > -1.7f);
        cups[0]->setKinematic(true);  // caught in the air
        vec3 caught = cups[0]->object().position();
        frames(10);
        // Exact equality is meant: a kinematic body keeps neither speed nor fall.
        CHECK(cups[0]->object().position() == caught);
        vec3 sum(0);
        for (auto& cup : cups) sum += cup->object().position() + cup->object().forward();
        return sum;
    };
    // Compares without tolerance, so any dependence on chance, addresses or leftovers of the first
    // world shows up.
    CHECK(run() == run());
}

TEST_CASE("a pushed can rolls a little and then lies still") {
    World world;
    box("Ground", {0, -0.5f, 0}, {50, 1, 50});
    auto can = box("Can", {0, 0.04f, 0}, {0.036f, 0.13f, 0.036f}, Layer::item);
    can->setShape(Collider::Shape::cylinder, {0.036f, 0.13f, 0.036f});
    // Lays the can on its side with its long axis along x, so that a push along z makes it roll.
    can->object().setRotation(euler(0, 0, 90));
    const Ref<Body> body = bodyOf(can);
    body->push({0, 0, 1.5f});
    frames(300);
    // On its side the centre rests one radius, 0.036, above the ground.
    CHECK(can->object().position().y == doctest::Approx(0.036).epsilon(0.02));
    CHECK(can->object().position().z > 0.15f);
    // A round thing on level ground could roll on for a very long time; it has to come to rest
    // within these 5 seconds.
    CHECK(body->asleep());
}

TEST_CASE("a thing pushed through the floor returns to where it lay") {
    World world;
    box("Floor", {0, -0.5f, 0}, {10, 1, 10});
    auto thing = ball("Ball", {2, 0.3f, 1}, 0.2f);
    bodyOf(thing, false);
    // The ball has to lie still for a while first, since that is the place it returns to.
    frames(240);
    const vec3 lay = thing->object().position();
    REQUIRE(lay.y > 0);
    thing->object().setPosition({2, -2, 1});
    frames(60);
    // For the first second below the floor it simply falls; only after that is it brought back.
    CHECK(thing->object().position().y < -2);
    frames(600);
    CHECK(glm::distance(thing->object().position(), lay) < 0.1f);
}

TEST_CASE("a thrown knife flies straight and spins at its top speed") {
    World world;
    auto knife = bodyOf(box("ThrowingKnife", {0, 1, 0}, {0.05f, 0.02f, 0.3f}, Layer::item));
    knife->gravity = false;
    knife->torque = {0, 5, 0};
    knife->spinLimit = 20;
    frames(2);
    knife->setVelocity({0, 0, 10});
    frames(60);
    // The torque keeps turning it faster, so the spin settles at the limit of 20 and neither grows
    // beyond it nor fades.
    CHECK(knife->spin().y == doctest::Approx(20).epsilon(0.1));
    // After 60 frames at 10 m/s it should be 10 m on, so there is hardly any drag and the spin
    // doesn't bend its way.
    CHECK(glm::distance(knife->object().position(), vec3(0, 1, 10)) < 0.3f);
}

TEST_CASE("how people and carts push loose things") {
    World world;
    box("Ground", {0, -0.5f, 0}, {50, 1, 50});
    auto person = box("Anna", {0, 0.8f, 0}, {0.25f, 1.6f, 0}, Layer::ignoreRaycast);
    person->shape = Collider::Shape::capsule;
    bodyOf(person, true);
    auto football = bodyOf(ball("ball", {0, 0.11f, 2}, 0.11f));
    auto walk = [&] {
        // Two seconds of rest let the ball fall asleep before the person arrives. The 100 steps of
        // 0.025 then lead 2.5 m ahead, past the ball at z 2.
        frames(120);
        for (int i = 0; i < 100; i++) {
            person->object().setPosition(person->object().position() + vec3(0, 0, 0.025f));
            frames(1);
        }
        frames(30);
    };
    SUBCASE("classmates leave alone what sleeps") {
        walk();
        CHECK(football->object().position().z == doctest::Approx(2).epsilon(0.01));
    }
    SUBCASE("the player kicks it along") {
        // A Mover on the same object is the only difference from the subcase before, so it is what
        // makes the person able to wake the ball.
        person->object().add<Mover>();
        walk();
        CHECK(football->object().position().z > 2.5f);
    }
    SUBCASE("a throw bounces off either") {
        football->object().setPosition({0, 1, 2});
        football->setVelocity({0, 1, -8});
        frames(60);
        // Without a bounce the ball would fly about 8 m in this second and end far behind the
        // person at z 0.
        CHECK(football->object().position().z > 0.3f);
    }
    SUBCASE("a cart carries what lies on it") {
        auto cart = box("cart", {5, 0.5f, 0}, vec3(1));
        auto cup = bodyOf(box("Cup", {5, 1.15f, 0}, vec3(0.3f), Layer::item));
        frames(120);
        for (int i = 0; i < 120; i++) {
            // The cart gains 0.0005 m per frame up to 0.03, which is 1.8 m/s, so it starts gently
            // enough for friction to take the cup along.
            cart->object().setPosition(cart->object().position() + vec3(std::min(i, 60) * 0.0005f, 0, 0));
            frames(1);
        }
        CHECK(cup->object().position().x == doctest::Approx(cart->object().position().x).epsilon(0.05));
        // The cart's top is at 1 and half the cup is 0.15, so it must neither sink in nor hop.
        CHECK(cup->object().position().y == doctest::Approx(1.15).epsilon(0.02));
    }
    SUBCASE("what is put into a bag of size 0 keeps still, and falls when it is taken out") {
        auto bag = createObject("bag", person->object());
        // A parent of size 0 shrinks the ball to a point; it must then sleep at the bag's place
        // and not fall out of it.
        bag->setLocalSize(vec3(0));
        football->object().setParent(bag);
        frames(60);
        CHECK(football->asleep());
        CHECK(football->object().position() == bag->position());
        football->object().setParent(nullptr);
        football->object().setPosition({0, 3, 5});
        football->object().setLocalSize(vec3(1));
        frames(20);
        // Twenty frames of free fall from height 3 are about half a metre, so this shows that the
        // ball has woken up; the check after it shows that it collides again.
        CHECK(football->object().position().y < 2.8f);
        frames(200);
        CHECK(football->object().position().y == doctest::Approx(0.11).epsilon(0.05));
    }
}

TEST_CASE("hinges turn within their limits, and fixed joints follow their partner") {
    World world;
    auto post = bodyOf(box("Post", {0, 0, 0}, vec3(0.1f)), true);
    auto door = bodyOf(box("Door", {0.55f, 0, 0}, {1, 2, 0.05f}));
    auto joint = door->object().add<Joint>();
    // The door's centre is 0.55 from the post, so this anchor puts the joint in the middle of the
    // post.
    joint->anchor = {-0.55f, 0, 0};
    joint->axis = {0, 1, 0};
    SUBCASE("without a partner it does nothing") {
        frames(30);
        // A joint that isn't connected must not hold the door in the air.
        CHECK(door->object().position().y < -0.5f);
    }
    SUBCASE("a hinge turns as far as it may, in the sense of our own angles") {
        joint->kind = Joint::Kind::hinge;
        joint->from = -10, joint->to = 60;
        joint->connect(post);
        // A second at 2 radians per second would be about 115 degrees, so the limit of 60 has to
        // stop the door, even though its spin is set again in each frame.
        for (int i = 0; i < 60; i++) {
            door->setSpin({0, 2, 0});
            frames(1);
        }
        CHECK(door->object().angles().y == doctest::Approx(60).epsilon(0.05));
        for (int i = 0; i < 90; i++) {
            door->setSpin({0, -2, 0});
            frames(1);
        }
        // Turning back goes on to the lower limit of -10 degrees, which the angles give as 350.
        CHECK(door->object().angles().y == doctest::Approx(350).epsilon(0.02));
    }
    SUBCASE("a fixed one follows the hand that drags it") {
        joint->connect(post);
        for (int i = 0; i < 60; i++) {
            post->object().setPosition(post->object().position() + vec3(0, 0, 0.02f));
            frames(1);
        }
        frames(30);
        // The post moved 60 * 0.02 = 1.2 m, and the door has caught up with it after the pause.
        CHECK(door->object().position().z == doctest::Approx(1.2).epsilon(0.03));
        post->object().destroy();
        frames(30);
        // When the partner is destroyed, the joint lets go and the door falls.
        CHECK(door->object().position().y < -0.5f);
    }
}

TEST_CASE("the player gets over stairs, slopes and platforms and stops at walls") {
    World world;
    box("Ground", {0, -0.5f, 0}, {100, 1, 100});
    auto mover = createObject("Player")->add<Mover>();
    // Takes a speed in metres per second and moves once per frame. The steady 0.1 downwards keeps
    // the feet on the ground on stairs and slopes, and makes the player fall where there is none.
    auto walk = [&](vec3 way, int count) {
        for (int i = 0; i < count; i++) {
            mover->move(way / 60.f + vec3(0, -0.1f, 0));
            frames(1);
        }
        return mover->object().position();
    };
    SUBCASE("climbs stairs and comes down again without leaving them") {
        // The tops rise by 0.2 up to 2, level with the landing, and the first step begins at z
        // 1.85.
        for (int i = 0; i < 10; i++) box("Step", {0, 0.1f + i * 0.2f, 2 + i * 0.3f}, {2, 0.2f, 0.3f});
        box("Landing", {0, 1.9f, 6}, {2, 0.2f, 2.4f});
        vec3 up = walk({0, 0, 2}, 180);
        // Three seconds at 2 m/s are 6 m, so the stairs may cost no speed.
        CHECK(up.z == doctest::Approx(6).epsilon(0.01));
        CHECK(up.y == doctest::Approx(2).epsilon(0.01));
        for (int i = 0; i < 170; i++) {
            walk({0, 0, -2}, 1);
            // Asked after each single frame, because one short hop on the way down would already
            // show as falling.
            CHECK(mover->grounded());
        }
        CHECK(mover->object().position().y < 0.02f);
    }
    SUBCASE("steps over a kerb, but not up onto a chair") {
        box("Kerb", {0, 0.15f, 1}, {2, 0.3f, 0.3f});
        box("Chair", {0, 0.215f, 3}, {0.42f, 0.43f, 0.42f});
        vec3 there = walk({0, 0, 2}, 120);
        CHECK(there.z > 2);
        // The kerb of 0.3 is stepped over, while the chair of 0.43 stops the player in front of
        // its near side at 3 - 0.21 = 2.79.
        CHECK(there.z < 2.79f);
        CHECK(there.y < 0.02f);
    }
    SUBCASE("slides along walls, and doesn't tremble in a corner") {
        box("Wall", {0, 1, 2}, {10, 2, 0.2f});
        box("Wall", {3, 1, 0}, {0.2f, 2, 10});
        vec3 along = walk({1, 0, 2}, 120);
        // The wall takes only the part of the movement that goes into it: 2 seconds at 1 m/s
        // sideways still give 2 m.
        CHECK(along.x == doctest::Approx(2).epsilon(0.02));
        // The wall's face is at 1.9, and the player's middle stays 0.25 before it.
        CHECK(along.z == doctest::Approx(1.65).epsilon(0.01));
        CHECK(mover->hitSide());
        vec3 corner = walk({2, 0, 2}, 120);
        // Pushing on into the corner must not move the player at all, and neither may letting go.
        CHECK(glm::length(walk({2, 0, 2}, 7) - corner) < 1e-4f);
        CHECK(glm::length(walk({0, 0, 0}, 7) - corner) < 1e-4f);
    }
    SUBCASE("walks up a slope, not up a steep one") {
        auto slope = box("Slope", {0, 1.9f, 5}, {4, 0.2f, 8});
        slope->object().setRotation(euler(-30, 0, 0));
        CHECK(walk({0, 0, 2}, 150).y > 1);
        slope->object().setPose({0, 3.5f, 4}, euler(-65, 0, 0));
        mover->object().setPosition({0, 0, 0});
        CHECK(walk({0, 0, 2}, 200).y < 0.5f);
    }
    SUBCASE("goes up a slope past the end of its rail, which leans over") {
        box("Slope", {0, 0.9f, 4.2f}, {4, 0.2f, 6})->object().setRotation(euler(-21, 0, 0));
        box("Rail", {0, 1.9f, 4.5f}, {0.06f, 1, 4.2f})->object().setRotation(euler(-21, 0, 0));
        // The rail is only 0.06 wide, so from 0.15 beside its middle the player's round body still
        // meets its end and has to slip past.
        mover->object().setPosition({0.15f, 0, 0});
        CHECK(walk({0, 0, 2}, 150).z > 4);
    }
    SUBCASE("stands on an edge with half a foot, and doesn't hang on one by its side") {
        box("Platform", {0, 1, 0}, {2, 2, 2});
        for (const float out : {0.4f, 0.6f, 0.99f}) {
            CAPTURE(out);
            // Puts the player's middle beyond the edge by a part of the radius. At 0.4 it stays
            // up; at 0.6 and 0.99 it has to fall, although its round side still reaches over the
            // platform.
            mover->object().setPosition({0, 2.1f, 1 + out * mover->radius});
            CHECK((walk(vec3(0), 60).y > 1.8f) == (out < 0.5f));
        }
    }
    SUBCASE("falls past a crack in a wall, though its round foot reaches in") {
        box("Wall", {0, 0.5f, 2}, {10, 1, 1});
        // This wall begins at 2.05 - 1 = 1.05 and the one below ends at 1, so the crack is 0.05
        // high and runs along the whole front.
        box("Wall", {0, 2.05f, 2}, {10, 2, 1});
        mover->object().setPosition({0, 1.5f, 1});
        CHECK(walk({0, 0, 2}, 60).y < 0.02f);
    }
    SUBCASE("stands until the ground is taken away") {
        const auto trapdoor = box("Trapdoor", {0, 2, 0}, {2, 0.2f, 2});
        mover->object().setPosition({0, 2.2f, 0});
        const vec3 stood = walk(vec3(0), 10);
        CHECK(stood.y == doctest::Approx(2.1f).epsilon(0.01));
        // Equal to the last bit: standing still must not creep or sink.
        CHECK(walk(vec3(0), 30) == stood);
        SUBCASE("destroyed") { trapdoor->object().destroy(); }
        SUBCASE("opened") { trapdoor->object().setPosition({0, 2, 5}); }
        SUBCASE("carried off in a hand") {
            trapdoor->setTrigger(true);
            trapdoor->object().setPosition({0, 3, 1});
        }
        const vec3 fallen = walk(vec3(0), 30);
        CHECK(fallen.y < 0.02f);
        // The trapdoor moves sideways in two of the subcases, and the player must not be dragged
        // along when it is taken away.
        CHECK(fallen.z == 0);
    }
    SUBCASE("rides a platform, first its way, then our own") {
        auto lift = box("Lift", {0, 0.1f, 0}, {3, 0.2f, 3});
        mover->object().setPosition({0, 0.3f, 1});
        // The player has to stand on the lift for a moment before it moves, so that it is known as
        // the ground.
        walk({0, 0, 0}, 5);
        CHECK(mover->ground() == lift->object());
        for (int i = 0; i < 120; i++) {
            // Over the 120 frames this adds 6 m along x and 60 * 0.03 - 60 * 0.02 = 0.6 upwards.
            lift->object().setPosition(lift->object().position() + vec3(0.05f, i < 60 ? 0.03f : -0.02f, 0));
            walk({0, 0, -0.5f}, 1);
            CHECK(mover->grounded());
        }
        vec3 end = mover->object().position();
        CHECK(end.x == doctest::Approx(6).epsilon(0.01));
        // The player's own walk adds to the ride: 2 seconds at -0.5 m/s lead from z 1 to 0.
        CHECK(end.z == doctest::Approx(0).epsilon(0.02));
        // The lift's top began at 0.2 and rose by 0.6.
        CHECK(end.y == doctest::Approx(0.8).epsilon(0.02));
        lift->object().setRotation(yaw(30));
        walk({0, 0, 0}, 1);
        // A ground that turns takes the direction the player faces with it.
        CHECK(mover->object().angles().y == doctest::Approx(30));
    }
    SUBCASE("whatever drives into it pushes it neither through the ground nor through a wall") {
        box("Bridge", {0, 4.85f, 0}, {20, 0.3f, 20});
        box("Wall", {0, 6, 2}, {20, 2, 0.1f});
        auto car = box("Car", vec3(0), {1.7f, 1.2f, 4});
        for (float high : {0.2f, 0.6f, 1.2f})
            for (float aside : {0.f, 0.5f, 0.8f}) {
                mover->object().setPosition({aside, 5, 0});
                for (int i = 0; i < 60; i++) {
                    // The car is 1.2 high, so its underside is 0.2, 0.6 or 1.2 above the bridge at
                    // height 5, and it drives on until its front is well past the wall.
                    car->object().setPosition({0, 5.6f + high, -2 + float(i) * 0.1f});
                    const vec3 at = walk(vec3(0), 1);
                    // Checked in each frame, since being squeezed through for a moment would be
                    // missed at the end. The bridge's top is at 5 and the wall's near face at
                    // 1.95.
                    CHECK(at.y > 4.99f);
                    CHECK(at.z < 1.95f);
                }
            }
    }
    SUBCASE("keeps its head below a low ceiling") {
        box("Duct", {0, 2.2f, 3}, {4, 1, 2});
        CHECK(mover->fits(1.6f));
        mover->object().setPosition({0, 0, 3});
        CHECK(!mover->fits(2));
        walk({0, 0, 0}, 2);
        mover->move({0, 0.5f, 0});
        // The duct's underside is at 2.2 - 0.5 = 1.7, so the wanted rise of 0.5 is cut off after
        // about a tenth of a metre.
        CHECK(mover->object().position().y < 0.12f);
    }
}
