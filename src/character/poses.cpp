#include "character/poses.h"

#include "character/everybody.h"
#include "combat/bodies.h"
#include "combat/guns.h"
#include "core/main_manager.h"
#include "costume/hair.h"
#include "costume/occasions.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "items/holding.h"
#include "social/together.h"
#include "world/games/crane.h"

namespace {
struct PoseRow {
    const char* movement;  ///< plays as long as the pose lasts
    const char* clip;      ///< played if the pose has no movement of its own; sets `isPoseDanceAnime`
    bool Character::* flag;
};
constexpr PoseRow rows[] = {
    {nullptr, nullptr, nullptr},                // stand
    {"Crouch", nullptr, &Character::isCrouch},  // crouch
    {"SitDown", nullptr, &Character::isSitdown},
    {"SitDown2", nullptr, &Character::isSitdown},
    {"typing", nullptr, &Character::isSitdown},
    {nullptr, "Seiza", &Character::isSitdown},
    {nullptr, "Seiza", &Character::isPoseDanceAnime},
    {nullptr, "Sleep2", &Character::isPoseDanceAnime},
    {"Sleep", nullptr, &Character::isSleep},
    {"Bath", nullptr, &Character::isBath},
    {nullptr, "bathSitDown", &Character::isPoseDanceAnime},
    {"SitDown3", nullptr, &Character::isSitdown},
    {"Bath", nullptr, &Character::isPoseDanceAnime},
    {"APPREHENDED", nullptr, &Character::isCrouch},
};

/// Guards whose pose is still theirs to end.
std::vector<std::pair<const Posing*, const Character*>> held;

/// Changes the player back into the day's clothes after a bath. At the hot spring and the pool they keep their
/// swimwear.
void dressAfterBath(Character& player) {
    if (!player.main || isInBaths(player) || player.inPool) return;
    dressAnew(player);
}

/// True for hats and masks. They aren't laid aside here: hats come off with the clothes, and masks stay on.
bool isWorn(const ObjectRef& thing) { return !isPlush(thing) && placeOnBody(thing->name().text()).bone == Bone::head; }

void layAside(const Character& who, Pose pose) {
    const auto keep = [&](const ObjectRef& thing, bool keeps) {
        if (thing && thing->isBelow(who.object()) && thing->isOn() != keeps) thing->setOn(keeps);
    };
    const bool rests = who.isBath || who.isSleep || pose == Pose::soak, isChanged = wearsForBathOrBed(who);
    const bool swims = isChanged && (who.inPool || isInBaths(who));
    const bool isInWay = pose == Pose::lie && (takesBothHands(who.holdItem) || gunNamed(who.holdItem));
    keep(who.holdItem, !rests && !swims && !isInWay);
    if (who.holdItem2 && !isWorn(who.holdItem2)) keep(who.holdItem2, !rests && !isChanged);
}
}  // namespace

void layAside(const Character& who) { layAside(who, restOf(who)); }

void endMovements(Animator& anim) {
    for (const char* lasting : {"SitDown", "SitDown2", "SitDown3", "typing", "Sleep", "Bath", "Piano", "Guitar", "Cook",
                                "Water", "HairCut", "BlackBoard", "Sanity", "APPREHENDED"})
        anim.set(lasting, false);
}

void takePose(Character& who, Pose pose) {
    if (pose > Pose::crouch && (hasBurden(who) || who.isStraddle >= 0)) letGo(who);
    std::erase_if(held, [&](const auto& one) { return one.second == &who; });
    const PoseRow& row = rows[size_t(pose)];
    const bool danced = who.isPoseDanceAnime, bathed = who.isBath;
    if (who.isBath && pose != Pose::bathe && isPlayer(who)) dressAfterBath(who);
    who.sitType = 0;
    who.isCrouch = who.isCrouch && who.zomFlag;  // zombies keep crawling
    who.isSitdown = who.isSleep = who.isBath = false;
    who.isPoseDanceAnime = row.clip;
    who.stickWaits = pose != Pose::stand && pose != Pose::crouch;
    if (row.flag) who.*row.flag = true;
    layAside(who, pose);
    if (who.isBath != bathed) fitHairToHat(who);
    if (!who.anim) return;
    endMovements(*who.anim);
    for (const char* gait : {"Crouch", "Swim", "FlyMove"}) who.anim->set(gait, false);
    if (row.movement) who.anim->set(row.movement, true);
    if (row.clip) who.anim->fadeTo(row.clip);
    if (danced && !row.clip) who.anim->fadeTo("idle");
    if (danced || row.clip) who.anim->rootMotion = false;
}

void takePose(Character& who, std::string_view movement, bool travels) {
    takePose(who, Pose::stand);
    who.isPoseDanceAnime = true;
    if (!who.anim) return;
    who.anim->fadeTo(movement);
    who.anim->rootMotion = travels;
}

void crouch(Character& who, bool on) {
    who.isCrouch = on;
    if (!on) who.sitType = 0;
    if (who.anim) who.anim->set(who.zomFlag ? "ZomCrawl" : "Crouch", on);
}

void riseToWalk(Character& who) {
    who.sitType = 0;
    if (isOffFeet(who) || who.isPoseDanceAnime) who.standUp();
}

Posing::Posing(Character& who, std::string_view movement) : who_(who) {
    if (isOffFeet(who)) return;
    takePose(who, movement);
    held.emplace_back(this, &who);
}
Posing::~Posing() {
    const bool goesOn = std::erase_if(held, [&](const auto& one) { return one.first == this; }) > 0;
    if (goesOn && who_ && isUp(*who_)) takePose(*who_, Pose::stand);
}

Pose restOf(const Character& who) {
    const auto lasts = [&](const PoseRow& row) {
        return who.*row.flag && (row.movement ? who.anim->value(row.movement) > 0 : who.anim->playing(row.clip));
    };
    for (Pose pose = Pose::sit; who.anim && pose < Pose::bow; pose = Pose(int(pose) + 1))
        if (lasts(rows[size_t(pose)])) return pose;
    return who.isSitdown ? Pose::sit : Pose::stand;  // also with an instrument
}

bool isOffFeet(const Character& who) { return who.isSleep || who.isBath || restOf(who) != Pose::stand; }

void showGesture(Character& who, const char* movement) {
    if (who.anim && !isOffFeet(who)) who.anim->trigger(movement);
}

bool getsUp(const Character& who) {
    return std::any_of(std::begin(rows), std::end(rows), [&](const PoseRow& row) {
        return row.movement && row.flag == &Character::isSitdown && who.isAnime(row.movement) &&
               who.anim->value(row.movement) == 0;
    });
}

bool isAsleep(const Character& who) { return who.sleep || who.isSleep; }

bool dances(const Character& who) {
    constexpr const char* dances[] = {"Dance", "Dance2", "Dance3", "Dance4", "Dance5", "Dance6", "Dance12"};
    return who.isPoseDanceAnime &&
           std::any_of(std::begin(dances), std::end(dances), [&](const char* one) { return who.isAnime(one); });
}
