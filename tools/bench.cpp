// What frames cost: see tools/bench. Figures are medians of several rounds in one run.
//     tools/bench            everything
//     tools/bench drawing    pictures only; PICTURES=folder keeps them
//     tools/bench paths      planning only
//     tools/bench loose      bottles, cans and tarts that lie about
#include "bench.h"

#include <sys/resource.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <new>
#include <thread>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/nav/ground.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "player/camera/tps_camera.h"
#include "services/save_data.h"
#include "world/landmarks.h"

namespace {
// Grows with each call of the operator new below and never shrinks, so whoever wants a figure
// takes the difference of two readings.
long allocations = 0;
}
// Replaces the global operator new for the whole program. The standard array form calls this one,
// so arrays count too; memory taken directly from malloc doesn't. new may not return null even for
// zero bytes, whereas malloc(0) may, hence the request for at least one byte.
void* operator new(size_t bytes) {
    allocations++;
    if (void* memory = std::malloc(bytes ? bytes : 1)) return memory;
    throw std::bad_alloc();
}
// Both forms have to use free, because the memory comes from malloc above. The sized form is there
// since the compiler may choose it when it knows the type.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {
/// A person who walks to random places for ever.
struct Stroller final : Component {
    // Written by stroll, walked by onFrame.
    nav::Path path;
    // The corner that is walked to. From path.corners.size() on, the person stands.
    size_t next = 0;
    // Metres per second; also handed to the Animator while walking.
    float speed = 1.4f;
    // Must be set before the first walk, as stroll uses it unchecked. measureHall does so right
    // after adding the component.
    Ref<Animator> body;

    void onStart() override {
        // Room for 64 corners at once, so that refilling this list needn't allocate while frames
        // are being counted.
        path.corners.reserve(64);
        start(stroll());
    }
    // Plans and waits but moves nobody. After each plan it sleeps frame by frame until onFrame has
    // counted next past the last corner, then rests for one to four seconds.
    Routine<> stroll() {
        for (;;) {
            vec3 goal;
            if (nav::randomPoint(object().position(), 60, goal)) nav::findPath(object().position(), goal, path);
            // Corner 0 is skipped. With fewer than two corners the loop below ends at once, and
            // the person just rests before the next try.
            next = 1;
            body->set("Speed", speed);
            while (next < path.corners.size()) co_await nextFrame();
            body->set("Speed", 0);
            co_await seconds(randomFloat(1, 4));
        }
    }
    void onFrame() override {
        if (next >= path.corners.size()) return;
        vec3 goal = path.corners[next], here = object().position();
        object().setPose(moveTowards(here, goal, speed * frameTime), lookYaw(goal - here, object().rotation()));
        // Uses the position from before the move: if the goal was within one step, moveTowards has
        // just reached it. At 1.4 m/s and 60 frames a second a step is about 2.3 cm.
        if (glm::distance(here, goal) <= speed * frameTime) next++;
    }
};

// Holds routines that wait without ever falling due during the measurement: 1e6 seconds are more
// than eleven days.
struct Sleeper final : Component {
    Routine<> sleep() { co_await seconds(1e6); }
};

nav::Ground hall() {
    nav::Ground ground;
    // Boxes are given by centre and full size, so this one, 1 m thick around -0.5, has its top at
    // height 0.
    ground.addBox({0, -0.5f, 0}, {100, 1, 100});
    // Nine walls from -40 to 40, each 3 m high and standing on the floor, so that paths have
    // something to go round.
    for (float x = -40; x <= 40; x += 10) ground.addBox({x, 1.5f, 0}, {0.6f, 3, 6});
    return ground;
}

