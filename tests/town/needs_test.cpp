// What people do about hunger and a full bladder.
#include "core/first_day.h"
#include "engine/render/effects.h"
#include "npc/room.h"
#include "town/errands.h"
#include "ui/texts.h"
#include "world/markers.h"
#include "world/seats.h"

namespace {
// Builds on Room with short helpers that put a person into an exact need and run the frames until
// it is met.
struct Needy : Room {
    /// A person with this one wish.
    Ref<Character> sent(int slot, const Kind& kind, vec3 at, int state, ObjectRef goal) {
        Ref<Character> who = add(slot, kind, at);
        // The needs below are written only after this first frame, so nothing that happens in it
        // can replace them.
        frames(1);
        who->hungry = 60;
        who->money = 200;
        who->power = 50;
        who->state = state;
        who->goal = goal;
        return who;
    }
    // Counts 60 frames to the second and stops early once the state is reached. Running out of
    // time isn't reported, so callers have to check the state or its effects themselves.
    void until(Ref<Character> who, int state, int seconds) {
        for (int i = 0; i < seconds * 60 && who->state != state; i++) frames(1);
    }
};
}  // namespace

TEST_CASE_FIXTURE(Needy, "a hungry person buys a snack for $1.2 from the clerk and eats it") {
    ObjectRef counter = createObject("shop2", createObject("School"));
    Ref<Character> clerk = add(54, {.type = ::clerk}, {0, 0, 1});
    Main::shopperNo = 54;
    frames(1);
    clerk->money = 0;
    Ref<Character> rich = sent(5, {}, {8, 0, 0}, st::gotoShop, counter),
                   poor = sent(6, {}, {9, 0, 0}, st::gotoShop, counter);
    // One below the price of 120, so this shopper just fails to afford the snack, while the 200
    // that sent() gave to the other leaves 80.
    poor->money = 119;
    rich->shoes = poor->shoes = 1;
    // The goals are chosen last, when money and shoes already have the values that the choice
    // should see.
    rich->newGoal();
    poor->newGoal();
    frames(60);
    CHECK(poor->state == st::freetime);
    until(rich, st::freetime, 120);
    CHECK(rich->state == st::freetime);
    CHECK(rich->money == 80);
    CHECK(poor->money == 119);
    CHECK(clerk->money == 120);
    CHECK(rich->hungry < 20);
    CHECK(!rich->holdItem);
    CHECK(main->till == -1);
}

TEST_CASE_FIXTURE(Needy, "a person whose snack is stolen gives no thanks for the meal") {
    Ref<Character> who = sent(5, {}, {8, 0, 0}, st::freetime, nullptr), thief = add(6, {}, {9, 0, 0});
    const ObjectRef snack = create("foods/Onigiri");
    who->takeInHand(snack);
    who->wait = true;  // begins no other meal
    who->start(haveSnack(*who));
    bool isRobbed = false, gaveThanks = false;
    // doctest runs the whole body once for each subcase, so one run ends with isRobbed false and
    // the other with it true.
    SUBCASE("it is left in peace") {}
    SUBCASE("somebody takes it after the first bite") { isRobbed = true; }
    frames(11 * 60);
    // The theft has to fall into the meal: if the snack were already gone after 11 seconds, the
    // second subcase would prove nothing.
    REQUIRE(who->holdItem == snack);
    if (isRobbed) thief->takeInHand(snack);
    // The thanks may show only briefly, so the text is read after each frame and one match is
    // enough.
    for (int i = 0; i < 20 * 60; i++) {
        frames(1);
        gaveThanks |= who->fukidasi->text() == words("ごちそうさま！", "Gochisosama!");
    }
    CHECK(gaveThanks != isRobbed);
}

TEST_CASE_FIXTURE(Needy, "a person with a snack in hand eats it even when not hungry") {
    Ref<Character> who = sent(5, {}, {8, 0, 0}, st::freetime, nullptr);
    who->hungry = 5;
    who->takeInHand(create("foods/Onigiri"));
    for (int i = 0; i < 180 * 60 && who->holdItem; i++) frames(1);
    CHECK(!who->holdItem);
}

