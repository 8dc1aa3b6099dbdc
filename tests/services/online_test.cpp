// A game, its host, and other programs that might answer in its place.
#include <arpa/inet.h>
#include <doctest/doctest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <mutex>
#include <thread>

#include "../character/people.h"
#include "../player_folder.h"
#include "engine/base/device.h"
#include "engine/engine.h"
#include "engine/files/save_file.h"
#include "engine/input/input.h"
#include "engine/nav/ground.h"
#include "engine/nav/navigation.h"
#include "engine/render/effects.h"
#include "engine/scene/loader.h"
#include "engine/ui/widget.h"
#include "hosting.h"
#include "services/other_players.h"
#include "services/web.h"
#include "ui/dialog.h"
#include "ui/lottery.h"
#include "ui/windows.h"

namespace {
// A fixed time in seconds for hosts that are asked directly. Tests pass offsets from it, such as
// `now + 3601`, to let entries grow old without waiting.
int64_t now = 1'800'000'000;

// Calls the host without a socket or a thread. A failed answer becomes "refused", so that tests
// can tell it from a successful but empty reply.
std::string ask(Host& host, const std::string& query, int64_t at = now, std::string_view from = "") {
    std::string reply;
    return host.answer(query, from, at, reply) ? reply : "refused";
}

/// A game with its panels, connected to a host on this machine.
struct Visitor : People {
    // Declared before the server and the thread, because members are built in this order and the
    // server's handler uses this host.
    Host host;
    /// If not empty, the answer to every question, in place of the host's.
    std::string lie;
    // Atomic because the test changes it while the server's thread reads it. It must not point to
    // an empty string: `find` would match that in every question, and the host would refuse them
    // all.
    std::atomic<const char*> deaf = "nothing";  ///< questions that contain this are refused ...
    std::atomic<int> refused = 0;               ///< ... and counted
    // The handler holds this for its whole answer. A test that locks it holds back the host's
    // replies, and can then change `lie` without a race. Don't call the member `ask` while holding
    // it, since that waits for an answer which the lock prevents.
    std::mutex turn;
    HostServer server{[this](std::string_view query, std::string_view from, int64_t at, std::string& reply) {
                          std::lock_guard hold(turn);
                          if (query.find(deaf.load()) != std::string_view::npos) return refused++, false;
                          return lie.empty() ? host.answer(query, from, at, reply) : (reply = lie, true);
                      },
                      0, true};
    std::atomic<bool> stop = false;
    // Starts after the server and `stop` exist, since the new thread uses both at once.
    std::thread thread{[this] { server.serve(stop); }};
    Ref<Character> player;

