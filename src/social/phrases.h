// Sentences for praise, insults and lessons, and other lists of words.
#pragma once
#include <string>
#include <vector>

/// Lists that belong together have the same order: girls' words, boys' words (b_), and the second form (E).
struct Phrases {
    static inline std::vector<std::string> foods;  ///< Object names of foods and drinks, from assets/tables
    /// Replies to a praise or an insult
    static const std::vector<std::string> good, bad, b_good, b_bad, goodE, badE;
    /// Praises and insults
    static const std::vector<std::string> good2, bad2, b_good2, b_bad2, good2E, bad2E;
    static const std::vector<std::string> teach, teachJ;         ///< Lecture lines of a class teacher
    static const std::vector<std::string> clubNameJ, clubNameE;  ///< Club names indexed by ClubCode 0..10
    static const std::vector<std::string> toyName;               ///< Capsule toys: models in GachaToy/
};
