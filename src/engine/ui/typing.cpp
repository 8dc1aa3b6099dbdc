// Typing into an input field.
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/parts.h"

namespace {
Ref<InputField> field;
size_t at = 0;         ///< the caret stands before this byte
bool fromPad = false;  ///< the field was chosen with a gamepad, which also leaves it

bool isMiddle(char byte) { return (uint8_t(byte) & 0xC0) == 0x80; }
size_t before(const std::string& text, size_t from) {
    while (from > 0 && isMiddle(text[--from])) continue;
    return from;
}
size_t after(const std::string& text, size_t from) {
    if (from < text.size()) from++;
    while (from < text.size() && isMiddle(text[from])) from++;
    return from;
}

/// True if the gamepad leaves the field. Players without a keyboard can't write, and shouldn't have to find out how to
/// leave.
bool leadsOn() {
    if (!fromPad || !input::composing().empty()) return false;
    for (const char* way : {"left", "right", "up", "down"})
        if (input::padPressed(way)) return true;
    return std::max(std::abs(input::axis("left x")), std::abs(input::axis("left y"))) >= 0.5f;
}

void leave(bool isHeard = false) {
    Ref<InputField> left = std::exchange(field, nullptr);
    input::stopTyping();
    if (!isHeard) {
        input::takeHeld();  // keys that were pressed for the text don't count in the game
        input::silence(true);
    }
    if (left && left->finished) Scene::guarded(*left, [&] { left->finished(left->text); });
}

/// As many of the new letters as there is room for. Leaves out control characters, and letters that would be an empty
/// box.
std::string fitting(const InputField& into, const std::string& added) {
    long room = into.longest - std::count_if(into.text.begin(), into.text.end(), std::not_fn(isMiddle));
    std::string taken;
    for (size_t i = 0; i < added.size() && room > 0; i = after(added, i)) {
        const std::string letter = added.substr(i, after(added, i) - i);
        if (uint8_t(letter[0]) < ' ' || !letters::isWritten(letters::decode(letter)[0])) continue;
        taken += letter;
        room--;
    }
    return taken;
}
}  // namespace

bool ui::typing() { return field && field->runs(); }
bool InputField::focused() const { return field == this && runs(); }
void UiParts::stopTyping() {
    if (field) leave();
}
size_t UiParts::caret() { return at; }

bool UiParts::keepsTyping(const Object& pressed) {
    return field && field->entered && panelOf(pressed) == panelOf(field->object());
}

void InputField::focus() {
    if (field && field != this) leave();
    field = this;
    at = text.size();
    fromPad = input::lastUsed() == input::Device::gamepad;
    vec4 place = object().get<Widget>() ? object().get<Widget>()->rectangle() : vec4(0);
    input::startTyping({place.x, screen::size().y - place.w, place.z - place.x, place.w - place.y});
}

void UiParts::handleTyping() {
    if (!field) return;
    if (!field->runs()) return leave();
    if (leadsOn()) return leave(true);
    std::string& text = field->text;
    std::string old = text;
    at = std::min(at, text.size());  // the game may have written another text
    if (std::string added = fitting(*field, input::typed()); !added.empty()) text.insert(at, added), at += added.size();
    if (input::composing().empty()) {  // otherwise the keys belong to the input method
        if (input::keyTyped("left")) at = before(text, at);
        if (input::keyTyped("right")) at = after(text, at);
        if (input::keyTyped("home")) at = 0;
        if (input::keyTyped("end")) at = text.size();
        if (input::keyTyped("delete")) text.erase(at, after(text, at) - at);
        if (input::keyTyped("backspace")) {
            size_t from = before(text, at);
            text.erase(from, at - from);
            at = from;
        }
    }
    if (text != old && field->changed) Scene::guarded(*field, [&] { field->changed(field->text); });
    const bool entered = input::keyPressed("return");
    const bool done = (entered && !field->entered) || input::keyPressed("escape") || input::padPressed("b") ||
                      (fromPad && input::padPressed("a"));
    input::silence(true);
    if (!input::composing().empty()) return;
    if (done)
        leave();
    else if (entered)
        Scene::guarded(*field, [] { field->entered(); });
}
