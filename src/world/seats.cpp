#include "world/seats.h"

#include "character/bystanders.h"
#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/beside.h"
#include "combat/bodies.h"
#include "costume/hair.h"
#include "costume/size.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/loader.h"
#include "npc/activities.h"
#include "player/camera/turn_view.h"
#include "social/conversations.h"
#include "world/markers.h"

namespace {
constexpr float onIt = 0.35f, beside = 1.5f, storey = 1;  // metres

/// Marks the owner of a place that is no chair, such as a bed or a cabin.
class Reserved final : public Component {
public:
    int no = -1;
};

/// The variable that holds the owner of a place.
struct Mark {
    Ref<Component> keeper;
    int* owner = nullptr;
};
Mark markOn(const Object& place) {
    if (const Ref<chair> seat = place.getBelow<chair>()) return {seat, &seat->reserveNo};
    if (const Ref<Reserved> other = place.get<Reserved>()) return {other, &other->no};
    return {};
}

/// The chair of a place. People walk to a mark in front of their desk, and the chair is its parent.
ObjectRef chairAt(const Object& place) {
    const Ref<chair> found = place.getAbove<chair>();
    return found ? ObjectRef(found->object()) : nullptr;
}
}  // namespace

int whoHas(const Object& place) {
    if (Ref<Character> carrier = place.getAbove<Character>()) return carrier->no;
    const Mark mark = markOn(place);
    if (!mark.owner || *mark.owner < 0) return -1;
    if (Claim::isHeld(*mark.owner)) return *mark.owner;
    // A mark that no claim holds counts only while its owner is near.
    Ref<Character> owner = person(*mark.owner);
    const bool there = owner && isAlive(*owner) && glm::distance(owner->object().position(), place.position()) < beside;
    return there ? *mark.owner : -1;
}

int takenBy(const Object& mark, const Character& who) {
    const ObjectRef chair = chairAt(mark);
    const Object& place = chair ? *chair : mark;
    int owner = whoHas(place);
    auto isThere = [&](const Object& thing) {
        const vec3 at = thing.position(), there = place.position();
        return flatDistance(at, there) < onIt && std::abs(at.y - there.y) < storey;
    };
    for (Character& other : everybody()) {
        if (&other == &who) continue;
        // People who rest, get up or are busy there stay, and so does the player. Others make room.
        if (isThere(other.object()) &&
            (isOffFeet(other) || getsUp(other) || other.sleep || isSteered(other) || staysThere(other)))
            return other.no;
        if (other.seat && other.seat.place && isThere(*other.seat.place)) owner = other.no;
    }
    return owner == who.no ? -1 : owner;
}

bool isTaken(const Object& place, const Character& who) { return takenBy(place, who) >= 0 || isLainOn(place); }

bool mayComeFirst(const Object& place, const Character& who) {
    constexpr float nearlyThere = 3;
    const Ref<Character> owner = person(takenBy(place, who));
    return !isLainOn(place) && (!owner || glm::distance(owner->object().position(), place.position()) > nearlyThere);
}

Seat comeFirst(const Character& who, const ObjectRef& place) {
    if (!place || !mayComeFirst(*place, who)) return {};
    const ObjectRef chair = chairAt(*place);
    if (const Ref<Character> owner = person(takenBy(*place, who))) {
        owner->seat.giveBack();
        if (int* mark = markOn(chair ? *chair : *place).owner) *mark = -1;
        if (!hasTrait(activityOf(*owner), beforeMeals)) owner->newGoal();  // guests with a meal look round on arrival
    }
    return takeSeat(who, place);
}

Seat takeSeat(const Character& who, const ObjectRef& place) {
    if (!place || isTaken(*place, who)) return {};
    const ObjectRef chair = chairAt(*place);
    Object& seat = chair ? *chair : *place;
    if (!markOn(seat).owner) seat.add<Reserved>();
    const Mark mark = markOn(seat);
    return {Claim(mark.keeper, *mark.owner, who.no), place};
}

Seat takeNearest(const Character& who, const std::vector<ObjectRef>& places) {
    ObjectRef nearest;
    float best = 0;
    for (const ObjectRef& place : places) {
        if (!place) continue;
        const float distance = glm::distance(place->position(), who.object().position());
        if ((nearest && distance >= best) || isTaken(*place, who)) continue;
        nearest = place;
        best = distance;
    }
    return takeSeat(who, nearest);
}

