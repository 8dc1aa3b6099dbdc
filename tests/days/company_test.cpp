// A day with friends: they follow the player everywhere, the player's actions never hurt them, and they hide none of
// the player's buttons.
#include "social/company.h"

#include "character/privacy.h"
#include "character/reaching.h"
#include "core/ferris_wheel.h"
#include "costume/outfits.h"
#include "engine/render/effects.h"
#include "engine/render/figure.h"
#include "items/holding.h"
#include "npc/doing.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "players_life.h"
#include "social/affection.h"
#include "social/presents.h"
#include "social/ratings.h"
#include "social/talk_window.h"
#include "town/errands.h"
#include "ui/buttons.h"
#include "ui/looks_buttons.h"
#include "ui/move_menu.h"
#include "ui/phone.h"
#include "world/markers.h"
#include "world/rides/bus.h"
#include "world/rides/vehicles.h"
#include "world/scenery/building.h"
#include "world/seats.h"

namespace {
struct Company : Life {
    std::vector<Ref<Character>> friends;
    /// Makes so many students follow the player from here on, all of one sex if `sex` isn't -1.
    void take(size_t many, int sex = -1) {
        main->leapTo(clockAt(15, 40));
        pass(0.5f);
        for (Character& one : everybody())
            if (friends.size() < many && one.type == student && one.no != player().no && one.clubNo < president &&
                isFree(one) && (sex < 0 || one.sex == sex))
                friends.emplace_back(&one);
        for (size_t i = 0; i < friends.size(); i++) {
            Character& one = *friends[i];
            one.hungry = one.urine = 0;
            one.hp = 100;
            main->warp(one, player().object().position() + yaw(float(i) * 100) * vec3(0, 0, 1.2f));
            send(one, st::FollowMe, player());
        }
        pass(1);
        for (const Ref<Character>& one : friends) REQUIRE(comesAlong(*one, player()));
    }
    bool allComeAlong() {
        return std::all_of(friends.begin(), friends.end(), [&](const auto& one) { return comesAlong(*one, player()); });
    }
    bool allUnhurt() {
        return std::all_of(friends.begin(), friends.end(), [](const auto& one) { return one->hp >= 100; });
    }
};
}  // namespace

TEST_CASE("friends who chat with each other still board the bus and hear the player's goodbye") {
    Company life;
    life.go(mark::busStopTown);
    life.take(2);
    Character &one = *life.friends[0], &other = *life.friends[1];
    auto chat = [&] {
        one.stopTaklingEachOther(), other.stopTaklingEachOther();
        REQUIRE(startTalk(one, other));
    };
    chat();
    boardBusWithCompany(life.player());
    CHECK((one.isBus && other.isBus));
    chat();
    getOff(life.player());
    CHECK((!one.isBus && !other.isBus && life.allComeAlong()));
    // So does a friend who has only stopped to look at something.
    send(one, st::Call, one.object().position());
    boardBusWithCompany(life.player());
    CHECK((one.isBus && other.isBus));
    // A need doesn't make friends get off while the player is on the bus.
    one.urine = 78;
    find("/bus")->get<bus>()->rideNPC();
    CHECK(one.isBus);
    one.urine = 0;
    getOff(life.player());
    // A friend who was called away for a moment comes back, but not after a goodbye.
    send(one, st::Call, one.object().position());
    CHECK(life.within(60, [&] { return comesAlong(one, life.player()); }));
    chat();
    sendByeBye(life.player());
    life.pass(2);
    CHECK((!comesAlong(one, life.player()) && !comesAlong(other, life.player())));
}

TEST_CASE("a friend who stands too close to the player steps back") {
    Company life;
    life.go({-60, 0, 28}, 180);
    life.take(1);
    life.pass(3);
    const vec3 here = life.player().object().position();
    life.friends[0]->object().setPosition(here + life.player().object().forward() * 0.42f);
    life.pass(2);
    CHECK(flatDistance(life.friends[0]->object().position(), here) > 0.6f);
}

TEST_CASE("friends run beside the player, not in front of the camera") {
    Company life;
    life.go({-93, 0, -40}, 90);
    life.take(2);
    life.pass(2);
    const Character& player = life.player();
    int hides = 0;
    life.push({0, 1}, 2);
    for (int frame = 0; frame < 180; frame++) {
        input::sendAxis("left y", 1);
        life.pass(frameTime);
        const vec3 eye = player.cameraTransform->position(), way = player.object().position() - eye;
        const vec3 right = normalized({way.z, 0, -way.x});
        for (const Ref<Character>& one : life.friends) {
            const vec3 to = one->object().position() - eye;
            hides += glm::dot(to, way) > 0 && std::abs(glm::dot(to, right)) < 0.4f;
        }
    }
    input::sendAxis("left y", 0);
    CHECK(hides < 36);  // less than a tenth of the time: friends change sides
}

TEST_CASE("the player and their sweetheart don't hide each other from the camera") {
    Company life;
    life.go({-60, 0, 20});
    life.take(1);
    const Character &player = life.player(), &love = *life.friends[0];
    becomeLovers(life.player(), *life.friends[0]);
    for (const float turn : {0.f, 90.f, 180.f, 270.f}) {
        CAPTURE(turn);
        life.player().object().setRotation(yaw(turn));
        life.pass(2);
        CHECK(apart(player, love) < 0.6f);  // near enough to hold hands
        const vec3 eye = player.cameraTransform->position(), way = player.object().position() - eye;
        const vec3 right = normalized({way.z, 0, -way.x});
        CHECK(std::abs(glm::dot(love.object().position() - eye, right)) > 0.35f);
    }
}

TEST_CASE("the camera shows both speakers beside the talk window, also in narrow places") {
    Life life;
    const Character& player = life.player();
    constexpr float places[][3] = {{-84.5f, 25.8f, 75}, {-87, 20.5f, 0}, {8.2f, 6, 270}};
    for (const auto& [x, z, turn] : places) {
        CAPTURE(x);
        life.go({x, 0, z}, turn);
        const Character& other = life.meet();
        life.press("a");
        life.pass(1);
        REQUIRE(isTalkWindowOpen(player));
        const vec3 eye = player.cameraTransform->position();
        const vec3 right = player.cameraTransform->rotation() * vec3(1, 0, 0);
        for (const Character* one : {&player, &other}) {
            CHECK(!lineBlocked(facePoint(*one), eye, seesStandard | seesItems | seesEffects));
            CHECK(glm::dot(facePoint(*one) - eye, right) < -0.5f);
        }
        life.press("b");
    }
}

