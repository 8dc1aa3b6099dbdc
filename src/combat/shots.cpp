#include "combat/shots.h"
#include "combat/deeds.h"

#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/blasts.h"
#include "combat/bodies.h"
#include "combat/bombs.h"
#include "combat/contact.h"
#include "combat/harm.h"
#include "combat/police.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "ui/texts.h"
#include "world/animals/animals.h"
#include "world/glass.h"
#include "world/rides/traffic.h"

namespace {
bool isUndead(const Projectile&, const Character& who) { return who.zomFlag || who.killerFlag; }
bool isNoOfficer(const Projectile&, const Character& who) { return who.type != sakura; }
bool isNoComrade(const Projectile& shot, const Character& who) {
    Ref<Character> shooter = person(shot.owner);
    return who.type != sakura || (shooter && shooter->type != sakura);
}

/// True if a shield or a helmet stops the shot: a shield in the hand from the front, on the back from behind.
bool isShielded(const Projectile& shot, const Character& who) {
    constexpr float brim = 1.35f;
    const bool isFromBehind = glm::dot(who.object().forward(), shot.way) > 0;
    if (isCalled(isFromBehind ? who.holdItem2 : who.holdItem, {"shield"})) return true;
    return shot.object().position().y > who.object().position().y + brim * sizeOf(who) &&
           who.object().findNamed("Soldier_helmet");
}

Then wound(Projectile& shot, Character& who, const std::string& part) {
    if (shot.kind == &shot::peoples || !isShielded(shot, who))
        who.getDamage3(shot.owner, part, shot.object().position(), shot.way, 30, shot.damage);
    return Then::ends;
}
bool pushAway(const Projectile& shot, Object& thing) {
    const Ref<Body> body = thing.get<Body>();
    if (!body || body->kinematic) return false;
    body->push(shot.way * 5.f + vec3(0, 5, 0));
    return true;
}
Then wet(Projectile& shot, const Hit& hit) {
    isPane(*hit.object) ? breakPane(*hit.object, hit.point) : void(pushAway(shot, *hit.object));
    return Then::ends;
}
Then knock(Projectile& shot, const Hit& hit) {
    Object& thing = *hit.object;
    if (Ref<Car> car = thing.getAbove<Car>())
        car->fire(shot.way, 5);
    else if (Ref<Goat> goat = thing.get<Goat>())
        goat->getDamage(10, hit.point);
    else if (Ref<Soldier> soldier = thing.get<Soldier>())
        soldier->getDamage2(hit.point);
    else if (!setOff(thing))
        wet(shot, hit);
    return Then::ends;
}

/// A bullet of the player hits. Every bullet hurts, even right after another one.
Then pierce(Projectile& shot, Character& who, const std::string& part) {
    constexpr float far = 30;
    if (isShielded(shot, who)) return Then::ends;
    who.timer3 = 0;
    takeHarm(who, glm::distance(shot.start, who.object().position()) < far ? harm::blow : harm::farShot,
             {.by = shot.owner,
              .part = part,
              .at = shot.object().position(),
              .along = shot.way,
              .push = shot.damage,
              .damage = shot.damage});
    return Then::ends;
}

/// The water gun's jet. Wet people run away, and zombies forget their victim.
Then splash(Projectile& shot, Character& who, const std::string&) {
    if (isShielded(shot, who)) return Then::ends;
    if (who.zomFlag) who.lostTarget();
    const bool canRun = !who.sleep && !isPetrified(who) && !isCaptive(who) && !bearerOf(who);
    if (who.zomFlag || who.isDead || who.state == st::escape2 || !canRun) return Then::ends;
    who.showTalkText(words("やめてー", "Stop it!"));
    fleeFrom(who, shot.owner);
    return Then::ends;
}

bool canBurn(const Projectile&, const Character& who) {
    return !who.isDead && (!who.freeze || isPetrified(who)) && !who.isMobile;
}
Then burn(Projectile& shot, Character& who, const std::string&) {
    touchWithFire(who, shot.owner, shot.way);
    return Then::goesOn;
}
void settle(Projectile& shot) {  // after a second the flame stays in place and burns people who walk into it
    if (shot.isStuck || shot.timer > shot.kind->life - 1) return;
    shot.isStuck = true;
    shot.owner = -1;
}

void grow(Projectile& shot) {
    const float size = std::min(shot.object().localSize().x + 0.2f * frameTime, 2.5f);
    shot.object().setLocalSize(vec3(size));
    shot.thick = size / 2;
    const vec3 here = shot.object().position();  // rolls over the ground without sinking in
    if (const Hit ground = castRay(here, {0, -1, 0}, shot.thick, seesStandard))
        shot.object().setPosition(here + vec3(0, shot.thick - ground.distance, 0));
}
Then drawIn(Projectile& shot, Character& who, const std::string& part) {
    takeHarm(
        who, harm::blow,
        {.by = shot.owner, .part = part, .at = shot.object().position(), .along = shot.way, .push = 30, .damage = 30});
    return Then::goesOn;
}
bool isNotPlayer(const Projectile&, const Character& who) { return !isPlayer(who); }
Then pass(Projectile&, const Hit&) { return Then::goesOn; }
Then stick(Projectile& shot, const Hit&) {
    shot.owner = -1;
    return Then::sticks;
}
void vanish(Projectile&) {}

Then ram(Projectile&, const Hit& hit) { return setOff(*hit.object) ? Then::goesOn : Then::ends; }
void blowUp(Projectile& shot) { explode(blast::rocket, shot.object().position(), shot.owner); }
}  // namespace

