/*
 * Checks what people end up wearing, and how places, ice, weather, menus and saved settings change
 * it. A typical test adds people to a small world, sets their number fields such as cosNo, hairNo
 * or hatNo, and then calls a function that dresses them by those numbers. cosNo is the outfit
 * chosen for the day, while the one worn at the moment can differ, for example at sea. Meshes and
 * materials are mostly compared by identity, because equal clothes are shared and a change that is
 * undone has to bring back the same object.
 */
#include <doctest/doctest.h>

#include "character/clubs.h"
#include "character/people.h"
#include "costume/hair.h"
#include "costume/occasions.h"
#include "costume/outfits.h"
#include "engine/base/log.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "social/presents.h"
#include "town/errands.h"
#include "ui/autopilot.h"
#include "world/markers.h"

TEST_CASE("people with invalid outfit or hair numbers still get clothes and hair") {
    struct Row {
        People::Kind kind;
        int cosNo, hairNo, hairColor, eyeColor, glasses;
        const char* hair;
    };
    // Each row has an outfit number, and some also hair, colour or glasses numbers, that the body
    // can't use. Hair 9999, for example, has to end as Hair0067, and glasses 7 and -1 as none.
    const Row rows[] = {{{}, 4000, 0, 20, 99, 7, "Hair001"},
                        {{}, -5, 9999, -3, -1, -1, "Hair0067"},
                        {boy, 15, 12, 99, 99, 99, "Hair0056"},
                        {{.model = 3, .body = "Velmora/Sakura_noRagNPC"}, 999, 5, 0, 0, 0, "Hair005"},
                        {{.model = 4, .body = "Velmora/Girl1_punk_noRagNPC"}, 999, 5, 0, 0, 0, "Hair005"}};
    People people;
    int faults = faultCount();
    for (const Row& row : rows) {
        CAPTURE(row.cosNo);
        Ref<Character> who = people.add(3, row.kind);
        who->hairNo = row.hairNo, who->hairColor = row.hairColor, who->eyeColor = row.eyeColor;
        // Hat 23 goes to every row and must give no hat at all.
        who->megane = row.glasses, who->cosNo = row.cosNo, who->hatNo = 23;
        dressAnew(*who);
        CHECK(who->myHairObj->name() == row.hair);
        CHECK_FALSE(who->myMegane);
        CHECK_FALSE(who->myHat);
        CHECK(who->skinRender->mesh());
        // Matters for the row with -5: the number itself has to be corrected, not just the mesh.
        CHECK(who->cosNo >= 0);
        who->object().destroy();
    }
    // Falling back to usable clothes is expected to be quiet, so the count of faults must not have
    // grown.
    CHECK(faultCount() == faults);
}

namespace {
// The roof hangs at height 4 over the origin, so a person at 0 is below it, while those at 10 and
// 20 along x are in the open.
void addRoof() {
    ObjectRef roof = createObject("roof", nullptr);
    roof->setPosition({0, 4, 0});
    roof->add<Collider>()->setShape(Collider::Shape::box, {6, 0.2f, 6});
}
}  // namespace

TEST_CASE("a pupil called outdoors in indoor shoes wears street shoes there") {
    People people;
    addRoof();
    const Ref<Character> pupil = people.add(3, {});
    dressAnew(*pupil);
    // Taken while the pupil still has street shoes on. Material 0 changes with the shoes; material
    // 1 is the face, which a change of shoes must leave alone, just like the blood.
    const MaterialRef onStreet = pupil->skinRender->material(0), face = pupil->skinRender->material(1);
    pupil->shoes = pupil->bloody = 1;
    for (bool isIndoors : {true, false}) {
        pupil->isIndoors = isIndoors;
        fitShoes(*pupil);
        CHECK((pupil->skinRender->material(0) == onStreet) == !isIndoors);
        CHECK(pupil->skinRender->material(1) == face);
        CHECK(pupil->bloody == 1);
    }
}

