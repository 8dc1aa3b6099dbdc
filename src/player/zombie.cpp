// A player who is a zombie: walking, biting, and leading other zombies.
#include "character/everybody.h"
#include "character/walking.h"
#include "combat/bite.h"
#include "combat/blood.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "player/actions/actions.h"
#include "player/steering.h"
#include "world/rides/rides.h"

void Character::zombieControl() {
    constexpr float most = 3.5f, mostByGyro = 3, runs = 1.4f;
    constexpr float onBelly = 0.35f;
    const bool byGyro = gyroView(), keepsBearing = byGyro || main->env1.Fps, walks = pushesStick(*this);
    if (walks) {
        leavePlaces(*this);
        endPoses(*this);
    }
    if (byGyro) turnBy(*this, ax2);
    const float push = keepsBearing ? ay * ay : ax * ax + ay * ay, fastest = byGyro ? mostByGyro : most;
    speed = std::min(fastest * push, fastest);
    if (isCrouch) speed *= onBelly;
    anim->set("Zombie", true);
    anim->set("ZomCrawl", isCrouch);
    anim->set("ZomWalk", walks && !isCrouch);
    anim->set("ZomRun", !isCrouch && speed > runs);
    anim->set("speed", speed);
    if (keepsBearing && ax * ax > ay * ay) turnBy(*this, ax);
    if (!keepsBearing && walks) object().setRotation(lookYaw(wayOf(*this), object().rotation()));
    const float giant = main->titanSpeed(no), fall = 4;
    vec3 way = object().forward() * (keepsBearing && ay < 0 ? -speed : speed) * giant;
    way.y = -fall * giant;
    stepAmongOthers(*this, way);
}

namespace {
constexpr float earshot = 6;

template <class Do>
void eachZombieNear(const Character& player, Do&& act) {
    for (Character& who : everybody())
        if (who.no != player.no && who.zomFlag &&
            glm::distance(who.object().position(), player.object().position()) <= earshot)
            act(who);
}

/// Makes the other zombies follow the player, or frees them.
void lead(Character& player, int master) {
    player.anim->trigger("ZomAttack");
    player.showTalkText(words("がおー", "Uuuuunnnngg"));
    player.playSound(Main::se21);
    eachZombieNear(player, [&](Character& who) { who.zomMaster = master; });
}

void dance(Character& player) {
    Main::dance(player.no);
    eachZombieNear(player, [&](Character& who) {
        if (who.zomMaster != player.no) return;
        who.isGoal = true;
        setPace(who, 0);
        Main::dance(who.no);
    });
}

void command(Moment& now) {
    Character& player = now.player;
    const char button = chooseCall(
        now, wording("(Y)キャンセル (X)ついてきて \n(B)ByeBye (L)踊る", "(Y)Cancel (X)Follow me \n(B)ByeBye (L)Dance"));
    if (button == 'X') lead(player, player.no);
    if (button == 'B') lead(player, -1);
    if (button == 'L') dance(player);
}

void bite(Moment& now) {
    Character& player = now.player;
    constexpr float reach = 1.3f;  // metres; people move away, so the player hardly gets closer
    Ref<Character> other = person(player.GetNearest0(Character::human));
    if (!other || Bite::isHeld(*other) || player.isAnime("ZomAttack") || !now.at(other->object(), reach)) return;
    if (!now.offer(wording("(X)攻撃", "(X)Attack"), "") || player.timer4 > 0) return;
    player.timer4 = 2;
    stainPlayer();
    player.start(player.ZombieAttack(other->no));
}
}  // namespace

/// The only actions of a zombie: attacking, leading others, leaving houses, and getting off the tram.
void actAsZombie(Moment& now) {
    Character& player = now.player;
    if (!player.zomFlag) return;
    if (player.isJump) {  // players who became zombies while flying come down
        player.isJump = !player.isGround;
        player.anim->set("FlyMove", player.isJump ? 2 : 0);
    }
    command(now);
    if (!now.isOver()) bite(now);
    for (const Actions& ways : {actions::doors, actions::gettingOff})
        for (Action way : ways)
            if (!now.isOver()) way(now);
    now.end();
}