TEST_CASE("the camera shows both speakers beside the talk window, also when they stand apart") {
    Life life;
    Character& player = life.player();
    life.go({-60, 0, 28}, 180);
    Character& other = life.meet();
    life.press("a");
    life.pass(1);
    REQUIRE(isTalkWindowOpen(player));
    const vec3 ahead = player.object().forward();
    for (const float away : {1.4f, 2.f, 2.6f}) {
        CAPTURE(away);
        other.object().setPosition(player.object().position() + ahead * away);
        life.pass(1);
        REQUIRE(isTalkWindowOpen(player));
        for (const Character* one : {&player, &other}) {
            const vec3 seen = glm::inverse(player.cameraTransform->rotation()) *
                              (facePoint(*one) - player.cameraTransform->position());
            const float halfWidth = std::tan(glm::radians(20.f)) * 16 / 9;
            CHECK(seen.x / seen.z < -0.3f * halfWidth);  // the talk window begins here
            CHECK(seen.x / seen.z > -0.92f * halfWidth);
        }
    }
}

TEST_CASE("the last talk partner doesn't hide the player while they choose clothes") {
    Company life;
    life.go({-60, 0, 20});
    Character &player = life.player(), &other = life.meet();
    life.press("a");
    REQUIRE(partnerOf(player) == &other);
    life.main->onButtonClick(int(UiPanel::Talk), 1);  // praise, which takes some seconds
    life.pass(0.5f);
    life.main->onButtonClick(int(UiPanel::Game), 1);
    panelNamed("SetupMenu")->get<Grid>()->page = 2;
    life.pass(1);
    REQUIRE(choosesLooks());
    CHECK(other.modelObject->get<Figure>()->solid == 0);
}

TEST_CASE("friends say goodbye before they walk away") {
    Company life;
    life.go({-60, 0, 28}, 180);
    life.take(2);
    life.pass(2);
    std::vector<vec3> places;
    for (const Ref<Character>& who : life.friends) {
        who->stopTaklingEachOther();
        places.push_back(who->object().position());
    }
    sendByeBye(life.player());
    life.pass(1.2f);
    for (size_t i = 0; i < places.size(); i++) {
        const Character& who = *life.friends[i];
        CHECK(who.fukidasi->text() == words("Bye Bye", "Bye Bye"));
        CHECK(flatDistance(who.object().position(), places[i]) < 1);
    }
    CHECK(life.within(20, [&] { return flatDistance(life.friends[0]->object().position(), places[0]) > 3; }));
}

TEST_CASE("friends stop chatting to keep up with a running player") {
    Company life;
    life.go({-60, 0, 28}, 180);
    life.take(2);
    Character &one = *life.friends[0], &other = *life.friends[1];
    auto chat = [&] {
        one.stopTaklingEachOther(), other.stopTaklingEachOther();
        return startTalk(one, other);
    };
    REQUIRE(chat());
    const vec3 from = life.player().object().position();
    life.push({0, 1}, 6);
    REQUIRE(flatDistance(life.player().object().position(), from) > 15);
    for (const Ref<Character>& who : life.friends)
        CHECK(flatDistance(who->object().position(), life.player().object().position()) < 6);
    life.pass(3);
    REQUIRE(chat());
    life.pass(1);
    CHECK(one.isCommunicate);
}

TEST_CASE("the player talks and gives food to the friend in the middle of the picture") {
    Company life;
    life.go({-60, 0, 20});
    life.take(2);
    life.pass(3);
    Character& player = life.player();
    const auto lookAt = [&](const Character& one) {
        for (int frame = 0; frame < 120; frame++) {
            const float aside = angleBetween(yawOf(player.cameraTransform->forward()),
                                             yawOf(one.object().position() - player.object().position()));
            input::sendAxis("right x", std::abs(aside) < 8 ? 0 : std::clamp(aside / 40, -1.f, 1.f));
            life.pass(frameTime);
        }
        input::sendAxis("right x", 0);
    };
    const auto names = [&](const Character& one) {
        return player.preAction1.find("#" + std::to_string(one.no + 1) + " ") != std::string::npos;
    };
    for (int look = 0; look < 20; look++) {
        const Character& one = *life.friends[size_t(look % 2)];
        if (look >= 10) life.push({0, 0.8f}, 0.3f);  // a step forward
        lookAt(one);
        CAPTURE(look);
        CHECK(names(one));
    }
    for (const Ref<Character>& one : life.friends) {
        const ObjectRef dish = life.make("foods/apple");
        player.takeInHand(dish);
        lookAt(*one);
        CHECK(player.preAction1.find("(A)話す・渡す") != std::string::npos);
        life.press("a");
        REQUIRE(partnerOf(player) == one);
        life.press("a");  // the talk window opens with this button selected
        CHECK(holderOf(dish) == one);
        life.pass(8);
    }
}

TEST_CASE("a sweetheart gives thanks for chocolate, and the kiss button appears once the wait is over") {
    Company life;
    life.go({-60, 0, 20});
    Character &player = life.player(), &love = life.meet();
    becomeLovers(player, love);
    love.kissTimer = 2;
    love.wait = true;
    life.pass(0.5f);
    life.press("a");
    REQUIRE(partnerOf(player) == &love);
    const ObjectRef kiss = life.main->talkWindow->childNamed("Button4");
    CHECK_FALSE(kiss->isOn());
    life.pass(2);
    CHECK(kiss->isOn());
    player.takeInHand(life.make("foods/choco"));
    givePresent(player, love);
    CHECK(love.fukidasi->text().find("チョコ") != std::string::npos);
}

TEST_CASE("a sweetheart asks before kissing, and waits some minutes before asking again") {
    Company life;
    life.go({-60, 0, 20});
    Character &player = life.player(), &love = life.meet();
    love.sex = 1;
    becomeLovers(player, love);
    for (const char* answer : {"b", "y"}) {
        CAPTURE(answer);
        love.kissTimer = 0;
        CHECK(life.within(60, [&] {
            love.timer2 = player.timer2 = 0;
            love.lastCommunicateNo = player.lastCommunicateNo = -1;
            love.object().setPosition(player.object().position() + player.object().forward() * 0.8f);
            love.talkNearest();
            return partnerOf(player) == &love;
        }));
        life.pass(1);
        CHECK_FALSE(player.freeze);
        life.press(answer);
        life.pass(1);
        CHECK(player.freeze == (*answer == 'y'));
        CHECK(love.kissTimer > 230);
        CHECK(love.lover == player.no);
        life.pass(8);
    }
}

TEST_CASE("the player can give a present to the sweetheart whose hand they hold") {
    Company life;
    life.go({-60, 0, 20});
    life.take(1);
    life.pass(2);
    Character &player = life.player(), &love = *life.friends[0];
    becomeLovers(player, love);
    for (const float side : {-1.f, 1.f}) {
        CAPTURE(side);
        player.takeInHand(life.make("foods/apple"));
        life.push({0, 1}, 0.3f);
        life.pass(2);
        // Pushes the stick towards the partner in the picture.
        const vec3 right = player.cameraTransform->right(), to = love.object().position() - player.object().position();
        life.push({std::copysign(0.6f, glm::dot(to, right)), 0}, 0.3f);
        life.pass(1.5f);
        CHECK(player.preAction1.find("(A)話す・渡す") != std::string::npos);
        destroy(player.holdItem);
    }
}

