/*
 * Shows short texts that drift upwards from an event. Character::pointText decides whether the
 * player should see the text and where it starts, and Main::pointText creates an object there with
 * a point component. The text and colour are set right after the component is added, and onStart
 * copies them into the label.
 */
#include "ui/floating_text.h"

#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"

namespace {
/// A lighter colour, readable on any background within its dark rim.
uint32_t lightened(uint32_t rgb) {
    uint32_t light = 0;
    // Each channel moves halfway to 255, so 0xFF0000 becomes 0xFF7F7F.
    for (int shift : {0, 8, 16}) light |= (((rgb >> shift & 0xFF) + 0xFF) / 2) << shift;
    return light;
}
}  // namespace

void point::onStart() {
    Ref<Label> label = object().getOrAdd<Label>();
    label->rgb = lightened(col);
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

void Character::pointText(const std::string& text, uint32_t col, bool concernsPlayer) {
    constexpr float farthest = 8, pause = 0.2f;
    const bool isTold = concernsPlayer || isPlayer(*this) || (isCommunicate && talkingNo == playerNo);
    // A text that comes within 0.2 seconds of the last one is dropped, not queued.
    if (!isTold || distCamera > farthest || pointTimer > 0 || !playerHead) return;
    pointTimer = pause;
    // If the player does something to a person, the text appears beside that person, not behind the player's back.
    constexpr float beside = 0.5f;
    const bool isBehind = concernsPlayer && !isPlayer(*this) && cameraTransform;
    Main::pointText(text, col,
                    playerHead->position() + (isBehind ? cameraTransform->right() * beside : vec3(0, -0.5f, 0)));
}
