// How anybody is hurt, whatever it is by. Blows, shots and blasts differ by a row each.
//     takeHarm(victim, harm::blow, {.by = no, .part = "Head", .at = fist, .along = forward, .push = 13, .damage = 10});
#pragma once
#include <optional>
#include <string_view>

#include "combat/health.h"
#include "engine/base/maths.h"

class Character;

/// The soldier at the heliport is nobody of the cast.
constexpr int soldierNo = -3;

/// One hit, as it arrives.
struct Harm {
    int by = -1;  ///< slot of whoever did it
    std::string_view part = "Spine";
    vec3 at{0}, along{0};
    float push = 0, damage = 0;
};

/// How a kind of harm is taken.
struct HarmKind {
    enum Answer : uint8_t { none, dodge, ofBlows, ofShots };
    float guard = 0.4f;              ///< seconds in which nothing else hurts
    float weight = 1.3f;             ///< times the damage
    float mercy = 1;                 ///< times that again, for everybody but the player
    float lootFrom = 0, lootTo = 0;  ///< share of the money that whoever killed somebody gains
    bool bleeds = true;
    bool byPart = true, undeadByPart = true;  ///< a hit on the head counts for more
    bool isCrime = false;                     ///< the player's; whoever sees it does something about it
    bool isCrimeWhenFatal = false;            ///< ... or only if somebody dies of it
    bool isResented = false;                  ///< the victim thinks less of who did it
    bool isFromAfar = false;  ///< nobody knows whom to thank, and heads come off none but standing zombies
    enum Tally : uint8_t { nobody, staff, everybody };
    Tally counts = everybody;  ///< whose deaths are counted
    enum Spoils : uint8_t { nothing, coins, purse, most };
    Spoils ofUndead = coins;  ///< what a zombie leaves: a few coins for the player, or its money for whoever killed it
    Answer answer = dodge;    ///< what the victim does
    std::optional<DeathBy> cause{};                  ///< what the player reads to have died of, where nobody did it
    bool isPlain() const { return answer == none; }  ///< nothing but the harm: nobody says, feels or thinks anything
};

namespace harm {
inline constexpr HarmKind blow{.lootFrom = 0.05f,
                               .lootTo = 0.1f,
                               .undeadByPart = false,
                               .isCrime = true,
                               .isResented = true,
                               .ofUndead = HarmKind::purse,
                               .answer = HarmKind::ofBlows};
inline constexpr HarmKind claw{// nobody knows who is behind the mask
                               .lootFrom = 0.05f,
                               .lootTo = 0.1f,
                               .undeadByPart = false,
                               .answer = HarmKind::ofBlows};
inline constexpr HarmKind bite{.guard = 0, .answer = HarmKind::none};  // only hurts; what it does comes later
inline constexpr HarmKind toy{.bleeds = false, .byPart = false, .undeadByPart = false, .isCrimeWhenFatal = true};
inline constexpr HarmKind farShot{.isFromAfar = true};
inline constexpr HarmKind shot{.guard = 0.5f,
                               .mercy = 1 / 3.f,
                               .lootFrom = 0.1f,
                               .lootTo = 0.1f,
                               .isResented = true,
                               .isFromAfar = true,
                               .counts = HarmKind::nobody,
                               .ofUndead = HarmKind::most,
                               .answer = HarmKind::ofShots};
inline constexpr HarmKind blast{.guard = 0.2f,
                                .weight = 1,
                                .bleeds = false,
                                .byPart = false,
                                .undeadByPart = false,
                                .counts = HarmKind::staff,
                                .answer = HarmKind::none,
                                .cause = DeathBy::blast};
inline constexpr HarmKind fire{.guard = 0.2f,
                               .weight = 1,
                               .bleeds = false,
                               .byPart = false,
                               .undeadByPart = false,
                               .isCrime = true,
                               .answer = HarmKind::none,
                               .cause = DeathBy::fire};
}  // namespace harm

void takeHarm(Character& who, const HarmKind& kind, Harm harm);
/// Dead, or as limp as that: a blow only pushes it about.
bool isLimp(const Character& who);
/// What is aimed at, or hit, when no other part is meant.
vec3 chestOf(const Character& who);
