// Both sides of the counter in the real world, with a gamepad: the player serves, is served, and uses tickets.
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "character/walking.h"
#include "core/first_day.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "items/kinds.h"
#include "items/tray.h"
#include "npc/requests.h"
#include "town/errands.h"
#include "town/service.h"
#include "world/animals/drone.h"
#include "world/desk.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/seats.h"

namespace {
// Sets up a day at 11:33 (11.55 hours) with a player who can pay and a crowd that isn't hungry.
// The helpers then act as a player would: they move, wait for the prompts to follow, require the
// right one and press its button.
struct Town : FirstDay {
    Ref<Character> player;
    Town() {
        play();
        player = person(Character::playerNo);
        player->money = 5000;
        main->leapTo(11.55f * 3600);  // lunch has just begun
        pass(0.1);
        // Done after the leap and a short pass, so that hunger which either of them might add is
        // cleared too.
        for (Character& who : everybody()) who.hungry = 0;  // leaves the tables to the guests of the test
        pass(8);
    }
    // Both prompts are joined before the search, so it doesn't matter which of the two shows the
    // words.
    bool offers(std::string_view words) {
        return (player->preAction1 + player->preAction2).find(words) != std::string::npos;
    }
    /// Places the player as near as possible, facing the thing.
    void standBefore(const ObjectRef& thing) {
        vec3 spot = thing->position();
        // The search starts near the floor instead of at the height of the thing, which may lie on
        // a counter, and accepts walkable ground up to 1.5 away.
        nav::nearest({spot.x, 0.1f, spot.z}, 1.5f, spot);
        player->object().setPosition(spot);
        player->object().setRotation(yaw(yawOf(thing->position() - spot)));
        pass(0.6);
    }
    // The guest can pay, is hungry enough to eat and has no reason to leave for a restroom. The
    // tests use kind 1 for burgers and 0 for the canteen; the 1000 is what their later sums of
    // money start from.
    void guestAt(int slot, int kind) {
        Ref<Character> guest = person(slot);
        guest->hungry = 60;
        guest->urine = 0;
        guest->money = 1000;
        guest->cafeType = kind;
        send(*guest, st::cafe);
    }
    /// Stops a clerk who would do the player's work.
    void keepAway(int clerk) { person(clerk)->wait = person(clerk)->freeze = true; }

    void take(const char* piece) {
        ObjectRef there;
        // The loop doesn't stop at a match, so if several pieces share the name, the last one is
        // used.
        for (Object& one : find("/menus")->children())
            if (one.tag() == "CafeFood2" && one.name() == piece) there = one;
        REQUIRE(there);
        standBefore(there);
        CAPTURE(piece);
        REQUIRE(offers("を選ぶ"));
        press("a");
    }
    // Takes the pieces from the bottom up, as the name of the dish demands. A name that begins
    // with "double_cheese" meets every condition but the one for fish: bun, two chopped_steak, two
    // cheese, bun2. A plain "burger" needs only bun, chopped_steak and bun2.
    void heapUp(std::string_view burger) {
        const bool isDouble = burger.starts_with("double");
        take("bun");
        take(burger == "fish_burger" ? "fish" : "chopped_steak");
        if (isDouble) take("chopped_steak");
        if (burger.find("cheese") != burger.npos) take("cheese");
        if (burger.find("double_cheese") != burger.npos) take("cheese");
        take("bun2");
        CHECK(dishIn(player->holdItem) == burger);
    }
    void sitDownAt(const ObjectRef& table) {
        // A step to the right of the table and turned towards it, which is close enough for the
        // prompt to sit down.
        player->object().setPosition(table->position() + table->right() * 0.7f);
        player->LookAtNow(table);
        pass(0.6);
        REQUIRE(offers("座る"));
        press("a");
        pass(0.5);
    }
    /// Beside the chair, where clerks stand, or on the other side if a neighbour sits nearer.
    void bringTo(const Ref<Character>& guest) {
        for (float side : {0.7f, -0.7f}) {
            player->object().setPosition(guest->object().position() + guest->object().right() * side);
            player->LookAtNow(guest->no);
            pass(0.6);
            if (offers("渡す")) break;
        }
        // Fails if neither side brought up the prompt. After a break the player still stands where
        // it appeared, so the button acts on this guest.
        REQUIRE(offers("渡す"));
        press("a");
    }
};
}  // namespace

