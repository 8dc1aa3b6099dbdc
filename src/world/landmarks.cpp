/*
 * Fills the lists of landmarks and seats from the object's children; landmarks go by number, the
 * rest in order.
 */
#include "world/landmarks.h"

#include "character/character.h"
#include "character/claims.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "world/markers.h"

namespace {
ComponentType<Main2> type("Main2");
}

void Main2::onStart() {
    main = gameManager();
    auto fill = [&](std::vector<ObjectRef>& list, const char* name) { list = listed(object(), name); };
    wayPoints.clear();
    for (const ObjectRef& one : listed(object(), "wayPoints")) {
        // A name that starts with 7 makes the list at least 8 long. Numbers without a landmark
        // stay empty, and a name that doesn't start with a number counts as 0.
        size_t number = size_t(std::atoi(one->name().text().c_str()));
        wayPoints.resize(std::max(wayPoints.size(), number + 1));
        wayPoints[number] = one->childCount() ? one->child(0) : one;
    }
    fill(libChairs, "libChairs");
    fill(mensToilets, "mensToilets");
    fill(CouncilChairs, "CouncilChairs");
    fill(SeaChairs, "SeaChairs");
    fill(BathChairs, "BathChairs");
    fill(BathChairs2, "BathChairs2");
    fill(BuffetsChairs, "BuffetsChairs");
    fill(BuffetsFoods, "BuffetsFoods");
    fill(pat, "pat");
}
