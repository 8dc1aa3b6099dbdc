// Balloons over heads, the player's lines on the screen, and sounds made by people.
#include "character/speech.h"

#include "character/everybody.h"
#include "character/reaching.h"
#include "character/unobserved.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/render/effects.h"
#include "engine/render/figure.h"
#include "engine/sound/sound.h"
#include "engine/ui/widget.h"
#include "npc/events.h"
#include "social/conversations.h"
#include "ui/missions.h"
#include "world/games/crane.h"

void Character::showTalkText(const std::string& text) {
    if (type == zombie || !Fukidasi) return;
    fukidasi->setText(text);
    Fukidasi->setOn(!text.empty());
    if (!text.empty()) ballonTalkTimer = isPlayer(*this) ? 8 : 40;
}

void Character::exclaim(const std::string& text) {
    constexpr float brief = 5;
    showTalkText(text);
    ballonTalkTimer = brief;
}

namespace {
bool hasChalk(const Character& who) { return who.type == classTeacher && who.ob2 && who.ob2->isOn(); }

/// True if the person's head is behind the player's in the picture, so that their name would seem to be the player's.
/// Placing a head costs a whole pose, so this is only checked for people who stand behind the player with a readable
/// name.
bool isBehindPlayer(const Character& who) {
    constexpr float headWide = 0.15f, leansAside = 0.8f, tall = 2;
    const Ref<Character> player = person(Character::playerNo);
    if (!player || player == &who || !who.cameraTransform || !player->playerHead || !who.playerHead) return false;
    if (who.distCamera > who.StatusText->farthest + tall) return false;
    const vec3 eye = who.cameraTransform->position();
    const auto isBehind = [](vec3 far, vec3 near, float within) {  // as seen by the camera
        const vec3 way = normalized(far);
        const float along = glm::dot(near, way);
        return along > 0 && along < glm::length(far) && glm::length(near - way * along) < within;
    };
    return isBehind(flat(who.object().position() - eye), flat(player->object().position() - eye), leansAside) &&
           isBehind(who.playerHead->position() - eye, player->playerHead->position() - eye, headWide);
}

/// The opacity of a name: 0 for people who are faded or hidden, and for a teacher at the blackboard, whose name would
/// cover the writing.
float clearness(const Character& who) {
    constexpr float none = 0.3f;
    if (hasChalk(who) || isBehindPlayer(who)) return 0;
    const Ref<Figure> figure = who.modelObject ? who.modelObject->get<Figure>() : nullptr;
    return figure ? std::clamp((figure->solid - none) / (1 - none), 0.f, figure->shown) : 1;
}

/// Where balloon, marks and name float: above the head, a little in front of the face.
vec3 overHead(const Character& who) {
    constexpr int lying = 4;
    if (who.isSleep || who.sleep || who.sitType >= lying) return {0, 0.9f, 0.3f};
    if (!who.isNoRagDoll && who.playerHead)  // the body may lie beside the place where the person stood
        return who.object().toLocal(who.playerHead->position() + vec3(0, 0.45f, 0));
    if (who.isDead || !who.isNoRagDoll) return {0, 1, 0.2f};
    if (who.isCrouch && who.isAnime("APPREHENDED")) return {0, 1.5f, 0.4f};  // bowed
    if (who.isCrouch || who.sitType > 0) return {0, 1.2f, 0.3f};
    if (who.isSitdown) return {0, 1.4f, 0.2f};
    vec3 usual = who.sex ? vec3(0, 1.75f, 0.25f) : vec3(0, 1.7f, 0.21f);
    if (isPlush(who.holdItem2)) usual.y += 0.2f;  // a plush toy sits on the head
    if (!hasChalk(who)) return usual;
    // On the side of the blackboard that stays empty, both while she writes and while she faces the class.
    constexpr float aside = 0.4f;
    const bool writes = who.anim && who.anim->value("BlackBoard") > 0;
    return usual + vec3(writes ? aside : -aside, 0, 0);
}

/// False if name, balloon and marks would be right in front of the camera, between it and the player, in front of the
/// player's partner in a talk, or over the target of an aiming player.
bool isMarked(const Character& who, const Ref<Character>& player) {
    auto fromEye = [&](const Character& one) {
        return who.cameraTransform ? flatDistance(who.cameraTransform->position(), one.object().position())
                                   : Character::farAway;
    };
    const float away = fromEye(who);
    if (isPlayer(who)) return Main::isBlackBoard <= 0 && !Main::isGunUse && away > 0.9f;
    if (who.main && who.main->talkWindow && who.main->talkWindow->isOn()) return who.talkingNo == Character::playerNo;
    if (who.fukidasi->comesFirst && !who.fukidasi->text().empty()) return true;  // an answer
    const bool isBetween = player && away < 1.4f && away < fromEye(*player);
    return !isBetween && !(who.modelObject && who.modelObject->isHidden());
}

/// The person who is expected to answer the player, and until when.
struct Answer {
    Ref<Character> who;
    double until = 0;
} answer;

/// True for people whose balloon is shown in any crowd and behind doors: the player's partner in a talk, somebody who
/// reacts to the player's deed, and a speaker in the hall.
bool isHeardFirst(const Character& who, const Ref<Character>& player) {
    if (!player || &who == player) return false;
    if (player->lookTarget == who.no && apart(who, *player) <= farthestTalk) return true;
    if (answer.who == &who && timeNow() < answer.until) return true;
    return speaksToAll(who) && !who.fukidasi->text().empty() && !isHidden(facePoint(*player), facePoint(who));
}
}  // namespace

