// What the buttons do: the player stands on a wide floor and presses what the screen offers.
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/first_day.h"
#include "core/lessons.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "engine/ui/widget.h"
#include "items/holding.h"
#include "npc/requests.h"
#include "player/players_floor.h"
#include "social/conversations.h"
#include "town/errands.h"
#include "town/furniture.h"
#include "town/goods.h"
#include "ui/buttons.h"
#include "ui/dialog.h"
#include "world/doors.h"
#include "world/rides/rides.h"
#include "world/seats.h"
#include "world/swings.h"

namespace {
struct Hands : PlayersFloor {
    Hands() {
        main->kagu.assign(100, nullptr);
        player->money = 1000;
        for (Ref<Text>* line : {&player->ActionText1, &player->ActionText2, &player->ActionStatic})
            *line = createObject("line")->add<Text>();
        pass(0.1f);
    }
    bool offers(std::string_view words) {
        return (player->preAction1 + player->preAction2).find(words) != std::string::npos;
    }
    bool helps(std::string_view words) { return player->preActionStatic.find(words) != std::string::npos; }
    /// Puts a person there who stays.
    Character& stand(int number, vec3 where) {
        const ObjectRef root = create("Velmora/npc", where);
        create("Velmora/f02_h_noRagNPC", root);
        Main::chcc.push_back(root->get<Character>());
        Character& who = *person(number);
        who.no = number;
        who.height = 1;
        who.wait = true;
        return who;
    }
    /// Puts a thing on the floor within reach.
    ObjectRef lay(const char* model) {
        ObjectRef thing = create(model, player->object().position() + player->object().forward() * 0.5f);
        pass(0.8f);
        return thing;
    }
};
}  // namespace

TEST_CASE_FIXTURE(Hands, "a button does only what the screen says") {
    CHECK(helps("(B)"));
    const ObjectRef apple = lay("foods/apple");
    player->tempItem = apple;  // another activity uses the apple
    pass(0.2f);
    CHECK(!offers("(A)Pick up"));
    player->tempItem = nullptr;
    pass(0.2f);
    REQUIRE(offers("(A)Pick up"));
    CHECK(!helps("(B)"));
    press("b");
    CHECK(!player->isCrouch);
    press("a");
    pass(0.8f);
    REQUIRE(player->holdItem == apple);

    press("a");
    REQUIRE(offers("(A)Eat"));
    press("b");
    CHECK(player->holdItem == apple);
    CHECK(!player->itemWindow);
    CHECK(!player->isCrouch);

    press("a");
    destroy(apple);  // as if somebody had stolen it
    pass(0.1f);
    CHECK(!player->itemWindow);
    press("b");
    CHECK(player->isCrouch);
}

TEST_CASE_FIXTURE(Hands, "the player lies down beside a lying person, not on top of them") {
    Character& other = stand(3, {0, 0, -1.2f});
    pass(0.2f);
    other.object().setRotation(yaw(90));
    takePose(other, Pose::lie);
    pass(0.5f);
    for (bool beside : {false, true}) {
        CAPTURE(beside);
        player->object().setPose({0, 0, 0}, yaw(beside ? 90 : 0));
        bool crouched = false, lay = false;
        for (int i = 0; i < 6; i++) {
            press("b");
            pass(0.3f);
            crouched |= player->isCrouch;
            lay |= player->isSleep || player->anim->playing("Sleep2");
        }
        CHECK(crouched);
        CHECK(lay == beside);
    }
}

TEST_CASE_FIXTURE(Hands, "a player who lies down beside a wall doesn't reach into it") {
    constexpr float wall = 0.4f;
    block({0, 1, wall + 0.1f}, {20, 2, 0.2f});
    for (const float turn : {0.f, 180.f}) {
        CAPTURE(turn);
        player->object().setPose(vec3(0), yaw(turn));
        for (int presses = 0; presses < 5 && !player->isSleep; presses++) press("b"), pass(0.3f);
        REQUIRE(player->isSleep);
        pass(1);
        for (const Bone end : {Bone::head, Bone::leftFoot, Bone::rightFoot})
            CHECK(player->anim->bone(end)->position().z < wall - 0.1f);
        press("b");
    }
}

TEST_CASE_FIXTURE(Hands, "a crouching player stands up with one press, whatever is near") {
    auto standsUp = [&](const char* offered) {
        CAPTURE(offered);
        REQUIRE(player->isCrouch);
        REQUIRE(offers(offered));
        REQUIRE(helps("(B)"));
        press("b");
        pass(0.2f);
        CHECK(!player->isCrouch);
        CHECK(player->sitType == 0);
    };
    press("b");
    const ObjectRef apple = lay("foods/apple");
    standsUp("(A)Pick up");
    destroy(apple);
    pass(0.1f);
    press("b");
    stand(3, {0, 0, 0.8f});
    pass(0.3f);
    standsUp("(A)Talk");
    CHECK(offers("(B)Follow me"));
    player->isSitdown = true;  // waiting to be served
    pass(0.3f);
    CHECK(!offers("(B)Follow me"));
    CHECK(helps("(B)"));
    press("b");
    pass(0.1f);
    CHECK(!player->isSitdown);
    CHECK(person(3)->state != st::FollowMe);
    person(3)->object().setPosition({0, 0, 50});
    pass(1.5f);
    press("b");
    player->takeInHand(create("foods/apple"));
    create("kagu/kaguChair1", player->object().position() + player->object().forward() * 0.6f);
    pass(0.3f);
    standsUp("(A)Sit down");
    CHECK(offers("(B)Eat"));
}

