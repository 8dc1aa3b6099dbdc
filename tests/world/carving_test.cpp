#include "world/scenery/builders/carving.h"

#include <doctest/doctest.h>

namespace {
/// A house of one room, with a doorway in the south and a window in the east.
struct House {
    Carving carving;
    int16_t room, doorway, window;
    House() {
        carving.addBlock({{0, -0.3f, 0}, {6, 3, 5}});
        room = carving.cut({{0.2f, 0, 0.2f}, {5.8f, 2.7f, 4.8f}});
        doorway = carving.cut({{2, 0, -0.1f}, {3, 2.1f, 0.3f}});
        window = carving.cut({{5.7f, 0.9f, 2}, {6.1f, 2.2f, 3}}, false);
    }
};
}  // namespace

TEST_CASE("walls and windows are solid, rooms and doorways are open") {
    const std::vector<Box> boxes = House().carving.boxes();
    auto solid = [&](vec3 p) {
        int in = 0;
        for (const Box& box : boxes) in += box.contains(p);
        CHECK(in < 2);  // boxes never overlap
        return in == 1;
    };
    CHECK(solid({0.1f, 1.05f, 2.1f}));
    CHECK(solid({3, -0.1f, 2.1f}));      // floor
    CHECK(solid({2.5f, 2.5f, 0.1f}));    // above the door
    CHECK(solid({5.9f, 1.5f, 2.5f}));    // the window
    CHECK(!solid({3.1f, 1.05f, 2.1f}));  // the room
    CHECK(!solid({2.5f, 1, 0.1f}));      // the doorway
    CHECK(boxes.size() < 12);
}

TEST_CASE("each surface of a building gets the look of the room it faces") {
    House house;
    float floor = 0, openings = 0;
    auto look = [](int16_t space, int, float, vec3) { return int(space); };
    for (const Carving::Face& face : house.carving.faces(look)) {
        const vec3 size = face.high - face.low;
        if (face.look == house.room && face.axis == 1 && face.side > 0) floor += size.x * size.z;
        if (face.look == house.window) openings += face.axis == 1 ? size.x * size.z : size.y * std::max(size.x, size.z);
    }
    CHECK(floor == doctest::Approx(5.6f * 4.6f).epsilon(0.02));
    CHECK(openings == doctest::Approx((1 + 1.3f) * 2 * 0.2f).epsilon(0.02));  // only the reveal of the window
}
