/*
 * Checks how held, worn, carried and dropped objects behave, by playing short scenes and measuring
 * the outcome. The usual scene adds a Character, hands them an object through takeInHand or stow,
 * lets frames pass and then compares the object's axes, position, parent or visibility with a
 * limit. The waits matter, because movements, falls and routines need frames before a check means
 * anything. People serves the tests of poses and movements, Room those of picking up, putting
 * down, trays and carts, and FirstDay the one about things lying in the world. Loops that reuse
 * one person empty the hand before the next round.
 */
#include <doctest/doctest.h>

#include "character/people.h"
#include "character/poses.h"
#include "core/first_day.h"
#include "engine/animation/animator.h"
#include "engine/files/data.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/renderer.h"
#include "items/holding.h"
#include "items/tray.h"
#include "npc/room.h"
#include "town/errands.h"
#include "world/games/crane.h"

// The names come from the table, so a new entry there is tested without a change here.
// CHECK_MESSAGE goes on after a failure, and one run therefore names every missing model instead
// of just the first.
TEST_CASE("everything that can be eaten, held or found has a model") {
    Data things = Data::load("tables/item_names.json");
    for (const Data& food : things.field("eatable").list())
        CHECK_MESSAGE(modelExists("foods/" + food.asText()), food.asText());
    for (const Data& thing : things.field("held").field("weapons").list()) {
        std::string name = thing.asText();
        // A weapon's model may lie at the top or in one of three folders, and one match is enough.
        // The name Bat would be tried as Bat, hats/Bat, flowers/Bat and GachaToy/Bat, until one
        // exists.
        bool made = modelExists(name) || modelExists("hats/" + name) || modelExists("flowers/" + name) ||
                    modelExists("GachaToy/" + name);
        CHECK_MESSAGE(made, name);
    }
    for (const Data& found : things.field("templates").list())
        if (!found.asText().empty()) CHECK_MESSAGE(modelExists(found.asText()), found.asText());
}

TEST_CASE("a broom is held upright while its holder crouches, kneels or sits") {
    People people;
    const Ref<Character> who = people.add(3, {});
    who->takeInHand(create("Broom"));
    people.pass(1);
    const Object& broom = *who->holdItem;
    // The grip while standing is kept for comparison, so that each low pose also has to give it
    // back afterwards.
    const quat carried = broom.localRotation();
    for (Pose low : {Pose::crouch, Pose::kneel, Pose::sit}) {
        takePose(*who, low);
        people.pass(1.5f);
        // The broom's forward axis has to point up: 0.9 allows a tilt of about 26 degrees.
        CHECK(broom.forward().y > 0.9f);
        if (low == Pose::sit) CHECK(who->object().toLocal(broom.position()).x > 0.2f);  // beside the thighs
        takePose(*who, Pose::stand);
        people.pass(1.5f);
        // A quaternion and its negative are the same rotation, hence the absolute value. A product
        // of 0.99 leaves room for a turn of about 16 degrees.
        CHECK(std::abs(glm::dot(broom.localRotation(), carried)) > 0.99f);
    }
}

TEST_CASE("food stays upright in the hand, and reaches the mouth in three bites") {
    People people;
    const Ref<Character> who = people.add(3, {});
    for (Pose pose : {Pose::stand, Pose::sit})
        for (const char* food : {"coffee", "Onigiri", "Plate_2"}) {
            INFO(food);
            takePose(*who, pose);
            who->takeInHand(create("foods/" + std::string(food)));
            people.pass(1);
            who->anim->trigger("Eat");
            // A plate is judged differently from a cup or a rice ball. It has to stay level within
            // about 8 degrees, and the left hand is what travels to the head, while other food may
            // tilt by about 45 degrees and is brought there itself.
            const bool isPlate = who->holdItem->name() == "Plate_2";
            int bites = 0;
            bool isNear = false;
            for (int i = 0; i < 6 * 60; i++) {
                people.frames(1);
                CHECK(who->holdItem->up().y > (isPlate ? 0.99f : 0.7f));
                const vec3 brought = isPlate ? who->anim->limb(Limb::leftHand) : who->holdItem->position();
                const float away = glm::distance(brought, who->playerHead->position());
                // Two limits keep a trembling hand from counting twice: a bite begins below 0.2
                // and ends at 0.25 or more. The distances 0.3, 0.19, 0.22, 0.19, 0.26, 0.18 give
                // two bites, since 0.22 still belongs to the first. The count has to come before
                // isNear is updated, because it needs the state of the frame before.
                if (!isNear && away < 0.2f) bites++;
                isNear = away < (isNear ? 0.25f : 0.2f);
            }
            CHECK(bites == 3);
            who->itemDelete();
            people.pass(1);
        }
}

