#include "engine/render/colours.h"

#include <map>
#include <string>

#include "engine/base/log.h"
#include "engine/files/data.h"

namespace {
constexpr uint32_t unknown = 0xFF40C0;

bool fromHex(std::string_view text, uint32_t& rgb) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6) return false;
    rgb = 0;
    for (char c : text) {
        int digit = c >= '0' && c <= '9'   ? c - '0'
                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                                           : -1;
        if (digit < 0) return false;
        rgb = rgb << 4 | uint32_t(digit);
    }
    return true;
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
    if (auto found = palette().find(text); found != palette().end()) return found->second;
    if (!fromHex(text, rgb)) data.complain("\"" + text + "\" is no colour of palette.json and no six digits");
    return rgb;
}