TEST_CASE("a friend who follows the player into the sea doesn't swim on the spot") {
    Company life;
    life.go({-60, 0, -198});
    life.take(1);
    life.main->warp(life.player(), {-60, -1.4f, -211});
    life.pass(10);
    const Character& one = *life.friends[0];
    REQUIRE(one.waterDepth() > 0.95f);
    CHECK(one.anim->value("Swim") == 0);
}

TEST_CASE("a sweetheart who walks hand in hand sees the player talk to somebody else") {
    Company life;
    life.go({-60, 0, 20});
    life.take(2);
    Character &player = life.player(), &love = *life.friends[0], &other = *life.friends[1];
    becomeLovers(player, love);
    life.push({0, 1}, 2);
    life.pass(2);
    other.stopTaklingEachOther(), love.stopTaklingEachOther();
    REQUIRE(startTalk(player, other));
    life.pass(1);
    CHECK(love.lookable(player.no, 13));
}

TEST_CASE("a sweetheart who holds hands with the player doesn't stand in a chair") {
    Company life;
    life.go({10.6f, 0, 7.1f});
    life.take(1);
    Character &player = life.player(), &love = *life.friends[0];
    becomeLovers(player, love);
    const vec3 chair(9.2f, 0, 7.2f);
    for (float turn : {0.f, 90.f, 180.f, 270.f})
        for (float away : {0.45f, 0.6f}) {
            const vec3 way = yaw(turn) * vec3(0, 0, away);
            life.main->warp(player, chair + way);
            life.main->warp(love, chair + yaw(turn) * vec3(0.7f, 0, 0));
            life.pass(2);
            CAPTURE(turn);
            CAPTURE(away);
            CHECK(flatDistance(love.object().position(), chair) > 0.35f);
        }
}

TEST_CASE("a jump over days also ends the wait for the next kiss") {
    Company life;
    Character& other = life.meet();
    other.kissTimer = 240;
    life.main->onButtonClick(int(UiPanel::Move), 59);  // the next holiday
    life.pass(0.5f);
    REQUIRE(life.main->isWeekend());
    CHECK(other.kissTimer <= 0);
}

TEST_CASE("the player asks the person they phoned to come along, even if somebody else stands nearer") {
    Company life;
    life.go({-60, 0, 20});
    Character &player = life.player(), &onlooker = life.meet(0.6f), &called = life.meet();
    life.main->warp(called, {-60, 0, 10});
    life.main->onButtonClick(int(UiPanel::CallContact), called.no);
    REQUIRE(life.within(30, [&] { return phoneGuest() == &called; }));
    const vec3 here = player.object().position(), ahead = player.object().forward();
    called.object().setPosition(here - ahead * 1.1f);
    onlooker.object().setPosition(here + ahead * 0.6f);
    life.pass(0.5f);
    REQUIRE(player.addressee == onlooker.no);
    life.press("b");
    life.pass(0.5f);
    CHECK(comesAlong(called, player));
    CHECK_FALSE(comesAlong(onlooker, player));
}

TEST_CASE("a person called by phone greets the player, stays for some seconds, and says goodbye") {
    Company life;
    const std::string goodbye = words("またね", "Have to go");
    life.go({-60, 0, 20});
    Character &player = life.player(), &called = life.meet();
    life.main->warp(called, {-60, 0, 60});
    life.main->onButtonClick(int(UiPanel::CallContact), called.no);
    REQUIRE(life.within(60, [&] { return called.fukidasi->text() == "来たよ"; }));
    CHECK(apart(called, player) < 3.5f);
    life.pass(8);
    CHECK(called.state == st::Call);
    CHECK(apart(called, player) < 2);
    CHECK(life.within(30, [&] { return player.gameMessage->text().find(goodbye) != std::string::npos; }));
    CHECK(called.state != st::Call);

    // The same if a bell takes the guest away before they arrive, but not after the player's own goodbye.
    auto callAgain = [&] {
        life.main->warp(called, {-60, 0, 90});
        life.main->onButtonClick(int(UiPanel::CallContact), called.no);
        life.pass(2);
        REQUIRE(called.state == st::Call);
    };
    callAgain();
    called.leaderNo = player.no;  // as if already on the way back to the player
    request(called, st::gotoClassRoom);
    life.pass(1);
    const std::string told = player.gameMessage->text(), name = Character::getName(called.no);
    REQUIRE(told.find(goodbye) != std::string::npos);
    CHECK(told.find(name, told.find(goodbye)) == told.rfind(name));
    callAgain();
    sendByeBye(player);
    life.pass(1);
    CHECK(player.gameMessage->text().find(goodbye) == std::string::npos);
}

TEST_CASE("a guest who needs the restroom can be asked along, and uses the one in the house") {
    Company life;
    life.go({11, 0, 4.2f});
    Character &player = life.player(), &called = life.meet();
    life.main->onButtonClick(int(UiPanel::CallContact), called.no);
    REQUIRE(life.within(5, [&] { return phoneGuest() == &called; }));
    called.urine = 100;
    life.pass(2);
    CHECK(called.state == st::Call);
    life.press("b");
    CHECK(life.within(40, [&] { return called.urine < 20 && comesAlong(called, player); }));
    CHECK(apart(called, player) < 15);
}

TEST_CASE("a person called by phone can be asked along where the player can go home, too") {
    Company life;
    life.go(life.player().spawnp->position());
    Character &player = life.player(), &called = life.meet();
    life.main->warp(called, {-60, 0, 60});
    life.main->onButtonClick(int(UiPanel::CallContact), called.no);
    REQUIRE(life.within(60, [&] { return called.fukidasi->text() == "来たよ"; }));
    life.pass(1);
    REQUIRE(player.preAction1.find("家に帰る") != std::string::npos);
    life.press("b");
    CHECK(life.within(2, [&] { return comesAlong(called, player); }));
}

TEST_CASE("a person called by phone comes to the player inside the house") {
    Company life;
    life.go({15.3f, 0, 5});  // in front of the door
    Character &player = life.player(), &called = life.meet();
    life.main->warp(called, {14, 0, 30});
    life.main->onButtonClick(int(UiPanel::CallContact), called.no);
    life.main->warp(player, {5.6f, 0, 8});
    REQUIRE(life.within(60, [&] { return called.fukidasi->text() == "来たよ"; }));
    CHECK(apart(called, player) < 3.5f);

    send(called, st::FollowMe, player);
    life.pass(1);
    life.main->onButtonClick(int(UiPanel::CallContact), called.no);
    life.pass(1);
    CHECK(comesAlong(called, player));
}