TEST_CASE_FIXTURE(Needy, "two people use the only restroom cabin one after the other") {
    for (const char* name : {"64 cabin", "65 hall"}) {
        ObjectRef mark = createObject(name, landmarks->object().childNamed("wayPoints"));
        // The second character is '4' in "64 cabin" and '5' in "65 hall", so only the cabin is
        // moved.
        if (name[1] == '4') mark->setPosition({5, 0, 5});
    }
    landmarks->onStart();
    Ref<Character> first = sent(5, {}, {1, 0, 0}, st::actToilet, landmark(landmarks, 65)),
                   second = sent(6, {}, {-3, 0, 0}, st::actToilet, landmark(landmarks, 65));
    for (Ref<Character> who : {first, second}) {
        who->urine = 85;
        who->newGoal();
    }
    const Object& cabin = *landmark(landmarks, mark::girlsRoom2Cabin);
    for (int i = 0; i < 1200 && whoHas(cabin) < 0; i++) frames(1);
    const int inside = whoHas(cabin);
    // Either of the two may reach the cabin first, so the roles follow from who is inside: if it
    // is 5, then 6 waits.
    Ref<Character> waits = inside == 5 ? second : first, goes = inside == 5 ? first : second;
    frames(180);
    CHECK(waits->urine > 80);
    // Calling the occupant away must free the cabin as well, so that the other one holds it a
    // second later.
    goes->newGoal0(st::gotoGate, nullptr);
    frames(60);
    CHECK(whoHas(cabin) == waits->no);
    until(waits, st::freetime, 60);
    CHECK(waits->urine < 5);
    CHECK(whoHas(cabin) == -1);
}

TEST_CASE("a player with a full bladder is taken to the nearest restroom") {
    FirstDay day;
    day.play();
    Ref<Character> player = person(Character::playerNo);
    day.main->warp(player, {-120, 0, 12});
    player->urine = 100;
    player->emotion = 0;
    for (int i = 0; i < 3; i++) Engine::frame();
    CHECK(player->urine < 1);
    // The emotion started at 0, so this is the whole cost of the accident. Approx scales its
    // epsilon with the value, which allows about 0.01 * (1 + 20) = 0.21 either way.
    CHECK(player->emotion == doctest::Approx(-20).epsilon(0.01));
    CHECK(player->inWomensToilet);
    CHECK(!player->wait);

    const vec3 beach(-60, 0, -190);  // far away from every restroom
    day.main->warp(player, beach);
    player->urine = 100;
    player->grumbled = -1000;
    // With the bubble emptied first, text found after the three frames must have come from them.
    player->showTalkText("");
    for (int i = 0; i < 3; i++) Engine::frame();
    CHECK(flatDistance(player->object().position(), beach) < 3);
    CHECK(!player->fukidasi->text().empty());

    player->isSleep = true;  // sleepers aren't taken out of bed
    player->urine = 100;
    for (int i = 0; i < 3; i++) Engine::frame();
    CHECK(player->urine >= 100);
}

TEST_CASE("a person who finds no free chair at lunch goes to their own seat") {
    FirstDay day;
    day.play();
    std::vector<Seat> taken;
    // What takeSeat returns is kept until the test ends, so the seats outlive this loop and stay
    // taken during the search below.
    for (const ObjectRef& place : Main::freeSeat) taken.push_back(takeSeat(*person(Character::playerNo), place));
    for (const int no : {1, Main::TeacherStartNo, Main::TeacherStartNo + 1}) {
        CAPTURE(no);
        Ref<Character> who = person(no);
        who->state = st::gotoShop;
        who->getSeat();
        REQUIRE(who->goal);
        CHECK(who->goal->getAbove<chair>());
    }
}
