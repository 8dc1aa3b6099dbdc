#include "social/courtesies.h"

#include <memory>

#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "social/closeness.h"
#include "social/ratings.h"
#include "social/together.h"
#include "ui/missions.h"
#include "ui/texts.h"

namespace {
void salute(Character& who) {
    if (who.anim) who.anim->trigger("Keirei");
    who.smileSakura();
}
}  // namespace

Routine<> Keirei(Ref<Character> who, Ref<Character> other) {
    if (!isHere(who) || !isHere(other)) co_return;
    who->stopTaklingEachOther();
    const Holding still(*who, &Character::freeze);
    auto others = std::make_unique<Holding>(*other, &Character::freeze);
    who->LookAtNow(other->no);
    other->LookAtNow(who->no);
    const FreeHand hand(*who), othersHand(*other);
    salute(*who);
    salute(*other);
    if (isPlayer(*other)) {
        co_await seconds(1);
        others.reset();
        co_await seconds(double(randomFloat(5, 10)));
    } else {
        co_await seconds(double(randomFloat(3, 5)));
    }
}

Routine<> ThankYou(Ref<Character> who) {
    if (!who || isPlayer(*who)) co_return;
    co_await seconds(1);
    if (!isHere(who) || !who->isNoRagDoll || who->sleep) co_return;
    const Holding still(*who, &Character::wait);
    who->exclaim(words("ありがとう", "Thank you!"));
    if (who->anim) who->anim->trigger("Greet2");
    who->smileSakura();
    for (float left = 3; left > 0 && isHere(who); left -= frameTime) {
        who->LookAtNow(Character::playerNo);
        co_await nextFrame();
    }
    co_await seconds(3);
}

Routine<> targeted(Ref<Character> who) {
    if (!isHere(who)) co_return;
    const Holding still(*who, &Character::wait);
    who->LookAtNow(Character::playerNo);
    who->showTalkText("やばたにえん");
    who->personalSpace();
    const Posing shrinks(*who, "Pose8");
    co_await seconds(5);
}

bool givesContacts(const Character& who) { return isOfSchool(who.type) || isDelinquent(who.type); }

Routine<> GetEmail(Ref<Character> who, Ref<Character> other) {
    if (!isHere(who) || !isHere(other) || !isOnItsFeet(*other)) co_return;
    Main& main = *who->main;
    const size_t slot = size_t(other->no);
    if (slot >= main.env1.email.size()) co_return;
    const bool staff = isStaff(other->type);
    const Together both(*who, *other);
    if (may(Closeness::court, *who, *other)) main.SetMissionComplete(mission::confess);
    co_await comeTogether(who, roomToBow(*who, *other), other);
    if (!both) co_return;
    who->showTalkText(staff ? words("学校のメールを\n教えてください", "Can I have\nyour school mail?")
                            : words("SNSのID交換しよう", "Can I have\nyour sns acount?"));
    if (main.env1.email[slot] == 1) {
        co_await seconds(2);
        if (both) other->exclaim(words("もう教えたよ\n忘れたの？", "I already told you\nDid you forget?"));
        co_return;
    }
    constexpr float interested = 20;
    const bool agrees = rating(*who, other->no) >= interested && givesContacts(*other) &&
                        float(randomInt(0, 9999)) < rating(*other, who->no) * 200;
    co_await seconds(agrees ? 2 : 4);
    if (!both) co_return;
    if (agrees) {
        main.env1.email[slot] = 1;
        main.envSave();
        other->exclaim(words("いいよ", "Of Course!"));
        if (other->anim) other->anim->trigger("Greet2");
        co_await seconds(2);
        if (!both) co_return;
        cheer(*who, 15);
        cheer(*other, 15);
        const std::string text =
            staff ? words("{one}は{other}の学校のメールを聞いた", "{one} got the school mail of {other}.")
                  : words("{one}と{other}はSNSアカウント交換した", "{one} and {other} exchanged their SNS acounts.");
        who->showMessage(
            filled(text, {{"one", Character::getName(who->no)}, {"other", Character::getName(other->no)}}));
    } else {
        other->exclaim(words("うーん\nどうしようかな", "I’m sorry"));
        if (other->anim) other->anim->trigger("Greet");
        who->showTalkText(".....");
        if (who->anim) who->anim->trigger("Sad");
        cheer(*who, -30);
        co_await seconds(5);
    }
}
