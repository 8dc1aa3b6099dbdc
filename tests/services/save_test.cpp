/*
 * Tests saving from the encrypted bytes up to whole games that are stopped and started again.
 * Records go in with SetClass, reach the disk with SaveNow and come back with GetClass; a call of
 * close in between makes the next read use the file instead of memory. SaveData and the lists of
 * people in Main are shared by the whole process, so Desk clears the lists and takes an old
 * warning before each game, and tests without a Desk stop the engine themselves. Damage is made on
 * purpose, and ExpectedFaults counts the faults it causes.
 */
#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/files/save_file.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "faults.h"
#include "player_folder.h"
#include "services/crypt.h"
#include "services/save_data.h"
#include "services/videos.h"

namespace fs = std::filesystem;

namespace {
/// A game manager with an empty folder of its own.
struct Desk {
    std::string folder = freshFolder();
    Ref<Main> main;
    // The folder is a member with an initializer, so it exists before this body hands it to the
    // engine. Taking the warning here keeps one left by an earlier test from being counted in this
    // one.
    Desk() {
        forget();
        SaveData::takeWarning();
        Engine::start({.mode = Settings::Mode::headless, .data = folder});
        main = createObject("Main")->add<Main>();
    }
    ~Desk() {
        // The lists are static and outlive the desk, so they let go of their people while the
        // engine still runs.
        forget();
        Engine::stop();
    }
    /// Removes the people of an earlier game.
    void forget() {
        Main::ch.clear();
        Main::chcc.clear();
    }
    Ref<Character> add(int type) {
        Ref<Character> c = createObject("npc")->add<Character>();
        // The number is the index the person is about to get, so it has to be read before the
        // push. Both lists grow together, which keeps person(i), ch[i] and chcc[i] the same
        // person.
        c->no = int(Main::chcc.size());
        c->type = type;
        c->hpMax = 100;
        c->reputation.resize(70);
        Main::ch.push_back(c->object());
        Main::chcc.push_back(c);
        return c;
    }
};
std::string savedFile() {
    std::string bytes;
    // The result of the read is ignored: without a file the bytes stay empty, and the first test
    // uses that to show that nothing has been written yet.
    files::read(SaveData::path(), bytes);
    return bytes;
}
void putFile(const std::string& bytes) {
    // Closing first makes the next GetClass read the new file. The file that writeSafely replaces
    // becomes the older save: after saves with day 4 and day 5, a wreck put here leaves day 5 to
    // fall back on.
    SaveData::close();
    REQUIRE(files::writeSafely(SaveData::path(), bytes));
}
/// A save file as another program would write it.
std::string fileWith(const std::vector<std::pair<std::string, std::string>>& records) {
    nlohmann::json file{{"keys", nlohmann::json::array()}, {"values", nlohmann::json::array()}};
    // The two lists run in parallel, so key i belongs to value i. Each value is itself JSON kept
    // as a string, which is why its quotes are escaped in the file.
    for (auto& [key, text] : records) file["keys"].push_back(key), file["values"].push_back(text);
    return Crypt::EncryptB(file.dump());
}
}  // namespace

