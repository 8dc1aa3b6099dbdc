/*
 * Turns colour names and six-digit hex text into 0xRRGGBB numbers. The table of names is read from
 * palette.json at the first lookup and then kept, so both lookups share one copy. A missing name
 * is logged, while faulty text in other data is complained about through that data.
 */
#include "engine/render/colours.h"

#include <charconv>
#include <map>
#include <string>

#include "engine/base/log.h"
#include "engine/files/data.h"

namespace {
constexpr uint32_t unknown = 0xFF40C0;

bool fromHex(std::string_view text, uint32_t& rgb) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6) return false;
    const char* end = text.data() + text.size();
    // Parsing stops at the first character that is no hex digit, so the end is reached only if all
    // six are valid.
    return std::from_chars(text.data(), end, rgb, 16).ptr == end;
}

const auto& palette() {
    static const auto* all = [] {
        auto* made = new std::map<std::string, uint32_t, std::less<>>;
        for (const auto& [name, value] : Data::load("palette.json").fields())
            if (uint32_t rgb; fromHex(value.asText(), rgb))
                made->emplace(name, rgb);
            else
                value.complain("a colour is written as six digits, like C99762");
        return made;
    }();
    return *all;
}
}  // namespace

uint32_t colour(std::string_view name) {
    auto found = palette().find(name);
    if (found != palette().end()) return found->second;
    logFault("there is no colour " + std::string(name) + " in palette.json");
    return unknown;
}

uint32_t readColour(const Data& data, uint32_t otherwise) {
    if (!data.present()) return otherwise;
    std::string text = data.asText();
    uint32_t rgb = unknown;
    // Names are tried before digits, so a palette name that looks like a hex number wins.
    if (auto found = palette().find(text); found != palette().end()) return found->second;
    if (!fromHex(text, rgb)) data.complain("\"" + text + "\" is no colour of palette.json and no six digits");
    return rgb;
}
