#include "ui/partner_card.h"

#include <cstdlib>

#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/texts.h"

using namespace std::string_view_literals;

namespace {
const ComponentType<PartnerCard> type("PartnerCard");

/// The number behind the first of some words that the text holds.
float numberAfter(const std::string& text, std::initializer_list<std::string_view> words) {
    for (std::string_view word : words)
        if (size_t at = text.find(word); at != text.npos) return std::strtof(text.c_str() + at + word.size(), nullptr);
    return 0;
}
}  // namespace

bool readPartner(const std::string& information, Partner& partner) {
    size_t end = information.npos;
    for (std::string_view title : {wording("の情報", "'s information"), "'s information"sv, "の情報"sv})
        end = std::min(end, information.find(title));
    if (end == information.npos) return false;
    partner.name = information.substr(0, end);
    size_t role = information.find_first_not_of('\n', information.find('\n', end));
    partner.role = role == information.npos ? "" : information.substr(role, information.find('\n', role) - role);
    // The club has a line of its own.
    const size_t colon = partner.role.rfind(':'),
                 club = colon == partner.role.npos ? colon : partner.role.rfind(' ', colon);
    if (club != partner.role.npos) partner.role[club] = '\n';
    partner.emotion = numberAfter(information, {wording("感情:", "Emotion:"), "Emotion:", "感情:"});
    partner.friendship =
        numberAfter(information, {wording("あなたへの評価:", "eval for you:"), "eval for you:", "あなたへの評価:"});
    return true;
}

void PartnerCard::onStart() {
    if (ObjectRef source = object().parent()->childNamed("Text2")) source_ = source->get<::Text>();
    show("");
}

void PartnerCard::onLateFrame() {
    if (source_ && source_->text() != shown_) show(source_->text());
}

void PartnerCard::show(const std::string& information) {
    shown_ = information;
    Partner partner;
    bool person = readPartner(information, partner);
    object().setLocalSize(vec3(person ? 1 : 0));
    auto part = [&](const char* name) { return object().childNamed(name); };
    auto write = [&](const char* name, const std::string& text) {
        if (ObjectRef found = part(name)) found->get<::Text>()->setText(text);
    };
    write("Name", partner.name);
    write("Role", partner.role);
    write("Value", formatNumber(partner.friendship));
    const char* mood = partner.emotion > 20 ? "Happy" : partner.emotion < -20 ? "Sad" : "Calm";
    for (const char* one : {"Happy", "Calm", "Sad"})
        if (ObjectRef chip = part(one)) chip->setOn(std::string_view(one) == mood);
    if (ObjectRef bar = part("Steps")) bar->get<Steps>()->now = int(std::clamp(partner.friendship / 10, 0.f, 9.f));
}
