// Measures rendering, offscreen at 1280 x 720 with a newcomer's settings.
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "bench.h"
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/sky.h"
#include "engine/scene/loader.h"
#include "services/save_data.h"

namespace {
const Settings small{.mode = Settings::Mode::offscreen, .width = 1280, .height = 720};
std::string pictures;  ///< folder for pictures; empty: none are taken

// Makes an object from JSON written in the code; text that can't be parsed throws.
ObjectRef build(const std::string& text, ObjectRef parent = nullptr) {
    // The data has to live as long as the program.
    return buildObject(Data(new Data::Json(Data::Json::parse(text)), nullptr), parent);
}

/// Prints the cost of a frame of this view, and its most expensive parts.
void measure(const std::string& what) {
    // Ten frames make one round, which the divisions below have to undo.
    auto draw = [] {
        for (int i = 0; i < 10; i++) Engine::frame();
    };
    for (int i = 0; i < 12; i++) draw();  // shaders are compiled and clothes uploaded
    // Running total of everything but drawing, so it is useful only as a difference of two calls.
    auto gameCost = [] {
        double sum = 0;
        for (const FrameCost& part : Engine::costs())
            if (std::string(part.part) != "drawing") sum += part.milliseconds;
        return sum;
    };
    double before = gameCost(), busy = double(std::clock());
    // The time of a frame is a median, while the game's share is a mean over all 9 * 10 = 90
    // frames. Whoever changes the rounds or the frames in draw must change the 90s too.
    double frame = medianOf(9, draw) / 10, game = (gameCost() - before) / 90;
    // std::clock adds up the processor time of all threads, so this figure can exceed the time of
    // a frame.
    busy = (double(std::clock()) - busy) * 1000 / CLOCKS_PER_SEC / 90;
    const screen::Cost cost = screen::cost();
    std::printf(
        "%s: %.1f ms a frame, %.1f of all processors, %.2f for the game; %d points across, %d people, %d calls, %d "
        "triangles\n",
        what.c_str(), frame, busy, game, cost.across, cost.people, cost.draws, cost.triangles);
    // Parts are measured in a pass of their own, after the figures above are taken, so that this
    // extra work can't distort them. Three rounds are 30 frames, hence the division by 30 below.
    screen::measureParts(true);
    draw(), draw(), draw();
    std::vector<screen::Part> parts = screen::parts();
    screen::measureParts(false);
    std::sort(parts.begin(), parts.end(), [](auto& a, auto& b) { return a.milliseconds > b.milliseconds; });
    double whole = 0;
    for (const screen::Part& part : parts) whole += part.milliseconds;
    for (const screen::Part& part : parts)
        if (part.milliseconds > whole * 0.03)
            std::printf("    %3.0f %%  %5.2f ms  %s, %s\n", 100 * part.milliseconds / whole, part.milliseconds / 30,
                        part.painter.c_str(), part.step.c_str());
    if (pictures.empty()) return;
    screen::savePicture(pictures + "/" + what + ".png");
    Engine::frame();
}

/// Measures 75 people, half of them walking, among 3,000 chairs, tables and cupboards.
void measureHall() {
    // Not the measureHall of tools/bench.cpp: both are in unnamed namespaces, so the equal names
    // don't clash.
    Engine::start(small);
    // A fixed seed puts the same things in the same places in each run, so that runs can be
    // compared.
    seedRandom(1);
    sky::now() = {.hour = 10};
    build(R"({"name": "Hall", "Renderer": {"shapes": [
        {"ground": [-60, -60, 60, 60], "colour": "floor", "surface": "boards"},
        {"box": [120, 5, 0.2], "at": [0, 0, 60], "colour": "wall"}]}})");
    std::vector<std::string> props = storedModels();
    // At least one model must remain, as the loop below takes the index modulo their number.
    std::erase_if(props, [](const std::string& name) { return !name.starts_with("furniture/"); });
    for (int i = 0; i < 3000; i++) {
        // Fifty columns 2 m apart from -50 to 48. The shift below moves them to -54 to -6 and 6 to
        // 54, which leaves an aisle 12 m wide for the people, who stand between -5 and 5.
        const float x = float(i % 50 - 25) * 2;
        create(props[size_t(i) % props.size()], {x < 0 ? x - 4 : x + 6, 0, float(i / 50) * 1.8f - 54},
               yaw(randomFloat(0, 360)));
    }
    std::vector<Ref<Animator>> walkers;
    for (int i = 0; i < 75; i++) {
        ObjectRef person = createObject("npc");
        person->setPose({randomFloat(-5, 5), 0, randomFloat(-42, 40)}, yaw(randomFloat(0, 360)));
        ObjectRef body = create(i % 2 ? "Velmora/f02_h_noRagNPC" : "Velmora/m01_h_noRagNPC", person);
        // Hair numbers run from 1 to 9 and start again: persons 16 and 17 get 9, persons 18 and 19
        // get 1.
        build(R"({"name": "Hair", "Renderer": {"mesh": "hair", ")" + std::string(i % 2 ? "girls" : "boys") + R"(": )" +
                  std::to_string(1 + i / 2 % 9) + R"(, "material": "black hair"}})",
              body);
        // Two walk, two stand, and so on. As i % 2 chooses the body, both kinds are among the
        // walkers, 38 in all.
        if (i % 4 < 2) body->get<Animator>()->set("speed", 1.2f);
    }
    ObjectRef eye = createObject("Eye");
    // Four metres in front of the nearest place a person can get, at z = -42, and tilted by 4
    // degrees.
    eye->setPose({0, 1.7f, -46}, euler(4, 0, 0));
    eye->add<Camera>();
    for (int i = 0; i < 300; i++) Engine::frame();  // things come to rest after four seconds
    measure("a hall with 75 people and 3,000 things");
    Engine::stop();
}

