/*
 * Builds small grounds out of boxes and marks, turns them into navigation meshes and checks the
 * paths, nearest points and obstacles found on them. Most tests share one yard through a fixture;
 * the others build a ground for a single question, such as distance from table corners or a
 * damaged mesh. A mesh has to be built and accepted by nav::use before anything can be asked of
 * it, and it is cleared before the engine stops. Expected lengths and end points follow from the
 * measures of the boxes.
 */
#include <doctest/doctest.h>

#include "engine/engine.h"
#include "engine/nav/ground.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"

namespace {
/// A yard of 60 x 30 m (x -30..30, z -15..15) over two tiles. In the west a house with a door of 0.9 m, stairs and an
/// upper floor; in the middle a hall without a door; in the east a pond, a closed corner, and a wall with one gap; a
/// bench.
nav::Ground yard() {
    nav::Ground g;
    // The centre lies half the thickness below zero, so the surface is at y = 0.
    g.addBox({0, -0.25f, 0}, {60, 0.5f, 30});
    // Takes two ends on the ground and gives a wall without extent along one axis a thickness of
    // 0.1: from (-28, -10) to (-28, 0) it becomes 0.1 x 2.6 x 10.
    auto wall = [&](float x0, float z0, float x1, float z1, float y = 0, float height = 2.6f) {
        g.addBox({(x0 + x1) / 2, y + height / 2, (z0 + z1) / 2},
                 {std::max(0.1f, x1 - x0), height, std::max(0.1f, z1 - z0)});
    };
    wall(-28, -10, -28, 0), wall(-28, -10, -16, -10), wall(-28, 0, -16, 0);
    // The two pieces end at z -5.45 and -4.55, which leaves the door of 0.9 m.
    wall(-16, -10, -16, -5.45f), wall(-16, -4.55f, -16, 0);
    for (int i = 0; i < 16; i++)  // stairs go up to the north, along the west wall
        g.addBox({-27, 0.0875f * float(i + 1), -8.85f + 0.3f * float(i)}, {1.8f, 0.175f * float(i + 1), 0.3f});
    // Two boxes leave the stairwell open over x -27.9 to -26.1. Their top, 2.7 + 0.1 = 2.8, is
    // level with the last step, 16 * 0.175 = 2.8, which ends at z -4.2 where the first box begins.
    g.addBox({-22, 2.7f, -2.1f}, {11.8f, 0.2f, 4.2f}), g.addBox({-21, 2.7f, -7}, {9.8f, 0.2f, 5.8f});
    wall(-5, -5, 5, -5), wall(-5, 5, 5, 5), wall(-5, -5, -5, 5), wall(5, -5, 5, 5);
    wall(20, -15, 20, 10);
    g.addBox({2, 0.36f, -12}, {6.9f, 0.72f, 1.6f});  // a long table
    // The pond covers x 9 to 15 over the yard's full depth, so there is no way round it to the
    // east.
    g.marks.push_back({{12, 0, 0}, {6, 2, 30}, 0, nav::Mark::planned});
    g.marks.push_back({{25, 0, -12}, {10, 2, 6}, 0, nav::Mark::closed});
    // The flag goes to the solid added last, so this must directly follow the bench's own addBox.
    g.addBox({-12, 0.2f, 12}, {3.5f, 0.4f, 0.5f}), g.solids.back().top = false;  // a bench
    return g;
}

struct Yard {
    Yard() {
        // The mesh is built once and shared by all tests with this fixture; each of them still
        // loads it anew, so obstacles of one don't reach the next.
        static const nav::Bytes mesh = nav::buildMesh(yard());
        Engine::start({.mode = Settings::Mode::headless});
        REQUIRE(nav::use(mesh));
    }
    ~Yard() {
        nav::clear();
        Engine::stop();
    }
};

float off(vec3 a, vec3 b) { return glm::distance(a, b); }
}  // namespace

