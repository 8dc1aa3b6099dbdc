// The rules of the card game on the floor: four hands and one pile. The first player without cards wins. Only rules
// here; card_table.h shows the game.
#pragma once
#include <array>
#include <string>
#include <vector>

namespace cards {
constexpr int seats = 4, deck = 52;
/// Cards are numbered by rank, beginning with the four aces.
constexpr int rank(int card) { return card / 4 + 1; }
constexpr int suit(int card) { return card % 4; }
/// Strength of a card: 2 for threes, the weakest, up to 12 for kings, 13 for aces and 14 for twos.
constexpr int power(int card) { return card / 4 + (card < 8 ? 13 : 0); }
/// "Spa1+Hea1"
std::string names(const std::vector<int>& group);

/// One round, from thirteen cards in each hand until only one player holds any.
class Round {
public:
    std::array<std::vector<int>, seats> hands;  ///< sorted, the weakest first
    std::vector<int> pile;                      ///< the last group played; empty if the player at turn leads
    int turn = 0;
    std::vector<int> places;  ///< seats, in the order in which they ran out of cards

    Round() = default;
    /// Deals the shuffled deck `order` card by card. `first` is the seat that begins.
    Round(const std::array<int, deck>& order, int first);

    bool leads() const { return pile.empty(); }
    bool over() const;
    /// True if this seat still has cards and has not left.
    bool plays(int seat) const { return !gone_[size_t(seat)] && !hands[size_t(seat)].empty(); }
    /// True if the player at turn may play this group: equal cards, as many as on the pile, and stronger.
    bool allows(const std::vector<int>& group) const;
    /// Plays cards for the seat at turn. False, with no change, if that isn't allowed.
    bool play(const std::vector<int>& group);
    /// False if the player leads: then they must play.
    bool pass();
    /// Takes out a player who died, was bitten or was called away.
    void leave(int seat);
    /// The new selection after the player at turn has touched a card. While they lead, it adds or removes that card.
    /// Otherwise it selects the group that would beat the pile, or nothing.
    std::vector<int> touched(const std::vector<int>& selected, int card) const;
    /// The group a computer player plays; empty to pass. `mood`, 0 to 1, is random for each choice.
    std::vector<int> choice(float mood) const;

private:
    /// Gives the turn to the next player. The trick ends when at most one player can still answer; that player leads.
    void next(bool moves);
    std::vector<int> weakest(size_t count, float mood) const;

    std::array<bool, seats> gone_{}, passed_{};
};
}  // namespace cards
