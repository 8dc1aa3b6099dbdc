/*
 * Turns values into a form that fits in a query and back, cuts records into parts, and filters
 * text for display. `unescape` restores what `escape` made, byte by byte. `plain` reads whole
 * UTF-8 letters through `letterAt` instead, so it never cuts one in half.
 */
#include "services/web_text.h"

#include <cctype>
#include <charconv>
#include <cstdint>

std::string web::escape(std::string_view value) {
    constexpr std::string_view reserved = "@&;:<>=?'/\\!#%+$,{}|^[]\"`";
    std::string escaped;
    for (char c : value) {
        constexpr char digits[] = "0123456789abcdef";
        auto byte = uint8_t(c);
        // A literal plus is in `reserved` and becomes %2b, so a bare plus can only mean a space.
        // Letters of several bytes are escaped byte by byte: C3 A9 becomes %c3%a9.
        if (c == ' ')
            escaped += '+';
        else if (byte < 32 || byte > 126 || reserved.find(c) != std::string_view::npos)
            escaped.append({'%', digits[byte / 16], digits[byte % 16]});
        else
            escaped += c;
    }
    return escaped;
}

std::string web::unescape(std::string_view value) {
    auto isByte = [](std::string_view digits, uint8_t& byte) {
        const char* end = digits.data() + digits.size();
        return digits.size() == 2 && std::from_chars(digits.data(), end, byte, 16).ptr == end;
    };
    std::string text;
    for (size_t i = 0; i < value.size(); i++) {
        // A percent sign without two hex digits after it stays as it is: "5%" comes back
        // unchanged.
        if (uint8_t byte; value[i] == '%' && isByte(value.substr(i + 1, 2), byte)) {
            text += char(byte);
            i += 2;
        } else {
            text += value[i] == '+' ? ' ' : value[i];
        }
    }
    return text;
}

std::vector<std::string_view> web::split(std::string_view text, std::string_view separator) {
    // The parts point into `text`, so its characters must outlive them.
    std::vector<std::string_view> parts;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + separator.size()))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

namespace {
struct Letter {
    char32_t code = 0;
    size_t bytes = 0;  ///< 0 when the text isn't valid UTF-8 here
};

Letter letterAt(std::string_view text, size_t i) {
    const auto first = uint8_t(text[i]);
    if (first < 0x80) return {first, 1};
    const size_t bytes = first >= 0xF0 && first < 0xF5 ? 4 : first >= 0xE0 ? 3 : 2;
    if (first < 0xC2 || first > 0xF4 || i + bytes > text.size()) return {};
    // Keeps the payload bits of the first byte: mask 0x1F for two bytes, 0x0F for three, 0x07 for
    // four.
    char32_t code = first & (0x7F >> bytes);
    for (size_t k = 1; k < bytes; k++) {
        if ((uint8_t(text[i + k]) & 0xC0) != 0x80) return {};
        code = code << 6 | (uint8_t(text[i + k]) & 0x3F);
    }
    // Rejects letters written with more bytes than they need: E0 80 80 gives 0, but three bytes
    // start at 0x800.
    constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool half = code >= 0xD800 && code < 0xE000;
    return code < least[bytes] || code > 0x10FFFF || half ? Letter{} : Letter{code, bytes};
}

/// Is this a control character, or an invisible one that ends a line or changes the direction of the text?
bool isControl(char32_t c) {
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || (c >= 0x200B && c <= 0x200F) || (c >= 0x2028 && c <= 0x202E) ||
           (c >= 0x2060 && c <= 0x206F) || c == 0xFEFF || c >= 0xE0000;
}
}  // namespace

std::string web::plain(std::string_view text, size_t longest, std::string_view without) {
    std::string words;
    for (size_t i = 0, letters = 0; i < text.size() && letters < longest;) {
        const Letter letter = letterAt(text, i);
        const bool wanted = letter.bytes && !isControl(letter.code) &&
                            (letter.bytes > 1 || without.find(text[i]) == std::string_view::npos);
        if (wanted) {
            words += text.substr(i, letter.bytes);
            letters++;
        }
        // An invalid byte is skipped alone, so a valid letter right after it is still found.
        i += std::max<size_t>(letter.bytes, 1);
    }
    return words;
}
