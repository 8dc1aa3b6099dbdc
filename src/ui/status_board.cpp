#include "ui/status_board.h"

#include <cctype>

#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
const ComponentType<StatusBoard> type("StatusBoard");

bool isClock(const std::string& text, size_t at) {
    auto digit = [&](size_t i) { return i < text.size() && std::isdigit(uint8_t(text[i])); };
    return digit(at) && digit(at + 1) && at + 2 < text.size() && text[at + 2] == ':' && digit(at + 3) && digit(at + 4);
}

std::string trimmed(const std::string& text) {
    size_t from = text.find_first_not_of(" \n"), to = text.find_last_not_of(" \n");
    return from == text.npos ? "" : text.substr(from, to - from + 1);
}
}  // namespace

bool takeApart(const std::string& status, StatusParts& parts) {
    size_t open = status.find('('), close = status.find(')'), clock = close;
    while (clock < status.size() && !isClock(status, clock)) clock++;
    if (open == status.npos || close == status.npos || open > close || clock >= status.size()) return false;
    parts.day = trimmed(status.substr(0, open));
    parts.weekday = status.substr(open + 1, close - open - 1);
    parts.period = trimmed(status.substr(close + 1, clock - close - 1));
    parts.clock = status.substr(clock, 5);
    parts.people = trimmed(status.substr(clock + 5));
    return true;
}

void StatusBoard::onStart() {
    if (ObjectRef source = object().parent()->childNamed("StatusText")) source_ = source->get<::Text>();
    show("");
}

void StatusBoard::onLateFrame() {
    if (source_ && source_->text() != shown_) show(source_->text());
}

void StatusBoard::show(const std::string& status) {
    shown_ = status;
    StatusParts parts;
    bool whole = takeApart(status, parts);
    object().setLocalSize(vec3(status.empty() ? 0 : 1));
    if (!whole) parts = {.period = status};
    auto write = [&](const char* name, const std::string& text) {
        if (ObjectRef part = object().findPath(name, true)) part->getBelow<::Text>()->setText(text);
    };
    write("Day", parts.weekday);
    write("Clock", parts.clock);
    write("Period", trimmed(parts.period + "  " + parts.day));
    // Pupils, staff and police stand in one line; zombies and whoever else comes need a second.
    constexpr int inOneLine = 3;
    int counts = 0;
    for (size_t i = 1; i < parts.people.size(); i++) {
        if (!std::isdigit(uint8_t(parts.people[i - 1])) || std::isdigit(uint8_t(parts.people[i]))) continue;
        if (++counts == inOneLine) parts.people[i] = '\n';
    }
    write("People", parts.people);
    object().get<Widget>()->extent.y = counts >= inOneLine ? 132 : 106;
    ObjectRef manager = findAny("/Main"), bar = object().findPath("Steps", true);
    Ref<Main> game = manager ? manager->get<Main>() : nullptr;
    if (Ref<Steps> steps = bar ? bar->get<Steps>() : nullptr; steps && game) steps->now = int(game->timeSchedule);
}
