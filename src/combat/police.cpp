#include "combat/police.h"
#include "combat/captivity.h"
#include "combat/deeds.h"

#include "character/everybody.h"
#include "character/reaching.h"
#include "character/walking.h"
#include "combat/blood.h"
#include "combat/guns.h"
#include "combat/harm.h"
#include "combat/shots.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"

namespace {
ComponentType<Soldier> soldierType("Soldier");

void sendShot(const ShotKind& kind, int by, const Object& muzzle, vec3 at) {
    const vec3 from = muzzle.position();
    shoot(kind, {.by = by, .from = from, .way = at - from});
    create("GunFire", from)->destroy(0.5f);
}
}  // namespace

// --- shots

void shootAtCulprit(Character& officer) {
    officer.LookAtNow(officer.murderNo);
    if (!officer.holdItem && isCalled(officer.holdItem2, {"M4a1", "RocketLauncher"})) officer.ItemInventryToHand();
    if (!officer.isAimWeapon()) return;
    officer.angrySakura();
    if (officer.anim) officer.anim->trigger("Fire");
    officer.later(0.5f, &Character::SakuraFire);
}

void Main::setSakuraAttack() {
    for (Character& officer : everybody()) {
        if (officer.type != sakura || officer.zomFlag || officer.state == st::gotoCapture) continue;
        giveChase(officer, {.murderNo = playerNo});
        officer.showTalkText(words("ターゲット攻撃中", "We attack the target"));
    }
}

void Character::SakuraFire() {
    Ref<Character> culprit = person(murderNo);
    const ObjectRef muzzle = isDead || !culprit || isArrested(*culprit) ? nullptr : gunfire;
    if (!muzzle) return;
    const bool rifle = isCalled(holdItem, {"M4a1"});
    if (!rifle) timer4 = randomFloat(5, 7);
    playSound(rifle ? Main::se2 : Main::se1);
    const vec3 hips = culprit->playerHipmaster ? culprit->playerHipmaster->position() : chestOf(*culprit);
    sendShot(rifle ? shot::officers : shot::officersRocket, no, *muzzle, hips);
}

void Character::NPCfire(int no2) {
    if (!person(no2) || isDead || (type != sakura && reload <= 0)) return;
    NPCfireTarget = no2;
    if (anim) anim->trigger("Fire");
    start([](Character& who) -> Routine<> {
        co_await seconds(0.5);
        Ref<Character> target = person(who.NPCfireTarget);
        const ObjectRef muzzle = who.isDead || !target ? nullptr : who.gunfire;
        if (!muzzle) co_return;
        who.playSound(Main::se2);
        sendShot(shot::peoples, who.no, *muzzle, chestOf(*target));
        if (who.type != sakura) addBullets(who, -1, 0);
    }(*this));
}

// --- the helicopter

constexpr float flyingSpeed = 4;

Routine<> takeHelicopter(Character& captain) {
    const ObjectRef machine = vehicleAt(vehicle::helicopter);
    Ref<Character> culprit = person(captain.murderNo);
    if (captain.isMobile || !machine || !culprit || driverOf(vehicle::helicopter) >= 0) co_return;
    const vec3 here = captain.object().position();
    const float there = glm::distance(here, machine->position());
    if (there * 2 >= glm::distance(here, culprit->object().position())) co_return;
    captain.speed = 3;
    captain.goalBias = vec3(0);
    runTo(captain, machine->position());
    while (!hasArrived(captain)) co_await nextFrame();
    // Somebody else may have been faster.
    const bool near = glm::distance(captain.object().position(), machine->position()) < 4;
    if (near && driverOf(vehicle::helicopter) < 0) {
        mountVehicle(captain, vehicle::helicopter);
        captain.speed = flyingSpeed;
    }
}

Routine<> Character::stateSakura2() {
    const ObjectRef pad = landmark(main2, mark::heliport);
    if (!isMobile || mobileNo != vehicle::helicopter || !pad) co_return;
    const ObjectRef next = std::exchange(goal, nullptr), machine = Mobile;  // continues on foot from there
    const int whom = std::exchange(goalNo, -1);
    const vec3 there = goalPos;
    speed = flyingSpeed;
    for (vec3 point : {pad->position() + vec3(0, 8, 0), pad->position()}) {
        goalPos = point;
        isGoal = isGoal2 = false;
        while (!hasArrived(*this) && isMobile) co_await nextFrame();
    }
    getOff(*this);
    if (machine) machine->setPose(pad->position(), pad->rotation());
    goal = next;
    goalNo = whom;
    goalPos = there;
}

// --- the soldier

void Soldier::onStart() {
    for (Object& child : object().children())
        if (Ref<Animator> moves = child.get<Animator>()) anim_ = moves;
    if (anim_)
        if (const ObjectRef hand = anim_->bone(Bone::rightHand)) hang(create("M4a1"), hand, placeInHand("M4a1"));
    post_ = object().position();
    watch_ = object().rotation();
}