TEST_CASE("people who cross the school's court keep the shoes they have on") {
    People people;
    const Ref<Character> pupil = people.add(3, {}), player = people.add(Character::playerNo, {});
    addRoof();
    // The two stops at 10 differ only in what came before: on the way in the street shoes stay on,
    // and after the roof at 0 the white ones do. Only isIndoors turning false at 20 brings the
    // street shoes back.
    struct {
        float at;
        bool isIndoors, isWhite;
    } way[] = {{20, false, false}, {10, true, false}, {0, true, true}, {10, true, true}, {20, false, false}};
    for (const Ref<Character>& who : {pupil, player}) {
        CAPTURE(who->no);
        dressAnew(*who);
        // The comparison gives 1 for the pupil and 0 for the player, so both kinds of start walk
        // the same way.
        who->shoes = who == pupil;  // called out to the street in indoor shoes
        const MaterialRef onStreet = who->skinRender->material(0);
        for (auto [at, isIndoors, isWhite] : way) {
            CAPTURE(at);
            who->object().setPosition({at, 0, 0});
            who->isIndoors = isIndoors;
            Engine::frame();
            fitShoes(*who);
            CHECK((who->skinRender->material(0) != onStreet) == isWhite);
        }
    }
}

TEST_CASE("dressing again keeps the same hat and hair, and equal clothes share a material") {
    People people;
    Ref<Character> a = people.add(3, {}), b = people.add(4, {});
    for (Ref<Character> who : {a, b})
        who->hatNo = 2, who->megane = 1, who->hairNo = 8, who->cosNo = 30, dressAnew(*who);
    CHECK(a->skinRender->material(0) == b->skinRender->material(0));
    ObjectRef hat = a->myHat, hair = a->myHairObj;
    // Only the colour changes, so the hat and hair objects must be kept and just the hair's
    // material may part from the one b has. The mesh below the hat stays shared by both.
    a->hairColor = 3;
    dressAnew(*a);
    CHECK(a->myHat == hat);
    CHECK(a->myHairObj == hair);
    CHECK(a->myHair->material() != b->myHair->material());
    const MeshRef belowHat = a->myHair->mesh();
    CHECK(belowHat == b->myHair->mesh());
    a->hatNo = 0;
    a->isIced = true;
    dressAnew(*a);
    CHECK_FALSE(a->myHat);
    CHECK(a->myHair->mesh() != belowHat);
    CHECK(a->skinRender->material(0)->cover == Material::Cover::ice);
    a->isIced = false;
    dressAnew(*a);
    // Thawing has to lead back to the shared material that b still wears, not to a copy of it.
    CHECK(a->skinRender->material(0) == b->skinRender->material(0));
}

TEST_CASE("a hat hides cat ears, and dressing again doesn't add a second hat") {
    People people;
    const Ref<Character> one = people.add(3, {}), friendly = people.add(4, {});
    one->nekoMimi = 2;
    one->hp = friendly->hp = 100;
    // The ears stay attached below a hat and only their renderer is hidden, so myEar has to be set
    // even while they don't show.
    auto earsShow = [&] { return one->myEar->getBelow<Renderer>()->visible(); };
    dressAnew(*one);
    CHECK(earsShow());
    friendly->takeInHand(create("hats/WinterHat"));
    givePresent(*friendly, *one);
    CHECK(one->hatNo == people.main->hatNo("WinterHat"));
    // The first turn looks at the hat as the present left it, the second at the result of dressing
    // again.
    for (int time = 0; time < 2; time++) {
        CHECK_FALSE(earsShow());
        dressAnew(*one);
        // A frame passes before the hats are counted by name, so that one which was just replaced
        // has had time to go.
        people.frames(1);
        int hats = 0;
        for (Object& thing : one->playerHead->children()) hats += thing.name() == "WinterHat";
        CHECK(hats == 1);
    }
    one->hatNo = 0;
    dressAnew(*one);
    CHECK(earsShow());
}

TEST_CASE("every part of the hair is mirrored, and freezes and thaws with the person") {
    People people;
    Ref<Character> who = people.add(3, {});
    who->hairNo = 31, who->rev = true, who->isIced = true, who->cosNo = 5;
    dressAnew(*who);
    CHECK(who->skinRender->mesh() == people.main->humanoidMeshes[5]);
    CHECK(who->skinRender->material(0)->cover == Material::Cover::ice);
    for (const Ref<Renderer>& hair : {who->myHair, who->myHair2, who->myHair3}) {
        REQUIRE(hair);
        // Mirroring flips one axis, which makes the determinant negative: a scale of (-1, 1, 1)
        // gives -1.
        CHECK(glm::determinant(hair->object().matrix()) < 0);
        CHECK(hair->material()->cover == Material::Cover::ice);
    }
    who->isIced = false;
    people.main->costumeEyeChange(3, 0, 0);
    for (const Ref<Renderer>& hair : {who->myHair, who->myHair2, who->myHair3})
        CHECK(hair->material() == people.main->hairMaterials[0]);
}