TEST_CASE("a called person who can't find the player says so, and comes when called again") {
    Company life;
    life.go({-60, 0, 20});
    Character &player = life.player(), &called = life.meet();
    life.main->warp(called, {-60, 0, 30});
    life.main->onButtonClick(int(UiPanel::CallContact), called.no);
    life.main->warp(player, {-60, 0, 70});
    REQUIRE(life.within(30, [&] { return player.gameMessage->text().find("見つからない") != std::string::npos; }));
    CHECK(phoneGuest() == nullptr);
    life.main->onButtonClick(int(UiPanel::CallContact), called.no);
    CHECK(life.within(40, [&] { return phoneGuest() == &called; }));
    CHECK(apart(called, player) < 3.5f);
}

TEST_CASE("the player can use the thing in their hand while facing a friend") {
    Company life;
    life.go({-60, 0, 20});
    Character &player = life.player(), &one = life.meet();
    send(one, st::FollowMe, player);
    player.takeInHand(life.make("Cards"));
    life.pass(1);
    player.LookAtNow2(one.object().position());
    REQUIRE(life.within(4, [&] { return player.preAction1.find("(A)話す") != std::string::npos; }));
    life.pass(1);
    life.press("b");
    CHECK(player.itemWindow);
}

TEST_CASE("a called friend stops when the player comes to meet them") {
    Company life;
    life.take(1);
    Character& one = *life.friends[0];
    life.main->warp(one, {-76, 0, 25});
    life.main->warp(life.player(), {-50, 0, 25});
    one.reportNo = life.player().no;
    send(one, st::Call, {-10, 0, 25});
    life.pass(15);
    CHECK(glm::distance(one.object().position(), life.player().object().position()) < 3);
}

TEST_CASE("friends go home with the player") {
    Company life;
    life.go(life.player().spawnp->position());
    life.take(2);
    REQUIRE(life.within(2, [&] { return life.player().preAction1.find("家に帰る") != std::string::npos; }));
    life.press("a");
    REQUIRE(flatDistance(life.player().object().position(), life.player().home->position()) < 1);
    for (const Ref<Character>& who : life.friends)
        CHECK(flatDistance(who->object().position(), life.player().object().position()) < 3);
    CHECK(life.allComeAlong());
}

TEST_CASE("guests sit down at the table with the player, and stay seated while the player serves them") {
    Company life;
    life.go(vec3(11.2f, 0, 6.2f));
    life.take(2);
    for (const Ref<chair>& one : everyOf<chair>())
        if (!life.player().seat && flatDistance(one->object().position(), {11.54f, 0, 6.9f}) < 0.1f) {
            life.player().seat = takeSeat(life.player(), one->object());
            settle(life.player(), one->object());
        }
    auto allSit = [&] { return life.friends[0]->isSitdown && life.friends[1]->isSitdown; };
    CHECK(life.within(15, allSit));
    for (const Ref<Character>& guest : life.friends) {  // also guests across the table
        turnView(life.player(), yawOf(guest->object().position() - life.player().object().position()));
        life.pass(0.3f);
        CHECK(life.player().addressee == guest->no);
    }
    getUp(life.player());
    life.pass(4);
    CHECK(allSit());
    for (const Ref<Character>& guest : life.friends) {
        Character& player = life.player();
        const ObjectRef dish = life.make("foods/apple");
        player.takeInHand(dish);
        player.object().setPosition(guest->object().position() - guest->object().forward() * 0.8f);
        player.LookAtNow2(guest->object().position());
        turnView(player, player.object().angles().y);
        life.pass(1);
        INFO(player.preAction1);
        CHECK(player.preAction1.find("(A)渡す") != std::string::npos);
        life.press("a");
        CHECK(holderOf(dish) == guest);
    }
    life.go(vec3(-5, 0, 6));
    life.pass(2);
    CHECK((!life.friends[0]->isSitdown && !life.friends[1]->isSitdown));
}

TEST_CASE("friends leave the cafe together with the player") {
    Company life;
    const auto& chairs = life.main->CafeChair;
    const auto isFree = [](const ObjectRef& one) { return one && whoHas(*one) < 0; };
    const auto seat = std::find_if(chairs.begin(), chairs.end(), isFree);
    REQUIRE(seat != chairs.end());
    life.go((*seat)->position());
    life.take(2);
    for (const Ref<Character>& who : life.friends) who->hungry = 60, who->money = 2000;
    life.player().seat = takeSeat(life.player(), *seat);
    // People who are still far away have reserved all other tables, as at noon.
    const Character& late = life.meet();
    late.object().setPosition(landmark(late.main2, mark::soccerField)->position());
    std::vector<Seat> kept;
    for (const ObjectRef& one : chairs)
        if (isFree(one)) kept.push_back(takeSeat(late, one));
    settle(life.player(), **seat);
    const auto allSit = [&] { return life.friends[0]->isSitdown && life.friends[1]->isSitdown; };
    CHECK(life.within(30, allSit));  // friends who have their own food sit down, too
    orderAtTable(life.player(), **seat);
    life.pass(5);
    REQUIRE(life.within(30, allSit));
    REQUIRE(!life.allComeAlong());
    goTogether(life.player(), landmark(life.player().main2, mark::soccerField)->position());
    life.pass(1);
    CHECK(life.allComeAlong());
    for (const Ref<Character>& who : life.friends)
        CHECK(flatDistance(who->object().position(), life.player().object().position()) < 4);
}

TEST_CASE("friends swim with the player, and follow them back to the beach") {
    Company life;
    life.go(mark::beach);
    life.take(2);
    const vec3 beach = life.player().object().position();
    for (const Ref<Character>& one : life.friends) one->timer2 = 60;  // friends who chat would come later
    life.player().object().setPosition({beach.x, -1.6f, -222});
    life.pass(15);
    for (const Ref<Character>& one : life.friends) {
        CHECK(flatDistance(one->object().position(), life.player().object().position()) < 3);
        CHECK(one->waterDepth() > 1);
    }
    life.player().object().setPosition({beach.x, -0.5f, -203.7f});
    for (int i = 0; i < 10; i++) {
        life.pass(1);
        for (const Ref<Character>& one : life.friends) CHECK(std::abs(one->object().position().x - beach.x) < 3);
    }
    life.player().object().setPosition(beach);
    life.pass(20);
    for (const Ref<Character>& one : life.friends) {
        CHECK(flatDistance(one->object().position(), beach) < 3);
        CHECK(one->object().position().y == doctest::Approx(beach.y).epsilon(0.1));
        CHECK(one->anim->value("Swim") == 0);
    }
}