/// A town of 650 x 800 m: streets, 300 buildings with rooms and doors, and 2,500 loose things.
nav::Ground town() {
    nav::Ground ground;
    ground.addBox({0, -0.5f, 0}, {650, 1, 800});
    for (int i = 0; i < 300; i++) {
        // Fifteen columns 42 m apart and twenty rows 38 m apart, each house shifted a little. Even
        // the widest neighbours leave a street: 42 - 8 - 26 = 8 m between columns, and 38 - 6 - 24
        // = 8 m between rows.
        float x = -300 + float(i % 15) * 42 + randomFloat(0, 8), z = -380 + float(i / 15) * 38 + randomFloat(0, 6);
        float wide = randomFloat(12, 26), deep = randomFloat(10, 24);
        auto wall = [&](float dx, float dz, float sx, float sz) { ground.addBox({x + dx, 3, z + dz}, {sx, 6, sz}); };
        wall(-wide / 2, 0, 0.2f, deep), wall(wide / 2, 0, 0.2f, deep), wall(0, deep / 2, wide, 0.2f);
        // Length of the wall on either side of a door 0.9 m wide. A house 20 m wide gets two
        // pieces of 9.55 m, centred 5.225 m from the middle, so they reach from 0.45 to 10 m.
        float side = (wide - 0.9f) / 2;
        for (float row : {-deep / 2, 0.f})  // two rooms with a door each; every fifth house is locked
            for (float end : {-1.f, 1.f}) wall(end * (side / 2 + 0.45f), row, side, 0.2f);
        // Two metres of wall across the front door. The back room opens only into the front room,
        // so this cuts off both.
        if (i % 5 == 0) wall(0, -deep / 2, 2, 0.2f);
    }
    for (int i = 0; i < 2500; i++)
        ground.addBox({randomFloat(-320, 320), 0.6f, randomFloat(-395, 395)},
                      {randomFloat(0.3f, 2), 1.2f, randomFloat(0.3f, 2)}, randomFloat(0, 90));
    return ground;
}

struct HallCost {
    double gameSeconds;  ///< simulated per second of processor time
    double allocations;  ///< per frame
    // Mean milliseconds per frame of each part, the most expensive first.
    std::vector<FrameCost> parts;
};

// Starts and stops an engine of its own, so that main can call it for 75 and then 300 people
// without one hall burdening the other.
HallCost measureHall(int people) {
    Engine::start({.mode = Settings::Mode::headless});
    // The walls exist in the navigation mesh alone; physics gets just the floor below.
    nav::use(nav::buildMesh(hall()));
    ObjectRef floor = createObject("Floor");
    floor->add<Collider>()->setShape(Collider::Shape::box, {100, 1, 100}, {0, -0.5f, 0});
    for (int i = 0; i < people; i++) {
        ObjectRef person = createObject("npc");
        person->setLayer(Layer::ignoreRaycast);
        person->setPosition({randomFloat(-45, 45), 0, randomFloat(-45, 45)});
        auto body = person->add<Body>();
        // Stroller sets the pose itself, so physics mustn't move the body.
        body->kinematic = true;
        auto capsule = person->add<Collider>();
        capsule->setShape(Collider::Shape::capsule, {0.25f, 1.6f, 0.25f}, {0, 0.8f, 0});
        capsule->sensor = true;
        // The right side of an assignment is evaluated first, so the Animator exists before the
        // Stroller is added.
        person->add<Stroller>()->body = createObject("Body", person)->add<Animator>();
    }
    for (int i = 0; i < 1800; i++) Engine::frame();  // until everybody walks and caches are filled
    constexpr int frames = 600;
    long before = allocations;
    // The costs are running totals. A copy of them is kept here, and the loop below subtracts it
    // by index, which relies on the parts keeping their order.
    auto costs = Engine::costs();
    std::vector<FrameCost> first(costs.begin(), costs.end());
    double time = medianOf(7, [] {
        for (int i = 0; i < frames; i++) Engine::frame();
    });
    // 600 frames are 10 s of the game; if the median round takes 50 ms, that makes 200 s a second.
    // The time is that of one round, but allocations pile up over all seven, hence the division by
    // 7 * frames. This 7 must match the rounds of medianOf.
    HallCost cost{frames / 60. * 1000 / time, double(allocations - before) / (7 * frames), {}};
    for (size_t i = 0; i < first.size(); i++)
        cost.parts.push_back({first[i].part, (Engine::costs()[i].milliseconds - first[i].milliseconds) / (7 * frames)});
    std::sort(cost.parts.begin(), cost.parts.end(),
              [](const FrameCost& a, const FrameCost& b) { return a.milliseconds > b.milliseconds; });
    Engine::stop();
    return cost;
}

void measureRoutines() {
    Engine::start({.mode = Settings::Mode::headless});
    auto bed = createObject("Bed")->add<Sleeper>();
    for (int i = 0; i < 300; i++) bed->start(bed->sleep());
    // One call outside the timing, so that work left over from starting the routines isn't
    // measured.
    routines::resumeDue();
    double time = medianOf(101, [] {
        for (int i = 0; i < 100; i++) routines::resumeDue();
    });
    // Milliseconds for 100 calls become microseconds for one: times 1000, divided by 100. A round
    // of 0.5 ms gives 5 microseconds.
    std::printf("300 waiting routines: %.2f microseconds a frame\n", time * 10);
    Engine::stop();
}

