// Looks for movements that a careful player would notice: standing legs on a gliding body, bodies that jump, sliding
// feet, things inside heads. Reports person, time and place.

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>
#include <set>

#include "bodies_moving.h"
#include "bodies_stage.h"
#include "character/everybody.h"
#include "engine/animation/graph.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/camera/tps_camera.h"
#include "ui/autopilot.h"
#include "whims.h"
#include "whole_day.h"
#include "world/markers.h"
#include "world/rides/vehicles.h"
#include "world/seats.h"

namespace {
constexpr float near = 24;  // metres from the camera; farther bodies are simplified

/// The pose of a body in one frame.
struct Stance {
    // `root` is the position of the person's object and `hips` that of the bone. The checks
    // compare the two to tell travel from movement of the body itself.
    vec3 root, hips, ahead;
    std::array<vec3, boneCount> bones;
    std::array<vec3, 2> soles;  ///< left, right
    // Local rotations in the order left upper, left lower, right upper, right lower. Being local,
    // they stay the same when the whole body turns, so only bending joints change them.
    std::array<quat, 4> legs;
    bool isBorne;  ///< carried by a vehicle or a person
};

// What is remembered about one person from frame to frame. `frame` is the last frame in which they
// were watched; -1 makes the next look start afresh.
struct Seen {
    long frame = -1;
    Stance stance;
    // `glided` and `slid` are metres added up over frames, `slid` for each foot. `away` counts
    // frames in a row with a hand off its grip.
    float glided = 0, slid[2] = {}, away = 0;
    std::string pose, inside;     ///< current pose; the solid thing in which the legs are
    std::set<std::string> going;  ///< cases that haven't ended yet, reported once
};

// `text` is the complete line for the report. `what`, `pose` and `state` are kept beside it for
// sorting and grouping.
struct Case {
    std::string what, pose, state, text;
    float amount;
};

// Collects cases during a run: `look` is called for a person in each frame in which they are near,
// `tell` once at the end. The checks pass their verdict to `note`, both when something is wrong
// and when it isn't, because `note` needs the second to close a case.
class Watch {
public:
    explicit Watch(Main& main) : main_(main) {}
    void look(Character& who);
    void tell(const std::string& folder) const;

private:
    void note(Character& who, const char* what, bool is, float amount, const std::string& more = "");
    void lookForLeaps(Character& who, const Stance& before, const Stance& now);
    void lookAtWalk(Character& who, Seen& seen, const Stance& now);
    void lookAtHands(Character& who, Seen& seen, const Stance& now);
    void lookAtThings(Character& who);
    void lookAtPlace(Character& who);

