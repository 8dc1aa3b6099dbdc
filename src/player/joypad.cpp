#include "player/joypad.h"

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
    Ref<PointerArea> area = object().getOrAdd<PointerArea>();
    area->clicked = [this](auto&) { Clicked(); };
    area->down = [this](auto&) { Down(); };
    area->up = [this](auto&) { Up(); };
    if (ObjectRef manager = find("/Main"))
        for (auto& [name, place] : places)
            if (object().name() == name) (*manager->get<Main>()).*place = this;
}

/// A pad that is hidden under the thumb is let go.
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
    im->opacity = opacity;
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
