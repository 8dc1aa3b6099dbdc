/*
 * Runs the engine on small scenes and judges the renderer by what comes out: projected points,
 * triangle counts, draw flags, roof values and the pixels of saved pictures. Each case starts the
 * engine, builds its own scene and stops the engine at the end. Where a picture is needed,
 * savePicture asks for it, the next frame draws it, and finishPictures has to come before the file
 * is read. Cases that change the sky, the shadows or the list of faces put them back themselves.
 */
#include <doctest/doctest.h>

#include <filesystem>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/files/images.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/from_above.h"
#include "engine/render/points.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/sky.h"
#include "engine/render/textures.h"
#include "engine/scene/loader.h"
#include "engine/ui/labels.h"
#include "engine/ui/widget.h"

namespace {
/// Counts how many cameras draw its object.
struct Watcher final : Component {
    int seen = 0;
    void onWillRender() override { seen++; }
};
}  // namespace

TEST_CASE("a camera converts points in the world to points on the screen and back") {
    Engine::start({.width = 1280, .height = 720});
    ObjectRef eye = createObject("Eye");
    Ref<Camera> camera = eye->add<Camera>();
    eye->setPose({3, 2, -5}, euler(10, 40, 0));
    // The first point lies 7 units straight ahead, so it must land in the middle of the 1280 x 720
    // screen, at 640, 360, with its distance of 7 as z.
    const vec3 ahead = eye->position() + eye->forward() * 7.f, right = ahead + eye->right();
    CHECK(camera->toScreen(ahead).x == doctest::Approx(640));
    CHECK(camera->toScreen(ahead).y == doctest::Approx(360));
    CHECK(camera->toScreen(ahead).z == doctest::Approx(7));
    CHECK(camera->toScreen(right).x > 640);
    // Screen y grows downwards, so a higher point has a smaller y.
    CHECK(camera->toScreen(ahead + eye->up()).y < 360);
    // A negative z is what tells a point behind the camera from one in front of it.
    CHECK(camera->toScreen(eye->position() - eye->forward()).z < 0);

    vec3 shown = camera->toScreen(right), from, direction;
    // The way back needs the depth as well, since a pixel alone only gives a ray.
    CHECK(glm::distance(camera->toWorld(vec2(shown), shown.z), right) < 0.001f);
    camera->ray(vec2(shown), from, direction);
    CHECK(angleBetween(direction, right - from) < 0.1f);
    CHECK(camera->seesPoint(right));
    // This point is 41 units to the side and 7 ahead, about 80 degrees off the line of sight.
    CHECK_FALSE(camera->seesPoint(right + eye->right() * 40.f));
    Engine::stop();
}

TEST_CASE("painted detail keeps its size when a thing is stretched") {
    Engine::start({});
    ObjectRef row = createObject("Lockers");
    row->setLocalSize({4, 1, 1});
    Ref<Renderer> renderer = row->add<Renderer>();
    Mesh mesh;
    // The quad is 1 by 1.2 and its object is stretched four times in x, so the paint must measure
    // 4 by 1.2. With the unstretched size the lockers would be drawn four times too wide.
    mesh.quad({0, 0, 0}, {1, 0, 0}, {1, 1.2f, 0}, {0, 1.2f, 0}, {.surface = Surface::lockers});
    Points made;
    made.add(*renderer, mesh);
    // Without points the loop below would check nothing and the case would pass.
    REQUIRE(made.points.size() == 4);
    for (const Point& point : made.points) {
        CHECK(point.paint.z == doctest::Approx(4));
        CHECK(point.paint.w == doctest::Approx(1.2f));
        CHECK(point.paint.x == doctest::Approx(point.position.x));
        CHECK(point.paint.y == doctest::Approx(point.position.y));
    }
    Engine::stop();
}