TEST_CASE_FIXTURE(Yard, "paths lead through doors, round walls and up stairs") {
    struct Case {
        std::string what;
        vec3 from, to;
        uint16_t areas;
        float atLeast, atMost;
        bool endsShort;
        vec3 end;
    };
    // The limits of length enclose the shortest way closely. Round the wall, for example, it runs
    // from (18, -5) past the wall's end at (20, 10) and back to (22, -5): 2 * 15.13 = 30.3, within
    // 30 to 32.
    const Case cases[] = {
        {"straight on", {-10, 0, 8}, {8, 0, 10}, nav::all, 18, 18.3f, false, {8, 0, 10}},
        {"from the very edge of other ground",
         {9, 0, 5},
         {9.8f, 0, 1.5f},
         nav::all,
         3.5f,
         3.7f,
         false,
         {9.8f, 0, 1.5f}},
        {"through the door", {-10, 0, -5}, {-20, 0, -3}, nav::all, 10, 10.6f, false, {-20, 0, -3}},
        {"round the house", {-29, 0, -12}, {-29, 0, 4}, nav::all, 16, 16.3f, false, {-29, 0, 4}},
        {"upstairs", {-20, 0, -3}, {-20, 2.8f, -3}, nav::all, 17, 25, false, {-20, 2.8f, -3}},
        {"round the wall", {18, 0, -5}, {22, 0, -5}, nav::all, 30, 32, false, {22, 0, -5}},
        {"into a hall without a door", {-10, 0, 0}, {-4, 0, 0}, nav::all, 4.2f, 4.9f, true, {-5.4f, 0, 0}},
        {"over the pond as planned", {8, 0, 0}, {17, 0, 0}, nav::all, 8.9f, 9.1f, false, {17, 0, 0}},
        {"nobody strolls into the pond", {7, 0, 0}, {17, 0, 0}, nav::open, 1.5f, 2.2f, true, {8.9f, 0, 0}},
        {"round the bench", {-12, 0, 11}, {-12, 0, 13}, nav::all, 4.2f, 5, false, {-12, 0, 13}},
        {"up to the bench", {-12, 0, 10}, {-12, 0, 11.9f}, nav::all, 1.3f, 1.6f, false, {-12, 0, 11.5f}},
        {"a closed corner", {27, 0, 0}, {27, 0, -12}, nav::all, 8, 9, true, {27, 0, -8.7f}},
    };
    for (const Case& c : cases) {
        CAPTURE(c.what);
        nav::Path path = nav::findPath(c.from, c.to, c.areas);
        REQUIRE(path.corners.size() >= 2);
        CHECK(path.endsShort == c.endsShort);
        CHECK(nav::canReach(c.from, c.to, c.areas) == !c.endsShort);
        CHECK(off(path.corners.front(), c.from) < 0.3f);
        // The end is compared with the place where the path should stop, which differs from the
        // goal where the way is blocked or the goal lies too close to the bench.
        CHECK(off(path.corners.back(), c.end) < 0.4f);
        CHECK(path.length() >= c.atLeast);
        CHECK(path.length() <= c.atMost);
    }
    // A start outside the ground gives no corners at all, unlike an unreachable goal, which still
    // gives a path that ends short.
    CHECK(nav::findPath({0, 0, 50}, {0, 0, 10}).corners.empty());
    CHECK_MESSAGE(nav::canReach({2, 0.72f, -12}, {-10, 0, 8}), "nobody is caught on a table");
}

TEST_CASE_FIXTURE(Yard, "a straight walk between the corners of a path stays on the stairs") {
    nav::Path path = nav::findPath({-27, 0, -9.5f}, {-27, 2.8f, -2});
    REQUIRE(path.corners.size() >= 2);
    for (size_t i = 1; i < path.corners.size(); i++)
        for (float t = 0; t <= 1; t += 0.1f) {
            vec3 at = blend(path.corners[i - 1], path.corners[i], t);
            // The height the stairs have at this z: they begin at z -9 and rise 0.175 every 0.3 m,
            // so z -6 gives 10 * 0.175 = 1.75. The clamp covers the flat ground before and the
            // floor after them.
            float stairs = std::clamp((at.z + 9) / 0.3f * 0.175f, 0.f, 2.8f);
            CHECK(std::abs(at.y - stairs) < 0.25f);
        }
}

