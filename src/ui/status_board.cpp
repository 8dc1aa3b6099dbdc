/*
 * Writes the parts of the status line into the named child objects of the board and fits its
 * height to the number of lines. Showing and hiding work through the object's scale, so the board
 * stays in the scene.
 */
#include "ui/status_board.h"

#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
const ComponentType<StatusBoard> type("StatusBoard");

std::string trimmed(const std::string& text) {
    // Text of nothing but spaces and line breaks gives an empty string.
    const size_t from = text.find_first_not_of(" \n"), to = text.find_last_not_of(" \n");
    return from == text.npos ? "" : text.substr(from, to - from + 1);
}

/// Students, staff and police fit into one line; more kinds of people need a second.
constexpr size_t inOneLine = 3;
std::string inLines(const std::vector<std::string>& people) {
    std::string text;
    // The fourth entry starts the second line and loses its leading space; the others keep theirs
    // as separators.
    for (size_t i = 0; i < people.size(); i++) text += i == inOneLine ? "\n" + trimmed(people[i]) : people[i];
    return trimmed(text);
}
}  // namespace

void StatusBoard::hide() { object().setLocalSize(vec3(0)); }

void StatusBoard::show(const StatusParts& now) {
    object().setLocalSize(vec3(1));
    auto write = [&](const char* name, const std::string& text) {
        const Ref<::Text> line = object().childNamed(name)->get<::Text>();
        // Unchanged texts aren't set again.
        if (line->text() != text) line->setText(text);
    };
    write("Day", now.weekday);
    write("Clock", now.clock);
    write("Period", trimmed(now.period + "  " + now.day));
    write("People", inLines(now.people));
    object().get<Widget>()->extent.y = now.people.size() > inOneLine ? 132 : 106;
    object().childNamed("Steps")->get<Steps>()->now = now.step;
}
