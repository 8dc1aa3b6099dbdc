// The camera in narrow places: rooms, corridors, stairs and doors. The player stands there while the camera
// is turned by hand, or walks through. It prints three figures for each kind of place, and the worst places: views that
// show what walls should hide, turns that ended in another direction, and short flashes: tools/look camera
#include <doctest/doctest.h>

#include <cstdio>
#include <map>
#include <set>

#include "character/poses.h"
#include "core/first_day.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/screen.h"
#include "engine/ui/widget.h"
#include "player/camera/tps_camera.h"
#include "ui/buttons.h"
#include "world/doors.h"

namespace {
constexpr vec3 up{0, 1, 0};
constexpr float wrong = 0.05f;  ///< share of the picture; anything smaller is only an edge

// Starts a game and holds what the cases share: the places found on foot, the ways between them
// and the checks on a picture. The player has to be there before findPlaces runs, which takes
// their position as the point from which every place must be reachable.
struct Tight : FirstDay {
    Ref<Character> player;
    Ref<TPSCamera> eye;
    Ref<Camera> camera;
    std::map<std::string, std::vector<vec3>> places;
    std::vector<std::pair<vec3, vec3>> ways;  ///< paths through doors and over stairs

    Tight() {
        play();
        player = person(main->playerNo);
        eye = player->cameraTransform->get<TPSCamera>();
        camera = player->cameraTransform->get<Camera>();
        for (int i = 0; i < 60; i++) Engine::frame();
        findPlaces();
    }

    static float free(vec3 from, float heading, float reach = 12) {
        const Hit wall = castRay(from, yaw(heading) * vec3(0, 0, 1), reach);
        return wall ? wall.distance : reach;
    }
    // Judges a place by rays from chest height. Without a ceiling within 4.5 m the name is empty,
    // and findPlaces drops the place. Stairs are tested before the width, so a narrow staircase
    // counts as stairs and not as a corridor.
    static std::string kindOf(vec3 place) {
        constexpr float ceiling = 4.5f, around = 0.9f, narrow = 3.5f, longWay = 9;
        const vec3 breast = place + up * 1.3f;
        if (!castRay(breast, up, ceiling)) return "";
        int steps = 0;
        for (float turn = 0; turn < 360; turn += 45) {
            // Looks down at eight points 0.9 m away. Ground 12 to 80 cm above or below the place
            // counts if it slopes less than about 53 degrees; smaller differences pass for level
            // floor. It takes two such points to make stairs.
            const Hit ground = castRay(breast + yaw(turn) * vec3(0, 0, around), -up, 3);
            steps += ground && std::abs(ground.point.y - place.y) > 0.12f &&
                     std::abs(ground.point.y - place.y) < 0.8f && ground.normal.y > 0.6f;
        }
        if (steps > 1) return "on stairs";
        // Measured only along the two axes of the world. Each ray ends at 12 m, so a sum is at
        // most 24. A place 2.4 m by 14 m is a corridor, one 6 m by 10 m a room.
        const float across = free(breast, 90) + free(breast, 270), along = free(breast, 0) + free(breast, 180);
        if (std::max(across, along) >= 20) return "";  // an open roof
        return std::min(across, along) < narrow && std::max(across, along) > longWay ? "in corridors" : "in rooms";
    }

