/*
 * Plays the crane machine without a player and checks where toys end up. `wins` needs a started
 * engine; it sets the claw's states in place of button presses and lets the machine run the rest
 * of the round by itself. It removes the machine and the toy afterwards, so many tries can follow
 * one another in one engine. The other cases check that toys outside the machine are put back, and
 * that a won toy can be picked up from several spots.
 */
#include <doctest/doctest.h>

#include "core/first_day.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "world/games/crane.h"

namespace {
/// Lowers the claw so many metres beside a toy. True if the toy is won.
bool wins(float beside) {
    const ObjectRef machine = create("machines/crane game"), prizes = createObject("prizes", machine),
                    toy = create("GachaToy/Bear12", prizes);
    toy->setTag("Toy");
    toy->setLocalPosition({-0.1f, 0.5f, -0.1f});
    // The toy needs half a second to settle. The goal is read only after that, because it may have
    // moved.
    for (int i = 0; i < 30; i++) Engine::frame();
    const Ref<CrawTrigger> claw = machine->getBelow<CrawTrigger>();
    claw->start(claw->ToyCrawMoving());
    const vec3 goal = toy->localPosition() + vec3(beside, 0, 0);
    for (int i = 0; i < 60 * 60 && claw->crawState != CrawTrigger::idle; i++) {
        const vec3 at = claw->craw->localPosition();
        // The claw travels towards lower z first and then towards lower x, so each leg ends once
        // its coordinate has reached the goal. Swapping these states would break the steering.
        if (claw->crawState == CrawTrigger::back && at.z <= goal.z) claw->crawState = CrawTrigger::aside;
        if (claw->crawState == CrawTrigger::aside && at.x <= goal.x) claw->crawState = CrawTrigger::down;
        Engine::frame();
    }
    CHECK(claw->crawState == CrawTrigger::idle);
    // Gives the toy two seconds to fall and come to rest before its place is judged.
    for (int i = 0; i < 120; i++) Engine::frame();
    const vec3 ends = machine->toLocal(toy->position());
    // The machine marks a win by taking away the "Toy" tag set above.
    const bool won = toy->tag() == "Untagged";
    CAPTURE(ends.x);
    CAPTURE(ends.y);
    CAPTURE(ends.z);
    if (won) {
        CHECK(toy->name() == "Bear");
        CHECK((ends.y < 0.5f && ends.z > 0.2f));  // down the chute, to the player's side
    } else {
        CHECK((std::abs(ends.x) < 0.6f && std::abs(ends.z) < 0.6f && ends.y > 0.4f));  // still behind the glass
    }
    // A won toy may no longer belong to the machine, so it is destroyed by itself.
    if (won) toy->destroy();
    machine->destroy();
    Engine::frame();
    return won;
}
}  // namespace

TEST_CASE("a toy knocked out of the crane machine returns to the other toys") {
    Engine::start({.mode = Settings::Mode::headless});
    const ObjectRef machine = create("machines/crane game"), prizes = createObject("prizes", machine),
                    cat = create("GachaToy/Cat00", prizes);
    cat->setTag("Toy");
    cat->getOrAdd<toy>();
    // One place is beyond the side and one behind the machine; both lie outside the 0.6 that the
    // check allows.
    for (vec3 outside : {vec3(0.8f, 0.6f, 0), vec3(0, 0, -1.2f)}) {
        cat->setLocalPosition(outside);
        for (int i = 0; i < 60; i++) Engine::frame();
        const vec3 at = machine->toLocal(cat->position());
        CHECK((std::abs(at.x) < 0.6f && std::abs(at.z) < 0.6f && at.y > 0.4f));
    }
    Engine::stop();
}

TEST_CASE("the crane is sure to win a toy only if the claw is centred over it") {
    Engine::start({.mode = Settings::Mode::headless});
    int middle = 0, beside = 0;
    for (int i = 0; i < 10; i++) middle += wins(0);
    for (int i = 0; i < 40; i++) beside += wins(0.19f);
    CHECK(middle == 10);
    // Beside the middle a win is a matter of luck: 5 to 21 out of 40, about 13 to 53 percent.
    CHECK((beside >= 5 && beside <= 21));
    CHECK(!wins(0.3f));
    Engine::stop();
}

TEST_CASE_FIXTURE(FirstDay, "the player can pick up a toy they won from anywhere in front of the crane machine") {
    play();
    const vec3 machine = main->craw[0]->craw->parent()->position();
    const ObjectRef won = create("GachaToy/Bear12", machine + vec3(0.4f, 0.2f, 0.45f));
    won->getOrAdd<toy>();
    // Gives the toy its plain name, as a win does: a bear from the machine ends up as "Bear".
    won->rename(toyKind(won->name().text()));
    Character& player = *person(Character::playerNo);
    // The player stands in front of the machine and faces it, while the toy lies 0.4 to the side,
    // so it is tried from both sides.
    for (float aside : {-0.1f, 0.2f, 0.6f}) {
        main->warp(&player, machine + vec3(aside, 0, 0.85f));
        player.object().setRotation(yaw(180));
        frames(30);
        CHECK(player.pickupItemObj == won);
    }
}