const ShotKind shot::bullet{
    .model = "Bullet", .speed = 25, .life = 16, .damage = 20, .meets = pierce, .strikes = knock},
    shot::water{.model = "WaterBullet", .speed = 20, .life = 2, .meets = splash, .strikes = wet, .bursts = vanish},
    shot::flame{.model = "FireBullet",
                .speed = 15,
                .life = 30,
                .thick = 0.3f,
                .hurts = canBurn,
                .meets = burn,
                .strikes = stick,
                .flies = settle},
    shot::hole{.model = "blackhole",
               .speed = 1,
               .life = 30,
               .damage = 30,
               .hurts = isNotPlayer,
               .meets = drawIn,
               .strikes = pass,
               .flies = grow,
               .size = 0.1f,
               .keepsHurting = true},
    shot::rocket{.model = "Rocket", .speed = 15, .hurts = isNoComrade, .strikes = ram, .bursts = blowUp};

const ShotKind shot::peoples{.model = "NPCBullet", .damage = 30, .hurts = isUndead, .meets = wound, .strikes = knock},
    shot::officers{.model = "PoliceBullet",
                   .speed = 5,
                   .life = 12,
                   .damage = 20,
                   .hurts = isNoOfficer,
                   .meets = wound,
                   .strikes = knock},
    shot::officersRocket{.model = "Rocket", .speed = 6, .hurts = isNoComrade, .strikes = ram, .bursts = blowUp};

namespace {
/// The soldier or a goat in the shot's way. They stand among people but have no slot.
Hit bystanderOn(const Projectile& shot, vec3 from, float reach) {
    for (const Hit& hit : castRayThrough(from, shot.way, reach, seesPeople))
        if (hit.object && (hit.object->get<Goat>() || (shot.owner != soldierNo && hit.object->get<Soldier>())))
            return hit;
    return {};
}
}  // namespace