    void findPlaces() {
        const vec3 gate = player->object().position();
        auto canStand = [&](vec3 at, float radius, vec3& found) {
            return nav::nearest(at, radius, found) && nav::canReach(gate, found);
        };
        vec3 here, there;
        std::vector<vec3> all;
        for (float floor : {0.f, 1.1f, 2.2f, 3.3f, 4.4f, 6.2f, 8.8f, 12.2f})
            for (float x = -160; x < 60; x += 2.3f)
                for (float z = -60; z < 70; z += 2.3f)
                    if (canStand({x, floor, z}, 0.6f, here)) {
                        const std::string kind = kindOf(here);
                        if (!kind.empty()) places[kind].push_back(here);
                    }
        // Adds a spot 0.88 m from the door on either side, and a way through it. The spots are
        // independent of each other, while the way needs both of its ends, 2.2 m before and behind
        // the door.
        auto addDoor = [&](const Object& door) {
            const vec3 ahead = door.forward() * 2.2f, at = door.position();
            for (float side : {-1.f, 1.f})
                if (canStand(at + 0.4f * side * ahead + 0.5f * door.right(), 0.5f, here))
                    places["beside doors"].push_back(here);
            if (canStand(at + ahead, 0.7f, here) && canStand(at - ahead, 0.7f, there)) ways.emplace_back(here, there);
        };
        for (const Ref<DoorOpen>& door : everyOf<DoorOpen>()) addDoor(door->object());
        for (const Ref<DoorOpen2>& door : everyOf<DoorOpen2>()) addDoor(door->object());
        for (const Ref<DoorOpen3>& door : everyOf<DoorOpen3>()) addDoor(door->object());
        const std::vector<vec3> stairs = places["on stairs"];
        // Joins every seventh place to the first one that is more than 1.5 m higher or lower and
        // less than 6 m away on the map. The break leaves at most one way for each start.
        for (size_t i = 0; i < stairs.size(); i += 7)
            for (const vec3& other : stairs)
                if (std::abs(other.y - stairs[i].y) > 1.5f && flatDistance(other, stairs[i]) < 6) {
                    ways.emplace_back(stairs[i], other);
                    break;
                }
    }

