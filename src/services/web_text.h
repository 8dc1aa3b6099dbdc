// Text on its way between the game and its server. Values are escaped, separators between them are not.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace web {
std::string escape(std::string_view value);
std::string unescape(std::string_view value);
/// Empty parts count.
std::vector<std::string_view> split(std::string_view text, std::string_view separator);
/// What came from outside or was typed, as words of one line: no control characters, nothing but whole letters, none of
/// `without`, and not more than `longest`.
std::string plain(std::string_view text, size_t longest, std::string_view without = "");
/// A name that can't be taken for anything else in a record.
inline std::string plainName(std::string_view name) { return plain(name, 32, "<>,"); }
}  // namespace web