TEST_CASE("a movement turns the thing in the hand towards what it is used on") {
    struct {
        const char *movement, *thing;
        // How long after the trigger the thing is looked at. Each movement points it at its target
        // at a different moment, so a changed animation may need a new value here.
        float after;
        vec3 towards;
    } const uses[] = {{"Dig", "Shovel", 1, {0, -1, 0}},
                      {"Stabbing", "Knife", 3.2f, {0, 0, 1}},
                      {"Punch", "syringe", 0.4f, {0, 0, 1}},
                      {"SelfInject", "syringe", 1, {-1, 0, 0}},
                      {"CastSpell", "Wand", 0.35f, {0, 0, 1}}};
    People people;
    const Ref<Character> who = people.add(3, {});
    for (const auto& use : uses) {
        who->takeInHand(create(use.thing));
        people.pass(1);
        who->anim->trigger(use.movement);
        people.pass(use.after);
        CHECK_MESSAGE(glm::dot(who->holdItem->forward(), use.towards) > 0.9f, std::string(use.movement));
        // Lets the rest of the movement play before the thing is deleted, so that the next use
        // doesn't begin in the middle of it.
        people.pass(4);
        who->itemDelete();
    }
}

TEST_CASE("both hands are on the shovel while it digs") {
    People people;
    const Ref<Character> who = people.add(3, {});
    who->takeInHand(create("Shovel"));
    people.pass(1);
    who->anim->trigger("Dig");
    people.pass(0.6f);
    for (int i = 0; i < 60; i++) {
        people.frames(1);
        const vec3 there = who->holdItem->toLocal(who->anim->bone(Bone::leftHand)->position());
        // Dropping z leaves the distance from the shovel's long axis, so the hand may slide along
        // the shaft but not leave it. A hand at (0.06, 0.08, 0.5) is 0.1 away and passes. All 60
        // frames are checked, not just one moment of the swing.
        CHECK(glm::length(vec2(there)) < 0.11f);
    }
}

TEST_CASE("the flying broom leads from the hands to below its rider, with the bristles behind") {
    People people;
    const Ref<Character> who = people.add(3, {});
    who->takeInHand(create("Broom"));
    who->anim->set("FlyMove", 3);
    people.pass(2);
    const Object& broom = *who->holdItem;
    // The seat is taken as a point 0.12 below the hips. In the broom's own space it has to lie
    // within 0.05 of the z axis and well to the positive side of the origin, which fails if the
    // broom is held the wrong way round.
    const vec3 seat = broom.toLocal(who->anim->bone(Bone::hips)->position() - vec3(0, 0.12f, 0));
    CHECK(glm::length(vec2(seat)) < 0.05f);
    CHECK(seat.z > 0.2f);
    const vec3 left = broom.toLocal(who->anim->bone(Bone::leftHand)->position());
    CHECK(glm::length(vec2(left)) < 0.11f);
}

TEST_CASE("loose things stay where they lie") {
    FirstDay day;
    std::vector<std::pair<ObjectRef, vec3>> lying;
    auto note = [&](ObjectRef thing) {
        // Things without a Body are left out, since physics doesn't move them.
        if (thing->get<Body>()) lying.push_back({thing, thing->position()});
    };
    for (Object& thing : find("/Items")->children()) note(thing);
    for (ObjectRef top : topLevel())
        if (top->name() == "Ski" || top->name() == "sball" || top->name() == "bball") note(top);
    // Without this an empty or nearly empty list would pass the loop below without testing
    // anything.
    REQUIRE(lying.size() > 60);
    for (int i = 0; i < 240; i++) Engine::frame();
    for (auto& [thing, at] : lying) {
        vec3 now = thing->position();
        // The limit on height is the stricter one: a thing may settle or roll a little, but a drop
        // of 0.12 means that it fell off what it lay on.
        bool rests = std::abs(at.y - now.y) < 0.12f && flatDistance(now, at) < 0.6f;
        CHECK_MESSAGE(rests, thing->name().text(), " went from ", at.x, " ", at.y, " ", at.z, " by ", now.x - at.x, " ",
                      now.y - at.y, " ", now.z - at.z);
    }
}

