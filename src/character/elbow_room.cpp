// How much room people leave each other while they walk or stand. Distances for special cases are elsewhere: talks and
// company in social/, large and small people in costume/size.h, and people who lie, kneel or are carried in combat/.
#include <algorithm>
#include <array>
#include <optional>

#include "character/aboard.h"
#include "character/bystanders.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/beside.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "social/company.h"
#include "social/conversations.h"

namespace {
constexpr float shoulders = 0.5f, elbows = 0.42f;

/// A person who stands or walks near another one.
struct Neighbour {
    const Character& who;
    vec3 way;    ///< horizontal vector to the neighbour
    bool isLow;  ///< the neighbour's head is low
    float room;  ///< metres that the other person keeps away
};

/// The distance two people keep. If only one of them is bent down or tiny, that head is at the other's hips, so they
/// keep more distance. Zombies need room for their outstretched arms, and two crouching people for their knees.
float roomBetween(const Character& who, bool isLow, const Character& other, bool isOtherLow) {
    constexpr float arms = 0.7f, knees = 0.7f;
    const float usual = (who.zomFlag ? arms : isLow && isOtherLow ? knees : elbows) * spaceBetween(who, other);
    if (who.zomFlag || other.zomFlag || isLow == isOtherLow) return usual;
    if (isOtherLow) return roomBefore(who, belowHead(other));
    return who.isCrouch || who.titan < 1 ? roomBefore(other, belowHead(who)) : usual;
}

/// The positions of eight people, compared in one go by vector instructions.
struct Places {
    static constexpr size_t each = 8;
    std::array<float, each> x, z;

