#include "npc/claims.h"

#include "character/character.h"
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
    giveBack();
    keeper_ = other.keeper_;
    number_ = std::exchange(other.number_, nullptr);
    mine_ = other.mine_;
    free_ = other.free_;
    return *this;
}

void Claim::giveBack() {
    if (!number_) return;
    if (keeper_ && *number_ == mine_) *number_ = free_;
    std::erase(held_, std::exchange(number_, nullptr));
}

bool Claim::isHeld(const int& number) { return std::find(held_.begin(), held_.end(), &number) != held_.end(); }

bool isSatOn(const Object& seat, const Character& who) {
    return std::any_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& other) {
        return other && other != &who && other->isSitdown && !other->isExit &&
               glm::distance(other->object().position(), seat.position()) < 0.35f;
    });
}

Seat claimNearest(const Character& who, const std::vector<ObjectRef>& seats, std::vector<int>& owners) {
    ObjectRef nearest;
    float best = 0;
    for (size_t i = 0; i < std::min(seats.size(), owners.size()); i++) {
        if (!seats[i] || owners[i] >= 0) continue;
        float distance = glm::distance(seats[i]->position(), who.object().position());
        if ((nearest && distance >= best) || isSatOn(*seats[i], who)) continue;
        nearest = seats[i];
        best = distance;
    }
    return claim(who, nearest, seats, owners);
}

Seat claim(const Character& who, ObjectRef seat, const std::vector<ObjectRef>& seats, std::vector<int>& owners) {
    for (size_t i = 0; seat && i < std::min(seats.size(), owners.size()); i++)
        if (seats[i] == seat && owners[i] < 0 && !isSatOn(*seat, who))
            return {Claim(who.main2, owners[i], who.no), seat};
    return {};
}

Holding::Holding(Character& who, bool Character::*how) : who_(who), how_(how) { who.*how = true; }
Holding::~Holding() {
    if (who_) (*who_).*how_ = false;
}

void Character::giveBackClaims() {
    if (!main) return;
    const bool gone = isDead || isExit;
    auto giveUp = [](auto& owners, int mine, int free) { std::replace(owners.begin(), owners.end(), mine, free); };
    auto holds = [&](std::string_view ticket, std::string_view other) {
        return !gone && holdItem && (holdItem->name() == ticket || holdItem->name() == other);
    };

    for (const Ref<Store>& stand : main->standStores)
        if (stand && stand->orderNo == no) {
            stand->orderNo = -1;
            stand->orderName.clear();
        }
    giveUp(main->kaguFlag, no + 1, 0);
    for (std::vector<int>* seats : {&Main::FreeSeats, &Main::sittingSeat}) giveUp(*seats, no, -1);
    for (int* stall : {&Main::Toilet01, &Main::Toilet02, &Main::Toilet03})
        if (*stall == no) *stall = -1;
    if (main2)
        for (std::vector<int>* seats :
             {&main2->libChairsOwn, &main2->mensToiletsOwn, &main2->CouncilChairsOwn, &main2->SeaChairsOwn,
              &main2->BathChairsOwn, &main2->BathChairsOwn2, &main2->BuffetsChairsOwn})
            giveUp(*seats, no, -1);

    cafeOrder.clear();
    cafeState = 0;
    cafeTargeted = -1;
    for (const ObjectRef& place : main->CafeChair) {
        Ref<chair> seat = place ? place->get<chair>() : nullptr;
        if (!seat || seat->reserveNo == -1) continue;
        Ref<Character> guest = person(seat->reserveNo);
        if (!guest || guest->cafeState == 0) seat->reserveNo = -1;
    }
    if (lastSittingChair && lastSittingChair->reserveNo == no) lastSittingChair->reserveNo = -1;
    if (gone) letGo();
    if (main->clothes == no && !holds("ClothTicket", "ClothUndoTicket")) main->clothes = -1;
    if (main->barber == no && !holds("HairTicket", "HairUndoTicket")) main->barber = -1;
    if (main->pitcherNo == no && (gone || state != st::toBaseBallClub)) {
        main->pitcherNo = -1;
        if (anim) anim->set("Pitcher", false);
    }
}

/// Nobody stays in the arms of the dead, or of who has left.
void Character::letGo() {
    if (Ref<Character> carried = person(isDakko); carried && carried->isDakkoed == no) {
        carried->object().setParent(nullptr);
        carried->isDakkoed = -1;
        carried->freeze = carried->wait = false;
    }
    isDakko = -1;
    for (int* hand : {&isDrag, &isDrag2})
        if (*hand >= 0) dragDisConnect(std::exchange(*hand, -1));
}