TEST_CASE_FIXTURE(Room, "a bag is hidden with its carrier, and visible on the ground once they put it down") {
    layFloor();
    Ref<Character> who = add(5, {}, {0, 0, 3});
    frames(2);
    // Looks up holdItem2 anew on each call, so after the second carry() it asks about the new bag
    // and not the destroyed one.
    auto hasBag = [&] { return who->holdItem2->getBelow<Renderer>()->visible(); };
    // The assignment inside the call is done first, so holdItem2 is already set when
    // itemEquipTorso runs.
    auto carry = [&] { who->itemEquipTorso(who->holdItem2 = create("bag")); };
    carry();
    CHECK(hasBag());
    who->showBody(false);
    CHECK(!hasBag());
    who->holdItem2->destroy();
    carry();  // out of sight of every camera
    CHECK(!hasBag());
    // Kept because hasBag goes through holdItem2, which no longer leads to the bag once it is put
    // down. The body is still hidden at this point, so the bag has to become visible by itself.
    ObjectRef bag = who->holdItem2;
    who->putDownBag();
    CHECK(bag->getBelow<Renderer>()->visible());
    frames(120);
    CHECK(bag->position().y > 0);
    CHECK(bag->position().y < 0.4f);
}

TEST_CASE_FIXTURE(Room, "hats that are put down lie on their opening") {
    layFloor();
    Ref<Character> who = add(5, {}, {0, 0, 3});
    frames(2);
    for (const char* name : {"Worker_Helm", "Bear", "hats/CapHat"}) {
        const ObjectRef hat = create(name);
        who->takeInHand(hat);
        frames(2);
        who->ItemDrop();
        frames(90);
        CHECK_MESSAGE(hat->up().y > 0.95f, name);
    }
}

TEST_CASE_FIXTURE(Room, "toys hang from the hand, beside the leg") {
    Ref<Character> who = add(5, {}, {0, 0, 3});
    for (const char* model : {"Cat12", "Naoko_toy"}) {
        const ObjectRef toy = create(std::string("GachaToy/") + model);
        toy->rename(toyKind(model));
        who->takeInHand(toy);
        frames(2);
        // From the right hand to the toy's origin. It has to hang more than 0.2 below the hand,
        // and may reach at most 0.1 towards the person's left, where the leg is.
        const vec3 feet = toy->position() - who->anim->bone(Bone::rightHand)->position();
        CHECK_MESSAGE(feet.y < -0.2f, model);
        CHECK_MESSAGE(glm::dot(feet, who->object().right()) > -0.1f, model);
        who->itemDelete();
    }
}

TEST_CASE_FIXTURE(Room, "an empty hand takes a bat from the back, but no hat from the head") {
    for (const char* name : {"Bat", "hats/CapHat"}) {
        Ref<Character> who = add(5, {}, {0, 0, 3});
        const ObjectRef thing = create(name);
        who->stow(thing);
        who->ItemInventryToHand();
        // Tests both directions at once: the comparison has to be true for the bat and false for
        // the hat.
        CHECK_MESSAGE((who->holdItem == thing) == (std::string(name) == "Bat"), name);
    }
}

TEST_CASE_FIXTURE(Room, "the bag of a person who left the scene stays hidden until they take it again") {
    Ref<Character> who = add(5, {}, {0, 0, 3});
    frames(2);
    who->myBag = create("bag");
    who->takeBag();
    // First they leave, then they come back. The bag stays inactive both times, so returning alone
    // doesn't bring it out; that takes another takeBag().
    for (bool gone : {true, false}) {
        who->isExit = gone;
        frames(2);
        CHECK(who->isGone == gone);
        CHECK(!who->myBag->isActive());
    }
    who->takeBag();
    CHECK(who->myBag->isActive());
    CHECK(who->holdItem2 == who->myBag);
    Ref<Character> thief = add(6, {}, {0, 0, 4});
    // Takes the bag off its owner before the thief stows it. When the owner leaves now, the bag
    // has to stay active, because someone else is carrying it.
    who->holdItem2 = nullptr;
    thief->stow(who->myBag);
    who->isExit = true;
    frames(2);
    CHECK(who->isGone);
    CHECK(who->myBag->isActive());
}