void expectAnswer(const Character& who) {
    constexpr double soon = 8;
    answer = {person(who.no), timeNow() + soon};
}

void Character::BaloonUpdate() {
    constexpr float farthest = 40;  // metres beyond which nothing can be read
    constexpr long often = 30;      // frames between two checks at that distance
    if (distCamera > farthest && !takesTurn(*this, often)) return;
    if (!Baloon || !Fukidasi) return;
    const Ref<Character> player = person(playerNo);
    const bool seen = isMarked(*this, player);
    if (Baloon->isOn() != seen) Baloon->setOn(seen);
    bool posing = anim && anim->rootMotion, booth = main && main->inPrecra;
    // Dances and the photo booth hide the name. It returns however they end.
    if (StatusText && (posing || booth) != StatusText->text().empty()) UpdateStatusName();
    fukidasi->comesFirst = isHeardFirst(*this, player);
    if (StatusText) StatusText->comesFirst = fukidasi->comesFirst, StatusText->opacity = clearness(*this);
    const Ref<Figure> figure = modelObject ? modelObject->get<Figure>() : nullptr;
    fukidasi->opacity = figure && !fukidasi->comesFirst ? figure->shown : 1;  // people who fade out fall silent
    fukidasi->isOwn = isPlayer(*this);
    fukidasi->farthest = speaksToAll(*this) ? 30 : 15;
    bool speaks = !posing && !booth && distCamera <= fukidasi->farthest && !fukidasi->text().empty();
    if (speaks != Fukidasi->isOn()) Fukidasi->setOn(speaks);
    if (vec3 place = overHead(*this); place != Baloon->localPosition()) Baloon->setLocalPosition(place);
}

namespace {
/// Writes a line of the screen if its text has changed. Called in every frame.
void showLine(const Ref<Text>& line, std::string& shown, const std::string& text) {
    if (!line || text == shown) return;
    line->setText(text);
    shown = text;
}
}  // namespace

void Character::showActionText(const std::string& text) { showLine(ActionText, preAction, text); }
void Character::showActionText1(const std::string& text) { showLine(ActionText1, preAction1, text); }
void Character::showActionText2(const std::string& text) { showLine(ActionText2, preAction2, text); }
void Character::showActionStatic(const std::string& text) { showLine(ActionStatic, preActionStatic, text); }

void tellPlayer(const std::string& text) {
    if (Ref<Character> player = person(Character::playerNo)) player->showMessage(text);
}

void Character::showMessage(const std::string& line) {
    if (!gameMessage) return;
    const std::string text = belowGoal(*this, line);
    gameMessage->setText(text);
    // A Chinese or Japanese letter has three bytes, and takes as long to read.
    constexpr float least = 5, most = 11, lettersASecond = 9;
    if (!text.empty()) mesTimer = std::clamp(2 + float(text.size()) / lettersASecond, least, most);
}

void Character::playSound(std::string_view clip, float vol) {
    if (audioSource && distCamera < 20) audioSource->playOnce(clip, vol);
}

void Character::playSoundLoop(std::string_view clip) {
    if (!audioSource) return;
    audioSource->setLoop(true);
    audioSource->setClip(clip);
    audioSource->play();
}

void Character::stopSound() {
    if (audioSource) audioSource->stop();
}