TEST_CASE_FIXTURE(Hands, "asking a person to follow twice doesn't make the player crouch") {
    const Character& other = stand(3, {0, 0, 0.8f});
    pass(0.3f);
    REQUIRE(offers("(B)Follow me"));
    press("b");
    pass(0.1f);
    REQUIRE(other.state == st::FollowMe);
    REQUIRE(helps("(B)"));
    press("b");
    CHECK(!player->isCrouch);
    pass(1);
    press("b");
    CHECK(player->isCrouch);
}

TEST_CASE_FIXTURE(Hands, "a person who is still answering the player can be asked to follow") {
    const Character& other = stand(3, {0, 0, 0.8f});
    pass(0.3f);
    REQUIRE(startTalk(*player, *person(3)));
    pass(0.1f);
    CHECK(!offers("(B)Follow me"));
    leaveTalk(*player);
    pass(0.1f);
    REQUIRE(other.isCommunicate);
    CHECK(offers("(B)Follow me"));
    CHECK(!offers("(A)Talk"));
    press("b");
    pass(0.1f);
    CHECK(!player->isCrouch);
    CHECK(other.state == st::FollowMe);
    CHECK(!other.isCommunicate);
}

TEST_CASE_FIXTURE(Hands, "a sleeping player can get up, but not attack or fly") {
    player->takeInHand(create("katana"));
    pass(0.1f);
    REQUIRE(helps("(X)"));
    REQUIRE(helps("(R)"));
    takePose(*player, Pose::sleep);
    lay("foods/apple");
    CHECK(!helps("(X)"));
    CHECK(!helps("(R)"));
    press("x");
    press("right shoulder");
    CHECK(player->isSleep);
    press("b");
    CHECK(!player->isSleep);
}

TEST_CASE_FIXTURE(Hands, "a player who drags a person can't fly") {
    Character& other = stand(3, {0, 0, -1.2f});
    pass(0.2f);
    drag(*player, other);
    pass(0.3f);
    REQUIRE(hasBurden(*player));
    input::sendPad("right shoulder", true);
    pass(1);
    CHECK(!player->isJump);
    letGo(*player);
    pass(1);
    CHECK(player->isJump);
    input::sendPad("right shoulder", false);
}

TEST_CASE_FIXTURE(Hands, "a player who washes on a stool doesn't float above it") {
    const float floor = player->object().position().y;
    const ObjectRef stool = createObject("bathChair");
    const Ref<Collider> wood = stool->add<Collider>();
    wood->centre = {0, 0.15f, 0};
    wood->setShape(Collider::Shape::box, {0.4f, 0.3f, 0.3f});
    stool->setPosition(player->object().position() + player->object().forward());
    player->seat = takeSeat(*player, stool);
    REQUIRE(player->seat);
    settle(*player, *stool);
    pass(1);
    CHECK(player->object().position().y < floor + 0.05f);
}

TEST_CASE_FIXTURE(Hands, "a player who drags a person can put them down beside a seat") {
    Character& other = stand(3, {0, 0, -1.2f});
    create("kagu/kaguChair1", player->object().position() + player->object().forward() * 0.6f);
    pass(0.2f);
    drag(*player, other);
    pass(0.3f);
    REQUIRE(hasBurden(*player));
    REQUIRE(offers("(A)Sit down"));
    press("b");
    CHECK(!hasBurden(*player));
    CHECK(!player->isSitdown);
}

TEST_CASE_FIXTURE(Hands, "a player who holds a tray can't pick up anything else") {
    lay("foods/apple");
    REQUIRE(offers("(A)Pick up"));
    player->takeInHand(create("fastFood/tray"));
    pass(0.2f);
    CHECK(!offers("(A)Pick up"));
}

TEST_CASE_FIXTURE(Hands, "a thing put down in front of a vending machine doesn't stop the player from buying a drink") {
    player->drink = createObject("machine");
    player->drink->setPosition(player->object().position() + player->object().forward());
    player->takeInHand(create("Bat"));
    pass(0.5f);
    player->ItemDrop();
    pass(1);
    CHECK(!offers("(A)Pick up"));
    const int money = player->money;
    press("a");
    CHECK(player->money < money);
    player->money = 0;
    pass(0.2f);
    CHECK(offers("(A)Pick up"));
    player->drink->setPosition({50, 0, 50});
    pass(0.2f);
    CHECK(offers("(A)Pick up"));
}

