// The menus of the real game, used as a player uses them.

#include <doctest/doctest.h>

#include <filesystem>

#include "combat/fire.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/parts.h"
#include "engine/ui/widget.h"
#include "passing.h"
#include "player_folder.h"
#include "services/save_data.h"
#include "ui/buttons.h"
#include "ui/dialog.h"
#include "ui/missions.h"
#include "ui/windows.h"

namespace {
// Runs one whole game for a test: the constructor starts the engine with a fresh data folder and
// loads the scene, and the destructor stops the engine. With inPlay it also presses the first
// title button and waits until play has loaded. The helpers press buttons by panel and number
// through Main::onButtonClick, the same entry for title, menus and questions.
struct Game : Passing {
    Ref<Main> main;
    Game(const char* language = "en", bool inPlay = false) {
        Engine::start({.language = language, .data = freshFolder()});
        loadScene("Velmora");
        frames(3);
        main = find("/Main")->get<Main>();
        REQUIRE(main->loadComplete);
        if (!inPlay) return;
        main->onButtonClick(1, 1);
        // Loading goes on over several frames. The limit of 600 turns a load that never ends into
        // a failed REQUIRE instead of a test that hangs.
        for (int i = 0; i < 600 && !main->loadComplete3; i++) Engine::frame();
        REQUIRE(main->loadComplete3);
    }
    ~Game() { Engine::stop(); }
    Character& player() { return *person(main->playerNo); }
    void press(UiPanel panel, int button) { main->onButtonClick(int(panel), button); }
    void setting(int button) { press(UiPanel::SetupMenu, button); }
    // Takes the path below /Canvas of a widget, and reads the Text found from there down. A wrong
    // path ends the test with that path as the message.
    std::string text(const std::string& path) {
        ObjectRef found = findAny("/Canvas/" + path);
        REQUIRE_MESSAGE(found, path);
        return found->getBelow<Text>(true)->text();
    }
};
}  // namespace

TEST_CASE("no button of any panel causes an error, on the title or in play") {
    for (bool inPlay : {false, true}) {
        Game game("en", inPlay);
        std::vector<ObjectRef> starts;  // pressed last, since they leave the title
        auto press = [&](ObjectRef button) {
            // Climbs to the panel that lies directly on the canvas. Then just this panel and the
            // base one, Game or TopMenu, are switched on, so that what an earlier button opened
            // doesn't influence this press.
            ObjectRef panel = button;
            while (panel->parent() != Main::canvas) panel = panel->parent();
            for (Object& other : Main::canvas->children())
                other.setOn(&other == panel.get() || other.name() == (inPlay ? "Game" : "TopMenu"));
            // A click can report a fault without throwing, so the count of faults must stay the
            // same as well.
            int faults = faultCount();
            CHECK_NOTHROW_MESSAGE(button->get<Button>()->click(), button->path());
            CHECK_MESSAGE(faultCount() == faults, button->path());
            Engine::frame();
        };
        for (Object& panel : Main::canvas->children()) {
            panel.setOn(true);
            for (Ref<Button> button : panel.getAllBelow<Button>()) {
                const std::string path = button->object().path();
                // These three start a game. Pressed in their turn, they would end the title and
                // the remaining buttons would be tried in the wrong state.
                bool leaves = path == "/Canvas/TopMenu/Button1" || path == "/Canvas/TopMenu/Button2" ||
                              path == "/Canvas/TopMenu/Button16";
                leaves ? starts.push_back(button->object()) : press(button->object());
            }
        }
        // None of the buttons pressed so far may have left the title. The second check, after the
        // start buttons, expects that the title is gone.
        CHECK(Main::isTopMenu == !inPlay);
        for (const ObjectRef& start : starts) press(start);
        CHECK(!Main::isTopMenu);
    }
}