TEST_CASE("a friend in swimwear keeps it on during a boat trip from the beach") {
    Company life;
    const vec3 beach = landmark(life.player().main2, mark::beach)->position(), atSea(-60, 0, -290), town(-10, 0, 45);
    life.go(beach);
    life.take(1);
    Character& guest = *life.friends[0];
    life.pass(0.5f);
    REQUIRE(guest.inBeach);
    const int suit = guest.sex ? int(boys::swimmingTrunks) : int(girls::swimsuit);
    changeInto(guest, suit);
    const ObjectRef boat = createObject("boat");
    boat->setPosition(guest.object().position());
    board(guest, boat, vec3(0));
    for (const vec3& place : {atSea, beach}) {
        boat->setPosition(place);
        life.pass(1);
        CHECK(isSwimwear(guest));
    }
    getOff(guest);
    life.pass(1);
    CHECK(isSwimwear(guest));
    life.main->warp(&guest, town);
    life.pass(1);
    CHECK(!isSwimwear(guest));
}

TEST_CASE("a guest sits down on the free stool beside the player") {
    Company life;
    life.go(vec3(-5, 0, 6));
    life.take(1);
    constexpr float high = 0.56f;
    const ObjectRef sofa = life.make("kagu/kaguChair3", {-5, high, 5}),
                    stool = life.make("kagu/kaguChair4", {-7, high, 5});
    for (const ObjectRef& piece : {sofa, stool}) life.main->addKagu(piece);
    life.friends[0]->goalBias = {1.3f, 0, 0.4f};
    life.player().seat = takeSeat(life.player(), sofa);
    settle(life.player(), *sofa);
    CHECK(life.within(15, [&] { return whoHas(*stool) == life.friends[0]->no && life.friends[0]->isSitdown; }));
}

TEST_CASE("guests use the restroom of the house") {
    Company life;
    life.go(vec3(11.2f, 0, 6.2f));
    life.take(2);
    for (const Ref<Character>& who : life.friends) who->urine = 90;
    float farthest = 0;
    CHECK(life.within(60, [&] {
        for (const Ref<Character>& who : life.friends)
            farthest = std::max(farthest, flatDistance(who->object().position(), life.player().object().position()));
        return life.friends[0]->urine < 20 && life.friends[1]->urine < 20 && life.allComeAlong();
    }));
    CHECK(farthest < 12);
}

TEST_CASE("the lunch bell doesn't take friends away on a free day") {
    Company life;
    life.take(2);
    life.main->day = 5;
    life.main->leapTo(clockAt(11, 28));
    life.pass(1);
    REQUIRE(life.allComeAlong());
    for (const Ref<Character>& who : life.friends) who->hungry = 40;
    CHECK(life.within(30, [&] { return life.main->state == st::gotoShop; }));
    life.pass(1);
    CHECK(life.allComeAlong());
}

TEST_CASE("guests who stop to chat don't stand in a chair") {
    Company life;
    const vec3 stove(12.2f, 0, 9), chairs[] = {{11.54f, 0, 8.1f}, {12.26f, 0, 8.1f}};
    life.go(stove);
    life.take(2);
    Character &one = *life.friends[0], &other = *life.friends[1];
    life.pass(3);
    if (one.isCommunicate) one.stopTaklingEachOther();  // they may have started a talk already
    REQUIRE(startTalk(one, other));
    life.pass(3);
    for (const Ref<Character>& who : life.friends)
        for (vec3 chair : chairs) CHECK(flatDistance(who->object().position(), chair) > 0.35f);
}

TEST_CASE("guests leave the bathroom while the player bathes") {
    Company life;
    life.go(vec3(5.6f, 0, 1.2f));
    life.take(2);
    takePose(life.player(), Pose::bathe);
    auto allOutside = [&] {
        constexpr float door = 6.6f;
        return std::all_of(life.friends.begin(), life.friends.end(),
                           [](const auto& one) { return one->object().position().x > door; });
    };
    CHECK(life.within(15, allOutside));
    takePose(life.player(), Pose::stand);
    life.pass(4);
    CHECK(allOutside());
}

namespace {
void goToBed(Character& who, const ObjectRef& bed) {
    who.seat = takeSeat(who, bed);
    lieDownOn(who, *bed);
    takePose(who, Pose::sleep);
}
}  // namespace

TEST_CASE("who may follow the player to which places, and where pictures are allowed") {
    Life life;
    Main& main = *life.main;
    Character& player = life.player();
    const Character &pupil = *person(4), &teacher = *person(Main::TeacherStartNo),
                    &nurse = *person(Main::TeacherStartNo + Main::classMax + 2);
    REQUIRE(nurse.type == CharaType::nurse);
    const ObjectRef infirmaryBed = find("/School")->findNamed("infirmary bed")->findNamed("lying place"),
                    ownBed = main.pointAt(point::bed2);
    constexpr vec3 street(20, 0, 20), living(9, 0, 6), flat(3.8f, 0, 75), infirmary(-113, 0, 24);
    struct Row {
        const char* where;
        vec3 at;
        ObjectRef bed;
        bool pupil, teacher, nurse, pictures;
    };
    for (const Row& row : std::initializer_list<Row>{{"street", street, {}, true, true, true, true},
                                                     {"infirmary", infirmary, {}, true, true, true, true},
                                                     {"bed there", infirmary, infirmaryBed, false, false, true, false},
                                                     {"home", living, {}, true, false, false, true},
                                                     {"own bed", living, ownBed, false, false, false, false},
                                                     {"flat", flat, {}, true, false, false, true}}) {
        CAPTURE(row.where);
        life.go(row.at);
        if (row.bed) goToBed(player, row.bed);
        CHECK(mayFollow(pupil, player) == row.pupil);
        CHECK(mayFollow(teacher, player) == row.teacher);
        CHECK(mayFollow(nurse, player) == row.nurse);
        CHECK(whyNotLook(player, *Camera::main()).empty() == row.pictures);
        takePose(player, Pose::stand);
        player.seat.giveBack();
        life.pass(1);
    }
}

TEST_CASE("friends wait outside while the player lies in bed, and leave for the night") {
    Company life;
    const Character& player = life.player();
    life.go(vec3(5.5f, 0, 6));
    life.take(3);
    goToBed(life.player(), life.main->pointAt(point::bed2));
    auto areIn = [&](bool in) {
        return std::ranges::all_of(life.friends, [&](const auto& one) {
            return (one->object().position().x > 3.5f && one->object().position().x < 7.5f) == in;
        });
    };
    CHECK(life.within(15, [&] { return areIn(false); }));
    life.pass(30);
    CHECK((areIn(false) && life.allComeAlong()));
    takePose(life.player(), Pose::stand);
    life.player().seat.giveBack();
    CHECK(life.within(15, [&] { return areIn(true); }));
    life.main->leapTo(clockAt(21));
    goToBed(life.player(), life.main->pointAt(point::bed2));
    CHECK(life.within(30, [&] { return companyOf(player).empty(); }));  // they walk out first
}

