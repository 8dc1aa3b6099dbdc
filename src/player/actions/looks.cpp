// Changing the player's looks: at their own locker, the dressing place, and the dressing chair.
#include <optional>

#include "character/elbow_room.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/ui/widget.h"
#include "npc/lockers.h"
#include "player/actions/actions.h"
#include "ui/looks_buttons.h"
#include "world/landmarks.h"

namespace {
/// Spins the player while the clothes change.
void changeOutfit(Moment& now) {
    constexpr float spin = 1.4f;
    Character& player = now.player;
    chooseOutfit(now.main, player, 1);
    if (player.anim && !player.isAnime("Roll")) {  // during another spin the player would end up facing elsewhere
        player.anim->rootMotion = true;
        player.anim->trigger("Roll");
    }
    now.main.start(now.main.ChangeElements(spin));
    now.main.envSave();
}

std::optional<OpenClothesLocker> openDoor;

/// Places the player so that the locker's door doesn't open through an arm.
void standBefore(Character& player, const Object& locker) {
    constexpr float before = 0.5f;
    const vec3 here = player.object().position(), place = locker.position() + locker.forward() * before;
    if (lacksRoomAt(player, place) <= 0) player.object().setPosition(nav::walkStraight(here, place));
}

void setLocker(Moment& now, bool open) {
    Character& player = now.player;
    player.lockerWindow = open;  // nothing darkens the view, since colours are chosen
    openDoor.reset();
    if (!open) {
        if (player.anim) player.anim->rootMotion = false;
        return;
    }
    if (!std::exchange(knowsOwnLocker, true)) player.showMessage("");
    standBefore(player, *player.myLocker);
    openDoor.emplace(Character::getLockerDoor(player.no));
    const float inwards = yawOf(-player.myLocker->forward());
    player.object().setRotation(yaw(inwards + 180));  // the camera acts as a mirror
    turnView(player, inwards);
}

void lockerWindow(Moment& now) {
    Character& player = now.player;
    if (!player.lockerWindow) return openDoor.reset();  // however the window was closed
    constexpr float near = 1.5f;
    if (!now.at(player.myLocker, near)) return setLocker(now, false);
    switch (now.offer(wording("(A)キャンセル (B)服装 (X)髪色 \n(Y)瞳色 (R)髪型 (L)メガネ",
                              "(A)Cancel (B)Costume (X)Hair Color\n (Y)Eye Color (R)Hair Style (L)Glasses"))) {
        case 'A':
            player.object().setRotation(yaw(yawOf(-player.myLocker->forward())));
            return setLocker(now, false);
        case 'B':
            return changeOutfit(now);
        case 'X':
            return stepHairColor(now.main, player);
        case 'Y':
            return stepEyeColor(now.main, player);
        case 'R':
            return stepHairStyle(now.main, player, 1);
        case 'L':
            return stepGlasses(now.main, player);
    }
}

void openLocker(Moment& now) {
    if (!now.at(now.player.myLocker) || now.player.isSitdown) return;
    if (now.offer(wording("(A)自分のロッカーを開ける", "(A)Open My Locker"))) setLocker(now, true);
}

void offerOutfit(Moment& now) {
    if (now.at(now.player.dress) && now.offer(wording("(A)着替える", "(A)Change Costume"))) changeOutfit(now);
}

/// Offers another outfit, unless the player faces the bed beside the wardrobe.
void dressingPlace(Moment& now) {
    const ObjectRef& place = now.player.dress;
    if (place && glm::dot(now.player.object().forward(), place->forward()) >= 0.3f) offerOutfit(now);
}

/// Offers the next outfit while the player still spins after a change, whichever way they face.
void anotherOutfit(Moment& now) {
    if (now.player.isAnime("Roll")) offerOutfit(now);
}

void dressingChair(Moment& now) {
    if (!now.player.isSitdown || !now.at(now.main.pointAt(point::dressing))) return;
    switch (now.offer(wording("(A)髪型 (B)髪色", "Hair (A)Style (B)Color"))) {
        case 'A':
            return stepHairStyle(now.main, now.player, 1);
        case 'B':
            return stepHairColor(now.main, now.player);
    }
}

constexpr Action windows[] = {lockerWindow, anotherOutfit}, all[] = {dressingPlace, dressingChair, openLocker};
}  // namespace

const Actions actions::lockerWindow = windows, actions::looks = all;