TEST_CASE_FIXTURE(Room, "the school bag offers its things in turn, and is sold without them") {
    // The :: is needed: inside its own initializer, clerk already means the variable, which hides
    // the person type of that name.
    Ref<Character> player = add(Character::playerNo, {}), clerk = add(5, {.type = ::clerk}, {0, 0, 3});
    clerk->money = 1000;
    frames(2);
    main->inventory.assign(5, nullptr);
    main->inventoryOrgScale.assign(5, vec3(1));
    player->stow(create("bag"));
    const std::vector<std::string> names{"Pistol", "Claw", "notepc"};
    for (const std::string& name : names) {
        player->takeInHand(create(name));
        main->setInventory(player->holdItem, nullptr);
    }
    for (int i = 0; i < 6; i++) {
        main->rotateInventory();
        REQUIRE(player->holdItem);
        // Five slots hold three things, and the empty ones are skipped. Six turns go round twice:
        // i = 4 gives 4 % 3 = 1, the Claw.
        CHECK(player->holdItem->name() == names[size_t(i % 3)]);
    }
    player->itemDelete();
    // A copy, taken before the sale empties the inventory. The notepc was in the hand last and has
    // just been deleted, so two of the three things are left to be found afterwards.
    const std::vector<ObjectRef> rest = main->inventory;
    player->takeInHand(player->holdItem2);  // dropped and picked up again
    sellTo(*player, *clerk);
    frames(2);
    int left = 0;
    for (const ObjectRef& thing : rest)
        if (thing) {
            // Things handed back on the sale have to be at the original size again.
            CHECK(thing->localSize() == vec3(1));
            left++;
        }
    CHECK(left == 2);
    CHECK(main->emptyInventory());
}

TEST_CASE_FIXTURE(Room, "a dropped thing falls and stays on the ground") {
    layFloor();
    Ref<Character> who = add(5, {}, {0, 0, 3});
    frames(2);
    for (const char* name : {"hats/ArmyHat", "Anbumask", "Cat", "foods/Cola", "bag", "fastFood/tray", "notepc"}) {
        CAPTURE(std::string(name));
        const ObjectRef thing = create(name);
        who->takeInHand(thing);
        REQUIRE(who->holdItem == thing);
        who->ItemDrop();
        CHECK(!who->holdItem);
        frames(150);
        // The collider's centre is measured, because a model's origin may lie away from its
        // middle. The range catches both a fall through the floor and a thing left hanging in the
        // air.
        const float high = thing->toWorld(thing->get<Collider>()->centre).y;
        CHECK(high > -0.05f);
        CHECK(high < 0.35f);
        const vec3 there = thing->position();
        frames(60);
        CHECK(glm::distance(there, thing->position()) < 0.5f);  // a can may roll
        thing->destroy();
    }
}

TEST_CASE_FIXTURE(Room, "a person puts a cake down on a table in front of them, and keeps it where there is no table") {
    layFloor();
    Ref<Character> who = add(5, {}, {0, 0, 3});
    const ObjectRef cake = create("foods/cake");
    who->takeInHand(cake);
    who->isSitdown = true;
    frames(2);
    CHECK_FALSE(setDownOnTable(*who));
    CHECK(who->holdItem == cake);
    const vec3 ahead = who->object().position() + who->object().forward() * 0.6f;
    const ObjectRef wall = createObject("wall");
    // A solid box where the table will stand: having something in front of the person is not
    // enough to put the cake down on.
    wall->add<Collider>()->setShape(Collider::Shape::box, {1, 2, 0.4f}, ahead + vec3(0, 1, 0));
    frames(2);
    CHECK_FALSE(setDownOnTable(*who));
    wall->destroy();
    create("furniture/table", ahead);
    frames(2);
    CHECK(setDownOnTable(*who));
    CHECK(!who->holdItem);
    frames(120);
    // Still above 0.5 after 120 frames, so the cake rests on the table and hasn't slid to the
    // floor.
    CHECK(cake->position().y > 0.5f);
    CHECK(cake->up().y > 0.9f);

    who->isSitdown = false;
    who->takeInHand(cake);
    // The same while standing. No frames pass before the height is checked, so the call itself has
    // to place the cake.
    CHECK(setDownOnTable(*who));
    CHECK(cake->position().y > 0.5f);
}

