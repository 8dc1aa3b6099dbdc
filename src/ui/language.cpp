// The current language and its table of texts.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/device.h"
#include "engine/files/data.h"
#include "engine/files/save_file.h"
#include "engine/ui/widget.h"
#include "ui/texts.h"

namespace {
/// The table that translates the texts in the code.
std::string tableName() {
    // Spanish counts as a kind of English here, so the order of the tests matters. Chinese is only
    // used in English mode, when the device itself is set to it.
    if (!Main::English) return "ja";
    if (Main::Spanish) return "es";
    return device::language() == "zh" ? "zh" : "en";
}

/// Splits a line at its commas. "\n" becomes a line break, and "\," a comma.
std::vector<std::string> split(std::string_view line) {
    std::vector<std::string> pieces(1);
    for (size_t i = 0; i < line.size(); i++) {
        // Looks one character ahead. A backslash before anything but "n" or a comma stays in the
        // text.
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
    // The old table is already cleared, so a file that can't be read leaves no translations.
    if (!files::read(assetFolder() + "/texts/" + tableName() + ".txt", content)) return;
    for (size_t at = 0; at < content.size();) {
        // The last line may lack a line break. "\r\n" yields an empty line in between, which has
        // one piece and is skipped.
        size_t end = std::min(content.find_first_of("\r\n", at), content.size());
        std::vector<std::string> pieces = split(std::string_view(content).substr(at, end - at));
        if (pieces.size() > 1) MultiLang[pieces[0]] = pieces[1];
        at = end + 1;
    }
}

std::string Main::TL(std::string_view text) { return words(text, text); }

void Main::setupJapanese() { ui::setLanguage(tableName()); }
void Main::setupEnglish() { ui::setLanguage(tableName()); }

void Main::nextLanguage() {
    bool japanese = !English;
    // The flags go from Japanese to Spanish, then to English, then back to Japanese. They must be
    // set before loadMultiLang, which picks its file by them.
    English = japanese || Spanish;
    Spanish = japanese;
    loadMultiLang();
    English ? setupEnglish() : setupJapanese();
    nameSavedGames();
    setButton();
    if (Ref<Character> player = person(playerNo)) player->showMessage("");  // it was in the previous language
    for (const Ref<Character>& who : chcc)
        if (who) who->UpdateStatusName();
}