TEST_CASE_FIXTURE(Town, "the player makes and serves the burgers that guests order") {
    // With clerk 66 held back, only the player can fill these orders.
    keepAway(66);
    const int taken = main->env1.shopMoney[1];
    for (int slot = 10; slot < 20; slot++) guestAt(slot, 1);
    for (int slot = 10; slot < 20; slot++) {
        CAPTURE(slot);
        Ref<Character> guest = person(slot);
        REQUIRE(within(90, [&] { return guest->ordered.stage == Order::asked; }));
        const std::string wish = guest->ordered.dish;
        const int before = player->money;
        if (slot == 13) {
            // The wrong dish must differ from the wish whatever that is, so a fish_burger is made
            // unless the guest asked for exactly this.
            heapUp(wish == "fish_burger" ? "burger" : "fish_burger");
            bringTo(guest);
            CHECK(player->money == before);
            // A refused dish has to leave the guest's hand and the order has to be open again. The
            // wish noted above is then served, so it must not have changed in between.
            REQUIRE(within(15, [&] { return guest->ordered.stage == Order::asked && !guest->holdItem; }));
        }
        heapUp(wish);
        if (slot == 16) {  // served over the back of the chair
            player->object().setPosition(guest->object().position() - guest->object().forward() * 1.1f);
            player->LookAtNow(guest->no);
            pass(0.6);
            CHECK(offers("渡す"));
        }
        bringTo(guest);
        CHECK(player->money > before);
        CHECK(!player->holdItem);
        // Read right after serving, so that the drop of more than 40 can come only from this meal.
        const float hungry = guest->hungry;
        CHECK(within(20, [&] { return guest->hungry < hungry - 40; }));
        // 1000 less the price of 150. The refused dish of guest 13 must not have cost anything.
        CHECK(guest->money == 850);
    }
    // Ten guests at 150 each; the shop's takings are compared with those before the test, as they
    // needn't start at zero.
    CHECK(main->env1.shopMoney[1] == taken + 1500);
}

TEST_CASE_FIXTURE(Town, "the clerk serves guests in turn, but the player first") {
    keepAway(66);
    // Waiting for one order before the next guest is sent fixes the turn: 12 has asked before 10.
    for (int slot : {12, 10}) {
        guestAt(slot, 1);
        REQUIRE(within(90, [&] { return person(slot)->ordered.stage == Order::asked; }));
    }
    Ref<Character> next = person(12);
    SUBCASE("others") {}
    SUBCASE("last those to whom the player brings what they would like") {
        // The player holds a burger, which suits 12 and not 10. So 10 moves ahead although 12
        // asked earlier.
        person(12)->ordered.dish = "burger", person(10)->ordered.dish = "fish_burger";
        player->takeInHand(makeDish(Counter::burgerShop, "burger"));
        next = person(10);
    }
    SUBCASE("the player, who has to free a hand first") {
        // With the wand in hand the player can sit but not order: the stage stays at none until
        // itemDelete frees the hand, and then becomes asked without another call.
        player->takeInHand(create("Wand"));
        // The test for isSitdown inside the loop makes the player settle at the first free table
        // with a chair of type 1 and pass over the rest.
        for (const ObjectRef& table : main->CafeChair)
            if (!player->isSitdown && table && table->getBelow<chair>()->type == 1 && !isTaken(*table, *player)) {
                settle(*player, *table);
                orderAtTable(*player, *table);
            }
        pass(0.2);
        CHECK(player->ordered.stage == Order::none);
        player->itemDelete();
        pass(0.2);
        REQUIRE(player->ordered.stage == Order::asked);
        next = player;
    }
    // The clerk is let go only when all the orders are in place, so the choice is made among all
    // of them at once.
    person(66)->wait = person(66)->freeze = false;
    // A negative number means that no clerk has taken the order yet.
    const auto isServed = [](const Ref<Character>& one) { return one->ordered.clerk >= 0; };
    REQUIRE(within(60, [&] { return isServed(person(12)) || isServed(person(10)) || isServed(player); }));
    CHECK(isServed(next));
}