TEST_CASE("only a machine without a graphics card begins with a lower resolution") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 160, .height = 90});
    createObject("Eye")->add<Camera>();
    // The second value is the lowest sharpness allowed, which has no effect until keepPace is
    // switched on: the first frame is still 160 across.
    screen::setSharpness(1, 0.5f);
    Engine::frame();
    CHECK(screen::cost().across == 160);
    screen::keepPace(true);
    Engine::frame();
    // Drawing by processor begins at the lower limit, 160 * 0.5 = 80, while a graphics card begins
    // at the full 160.
    CHECK(screen::cost().across == (screen::byProcessor() ? 80 : 160));
    screen::keepPace(false);
    screen::setSharpness(1);
    Engine::stop();
}

TEST_CASE("every surface can be drawn by day, by night, in rain and in snow") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 160, .height = 90});
    buildScene("surfaces");
    // Counted after the scene is built, so that only faults from drawing it make a difference.
    const int before = faultCount();
    // The second camera draws into this small texture, so every frame draws the scene for two
    // cameras.
    const int seen = textures::create(64, 36);
    ObjectRef eye = createObject("Eye"), other = createObject("Other");
    eye->setPosition({0, 9, -22});
    eye->lookAt({0, 1, 6});
    eye->add<Camera>();
    other->add<Camera>()->texture = seen;
    Ref<Renderer> wall = find("/Surfaces/Walls")->get<Renderer>();
    struct {
        float hour, rain, snow;
    } moments[] = {{10, 0, 0}, {21, 1, 0}, {15, 0, 1}};
    for (auto [hour, rain, snow] : moments) {
        // Replaces the whole state of the sky, so nothing of the previous moment is left over.
        sky::now() = {.hour = hour, .rain = rain, .snowfall = snow, .snowCover = snow};
        for (int i = 0; i < 3; i++) Engine::frame();
    }
    CHECK(faultCount() == before);
    CHECK(wall->wasDrawn());
    CHECK(screen::cost().triangles > 100);
    const Ref<Watcher> watcher = wall->object().add<Watcher>();  // added to an object that is already sorted in
    for (int i = 0; i < 300; i++) Engine::frame();
    // 300 frames with two cameras each make 600 calls.
    CHECK(watcher->seen == 600);

    // Both cameras move back to z = -40 and turn round, which leaves the whole scene behind them.
    for (ObjectRef away : {eye, other}) away->setPose({0, 2, -40}, yaw(180));
    Engine::frame();
    Engine::frame();
    CHECK_FALSE(wall->wasDrawn());
    // Still 600, so neither camera drew the wall in either of the two frames, not even in the
    // first one after the turn.
    CHECK(watcher->seen == 600);

    const std::string file = (std::filesystem::temp_directory_path() / "quorvane-render-test.png").string();
    screen::savePicture(file);
    Engine::frame();
    screen::finishPictures();
    // file_size throws if the file doesn't exist, so this also checks that the picture was written
    // at all.
    CHECK(std::filesystem::file_size(file) > 500);
    std::filesystem::remove(file);
    sky::now() = {};
    Engine::stop();
}

TEST_CASE("a person behind a wall isn't drawn, but is drawn in time when they step out") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 160, .height = 90});
    ObjectRef eye = createObject("Eye");
    eye->setPosition({0, 1.5f, -6});
    eye->add<Camera>();
    Mesh wall;
    wall.box(vec3(0), {4, 3, 0.2f}, {0xC0C0C0, Surface::plain});
    createObject("Wall")->add<Renderer>()->setMesh(meshes::keep(std::move(wall)));
    const ObjectRef person = createObject("npc"), body = create("Velmora/f02_h_noRagNPC", person);
    const Ref<Renderer> seen = body->getBelow<Renderer>();
    person->setPosition({0, 0, 2});
    // Hiding may take a while, so it gets 400 frames. Showing the person again gets no such time:
    // the check after the loop follows directly on the last step.
    for (int i = 0; i < 400; i++) Engine::frame();
    CHECK_FALSE(seen->wasDrawn());
    // The person runs at 6 m/s. The shoulder shows from x = 2.67 - 0.25 on, where the camera sees past the edge of the
    // wall.
    while (person->position().x < 2.4f) {
        // One step of 0.1 m a frame is 6 m/s at 60 frames a second. The loop ends at the first x
        // of at least 2.4, about where the shoulder comes into view.
        person->setPosition(person->position() + vec3(0.1f, 0, 0));
        Engine::frame();
    }
    CHECK(seen->wasDrawn());
    Engine::stop();
}

