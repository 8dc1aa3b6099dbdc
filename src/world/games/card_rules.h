// The rules of the climbing game that is played with cards on the floor: four hands, one pile, and whoever has no card
// left first wins. Nothing here is seen; the table shows it.
#pragma once
#include <array>
#include <string>
#include <vector>

namespace cards {
constexpr int seats = 4, deck = 52;
/// Cards by number: four suits of each rank, from the aces on.
constexpr int rank(int card) { return card / 4 + 1; }
constexpr int suit(int card) { return card % 4; }
/// What a card is worth: threes are the weakest (2), then up to kings (12), aces (13) and twos (14).
constexpr int power(int card) { return card / 4 + (card < 8 ? 13 : 0); }
/// "Spa1+Hea1"
std::string names(const std::vector<int>& group);

/// One deal, from thirteen cards in each hand to the last who holds any.
class Round {
public:
    std::array<std::vector<int>, seats> hands;  ///< the weakest first
    std::vector<int> pile;                      ///< what was played last; empty for whoever leads
    int turn = 0;
    std::vector<int> places;  ///< seats, in the order in which they ran out of cards

    Round() = default;
    /// `order` is the shuffled deck; cards are dealt one by one.
    Round(const std::array<int, deck>& order, int first);

    bool leads() const { return pile.empty(); }
    bool over() const;
    /// Holds cards and is still at the table.
    bool plays(int seat) const { return !gone_[size_t(seat)] && !hands[size_t(seat)].empty(); }
    /// Cards of one power, as many as lie there and stronger.
    bool allows(const std::vector<int>& group) const;
    /// The seat whose turn it is plays these cards of its hand. False, and nothing happens, when it may not.
    bool play(const std::vector<int>& group);
    /// Whoever leads can't pass.
    bool pass();
    /// Somebody can play no longer: dead, bitten, or called away.
    void leave(int seat);
    /// What is selected after the seat at turn has touched this card of its hand: while it leads, one card more or
    /// less; else the group that would be an answer, or nothing.
    std::vector<int> touched(const std::vector<int>& selected, int card) const;
    /// What a player without a plan would play; empty to pass. `mood`, 0 to 1, is drawn for each choice.
    std::vector<int> choice(float mood) const;

private:
    /// A trick ends when at most one is left who could still answer: that one leads, or the next who plays at all.
    void next(bool moves);
    std::vector<int> weakest(size_t count, float mood) const;

    std::array<bool, seats> gone_{}, passed_{};
};
}  // namespace cards