TEST_CASE_FIXTURE(Hands, "a thing put down on furniture can be picked up again") {
    create("kagu/kagu7", player->object().position() + player->object().forward() * 0.8f + vec3(0, 0.47f, 0));
    player->takeInHand(create("Worker_Helm"));
    pass(0.5f);
    player->ItemDrop();
    pass(1);
    CHECK(offers("(A)Pick up"));
}

TEST_CASE_FIXTURE(Hands, "drinks can't be bought through a wall") {
    player->drink = createObject("machine");
    player->drink->setPosition(player->object().position() + player->object().forward());
    pass(0.2f);
    CHECK(offers("($1.20)"));
    block(player->object().position() + player->object().forward() * 0.5f + vec3(0, 1, 0), {4, 2, 0.1f});
    pass(0.2f);
    CHECK(!offers("($1.20)"));
}

TEST_CASE_FIXTURE(Hands, "a thing that the player leaves among goods can be picked up, and needn't be bought") {
    const vec3 at = player->object().position(), ahead = player->object().forward();
    const ObjectRef good = lay("ClothTicket");
    good->rename("item");
    good->add<buy>()->price = 100;
    pass(0.5f);
    REQUIRE(offers("$1"));
    const ObjectRef left = create("ClothTicket", at + ahead * 0.7f);
    pass(0.8f);
    CHECK(offers("(A)Pick up"));

    destroy(left);
    good->get<buy>()->itemName = "ClothTicket";
    player->takeInHand(create("ClothTicket"));
    pass(0.5f);
    player->ItemDrop();  // put down, so that it isn't used up as payment
    pass(1);
    CHECK(offers("(A)Pick up"));

    player->itemDelete();
    player->takeInHand(create("syringe"));
    good->setPosition(at + ahead * 0.5f + vec3(0, 1, 0));
    create("medicine", at + player->object().right() * 0.2f + ahead * 0.1f);
    pass(0.5f);
    CHECK(offers("(A)Suck"));
}

TEST_CASE_FIXTURE(Hands, "the player's hand stays empty if the thing disappears or somebody else takes it first") {
    ObjectRef apple = lay("foods/apple");
    press("a");
    destroy(apple);
    pass(1);
    CHECK(!player->holdItem);

    apple = lay("foods/apple");
    ObjectRef other = create("Velmora/npc", {5, 0, 5});
    create("Velmora/f02_h_noRagNPC", other);
    Main::chcc.push_back(other->get<Character>());
    person(3)->no = 3;
    pass(0.1f);
    press("a");
    person(3)->takeInHand(apple);
    pass(1);
    CHECK(!player->holdItem);
    CHECK(person(3)->holdItem == apple);
}

TEST_CASE_FIXTURE(Hands,
                  "a person at the player's side doesn't take the buttons from the held thing or the person in front") {
    player->takeInHand(create("foods/apple"));
    const vec3 at = player->object().position(), ahead = player->object().forward(), aside = player->object().right();
    stand(3, at + aside * 0.6f);
    pass(0.5f);
    CHECK(offers("(A)Eat"));
    stand(4, at + ahead * 0.9f);
    pass(0.3f);  // until the person has stopped, instead of just passing by
    CHECK(offers("(A)Eat"));
    pass(1.4f);
    CHECK(offers("#5"));
    const auto turn = [&](vec3 body, vec3 view) {
        player->object().setRotation(lookRotation(body, player->object().rotation()));
        camera->setRotation(lookRotation(view, camera->rotation()));
        pass(0.8f);
    };
    turn(aside, aside);
    CHECK(offers("#4"));
    turn(aside, ahead);  // the person in the middle of the picture counts
    CHECK(offers("#5"));
    turn(aside, -ahead);
    CHECK(offers("#4"));
    for (int number : {3, 4}) {  // friends in front don't hide the others either
        person(number)->state = st::FollowMe;
        person(number)->goalNo = player->no;
    }
    turn(ahead, ahead);
    CHECK(offers("#5"));
    player->itemDelete();
    player->ordered.clerk = 3;  // the clerk who takes the player's order
    pass(0.3f);
    CHECK(offers("#4"));
}

TEST_CASE_FIXTURE(Hands, "a person who comes when called can be talked to from where they stop") {
    Character& who = stand(3, player->object().position() + player->object().forward() * 1.7f);
    pass(0.8f);
    CHECK(!offers("(A)Talk"));
    who.state = st::Call;
    who.reportNo = player->no;
    pass(0.8f);
    CHECK(offers("(A)Talk"));
}

