// The first morning of a new game, started by the title's own button.
#include <doctest/doctest.h>

#include <set>

#include "core/first_day.h"
#include "costume/outfits.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "faults.h"
#include "ui/missions.h"

// Only the constructor of FirstDay has run here: the scene is loaded and three frames have passed,
// but play() hasn't created the people of the school yet.
TEST_CASE("the title screen shows three people and only its own menu") {
    FirstDay day;
    REQUIRE(day.main->loadComplete);
    CHECK(Main::isTopMenu);
    CHECK(Main::chcc.size() == 3);
    for (Object& panel : Main::canvas->children())
        CHECK_MESSAGE(panel.isOn() == (panel.name() == "TopMenu" || panel.name() == "FPS"), panel.name().text());
    CHECK(person(2)->fname == 23);
}

TEST_CASE("a new game fills the school with people, each with a name and a place of their own") {
    FirstDay day;
    // This has to be set before play(), which creates the people; the 72 below is counted with
    // polMax at 0.
    day.main->env1.polMax = 0;
    day.play();
    REQUIRE(day.main->loadComplete3);
    REQUIRE(Main::chcc.size() == 72);

    std::set<std::pair<int, int>> names;
    // Ordered by address, so insert() reports a repeat exactly when two people were given the same
    // seat object.
    std::set<ObjectRef, bool (*)(const ObjectRef&, const ObjectRef&)> seats(
        [](const ObjectRef& a, const ObjectRef& b) { return a.get() < b.get(); });
    for (Ref<Character> who : Main::chcc) {
        REQUIRE(who);
        CAPTURE(who->no);
        names.insert({who->fname, who->lname});
        vec3 at = who->object().position();
        // The sphere covers heights from 0.9 to 1.1 above the person's position, so the floor
        // itself isn't counted.
        CHECK_MESSAGE(touchingSphere(at + vec3(0, 1, 0), 0.1f, seesStandard, false).empty(), "stands in something");
        for (Ref<Character> other : Main::chcc)
            if (other != who) CHECK(glm::distance(other->object().position(), at) > 0.3f);
        // The ray starts 0.5 above the position and is 1.2 long, so it finds a floor down to 0.7
        // below.
        CHECK_MESSAGE(castRay(at + vec3(0, 0.5f, 0), vec3(0, -1, 0), 1.2f), "has no floor");
        // Dressing anew changes nothing: everybody already wears the outfit of their `cosNo`.
        if (who->no != day.main->playerNo) {
            MeshRef clothes = who->skinRender->mesh();
            ObjectRef hair = who->myHairObj;
            dressAnew(*who);
            CHECK(who->skinRender->mesh() == clothes);
            CHECK(who->myHairObj == hair);
        }
        if (who->type != student && who->type != classTeacher) continue;
        ObjectRef seat = day.main->getMyDesk(who->no);
        REQUIRE(seat);
        CHECK(seats.insert(seat).second);
        if (who->type == student) {
            CHECK(seat->isBelow(*who->myChair));
            CHECK(flatDistance(who->myDesk->position(), who->myChair->position()) < 0.5f);
        }
    }
    // The set holds pairs, so people may share one half of a name but not both.
    CHECK(names.size() == 72);
    CHECK(day.main->leaders[5] == 46);
    CHECK(person(36)->sex == 1);
    CHECK(person(64)->fname == 201);
}

TEST_CASE("the player never begins a new game in swimwear") {
    FirstDay day;
    Character& player = *person(Main::playerNo);
    player.cosNo = girls::swimsuit;
    wearDayClothes(player);
    CHECK(!isSwimwear(player));
    day.play();
    CHECK(!isSwimwear(player));
    CHECK(day.main->env1.cosNo == player.cosNo);
}

TEST_CASE("colours chosen for an adult body on the title screen stay in the game") {
    FirstDay day;
    Character& player = *person(Main::playerNo);
    while (player.model != build::cafeClerk) day.main->onButtonClick(int(UiPanel::TopMenu), 18), day.pass(0.3f);
    constexpr int colours = 45;
    day.main->setLockItems(colours);
    // Kept before play(), since the check compares identity: the very same material has to be on
    // the clothes afterwards, not one like it.
    const MaterialRef chosen = player.modelClothes->material();
    day.play();
    day.pass(1);
    CHECK(player.modelClothes->material() == chosen);
}

TEST_CASE("a person's slot decides their class") {
    FirstDay day;
    day.play();
    // Slots don't map to classes by one plain division: 47 gives 6 and 48 starts again at 1, while
    // 53 and 54 both give 6.
    for (auto [slot, number] : {std::pair(7, 1), {8, 2}, {47, 6}, {48, 1}, {53, 6}, {54, 6}, {64, 7}, {70, 1}, {71, 2}})
        CHECK_MESSAGE(Main::getMyClassNo(slot) == number, slot);
}

TEST_CASE("a missing chair leaves only its own pupil without a seat") {
    FirstDay day;
    // Destroyed before play(), so the chair is already gone when seats are given out.
    find("/School/ClassRoom/Chair (3)")->destroy();
    ExpectedFaults faults;
    day.play();
    CHECK(faults.count() == 1);
    CHECK(!day.main->getMyDesk(3));
    CHECK(day.main->getMyDesk(4)->name() == "Chair (4)");
}

TEST_CASE("returning to the title screen resets the game, but keeps the settings") {
    FirstDay day;
    day.play();
    Main::speed4 = 3;
    Main::isBlackBoard = 1;
    Main::Auto = Main::isGameOver = true;
    loadScene("Velmora");
    for (int i = 0; i < 3; i++) Engine::frame();
    // Looked up again, because day.main was taken from the scene that was loaded before.
    CHECK(find("/Main")->get<Main>()->loadComplete);
    CHECK(Main::chcc.size() == 3);
    CHECK(Main::isTopMenu);
    CHECK(Main::isBlackBoard == 0);
    CHECK(!(Main::Auto || Main::isGameOver));
    CHECK(Main::speed4 == 3);
    // speed4 is static and, as just checked, outlives a scene load, so it is put back for the
    // tests that follow.
    Main::speed4 = 1;
}

TEST_CASE("the content gate hides restricted places and items, even after many games") {
    FirstDay day("ios");
    // High counts must not open the gate: caniOS() still has to refuse with both at 9.
    day.main->env1.playCount = 9;
    day.main->unLockCount = 9;
    CHECK(!day.main->caniOS());
    CHECK(findAny("/Onsen/shutter")->isOn());
    for (const char* path : {"/area/onsen", "/Items", "/Canvas/Game/ONOFF/Button8"})
        CHECK_MESSAGE(!findAny(path)->isOn(), path);
    day.play();
    CHECK(Main::chcc.size() == 72);  // no armed officers
    day.main->SetMissionComplete(mission::unseen1);
    CHECK(day.main->mis1.locked[mission::unseen1] == 0);
}
