/*
 * Tries out reading and saving with real files in a temporary folder: faulty data, writes that
 * fail halfway, and damaged saves. A Folder redirects the data folder for one test and removes
 * everything afterwards. Each expected fault is counted, so a silent failure fails the test as
 * much as a surplus message does.
 */
#include <doctest/doctest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/files/save_file.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "faults.h"

namespace fs = std::filesystem;

namespace {
// mkdtemp replaces the X's in the string itself, so path holds the real name from then on. The
// destructor resets the data folder before the directory disappears.
struct Folder {
    std::string path = (fs::temp_directory_path() / "quorvane-XXXXXX").string();
    Folder() {
        REQUIRE(mkdtemp(path.data()));
        files::setDataFolder(path + "/data");
    }
    ~Folder() {
        files::setDataFolder("");
        fs::remove_all(path);
    }
};
std::string contentOf(const std::string& path) {
    std::string content;
    return files::read(path, content) ? content : "(none)";
}
}  // namespace

TEST_CASE("faults in asset files are reported, and a placeholder replaces a missing model") {
    Folder folder;
    // The usual asset folder is remembered because the setting outlives this test's folder; it has
    // to be back before the engine starts below.
    const std::string usual = assetFolder(), file = folder.path + "/room.json";
    REQUIRE(files::writeSafely(file, "// a room\n{\n  \"at\": [1, 2, 3],\n  \"lamps\": {\"count\":\n \"two\"}\n}\n"));
    REQUIRE(files::writeSafely(folder.path + "/broken.json", "{\"at\": [1, 2}"));
    ExpectedFaults faults;
    setAssetFolder(folder.path);
    const Data room = Data::load("room.json"), lamps = room.field("lamps");
    CHECK(lamps.where() == file + ":4");
    CHECK(lamps.field("count").where() == file + ":5");
    CHECK(lamps.whole("count", 7) == 7);
    // count() gives the faults since it was last called, so the numbers in this test don't add up.
    CHECK(faults.count() == 1);
    room.complainAboutRest("a room");  // the field "at" was never read
    CHECK(faults.count() == 1);
    CHECK(!Data::load("broken.json").present());
    CHECK(!Data::load("missing.json").present());
    CHECK(faults.count() == 2);
    setAssetFolder(usual);

    Engine::start({.mode = Settings::Mode::headless});
    const ObjectRef cup = create("foods/no such cup");
    CHECK(cup->name() == "no such cup");
    CHECK(cup->get<Renderer>()->mesh()->triangles() > 0);
    CHECK(faults.count() == 1);
    Engine::stop();
}

TEST_CASE("a failed save leaves the old file intact") {
    Folder folder;
    const std::string file = files::dataFolder() + "/save";
    CHECK(files::writeSafely(file, "first"));
    // The length is given because a C string would end at the zero byte, and the save must keep
    // what follows it.
    CHECK(files::writeSafely(file, std::string("sec\0nd", 6)));
    CHECK(contentOf(file) == std::string("sec\0nd", 6));

    // On a full disk the system writes only a part.
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // Only the soft limit is lowered. With the hard limit unchanged, the usual value can be set
    // again below.
    rlimit tight{100'000, usual.rlim_max};
    // By default this signal ends the process when a file grows past the limit. Ignored, it lets
    // the write fail with an error, as a full disk does.
    auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tight);
    ExpectedFaults faults;
    bool saved = files::writeSafely(file, std::string(300'000, 'x'));
    saved |= files::replaceSafely(file, std::string(300'000, 'x'));
    // Limit and handler are restored before the checks, so that a failed check can't leave them in
    // place.
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);
    CHECK(!saved);
    CHECK(faults.count() == 2);
    CHECK(contentOf(file) == std::string("sec\0nd", 6));
    CHECK(!files::writeSafely(folder.path + "/missing/save", "x"));
    CHECK(faults.count() == 1);

    size_t count = 0;
    for (auto& entry : fs::directory_iterator(files::dataFolder())) count += entry.exists();
    CHECK(count == 2);  // the file and the one before it, and nothing half-written
}

TEST_CASE("loading falls back to the previous save if the latest one is damaged or missing") {
    using files::Found;
    struct {
        std::string latest, older;  // "" is missing
        Found found;
        std::string latestAfter, olderAfter;
    } cases[] = {
        {"", "", Found::nothing, "", ""},  // a first start
        {"good 2", "good 1", Found::latest, "good 2", "good 1"},
        {"good 2", "bad", Found::latest, "good 2", "bad"},
        {"bad", "good 1", Found::previous, "good 1", "good 1"},
        {"", "good 1", Found::previous, "good 1", "good 1"},  // killed while replacing the damaged file
        {"bad", "", Found::nothing, "", ""},
        {"", "bad", Found::nothing, "", ""},
        {"bad", "bad", Found::nothing, "", ""},
    };
    auto put = [](const std::string& path, const std::string& content) {
        fs::remove(path);
        if (!content.empty()) std::ofstream(path) << content;
    };
    auto contentOrNone = [](const std::string& path) { return fs::exists(path) ? contentOf(path) : ""; };
    std::string understood;
    // Stands in for the game's parser: its answer decides whether a save counts as damaged, and
    // the text it accepted last is kept for the check further down.
    auto understand = [&](const std::string& content) {
        if (!content.starts_with("good")) return false;
        understood = content;
        return true;
    };
    for (auto& [latest, older, found, latestAfter, olderAfter] : cases) {
        CAPTURE(latest);
        CAPTURE(older);
        Folder folder;
        ExpectedFaults faults;
        const std::string file = files::dataFolder() + "/save", before = file + ".previous";
        put(file, latest);
        put(before, older);
        CHECK(files::readSafely(file, understand) == found);
        CHECK(contentOrNone(file) == latestAfter);
        CHECK(contentOrNone(before) == olderAfter);
        // Only files that were really tried are set aside. With "good 2" and "bad" the older one
        // is never opened, so 0 are expected; with "bad" and "bad" there are 2, each with one
        // fault.
        int wrecks = 0, refused = found == Found::latest ? 0 : (latest == "bad") + (older == "bad");
        for (auto& entry : fs::directory_iterator(files::dataFolder()))
            wrecks += entry.path().string().find(".unreadable") != std::string::npos;
        CHECK(wrecks == refused);
        CHECK(faults.count() == refused);

        if (found != Found::previous) continue;
        put(file, latest);
        understood.clear();
        // A directory in the place of the temporary file blocks the repair of the latest save.
        // Loading must still deliver the previous one and leave it untouched.
        fs::create_directory(file + ".new");  // makes every write fail, like a full disk
        CHECK(files::readSafely(file, understand) == Found::previous);
        CHECK(understood == "good 1");
        CHECK(contentOf(before) == "good 1");
    }
}
