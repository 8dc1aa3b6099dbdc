#include <doctest/doctest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "engine/base/log.h"
#include "engine/files/save_file.h"

namespace fs = std::filesystem;

namespace {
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

TEST_CASE("a save that fails leaves the old file whole") {
    Folder folder;
    const std::string file = files::dataFolder() + "/save";
    CHECK(files::writeSafely(file, "first"));
    CHECK(files::writeSafely(file, std::string("sec\0nd", 6)));
    CHECK(contentOf(file) == std::string("sec\0nd", 6));

    // As on a full disk, the system takes only a part.
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    rlimit tight{100'000, usual.rlim_max};
    auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tight);
    int faults = faultCount();
    bool saved = files::writeSafely(file, std::string(300'000, 'x'));
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);
    CHECK(!saved);
    CHECK(faultCount() == faults + 1);
    CHECK(contentOf(file) == std::string("sec\0nd", 6));
    CHECK(!files::writeSafely(folder.path + "/missing/save", "x"));

    size_t count = 0;
    for (auto& entry : fs::directory_iterator(files::dataFolder())) count += entry.exists();
    CHECK(count == 2);  // the file and the one before it, nothing half-written
}

TEST_CASE("an unreadable save is kept, and the one before it is taken") {
    Folder folder;
    const std::string file = files::dataFolder() + "/save";
    std::string understood;
    auto understand = [&](const std::string& content) {
        if (!content.starts_with("good")) return false;
        understood = content;
        return true;
    };
    CHECK(!files::readSafely(file, understand));  // a first start
    for (std::string broken : {"bad 1", "bad 2"}) {
        files::writeSafely(file, "good");
        files::writeSafely(file, broken);
        understood.clear();
        CHECK(files::readSafely(file, understand));
        CHECK(understood == "good");
        CHECK(contentOf(file) == "good");
    }
    CHECK(contentOf(file + ".unreadable") == "bad 1");
    CHECK(contentOf(file + ".unreadable2") == "bad 2");
}
