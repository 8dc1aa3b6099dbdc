// People rest on the chairs that the player has placed.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "social/company.h"
#include "world/seats.h"

namespace {
constexpr float nearby = 10, withinReach = 1;

/// "kaguChair3" and its like; "kaguBed" is none.
bool isChair(const Object& piece) {
    std::string kind = piece.name();
    std::erase_if(kind, [](char c) { return c >= '0' && c <= '9'; });
    return kind == "kaguChair";
}
bool isCushion(const Object& piece) { return piece.name() == "kaguChair6"; }

Routine<Seat> takeFurnitureSeat(Character& who) {
    for (size_t i = 0; i < who.main->kagu.size(); i++) {
        ObjectRef piece = who.main->kagu[i];
        if (!piece || !isChair(*piece) || isTaken(*piece, who)) continue;
        if (glm::distance(piece->position(), who.object().position()) >= nearby) continue;
        co_await who.gotoPos(piece->position());
        // Somebody may have been faster, or the player has carried it away.
        if (!piece || glm::distance(piece->position(), who.object().position()) >= withinReach) continue;
        Seat seat = takeSeat(who, piece);
        if (!seat) continue;

        who.object().setPose(piece->position() - vec3(0, 0.47f, 0), piece->rotation());
        who.pose("Sleep", false);
        who.pose("Crouch", false);
        who.isCrouch = who.isPoseDanceAnime = isCushion(*piece);
        who.isSitdown = !who.isCrouch;
        who.pose("SitDown", who.isSitdown);
        if (who.isCrouch) {
            who.object().setPose(who.object().position() + who.object().forward() * 1.2f,
                                 who.object().rotation() * yaw(180));
            if (who.anim) who.anim->fadeTo("Seiza");
        }
        co_return seat;
    }
    co_return Seat();
}

void leaveFurnitureSeat(Character& who) {
    who.standUp();
    if (who.isPoseDanceAnime && who.anim) who.anim->fadeTo("idle");
    who.isCrouch = who.isPoseDanceAnime = false;
}
}  // namespace

Routine<> Character::stateKaguChair() {
    if (chance(0.5f)) co_return;
    Seat seat = co_await takeFurnitureSeat(*this);
    if (!seat) co_return;
    Holding still(*this, &Character::wait);
    co_await stay(*this, 10, 50);
    leaveFurnitureSeat(*this);
}

Routine<> Character::stateKaguChair2() {
    const int leader = goalNo;
    if (Seat seat = co_await takeFurnitureSeat(*this)) {
        Holding still(*this, &Character::wait);
        goalNo = leader;
        while (person(leader) && invitesToSit(*person(leader))) co_await nextFrame();
        leaveFurnitureSeat(*this);
    }
    goal = nullptr;
    goalNo = leader;
    calcPath();
    isGoal = isGoal2 = false;
}
