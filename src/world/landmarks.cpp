#include "world/landmarks.h"

#include "core/main_manager.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<Main2> type("Main2");
}

void Main2::onStart() {
    if (ObjectRef manager = find("/Main")) main = manager->get<Main>();
    auto fill = [&](std::vector<ObjectRef>& list, const char* name) {
        list.clear();
        if (ObjectRef holder = object().childNamed(name))
            for (Object& one : holder->children()) list.push_back(one);
        return list.size();
    };
    fill(wayPoints, "wayPoints");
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
