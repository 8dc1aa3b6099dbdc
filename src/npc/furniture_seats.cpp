// Resting on chairs that the player has placed.
#include <optional>
#include <utility>

#include "character/walking.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "social/company.h"
#include "world/seats.h"

namespace {
constexpr float nearby = 10, withinReach = 1, floorBelow = 0.47f;

/// True for "kaguChair3" and the like.
bool isChair(const Object& piece) {
    std::string kind = piece.name();
    std::erase_if(kind, [](char c) { return c >= '0' && c <= '9'; });
    return kind == "kaguChair";
}
/// The cushion opposite the player's, on which guests kneel. Chairs have none.
ObjectRef cushionOf(const Object& piece) { return piece.findNamed("opposite"); }

struct FurnitureSeat {
    Seat seat;
    vec3 before{0};  ///< where the person stands before and after sitting
};

/// The place to sit down from. Nothing if it can't be reached.
std::optional<vec3> standBefore(const Object& piece, const Character& who) {
    constexpr float body = 0.35f, offMesh = 0.4f;
    const Ref<Collider> shape = piece.get<Collider>();
    const float front =
        shape ? shape->centre.z + (shape->shape == Collider::Shape::box ? shape->size.z / 2 : shape->size.x) : 0;
    vec3 place;
    if (!nav::nearest(piece.toWorld({0, -floorBelow, front + body}), offMesh, place) ||
        !nav::canReach(who.object().position(), place))
        return {};
    return place;
}

/// Takes the step between that place and the seat.
Routine<> stepTo(Character& who, vec3 to) {
    constexpr float pace = 2.5f;
    setPace(who, 1);
    for (float left = glm::distance(who.object().position(), to) / pace; left > 0; left -= frameTime) {
        who.object().setPosition(moveTowards(who.object().position(), to, pace * frameTime));
        co_await nextFrame();
    }
    setPace(who, 0);
    who.object().setPosition(to);
}

/// Reserves a free chair nearby and sits down, beside the leader if there is one.
Routine<FurnitureSeat> takeFurnitureSeat(Character& who, Ref<Character> leader = nullptr) {
    for (size_t i = 0; i < who.main->kagu.size(); i++) {
        ObjectRef piece = who.main->kagu[i];
        if (!piece || !isChair(*piece)) continue;
        const ObjectRef cushion = cushionOf(*piece), place = cushion ? cushion : piece;
        if (isTaken(*place, who)) continue;
        if (leader ? !isInCompany(piece->position(), *leader)
                   : glm::distance(piece->position(), who.object().position()) >= nearby)
            continue;
        const vec3 at = piece->position();
        const std::optional<vec3> before = standBefore(*piece, who);
        if (!before) continue;
        Seat seat = takeSeat(who, place);  // reserved first, so that others don't run to the same chair
        if (!seat) continue;
        co_await walkRightTo(who, *before);
        if (!piece || piece->position() != at || glm::distance(*before, who.object().position()) >= withinReach)
            continue;  // the player has carried it away

        who.object().setRotation(place->rotation());
        co_await stepTo(who, place->toWorld({0, -floorBelow, 0}));
        takePose(who, cushion ? Pose::seiza : Pose::sit);
        co_return FurnitureSeat{std::move(seat), *before};
    }
    co_return FurnitureSeat();
}

/// Steps down to the floor in front of the chair, so that nobody stands in the cushions or walks through the back.
Routine<> leaveFurnitureSeat(Character& who, vec3 before) {
    who.standUp();
    co_await stepTo(who, before);
}
}  // namespace

Routine<> Character::stateKaguChair() {
    if (chance(0.5f)) co_return;
    const FurnitureSeat rest = co_await takeFurnitureSeat(*this);
    if (!rest.seat) co_return;
    Holding still(*this, &Character::wait);
    co_await stay(*this, 10, 50);
    co_await leaveFurnitureSeat(*this, rest.before);
}

Routine<> Character::stateKaguChair2() {
    const int leader = goalNo;
    if (const FurnitureSeat rest = co_await takeFurnitureSeat(*this, person(leader)); rest.seat) {
        Holding still(*this, &Character::wait);
        goalNo = leader;
        while (person(leader) && keepsSeatFor(*this, *person(leader))) co_await nextFrame();
        co_await leaveFurnitureSeat(*this, rest.before);
    }
    goal = nullptr;
    goalNo = leader;
}
