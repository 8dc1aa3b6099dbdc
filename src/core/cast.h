// Everybody, by slot. Slots are never used again.
#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/component.h"

class Character;

/// Slots of those who are one of a kind from the first day on.
namespace slot {
constexpr int helper = 5;    ///< a pupil who works at the burger shop in the evening
constexpr int pianist = 43;  ///< a pupil who plays and speaks at the graduation
constexpr int principal = 55;
constexpr int townClerk = 58;  ///< at the store in the town
constexpr int gangLeader = 63;
constexpr int burgerClerk = 66;
constexpr int clothesClerk = 68;  ///< at the clothes shop
}  // namespace slot

struct Cast {
    static inline std::vector<ObjectRef> ch;         ///< none where somebody was removed
    static inline std::vector<Ref<Character>> chcc;  ///< the people themselves, by slot
    static constexpr int playerNo = 2;
    /// Pupils come first, class by class, and then the class teachers.
    static inline int classMax = 6, classStudentMax = 8;
    static inline int TeacherStartNo = 48;
    int chIndex = 0;  ///< the next free slot

    // Slots of those who serve others, and of some who are alone of their kind; -1 none.
    static inline int shopperNo = -1;   ///< at the school store
    static inline int shopperNo2 = -1;  ///< at the store in the town
    static inline int shopperNo3 = -1;  ///< at the stands
    static inline int nurseNo = -1;
    int captainSakura = -1;    ///< of the armed officers
    int reimuNo = -1;          ///< the shrine girl who sells the lottery
    std::vector<int> leaders;  ///< captains by club, from 1 on
    int JasonCount = 0;        ///< masked killers that came so far

    /// How many of a kind there are now, for the status line: zombies, pupils, staff, officers, masked killers,
    /// vampires.
    static inline int zomCount = 0, stuCount = 0, teaCount = 0, polCount = 0, oniCount = 0, vampCount = 0;
    /// People whom the player has killed since a witness last saw it.
    static inline int humanKillerCount = 0;
    static inline int teacherKillCount = 0;  ///< staff who were killed
    Ref<Character> cc;                       ///< the player, for the buttons of the panels

    // How newcomers are called and look.
    /// Given and family names, in Japanese and in the second form.
    static inline std::vector<std::string> lnames, lnamesE, fnames, fnamesE;
    std::unordered_map<std::string, bool> hensu;  ///< names that somebody bears already
    /// The first cast by slot: two numbers a person for the name, two for hair and eyes, three for mirrored hair,
    /// glasses and club.
    std::vector<int> nameNo, hairEyeColor, revMeganeClubNo, hairNo;
    std::vector<float> sincho;  ///< their heights; 1 is usual
};