TEST_CASE("ice covers everything a person wears, and thawing restores it") {
    People people;
    const Ref<Character> pupil = people.add(3, {}),
                         priestess = people.add(4, {.type = reimu, .body = "Velmora/Reimu_norag"});
    pupil->hatNo = 5;
    people.frames(2);
    pupil->AcceEquip(create("scarf"));
    for (const Ref<Character>& who : {pupil, priestess}) {
        // Remembers every renderer with its material before any ice, so that thawing can be
        // checked part by part, including the scarf and hat.
        std::vector<std::pair<Ref<Renderer>, MaterialRef>> worn;
        for (const Ref<Renderer>& part : who->modelObject->getAllBelow<Renderer>())
            worn.push_back({part, part->material()});
        REQUIRE(worn.size() >= 2);
        for (int time = 0; time < 2; time++) {
            who->isIced = true;
            wearDayClothes(*who);
            // Dressing a second time while frozen must not take the ice for the usual material, or
            // thawing would restore ice. The outer loop repeats the whole cycle for the same
            // reason.
            wearDayClothes(*who);
            for (const auto& [part, material] : worn) CHECK(part->material()->cover == Material::Cover::ice);
            who->isIced = false;
            wearDayClothes(*who);
            for (const auto& [part, material] : worn) CHECK(part->material() == material);
        }
    }
}

TEST_CASE("the autopilot changes clothes, and gives the player's outfit back when it ends") {
    struct Row {
        int model, cosNo;
        const char* body;
        int set, passes;  ///< number of the wardrobe item, and the body after the autopilot ends
    };
    for (const Row& row :
         {Row{4, 3, "Girl1_lolita_noRag", 0, 0}, {0, 5, "f02_h_noRag", 57, 4}, {0, 1, "f02_h_noRag", 0, 4}}) {
        People people;
        const Ref<Character> player = people.main->cc = people.add(
            2, {.model = row.model, .body = row.model ? "Velmora/Girl1_lolita_noRag" : "Velmora/f02_h_noRag"});
        player->cosNo = row.cosNo;
        people.frames(2);
        // Chosen twice, item 57 first splits the outfit into pieces and then takes the top off, so
        // the autopilot has a half-dressed player to give back.
        if (row.set) people.main->setLockItems(row.set), people.main->setLockItems(row.set);
        people.main->setLockItems(30);
        switchAutopilot(*player);
        // From here to the second switchAutopilot() all changes belong to the autopilot, and none
        // of them may remain on the player.
        player->setSchoolUniform();
        player->model = row.passes;
        player->cosNo = 4;
        people.main->costumeChangePlus(2);
        people.main->envSave();
        people.frames(2);
        // Makes sure that the body really was exchanged; otherwise the checks after the autopilot
        // would pass without anything having been restored.
        CHECK(player->modelObject->name() != row.body);
        // envSave() ran during the autopilot, yet the saved number has to be the player's own and
        // not the 4 set above.
        CHECK(people.main->env1.cosNo == row.cosNo);
        switchAutopilot(*player);
        people.frames(2);
        CHECK(player->model == row.model);
        CHECK(player->cosNo == row.cosNo);
        CHECK(player->modelObject->name() == row.body);
        CHECK(bool(player->pieces) == (row.set != 0));
        CHECK(player->cloth_separate == (row.set != 0));
        CHECK(player->modelObject->childNamed("apron"));
    }
}

TEST_CASE("the president and the treasurer wear an armband, and lose it with the office") {
    People people;
    const Ref<Character> who = people.add(3, {});
    people.frames(2);
    // Clubs with and without an armband take turns, so each band that is given must also be taken
    // away by the next call.
    for (int club : {int(treasurer), int(tennisClub), int(president), int(librarian)}) {
        belongTo(*who, club);
        CHECK(bool(who->armBand) == (club == treasurer || club == president));
    }
}

constexpr vec3 atSea(0, 0, -300);  ///< any outfit is allowed there

