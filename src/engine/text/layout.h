// Lines of text: where they break, how small they get before they overflow, and where each letter stands.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/atlas.h"

namespace letters {
enum class Align : uint8_t { left, middle, right };

struct Style {
    float size = 26;  ///< pixels
    float smallest = 0;
    bool bold = false, wraps = true;
    /// The text's own line breaks count only if the room is wide enough for them. Two in a row separate messages, and
    /// always count.
    bool flows = false;
    Align align = Align::middle;
    float spacing = 1.16f;  ///< from line to line, as a share of the size
    int lines = 0;          ///< more lines than this shrink the text; 0 any number
    bool operator==(const Style&) const = default;
};

struct Mark {
    char32_t letter;
    float x, y;  ///< pen on its line, pixels; y downwards from the top of the text
    Face face;
    bool key = false;  ///< "(A)": drawn as the badge of that key, x and y are its middle
};

struct Layout {
    std::vector<Mark> marks;
    vec2 size{0};    ///< pixels
    float font = 0;  ///< pixels; smaller than asked for when the text had to shrink
    int lines = 0;
    float badge = 0;  ///< diameter of the keys' badges
    bool fits = true;
};

/// Lays out a text in a room. If it doesn't fit, it shrinks to 95, 90, 85 and 80 % before it overflows. Lines of one
/// text are of similar length, Latin words stay whole, and no line begins with a character that may not begin one.
Layout lay(std::string_view text, const Style& style, vec2 room);

std::u32string decode(std::string_view utf8);
/// Chinese texts are drawn with Chinese letter shapes. If the letters don't tell, the language of the game decides.
bool isChinese(const std::u32string& text);
void preferChinese(bool on);

/// Splits a caption such as "Quality:High" into name and value. The value is what follows the last colon or "=", or
/// else a state (On, なし) or number at the end, or else the last line.
bool splitCaption(std::string_view caption, std::string& name, std::string& value);
}  // namespace letters