namespace {
/// The floor at a seat. The origin of furniture is its middle.
vec3 floorAt(const Object& seat) { return seat.position() - vec3(0, seat.tag() == "Kagu" ? 0.47f : 0, 0); }

/// True if no wall is near on one side of a bed or a low table; 1 is the right side.
bool hasRoom(const Object& bed, float side) {
    const vec3 away = bed.right() * side;
    return !castRay(bed.position() + away * 0.8f + vec3(0, 0.6f, 0), away, 1.5f);
}
}  // namespace

vec3 beforeSeat(const Character& who, const Object& place) {
    constexpr float atWall = 0.2f;  // metres to the mesh: people at a wall are nearer, and seats farther away
    constexpr float near = 0.44f, elbows = 0.4f;        // a wider `near` would reach over a desk
    constexpr vec3 high{0, 0.6f, 0}, low{0, -0.2f, 0};  // people in bed lie above the floor
    const ObjectRef chair = chairAt(place);
    const Object& seat = chair ? *chair : place;
    const vec3 at = floorAt(seat);
    vec3 found;
    if (nav::nearest(at, atWall, found)) return at;
    const float wish = glm::dot(who.going, seat.right());  // the player gets up on the side to which the stick points
    const bool isLeft = std::abs(wish) > 0.1f ? wish < 0 : !hasRoom(seat, 1);
    const vec3 side = seat.right() * (isLeft ? -1.f : 1.f);
    for (bool isFree : {true, false})     // tries places without other people first
        for (float step : {0.45f, 0.8f})  // from a chair, from a bed
            for (const vec3 way : {seat.forward(), side, -side})
                if (nav::nearest(at + low + way * step, near, found) && !lineBlocked(at + high, found + high) &&
                    !(isFree && isAnybodyAt(found, elbows, who)))
                    return found;
    return at;
}

void placeOn(Character& who, const Object& place, Pose pose) {
    constexpr float lounger = 0.3f, seatHigh = 0.43f;
    const ObjectRef chair = chairAt(place);
    const Object& seat = chair ? *chair : place;
    const bool hasSeat = pose == Pose::sit || pose == Pose::type;
    float up = pose == Pose::lie ? lounger : 0;
    // Small people sit higher, with their feet off the floor.
    if (hasSeat) up = seatHigh * std::max(1 - sizeOf(who), 0.f);
    who.object().setPose(floorAt(seat) + vec3(0, up, 0), yaw(seat.angles().y));
}

void settle(Character& who, const Object& place) {
    constexpr std::pair<const char*, Pose> rests[] = {
        {"typingChair", Pose::type}, {"pianoChair", Pose::type},  {"desk", Pose::type},     {"bathChair", Pose::soak},
        {"loungeChair", Pose::lie},  {"kaguChair6", Pose::seiza}, {"opposite", Pose::seiza}};
    Pose pose = Pose::sit;
    for (const auto& [name, rest] : rests)
        if (place.name() == name) pose = rest;
    takePose(who, pose);
    placeOn(who, place, pose);
}

namespace {
/// The quilt over a person in bed. It rises from the mattress once they lie there, and disappears when they get up.
class Quilt final : public Component {
public:
    void onFrame() override {
        constexpr float settling = 0.5f;  // seconds until a person who lies down is asleep
        const Ref<Character> who = object().getAbove<Character>();
        const bool sleeps = who && isAsleep(*who);
        if (who && std::exchange(covers_, sleeps) != sleeps) fitHairToHat(*who);
        if ((age_ += frameTime) > settling && !sleeps) return object().destroy();
        object().setLocalSize({1, std::max(glm::smoothstep(0.f, 0.4f, age_), flat), 1});
    }

    static constexpr float flat = 0.01f;

private:
    float age_ = 0;
    bool covers_ = false;
};
ComponentType<Quilt> type("Quilt");
}  // namespace

void lookFromBeside(const Character& player, const Object& place) {
    turnView(player, place.angles().y + (hasRoom(place, -1) ? 90 : -90));
}

void lieDownOn(Character& who, const Object& bed) {
    letGo(who);
    who.object().setPose(bed.position(), bed.rotation() * yaw(180));
    // They lie there at once. Otherwise they would stand on the mattress first, or slide in from beside it.
    who.stoodIn = -1;
    if (who.anim) who.anim->cut();
    create("furniture/quilt", who.object())->setLocalPose(vec3(0), yaw(180), {1, Quilt::flat, 1});
    if (isPlayer(who)) lookFromBeside(who, bed);
}