TEST_CASE("a delinquent swims in a swimsuit, not in her long skirt") {
    People people;
    Ref<Character> who = people.add(3, {});
    who->cosNo = 41;
    dressAnew(*who);
    CHECK(who->skinRender->mesh() == people.main->badGirlMesh);
    who->object().setPosition(atSea);
    // The first 3 is the person's slot, the second the outfit. The move to the sea comes first,
    // since the place decides whether swimwear is allowed.
    people.main->costumeEyeChange(3, 3, 0);
    CHECK(who->skinRender->mesh() == people.main->humanoidMeshes[3]);
}

TEST_CASE("a person whose body hasn't got the chosen outfit wears a uniform after a swim") {
    People people;
    constexpr int noneForSlim = 8;
    Ref<Character> player = people.add(2, {.model = build::slim, .body = "Velmora/f05_h_noRag"});
    // cosNo keeps this number through the whole test, so on the way back from the sea
    // dressForPlace() finds a choice that the slim body can't wear and has to fall back to the
    // summer uniform.
    player->cosNo = noneForSlim;
    dressAnew(*player);
    player->object().setPosition(atSea);
    changeInto(*player, girls::swimsuit);
    // Without this, the uniform at the end could simply be the one from before the swim.
    REQUIRE(isSwimwear(*player));
    player->object().setPosition(vec3(0));
    dressForPlace(*player);
    CHECK(player->skinRender->mesh() == people.main->humanoidMeshes2[girls::summerUniform]);
}

TEST_CASE("a person in a yukata keeps it on when pajamas are chosen") {
    People people;
    Ref<Character> who = people.add(3, {.model = 4, .body = "Velmora/Girl1_yukata_noRagNPC"});
    who->cosNo = 4;
    dressAnew(*who);
    const MaterialRef yukata = who->skinRender->material(3);
    for (int other : {6, 3, 0}) {
        // The change is refused without a fault: material 3, which carries the yukata, has to stay
        // the same object for each outfit tried.
        people.main->costumeEyeChange(3, other, 0);
        CHECK(who->skinRender->material(3) == yukata);
    }
    who->isIced = true;
    // Although outfit 6 is refused, the same call still has to put the ice on, and below to take
    // it off again.
    people.main->costumeEyeChange(3, 6, 0);
    CHECK(who->skinRender->material(3)->cover == Material::Cover::ice);
    who->isIced = false;
    people.main->costumeEyeChange(3, 6, 0);
    CHECK(who->skinRender->material(3) == yukata);
}

TEST_CASE("girls in a summer uniform change into pajamas and back") {
    People people;
    const std::pair<int, const char*> bodies[] = {{build::usualInDress, "Velmora/Girl1_summerSalor_noRagNPC"},
                                                  {build::slimInDress, "Velmora/Girl2_summerSalor_noRagNPC"}};
    for (const auto& [model, body] : bodies) {
        // The model number serves as the slot, too, which gives the two girls different places.
        const Ref<Character> who = people.add(model, {.model = model, .body = body});
        who->cosNo = dressesOf(model);
        dressAnew(*who);
        const MeshRef byDay = who->skinRender->mesh();
        who->object().setPosition(atSea);  // nobody watches, as at home
        changeIntoPajamas(*who);
        // Slim bodies have a table of meshes of their own, with the same outfit numbers as the
        // usual one.
        const auto& meshes = model == build::slimInDress ? people.main->humanoidMeshes2 : people.main->humanoidMeshes;
        CHECK(who->skinRender->mesh() == meshes[girls::pajamas]);
        wearDayClothes(*who);
        CHECK(who->skinRender->mesh() == byDay);
    }
}

TEST_CASE("unknown accessories in a save file are ignored") {
    People people;
    Ref<Character> player = people.add(2, {});
    // Only scarf and Choker name accessories. Velmora/npc is no accessory and must not appear on
    // the body, and no entry may cause a fault.
    people.main->env1.acceList = {"", "scarf", "../../../etc/passwd", "Velmora/npc", "Choker"};
    people.frames(2);
    int faults = faultCount();
    people.main->restoreAcce();
    // Restoring twice has to work as well as once, without a fault.
    people.main->restoreAcce();
    CHECK(faultCount() == faults);
    CHECK(player->playerNeck->childNamed("scarf"));
    CHECK(player->playerNeck->childNamed("Choker"));
    CHECK_FALSE(player->modelObject->findNamed("npc"));
    // An accessory that is worn is taken off, and its entry is emptied in place rather than the
    // list closing up. One that isn't worn, such as CatTail below, is put on and goes into entry 0
    // here.
    people.main->removeOrSetAcce("scarf");
    people.frames(1);
    CHECK(people.main->env1.acceList[1].empty());
    people.main->removeOrSetAcce("CatTail");
    CHECK(people.main->env1.acceList[0] == "CatTail");
}