    Main& main_;
    std::map<int, Seen> seen_;
    std::vector<Case> cases_;
    std::vector<Ref<chair>> chairs_;
    // Time added up for each label, per person or per foot. Ten people watched for one second add
    // ten seconds, which gives the scale for judging the number of cases.
    std::map<std::string, double> seconds_;
};

// When several states play at once, as in a blend, the first in the order of the name table wins.
std::string poseOf(const Character& who) {
    const NameTable& names = Graph::stateNames();
    for (int i = 0; i < names.count(); i++)
        if (who.anim->playing(names[i])) return names[i];
    return "?";
}

// Reports a case when it begins, not in each frame that it lasts. A false `is` forgets the case,
// so that the next true one counts as new; a true one that is already in `going` is dropped.
void Watch::note(Character& who, const char* what, bool is, float amount, const std::string& more) {
    Seen& seen = seen_[who.no];
    if (!is) return void(seen.going.erase(what));
    if (!seen.going.insert(what).second) return;
    const vec3 at = who.object().position();
    const std::string pose = poseOf(who), state(st::name(who.state));
    char text[320];
    // The time of day is in seconds: 27000 prints as 07:30:00. The pose column shows the pose
    // remembered by `look` and the one playing now, which often names the transition at fault.
    // Longer lines are cut to fit the buffer.
    std::snprintf(text, sizeof text, "%-8s %6.2f  %02d:%02d:%02d  #%-3d %-18s %-14s %-18s (%.1f %.1f %.1f) %s%s%s",
                  what, double(amount), int(main_.datetime) / 3600, int(main_.datetime) / 60 % 60,
                  int(main_.datetime) % 60, who.no, Character::getName(who.no).c_str(),
                  (seen.pose + ">" + pose).c_str(), state.c_str(), double(at.x), double(at.y), double(at.z),
                  who.holdItem ? who.holdItem->name().text().c_str() : "", more.empty() ? "" : " ", more.c_str());
    cases_.push_back({what, pose, state, text, amount});
}

/// Depth of a point inside a capsule.
float depthIn(vec3 at, vec3 a, vec3 b, float radius) {
    // Finds the nearest point on the line from `a` to `b` and subtracts its distance from the
    // radius; outside the result is negative. A point 0.03 m beside a leg of radius 0.05 m is 0.02
    // m deep. The 1e-6 avoids a division by zero when both ends are equal, as for the head.
    const vec3 way = b - a;
    const float t = std::clamp(glm::dot(at - a, way) / std::max(glm::dot(way, way), 1e-6f), 0.f, 1.f);
    return radius - glm::distance(at, a + way * t);
}

void eachPoint(Object& thing, const std::function<void(vec3)>& use) {
    if (Ref<Renderer> shown = thing.get<Renderer>(); shown && shown->visible() && shown->mesh()) {
        const mat4 matrix = thing.matrix();
        const std::vector<Vertex>& all = shown->mesh()->vertices;
        // Takes a sample of large meshes to save time: 1000 vertices give a stride of 5 and 200
        // points. Below 400 vertices the stride is 1 and each vertex is used.
        const size_t each = std::max<size_t>(1, all.size() / 200);
        for (size_t i = 0; i < all.size(); i += each) use(vec3(matrix * vec4(all[i].position, 1)));
    }
    // Only children are checked for being switched on; the caller has to check the topmost thing
    // itself.
    for (Object& child : thing.children())
        if (child.isOn()) eachPoint(child, use);
}

void Watch::lookAtThings(Character& who) {
    const Figure& figure = *who.modelObject->get<Figure>();
    const float size = who.titan, tall = figure.measures().head * size;
    auto at = [&](Bone bone) { return figure.bone(bone)->position(); };
    const vec3 head = who.playerHead->toWorld({0, figure.measures().head * 0.42f, 0});
    struct Part {
        const char* what;
        vec3 a, b;
        float radius;
    };
    // The body as rough capsules, scaled with the person. The head has the same point at both
    // ends, which makes it a ball. Parts that share a name share one depth, so the four leg pieces
    // give a single case.
    const Part parts[] = {
        {"in head", head, head, tall * 0.34f},
        {"in leg", at(Bone::leftUpLeg), at(Bone::leftLeg), 0.05f * size},
        {"in leg", at(Bone::rightUpLeg), at(Bone::rightLeg), 0.05f * size},
        {"in leg", at(Bone::leftLeg), at(Bone::leftFoot), 0.035f * size},
        {"in leg", at(Bone::rightLeg), at(Bone::rightFoot), 0.035f * size},
        {"in chest", at(Bone::spine), at(Bone::neck), 0.07f * size},
    };
    // All three names are entered with zero from the start, so that `note` hears about each of
    // them even when nothing is held. Otherwise a case would stay open after the thing was put
    // away.
    std::map<std::string_view, float> deepest{{"in head", 0.f}, {"in leg", 0.f}, {"in chest", 0.f}};
    std::string which;
    for (const ObjectRef& thing : {who.holdItem, who.holdItem2}) {
        // A second item that hangs on the head is worn there and is expected to touch it.
        if (!thing || !thing->isOn() || (thing == who.holdItem2 && thing->parent() == who.playerHead)) continue;
        eachPoint(*thing, [&](vec3 point) {
            for (const Part& part : parts) {
                float& deep = deepest[part.what];
                if (const float now = depthIn(point, part.a, part.b, part.radius); now > deep)
                    deep = now, which = thing->name().text();
            }
        });
    }
    for (const auto& [what, deep] : deepest) note(who, what.data(), deep > 0.02f, deep, which);
}

/// Looks for people who stand in a chair or another solid thing. `WholeDay` looks for people who stand in each other.
void Watch::lookAtPlace(Character& who) {
    // The search for chairs runs on first use and its result is kept. `inIt` tests each reference,
    // since a chair may be gone by then.
    if (chairs_.empty())
        for (const Ref<chair>& seat : everyOf<chair>()) chairs_.push_back(seat);
    const vec3 at = who.modelObject->position();
    const bool stands = !who.isSitdown && !who.isSleep && !who.isMobile && !who.object().parent() && !who.isBath;
    auto inIt = [&](const Ref<chair>& seat) {
        if (!seat) return false;
        const vec3 place = seat->object().position();
        return std::abs(place.y - at.y) < 0.6f && flatDistance(place, at) < 0.2f;
    };
    // The product is zero for a person without speed, and also for one with `isGoal` set, whatever
    // their speed.
    const bool inChair =
        stands && who.speed * float(!who.isGoal) == 0 && std::any_of(chairs_.begin(), chairs_.end(), inIt);
    note(who, "in chair", inChair, 0);
    // A person whose path leads through something solid. People who sit down or get up there are fine.
    Seen& seen = seen_[who.no];
    const ObjectRef own = main_.getMyDesk(who.no);
    // The mark "seat" cancels a visit to something solid: whoever ends it by sitting down, or is
    // within 0.7 m of their own desk, isn't reported for it.
    if (!stands || (own && flatDistance(own->position(), at) < 0.7f)) seen.inside = "seat";
    std::string thing;  // checked at shins, thighs and waist
    // Stops at the first height that touches something. Colliders that belong to a person are
    // passed over, so neither the own body nor a neighbour counts as a solid thing.
    for (float high : {0.3f, 0.6f, 0.95f}) {
        if (!stands || who.inWater || !thing.empty()) break;
        for (const Ref<Collider>& solid :
             touchingSphere(at + vec3(0, high * who.titan, 0), 0.07f * who.titan, seesStandard | seesItems, false))
            if (!solid->object().getAbove<Character>()) thing = solid->object().path();
    }
    // Reports on the way out. Someone walks into a table: `inside` takes its path and nothing is
    // noted. At a later check their legs are free again, so the table is reported, and the next
    // line clears `inside`. Standing in a thing without leaving it gives no case here.
    note(who, "in thing", thing.empty() && !seen.inside.empty() && seen.inside != "seat", 0, seen.inside);
    if (thing.empty() || seen.inside.empty()) seen.inside = thing;
}

Stance stanceOf(const Character& who, const Figure& figure) {
    Stance now{.root = who.object().position(),
               // Chest and hips turn against each other with each step.
               .ahead = normalized(figure.bone(Bone::hips)->forward() + figure.bone(Bone::chest)->forward()),
               .isBorne = who.object().parent() || who.isMobile || who.isDakkoed >= 0};
    for (size_t i = 0; i < boneCount; i++) now.bones[i] = figure.bone(Bone(i))->position();
    now.hips = now.bones[size_t(Bone::hips)];
    constexpr Bone legs[] = {Bone::leftUpLeg, Bone::leftLeg, Bone::rightUpLeg, Bone::rightLeg};
    for (size_t i = 0; i < 4; i++) now.legs[i] = figure.bone(legs[i])->localRotation();
    // The sole lies below the foot bone by the height of the ankle, and 3 cm forward.
    for (size_t i : {0, 1})
        now.soles[i] = figure.bone(i ? Bone::rightFoot : Bone::leftFoot)->toWorld({0, -figure.measures().ankle, 0.03f});
    return now;
}

float flatLength(vec3 way) { return glm::length(vec2(way.x, way.z)); }

/// Looks for hips that jump, bodies that flip, and limbs that whip.
void Watch::lookForLeaps(Character& who, const Stance& before, const Stance& now) {
    // For a carried body the travel of the root is taken out, so that a fast vehicle doesn't count
    // as a jump and only movement against it remains.
    const vec3 moved = now.root - before.root, by = now.hips - before.hips - (now.isBorne ? moved : vec3(0));
    const float gone = flatLength(moved);
    const bool getsOff = before.isBorne && !now.isBorne;  // people appear at the bus stop in one step
    note(who, "jump up", !getsOff && std::abs(by.y) > 0.07f * who.titan, by.y);
    // The hips may move 1.6 times as far as the root, and 0.15 m in any case: with 0.2 m of travel
    // the limit is 0.32 m. If the root itself leaps more than a metre, the limit falls back to
    // 0.15 m; otherwise it would grow with the leap and hide it.
    note(who, "jump", !getsOff && flatLength(by) > std::max(0.15f, gone > 1 ? 0.f : 1.6f * gone), glm::length(by));
    const float turned = std::abs(angleBetween(yawOf(before.ahead), yawOf(now.ahead)));
    // When the body points steeply up or down, a tiny movement can swing its yaw right round, so
    // lying or bending people are left out.
    const bool isUpright = std::abs(now.ahead.y) < 0.7f && std::abs(before.ahead.y) < 0.7f;
    note(who, "flip", !now.isBorne && isUpright && turned > 9.5f, turned * 60);
    // Bones are measured from the hips, which removes the travel of the body. The factor 60 below
    // turns movement per frame into movement per second at 60 frames a second.
    float fastest = 0;
    size_t which = 0;
    for (size_t i = 1; i < boneCount; i++)
        if (const float fast = glm::distance(now.bones[i] - now.hips, before.bones[i] - before.hips); fast > fastest)
            fastest = fast, which = i;
    note(who, "whip", fastest > 0.22f * who.titan, fastest * 60, boneName(Bone(which)));
}

/// Looks for standing legs on a moving body, and for feet that slide while they carry it.
void Watch::lookAtWalk(Character& who, Seen& seen, const Stance& now) {
    const Stance& before = seen.stance;
    const vec3 moved = now.root - before.root;
    const float gone = flatLength(moved);
    float bent = 0;
    // Adds up how far the four leg bones swung since the last frame. Comparing their rotated y
    // axes ignores twisting around that axis.
    for (size_t i = 0; i < 4; i++) bent += angleBetween(now.legs[i] * vec3(0, 1, 0), before.legs[i] * vec3(0, 1, 0));
    const bool isOnFoot =
        !now.isBorne && !who.isSitdown && !who.isSleep && !who.inWater && who.anim->value("FlyMove") == 0;
    // Legs must swing in proportion to the way: 0.02 m in a frame calls for 0.8 in total, and less
    // counts as gliding. Steps of 0.3 m or more are left to `lookForLeaps`. Between the two
    // conditions the sum stays as it is, so one unclear frame neither adds to it nor clears it.
    if (isOnFoot && gone > 0.004f && gone < 0.3f && bent < 40 * gone)
        seen.glided += gone;
    else if (bent > 0.5f || gone < 0.001f)
        seen.glided = 0;
    if (isOnFoot && gone > 0.004f) seconds_["walked"] += frameTime;
    note(who, "frozen", seen.glided > 0.4f, seen.glided);
    for (size_t i : {0, 1}) {
        const vec3 sole = now.soles[i], slip = sole - before.soles[i];
        // A foot carries the body if it is the lower one or within 4 mm of it, is close to the
        // height of the root, and rises and falls with the root. Both feet can carry at once, and
        // then each adds its own time.
        const bool carries = isOnFoot && sole.y < now.soles[1 - i].y + 0.004f && sole.y < now.root.y + 0.025f &&
                             std::abs(slip.y - moved.y) < 0.002f;
        const bool slides = carries && flatLength(slip) > 0.004f;
        // One frame without sliding starts the sum again, so only an unbroken slide counts. At 7
        // mm a frame it passes 0.12 m in the 18th frame.
        seen.slid[i] = slides ? seen.slid[i] + flatLength(slip) : 0;
        if (carries) seconds_["feet carried"] += frameTime;
        if (slides) seconds_["feet slid"] += frameTime;
    }
    const float slid = std::max(seen.slid[0], seen.slid[1]);
    note(who, "slide", slid > 0.12f, slid);
}

/// Looks for hands that have left their grips.
void Watch::lookAtHands(Character& who, Seen& seen, const Stance& now) {
    // Grips matter only to riders and to people with a cart or tray; others may let their hands go
    // where they like.
    if (!who.isMobile && !isCalled(who.holdItem, {"cart", "tray"})) return;
    if (!who.BikeRightGrip || !who.BikeLeftGrip) return;
    const float away = std::max(glm::distance(now.bones[size_t(Bone::rightHand)], who.BikeRightGrip->position()),
                                glm::distance(now.bones[size_t(Bone::leftHand)], who.BikeLeftGrip->position()));
    // The hand that is farther off decides. More than 30 frames in a row are needed, so a short
    // reach or a change of pose isn't reported.
    seen.away = away > 0.04f ? seen.away + 1 : 0;
    note(who, "off grip", seen.away > 30, away);
}

void Watch::look(Character& who) {
    Seen& seen = seen_[who.no];
    const Figure* figure = who.modelObject ? who.modelObject->get<Figure>().get() : nullptr;
    // A limp or hidden body has no animation to judge. Resetting `frame` also keeps the first pose
    // afterwards from being compared with one from before.
    if (!figure || !who.anim || !who.isNoRagDoll || who.isRagDoll || (who.skinRender && !who.skinRender->visible()))
        return void(seen.frame = -1);
    // Comparisons need the stance of the very last frame. People who come back into range after a
    // gap would otherwise seem to jump, so their sums and open cases are dropped and this frame
    // only records.
    const bool isKnown = seen.frame == frameNumber() - 1;
    if (!isKnown) {
        seen.glided = seen.slid[0] = seen.slid[1] = seen.away = 0;
        seen.going.clear();
    }
    const Stance now = stanceOf(who, *figure);
    // One sum is enough for three coordinates, because infinity or NaN in any of them carries
    // through the addition.
    note(who, "nothing",
         std::any_of(now.bones.begin(), now.bones.end(),
                     [](vec3 bone) { return !std::isfinite(bone.x + bone.y + bone.z); }),
         0);
    if (isKnown) {
        seconds_["watched"] += frameTime;
        lookForLeaps(who, seen.stance, now);
        lookAtWalk(who, seen, now);
        lookAtHands(who, seen, now);
        // These checks are costly, so each person gets them in every tenth or thirtieth frame.
        // Adding the person's number spreads the work over different frames.
        if ((frameNumber() + who.no) % 10 == 0) lookAtThings(who);
        if ((frameNumber() + who.no) % 30 == 0) lookAtPlace(who);
    }
    // Updated after the checks and only now and then, so that `note` can still name the pose from
    // before a change.
    if (frameNumber() % 20 == 0 || !isKnown) seen.pose = poseOf(who);
    // Has to come after the checks, which read the previous stance from here.
    seen.stance = now;
    seen.frame = frameNumber();
}

void Watch::tell(const std::string& folder) const {
    std::vector<Case> all = cases_;
    // Sorting by kind, pose and state puts similar cases next to each other in the file; the text
    // makes the order the same for equal ones.
    std::sort(all.begin(), all.end(), [](const Case& a, const Case& b) {
        return std::tie(a.what, a.pose, a.state, a.text) < std::tie(b.what, b.pose, b.state, b.text);
    });
    FILE* file = std::fopen((folder + "/moving.txt").c_str(), "w");
    for (const Case& one : all)
        if (file) std::fprintf(file, "%s\n", one.text.c_str());
    if (file) std::fclose(file);
    for (const auto& [what, time] : seconds_) std::printf("%-12s %9.0f s\n", what.c_str(), time);
    std::map<std::string, int> counts;
    for (const Case& one : all) counts[one.what]++;
    for (const auto& [what, count] : counts) {
        std::printf("%s: %d\n", what.c_str(), count);
        // The groups hold pointers into `all`, so that list must not change from here on.
        std::map<std::pair<std::string, std::string>, std::vector<const Case*>> groups;
        for (const Case& one : all)
            if (one.what == what) groups[{one.pose, one.state}].push_back(&one);
        std::vector<std::vector<const Case*>> sorted;
        for (auto& [key, group] : groups) sorted.push_back(group);
        std::sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) { return a.size() > b.size(); });
        // Prints the twelve largest groups, each with its size and the case from its middle as an
        // example.
        for (size_t i = 0; i < std::min<size_t>(sorted.size(), 12); i++)
            std::printf("  %4zu  %s\n", sorted[i].size(), sorted[i][sorted[i].size() / 2]->text.c_str());
    }
}

