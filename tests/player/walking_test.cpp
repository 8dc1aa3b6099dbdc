/*
 * Moves the player by stick, button, keyboard and mouse, and measures where the player and the
 * camera end up. In most cases the player starts at the origin of an empty floor and looks along
 * +z, with the camera some 3.6 m behind; the test then builds walls or furniture round them, lets
 * time pass and checks distances, angles and lines of sight. A stick keeps its value until another
 * one is sent, so a test sets it back to zero when the walk is over. Some cases ask CameraRoom,
 * Cutaway or FurnitureAtWalls directly, without moving the player. Those marked slow play the
 * first day, because they need its real rooms.
 */
#include "character/bystanders.h"
#include "character/poses.h"
#include "combat/afflictions.h"
#include "core/first_day.h"
#include "costume/covering.h"
#include "engine/animation/animator.h"
#include "engine/input/queue.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/screen.h"
#include "engine/ui/widget.h"
#include "player/camera/collision/camera_room.h"
#include "player/camera/collision/furniture_at_walls.h"
#include "player/camera/tps_camera.h"
#include "player/players_floor.h"
#include "social/conversations.h"
#include "town/furniture.h"
#include "town/furniture_places.h"
#include "world/markers.h"
#include "world/sea.h"

namespace {
/// The player on a wide floor, seen from behind, looking along +z.
struct Ground : PlayersFloor {
    Ref<TPSCamera> eye;
    // The plain camera is added first, then the one that follows the player. The tests may read
    // both after the short wait.
    Ground() {
        camera->add<Camera>();
        eye = camera->add<TPSCamera>();
        createObject("Target");
        pass(0.3f);
    }
    void stick(float x, float y) { input::sendAxis("left x", x), input::sendAxis("left y", y); }
    vec3 at() { return player->object().position(); }
    // The line starts where the picture begins, not at the camera: a wall that is cut away lies
    // before that point and doesn't count as an obstacle.
    bool isInSight() const {
        const Camera& camera = *eye->object().get<Camera>();
        const vec3 head = player->playerHead->position();
        return camera.seesPoint(head) && !lineBlocked(camera.drawnFrom(head), head);
    }
    // Seeing the head isn't enough, since a camera pressed against the player would see it too.
    // Hence the least distance of 1.2 m.
    void checkSight() const {
        CHECK(isInSight());
        CHECK(glm::distance(eye->object().position(), player->playerHead->position()) > 1.2f);
    }
    /// True if the player's hair is visible. In a corner, from above, that may be everything.
    bool isHairInSight() const {
        return eye->object().get<Camera>()->seesPoint(player->playerHead->position() + vec3(0, 0.12f, 0));
    }
};
}  // namespace

TEST_CASE("the player starts to move at once, and turns and stops within a moment") {
    Ground ground;
    struct {
        float x, y, heading, speed;
    } cases[] = {{0, 1, 0, 4.5f}, {1, 0, 90, 4.5f}, {0, -1, 180, 4.5f}, {-0.6f, 0, 270, 1.125f}};
    for (auto& [x, y, heading, speed] : cases) {
        CAPTURE(heading);
        vec3 from = ground.at();
        ground.stick(x, y);
        ground.pass(2 / 60.f);
        CHECK(glm::distance(ground.at(), from) > 0.01f);  // within two frames
        ground.pass(0.2f);
        CHECK(std::abs(angleBetween(ground.player->object().angles().y, heading)) < 1);
        from = ground.at();
        ground.pass(0.5f);
        CHECK(glm::distance(ground.at(), from) == doctest::Approx(speed / 2).epsilon(0.02));
        ground.stick(0, 0);
        from = ground.at();
        ground.pass(0.15f);
        CHECK(glm::distance(ground.at(), from) < 0.4f);
        from = ground.at();
        ground.pass(0.2f);
        // Compared exactly: after the short slide that the check above allows, the player must not
        // creep at all.
        CHECK(ground.at() == from);
    }
    ground.player->hungry = 200;
    ground.stick(0, 1);
    ground.pass(0.1f);
    // Hunger slows the player: with the stick fully forward they reach 2.1 instead of 4.5.
    CHECK(ground.player->speed == doctest::Approx(2.1f));
}

TEST_CASE("the player copes with stairs, jumps, flight and low places") {
    Ground ground;
    for (int i = 0; i < 10; i++)
        ground.block({0, 0.09f + 0.18f * float(i) / 2, 5 + 0.3f * float(i)}, {4, 0.18f * float(i + 1), 0.3f});
    // Ten steps, each 0.18 m higher than the last, lead up to 1.8 m, and this platform continues
    // at the same height from z = 8 to 16. The climb is repeated for each subcase, all of which
    // start up here.
    ground.block({0, 0.9f, 12}, {4, 1.8f, 8});
    ground.stick(0, 1);
    ground.pass(2.2f);
    CHECK(ground.at().y == doctest::Approx(1.8f).epsilon(0.02));
    CHECK(ground.player->isGround);
    ground.stick(0, 0);

    SUBCASE("a jump rises, and ends on the ground") {
        // With this mode a press of the right shoulder button makes a jump. The subcases that fly
        // leave the mode as it is and hold the button down.
        ground.main->env1.flyMode = 1;
        ground.press("right shoulder");
        float highest = 0;
        for (int i = 0; i < 90; i++) ground.pass(1 / 60.f), highest = std::max(highest, ground.at().y - 1.8f);
        CHECK(highest > 0.4f);
        CHECK(highest < 0.8f);
        CHECK(!ground.player->isJump2);
        CHECK(ground.at().y == doctest::Approx(1.8f).epsilon(0.02));
    }
    SUBCASE("flight climbs while R is held, stays level with the stick, and ends on the ground") {
        input::sendPad("right shoulder", true);
        ground.pass(1);
        float high = ground.at().y;
        CHECK(high > 3.5f);
        input::sendPad("right shoulder", false);
        ground.stick(0, 1);
        ground.pass(0.5f);
        // Steering forward must neither lift nor lower the player. Once the stick is let go, two
        // seconds are enough to come down.
        CHECK(ground.at().y == doctest::Approx(high).epsilon(0.02));
        ground.stick(0, 0);
        ground.pass(2);
        CHECK(!ground.player->isJump);
        CHECK(ground.player->isGround);
    }
    SUBCASE("whoever freezes in flight stands in the ice as on the ground") {
        // The height of the hips over the player's position tells a standing body from a flying
        // one. It is measured before the flight and compared once the animation has stopped in the
        // ice.
        const auto hips = [&] { return ground.player->playerHipmaster->position().y - ground.at().y; };
        ground.pass(1);
        const float upright = hips();
        input::sendPad("right shoulder", true);
        ground.pass(1.5f);
        input::sendPad("right shoulder", false);
        REQUIRE(ground.player->isJump);
        REQUIRE(cover(*ground.player, Cover::ice));
        ground.pass(2);
        CHECK(ground.player->anim->speed == 0);
        CHECK(std::abs(hips() - upright) < 0.02f);
    }
    SUBCASE("in flight the head stays out of ceilings and walls") {
        const vec3 begin = ground.at();
        // The underside of the ceiling is 3.15 m above the feet. A rise of 1 to 1.4 m therefore
        // leaves between 1.75 and 2.15 m for the body.
        ground.block(begin + vec3(0, 3.2f, 0), {8, 0.1f, 8});
        ground.block(begin + vec3(0, 1.6f, 3.5f), {8, 3.2f, 0.1f});
        input::sendPad("right shoulder", true);
        ground.pass(2);
        CHECK(ground.at().y - begin.y > 1);
        CHECK(ground.at().y - begin.y < 1.4f);
        input::sendPad("right shoulder", false);
        ground.stick(0, 1);
        ground.pass(0.1f);
        // FlyMove is 3 as the player sets off, and must be 2 two seconds later, when the wall 3.45
        // m ahead has long been reached.
        CHECK(ground.player->anim->value("FlyMove") == 3);
        ground.pass(2);
        CHECK(ground.player->anim->value("FlyMove") == 2);
    }
    SUBCASE("nobody stands up under a table") {
        ground.press("b");
        REQUIRE(ground.player->isCrouch);
        // The underside of the board is 0.7 m above the ground, too low to stand under. It covers
        // 1 to 2 m ahead of the player, who creeps beneath it.
        ground.block(ground.at() + vec3(0, 0.75f, 1.5f), {2, 0.1f, 1});
        ground.stick(0, 1);
        ground.pass(0.7f);
        ground.stick(0, 0);
        CHECK(ground.player->object().position().z > 9);
        // An odd number of presses. If each of them changed the pose, the player would be standing
        // after the fifth, and the check would notice; after an even number they would be
        // crouching again.
        for (int i = 0; i < 5; i++) ground.press("b");
        CHECK(ground.player->isCrouch);
        CHECK(ground.player->anim->value("Crouch") > 0);
        ground.stick(0, 1);
        ground.pass(1);
        ground.stick(0, 0);
        ground.press("b");
        CHECK(!ground.player->isCrouch);
    }
    SUBCASE("under a window sill one gets up beside it") {
        ground.press("b");
        const vec3 wall = ground.at() + vec3(0, 0, 1.5f);
        ground.block(wall + vec3(0, 1.5f, 0), {4, 3, 0.2f});
        // The sill sticks out 0.2 m from the wall at a height of 0.85 m. To stand up, the player
        // has to be moved back from under it, by at least 5 cm.
        ground.block(wall + vec3(0, 0.9f, -0.2f), {4, 0.1f, 0.2f});
        ground.stick(0, 1);
        ground.pass(1.5f);
        ground.stick(0, 0);
        const float below = ground.at().z;
        ground.press("b");
        ground.pass(0.2f);
        CHECK(!ground.player->isCrouch);
        CHECK(ground.at().z < below - 0.05f);
    }
}

