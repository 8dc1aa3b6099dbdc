// How tall and how heavy people are, giants included; and how they dance.
#include "costume/size.h"

#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/tailor.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "player/stance.h"
#include "social/closeness.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"

float sizeOf(const Character& who) { return who.height * who.titan; }

float centimetresOf(const Character& who) {
    constexpr float boy = 170, girl = 158, inParts = 0.9f;
    return sizeOf(who) * (who.sex ? boy : girl) * (wearsParts(who.model) ? inParts : 1);
}

namespace {
/// How many times as tall the taller one is.
float timesAsTall(const Character& one, const Character& other) {
    const float a = centimetresOf(one), b = centimetresOf(other);
    return std::max(a, b) / std::max(1.f, std::min(a, b));
}
}  // namespace

bool isOfUsualSize(const Character& who) { return who.titan == 1; }

bool isLarger(const Character& one, const Character& other, float times) {
    return centimetresOf(one) >= times * centimetresOf(other);
}

bool areOfOneSize(const Character& one, const Character& other) {
    return !isLarger(one, other) && !isLarger(other, one);
}

float spaceBetween(const Character& one, const Character& other) {
    constexpr float beforeHips = 1.5f, alike = 1.2f, faceAtHips = 1.5f;
    const float share = glm::smoothstep(alike, faceAtHips, timesAsTall(one, other));
    return std::max({1.f, sizeOf(one), sizeOf(other)}) * glm::mix(1.f, beforeHips, share);
}

float Main::GetSincho(int no) {
    Ref<Character> who = person(no);
    return who ? centimetresOf(*who) : 0;
}

float Main::GetTaijyu(int no) {
    Ref<Character> who = person(no);
    if (!who) return 0;
    float kilograms = who->sex ? (who->height - 1) * 60 + 62 : who->height * 53;
    if (!who->sex && wearsParts(who->model)) kilograms *= 0.9f;
    return kilograms * who->titan;
}

namespace {
/// Is this person under the roof of a car, or on a swing? No giant fits there.
bool isInNarrowSeat(const Character& who) {
    const bool swings = isPlayer(who) && (who.main->onSwing || who.main->onSwing2);
    return swings || (who.isBus && isPublicCar(who.busName));
}

/// Separates a person whose size changes from the people they carry, drag or are carried by, and from a vehicle they
/// don't fit any more.
void partFromOthers(Character& who) {
    if (who.isStraddle >= 0 || dragsSomebody(who)) letGo(who);
    if (bearerOf(who)) setFree(who);
    const Ref<Character> driver = who.isMobile ? Ref<Character>(&who) : person(who.ridesWith);
    const bool isOnVehicle = driver && driver->isMobile;
    if (isOnVehicle ? !fitsOn(who, driver->mobileNo) : who.isSki || (who.titan > 1 && isInNarrowSeat(who))) getOff(who);
}

/// Gives a body its new size. A limp body has to stand for that, since its bones are where physics has put them. When
/// this object is destroyed, the body falls again where it lay, within the same frame.
class Resized {
public:
    explicit Resized(Character& who) : who_(who) {
        if (who.object().localSize().x == sizeOf(who)) return;
        partFromOthers(who);
        isLimp_ = !who.isNoRagDoll;
        if (isLimp_) who.restoreRagDoll(true);
        who.object().setLocalSize(vec3(sizeOf(who)));
        // Shelves don't change their height: small people stretch, and reach what others reach.
        if (const ObjectRef reach = who.object().childNamed("reach")) reach->setLocalSize(vec3(1 / who.height));
    }
    ~Resized() {
        if (isLimp_) who_.restoreRagDoll(false);
    }
    Resized(const Resized&) = delete;

private:
    Character& who_;
    bool isLimp_ = false;
};
}  // namespace

