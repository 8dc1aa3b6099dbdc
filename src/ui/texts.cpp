/*
 * Picks the wording for the current language, looks it up in the translation table and fills in
 * values. The versions of words copy what wording returns, and wording passes its choice through
 * translated, which gives back the text itself if the table has no entry.
 */
#include "ui/texts.h"

#include "core/switches.h"

namespace {
std::string_view translated(std::string_view text) {
    auto found = Switches::MultiLang.find(text);
    return found == Switches::MultiLang.end() ? text : found->second;
}
}  // namespace

std::string_view wording(std::string_view japanese, std::string_view second) {
    return translated(Switches::English ? second : japanese);
}
std::string_view wording(std::string_view japanese, std::string_view second, std::string_view spanish) {
    return Switches::Spanish ? translated(spanish) : wording(japanese, second);
}

std::string words(std::string_view japanese, std::string_view second) { return std::string(wording(japanese, second)); }
std::string words(std::string_view japanese, std::string_view second, std::string_view spanish) {
    return std::string(wording(japanese, second, spanish));
}

std::string capital(std::string name) {
    if (!name.empty() && name[0] >= 'a' && name[0] <= 'z') name[0] = char(name[0] - 'a' + 'A');
    return name;
}

std::string filled(std::string text, std::initializer_list<Hole> holes) {
    for (const Hole& hole : holes) {
        std::string mark = "{" + std::string(hole.name) + "}";
        // Continues behind the inserted value, so a value containing its own mark can't loop
        // forever. Marks of later holes inside it are still filled.
        for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += hole.value.size())
            text.replace(at, mark.size(), hole.value);
    }
    return text;
}
