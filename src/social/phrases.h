// What people say in praise and in anger, and other lists of words. Filled from assets/texts when the game starts.
#pragma once
#include <string>
#include <vector>

struct Phrases {
    static inline std::vector<std::string> foods;  ///< Object names of foods and drinks
    /// Replies to a praise or an insult
    static inline std::vector<std::string> good, bad, b_good, b_bad, goodE, badE;
    /// Praises and insults that the player says through the talk window
    static inline std::vector<std::string> good2, bad2, b_good2, b_bad2, good2E, bad2E;
    static inline std::vector<std::string> teach, teachJ;         ///< Lecture lines of a class teacher
    static inline std::vector<std::string> clubNameJ, clubNameE;  ///< Club names indexed by ClubCode 0..10
    static inline std::vector<std::string> toyName;               ///< Capsule toys
};
