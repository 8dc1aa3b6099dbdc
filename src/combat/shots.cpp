#include "combat/shots.h"

#include "character/everybody.h"
#include "combat/harm.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"
#include "world/rides/traffic.h"

namespace {
struct ShotKind {
    const char* model;
    float speed, life, damage;
    bool explodes;
    bool (*hurts)(const Character& who);
};
constexpr ShotKind kinds[] = {
    {"NPCBullet", 12, 20, 30, false, [](const Character& who) { return who.zomFlag || who.killerFlag; }},
    {"PoliceBullet", 5, 12, 20, false, [](const Character& who) { return who.type != sakura; }},
    {"Rocket", 6, 20, 0, true, [](const Character& who) { return who.type != sakura; }},
};

class Projectile final : public Component {
public:
    const ShotKind* kind = nullptr;
    int owner = -1;
    vec3 way{0};
    float timer = 0;

    void onFrame() override {
        if (!kind) return;
        const vec3 from = object().position();
        const float step = kind->speed * frameTime;
        timer += frameTime;
        if (timer > kind->life) return object().destroy();
        Ref<Character> victim = nearestOnWay(from, step);
        const Hit wall = castRay(from, way, step + 0.1f);
        if (victim) return strike(*victim, from);
        object().setPosition(from + way * step);
        if (!wall) return;
        if (Ref<Car> car = wall.object->getAbove<Car>(); car && !kind->explodes) car->fire(way, 5);
        end(wall.point - way * 0.2f);
    }

private:
    /// Whoever stands in the way, shield and all.
    Ref<Character> nearestOnWay(vec3 from, float step) const {
        Ref<Character> shooter = person(owner);
        for (Character& who : everybody()) {
            if (who.no == owner || (shooter && shooter->isDakko == who.no) || !kind->hurts(who)) continue;
            const vec3 feet = who.object().position(), to = from + way * step;
            const float high = 1.6f * who.height * who.titan;
            if (to.y < feet.y - 0.1f || to.y > feet.y + high) continue;
            if (flatDistance(to, feet) < 0.28f * who.titan + step) return who;
        }
        return nullptr;
    }
    void strike(Character& who, vec3 from) {
        const bool isShielded = hides(who, "shield", 0) || hides(who, "Soldier_helmet", 1.35f);
        if (!isShielded && !kind->explodes) {
            const Ref<Figure> figure = who.modelObject ? who.modelObject->get<Figure>() : nullptr;
            const ObjectRef bone = figure && who.isNoRagDoll ? struckBone(*figure, from, way) : nullptr;
            const std::string part = !bone ? "Spine" : bone == who.playerHead ? "Head" : bone->name().text();
            who.getDamage3(owner, part, from, way, 30, kind->damage);
        }
        end(from);
    }
    /// Worn or held against the shot, from this height on.
    bool hides(const Character& who, std::string_view thing, float above) const {
        const bool has = (who.holdItem && who.holdItem->name() == thing) ||
                         (who.holdItem2 && who.holdItem2->name() == thing) ||
                         (above > 0 && who.object().findNamed(thing));
        return has && object().position().y > who.object().position().y + above * who.titan &&
               (above > 0 || glm::dot(who.object().forward(), way) < 0);
    }
    void end(vec3 at) {
        if (kind->explodes) {
            explode(at, owner, 4, 60, 45);
            wreckCars(at);
        } else {
            create("Explosion", at)->destroy(0.5f);
        }
        object().destroy();
    }
    void wreckCars(vec3 at) const {
        constexpr float reach = 6;
        const ObjectRef streets = find("/CarAI");
        if (!streets) return;
        for (const Ref<Car>& car : streets->getAllBelow<Car>())
            if (glm::distance(car->object().toWorld(car->offset), at) <= reach) car->fire(way, 30);
    }
};
}  // namespace

void shoot(Shot kind, int by, vec3 from, vec3 way) {
    const ShotKind& row = kinds[size_t(kind)];
    way = normalized(way);
    ObjectRef flies = create(row.model, from, lookRotation(way, quat(1, 0, 0, 0)));
    Ref<Projectile> shot = flies->add<Projectile>();
    shot->kind = &row;
    shot->owner = by;
    shot->way = way;
    create("GunFire", from)->destroy(0.5f);
}

void explode(vec3 at, int by, float reach, float damage, float push) {
    create("Explosion", at)->destroy(6);
    if (Ref<Main> main = gameManager()) main->playSound(Main::se34);
    Ref<Character> owner = person(by);
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->isExit) continue;
        const vec3 away = who->object().position() + vec3(0, 0.8f, 0) - at;
        const float distance = glm::length(away);
        if (distance > reach || (owner && owner->type == sakura && who->type == sakura)) continue;
        takeHarm(*who, harm::blast,
                 {.by = by,
                  .at = at,
                  .along = normalized(away),
                  .push = push * (1 - distance / reach),
                  .damage = damage * (1 - 0.5f * distance / reach)});
    }
}
