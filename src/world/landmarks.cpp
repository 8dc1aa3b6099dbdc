#include "world/landmarks.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "npc/claims.h"
#include "world/markers.h"

namespace {
ComponentType<Main2> type("Main2");
}

void Main2::onStart() {
    main = gameManager();
    auto fill = [&](std::vector<ObjectRef>& list, const char* name) {
        list = listed(object(), name);
        return list.size();
    };
    wayPoints.clear();
    for (const ObjectRef& one : listed(object(), "wayPoints")) {
        size_t number = size_t(std::atoi(one->name().text().c_str()));
        wayPoints.resize(std::max(wayPoints.size(), number + 1));
        wayPoints[number] = one->childCount() ? one->child(0) : one;
    }
    libChairsOwn.assign(fill(libChairs, "libChairs"), -1);
    mensToiletsOwn.assign(fill(mensToilets, "mensToilets"), -1);
    CouncilChairsOwn.assign(fill(CouncilChairs, "CouncilChairs"), -1);
    SeaChairsOwn.assign(fill(SeaChairs, "SeaChairs"), -1);
    BathChairsOwn.assign(fill(BathChairs, "BathChairs"), -1);
    BathChairsOwn2.assign(fill(BathChairs2, "BathChairs2"), -1);
    BuffetsChairsOwn.assign(fill(BuffetsChairs, "BuffetsChairs"), -1);
    fill(BuffetsFoods, "BuffetsFoods");
    fill(pat, "pat");
}

/// Looks now and then who has left a seat that nobody looks after: the player's, mostly.
void Main2::onFrame() {
    if (!main) return;
    if (timer > 0) {
        timer -= frameTime;
        return;
    }
    timer = 1.9f;
    freeSeats(libChairs, libChairsOwn, 1);
    freeSeats(mensToilets, mensToiletsOwn, 2);
    freeSeats(CouncilChairs, CouncilChairsOwn, 1);
    freeSeats(SeaChairs, SeaChairsOwn, 1.5f);
    freeSeats(BathChairs, BathChairsOwn, 1.5f);
    freeSeats(BathChairs2, BathChairsOwn2, 1.5f);
    freeSeats(BuffetsChairs, BuffetsChairsOwn, 1);
}

void Main2::freeSeats(const std::vector<ObjectRef>& seats, std::vector<int>& owners, float reach) {
    for (size_t i = 0; i < owners.size(); i++) {
        if (owners[i] < 0 || Claim::isHeld(owners[i])) continue;
        Ref<Character> owner = person(owners[i]);
        if (owner && !owner->isDead && !owner->isExit && seats[i] &&
            glm::distance(owner->object().position(), seats[i]->position()) < reach)
            continue;
        owners[i] = -1;
        if (&owners != &BathChairsOwn && &owners != &BathChairsOwn2) continue;
        if (Ref<chair> stool = seats[i] ? seats[i]->get<chair>() : nullptr) stool->reserveNo = -1;
        if (owner && owner->no == owner->playerNo) destroy(Main::FindDeep2(owner->object(), "ShampooHat"));
    }
}
