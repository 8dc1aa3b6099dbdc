#include "combat/guns.h"

#include "character/character.h"
#include "combat/bombs.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/camera/tps_camera.h"
#include "ui/texts.h"
#include "world/rides/riding.h"

namespace {
// clang-format off
constexpr Gun guns[] = {
    // name            shot            damage speed pause  sound          kg    kick  flash        size  bullets, spare
    {"Pistol",         &shot::bullet,  20,    25,   1.3f,  "pistol",      0.9f, 1.2f, "GunFire",   0.7f, 12, 2, Gun::oneHanded},
    {"Revolver",       &shot::bullet,  45,    30,   1.3f,  "revolver",    1.2f, 2.6f, "GunFire",   1.1f, 6,  3, Gun::oneHanded | Gun::keepsCase},
    {"UZI",            &shot::bullet,  16,    30,   0.3f,  "uzi",         2.5f, 0.5f, "GunFire",   0.6f, 32, 2, Gun::oneHanded | Gun::automatic},
    {"Ak-47",          &shot::bullet,  50,    40,   0.6f,  "ak",          4.3f, 1.6f, "GunFire",   1.2f, 30, 1},
    {"M4_Rifle",       &shot::bullet,  50,    40,   0.3f,  "rifle",       3.4f, 0.8f, "GunFire",   1,    30, 1},
    {"M4a1",           &shot::bullet,  50,    40,   0.3f,  "rifle",       3.4f, 0.8f, "GunFire",   1,    30, 1, Gun::squads},
    {"Mk98",           &shot::bullet,  50,    45,   1,     "sniper",      4.1f, 3,    "GunFire",   1.3f, 5,  3},
    {"Shotgun",        &shot::bullet,  30,    25,   2,     "shotgun",     3.6f, 4,    "GunFire",   1.8f, 8,  2, 0, 4},
    {"RocketLauncher", &shot::rocket,  0,     0,    1.5f,  "launcher",    7,    2,    "GunFire",   2.4f, 1,  3, Gun::keepsCase},
    {"flamegun",       &shot::flame,   0,     0,    1.3f,  "flames",      5,    0.3f, "GunFire",   1.2f, 20, 1, Gun::oneHanded | Gun::keepsCase},
    {"waterGun",       &shot::water,   0,     0,    1.5f,  Main::se44,    0.6f, 0,    nullptr,     0,    40, 2, Gun::keepsCase | Gun::harmless},
    {"GravityGun",     &shot::hole,    0,     0,    1.5f,  Main::se50,    6,    1.5f, "dark flash", 1,   4,  1, Gun::oneHanded | Gun::keepsCase | Gun::harmless},
};
// clang-format on

/// The bullets of things that aren't guns: arrows of a bow, and throwing knives.
int countOf(const ObjectRef& thing) {
    return isCalled(thing, {"bow"}) ? 10 : isCalled(thing, {"ThrowingKnife"}) ? 1 : 0;
}

ComponentType<weapon> weaponType("weapon");

void flash(const Gun& gun, vec3 at, vec3 way) {
    if (!gun.flash) return;
    ObjectRef light = create(gun.flash, at, lookRotation(way, quat(1, 0, 0, 0)));
    light->setLocalSize(vec3(gun.light));
    light->destroy(0.6f);
}

void throwCase(const Character& who, const Gun& gun) {
    const Object& muzzle = *who.gunfire;
    const float back = gun.is(Gun::oneHanded) ? 0.15f : 0.5f;
    const vec3 at = muzzle.position() - muzzle.forward() * back + muzzle.right() * 0.05f;
    ObjectRef shell = create("cartridge", at, muzzle.rotation());
    const vec3 out = muzzle.up() + muzzle.right() + muzzle.forward() * randomFloat(-0.1f, 0.1f);
    if (Ref<Body> body = shell->get<Body>()) body->push(out * randomFloat(0.15f, 0.25f));
    shell->destroy(6);
}

/// All water guns share one jet.
void squirt(Main& main, const Object& muzzle, vec3 way) {
    const quat turn = lookRotation(way, quat(1, 0, 0, 0));
    if (!main.waterEffect0) {
        main.waterEffect0 = create("waterGunEffect");
        main.waterEffect = main.waterEffect0->get<Particles>();
    }
    main.waterEffect0->setPose(muzzle.position(), turn);
    if (main.waterEffect) main.waterEffect->play();
}

/// The offset of a pellet or bullet, so that they fly side by side.
vec3 pelletOffset(const Gun& gun, const Object& muzzle) {
    if (gun.pellets > 1) return muzzle.right() * randomFloat(-0.35f, 0.35f) + muzzle.up() * randomFloat(-0.2f, 0.2f);
    if (!gun.is(Gun::automatic)) return vec3(0);
    return (muzzle.right() * randomFloat(-1, 1) + muzzle.up() * randomFloat(-1, 1)) * 0.1f;
}
}  // namespace