TEST_CASE("a sitting player stays on the seat, and walks off without a jolt") {
    Ground ground;
    create("Chair", {0, 0, 3});
    // The desk begins 0.3 m in front of the middle of the seat, so the player can't simply walk
    // straight ahead when they get up.
    ground.block({0, 0.35f, 3.55f}, {0.7f, 0.7f, 0.5f});  // a desk in front of it
    ground.player->object().setPosition({0, 0, 3});
    ground.player->isSitdown = true;
    ground.player->pose("SitDown", true);
    ground.pass(1);
    CHECK(ground.at() == vec3(0, 0, 3));
    vec3 before = ground.at();
    float fastest = 0;
    ground.stick(0, 1);
    for (int i = 0; i < 120; i++) {
        ground.pass(1 / 60.f);
        // std::exchange hands back the previous position and stores the new one, which gives the
        // way covered within a frame. Walking at 4.5 m/s makes 0.075 m, so a limit of 0.08 leaves
        // no room for a jump off the chair.
        fastest = std::max(fastest, glm::distance(ground.at(), std::exchange(before, ground.at())));
    }
    ground.stick(0, 0);
    CHECK(fastest < 0.08f);
    CHECK(ground.at().z > 5);
}

TEST_CASE("a thing held before sleeping or bathing is back in the hand when the player walks off") {
    Ground ground;
    Character& player = *ground.player;
    const std::pair<Pose, const char*> cases[] = {{Pose::sleep, "Axe"},
                                                  {Pose::bathe, "Axe"},
                                                  {Pose::soak, "Axe"},
                                                  {Pose::lie, "fastFood/tray2"},
                                                  {Pose::lie, "M4_Rifle"}};
    for (const auto& [rest, thing] : cases) {
        CAPTURE(int(rest));
        player.itemDelete();
        player.takeInHand(create(thing));
        takePose(player, rest);
        // The thing is only switched off while the player rests, and is still their holdItem.
        // Walking off switches it on again.
        CHECK_FALSE(player.holdItem->isOn());
        ground.pass(0.5f);
        ground.stick(0, 1);
        ground.pass(0.5f);
        ground.stick(0, 0);
        ground.pass(0.2f);
        CHECK(player.holdItem->isOn());
    }
    takePose(player, Pose::sleep);
    // Kept in a variable of its own, because the test still needs the thing after the player has
    // dropped it.
    const ObjectRef left = player.holdItem;
    player.ItemDrop();  // as when somebody carries the player away, or the player dies
    CHECK(left->isOn());
}

TEST_CASE("a swimming player lies in the water and is slower than on land") {
    Ground ground;
    ground.player->object().setPosition({0, -1.6f, -240});
    ground.stick(0, 1);
    ground.pass(1);
    const vec3 from = ground.at();
    ground.pass(0.5f);
    // On land half a second would take the player 2.25 m.
    CHECK(glm::distance(ground.at(), from) < 1.5f);
    CHECK(ground.player->anim->playing("Swim"));
    CHECK(std::abs(ground.player->anim->bone(Bone::hips)->position().y - waterSurface) < 0.25f);
    ground.stick(0, 0);
}

TEST_CASE("the camera keeps its tilt limits, and looks through a wall behind the player") {
    Ground ground;
    auto tilt = [&](float way) {
        input::sendAxis("right y", way);
        ground.pass(2);
        input::sendAxis("right y", 0);
        ground.pass(0.1f);
        return ground.eye->verticalAngle;
    };
    // A larger angle looks down more steeply. Two seconds of full stick are enough to reach either
    // limit.
    CHECK(tilt(-1) == 70);
    CHECK(tilt(1) == -20);
    ground.player->isCrouch = true;
    ground.pass(0.1f);
    // The tilt was left at -20, and crouching must raise it to 0 without any touch of the stick.
    CHECK(ground.eye->verticalAngle == 0);
    ground.player->isCrouch = false;

    // A wall comes nearer from behind, then the player runs along it while the camera turns.
    ObjectRef eye = ground.eye->object();
    ground.pass(1);
    CHECK(eye->position().z == doctest::Approx(-3.6f).epsilon(0.05));
    for (float wall : {-2.f, -1.f, -0.4f}) {
        // The value in the list is the side of the wall that faces the player, hence the 0.1 for
        // half its thickness. All three are nearer than the camera's usual 3.6 m, and the earlier
        // walls stay where they are.
        ground.block({0, 2, wall - 0.1f}, {50, 4, 0.2f});
        ground.pass(1 / 60.f);
        ground.pass(1);
        ground.checkSight();
    }
    ground.stick(1, 0);
    input::sendAxis("right x", 1);
    int near = 0, without = 0;
    for (int i = 0; i < 300; i++) {
        ground.pass(1 / 60.f);
        without += !ground.isHairInSight();
        near += glm::distance(eye->position(), ground.player->playerHead->position()) < 1.2f;
    }
    // Over five seconds of running and turning, the camera may come close for less than half a
    // second, and lose the hair for less than a third of one.
    CHECK(near < 30);
    CHECK(without < 20);
}

TEST_CASE("the camera looks over a flower bed behind the player") {
    Ground ground;
    for (float edge : {-2.f, -0.4f}) {
        CAPTURE(edge);
        // The front edge of the bed is 0.8 m from its middle. The camera must stay more than 3 m
        // back in both cases, even with the bed right behind the player.
        create("nature/flower bed", {0, 0, edge - 0.8f});
        ground.pass(1.5f);
        ground.checkSight();
        CHECK(ground.eye->object().position().z < -3);
    }
}

TEST_CASE("a machine behind the player doesn't hide them from the camera") {
    Ground ground;
    constexpr float side = -0.24f;
    create("machines/crane game", {0, 0, side - 0.612f});
    ground.pass(1.5f);
    const Ref<Camera> eye = Camera::main();
    const vec3 way = eye->subject - eye->object().position();
    // `through` is the distance from the camera at which the picture begins. That point has to lie
    // beyond the front of the machine, but at least 0.1 m before the subject, or the player would
    // be cut away as well.
    CHECK((eye->object().position() + normalized(way) * eye->through).z > side);
    CHECK(eye->through < glm::length(way) - 0.1f);
}

TEST_CASE("the camera keeps its distance when there is a gap between two lockers behind the player") {
    Ground ground;
    for (float side : {-0.9f, 0.9f}) create("furniture/shoesLocker", {side, 0, -1});
    ground.pass(1.5f);
    ground.checkSight();
}

TEST_CASE("lockers are cut away along their row, even where two of them meet") {
    Ground ground;
    // Six lockers of 0.85 m in a row, two of which meet at x = 0. The values of `aside` lie just
    // left and right of that joint.
    for (int i = -3; i < 3; i++) create("furniture/locker", {(i + 0.5f) * 0.85f, 0, -1});
    constexpr float face = -0.8f;
    const vec3 head = ground.player->playerHead->position();
    for (float aside : {-0.03f, -0.01f, 0.02f, 0.04f})
        for (float turn : {-30.f, 0.f, 30.f}) {
            CAPTURE(aside);
            CAPTURE(turn);
            const vec3 way = yaw(turn) * vec3(0, 0, -1);
            // Steps back from the chosen point on the lockers' face until z is 0. At a turn of 0
            // the line starts 0.8 m before the face; at 30 degrees it is about 0.92 m long and
            // starts 0.46 m further to the side. In each case it meets the face at `aside`.
            const vec3 from = vec3(aside, head.y, face) - way * (face / way.z);
            Cutaway cutaway;
            cutaway.standBehind(from, way, 2.4f, {.feet = {from.x, 0, from.z}, .look = from});
            cutaway.settle(from, from, true);
            // The cut has to follow the face of the row, with its normal along z. A cut that took
            // its direction from the edge between two lockers would be slanted.
            CHECK(cutaway.cuts()[0].z > 0.999f);
        }
}