TEST_CASE_FIXTURE(Hands, "on stairs, Talk is offered only if the person would answer there") {
    const vec3 before = player->object().position() + player->object().forward() * 0.7f;
    Character& who = stand(3, before);
    who.isGoal = false;
    who.state = st::idle, who.power = 100;
    for (const float higher : {0.f, 0.2f, 0.4f, -0.4f}) {
        CAPTURE(higher);
        for (int frame = 0; frame < 60; frame++) {
            who.object().setPosition(before + vec3(0, higher, 0));
            pass(0.02f);
        }
        CHECK(offers("#4"));
        CHECK(offers("(A)Talk") == Talkable2(who, *player));
        CHECK(offers("(A)Talk") == (std::abs(higher) < 0.25f));
    }
}

TEST_CASE_FIXTURE(Hands, "of two people in the same direction, the buttons are for the nearer person") {
    const vec3 at = player->object().position(), ahead = player->object().forward(), aside = player->object().right();
    stand(3, at + aside * 0.5f);
    stand(4, at + aside * 0.9f + ahead * 0.25f);
    player->object().setRotation(lookRotation(aside, player->object().rotation()));
    camera->setRotation(lookRotation(aside + ahead, camera->rotation()));
    pass(1.5f);
    CHECK(offers("#4"));
}

TEST_CASE_FIXTURE(Hands, "a person in a toilet cabin can't be talked to") {
    const ObjectRef cabin = createObject("cabin");
    cabin->setPosition(player->object().position() + player->object().forward() * 0.8f);
    Character& who = stand(3, cabin->position());
    pass(0.8f);
    CHECK(offers("(A)Talk"));
    who.urine = 85;
    who.start(useCabin(who, cabin));
    pass(2.5f);
    CHECK(!offers("#4"));
}

TEST_CASE_FIXTURE(Hands, "the buttons are for what the player faces, a person or a thing") {
    const vec3 at = player->object().position(), ahead = player->object().forward(), aside = player->object().right();
    const ObjectRef apple = create("foods/apple", at + ahead * 0.4f + aside * 0.4f);
    stand(3, at + ahead * 0.8f);
    pass(0.8f);
    CHECK(offers("(A)Talk"));
    player->object().setRotation(lookRotation(apple->position() - at, player->object().rotation()));
    pass(0.8f);
    CHECK(offers("(A)Pick up"));
}

TEST_CASE_FIXTURE(Hands, "a person who chases, flees or attends to a body can't be talked to") {
    Character& other = stand(3, player->object().position() + player->object().forward() * 0.7f);
    player->stow(create("Bat"));
    pass(0.5f);
    CHECK(offers("(A)Talk"));
    CHECK_FALSE(offers("(A)Take in hand"));
    other.state = st::FollowMe;
    other.goalNo = player->no;
    pass(0.3f);
    CHECK(offers("(A)Talk"));
    CHECK_FALSE(offers("(A)Take in hand"));
    for (int state : {st::gotoCapture, st::escape, st::gotoAccident}) {
        other.state = state;
        pass(0.3f);
        CHECK_FALSE(offers("(A)Talk"));
        CHECK(offers("(A)Take in hand"));
    }
    other.isCrouch = true;
    other.pose("Crouch", true);
    pass(1.5f);
    CHECK_FALSE(offers("(A)Piggyback"));
    other.state = st::idle;
    pass(1.5f);
    CHECK(offers("(A)Piggyback"));
}

TEST_CASE_FIXTURE(Hands, "people who come or go don't change what a button does while it is pressed") {
    const vec3 at = player->object().position();
    stand(3, at + player->object().right() * 0.6f);
    pass(1.5f);
    REQUIRE(offers("#4"));
    stand(4, at + player->object().forward() * 0.9f);
    pass(0.6f);
    CHECK(offers("#4"));
    pass(0.8f);
    CHECK(offers("#5"));
    pass(0.5f);
    input::sendPad("b", true);
    pass(0.05f);
    for (int number : {3, 4}) person(number)->object().setPosition({0, 0, 50});
    pass(1.1f);  // for a second the player can still call after people who leave
    CHECK(helps("(B)"));
    input::sendPad("b", false);
    pass(0.1f);
    CHECK(!player->isCrouch);
    pass(0.5f);
    press("b");
    CHECK(player->isCrouch);
}

TEST_CASE_FIXTURE(Hands, "a press just after another person steps in still goes to the person named before") {
    const vec3 at = player->object().position();
    Character& first = stand(3, at + player->object().right() * 0.6f);
    pass(1.5f);
    REQUIRE(offers("#4"));
    stand(4, at + player->object().forward() * 0.9f);
    for (int frame = 0; frame < 180 && !offers("#5"); frame++) Engine::frame();
    REQUIRE(offers("#5"));
    first.state = st::idle, first.timer2 = 0, first.power = 100;
    press("a");
    CHECK(partnerOf(*player) == &first);
}

