// Zones tell people where they are, and open doors for them.
#include <doctest/doctest.h>

#include "character/people.h"
#include "character/steps.h"
#include "combat/bodies.h"
#include "core/first_day.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "items/kinds.h"
#include "ui/buttons.h"
#include "world/doors.h"
#include "world/markers.h"
#include "world/props.h"

namespace {
struct Ground : People {
    ObjectRef zone(const char* name, vec3 at = vec3(0)) {
        ObjectRef place = createObject(name);
        place->setPosition(at);
        place->setLayer(Layer::zone);
        Ref<Collider> room = place->add<Collider>();
        room->setShape(Collider::Shape::box, {4, 4, 4});
        room->setTrigger(true);
        return place;
    }
    /// Adds a person of this kind, who stands still and has entered the zones there.
    Ref<Character> comes(int slot, const Kind& kind, vec3 at) {
        Ref<Character> who = add(slot, kind, at);
        who->freeze = true;
        frames(10);
        return who;
    }
    void moves(Ref<Character> who, vec3 to) {
        who->object().setPosition(to);
        frames(10);
    }
};
constexpr vec3 away{50, 0, 50};
}  // namespace

TEST_CASE_FIXTURE(Ground, "people wear their own clothes again after leaving the beach or the baths") {
    Ref<Character> pupil = comes(5, {}, away);
    for (const char* name : {"beach", "onsen"}) {
        ObjectRef zone = this->zone(name);
        main->costumeEyeChange(5, pupil->cosNo, 0);
        const MeshRef own = pupil->skinRender->mesh();
        moves(pupil, {0, 0, 0});
        main->costumeEyeChange(5, 3, 0);
        REQUIRE(pupil->skinRender->mesh() != own);
        moves(pupil, away);
        CHECK_MESSAGE(pupil->skinRender->mesh() == own, name);
        zone->destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Ground, "officers put their rifles away at the baths, and leave in their own clothes") {
    zone("onsen2");
    auto cloth = [](const Character& who) { return who.skinRender->material(1); };
    for (int slot : {Character::playerNo, 45}) {
        CAPTURE(slot);
        Ref<Character> who = comes(slot, {.type = sakura, .model = 3, .body = "Velmora/Sakura_noRagNPC"}, away);
        main->costumeEyeChange(slot, 0, 0);
        const MaterialRef own = cloth(*who);
        if (who->holdItem) who->itemDelete();
        const ObjectRef rifle = create("M4a1");
        who->takeInHand(rifle);
        moves(who, {0, 0, 0});
        CHECK(!who->holdItem);
        CHECK(who->holdItem2 == rifle);
        if (slot == Character::playerNo) CHECK(cloth(*who) != own);
        moves(who, away);
        CHECK(cloth(*who) == own);
    }
}

TEST_CASE_FIXTURE(Ground, "a person counts as being in a place only while they are in its zone") {
    struct {
        const char* zone;
        bool Character::* flag;
        bool zombiesToo;
    } places[] = {{"beach", &Character::inBeach, true},
                  {"onsen", &Character::inOnsen, true},
                  {"tennisCourt", &Character::inTennisCourt, true},
                  {"MensToiletArea", &Character::inMensToilet, false},
                  {"DressingArea", &Character::inDressingArea, false},
                  {"BasementArea", &Character::inBasement, false}};
    Ref<Character> pupil = comes(5, {}, away), undead = comes(6, {.type = zombie}, away);
    for (const auto& place : places) {
        CAPTURE(place.zone);
        ObjectRef zone = this->zone(place.zone);
        moves(pupil, {0, 0, 0});
        moves(undead, {1, 0, 0});
        CHECK((*pupil).*place.flag);
        CHECK((*undead).*place.flag == place.zombiesToo);
        moves(pupil, away);
        CHECK(!((*pupil).*place.flag));
        moves(undead, away);
        zone->destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Ground, "the player is turned back at a room they may not enter, without bouncing between two") {
    Ref<Character> player = comes(Character::playerNo, {}, away);
    for (float middle : {0.f, 4.f}) zone("room", {0, 0, middle})->setTag(player->sex ? "girls" : "boys");
    constexpr float between = 1.9f;
    moves(player, {0, 0, between});
    CHECK(player->object().position().z == doctest::Approx(between));
    moves(player, away);
    moves(player, {0, 0, -between});
    CHECK(player->object().position().z < -2);
}

TEST_CASE_FIXTURE(Ground, "a girl reports a boy in the girls' changing room, but not in the boys' own") {
    const ObjectRef room = zone("DressingArea");
    Ref<Character> girl = comes(5, {}, {0, 0, 0}), other = comes(6, boy, {0, 0, 1.5f});
    girl->getAllDist();
    for (const char* whose : {"boys", "girls"}) {
        CAPTURE(whose);
        room->setTag(whose);
        guardPrivacy(*girl);
        CHECK((girl->murderNo == other->no) == (std::string(whose) == "girls"));
    }
}

TEST_CASE_FIXTURE(Ground, "a person swims only in the deep part of the pool") {
    zone("poolInTrigger");
    zone("swimCollider", {3, 0, 0});
    Ref<Character> pupil = comes(5, {}, {3.5f, 0, 0});
    CHECK(pupil->inPool);
    CHECK(pupil->inWater);
    CHECK(pupil->isSwim);
    moves(pupil, {0, 0, 0});
    CHECK(pupil->inPool);
    CHECK(!pupil->isSwim);
    moves(pupil, away);
    CHECK(!pupil->inPool);
}

TEST_CASE_FIXTURE(Ground, "doors open for people, and close after the last person has left") {
    auto door = [&](vec3 at, std::initializer_list<const char*> leaves) {
        ObjectRef frame = zone("door", at);
        for (const char* leaf : leaves) createObject(leaf, frame);
        return frame;
    };
    ObjectRef sliding = door({0, 0, 0}, {"doorL", "doorR"}), swinging = door({20, 0, 0}, {"door"});
    sliding->add<DoorOpen>();
    swinging->add<DoorOpen2>();
    auto gap = [&] { return sliding->childNamed("doorL")->localPosition().x; };
    auto angle = [&] { return swinging->childNamed("door")->localAngles().y; };

    Ref<Character> one = comes(5, {}, {0, 0, 0}), other = comes(6, {}, {1, 0, 0});
    frames(60);
    CHECK(gap() == doctest::Approx(0.8).epsilon(0.05));
    moves(one, {20, 0, 0});
    frames(60);
    CHECK(gap() > 0.7f);  // somebody else is still in the doorway
    CHECK(angle() > 60);
    moves(other, away);
    frames(120);
    CHECK(gap() == 0);
    moves(one, away);
    CHECK(angle() > 60);
    frames(190);
    CHECK(angle() > 5);  // the door closes slowly
    frames(70);
    CHECK(angle() == 0);
}

TEST_CASE_FIXTURE(Ground, "small objects are hidden from far away and from the floor below") {
    createObject("Camera");
    ObjectRef vase = createObject("vase");
    ObjectRef mesh = createObject("mesh", vase);
    Ref<LODdynamic> clutter = vase->add<LODdynamic>();
    frames(1);
    CHECK(!mesh->isOn());
    struct {
        vec3 vase;
        bool shown;
    } cases[] = {{{30, 0, 0}, true}, {{30, 5, 0}, false}, {{6, 5, 0}, true}, {{50, 0, 0}, true}, {{51, 0, 0}, false}};
    for (const auto& c : cases) {
        CAPTURE(c.vase.x);
        vase->setPosition(c.vase);
        clutter->timer = 0;
        frames(1);
        CHECK(mesh->isOn() == c.shown);
    }
    main->LODonoff = false;
    frames(1);
    CHECK(mesh->isOn());
}

TEST_CASE_FIXTURE(Ground, "fallen flowers stand up again, and a lit firework rocket goes off once") {
    Ref<Character> player = comes(2, {}, away);
    ObjectRef held = create("flowers/flower"), lies = create("flowers/flower2");
    player->holdItem = held;
    for (const ObjectRef& bunch : {held, lies}) {
        bunch->get<Body>()->setKinematic(true);
        bunch->setRotation(euler(80, 40, 0));
    }
    frames(100);
    CHECK(held->up().y < 0.5f);
    CHECK(lies->up().y == doctest::Approx(1));
    CHECK(lies->angles().y == doctest::Approx(40).epsilon(0.01));

    ObjectRef rocket = create("FireWorks");
    Ref<FireWorks> fuse = rocket->get<FireWorks>();
    fuse->type = 1;
    fuse->timer = 0.2f;
    frames(10);
    CHECK(routines::alive() == 0);
    player->holdItem = rocket;
    frames(10);
    CHECK(routines::alive() == 1);
    CHECK_FALSE(player->holdItem);
    frames(600);
    CHECK(routines::alive() == 0);
}

TEST_CASE("leaving a sports court by the menu takes away its racket, bat and batting pose") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    Character& player = *person(Character::playerNo);
    auto go = [&](const char* zone) {
        main.warp(player, find("/area/" + std::string(zone))->position() - vec3(0, 0.8f, 0));
        day.frames(30);
    };
    auto leave = [&] {
        main.onButtonClick(int(UiPanel::Move), 27);
        day.frames(30);
    };
    player.stow(create("Sword"));
    day.frames(2);
    go("tennisCourt");
    CHECK(isCalled(player.holdItem, {"Racket"}));
    CHECK(player.isItemHave == itemCode("Racket"));
    leave();
    CHECK(isCalled(player.holdItem, {"Sword"}));
    CHECK(player.isItemHave == itemCode("Sword", 100));
    CHECK(player.isItemHave2 == -1);

    player.ItemDrop();
    const ObjectRef helmet = create("Worker_Helm");
    player.stow(helmet);
    go("tennisCourt");
    CHECK(isCalled(player.holdItem, {"Racket"}));
    leave();
    CHECK(!player.holdItem);
    CHECK(player.holdItem2 == helmet);

    Main::Auto = true;  // the autopilot only crosses the court, until the player takes over
    go("tennisCourt");
    CHECK(!player.holdItem);
    Main::Auto = false;
    day.frames(2);
    CHECK(isCalled(player.holdItem, {"Racket"}));
    leave();

    carry(player, *person(5));
    player.object().setPosition(find("/area/tennisCourt")->position() - vec3(0, 1.4f, 0));
    day.frames(30);
    CHECK(!player.holdItem);
    letGo(player);
    day.frames(2);
    CHECK(isCalled(player.holdItem, {"Racket"}));
    leave();

    player.takeInHand(create("Bat"));
    go("inBatterBox");
    CHECK(main.inBatterBox);
    CHECK(main.bat0->parent() == player.object());
    const ObjectRef bat = player.holdItem;
    player.ItemDrop();
    day.frames(2);
    CHECK(player.anim->value("Hitter") == 0);
    player.takeInHand(bat);
    day.frames(2);
    CHECK(main.inBatterBox);
    leave();
    CHECK(!main.inBatterBox);
    CHECK(!main.bat0->parent());
    CHECK(player.anim->value("Hitter") == 0);
}