const Gun* gunNamed(const ObjectRef& thing) {
    if (thing)
        for (const Gun& gun : guns)
            if (thing->name() == gun.name) return &gun;
    return nullptr;
}

Ref<weapon> ammunitionOf(const ObjectRef& thing) {
    if (!thing) return nullptr;
    if (Ref<weapon> held = thing->get<weapon>()) return held;
    const Gun* gun = gunNamed(thing);
    const int count = gun ? gun->bullets : countOf(thing);
    if (!count) return nullptr;
    Ref<weapon> full = thing->add<weapon>();
    full->maxBullets = full->bullets = count;
    full->magazine = gun ? gun->magazines : 0;
    return full;
}

void takeUpWeapon(Character& who) {
    const Ref<weapon> held = ammunitionOf(who.holdItem);
    who.gunfire = who.holdItem ? who.holdItem->findNamed("gunFire") : nullptr;
    who.reload = held ? held->bullets : 0;
    who.magazine = held ? held->magazine : 0;
}

void addBullets(Character& who, int bullets, int magazines) {
    const Ref<weapon> held = ammunitionOf(who.holdItem);
    if (!held) return;
    who.reload = held->bullets += bullets;
    who.magazine = held->magazine += magazines;
}

bool reloadGun(Character& who) {
    const Ref<weapon> held = ammunitionOf(who.holdItem);
    if (!held || held->magazine < 1) return false;
    addBullets(who, held->maxBullets - held->bullets, -1);
    who.pointText(words("リロード", "Reload"), 0xFFFFFF);
    who.playSound(Main::se9);
    return true;
}

bool canFire(const Character& who) {
    const Gun* gun = gunNamed(who.holdItem);
    return gun && !gun->is(Gun::squads) && who.reload > 0 && who.gunfire;
}

// --- the player

void Character::fire() {
    const Gun* gun = gunNamed(holdItem);
    if (!canFire(*this) || !gunTarget) return;
    const vec3 muzzle = gunfire->position(), way = normalized(gunTarget->position() - muzzle);
    timer4 = gun->pause;
    playSound(gun->sound);
    if (!gun->is(Gun::harmless)) setNowSwing();
    if (gun->shot == &shot::water) squirt(*main, *gunfire, way);
    for (int i = 0; i < gun->pellets; i++) {
        shoot(*gun->shot, {.by = no,
                           .from = muzzle + pelletOffset(*gun, *gunfire),
                           .way = way,
                           .damage = gun->damage,
                           .speed = gun->speed});
        if (!gun->is(Gun::keepsCase)) throwCase(*this, *gun);
    }
    flash(*gun, muzzle, way);
    addBullets(*this, -1, 0);
    if (Ref<TPSCamera> view = mainCamera ? mainCamera->object().get<TPSCamera>() : nullptr) view->kick += gun->kick;
}

// --- the helicopter

namespace {
enum Aboard { machineGun, rockets, bombs };
bool fliesArmed(const Character& who) {
    return who.isMobile && who.mobileNo == vehicle::helicopter && who.main->caniOS();
}
}  // namespace

void Character::AimWeaponOn() {
    Main::isGunUse = true;
    if (gunNamed(holdItem)) itemEquipRightHand(holdItem);  // on a seat it was held upright
    if (!fliesArmed(*this) || !Mobile) return;
    gunfire = Mobile->findContaining("gunFire");
    reload = 300;
    magazine = 10;
}

void Character::AimWeaponOff() {
    Main::isGunUse = false;
    if (gunNamed(holdItem)) itemEquipRightHand(holdItem);  // it pointed at the crosshair
    pose("Aim", false);
    pose("AimP", false);
    if (gunfire && !gunfire->isBelow(object())) takeUpWeapon(*this);  // the gun was the helicopter's
}

bool Character::heliFire() {
    int& left = weaponNo == machineGun ? reload : magazine;
    if (!gunfire || left < 1 || timer4 > 0) return false;
    left--;
    timer4 = weaponNo == machineGun ? 0.3f : 1.5f;
    if (weaponNo != bombs) setNowSwing();
    const vec3 muzzle = gunfire->position(), way = gunfire->forward();
    playSound(weaponNo == machineGun ? "rifle" : "launcher");
    if (weaponNo == bombs) {
        const ObjectRef bomb = create("TimeBomb", muzzle - vec3(0, 0.5f, 0));
        arm(*bomb);
    } else if (weaponNo == rockets) {
        shoot(shot::rocket, {.by = no, .from = muzzle, .way = way});
    } else {
        const vec3 beside = gunfire->right() * randomFloat(-0.5f, 0.5f) + gunfire->up() * randomFloat(-0.5f, 0.5f);
        shoot(shot::bullet, {.by = no, .from = muzzle + beside, .way = way, .damage = 50, .speed = 60});
        create("GunFire", muzzle, lookRotation(way, quat(1, 0, 0, 0)))->destroy(0.6f);
    }
    return true;
}