TEST_CASE_FIXTURE(Hands, "the player doesn't crouch when the person they want to call has just walked away") {
    stand(3, player->object().position() + player->object().forward() * 0.9f);
    Character& other = *person(3);
    pass(1);
    REQUIRE(offers("(B)Follow me"));
    input::sendAxis("left y", 0.3f);
    pass(0.1f);
    REQUIRE(offers("(B)Follow me"));
    other.object().setPosition({0, 0, 50});
    other.anim->set("speed", 1.5f);
    Engine::frame();
    press("b");
    input::sendAxis("left y", 0);
    CHECK(!player->isCrouch);
}

TEST_CASE_FIXTURE(Hands, "Steal isn't offered where the player can sit down on their own chair") {
    const vec3 at = player->object().position();
    Character& other = stand(3, at + player->object().forward() * 0.7f);
    other.takeInHand(create("foods/apple"));
    other.state = st::gotoAccident;  // this person doesn't answer
    pass(1.5f);
    REQUIRE(offers("(B)Steal"));
    player->myChair = createObject("Seat");
    player->myChair->setPosition(at + player->object().right() * 0.4f);
    pass(1.5f);
    CHECK(offers("(A)Sit down"));
    CHECK_FALSE(offers("Steal"));
}

TEST_CASE_FIXTURE(Hands, "a player who holds a broom sweeps, unless a person stands in the way") {
    player->takeInHand(create("Broom"));
    pass(1);
    CHECK(player->isAnime("Sanity"));
    stand(3, player->object().position() + player->object().forward() * 0.9f);
    pass(0.5f);
    CHECK_FALSE(player->isAnime("Sanity"));
}

TEST_CASE_FIXTURE(Hands, "giants and smaller people can talk from farther apart") {
    Character& other = stand(3, player->object().position() + player->object().forward() * 1.5f);
    const auto canTalk = [&](float players, float others) {
        main->setTitan(player->no, players);
        main->setTitan(other.no, others);
        pass(0.8f);
        return offers("#4");
    };
    CHECK(!canTalk(1, 1));
    CHECK(canTalk(4, 1));
    CHECK(canTalk(1, 4));
}

TEST_CASE_FIXTURE(Hands, "a player who runs past a thing while pressing the button still picks up that thing") {
    const vec3 ahead = player->object().forward();
    const ObjectRef apple = lay("foods/apple");
    REQUIRE(offers("apple"));
    create("foods/Cola", player->object().position() + ahead * 1.9f);
    input::sendPad("a", true);
    pass(0.1f);
    player->object().setPosition(player->object().position() + ahead * 1.4f);
    pass(0.1f);
    input::sendPad("a", false);
    pass(1);
    CHECK(player->holdItem == apple);
}

TEST_CASE_FIXTURE(Hands, "walking off closes an open menu, but a menu opened while running stays open") {
    for (const bool runs : {false, true}) {
        CAPTURE(runs);
        if (runs) input::sendAxis("left y", 1);
        pass(0.3f);
        press("y");
        CHECK(player->messageWindow);
        pass(0.3f);
        input::sendAxis("left y", 1);
        pass(0.9f);
        CHECK(player->messageWindow == runs);
        input::sendAxis("left y", 0);
        pass(0.3f);
    }
}

TEST_CASE_FIXTURE(Hands, "a menu reacts to a button pressed right after it opens") {
    player->takeInHand(create("foods/apple"));
    pass(1);
    press("a");
    REQUIRE(player->itemWindow);
    press("right shoulder");  // with no menu open this button is a jump
    CHECK(!player->holdItem);
}

TEST_CASE_FIXTURE(Hands, "three quick presses take a thing out and don't drop it again") {
    player->stow(create("Shovel"));
    pass(0.1f);
    for (int i = 0; i < 3; i++) press("a");
    CHECK(player->holdItem);
    CHECK(!player->itemWindow);
    pass(0.5f);
    press("a");
    CHECK(player->itemWindow);
}

TEST_CASE_FIXTURE(Hands, "a carried chair is reserved for the player, and stands upright where they put it down") {
    player->stow(create("Worker_Helm"));
    const ObjectRef seat = lay("Chair");
    REQUIRE(offers("(A)Carry"));
    press("a");
    REQUIRE(player->holdItem == seat);
    CHECK(whoHas(*seat) == player->no);
    player->object().setPosition({3, 0, 3});
    pass(0.1f);
    player->ItemDrop();
    pass(1);
    CHECK(whoHas(*seat) == -1);
    CHECK(flatDistance(seat->position(), {3, 0, 3}) < 1);
    CHECK(seat->position().y == doctest::Approx(0).epsilon(0.02));
    CHECK(seat->up().y > 0.99f);
}

