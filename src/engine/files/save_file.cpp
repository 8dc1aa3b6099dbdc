/*
 * Keeps files whole when a write fails half-way. `put` writes and flushes a file ending in ".new",
 * lets `keep` give the old one a second name where that is wanted, and renames the new one over
 * the old. `readSafely` goes the other way: it tries the latest file, then the one before it, and
 * restores the first name from the older content. None of these functions takes a `Turn`, so a
 * caller that needs the lock has to hold one around them.
 */
#include "engine/files/save_file.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "engine/base/log.h"
#include "engine/engine.h"

namespace fs = std::filesystem;

namespace {
std::string chosenFolder;

std::string usualFolder() {
    // An unset variable counts as an empty one, because a string can't be made from null.
    auto given = [](const char* name) { return std::string(std::getenv(name) ? std::getenv(name) : ""); };
    if (std::string data = given("XDG_DATA_HOME"); !data.empty()) return data + "/quorvane";
    std::string home = given("HOME");
    if (const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr) home = user->pw_dir;
    return home.empty() ? "quorvane-data" : home + "/.local/share/quorvane";
}

std::string previous(const std::string& path) { return path + ".previous"; }

/// Gives the old file a second name, so that there is a whole one under the first at any moment.
std::string keep(const std::string& path) {
    // A hard link keeps the old content reachable after `put` renames the new file over `path`.
    // `link` refuses an existing name, so the older copy goes first. A disk without hard links
    // gets a real copy instead.
    std::error_code error;
    if (!fs::exists(path, error)) return "";
    unlink(previous(path).c_str());
    if (link(path.c_str(), previous(path).c_str())) fs::copy_file(path, previous(path), error);
    return error ? error.message() : "";
}

bool writeAndFlush(const std::string& path, const std::string& content) {
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (file < 0) return false;
    size_t written = 0;
    // `write` may take only a part, or be interrupted by a signal before it takes anything; the
    // loop goes on from where it stopped.
    while (written < content.size()) {
        ssize_t now = write(file, content.data() + written, content.size() - written);
        if (now < 0 && errno == EINTR) continue;
        if (now <= 0) break;
        written += size_t(now);
    }
    // The flush has to come before the rename in `put`. Otherwise a power cut could leave the
    // final name on a file whose content never reached the disk.
    bool good = written == content.size() && fdatasync(file) == 0;
    // `close` may change `errno`, but `put` reports the first failure.
    int reason = errno;
    good = close(file) == 0 && good;
    if (!good) errno = reason;
    return good;
}

/// Writes a new file, which then replaces the old one. `prepare` may return a reason why it must not.
template <class Prepare>
bool put(const std::string& path, const std::string& content, Prepare prepare) {
    const std::string fresh = path + ".new";
    auto fail = [&](const std::string& reason) {
        logFault("can't save " + path + ": " + reason);
        unlink(fresh.c_str());
        return false;
    };
    // Until the rename, `path` still has the old content, so each failure before it only costs the
    // ".new" file.
    if (!writeAndFlush(fresh, content)) return fail(std::strerror(errno));
    if (const std::string reason = prepare(path); !reason.empty()) return fail(reason);
    std::error_code error;
    fs::rename(fresh, path, error);
    return error ? fail(error.message()) : true;
}
}  // namespace

const std::string& files::dataFolder() {
    static const std::string usual = usualFolder();
    // The folder set by `setDataFolder` goes first, then the settings, then the usual one. The
    // result may refer to `chosenFolder` itself, so a later `setDataFolder` changes what a caller
    // still holds.
    const std::string& set = chosenFolder.empty() ? Engine::settings().data : chosenFolder;
    const std::string& folder = set.empty() ? usual : set;
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) logFault("can't make the folder " + folder + ": " + error.message());
    return folder;
}

void files::setDataFolder(const std::string& folder) { chosenFolder = folder; }

files::Turn::Turn(const std::string& path)
    : folder_(open(fs::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    // Waits for 1 s at most. A program that hangs, or a disk without locks, mustn't keep the player from saving.
    for (int tries = 0; tries < 100 && folder_ >= 0 && flock(folder_, LOCK_EX | LOCK_NB) && errno != ENOTSUP; tries++)
        usleep(10'000);
}
// Closing the folder also gives up its lock. A negative number means that it couldn't be opened,
// and nothing was locked.
files::Turn::~Turn() {
    if (folder_ >= 0) close(folder_);
}

bool files::writeSafely(const std::string& path, const std::string& content) { return put(path, content, keep); }
bool files::replaceSafely(const std::string& path, const std::string& content) {
    return put(path, content, [](const std::string&) { return std::string(); });
}

bool files::read(const std::string& path, std::string& content) {
    content.clear();
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    bool missing = file < 0 && errno == ENOENT;
    // 1 enters the loop, 0 means the end of the file and -1 a failure. An interrupted read sets it
    // back to 1 to try again.
    ssize_t got = file < 0 ? -1 : 1;
    char part[1 << 16];
    while (got > 0) {
        got = ::read(file, part, sizeof part);
        if (got < 0 && errno == EINTR)
            got = 1;
        else if (got > 0)
            content.append(part, size_t(got));
    }
    if (got < 0 && !missing) logFault("can't read " + path + ": " + std::strerror(errno));
    if (file >= 0) close(file);
    if (got < 0) content.clear();
    return got == 0;
}

std::string files::setAside(const std::string& path) {
    for (int number = 1; number < 1000; number++) {
        std::string aside = path + ".unreadable" + (number > 1 ? std::to_string(number) : "");
        std::error_code error;
        // Looks at the link itself, so a link that leads nowhere counts as a taken name, too. The
        // names tried are ".unreadable", ".unreadable2" and so on up to 999.
        if (fs::exists(fs::symlink_status(aside, error))) continue;
        fs::rename(path, aside, error);
        if (error) {
            logFault("can't set " + path + " aside: " + error.message());
            break;
        }
        logFault(path + " can't be read and is kept as " + aside);
        return aside;
    }
    return {};
}

files::Found files::readSafely(const std::string& path, const std::function<bool(const std::string&)>& understand) {
    std::string content;
    if (read(path, content) && understand(content)) return Found::latest;
    const bool older = read(previous(path), content), good = older && understand(content);
    std::error_code error;
    // Saving is allowed only once the first name is free. With the refused file still there,
    // `keep` would put it in the place of ".previous", which is the good copy.
    const bool free = !fs::exists(fs::symlink_status(path, error)) || !setAside(path).empty();
    if (older && !good) setAside(previous(path));  // otherwise the next save but one would replace it
    // Saves it under the first name again, if that is free. Otherwise, or if the disk is full, the older file stays as
    // it is.
    if (good && free) writeSafely(path, content);
    return good ? Found::previous : Found::nothing;
}