TEST_CASE("people are still drawn after the many people of earlier scenes were destroyed") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 160, .height = 90});
    ObjectRef eye = createObject("Eye");
    eye->setPosition({0, 1, -4});
    eye->add<Camera>();
    const std::string file = (std::filesystem::temp_directory_path() / "quorvane-people-test.png").string();
    auto picture = [&] {
        // This frame takes in what was created or destroyed since the last picture; the following
        // one is saved.
        Engine::frame();
        screen::savePicture(file);
        Engine::frame();
        screen::finishPictures();
        return readImage(file, 3);
    };
    const Image empty = picture();
    auto bodyAt = [](float x) {
        ObjectRef body = create("Velmora/f02_h_noRagNPC");
        body->setPosition({x, 0, 0});
        return body;
    };
    // 300 people come and go in all, each drawn for one frame. Anything kept back for each of them
    // would add up here and be lacking for the two people who follow.
    for (int scene = 0; scene < 3; scene++) {
        std::vector<ObjectRef> cast;
        for (int i = 0; i < 100; i++) cast.push_back(bodyAt(0));
        Engine::frame();
        for (const ObjectRef& one : cast) one->destroy();
        Engine::frame();
    }
    bodyAt(-1), bodyAt(1);
    const Image full = picture();
    // The loop below reads both pictures at the same index, so they must be equally long.
    REQUIRE(full.bytes.size() == empty.bytes.size());
    int changed[2] = {0, 0};  // pixels of the left and of the right half
    // Looks at the red byte of each pixel. i / 3 is the pixel's number and the remainder by 160
    // its column: byte 723 is pixel 241, in column 81, and so counts for the right half.
    for (size_t i = 0; i < full.bytes.size(); i += 3)
        changed[i / 3 % 160 >= 80] += std::abs(full.bytes[i] - empty.bytes[i]) > 20;
    CHECK(changed[0] > 100);
    CHECK(changed[1] > 100);
    std::filesystem::remove(file);
    Engine::stop();
}

TEST_CASE("shadows stay in the picture when their quality changes") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 64, .height = 64});
    sky::now() = {.hour = 12};
    createObject("World")->add<Renderer>()->setMesh([] {
        Mesh mesh;
        mesh.ground(-30, -30, 30, 30, 0, {0xC0C0C0});
        // A slab of 8 by 8 at a height of 6 that throws the shadow onto the ground at noon.
        mesh.box({0, 6, 0}, {8, 0.3f, 8}, {0xC0C0C0});
        return meshes::keep(std::move(mesh));
    }());
    ObjectRef eye = createObject("Eye");
    eye->setPosition({0, 3, -12});
    eye->lookAt({0, 0, 2});
    eye->add<Camera>();
    const std::string file = (std::filesystem::temp_directory_path() / "quorvane-shadow.png").string();
    struct Ground {
        int shaded, lit;
    };
    auto ground = [&] {
        screen::savePicture(file);
        Engine::frame();
        screen::finishPictures();
        const Image picture = readImage(file, 3);
        // Reads the red byte of two pixels, which is enough because the ground is grey. The one in
        // the middle, column 32 of row 32, shows the shaded ground the camera looks at; the one in
        // column 2 of row 60 shows open ground near the lower left corner.
        return Ground{picture.bytes[(32 * 64 + 32) * 3], picture.bytes[(60 * 64 + 2) * 3]};
    };
    for (int i = 0; i < 5; i++) Engine::frame();
    const Ground before = ground();
    // Makes sure that there is a shadow to lose before the quality changes.
    CHECK(before.lit > before.shaded + 40);
    // ground() draws just one frame after each change, so a shadow that is missing for a single
    // frame already fails the checks.
    for (bool fine : {true, false}) {
        screen::setFineShadows(fine);
        const Ground now = ground();
        CHECK(std::abs(now.shaded - before.shaded) < 12);
        CHECK(std::abs(now.lit - before.lit) < 12);
    }
    std::filesystem::remove(file);
    sky::now() = {};
    Engine::stop();
}