using Way = std::pair<vec3, vec3>;

/// Measures path planning for a whole school at once. `choose` suggests start and end until enough pairs fit.
void measureWays(const char* where, const std::function<bool(Way&)>& choose) {
    // An odd number of rounds has a true middle: after sorting, times[10] is the median of 21.
    // `choose` has to succeed sooner or later, as the search for pairs has no limit.
    constexpr size_t people = 75, rounds = 21;
    std::vector<Way> ways;
    std::vector<nav::Path> paths(people);
    std::vector<double> times;
    double length = 0, corners = 0;
    for (size_t round = 0; round < rounds; round++) {  // new paths in every round
        ways.clear();
        while (ways.size() < people)
            if (Way way; choose(way)) ways.push_back(way);
        // The clock starts after the pairs are chosen, so the searches inside `choose` don't
        // count.
        double start = milliseconds();
        for (size_t i = 0; i < people; i++) nav::findPath(ways[i].first, ways[i].second, paths[i]);
        times.push_back(milliseconds() - start);
        for (auto& path : paths)
            length += path.length() / people / rounds, corners += double(path.corners.size()) / people / rounds;
    }
    std::sort(times.begin(), times.end());
    std::printf("75 paths in one frame, %s: %.2f ms, at worst %.2f (%.0f m and %.0f corners each)\n", where,
                times[rounds / 2], times.back(), length, corners);
}

/// From the classrooms to anywhere in the school and the canteen.
bool chooseInSchool(Way& way) {
    constexpr float floors[] = {0, 4.4f, 8.1f};
    // Start and end draw their floors separately, so many ways lead over stairs.
    auto floor = [&] { return floors[size_t(randomInt(0, 2))]; };
    way = {{randomFloat(-120, -85), floor(), randomFloat(21, 30)},
           {randomFloat(-150, -30), floor(), randomFloat(0, 30)}};
    // nearest gets the same point as input and output, so each end is moved onto the mesh, at most
    // 0.5 m away. canReach comes last because it needs the moved points. A refused pair is thrown
    // away by measureWays.
    return nav::nearest(way.first, 0.5f, way.first) && nav::nearest(way.second, 0.5f, way.second) &&
           nav::canReach(way.first, way.second);
}

void measurePaths() {
    Engine::start({.mode = Settings::Mode::headless});
    // Without a stored mesh the school is left out, and the measurement goes on with the town.
    if (nav::load("Velmora")) measureWays("through the school", chooseInSchool);
    double begin = milliseconds();
    nav::Bytes mesh = nav::buildMesh(town());
    std::printf("a town of 650 x 800 m: mesh built in %.1f s, %zu KB", (milliseconds() - begin) / 1000,
                mesh.size() / 1024);
    // Seven rounds take up the same mesh. The town is then in use, as the ways below require.
    std::printf(", taken up in %.1f ms\n", medianOf(7, [&] { nav::use(mesh); }));
    for (bool reachable : {true, false})
        measureWays(reachable ? "400 m across town" : "to locked rooms", [&](Way& way) {
            auto& [from, to] = way;
            from = {randomFloat(-320, 320), 0, randomFloat(-390, 390)};
            float angle = randomFloat(0, 6.28f);
            // Sine and cosine give a direction of length 1, so the end lies exactly 400 m from the
            // start before both are moved onto the mesh.
            to = from + vec3(std::sin(angle), 0, std::cos(angle)) * 400.f;
            // The point at z = 399 lies on the rim of the ground, outside the houses and loose
            // things, whose centres end at 395. A start that can be reached from there isn't shut
            // in itself, so in the second pass it is the end that is cut off.
            return std::abs(to.x) <= 320 && std::abs(to.z) <= 390 && nav::nearest(from, 1, from) &&
                   nav::nearest(to, 1, to) && nav::canReach({0, 0, 399}, from) && nav::canReach(from, to) == reachable;
        });
    double worst = 0;
    nav::addObstacle({0, 1, 0}, {4, 2, 4}, 0, 1);
    for (int i = 0; i < 90; i++) {
        Scene::tick();
        double start = milliseconds();
        nav::step();
        // The maximum is kept, since a median of 90 frames would hide a single slow one.
        // Scene::tick and the pause stay outside the timing.
        worst = std::max(worst, milliseconds() - start);
        std::this_thread::sleep_for(std::chrono::milliseconds(16));  // background work needs time
    }
    std::printf("an obstacle comes and goes: worst frame %.2f ms\n", worst);
    Engine::stop();
}