TEST_CASE("a game starts only from the open title menu, and only once") {
    Game game;
    ask(*game.main, KakuninMode::WatchAdForItem, "");
    game.main->KakuninMode = 0;
    // The open question uses up this press: the question closes, but the title stays and no game
    // starts.
    game.press(UiPanel::TopMenu, 1);  // answers the question
    CHECK(Main::isTopMenu);
    CHECK(!isOpen("Kakunin"));
    game.press(UiPanel::TopMenu, 23);
    game.press(UiPanel::TopMenu, 1);  // ignored while the colour editor is open
    CHECK(Main::isTopMenu);
    // The title menu is switched on again by hand, so that the next press counts as a start.
    Main::SetActive(Main::canvas, "TopMenu", true);
    game.press(UiPanel::TopMenu, 2);
    CHECK(!Main::isTopMenu);
    // Button 16 is another way to start. Once a game has begun it must change nothing, so
    // loadGameMode stays 2.
    game.press(UiPanel::TopMenu, 16);
    CHECK(game.main->loadGameMode == 2);
}

TEST_CASE("closing the window during a game asks first and quits at the second attempt") {
    Game game("en", true);
    Engine::onClose(askBeforeLeaving);
    game.press(UiPanel::Game, 1);
    // The name stands just in the input field. The attempt to close the window must store it in
    // env1, even though the game goes on.
    game.main->PlayerNameField->get<InputField>()->text = "Momo";
    Engine::close();
    CHECK(!Engine::quitting());
    CHECK(game.main->env1.userName == "Momo");
    CHECK(game.text("Kakunin/Text").starts_with("Leave the game?"));
    game.press(UiPanel::Kakunin, 2);  // stays in the game
    CHECK(!game.main->pause);
    // Choosing to stay cancels the first attempt. The next close therefore asks again, and it
    // takes a second one straight after it to quit.
    Engine::close();
    CHECK(!Engine::quitting());
    Engine::close();
    CHECK(Engine::quitting());
    // Removes the handler again, so that it isn't left set for the tests that follow.
    Engine::onClose({});
}

TEST_CASE("saving over another game asks first") {
    Game game("en", true);
    // Reads the saved day from the store. The default of -1 can't be mistaken for a saved day, not
    // even for day 0, which is used below.
    auto saved = [] { return SaveData::GetClass("p1", User{.day = -1}).day; };
    // Returns whether the game asked before saving, not whether it saved.
    auto save = [&](int day) {
        game.main->day = day;
        game.press(UiPanel::SetupMenu, 1);
        return isOpen("Kakunin");
    };
    CHECK(!save(12));
    CHECK(!save(13));  // still the same game
    CHECK(saved() == 13);
    game.main->loadGameMode = 0;  // a new game
    // Day 0 is to replace day 13. The answer 2 must leave 13 in the store, and the answer 1 must
    // write 0 and end the pause.
    REQUIRE(save(0));
    game.press(UiPanel::Kakunin, 2);
    CHECK(saved() == 13);
    REQUIRE(save(0));
    game.press(UiPanel::Kakunin, 1);
    CHECK(saved() == 0);
    CHECK(!game.main->pause);
}

TEST_CASE("Escape on the title asks whether to leave, and a second Escape closes the question") {
    Game game;
    auto press = [&](const char* key) {
        // A key press is two events, down and up, with 20 frames after each so that the game
        // handles the first before the second comes.
        for (bool down : {true, false}) {
            input::sendKey(key, down);
            game.frames(20);
        }
    };
    press("escape");
    REQUIRE(isOpen("Kakunin"));
    CHECK(game.text("Kakunin/Text") == "Leave the game?");
    // This Escape must count as "no": the question goes away and the engine keeps running. The
    // third one opens the question anew, and only button 1 then quits.
    press("escape");
    CHECK(!isOpen("Kakunin"));
    CHECK(!Engine::quitting());
    press("escape");
    game.press(UiPanel::Kakunin, 1);
    CHECK(Engine::quitting());
}

TEST_CASE("Escape during play closes an open window or otherwise moves to the icons") {
    Game game("en", true);
    auto press = [&](const char* key) {
        for (bool down : {true, false}) {
            input::sendKey(key, down);
            game.frames(20);
        }
    };
    press("i");
    REQUIRE(game.player().messageWindow);
    press("escape");
    CHECK(!game.player().messageWindow);
    CHECK(!ui::focused());
    // The first Escape was used up by the window and left no widget focused. With nothing open,
    // the same key now gives the focus to the icons.
    press("escape");
    CHECK(ui::focused());
}