TEST_CASE_FIXTURE(Hands, "a dish can't be picked up while it cooks, or while the player carries furniture") {
    const ObjectRef dish = create("foods/HamEgg", player->object().position() + player->object().forward() * 0.5f);
    main->cookingFood = dish;
    pass(0.8f);
    CHECK(!offers("(A)Pick up"));
    main->cookingFood = nullptr;
    pass(0.1f);
    CHECK(offers("(A)Pick up"));

    carryFurniture(*player, create("kagu/kaguBed1"));
    pass(0.1f);
    CHECK(!offers("(A)Pick up"));
    press("b");
    CHECK(!player->isCrouch);
    main->cookingFood = dish;
    player->timer6 = 0.01f;
    pass(0.1f);
    CHECK(player->holdItem->name() == "kaguBed1");
    CHECK(!player->holdItem2);
}

TEST_CASE_FIXTURE(Hands, "a person no longer sits when the player carries off their armchair") {
    player->stow(create("Worker_Helm"));
    const ObjectRef seat = create("kagu/kaguChair1", player->object().position() + player->object().forward() * 0.6f);
    ObjectRef other = create("Velmora/npc", seat->position());
    create("Velmora/f02_h_noRagNPC", other);
    Main::chcc.push_back(other->get<Character>());
    Ref<Character> guest = person(3);
    guest->no = 3;
    pass(0.1f);
    guest->seat = takeSeat(*guest, seat);
    guest->sitDown(*seat);
    pass(0.7f);
    REQUIRE(offers("(A)Carry"));
    press("a");
    CHECK(player->holdItem == seat);
    CHECK(!guest->isSitdown);
}

TEST_CASE_FIXTURE(Hands,
                  "furniture stands with its back to the wall, and drops when the piece below it is carried off") {
    const vec3 ahead = player->object().forward();
    const ObjectRef wall = createObject("Wall");  // a low wall, as below a window
    wall->setPose(player->object().position() + ahead * 0.5f, player->object().rotation());
    wall->add<Collider>()->setShape(Collider::Shape::box, {4, 1, 0.2f}, {0, 0.5f, 0});
    auto putDown = [&](const char* kind) {
        const ObjectRef piece = create(kind);
        carryFurniture(*player, piece);
        main->addKagu(piece);
        pass(0.1f);
        REQUIRE(canPutFurnitureDown(piece));
        player->ItemDrop();
        return piece;
    };
    const ObjectRef drawers = putDown("kagu/kagu6");
    const Ref<Collider> shape = drawers->get<Collider>();
    const vec3 back = drawers->toWorld(shape->centre - vec3(0, 0, shape->size.z / 2));
    CHECK(wall->toLocal(back).z == doctest::Approx(-0.12).epsilon(0.1));
    CHECK(glm::dot(drawers->forward(), ahead) < -0.99f);
    CHECK(drawers->position().y < 0.6f);

    const vec3 before = drawers->position() + drawers->forward() * 0.55f;
    player->object().setPosition({before.x, 0, before.z});
    const ObjectRef plant = putDown("kagu/kagu4");
    const float floor = drawers->position().y;
    CHECK(plant->position().y == doctest::Approx(floor + 1).epsilon(0.05));
    player->stow(create("Worker_Helm"));
    player->cameraTransform->setRotation(euler({50, 0, 0}));  // the camera looks down at the drawers
    pass(0.5f);
    REQUIRE(offers("(A)Carry"));
    press("a");
    REQUIRE(player->holdItem == drawers);
    CHECK(plant->position().y == doctest::Approx(floor).epsilon(0.05));
}

TEST_CASE_FIXTURE(Hands, "furniture can't be put down on stairs or over their edge") {
    constexpr float rise = 0.18f, tread = 0.3f;
    for (int i = 1; i <= 12; i++) block({0, rise * float(i) - 0.025f, tread * float(i)}, {4, 0.05f, tread + 0.02f});
    const ObjectRef piece = create("kagu/kaguChair1");
    carryFurniture(*player, piece);
    auto fitsOnStep = [&](int i, float facing) {
        player->object().setPose({0, rise * float(i), tread * float(i)}, yaw(facing));
        pass(0.1f);
        return canPutFurnitureDown(piece);
    };
    CHECK(!fitsOnStep(5, 0));
    CHECK(!fitsOnStep(12, 180));
    CHECK(fitsOnStep(0, 180));
}

TEST_CASE_FIXTURE(Hands, "a sitting player gets up with the crouch button") {
    const ObjectRef seat = create("kagu/kaguChair1", player->object().position());
    player->sitDown(*seat);
    pass(0.5f);
    REQUIRE(player->isSitdown);
    press("b");
    CHECK(!player->isSitdown);
    CHECK(!player->isCrouch);
}