TEST_CASE("a shelf that a wall's cut goes through is drawn whole or not at all") {
    Ground ground;
    constexpr float front = 0.36f;
    create("rooms/shoe shelf", {0, 0, 0});
    for (float reaches : {0.02f, 0.06f, 0.2f}) {
        CAPTURE(reaches);
        // A cut holds a normal and an offset, here the plane z = front - reaches. With 0.02 it
        // runs at z = 0.34, just behind the front of the shelf at 0.36.
        const std::array<vec4, 2> cuts{vec4(0, 0, 1, reaches - front), Camera::uncut[1]};
        CHECK(FurnitureAtWalls().look(cuts, {0, 0, 1}, false) != Camera::noPieces);
    }
}

TEST_CASE("on stairs, a low camera avoids people farther up, but not those on the next flight" * doctest::skip(slow)) {
    FirstDay world;
    world.play();
    Character &player = *person(world.main->playerNo), &other = FirstDay::pupil();
    const vec3 feet(-100.6f, 1.1f, 24.9f);
    const auto isMinded = [&](vec3 place) {
        other.object().setPosition(place);
        // The two places are close to each other on the plan, but the second is 2.3 m above the
        // player's feet and the first 0.8 m.
        return floorOfOthers(player, feet, feet - vec3(0, 0, 3), 1.6f).has_value();
    };
    CHECK(isMinded({-100.6f, 1.9f, 26.9f}));
    CHECK(!isMinded({-98.9f, 3.4f, 25}));
}

TEST_CASE("a drinking fountain is cut away with its wall, but a desk stays") {
    Ground ground;
    constexpr float cut = 0.12f;
    const auto isDrawn = [&](const char* model) {
        const ObjectRef piece = create(model, {0, 0, 0.2f});
        const vec4 place = FurnitureAtWalls().look({vec4(0, 0, 1, -cut), Camera::uncut[1]}, {-2, 0, 1}, false)[1];
        piece->destroy();
        ground.pass(0.1f);
        // A piece is a rectangle on the floor: x and y hold its lower corner, z and w the upper
        // one, in x and z. If its middle lies beyond the cut, on the far side of z = 0.12, the
        // thing counts as drawn.
        return (place.y + place.w) / 2 > cut;
    };
    CHECK(!isDrawn("interior/drinking fountain"));
    CHECK(isDrawn("furniture/office desk"));
}

TEST_CASE("a counter keeps its end when the stove beside it is cut away with the wall") {
    Ground ground;
    create("furniture/stove", {0, 0, 0});
    constexpr float end = -0.4f;
    // The counter is 1 m wide and ends at x = -0.4, where the stove begins. The stove's rectangle
    // has to reach nearly that far, to -0.35 at least, without crossing into the counter.
    create("furniture/kitchen counter", {end - 0.5f, 0, 0});
    const std::array<vec4, 2> cuts{vec4(-1, 0, 0, 0.3f), Camera::uncut[1]};
    const vec4 stove = FurnitureAtWalls().look(cuts, {-0.5f, 0, -1}, false)[1];
    CHECK(stove.x > end);
    CHECK(stove.x < -0.35f);
    CHECK(stove.y < -0.34f);  // including what sticks out at its front
}

TEST_CASE("in a full room, the furniture nearest to the player is cut away with the wall") {
    Ground ground;
    constexpr float wide = 0.65f;
    // Thirteen fridges stand in the row, but there is room for only eight pieces. The seven in the
    // middle, up to 1.95 m to either side, are the ones that must not be left out.
    for (int i = -6; i <= 6; i++) create("furniture/fridge", {float(i) * wide, 0, 0});
    const std::array<vec4, 2> cuts{vec4(0, 0, 1, 0), Camera::uncut[1]};
    const std::array<vec4, 8> pieces = FurnitureAtWalls().look(cuts, {0, 0, 1}, false);
    for (int i = -3; i <= 3; i++) {
        const float x = float(i) * wide;
        CAPTURE(x);
        CHECK(std::ranges::any_of(pieces, [&](const vec4& piece) { return piece.x < x && x < piece.z; }));
    }
}

TEST_CASE("a door that closes behind the player doesn't hide them from the camera") {
    Ground ground;
    constexpr float wall = -1.7f;
    // The walls leave a doorway from x = -0.5 to 0.5, right behind the player. The door in it then
    // closes step by step.
    for (float side : {-1.f, 1.f}) ground.block({side * 10.5f, 2, wall}, {20, 4, 0.2f});
    const ObjectRef leaf = create("doors/door", {0, 0, wall})->childNamed("door");
    const vec3 head = ground.player->playerHead->position();
    for (float open : {95.f, 60.f, 30.f, 10.f, 0.f}) {
        CAPTURE(open);
        leaf->setLocalRotation(yaw(open));
        ground.pass(1);
        ground.checkSight();
        const vec3 drawn = ground.eye->object().get<Camera>()->drawnFrom(head);
        CHECK(!lineBlocked(drawn, head, seesStandard | seesEffects));
    }
}

TEST_CASE("the camera keeps a little distance from a closed door") {
    Ground ground;
    constexpr float wall = 0.5f, door = -2.3f, half = 0.75f;
    for (float side : {-1.f, 1.f}) ground.block({wall, 2, door + side * (half + 10)}, {0.2f, 4, 20});
    create("doors/door", {wall, 0, door}, yaw(90));
    for (float turn : {-16.f, -14.f, -12.f}) {
        CAPTURE(turn);
        ground.eye->horizontalAngle = turn;
        ground.pass(1.5f);
        const Camera& camera = *ground.eye->object().get<Camera>();
        // When something is cut away, the camera may well stand in or behind a wall, and its
        // distance from the door says nothing. The check is for a camera in front of it all.
        if (camera.cuts == Camera::uncut)
            CHECK(touchingSphere(ground.eye->object().position(), 0.14f, seesStandard | seesEffects, false).empty());
    }
}

TEST_CASE("beside an open doorway the camera stays in the room, and a door in its way is hidden") {
    Ground ground;
    constexpr float wall = 0.5f, half = 0.7f, lintel = 2.1f;
    for (float side : {-1.f, 1.f}) ground.block({wall, 2, side * (half + 10)}, {0.2f, 4, 20});
    ground.block({wall, lintel + 1, 0}, {0.2f, 2, 2});
    ground.block({0, 2, -2.4f}, {20, 4, 0.2f});
    const ObjectRef eye = ground.eye->object();
    for (float turn : {-14.f, -30.f, 0.f}) {
        CAPTURE(turn);
        ground.eye->horizontalAngle = turn;
        ground.pass(1.5f);
        // Without walls, a camera 3 m behind the player would stand at x = 1.5 at a turn of -30
        // degrees, on the other side of the wall at 0.5. It must neither get there nor slip out
        // through the doorway.
        CHECK((eye->position().x < wall && eye->position().z > -2.4f));
    }
    const ObjectRef leaf = create("doors/door", {-0.48f, 0, 1.2f}, yaw(90))->childNamed("door");
    ground.eye->horizontalAngle = 180;
    for (float open : {-90.f, 0.f}) {
        leaf->setLocalRotation(yaw(open));
        ground.pass(1);
        // The camera now looks back along -z, and the door stands on its side of the player. The
        // leaf is in the way at -90 degrees, but not at 0, where it has to stay visible.
        CHECK(leaf->isHidden() == (open != 0));
    }
}

TEST_CASE("an easel right in front of the camera is hidden, but a parasol above it isn't") {
    Ground ground;
    // The camera's place on the floor. The things below are set down relative to it, 0.3 to 1 m
    // away.
    const vec3 eye = flat(ground.eye->object().position());
    struct Thing {
        const char* model;
        vec3 fromEye;
        bool goes;
    };
    constexpr Thing all[] = {{"furniture/plant", {0, 0, 0.3f}, true},
                             {"school/easel", {0, 0, 0.7f}, true},
                             {"structures/parasol", {0.4f, 0, 0.8f}, false},
                             {"shops/back door", {1, 0, -0.3f}, false}};
    for (const Thing& one : all) {
        CAPTURE(one.model);
        const ObjectRef thing = create(one.model, eye + one.fromEye);
        ground.pass(0.5f);
        CHECK(thing->isHidden() == one.goes);
        thing->destroy();
    }
    // On a shelf, where it hides nothing.
    const ObjectRef forSale = create("flowers/flower", eye + vec3(0, 1.3f, 0.4f));
    // As a trigger with a kinematic body, the flower stays up at 1.3 m instead of falling to the
    // floor.
    forSale->get<Collider>()->setTrigger(true);
    forSale->get<Body>()->setKinematic(true);
    ground.pass(0.5f);
    CHECK(!forSale->isHidden());
}