TEST_CASE("the wardrobe says when the player's body can't wear an item") {
    Game game;
    // Marks all items as unlocked, so that a refusal below can come from the body alone.
    game.main->env1.lockItem.fill(1);
    game.press(UiPanel::Wardrobe, 4);
    CHECK(!isOpen("Kakunin"));
    game.press(UiPanel::Wardrobe, 23);  // this item fits two other bodies
    CHECK(game.text("Kakunin/Text") == "This body can't wear it\nIt fits: Naoko, Sakura");
    game.press(UiPanel::TopMenu, 1);
    CHECK(!isOpen("Kakunin"));
    CHECK(Main::isTopMenu);
}

TEST_CASE("the buttons for clothes, hair and colours step through the available choices") {
    Game game;
    Character& player = game.player();
    // Each row sets the player's sex and model, puts one number to "from", presses a button and
    // expects "to". The choices have gaps and wrap round: for sex 0 and model 0, button 15 goes
    // from clothes 12 to 30 and from 48 back to 0. For model 1 it goes from 7 to 9, and button 4
    // goes backwards from 0 to 50. A row such as 3 to 3 means that the press changes nothing.
    struct {
        UiPanel panel;
        int button, sex, model;
        // Points to a member, so that one loop can test clothes, hair, hats and colours. Character
        // inherits these numbers from Looks, which is why &Looks::cosNo fits here.
        int Character::* number;
        int from, to;
    } cases[] = {
        {UiPanel::TopMenu, 15, 0, 0, &Looks::cosNo, 12, 30},   {UiPanel::TopMenu, 15, 0, 0, &Looks::cosNo, 48, 0},
        {UiPanel::TopMenu, 4, 0, 0, &Looks::cosNo, 30, 12},    {UiPanel::TopMenu, 4, 0, 1, &Looks::cosNo, 0, 50},
        {UiPanel::TopMenu, 15, 0, 1, &Looks::cosNo, 7, 9},     {UiPanel::SetupMenu, 31, 0, 1, &Looks::cosNo, 9, 7},
        {UiPanel::SetupMenu, 6, 1, 0, &Looks::cosNo, 12, 0},   {UiPanel::TopMenu, 7, 0, 0, &Looks::hairNo, 16, 32},
        {UiPanel::SetupMenu, 31, 0, 0, &Looks::cosNo, 25, 12}, {UiPanel::SetupMenu, 8, 0, 0, &Looks::hairNo, 45, 16},
        {UiPanel::TopMenu, 6, 0, 0, &Looks::hairNo, 32, 16},   {UiPanel::TopMenu, 6, 0, 0, &Looks::hairNo, 1, 33},
        {UiPanel::TopMenu, 7, 1, 0, &Looks::hairNo, 8, 0},     {UiPanel::SetupMenu, 9, 0, 0, &Looks::hairNo, 16, 1},
        {UiPanel::TopMenu, 19, 0, 0, &Looks::hatNo, 0, 22},    {UiPanel::TopMenu, 26, 0, 0, &Looks::hatNo, 22, 0},
        {UiPanel::TopMenu, 5, 1, 0, &Looks::hairColor, 4, 0},  {UiPanel::TopMenu, 8, 0, 0, &Looks::eyeColor, 12, 0},
        {UiPanel::TopMenu, 27, 1, 0, &Looks::soxNo, 3, 3},     {UiPanel::TopMenu, 25, 0, 0, &Looks::nekoMimi, 6, 0}};
    for (auto& [panel, button, sex, model, number, from, to] : cases) {
        CAPTURE(int(panel));
        CAPTURE(button);
        player.sex = sex;
        player.model = model;
        player.*number = from;
        game.press(panel, button);
        CHECK(player.*number == to);
    }
}