TEST_CASE("a bought hat flattens the hair while it is worn") {
    People people;
    Ref<Character> player = people.add(2, {});
    people.frames(2);
    // Not every hair has its main part in myHair, so the second part is used when the first is
    // missing.
    const Ref<Renderer> hair = player->myHair ? player->myHair : player->myHair2;
    REQUIRE(hair);
    const MeshRef combed = hair->mesh();
    player->stow(create("hats/Hat"));
    fitHairToHat(*player);
    CHECK(hair->mesh() != combed);
    // A stowed item sits in holdItem2, so clearing that takes the hat off. fitHairToHat() then has
    // to return to the very mesh from before.
    player->holdItem2 = nullptr;
    fitHairToHat(*player);
    CHECK(hair->mesh() == combed);
}

TEST_CASE("a helmet hides the chosen hat while it is worn") {
    People people;
    Ref<Character> player = people.add(2, {});
    player->hatNo = 1;
    people.frames(2);
    people.main->delayedSetupHair();
    people.frames(2);
    REQUIRE(player->myHat);
    player->stow(create("Worker_Helm"));
    fitHairToHat(*player);
    // The chosen hat is only switched off, not destroyed, so the same object can come back once
    // the helmet is gone.
    CHECK_FALSE(player->myHat->isOn());
    player->holdItem2 = nullptr;
    fitHairToHat(*player);
    CHECK(player->myHat->isOn());
}

TEST_CASE("which uniform a person wears") {
    struct Row {
        int slot, sex, model, setting, club, outfit;
    };
    // The outfit follows from slot, setting and club together. For slot 31 with setting 6, club
    // 101 gives 46 and club 103 gives 34, while setting 8 turns the 46 into 39. A boy gets 0 with
    // 8 and also with the unknown setting 99.
    const Row rows[] = {{5, 0, 0, 0, 0, 19},    {3, 0, 0, 0, 0, 16},    {1, 0, 0, 0, 0, 14},  {6, 0, 0, 0, 0, 13},
                        {4, 0, 0, 0, 0, 10},    {7, 0, 0, 0, 0, 1},     {25, 0, 0, 0, 0, 19}, {31, 0, 1, 6, 101, 46},
                        {31, 0, 1, 6, 103, 34}, {31, 0, 1, 8, 101, 39}, {14, 1, 0, 8, 0, 0},  {14, 1, 0, 99, 0, 0}};
    People people;
    for (const Row& row : rows) {
        CAPTURE(row.slot);
        CAPTURE(row.setting);
        Ref<Character> who = people.add(row.slot, row.sex ? boy : People::Kind{.model = row.model});
        who->model = row.model, who->clubNo = row.club, who->cosNo = 3;
        people.frames(1);
        // Outfit 3 is swimwear, so the person starts without a uniform and the later change can be
        // seen.
        CHECK_FALSE(who->isUniform(row.slot));
        people.main->env1.uniform = people.main->env1.uniform2 = row.setting;
        people.main->setupAllUniform();
        CHECK(who->cosNo == 3);  // swimmers keep their swimwear
        // The forced version doesn't spare swimmers; it sets the uniform whatever is worn.
        people.main->setupAllUniformForce();
        CHECK(who->cosNo == row.outfit);
        CHECK(who->isUniform(row.slot));
        who->object().destroy();
    }
}

