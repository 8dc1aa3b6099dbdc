/*
 * Searches a running game for people and things in wrong places, and reports where and for how
 * long. Every 30 frames look runs its checks, which call note for what they find; note keeps one
 * running case per kind and pair of objects in going_. A case that the next check doesn't see
 * again leaves going_ and, if it counts, moves to ended_, from which tell writes the report.
 * heights_, stays_ and placed_ carry what the checks need from one round to the next. look has to
 * be called after each frame, as it acts only on frame numbers divisible by 30.
 */
#include "whole_day.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "bodies_moving.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "engine/animation/animator.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "npc/events.h"
#include "social/conversations.h"
#include "touching.h"
#include "world/sea.h"
#include "world/seats.h"

namespace {
constexpr int between = 30;  // frames between two checks
constexpr float storey = 0.8f;

/// True for people on their own feet or seat, neither carried nor in a vehicle.
bool isByItself(const Character& who) {
    return who.isNoRagDoll && !who.isRagDoll && !who.isMobile && who.isDakkoed < 0 && who.isStraddle < 0 &&
           !(who.object().parent() && who.object().parent()->getAbove<Character>());
}

/// Distance from a point down to a mesh, at most `reach`.
float down(const Object& thing, const Mesh& mesh, vec3 from, float reach) {
    // Moves the ray into the space of the mesh instead of moving each vertex into the world. way
    // has the full length of the reach, so fractions along it hold in both spaces, even for scaled
    // objects.
    const mat4 matrix = thing.matrix(), inverse = glm::inverse(matrix);
    const vec3 start(inverse * vec4(from, 1)), way(inverse * vec4(0, -reach, 0, 0));
    const vec3 low = glm::min(start, start + way), high = glm::max(start, start + way);
    if (glm::any(glm::greaterThan(low, mesh.high)) || glm::any(glm::lessThan(high, mesh.low))) return reach;
    float nearest = 1;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        // Ray against triangle: u and v place the hit within the triangle, and far is the covered
        // part of way. Starting nearest at 1 ignores hits beyond the reach: with reach 3, far =
        // 0.25 gives 0.75, and no hit gives 3.
        const vec3 a = mesh.vertices[mesh.indices[i]].position, ab = mesh.vertices[mesh.indices[i + 1]].position - a,
                   ac = mesh.vertices[mesh.indices[i + 2]].position - a, side = glm::cross(way, ac);
        const float turn = glm::dot(ab, side);
        if (std::abs(turn) < 1e-9f) continue;
        const float u = glm::dot(start - a, side) / turn;
        const vec3 up = glm::cross(start - a, ab);
        const float v = glm::dot(way, up) / turn, far = glm::dot(ac, up) / turn;
        if (u >= 0 && v >= 0 && u + v <= 1 && far > 0 && far < nearest) nearest = far;
    }
    return nearest * reach;
}

/// Height of a point above solid ground or, if that is too far down, above what is drawn: not every cushion has a
/// collider.
float heightOver(vec3 at, float near) {
    constexpr float deepest = 3;
    const Hit ground = castRay(at, {0, -1, 0}, deepest, seesStandard | seesItems);
    float height = ground ? ground.distance : deepest;
    // Going through drawn triangles is far slower than one ray against colliders, so it happens
    // only if no collider is near enough.
    if (height < near) return height;
    for (const Ref<Renderer>& shown : everyOf<Renderer>(true))
        if (shown->mesh())
            if (const float now = down(shown->object(), *shown->mesh(), at, height);
                now < height && !shown->object().getAbove<Character>())
                height = now;
    return height;
}
/// Height of the feet above the ground, or above the edge of a step or kerb under one foot.
float heightOfFeet(vec3 at, float step) {
    constexpr float foot = 0.15f;
    float height = 1e3f;
    for (int side = -1; side < 8; side++) {  // the middle first, then round it
        const vec3 aside = side < 0 ? vec3(0) : yaw(45.f * float(side)) * vec3(0, 0, foot);
        // The ray starts one step above the feet, so ground slightly above them is found too and
        // gives a negative height. With step 0.25, ground 0.05 below the feet is 0.30 down the
        // ray, and 0.30 - 0.25 = 0.05. Once one point has ground within a step, the others are
        // skipped.
        if (height >= step) height = std::min(height, heightOver(at + aside + vec3(0, step, 0), 2 * step) - step);
    }
    return height;
}
}  // namespace

// Kinds are compared by address, in the keys of going_ and in tell, so note must get these objects
// and never copies. A further kind also needs an entry in the list in tell, or its cases are left
// out of the report.
const WholeDay::Kind WholeDay::inOther{"stands in somebody", 1}, WholeDay::touches{"touches somebody", 0.6f},
    WholeDay::onNothing{"has nothing below", 2}, WholeDay::besideSeat{"sits beside its seat", 1},
    WholeDay::nowhere{"doesn't get on", 60}, WholeDay::inAir{"hangs in the air", 5};

