// Files of the player. A write goes to a new file, is flushed, and then takes the old one's name; the old one is kept.
#pragma once
#include <string>

namespace files {
/// The game's folder for this player; made when it is missing.
const std::string& dataFolder();
void setDataFolder(const std::string& folder);

/// False, with a reported reason, when anything went wrong; the old file is whole then.
bool writeSafely(const std::string& path, const std::string& content);
bool read(const std::string& path, std::string& content);
/// Moves an unreadable file out of the way, never over another one.
std::string setAside(const std::string& path);
}  // namespace files