TEST_CASE_FIXTURE(Room, "skis and bags from the back are put down in front of the person, not behind them") {
    layFloor();
    Ref<Character> who = add(5, {}, {0, 0, 3});
    frames(2);
    for (const char* model : {"Ski", "bag"}) {
        const ObjectRef thing = create(model);
        who->takeInHand(thing);
        frames(2);
        setDown(*who);
        frames(60);
        // The product counts just the part of the way that lies ahead: a thing beside the person
        // gives 0, one behind them a negative number.
        CHECK(glm::dot(thing->position() - who->object().position(), who->object().forward()) > 0.3f);
        CHECK(thing->position().y > who->object().position().y);
        thing->destroy();
    }
}

TEST_CASE_FIXTURE(Room, "each dish keeps a place of its own on a tray that is carried") {
    Ref<Character> who = add(5, {}, {0, 0, 3});
    frames(2);
    who->takeInHand(create("fastFood/tray2"));
    REQUIRE(who->myTray);
    std::vector<ObjectRef> dishes;
    for (int i = 0; i < 7; i++) {
        dishes.push_back(create("fastFood/coffee"));
        CHECK(serve(*who->myTray, dishes.back()));
    }
    // Seven places are taken, so the eighth cup has to be refused.
    CHECK(!serve(*who->myTray, create("fastFood/coffee")));
    for (int i = 0; i < 60; i++) {
        // Carries the tray 60 times 0.05, which is 3 units, to show that the dishes move with it
        // and don't slide.
        who->object().setPosition(who->object().position() + vec3(0, 0, 0.05f));
        frames(1);
    }
    for (size_t i = 0; i < dishes.size(); i++) {
        const vec3 on = who->holdItem->toLocal(dishes[i]->position());
        CHECK(std::abs(on.x) < 0.15f);
        CHECK(std::abs(on.y) < 0.2f);
        // Approx scales its epsilon by one plus the larger value, so this allows about 0.0106
        // either way.
        CHECK(on.z == doctest::Approx(0.062f).epsilon(0.01));
        CHECK(dishes[i]->up().y > 0.99f);
        // Compares each pair once, 21 pairs for seven dishes. Two dishes in the same place would
        // fail here.
        for (size_t k = 0; k < i; k++) CHECK(glm::distance(dishes[i]->position(), dishes[k]->position()) > 0.075f);
    }
    who->takeInHand(dishes[6]);  // both hands are full
    CHECK(dishes[6]->parent() == who->holdItem);
    const ObjectRef plate = who->holdItem;
    who->ItemDrop();
    CHECK(!who->myTray);
    who->takeInHand(dishes[6]);
    // Dishes count from 0, so the seventh has the slot preFood6. Taking the dish has to clear it,
    // or the tray would still claim a dish that is in someone's hand.
    CHECK(!plate->get<tray>()->preFood6);
}

TEST_CASE_FIXTURE(Room, "a can that falls into a shopping cart rides along") {
    layFloor();
    Ref<Character> who = add(5, {}, {0, 0, 3});
    frames(2);
    const ObjectRef cart = create("cart", {0, 0, 0}), can = create("foods/Cola", {0, 1.3f, 0}),
                    far = create("foods/Cola", {3, 1.3f, 0});
    frames(60);
    CHECK(can->parent() == cart);
    CHECK(!far->parent());
    CHECK(!who->object().parent());
    who->takeInHand(cart);
    // Moving the holder moves the cart in their hand, and the can has to follow as its child.
    who->object().setPosition({5, 0, 5});
    frames(2);
    CHECK(flatDistance(can->position(), cart->position()) < 0.4f);
    who->ItemDrop();
    frames(10);
    CHECK(std::abs(cart->position().y) < 0.02f);
    CHECK(cart->up().y > 0.99f);
    who->takeInHand(can);
    CHECK(who->holdItem == can);
}

