// Turning into a zombie, and becoming human again.
#include "character/everybody.h"
#include "character/poses.h"
#include "character/walking.h"
#include "combat/bodies.h"
#include "combat/undead.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "npc/requests.h"
#include "player/menus.h"
#include "ui/missions.h"
#include "ui/texts.h"
#include "world/rides/rides.h"

namespace {
/// Updates the skin of a body whose skin and clothes are separate parts.
void changeSkin(Character& who) {
    if (wearsParts(who.model)) dressAnew(who);
}

void becomeHuman(Character& who) {
    for (const Ref<Character>& led : Main::chcc)  // nobody follows a human
        if (led && led->zomMaster == who.no) led->zomMaster = -1;
    who.zomFlag = false;
    takePose(who, Pose::stand);
    who.zomMaster = -1;
    who.killerFlag = who.type == killer;  // a bitten killer becomes one again
    constexpr float peckish = 70;
    who.hungry = std::min(who.hungry, peckish);  // zombies can be hungrier than a living person survives
    changeSkin(who);
    for (const char* movement : {"Zombie", "ZomCrawl", "ZomWalk", "ZomRun", "ZomEat"}) who.pose(movement, false);
    if (who.anim) who.anim->fadeTo("idle");
    who.UpdateStatusName();
}

Routine<> wonder(Character& who) {
    const Holding still(who, &Character::freeze);
    co_await who.scaledWait(4, 4);
}
}  // namespace

std::string adviceToZombie() {
    return words("あなたはゾンビになった。\nカフェの店員が人間に戻してくれる",
                 "You are a zombie now. Go to the cafe:\nits clerks make you human again");
}

void Character::makeZombie(int no2) {
    Ref<Character> who = person(no2);
    if (!who || who->zomFlag) return;
    if (isPlayer(*who)) clearMurderNo(no2);
    if (who->isCommunicate) who->stopTaklingEachOther();
    setFree(*who);  // nobody carries a zombie, and a zombie carries nobody
    if (!who->isNoRagDoll && !who->isDead && !who->sleep) who->restoreRagDoll(true);
    if (isSteered(*who)) {  // a zombie can neither get off nor put things away
        closeViews(*who);
        getOff(*who);
    }
    if (who->isNoRagDoll && who->anim) {
        who->anim->setEnabled(true);
        who->standUp();
        for (const char* held : {"Aim", "AimP"}) who->anim->set(held, false);
        setPace(*who, 0);
        who->anim->set("Zombie", true);
    }
    who->zomFlag = true;
    who->killerFlag = false;
    who->hungry = 100;
    who->urine = 0;
    who->UpdateStatusName();
    who->showTalkText("");
    if (!who->isDead) Holding::release(*who, &Character::freeze);
    changeSkin(*who);
    if (isPlayer(*who)) who->showMessage(adviceToZombie());
    if (!isSteered(*who)) send(*who, st::zombie);
}

void Character::RestoreZombie(int no2) {
    Ref<Character> who = person(no2);
    if (!who || !who->zomFlag) return;
    becomeHuman(*who);
    if (isPlayer(*this)) main->SetMissionComplete(mission::cureZombie);
    tellPlayer(isPlayer(*who) ? words("人間に戻った", "You are human again")
                              : filled(words("#{number} {name}が人間に戻った", "#{number} {name} restored"),
                                       {{"number", std::to_string(no2 + 1)}, {"name", getName(no2)}}));
    if (!isSteered(*who))
        send(*who, st::freetime);
    else if (who->cc)
        who->cc->setEnabled(true);
    who->showTalkText(words(who->sex ? "あれ？\n俺どうしたの？" : "あれ？\n私どうしたの？", "What?"));
    who->start(wonder(*who));
}

void sleepOffBite(Character& who) {
    const bool rises = !who.isDead || isStaff(who.type), isLed = !who.isDead && who.zomMaster >= 0;
    if (!who.zomFlag || isBornZombie(who.type) || !rises || isLed || isPlayer(who)) return;
    becomeHuman(who);
    if (!who.isDead) send(who, st::freetime);
}
