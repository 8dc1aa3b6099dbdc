#include "combat/deeds.h"

#include "character/claims.h"
#include "character/everybody.h"
#include "npc/requests.h"
#include "ui/texts.h"

void fleeFrom(Character& who, int danger) {
    who.targetNo = danger;
    send(who, st::escape2);
}

void runToTell(Character& who, const Deed& deed) {
    who.learnOf(deed);
    send(who, st::escape);
}

void giveChase(Character& who, const Deed& deed) {
    const Ref<Character> culprit = person(deed.murderNo);
    if (!culprit || culprit->killerFlag) return;
    who.learnOf(deed);
    who.state = st::gotoCapture;
    who.goal = culprit->object();
    who.goalNo = culprit->no;
    who.newGoal();
}

std::string reasonText(int arrest) {
    switch (arrest) {
        case reason::violence:
            return words("暴行", "violation");
        case reason::kiss:
            return words("キス", "Kiss");
        case reason::weapon:
            return words("武器使用", "weapon use");
        case reason::theft:
            return words("窃盗", "stealing");
        case reason::offLimits:
            return words("立入禁止", "off limits");
        default:
            return words("不明", "unknown");
    }
}

void Character::setNowMurder() {
    if (main->isZombie) return void(nowMurder = nowSwing = false);
    nowMurder = true;
    crimeTimer = 1;
}
void Character::setNowSwing() {
    if (main->isZombie) return void(nowMurder = nowSwing = false);
    nowSwing = true;
    crimeTimer = 1;
}

void Character::clearMurderNo(int no2) {
    if (Ref<Character> who = person(no2)) who->nowMurder = who->nowSwing = false;
    forgetCulprit(no2);
}

void forgetCulprit(int no2) {
    for (Character& who : everybody()) {
        if (who.murderNo != no2 || no2 < 0) continue;
        who.forgetDeed();
        if ((who.state != st::gotoCapture && who.state != st::escape) || who.isDakkoed >= 0) continue;
        Holding::release(who, &Character::freeze);
        who.NormalFace();
        who.showTalkText("");  // nobody shouts at people on the ground or people who were forgiven
        send(who, st::freetime);
    }
}

void forgetBody(int no2) {
    for (const Ref<Character>& who : Main::chcc)
        if (who && who->deadNo == no2) who->deadNo = -1;
    if (Ref<Character> body = person(no2)) body->targetedTeacher = -1;
}