TEST_CASE_FIXTURE(Hands, "a player on a swing gets off with the crouch button, and doesn't crouch") {
    auto hang = [&](const char* name, vec3 where) {
        const ObjectRef pivot = createObject("pivot"), seat = createObject(name);
        pivot->setPosition(where);
        seat->setParent(pivot);
        seat->setLocalPose({0, -1.7f, 0}, quat(1, 0, 0, 0));
        return pivot;
    };
    main->swing = hang("swing", {3, 2.5f, 0}), main->swing2 = hang("swing2", {-3, 2.5f, 0});
    for (const ObjectRef& pivot : {main->swing, main->swing2}) {
        getOnSwing(*player, pivot->findContaining("swing"));
        pass(0.8f);
        press("b");
        pass(0.3f);
        CHECK(!carrierOf(*player));
        CHECK((!player->isCrouch && !player->isSitdown));
    }
}

TEST_CASE_FIXTURE(Hands, "furniture can't be put down in a doorway while the door is open") {
    const ObjectRef hut = create("kagu/kagu9", vec3(0, 0.47f, 0));
    hut->getBelow<HutDoor>()->turn();
    player->object().setPose({-0.089f, 0, -2.4f}, yaw(0));
    const ObjectRef chair = create("kagu/kaguChair2");
    carryFurniture(*player, chair);
    pass(0.1f);
    CHECK(!canPutFurnitureDown(chair));
    player->object().setPosition({-0.089f, 0, -4});
    CHECK(canPutFurnitureDown(chair));
}

TEST_CASE_FIXTURE(Hands, "furniture can't be put down on a person, but a hut can be put down around them") {
    player->object().setPose(vec3(0), yaw(0));
    Character& other = stand(3, vec3(0));
    const std::tuple<const char*, vec3, bool> cases[] = {{"kagu/kaguBed1", {0, 0, 1.2f}, false},
                                                         {"kagu/kagu9", {0, 0, 2}, true},
                                                         {"kagu/kagu9", {1.4f, 0, 2}, true}};  // a bit to the side
    for (const auto& [model, place, fits] : cases) {
        CAPTURE(std::string(model));
        const ObjectRef piece = create(model);
        carryFurniture(*player, piece);
        other.object().setPosition(place);
        pass(1);
        CHECK(canPutFurnitureDown(piece) == fits);
        if (fits) player->ItemDrop();
        pass(0.1f);
        CHECK(touchingSphere(place + vec3(0, 0.4f, 0), 0.15f, seesStandard | seesItems, false).empty());
        destroy(piece);
        pass(0.1f);
    }
}

TEST_CASE_FIXTURE(Hands, "the furniture records match the furniture in the game after any series of changes") {
    std::vector<ObjectRef> pieces;
    const char* const kinds[] = {"kagu/kagu1", "kagu/kaguChair1", "kagu/kaguBed1", "kagu/kagu8"};
    auto recorded = [&] {
        return std::ranges::count_if(main->env1.kaguList, [](const std::string& name) { return !name.empty(); });
    };
    auto load = [&] {  // what the next start of the game does
        for (const ObjectRef& piece : pieces) piece->destroy();
        Engine::frame();
        main->loadKagu();
        pieces.clear();
        for (const ObjectRef& piece : main->kagu)
            if (piece) pieces.push_back(piece);
    };
    for (int step = 0; step < 1000; step++) {
        const int what = step * 7 % 5;
        if (step % 90 == 89) {
            main->arrangeKagu();
        } else if (step % 40 == 39) {
            load();
        } else if (what < 3 && pieces.size() < size_t(furnitureLimit)) {
            pieces.push_back(create(kinds[step % 4]));
            carryFurniture(*player, pieces.back());
            main->addKagu(pieces.back());
            player->object().setPosition({float(step % 20), 0, float(step % 7)});
            player->ItemDrop();
        } else if (!pieces.empty()) {
            const size_t which = size_t(step) % pieces.size();
            main->deleteKagu(pieces[which]);
            pieces.erase(pieces.begin() + long(which));
        }
        REQUIRE(recorded() == long(pieces.size()));
    }
    Engine::frame();
    for (size_t no = 0; no < size_t(furnitureLimit); no++)
        if (const ObjectRef piece = main->kagu[no]) {
            CHECK(piece->position().x == doctest::Approx(main->env1.kaguX[no]));
            CHECK(piece->position().y == doctest::Approx(main->env1.kaguY[no]));
            // On the floor of the house, or on the terrace.
            CHECK((piece->position().y > 0.44f && piece->position().y < 0.6f));
        }
}

TEST_CASE_FIXTURE(Hands, "furniture is discarded only after the player confirms it") {
    const ObjectRef piece = create("kagu/kaguBed1");
    carryFurniture(*player, piece);
    main->addKagu(piece);
    for (const bool isSure : {false, true}) {
        pass(0.5f);
        press("a");
        REQUIRE(offers("(L)"));
        press("left shoulder");
        CHECK(player->holdItem == piece);
        CHECK(main->pause);
        answerDialog(*main, isSure);
        CHECK(!main->pause);
        CHECK(bool(player->holdItem) == !isSure);
    }
    CHECK(!piece);
}