void measureGame() {
    std::string folder = (std::filesystem::temp_directory_path() / "quorvane-bench").string();
    Settings settings = small;
    settings.data = folder;
    Engine::start(settings);
    screen::keepPace(true);
    loadScene("Velmora");
    for (int i = 0; i < 30; i++) Engine::frame();
    measure("the title");
    Ref<Main> main = find("/Main")->get<Main>();
    main->afterLookingAd();
    while (!main->loadComplete3) Engine::frame();
    struct {
        const char* what;
        double hour;
        vec3 at;
        float turn;
    } const views[]{{"the school gate in the morning", 7.6, {-64, 0, 24}, 250},
                    {"a classroom in a lesson", 9.4, {-85.4f, 4.4f, 25.2f}, 90},
                    {"a corridor in the break", 9.9, {-128, 4.4f, 20}, 90},
                    {"a street of the town", 10.2, {16, 0, 41}, 270},
                    {"the schoolyard at noon", 12.3, {-92, 0, -4}, 230}};
    Ref<Character> player = Main::chcc[size_t(main->playerNo)];
    for (auto& view : views) {
        // Hours of the game pass before the next view, so hardly any of these frames are drawn.
        // Drawing each frame has to be switched on again before measure, or its figures would be
        // far too low.
        Engine::drawOneIn(1000);
        while (main->datetime < view.hour * 3600) Engine::frame();
        main->warp(player, view.at);
        player->object().setRotation(yaw(view.turn));
        main->Sunny();  // the same weather in every run
        // Two seconds of the game for things to settle after the jump to a new place.
        for (int i = 0; i < 120; i++) Engine::frame();
        Engine::drawOneIn(1);
        measure(view.what);
    }
    Engine::stop();
    SaveData::close();
    std::filesystem::remove_all(folder);
}
}  // namespace

void measureDrawing() {
    // Read before both measurements, as measure decides by it whether to save a picture. Without
    // the variable the folder stays empty.
    if (const char* folder = std::getenv("PICTURES")) pictures = folder;
    measureHall();
    measureGame();
}
