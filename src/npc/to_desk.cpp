// The start of a school day: people go to their desks and greet each other.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "ui/texts.h"
#include "world/seats.h"

ObjectRef Character::getMySeat() const {
    if (type != classTeacher) return main->getMyDesk(no);
    const int chair = no - Main::TeacherStartNo;
    return find("/School/TeacherRoom/Chair" + (chair ? " (" + std::to_string(chair) + ")" : ""));
}

namespace {
void greetPrincipal() {
    for (const Ref<Character>& teacher : Main::chcc) {
        if (!teacher || (teacher->type != classTeacher && teacher->type != lecturer)) continue;
        if (teacher->isDead || !teacher->isGoal) continue;
        if (teacher->anim) teacher->anim->trigger("Greet");
        teacher->smileSakura();
        teacher->showTalkText(words("おはようございます\n校長先生", "Good morning\nPrincipal"));
    }
}
}  // namespace

Routine<> Character::stateGotoSchool() {
    if (!isOfSchool(type)) co_return goOnWith(st::freetime);
    while (!co_await walkTo(getMySeat())) continue;

    if (type == principal) greetPrincipal();
    if (type == student) {
        hangUpBag(holdItem2, isItemHave2);
        hangUpBag(holdItem, isItemHave);
    }
    if (int other = GetNearestHuman(); other >= 0) {
        LookAtNow(other);
        person(other)->LookAtNow(no);
        smileSakura();
        const bool polite = isTeacher(person(other)->type);
        showTalkText(polite ? words("おはようございます。", "Good morning") : words("おはよう", "Good morning"));
        co_await gesture(!polite && chance(0.5f) ? "Greet2" : "Greet");
        co_await scaledWait(3, 3);
        showTalkText("");
    }
    if (goal && goal->name().contains("Chair") && co_await waitForSeat(*this, goal) && sitDown(*goal)) {
        co_await stateGetItemFromDesk();
        co_await scaledWait(10, 25);
    }
    while (isCommunicate) co_await nextFrame();
    goOnWith(st::freetime);
}
