// Townspeople and zombies: a lighter frame for those who come in numbers.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"

void Character::glanceOncePerSecond() {
    if (timerFast > 0) return;
    timerFast = 1;
    LOD();
    if (distCamera >= 10) return;
    LookNearestCharacter();
    BaloonUpdate();
}

void Character::Mob() {
    Ref<Character> player = person(playerNo);
    glanceOncePerSecond();
    if (player && player->isMobile && player->speed > 0.5f && state != st::escape2 &&
        glm::distance(player->object().position(), object().position()) < 1.3f) {
        showTalkText(words("あぶない", "Be carefull!"));
        setReputation(no, playerNo, -10);
        return fleeFrom(playerNo);
    }
    if (isGoal && goal && isAnime("SitDown")) object().setRotation(goal->rotation());
    walkOn();
}

void Character::Zombie() {
    if (anim) {
        anim->set("Zombie", true);
        anim->set("ZomEat", false);
    }
    power = std::min(100.f, power + speed * frameTime);
    if (state != st::zombie && state != st::zombie2) {
        state = type == CharaType::zombieGirl ? st::zombie2 : st::zombie;
        return newGoal();
    }
    Ref<Character> player = person(playerNo);
    bool heavy = player && player->isMobile && player->mobileNo != vehicle::bicycle &&
                 player->mobileNo != vehicle::boat && player->mobileNo != vehicle::helicopter;
    if (heavy && player->speed > 3 && glm::distance(player->object().position(), object().position()) <= 1.5f)
        return getDamage2(playerNo, "Spine", playerTorso ? playerTorso->position() : object().position(),
                          player->object().forward(), 50, 30);
    glanceOncePerSecond();
    bool strides = !isGoal && speed != 0 && !isAnime("ZomAttack") && !isAnime("ZomEat");
    if (anim) {
        anim->set("ZomWalk", strides && !isCrouch);
        anim->set("ZomCrawl", strides && isCrouch);
    }
    if (!strides) return;
    if (isBus) return walkAboard(frameTime * speed * Main::speed2 * Main::speed4);
    if (goalHasMoved()) return calcPath();
    walkCorners(frameTime * speed * Main::speed2 * Main::speed4 * (isCrouch ? 0.3f : 1));
}