    /// True if this point of the picture is in the player's room. Shelves may be in between, but no walls.
    bool isInRoom(vec3 head, vec3 under, vec3 point) const {
        // A shelf may stop the direct line from the head, so a second one is tried from high above
        // it, with the point raised to at least that height. A wall up to the ceiling stops both.
        return !lineBlocked(head, point) || !lineBlocked(under, {point.x, std::max(point.y, under.y), point.z});
    }
    /// The share of the picture that walls should hide.
    float shownOutside() const {
        // Each of the 144 sampled points weighs about 0.7 %, so it takes eight of them to exceed
        // the limit wrong.
        constexpr int columns = 16, rows = 9;
        const vec3 at = camera->object().position(), feet = player->object().position(),
                   head = feet + up * std::max(0.6f, player->playerHead->position().y - feet.y);
        // The upper starting point is 15 cm below the ceiling, or 1.5 m above the head if no
        // ceiling is that near. A ceiling 1.2 m above the head puts it 1.05 m up; the limit of 0
        // keeps it from sinking below the head.
        const Hit ceiling = castRay(head, up, 1.5f);
        const vec3 under = head + up * (ceiling ? std::max(ceiling.distance - 0.15f, 0.f) : 1.5f);
        // With nothing cut away only the camera's own position counts: in the room none of the
        // picture is wrong, outside it all of it is.
        if (camera->cuts == Camera::uncut) return isInRoom(head, under, at) ? 0 : 1;
        int outside = 0;
        for (int i = 0; i < columns; i++)
            for (int k = 0; k < rows; k++) {
                vec3 from, way;
                camera->ray((vec2(i, k) + 0.5f) / vec2(columns, rows) * screen::size(), from, way);
                float enters = 0;
                bool never = false;
                // Each cut is an upright plane, since y plays no part, and what has a negative
                // value is left out. The ray reaches drawn space at the farthest crossing: a value
                // of -2 that rises by 0.5 per unit of way gives 4. Running parallel to a plane or
                // away from it sets never, and the limit of 0.001 keeps the division finite.
                for (const vec4& cut : camera->cuts) {
                    const float here = cut.x * from.x + cut.z * from.z + cut.w, nears = cut.x * way.x + cut.z * way.z;
                    if (here >= 0) continue;
                    never = never || nears < 0.001f;
                    enters = std::max(enters, -here / std::max(nears, 0.001f));
                }
                // At lower points the ground is seen before the wall.
                const float down = way.y < 0 ? (from.y - feet.y) / -way.y : 1e6f;
                // Tests the point where the ray enters drawn space or meets the ground, whichever
                // comes first, moved 5 cm up and a little onward so that it lies neither in the
                // floor nor on the plane.
                const vec3 entry = from + way * std::min(enters, down) + 0.05f * up;
                // A ray that can't get past a cut counts as outside at once, unless it reaches the
                // ground before; then the ground point decides.
                outside += (never && down > enters) || !isInRoom(head, under, entry + 0.05f * way);
            }
        return float(outside) / (columns * rows);
    }
    void keepWell() { player->hungry = 0, player->hp = player->hpMax; }
    // The direction of the picture itself. The stick sets eye->horizontalAngle, and the two can
    // differ, which is what the first case measures.
    float heading() const { return yawOf(camera->object().forward()); }
    /// True if the player is invisible or hardly more than a shadow.
    bool isWithoutPlayer() const {
        // A sleeping player lies down, so the chest isn't below the head, and the head itself is
        // tested.
        const vec3 breast = player->playerHead->position() - (isAsleep(*player) ? 0 : 0.35f) * up;
        return player->modelObject->get<Figure>()->solid < 0.5f || !camera->seesPoint(breast);
    }
    /// True if not even the player's hair is visible, from above the head.
    bool isWithoutHair() const {
        // A point 12 cm above the head and 12 cm onward in the direction of view, which lies
        // higher in the picture when the camera looks down from above.
        const vec3 crown = player->playerHead->position() + 0.12f * up + yaw(heading()) * vec3(0, 0, 0.12f);
        return player->modelObject->get<Figure>()->solid < 0.5f || (isWithoutPlayer() && !camera->seesPoint(crown));
    }
    /// True if a panel at the upper left covers this point.
    bool isCovered(vec3 point) const {
        const vec3 at = camera->toScreen(point);
        // Turns the height over, since the widgets are asked with y counted from the other edge:
        // in a picture 900 high, 800 becomes 100.
        const vec2 place(at.x, screen::size().y - at.y);
        for (const char* board : {"Status", "StatusText2"})
            if (const ObjectRef shown = main->StatusText->object().parent()->childNamed(board))
                if (shown->get<Widget>()->contains(place)) return true;
        return false;
    }
    /// Degrees by which the camera looks farther down than the player has set it.
    float bow() const { return glm::degrees(std::asin(-camera->object().forward().y)) - eye->verticalAngle; }
};

/// Paths of some metres beside a wall, a shelf or a fence, which can be walked without a turn.
struct AlongWalls : Tight {
    static constexpr float length = 8, beside = 0.38f;
    struct Way {
        vec3 from;
        float heading;
    };
    std::map<std::string, std::vector<Way>> along;

