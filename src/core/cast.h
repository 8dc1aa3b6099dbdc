// All people by slot. A slot is never given to another person.
#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/component.h"

class Character;

/// Slots of people who are unique and exist from the first day.
namespace slot {
constexpr int helper = 5;    ///< a student who works at the burger shop in the evening
constexpr int pianist = 43;  ///< the student who plays the piano and speaks at the graduation
constexpr int principal = 55;
constexpr int townClerk = 58;  ///< the clerk in the town's shop
constexpr int gangLeader = 63;
constexpr int burgerClerk = 66;
constexpr int clothesClerk = 68;  ///< the clerk in the clothes shop
}  // namespace slot

struct Cast {
    static inline std::vector<ObjectRef> ch;         ///< the people's root objects; empty where a person was removed
    static inline std::vector<Ref<Character>> chcc;  ///< the people by slot
    static constexpr int playerNo = 2;
    /// Students come first, class by class, followed by the class teachers.
    static inline int classMax = 6, classStudentMax = 8;
    static inline int TeacherStartNo = 48;
    int chIndex = 0;  ///< the next free slot

    // Slots of people who serve others, and of some who are unique; -1 if there is none.
    static inline int shopperNo = -1;   ///< the clerk in the school shop
    static inline int shopperNo2 = -1;  ///< the clerk in the town's shop
    static inline int shopperNo3 = -1;  ///< the clerk at the stands
    static inline int nurseNo = -1;
    int captainSakura = -1;    ///< the officers' captain
    int reimuNo = -1;          ///< the shrine girl who sells the lottery
    std::vector<int> leaders;  ///< club captains by club, starting with 1
    int JasonCount = 0;        ///< number of masked killers that have come so far

    /// Current numbers for the status line: zombies, students, staff, officers, masked killers, vampires.
    static inline int zomCount = 0, stuCount = 0, teaCount = 0, polCount = 0, oniCount = 0, vampCount = 0;
    /// People killed by the player since a witness last saw it.
    static inline int humanKillerCount = 0;
    static inline int teacherKillCount = 0;  ///< number of killed staff; not used yet
    Ref<Character> cc;                       ///< the player, as used by the buttons of the panels

    // Names and looks of new people.
    /// Given and family names, in Japanese and in the second form.
    static inline std::vector<std::string> lnames, lnamesE, fnames, fnamesE;
    std::unordered_map<std::string, bool> hensu;  ///< names that are already taken
    /// For the first people, by slot: two numbers each for the name, two for hair and eyes, and three for mirrored
    /// hair, glasses and club.
    std::vector<int> nameNo, hairEyeColor, revMeganeClubNo, hairNo;
    std::vector<float> sincho;  ///< their heights; 1 is usual
};
