/*
 * Tests the rules of the card game on Round alone, without a scene. `of` turns the powers in the
 * tables into real cards and `powers` turns chosen cards back, so the expectations don't depend on
 * suits. The cases cover what a computer player chooses and what a touch selects, and then play
 * thousands of whole games, in which each seat's choice is passed on to play() or pass().
 */
#include <doctest/doctest.h>

#include <numeric>
#include <random>

#include "world/games/card_rules.h"

using cards::Round;

namespace {
/// Cards of these powers, of any suit.
std::vector<int> of(const std::vector<int>& powers) {
    // A card already found is skipped, so {6, 6} gives two different cards. A power with no card
    // left adds nothing, which makes the result shorter.
    std::vector<int> found;
    for (int power : powers)
        for (int card = 0; card < cards::deck; card++)
            if (cards::power(card) == power && std::count(found.begin(), found.end(), card) == 0) {
                found.push_back(card);
                break;
            }
    return found;
}
std::vector<int> powers(const std::vector<int>& group) {
    std::vector<int> found;
    for (int card : group) found.push_back(cards::power(card));
    return found;
}
}  // namespace

TEST_CASE("computer players at cards play low and save strong cards") {
    struct {
        const char* what;
        std::vector<int> hand, pile;
        // How many cards the next player holds; 1 means that somebody is nearly out.
        size_t others;
        std::vector<int> plays;
    } const cases[] = {{"leads the pair", {3, 6, 6, 8}, {}, 5, {6, 6}},
                       {"keeps pairs of the middle", {5, 5, 5, 12}, {3}, 5, {5}},
                       {"leads all three of a kind", {5, 5, 5, 12}, {}, 5, {5, 5, 5}},
                       {"no aces in a group", {2, 13, 13}, {12, 12}, 5, {}},
                       {"but when somebody is nearly out", {2, 13, 13}, {12, 12}, 1, {13, 13}},
                       {"no two out of a large hand", {2, 2, 3, 3, 4, 4, 6, 8, 10, 14}, {13}, 5, {}},
                       {"out of a small one", {2, 2, 3, 14}, {13}, 5, {14}},
                       {"jacks in pairs only at the end", {3, 4, 10, 10}, {9, 9}, 5, {}},
                       {"at the end", {4, 10, 10}, {9, 9}, 5, {10, 10}}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        Round round;
        round.hands = {of(c.hand), std::vector<int>(c.others, 8), std::vector<int>(5, 9), std::vector<int>(5, 10)};
        round.pile = of(c.pile);
        // A fixed number stands in for the random one that the whole games pass, so each choice
        // can be repeated.
        CHECK(powers(round.choice(0.9f)) == c.plays);
    }
}

TEST_CASE("touching a card selects it only if it may be played") {
    Round round;
    round.hands = {of({3, 6, 6, 8}), of({2, 2}), of({2, 2}), of({2, 2})};
    const std::vector<int> hand = round.hands[0];
    // With nothing on the pile, cards of one rank gather touch by touch, and touching a chosen one
    // again takes it out.
    std::vector<int> chosen = round.touched({}, hand[1]);
    CHECK(round.touched(chosen, hand[0]) == chosen);  // a card of another rank isn't added
    chosen = round.touched(chosen, hand[2]);
    CHECK(chosen.size() == 2);
    CHECK(round.touched(chosen, hand[2]).size() == 1);

    // Against a pair, a single touch selects both sixes, and touching one again drops the
    // selection.
    round.pile = of({4, 4});
    CHECK(powers(round.touched({}, hand[2])) == std::vector{6, 6});
    chosen = round.touched({}, hand[1]);
    CHECK(round.touched(chosen, hand[2]) == chosen);  // cards are chosen one by one
    CHECK(round.touched(chosen, hand[1]).empty());
    CHECK(round.touched({}, hand[3]).empty());  // there is no second card of that rank
    round.pile = of({4});
    // Against a single card, a touch on another card replaces the choice instead of adding to it.
    CHECK(round.touched({hand[1]}, hand[3]) == std::vector{hand[3]});
    // A three doesn't beat the four, and two cards don't go on one. Both refusals must leave the
    // turn with this seat, or the play of the eight below would fail.
    CHECK(!round.play({hand[0]}));
    CHECK(!round.play({hand[1], hand[2]}));
    CHECK(round.play({hand[3]}));
    CHECK(round.turn == 1);
}

TEST_CASE("every card game ends, and all seats win equally often") {
    // The fixed seed deals the same games on each run with the same standard library.
    std::mt19937 chance(7);
    std::uniform_real_distribution<float> any;
    std::array<int, cards::deck> deck;
    std::iota(deck.begin(), deck.end(), 0);
    std::array<int, cards::seats> wins{};
    int whole = 0;
    for (int game = 0; game < 10'000; game++) {
        std::shuffle(deck.begin(), deck.end(), chance);
        Round round(deck, int(chance() % cards::seats));
        const bool disturbed = game % 3 == 0;
        // A game that ends before turn `leavesAt` runs undisturbed, but still isn't counted among
        // the whole ones.
        const int leavesAt = int(chance() % 60), who = int(chance() % cards::seats);
        int turns = 0;
        for (; !round.over() && turns < 500; turns++) {
            if (disturbed && turns == leavesAt) {
                round.leave(who);
                continue;
            }
            // After somebody leaves, the turn must have moved on to a seat that is still playing.
            REQUIRE(round.plays(round.turn));
            const std::vector<int> group = round.choice(any(chance));
            // An empty choice means a pass. It has to be accepted, so a player who may not pass
            // must never choose nothing.
            REQUIRE((group.empty() ? round.pass() : round.play(group)));
        }
        REQUIRE(round.over());
        if (disturbed) continue;
        whole++;
        // Three places decide the game; the last seat follows from them.
        REQUIRE(round.places.size() == 3);
        wins[size_t(round.places[0])]++;
    }
    // Two thirds of the games count, 6666 of them. Chance alone spreads each share by about 0.005,
    // so 0.02 is nearly four times that.
    for (int won : wins) CHECK(std::abs(float(won) / float(whole) - 0.25f) < 0.02f);
}
