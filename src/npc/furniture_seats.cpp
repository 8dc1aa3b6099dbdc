// Resting on chairs that the player has placed.
#include "character/walking.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "social/company.h"
#include "world/seats.h"

namespace {
constexpr float nearby = 10, withinReach = 1;

/// True for "kaguChair3" and the like.
bool isChair(const Object& piece) {
    std::string kind = piece.name();
    std::erase_if(kind, [](char c) { return c >= '0' && c <= '9'; });
    return kind == "kaguChair";
}
/// The cushion opposite the player's, on which guests kneel. Chairs have none.
ObjectRef cushionOf(const Object& piece) { return piece.findNamed("opposite"); }

/// Reserves a free chair nearby and sits down, beside the leader if there is one.
Routine<Seat> takeFurnitureSeat(Character& who, Ref<Character> leader = nullptr) {
    for (size_t i = 0; i < who.main->kagu.size(); i++) {
        ObjectRef piece = who.main->kagu[i];
        if (!piece || !isChair(*piece)) continue;
        const ObjectRef cushion = cushionOf(*piece), place = cushion ? cushion : piece;
        if (isTaken(*place, who)) continue;
        if (leader ? !isInCompany(piece->position(), *leader)
                   : glm::distance(piece->position(), who.object().position()) >= nearby)
            continue;
        const vec3 at = piece->position(), before = beforeSeat(who, *place);
        if (!nav::canReach(who.object().position(), before)) continue;
        Seat seat = takeSeat(who, place);  // reserved first, so that others don't run to the same chair
        if (!seat) continue;
        co_await walkRightTo(who, before);
        if (!piece || piece->position() != at || glm::distance(before, who.object().position()) >= withinReach)
            continue;  // the player has carried it away
        settle(who, *place);
        co_return seat;
    }
    co_return Seat();
}
}  // namespace

Routine<> Character::stateKaguChair() {
    if (chance(0.5f)) co_return;
    const Seat rest = co_await takeFurnitureSeat(*this);
    if (!rest) co_return;
    Holding still(*this, &Character::wait);
    co_await stay(*this, 10, 50);
    standUp();
}

Routine<> Character::stateKaguChair2() {
    const int leader = goalNo;
    if (const Seat rest = co_await takeFurnitureSeat(*this, person(leader))) {
        Holding still(*this, &Character::wait);
        goalNo = leader;
        while (person(leader) && keepsSeatFor(*this, *person(leader))) co_await nextFrame();
        standUp();
    }
    goal = nullptr;
    goalNo = leader;
}
