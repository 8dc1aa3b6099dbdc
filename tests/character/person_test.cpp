/*
 * Creates one person in a headless engine to check the starting values, then tries person(), which
 * looks people up in the shared list Main::chcc.
 */
#include <doctest/doctest.h>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"

TEST_CASE("a newly created person has empty hands and no relations") {
    Engine::start({.mode = Settings::Mode::headless});
    Ref<Character> anna = createObject("npc")->add<Character>();
    for (int none :
         {anna->state, anna->nextState, anna->isItemHave, anna->isItemHave2, anna->isStraddle, anna->lover,
          anna->ridingLover, anna->LoveMaxNo, anna->HateMaxNo, anna->LovedMaxNo, anna->HatedMaxNo, anna->pickupItem})
        CHECK(none == -1);
    CHECK(anna->playerNo == 2);
    CHECK(anna->cameraRotateSpeed == 90);
    CHECK(anna->existHead);

    Main::chcc = {anna, nullptr};
    CHECK(person(0) == anna);
    // Slot 1 exists but is empty, 2 and 100 lie past the end, and -1 lies before the start.
    for (int slot : {-1, 1, 2, 100}) CHECK(!person(slot));
    anna->object().destroy();
    CHECK(!person(0));
    Main::chcc.clear();
    Engine::stop();
}
