/*
 * Sets up three people with known feelings for each other and searches the text of the information
 * panel for the expected lines.
 */
#include <doctest/doctest.h>

#include "character/people.h"
#include "npc/states.h"

TEST_CASE("the information panel shows a person's club, activity and relations") {
    People people;
    Main::loadMultiLang();
    Ref<Character> player = people.add(2, {}), other = people.add(12, {}), rival = people.add(13, {});
    for (const Ref<Character>& who : {player, other, rival}) who->reputation.assign(20, 0);
    other->clubNo = cookingClub;
    other->state = st::library;
    other->HatedMaxNo = 13, other->LovedMaxNo = 2, other->LoveMaxNo = 40;  // 13: no such person
    rival->reputation[12] = -30;
    player->reputation[12] = 25;
    other->reputation[2] = 64;
    auto says = [&](int about, const char* text) {
        // People are shown by their number plus one: player 2 appears as #3, rival 13 as #14.
        // LoveMaxNo 40 belongs to nobody here, which gives "nobody".
        const std::string all = player->information0(about);
        CHECK_MESSAGE(all.find(text) != all.npos, all);
    };
    says(12, "Club: Cooking");
    says(12, "Likes most: nobody");
    says(12, "(#3): 25.0");
    says(12, "(#14): -30.0");
    says(12, "Liking for you: 64.0");
    says(12, "Now: reads in the library");
    says(2, "Zombies defeated: 0");
    // Numbers without a person give an empty text.
    CHECK(player->information0(-1).empty());
    CHECK(player->information0(90).empty());
}