/// The place of the person with most others around them.
vec3 busiestPlace(long round) {
    vec3 best(0);
    float most = -1;
    for (Character& who : everybody()) {
        float around = 0;
        // Counts people within 16.8 m, including the person themselves. The work grows with the
        // square of the crowd, which is bearable because it is done once in 900 frames.
        for (Character& other : everybody())
            around += glm::distance(who.object().position(), other.object().position()) < near * 0.7f;
        // Some variation between rounds.
        around *= 0.3f + float((size_t(who.no) * 7919 + size_t(round) * 104729) % 100) / 100;
        // The factor lies between 0.3 and 1.29 and depends on person and round. Person 3 gets 1.16
        // in round 1 and 0.45 in round 2, so the camera doesn't stay with the same crowd, yet a
        // repeated round picks the same factors.
        if (around > most) {
            most = around;
            best = who.object().position();
        }
    }
    return best;
}
}  // namespace

void watchMovements(const std::string& folder, const Watched& wanted) {
    auto [fromHour, untilHour, weekday, closely, player] = wanted;
    Ref<Main> main = gameManager();
    // With weekday 0 no new day is begun and the game goes on from where it stands. Other days
    // start at seven unless an hour is given.
    if (weekday > 0) {
        beginDay(*main, weekday);
        if (fromHour <= 0) fromHour = 7;
    }
    if (fromHour > 0) main->leapTo(fromHour * 3600);
    Watch watch(*main);
    WholeDay places(folder);
    const int day = main->day;
    vec3 eye(0);
    if (player == Watched::Player::autopilot) switchAutopilot(*person(Character::playerNo));
    Whims whims(player == Watched::Player::sneaks);
    // Ends at the given hour or when the day changes, whichever comes first.
    for (long i = 0; main->day == day && main->datetime < untilHour * 3600; i++) {
        // Relies on the order of the enum: `whims` and everything after it play by whims.
        if (player >= Watched::Player::whims) whims.play();
        if (i % 900 == 0) eye = busiestPlace(i / 900);
        main->mainCamera->object().setPosition(eye + vec3(0, 2, 0));
        Engine::frame();
        for (Character& who : everybody())
            if (closely && who.distCamera < near) watch.look(who);
        places.look();
    }
    if (closely) watch.tell(folder);
    places.tell();
}

