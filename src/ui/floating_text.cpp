#include "ui/floating_text.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"

void point::onStart() {
    Ref<Label> label = object().getOrAdd<Label>();
    label->rgb = col;
    label->setText(text);
}

void point::onFrame() {
    object().setPosition(object().position() + vec3(0, 0.15f * frameTime, 0));
    timer -= frameTime;
    if (timer <= 0) object().destroy(0.3f);
}

void Main::pointText(const std::string& text, uint32_t col, vec3 pos) {
    auto around = [] { return randomFloat(-0.1f, 0.1f); };
    ObjectRef word = create("point", pos + vec3(around(), around(), around()));
    Ref<point> rising = word->add<point>();
    rising->text = text;
    rising->col = col;
}

void Character::pointText(const std::string& text, uint32_t col) {
    constexpr float farthest = 8, pause = 0.2f;
    if (distCamera > farthest || pointTimer > 0 || !playerHead) return;
    pointTimer = pause;
    Main::pointText(text, col, playerHead->position() - vec3(0, 0.5f, 0));
}