    Visitor() : People("en") {
        nav::Ground floor;
        // The centre at -0.25 plus half the height of 0.5 puts the top of the floor at y = 0, the
        // height at which the tests expect people to stand.
        floor.addBox({0, -0.25f, 0}, {20, 0.5f, 20});
        REQUIRE(nav::use(nav::buildMesh(floor)));
        layFloor(20);
        setenv("no_proxy", "127.0.0.1", 1);
        // `freshFolder` also closes the save data and deletes the folder of the previous test, so
        // nothing saved there reaches this one.
        files::setDataFolder(freshFolder());
        // The port is known only once the server exists, so the address has to be made here.
        Online::webHost = "http://127.0.0.1:" + std::to_string(server.port());
        buildScene("canvas");
        Main::canvas = find("/Canvas");
        for (Object& panel : Main::canvas->children()) panel.setOn(false);
        add(0, {}, {3, 0, 0}), add(1, {}, {-3, 0, 0});
        player = add(2, {});
        // Only foods in this list pass as gifts. The tests use "Sword" and "Dynamite" as items
        // that aren't in it.
        main->foods = {"Cola", "water_bottle", "Cake"};
        // Makes 15 places for ghosts. They start as empty references, which is why the tests check
        // a ghost before they call `isOn`.
        main->netGhost.resize(15), main->netGhostName.resize(15), main->netGhostIsItemHave.resize(15);
        // Together with the name below, this makes "Anna:me1", under which the host lists this
        // player and receives gifts for her. The room number 2 is the `no=2` in the tests'
        // questions.
        main->env1.uniqueStr = "me1";
        main->env1.chatUserName = "Anna";
        main->env1.chatRoomNo = 2;
        main->ChatNameField = part<InputField>("Chat/NameField");
        main->ChatTextField = part<InputField>("Chat/TextField");
        main->ChatText = part<::Text>("Chat/Text");
        main->GhostNameField = part<InputField>("Ghost/NameField");
    }
    // The thread must be joined here, before the members go: it still uses the host and the
    // server, and destroying a `std::thread` that can be joined ends the program.
    ~Visitor() {
        nav::clear();
        Online::webHost.clear();
        files::setDataFolder("");
        stop = true;
        thread.join();
    }
    template <class T>
    Ref<T> part(const char* path) {
        // The path must exist, because the result is used without a check.
        return Main::canvas->findPath(path, true)->get<T>();
    }
    /// Asks the host as another game would.
    std::string ask(const std::string& query) {
        // This goes through the real connection, so `deaf` and `lie` apply to it too. No frames
        // run meanwhile: the game stands still until the answer is there.
        const web::Question question(query);
        while (!question.done()) std::this_thread::sleep_for(std::chrono::microseconds(200));
        return question.answer().value_or("refused");
    }
    /// Runs frames until this happens. The host needs real time, and the game is much faster.
    bool happens(const std::function<bool()>& what) {
        // Tests the condition before the first frame, then runs at most 4000 frames, which take at
        // least 0.8 seconds. The condition is called once more for the result, so it must still
        // hold then. A counter such as `++frames > 200` simply runs 200 frames: its 201st call is
        // the first that is true.
        for (int i = 0; i < 4000 && !what(); i++) {
            Engine::frame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return what();
    }
};
}  // namespace

TEST_CASE("the host passes on chat, positions and gifts, and refuses all other requests") {
    Host host;
    const std::string evil = web::escape("a<>b>c\nd,e"), set = "/share.cgi?act=set&val=";
    ask(host, "/share.cgi?act=add&no=1&val=" + web::escape("花子") + "<>" + web::escape("x7F:a & b<>c + 100% \"!\""));
    ask(host, "/share.cgi?act=add&no=1&val=" + evil + "<>" + web::escape("x7F:later\nX: forged"));
    // The newest line comes first. Names lose `<`, `>`, commas and line breaks, because these
    // separate fields. The words keep `<>` but lose line breaks, so "later\nX: forged" can't pass
    // for a second speaker's line. The code before the first colon, "x7F", isn't shown.
    CHECK(ask(host, "/share.cgi?act=chat&no=1") == "abcde: laterX: forged\n花子: a & b<>c + 100% \"!\"");
    CHECK(ask(host, "/share.cgi?act=chat&no=0").empty());

    ask(host, "/share.cgi?act=pos&no=1&val=" + evil + "<>" + web::escape("1.0,2.0,3.0,90.0\nX>9,9,9,9"));
    // The name ends at the first `>`, so the host removes that character and line breaks from the
    // position. Otherwise the value could add a second player to the list.
    CHECK(ask(host, "/share.cgi?act=user&no=1") == "abcde>1.0,2.0,3.0,90.0X9,9,9,9");
    // A position is gone after an hour, here 3600 seconds and one more.
    CHECK(ask(host, "/share.cgi?act=user&no=1", now + 3601).empty());

    ask(host, set + web::escape("A:1") + "<>" + web::escape("B:2") + "<>" + web::escape("give,Cola"));
    ask(host, set + web::escape("A:1") + "<>" + web::escape("C:3") + "<>" + web::escape("give,Cake"));
    // Gifts are listed oldest first, unlike chat. The second gift from A:1 doesn't replace the
    // first, as it has another receiver.
    CHECK(ask(host, "/share.cgi?act=cmd") == "A:1<>B:2<>give,Cola\nA:1<>C:3<>give,Cake");
    // Removes by receiver, so the gift for C:3 stays.
    ask(host, "/share.cgi?act=unset&val=" + web::escape("B:2"));
    CHECK(ask(host, "/share.cgi?act=cmd") == "A:1<>C:3<>give,Cake");
    CHECK(ask(host, "/share.cgi?act=cmd", now + 86401).empty());

    for (int i = 0; i < 1200; i++) ask(host, set + "a<>nobody<>give," + std::to_string(i));
    CHECK(ask(host, "/share.cgi?act=cmd").ends_with("a<>nobody<>give,1199"));
    ask(host, "/share.cgi?act=pos&no=3&val=A<>1", now - 60);
    ask(host, "/share.cgi?act=pos&no=3&val=B<>1", now);
    CHECK(ask(host, "/share.cgi?act=user&no=3") == "B>1\nA>1");

    // One player has one position under any name, and invented players push out nobody.
    const std::string place = "/share.cgi?act=pos&no=4&val=";
    ask(host, place + web::escape(":c4t") + "<>1", now - 30, "10.0.0.1");
    // The code after the colon tells players apart, not the name. ":c4t" and "Cat:c4t" are
    // therefore one player, and position 2 replaces position 1.
    ask(host, place + web::escape("Cat:c4t") + "<>2", now - 20, "10.0.0.1");
    // These come from another address and are newer than Cat: `i / 100` adds 0 to 11 seconds.
    // Positions are listed newest first, so Cat must still be there as the last line.
    for (int i = 0; i < 1200; i++)
        ask(host, place + web::escape("x:" + std::to_string(i)) + "<>3", now + i / 100, "10.0.0.2");
    CHECK(ask(host, "/share.cgi?act=user&no=4").ends_with("\nCat:c4t>2"));
    // The invented players all have position 3, so ">1" could only be Cat's old entry.
    CHECK(ask(host, "/share.cgi?act=user&no=4").find(">1") == std::string::npos);
    ask(host, set + web::escape("A:1") + "<>" + web::escape(":c4t") + "<>" + web::escape("give,Cake"));
    // The receiver of a gift is matched by code as well: the gift was for ":c4t", and "Cat:c4t"
    // removes it.
    ask(host, "/share.cgi?act=unset&val=" + web::escape("Cat:c4t"));
    CHECK(ask(host, "/share.cgi?act=cmd").find("c4t") == std::string::npos);

    // Invented gifts and lines of chat push out nothing either.
    ask(host, set + web::escape("A:1") + "<>" + web::escape("B:2") + "<>" + web::escape("give,Milk"), now, "10.0.0.1");
    ask(host, "/share.cgi?act=add&no=3&val=Cat<>" + web::escape("c4t:hello"), now, "10.0.0.1");
    for (int i = 0; i < 1200; i++) {
        // The flood has the same receiver and the same chat room as the real entries, but comes
        // from another address. The real ones are older and would be the first to go if the host
        // just dropped the oldest.
        ask(host, set + "x<>" + web::escape("B:2") + "<>" + web::escape("give,x"), now, "10.0.0.2");
        ask(host, "/share.cgi?act=add&no=3&val=x<>" + web::escape("x:" + std::to_string(i)), now, "10.0.0.2");
    }
    CHECK(ask(host, "/share.cgi?act=cmd").find("A:1<>B:2<>give,Milk") != std::string::npos);
    CHECK(ask(host, "/share.cgi?act=chat&no=3").ends_with("\nCat: hello"));

    // About 90,000 characters in all, far more than the 16384 that a reply must stay below. The
    // host has to leave out old lines and keep the newest, number 299.
    for (int i = 0; i < 300; i++)
        ask(host, "/share.cgi?act=add&no=0&val=a<>" + web::escape("1:" + std::to_string(i) + std::string(300, 'x')));
    const std::string talk = ask(host, "/share.cgi?act=chat&no=0");
    CHECK(talk.size() < 16384);
    CHECK(talk.starts_with("a: 299x"));
    // In turn: no known page, no action, rooms outside the range, a gift with two fields instead
    // of three, a lottery number above 9999, and a path that leads to the host's own file.
    for (const char* wrong : {"/", "/share.cgi", "/share.cgi?act=chat&no=5", "/share.cgi?act=chat&no=-1",
                              "/share.cgi?act=set&val=a<>b", "/kuji.cgi?act=kuji&val=10000", "/../host.json?act=chat"})
        CHECK_MESSAGE(ask(host, wrong) == "refused", wrong);
}

TEST_CASE("the lottery can be won by following its hints, and the host remembers it after a restart") {
    const std::string file = freshFolder() + "/host.json";
    // Halving the range finds one of 10,000 numbers in at most 14 guesses, since 2^14 is 16384.
    // The limit of 15 tickets below therefore fails only if the hints are wrong or the winning
    // number changes.
    int low = 0, high = 9999, tickets = 0;
    for (std::string answer; answer != "good"; tickets++) {
        Host host(file);  // a new host each time
        const int guess = (low + high) / 2;
        // The reply is the number of tickets sold, then the round. The count must come from the
        // file, because this host has sold nothing yet.
        CHECK(ask(host, "/kuji.cgi?act=kuji3") == std::to_string(tickets) + "/1");
        answer = ask(host, "/kuji.cgi?act=kuji&val=" + std::to_string(guess));
        REQUIRE((answer == "upper" || answer == "lower" || answer == "good"));
        (answer == "upper" ? low : high) = answer == "upper" ? guess + 1 : guess - 1;
        REQUIRE(tickets < 15);
    }
    Host host(file);
    // A win starts round 2 with no tickets sold, and this must be in the file as well.
    CHECK(ask(host, "/kuji.cgi?act=kuji3") == "0/2");
}

TEST_CASE("ghosts stand on the floor, apart from each other and from the player") {
    Visitor game;
    Main& main = *game.main;
    createObject("bed")->add<Collider>()->setShape(Collider::Shape::box, {1, 0.8f, 2}, {-6, 0, 0});
    // Ben, Cleo and Dan stand almost on the player's spot, but below the floor, on it and 30 above
    // it. They must be brought to the floor and moved apart.
    for (const char* place : {"Ben:b<>0.1,-0.9,0.0", "Cleo:c<>0.1,0.0,0.0", "Dan:d<>0.1,30.0,0.1", "Eve:e<>900,0.0,900",
                              "Fay:f<>-6.0,0.4,0.0"})
        game.ask(std::string("/share.cgi?act=pos&no=2&val=") + place + ",90.0,1,1,1,0,-1,0.0");
    main.openGhosts();
    REQUIRE(game.happens([&] { return main.netGhost[0] && main.netGhost[0]->isOn(); }));
    std::vector<vec3> places{game.player->object().position()};
    for (const ObjectRef& ghost : main.netGhost)
        if (ghost && ghost->isOn()) places.push_back(ghost->position());
    // The five are the player, Ben, Cleo, Dan and Fay.
    CHECK(places.size() == 5);  // there is no floor below Eve, and Fay is in bed
    // Begins at 1 because the player is at 0. Comparing each place with those before it covers
    // every pair once.
    for (size_t i = 1; i < places.size(); i++) {
        CHECK(std::abs(places[i].y) < 0.2f);
        for (size_t k = 0; k < i; k++) CHECK(flatDistance(places[i], places[k]) >= 0.6f);
    }
}

TEST_CASE("no ghost appears in baths and homes, and the player's position there isn't sent") {
    for (const bool isHome : {false, true}) {
        CAPTURE(isHome);
        Visitor game;
        Main& main = *game.main;
        // Both kinds of place are around z = 6, where Ben is. Cleo at z = -3 is outside, so a
        // visible ghost with z below 0 can only be her.
        if (isHome) {
            create("places/neighbour", {0, 0, 9});
        } else {
            const ObjectRef baths = createObject("onsen");
            baths->setLayer(Layer::zone);
            const Ref<Collider> room = baths->add<Collider>();
            room->setShape(Collider::Shape::box, {6, 4, 6}, {0, 0, 6});
            room->setTrigger(true);
        }
        game.frames(2);
        for (const char* place : {"Ben:b<>0.0,0.0,6.0", "Cleo:c<>0.0,0.0,-3.0"})
            game.ask(std::string("/share.cgi?act=pos&no=2&val=") + place + ",90.0,1,1,1,0,-1,0.0");
        main.openGhosts();
        // Accepts a ghost in any slot, since the test doesn't depend on which one Cleo gets.
        REQUIRE(game.happens([&] {
            return std::ranges::any_of(main.netGhost, [](const ObjectRef& ghost) { return ghost && ghost->isOn(); });
        }));
        for (const ObjectRef& ghost : main.netGhost)
            if (ghost && ghost->isOn()) CHECK(ghost->position().z < 0);

        const auto isTold = [&] { return game.ask("/share.cgi?act=user&no=2").find("Anna") != std::string::npos; };
        game.player->object().setPosition({0, 0, 6});
        main.webPosSendNow("Anna");
        // Nothing marks the moment when a position was not sent. 200 frames give a wrongly sent
        // one time to reach the host.
        game.happens([&, frames = 0]() mutable { return ++frames > 200; });
        CHECK_FALSE(isTold());
        game.player->object().setPosition({0, 0, -6});
        // The same call must work outside, which shows that the silence before was due to the
        // place.
        main.webPosSendNow("Anna");
        CHECK(game.happens(isTold));
    }
}

TEST_CASE("a player with the longest name is still told apart from others") {
    Visitor game;
    game.main->webPosSendNow(std::string(32, 'A'));
    // The name may be cut, but the whole code must follow it. Without the code, the host couldn't
    // tell this player from others.
    CHECK(game.happens([&] { return game.ask("/share.cgi?act=user&no=2").find("A:me1>") != std::string::npos; }));
}

TEST_CASE("chat lines arrive once and in order, and a line that can't be sent returns to the text field") {
    Visitor game;
    Main& main = *game.main;
    main.openChat();
    const auto say = [&](const char* words) {
        main.ChatTextField->text = words;
        main.chatButtonClick(1);
        main.chatButtonClick(1);  // pressed twice
    };
    // "ja" is said twice on purpose: a second press must send nothing, yet the same words said
    // again are a new line. Three lines must arrive, not two or six.
    for (const char* words : {"ja", "ja", "nein"}) say(words);
    CHECK(main.ChatTextField->text.empty());  // room for the next one
    const auto heard = [&] { return game.ask("/share.cgi?act=chat&no=2"); };
    CHECK(game.happens([&] { return heard() == "Anna: nein\nAnna: ja\nAnna: ja"; }));

    // The shown questions of the game all contain "act=", so from here on the host refuses
    // everything.
    game.deaf = "act=";
    say("lost?");
    main.ChatTextField->focus();
    game.frames(2);
    CHECK(game.happens([&] { return main.ChatTextField->text == "lost?"; }));
    // The field had the focus when the text came back. Typing must continue at its end, not
    // replace it or start elsewhere.
    input::sendText("!"), game.frames(2);
    CHECK(main.ChatTextField->text == "lost?!");
    {
        std::lock_guard hold(game.turn);  // the host answers while the player is typing, not before
        say("one"), say("two");
        main.ChatTextField->text = "thr";
    }
    // The host still refuses, so ": two" can't come from it: the game itself shows the line. It
    // must not go back to the field, where it would overwrite "thr".
    CHECK(game.happens([&] { return main.ChatText->text().find(": two") != std::string::npos; }));
    CHECK(main.ChatTextField->text == "thr");

    main.ChatNameField->changed("Annika");
    CHECK(main.env1.chatUserName == "Annika");  // kept, whatever happens next
}

TEST_CASE("a gift goes to the nearest ghost in front of the player") {
    Visitor game;
    Main& main = *game.main;
    for (const char* place : {"Ben:b<>0.0,0.0,-0.65", "Cleo:c<>0.65,0.0,0.1", "Dan:d<>0.0,0.0,0.65"})
        game.ask(std::string("/share.cgi?act=pos&no=2&val=") + place + ",90.0,1,1,1,0,-1,0.0");
    main.openGhosts();
    REQUIRE(game.happens([&] { return main.netGhost[2] && main.netGhost[2]->isOn(); }));
    // Without a food in hand, `ghostToGive` finds nobody.
    game.player->takeInHand(create("foods/Cake"));
    const auto receiver = [&](float turn) {
        game.player->object().setRotation(yaw(turn));
        const int ghost = ghostToGive(main, *game.player);
        return ghost < 0 ? "nobody" : main.netGhostName[size_t(ghost)]->text();
    };
    // A turn of 0 faces towards positive z, where Dan is, and 180 faces Ben. Cleo is at the side
    // and just as near, so the direction has to decide.
    CHECK(receiver(0) == "Dan:d");
    CHECK(receiver(180) == "Ben:b");
    // Cleo's z of 0.1 is above 0 too, so she and Dan both go far away and only Ben is left.
    for (const ObjectRef& ghost : main.netGhost)
        if (ghost && ghost->isOn() && ghost->position().z > 0) ghost->setPosition({9, 0, 9});
    CHECK(receiver(0) == "Ben:b");  // behind the player, but the only one
}

TEST_CASE("players of two games see each other, and each gift between them arrives once") {
    Visitor game;
    Main& main = *game.main;
    game.ask("/share.cgi?act=pos&no=2&val=" + web::escape("Ben:b0b") + "<>0.65,0.0,0.0,90.0,1,1,1,0,-1,0.0");
    game.ask("/share.cgi?act=pos&no=2&val=" + web::escape("Anna:me1") + "<>0.0,0.0,0.0,0.0,1,1,1,0,-1,0.0");
    main.openGhosts();
    const auto ghosts = [&] {
        return std::count_if(main.netGhost.begin(), main.netGhost.end(),
                             [](const ObjectRef& ghost) { return ghost && ghost->isOn(); });
    };
    // Opening the panel only sends the question. Ghosts appear in a later frame, once the host has
    // answered.
    CHECK(ghosts() == 0);
    REQUIRE(game.happens([&] { return ghosts() > 0; }));
    CHECK(ghosts() == 1);  // the player's own ghost isn't shown
    CHECK(main.netGhostName[0]->text() == "Ben:b0b");
    CHECK(main.netGhost[0]->position().x == doctest::Approx(0.65f));

    game.player->takeInHand(create("foods/Cake"));
    // Whether an item can be given depends on its name, so renaming the cake is enough to test
    // both cases.
    game.player->holdItem->rename("Dynamite");
    CHECK(ghostToGive(main, *game.player) == -1);
    game.player->holdItem->rename("Cake");
    REQUIRE(ghostToGive(main, *game.player) == 0);
    {
        // Holds back the host's answer, to look at the state between sending the gift and hearing
        // that it was accepted.
        std::lock_guard silence(game.turn);
        giveToGhost(main, 0);
        CHECK(game.player->holdItem);  // kept until the server has it
        CHECK(main.givenFood == game.player->holdItem);
    }
    REQUIRE(game.happens([&] { return !game.player->holdItem; }));
    CHECK(game.ask("/share.cgi?act=cmd") == "Anna:me1<>Ben:b0b<>give,Cake");

    // Two gifts at once: the second waits for a free hand, and none comes twice.
    for (const char* gift : {"give,Cola", "give,Cake", "give,Sword"})
        game.ask("/share.cgi?act=set&val=" + web::escape("Ben:b0b") + "<>" + web::escape("Anna:me1") + "<>" +
                 web::escape(gift));
    // Clears the cake that was given to Ben, so that only gifts for Anna are left in the list.
    game.ask("/share.cgi?act=unset&val=" + web::escape("Ben:b0b"));
    REQUIRE(game.happens([&] { return bool(game.player->holdItem); }));
    CHECK(game.player->holdItem->name() == "Cola");
    // The hand stays full all this time, so the cake must wait at the host or in the game without
    // being lost.
    game.frames(600);
    main.allWindowFalse();  // deletes no gift
    game.happens([&, frames = 0]() mutable { return ++frames > 200; });
    destroy(game.player->holdItem);
    game.player->holdItem = nullptr;
    main.openGhosts();
    REQUIRE(game.happens([&] { return bool(game.player->holdItem); }));
    CHECK(game.player->holdItem->name() == "Cake");
    main.allWindowFalse();
    // The sword never reaches the hand, but it too must leave the host's list. `giftsTaken`
    // becomes empty once nothing remains to be reported.
    CHECK(game.happens([&] { return game.ask("/share.cgi?act=cmd").empty() && main.giftsTaken.empty(); }));
    CHECK(ghosts() == 0);

    // The host stops before it hears that a gift arrived, and returns with its old list.
    game.deaf = "act=unset";
    destroy(game.player->holdItem);
    game.player->holdItem = nullptr;
    // The comma is written as %2c in small letters, which the host must read as well.
    game.ask("/share.cgi?act=set&val=" + web::escape("Ben:b0b") + "<>" + web::escape("Anna:me1") + "<>give%2cCake");
    main.openGhosts();
    REQUIRE(game.happens([&] { return bool(game.player->holdItem); }));
    destroy(game.player->holdItem);
    game.player->holdItem = nullptr;
    // More than two refusals show that the game keeps trying to remove the gift. Meanwhile the
    // host still lists it, and the empty hand would be free to take it again.
    CHECK(game.happens([&] { return game.refused > 2; }));
    game.deaf = "nothing";
    CHECK(game.happens([&] { return game.ask("/share.cgi?act=cmd").empty(); }));
    // The gift was taken once, though the host offered it many times.
    CHECK(!game.player->holdItem);
}

TEST_CASE("silent connections don't keep other players from the host") {
    Visitor game;
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(game.server.port()));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    std::vector<int> silent;
    for (int i = 0; i < 400; i++) {
        // A socket that doesn't block lets `connect` return at once, so the loop needn't wait for
        // 400 connections. They never send a byte.
        silent.push_back(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
        connect(silent.back(), reinterpret_cast<sockaddr*>(&address), sizeof address);
    }
    // Less than four seconds means that the answer came while the silent connections were still
    // open, not because they had been closed.
    const auto before = std::chrono::steady_clock::now();
    CHECK(game.ask("/kuji.cgi?act=kuji3") == "0/1");
    // Silent connections are closed after five seconds.
    CHECK(std::chrono::steady_clock::now() - before < std::chrono::seconds(4));
    for (int one : silent) close(one);
}

TEST_CASE("a lottery ticket costs money only if the host answers") {
    Visitor game;
    Main& main = *game.main;
    // Must be the number under which the girl is added in the next line.
    main.reimuNo = 3;
    Ref<Character> girl = game.add(3, {.type = reimu}, {0, 0, 0.7f});
    Character& player = *game.player;
    player.isNoRagDoll = girl->isNoRagDoll = true;
    player.money = 1000;
    // One whole purchase: both people are held while the window is open, and both must be free
    // again at the end, whatever the result.
    auto play = [&](int button) {
        REQUIRE(sellsTicket(player, *girl));
        buyTicket(player, *girl);
        CHECK(player.wait);
        CHECK(isOpen("Kuji"));
        main.kujiButtonClick(button);
        CHECK(game.happens([&] { return !player.wait && !girl->wait; }));
        CHECK(!isOpen("Kuji"));
    };
    // Button 10 buys nothing, so the money stays and the next try is at most 10 seconds away.
    play(10);
    CHECK(player.money == 1000);
    CHECK(main.env1.kujiTimer2 - device::seconds() <= 10);
    main.env1.kujiTimer2 = 0;
    play(9);
    // A ticket costs 500. A win pays more than that, which leaves the player with more than the
    // 1000 from before.
    CHECK((player.money == 500 || player.money > 1000));
    CHECK(!sellsTicket(player, *girl));
    CHECK(lotteryLine(player, *girl).find("min") != std::string::npos);
    main.env1.kujiTimer2 = device::seconds() + 100'000;  // as if the clock had been wrong
    CHECK(sellsTicket(player, *girl));

    const float before = player.money = 1000;
    Online::webHost = "http://127.0.0.1:1";  // no host answers there
    play(9);
    CHECK(player.money == before);
    // A failed purchase must not cause the long wait of a real one.
    CHECK(main.env1.kujiTimer2 - device::seconds() <= 10);

    // Allows the next purchase at once. This time no button is pressed: moving away alone must end
    // it and free both people.
    main.env1.kujiTimer2 = 0;
    buyTicket(player, *girl);
    player.object().setPosition({50, 0, 0});  // moved away during the purchase
    game.frames(2);
    CHECK(!player.wait);
    CHECK(!girl->wait);
    CHECK(!isOpen("Kuji"));
}

TEST_CASE("no answer from a server harms the game") {
    Visitor game;
    Main& main = *game.main;
    main.reimuNo = 3;
    Ref<Character> girl = game.add(3, {.type = reimu}, {0, 0, 0.7f});
    game.player->isNoRagDoll = girl->isNoRagDoll = true;
    std::string crowd, nowhere;
    for (int i = 0; i < 400; i++) crowd += "name" + std::to_string(i) + ">1,2,3,4,5,6,7,8,9,10\n";
    // 1e39 is too large for a float, whose limit is about 3.4e38.
    for (int i = 0; i < 400; i++) nowhere += "x>nan,inf,-inf,1e39\n";
    // Answers with too many players, impossible numbers, a megabyte of separators, empty fields,
    // gifts that aren't foods, broken UTF-8, and lottery counts that are too large or negative.
    // The last needs its length of 4, or it would end at its first zero byte.
    const std::string lies[] = {
        crowd,
        nowhere,
        std::string(1 << 20, '>'),
        ">,,,,,,,,,,\n<><><>\n<>Anna:me1<>give,\n<>Anna:me1<>give,../../etc\nx<>Anna:me1<>give,Sword",
        "\xff\xfe\xc0\x80>1,1,1,1\n\xe3\x81",
        "99999999999999999999/5",
        "2000000/-1",
        std::string("\0\0/\0", 4)};
    for (const std::string& lie : lies) {
        {
            // The server's thread reads this string, so it may change only between two answers.
            std::lock_guard hold(game.turn);
            game.lie = lie;
        }
        main.openChat();
        for (int i = 0; i < 60; i++) {
            game.frames(15);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        for (const ObjectRef& ghost : main.netGhost)
            CHECK((!ghost || !ghost->isOn() || glm::length(ghost->position()) < 3000));
        CHECK(!game.player->holdItem);
        CHECK(main.ChatText->text().size() < 40'000);

        // Each lie gets a new purchase, so the money and the waiting time left by the one before
        // are reset.
        game.player->money = 1000;
        main.env1.kujiTimer2 = 0;
        main.allWindowFalse();
        buyTicket(*game.player, *girl);
        game.frames(30);
        main.kujiButtonClick(9);
        CHECK(game.happens([&] { return !girl->wait; }));
        // A lie counts as no answer: the ticket costs nothing and wins nothing.
        CHECK(game.player->money == 1000);
        CHECK(main.kujiPrize == 0);
    }
    {
        std::lock_guard hold(game.turn);
        game.lie.clear();
    }
    // Sent only now, because the host never saw the questions that were answered with a lie.
    game.ask("/share.cgi?act=pos&no=2&val=" + web::escape("Ben:b0b") + "<>0.5,0.0,0.0,90.0,1,1,1,0,-1,0.0");
    main.openGhosts();  // the host is back
    CHECK(game.happens([&] { return main.netGhost[0] && main.netGhost[0]->isOn(); }));
}