TEST_CASE("furniture is hidden when the camera is inside it") {
    Ground ground;
    for (const char* model : {"furniture/fridge", "furniture/wardrobe"}) {
        CAPTURE(model);
        const ObjectRef thing = create(model, {5, 0, 5});
        ground.pass(0.1f);
        CHECK(thingsAtEye({5, 1.3f, 5}, {8, 1.3f, 5}) == std::vector{thing});
        // From 0.9 m beside its middle, the camera is outside the thing, which must then stay
        // visible.
        CHECK(thingsAtEye({5.9f, 1.3f, 5}, {8, 1.3f, 5}).empty());
        thing->destroy();
    }
}

TEST_CASE("the player stays visible while the camera turns to a side with less room") {
    Ground ground;
    ground.block({2, 2, 0}, {0.2f, 4, 20});
    ground.pass(1);
    // Looking along -x puts the camera on the side of the wall, which stands just 1.9 m from the
    // player. The check runs all through the turn, since the camera has to come nearer before the
    // wall gets between them.
    ground.eye->face(-90);
    for (int frame = 0; frame < 30; frame++) {
        CAPTURE(frame);
        ground.pass(0.02f);
        CHECK(ground.isInSight());
    }
}

TEST_CASE("the camera doesn't look down on a player who stands at a wall beside a wardrobe") {
    Ground ground;
    for (float z : {-0.4f, 8.f}) ground.block({0, 1.35f, z}, {12, 2.7f, 0.2f});
    for (float x : {-2.6f, 4.f}) ground.block({x, 1.35f, 4}, {0.2f, 2.7f, 9});
    ground.block({0, 2.8f, 4}, {12, 0.2f, 9});
    // The wardrobe stands to the left of the player, 0.35 m from their middle, and the wall is 0.3
    // m behind them. Little is left for the camera except from above, which the limit of -0.3
    // forbids: that is about 17 degrees downwards.
    ground.block({-0.95f, 1.02f, -0.1f}, {1.2f, 2.04f, 0.4f});
    const Object& eye = ground.eye->object();
    for (float turn : {0.f, -50.f, 34.f}) {
        CAPTURE(turn);
        ground.eye->horizontalAngle = turn;
        ground.pass(1.5f);
        CHECK(ground.isInSight());
        CHECK(eye.forward().y > -0.3f);
        CHECK(glm::distance(eye.position(), ground.player->playerHead->position()) > 0.9f);
    }
}

TEST_CASE("near the corner of a room the camera shows nothing beyond the walls") {
    Ground ground;
    // The inner sides of the walls. The blocks are 0.2 m thick, so their middles lie 0.1 m further
    // out.
    const vec2 low(-1.2f, -0.45f), high(15, 15);  // x and z
    for (float x : {low.x - 0.1f, high.x + 0.1f}) ground.block({x, 2, 7}, {0.2f, 4, 20});
    for (float z : {low.y - 0.1f, high.y + 0.1f}) ground.block({7, 2, z}, {20, 4, 0.2f});
    const Camera& camera = *ground.eye->object().get<Camera>();
    const vec2 screen = screen::size();
    int near = 0;
    for (int turn = 0; turn < 16; turn++) {
        const float heading = ground.eye->horizontalAngle;
        CAPTURE(heading);
        ground.pass(1.2f);
        CHECK(ground.isHairInSight());
        near += glm::distance(camera.object().position(), ground.player->playerHead->position()) < 0.9f;
        // The direction chosen by the player.
        CHECK(std::abs(angleBetween(heading, yawOf(camera.object().forward()))) < 1);
        for (float side : {0.f, screen.x}) {
            vec3 from, way;
            camera.ray({side, screen.y / 2}, from, way);
            // The outermost lines of the picture, at the left and right edge, are followed for 40
            // m. Where the picture begins on each of them must be inside the room, or one could
            // look behind a wall.
            const vec3 seen = camera.drawnFrom(from + 40.f * way);  // the picture begins at this point
            CHECK((seen.x > low.x && seen.x < high.x && seen.z > low.y && seen.z < high.y));
        }
        ground.eye->horizontalAngle += 22.5f;
    }
    CHECK(near == 0);
}

TEST_CASE("the camera doesn't tilt down when the player runs towards it into a corner") {
    Ground ground;
    for (vec3 wall : {vec3(-2.1f, 2, 7), vec3(7, 2, -2.1f)})
        ground.block(wall, wall.x < 0 ? vec3(0.2f, 4, 18) : vec3(18, 4, 0.2f));
    ground.player->object().setPosition({2, 0, 2});
    ground.eye->face(45);
    ground.pass(1);
    ground.stick(0, -1);
    int floor = 0;
    for (int i = 0; i < 120; i++) {
        ground.pass(1 / 60.f);
        // Looking down by more than about 20 degrees counts. Not one of the 120 frames may do so.
        floor += ground.eye->object().forward().y < -0.35f;
    }
    ground.stick(0, 0);
    CHECK(floor == 0);
    // The walls' inner sides meet at (-2, -2). This makes sure that the player really got into the
    // corner, because a player who stopped earlier would leave the camera enough room.
    CHECK(flatDistance(ground.at(), {-2, 0, -2}) < 0.7f);
}

TEST_CASE("a player who backs into a corner stays near the middle of the picture" * doctest::skip(slow)) {
    FirstDay world;
    world.play();
    const Ref<Character> player = person(world.main->playerNo);
    const Ref<Camera> camera = player->cameraTransform->get<Camera>();
    const struct {
        std::string name;
        vec3 from;
        float heading;
    } corners[] = {{"the cafe", {-36, 0, 21.5f}, 110},
                   {"the martial arts hall", {-146.7f, 0, -37.9f}, 25},
                   {"a room of the school", {-123.6f, 4.4f, 27.3f}, 245},
                   {"a house", {8.5f, 0, -12.1f}, 155}};
    for (const auto& [name, from, heading] : corners) {
        CAPTURE(name);
        world.main->warp(player, from);
        player->object().setRotation(yaw(heading));
        world.pass(1);
        input::sendAxis("left y", -1);
        world.pass(1.5f);
        input::sendAxis("left y", 0);
        world.pass(1);
        const vec3 head = player->playerHead->position();
        // Turns the pixel into a value from -1 at the left edge to 1 at the right. On a picture
        // 1280 wide, x = 832 gives 0.3.
        const float right = camera->toScreen(head).x / screen::size().x * 2 - 1;
        CHECK(std::abs(right) < 0.4f);
        CHECK(camera->object().forward().y > -0.3f);  // not from above the hair
        CHECK(std::abs(angleBetween(heading, yawOf(camera->object().forward()))) < 45);
    }
}

TEST_CASE("a player in a corner beside a pillar is visible, and not from above" * doctest::skip(slow)) {
    FirstDay world;
    world.play();
    const Ref<Character> player = person(world.main->playerNo);
    const Ref<Camera> camera = player->cameraTransform->get<Camera>();
    for (float heading : {275.f, 295.f})
        for (vec3 place : {vec3(-86.5f, 4.4f, 27.1f), vec3(-85.6f, 4.4f, 28.9f)}) {
            CAPTURE(heading);
            world.main->warp(player, place);
            player->object().setRotation(yaw(heading));
            world.pass(2);
            // This limit and the next check belong together: from straight above, the head would
            // be visible as well.
            CHECK(camera->object().forward().y > -0.3f);
            CHECK(camera->seesPoint(player->playerHead->position()));
        }
}

TEST_CASE("a player who runs towards the camera at the end of a corridor isn't seen from above") {
    Ground ground;
    for (float side : {-1.6f, 1.6f}) ground.block({side, 2, 8}, {0.2f, 4, 20});
    ground.block({0, 2, -2.1f}, {3.4f, 4, 0.2f});
    ground.player->object().setPosition({0, 0, 2});
    ground.eye->face(-20);
    ground.pass(1);
    ground.stick(0, -1);
    ground.pass(1.5f);
    CHECK(ground.eye->object().forward().y > -0.2f);
    const vec3 corner = ground.at();
    ground.pass(1);
    ground.checkSight();
    // The stick is still held back during this second, and the camera may go on moving. The
    // walking direction must not follow it, or the player would leave the corner unasked.
    CHECK(ground.at() == corner);  // the player doesn't walk off as the view changes
    input::sendAxis("right x", 0.5f);
    ground.pass(0.5f);
    input::sendAxis("right x", 0);
    CHECK(ground.at() != corner);  // changes once the stick turns the camera
    ground.stick(0, 0);
}