TEST_CASE("a person called by phone waits outside the bathroom, but not into the night") {
    for (const bool isAsked : {true, false}) {
        Company life;
        CAPTURE(isAsked);
        life.take(1);
        Character& guest = *life.friends[0];
        sendByeBye(life.player());
        life.pass(5);  // the guest waves goodbye
        life.go(vec3(5.6f, 0, 1.2f));
        life.main->warp(guest, vec3(16, 0, 5));
        takePose(life.player(), Pose::bathe);
        life.main->cc = life.player();
        life.main->callContact(guest.no);
        life.pass(60);
        REQUIRE(comesWhenCalled(guest, life.player()));
        CHECK(guest.object().position().x > 6.6f);  // outside the door
        if (isAsked) {
            sendFollowMe(life.player());
            life.pass(1);
            CHECK(comesAlong(guest, life.player()));
        } else {
            life.main->leapTo(clockAt(22, 5));
            CHECK(life.within(10, [&] { return !comesWhenCalled(guest, life.player()); }));
        }
    }
}

TEST_CASE("an adult who follows the player doesn't come into a home") {
    constexpr int home = 27;
    for (const bool walks : {true, false}) {
        Company life;
        CAPTURE(walks);
        life.go(vec3(16, 0, 5));
        Character& teacher = *person(Main::TeacherStartNo);
        life.main->leapTo(clockAt(15, 40));
        life.pass(1);
        teacher.hungry = teacher.urine = 0;
        life.main->warp(teacher, vec3(17, 0, 5));
        send(teacher, st::FollowMe, life.player());
        life.pass(1);
        REQUIRE(comesAlong(teacher, life.player()));
        walks ? life.go(vec3(11, 0, 5)) : void(goTo(*life.main, life.player(), home));
        CHECK(life.within(10, [&] { return !comesAlong(teacher, life.player()); }));
        life.pass(5);
        CHECK(!isHomeAt(teacher.object().position()));
    }
}

TEST_CASE("guests stay when the player skips the evening, and leave when the player goes to bed") {
    Company life;
    life.take(2);
    life.main->leapTo(clockAt(19, 5));
    life.pass(1);
    CHECK(life.allComeAlong());
    life.main->leapTo(clockAt(21));
    life.pass(2);
    CHECK(life.allComeAlong());
    for (const Ref<Character>& who : life.friends)
        CHECK(flatDistance(who->object().position(), life.player().object().position()) < 3);
    goToBed(life.player(), life.main->pointAt(point::bed2));
    CHECK(life.within(15, [&] { return companyOf(life.player()).empty(); }));
}

TEST_CASE("the menu takes friends along, but not into a restroom for the other sex") {
    Company life;
    life.take(1, 1 - life.player().sex);
    const Character& companion = *life.friends[0];
    auto away = [&] { return flatDistance(companion.object().position(), life.player().object().position()); };
    constexpr int park = 56;
    REQUIRE(goTo(*life.main, life.player(), park));
    life.pass(0.3f);
    CHECK(away() < 3);
    const ObjectRef restroom = findAny(life.player().sex ? "MensToiletArea" : "WomensToiletArea");
    REQUIRE(restroom);
    goTogether(life.player(), restroom->toWorld({0, -1.2f, 0}));
    life.pass(0.3f);
    CHECK(away() > 10);
    CHECK(life.player().gameMessage->text().find(Character::getName(companion.no)) != std::string::npos);
}

TEST_CASE("friends in or in front of a vehicle aren't hurt when the player drives off") {
    for (int code : {int(vehicle::car), int(vehicle::helicopter)}) {
        Company life;
        CAPTURE(code);
        life.go(vehicleAt(code)->position() + vec3(0, 0, 1.5f));
        life.take(3);
        becomeLovers(life.player(), *life.friends[0]);
        for (size_t i : {1, 2})  // right in front of the bonnet
            life.friends[i]->object().setPosition(vehicleAt(code)->toWorld({float(i) - 1.5f, 0, 2.6f}));
        mountVehicle(life.player(), code);
        for (vec2 way : {vec2(0, 1), vec2(1, 0), vec2(-1, -0.5f)}) life.push(way, 1);
        CHECK(life.allUnhurt());
        CHECK(life.player().ridingLover == life.friends[0]->no);
        getOff(life.player());
        CHECK(life.allComeAlong());
    }
}

TEST_CASE("friends fill the seats of the jeep, and get off with the player") {
    Company life;
    life.go(vehicleAt(vehicle::car)->position() + vec3(0, 0, 1.5f));
    life.take(4);
    becomeLovers(life.player(), *life.friends[3]);
    mountVehicle(life.player(), vehicle::car);
    CHECK(life.player().ridingLover == life.friends[3]->no);
    life.push({0, 1}, 2);
    for (const Ref<Character>& one : life.friends) CHECK(one->object().parent() == vehicleAt(vehicle::car));
    getOff(life.player());
    life.pass(1);
    CHECK(life.allComeAlong());
}

TEST_CASE("passengers react to the driver's crime, and get off once the jeep halts") {
    Company life;
    life.go(vehicleAt(vehicle::car)->position() + vec3(0, 0, 1.5f));
    life.take(1);
    const Character& witness = *life.friends[0];
    mountVehicle(life.player(), vehicle::car);
    input::sendAxis("left y", 1);
    life.pass(0.5f);
    life.player().setNowMurder();
    CHECK(life.within(1, [&] { return isBeyondCall(witness); }));
    CHECK(witness.carrier);
    input::sendAxis("left y", 0);
    CHECK(life.within(3, [&] { return !witness.carrier; }));
}

TEST_CASE("friends follow the player beyond the edge of the town") {
    Company life;
    life.go(vec3(150, 0, 40), 90);
    life.take(2);
    for (int steps = 0; steps < 3; steps++) {
        life.player().object().setRotation(yaw(90));
        life.push({0, 1}, 5);
    }
    REQUIRE(life.player().object().position().x > 185);
    life.pass(5);
    for (const Ref<Character>& who : life.friends)
        CHECK(flatDistance(who->object().position(), life.player().object().position()) < 5);
}

TEST_CASE("a pupil in street shoes who is asked along changes into indoor shoes") {
    Life life;
    const ObjectRef lockers = find("/SCHOOL_ALL/SCHOOL_EQUIP/shoesLocker (0)");
    for (const vec3 place : {lockers->toWorld({0, 0, 2.5f}), life.main->getMyDesk(3)->toWorld({0, 0, -1})}) {
        life.go(place);
        Character& one = life.meet();
        REQUIRE(one.shoes == 0);
        send(one, st::FollowMe, life.player());
        CHECK(life.within(12, [&] { return one.shoes == 1; }));
        CHECK(life.within(8, [&] { return comesAlong(one, life.player()) && apart(one, life.player()) < 2; }));
        sendByeBye(life.player());
    }
}

