/*
 * Once per frame, collects the texts now visible in speech bubbles, floating words, the status
 * line, messages and prompts, and appends the new ones to a text file. A set of texts already
 * written, which lasts as long as the object, keeps repeats out. Writing starts only after the
 * file has been opened and the game has finished loading; until then a frame does nothing.
 */
#include "core/transcript.h"

#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/floating_text.h"

namespace {
/// Removes numbers, so that "$3.20" and "$3.50" count as the same text.
std::string withoutNumbers(const std::string& text) {
    // Each run of digits becomes a single #, so "$3.20" and "$12.5" both give "$#.#".
    std::string same;
    for (char letter : text)
        if (letter < '0' || letter > '9')
            same += letter;
        else if (same.empty() || same.back() != '#')
            same += '#';
    return same;
}

std::string onOneLine(std::string text) {
    // Moves on by the three letters just inserted. A line break would otherwise split one entry
    // over two lines of the file.
    for (size_t at = 0; (at = text.find('\n', at)) != text.npos; at += 3) text.replace(at, 1, " / ");
    return text;
}
}  // namespace

bool Transcript::begin(const std::string& file) {
    file_ = std::fopen(file.c_str(), "w");
    if (file_) std::setvbuf(file_, nullptr, _IOLBF, 0);  // written line by line, so that it can be read while it grows
    return file_ != nullptr;
}

Transcript::~Transcript() {
    if (file_) std::fclose(file_);
}

void Transcript::note(const char* where, const std::string& text, const Character* speaker) {
    // The place is part of the key, so the same words are written again if they appear elsewhere.
    // Of "3 left" and "2 left" in one place, only the first is written.
    if (text.empty() || !noted_.insert(where + withoutNumbers(text)).second) return;
    const Ref<Main> main = gameManager();
    // Four columns separated by tabs: day and time, place, speaker (empty if there is none), text.
    std::fprintf(file_, "%d %s\t%s\t%s\t%s\n", main->day, main->getDatetime().c_str(), where,
                 speaker ? Character::getName(speaker->no).c_str() : "", onOneLine(text).c_str());
}

void Transcript::frame() {
    const Ref<Main> main = gameManager();
    // note() writes without checking the file, so this test must come before any call of it.
    if (!file_ || !main || !main->loadComplete3) return;
    for (const Character& who : everybody())
        if (who.fukidasi) note("says", who.fukidasi->text(), &who);
    if (frameNumber() % 30 == 0)  // these stay for seconds, and may be anywhere
        for (const Ref<point>& word : everyOf<point>()) note("floats", word->text);
    if (main->StatusText) note("status", main->StatusText->text());
    const Ref<Character> player = person(Character::playerNo);
    if (!player) return;
    if (const ObjectRef hunt = find("/Canvas/Game/Hunt")) note("message", hunt->get<Text>()->text());
    const struct {
        const char* where;
        const Ref<Text>& line;
    } lines[] = {{"status", player->StatusText2}, {"message", player->gameMessage}, {"prompt", player->ActionText},
                 {"prompt", player->ActionText1}, {"prompt", player->ActionText2},  {"prompt", player->ActionStatic}};
    for (const auto& [where, line] : lines)
        if (line) note(where, line->text());
}