std::string WholeDay::told(const Character& who) const {
    const vec3 at = who.object().position();
    const char* does = who.isCommunicate              ? "talks"
                       : isAsleep(who)                ? "sleeps"
                       : who.isSitdown                ? "sits"
                       : who.freeze || who.wait       ? "is held"
                       : who.isGoal || who.speed == 0 ? "stands"
                       : who.isGoal2                  ? "stands, no way"
                       : who.crowding < 0.5f          ? "waits for others"
                                                      : "walks";
    char text[180];
    std::snprintf(text, sizeof text, "#%d %s %s, %s (%.1f %.1f %.1f)", who.no, Character::getName(who.no).c_str(),
                  std::string(st::name(activityOf(who))).c_str(), does, double(at.x), double(at.y), double(at.z));
    return text;
}

void WholeDay::note(const Kind& kind, Object& one, const Object* other, const std::string& text) {
    Case& found = going_[{&kind, &one, other}];
    // A case without a kind was just created by the lookup. Only then is its text taken, so it
    // tells the clock and place of the first sighting.
    if (!found.kind) {
        const int now = int(gameManager()->datetime);
        char clock[16];
        std::snprintf(clock, sizeof clock, "%02d:%02d:%02d  ", now / 3600, now / 60 % 60, now % 60);
        found = {&kind, 0, 0, clock + text, one};
    }
    found.seconds += between * frameTime;
    found.seen = frameNumber();
}

void WholeDay::lookAtPairs() {
    constexpr float inIt = 0.25f, reach = 2, brushes = 0.03f;
    for (Character& one : everybody())
        for (Character& other : everybody()) {
            // Takes each pair once, with the lower number first, so that the same two people have
            // the same key in going_ at the next check.
            if (other.no <= one.no || !isByItself(one) || !isByItself(other)) continue;
            const vec3 at = one.object().position(), there = other.object().position();
            const float size = std::min(one.titan, other.titan);
            if (std::abs(at.y - there.y) < storey * size && flatDistance(at, there) < inIt * size)
                note(inOther, one.object(), &other.object(), told(one) + " and " + told(other));
            if (glm::distance(at, there) > reach * std::max(one.titan, other.titan)) continue;
            one.anim->posed = other.anim->posed = true;
            if (const Overlap worst = overlapOf(one, other); worst.deep > brushes)
                note(touches, one.object(), &other.object(),
                     told(*worst.one) + " " + worst.what + " of " + told(*worst.other));
        }
}

void WholeDay::lookBelow(Character& who) {
    if (!isByItself(who) || who.anim->value("FlyMove") != 0 || who.isJump || who.inWater || who.isSwim ||
        who.waterDepth() > 0)
        return;
    // Seated people have their hips on the seat, and squatting ones have them low. People who are getting up count as
    // standing.
    constexpr float squats = 0.45f, upright = 0.7f, step = 0.25f;
    const bool rests = who.isSitdown || isAsleep(who);
    if (rests) who.anim->posed = true;
    const vec3 feet = who.object().position(),
               hips = rests ? who.modelObject->get<Figure>()->bone(Bone::hips)->position() : feet;
    Height& height = heights_[who.no];
    // Measures again only after a movement of more than 0.05, since the search for ground is slow.
    // People who don't rest get 0 for the hips, which keeps sits false for them below.
    if (glm::distance(height.at, hips) > 0.05f)
        height = {hips, rests ? heightOver(hips, squats * who.titan) : 0, heightOfFeet(feet, step)};
    const bool sits = height.hips > squats * who.titan && height.hips < upright * who.titan;
    // For size 1: hips of a resting person 0.6 above anything lie between 0.45 and 0.7 and are
    // noted. Hips at 0.1 are on a seat, even if the feet hang in the air. Hips at 0.9 belong to
    // somebody getting up, who is noted only if the feet are 0.25 up or more.
    if (!sits && (height.feet < step || (rests && height.hips < squats * who.titan))) return;
    char text[80];
    std::snprintf(text, sizeof text, " %s, hips %.2f m and feet %.2f m up", sits ? "sits" : "stands",
                  double(height.hips), double(height.feet));
    note(onNothing, who.object(), nullptr, told(who) + text);
}

void WholeDay::lookAtSeat(Character& who) {
    constexpr float beside = 0.4f;
    if (who.isSitdown && who.seat && who.seat.place &&
        flatDistance(who.seat.place->position(), who.object().position()) > beside)
        note(besideSeat, who.object(), nullptr, told(who) + " has " + who.seat.place->path());
}

