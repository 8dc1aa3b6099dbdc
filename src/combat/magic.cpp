/*
 * Casts spells from a wand and commands a fan of flying blades. `setMagic` plays the gesture,
 * waits and shoots a row of `spells`, whose functions decide whether a person is hit and what
 * follows; magic points are paid at the hit, not at the cast. The blades are kept in `Main`, not
 * with the caster: `bladeWorks` lets them hover as children of the caster, and `bladeWorks2` turns
 * them forward, frees them and shoots them.
 */
#include "combat/magic.h"

#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "combat/harm.h"
#include "combat/shots.h"
#include "combat/thrown.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/files/data.h"
#include "engine/physics/ragdoll.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/rides/rides.h"

namespace {
ComponentType<magic> wand("Magic");

constexpr float release = 0.35f;  ///< seconds until the arm is stretched and lets the spell go

vec3 middleOf(const Character& who) { return who.object().position() + vec3(0, sizeOf(who), 0); }
/// A launch from the tip of the wand towards the crosshair.
Launch aimed(const Character& who) {
    const vec3 from = who.gunfire ? who.gunfire->position() : middleOf(who);
    // With a target this is the whole distance, not a vector of length 1.
    const vec3 way = who.gunTarget ? who.gunTarget->position() - from : who.object().forward();
    return {.by = who.no, .from = from, .way = way};
}

// --- spells

/// True if the caster has enough magic points. Spells also lift and throw the dead.
bool canPay(const Projectile& shot, const Character&) {
    // The caster is looked up anew, as the spell flies for a while. `hit` and `liftUp` use the
    // caster without asking again, so they rely on this test having passed.
    Ref<Character> caster = person(shot.owner);
    return caster && caster->mp >= spellCost;
}

// Pays before `takeHarm`, so the points are gone even if the victim's guard time swallows the hit.
// At `magicLevel` 1 a strike of 90 becomes 117 by the weight of `blow`, and more on head or trunk.
void hit(Projectile& shot, Character& who, const std::string& part, float damage) {
    Ref<Character> caster = person(shot.owner);
    caster->mp -= spellCost;
    takeHarm(who, harm::blow,
             {.by = shot.owner,
              .part = part,
              .at = shot.object().position(),
              .along = shot.way,
              .push = 10,
              .damage = caster->magicLevel * damage});
}
Then strikeHard(Projectile& shot, Character& who, const std::string& part) {
    hit(shot, who, part, 90);
    return Then::ends;
}
// Flies on and pays again for each person it meets: three people cost three times `spellCost`.
Then pierceThrough(Projectile& shot, Character& who, const std::string& part) {
    hit(shot, who, part, 40);
    return Then::goesOn;
}

/// Lifts a person, at most to the ceiling, and drops them.
Routine<> rise(Character& who, float metres) {
    // At this pace a lift of 8 takes about 0.67 seconds.
    constexpr float pace = 12, headroom = 0.5f;
    getOff(who);  // so that nobody is lifted through a roof
    stopShort(who);
    who.freeze = true;
    who.restoreRagDoll(false);
    const Ref<Ragdoll> limbs = who.modelObject ? who.modelObject->get<Ragdoll>() : nullptr;
    auto move = [&](float up) {
        for (const char* part : {"Hips", "Spine", "Head"})
            if (Ref<Body> body = limbs->body(part)) body->setVelocity({0, up, 0});
    };
    // Ends early if the person gets up or leaves. The ray reaches as far as the next frame will
    // lift, plus the headroom: 0.7 at 60 frames a second.
    for (; metres > 0 && limbs && limbs->fallen() && !who.isExit; metres -= pace * frameTime) {
        if (castRay(who.object().position(), {0, 1, 0}, headroom + pace * frameTime)) break;
        // Set anew in each frame, or gravity would slow the rise.
        move(pace);
        co_await nextFrame();
    }
    if (!limbs || !limbs->fallen()) co_return;
    // Takes away the remaining upward speed, so that the fall starts at the height noted below.
    move(0);
    who.dropPositionY = who.object().position().y;
}
Then liftUp(Projectile& shot, Character& who, const std::string&) {
    Ref<Character> caster = person(shot.owner);
    caster->mp -= spellCost;
    befall(who, rise(who, 8 * caster->magicLevel));
    return Then::ends;
}
void fade(Projectile& shot) { create("spell/end", shot.object().position())->destroy(2); }

constexpr ShotKind spell(const char* model, Then (*meets)(Projectile&, Character&, const std::string&)) {
    return {.model = model, .speed = 1, .life = 30, .thick = 0.2f, .hurts = canPay, .meets = meets, .bursts = fade};
}
// The order is that of the `type` given to `setMagic`: 0 lifts, 1 strikes, 2 pierces. Numbers
// outside are clamped to the nearest row.
constexpr ShotKind spells[] = {spell("spell/lift", liftUp), spell("spell/strike", strikeHard),
                               spell("spell/pierce", pierceThrough)};
}  // namespace