    /// Within a square, not a circle.
    bool isNear(size_t one, vec3 here, float far) const {
        return std::max(std::abs(x[one] - here.x), std::abs(z[one] - here.z)) <= far;
    }
    bool isAnyNear(vec3 here, float far) const {
        int near = 0;
        for (size_t one = 0; one < each; one++) near |= isNear(one, here, far);
        return near;
    }
};
/// The positions of all people, read once a frame: most are far away from each other.
struct Crowd {
    std::vector<Places> places;
    float largest = 1;
};
const Crowd& crowdNow() {
    static Crowd crowd;
    static long readAt = -1;
    static size_t people = 0;
    const bool isOld = std::exchange(readAt, frameNumber()) == frameNumber();
    if (std::exchange(people, Main::chcc.size()) == Main::chcc.size() && isOld) return crowd;
    Places nobody;
    nobody.x.fill(1e9f), nobody.z.fill(1e9f);
    crowd.places.assign((people + Places::each - 1) / Places::each, nobody);
    float largest = 1;
    for (size_t i = 0; i < people; i++)
        if (const Character* one = Main::chcc[i].get()) {
            const vec3 at = one->object().position();
            Places& places = crowd.places[i / Places::each];
            places.x[i % Places::each] = at.x, places.z[i % Places::each] = at.z;
            largest = std::max(largest, one->titan);
        }
    crowd.largest = largest;
    return crowd;
}

/// Calls `body` for each neighbour within `reach` of `who`, if `who` stood at `here`. The area is a square, and larger
/// round giants.
template <class F>
void forNear(const Character& who, vec3 here, float reach, F&& body) {
    constexpr float stoops = 0.4f;  // how far a low head can be ahead of the feet, plus what anybody walks in a frame
    std::optional<bool> isLow;
    const auto look = [&](const Character& one) {
        const float far = reach * std::max({1.f, who.titan, one.titan});
        vec3 way = one.object().position() - here;
        if (&one == &who || !isAlive(one) || one.object().parent() || std::abs(way.y) > 1) return;
        const bool isOtherLow = isBentLow(one);
        if (isOtherLow) way = belowHead(one) - here - (belowHips(who) - who.object().position());
        if (std::max(std::abs(way.x), std::abs(way.z)) > far) return;
        if (!isLow) isLow = isBentLow(who);
        body(Neighbour{one, way, isOtherLow, roomBetween(who, *isLow, one, isOtherLow)});
    };
    const Crowd& crowd = crowdNow();
    const float farthest = reach * std::max(who.titan, crowd.largest) + stoops;
    for (size_t i = 0; i < crowd.places.size(); i++) {
        const Places& places = crowd.places[i];
        if (!places.isAnyNear(here, farthest)) continue;
        for (size_t one = 0; one < Places::each; one++)
            if (places.isNear(one, here, farthest))
                if (const Character* near = Main::chcc[i * Places::each + one].get()) look(*near);
    }
}
template <class F>
void forNear(const Character& who, float reach, F&& body) {
    forNear(who, who.object().position(), reach, body);
}

/// Sits, lies, bathes or sleeps, and won't move.
bool isSettled(const Character& who) { return isOffFeet(who) || who.sleep; }
bool runsAway(const Character& who) { return who.state == st::escape || who.state == st::escape2; }
bool goesOn(const Character& who) {
    if (isPlayer(who)) return who.speed > 0.5f;
    return !who.isGoal && !who.isGoal2 && !who.wait && !who.isCommunicate && !waitsForWord(who);
}
/// True if `one` is nearer to the corner that both are walking to, and so goes first. Only the distance counts. Any
/// other order could make three people wait for each other, and block the stairs.
bool goesFirst(const Character& one, const Character& other) {
    const float left = glm::distance(one.object().position(), one.NextPos);
    const float others = glm::distance(other.object().position(), other.NextPos);
    return left == others ? one.no < other.no : left < others;
}
/// The direction of the path, wherever the person looks.
vec3 courseOf(const Character& who) {
    const std::vector<vec3>& way = who.path.corners;
    const size_t next = size_t(who.index);
    return next > 0 && next < way.size() ? normalized(way[next] - way[next - 1]) : who.transformForward;
}
/// True if both are on the same way, and `other` has already passed a corner that `who` has yet to reach.
bool isFartherOn(const Character& other, const Character& who) {
    constexpr float sameCorner = 0.2f;
    const std::vector<vec3>& way = who.path.corners;
    for (size_t i = size_t(who.index) + 1; i < way.size() && i < size_t(who.index) + 4; i++)
        if (glm::distance(way[i], other.NextPos) < sameCorner)
            return glm::dot(normalized(way[i] - way[i - 1]), courseOf(other)) > 0.3f;
    return false;
}
/// True if the next step would take `who` into `other`.
bool isRightBefore(const Character& who, const Character& other) {
    constexpr float far = 0.5f, beside = 0.3f;
    const vec3 here = who.object().position(), to = other.object().position() - here;
    const vec3 ahead =
        flatDistance(who.NextPos, here) > beside ? normalized(flat(who.NextPos - here)) : who.transformForward;
    const float front = glm::dot(to, ahead);
    return front > 0 && front < far && std::abs(to.x * ahead.z - to.z * ahead.x) < beside;
}
/// True if `who` walks behind `other` in the same direction. If both or neither have the other ahead, the higher number
/// is behind, so that it is never both.
bool comesAfter(const Character& who, const Character& other) {
    constexpr float clearly = 0.1f;
    const vec3 way = other.object().position() - who.object().position();  // between their feet: the same for both
    const bool isAhead = glm::dot(way, who.transformForward) > clearly,
               seesAhead = -glm::dot(way, other.transformForward) > clearly;
    return isAhead == seesAhead ? other.no < who.no : isAhead;
}
/// The horizontal direction away from a person. If both stand on the same spot, each person has a different direction.
vec3 awayFrom(const Character& who, vec3 to) {
    const float distance = flatLength(to);
    return distance > 0.01f ? -flat(to) / distance : yaw(float(who.no * 67)) * vec3(0, 0, 1);
}
/// True if the straight way is free of walls, seats and water.
bool isOpenWay(vec3 from, vec3 to) { return flatDistance(nav::stepAside(from, to), to) < 0.01f; }

/// True if the straight line follows the ground, and leads neither through the air above stairs nor through the steps.
bool isOnGround(vec3 from, vec3 to) {
    constexpr float shoe = 0.12f;
    for (float part = 0.1f; part < 1; part += 0.2f)
        if (const vec3 at = glm::mix(from, to, part); std::abs(nav::walkStraight(from, at).y - at.y) > shoe)
            return false;
    return true;
}

/// True if this corner of a path is at a flight of stairs, or on a landing.
bool nearFlight(const std::vector<vec3>& way, size_t corner) {
    for (size_t i = corner < 2 ? 0 : corner - 2; i + 1 < way.size() && i < corner + 2; i++)
        if (std::abs(way[i + 1].y - way[i].y) > 0.5f &&
            std::min(flatDistance(way[i], way[corner]), flatDistance(way[i + 1], way[corner])) < 1.5f)
            return true;
    return false;
}

/// A walking person and the neighbours they meet. On stairs nobody overtakes, and people keep a school bag's length
/// apart.
struct OnItsWay {
    Character& who;
    const bool isOnStairs = who.isSakamichi, hunts = isHunter(who), flees = runsAway(who);
    const bool runsAfterFriend = fallsBehind(who);
    const vec3 here = who.object().position(), ahead = who.transformForward, right = rightOf(ahead);
    const float behind = isOnStairs ? 1.3f : 0.9f;  ///< closer than this, the person stays behind another one
    vec3 push{0};                                   ///< away from people who are too near