TEST_CASE("each press of a settings button changes the setting and its caption") {
    Game game("en", true);
    Main& main = *game.main;
    // Every caption below depends on the value a setting starts from, so the settings go back to
    // their defaults. ZombieSpawn is a static member outside env1 and needs its own start value.
    main.env1 = {};
    Main::ZombieSpawn = 1;
    game.press(UiPanel::Game, 1);
    REQUIRE(main.pause);
    // The rows build on each other when they share a button: one press of 17 gives 70%, and two
    // more, three in all, give Mute.
    struct {
        int button, presses;
        const char* caption;
    } cases[] = {{17, 1, "Music:70%"},
                 {17, 2, "Music:Mute"},
                 {52, 4, "Sound:100%"},
                 {43, 1, "Quality:Medium"},
                 {46, 1, "Shadows On"},
                 {36, 6, "0.2"},
                 {37, 5, "7"},
                 {50, 6, "Ghosts 3"},
                 {56, 1, "Cars 7"},
                 {21, 4, "New zombies 0/h"},
                 {59, 1, "Screen buttons 1"},
                 {62, 1, "Aiming 2"},
                 {55, 8, "Boys' uniform\nSummer"},
                 {54, 2, "Girls' uniform\nBlazer 1"}};
    for (auto& [button, presses, caption] : cases) {
        for (int i = 0; i < presses; i++) game.setting(button);
        CHECK_MESSAGE(game.text("SetupMenu/Button" + std::to_string(button)).find(caption) != std::string::npos,
                      button);
    }
    // From 1, each press adds 1 up to 7. The second 7 shows that the speed stops there and doesn't
    // wrap.
    for (float speed : {2.f, 3.f, 4.f, 5.f, 6.f, 7.f, 7.f}) {
        game.setting(14);
        CHECK(Main::speed4 == speed);
    }
    // Below 1 the steps differ: button 15 goes from 1 to 0.5, and button 14 goes from 0.5 back to
    // 1, not to 1.5.
    Main::speed4 = 1;
    game.setting(15);
    CHECK(game.text("SetupMenu/Speed") == "Game speed: 0.5");
    game.setting(14);
    CHECK(Main::speed4 == 1);

    // Typed names are kept however the menu is closed.
    int closing[][2] = {{0, 1}, {2, 18}, {2, 1}, {2, 40}, {2, 39}};
    for (auto& [panel, button] : closing) {
        if (!isOpen("SetupMenu")) game.press(UiPanel::Game, 1);
        REQUIRE(isOpen("SetupMenu"));
        // The name differs for each way of closing, such as Name182 for panel 2 and button 18, so
        // a name kept from an earlier round can't pass the check.
        std::string name = "Name" + std::to_string(button) + std::to_string(panel);
        main.PlayerNameField->get<InputField>()->text = name;
        main.onButtonClick(panel, button);
        CHECK(!isOpen("SetupMenu"));
        CHECK(main.env1.userName == name);
        // Ends the pause by hand, so that each round begins from the same state.
        main.pause = false;
    }
}

TEST_CASE("reviving everybody lets the dead move again and ends the hunt for the player") {
    Game game("en", true);
    Character& dead = *person(11);
    dead.isDead = true;
    dead.restoreRagDoll(false);
    // The fire burns where the body lies. Reviving must put an end to it too, or the person would
    // die again in the frames that follow.
    REQUIRE(lightFire(dead.object().position()));
    game.frames(90);
    CHECK(!dead.anim->enabled());
    game.player().isDead = Main::isGameOver = true;
    game.setting(44);
    CHECK(!game.player().isDead);
    CHECK(!Main::isGameOver);
    CHECK(!dead.isDead);
    CHECK(dead.isNoRagDoll);
    CHECK(dead.anim->enabled());
    // The game must run again for this check: 300 frames give a remaining fire the time to kill.
    game.main->pause = false;
    game.frames(300);
    CHECK(!dead.isDead);  // nor does the fire go on that killed this person

    // A killed zombie has two flags to clear. Clearing isDead alone would bring back a zombie
    // instead of the person.
    game.player().makeZombie(dead.no);
    dead.kill({0, 0, 1}, 0);
    game.setting(44);
    CHECK((!dead.isDead && !dead.zomFlag));

    // A witness who knows the murderer and is on the way to the capture must forget both: murderNo
    // goes to -1 and the state to free time.
    Character& witness = *person(12);
    witness.murderNo = game.player().no;
    witness.state = st::gotoCapture;
    game.setting(44);
    CHECK((witness.murderNo == -1 && witness.state == st::freetime));
}

TEST_CASE("the language button steps through three languages") {
    Game game("en", true);
    game.press(UiPanel::Game, 1);
    // Starting from English, the presses lead to Japanese, Spanish and back to English. The menu
    // must stay open while its captions change.
    for (const char* close : {"ゲームに戻る", "Volver al juego", "Back to game"}) {
        game.setting(23);
        CHECK(game.text("SetupMenu/Button18") == close);
        CHECK(isOpen("SetupMenu"));
    }
}

