/*
 * Keeps reservations and holds balanced when guards overlap. Each active guard has one entry in a
 * shared list, so ending one guard removes one entry and leaves the others. A number goes back to
 * its free value only while it still names the guard's owner; a flag is cleared only when no entry
 * for that person and flag remains.
 */
#include "character/claims.h"

#include "character/character.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "world/landmarks.h"
#include "world/markers.h"

Claim::Claim(Ref<Component> keeper, int& number, int mine, int free)
    : keeper_(std::move(keeper)), number_(&number), mine_(mine), free_(free) {
    number = mine;
    held_.push_back(number_);
}

Claim& Claim::operator=(Claim&& other) noexcept {
    if (this == &other) return *this;
    // The new guard has already written the number and added a second entry. Dropping one entry is
    // enough; giving back first would free the number just reserved.
    if (number_ && number_ == other.number_) {  // reserved again by the same guard
        held_.erase(std::find(held_.begin(), held_.end(), std::exchange(other.number_, nullptr)));
        return *this;
    }
    giveBack();
    keeper_ = other.keeper_;
    number_ = std::exchange(other.number_, nullptr);
    mine_ = other.mine_;
    free_ = other.free_;
    return *this;
}

void Claim::giveBack() {
    if (!number_) return;
    // The keeper is tested first, because the number is gone with it. If 5 reserved and 8 has
    // since overwritten it, the 8 stays.
    if (keeper_ && *number_ == mine_) *number_ = free_;
    held_.erase(
        std::find(held_.begin(), held_.end(), std::exchange(number_, nullptr)));  // another one may hold it, too
}

bool Claim::isHeld(const int& number) { return std::find(held_.begin(), held_.end(), &number) != held_.end(); }

namespace {
/// One entry for each guard. If several guards hold a person, that person is free when the last one ends.
std::vector<std::pair<Ref<Character>, bool Character::*>> held;
}  // namespace

Holding::Holding(Character& who, bool Character::* how) : who_(who), how_(how) {
    who.*how = true;
    held.emplace_back(who, how);
}
Holding::~Holding() {
    std::erase_if(held, [](const auto& one) { return !one.first; });
    if (!who_) return;
    // The own entry must go before `release` searches the list, or the flag would never be
    // cleared.
    held.erase(std::find(held.begin(), held.end(), std::pair(who_, how_)));
    // People who were lifted, caught or frozen in the meantime stay held.
    if (how_ == &Character::freeze && isKept(*who_)) return;
    release(*who_, how_);
}
void Holding::release(Character& who, bool Character::* how) {
    if (std::find(held.begin(), held.end(), std::pair(Ref<Character>(who), how)) == held.end()) who.*how = false;
}
void Holding::release(Character& who) {
    release(who, &Character::wait);
    release(who, &Character::freeze);
}

void Character::giveBackClaims() {
    if (!main) return;
    const bool gone = isDead || isExit;
    seat.giveBack();
    ordered = {};
    if (gone) letGo(*this);
    for (int* turn : {&main->clothes, &main->barber})
        if (gone && *turn == no) *turn = -1;
    // A living pitcher keeps the role while `state` still names the baseball club.
    if (main->pitcherNo == no && (gone || state != st::toBaseBallClub)) {
        main->pitcherNo = -1;
        if (anim) anim->set("Pitcher", false);
    }
}