/// Measures two thousand things that are thrown on a floor: while they fall, and when they should lie still.
void measureLoose() {
    Engine::start({.mode = Settings::Mode::headless});
    createObject("Floor")->add<Collider>()->setShape(Collider::Shape::box, {200, 1, 200}, {0, -0.5f, 0});
    const char* models[] = {"foods/Cola",   "foods/water_bottle", "foods/conserv", "foods/Cake",
                            "foods/Donuts", "foods/Milk",         "foods/apple",   "foods/Waffle"};
    constexpr int things = 2000;
    std::vector<Ref<Body>> all;
    for (int i = 0; i < things; i++) {
        ObjectRef thing = create(models[size_t(i) % std::size(models)],
                                 {randomFloat(-60, 60), randomFloat(0.5f, 1.5f), randomFloat(-60, 60)},
                                 euler(randomFloat(0, 360), randomFloat(0, 360), 0));
        putDown(thing);
        all.push_back(thing->get<Body>());
        // A sideways push of up to 2 along each axis. Each model needs a Body by now, as it is
        // used unchecked here and in the count below.
        all.back()->push({randomFloat(-2, 2), 0, randomFloat(-2, 2)});
    }
    // These are marks on the game's clock, not waiting times. The 61 measured frames take about a
    // second of the game themselves, so marks must lie further apart than that. Things awake are
    // counted after those frames.
    for (int second : {1, 3, 5, 10, 20, 40, 60}) {
        while (timeNow() < second) Engine::frame();
        const double frame = medianOf(61, [] { Engine::frame(); });
        const auto awake = std::count_if(all.begin(), all.end(), [](auto& one) { return !one->asleep(); });
        std::printf("after %2d s: %4ld of %d loose things move, a frame takes %.3f ms\n", second, long(awake), things,
                    frame);
    }
    Engine::stop();
}

// Holds the character and the list of places by reference across every wait, so both must outlive
// the routine.
Routine<> wander(Character& who) {
    const std::vector<ObjectRef>& places = who.main2->wayPoints;
    for (;;) {
        who.speed = 1.5f;
        // Without a place there is just the pause, which also keeps the endless loop from running
        // without ever giving way.
        if (ObjectRef place = anyOf(places)) co_await who.gotoPos(place->position());
        co_await seconds(randomFloat(1, 5));
    }
}

/// The player's share of a frame while running: ground, buttons, steps and camera.
void measurePlayer(Character& player) {
    input::sendAxis("left y", 1);
    // One second with the stick fully forward, so that the player is already running when the
    // timing starts.
    for (int i = 0; i < 60; i++) Engine::frame();
    Ref<TPSCamera> eye = player.mainCamera->object().get<TPSCamera>();
    auto perCall = [](auto&& work) {
        // Twenty calls a round, since one is too short to time well. Milliseconds for 20 calls
        // times 50 are microseconds for one: 0.4 ms gives 20.
        return 50 * medianOf(101, [&] {
                   for (int i = 0; i < 20; i++) work();
               });
    };
    // Calls the two methods directly instead of whole frames, so that nothing else is in the
    // figures.
    const double frame = perCall([&] { player.Player(); }), camera = perCall([&] { eye->onLateFrame(); });
    std::printf("the player costs %.1f microseconds a frame, the camera %.1f\n", frame, camera);
    input::sendAxis("left y", 0);
}

/// How often this thread has waited for a file or another thread.
long waits() {
    rusage used;
    getrusage(RUSAGE_THREAD, &used);
    // Voluntary context switches of the calling thread. A sleep counts as one too, so callers must
    // keep their own pauses outside the two readings.
    return used.ru_nvcsw;
}