    AlongWalls() {
        for (float floor : {0.f, 4.4f, 8.8f})
            for (float x = -160; x < 60; x += 1.7f)
                for (float z = -60; z < 90; z += 1.7f)
                    for (float heading : {0.f, 90.f, 180.f, 270.f})
                        for (float side : {-90.f, 90.f}) add({x, floor, z}, heading, heading + side);
    }
    /// Metres to the obstacle at the side, at chest height or hip height.
    static float gap(vec3 at, float side, float height) { return free(at + height * up, side, 2); }
    // Keeps a way only if an obstacle stands within 1.2 m at the side, the path can be walked
    // straight to its end, and the obstacle stays close for most of it.
    void add(vec3 near, float heading, float side) {
        constexpr float breast = 1.3f, hips = 0.8f, farthest = 1.2f;
        vec3 here;
        if (!nav::nearest(near, 0.6f, here)) return;
        // Chest height is tried first. Hip height only counts when nothing is there, and then the
        // way is filed under fences and counters, even indoors.
        const bool isHigh = gap(here, side, breast) < farthest;
        const float wall = gap(here, side, isHigh ? breast : hips);
        if (wall >= farthest) return;
        // Moves sideways to 0.38 m from the obstacle: from 0.9 m away that is 0.52 m towards it,
        // from 0.3 m away 0.08 m back.
        here += yaw(side) * vec3(0, 0, wall - beside);
        const vec3 ahead = yaw(heading) * vec3(0, 0, 1);
        if (flatDistance(nav::walkStraight(here, here + length * ahead), here) < length - 0.1f) return;
        int walls = 0;
        // Probes at each metre from 0 to 7. The limit is 5.6, so at least six of the eight must
        // find the obstacle within 0.9 m, which leaves room for a door or a gap.
        for (float way = 0; way < length; way++) walls += gap(here + way * ahead, side, isHigh ? breast : hips) < 0.9f;
        if (walls < 0.7f * length) return;
        const bool isInside = bool(castRay(here + breast * up, up, 5));
        along[!isHigh    ? "along fences and counters"
              : isInside ? "along walls inside"
                         : "along house fronts"]
            .push_back({here, heading});
    }
};

// One bad view. The unit of much depends on the case, such as a share, a number of frames or
// metres, but more must mean worse, because print sorts by it.
struct Worst {
    float much;
    vec3 at;
    float heading;
};
void print(std::vector<Worst>& all) {
    std::sort(all.begin(), all.end(), [](const Worst& a, const Worst& b) { return a.much > b.much; });
    for (size_t i = 0; i < std::min<size_t>(all.size(), 8); i++)
        std::printf("    %6.2f  place %.1f %.1f %.1f %.0f\n", double(all[i].much), double(all[i].at.x),
                    double(all[i].at.y), double(all[i].at.z), double(all[i].heading));
}
}  // namespace

TEST_CASE("the view while the player stands and looks round") {
    for (const char* kind : {"in rooms", "on stairs", "in corridors", "beside doors"}) {
        Tight world;
        const std::vector<vec3> all = world.places[kind];
        constexpr size_t most = 50;
        // Whole-number division makes the step, so the number of visits is only near 50: 230
        // places give a step of 4 and 58 visits.
        const size_t step = std::max<size_t>(1, all.size() / most);
        int views = 0, outside = 0, cut = 0, near = 0, turns = 0, lame = 0, wild = 0;
        std::vector<Worst> shown, turned;
        for (size_t i = 0; i < all.size(); i += step) {
            world.keepWell();
            world.main->warp(world.player, all[i]);
            world.player->object().setRotation(yaw(float(i * 77 % 360)));
            for (int frame = 0; frame < 30; frame++) Engine::frame();
            // Nine turns one way and three back. Each holds the stick until the set angle has
            // moved 30 degrees, or for 60 frames at most, and then waits 40 frames to let the
            // camera settle before it is judged.
            for (int turn = 0; turn < 12; turn++) {
                const float before = world.heading(), angle = world.eye->horizontalAngle;
                input::sendAxis("right x", turn < 9 ? 0.8f : -0.8f);
                float by = 0;
                for (int frame = 0; frame < 60 && std::abs(by) < 30; frame++) {
                    Engine::frame();
                    by = angleBetween(angle, world.eye->horizontalAngle);
                }
                input::sendAxis("right x", 0);
                for (int frame = 0; frame < 40; frame++) Engine::frame();
                by = angleBetween(angle, world.eye->horizontalAngle);
                // The turn seen in the picture divided by the turn set with the stick. Both carry
                // a sign, so turns to either side compare alike: 18 degrees seen for 30 set give
                // 0.6, which is lame, and 45 give 1.5, which is wild.
                const float came = angleBetween(before, world.heading()) / by;
                turns++, views++;
                lame += came < 0.66f, wild += came > 1.34f;
                if (std::abs(came - 1) > 0.34f) turned.push_back({std::abs(came - 1), all[i], before});
                const float share = world.shownOutside();
                outside += share > wrong;
                if (share > wrong) shown.push_back({share, all[i], world.heading()});
                cut += world.camera->cuts != Camera::uncut;
                near += glm::distance(world.camera->object().position(), world.player->playerHead->position()) < 1.1f;
            }
        }
        std::printf(
            "%s: %d views, %.1f %% show what walls should hide; %.0f %% from behind a wall, %.0f %% from over the "
            "head\n",
            kind, views, 100.0 * outside / views, 100.0 * cut / views, 100.0 * near / views);
        print(shown);
        std::printf("  %d turns by hand, %.1f %% came out by a third less, %.1f %% by a third more\n", turns,
                    100.0 * lame / turns, 100.0 * wild / turns);
        print(turned);
        std::fflush(stdout);
    }
}