vec3 roomBeside(const Object& star, float far) {
    vec3 aside(0);
    float room = 0;
    // A later direction must offer 0.1 m more room to win, so small turns from the front are
    // preferred. If the first one is free up to `far`, none of the others can beat it. With hardly
    // any room anywhere the result is zero.
    for (float turn : {30, -30, 60, -60, 90, -90, 130, -130}) {  // skips walls
        const vec3 way = yaw(turn) * star.forward();
        const vec3 from = star.position() + vec3(0, 1.35f, 0) + way * 0.5f;
        const Hit wall = castRay(from, way, far);
        if (const float free = wall ? wall.distance : far; free > room + 0.1f) aside = way * free, room = free;
    }
    return aside;
}

void lookFrom(Object& eye, vec3 middle, vec3 aside) {
    const vec3 to = aside + vec3(0, 0.5f, 0);
    // The ray reaches 0.2 m past the goal, so that a wall just behind the camera counts too. With
    // a wall at 2 m the camera stops at 1.8 m. People don't count as walls.
    const Hit wall = castRay(middle, normalized(to), glm::length(to) + 0.2f);
    const bool isWall = wall && !wall.object->getAbove<Character>();
    eye.setPosition(middle + (isWall ? normalized(to) * std::max(wall.distance - 0.2f, 0.6f) : to));
    eye.lookAt(middle);
}