    /// People in a hurry pass others: those who flee, followers who have fallen behind, and zombies after a victim.
    bool hurriesPast(const Character& other) const {
        return (flees && !runsAway(other)) || (runsAfterFriend && !fallsBehind(other)) ||
               (hunts && (other.no == who.goalNo || !isOnStairs));
    }
    /// In a crowd where everybody waits for the next person, people take turns to go on.
    bool isItsTurn() const {
        constexpr int turn = 64, turns = 8;  // frames
        return (frameNumber() / turn + who.no) % turns == 0;
    }
    bool waitsFor(const Character& other, bool isInItsWay) const;
    void keepBehind(const Neighbour& near, float distance) const;
    bool stepRound(const Neighbour& near, float aside) const;
    void comeUpTo(const Neighbour& near, float distance) const;
    void meet(const Neighbour& near);
};

/// Who goes first? Where two paths share a way, the person who has passed more corners; on the way to one corner, the
/// person who is nearer to it; otherwise the person ahead.
bool OnItsWay::waitsFor(const Character& other, bool isInItsWay) const {
    const bool leads = isFartherOn(other, who), trails = isFartherOn(who, other);
    if (leads != trails) return leads;
    if (flatDistance(who.NextPos, other.NextPos) < shoulders) return goesFirst(other, who);
    return isInItsWay && comesAfter(who, other);
}

void OnItsWay::keepBehind(const Neighbour& near, float distance) const {
    const Character& other = near.who;
    if (hurriesPast(other)) return;
    // Going down stairs, the front person's head is at the other's hips, so they need more room.
    constexpr float closesUp = 2, below = 0.4f;
    const float lower = isOnStairs ? std::max(here.y - other.object().position().y, 0.f) : 0;
    const float between = isOnStairs ? 0.7f : 0.55f;
    const float room = near.isLow ? std::max(between, near.room) : between;  // a low head is ahead of its feet
    const float pace = other.speed * other.crowding + closesUp * (distance - room - below * lower);
    const float least = isItsTurn() && !isRightBefore(who, other) ? 0.4f : 0;  // walks round others, not through them
    who.crowding = std::min(who.crowding, std::max(pace / who.speed, least));
}

/// Chooses the side to pass on. People who come straight at each other both go left; others pass on the nearer side,
/// unless a wall leaves too little room there. False if there is room on neither side.
bool OnItsWay::stepRound(const Neighbour& near, float aside) const {
    const float far = near.isLow ? 0.9f : 0.5f;  // farther from a low head, and earlier
    const float nearer = aside > -0.05f ? -far : far, lacks = std::max(near.room, shoulders) - std::abs(aside);
    const auto steps = [&](float side, float needed) {
        who.sidestep = side;
        return isOpenWay(here, here + right * std::copysign(std::min(needed, far), side));
    };
    return steps(nearer, lacks) || steps(-nearer, far);
}

/// Between two walls a person comes up slowly to somebody who stands in the way, so that they can step aside. If they
/// can't, the person stops and squeezes past after a while. A low head is passed at once.
void OnItsWay::comeUpTo(const Neighbour& near, float distance) const {
    const Character& other = near.who;
    if (near.isLow || hurriesPast(other)) return;
    constexpr float slow = 0.25f, stops = 0.45f, brakes = 2, isInIt = 0.3f;
    const bool makesRoom = !staysThere(other) && !isSteered(other) && !isSettled(other);
    if (makesRoom ? distance < isInIt : distance < elbows || isItsTurn()) return;
    const float pace = brakes * (distance - stops) / who.speed;
    who.crowding = std::min(who.crowding, std::max(pace, makesRoom ? slow : 0));
}

void OnItsWay::meet(const Neighbour& near) {
    const Character& other = near.who;
    const vec3 to = near.way;
    const float front = glm::dot(to, ahead), aside = glm::dot(to, right), distance = flatLength(to);
    const bool walks = goesOn(other), isGoal = other.no == who.goalNo;
    if (distance < near.room && !isGoal) push += awayFrom(who, to) * (near.room - distance);
    const bool isInItsWay = front >= -0.1f && std::abs(aside) <= std::max(near.room, shoulders),
               sameWay = walks && glm::dot(other.transformForward, ahead) > 0.5f;
    if (walks && distance < behind && waitsFor(other, isInItsWay && sameWay)) keepBehind(near, distance);
    if (!isInItsWay || (sameWay && front > behind)) return;
    if (isGoal || (sameWay && isOnStairs && !flees) || stepRound(near, aside)) return;
    constexpr float beside = 0.3f;
    if (!walks && std::abs(aside) < beside) comeUpTo(near, distance);
}
}  // namespace