TEST_CASE_FIXTURE(Town, "the player sells each guest at a stand the sweet they ask for") {
    const Ref<Store> stand = main->standStores[0];
    player->object().setPosition(stand->object().position());
    pass(0.6);
    // Standing at the stand's own position is what makes the player its keeper; without this the
    // guests' orders wouldn't be the player's to fill.
    REQUIRE(main->playerStandStoreNo == 0);
    for (int slot = 10; slot < 20; slot++) {
        CAPTURE(slot);
        Ref<Character> guest = person(slot);
        guest->money = 1000;
        guest->urine = 0;
        guest->standNo = 0;
        guest->object().setPosition(stand->waitPoint->position());
        send(*guest, st::StandStore);
        REQUIRE(within(30, [&] { return guest->ordered.stage == Order::asked; }));
        // Picks the first sweet whose match with the order equals isRight, so false gives the
        // first wrong one. The return after the button press keeps it to one sale.
        auto sell = [&](bool isRight) {
            for (const ObjectRef& sweet : stand->items) {
                if ((sweet->name().text() == guest->ordered.dish) != isRight) continue;
                // The place lies 0.8 behind the sweet, on the keeper's side, at the height of the
                // stand and not of the counter top. The turn depends on the slot: 10 % 3 - 1 = 0
                // looks straight ahead, 11 gives 90 degrees and 12 gives -90.
                vec3 spot = sweet->position() - stand->object().forward() * 0.8f;
                spot.y = stand->object().position().y;
                // also from the side, as a player who walks along the counter
                player->object().setPose(spot, stand->object().rotation() * yaw(float(slot % 3 - 1) * 90));
                pass(0.6);
                CAPTURE(sweet->name().text());
                CAPTURE(player->preAction1 + player->preAction2);
                REQUIRE(offers("を選ぶ"));
                return press("a");
            }
        };
        const int before = player->money;
        if (slot == 13) {
            sell(false);
            CHECK(player->money == before);
            // Remembered while the guest still holds it, because the hand is empty once the sweet
            // has been refused.
            const ObjectRef thrown = guest->holdItem;
            REQUIRE(within(15, [&] { return guest->ordered.stage == Order::asked && !guest->holdItem; }));
            destroy(thrown);  // or the player would be offered to pick it up
        }
        sell(true);
        CHECK(player->money >= before + 150);
        // The guest pays 120 of the 1000, while the player must gain at least 150, so the two
        // amounts are checked separately.
        CHECK(within(5, [&] { return guest->money == 880; }));
        // The next guest comes only when the stand has let go of this one, or two orders would
        // overlap.
        CHECK(within(15, [&] { return stand->orderNo == -1; }));
    }
}

TEST_CASE_FIXTURE(Town, "hungry people at the beach come to the stand that the player runs") {
    const Ref<Store> stand = main->standStores[1];
    for (int slot = 10; slot < 14; slot++) {
        Ref<Character> guest = person(slot);
        guest->urine = 0;
        guest->hungry = 30;
        main->warp(*guest, landmark(guest->main2, mark::beach)->position());
        // The guests are sent to the sea and not to the stand: hunger alone has to bring them to
        // it.
        send(*guest, st::sea);
    }
    player->object().setPosition(stand->object().position());
    int served = 0;
    // The condition does the work itself: whenever it is asked, it serves the guest whose turn it
    // is, if that one is waiting. Three of the four guests have to be served in time.
    CHECK(within(200, [&] {
        Ref<Character> guest = person(stand->orderNo);
        if (guest && isWaitingFor(*guest, Counter::stand))
            served += serve(*guest, makeDish(Counter::stand, guest->ordered.dish));
        return served == 3;
    }));
}

TEST_CASE_FIXTURE(Town, "a clerk placed behind a stand stays there instead of walking on") {
    const Object& stand = main->standStores[1]->object();
    Character& clerk = *person(Main::shopperNo3);
    runTo(clerk, stand.toWorld({0, 0, 12}));
    // Makes sure that the clerk is still on the way; otherwise there would be no walk that could
    // carry them off again.
    REQUIRE_FALSE(clerk.isGoal);
    player->object().setPosition(stand.toWorld({0, 0, 5}));
    standBehind(clerk, stand);
    // The condition describes leaving the place by more than 0.1, so it has to stay false for the
    // whole three seconds.
    CHECK_FALSE(within(3, [&] { return glm::distance(clerk.object().position(), stand.position()) > 0.1f; }));
}