TEST_CASE("a place still counts as roofed while the camera cuts its roof out of the picture") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 64, .height = 64});
    auto build = [](vec3 at) {
        Mesh mesh;
        mesh.box({0, 3, 0}, {10, 0.3f, 10}, {0xC0C0C0});
        const ObjectRef roof = createObject("Roof");
        roof->setPosition(at);
        roof->add<Renderer>()->setMesh(meshes::keep(std::move(mesh)));
    };
    auto wait = [](vec3 below) {  // the map of roofs is drawn in the background
        // Stops as soon as a roof is found. If none ever is, the loop ends after 2000 frames and
        // the check after it fails.
        for (int i = 0; i < 2000 && roofOver(below) == 0; i++) Engine::frame();
    };
    const Ref<Camera> camera = createObject("Eye")->add<Camera>();
    build(vec3(0));
    wait({0, 1, 0});
    REQUIRE(roofOver({0, 1, 0}) == 1);
    // The first roof only reaches from -5 to 5, so a roof found here later must be the second one.
    REQUIRE(roofOver({30, 1, 0}) == 0);
    camera->cuts[0] = {0, 0.1f, 1, -100};  // cuts away everything but the ground
    // Built while the cut is in force, so this roof has to get into the map although the camera
    // leaves it out of the picture.
    build({30, 0, 0});
    wait({30, 1, 0});
    CHECK(roofOver({30, 1, 0}) == 1);
    // The cut must not remove a roof that was in the map before it, either.
    CHECK(roofOver({0, 1, 0}) == 1);
    Engine::stop();
}

TEST_CASE("a beam overhead doesn't count as a roof, neither on a slope nor on flat ground") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 64, .height = 64});
    createObject("Eye")->add<Camera>();
    const auto build = [](vec3 at, vec3 size, float pitch) {
        Mesh mesh;
        mesh.box({}, size, {0xC0C0C0});
        const ObjectRef thing = createObject("Built");
        thing->setPose(at, euler(pitch, 0, 0));
        thing->add<Renderer>()->setMesh(meshes::keep(std::move(mesh)));
    };
    build({}, {30, 0.1f, 60}, -20);  // up to 10 m
    // At z = 16 the slope is 16 * tan(20°), about 5.8 m high, so the two points at 6.5 are some
    // 0.7 m above it. The flat point at x = 40 is well clear of the slope, which ends at x = 15.
    const vec3 uphill(-6, 6.5f, 16), flat(40, 0.5f, 0), roofed(6, 6.5f, 16);
    // All three things hang 4 m above their points and differ in width: the beams are 0.4 m wide,
    // the roof 6 m.
    build(uphill + vec3(0, 4, 0), {0.4f, 0.3f, 4}, 0);
    build(flat + vec3(0, 4, 0), {0.4f, 0.3f, 4}, 0);
    build(roofed + vec3(0, 4, 0), {6, 0.3f, 6}, 0);
    // Waits for the real roof, because a low value above the beams wouldn't tell whether the map
    // has been drawn yet.
    for (int i = 0; i < 2000 && roofOver(roofed) == 0; i++) Engine::frame();
    CHECK(roofOver(flat) < 0.5f);
    CHECK(roofOver(uphill) < 0.5f);
    CHECK(roofOver(roofed) == 1);
    Engine::stop();
}