TEST_CASE("the picture doesn't zoom when the player turns round and walks towards a camera before a wall") {
    Ground ground;
    ground.block({0, 2, -2.8f}, {20, 4, 0.2f});
    ground.pass(1);
    const Camera& camera = *ground.eye->object().get<Camera>();
    const float usual = camera.fieldOfView;
    ground.stick(0, -1);
    for (int i = 0; i < 30; i++) {
        ground.pass(1 / 60.f);
        // The camera may widen its view a little when it has no room to move back, by less than 4
        // degrees. Checked in each frame, as the player closes in on the wall behind the camera.
        CHECK(camera.fieldOfView < usual + 4);
    }
    ground.stick(0, 0);
}

TEST_CASE("a player in a doorway with the end of a wall behind them stays visible") {
    Ground ground;
    ground.block({0.7f, 2, 4.8f}, {0.2f, 4, 10});
    ground.block({5.6f, 2, -0.2f}, {10, 4, 0.2f});
    ground.block({-4.4f, 3.2f, -0.2f}, {10, 2, 0.2f});
    // With these headings the camera wants to be to the right of the player, where two walls meet
    // in a corner 0.6 m away.
    for (float heading : {-115.f, -90.f, -70.f}) {
        CAPTURE(heading);
        ground.eye->horizontalAngle = heading;
        ground.pass(1.5f);
        ground.checkSight();
        CHECK(glm::distance(ground.eye->object().position(), ground.player->playerHead->position()) > 1);
    }
}

TEST_CASE("a seat in front of a wall stays visible while the player sits on it") {
    Ground ground;
    ground.block({0, 2, -0.8f}, {20, 4, 0.2f});
    const ObjectRef sofa = create("furniture/sofa", {0, 0, 0});
    ground.player->sitDown(*sofa);
    ground.eye->horizontalAngle = 0;
    ground.pass(1.5f);
    const Camera& camera = *ground.eye->object().get<Camera>();
    // The wall is right behind the sofa, so the camera looks through it. If nothing were cut away,
    // there would be no piece to check.
    REQUIRE(camera.cuts != Camera::uncut);
    // The rectangle has to contain the middle of the sofa and at least half a metre to either side
    // of it.
    const vec4 seat = camera.pieces[0];
    CHECK((seat.x < -0.5f && seat.z > 0.5f && seat.y < 0 && seat.w > 0));
}

TEST_CASE("the camera moves round corners smoothly, and never comes too close to the player") {
    Ground ground;
    ground.block({-6, 2, 4}, {10.8f, 4, 0.2f});  // a wall with a doorway
    ground.block({6, 2, 4}, {10.8f, 4, 0.2f});
    ground.stick(0, 1);
    ground.pass(1.05f);
    REQUIRE(ground.at().z > 4.2f);
    ground.stick(1, 0);  // along the wall's other side
    const Object& eye = ground.eye->object();
    // Measured from the player, so that their own running doesn't count as a movement of the
    // camera.
    vec3 before = eye.position() - ground.at();
    float fastest = 0;
    for (int i = 0; i < 60; i++) {
        ground.pass(1 / 60.f);
        const vec3 now = eye.position() - ground.at();
        fastest = std::max(fastest, glm::distance(now, before));
        before = now;
        CHECK(glm::distance(eye.position(), ground.player->playerHead->position()) > 0.25f);
    }
    ground.checkSight();
    // At most 0.6 m within a frame, even while the camera comes through the doorway, which is 1.2
    // m wide.
    CHECK(fastest < 0.6f);
    ground.stick(0, 0);
}

TEST_CASE("the camera keeps its place behind a car that drives out through a gate") {
    Ground ground;
    for (float side : {-1.f, 1.f}) ground.block({side * 12, 0.8f, 0}, {21, 1.6f, 0.15f});
    const ObjectRef car = createObject("Car");
    CameraRoom room;
    for (int i = -60; i < 60; i++) {
        ground.pass(1 / 60.f);
        // The car moves 0.15 m forward and 0.1 m sideways in each frame, and passes the gate, 3 m
        // wide, at i = 0. The camera's place is 2.4 m high and the walls are 1.6 m, so it has no
        // reason to leave it.
        const vec3 feet = vec3(0.1f, 0, 0.15f) * float(i), look = feet + vec3(0, 0.85f, 0),
                   orbit = look + vec3(0, 1.55f, -7.3f);
        const vec3 eye = room.eyeFor({.feet = feet, .look = look, .orbit = orbit, .size = 2, .own = car});
        CHECK(glm::distance(eye, orbit) < 0.05f);
    }
}

TEST_CASE("a car stays in the middle of the picture, however fast the player turns the view") {
    Ground ground;
    const ObjectRef car = createObject("Car");
    CameraRoom room;
    const vec3 look(0, 0.85f, 0);
    // Five degrees in each frame are 300 in a second. The camera must be at its new place in the
    // same frame: if it trailed behind, the car would slide to the side of the picture.
    for (float turn = 0; turn < 360; turn += 5) {
        ground.pass(1 / 60.f);
        const vec3 orbit = look + yaw(turn) * vec3(0, 1.55f, -7.3f);
        CHECK(glm::distance(room.eyeFor({.feet = vec3(0), .look = look, .orbit = orbit, .size = 2, .own = car}),
                            orbit) < 0.05f);
    }
}

TEST_CASE("the camera keeps its distance when a motorbike drives under a water slide") {
    Ground ground;
    ground.block({0, 2.1f, 0}, {20, 0.1f, 1});
    const ObjectRef motorbike = createObject("Bike");
    CameraRoom room;
    for (int i = -40; i < 60; i++) {
        ground.pass(1 / 60.f);
        // The line from the camera to the motorbike runs between 0.95 and 1.35 m above the ground,
        // and the slide begins at 2.05 m. It passes overhead and must not pull the camera in.
        const vec3 feet = vec3(0, 0, 0.15f) * float(i), look = feet + vec3(0, 0.95f, 0);
        const vec3 eye =
            room.eyeFor({.feet = feet, .look = look, .orbit = look + vec3(0, 0.4f, -4.8f), .own = motorbike});
        CHECK(glm::distance(eye, look) > 2);
    }
}

TEST_CASE("a player who walks along a wall goes straight, and stays near the middle of the picture") {
    // Degrees by which the camera is turned away from the wall, so that it would be inside it.
    constexpr float away = 15;
    for (float side : {-1.f, 1.f}) {
        CAPTURE(side);
        Ground ground;
        ground.block({side * 0.45f, 1.5f, 10}, {0.1f, 3, 40});
        ground.eye->face(-side * away);
        const float ahead = glm::radians(side * away);
        // The stick is turned back by the angle that the camera is turned away, so the two cancel
        // out and the player walks along +z. For a wall on the right the camera looks at -15
        // degrees and the stick points to +15.
        ground.stick(std::sin(ahead), std::cos(ahead));
        ground.pass(1);
        const Camera& camera = *ground.eye->object().get<Camera>();
        for (int i = 0; i < 60; i++) {
            ground.pass(1 / 60.f);
            const vec3 head = ground.player->playerHead->position();
            CHECK(std::abs(camera.toScreen(head).x / screen::size().x - 0.5f) < 0.25f);
            CHECK(glm::distance(camera.object().position(), head) > 2.2f);
        }
        // The camera may swing away from the wall during the walk. If the stick followed it, the
        // player would drift off to the side.
        CHECK(std::abs(ground.at().x) < 0.1f);
        const float seen = yawOf(camera.object().forward());
        ground.stick(0, 0);
        ground.pass(1);
        // The view stays when the player stops.
        CHECK(std::abs(angleBetween(seen, yawOf(camera.object().forward()))) < 3);
    }
}

TEST_CASE("a player who runs sideways past a merry-go-round stays visible") {
    for (float side : {-1.f, 1.f}) {
        CAPTURE(side);
        Ground ground;
        const ObjectRef round = createObject("carousel");
        round->setPosition({side * 6, 2, -5.35f});
        round->add<Collider>()->setShape(Collider::Shape::cylinder, {5, 4, 0});
        ground.stick(side, 0);
        int hidden = 0;
        for (int i = 0; i < 160; i++) {
            ground.pass(1 / 60.f);
            // A player who has faded counts as hidden too, since a camera that comes too close
            // could otherwise pass. Fewer than 10 of the 160 frames may be lost.
            hidden += !ground.isInSight() || ground.player->modelObject->get<Figure>()->solid < 0.5f;
        }
        CHECK(hidden < 10);
        ground.stick(0, 0);
    }
}