void mindOthers(Character& who) {
    constexpr float inView = 1.6f;
    who.crowding = 1;
    const bool stepped = std::exchange(who.sidestep, 0.f) != 0;
    OnItsWay now{who};
    forNear(who, inView, [&](const Neighbour& near) { now.meet(near); });
    const vec3 here = now.here;
    if (now.push != vec3(0)) {  // people are pushed aside but never back, or a sitting person could block a narrow way
        const vec3 way = normalized(flat(who.NextPos - here));
        now.push -= way * std::min(0.f, glm::dot(now.push, way));
    }
    who.makesRoom = now.push == vec3(0) ? now.push : nav::stepAside(here, here + now.push) - here;
    // The path sets the height. At the edge of a landing the mesh is lower, and would stop slow people.
    who.makesRoom.y = 0;
    // After a step aside, an obstacle such as a fountain may stand before the next corner.
    const size_t next = size_t(who.index);
    if (stepped && who.sidestep == 0 && !who.isSakamichi && here.y > -0.5f && next < who.path.corners.size() &&
        !isOpenWay(here, who.path.corners[next]))
        who.calcPath();
}

/// Gives each person their own distance to the corners, so that people on the same way don't walk in one line.
void keepLane(Character& who, vec3 here) {
    if (who.index + 1 >= int(who.path.corners.size())) return;
    const vec3 next = who.path.corners[size_t(who.index) + 1];
    vec3& corner = who.path.corners[size_t(who.index)];
    const auto isLevel = [&](vec3 place) { return std::abs(place.y - corner.y) < 0.1f; };
    if (nearFlight(who.path.corners, size_t(who.index))) {
        // On stairs everybody walks on the left, one behind the other.
        constexpr float halfFlight = 0.8f;
        const vec3 way = normalized(flat(next - here));
        const vec3 left = nav::walkStraight(corner, corner - halfFlight * rightOf(way));
        // People who cross a wide flight keep their place, or they would step off the stairs in mid-air.
        if (isOpenWay(left, next) && isOnGround(here, left) && isOnGround(left, next)) who.NextPos = corner = left;
        return;
    }
    const float room = 0.15f * std::min(flatDistance(here, corner), flatDistance(corner, next));
    const vec3 way = normalized(flat(corner - here));
    const vec3 aside = std::min(room, float(who.no * 7 % 11) * 0.08f) * rightOf(way);
    const vec3 right = nav::stepAside(corner, corner + aside), left = nav::stepAside(corner, corner - aside);
    const vec3 beside = flatDistance(corner, right) > flatDistance(corner, left) ? right : left;
    if (isLevel(beside) && isOpenWay(here, beside) && isOpenWay(beside, next)) corner = beside;
}