TEST_CASE("a shared material colours everything that uses it, a thing's own copy only that thing") {
    Engine::start({});
    std::vector<Ref<Renderer>> coats;
    const auto red = std::make_shared<Material>();
    red->palette[0] = 0xFF0000;
    for (int i = 0; i < 3; i++) {
        coats.push_back(createObject("Coat")->add<Renderer>());
        coats.back()->setMaterial(0, red);
    }
    // The first call to own() parts this coat from the shared material, so the change to red in
    // the next line no longer reaches it.
    coats[0]->own().palette[0] = 0x00FF00;
    // Changed through the pointer that was handed out before, and the other two coats must follow.
    red->palette[0] = 0x0000FF;
    coats[0]->own().palette[1] = 0x111111;  // still the same copy
    CHECK(coats[0]->material()->palette[0] == 0x00FF00);
    CHECK(coats[1]->material()->palette[0] == 0x0000FF);
    CHECK(coats[1]->material() == coats[2]->material());
    coats[2]->setMaterial(0, coats[0]->material());  // a material given to another object is shared
    // Coat 2 now holds the very material that coat 0 made for itself. own() has to copy it again
    // here, or coat 0 would be dyed as well.
    coats[2]->own().palette[0] = 0x222222;
    CHECK(coats[0]->material()->palette[0] == 0x00FF00);
    const MaterialRef dyed = materials::coloured(red, 0, 0x333333);
    // The same request gives the same material, so things dyed alike can go on sharing one. The
    // material it was made from keeps its colour.
    CHECK(dyed == materials::coloured(red, 0, 0x333333));
    CHECK(red->palette[0] == 0x0000FF);
    Engine::stop();
}

TEST_CASE("destroyed things are no longer drawn, whatever happened to them before") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 160, .height = 90});
    ObjectRef eye = createObject("Eye");
    eye->setPosition({0, 9, -22});
    eye->lookAt({0, 1, 6});
    eye->add<Camera>();
    createObject("Ground")->add<Renderer>()->setMesh([] {
        Mesh ground;
        ground.ground(-30, -30, 30, 30, 0, {0x78AC58, Surface::grass});
        return meshes::keep(std::move(ground));
    }());
    screen::setShadows(false);  // also, the ground has no mirror image that would count twice
    auto trianglesNow = [] {
        for (int i = 0; i < 3; i++) Engine::frame();
        return screen::cost().triangles;
    };
    // The triangles of the ground alone, to which the count must return in the end.
    const int before = trianglesNow();

    std::vector<MeshRef> kinds;
    for (int boxes : {1, 30, 200}) {  // the last mesh is long, and is drawn room by room
        Mesh mesh;
        // The boxes stand in a row of 40 places and take 20 surfaces in turn. The mesh of 200 puts
        // five boxes in each place.
        for (int k = 0; k < boxes; k++) mesh.box({float(k % 40), 0, 0}, vec3(0.3f), {0xFF8040, Surface(k % 20)});
        kinds.push_back(meshes::keep(std::move(mesh)));
    }
    std::vector<ObjectRef> all;
    for (int i = 0; i < 1500; i++) {
        if (i % 4 == 0) {
            // When the list holds 4, 9, 14 and so on, the new thing becomes a child of the last
            // one, so that changes to a parent are tried as well.
            all.push_back(createObject("Thing", all.size() % 5 == 4 ? all.back() : ObjectRef()));
            all.back()->add<Renderer>()->setMesh(anyOf(kinds));
        }
        if (all.empty()) continue;
        // Each round makes one random change to one random thing, so a thing can be moved, hidden,
        // recoloured and destroyed in any order.
        ObjectRef thing = anyOf(all);
        const auto place = vec3(randomFloat(-20, 20), 0, randomFloat(-10, 30));
        switch (randomInt(0, 6)) {
            case 0:
                thing->destroy();
                break;
            case 1:
                thing->setOn(!thing->isOn());
                break;
            case 2:
                thing->setPosition(place);
                break;
            case 3:
                thing->get<Renderer>()->setMesh(anyOf(kinds));
                break;
            case 4:
                thing->get<Renderer>()->setVisible(chance(0.5f));
                break;
            case 5:
                thing->get<Renderer>()->own().palette[0] = 0x112233;
                break;
            case 6:
                // A size of zero leaves the thing in the scene with nothing to show, and a later
                // round may give it its size back.
                thing->setLocalSize(vec3(chance(0.3f) ? 0 : 1));
                break;
        }
        // Four changes fall between two frames, so a thing may also be destroyed before it was
        // ever drawn.
        if (i % 4 == 0) Engine::frame();  // long enough for some of them to be sorted in
        // A reference to a destroyed object counts as empty. It has to go before the next round
        // picks a thing and calls it.
        std::erase_if(all, [](const ObjectRef& one) { return !one; });
    }
    // Something must still be visible at this point, or the equal count at the end would prove
    // nothing.
    CHECK(trianglesNow() > before);
    for (const ObjectRef& one : all) destroy(one);
    CHECK(trianglesNow() == before);
    screen::setShadows(true);
    Engine::stop();
}