TEST_CASE("the player stays visible while the camera turns between posts under a low ceiling") {
    Ground ground;
    for (vec3 post : {vec3(1.6f, 1.5f, -1.2f), {-1, 1.5f, -2.2f}, {0.4f, 1.5f, 2.6f}})
        ground.block(post, {0.3f, 3, 0.3f});
    ground.block({0, 2.5f, 0}, {20, 0.2f, 20});
    ground.block({-2, 1.5f, 0}, {0.2f, 3, 20});
    const Object& eye = ground.eye->object();
    for (float tilt : {12.f, -20.f}) {
        ground.eye->verticalAngle = tilt;
        ground.pass(1);
        input::sendAxis("right x", 0.9f);
        float fastest = 0, lowest = 9, before = glm::distance(eye.position(), ground.at());
        int hidden = 0;
        for (int i = 0; i < 200; i++) {
            ground.pass(1 / 60.f);
            const float away = glm::distance(eye.position(), ground.at());
            // The change of distance within a frame, for which std::exchange keeps the last value.
            // A camera that jumps back and forth between the posts would show up here.
            fastest = std::max(fastest, std::abs(away - std::exchange(before, away)));
            lowest = std::min(lowest, eye.position().y);
            hidden += !ground.isInSight();
        }
        input::sendAxis("right x", 0);
        CHECK(hidden < 5);  // while a post passes in front
        CHECK(fastest < 0.3f);
        CHECK(lowest > 0.7f);  // the player isn't seen from below
    }
}

/// A standing person that the player can talk with.
static Character& partnerAt(Ground& ground, vec3 at) {
    const ObjectRef root = create("Velmora/player");
    create("Velmora/f02_h_noRag", root);
    root->setPosition(at);
    Main::chcc.push_back(root->get<Character>());
    Main::chcc.back()->no = 3;
    ground.main->talkWindow = createObject("Talk");
    return *Main::chcc.back();
}

TEST_CASE("after a talk the camera stays until the other person has answered or the player moves") {
    for (bool movesOn : {false, true}) {
        Ground ground;
        Character &player = *ground.player, &other = partnerAt(ground, {0, 0, 0.9f});
        ground.pass(0.1f);
        REQUIRE(startTalk(player, other));
        ground.pass(0.1f);
        const Object& eye = ground.eye->object();
        const vec3 there = eye.position();
        // Usually the camera is more than 2.7 m behind the player, so this shows that the talk has
        // moved it.
        CHECK(there.z > -2.5f);  // beside the two people
        ground.main->talkWindow->setOn(false);
        leaveTalk(player);
        ground.pass(1);
        // Although the window is closed and the player has left the talk, the camera waits for the
        // other person. Either of the two events below ends this, and within 0.1 seconds the
        // camera is behind the player again.
        CHECK(glm::distance(eye.position(), there) < 0.2f);
        CHECK(eye.get<Camera>()->seesPoint(other.playerHead->position()));
        if (movesOn)
            ground.stick(0.6f, 0);
        else
            other.stopTaklingEachOther();
        ground.pass(0.1f);
        CHECK(eye.position().z < -2.7f);
        const auto from = [&](const Character& who) { return yawOf(who.playerHead->position() - eye.position()); };
        if (!movesOn) CHECK(std::abs(angleBetween(from(player), from(other))) > 5);  // not hidden by the player's head
        ground.stick(0, 0);
    }
}

TEST_CASE("after a talk the camera looks in the same direction as before") {
    Ground ground;
    Character &player = *ground.player, &other = partnerAt(ground, {0, 0, 0.9f});
    constexpr float show = 120;
    // A direction that neither the player nor the partner has, so that the camera can't end up
    // there by chance.
    ground.eye->horizontalAngle = show;
    ground.pass(0.1f);
    REQUIRE(startTalk(player, other));
    ground.pass(0.1f);
    ground.main->talkWindow->setOn(false);
    leaveTalk(player);
    other.stopTaklingEachOther();
    ground.pass(0.1f);
    CHECK(std::abs(angleBetween(show, yawOf(ground.eye->object().forward()))) < 5);
}

TEST_CASE("a player who walks on after a talk walks away from the camera") {
    Ground ground;
    // The partner stands behind the player, so the talk changes where the camera looks.
    Character &player = *ground.player, &other = partnerAt(ground, {0.3f, 0, -0.9f});
    ground.pass(0.5f);
    REQUIRE(startTalk(player, other));
    ground.pass(0.5f);
    const Object& eye = ground.eye->object();
    const vec3 looked = eye.forward(), from = ground.at();
    ground.main->talkWindow->setOn(false);
    leaveTalk(player);
    ground.pass(0.5f);
    ground.stick(0, 0.8f);
    ground.pass(1);
    ground.stick(0, 0);
    CHECK(glm::dot(eye.forward(), looked) > 0);
    // Pushing the stick forward must lead along the view of the talk, by more than 0.5 m, and not
    // back along the old one towards the camera.
    CHECK(glm::dot(ground.at() - from, looked) > 0.5f);
}

TEST_CASE("two people who sit face to face are seen from the side until the player turns the view") {
    // From behind the player across a small table, and from behind the partner across a wide one.
    for (auto [from, wide] : {std::pair(0.f, 1.6f), {180.f, 2.8f}}) {
        CAPTURE(from);
        Ground ground;
        const ObjectRef root = create("Velmora/player");
        create("Velmora/f02_h_noRag", root);
        Main::chcc.push_back(root->get<Character>());
        Character &player = *ground.player, &other = *Main::chcc.back();
        other.no = 3;
        player.sitDown(*create("Chair", {0, 0, 0}));
        const ObjectRef across = create("Chair", {0, 0, wide});
        across->setRotation(yaw(180));
        other.sitDown(*across);
        ground.eye->horizontalAngle = from;
        // 1 when the camera looks from the side, 0 when it looks along the line between the two. A
        // value of 0.85 is about 58 degrees off that line, and 0.3 about 17.
        const auto aside = [&] { return std::abs(std::sin(glm::radians(ground.eye->horizontalAngle))); };
        ground.pass(2);
        CHECK(aside() > 0.85f);
        input::sendAxis("right x", 1);
        while (aside() > 0.3f) ground.pass(1 / 60.f);
        input::sendAxis("right x", 0);
        ground.pass(1);
        // A second after the stick is let go, the camera must still be near the direction that the
        // player chose, and not on its way back to the side.
        CHECK(aside() < 0.5f);
    }
}

TEST_CASE("the camera shows a caught player and their captor, even beside a shelf") {
    for (float side : {0.f, 90.f, 180.f, 270.f}) {
        CAPTURE(side);
        Ground ground;
        const ObjectRef root = create("Velmora/player");
        create("Velmora/f02_h_noRag", root);
        root->setPosition({0, 0, 0.9f});
        Main::chcc.push_back(root->get<Character>());
        Main::chcc.back()->no = 3;
        const bool isAcross = side == 90 || side == 270;
        // At 90 and 270 degrees the shelf runs alongside both people, 0.7 m from them. At 0 it
        // stands behind the captor, and at 180 behind the player.
        ground.block(yaw(side) * vec3(0, 0, isAcross ? 0.7f : 1.6f) + vec3(0, 0.65f, 0),
                     isAcross ? vec3(0.5f, 1.3f, 6) : vec3(6, 1.3f, 0.5f));
        Character& player = *ground.player;
        player.endedBy = 3;
        player.object().setRotation(yaw(side));
        player.isCrouch = true;  // bowing
        Main::isGameOver = true;
        ground.pass(2);
        const Camera& camera = *ground.eye->object().get<Camera>();
        const vec3 eye = camera.object().position();
        for (const Ref<Character>& who : {ground.player, Main::chcc.back()}) {
            CHECK(camera.seesPoint(who->playerHead->position()));
            CHECK(!lineBlocked(eye, who->object().position() + vec3(0, 0.5f, 0)));
        }
        // From straight behind or along the player's look, one of the two could hide the other.
        CHECK(std::abs(angleBetween(yawOf(camera.object().forward()), side)) > 45);
        Main::isGameOver = false;
    }
}

TEST_CASE("a selfie shows the player's face, even after they walk") {
    Ground ground;
    ground.main->SmartPhoneFrame = createObject("Phone")->add<Picture>();
    ground.main->selfieMode = true;
    for (vec2 way : {vec2(0, 1), vec2(1, 0), vec2(0, -1), vec2(-0.7f, 0.7f)}) {
        CAPTURE(way.x);
        CAPTURE(way.y);
        const vec3 ahead = ground.player->object().forward();
        ground.stick(way.x, way.y);
        ground.pass(0.05f);
        if (way.y == 1) CHECK(glm::dot(ground.player->object().forward(), ahead) > 0.9f);  // towards the camera
        ground.pass(0.3f);
        ground.stick(0, 0);
        ground.pass(2);
        // The camera looks against the direction in which the player looks, within about 26
        // degrees, and so sees the face. The two seconds before let it come round after the walk.
        CHECK(glm::dot(ground.eye->object().forward(), ground.player->object().forward()) < -0.9f);
    }
}