TEST_CASE_FIXTURE(Town, "the player can buy from any place in front of a stand's counter") {
    const Object& stand = main->standStores[1]->object();
    standBehind(*person(Main::shopperNo3), stand);
    player->money = 1000;
    // Places in the stand's own axes, where positive z lies in front of the counter: straight
    // before it, then closer and to either side. The half turn below makes the player face the
    // stand.
    for (const vec3 place : {vec3(0, 0, 2), vec3(0.1f, 0, 1.6f), vec3(0.3f, 0, 1.45f), vec3(-0.5f, 0, 1.45f)}) {
        CAPTURE(place.x);
        CAPTURE(place.z);
        player->object().setPose(stand.toWorld(place), stand.rotation() * yaw(180));
        pass(1.5);
        CAPTURE(player->preAction1 + player->preAction2);
        CHECK(offers("買う"));
    }
}

TEST_CASE_FIXTURE(Town, "a stand's clerk makes room when the player steps behind the counter") {
    const Object &stand = main->standStores[1]->object(), &clerk = person(Main::shopperNo3)->object();
    const auto isBehind = [&] { return glm::distance(clerk.position(), stand.position()) < 0.1f; };
    // Beside the clerk, who is put on the stand's origin by the next line. Being this close must
    // drive the clerk more than 2 away, and only the player's move to the front lets them return.
    player->object().setPosition(stand.toWorld({0.7f, 0, -0.3f}));
    standBehind(*person(Main::shopperNo3), stand);
    CHECK(within(20, [&] { return glm::distance(clerk.position(), stand.position()) > 2; }));
    player->object().setPosition(stand.toWorld({0, 0, 5}));
    CHECK(within(20, isBehind));
}

TEST_CASE_FIXTURE(Town, "the player behind a store's counter can sit on the clerk's free seat") {
    for (const int slot : {Main::shopperNo, Main::shopperNo2}) {
        CAPTURE(slot);
        Ref<Character> clerk = person(slot);
        // The clerk is frozen before being moved, so they can't walk back and take the seat again
        // while the prompt is awaited.
        keepAway(slot);
        clerk->standUp();
        clerk->seat = {};
        clerk->object().setPosition(vec3(0));
        // One clerk's seat is found as their desk, the other's as a fixed point of the shop.
        const ObjectRef seat = slot == Main::shopperNo ? main->getMyDesk(slot) : main->pointAt(point::shop);
        player->object().setPosition(seat->position() + seat->forward() * 0.5f);
        pass(0.6);
        CAPTURE(player->preAction1 + player->preAction2);
        CHECK(offers("座る"));
    }
}

TEST_CASE_FIXTURE(Town, "the player can buy medicine and a drone from the shelf behind the counter") {
    const ObjectRef counter = main->pointAt(point::townStore);
    // The order matters: the drone is bought first at 2.4, the medicine then at 0. Exactly one
    // drone is expected after both purchases, so the second must not add another, and only the
    // second leaves medicine in the hand.
    for (const float aside : {2.4f, 0.f}) {
        player->object().setPose(counter->toWorld({aside, 0, 0.1f}), yaw(0));
        pass(1.5);
        CAPTURE(player->preAction1);
        REQUIRE(offers("(B)"));
        const int before = player->money;
        press("b");
        pass(0.5);
        CHECK(player->money < before);
        CHECK(everyOf<drone>().size() == 1);
        CHECK(isCalled(player->holdItem, {"medicine"}) == (aside == 0));
    }
}

TEST_CASE_FIXTURE(Town, "the player and their friends are served when they sit down in the canteen") {
    ObjectRef table;
    for (const ObjectRef& one : main->CafeChair)
        if (one && !table && one->getBelow<chair>()->type == 0) table = one;
    for (int slot : {10, 11}) {
        person(slot)->hungry = 60;
        person(slot)->urine = 0;
        person(slot)->money = 1000;
        person(slot)->state = st::FollowMe;
        // The friends need the player both as the goal they walk to and as the leader they follow;
        // nobody sends them to the canteen.
        person(slot)->goalNo = person(slot)->leaderNo = player->no;
    }
    player->hungry = 60;
    sitDownAt(table);
    REQUIRE(player->ordered.stage == Order::asked);
    const int before = player->money;
    float upright = 0;  // whether the dish was held upright on the way
    // There is no clerk to look at until one takes the order, hence the guard. The tilt is
    // overwritten at each call, so the value from the last look before the handover remains.
    REQUIRE(within(90, [&] {
        if (Ref<Character> clerk = person(player->ordered.clerk); clerk && clerk->holdItem)
            upright = clerk->holdItem->up().y;
        return player->holdItem;
    }));
    // The height of the up vector is the cosine of the tilt, so 0.95 allows about 18 degrees.
    CHECK(upright > 0.95f);
    pass(1);
    CHECK(player->money == before - 150);
    for (int slot : {10, 11}) {
        CHECK(within(150, [&] { return person(slot)->hungry < 30; }));
        CHECK(apart(*person(slot), *player) < 4);  // at the same table, or the next one
    }
    REQUIRE(within(60, [&] { return offers("・置く"); }));  // nobody is close enough to talk to
    press("a");
    pass(0.6);
    // The first press puts the dish on the table and the second begins the meal, so hunger is read
    // between them.
    const float hungry = player->hungry;
    press("a");
    pass(7);
    CHECK(player->hungry < hungry - 20);
    CHECK(!player->holdItem);
}

