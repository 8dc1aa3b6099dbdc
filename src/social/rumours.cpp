/*
 * Passes rumours from one person to another and writes passing remarks into the player's message.
 * A person holds at most one good and one bad rumour, and the same function tells both kinds
 * through the member pointers in Kind. The listener gets a weaker version and the teller's own
 * fades too, until it is forgotten.
 */
#include "social/rumours.h"

#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/ui/widget.h"
#include "ui/texts.h"

namespace {
struct Kind {
    int Relations::* about;
    int Relations::* power;
    float effect;  ///< change of the rating, multiplied by the power
};
constexpr Kind good{&Relations::goodRumorNo, &Relations::goodRumorPower, 0.5f};
constexpr Kind bad{&Relations::badRumorNo, &Relations::badRumorPower, -0.4f};

constexpr float passedOn = 0.5f, kept = 0.7f;
constexpr int forgotten = 10;

bool tell(const Kind& kind, Character& who, Character& other) {
    int &about = who.*kind.about, &power = who.*kind.power;
    int &heardAbout = other.*kind.about, &heardPower = other.*kind.power;
    if (about < 0 || power < 1 || about == other.no || !person(about)) return false;
    if (heardAbout >= 0 && heardAbout != about) return false;  // already full of another rumour

    const std::string name = Character::getName(about);
    const bool praises = kind.effect > 0;
    who.showTalkText(filled(praises ? words("{name}って\n優しいよね", "{name}\n is kind.")
                                    : words("{name}って\n酷いよね", "{name}\n is terrible."),
                            {{"name", name}}));
    tellGossip(filled(
        praises ? words("{name}の良い噂が流れた(#{from}->#{to})", "{name}'s good rumor get around(#{from}->#{to})")
                : words("{name}の悪い噂が流れた(#{from}->#{to})", "{name}'s bad rumor get around(#{from}->#{to})"),
        {{"name", name}, {"from", std::to_string(who.no + 1)}, {"to", std::to_string(other.no + 1)}}));
    // Power 100 changes the listener's rating by +50 for a good rumour and by -40 for a bad one.
    // The full power counts, so this has to come before the teller's power is reduced.
    other.setReputation(other.no, about, float(power) * kind.effect);
    // After hearing a rumour twice, the stronger version counts.
    heardAbout = about;
    heardPower = std::max(heardPower, int(float(power) * passedOn));
    power = int(float(power) * kept);
    // 16 becomes 11 and stays, 15 becomes 10 and is forgotten. A listener may start below this
    // limit, with 7 for example, and can still pass the rumour on once.
    if (power <= forgotten) about = -1, power = 0;
    return true;
}
}  // namespace

void tellGossip(const std::string& text) {
    static std::string before;
    tellInPassing(text, before);
}

void tellInPassing(const std::string& text, std::string& before) {
    const Ref<Character> player = person(Character::playerNo);
    if (!player || !player->gameMessage) return;
    const std::string& now = player->gameMessage->text();
    if (now != text && (now.empty() || now == before)) player->showMessage(before = text);
}

bool tellRumour(Character& who, Character& other) { return tell(good, who, other) || tell(bad, who, other); }