TEST_CASE("paths keep clear of the corners of tables") {
    nav::Ground room;
    room.addBox({0, -0.25f, 0}, {20, 0.5f, 20});
    struct Table {
        vec3 at;
        float turn;
    };
    std::vector<Table> tables;
    const vec3 size(1.4f, 0.7f, 0.8f);
    for (int i = 0; i < 36; i++) {
        // A grid of 6 x 6 tables, 3 m apart, each turned 11 degrees further than the one before,
        // so that paths meet corners at many angles.
        tables.push_back({vec3(float(i % 6) * 3 - 7.5f, 0.35f, float(i / 6) * 3 - 7.5f), float(i) * 11});
        room.addBox(tables.back().at, size, tables.back().turn);
    }
    Engine::start({.mode = Settings::Mode::headless});
    REQUIRE(nav::use(nav::buildMesh(room)));
    float nearest = 9;
    for (int i = 0; i < 400; i++) {
        // Both angles are in radians. The goal lies 2.2 to 4.0 further round the circle than the
        // start, so the way leads through the tables and not along the edge.
        const float a = float(i) * 2.4f, b = a + 2.2f + float(i % 7) * 0.3f;
        const nav::Path path =
            nav::findPath(vec3(std::sin(a), 0, std::cos(a)) * 9.5f, vec3(std::sin(b), 0, std::cos(b)) * 9.5f);
        for (size_t k = 1; k < path.corners.size(); k++)
            for (float t = 0; t < 1; t += 0.02f)
                for (const Table& table : tables) {
                    const vec3 p = blend(path.corners[k - 1], path.corners[k], t);
                    // Turns the point into the table's own axes and takes off half its size. What
                    // stays positive lies outside: 0.9 m along x from the centre gives 0.9 - 0.7 =
                    // 0.2, and a point over the table gives 0.
                    const vec3 q = glm::abs(glm::inverse(yaw(table.turn)) * (p - table.at)) - size / 2.f;
                    nearest = std::min(nearest, glm::length(glm::max(vec2(q.x, q.z), vec2(0))));
                }
    }
    CHECK(nearest > 0.14f);  // half the width of the hips
    CHECK(nearest < 0.3f);   // people who keep farther away can't pass between desks
    nav::clear();
    Engine::stop();
}

TEST_CASE("the walkable ground leaves out thin poles") {
    nav::Ground g;
    g.addBox({0, -0.25f, 0}, {20, 0.5f, 4});
    std::vector<vec3> poles;
    for (int i = 0; i < 9; i++) {
        // The uneven spacing and the small shifts in z put the poles at different places relative
        // to any regular grid.
        poles.push_back({-8 + 2.03f * float(i), 1.3f, 0.07f * float(i % 3)});
        mat4 at(1);
        at[3] = vec4(poles.back(), 1);
        g.solids.push_back(nav::Solid::make(nav::Solid::Kind::cylinder, at, vec3(0), {0.05f, 1.3f, 0.05f}));
    }
    REQUIRE(nav::use(nav::buildMesh(g)));
    for (vec3 pole : poles) {
        CAPTURE(pole.x);
        vec3 ground;
        REQUIRE(nav::nearest({pole.x, 0, pole.z}, 1, ground));
        CHECK(flatDistance(ground, pole) > 0.15f);
    }
    nav::clear();
}

TEST_CASE_FIXTURE(Yard, "a person who makes room doesn't step into the pond, but may step out of it") {
    const vec3 beside(8, 0, 0), in(12, 0, 0);
    // The pond begins at x 9, so the step towards it has to end there; the way back out is not cut
    // short.
    CHECK(nav::stepAside(beside, in).x < 9.1f);
    CHECK(off(nav::stepAside(in, beside), beside) < 0.05f);
}

TEST_CASE_FIXTURE(Yard, "nearest and random points lie on walkable ground") {
    vec3 found;
    CHECK(nav::nearest({-20, 2.5f, -3}, 1, found));
    CHECK(found.y == doctest::Approx(2.8f).epsilon(0.02));
    // This point lies 5 m beyond the yard's edge at z 15, farther than the search may reach.
    CHECK_FALSE(nav::nearest({0, 5, 20}, 3, found));
    // The middle of the pond is 3 m from either bank, so a search of 1 m finds nothing when only
    // open ground counts.
    CHECK_FALSE(nav::nearest({12, 0, 0}, 1, found, nav::open));
    for (int i = 0; i < 50; i++) {
        REQUIRE(nav::randomPoint({7, 0, 0}, 12, found));
        CHECK(off(found, {7, 0, 0}) <= 12.01f);
        // The circle also covers the closed hall and land beyond the pond, so a point picked by
        // distance alone could fail here.
        CHECK(nav::canReach({7, 0, 0}, found, nav::open));
    }
    CHECK(off(nav::walkStraight({-10, 0, 0}, {0, 0, 0}), {-5.4f, 0, 0}) < 0.3f);
    CHECK(off(nav::walkStraight({-10, 0, 8}, {0, 0, 8}), {0, 0, 8}) < 0.05f);
}

