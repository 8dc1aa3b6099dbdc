// A cheer that heals or helps: a star flies from the performer to another person.
#include "character/claims.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "town/errands.h"
#include "ui/texts.h"

namespace {
/// The flying star. It disappears with this object, however the cheer ends.
struct Star {
    ObjectRef light = create("cheer star");
    ~Star() { destroy(light); }
};

/// Sends stars from the performer's hands to the other person's head. False if that person has left.
Routine<bool> sendStars(Character& who, Ref<Character> other, int times, float flight,
                        bool (*stays)(const Character&)) {
    Holding pose(who, &Character::freeze);
    if (who.anim) who.anim->trigger("HeartInjection");
    who.smileSakura();
    Star star;
    for (int i = 0; i < times; i++) {
        who.showTalkText(words("おいしく、\nおいしく、\nなーれ！", "Yummy,\n yummy,\n sparkle!"));
        for (float flown = 0; flown < flight; flown += frameTime) {
            if (!other || !stays(*other)) co_return false;
            who.LookAtNow(other->no);
            const vec3 from = who.object().position() + vec3(0, 1.35f, 0) + who.object().forward() * 0.3f;
            const vec3 to = other->playerHead ? other->playerHead->position() : other->object().position();
            const float way = flown / flight;
            if (star.light) star.light->setPosition(blend(from, to, way) + vec3(0, 0.5f * std::sin(way * 3.14f), 0));
            co_await nextFrame();
        }
    }
    who.showTalkText("");
    co_return true;
}
}  // namespace

Routine<> cheerForDish(Character& who, Ref<Character> guest) {
    auto isGuest = [](const Character& one) { return one.ordered.stage != Order::none; };
    if (!guest || !isGuest(*guest) || !co_await sendStars(who, guest, 2, 0.7f, isGuest)) co_return;
    guest->sendEval0(who.no, 5);
}

Routine<> cheerUp(Character& who, Ref<Character> other) {
    if (!other || !co_await sendStars(who, other, 4, 1.7f, isAlive)) co_return;
    other->hp = float(other->hpMax);
    other->pointText(words("HP回復", "hp recovery"), 0xFFFFFF);
}

Routine<> cheerBack(Character& who, Ref<Character> other) {
    auto isUndead = [](const Character& one) { return one.zomFlag && isAlive(one); };
    if (other && co_await sendStars(who, other, 4, 1.7f, isUndead)) who.RestoreZombie(other->no);
}
