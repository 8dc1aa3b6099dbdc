/*
 * Keeps a card about the player's partner in a talk up to date. Every late frame looks the partner
 * up again and passes them to show, which hides the card if there is none.
 */
#include "ui/partner_card.h"

#include "character/character.h"
#include "character/information.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "social/conversations.h"
#include "social/ratings.h"

namespace {
const ComponentType<PartnerCard> type("PartnerCard");
}  // namespace

void PartnerCard::onStart() { show(nullptr, 0); }

void PartnerCard::onLateFrame() {
    const Ref<Character> player = person(Character::playerNo), other = player ? partnerOf(*player) : nullptr;
    show(other.get(), other ? rating(*other, player->no) : 0);
}

void PartnerCard::show(const Character* other, float friendship) {
    // Size 0 hides the card without switching it off, so that onLateFrame can bring it back.
    object().setLocalSize(vec3(other ? 1 : 0));
    if (!other) return;
    auto part = [&](const char* name) { return object().childNamed(name); };
    auto write = [&](const char* name, const std::string& text) {
        const Ref<::Text> line = part(name)->get<::Text>();
        // This runs every frame, so a text is set only when it differs.
        if (line->text() != text) line->setText(text);
    };
    write("Name", Character::getName(other->no));
    write("Role", roleAndOffice(*other));
    write("Value", formatNumber(friendship));
    // The limits themselves are calm: 20 is "Calm", 21 is "Happy".
    const char* mood = other->emotion > 20 ? "Happy" : other->emotion < -20 ? "Sad" : "Calm";
    for (const char* one : {"Happy", "Calm", "Sad"}) part(one)->setOn(std::string_view(one) == mood);
    // One step for every 10 points: 57 gives 5. Below 0 it stays at 0, and 100 still gives 9.
    part("Steps")->get<Steps>()->now = int(std::clamp(friendship / 10, 0.f, 9.f));
}