TEST_CASE("umbrellas open in the rain, and close under a roof") {
    People people;
    Ref<Character> who = people.add(3, {});
    people.frames(2);
    people.main->whether = 1;
    who->updateKasa();
    REQUIRE(who->kasa);
    ObjectRef roof = createObject("Roof");
    roof->add<Collider>()->setShape(Collider::Shape::box, {4, 0.2f, 4}, {0, 6, 0});
    // A frame passes between each change of the roof and the next look at the sky, so that the new
    // state of the scene is the one examined.
    people.frames(1);
    who->updateKasa();
    CHECK_FALSE(who->kasa);
    roof->destroy();
    people.frames(1);
    who->updateKasa();
    CHECK(who->kasa);
    who->wornNo = girls::swimsuit;  // swimwear at the beach, whatever the day's outfit is
    who->updateKasa();
    CHECK_FALSE(who->kasa);
    // Puts the day's outfit back on, which replaces the swimwear in wornNo, so the umbrella may
    // open again.
    people.main->costumeEyeChange(3, who->cosNo, 0);
    who->updateKasa();
    CHECK(who->kasa);
    for (const char* thing : {"cart", "bow", "Barricade"}) {  // these need the left hand, too
        // Opens the umbrella again after the last thing was deleted, so that each thing is tried
        // against an open one.
        who->updateKasa();
        CHECK(who->kasa);
        who->takeInHand(create(thing));
        who->updateKasa();
        CHECK_FALSE(who->kasa);
        who->itemDelete();
    }
    who->updateKasa();
    CHECK(who->kasa);
    people.main->whether = 0;
    who->updateKasa();
    CHECK_FALSE(who->kasa);
}

TEST_CASE("a new mood replaces the last one, pauses during sleep, and fades") {
    People people;
    Ref<Character> who = people.add(3, {});
    people.frames(2);
    const Face& face = who->modelObject->get<Figure>()->face;
    who->angrySakura();
    // Called straight after the angry mood, without a frame between: the tilt of the brows has to
    // be that of the sad one.
    who->sadSakura();
    people.frames(30);
    CHECK(face.browTilt > 0.4f);
    who->isSleep = true;
    people.frames(60);
    CHECK(face.open == 0);
    who->isSleep = false;
    // The 60 frames asleep don't count towards the mood's end, so it shows again on waking. Awake,
    // the 150 frames that follow are enough for it to fade completely.
    people.frames(30);
    CHECK(face.browTilt > 0.4f);
    people.frames(150);
    CHECK(who->sakuraSmile == 0);
    CHECK(face.browTilt == 0);
    CHECK(face.open == 1);
}

TEST_CASE("a person's size sets their height and speed") {
    People people;
    Ref<Character> who = people.add(3, boy);
    people.frames(2);
    people.main->setTitan(3, 7);
    // 1190 is 7 times 170, the height that belongs to size 1.
    CHECK(people.main->GetSincho(3) == doctest::Approx(1190));
    CHECK(who->object().size().x == doctest::Approx(7));
    people.main->setSincho(3);
    CHECK(who->playerHead->localSize().x == doctest::Approx(1));
    who->type = classTeacher;
    people.main->setSincho(3);
    CHECK(who->playerHead->localSize().x < 0.9f);  // adults have smaller heads
    who->type = student;
    // Without a size, setTitan() goes up to the next step: 0.3 becomes 1, 4 becomes 7, and 7 is
    // the end and stays.
    const float steps[][2] = {{0.3f, 1}, {1, 2}, {2, 3}, {3, 4}, {4, 7}, {7, 7}};
    for (auto [from, to] : steps) {
        people.main->setTitan(3, from);
        people.main->setTitan(3);
        CHECK(who->titan == to);
    }
    // Speed grows more slowly than size: a person of size 4 moves at 3, one of size 7 at 4.
    const float speeds[][2] = {{1, 1}, {0.3f, 0.5f}, {0.5f, 1}, {1.5f, 1.2f}, {2, 1.5f}, {3, 2}, {4, 3}, {7, 4}};
    for (auto [size, speed] : speeds) {
        who->titan = size;
        CHECK(people.main->titanSpeed(3) == speed);
    }
    // Nobody has slot 99, and the answer has to be the usual speed.
    CHECK(people.main->titanSpeed(99) == 1);
}