TEST_CASE_FIXTURE(Town, "a guest takes another table if the player sits down first at the one they chose") {
    Character& guest = *person(10);
    const auto isHis = [&](const ObjectRef& one) { return one && whoHas(*one) == guest.no; };
    guestAt(guest.no, 0);
    const auto& chairs = main->CafeChair;
    // A table belongs to the guest from the moment they choose it, before they sit, which leaves
    // time for the player to get there first.
    REQUIRE(within(20, [&] { return std::ranges::any_of(chairs, isHis); }));
    const ObjectRef table = *std::ranges::find_if(chairs, isHis);
    // Sends the guest far back, so that the player is sure to arrive before them.
    guest.object().setPosition(landmark(guest.main2, mark::soccerField)->position());
    sitDownAt(table);
    // The extra parentheses are needed because doctest can't take apart an expression with && in
    // it.
    CHECK((player->isSitdown && whoHas(*table) == player->no));
    REQUIRE(within(90, [&] { return guest.ordered.stage == Order::asked; }));
    CHECK((guest.isSitdown && apart(guest, *player) > 0.5f));
    CHECK(whoHas(*table) == player->no);
}

TEST_CASE_FIXTURE(Town, "hair tickets change a hairstyle and undo tickets bring the old one back") {
    Ref<Character> friendly = person(12);
    // An empty hand is the sign that the ticket has been used, so whatever the person held before
    // has to go first.
    auto comeBack = [&](const char* ticket) {
        if (friendly->holdItem) friendly->itemDelete();
        friendly->takeInHand(create(ticket));
        send(*friendly, st::barber);
        return within(200, [&] { return !friendly->holdItem; });
    };
    const int first = friendly->hairNo;
    friendly->hairUndoNo = 77;  // a hairstyle that tickets never draw
    REQUIRE(comeBack("HairTicket"));
    CHECK(friendly->hairNo != 77);
    REQUIRE(comeBack("HairUndoTicket"));
    // Passes only if the hair ticket left the 77 in hairUndoNo alone and the undo ticket copied it
    // back.
    CHECK(friendly->hairNo == 77);
    friendly->hairNo = friendly->hairUndoNo = first;
    // The chair has to be free again before the player's own turn can begin.
    CHECK(within(10, [&] { return main->barber == -1; }));

    player->takeInHand(create("HairUndoTicket"));
    player->hairUndoNo = 3;
    player->hairNo = 5;
    standBefore(find("/Town/BarberChair"));
    REQUIRE(offers("髪型を変える"));
    press("a");
    CHECK(within(30, [&] { return person(67)->anim->playing("HairCut"); }));
    CHECK(within(30, [&] { return player->hairNo == 3; }));
    CHECK(!player->holdItem);
    CHECK(within(10, [&] { return main->barber == -1; }));
    CHECK(within(2, [&] { return !person(67)->anim->playing("HairCut"); }));
    CHECK(!player->seat);  // the player stands beside the chair
}

TEST_CASE_FIXTURE(Town, "a hairdresser who follows the player cuts the player's hair and follows again") {
    Ref<Character> friendly = person(67);
    REQUIRE(within(60, [&] { return main->barber2 == friendly->no && main->barber == -1; }));
    player->takeInHand(create("HairUndoTicket"));
    player->hairUndoNo = 3;
    player->hairNo = 5;
    standBefore(find("/Town/BarberChair"));
    // Placed one step behind the player, so that the follower has nowhere to go and is close by
    // when the haircut starts.
    friendly->object().setPosition(player->object().position() - player->object().forward());
    send(*friendly, st::FollowMe, *player);
    pass(3);
    REQUIRE(friendly->state == st::FollowMe);
    REQUIRE(offers("髪型を変える"));
    press("a");
    CHECK(within(30, [&] { return player->hairNo == 3; }));
    // The haircut interrupts the following, so the state has to come back by itself afterwards.
    CHECK(within(10, [&] { return friendly->state == st::FollowMe; }));
}

