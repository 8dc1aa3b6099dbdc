#include "ui/texts.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/device.h"
#include "engine/files/data.h"
#include "engine/files/save_file.h"
#include "engine/ui/widget.h"

namespace {
/// Which table translates what stands in the code.
std::string tableName() {
    if (!Main::English) return "ja";
    return Main::Spanish ? "es" : device::language() == "zh" ? "zh" : "en";
}

/// Pieces of a line between its commas, "\n" for a line break. A comma that belongs to a text is written "\,".
std::vector<std::string> split(std::string_view line) {
    std::vector<std::string> pieces(1);
    for (size_t i = 0; i < line.size(); i++) {
        char next = line[i] == '\\' && i + 1 < line.size() ? line[i + 1] : 0;
        if (next == 'n' || next == ',') {
            pieces.back() += next == 'n' ? '\n' : ',';
            i++;
        } else if (line[i] == ',') {
            pieces.emplace_back();
        } else {
            pieces.back() += line[i];
        }
    }
    return pieces;
}
}  // namespace

void Main::loadMultiLang() {
    MultiLang.clear();
    std::string content;
    if (!files::read(assetFolder() + "/texts/" + tableName() + ".txt", content)) return;
    for (size_t at = 0; at < content.size();) {
        size_t end = std::min(content.find_first_of("\r\n", at), content.size());
        std::vector<std::string> pieces = split(std::string_view(content).substr(at, end - at));
        if (pieces.size() > 1) MultiLang[pieces[0]] = pieces[1];
        at = end + 1;
    }
}

namespace {
std::string_view translated(std::string_view text) {
    auto found = Main::MultiLang.find(text);
    return found == Main::MultiLang.end() ? text : found->second;
}
}  // namespace

std::string Main::TL(std::string_view text) { return std::string(translated(text)); }

void Main::setupJapanese() { ui::setLanguage(tableName()); }
void Main::setupEnglish() { ui::setLanguage(tableName()); }

void Main::nextLanguage() {
    bool japanese = !English;
    English = japanese || Spanish;
    Spanish = japanese;
    loadMultiLang();
    English ? setupEnglish() : setupJapanese();
    nameSavedGames();
    setButton();
    for (const Ref<Character>& who : chcc)
        if (who) who->UpdateStatusName();
}

std::string_view wording(std::string_view japanese, std::string_view second) {
    return translated(Main::English ? second : japanese);
}
std::string_view wording(std::string_view japanese, std::string_view second, std::string_view spanish) {
    return Main::Spanish ? translated(spanish) : wording(japanese, second);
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
        for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += hole.value.size())
            text.replace(at, mark.size(), hole.value);
    }
    return text;
}
