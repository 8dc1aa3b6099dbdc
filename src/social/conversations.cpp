#include "social/conversations.h"

#include "character/bystanders.h"
#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/render/effects.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/states.h"
#include "player/stance.h"
#include "social/talk_window.h"
#include "town/errands.h"
#include "ui/texts.h"

namespace {
constexpr float longestTalk = 20;
constexpr float armsLength = 0.75f;

/// True for a person who sits in sand or grass in front of a standing one. Their face would be at the other one's hips.
bool sitsBefore(const Character& who, const Character& other) {
    return restOf(who) == Pose::ground && !isSteered(who) && isBentLow(who) && !isBentLow(other) && !other.isSitdown;
}

/// True for people who dance or kneel along with a friend. They stand up for a talk.
bool strikesPose(const Character& who) {
    return who.isPoseDanceAnime && !who.isSitdown && who.sitType == 0 && restOf(who) != Pose::ground;
}

/// Makes a low person stand up, so that the faces are at the same height.
void standUpToTalk(Character& who, const Character& other) {
    const bool isLow = who.isCrouch || who.sitType > 0 || isBentLow(who),
               staysLow = isBentLow(other) && !strikesPose(other);
    if (!isLow || staysLow || isInBaths(who) || who.object().parent()) return;
    isPlayer(who) ? getUp(who) : who.standUp();
}

void openSide(Character& who, const Character& other, int talk, const std::string& text) {
    if (!isSteered(who)) {
        who.stateStack[size_t(who.stackPoint)].state = who.state;
        who.stackPoint = std::min(who.stackPoint + 1, int(who.stateStack.size()) - 1);
    }
    who.state = st::talking;
    who.ax = who.ay = 0;
    if (who.anim)
        for (const char* movement : {"speed", "Sanity"}) who.anim->set(movement, 0);  // ends walking and sweeping
    if (strikesPose(who) || sitsBefore(who, other)) who.standUp();
    who.LookAtTarget(other.no);
    who.isCommunicate = true;
    who.talk = talk;
    who.talkingNo = who.lastCommunicateNo = other.no;
    who.talkTimer = longestTalk;
    who.timer2 = float(isSteered(who) ? randomInt(20, 34) : randomInt(40, 99));
    who.makesRoom = vec3(0);
    who.showTalkText(text.empty() ? words("ひそひそ", "buzz-buzz") : text);
}
}  // namespace

bool startTalk(Character& who, Character& other, const std::string& text, const std::string& answer) {
    auto canOpen = [](const Character& side) { return !side.isCommunicate && isAlive(side); };
    if (&who == &other || !canOpen(who) || !canOpen(other)) return false;
    standUpToTalk(who, other);
    standUpToTalk(other, who);
    static int talks = 0;
    talks++;
    openSide(who, other, talks, text);
    openSide(other, who, talks, answer);
    return true;
}

int activityOf(const Character& who) {
    const bool isPaused = who.isCommunicate && who.state == st::talking && who.stackPoint > 0;
    return isPaused ? who.stateStack[size_t(who.stackPoint) - 1].state : who.state;
}

Ref<Character> partnerOf(const Character& who) {
    Ref<Character> other = who.isCommunicate ? person(who.talkingNo) : nullptr;
    return other && other->isCommunicate && other->talk == who.talk ? other : nullptr;
}

void leaveTalk(Character& who) {
    constexpr float tillRead = 8;  // seconds to read an answer, or to see the result of rock, paper, scissors
    if (Ref<Character> other = partnerOf(who)) {
        other->talkingNo = -1;
        other->talkTimer = std::min(other->talkTimer, tillRead);
    }
    who.stopTalking();
}

bool finishesAnswer(const Character& who) { return who.isCommunicate && !partnerOf(who); }

void Character::stopTaklingEachOther() {
    if (Ref<Character> other = partnerOf(*this)) other->stopTalking();
    stopTalking();
}

void Character::stopTalking() {
    if (PanelImage) PanelImage->setEnabled(false);
    if (!isCommunicate) return;
    talkingNo = -1;
    isCommunicate = isConfess = false;
    if (mayuFlag && isDakkoed < 0) freeze = false;  // talking to a killer's captive frees them
    showTalkText("");
    if (isSteered(*this)) {
        closeTalkWindow(*this);
        if (cc) cc->setEnabled(true);
        return;
    }
    stackPoint = std::max(stackPoint - 1, 0);
    if (state != st::talking) return;  // called away, which comes first
    state = stateStack[size_t(stackPoint)].state;
    const int service = whereToTakeTicket(*this);
    if (service == st::none || service == state) return;
    state = service;
    newGoal();
}

void stepBefore(Character& who, const Character& other) {
    if (isOffFeet(who) || who.sleep || who.object().parent()) return;
    const bool isBelow = isBentLow(other);  // stays farther away from the face of a low person
    const float far = std::max(isBelow ? 1.f : other.isSitdown ? 1.4f : 0.f, armsLength * spaceBetween(who, other));
    const vec3 here = who.object().position(), there = isBelow ? belowHead(other) : other.object().position();
    vec3 away = normalized(flat(here - there));
    if (away == vec3(0)) away = other.object().forward();
    who.makesRoom = nav::stepAside(here, there + away * far) - here;
}

void turnToPartner(Character& who) {
    if (const Ref<Character> other = person(who.lastCommunicateNo)) turnTowards(who, *other);
}

void turnTowards(Character& who, const Character& other) {
    if (isOffFeet(who) || who.sleep) return;
    constexpr float degreesPerSecond = 400;
    const quat now = who.object().rotation(),
               wanted = lookYaw(other.object().position() - who.object().position(), now);
    if (std::abs(glm::dot(now, wanted)) < 0.99999f)
        who.object().setRotation(rotateTowards(now, wanted, degreesPerSecond * stepTime()));
}
