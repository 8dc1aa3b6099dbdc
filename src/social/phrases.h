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
    /// Lecture lines of a class teacher
    static inline std::vector<std::string> teach{"E=mc^2",
                                                 "F=ma",
                                                 "f'=3x^2+x",
                                                 "Nutrition is \nabsorbed \nin the\n small intestine",
                                                 "Antibiotics are \nnot valid\n for virus",
                                                 "Edison was born\n on 1847 "},
        teachJ{"E=mc^2",
               "F=ma",
               "f'=3x^2+x",
               "栄養は小腸で\n吸収される",
               "抗生物質は\nウイルスには\n効かない",
               "エジソンは\n1847年に\n生まれた"};
    /// Club names indexed by ClubCode 0..10
    static inline std::vector<std::string> clubNameJ{"",     "テニス", "水泳", "ゲーム",   "空手", "バスケ",
                                                     "園芸", "音楽",   "調理", "サッカー", "茶道"},
        clubNameE{"",          "tennis", "swimming", "game",   "karate", "basket",
                  "gardening", "music",  "cooking",  "soccer", "sadoh"};
    static inline std::vector<std::string> toyName;  ///< Capsule toys
};
