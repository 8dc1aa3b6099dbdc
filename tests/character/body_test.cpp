/*
 * Tests a person's body as a whole: outfits, falling, sitting down, glances, name labels and
 * footsteps. Each test builds its own People, adds persons by slot number, changes their fields
 * directly and runs frames so that the engine can react before the checks. Static settings of Main
 * outlive a test, so tests that depend on the language set them first.
 */
#include <doctest/doctest.h>

#include "character/people.h"
#include "engine/animation/animator.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/effects.h"
#include "engine/sound/sound.h"

TEST_CASE("a change of outfit keeps the hat, the arm band, the held item and the pose") {
    People people;
    Ref<Character> girl = people.add(3, {});
    girl->isArmBand = true;
    girl->hatNo = 5;
    people.frames(2);
    girl->holdItem = create("Bat");
    girl->itemEquipRightHand(girl->holdItem);
    girl->anim->set("SitDown", true);
    // Kept from before the change: the old body must be gone afterwards, while the bat and the hat
    // must be the very same objects.
    ObjectRef old = girl->modelObject, bat = girl->holdItem, hat = girl->myHat;
    REQUIRE((old && bat && hat && girl->armBand));

    girl->model = 4;
    girl->cosNo = 1;
    people.main->costumeChangePlus(3);
    people.frames(2);
    CHECK_FALSE(old);
    CHECK(girl->modelObject->name() == "Girl1_maid_noRagNPC");
    REQUIRE(girl->holdItem == bat);
    CHECK(bat->parent() == girl->playerRightHand);
    CHECK(girl->myHat == hat);
    REQUIRE(girl->armBand);
    // The kept things must hang on the new body; left on the old one they would have vanished with
    // it.
    for (ObjectRef kept : {bat, hat, ObjectRef(girl->armBand->object()), girl->playerHead})
        CHECK(kept->isBelow(*girl->modelObject));
    CHECK(girl->anim->value("SitDown") == 1);

    ObjectRef same = girl->modelObject;
    // The same outfit asked for again must not build a new body.
    people.main->costumeChangePlus(3);
    CHECK(girl->modelObject == same);  // nothing changed

    const int objects = Scene::objectCount();
    // Goes to another model and back to 4, so the scene ends with the same outfit as at the count
    // and the two numbers can be compared.
    for (int model : {0, 4}) {
        girl->model = model;
        people.main->costumeChangePlus(3);
        people.frames(2);
    }
    CHECK(Scene::objectCount() == objects);  // the old bodies leave no bones behind
}

TEST_CASE("a person who falls stands up where their body lies") {
    People people;
    // The box is 1 high with its centre at -0.5, so the floor's surface is at height 0.
    createObject("Floor")->add<Collider>()->setShape(Collider::Shape::box, {40, 1, 40}, {0, -0.5f, 0});
    Ref<Character> who = people.add(3, boy, {2, 0, 0});
    people.frames(2);
    who->holdItem = create("Bat");
    who->itemEquipRightHand(who->holdItem);
    who->restoreRagDoll(false);
    who->modelObject->get<Ragdoll>()->fall({60, 0, 0}, "Hips");
    people.frames(240);
    CHECK_FALSE(who->isNoRagDoll);
    vec3 lies = who->playerHipmaster->position();
    CHECK(lies.y < 0.5f);
    // The body must have moved away from the start, or the next check couldn't tell following the
    // body from staying put.
    CHECK(flatDistance(lies, {2, 0, 0}) > 0.3f);
    CHECK(glm::length(who->object().position() - lies) < 0.05f);

    who->changeBody("Velmora/furyo_norag");  // keeps lying
    people.frames(30);
    CHECK_FALSE(who->isNoRagDoll);
    CHECK(glm::length(who->playerHipmaster->position() - lies) < 0.15f);

    // Standing up is checked in parts: near the place where the body lay, on the floor, upright,
    // the head above 1.3, and the bat still in the hand.
    who->restoreRagDoll(true);
    people.frames(120);
    CHECK(who->isNoRagDoll);
    CHECK(flatDistance(who->object().position(), lies) < 0.3f);
    CHECK(std::abs(who->object().position().y) < 0.05f);
    CHECK(who->object().up().y > 0.999f);
    CHECK(who->playerHead->position().y > 1.3f);
    CHECK(who->holdItem->parent() == who->playerRightHand);
}