TEST_CASE_FIXTURE(Hands, "a furnished room is cleared only after the player confirms it") {
    const ObjectRef piece = create("kagu/kaguBed1", {8, 0.5f, 6});
    main->addKagu(piece);
    for (const bool isSure : {false, true}) {
        main->onButtonClick(int(UiPanel::SetupMenu), 64);
        CHECK(piece->position().x == doctest::Approx(8));
        answerDialog(*main, isSure);
        CHECK(!main->pause);
        CHECK((piece->position().x < 0) == isSure);
    }
}

TEST_CASE_FIXTURE(Hands, "a stick that is put down upright falls over") {
    const ObjectRef stick = create("ohnusa", {0, 0.5f, 2}, euler({90, 0, 0}));
    putDown(stick);
    pass(4);
    CHECK(std::abs(stick->forward().y) < 0.3f);
}

TEST_CASE("when the player sits down on a bench, their lover takes another seat") {
    FirstDay day;
    day.play();
    Character &player = *person(Character::playerNo), &lover = *person(36);
    player.lover = lover.no;
    lover.lover = player.no;
    lover.reputation[size_t(player.no)] = 100;
    const ObjectRef bench = find("bench01_red");
    REQUIRE(bench);
    auto pass = [](int frames) {
        for (int i = 0; i < frames; i++) Engine::frame();
    };
    day.main->warp(player, bench->position() + bench->forward() * 0.8f);
    player.object().setRotation(yaw(bench->angles().y + 180));
    day.main->warp(lover, bench->position() + bench->forward() * 2.f);
    pass(30);
    input::sendPad("a", true);
    pass(3);
    input::sendPad("a", false);
    pass(30);
    REQUIRE(player.isSitdown);
    for (int i = 0; i < 600 && !lover.isSitdown; i++) pass(1);
    CHECK(lover.isSitdown);
    CHECK(glm::distance(lover.object().position(), player.object().position()) > 0.8f);
    input::sendAxis("left y", -1);  // away from the bench
    pass(60);
    input::sendAxis("left y", 0);
    CHECK(!player.isSitdown);
    CHECK(!lover.isSitdown);
}

TEST_CASE("a player who opens their locker from the side steps in front of it") {
    FirstDay world;
    world.play();
    Character& player = *person(world.main->playerNo);
    const Object& locker = *player.myLocker;
    for (float aside : {-0.5f, 0.5f}) {
        CAPTURE(aside);
        world.main->warp(person(player.no), locker.toWorld({aside, 0, 0.5f}));
        player.object().setRotation(yaw(yawOf(-locker.forward())));
        world.pass(0.5f);
        world.press("a");
        REQUIRE(player.lockerWindow);
        CHECK(std::abs(locker.toLocal(player.object().position()).x) < 0.1f);
        world.pass(0.5f);
        world.press("a");
        CHECK(!player.lockerWindow);
    }
}

TEST_CASE("a player who is a zombie can leave the basement") {
    FirstDay day;
    day.play();
    Character& player = *person(Character::playerNo);
    player.zomFlag = true;
    day.main->warp(player, {11.6f, -3.2f, 8.5f});  // below the hatch to the player's room
    for (bool down : {false, true, false}) {
        input::sendPad("a", down);
        for (int i = 0; i < 20; i++) Engine::frame();
    }
    CHECK(player.object().position().y == doctest::Approx(0).epsilon(0.2));
}

TEST_CASE("a student whose chair was carried off stands at their desk in class") {
    FirstDay day;
    day.play();
    Character& player = *person(Character::playerNo);
    day.main->leapTo(8 * 3600 + 60);
    day.pass(1);
    int pupil = 3;
    while (lessonOfClass(*person(pupil))) pupil++;  // one whose class stays in its room
    Character& who = *person(pupil);
    day.main->warp(who, vec3(-60, 0, 24));
    send(who, st::gotoClassRoom);
    carryFurniture(player, who.myChair);
    player.object().setPosition({-60, 0, 20});
    for (int i = 0; i < 60 * 60; i++) Engine::frame();
    CHECK(flatDistance(who.object().position(), who.myDesk->position()) < 2);
    CHECK(!who.isSitdown);
}

TEST_CASE("a player who gets up from the bath at home wears their usual outfit again") {
    FirstDay day;
    day.play();
    Character& player = *person(Character::playerNo);
    auto wears = [&] { return std::pair(player.skinRender->mesh(), player.skinRender->material(1)); };
    auto bathe = [&] {
        takePose(player, Pose::bathe);
        changeInto(player, player.sex ? 5 : 4);
    };
    dressAnew(player);
    player.object().setPosition({5.6f, 0, 1.2f});  // at home
    const auto usual = wears();
    bathe();
    const auto swimwear = wears();
    REQUIRE(swimwear != usual);
    takePose(player, Pose::crouch);
    CHECK(wears() == usual);

    player.inOnsen2 = true;
    bathe();
    takePose(player, Pose::stand);
    CHECK(wears() == swimwear);
}
