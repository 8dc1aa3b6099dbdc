#include "world/seats.h"

#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "costume/hair.h"
#include "engine/scene/loader.h"
#include "world/markers.h"

namespace {
constexpr float onIt = 0.35f, beside = 1.5f, storey = 1;  // metres
}  // namespace

int whoHas(const Object& place) {
    if (Ref<Character> carrier = place.getAbove<Character>()) return carrier->no;
    Ref<chair> mark = place.getBelow<chair>();
    if (!mark || mark->reserveNo < 0) return -1;
    if (Claim::isHeld(mark->reserveNo)) return mark->reserveNo;
    // A mark that nobody holds counts as long as its owner is there.
    Ref<Character> owner = person(mark->reserveNo);
    const bool there = owner && isAlive(*owner) && glm::distance(owner->object().position(), place.position()) < beside;
    return there ? mark->reserveNo : -1;
}

int takenBy(const Object& place, const Character& who) {
    if (const int owner = whoHas(place); owner >= 0 && owner != who.no) return owner;
    auto isThere = [&](const Object& thing) {
        const vec3 at = thing.position(), there = place.position();
        return flatDistance(at, there) < onIt && std::abs(at.y - there.y) < storey;
    };
    for (Character& other : everybody()) {
        if (&other == &who) continue;
        // Whoever rests there stays, and so does a player who stands there; others make room.
        const bool stays = other.isSitdown || other.isBath || isAsleep(other) || isSteered(other);
        if ((stays && isThere(other.object())) || (other.seat && other.seat.place && isThere(*other.seat.place)))
            return other.no;
    }
    return -1;
}

bool isTaken(const Object& place, const Character& who) { return takenBy(place, who) >= 0; }

Seat takeSeat(const Character& who, const ObjectRef& place) {
    if (!place || isTaken(*place, who)) return {};
    Ref<chair> mark = place->getBelow<chair>();
    if (!mark) mark = place->add<chair>();
    return {Claim(mark, mark->reserveNo, who.no), place};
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
struct Rest {
    const char* place;
    Pose pose;
    float up = 0;  ///< metres above the place's own
};
constexpr Rest rests[] = {{"typingChair", Pose::type}, {"pianoChair", Pose::type},       {"desk", Pose::type},
                          {"bathChair", Pose::soak},   {"loungeChair", Pose::lie, 0.3f}, {"kaguChair6", Pose::kneel}};
}  // namespace

void settle(Character& who, const Object& place) {
    Rest rest{nullptr, Pose::sit};
    for (const Rest& one : rests)
        if (place.name() == one.place) rest = one;
    constexpr float feet = 0.47f;  // furniture is measured from its middle
    const float up = place.tag() == "Kagu" ? rest.up - feet : rest.up;
    takePose(who, rest.pose);
    who.object().setPose(place.position() + vec3(0, up, 0), place.rotation());
}

namespace {
/// Below somebody who went to bed; gone when that one gets up, however that comes.
class Quilt final : public Component {
public:
    void onFrame() override {
        constexpr float settling = 0.5f;  // seconds until whoever lies down is asleep
        const Ref<Character> who = object().getAbove<Character>();
        const bool sleeps = who && isAsleep(*who);
        if (who && std::exchange(covers_, sleeps) != sleeps) fitHairToHat(*who);
        if ((age_ += frameTime) > settling && !sleeps) object().destroy();
    }

private:
    float age_ = 0;
    bool covers_ = false;
};
ComponentType<Quilt> type("Quilt");
}  // namespace

void lieDownOn(Character& who, const Object& bed) {
    letGo(who);
    who.object().setPose(bed.position(), bed.rotation() * yaw(180));
    create("furniture/quilt", who.object())->setLocalPose(vec3(0), yaw(180));
}