TEST_CASE("a person's body moves onto a seat smoothly") {
    People people;
    Ref<Character> who = people.add(3, {}, {2, 0, 0});
    people.frames(3);
    ObjectRef chair = createObject("Chair");
    // The chair is 0.6 away and faces the other way, so a body that jumped onto it would break
    // both limits below. Within them the way takes at least 10 frames and the half turn 20.
    chair->setPosition({2.6f, 0, 0});
    chair->setRotation(yaw(180));
    const ObjectRef hips = who->playerHipmaster;
    vec3 at = hips->position(), ahead = hips->forward();
    who->sitDown(*chair);
    float longest = 0, sharpest = 0;
    for (int i = 0; i < 60; i++) {
        people.frames(1);
        // The largest change between two frames is what counts, since one jump would be lost in an
        // average.
        longest = std::max(longest, glm::distance(at, hips->position()));
        sharpest = std::max(sharpest, angleBetween(ahead, hips->forward()));
        at = hips->position(), ahead = hips->forward();
        // The person's object is on the chair from the first frame on; only the body below it
        // glides.
        CHECK(who->object().position() == chair->position());
    }
    CHECK(longest < 0.06f);
    CHECK(sharpest < 9);  // degrees in a frame
    // Nothing of the glide's offset may remain at the end.
    CHECK(who->modelObject->localPosition() == vec3(0));
    CHECK(std::abs(angleBetween(yawOf(hips->forward()), yawOf(chair->forward()))) < 5);

    who->object().setPosition({40, 0, 0});  // moved far away: the body doesn't glide through the town
    people.frames(1);
    CHECK(who->modelObject->localPosition() == vec3(0));
}

TEST_CASE("people glance at a person who comes near, and lose interest after a while") {
    People people;
    // The other person stands about 2 away, 45 degrees to the side, so a glance shows clearly in
    // the direction of the head.
    Ref<Character> who = people.add(3, {}), other = people.add(4, boy, {1.4f, 0, 1.4f});
    people.frames(2);
    who->anim->speed = 0;  // people who stand still look around
    auto aside = [&] { return yawOf(who->playerHead->forward()); };
    float before = aside();
    who->LookAtTarget(4);
    people.frames(90);
    CHECK(who->lookWeight == 1);
    CHECK(aside() > before + 10);

    // Each round takes the other person behind, where the head must turn back to its first
    // direction, and then to the side again. After four rounds the weight is 0 although the target
    // is still 4; only going 12 away clears the target.
    for (int i = 0; i < 4; i++) {
        other->object().setPosition({0, 0, -2});
        people.frames(60);
        CHECK(std::abs(aside() - before) < 0.5f);
        other->object().setPosition({1.4f, 0, 1.4f});
        people.frames(90);
    }
    CHECK(who->lookWeight == 0);
    CHECK(who->lookTarget == 4);
    other->object().setPosition({12, 0, 0});
    people.frames(2);
    CHECK(who->lookTarget == -1);
}

TEST_CASE("the names over people's heads are right in all four languages") {
    struct Row {
        const char* language;
        bool english, spanish;
        const char *pupil, *clerk, *zombie;
    };
    const Row rows[] = {
        {"ja", false, false, "三上あい(1組#4)", "三上あい(事務)", "三上あい(1組#4)\n(ゾンビ)"},
        {"en", true, false, "Ai Mikami\n(Class 1 #4)", "Ai Mikami\n(Clerk)", "Ai Mikami\n(Class 1 #4)\n(Zombie)"},
        {"es", true, true, "Ai Mikami\n(Clase 1, n.º 4)", "Ai Mikami\n(Tienda)",
         "Ai Mikami\n(Clase 1, n.º 4)\n(Zombi)"},
        {"zh", true, false, "Ai Mikami\n(1班 4号)", "Ai Mikami\n(职员)", "Ai Mikami\n(1班 4号)\n(僵尸)"}};
    for (const Row& row : rows) {
        CAPTURE(row.language);
        People people(row.language);
        // The flags are set before the texts are loaded. Chinese runs with English set as well, so
        // the flags alone don't tell the language.
        Main::English = row.english;
        Main::Spanish = row.spanish;
        Main::loadMultiLang();
        Ref<Character> who = people.add(3, {});
        people.frames(2);
        CHECK(who->StatusText->text() == row.pupil);
        // A zombie keeps the class and gets one more line, while a clerk's job takes the place of
        // the class.
        who->zomFlag = true;
        who->UpdateStatusName();
        CHECK(who->StatusText->text() == row.zombie);
        who->zomFlag = false;
        who->type = clerk;
        who->UpdateStatusName();
        CHECK(who->StatusText->text() == row.clerk);
    }
    // These are static and would carry the last row's language into later tests.
    Main::English = true, Main::Spanish = false;
    Main::MultiLang.clear();
}