TEST_CASE("a mission's reward is paid only once, and the autopilot earns none") {
    Game game("en", true);
    Main& main = *game.main;
    // Clears the progress and builds the list of missions again, so that the rows show a state
    // without any mission done.
    main.mis1 = {};
    main.loadMission();
    REQUIRE(Main::mission.size() == 25);
    // Joins the texts of all parts of a row. Missions are numbered from 0 but shown from 1, so
    // row(6) begins with "#7.".
    auto row = [&](int no) {
        std::string all;
        for (Object& part : Main::mission[size_t(no)]->children()) all += part.get<Text>()->text();
        return all;
    };
    CHECK(row(6) == "#7. Defeat a zombie Not done yet Reward: $5, 5 goal points");
    CHECK(row(15) == "#16. [None]");

    // In locked, 0 means not done, 1 that the reward waits and 2 that it is paid. With the
    // autopilot on, a finished mission must stay at 0.
    Main::Auto = true;
    main.SetMissionComplete(6);
    CHECK(main.mis1.locked[6] == 0);
    Main::Auto = false;
    // With 25 missions the valid numbers are 0 to 24, so -1, 25 and 99 must be ignored. The
    // repeated 3 must not lead to a second reward.
    for (int no : {7, 3, 3, -1, 25, 99}) main.SetMissionComplete(no);
    CHECK(row(3).find("Reward ready") != std::string::npos);

    int money = game.player().money;
    // One visit pays one mission, the lowest number first. "earned" is the total since the start:
    // 500 for mission 3, then 1500 once mission 7 has added 1000, and still 1500 when nothing is
    // left to pay.
    struct {
        int first, second, earned;
    } visits[] = {{2, 1, 500}, {2, 2, 1500}, {2, 2, 1500}};
    for (auto& [first, second, earned] : visits) {
        main.GetMissionReward();
        CHECK(main.mis1.locked[3] == first);
        CHECK(main.mis1.locked[7] == second);
        CHECK(game.player().money == money + earned);
    }
    CHECK(main.mis1.GP == 60);

    // A game left without saving keeps its money in the file, but not the claim to the reward.
    auto onFile = [] { return SaveData::GetClass("mis1", MissionData()); };
    // The payment changed mis1 in memory, but the file still has the reward as waiting. It takes
    // playSave to write the 2 and the 60 points.
    CHECK(onFile().locked[3] == 1);
    CHECK(onFile().GP == 50);
    main.playSave(2);
    CHECK(onFile().locked[3] == 2);
    CHECK(onFile().GP == 60);

    // Rewards that the principal doesn't pay come at once, also those that an older saved game still owes.
    money = game.player().money;
    // No call of GetMissionReward follows here: the 2000 must arrive within SetMissionComplete
    // itself.
    main.SetMissionComplete(mission::kiss);
    CHECK(game.player().money == money + 2000);
    // Sets up a reward that an earlier game left at 1. payWhatWaits adds its 500, which makes 2500
    // with the 2000 from above, and marks it as paid.
    main.mis1.locked[mission::unseen1] = 1;
    payWhatWaits(main);
    CHECK(game.player().money == money + 2500);
    CHECK(main.mis1.locked[mission::unseen1] == 2);
}

TEST_CASE("the status line shows the day, the time and the part of the school day") {
    Game game("en", true);
    Main& main = *game.main;
    // Days count from 0 and day 0 is a Monday: day 10 is shown as 11, and 10 modulo 7 is 3, a
    // Thursday. On days 5 and 20, a Saturday and a Sunday, the line says holiday whatever the
    // period is. Only the beginning of each line is compared.
    struct {
        bool english;
        int day, state;
        float hour, period;
        const char* line;
    } cases[] = {{true, 0, st::gotoSchool, 7.5f, 0, "Day 1(Mon) Morning 07:30 Students "},
                 {true, 10, st::gotoClassRoom, 9, 3, "Day 11(Thu) Lesson #2 09:00"},
                 {true, 3, st::freetime, 12, 5, "Day 4(Thu) Lunch break 12:00"},
                 {true, 20, st::freetime, 12, 5, "Day 21(Sun) Holiday 12:00"},
                 {false, 5, st::freetime, 19, 5, "6day(土) 休日 19:00\n生徒"},
                 {false, 4, st::finStudyAll, 18, 5, "5day(金) 放課後 18:00\n生徒"}};
    for (auto& [english, day, state, hour, period, line] : cases) {
        Main::English = english;
        // datetime is in seconds since midnight, so the hour 7.5 becomes 27000 and is shown as
        // 07:30.
        main.day = day, main.state = state, main.datetime = hour * 3600, main.timeSchedule = period;
        main.updateStatusText();
        CHECK_MESSAGE(game.text("Game/StatusText").starts_with(line), game.text("Game/StatusText"));
    }
    // In this mode the line is empty, yet updateStatusText must go on with its other work, here
    // the choice of music while there are zombies.
    main.UImode = 1;
    main.isZombie = true;
    main.updateStatusText();
    CHECK(game.text("Game/StatusText").empty());
    CHECK(main.BGMmode == 2);
    main.isZombie = false;
}

