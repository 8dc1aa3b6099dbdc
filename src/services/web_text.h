// Text sent between the game and its server. Values are escaped, the separators between them aren't.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace web {
std::string escape(std::string_view value);
std::string unescape(std::string_view value);
/// Splits a text at each separator. Empty parts are kept.
std::vector<std::string_view> split(std::string_view text, std::string_view separator);
/// Makes text from outside safe to show on one line. Control characters, invalid UTF-8 and the characters in `without`
/// are left out, and it has at most `longest` characters.
std::string plain(std::string_view text, size_t longest, std::string_view without = "");
/// A name without the characters that separate the fields of a record.
inline std::string plainName(std::string_view name) { return plain(name, 32, "<>,"); }
}  // namespace web