TEST_CASE("friends go to their lesson, and come back to the player afterwards") {
    Company life;
    life.go(life.main->getMyDesk(life.player().no)->position());
    life.take(2);
    life.player().isSitdown = true;
    life.main->comingLesson = {Main::classMax, swimmingClub, 1};  // this lesson leaves every class in its own room
    life.main->leapTo(clockAt(7, 59));
    life.pass(1);
    for (const Ref<Character>& one : life.friends) send(*one, st::FollowMe, life.player());
    const auto learns = [](const auto& one) { return one->state == st::gotoClassRoom; };
    CHECK(life.within(40, [&] { return std::ranges::all_of(life.friends, learns); }));
    life.main->leapTo(clockAt(8, 29));
    CHECK(life.within(40, [&] { return life.allComeAlong(); }));
    // A bell that ends the friends' company says so in a message, wherever the player looks.
    request(*life.friends[0], st::gotoGate2);
    CHECK(life.player().gameMessage->text().find(Character::getName(life.friends[0]->no)) != std::string::npos);
}

TEST_CASE("a friend changes out of sportswear and comes back after a sports lesson") {
    Company life;
    life.take(1);
    Character& athlete = *life.friends[0];
    life.main->comingLesson = {Main::getMyClassNo(athlete.no) - 1, karateClub, 1};
    life.main->leapTo(clockAt(7, 59));
    life.pass(1);
    send(athlete, st::FollowMe, life.player());
    REQUIRE(life.within(90, [&] { return isInSportswear(athlete); }));
    send(athlete, st::freetime);  // as after a visit to the restroom
    CHECK(life.within(10, [&] { return athlete.state == st::toKarateClub; }));
    life.main->leapTo(clockAt(8, 29));
    CHECK(life.within(40, [&] { return life.allComeAlong(); }));
    CHECK(!isInSportswear(athlete));
}

TEST_CASE("friends come back to the player after sweeping the school, unless their club meets") {
    Company life;
    life.take(2);
    life.friends[0]->clubNo = noClub;
    life.friends[1]->clubNo = gameClub;
    life.main->leapTo(clockAt(14, 20));
    life.pass(1);
    for (const Ref<Character>& one : life.friends) send(*one, st::FollowMe, life.player());
    life.pass(1);
    life.main->CleanSchool();
    const std::string excuse = "すぐ戻るね: " + Character::getName(life.friends[0]->no);
    CHECK(life.player().gameMessage->text().find(excuse) != std::string::npos);
    CHECK(life.within(20, [&] { return activityOf(*life.friends[0]) == st::cleanSchool; }));
    life.main->ClubTime();
    CHECK(life.within(60, [&] { return comesAlong(*life.friends[0], life.player()); }));
    CHECK(!comesAlong(*life.friends[1], life.player()));
    life.main->holiday();
    CHECK(life.within(20, [&] { return comesAlong(*life.friends[0], life.player()); }));
}

TEST_CASE("a boy waits outside the girls' restroom for the player, and then follows again") {
    Company life;
    REQUIRE(life.player().sex == 0);
    const vec3 inside = find("/School/Toilet/Toilet01")->position(), corridor(-137, 0, 18);
    life.go(corridor);
    life.take(1, 1);
    const Character& boy = *life.friends[0];
    life.player().object().setPosition(inside);
    CHECK_FALSE(life.within(15, [&] { return boy.inWomensToilet; }));
    CHECK(life.allComeAlong());
    life.player().object().setPosition(corridor + vec3(8, 0, 0));
    CHECK(life.within(15, [&] { return flatDistance(boy.object().position(), corridor + vec3(8, 0, 0)) < 2.5f; }));
}

TEST_CASE("a break-up ends the love on both sides, and deletes the pet name") {
    Company life;
    life.take(2);
    Character &player = life.player(), &first = *life.friends[0], &next = *life.friends[1];
    becomeLovers(player, first);
    life.main->env1.loverName = "Honey";
    changeRating(first, player, -700);
    CHECK(life.within(6, [&] { return first.lover < 0 && player.lover < 0; }));
    CHECK(life.main->env1.loverName.empty());
    CHECK_FALSE(comesAlong(first, player));
    becomeLovers(player, first);
    becomeLovers(next, first);  // the partner who was left has nobody
    CHECK(player.lover == -1);
}

TEST_CASE("the player's partner stays one until they notice another one") {
    Company life;
    life.take(2);
    Character &player = life.player(), &first = *life.friends[0], &next = *life.friends[1];
    becomeLovers(player, first);
    becomeLovers(player, next);
    CHECK(first.lover == player.no);
    CHECK(player.lover == next.no);
    partFrom(next, player);
    CHECK(player.lover == first.no);
    becomeLovers(player, next);
    partFrom(first, player);
    CHECK(first.lover == -1);
    CHECK(player.lover == next.no);
}

TEST_CASE("the player can buy a drink, pick things up and crouch beside a friend") {
    Company life;
    life.take(1);
    Character& friendly = *life.friends[0];
    auto offers = [&](vec3 place, const char* what) {
        life.player().object().setPosition(place);
        return life.within(4, [&] {
            friendly.stopTaklingEachOther();  // neither is busy with a talk
            friendly.timer2 = 60;
            friendly.object().setPosition(place + life.player().object().forward() * 0.7f);
            return life.player().preAction1.find(what) != std::string::npos;
        });
    };
    const vec3 machine = find("/SCHOOL_ALL/RESTAURANT/cold")->position();
    life.player().object().setRotation(yaw(-90));  // the machine is behind the player's back
    CHECK(offers(machine - vec3(0.8f, 0, 0), "話す"));
    life.player().object().setRotation(yaw(0));
    CHECK(offers(machine - vec3(0.8f, 0, 0), "飲み物"));
    const ObjectRef apple = life.make("foods/apple", vec3(-60, 0.8f, 20.6f));  // behind the friend's school bag
    if (!friendly.holdItem2) friendly.stow(create("bag2"));
    CHECK(offers({-60, 0, 20}, "拾う"));
    destroy(apple);
    life.make("bag", vec3(-60, 0.3f, 20.4f));  // on the floor between the two
    CHECK(offers({-60, 0, 20}, "話す"));
    life.press("b");
    CHECK(life.player().isCrouch);
}

