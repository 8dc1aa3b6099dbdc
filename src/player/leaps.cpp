// Jumping, vaulting, and pulling a chair away from under somebody.
#include "character/character.h"
#include "character/claims.h"
#include "character/poses.h"
#include "combat/deeds.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/seats.h"

namespace {
Ref<Character> sitterOn(const Main& main, ObjectRef chairObject) {
    for (const Ref<Character>& one : Main::chcc)
        if (one && one->type == student && one->isSitdown)
            if (ObjectRef seat = main.getMyDesk(one->no); seat && seat->root() == chairObject) return one;
    Ref<Character> guest = person(whoHas(*chairObject));
    const bool isThere = guest && glm::distance(guest->object().position(), chairObject->position()) < 1.5f;
    return isThere && (guest->isSitdown || guest->isPoseDanceAnime) ? guest : nullptr;
}
}  // namespace

Routine<> Character::Jump(int no2) {
    Ref<Character> jumper = person(no2);
    if (!jumper) co_return;
    struct Landed {
        Ref<Character> who;
        ~Landed() {
            if (!who) return;
            who->isJump2 = false;
            if (who->anim) who->anim->speed = 1;
        }
    } landed{jumper};
    if (!jumper->cc || !jumper->isJump2 || jumper->isJump) co_return;
    float speed0 = speed, giant = main->titanSpeed(no);
    vec3 fw = jumper->object().forward() * giant;
    // A running player jumps after a short crouch, without losing speed.
    const float crouches = 0.2f - 0.03f * std::min(speed0, 3.f);
    if (jumper->anim) jumper->anim->speed = 0.3f / crouches;
    co_await seconds(crouches);
    jumper->going = vec3(0);  // from here on the jump moves the player
    // The movement is in the air for 0.55 s. The jump takes longer, depending on the speed, so the movement is slowed
    // down.
    if (jumper->anim) jumper->anim->speed = 0.55f / (0.71f + 0.11f * speed0);
    for (float i = 0; i < 180; i += 120 * frameTime) {
        float rise = 6 * std::cos(glm::radians(i)) * giant * (0.25f * speed0 + 1);
        jumper->cc->move((fw * (speed0 + 1.5f) + vec3(0, rise, 0)) * frameTime);
        co_await nextFrame();
        if (!jumper->cc->grounded()) continue;
        jumper->going = fw * (speed0 + 1.5f);
        if (jumper->ax != 0 || jumper->ay != 0) jumper->anim->fadeTo("Run", 0.15f);  // lands and runs on
        co_return;
    }
}

Routine<> Character::tobibako() {
    ObjectRef box = pickupItemObj;
    if (!box) co_return;
    ax = ay = 0;
    playSound(Main::se27);
    Holding still(*this, &Character::freeze);
    const bool isBehind = glm::dot(object().position() - box->position(), box->forward()) > 0;
    const vec3 forward = box->forward() * (isBehind ? -1.f : 1.f);  // to the other side of the box
    object().setPose(box->position() - forward, yaw(yawOf(forward)));
    anim->trigger("Tobibako");
    // The movement puts the hands on the box after 0.36 s, and the feet behind it after 0.76 s.
    constexpr float lands = 0.78f, stands = 0.13f, far = 1.8f, high = 0.5f;
    const vec3 from = object().position();
    vec3 last = from;
    for (float time = 0; time < lands; co_await nextFrame()) {
        if (glm::distance(object().position(), last) > 0.5f) co_return;  // the player was moved elsewhere
        time = std::min(time + frameTime, lands);
        const float share = time / lands, rises = share * share;
        last = from + forward * (far * std::pow(share, 1.5f)) + vec3(0, high * 4 * rises * (1 - rises), 0);
        object().setPosition(last);
    }
    co_await seconds(stands);
}

Routine<> Character::slipDown(ObjectRef chairObject) {
    struct PutBack {  // puts the chair back, unless somebody has carried it away
        ObjectRef chair;
        vec3 pos, pulled;
        ~PutBack() {
            if (chair && glm::distance(chair->position(), pulled) < 0.01f) chair->setPosition(pos);
        }
    } putBack{chairObject, chairObject->position(), chairObject->position() - chairObject->forward() * 0.5f};
    Ref<Character> sitter = sitterOn(*main, chairObject);
    chairObject->setPosition(putBack.pulled);
    if (!sitter) {
        co_await seconds(1);
        co_return;
    }
    {
        Holding still(*sitter, &Character::wait);
        takePose(*sitter, Pose::stand);  // falls where the chair was
        sitter->seat.giveBack();
        {
            const Posing lies(*sitter, "SlipDown");
            sitter->showTalkText(words("うわっ!", "Oops!"));
            sitter->killedVoice();
            co_await seconds(4);
        }
        if (!sitter) co_return;
        sitter->object().setRotation(yaw(object().angles().y));
        sitter->anim->trigger("Surprised");
        sitter->LookAtNow(no);
        sitter->showTalkText(words("ふざけんな", "drop dead!"));
        sitter->sendEval0(no, float(-randomInt(5, 9)));
        co_await seconds(2);
        if (!sitter) co_return;
        sitter->LookAtNow(no);
    }
    fleeFrom(*sitter, no);
}

void Character::punchSound() { playSound(Main::se27); }
