// Finding something in one's desk. The owner thanks the player, even if somebody else put it there.
#include "character/character.h"
#include "character/poses.h"
#include "combat/bombs.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "ui/texts.h"
#include "world/desk.h"

Routine<> Character::stateGetItemFromDesk() {
    Ref<desk> mine = myDesk ? myDesk->getBelow<desk>() : nullptr;
    if (!mine || !mine->item) co_return;
    co_await seconds(1);
    showTalkText(words("机になにか入ってる？", "Is there something\nin my desk?"));
    co_await seconds(2);
    if (!mine || !mine->item) co_return;  // somebody has taken it out again
    const vec3 place = object().position();
    if (holdItem) ItemDrop();
    const ObjectRef find = mine->item;
    takeInHand(find);
    mine->item = nullptr;
    standUp();
    while (getsUp(*this)) co_await nextFrame();

    if (anim) anim->trigger("Greet2");
    LookAtNow(playerNo);
    const bool isChocolate = isCalled(find, {"choco"});
    showTalkText(filled(isChocolate ? words("{name}\nチョコ\nありがとう！", "{name}\nchoco!\nThanks!")
                                    : words("{name}\nありがとう！", "{name}\nThanks!"),
                        {{"name", getLname(playerNo)}}));
    smileSakura();
    sendEval0(playerNo, float(randomInt(20, 49) * (isChocolate ? 2 : 1)));
    if (isChocolate) wow(true);
    if (find) arm(*find);
    co_await seconds(5);
    constexpr float near = 1;  // the player may have carried the chair away
    if (myChair && glm::distance(myChair->position(), place) < near) sitDown(*myChair);
}