TEST_CASE("the view on the way through doors and over stairs") {
    Tight world;
    constexpr int shortest = 15;  // frames; anything shorter is a flash
    constexpr size_t most = 120;
    // The number of ways is read before the loop, because the list grows while it runs.
    for (size_t i = 0, ways = world.ways.size(); i < ways; i++)  // adds the same paths in the other direction
        world.ways.emplace_back(world.ways[i].second, world.ways[i].first);
    const size_t step = std::max<size_t>(1, world.ways.size() / most);
    int frames = 0, flashes = 0, changes = 0, shown = 0, without = 0, bowed = 0;
    std::vector<Worst> worst;
    for (size_t i = 0; i < world.ways.size(); i += step) {
        const auto& [from, to] = world.ways[i];
        world.keepWell();
        world.main->warp(world.player, from);
        std::vector<vec3> way = nav::findPath(from, to).corners;
        // With the goal as the last corner, way isn't empty even if findPath gives no corners.
        way.push_back(to);
        world.player->object().setRotation(yaw(yawOf(to - from)));
        for (int frame = 0; frame < 30; frame++) Engine::frame();
        size_t next = 0;
        // sinceChange starts above shortest, so that the first change of a walk doesn't count as a
        // flash.
        int sinceChange = 99, here = 0;
        std::array<vec4, 2> cuts = world.camera->cuts;
        // Kept relative to the player, so that a camera that merely moves along with them makes no
        // leap.
        vec3 eye = world.camera->object().position() - world.player->object().position();
        for (int frame = 0; frame < 420; frame++) {
            const vec3 at = world.player->object().position();
            while (next < way.size() && flatDistance(at, way[next]) < 0.35f) next++;
            if (next == way.size()) break;
            // The stick's angle is reckoned from the heading without peeks, as in the walk along a
            // wall. A corner straight ahead gives the stick (0, 1), and 90 degrees give (1, 0).
            const float aside = angleBetween(world.heading() - world.eye->peeks, yawOf(way[next] - at));
            const vec2 stick(std::sin(glm::radians(aside)), std::cos(glm::radians(aside)));
            input::sendAxis("left x", stick.x), input::sendAxis("left y", stick.y);
            // Within 8 degrees the view is left alone. Beyond that it turns faster the farther the
            // corner is aside: 20 degrees give half the stick's range, 40 or more all of it.
            input::sendAxis("right x", std::abs(aside) < 8 ? 0 : std::clamp(aside / 40, -1.f, 1.f));
            Engine::frame();
            frames++, sinceChange++;
            const vec3 now = world.camera->object().position() - world.player->object().position();
            const vec3 lens = world.camera->object().position();
            auto leavesOut = [&](const vec4& cut) { return cut.x * lens.x + cut.z * lens.z + cut.w < 0; };
            // A cut has changed when it begins or ceases to leave something out at the lens, or,
            // with x and z of length 1, when its plane has swung by more than about 26 degrees. A
            // cut that leaves nothing out may move freely.
            auto differs = [&](const vec4& a, const vec4& b) {
                return leavesOut(a) != leavesOut(b) || (leavesOut(a) && a.x * b.x + a.z * b.z < 0.9f);
            };
            const auto& other = world.camera->cuts;
            const bool changed =
                differs(cuts[0], other[0]) || differs(cuts[1], other[1]) || glm::distance(eye, now) > 0.4f;
            cuts = other, eye = now;
            if (changed) {
                changes++;
                // After a change at frame 40, one at frame 50 comes 10 frames later, less than
                // shortest, and is a flash.
                if (sinceChange < shortest) flashes++, here++;
                sinceChange = 0;
            }
            constexpr float level = 12;
            without += world.isWithoutPlayer(), bowed += world.bow() > level;
            // The 144 samples are only taken in every sixth frame; the factor 600 instead of 100
            // in the summary makes up for it.
            if (frame % 6 == 0) shown += world.shownOutside() > wrong;
        }
        for (const char* axis : {"left x", "left y", "right x"}) input::sendAxis(axis, 0);
        if (here) worst.push_back({float(here), from, yawOf(to - from)});
    }
    const double time = double(frames) * double(frameTime) / 100;
    std::printf(
        "on foot: %zu ways, %d frames; in 100 s %.1f flashes, %.1f changes of what is left out or leaps; %.1f %% "
        "of the frames show what walls should hide, %.1f %% are without the player, %.1f %% look at the floor\n",
        (world.ways.size() + step - 1) / step, frames, flashes / time, changes / time, 600.0 * shown / frames,
        100.0 * without / frames, 100.0 * bowed / frames);
    print(worst);
}