TEST_CASE("a tiny player's phone is held up to the face of a person nearby, not to people upstairs") {
    Ground ground;
    ground.main->SmartPhoneFrame = createObject("Phone")->add<Picture>();
    ground.player->titan = 0.1f;
    for (vec3 place : {vec3(0, 0, 2), vec3(0, 8.8f, 20)}) {
        const ObjectRef root = createObject("Somebody");
        // The size of the list before the person is added, which is the place they will get: 3 for
        // the first and 4 for the second.
        root->add<Character>()->no = int(Main::chcc.size());
        root->setPosition(place);
        Main::chcc.push_back(root->get<Character>());
    }
    ground.pass(3);
    const float eye = ground.eye->object().position().y;
    // The height of a face on the player's own floor. A tenth of the usual size would leave the
    // camera far below 1 m, and the person upstairs, whose feet are at 8.8 m, would draw it far
    // above 1.8 m.
    CHECK(eye > 1);
    CHECK(eye < 1.8f);
}

TEST_CASE("the camera doesn't see through walls in first-person view") {
    Ground ground;
    ground.main->env1.Fps = true;
    ground.block({0, 2, 3.1f}, {20, 4, 0.2f});
    ground.stick(0, 1);
    ground.pass(2);
    CHECK(ground.at().z > 2.7f);
    const Object& eye = ground.eye->object();
    const float nearest = eye.get<Camera>()->nearest;
    // The picture begins at `nearest` in front of the eye. That point has to stay before the
    // wall's side at z = 3, not just the eye itself.
    CHECK(eye.position().z + nearest < 3);
    ground.player->isCrouch = true;
    ground.pass(0.5f);
    CHECK(eye.position().z + nearest < 3);
    ground.stick(0, 0);
    ground.main->env1.Fps = false;  // back to third person, with a wall behind the player
    ground.block({0, 2, ground.at().z - 1}, {20, 4, 0.2f});
    ground.pass(1 / 60.f);
    // In the very first frame the camera must already keep to the near side of the new wall, 0.9 m
    // behind the player. Starting from its usual distance would show the other side for a moment.
    CHECK(flatDistance(eye.position(), ground.at()) < 1);
}

TEST_CASE("the mouse turns the camera while the player walks with the keyboard") {
    Ground ground;
    using Phase = input::Finger::Phase;
    auto mouse = [](Phase phase, float x) {
        input::send(
            {.kind = input::Event::Kind::finger, .phase = phase, .position = {x, 300}, .device = input::Device::mouse});
    };
    input::sendKey("w", true);
    ground.pass(0.2f);
    CHECK(ground.at().z > 0.5f);
    const float before = ground.eye->horizontalAngle;
    mouse(Phase::began, 400);
    for (float x = 400; x < 800; x += 40) mouse(Phase::moved, x + 40), ground.pass(1 / 60.f);
    ground.pass(0.2f);  // the camera stops together with the mouse
    // Ten moves of 40 pixels make 400 out of 1280, which turns the camera by 56.25 degrees.
    CHECK(angleBetween(before, ground.eye->horizontalAngle) ==
          doctest::Approx(400 / 1280.f * 150 * 1.2f).epsilon(0.02));
    mouse(Phase::ended, 800);
    input::sendKey("w", false);
    ground.pass(0.1f);
}

TEST_CASE("a passenger stays in the picture while the bus drives") {
    Ground ground;
    const ObjectRef bus = createObject("bus");
    bus->add<Collider>()->setShape(Collider::Shape::box, {3, 0.2f, 12});
    ground.player->object().setPosition({0, 0.2f, 0});
    ground.pass(0.5f);
    // The player counts as a passenger because they stand on a thing with this name. Otherwise the
    // bus would drive away beneath them.
    REQUIRE(ground.player->isBus);
    ground.eye->horizontalAngle = 90;  // out of the bus's side window
    for (int frame = 0; frame < 120; frame++) {
        bus->setPosition(bus->position() + vec3(0, 0, 0.15f));
        ground.pass(1 / 60.f);
    }
    CHECK(ground.at().z > 10);
    const Object& eye = ground.eye->object();
    // The bus covers 18 m in two seconds, at right angles to the view. A camera that lagged behind
    // would look past the player.
    CHECK(std::abs(angleBetween(yawOf(ground.at() - eye.position()), yawOf(eye.forward()))) < 5);
}

TEST_CASE("the view turns with the device") {
    Ground ground;
    Main::vr = Main::turningView;
    input::setGyroscope(true);
    input::sendTurn({0, 0, 0});
    ground.pass(1);
    const Object& eye = ground.eye->object();
    CHECK(glm::dot(eye.forward(), {0, 0, 1}) > 0.95f);
    input::sendTurn({0, glm::radians(60.f), 0});  // to the left, as seen by the person holding the device
    ground.pass(1);
    input::sendTurn({0, 0, 0});
    // A turn of +60 degrees of the device gives a heading of -60, as headings grow to the right.
    CHECK(std::abs(angleBetween(yawOf(eye.forward()), -60)) < 5);
    input::setGyroscope(false);
    // `vr` is static and would change the view in later tests.
    Main::vr = Main::usualView;
}

TEST_CASE("a vault ends behind the box, and an interrupted player can move again") {
    Ground ground;
    ObjectRef box = create("furniture/vaulting horse", {0, 0.9f, 5});
    // Raises the ground round the box to 0.9 m, the height at which the box and the player are
    // placed.
    ground.block({0, 0.45f, 5}, {10, 0.9f, 20});
    ground.player->object().setPosition({0, 0.9f, 2.5f});
    ground.pass(0.3f);
    // From 2.5 m away the box isn't offered yet, so the check after the walk shows that coming
    // closer is what does it.
    CHECK(!ground.player->pickupItemObj);
    ground.stick(0, 1);  // until the box is in reach
    ground.pass(0.6f);
    ground.stick(0, 0);
    ground.pass(0.3f);
    CHECK(ground.player->pickupItemObj == box);
    ground.press("a");
    CHECK(ground.player->freeze);
    SUBCASE("to its end") {
        ground.pass(0.8f);  // by then the movement has landed
        CHECK(ground.at().z > 5.6f);
        CHECK(ground.at().y == doctest::Approx(0.9f).epsilon(0.05));
        ground.pass(0.2f);
    }
    // No frame passes before the last check: stopAll itself has to release the player.
    SUBCASE("interrupted") { ground.player->stopAll(); }
    CHECK(!ground.player->freeze);
}

TEST_CASE("the player can reach a thing behind a counter, but not behind a wall") {
    Ground ground;
    const ObjectRef apple = create("foods/apple", ground.at() + vec3(0, 0.1f, 0.75f));
    float height = 0;
    SUBCASE("a counter") { height = 1; }
    SUBCASE("a wall") { height = 3; }
    // The barrier stands between the player and the apple, 0.45 m ahead, and its height is the
    // only difference between the two cases. At 1 m one can reach over it, at 3 m not.
    ground.block(ground.at() + vec3(0, height / 2, 0.45f), {4, height, 0.1f});
    ground.pass(0.3f);
    CHECK((ground.player->pickupItemObj == apple) == (height == 1));
}

TEST_CASE("the player pushes a cart up to a wall, but not into it") {
    Ground ground;
    const vec3 from = ground.at();
    ground.block(from + vec3(0, 1.5f, 4), {6, 3, 0.2f});
    ground.player->takeInHand(create("cart"));
    ground.stick(0, 1);
    ground.pass(2);
    ground.stick(0, 0);
    // The way left between the player and the wall, whose near side is 3.9 m from the start. It
    // has to hold the cart in front of them, so more than 1.1 m must remain.
    const float left = from.z + 3.9f - ground.at().z;
    CHECK(left > 1.1f);
    CHECK(left < 1.4f);
}