TEST_CASE("a person's name or speech balloon never appears above somebody else's head") {
    // doctest runs the whole case anew for each subcase, so these start from the same values every
    // time. The first subcase is empty because it tests just these.
    bool besideClock = false, isNamed = true, isLower = false;
    SUBCASE("behind") {}
    SUBCASE("behind, and its name has faded") { isNamed = false; }
    SUBCASE("behind and lower, where its own name is read") { isLower = true; }
    SUBCASE("beside") { besideClock = true; }
    constexpr int width = 640, height = 360;
    Engine::start({.mode = Settings::Mode::offscreen, .width = width, .height = height});
    const ObjectRef canvas = createObject("Canvas");
    if (besideClock) {
        // A wide board at the left edge, which takes up the room where the green person's labels
        // would otherwise go.
        const Ref<Widget> clock = createObject("clock", canvas)->add<Widget>();
        clock->look = Widget::Look::board;
        clock->corner = clock->pivot = {0, 0.5f};
        clock->extent = {530, 200};
    }
    createObject("Eye")->add<Camera>();
    constexpr uint32_t red = 0xFF0000, green = 0x00FF00;
    // Beside the clock the speaker stands nearer than the red person and a little to the left.
    // Otherwise they stand 2 m behind, in line with the camera, and in one case lower.
    const vec3 speaker = besideClock ? vec3(-0.53f, 0, 3) : vec3(0, isLower ? -0.35f : 0, 6);
    for (const auto& [at, colour] : {std::pair(vec3(0, 0, 4), red), std::pair(speaker, green)}) {
        const ObjectRef person = createObject("person");
        person->setPosition(at);
        const Ref<Label> name = createObject("name", person)->add<Label>();
        name->back = Label::Back::board;
        name->rgb = colour;
        name->setText("Hinata Mori");
        // The red person only has a name. Everything below is for the one who speaks.
        if (colour == red) continue;
        if (!isNamed) name->opacity = 0;
        // White has as much red as green, so this name isn't counted below. It may be read where
        // it is, and only the balloon is tested.
        if (isLower) name->rgb = 0xFFFFFF;
        const Ref<Label> says = createObject("balloon", person)->add<Label>();
        says->back = Label::Back::balloon;
        if (!besideClock) says->rgb = green;  // above the red name the balloon would seem to belong to it
        says->setText("Good morning!");
    }
    for (int i = 0; i < 30; i++) Engine::frame();
    const std::string file = (std::filesystem::temp_directory_path() / "quorvane-heads-test.png").string();
    screen::savePicture(file);
    Engine::frame();
    screen::finishPictures();
    const Image picture = readImage(file, 3);
    int reds = 0, greens = 0;
    for (size_t at = 0; at < size_t(width * height) * 3; at += 3) {
        // Red minus green is 255 for pure red, -255 for pure green and 0 for white or grey, so
        // only the strongly coloured labels pass the limit of 150.
        const int by = picture.bytes[at] - picture.bytes[at + 1];
        reds += by > 150, greens += by < -150;
    }
    // Shows that labels were drawn at all, as an empty picture would have no green either.
    CHECK(reds > 20);
    CHECK(greens == 0);
    std::filesystem::remove(file);
    Engine::stop();
}