/// Skips the next corner if the person is already beside it, after being led round somebody. At the ends of a flight of
/// stairs they must already be past the corner: going back to it, they would meet everybody who follows.
void cutCorner(Character& who) {
    if (who.index + 1 >= int(who.path.corners.size())) return;
    const vec3 here = who.object().position(), corner = who.path.corners[size_t(who.index)],
               next = who.path.corners[size_t(who.index) + 1];
    constexpr float level = 0.05f, beside = 0.5f;
    const vec3 past = here - corner, on = next - corner;
    const bool isLevel = std::abs(past.y) <= level && std::abs(on.y) <= level,
               isPast = past.x * on.x + past.z * on.z > 0 && std::abs(past.y) < beside;
    if (flatDistance(here, corner) > (isLevel ? 1 : beside) || !(isLevel || isPast) || !isOpenWay(here, next)) return;
    who.index++;
    keepLane(who, here);
}

namespace {
constexpr float dancing = 1.2f;    ///< metres to keep from a dancing person with outstretched arms
constexpr float carrying = 0.95f;  ///< ... and from a person who carries somebody, whose legs and head stick out

/// In a selfie people stand close together even if they dance: with more distance they would be outside the picture.
bool areInSelfie(const Character& who, const Character& other) {
    return who.main && who.main->selfieMode && who.wait && (other.wait || isSteered(other));
}

bool isPartner(const Character& who, const Character& other) {
    return who.isCommunicate && other.no == who.lastCommunicateNo;
}

/// The distance between two people who stand still.
float roomToStand(const Character& who, const Neighbour& near) {
    constexpr float faceToFace = 0.6f;
    const bool talks = isPartner(who, near.who);
    if (dances(near.who) && (!talks || dances(who)) && !areInSelfie(who, near.who)) return dancing;
    if (near.who.isDakko >= 0 && !talks) return carrying;
    return std::max(near.room, (talks ? faceToFace : shoulders) * spaceBetween(who, near.who));
}
}  // namespace

void stepPastOthers(Character& who) {
    constexpr float farStep = 0.3f;  // people who go less far have chosen a place beside others
    const float length = flatLength(who.makesRoom);
    if (length < farStep) return;
    const vec3 here = who.object().position(), way = who.makesRoom / length;
    vec3 push(0);
    forNear(who, elbows, [&](const Neighbour& near) {
        if (const float distance = flatLength(near.way); distance < elbows)
            push += awayFrom(who, near.way) * (elbows - distance);
    });
    push -= way * std::min(0.f, glm::dot(push, way));
    const float most = stepTime();
    if (const float wish = glm::length(push); wish > most) push *= most / wish;
    if (push == vec3(0)) return;
    const vec3 there = nav::stepAside(here, here + push);
    who.object().setPosition({there.x, here.y, there.z});
    who.makesRoom -= flat(there - here);
}