TEST_CASE("the phone lists contacts, calls them and keeps a list of the calls") {
    Game game("en", true);
    Main& main = *game.main;
    main.env1.email.fill(0);
    // Collects the texts anew at each call, because the phone shows different lists. A frame runs
    // between a press and each reading.
    auto rows = [&] { return main.MobileView->getAllBelow<Text>(); };
    game.press(UiPanel::Game, 7);
    game.frames(1);
    CHECK(rows()[0]->text().starts_with("No contacts yet"));

    for (int slot = 0; slot < 13; slot++) main.env1.email[size_t(slot)] = 1;  // including the player's own number
    main.env1.email[55] = 1;
    person(8)->clubNo = 1;
    person(8)->lover = main.playerNo;
    for (int press = 0; press < 2; press++) game.press(UiPanel::Game, 7);  // closes the phone and opens it again
    game.frames(1);
    REQUIRE(rows().size() == 11);
    // The index in the list isn't the person's number: person 8 stands at index 7.
    CHECK(rows()[7]->text() == Character::getName(8) + "\nClass 2 #9 Tennis [Sweetheart]");

    // 25500 seconds, which the list of calls must show as 07:05.
    main.datetime = 7 * 3600 + 5 * 60;
    for (int i = 0; i < 21; i++) game.press(UiPanel::CallContact, 8);
    CHECK(person(8)->state == st::Call);
    CHECK(!main.pause);
    game.press(UiPanel::ContactTimeline, 8);
    game.frames(1);
    REQUIRE(rows().size() == 21);
    CHECK(rows()[1]->text() == "I'm coming to:" + Character::getName(2) + " 07:05");

    game.press(UiPanel::Game, 7);
    // "No" has to come first, as "yes" removes the contact. Until the question is answered, the
    // entry must stay at 1 in both rounds.
    for (bool yes : {false, true}) {
        game.press(UiPanel::DeleteContact, 8);
        CHECK(main.env1.email[8] == 1);
        CHECK(isOpen("Kakunin"));
        game.press(UiPanel::Kakunin, yes ? 1 : 2);
        CHECK(main.env1.email[8] == !yes);
        CHECK((isOpen("SmartPhone") && main.pause));  // back where the player was
    }
}

TEST_CASE("every setting's caption fits its button in four languages") {
    for (const char* language : {"en", "ja", "es", "zh"}) {
        Game game(language);
        // The first element is a full std::pair, which gives the list its type. The second can
        // then be written with braces alone.
        for (auto [panel, number] : {std::pair("SetupMenu", UiPanel::SetupMenu), {"TopMenu", UiPanel::TopMenu}}) {
            for (Object& other : Main::canvas->children()) other.setOn(other.name() == panel);
            // One list serves both panels, and numbers without a button or caption are skipped
            // below. Button 23 isn't in it, since in the settings it would change the language
            // under test.
            for (int button : {12, 13, 17, 18, 20, 21, 22, 24, 25, 26, 28, 36, 37, 38, 42, 43,
                               45, 46, 49, 50, 51, 52, 53, 54, 55, 56, 57, 58, 59, 60, 61, 62}) {
                ObjectRef widget = panelNamed(panel)->childNamed("Button" + std::to_string(button));
                if (!widget || !widget->getBelow<Text>()) continue;
                Ref<Grid> pages = panelNamed(panel)->get<Grid>();
                pages->page = widget->get<Widget>()->page;
                // The caption is measured before each press, so up to twelve different captions of
                // a setting are checked.
                for (int press = 0; press < 12; press++) {
                    Ref<Text> text = widget->getBelow<Text>();
                    Place place = UiParts::of(text->object()).inner(UiParts::padding(widget->get<Widget>()->look));
                    // An icon takes 50 layout units of the width away from the text. place.unit
                    // turns them into the measure of the widget's size.
                    vec2 room = place.size() - vec2(widget->get<Widget>()->icon.empty() ? 0 : 50 * place.unit, 0);
                    bool fits = text->splits ? UiParts::laySetting(*text, room, place.unit).layout.fits
                                             : UiParts::lay(*text, room, place.unit).fits;
                    CHECK_MESSAGE(fits, widget->path(), language, text->text());
                    game.press(number, button);
                }
            }
        }
    }
}

