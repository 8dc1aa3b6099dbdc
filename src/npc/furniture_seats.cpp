// People rest on the chairs that the player has placed.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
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
}  // namespace

Routine<Seat> Character::takeFurnitureSeat() {
    for (size_t i = 0; i < main->kagu.size(); i++) {
        ObjectRef piece = main->kagu[i];
        if (!piece || !isChair(*piece) || isTaken(*piece, *this)) continue;
        if (glm::distance(piece->position(), object().position()) >= nearby) continue;
        co_await gotoPos(piece->position());
        // Somebody may have been faster, or the player has carried it away.
        if (!piece || glm::distance(piece->position(), object().position()) >= withinReach) continue;
        Seat seat = takeSeat(*this, piece);
        if (!seat) continue;

        object().setPose(piece->position() - vec3(0, 0.47f, 0), piece->rotation());
        pose("Sleep", false);
        pose("Crouch", false);
        isCrouch = isPoseDanceAnime = isCushion(*piece);
        isSitdown = !isCrouch;
        pose("SitDown", isSitdown);
        if (isCrouch) {
            object().setPose(object().position() + object().forward() * 1.2f, object().rotation() * yaw(180));
            if (anim) anim->fadeTo("Seiza");
        }
        co_return seat;
    }
    co_return Seat();
}

void Character::leaveFurnitureSeat() {
    standUp();
    if (isPoseDanceAnime && anim) anim->fadeTo("idle");
    isCrouch = isPoseDanceAnime = false;
}

Routine<> Character::stateKaguChair(int) {
    if (chance(0.5f)) co_return;
    Seat seat = co_await takeFurnitureSeat();
    if (!seat) co_return;
    Holding still(*this, &Character::wait);
    co_await scaledWait(10, 50);
    leaveFurnitureSeat();
}

Routine<> Character::stateKaguChair2(int) {
    const int leader = goalNo;
    if (Seat seat = co_await takeFurnitureSeat()) {
        Holding still(*this, &Character::wait);
        goalNo = leader;
        auto rests = [&] {
            Ref<Character> other = person(leader);
            return other && (other->isSitdown || (other->isCrouch && other->isPoseDanceAnime));
        };
        while (rests()) co_await nextFrame();
        leaveFurnitureSeat();
    }
    goal = nullptr;
    goalNo = leader;
    calcPath();
    isGoal = isGoal2 = false;
}