TEST_CASE_FIXTURE(Town, "a canteen clerk returns to the tables even if a person they once fled from is there") {
    const ObjectRef restroom = landmark(player->main2, mark::girlsRoom2);
    Ref<Character> clerk = person(60), feared = person(10);
    clerk->stopAll();
    clerk->object().setPosition(restroom->position());
    feared->stopAll();
    feared->object().setPosition(main->CafeChair[0]->position());
    // Stands for the old fear: the feared person is still the clerk's target and now stands at the
    // first table, just where the clerk has to work.
    clerk->targetNo = feared->no;
    send(*clerk, st::cafeMaid);
    CHECK(within(30, [&] {
        return std::any_of(main->CafeChair.begin(), main->CafeChair.end(), [&](const ObjectRef& table) {
            return flatDistance(table->position(), clerk->object().position()) < 2;
        });
    }));
}

TEST_CASE_FIXTURE(Town, "a person takes a present that they find in their desk") {
    Ref<Character> owner = person(12);
    REQUIRE(owner->myDesk);
    ObjectRef present = create("foods/apple");
    // The present is tied to the desk twice, as its item and as a child in the scene. Taking it
    // has to clear the item too, or the desk would still offer it.
    owner->myDesk->getBelow<desk>()->item = present;
    present->setParent(owner->myDesk);
    owner->start(owner->stateGetItemFromDesk());
    pass(5);
    CHECK(owner->holdItem == present);
    CHECK(!owner->myDesk->getBelow<desk>()->item);
}

TEST_CASE_FIXTURE(Town, "a guest who leaves early gives up their seat, turn and order") {
    auto isGuests = [](const ObjectRef& seat) {  // other guests come and go
        // An empty reference and a seat that nobody has both give -1, which lies outside the slots
        // 10 to 19 of this test.
        const int owner = seat ? whoHas(*seat) : -1;
        return owner >= 10 && owner < 20;
    };
    auto isFreeAgain = [&] {
        for (const ObjectRef& table : main->CafeChair)
            if (isGuests(table)) return false;
        for (const ObjectRef& sofa : player->main2->BuffetsChairs)
            if (isGuests(sofa)) return false;
        return main->barber == -1 && main->clothes == -1 && main->standStores[0]->orderNo == -1;
    };
    for (int slot = 10; slot < 16; slot++) guestAt(slot, -1);
    for (int slot = 16; slot < 20; slot++) {
        person(slot)->money = 1000;
        person(slot)->standNo = 0;
        send(*person(slot), slot < 18 ? st::buffets : st::StandStore);
    }
    pass(60);
    // Shows that the guests did hold something after a minute. Without this the check after their
    // departure could pass although nothing was ever taken.
    CHECK(!isFreeAgain());
    for (int slot = 10; slot < 20; slot++) send(*person(slot), st::gotoGate);
    pass(2);
    CHECK(isFreeAgain());
    for (int slot = 10; slot < 20; slot++) {
        CHECK(person(slot)->ordered.stage == Order::none);
        // Those at the buffet may be carrying its tray when they are called away, and it must not
        // go with them.
        CHECK(!isCalled(person(slot)->holdItem, {"tray2"}));
    }
}

TEST_CASE("people still get lunch on a day when the canteen has no clerks") {
    FirstDay day;
    day.play();
    day.main->leapTo(11.3f * 3600);
    for (int i = 0; i < 20; i++) Engine::frame();
    for (Character& who : everybody()) {
        if (who.type == naoko && who.no != 68) who.isExit = true;
        // Spreads the hunger from 70 to 99, so that not everyone sets out at once. Number 29
        // starts at 99 and can end at 80 or less only by eating.
        if (who.type <= lecturer) who.hungry = 70 + float(who.no % 30);
    }
    while (day.main->datetime < 13 * 3600 - 60) Engine::frame();
    for (Character& who : everybody()) {
        CAPTURE(who.no);
        if (who.type <= lecturer && who.no != Character::playerNo) CHECK(who.hungry <= 80);
    }
}