TEST_CASE("people pose for the phone's camera until it is put away") {
    Game game("en", true);
    Character &player = game.player(), &model = *person(10), &other = *person(11);
    // Both people are stopped first, so that their own plans don't lead them out of the picture.
    for (Character* who : {&model, &other}) {
        who->stopAll();
        who->state = st::idle;
    }
    // Puts somebody 1.6 in front of the player, a little to one side, and turned by 180 degrees so
    // that the two face each other.
    auto meet = [&](Character& who, float aside) {
        who.object().setPose(
            player.object().position() + player.object().forward() * 1.6f + player.object().right() * aside,
            player.object().rotation() * yaw(180));
    };
    meet(model, 0.5f);
    meet(other, -0.5f);
    game.press(UiPanel::Game, 7);
    game.press(UiPanel::SmartPhone, 4);
    game.frames(150);
    CHECK(model.wait);
    CHECK(other.wait);
    CHECK(model.isPoseDanceAnime);
    // A new goal must free this person from posing at once, while the other one goes on until the
    // phone is put away.
    other.newGoal0(st::gotoClassRoom, nullptr);
    game.frames(2);
    CHECK(!other.wait);
    game.press(UiPanel::Game, 13);
    game.frames(2);
    CHECK(!model.wait);
    CHECK(!game.main->SmartPhoneFrame->enabled());
}

TEST_CASE("a player who takes over from the autopilot while cleaning has no brush and can move") {
    Game game("en", true);
    Character& player = game.player();
    game.main->leapTo(14.4f * 3600);
    game.press(UiPanel::Move, 2);  // to the player's own desk
    game.frames(60);
    game.press(UiPanel::SmartPhone, 4);  // the phone is out, and stays so
    // Button 12 switches the autopilot on here, which must put the phone away. The second press
    // below gives control back to the player.
    game.setting(12);
    CHECK(!game.main->SmartPhoneFrame->enabled());
    game.main->CleanSchool();
    // Waits until the autopilot has taken up the brush, for at most 3600 frames. Control must
    // change hands while tempItem is set, or the test would have nothing to clean up.
    for (int i = 0; i < 60 * 60 && !player.tempItem; i++) Engine::frame();
    REQUIRE(player.tempItem);
    game.setting(12);
    game.frames(2);
    CHECK(!player.object().findNamed("deckbrush"));
    CHECK(!player.wait);
    CHECK(player.anim->value("Sanity") == 0);
}

TEST_CASE("the player arrives at the main gate facing the school, and walking hides the icons") {
    Game game("en", true);
    game.press(UiPanel::Move, 24);
    game.frames(30);
    // The direction from the player to the school. A dot product above 0.8 allows the player to
    // look past it by about 37 degrees at most.
    const vec3 school = normalized(find("/WayPoint/TopMenu")->position() - game.player().object().position());
    CHECK(glm::dot(game.player().object().forward(), school) > 0.8f);
    // Standing, walking and standing again shows that the icons also come back. They get 110
    // frames to disappear but must be there again within 10.
    for (bool walks : {false, true, false}) {
        input::sendAxis("left y", walks ? 1.f : 0.f);
        game.frames(walks ? 110 : 10);
        for (const char* icon : {"ONOFF/Button1", "ONOFF/Button10", "Button2"})
            CHECK(findAny("/Canvas/Game/" + std::string(icon))->isActive() == !walks);
    }
}