TEST_CASE("carried furniture doesn't go into a wall, and the player can walk along the wall with it") {
    Ground ground;
    const vec3 from = ground.at();
    ground.block(from + vec3(0, 1.5f, 4), {12, 3, 0.2f});
    const ObjectRef piece = create("kagu/kaguChair1");
    carryFurniture(*ground.player, piece);
    ground.stick(0, 1);
    ground.pass(2);
    const FurnitureBox box(*piece);
    const auto farSide = [&] {
        // Takes the larger of the two ends, since it depends on how the piece is turned which of
        // them faces the wall. The wall's near side is at 3.9 m, and the limit allows 5 cm beyond
        // it.
        return std::max(piece->toWorld({0, 0, box.low.z}).z, piece->toWorld({0, 0, box.high.z}).z) - from.z;
    };
    CHECK(farSide() > 3.7f);
    CHECK(farSide() < 3.95f);
    const float before = ground.at().x;
    ground.stick(0.7f, 0.7f);
    ground.pass(1);
    ground.stick(0, 0);
    // The wall stops the half of the movement that leads into it. The other half has to remain, or
    // the player would be stuck there with the furniture.
    CHECK(std::abs(ground.at().x - before) > 1);
}

TEST_CASE("a person whose chair is pulled away falls, and can move again afterwards") {
    Ground ground;
    ObjectRef seat = create("Chair", {0, 0, 3});
    ObjectRef root = create("Velmora/npc", {0, 0, 3});
    create("Velmora/f02_h_noRagNPC", root);
    Ref<Character> guest = root->get<Character>();
    guest->no = 3;
    guest->height = 1;
    Main::chcc.push_back(guest);
    ground.pass(0.1f);
    guest->isSitdown = true;
    // The chair is reserved under the guest's number, which ties the two together for slipDown.
    seat->getBelow<chair>()->reserveNo = 3;
    ground.main->CafeChair = {seat};
    ground.player->start(ground.player->slipDown(seat));
    ground.pass(0.1f);
    CHECK(guest->wait);
    CHECK(!guest->isSitdown);
    CHECK(glm::distance(seat->position(), {0, 0, 3}) == doctest::Approx(0.5f));
    SUBCASE("to its end") {
        ground.pass(6.1f);
        CHECK(guest->targetNo == 2);
        ground.pass(3);  // a fright
    }
    // Whoever stops the player halfway must not leave the guest waiting or the chair out of its
    // place. Both are put right at once, since no frame passes before the checks.
    SUBCASE("interrupted") { ground.player->stopAll(); }
    CHECK(!guest->wait);
    CHECK(glm::distance(seat->position(), {0, 0, 3}) < 0.01f);
}

TEST_CASE("a player who pushes against a wall no longer seems to run") {
    Ground ground;
    ground.block({0, 1, 3}, {4, 2, 0.2f});
    ground.stick(0, 1);
    ground.pass(0.3f);
    CHECK(ground.player->anim->value("speed") > 2);
    ground.pass(1.5f);
    // The stick is still held forward. The animation follows the way really covered, which is none
    // at the wall, and picks up again when the player turns back.
    CHECK(ground.player->anim->value("speed") < 0.3f);
    ground.stick(0, -1);
    ground.pass(0.3f);
    CHECK(ground.player->anim->value("speed") > 2);
}

namespace {
struct Fight : Ground {
    ObjectRef root = create("Velmora/player");  ///< the opponent, who stays where the test puts them
    Fight() {
        create("Velmora/f02_h_noRag", root);
        Ref<Character> other = root->get<Character>();
        other->no = 5;
        other->setEnabled(false);
        // The opponent has number 5 and so needs place 5 in the list. The places between them and
        // the player stay empty.
        Main::chcc.resize(6);
        Main::chcc[5] = other;
        main->inAttack = true;
    }
};
}  // namespace

TEST_CASE_FIXTURE(Fight,
                  "in a fight the camera moves aside to show both people, and returns unless the player turns it") {
    root->setPosition(at() + vec3(0, 0, 0.9f));
    const auto heading = [&] { return yawOf(camera->forward()); };
    pass(0.8f);
    const vec3 from = camera->position();
    // Seen from the camera, the two must be more than 6 degrees apart, so that neither covers the
    // other.
    CHECK(std::abs(angleBetween(yawOf(at() - from), yawOf(root->position() - from))) > 6);
    CHECK(player->modelObject->getBelow<Figure>()->solid == 1);
    // The step aside is kept apart from the angle that the player has chosen. If it were added
    // there, pushing the stick forward would suddenly lead elsewhere.
    CHECK(eye->horizontalAngle == 0);  // the direction of the left stick hasn't changed
    SUBCASE("nobody turns the view") {
        main->inAttack = false;
        pass(4);
        CHECK(std::abs(angleBetween(heading(), 0)) < 1);
    }
    SUBCASE("a hand does") {
        input::sendAxis("right x", 0.3f);
        pass(0.5f);
        input::sendAxis("right x", 0);
        main->inAttack = false;
        pass(0.1f);
        const float left = heading();
        pass(4);
        // After the player has used the right stick, the view is theirs: the end of the fight must
        // not turn it back.
        CHECK(std::abs(angleBetween(heading(), left)) < 1);
    }
}

TEST_CASE_FIXTURE(Ground, "the camera doesn't rise above the gondola when the player kicks inside it") {
    createObject("FerrisWheel")->add<Collider>()->setShape(Collider::Shape::box, {3, 0.2f, 3});
    player->object().setPosition({0, 0.2f, 0});
    pass(1);
    REQUIRE(player->busName == "FerrisWheel");
    const float before = camera->position().y;
    main->inAttack = true;
    pass(1);
    // In a gondola there is no room to step aside or climb, so the fight may change the camera's
    // height by less than 0.2 m.
    CHECK(std::abs(camera->position().y - before) < 0.2f);
}

TEST_CASE_FIXTURE(Fight, "before a fight the camera moves aside only to show a person who hunts the player") {
    root->setPosition(at() + vec3(0, 0, 0.9f));
    main->inAttack = false;
    pass(0.8f);
    // The same two people at the same distance as in the fight above. Without a fight or a hunter
    // the camera doesn't move aside at all.
    CHECK(eye->peeks == 0);
    person(5)->killerFlag = true;
    pass(0.8f);
    CHECK(std::abs(eye->peeks) > 30);
}

TEST_CASE_FIXTURE(Ground,
                  "a person who stays between the camera and the player fades out, but not one who only passes") {
    ObjectRef root = create("Velmora/player");
    create("Velmora/f02_h_noRag", root);
    Ref<Character> other = root->get<Character>();
    other->no = 5;
    Main::chcc.resize(6);
    Main::chcc[5] = other;
    pass(0.1f);
    other->setEnabled(false);  // stays where the test puts them
    // Puts the person at an offset from the player and lets time pass. A fade carries over from
    // one call to the next, so the order of the checks below matters.
    const auto solidAt = [&](vec3 there, float seconds) {
        root->setPosition(at() + there);
        pass(seconds);
        return root->getBelow<Figure>()->solid;
    };
    const vec3 between{0, 0, -1.5f}, beside{1, 0, -1.5f}, near{0.9f, 0, -2.7f};  // relative to the camera
    CHECK(solidAt(beside, 2) == 1);
    CHECK(solidAt(between, 0.15f) == 1);
    CHECK(solidAt(beside, 0.5f) == 1);
    // 0.15 seconds in the way, as before, are a passer-by, and a whole second is somebody who
    // stays. Coming back to full takes longer than 0.25 seconds, but less than 1.2.
    CHECK(solidAt(between, 1) < 0.3f);
    CHECK(solidAt(beside, 0.25f) < 0.3f);  // the person may return
    CHECK(solidAt(between, 0.5f) < 0.3f);
    CHECK(solidAt(beside, 1.2f) == 1);
    // Near the camera but beside the line to the player, the person is still solid after 0.8
    // seconds and gone after 1.6.
    CHECK(solidAt(near, 0.8f) == 1);
    CHECK(solidAt(near, 0.8f) == 0);
    CHECK(solidAt(beside, 1.2f) == 1);
    CHECK(solidAt({0, 0, -3}, 0.3f) == 0);  // disappears at once right in front of the camera

    // The person named by a button is visible: the camera moves round until they no longer stand in front of the
    // player.
    const auto named = [&](float seconds) {
        root->setPosition(at() + vec3(0, 0, -0.9f));
        for (int frame = 0; frame < int(seconds * 60); frame++) {
            // Renewed in each frame, as a button does that keeps naming the person. The time of
            // the last naming is stored with it.
            player->addressee = other->no, player->addressedAt = timeNow();
            frames(1);
        }
        return root->getBelow<Figure>()->solid;
    };
    CHECK(named(3) == 1);
    const vec3 eye = player->cameraTransform->position();
    const float line = yawOf(at() - eye), one = yawOf(root->position() - eye);
    // The person stays solid although they stand 0.9 m behind the player, on the camera's usual
    // side. The camera makes up for it by moving until the two are more than 8 degrees apart.
    CHECK(std::abs(angleBetween(line, one)) > 8);
}
