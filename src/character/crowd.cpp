// A shorter frame for townspeople and zombies, since there are many of them.
#include "character/everybody.h"
#include "character/steps.h"
#include "character/walking.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"

namespace {
void glanceOncePerSecond(Character& who) {
    if (who.timerFast > 0) return;
    who.timerFast = 1;
    who.LOD();
    if (who.distCamera < 15) who.BaloonUpdate();
    if (who.distCamera < 10) who.LookNearestCharacter();
}
}  // namespace

void Mob(Character& who) {
    glanceOncePerSecond(who);
    if (who.isGoal && who.goal && who.isAnime("SitDown")) who.object().setRotation(who.goal->rotation());
    walkOn(who);
}

void Zombie(Character& who) {
    if (who.anim) {
        who.anim->set("Zombie", true);
        who.anim->set("ZomEat", false);
        who.anim->set("ZomCrawl", who.isCrouch);
    }
    who.power = std::min(100.f, who.power + who.speed * stepTime());
    if (who.state != st::zombie && who.state != st::zombie2) {
        who.state = who.type == zombieGirl ? st::zombie2 : st::zombie;
        return who.newGoal();
    }
    constexpr float playersPace = 2;  // a zombie player on autopilot also has to get somewhere
    if (isPlayer(who) && who.speed > 0) who.speed = playersPace;
    Ref<Character> player = person(Character::playerNo);
    bool heavy = player && player->isMobile && player->mobileNo != vehicle::bicycle &&
                 player->mobileNo != vehicle::boat && player->mobileNo != vehicle::helicopter;
    if (heavy && player->speed > 3 && glm::distance(player->object().position(), who.object().position()) <= 1.5f)
        return who.getDamage2(Character::playerNo, "Spine",
                              who.playerTorso ? who.playerTorso->position() : who.object().position(),
                              player->object().forward(), 50, 30);
    glanceOncePerSecond(who);
    if (!who.isAnime("ZomAttack") && !who.isAnime("ZomEat")) walkOn(who);
}
