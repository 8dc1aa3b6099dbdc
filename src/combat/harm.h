// All ways to hurt a person. Blows, shots and explosions differ only by a row each.
//     takeHarm(victim, harm::blow, {.by = no, .part = "Head", .at = fist, .along = forward, .push = 13, .damage = 10});
#pragma once
#include <optional>
#include <string_view>

#include "combat/health.h"
#include "engine/base/maths.h"

class Character;

/// The soldier at the heliport isn't a Character, and so has no slot.
constexpr int soldierNo = -3;

/// A single hit.
struct Harm {
    int by = -1;  ///< slot of the attacker
    std::string_view part = "Spine";
    vec3 at{0}, along{0};
    float push = 0, damage = 0;
};

/// The rules for a kind of harm.
struct HarmKind {
    enum Answer : uint8_t { none, dodge, ofBlows, ofShots };
    float guard = 0.4f;              ///< seconds after the hit in which nothing else hurts
    float weight = 1.3f;             ///< multiplies the damage
    float mercy = 1;                 ///< multiplies the damage again, unless the player is hit
    float lootFrom = 0, lootTo = 0;  ///< the share of a dead victim's money that the killer gets, between these
    bool bleeds = true;
    bool byPart = true, undeadByPart = true;  ///< hits on head and trunk hurt more
    bool isCrime = false;                     ///< if the player does it, witnesses react
    bool isCrimeWhenFatal = false;            ///< like `isCrime`, but only if somebody dies of it
    bool isResented = false;                  ///< lowers the victim's rating of the attacker
    bool isFromAfar = false;                  ///< nobody knows who fired, and only standing zombies can lose their head
    enum Tally : uint8_t { nobody, staff, everybody };
    Tally counts = everybody;  ///< which human deaths are counted
    enum Spoils : uint8_t { nothing, coins, purse, most };
    /// What a dead zombie leaves. `coins`: a few on the ground, for the player; `purse`: more of them, and a share for
    /// the attacker; `most`: nearly all its money for the attacker.
    Spoils ofUndead = coins;
    Answer answer = dodge;                           ///< how the victim reacts
    std::optional<DeathBy> cause{};                  ///< the cause of death the player reads if nobody is to blame
    bool isPlain() const { return answer == none; }  ///< only hurts: nobody reacts or remembers anything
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
inline constexpr HarmKind bite{.guard = 0, .answer = HarmKind::none};  // only hurts; turning into a zombie comes later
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
                                .isFromAfar = true,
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
/// True for people who are dead or limp: blows only push them.
bool isLimp(const Character& who);
/// The point to aim at unless another part is meant.
vec3 chestOf(const Character& who);