void Main::setSincho(int no) {
    Ref<Character> who = person(no);
    if (!who || !who->playerHead) return;
    const Resized body(*who);
    // Small people have larger heads in proportion, and tall people smaller ones.
    if (!isPlayer(*who) && !who->sex && !takesOutfits(who->model)) return;
    float centimetres = GetSincho(no) / who->titan;
    float nearest = std::clamp(centimetres, 147.f, 170.f);
    const float head = isGrownUp(*who) ? headOfGrownUps : 1;
    who->playerHead->setLocalSize(vec3((2 - centimetres / nearest) * head));
}

void Main::setTitan(int no2, float size) {
    Ref<Character> who = person(no2);
    if (!who) return;
    who->titan = size;
    const Resized body(*who);
    if (Ref<Character> carried = person(who->isDakko)) carried->titan = size;
    if (!isPlayer(*who)) return;
    fitController(*who);
    if (size < 1 && who->isBath) getUp(*who);  // a tiny player would sit on the bottom of the tub
    const vec3 here = who->object().position();
    if (const vec3 outside = size > 1 ? placeForGiant(*who, here) : here; outside != here) warp(who, outside);
}

void Main::setTitan(int no2) {
    Ref<Character> who = person(no2);
    if (!who || who->titan > 7) return;
    constexpr std::pair<float, float> steps[] = {{2, 3}, {3, 4}, {7, 7}};
    if (who->titan < 1) return setTitan(no2, 1);
    if (who->titan == 1) return setTitan(no2, 2);
    for (auto [upTo, next] : steps)
        if (who->titan <= upTo) return setTitan(no2, next);
}

float Main::titanSpeed(int no2) const {
    Ref<Character> who = person(no2);
    float size = who ? who->titan : 1;
    if (size <= 0.3f) return 0.5f;
    constexpr std::pair<float, float> speeds[] = {{7, 4}, {4, 3}, {3, 2}, {2, 1.5f}};
    for (auto [from, speed] : speeds)
        if (size >= from) return speed;
    return size > 1 ? 1.2f : 1;
}

/// Is there room for a dance that moves to the left and back? People who sit or lie there can't step aside.
static bool hasRoomOnTheLeft(const Character& who) {
    constexpr float travels = 0.55f, knees = 0.7f, free = 0.1f;
    const vec3 here = who.object().position(), there = here - who.object().right() * travels;
    if (flatDistance(nav::walkStraight(here, there), there) > free) return false;
    return std::ranges::none_of(Main::chcc, [&](const Ref<Character>& one) {
        return one && one != &who && isOffFeet(*one) && glm::distance(one->object().position(), there) < knees;
    });
}

void Main::dance(int no2) {
    Ref<Character> who = person(no2);
    if (!who || !who->anim) return;
    if (randomInt(0, 9999) <= 6000) who->smileSakura();
    constexpr const char* dances[] = {"Dance", "Dance2", "Dance3", "Dance4", "Dance5", "Dance5", "Dance6", "Dance6"};
    std::string dance = dances[randomInt(0, 7)];
    if (dance == "Dance6" && !hasRoomOnTheLeft(*who)) dance = "Dance5";
    takePose(*who, dance, dance == "Dance6");
}

void Main::poseOrDance(int no2) {
    Ref<Character> who = person(no2);
    if (!who || !who->anim) return;
    constexpr const char* poses[] = {"Peace",  "UsaPeace", "Pose2",  "Pose3",  "Pose4",  "Pose5",   "Pose6", "Dance",
                                     "Dance2", "Dance3",   "Dance4", "Dance5", "Dance6", "Dance12", "Joy"};
    const int pose = randomInt(0, int(std::size(poses)) - 1);
    if (randomInt(0, 9999) <= 6000) who->smileSakura();
    if (hasBurden(*who)) return;                  // no hand is free
    if (isOffFeet(*who) || who->isStraddle >= 0)  // then only the arms move
        return who->anim->trigger(anyOf<const char*>({"Joy", "Greet", "Greet2", "Keirei"}));
    takePose(*who, poses[pose]);
}