void filmMovements(const std::string& folder, float fromHour) {
    struct Scene {
        const char* name;
        // Hours in decimals: 7.25 is a quarter past seven.
        float hour;
        int state;
        const char* pose;  ///< pose of the person to film
        float far = 2.6f;
        int pictures = 24;
    };
    // Must stay in order of time, because the clock only runs forward from scene to scene. A scene
    // whose hour has passed by more than one is given up without a search.
    const Scene scenes[] = {
        {"gate", 7.25f, st::gotoGate, "Walk", 4},
        {"bell", 9.02f, st::gotoClassRoom, "Greet", 3},
        {"stairs", 11.54f, st::gotoShop, "Walk", 3.5f},
        {"cleaning", 14.6f, st::cleanSchool, "Sanity"},
        {"tennis", 15.5f, st::toTennisClub, "tennis", 3.2f, 36},
        {"music", 15.8f, st::toMusicClub, "Guitar"},
        {"piano", 15.9f, st::toMusicClub, "Piano"},
    };
    Ref<Main> main = gameManager();
    Object& eye = main->mainCamera->object();
    for (const Scene& scene : scenes) {
        if (scene.hour < fromHour) continue;
        Ref<Character> star;
        // Plays on until someone has both the state and the pose, for at most an hour of game time
        // after the start. People are checked in every tenth frame.
        for (long i = 0; !star && main->datetime < (scene.hour + 1) * 3600; i++) {
            Engine::frame();
            if (main->datetime < scene.hour * 3600 || i % 10) continue;
            for (Character& who : everybody())
                if (!star && who.state == scene.state && who.anim && who.anim->playing(scene.pose)) star = who;
        }
        if (!star) {
            std::printf("%s: nobody does that\n", scene.name);
            continue;
        }
        std::printf("%s: %s at %02d:%02d\n", scene.name, Character::getName(star->no).c_str(),
                    int(main->datetime) / 3600, int(main->datetime) / 60 % 60);
        // Chosen once for each scene, so the camera follows the person but keeps its direction
        // through all pictures.
        const vec3 aside = roomBeside(star->object(), scene.far);
        for (int i = 0; i < scene.pictures; i++) {
            const vec3 middle = star->object().position() + vec3(0, 0.85f, 0);
            lookFrom(eye, middle, aside);
            // Drawing is switched on around the picture and nearly off between pictures, which
            // saves time. One round plays 1 + 1 + 4 = 6 frames, a tenth of a second at 60 frames a
            // second; keep that sum if the steps change.
            Engine::drawOneIn(1);
            Engine::frame();
            char name[40];
            std::snprintf(name, sizeof name, "/%s-%02d.png", scene.name, i);
            screen::savePicture(folder + name);
            Engine::frame();
            Engine::drawOneIn(1000);
            for (int k = 0; k < 4; k++) Engine::frame();
        }
    }
}