TEST_CASE("names and speech balloons never cover an important face") {
    constexpr int width = 640, height = 360;
    Engine::start({.mode = Settings::Mode::offscreen, .width = width, .height = height});
    createObject("Canvas");
    const Ref<Camera> eye = createObject("Eye")->add<Camera>();
    const vec3 face{0, 0.05f, 4};
    const std::string file = (std::filesystem::temp_directory_path() / "quorvane-labels-test.png").string();
    auto picture = [&] {
        for (int i = 0; i < 20; i++) Engine::frame();  // labels fade in and out
        screen::savePicture(file);
        Engine::frame();
        screen::finishPictures();
        return readImage(file, 3);
    };
    const Image empty = picture();
    // The face in pixels. A square reaching 8 pixels to each side of it stands for the face.
    const vec3 middle = eye->toScreen(face);
    /// Pixels that a label has changed on the face, and white pixels elsewhere, since clouds drift in between.
    auto covered = [&](const Image& with, const Image& without) {
        std::array<int, 2> pixels{};
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++) {
                const size_t at = size_t(y * width + x) * 3;
                const bool onFace = std::abs(float(x) - middle.x) < 8 && std::abs(float(y) - middle.y) < 8;
                const int by = std::abs(with.bytes[at] - without.bytes[at]);
                // A red byte that goes from 200 to 230 counts on the face, but not elsewhere,
                // where it must also be above 250.
                pixels[onFace ? 0 : 1] += by > 20 && (onFace || with.bytes[at] > 250);
            }
        return pixels;
    };
    const Ref<Label> label = createObject("label")->add<Label>();
    label->object().setPosition({0, 0, 4});
    label->setText("Hinata Mori");
    enum { name, wantedName, answer };
    for (int kind : {name, wantedName, answer}) {
        CAPTURE(kind);
        label->back = kind == answer ? Label::Back::balloon : Label::Back::board;
        label->alwaysInFront = kind == wantedName;
        label->comesFirst = kind == answer;
        labels::faces.clear();
        // Without a face in the list the label does lie over this spot, so the zero below is owed
        // to the list and not to the label's place.
        CHECK(covered(picture(), empty)[0] > 20);
        labels::faces = {{face, 0.12f}};
        const auto [onFace, elsewhere] = covered(picture(), empty);
        CHECK(onFace == 0);
        // A plain name is left out when it would cover the face. A name that is always in front
        // and an answer must still be readable, so they have to move aside.
        CHECK((elsewhere > 20) == (kind != name));
    }
    // The speech has to appear where the face was, so the face must no longer keep labels away.
    labels::faces.clear();
    // Nor does an answer lie over a speech to everybody.
    label->setText("MMMMMM");
    label->farthest = 30;
    const vec3 below{0, -0.19f, 4};  // so that the words are where the face was
    // 1.5 times as far along the same line from the camera at the origin, so the speech and the
    // nearer answer fall on the same spot of the screen.
    label->object().setPosition(1.5f * below);
    // The picture with the speech is the one to compare with, so only what the answer changes is
    // counted.
    const Image speech = picture();
    const Ref<Label> nearer = createObject("answer")->add<Label>();
    nearer->object().setPosition(below);
    nearer->setText("llllll");
    nearer->back = Label::Back::balloon;
    nearer->comesFirst = true;
    const auto [onSpeech, beside] = covered(picture(), speech);
    // The words of the speech stay untouched, and the answer is still shown, but next to them.
    CHECK(onSpeech == 0);
    CHECK(beside > 20);
    std::filesystem::remove(file);
    Engine::stop();
}
