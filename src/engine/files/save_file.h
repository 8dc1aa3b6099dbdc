// Files of the player. A write goes to a new file, is flushed, and then takes the old file's name. The old file is
// kept.
#pragma once
#include <functional>
#include <string>

namespace files {
/// The game's folder for this player; made when it is missing.
const std::string& dataFolder();
void setDataFolder(const std::string& folder);

/// Locks a folder while it exists: other programs that want a `Turn` there wait.
class Turn {
public:
    explicit Turn(const std::string& path);  ///< path of a file in the folder
    ~Turn();
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

private:
    int folder_;
};

/// False if anything went wrong, which is reported. The old file is whole then.
bool writeSafely(const std::string& path, const std::string& content);
/// Like `writeSafely`, but keeps no old file: for pictures.
bool replaceSafely(const std::string& path, const std::string& content);
/// False when there is no such file, or when it can't be read; only the latter is reported.
bool read(const std::string& path, std::string& content);
/// Moves an unreadable file out of the way, never over another one. Gives its new path, empty when it can't be moved.
std::string setAside(const std::string& path);
enum class Found { nothing, latest, previous };
/// Reads what `writeSafely` wrote: the latest file, or the one before it when that is missing or `understand` refuses
/// it. What is refused is set aside.
Found readSafely(const std::string& path, const std::function<bool(const std::string& content)>& understand);
}  // namespace files