TEST_CASE("the view while the player walks along a wall") {
    AlongWalls world;
    constexpr int frames = 180;
    constexpr size_t most = 60;
    for (const auto& [kind, ways] : world.along) {
        const size_t step = std::max<size_t>(1, ways.size() / most);
        int looks = 0, aside = 0, covered = 0, runs = 0;
        float away = 0, turned = 0, fastest = 0;
        std::vector<Worst> worst;
        for (size_t i = 0; i < ways.size(); i += step) {
            const auto& [from, heading] = ways[i];
            world.keepWell();
            world.main->warp(world.player, from);
            const float looksAside = float(runs % 3 - 1) * 15;  // few players walk exactly parallel to a wall
            world.player->object().setRotation(yaw(heading + looksAside));
            for (int frame = 0; frame < 30; frame++) Engine::frame();
            int here = 0;
            float before = world.heading();
            for (int frame = 0; frame < frames; frame++) {
                // Steers by the wall's heading and not by the view, so the player keeps to the
                // wall while the camera swings.
                const float ahead = glm::radians(heading - (world.heading() - world.eye->peeks));
                input::sendAxis("left x", std::sin(ahead)), input::sendAxis("left y", std::cos(ahead));
                Engine::frame();
                const vec3 head = world.player->playerHead->position();
                const float across = world.camera->toScreen(head).x / screen::size().x;
                const bool isAside = std::abs(across - 0.5f) > 0.25f, isCovered = world.isCovered(head + 0.1f * up);
                looks++, aside += isAside, covered += isCovered, here += isAside || isCovered;
                away += glm::distance(world.camera->object().position(), head);
                const float turn = std::abs(angleBetween(before, world.heading()));
                before = world.heading();
                turned += turn, fastest = std::max(fastest, turn);
            }
            input::sendAxis("left x", 0), input::sendAxis("left y", 0);
            runs++;
            // Lists a way when more than 18 of its 180 frames are bad. A frame that is both aside
            // and covered counts once.
            if (here > frames / 10) worst.push_back({float(here) / frames, from, heading + looksAside});
        }
        std::printf(
            "%s: %d ways; the head is outside the middle half in %.1f %% of the frames, under a board in %.1f %%; "
            "from %.2f m on average; the view turns by %.1f degrees a second, at most %.0f\n",
            kind.c_str(), runs, 100.0 * aside / looks, 100.0 * covered / looks, double(away) / looks,
            double(turned) / looks / double(frameTime), double(fastest) / double(frameTime));
        print(worst);
        std::fflush(stdout);
    }
}