TEST_CASE_FIXTURE(Yard, "an obstacle blocks a doorway only while it is there") {
    vec3 outside{-10, 0, -5}, inside{-20, 0, -5};
    auto frames = [](int count) {
        for (int i = 0; i < count; i++) Scene::tick(), nav::step();
    };
    REQUIRE(nav::canReach(outside, inside));
    // Nothing removes this obstacle later. It has to go by itself, after more than 30 frames and
    // before 150 have passed.
    nav::addObstacle({-16, 1, -5}, {0.5f, 2, 1.5f}, 0, 2);
    int other = nav::addObstacle({0, 1, 10}, {0.5f, 2, 8}, 0);
    frames(30);
    CHECK_FALSE(nav::canReach(outside, inside));
    CHECK(nav::findPath(outside, inside).endsShort);
    float round = nav::findPath({-3, 0, 10}, {3, 0, 10}).length();
    CHECK(nav::isObstructed({-3, 0, 10}, {3, 0, 10}, 0));
    CHECK_FALSE(nav::isObstructed({-3, 0, 3}, {3, 0, 3}, 0));                   // beside the obstacle
    CHECK_FALSE(nav::isObstructed({-3, 0, 10}, {3, 0, 10}, nav::groundNow()));  // the path was planned round it
    nav::removeObstacle(other);
    frames(120);
    CHECK(nav::canReach(outside, inside));
    // Without the obstacle the way is straight again, so it is shorter than the detour measured
    // above.
    CHECK(nav::findPath({-3, 0, 10}, {3, 0, 10}).length() < round);
    nav::addObstacle({-16, 1, -5}, {0.5f, 2, 1.5f}, 0);  // navigation has met this obstacle before
    frames(30);
    CHECK_FALSE(nav::canReach(outside, inside));
    nav::addObstacle({-16, 1, 5}, {0.5f, 2, 0.5f}, 0);  // and has never met this one
    frames(30);
    CHECK_FALSE(nav::canReach(outside, inside));
}

TEST_CASE("a damaged navigation mesh is refused") {
    nav::Ground room;
    room.addBox({0, -0.5f, 0}, {20, 1, 20});
    const nav::Bytes good = nav::buildMesh(room);
    Engine::start({.mode = Settings::Mode::headless});
    // Tries at most about fifty places spread over the whole mesh, beginning with its first byte.
    for (size_t at = 0; at < good.size(); at += 1 + good.size() / 50) {
        nav::Bytes damaged = good;
        damaged[at] ^= 0x40;
        CHECK_FALSE(nav::use(damaged));
        // Cutting at the changed byte removes it again, so this is an undamaged beginning of the
        // mesh that is merely too short.
        damaged.resize(at);
        CHECK_FALSE(nav::use(damaged));
    }
    CHECK(nav::use(good));
    nav::clear();
    Engine::stop();
}

TEST_CASE("paths beside steps stay on the ground") {
    nav::Ground g;
    g.addBox({0, -0.25f, 0}, {60, 0.5f, 30});
    for (int i = 0; i < 5; i++)
        g.addBox({2, 0.0875f * float(i + 1), -9.9f - 0.4f * float(i)}, {6, 0.175f * float(i + 1), 0.4f});
    g.addBox({2, 0.4375f, -13.5f}, {6, 0.875f, 3.6f});
    REQUIRE(nav::use(nav::buildMesh(g)));
    float highest = 0;
    for (float z = -8.5f; z < 12; z += 0.5f)
        for (vec3 corner : nav::findPath({-6, 0, z}, {9, 0, z + 1}).corners) highest = std::max(highest, corner.y);
    // The lowest step is 0.175 high, so a corner above 0.1 would mean that a path had been lifted
    // onto the steps it only passes.
    CHECK(highest < 0.1f);
    nav::clear();
}