TEST_CASE_FIXTURE(Room, "a dead person in a shopping cart rides along, and steps out when revived") {
    layFloor();
    const ObjectRef cart = create("cart", {0, 0, 0});
    Ref<Character> who = add(5, {}, {0, 0.9f, 0});
    frames(2);
    who->kill({0, 0, 1}, 0);
    frames(120);
    CHECK(!who->object().parent());
    // Shifts the whole ragdoll so that the hips end up 0.7 above the cart's origin. With the cart
    // at 0 and the hips at (0.2, 0.1, 1) the shift is (-0.2, 0.6, -1).
    who->modelObject->get<Ragdoll>()->moveBy(cart->position() + vec3(0, 0.7f, 0) - who->playerHipmaster->position());
    frames(10);
    REQUIRE(who->object().parent() == cart);
    cart->setPosition({5, 0, 5});
    frames(10);
    CHECK(flatDistance(who->playerHipmaster->position(), cart->position()) < 1);
    who->Heal(who->no);
    CHECK(!who->object().parent());
    CHECK(flatDistance(who->object().position(), cart->position()) > 0.6f);
    frames(120);
    CHECK(who->object().position().y == doctest::Approx(0).epsilon(0.05));
}

TEST_CASE_FIXTURE(Room, "a thing never has two holders, even if picking it up is interrupted") {
    layFloor();
    Ref<Character> who = add(5, {}, {0, 0, 3}), other = add(6, {}, {1, 0, 3});
    frames(2);
    const ObjectRef can = create("foods/Cola", {0.5f, 0.1f, 3.3f});
    // Adds two truth values, giving 0, 1 or 2 holders. doctest runs the test anew from the top for
    // each subcase, so each has a fresh can and empty hands.
    auto holders = [&] { return (who->holdItem == can) + (other->holdItem == can); };

    SUBCASE("two reach for it: the first has it") {
        who->start(who->itemPickup(can));
        // Five frames are meant to leave the first person still reaching, so that the second
        // interferes halfway.
        frames(5);
        other->start(other->itemPickup(can));
        frames(60);
        CHECK(who->holdItem == can);
        CHECK(!other->holdItem);
    }
    SUBCASE("it vanishes") {
        who->start(who->itemPickup(can));
        frames(5);
        can->destroy();
        frames(60);
        CHECK(!who->holdItem);
        CHECK(who->isItemHave == -1);
    }
    SUBCASE("the one who bends down falls asleep") {
        who->start(who->itemPickup(can));
        frames(5);
        who->sleep = true;
        who->sleepTimer = 100;
        frames(60);
        CHECK(holders() == 0);
        // No parent either: a can that nobody holds must not stay attached to the sleeper's hand.
        CHECK(!can->parent());
    }
    SUBCASE("it is stolen while it is eaten, and the hand takes something else") {
        who->takeInHand(can);
        who->start(who->eatFood());
        frames(90);
        other->takeInHand(can);
        CHECK(holders() == 1);
        const ObjectRef knife = create("Knife");
        who->takeInHand(knife);
        frames(240);
        // The eating routine began with the can. When it runs on, it must not use up the knife
        // that is in the hand by now.
        REQUIRE(knife);
        CHECK(who->holdItem == knife);
        CHECK(other->holdItem == can);
    }
    SUBCASE("whoever holds it grows, and lets go") {
        who->takeInHand(can);
        who->object().setLocalSize(vec3(3));
        // A held thing grows with its holder, and has to return to its own size when it is let go.
        CHECK(can->size().y == doctest::Approx(3));
        who->ItemDrop();
        CHECK(can->size().y == doctest::Approx(1));
        frames(200);
        CHECK(can->position().y < 0.2f);
    }
}

TEST_CASE_FIXTURE(Room, "a finished dish goes into the cook's hand, or waits on the stove if there is no room") {
    Ref<Character> cook = add(5, {}, {0, 0, 3});
    frames(2);
    const ObjectRef knife = create("Knife"), bag = create("bag"), dish = create("foods/HamEgg");
    cook->takeInHand(knife);
    bool hasBag = false;
    // Empty, but needed: without it doctest would run the test just once, with the back taken.
    SUBCASE("the back is free") {}
    SUBCASE("the back is taken") { hasBag = true; }
    if (hasBag) cook->stow(bag);
    main->cookingFood = dish;
    // Lets the cooking time run out within the five frames that follow.
    cook->timer6 = 0.01f;
    frames(5);
    // With a free back the knife moves there and the dish takes the hand. With a bag on the back
    // nothing changes places, and the dish stays without a parent.
    CHECK(cook->holdItem == (hasBag ? knife : dish));
    CHECK(cook->holdItem2 == (hasBag ? bag : knife));
    CHECK(bool(dish->parent()) == !hasBag);
}