TEST_CASE("the view while the player walks towards the camera, up to a wall") {
    Tight world;
    constexpr int walks = 90, all = walks + 60;
    constexpr float apart = 2.4f, body = 0.35f;
    constexpr float level = 12;
    std::vector<Worst> worst, steep;
    int frames = 0, without = 0, tries = 0, often = 0, bowed = 0;
    for (const char* kind : {"in rooms", "in corridors"}) {
        const std::vector<vec3>& places = world.places[kind];
        const size_t step = std::max<size_t>(1, places.size() / 60);
        for (size_t i = 0; i < places.size(); i += step)
            for (float heading : {0.f, 45.f, 90.f, 135.f, 180.f, 225.f, 270.f, 315.f}) {
                const vec3 back = yaw(heading) * vec3(0, 0, -1);
                // Only places with a wall less than 2.4 m behind are of use. The walk starts up to
                // 2.4 m in front of the place and goes backwards; starts with less than 0.35 m of
                // room are dropped.
                if (Tight::free(places[i] + up * 1.3f, heading + 180, apart) >= apart) continue;
                const vec3 from = nav::walkStraight(places[i], places[i] - back * apart);
                if (flatDistance(from, places[i]) < body) continue;
                world.keepWell();
                world.main->warp(world.player, from);
                world.player->object().setRotation(yaw(heading));
                for (int frame = 0; frame < 60; frame++) Engine::frame();
                int unseen = 0, longest = 0, down = 0;
                for (int frame = 0; frame < all; frame++) {
                    input::sendAxis("left y", frame < walks ? -1 : 0);
                    Engine::frame();
                    // unseen is a run of frames and returns to 0 as soon as hair shows, whereas
                    // down adds up all frames of the walk that look at the floor, in a row or not.
                    unseen = world.isWithoutHair() ? unseen + 1 : 0;
                    longest = std::max(longest, unseen);
                    without += unseen > 0, frames++;
                    down += world.bow() > level;
                }
                tries++, often += longest > 15;
                if (longest > 15) worst.push_back({float(longest), from, heading});
                bowed += down;
                if (down > 15) steep.push_back({float(down), from, heading});
            }
    }
    std::printf(
        "towards the eye: %d walks, %.1f %% of the frames without the player, %d times for longer than 0.25 s; %.1f %% "
        "look at the floor, %zu times for longer\n",
        tries, 100.0 * without / frames, often, 100.0 * bowed / frames, steep.size());
    print(worst);
    print(steep);
}