TEST_CASE("the save file has the name and the encryption that other programs expect") {
    Desk desk;
    CHECK(SaveData::path().ends_with("/Velmora.Quorvane.savedata.json"));
    CHECK(Crypt::EncryptB(std::string(32, 'x')).size() == 32);
    // Encryption works in blocks of 16 bytes and fills the last one with zeros: 33 bytes become
    // 48, with 15 zeros at the end. A length that already fits, such as 32, gets no extra block.
    CHECK(Crypt::DecryptB(Crypt::EncryptB(std::string(33, 'x'))) == std::string(33, 'x') + std::string(15, '\0'));

    MissionData missions;
    missions.GP = 75;
    SaveData::SetClass("mis1", missions);
    // SetClass alone changes memory and not the disk; the file appears with SaveNow.
    CHECK(savedFile().empty());
    SaveData::SetClass("p1b", User2());
    CHECK(SaveData::SaveNow());
    std::string text = Crypt::DecryptB(savedFile());
    CHECK(text.starts_with(R"({"keys":["mis1","p1b"],"values":["{\"GP\":75,\"locked\":[0,0,)"));

    SaveData::close();
    CHECK(SaveData::GetClass("mis1", MissionData()).GP == 75);
    // A key that isn't in the file gives back the default passed in, here the 9. An empty key is
    // an error and throws.
    CHECK(SaveData::GetClass("p1", User{.day = 9}).day == 9);
    CHECK_THROWS(SaveData::GetClass("", User()));

    // Written by openssl with the same key.
    static constexpr unsigned char foreign[] = {0xf9, 0xf0, 0x7c, 0x84, 0x6b, 0x43, 0x47, 0xef, 0x88, 0x00, 0x73,
                                                0xdd, 0xfe, 0x1f, 0x3d, 0xce, 0x2a, 0xb6, 0x7b, 0xef, 0x66, 0x8b,
                                                0xb9, 0x03, 0xd5, 0x91, 0xcc, 0x86, 0xf2, 0x6c, 0xba, 0x29};
    // The text has 30 characters and the two blocks hold 32 bytes, so the comparison stops before
    // the filling.
    CHECK(Crypt::DecryptB(std::string(std::begin(foreign), std::end(foreign)))
              .starts_with(R"({"keys":["a"],"values":["{}"]})"));
}

TEST_CASE("settings load exactly as they were saved") {
    Desk desk;
    EnvData one;
    // Quotes, a backslash and a line break are escaped twice, once in the record and once in the
    // file around it, and both layers must be undone. The other letters take several bytes each.
    one.userName = "森 \"ひなた\"\\\n";
    one.vol1 = 0.3f;
    one.kujiTimer2 = 1'798'000'000;
    one.clothB3 = 0.1f;
    SaveData::SetClass("env1", one);
    REQUIRE(SaveData::SaveNow());
    SaveData::close();
    EnvData two = SaveData::GetClass("env1", EnvData());
    CHECK(two.userName == one.userName);
    // Compared without a tolerance: the number must be written with enough digits to give back the
    // very same float.
    CHECK(two.vol1 == 0.3f);
    CHECK(two.kujiTimer2 == one.kujiTimer2);
    CHECK(two.clothB3 == 0.1f);
    CHECK(!SaveData::takeWarning());
}

TEST_CASE("an unreadable save file is kept and the save before it is loaded") {
    std::string whole;
    // The damages reach different stages of loading. Five bytes less leave a length that is no
    // multiple of 16, while size / 32 * 16 cuts at a block border (4800 bytes become 2400), so
    // that the blocks decrypt and the JSON breaks off. The wrong byte flips one bit at offset
    // 1600, so the file must be longer than that. The later cases decrypt well and fail because of
    // their JSON, their lists or a record, and a million open brackets test the depth of nesting.
    struct {
        const char* what;
        std::function<std::string(std::string)> damage;
    } cases[] = {
        {"empty", [](std::string) { return std::string(); }},
        {"cut off anywhere", [](std::string b) { return b.substr(0, b.size() - 5); }},
        {"cut off between blocks", [](std::string b) { return b.substr(0, b.size() / 32 * 16); }},
        {"one wrong byte", [](std::string b) { return b[1600] = char(b[1600] ^ 0x40), b; }},
        {"noise", [](std::string) { return std::string(160, '\xA7'); }},
        {"not encrypted", [](std::string b) { return Crypt::DecryptB(b); }},
        {"another program's JSON", [](std::string) { return Crypt::EncryptB("{\"version\":3}"); }},
        {"lists of numbers", [](std::string) { return Crypt::EncryptB("{\"keys\":[1],\"values\":[2]}"); }},
        {"a key twice", [](std::string) { return Crypt::EncryptB(R"({"keys":["p1","p1"],"values":["{}","{}"]})"); }},
        {"a record that is none", [](std::string) { return fileWith({{"p1", "[1,2"}}); }},
        {"very deep", [](std::string) { return Crypt::EncryptB(std::string(1'000'000, '[')); }},
    };
    for (auto& [what, damage] : cases) {
        CAPTURE(what);
        Desk desk;
        // Two different days tell the saves apart: the file with 5 becomes the older one when the
        // damaged file replaces it, and a result of 4 would mean going back too far.
        for (int day : {4, 5}) {
            SaveData::SetClass("p1", User{.day = day});
            REQUIRE(SaveData::SaveNow());
        }
        ExpectedFaults faults;
        std::string damaged = damage(savedFile());
        putFile(damaged);
        CHECK(SaveData::GetClass("p1", User()).day == 5);
        CHECK(SaveData::takeWarning() == SaveData::olderLoaded);
        // The warning is handed out once. A second call finds none, so the player isn't told
        // twice.
        CHECK(!SaveData::takeWarning());
        std::string aside;
        files::read(SaveData::path() + ".unreadable", aside);
        CHECK(aside == damaged);
        CHECK(faults.count() == 1);
    }
}

TEST_CASE("when both save files are damaged, both are kept") {
    Desk desk;
    ExpectedFaults faults;
    // The second call pushes the first wreck into the place of the older save, so neither file can
    // be read.
    putFile("first wreck");
    putFile("second wreck");
    CHECK(SaveData::GetClass("p1", User()).day == 0);
    CHECK(SaveData::takeWarning() == SaveData::nothingLoaded);
    // Two saves replace both the current and the older file. The wrecks survive this because
    // loading has moved them aside, each under a name of its own.
    for (int day : {1, 2}) {
        SaveData::SetClass("p1", User{.day = day});
        REQUIRE(SaveData::SaveNow());
    }
    int wrecks = 0;
    for (auto& entry : fs::directory_iterator(desk.folder))
        wrecks += entry.path().string().find(".unreadable") != std::string::npos;
    CHECK(wrecks == 2);
    CHECK(faults.count() == 2);
}

TEST_CASE("a save file damaged during play doesn't replace the good one before it") {
    Desk desk;
    for (int day : {1, 2}) {
        SaveData::SetClass("p1", User{.day = day});
        REQUIRE(SaveData::SaveNow());
    }
    // Written directly and not with putFile, which would make the file with day 2 the older save.
    // Here day 2 is lost and day 1 stays the older one.
    std::ofstream(SaveData::path()) << "damaged";
    ExpectedFaults faults;
    fs::create_directory(SaveData::path() + ".new");
    // SaveNow reads the file on disk before it writes, so it meets the damage first and then the
    // blocked name.
    CHECK(!SaveData::SaveNow());
    CHECK(faults.count() == 2);  // one for the damaged file, one for the failed write
    SaveData::close();
    CHECK(SaveData::GetClass("p1", User()).day == 1);
    CHECK(SaveData::takeWarning() == SaveData::olderLoaded);
}

TEST_CASE("invalid values in a save file are corrected on loading") {
    Desk desk;
    // Takes the same way as the game: the record goes into a file, loadRecords reads it and
    // envCopy applies it. The result is a copy, so a later call doesn't change it.
    auto settings = [&](const std::string& record) {
        putFile(fileWith({{"env1", record}}));
        desk.main->loadRecords();
        desk.main->envCopy();
        return desk.main->env1;
    };
    // A record with few fields, as an older game could have left it. Missing fields get their
    // defaults, the short list is filled up with zeros, a studentMax of 30 is replaced by -1, and
    // a missing uuid is made anew in the usual form of 36 characters.
    EnvData old = settings(R"({"userName":"Anna","lockItem":[1,0,1],"studentMax":30})");
    CHECK(old.userName == "Anna");
    CHECK(old.kickMode);
    CHECK(old.lockItem[2] == 1);
    CHECK(old.lockItem[3] == 0);
    CHECK(old.studentMax == -1);
    CHECK(old.uuid.size() == 36);

    EnvData wild = settings(
        R"({"sex":7,"hairNo":-3,"cosNo":99999999999,"vol1":1e300,"cars":"many","cameraSpeed":-1,"ghostMax":-5,"clubNo":57,
            "email":{"a":1},"userName":12,"uniqueStr":"a/b","acceList":["../../x",7],"kaguList":["kagu8","no such"],
            "kaguX":[1e12],"hatNo":23,"model":-1,"extra":[[[]]]})");
    // Many numbers outside their range move to the nearest limit: sex 7 to 1, hairNo -3 to 0,
    // hatNo 23 to 22. A club number of 57 becomes 0 instead. A value of the wrong type is dropped,
    // so the text in cars gives 5 and the number in userName gives an empty name.
    CHECK(wild.sex == 1);
    CHECK(wild.hairNo == 0);
    CHECK(wild.cosNo == 12);
    CHECK(wild.vol1 == 1);
    CHECK(wild.cars == 5);
    CHECK(wild.cameraSpeed == 0.2f);
    CHECK(wild.ghostMax == 3);
    CHECK(wild.clubNo == 0);
    CHECK(wild.userName == "");
    // Names with a slash come back empty, and so does furniture that the game doesn't know.
    CHECK(wild.uniqueStr == "");
    CHECK(wild.acceList[0] == "");
    CHECK(wild.kaguList[1] == "");
    CHECK(wild.kaguX[0] == 10'000);
    CHECK(wild.hatNo == 22);

    std::string ratings = "0";
    // Entry i holds i % 900, so each kept entry can be recomputed: 4899 gives 399 and stays, while
    // entry 899 holds 899 and is lowered to 700. The list has 4910 entries, more than are looked
    // at, and the surplus must do no harm.
    for (int i = 1; i < 4910; i++) ratings += "," + std::to_string(i % 900);
    putFile(fileWith({{"p2", R"({"noZombie":true,"lover":[70,3],"reputation":[)" + ratings + "]}"}}));
    User slot = SaveData::GetClass("p2", User());
    CHECK(slot.reputation[4899] == 4899 % 900);
    CHECK(slot.reputation[899] == 700);
    // 70 is no valid person and becomes -1, which stands for nobody. The entries missing after the
    // second one get the same value.
    CHECK(slot.lover[0] == -1);
    CHECK(slot.lover[1] == 3);
    CHECK(slot.lover[2] == -1);
}

namespace {
/// A record in which every field has the same value, and every list is one entry too long.
struct Filled {
    nlohmann::json value, object = nlohmann::json::object();
    // Called by Record::each with the name of a field and the field itself. The field isn't read;
    // its type picks between this overload and the one for arrays.
    template <class T>
    void operator()(const char* field, T&) {
        object[field] = value;
    }
    template <class T, size_t count>
    void operator()(const char* field, std::array<T, count>&) {
        // The constructor with a count makes a JSON list of that many copies, here one more than
        // the array can take.
        object[field] = nlohmann::json(count + 1, value);
    }
};
template <class Record>
std::string filledWith(const nlohmann::json& value) {
    Filled filled{value};
    Record().each(filled);
    return filled.object.dump();
}
/// Plays from the title until everybody has been created.
Ref<Main> play(const Settings& settings, int mode) {
    Engine::start(settings);
    loadScene("Velmora");
    for (int i = 0; i < 3; i++) Engine::frame();
    Ref<Main> main = find("/Main")->get<Main>();
    // Mode 0 starts without a save, and mode 2 loads what playSave(1) wrote: the mode is the slot
    // plus one. It must be set before afterLookingAd, which starts the game.
    main->loadGameMode = mode;
    main->afterLookingAd();
    // The limit of 600 frames ends the wait if loading never completes, so that the test can fail
    // instead of hanging.
    for (int i = 0; i < 600 && !main->loadComplete3; i++) Engine::frame();
    return main;
}
// Two of the numbers lie just outside what integers can hold: -2147483649 is one below the
// smallest 32-bit integer, and 4294967296 is 2 to the power of 32, which would wrap to 0. The rest
// are values of types that most fields don't expect.
const nlohmann::json extremes[] = {-1e300,       1e300,         0.5,     -2147483649, 4294967296, -1,      0,
                                   "../../etc/", std::string(), nullptr, true,        {{"a", 1}}, {{1, 2}}};
}  // namespace

TEST_CASE("corrected values stay the same when they are saved and loaded again") {
    auto check = [](auto record) {
        using Record = decltype(record);
        for (const nlohmann::json& value : extremes) {
            CAPTURE(value.dump());
            Desk desk;
            putFile(fileWith({{"env1", filledWith<Record>(value)}}));
            // The first load corrects the extreme value, and the second load gets the corrected
            // one. If a correction gave a value that is itself corrected again, the two records
            // would differ. The key env1 serves for each type of record here, as the default
            // passed in decides the type.
            SaveData::SetClass("once", SaveData::GetClass("env1", Record()));
            SaveData::SetClass("twice", SaveData::GetClass("once", Record()));
            CHECK(SaveData::SaveNow());
            CHECK(!SaveData::takeWarning());
            std::string text = Crypt::DecryptB(savedFile());
            // The zeros that fill the last block aren't JSON and are cut off before parsing. If
            // the text fills its blocks exactly, find gives npos and substr keeps everything.
            nlohmann::json values = nlohmann::json::parse(text.substr(0, text.find('\0')))["values"];
            // Records keep the order in which they were added: 0 is the original, 1 is "once" and
            // 2 is "twice".
            CHECK(values[1] == values[2]);
        }
    };
    check(EnvData());
    check(MissionData());
    check(User());
    check(User2());
}

TEST_CASE("the game loads and runs with extreme values in its save file") {
    for (double value : {-1e12, 1e12, 1.0}) {
        CAPTURE(value);
        Settings settings{.mode = Settings::Mode::headless, .data = freshFolder()};
        // The engine isn't running yet, so the folder is set by hand for putFile to write where
        // the game will look.
        files::setDataFolder(settings.data);
        putFile(fileWith({{"env1", filledWith<EnvData>(value)},
                          {"mis1", filledWith<MissionData>(value)},
                          {"p1", filledWith<User>(value)},
                          {"p1b", filledWith<User2>(value)}}));
        files::setDataFolder("");
        Ref<Main> main = play(settings, 2);
        CHECK(main->loadComplete3);
        // The day is kept between 0 and a million: -1e12 gives 0, 1e12 gives 1000000, and 1 stays
        // 1.
        CHECK(main->day == std::clamp(value, 0., 1e6));
        for (int i = 0; i < 120; i++) Engine::frame();
        // Nothing is compared after this. The buttons are pressed one after another in the same
        // game, and the test is passed if it survives them with the extreme values.
        for (int button = 1; button <= 70; button++) main->onButtonClick(2, button);
        Engine::stop();
    }
}

TEST_CASE("a loaded game restores the people and starts at seven in the morning") {
    Desk desk;
    Main& m = *desk.main;
    for (int type : {student, student, student, classTeacher, zombie, sakura}) desk.add(type);
    m.day = 12;
    m.datetime = 66600;
    int money[] = {800, 1500, 5000, 70, 1, 1};
    // Values that differ from person to person show afterwards whether each got back their own:
    // person 3 has a rating of 30, for example.
    for (int i = 0; i < 6; i++) {
        person(i)->money = money[i];
        person(i)->isDead = true;
        person(i)->reputation[2] = float(10 * i);
    }
    person(0)->isTurning = true;  // bitten, and about to rise
    person(0)->lover = 1;
    person(1)->lover = 3;  // set by hand: a teacher
    person(2)->zombieKillCount = 7;
    m.env1.zombieKillerCount = 12;
    m.playSave(2);
    // Saving leaves the total alone: the 7 of person 2 aren't added to it, which would give 19.
    CHECK(m.env1.zombieKillerCount == 12);

    // Loads it as a newly started program would.
    SaveData::close();
    // Everything that the save should bring back is wiped from memory, so a correct value below
    // must come from the file.
    m.p1 = {};
    m.day = 0;
    for (int i = 0; i < 6; i++) {
        Character& c = *person(i);
        c.money = c.state = 0;
        c.lover = -1;
        c.isDead = c.isExit = false;
        c.reputation.assign(70, 0);
    }
    m.playLoad(1);
    CHECK(m.day == 0);  // the other slot was never saved
    m.playLoad(2);
    CHECK(m.day == 12);
    // 66600 seconds are half past six in the evening, and 25200 are 7 * 3600. The saved time of
    // day isn't used.
    CHECK(m.datetime == 25200);
    CHECK(m.state == st::gotoSchool);
    CHECK(m.loadComplete);
    // Person 0 was turning and is alive again, and person 3 returns as staff, each with money
    // raised to 1500. Person 1 was dead without turning, so he stays dead and gone. Person 2 is
    // the player, who comes back alive with all 5000 and no state. The zombie and person 5 aren't
    // restored and keep the zeros set above.
    struct {
        int money;
        bool dead, gone;
        int state;
        float rating;
    } expected[] = {{1500, false, false, st::gotoGate, 0},
                    {1500, true, true, st::gotoGate, 10},
                    {5000, false, false, 0, 20},
                    {1500, false, false, st::gotoGate, 30},
                    {0, false, false, 0, 0},
                    {0, false, false, 0, 0}};
    for (int i = 0; i < 6; i++) {
        CAPTURE(i);
        Character& c = *person(i);
        CHECK(c.money == expected[i].money);
        CHECK(c.isDead == expected[i].dead);
        CHECK(c.isExit == expected[i].gone);
        CHECK(c.state == expected[i].state);
        CHECK(c.reputation[2] == expected[i].rating);
    }
    CHECK(person(0)->lover == 1);
    // A teacher as lover is dropped on loading, while person 0 keeps a fellow student, even one
    // who is dead.
    CHECK(person(1)->lover == -1);
}

TEST_CASE("gold is saved only with the game that paid for it, other furniture at once") {
    Desk desk;
    Main& m = *desk.main;
    m.kagu.assign(100, nullptr);
    // Asks SaveData and not m.env1, so it shows what has been handed over for saving and not what
    // stands in the room.
    auto onFile = [](size_t no) { return SaveData::GetClass("env1", EnvData()).kaguList[no]; };
    m.addKagu(create("kagu/kagu8"));
    m.addKagu(create("kagu/kagu1"));
    CHECK(onFile(0) == "");
    CHECK(onFile(1) == "kagu1");
    m.playSave(1);
    CHECK(onFile(0) == "kagu8");
    // Removing gold waits for the next save of the game just as buying it does. Otherwise the
    // furniture and the money in the file wouldn't match.
    m.deleteKagu(m.kagu[0]);
    CHECK(onFile(0) == "kagu8");  // the money paid for it isn't saved yet
    m.playSave(1);
    CHECK(onFile(0) == "");
}

TEST_CASE("the wardrobe on the title differs for boys and girls") {
    Settings settings{.mode = Settings::Mode::headless, .data = freshFolder()};
    Engine::start(settings);
    auto offered = [] {
        loadScene("Velmora");
        for (int i = 0; i < 3; i++) Engine::frame();
        return find("/Canvas/TopMenu/ScrollView/Head/Count")->get<Text>()->text();
    };
    const std::string girls = offered();
    Ref<Main> main = person(Main::playerNo)->main;
    main->env1.sex = person(Main::playerNo)->sex = 1;
    // The scene is loaded anew by the next call of offered, so the change has to be in the saved
    // settings by then.
    main->envSave();
    CHECK(offered() != girls);
    Engine::stop();
    SaveData::close();
}

TEST_CASE("a saved game loads unchanged after the program restarts") {
    Settings settings{.mode = Settings::Mode::headless, .data = freshFolder()};
    Ref<Main> main = play(settings, 0);
    CHECK(person(2)->cosNo == EnvData().cosNo);  // also at the very first start
    person(2)->hairNo = 8;
    main->env1.height = 0.7f;
    person(2)->hpMax = 87.5f;
    main->day = 3;
    main->env1.cars = 7;
    person(11)->money = 4321;
    person(11)->reputation[2] = 55;
    person(12)->isExit = true;
    main->playSave(1);
    Engine::stop();
    SaveData::close();

    // The title is looked at by itself first, before any game is loaded. Days count from 0 in the
    // save and from 1 on the screen, so day 3 reads "Day 4".
    Engine::start(settings);
    loadScene("Velmora");
    for (int i = 0; i < 3; i++) Engine::frame();
    CHECK(find("/Canvas/TopMenu/Button2")->getBelow<Text>()->text().ends_with("Day 4"));
    CHECK(!find("/Canvas/TopMenu/Button16")->get<Button>()->usable);
    CHECK(findAny("/Canvas/SetupMenu/Button1")->getBelow<Text>(true)->text() == "Save game 1\nDay 4");
    Engine::stop();
    SaveData::close();

    main = play(settings, 2);
    CHECK(person(2)->hairNo == 8);
    // Height is a factor: 158 cm * 0.7 gives 110.6. It was set in the settings alone, so loading
    // has to apply it to the person.
    CHECK(main->GetSincho(2) == doctest::Approx(110.6f));
    CHECK(person(2)->object().size().y == doctest::Approx(0.7f));
    CHECK(person(2)->hpMax == 87.5f);
    CHECK(person(2)->hp == 87.5f);
    CHECK(main->day == 3);
    CHECK(main->env1.cars == 7);
    CHECK(person(11)->money == 4321);
    CHECK(person(11)->reputation[2] == 55);
    CHECK_MESSAGE(!person(12)->isExit, "who had gone home for the night is back in the morning");
    for (int i = 0; i < 60; i++) Engine::frame();
    for (const Ref<Character>& who : Main::chcc)  // including people whose place isn't saved
        CHECK((!who || who->no == Main::playerNo || who->state != st::none));

    // The disk is full, and then has room again.
    auto said = [&] { return find("/Canvas/Game/Message")->get<Text>()->text(); };
    // A write that is still running would use the name that the next line blocks, so it has to end
    // first.
    SaveData::SaveNow();                              // waits for the last write
    fs::create_directory(SaveData::path() + ".new");  // makes every write fail
    ExpectedFaults faults;
    main->playSave(1);
    CHECK(said() == "The game could not be saved.");
    CHECK(faults.count() > 0);
    fs::remove(SaveData::path() + ".new");
    // The same call works once the name is free: a failed save must not stop later ones.
    main->playSave(1);
    CHECK(said().starts_with("Saved"));
    Engine::stop();
}

TEST_CASE("games saved by the first version still load") {
    // This file was written by the first version. A file of a later version goes beside it and doesn't replace it.
    const fs::path program = fs::read_symlink("/proc/self/exe").parent_path();
    Settings settings{.mode = Settings::Mode::headless, .data = freshFolder()};
    // The game gets a copy in a folder of its own, so whatever it saves leaves the original file
    // as it is.
    fs::copy_file(program / "../tests/services/first_version.savedata",
                  settings.data + "/Velmora.Quorvane.savedata.json");
    Ref<Main> main = play(settings, 2);
    auto said = [] { return find("/Canvas/Game/Message")->get<Text>()->text(); };
    CHECK(said().starts_with("Loaded."));  // no warning about a damaged file
    const EnvData& env = main->env1;
    CHECK(env.userName == "Märta");
    CHECK(env.loverName == "ゆい");
    CHECK(env.vol1 == 0.3f);
    CHECK(env.cars == 10);
    CHECK(!env.kickMode);
    CHECK(env.hairB == 0.75f);
    CHECK(env.shopMoney[0] == 1234);
    CHECK(env.shopPopular[1] == -3);
    CHECK(env.lockItem[40] == 1);
    CHECK(env.email[15] == 1);
    CHECK(env.zombieKillerCount == 17);
    CHECK(main->mis1.GP == 125);
    CHECK(main->mis1.locked[3] == 2);
    REQUIRE(main->kagu[1]);
    CHECK(main->kagu[1]->name() == "kagu8");
    CHECK(main->kagu[1]->position() == vec3(3, 0.47f, 8));

    Character& player = *person(2);
    CHECK(player.hairNo == 12);
    CHECK(player.rev);
    CHECK(player.cosNo == 9);
    CHECK(player.hatNo == 7);
    CHECK(player.object().findNamed("Choker", true));
    CHECK(player.money == 98765);
    CHECK(player.inteli == 77.5f);
    CHECK_MESSAGE(player.hpMax >= 50, "that version didn't keep it");
    CHECK(player.lover == 9);
    CHECK(player.clubNo == 4);
    CHECK(player.reputation[9] == 180);
    CHECK(person(9)->reputation[2] == 215.5f);
    CHECK(person(12)->hatNo == 5);
    CHECK(person(13)->nekoMimi == 3);
    CHECK(main->day == 12);
    CHECK(!person(20)->isDead);
    Engine::stop();

    // Mode 3 loads the second slot of the same file. Person 20 is alive in one slot and dead in
    // the other, which shows that the slots don't mix. Club 101 must pass the correction that
    // turns 57 into 0.
    main = play(settings, 3);
    CHECK(main->day == 30);
    CHECK(Main::ZombieSpawn == 3);
    CHECK(person(2)->clubNo == 101);
    CHECK(person(20)->isDead);
    CHECK(!person(50)->isDead);  // staff return in the morning
    Engine::stop();
}

TEST_CASE("a failed save is reported and keeps the older save") {
    Desk desk;
    SaveData::SetClass("p1", User{.day = 3});
    REQUIRE(SaveData::SaveNow());
    fs::create_directory(SaveData::path() + ".new");  // makes every write fail
    ExpectedFaults faults;
    SaveData::SetClass("p1", User{.day = 4});
    CHECK(!SaveData::SaveNow());
    // One fault and not two as with a damaged file, because the file on disk can be read here and
    // just the write fails.
    CHECK(faults.count() == 1);
    SaveData::close();
    CHECK(SaveData::GetClass("p1", User()).day == 3);
}

TEST_CASE("two running copies of the game keep each other's saves") {
    Desk desk;
    SaveData::SetClass("p1", User{.day = 3});
    REQUIRE(SaveData::SaveNow());
    SaveData::close();
    CHECK(SaveData::GetClass("p1", User()).day == 3);
    // Another copy of the game saves both slots, and this one only a setting.
    files::writeSafely(SaveData::path(), fileWith({{"p1", R"({"day":8})"}, {"p2", R"({"day":9})"}}));
    // This copy still has day 3 in memory but hasn't changed it since loading. SaveNow therefore
    // takes day 8 from the disk, adds the unknown p2 and writes its own mis1 beside them.
    SaveData::SetClass("mis1", MissionData{.GP = 70});
    REQUIRE(SaveData::SaveNow());
    SaveData::close();
    CHECK(SaveData::GetClass("p1", User()).day == 8);
    CHECK(SaveData::GetClass("p2", User()).day == 9);
    CHECK(SaveData::GetClass("mis1", MissionData()).GP == 70);

    // After saving, this game's own change counts as part of the file.
    SaveData::SetClass("p1", User{.day = 9});
    REQUIRE(SaveData::SaveNow());
    files::writeSafely(SaveData::path(), fileWith({{"p1", R"({"day":20})"}}));
    // Day 9 has been saved and no longer counts as a change of this copy, so the 20 on disk wins.
    SaveData::SetClass("mis1", MissionData{.GP = 80});
    REQUIRE(SaveData::SaveNow());
    CHECK(SaveData::GetClass("p1", User()).day == 20);  // also without restarting
    SaveData::close();
    CHECK(SaveData::GetClass("p1", User()).day == 20);
}

TEST_CASE("a reward video pays when it is finished and not when it is skipped") {
    struct Service : Platform {
        bool ready = true;
        Video result = Video::finished;
        bool videoReady(const std::string&) override { return ready; }
        // The answer comes before showVideo returns, so each reward can be checked right after its
        // call. A real video would answer later.
        void showVideo(const std::string&, const std::function<void(Video)>& then) override { then(result); }
    };
    Desk desk;
    Main& m = *desk.main;
    m.LockItems.resize(102);
    auto service = std::make_unique<Service>();
    // Platform takes over the object, and this reference lets the test go on changing its answers.
    // It is valid until Platform::use(nullptr) at the end.
    Service& videos = *service;
    Platform::use(std::move(service));
    Ref<AdsScript> ads = createObject("Ads")->add<AdsScript>();

    // The last row has no video to show: clothes are given all the same, the boost isn't. Its
    // result is never used, as showVideo isn't called.
    struct {
        bool ready;
        Platform::Video result;
        bool paysClothes, paysBoost;
    } cases[] = {{true, Platform::Video::finished, true, true},
                 {true, Platform::Video::skipped, false, false},
                 {true, Platform::Video::failed, false, false},
                 {false, Platform::Video::failed, true, false}};
    for (auto& c : cases) {
        videos.ready = c.ready;
        videos.result = c.result;
        m.env1 = {};
        ExpectedFaults faults;
        ads->ShowRewardedAd(4);
        ads->ShowRewardedAd(boost);
        // 5000 lies far beyond the 102 items. It must neither crash nor leave the game paused.
        ads->ShowRewardedAd(5000);
        CHECK(m.env1.lockItem[2] == c.paysClothes);
        CHECK(m.env1.greenTimer == (c.paysBoost ? 1800 : 0));
        CHECK(!m.pause);
        // A fault is expected when a video was there and failed. Skipping one, or having none, is
        // normal.
        CHECK((faults.count() > 0) == (c.ready && c.result == Platform::Video::failed));
    }
    Platform::use(nullptr);
}