/// Measures the first morning. Memory should be allocated only in frames in which somebody decides or says something.
void measureMorning() {
    constexpr int frames = 18000;
    int quiet = 0;
    const long before = allocations;
    const double begin = milliseconds();
    for (int i = 0; i < frames; i++) {
        const long now = allocations;
        Engine::frame();
        // Adds 1 for a frame that left the counter untouched.
        quiet += now == allocations;
    }
    std::printf("a morning: %.0f s of the game a second, %.2f allocations a frame, none in %d %% of them\n",
                frames / 60. * 1000 / (milliseconds() - begin), double(allocations - before) / frames,
                100 * quiet / frames);
    // At the frame rate of a display, with background work.
    constexpr int shown = 600;
    int waiting = 0;
    for (int i = 0; i < shown; i++) {
        // Six obstacles in 600 frames, so that navigation has something to work on in the
        // meantime.
        if (i % 100 == 0) nav::addObstacle(find("/Main2")->get<Main2>()->wayPoints[0]->position(), vec3(1), 0, 0.5f);
        const long then = waits();
        Engine::frame();
        // Read before the pause below, which would otherwise count as a wait in each frame.
        waiting += then != waits();
        std::this_thread::sleep_for(std::chrono::microseconds(16600));
    }
    std::printf("%d of %d frames wait for something\n", waiting, shown);
}

/// Measures the real game with its whole cast.
void measureCast() {
    std::string folder = (std::filesystem::temp_directory_path() / "quorvane-bench").string();
    Engine::start({.mode = Settings::Mode::headless, .data = folder});
    loadScene("Velmora");
    for (int i = 0; i < 3; i++) Engine::frame();
    Ref<Main> main = find("/Main")->get<Main>();
    main->afterLookingAd();
    while (!main->loadComplete3) Engine::frame();
    measureMorning();
    // Sends characters from this index on to wander, apart from the player and empty places. The
    // index lets the second call leave those alone who are already on their way.
    auto setOut = [&](size_t from) {
        for (size_t i = from; i < Main::chcc.size(); i++)
            if (Ref<Character> one = Main::chcc[i]; one && one->no != main->playerNo) {
                one->stopAll();
                one->standUp();
                one->start(wander(*one));
            }
    };
    setOut(0);
    constexpr int frames = 600;
    auto play = [] {
        for (int i = 0; i < frames; i++) Engine::frame();
    };
    play();
    long before = allocations;
    double alive = medianOf(7, play);
    double perFrame = double(allocations - before) / (7 * frames);
    main->theWorld = true;  // everybody but the player is frozen
    double still = medianOf(7, play);
    // The share for people is what freezing them saves: with 200 ms alive and 50 ms still, it is
    // 75 %.
    std::printf(
        "the whole cast on its way: %.0f s of the game a second, %.2f allocations a frame, %.0f %% for people\n",
        frames / 60. * 1000 / alive, perFrame, 100 * (alive - still) / alive);
    measurePlayer(*person(main->playerNo));

    main->theWorld = false;
    // Taken before the loop, because spawn makes the list longer. Newcomer i is expected at index
    // cast + i and is put where character i stands.
    const size_t cast = Main::chcc.size();
    for (size_t i = 0; i < cast; i++) {
        main->spawn(student);
        main->setFirstLook(int(cast + i));
        main->chcc.back()->object().setPosition(main->chcc[i]->object().position());
    }
    play();
    setOut(cast);
    play();
    std::printf("twice the cast costs %.1f times as much\n", medianOf(7, play) / alive);
    Engine::stop();
    // The save data is closed before its folder is deleted.
    SaveData::close();
    std::filesystem::remove_all(folder);
}
}  // namespace

int main(int count, char** words) {
    // The comma runs the measurement and then returns 0. An unknown word falls through to the full
    // run.
    if (count > 1 && std::string(words[1]) == "drawing") return measureDrawing(), 0;
    if (count > 1 && std::string(words[1]) == "paths") return measurePaths(), 0;
    if (count > 1 && std::string(words[1]) == "loose") return measureLoose(), 0;
    measureCast();
    HallCost few = measureHall(75), many = measureHall(300);
    std::printf("75 people in a hall: %.0f s of the game a second, %.2f allocations a frame\n", few.gameSeconds,
                few.allocations);
    // Game seconds per second fall as the cost rises, so the ratio is turned round: 200 for few
    // and 40 for many means 5 times the cost.
    std::printf("300 people cost %.1f times as much, %.2f allocations a frame\n", few.gameSeconds / many.gameSeconds,
                many.allocations);
    double whole = 0;
    for (const FrameCost& part : few.parts) whole += part.milliseconds;
    for (const FrameCost& part : few.parts)
        if (part.milliseconds > whole * 0.02)
            std::printf("    %3.0f %%  %s\n", 100 * part.milliseconds / whole, part.part);
    measureRoutines();
    measurePaths();
    measureDrawing();
    return 0;
}
