// Conversations interrupt what people do, and give it back when they end.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

void Character::stopTaklingEachOther() {
    if (Ref<Character> other = person(talkingNo); other && other != this && other->isCommunicate) other->stopTalking();
    stopTalking();
}

void Character::stopTalking() {
    if (PanelImage) PanelImage->setEnabled(false);
    if (!isCommunicate) return;
    talkingNo = -1;
    isCommunicate = isConfess = freeze = false;
    showTalkText("");
    if (no == playerNo && !Main::Auto) {
        if (cc) cc->setEnabled(true);
        return;
    }
    stackPoint = std::max(stackPoint - 1, 0);
    if (state != st::talking) return;  // called away: that comes first
    state = stateStack[size_t(stackPoint)].state;
    auto holds = [&](std::string_view a, std::string_view b) {
        return holdItem && (holdItem->name() == a || holdItem->name() == b);
    };
    int service = holds("HairTicket", "HairUndoTicket")     ? st::barber
                  : holds("ClothTicket", "ClothUndoTicket") ? st::clothes
                                                            : st::none;
    if (service == st::none || service == state) return;
    state = service;
    newGoal();
}

void Character::LookAtMe(int no2) {
    Ref<Character> other = person(no2);
    if (!other || (other->anim && other->anim->value("SitDown") > 0)) return;
    other->object().setRotation(lookYaw(object().position() - other->object().position(), other->object().rotation()));
}