std::string magic::name() const {
    switch (type) {
        case strike:
            return words("打撃", "Strike");
        case pierce:
            return words("貫通", "Pierce");
        case blades:
            return words("十の剣", "Ten blades");
        default:
            return words("浮遊", "Lift");
    }
}
void magic::read(const Data& data) { type = data.whole("type", type); }

Routine<> setMagic(int type, Character& who) {
    if (who.anim) who.anim->trigger("CastSpell");
    co_await seconds(release);
    who.setNowSwing();
    // Aims after the wait, so the spell goes where the crosshair is at the release, not where it
    // was when the gesture began.
    shoot(spells[size_t(std::clamp(type, 0, int(std::size(spells)) - 1))], aimed(who));
}

// --- ten blades

namespace {
constexpr int bladeCount = 10;

/// The place of a blade in a fan above the head.
vec3 bladePlace(int i) {
    // Blade 0 hangs at -0.9 and blade 9 at 0.9, both about 1.85 high; the middle ones reach almost
    // 2.05, which makes the arch.
    const float aside = (float(i) - (bladeCount - 1) / 2.f) * 0.2f;
    return {aside, 2.05f - aside * aside * 0.25f, -0.1f};
}

// False after a throw, since `bladeWorks2` has taken the blades off their parent; the next throw
// then calls them back.
bool areHere(const Character& who) {
    const std::vector<ObjectRef>& blades = who.main->blades;
    return blades.size() == bladeCount && std::all_of(blades.begin(), blades.end(), [&](const ObjectRef& blade) {
               return blade && blade->parent() == who.object();
           });
}

void callBlades(Character& who) {
    std::vector<ObjectRef>& blades = who.main->blades;
    blades.resize(bladeCount);
    for (ObjectRef& blade : blades) {
        if (!blade) blade = create("blade", middleOf(who));
        // The blade may still be in flight from the last throw. It must lose its shot and its
        // physics before it can hang from the caster.
        if (Ref<Projectile> flight = blade->get<Projectile>()) flight->kind = nullptr;
        if (Ref<Body> body = blade->get<Body>()) body->setKinematic(true);
        if (Ref<Collider> shape = blade->get<Collider>()) shape->setTrigger(true);
        blade->setParent(who.object());
    }
}

Routine<> lineUp(Character& who, vec3 point) {
    // Counts frames, not seconds: about a hundred. As each step starts from the present pose, the
    // blades hurry at first and have done about nine tenths of the way at a share of 0.2.
    for (float share = 0; share <= 1; share += 0.01f) {
        for (int i = 0; i < bladeCount; i++) {
            const ObjectRef& blade = who.main->blades[size_t(i)];
            // Asked in each frame, because a blade can be destroyed or freed while this routine
            // waits.
            if (!blade || blade->parent() != who.object()) continue;
            const quat turn = lookRotation(point, quat(1, 0, 0, 0));
            blade->setLocalPose(glm::mix(blade->localPosition(), bladePlace(i), share),
                                glm::slerp(blade->localRotation(), turn, share), vec3(1));
        }
        co_await nextFrame();
    }
}
}  // namespace

Routine<> bladeWorks(Character& who) {
    callBlades(who);
    co_await lineUp(who, {0, 1, 0});
}

void dismissBlades(Character& who) {
    // Blades in flight have no parent and are left alone.
    for (const ObjectRef& blade : who.main->blades)
        if (blade && blade->parent() == who.object()) blade->destroy();
}

Routine<> bladeWorks2(Character& who) {
    if (!areHere(who)) callBlades(who);
    co_await lineUp(who, {0, 0, 1});
    if (who.anim) who.anim->trigger("CastSpell");
    co_await seconds(release);
    who.playSound(Main::se39);
    who.setNowSwing();
    const vec3 over = who.object().position() + vec3(0, 2 * sizeOf(who), 0);
    // Worked out once from a point above the head, so the ten blades fly side by side instead of
    // meeting at the target.
    const vec3 way = who.gunTarget ? who.gunTarget->position() - over : who.object().forward();
    for (const ObjectRef& one : who.main->blades) {
        if (!one) continue;
        one->setParent(nullptr);
        shoot(shot::blade, {.by = who.no, .from = one->position(), .way = way, .thing = one});
    }
}