TEST_CASE("friends stand still around a crouching player") {
    Life life;
    Character& player = life.player();
    life.main->leapTo(clockAt(12, 30));
    life.pass(5);
    std::vector<Ref<Character>> friends;
    for (Character& one : everybody())
        if (one.type == student && one.no > 10 && friends.size() < 5) friends.push_back(person(one.no));
    for (const vec3 place : {vec3(-100, 0, 86.4f), vec3(11.2f, 0, -170), vec3(-52, 0, 28.4f)}) {
        CAPTURE(place.x);
        takePose(player, Pose::stand);
        life.main->warp(&player, place);
        for (const Ref<Character>& one : friends) {
            one->power = 100, one->hungry = one->urine = 0;
            one->stopTaklingEachOther(), one->timer2 = 60;  // friends who chat would come later
            if (one->state != st::FollowMe) send(*one, st::FollowMe, player);
            life.main->warp(one, place);
        }
        life.pass(3);
        life.push({0, 1}, 2), life.push({0, 0}, 0.1f);
        takePose(player, Pose::crouch);
        life.pass(8);
        std::vector<float> walked(friends.size());
        for (int frame = 0; frame < 240; frame++) {
            std::vector<vec3> from;
            for (const Ref<Character>& one : friends) from.push_back(one->object().position());
            Engine::frame();
            for (size_t i = 0; i < friends.size(); i++)
                walked[i] += flatDistance(from[i], friends[i]->object().position());
        }
        for (const float way : walked) CHECK(way < 0.5f);
    }
}

TEST_CASE("friends don't stand in each other in a selfie, even while the player walks") {
    Company life;
    life.go(mark::soccerField);
    life.take(4);
    Character& player = life.player();
    for (size_t i = 0; i < life.friends.size(); i++)
        life.friends[i]->object().setPosition(
            player.object().toWorld({0.4f * float(i), 0, -2.5f - 0.5f * float(i % 2)}));
    raiseCamera(*life.main, player);
    life.main->selfieMode = true;
    float inEachOther = 0;
    for (int steps = 0; steps < 60; steps++) {
        input::sendAxis("left y", steps < 40 ? 1 : 0);
        life.pass(0.1f);
        for (const Ref<Character>& one : life.friends)
            for (const Ref<Character>& other : life.friends)
                if (one->no < other->no && flatDistance(one->object().position(), other->object().position()) < 0.25f)
                    inEachOther += 0.1f;
    }
    input::sendAxis("left y", 0);
    CHECK(inEachOther < 0.35f);
}

TEST_CASE("friends stay in the picture during a selfie, even when others join") {
    Company life;
    life.go(mark::soccerField);
    life.take(2);
    int passersBy = 0;
    for (Character& one : everybody()) {
        if (passersBy == 4 || one.type != student || one.no == life.player().no) continue;
        if (!isFree(one) || comesAlong(one, life.player())) continue;
        const vec3 there = life.player().object().position();
        life.stand(one, there + yaw(45 + 90 * float(passersBy++)) * vec3(0, 0, 1), there);
    }
    for (const Ref<Character>& one : life.friends)  // these come last
        one->object().setPosition(life.player().object().toWorld({0, 0, -10}));
    raiseCamera(*life.main, life.player());
    life.main->selfieMode = true;
    life.pass(8);
    for (int seconds = 0; seconds < 30; seconds++) {
        life.pass(1);
        for (const Ref<Character>& one : life.friends) {
            const vec3 place = life.player().object().toLocal(one->object().position());
            CHECK(std::abs(place.x) < 0.55f * (1 - place.z));  // the camera is a metre ahead
        }
    }
}

TEST_CASE("friends don't stand between the player and the camera in a selfie, even at a wall") {
    Company life;
    life.take(2);
    for (const vec4 wall : {vec4(-65.13f, 0, 16, 270), {-52.05f, 0, 32.5f, 180}, {-17.42f, 0, 58.12f, 180}}) {
        CAPTURE(wall.x);
        lowerCamera(*life.main, life.player());
        life.go(vec3(wall), wall.w);
        for (const Ref<Character>& one : life.friends)
            life.main->warp(one, life.player().object().toWorld({0.3f * float(one->no % 2), 0, 1.2f}));
        raiseCamera(*life.main, life.player());
        life.main->selfieMode = true;
        life.pass(5);
        for (const Ref<Character>& one : life.friends)
            CHECK(life.player().object().toLocal(one->object().position()).z < 0.2f);
    }
}

TEST_CASE("on the Ferris wheel a photo shows the friend's face, and a selfie the player's") {
    Company life;
    life.go(mark::wheelBoarding);
    life.take(1);
    Character& player = life.player();
    boardFerrisWheel(player);
    life.pass(3);
    REQUIRE(carrierOf(*life.friends[0]));
    raiseCamera(*life.main, player);
    const Object& eye = *player.cameraTransform;
    for (const Character* who : {&*life.friends[0], &player}) {
        life.main->selfieMode = who == &player;
        life.pass(3);
        CHECK(glm::dot(eye.forward(), normalized(who->playerHead->position() - eye.position())) > 0.9f);
    }
}

TEST_CASE("a dancer stays in place when somebody sits next to them") {
    Company life;
    life.go({-66, 0, -62});
    Character &dancer = life.player(), &sitter = life.meet();
    for (const bool sits : {false, true}) {
        if (sits) takePose(sitter, Pose::sit);
        sitter.object().setPosition(dancer.object().position() - dancer.object().right() * (sits ? 0.75f : 4.f));
        int travels = 0;
        for (int i = 0; i < 40; i++) {
            Main::dance(dancer.no);
            travels += dancer.anim->rootMotion;
            dancer.anim->rootMotion = false;
        }
        CHECK((travels == 0) == sits);
    }
}

TEST_CASE("friends crouch beside a crouching player, but not during the player's arrest") {
    Company life;
    life.take(1);
    Character& player = life.player();
    takePose(player, Pose::crouch);
    life.pass(1);
    CHECK(life.friends[0]->isCrouch);
    player.anim->set("Crouch", false);
    player.anim->set("APPREHENDED", true);
    life.pass(1);
    CHECK(player.isCrouch);
    CHECK(!life.friends[0]->isCrouch);
}

TEST_CASE("a talk waits for the player's choice, unless the other person has a lesson or it is late") {
    constexpr struct {
        float clock;
        int activity;
        bool waits;
    } cases[] = {{clockAt(8, 40), st::library, true},
                 {clockAt(11, 5), st::library, false},  // this lesson is never replaced by an assembly
                 {clockAt(11, 5), st::gotoClassRoom, true},
                 {clockAt(19, 30), st::cafe, true},
                 {clockAt(20, 30), st::cafe, false}};
    Life life;
    for (const auto& one : cases) {
        CAPTURE(one.clock);
        CAPTURE(st::name(one.activity));
        life.main->leapTo(one.clock);
        life.pass(1);
        life.go("/WayPoint/SpawnP");
        Character& other = life.meet();
        other.state = one.activity;
        REQUIRE(startTalk(life.player(), other));
        life.pass(25);
        CHECK(life.player().isCommunicate == one.waits);
        life.player().stopTaklingEachOther();
    }
}