Ref<Projectile> shoot(const ShotKind& kind, const Launch& launch) {
    const vec3 way = normalized(launch.way);
    const quat turn = lookRotation(way, quat(1, 0, 0, 0));
    ObjectRef thing = launch.thing;
    if (thing)
        thing->setPose(launch.from, turn);
    else
        thing = create(kind.model, launch.from, turn);
    if (!launch.thing) thing->setLocalSize(vec3(kind.size));
    if (Ref<Body> body = thing->get<Body>()) body->setKinematic(true);
    for (Component* c : thing->components())
        if (auto* shape = dynamic_cast<Collider*>(c)) shape->setTrigger(true);
    if (Ref<Projectile> last = thing->get<Projectile>()) thing->remove(last);  // it has been shot before
    Ref<Projectile> shot = thing->add<Projectile>();
    shot->kind = &kind;
    shot->owner = launch.by;
    shot->way = way;
    shot->start = launch.from;
    shot->damage = launch.damage > 0 ? launch.damage : kind.damage;
    shot->speed = launch.speed > 0 ? launch.speed : kind.speed;
    shot->thick = kind.thick;
    shot->timer = kind.life;
    return shot;
}

void Projectile::onFrame() {
    if (!kind) return;
    if (isPaused()) return;
    if (isStuck && object().parent() && holderOf(object())) return rest();  // somebody has picked it up
    timer -= frameTime;
    if (timer <= 0) return kind->expires ? kind->expires(*this) : object().destroy();
    if (kind->flies) kind->flies(*this);
    if (!kind) return;
    vec3 from = object().position();
    float step = isStuck ? 0 : speed * frameTime;
    // The muzzle of a long gun may reach past a person who stands close, or into a wall. So the first check starts
    // beside the shooter.
    if (Ref<Character> shooter = person(owner); shooter && std::exchange(isFresh_, false) && !shooter->isMobile) {
        const float barrel =
            std::clamp(glm::dot(from - shooter->object().position(), way), 0.f, 2.f * sizeOf(*shooter));
        from -= way * barrel;
        step += barrel;
    }
    go(from, step);
}

void Projectile::go(vec3 from, float step) {
    constexpr uint32_t solid = seesStandard | seesItems;
    Hit thing = step > 0 ? castRay(from, way, step, solid) : Hit{};
    if (const Hit animal = step > 0 ? bystanderOn(*this, from, thing ? thing.distance : step) : Hit{}) thing = animal;
    const float reach = thing ? thing.distance : step;
    if (!meetPeople(from, reach)) return;
    object().setPosition(from + way * reach);
    if (thing && become(kind->strikes ? kind->strikes(*this, thing) : Then::ends, thing.point - way * 0.02f))
        object().setPosition(from + way * step);  // flies through the thing
}

bool Projectile::meetPeople(vec3 from, float reach) {
    struct Met {
        Character* who;
        Contact contact;
    };
    std::vector<Met> met;
    std::vector<int> inside;
    Ref<Character> shooter = person(owner);
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->isExit || who->isGone || who->no == owner || (shooter && shooter->isDakko == who->no) ||
            (kind->hurts && !kind->hurts(*this, *who)))
            continue;
        constexpr float tallest = 2.2f;
        if (glm::distance(who->object().position(), from) > reach + thick + tallest * std::max(1.f, who->titan))
            continue;
        const Contact contact = ::meets({from, from + way * reach, thick}, *who);
        if (!contact || lineBlocked(from + way * (reach * contact.along), contact.at)) continue;
        inside.push_back(who->no);
        if (kind->keepsHurting || std::find(inside_.begin(), inside_.end(), who->no) == inside_.end())
            met.push_back({&*who, contact});
    }
    std::sort(met.begin(), met.end(), [](const Met& a, const Met& b) { return a.contact.along < b.contact.along; });
    for (const Met& one : met) {
        const vec3 at = from + way * (reach * one.contact.along);
        object().setPosition(at);
        if (!become(kind->meets ? kind->meets(*this, *one.who, one.contact.part) : Then::ends, at)) return false;
    }
    inside_ = std::move(inside);
    return true;
}

/// Ends, sticks or goes on. False if the shot no longer flies.
bool Projectile::become(Then then, vec3 at) {
    if (then == Then::goesOn || !kind) return bool(kind);
    object().setPosition(at);
    if (then == Then::sticks) {
        isStuck = true;
        return false;
    }
    if (kind->bursts)
        kind->bursts(*this);
    else
        create("bullet hit", at)->destroy(1);
    kind = nullptr;
    object().destroy();
    return false;
}
