#include "player/joypad.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
ComponentType<Joypad> type("Joypad");

constexpr std::pair<std::string_view, Ref<Joypad> Pads::*> places[] = {
    {"PadA", &Pads::_joypadA}, {"PadB", &Pads::_joypadB}, {"PadX", &Pads::_joypadX},
    {"PadY", &Pads::_joypadY}, {"PadL", &Pads::_joypadL}, {"PadR", &Pads::_joypadR}};
constexpr float swollen = 1.5f;
}  // namespace

void Joypad::onStart() {
    im = object().getOrAdd<Picture>();
    opacity = im->opacity;
    sc = object().localSize();
    widget = object().get<Widget>();
    Ref<PointerArea> area = object().getOrAdd<PointerArea>();
    area->clicked = [this](auto&) { Clicked(); };
    area->down = [this](auto&) { Down(); };
    area->up = [this](auto&) { Up(); };
    if (Ref<Main> main = gameManager())
        for (auto& [name, place] : places)
            if (object().name() == name) (*main).*place = this;
}

bool Joypad::isNamed() const {
    Ref<Character> player = person(Character::playerNo);
    if (!player) return true;
    const char name[] = {'(', object().name().text().back(), ')', 0};
    for (const std::string* line :
         {&player->preAction, &player->preAction1, &player->preAction2, &player->preActionStatic})
        if (line->find(name) != line->npos) return true;
    return false;
}

void Joypad::onLateFrame() {
    onClicked = false;
    constexpr float faint = 0.35f;
    if (widget) widget->opacity = moveTowards(widget->opacity, onDown || isNamed() ? 1 : faint, 4 * frameTime);
}

/// Releases the button if it is hidden while pressed.
void Joypad::onSwitched(bool runs) {
    if (runs || !im) return;
    onClicked = false;
    Up();
}

void Joypad::Clicked() {
    onClicked = true;
    pulse = start(clickButton());
}

void Joypad::Down() {
    pulse.stop();
    onDown = true;
    object().setLocalSize(sc * swollen);
    im->opacity = 1;
}

void Joypad::Up() {
    pulse.stop();
    onDown = false;
    object().setLocalSize(sc);
    if (im) im->opacity = opacity;  // the screen may be closing
}

Routine<> Joypad::clickButton() {
    constexpr int steps = 10;
    float shown = opacity;
    for (int way : {1, -1})
        for (int i = 0; i < steps; i++) {
            float part = float(i) / steps;
            shown += float(way) * part;
            im->opacity = std::clamp(shown, 0.f, 1.f);
            object().setLocalSize(sc * blend(1, swollen, way > 0 ? part : 1 - part));
            co_await nextFrame();
        }
    Up();
}
