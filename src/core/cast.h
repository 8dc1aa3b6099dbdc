// Everybody, by slot. Slots are never used again.
#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/component.h"

class Character;

struct Cast {
    /// Root scene object of every person by cast slot; none where somebody was removed
    static inline std::vector<ObjectRef> ch;
    static inline std::vector<Ref<Character>> chcc;  ///< The Character of every person by cast slot, parallel to ch
    static inline int classMax = 6;                  ///< Number of classes
    static inline int classStudentMax = 8;           ///< Students per class; class of a student slot = slot / 8 + 1
    static inline int TeacherStartNo = 48;  ///< First class-teacher slot (slots 48-53 are the six class teachers)
    /// Head counts shown in the status line, recounted by each status refresh: zombies, students (delinquents
    /// included), staff (kinds 1-5), armed officers (kind 45), masked killers, vampires; other townspeople are not
    /// counted
    static inline int zomCount = 0, stuCount = 0, teaCount = 0, polCount = 0, oniCount = 0, vampCount = 0;
    /// Slot of the school-store clerk (kind 2); -1 none. Set, like the three below, by Main::setCharaStatus.
    static inline int shopperNo = -1;
    /// Slot 58 (kind 41), the townsperson who keeps the town shop; buying bullets there needs this person alive and
    /// human
    static inline int shopperNo2 = -1;
    /// Slot of the stand-store clerk (kind 42); stand-store outings need this person alive
    static inline int shopperNo3 = -1;
    static inline int nurseNo = -1;  ///< Slot of the nurse (kind 4)
    /// People the player has killed since a witness last saw a murder (reset to 0 when a witness sees the culprit);
    /// shown as "assassinations:" in the information panel; missions 12, 13 and 14 complete when it exceeds 0, 4
    /// and 29
    static inline int humanKillerCount = 0;
    /// Number of staff members (kinds 1-5) the player has killed (counted by the hit code)
    static inline int teacherKillCount = 0;
    /// Number of people spawned so far = the next free cast slot; the newest person is chIndex - 1
    int chIndex = 0;
    static constexpr int playerNo = 2;  ///< Cast slot of the player
    /// The player's character, refreshed at every button click and read by the button handlers and Main::isAnime
    Ref<Character> cc;
    /// The names already handed out by Main::spawn, so every given and family name is used once
    std::unordered_map<std::string, bool> hensu;
    std::vector<int> leaders;  ///< Slot of the leader (captain) of each club by club code 1-9
    /// Slot of the armed officers' captain: the last officer set up by Main::setCharaStatus; the capture routine
    /// treats the captain apart when more than one officer is configured
    int captainSakura = -1;
    int reimuNo = -1;    ///< Slot of the shrine girl who sells the lottery (set by Main::spawn)
    int JasonCount = 0;  ///< Masked killers made so far; at most 5
    /// Given names (Japanese, second form) and family names (Japanese, second form)
    static inline std::vector<std::string> lnames, lnamesE, fnames, fnamesE;
    std::vector<int> nameNo, hairEyeColor, revMeganeClubNo, hairNo;  ///< The fixed roster tables of the game start
    std::vector<float> sincho;
};