bool Soldier::sees(const Character& who) const {
    const vec3 way = who.object().position() - object().position(), eyes(0, 1.5f, 0);
    return isAlive(who) && glm::length(way) < 15 && glm::dot(object().forward(), way) > -0.15f &&
           !lineBlocked(object().position() + eyes, who.object().position() + eyes);
}

vec3 awayFromSoldier(const Character& who) {
    constexpr float reach = 27, step = 15;
    const ObjectRef soldier = find("/Town/soldier");
    const vec3 here = who.object().position();
    vec3 best = here, ground;
    if (!soldier || glm::distance(soldier->position(), here) > reach) return here;
    float least = 3 * reach;
    for (float turn = 0; turn < 360; turn += step) {
        if (!nav::nearest(soldier->position() + yaw(turn) * vec3(0, 0, reach), 2, ground)) continue;
        const nav::Path way = nav::findPath(ground, here);
        if (const float far = way.length(); !way.endsShort && far < least) least = far, best = ground;
    }
    return best;
}

void Soldier::turnTo(vec3 point) { object().setRotation(lookYaw(point - object().position(), object().rotation())); }

void Soldier::onFrame() {
    Ref<Character> player = person(Character::playerNo);
    if (!player || !player->main || !player->main->loadComplete3 || Main::isTopMenu || player->main->pause) return;
    const float away = glm::distance(player->object().position(), object().position());
    if (away > 60) return;
    constexpr float shoulders = 0.5f;  // people can't walk through the soldier
    if (away < shoulders && player->cc && player->cc->enabled())
        player->cc->move(normalized(flat(player->object().position() - object().position())) * (shoulders - away));
    if (away < 10) follows_ = true;
    if (away > 25) follows_ = hasWarned_ = false;
    if (Main::isGameOver) hasWarned_ = false;  // a player who continues afterwards is warned again
    if (anim_) anim_->set("speed", 0);
    pause_ -= frameTime;
    look_ -= frameTime;
    if (look_ <= 0 && !Main::isGameOver) {
        look_ = 1;
        const bool isInSight = sees(*player);
        if (isInSight)
            player->showMessage(
                words("兵士「止まりなさい！ ここは立入禁止だ」", "Soldier: Stop! Turn back, or I shoot."));
        if (pause_ <= 0 && isInSight) {
            constexpr float patience = 8;
            pause_ = hasWarned_ ? 5 : patience;
            turnTo(player->object().position());
            if (!std::exchange(hasWarned_, true)) return player->playSound(Main::se46, 0.4f);
            if (anim_) anim_->trigger("Fire");
            return later(0.5f, &Soldier::fire);
        }
    }
    if (pause_ <= 0) follow(*player);
}

/// Glances a few times at a player who stands in front of the soldier.
void Soldier::onPose() {
    constexpr int enough = 4;
    Ref<Character> player = person(Character::playerNo);
    if (!player || !anim_ || glances_ >= enough) return;
    const vec3 way = player->object().position() - object().position();
    const float away = glm::length(way);
    if (away < 1 || away > 4 || glm::dot(object().forward(), way) <= 0) return void(glance_ = 0);
    if (glance_ < 1 && (glance_ += frameTime) >= 1) glances_++;
    anim_->lookAt(facePoint(*player),
                  {.all = std::min(glance_, 1.f), .body = 0.2f, .head = 0.5f, .eyes = 0.6f, .clamp = 1});
}

void Soldier::getDamage2(vec3 at) {
    splashBlood(at);
    if (anim_) anim_->trigger("damage");
}

void Soldier::fire() {
    Ref<Character> player = person(Character::playerNo);
    const ObjectRef muzzle = object().findNamed("gunFire");
    if (!player || !muzzle || player->isDead) return;
    player->main->playSound(Main::se2);
    sendShot(shot::officers, soldierNo, *muzzle, chestOf(*player));
}

/// Follows the player, or returns to the post.
void Soldier::follow(const Character& who) {
    const vec3 to = follows_ ? who.object().position() : post_;
    const vec3 here = object().position();
    if (glm::distance(here, to) < (follows_ ? 2 : 0.2f)) {
        if (follows_ && !way_.empty()) pause_ = randomFloat(3, 10);
        if (!follows_) object().setPose(post_, watch_);
        way_.clear();
        return;
    }
    if (way_.empty() || next_ >= way_.size() || glm::distance(way_.back(), to) > 1) {
        way_ = nav::findPath(here, to).corners;
        next_ = 1;
    }
    if (next_ >= way_.size()) return;
    const vec3 corner = way_[next_];
    turnTo(corner);
    object().setPosition(moveTowards(here, corner, frameTime * Main::speed2 * Main::speed4));
    if (glm::distance(object().position(), corner) < 0.1f) next_++;
    if (anim_) anim_->set("speed", 1);
}
