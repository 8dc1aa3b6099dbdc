/*
 * Looks up objects by name or path and keeps the references in Main, so that other code needn't
 * search.
 */
#include "core/main_manager.h"
#include "core/steps.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "world/games/cards.h"
#include "world/games/crane.h"
#include "world/incinerator.h"

void findThings(Main& main) {
    main.sball = find("/item/sball");
    main.baseBall = find("/baseball_stadium01/baseball");
    main.bat0 = find("/bat arm");
    main.liftStart = find("/Mountain/liftStart");
    main.liftGoal = find("/Mountain/liftGoal");
    main.krutil = find("krutil");
    main.swing = find("swing pivot");
    main.swing2 = find("swing pivot 2");
    main.trumpGame = main.object().get<trump>();
    if (ObjectRef flame = find("gas")) main.gas = flame->get<Particles>();

    // Emptied first, so a second call doesn't add the machines twice. Missing machines leave no
    // gap: without "toycraw", "toycraw2" gets index 0.
    main.craw.clear();
    for (const char* machine : {"toycraw", "toycraw2", "toycraw3"})
        if (ObjectRef found = find(machine)) main.craw.push_back(found->getBelow<CrawTrigger>());
    // If there are several, the last one stays.
    for (Ref<::incinerator> one : everyOf<::incinerator>()) main.incinerator = one;
}
