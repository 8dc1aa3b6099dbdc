#include "core/main_manager.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "world/games/cards.h"
#include "world/games/crane.h"
#include "world/incinerator.h"

void Main::findThings() {
    sball = find("/item/sball");
    baseBall = find("/baseball_stadium01/baseball");
    bat0 = find("/bat arm");
    liftStart = find("/Mountain/liftStart");
    liftGoal = find("/Mountain/liftGoal");
    krutil = find("krutil");
    swing = find("swing pivot");
    swing2 = find("swing pivot 2");
    trumpGame = object().get<trump>();
    if (ObjectRef flame = find("gas")) gas = flame->get<Particles>();

    craw.clear();
    for (const char* machine : {"toycraw", "toycraw2", "toycraw3"})
        if (ObjectRef found = find(machine)) craw.push_back(found->getBelow<CrawTrigger>());
    for (Ref<::incinerator> one : everyOf<::incinerator>()) incinerator = one;
    dynamites.clear();
    if (ObjectRef loose = find("/Items"))
        for (Object& one : loose->children())
            if (one.name() == "Dynamite") dynamites.push_back(one);
}