float lacksRoomAt(const Character& who, vec3 place) {
    constexpr float around = 3, besideLying = 0.7f;
    float lacks = std::max(0.f, besideLying - awayFromLying(who, place));
    forNear(who, place, around, [&](const Neighbour& near) {  // measured to where the neighbours are stepping
        lacks = std::max(lacks, roomToStand(who, near) - flatLength(near.way + near.who.makesRoom));
    });
    return lacks;
}

namespace {
bool isStepUp(vec3 here, vec3 place) {
    constexpr float knee = 0.6f, level = 0.15f;
    const Hit ground = castRay({place.x, here.y + knee, place.z}, {0, -1, 0}, knee);
    return ground && ground.distance < knee - level;
}
/// True in a basin or on a stage.
bool isSetApart(vec3 place) {
    constexpr float deepest = 0.6f;
    vec3 ground;
    return nav::nearest(place, deepest, ground, nav::planned) && flatDistance(ground, place) < 0.05f;
}
}  // namespace

bool isOtherGround(vec3 here, vec3 place) { return isStepUp(here, place) || (isSetApart(place) && !isSetApart(here)); }

vec3 placeToStand(const Character& who, vec3 from, vec3 way, float widest) {
    constexpr float ratherNot = 0.3f, clearly = 0.01f;
    vec3 best = from;
    float least = 1e3f;
    for (float turn : waysRound) {
        if (std::abs(turn) > widest || least <= 0) break;
        const vec3 place = nav::stepAside(from, from + yaw(turn) * way);
        const float lacks = std::max(lacksRoomAt(who, place), isStepUp(from, place) ? ratherNot : 0);
        if (lacks < least - clearly) least = lacks, best = place;
    }
    return best;
}

/// Two people who overlap both step back a little. If one of them sits or lies, only the other moves.
void standApart(Character& who) {
    if (who.isBus && who.object().parent() && !isSettled(who) && !isSteered(who)) return standApartAboard(who);
    if (glm::length(who.makesRoom) > 0.01f || isSettled(who) || who.sitType > 0 || who.object().parent()) return;
    const vec3 here = who.object().position();
    vec3 push(0);
    forNear(who, dancing, [&](const Neighbour& near) {
        const float distance = flatLength(near.way), room = roomToStand(who, near);
        if (distance >= room) return;
        const Character& other = near.who;
        if (isPartner(who, other) && other.makesRoom != vec3(0)) return;  // only one of the two steps back
        const bool stays = isSteered(other) || isSettled(other) || near.isLow || other.wait || other.freeze;
        push += awayFrom(who, near.way) * (room - distance + 0.02f) * (stays ? 1 : 0.5f);
    });
    if (push == vec3(0)) return;
    // On stairs the mesh is a slope: a short step up and down again would only be walking on the spot.
    constexpr float aStep = 0.01f;
    const vec3 way = placeToStand(who, here, push) - here;
    if (flatLength(way) > aStep) who.makesRoom = way;
}

namespace {
/// Moves a person away from others who are closer than `radius`, after being placed somewhere or before choosing a
/// place there.
void giveWay(Character& who, float radius) {
    if (who.state == st::gotoCapture) radius = 1.2f;
    vec3 here = who.object().position(), push(0);
    int pushes = 0;
    for (const Ref<Character>& other : Main::chcc) {
        if (!other || other == &who || other->isExit) continue;
        vec3 away = here - other->object().position();
        float distance = glm::length(away);
        if (distance > radius) continue;
        away.y = 0;
        push += distance == 0 ? -who.object().forward() * radius : away / distance * (radius - distance);
        pushes++;
    }
    if (!pushes) return;
    const vec3 found = nav::stepAside(here, here + push / float(pushes));  // not through a wall
    if (who.main && who.main->loadComplete3)
        who.makesRoom = found - here;
    else
        who.object().setPosition(found);
}
}  // namespace

void Character::personalSpace() { giveWay(*this, 1.1f); }
void Character::personalSpaceMini() { giveWay(*this, 0.5f); }