void WholeDay::lookAtWay(Character& who) {
    constexpr float step = 0.6f, elsewhere = 2;
    vec3& stay = stays_[who.no];
    const vec3 at = who.object().position();
    const bool wants = !who.isGoal && who.speed > 0 && !who.isSitdown && glm::distance(at, who.goalPos) > elsewhere;
    // stay is where the person last made progress. It follows them while they want nothing, are
    // near the goal, hang on another object or have moved more than 0.6, so only people who remain
    // within 0.6 of it, even if they step to and fro, are noted.
    if (!wants || who.object().parent() || glm::distance(at, stay) > step) return void(stay = at);
    const vec3 goal = who.goalPos;
    char text[120];
    std::snprintf(text, sizeof text, " wants to (%.1f %.1f %.1f)%s%s%s%s", double(goal.x), double(goal.y),
                  double(goal.z), who.isGoal2 ? ", no way" : "", who.wait ? ", waits" : "",
                  who.freeze ? ", is held" : "", who.isCommunicate ? ", talks" : "");
    note(nowhere, who.object(), nullptr, told(who) + text);
}

void WholeDay::lookAtThings() {
    constexpr float gap = 0.12f, deep = 3;
    for (const Ref<Body>& body : everyOf<Body>()) {
        Object& thing = body->object();
        if (thing.layer() != Layer::item || thing.getAbove<Character>()) continue;
        constexpr float still = 0.1f;
        // placed_ keeps the position at the first sight. Things still within 0.1 of it are where
        // they began and aren't judged, only those that have moved since.
        if (glm::distance(placed_.try_emplace(&thing, thing.position()).first->second, thing.position()) < still)
            continue;
        constexpr float floats = 0.3f;
        if (std::abs(thing.position().y - waterSurface) < floats && thing.position().y < 0) continue;
        const Ref<Collider> shape = thing.get<Collider>();
        // A body that physics still moves may be falling, so it is judged only once it sleeps.
        if (!shape || shape->trigger || (!body->kinematic && !body->asleep())) continue;
        const vec3 lowest = shape->closestPoint(thing.position() - vec3(0, deep, 0));
        bool held = false;
        const float high = std::max(thing.position().y - lowest.y, 0.f);  // it may lean on the thing below
        constexpr float inside = 0.1f;                                    // many things have their origin at the bottom
        // The ray begins 0.1 above the origin and ends 0.12 below the lowest point: with the
        // origin 0.3 up it is 0.1 + 0.3 + 0.12 = 0.52 long. It goes through what it hits, because
        // the first hit may be the thing itself.
        for (const Hit& hit : castRayThrough(thing.position() + vec3(0, inside, 0), {0, -1, 0}, inside + high + gap,
                                             seesStandard | seesItems))
            held |= hit.object != &thing && !hit.object->isBelow(thing);
        const vec3 middle = thing.toWorld(shape->centre);
        // The box is tested a little lower than it lies, so that it touches what is under it. A
        // support must have its nearest point more than 0.06 below the middle; a wall beside the
        // thing has it at the height of the middle and doesn't count.
        if (!held && shape->shape == Collider::Shape::box)  // it may lie across other things
            for (const Ref<Collider>& other : touchingBox(middle - vec3(0, gap, 0), shape->size * thing.size(),
                                                          thing.rotation(), seesStandard | seesItems, false))
                held |= !other->object().isBelow(thing) && other->closestPoint(middle).y < middle.y - gap / 2;
        const vec3 at = thing.position();
        char text[60];
        std::snprintf(text, sizeof text, " (%.1f %.1f %.1f)", double(at.x), double(at.y), double(at.z));
        if (!held) note(inAir, thing, nullptr, thing.path() + text);
    }
}

void WholeDay::look() {
    if (frameNumber() % between) return;
    lookAtPairs();
    for (Character& who : everybody()) {
        if (!who.anim || !who.modelObject || !who.modelObject->get<Figure>()) continue;
        lookBelow(who);
        lookAtSeat(who);
        lookAtWay(who);
    }
    lookAtThings();
    const long now = frameNumber();
    for (auto one = going_.begin(); one != going_.end();) {
        if (one->second.seen == now) {
            ++one;
            continue;
        }
        if (one->second.isCase()) ended_.push_back(one->second);
        one = going_.erase(one);
    }
    // Comes last, because takePicture runs frames: before the loop above, they would make seen
    // differ from the current frame number and end every case.
    for (auto& [key, one] : going_)
        if (one.isCase()) takePicture(one);
}