TEST_CASE("a mask hides a person's name, and names chosen by the player replace the usual ones") {
    People people;
    Main::English = true;
    for (int slot : {2, 3, 7}) people.add(slot, slot == 7 ? boy : People::Kind{});
    CHECK(Character::getName(7) == "Sora Mikami");
    // A slot without a person gives an empty name.
    CHECK(Character::getName(99) == "");
    // The names come from two settings: slot 3 is the lover of slot 2 and gets loverName, while
    // slot 2 gets userName.
    person(2)->lover = 3;
    people.main->env1.loverName = "Darling";
    people.main->env1.userName = "Kim";
    CHECK(Character::getName(3) == "Darling");
    CHECK(Character::getFname(2) == "Kim");
    // The mask is tried last, because it hides the name that the checks above read.
    person(2)->holdItem2 = createObject("Anbumask");
    CHECK(Character::getLname(2) == "Unknown");
}

TEST_CASE("footsteps sound when a foot lands, and only near the camera") {
    People people;
    sound::startRecording();
    // So that the sounds exist before the recording counts.
    for (const char* clip : {"se31", "se14"}) sound::length(clip);
    Ref<Character> who = people.add(3, {});
    people.frames(2);
    struct Steps {
        int count = 0;
        double after = 0, all = 0;  ///< loudness shortly after each step, and altogether
    };
    auto walk = [&](float pace, float away) {
        Steps steps;
        // Starts beyond the 12 frames counted below, so sound before the first step isn't credited
        // to a step.
        int since = 100;
        who->distCamera = away;
        who->anim->set("speed", pace);
        for (int i = 0; i < 300; i++) {
            // The test moves the person itself, at the same pace as it gives the animation.
            who->object().setPosition(who->object().position() + vec3(0, 0, pace * frameTime));
            people.frames(1);
            if (who->anim->landed()) steps.count++, since = 0;
            double heard = 0;
            // The sum of squares measures the energy of the sound, in which positive and negative
            // samples don't cancel out.
            for (float x : sound::record(frameTime)) heard += x * x;
            steps.all += heard;
            // Counts the frame of the landing and the 11 after it.
            if (since++ < 12) steps.after += heard;
        }
        return steps;
    };
    for (float pace : {1.5f, 4.f}) {
        const Steps steps = walk(pace, 4);
        CHECK(steps.count > 5);
        CHECK(steps.all > 0);
        // At a walk and at a run, nearly all the sound must fall shortly after a landing. Steps
        // played on a timer would drift out of these frames.
        CHECK(steps.after > 0.95 * steps.all);
    }
    // The result is ignored: this run lets the last step fade, so that the next one can demand
    // complete silence.
    walk(0, 4);  // stopping
    CHECK(walk(0, 4).all == 0);
    // Here the person does walk, but at 15 from the camera no step may be heard.
    CHECK(walk(1.5f, 15).all == 0);
}

TEST_CASE("the name over a dancer's head comes back after the dance") {
    People people;
    const Ref<Character> who = people.add(3, {});
    people.frames(2);
    const std::string name = who->StatusText->text();
    // With an empty name, the comparison at the end would prove nothing.
    REQUIRE_FALSE(name.empty());
    // Stands for the dance: while it is set, BaloonUpdate must empty the label.
    who->anim->rootMotion = true;
    who->BaloonUpdate();
    CHECK(who->StatusText->text().empty());
    who->anim->rootMotion = false;
    who->BaloonUpdate();
    CHECK(who->StatusText->text() == name);
}
