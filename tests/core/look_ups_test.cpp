/*
 * Tries the helpers of Main that find, switch, copy and clear objects below a parent, on a small
 * tree built by hand in a headless engine.
 */
#include <doctest/doctest.h>

#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"

TEST_CASE("objects are found by name below their parent, unless they are switched off") {
    Engine::start({.mode = Settings::Mode::headless});
    ObjectRef body = createObject("Body"), left = createObject("LeftHand", body), hand = createObject("Hand", left);
    // FindDeep accepts a part of the name, so LeftHand is met first; FindDeep2 wants the whole
    // name and goes on to its child.
    CHECK(Main::FindDeep(body, "Hand") == left);
    CHECK(Main::FindDeep2(body, "Hand") == hand);
    CHECK(Main::FindDeep(body, "") == body);
    left->setOn(false);
    CHECK(!Main::FindDeep2(body, "Hand"));
    Main::SetActive(body, "Hand", true);  // only direct children are switched
    CHECK(!left->isOn());
    Main::SetActive(body, "LeftHand", true);
    CHECK(left->isOn());

    ObjectRef twin = createObject("Twin"), twinHand = createObject("LeftHand", twin);
    twinHand->setLocalSize(vec3(2));
    left->setLocalPosition({1, 2, 3});
    Main::CopyTransformRecursively(body, twin);
    // Matched by name: the position is copied, the size isn't.
    CHECK(twinHand->localPosition() == vec3(1, 2, 3));
    CHECK(twinHand->localSize() == vec3(2));

    createObject("gravel", body);
    Main::AllDestroy2(body);
    Engine::frame();
    CHECK(body->childCount() == 1);
    Engine::stop();
}