// Backs into each chosen corner at three angles and judges the picture once, when the walk is
// over, so the percentages are shares of walks and not of frames.
TEST_CASE("the view while the player backs into a corner") {
    Tight world;
    constexpr int walks = 90, all = walks + 60;
    constexpr float body = 0.4f, farthest = 4, apart = 2.4f, shortest = 1, breast = 1.3f;
    constexpr size_t most = 60;
    struct Corner {
        vec3 from;
        float heading;  ///< out of the corner
    };
    std::vector<Corner> corners;
    // Corners already taken, by whole metres and heading. Neighbouring places can lead to the same
    // corner, which needs only one entry.
    std::set<std::array<int, 4>> known;
    for (const char* kind : {"in rooms", "in corridors"})
        for (const vec3& place : world.places[kind])
            for (float heading : {45.f, 135.f, 225.f, 315.f}) {
                vec3 corner = place;
                // Slides to one wall, then to the other, and then to the first again, whose
                // distance may differ there. Each stop is 0.4 m from the wall. For a heading of 45
                // the sides are 180 and -90, both along the axes of the world.
                for (float side : {heading + 135, heading - 135, heading + 135})
                    corner += yaw(side) * vec3(0, 0, Tight::free(corner + breast * up, side, farthest) - body);
                if (flatDistance(nav::walkStraight(place, corner), corner) > body) continue;
                const vec3 from = nav::walkStraight(corner, corner + yaw(heading) * vec3(0, 0, apart));
                if (flatDistance(from, corner) > shortest &&
                    known.insert({int(corner.x), int(corner.y), int(corner.z), int(heading)}).second)
                    corners.push_back({from, heading});
            }
    int tries = 0, aside = 0, covered = 0, outside = 0, over = 0, restless = 0;
    float late = 0;
    std::vector<Worst> worst;
    const size_t step = std::max<size_t>(1, corners.size() / most);
    for (size_t i = 0; i < corners.size(); i += step)
        for (float slant : {-20.f, 0.f, 20.f}) {
            const auto& [from, heading] = corners[i];
            world.keepWell();
            world.main->warp(world.player, from);
            world.player->object().setRotation(yaw(heading + slant));
            for (int frame = 0; frame < 60; frame++) Engine::frame();
            for (int frame = 0; frame < all; frame++) {
                input::sendAxis("left y", frame < walks ? -1 : 0);
                // Noted 20 frames before the end, when the stick has been at rest for 40. A
                // heading that then still moves by more than 2 degrees counts as restless.
                if (frame == all - 20) late = world.heading();
                Engine::frame();
            }
            restless += std::abs(angleBetween(late, world.heading())) > 2;
            const vec3 head = world.player->playerHead->position();
            const float across = std::abs(world.camera->toScreen(head).x / screen::size().x - 0.5f) * 2,
                        share = world.shownOutside();
            const bool isCovered = world.isCovered(head + 0.1f * up), isAside = across > 0.5f;
            tries++, aside += isAside, covered += isCovered, outside += share > wrong, over += world.bow() > 12;
            if (isAside || isCovered) worst.push_back({across, from, heading + slant});
        }
    std::printf(
        "into corners: %d walks; in the end the head is outside the middle half in %.1f %%, under a board in %.1f %%, "
        "seen from over it in %.1f %%; %.1f %% show what walls should hide, %.1f %% still turn\n",
        tries, 100.0 * aside / tries, 100.0 * covered / tries, 100.0 * over / tries, 100.0 * outside / tries,
        100.0 * restless / tries);
    print(worst);
}

// Lets the autopilot play day 0 until 22 o'clock and looks at the picture at intervals. It leaves
// Main::speed4 changed, so the caller has to set it back.
static void watchAutopilot(float speed) {
    Tight world;
    Main& main = *world.main;
    main.onButtonClick(int(UiPanel::SetupMenu), 12);
    Main::speed4 = speed;
    constexpr float nearest = 1.2f;
    int looks = 0, near = 0, without = 0, cut = 0;
    std::vector<Worst> worst;
    while (main.day == 0 && main.datetime < clockAt(22)) {
        // Plays 60 frames between looks at speed 1 and 9 at speed 7, so that the looks lie about
        // equally far apart in game time.
        for (float frame = 0; frame < 60; frame += speed) Engine::frame();
        world.keepWell();
        // The camera looks over the player's head at the blackboard.
        if (main.isLessonHour() && world.player->isSitdown) continue;
        const float away = glm::distance(world.camera->object().position(), world.player->playerHead->position());
        looks++;
        cut += world.camera->cuts != Camera::uncut;
        without += world.isWithoutPlayer();
        if (away >= nearest) continue;
        near++;
        worst.push_back({nearest - away, world.player->object().position(), world.heading()});
    }
    std::printf(
        "the autopilot, %.0f times as fast: %d looks, %.1f %% from too near, %.1f %% without the player, %.1f %% from "
        "behind a wall\n",
        double(speed), looks, 100.0 * near / looks, 100.0 * without / looks, 100.0 * cut / looks);
    print(worst);
}

TEST_CASE("the view during a day on autopilot") {
    for (float speed : {1.f, 7.f}) watchAutopilot(speed);
    // speed4 belongs to Main itself and outlives the game, so without this line later cases would
    // start at 7.
    Main::speed4 = 1;
}