void WholeDay::takePicture(const Case& one) {
    const Ref<Main> main = gameManager();
    if (!one.star) return;
    const Ref<Character> who = one.star->get<Character>();
    const std::string_view does = who ? st::name(who->state) : std::string_view(one.star->name().text());
    // One picture for each kind and activity, or name of a thing, is enough; insert refuses the
    // later ones.
    if (!pictured_.insert(one.kind->name + std::string(does)).second) return;
    Object& eye = main->mainCamera->object();
    constexpr float far = 3;
    lookFrom(eye, one.star->position() + vec3(0, who ? 0.85f : 0, 0), roomBeside(*one.star, far));
    for (Character& other : everybody()) {
        other.distCamera = glm::distance(eye.position(), other.object().position());
        other.LOD();
    }
    const bool isShown = main->canvas->isOn();
    main->canvas->setOn(false);
    Engine::drawOneIn(1);
    Engine::frame();
    // The clock as one number: 13:45 gives 45 + 13 * 100 = 1345.
    std::string name =
        one.kind->name + ("-" + std::to_string(int(main->datetime) / 60 % 60 + int(main->datetime) / 3600 * 100));
    std::replace(name.begin(), name.end(), ' ', '-');
    screen::savePicture(folder_ + "/" + name + "-" + (who ? std::to_string(who->no) : std::string(does)) + ".png");
    Engine::frame();
    main->canvas->setOn(isShown);
    Engine::drawOneIn(1000);
}

void WholeDay::tell() {
    // Cases still going on count too. Clearing going_ afterwards keeps a second call from adding
    // them again.
    for (auto& [key, one] : going_)
        if (one.isCase()) ended_.push_back(one);
    going_.clear();
    std::sort(ended_.begin(), ended_.end(), [](const Case& a, const Case& b) { return a.seconds > b.seconds; });
    FILE* file = std::fopen((folder_ + "/places.txt").c_str(), "w");
    for (const Kind* kind : {&inOther, &touches, &onNothing, &besideSeat, &nowhere, &inAir}) {
        int times = 0;
        double seconds = 0;
        const Case* worst = nullptr;
        for (const Case& one : ended_) {
            if (one.kind != kind) continue;
            if (!worst) worst = &one;
            times++;
            seconds += one.seconds;
            if (file) std::fprintf(file, "%-20s %6.1f s  %s\n", kind->name, double(one.seconds), one.text.c_str());
        }
        std::printf("%-20s %5d times, %6.0f s", kind->name, times, seconds);
        if (worst) std::printf("; longest %.0f s at %s", double(worst->seconds), worst->text.c_str());
        std::printf("\n");
    }
    if (file) std::fclose(file);
}

void watchCeremonies(const std::string& folder) {
    const Ref<Main> main = gameManager();
    struct Ceremony {
        const char* name;
        void (Main::*begin)();
        float clock;
    };
    for (const auto& [name, begin, clock] : {Ceremony{"assembly", &Main::AllSchoolMeetings, clockAt(8, 54)},
                                             Ceremony{"graduation", &Main::Graduation, clockAt(13, 54)}}) {
        // Leaps to 8:54 and plays on to 8:59 for the assembly, so that people move about normally
        // for five minutes before it begins.
        main->leapTo(clock);
        while (main->datetime < clock + clockAt(0, 5)) Engine::frame();
        const std::string place = folder + "/" + name;
        std::filesystem::create_directories(place);
        WholeDay crowd(place);
        (*main.*begin)();
        const int event = main->state;
        const double bell = timeNow();
        constexpr double longest = 600;
        long comes = 0;
        bool speaks = false;
        do {
            // Set again in each round, since takePicture moves the camera.
            main->mainCamera->object().setPosition(find("/WayPoint/Gym0")->position() + vec3(0, 2, 0));
            Engine::frame();
            crowd.look();
            const bool spoke = speaks;
            const long came = std::exchange(comes, 0);
            for (Character& who : everybody()) {
                if (activityOf(who) != event) continue;
                comes += !who.isGoal;
                // Stays true once the principal has spoken, so "begins" is printed one time.
                speaks |= who.type == principal && who.isGoal && who.Fukidasi->isOn();
            }
            constexpr int lastOnes = 3;
            // Reports the fall from more than three people on the way to three or fewer, such as
            // from 4 to 3, and the start of the speech.
            if ((came > lastOnes && comes <= lastOnes && !speaks) || speaks != spoke)
                std::printf("%s: %s after %.0f s, %ld are on the way\n", name, speaks ? "begins" : "nearly complete",
                            timeNow() - bell, comes);
        } while (goesOn(event) && timeNow() < bell + longest);
        std::printf("%s: over after %.0f s\n", name, timeNow() - bell);
        crowd.tell();
    }
}
