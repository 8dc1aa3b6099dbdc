#include "social/closeness.h"

#include <algorithm>
#include <array>

#include "character/privacy.h"
#include "combat/bodies.h"
#include "costume/occasions.h"
#include "costume/outfits.h"
#include "costume/size.h"
#include "social/company.h"
#include "social/together.h"
#include "ui/texts.h"

namespace {
enum class Age { student, grownUp, none };

Age ageOf(const Character& who) {
    switch (who.type) {
        case student:
        case badGirl:
        case badBoy:
            return Age::student;
        case killer:
        case zombie:
        case zombieGirl:
            return Age::none;
        default:
            return Age::grownUp;
    }
}

/// A condition for two people, and the text the player reads if it isn't met. Without a text nobody can change it.
struct Condition {
    bool (*holds)(const Character& one, const Character& other) = nullptr;
    const char *japanese = "", *second = "";
};

/// A condition that both people have to meet on their own.
template <bool (*holds)(const Character&)>
bool both(const Character& one, const Character& other) {
    return holds(one) && holds(other);
}

/// False for students in a grown-up's clothes or body, and for small ones, who look like children.
bool looksTheirAge(const Character& who) {
    return isGrownUp(who) || (!isDressedAsGrownUp(who) && centimetresOf(who) > 145);
}
bool isUpAndFree(const Character& who) { return isUp(who) && who.sleepTimer <= 0 && !isCaptive(who); }
bool carriesNobody(const Character& who) { return !carriesSomebody(who); }
bool isOutOfBathrooms(const Character& who) { return privacyOf(who) != Privacy::bathroom; }
bool isDry(const Character& who) { return who.waterDepth() == 0; }
bool wearsDayClothes(const Character& who) { return !wearsForBathOrBed(who); }
bool isOutOfClass(const Character& who) { return !who.isSitdown || invitesToSit(who); }
bool isAwayFromBeds(const Character& who) { return !isBesideBed(who); }

/// Otherwise one person's face would be at the other one's chest.
bool areAlike(const Character& one, const Character& other) {
    return !isLarger(one, other, 1.25f) && !isLarger(other, one, 1.25f);
}
bool canLift(const Character& one, const Character& other) { return !isLarger(other, one); }
/// There is only one pose: a larger rider's hips would be at the carrier's neck.
bool hasRoomOnBack(const Character& one, const Character& back) {
    return !isLarger(one, back, 1.14f) && !isLarger(back, one);
}

// `inPublic` also rules out bathrooms and nightclothes. Where these have a condition of their own, the player reads
// more.
// clang-format off
constexpr Condition
    age        {areOfOneAge},
    usualSize  {both<isOfUsualSize>,    "巨人や小人とはできない", "not with giants or tiny people"},
    looks      {both<looksTheirAge>,    "この見た目ではできない", "not with these looks"},
    able       {both<isUpAndFree>},
    freeArms   {both<carriesNobody>,    "だれかを抱えたままではできない", "not with somebody in your arms"},
    noBathroom {both<isOutOfBathrooms>, "トイレ・更衣室・浴室ではできない", "not in restrooms, changing rooms or baths"},
    dry        {both<isDry>,            "水の中ではできない", "not in the water"},
    noLesson   {both<isOutOfClass>,     "授業中はできない", "not during a lesson"},
    freeHand   {both<hasFreeHand>},
    noBed      {both<isAwayFromBeds>},
    alike      {areAlike,               "身長が違いすぎる", "too different in height"},
    canBeHeld  {canLift,                "相手が大きすぎる", "too tall for you"},
    fitsOnBack {hasRoomOnBack,          "身長が違いすぎる", "too different in height"},
    dayClothes {both<wearsDayClothes>,  "水着や寝間着ではできない", "only in day clothes"},
    inPublic   {both<isInPublic>,       "家の中やベッドのそばではできない", "not at home or by a bed"};

struct Row {
    Closeness deed;
    const char *japanese, *second;  ///< none if it happens without a button
    std::array<Condition, 11> needs;
};
// Whether two people like each other enough is checked elsewhere, as in social/talk_window.cpp.
constexpr Row table[] = {
    {Closeness::court, "", "",
        {age, usualSize, looks, able, freeArms, noBathroom}},
    {Closeness::holdHands, "", "",
        {age, usualSize, looks, able, freeArms, noBathroom, noBed, freeHand}},
    {Closeness::confess, "告白", "Confess",
        {age, usualSize, looks, able, freeArms, noBathroom, dry, noLesson}},
    {Closeness::kiss, "キス・ハグ", "Kiss or hug",
        {age, usualSize, looks, able, freeArms, noBathroom, dry, noLesson, alike, dayClothes, inPublic}},
    {Closeness::carry, "抱っこ", "Carry",
        {age, canBeHeld, noBathroom, dayClothes, inPublic}},
    {Closeness::piggyback, "おんぶ", "Piggyback",
        {age, usualSize, fitsOnBack, noBathroom, dayClothes, inPublic}},
    {Closeness::shareSaddle, "二人乗り", "Ride behind",
        {age, noBathroom, dayClothes, inPublic}},
};
// clang-format on

/// Nothing if all conditions are met.
const Condition* firstMissing(const Row& row, const Character& one, const Character& other) {
    for (const Condition& need : row.needs)
        if (need.holds && !need.holds(one, other)) return &need;
    return nullptr;
}
const Row& rowOf(Closeness deed) { return *std::ranges::find(table, deed, &Row::deed); }
}  // namespace

bool may(Closeness deed, const Character& one, const Character& other) {
    return !firstMissing(rowOf(deed), one, other);
}

std::string whyNot(Closeness deed, const Character& one, const Character& other) {
    const Row& row = rowOf(deed);
    const Condition* missing = firstMissing(row, one, other);
    if (!missing || !*missing->second || !*row.second) return "";
    return words(row.japanese, row.second) + ": " + words(missing->japanese, missing->second);
}

bool isGrownUp(const Character& who) { return ageOf(who) == Age::grownUp; }

bool areOfOneAge(const Character& one, const Character& other) {
    return &one != &other && ageOf(one) != Age::none && ageOf(one) == ageOf(other);
}
