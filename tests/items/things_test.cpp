#include <doctest/doctest.h>

#include "core/first_day.h"
#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "items/holding.h"
#include "npc/room.h"

TEST_CASE("what can be eaten, held or found has a model") {
    Data things = Data::load("tables/item_names.json");
    for (const Data& food : things.field("eatable").list())
        CHECK_MESSAGE(modelExists("foods/" + food.asText()), food.asText());
    for (const Data& thing : things.field("held").field("weapons").list()) {
        std::string name = thing.asText();
        bool made = modelExists(name) || modelExists("hats/" + name) || modelExists("flowers/" + name) ||
                    modelExists("GachaToy/" + name);
        CHECK_MESSAGE(made, name);
    }
    for (const Data& found : things.field("templates").list())
        if (!found.asText().empty()) CHECK_MESSAGE(modelExists(found.asText()), found.asText());
}

TEST_CASE("loose things stay where they lie") {
    FirstDay day;
    std::vector<std::pair<ObjectRef, vec3>> lying;
    auto note = [&](ObjectRef thing) {
        if (thing->get<Body>()) lying.push_back({thing, thing->position()});
    };
    for (Object& thing : find("/Items")->children()) note(thing);
    for (ObjectRef top : topLevel())
        if (top->name() == "Ski" || top->name() == "sball" || top->name() == "bball") note(top);
    REQUIRE(lying.size() > 60);
    for (int i = 0; i < 240; i++) Engine::frame();
    for (auto& [thing, at] : lying) {
        vec3 now = thing->position();
        bool rests = std::abs(at.y - now.y) < 0.12f && flatDistance(now, at) < 0.6f;
        CHECK_MESSAGE(rests, thing->name().text(), " went from ", at.x, " ", at.y, " ", at.z, " by ", now.x - at.x, " ",
                      now.y - at.y, " ", now.z - at.z);
    }
}

TEST_CASE_FIXTURE(Room,
                  "what people carry is seen when they are; what they put down is seen, solid, and on the ground") {
    createObject("floor")->add<Collider>()->setShape(Collider::Shape::box, {40, 1, 40}, {0, -0.5f, 0});
    Ref<Character> who = add(5, {}, {0, 0, 3});
    frames(2);
    auto hasBag = [&] { return who->holdItem2->getBelow<Renderer>()->visible(); };
    auto carry = [&] { who->itemEquipTorso(who->holdItem2 = create("bag")); };
    carry();
    CHECK(hasBag());
    who->showBody(false);
    CHECK(!hasBag());
    who->holdItem2->destroy();
    carry();  // while nobody sees
    CHECK(!hasBag());
    ObjectRef bag = who->holdItem2;
    who->putDownBag();
    CHECK(bag->getBelow<Renderer>()->visible());
    frames(120);
    CHECK(bag->position().y > 0);
    CHECK(bag->position().y < 0.4f);
}