TEST_CASE("an adult player keeps make-up and dress colour when choosing other glasses") {
    People people;
    Ref<Character> player = people.main->cc = people.add(2, {.model = 2, .body = "Velmora/Naoko_noRag"});
    people.frames(2);
    dressAnew(*player);
    const auto skin = [&] { return player->skinRender->material(0); };
    const auto dressed = [&] { return player->modelClothes->material(); };
    const MaterialRef usualSkin = skin(), usualDress = dressed();
    // Items 23 and 45 are switches: choosing them changes skin and dress, and choosing them again
    // at the end must bring back the materials from the start.
    for (int item : {23, 45}) people.main->setLockItems(item);
    const MaterialRef pale = skin(), green = dressed();
    CHECK((pale != usualSkin && green != usualDress));
    player->megane = 2;
    dressAnew(*player);
    CHECK((skin() == pale && dressed() == green));
    for (int item : {23, 45}) people.main->setLockItems(item);
    CHECK((skin() == usualSkin && dressed() == usualDress));
}

TEST_CASE("the wardrobe switches pieces of an outfit one by one, and allows only one ribbon") {
    People people;
    Ref<Character> player = people.main->cc = people.add(2, {});
    people.frames(2);
    auto choose = [&](int item) { people.main->setLockItems(item); };
    MeshRef outfit = player->skinRender->mesh();
    // An empty result can mean that there are no pieces or that all are hidden. The loop below
    // therefore also checks that the whole mesh is worn exactly when there are no pieces.
    auto shown = [&] {
        std::string pieces;
        if (player->pieces)
            for (Object& piece : player->pieces->children())
                if (piece.get<Renderer>()->visible()) pieces += piece.name().text() + " ";
        return pieces;
    };
    for (const char* step : {"top bottom shoes ", "bottom shoes ", "bottom ", "", "top bottom shoes "}) {
        choose(57);
        CHECK(shown() == step);
        CHECK((player->skinRender->mesh() == outfit) == !player->pieces);
    }
    choose(27);  // the last choice is the one that shows
    CHECK(!player->pieces);
    choose(57);
    people.main->costumeEyeChange(2, 7, 0);  // at the sea
    REQUIRE(player->pieces);
    CHECK(!player->pieces->isOn());
    people.main->costumeEyeChange(2, player->cosNo, 0);  // and back
    CHECK(player->pieces->isOn());
    // Now the day's outfit itself changes, so the pieces are dropped for good. At sea above, cosNo
    // stayed the same and they were only hidden for the time being.
    player->cosNo = 7;  // at a locker, or in a shop
    people.main->costumeEyeChange(2, 7, 0);
    CHECK(!player->pieces);
    // Each ribbon replaces the one before, so only the one of item 51 may be left.
    for (int ribbon : {31, 34, 51}) choose(ribbon);
    people.frames(1);
    CHECK(player->playerHead->childNamed("bigRibbon"));
    CHECK_FALSE(player->playerHead->childNamed("ribbon 3"));
    // Choosing the same ribbon again takes it off, and the list of accessories is then like that
    // of fresh settings.
    choose(51);
    people.frames(1);
    CHECK(people.main->env1.acceList == EnvData().acceList);
    choose(90);
    CHECK(player->hairNo == 56);
    // None of these choices may touch the hair set by item 90.
    for (int none : {3, 15, 104, 23}) choose(none);
    CHECK(player->hairNo == 56);
    const int before = player->cosNo;
    // From here the player is a boy, for whom the following items must do nothing.
    player->sex = 1;
    for (int forGirls : {27, 52, 92, 93, 94}) choose(forGirls);
    CHECK(player->cosNo == before);
}

TEST_CASE("every use of a clothes ticket changes the outfit") {
    People people;
    const People::Kind inSailorDress{.model = build::usualInDress, .body = "Velmora/Girl1_summerSalor_noRagNPC"};
    for (const People::Kind& kind : {People::Kind{}, boy, inSailorDress}) {
        const Ref<Character> who = people.add(3, kind);
        who->cosNo = dressesOf(kind.model);
        people.frames(1);
        int before = who->cosNo;
        for (int times = 0; times < 2; times++) {
            who->holdItem = create("ClothTicket");
            who->holdItem->get<Ticket>()->no = 7;
            useClothTicket(*who);
            // Compares the new outfit with the last one and stores it in the same step, so the
            // second ticket, with the same number, has to change the clothes once more.
            CHECK(who->cosNo != std::exchange(before, who->cosNo));
            // The outfit has to be on a body that can change outfits, or the next ticket could do
            // nothing.
            CHECK(takesOutfits(who->model));
        }
        who->object().destroy();
    }
}
