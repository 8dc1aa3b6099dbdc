/*
 * Runs a round of the card game: it checks and plays groups, moves the turn, and picks groups for
 * touches and computer players. play(), pass() and leave() change the round and hand over to
 * next(), which finds the next seat and clears the pile when a trick is over. An empty pile is how
 * the other methods know that the player at turn leads. The hands stay sorted by strength from the
 * deal on, and the search for equal cards depends on that.
 */
#include "world/games/card_rules.h"

#include <algorithm>

#include "ui/texts.h"

std::string cards::names(const std::vector<int>& group) {
    std::string text;
    for (int card : group) {
        // The order must match suit(): cards 0 and 3 give "Spa1+Hea1".
        const std::string_view suits[] = {wording("ｽﾍﾟｰﾄﾞ", "Spa"), wording("ﾀﾞｲﾔ", "Dia"), wording("ｸﾛｰﾊﾞ", "Clo"),
                                          wording("ﾊｰﾄ", "Hea")};
        text += (text.empty() ? "" : "+") + std::string(suits[size_t(suit(card))]) + std::to_string(rank(card));
    }
    return text;
}

namespace {
// Sorts by strength, then by number, so equal cards lie side by side. Card 51, a king of strength
// 12, comes before card 0, an ace of strength 13.
bool weaker(int a, int b) { return std::pair(cards::power(a), a) < std::pair(cards::power(b), b); }
}  // namespace

cards::Round::Round(const std::array<int, deck>& order, int first) : turn(first) {
    for (size_t i = 0; i < order.size(); i++) hands[i % seats].push_back(order[i]);
    for (std::vector<int>& hand : hands) std::sort(hand.begin(), hand.end(), weaker);
}

bool cards::Round::over() const {
    int playing = 0;
    for (int seat = 0; seat < seats; seat++) playing += plays(seat);
    // The last player with cards ends the round without being entered in `places`. A Round made
    // without a deck counts as over from the start.
    return playing < 2;
}

bool cards::Round::allows(const std::vector<int>& group) const {
    if (group.empty() || over()) return false;
    const std::vector<int>& hand = hands[size_t(turn)];
    for (int card : group)
        if (power(card) != power(group[0]) || std::count(group.begin(), group.end(), card) != 1 ||
            std::find(hand.begin(), hand.end(), card) == hand.end())
            return false;
    // Equal strength isn't enough: a pair of kings beats a pair of queens, but not another pair of
    // kings, nor a single card.
    return leads() || (group.size() == pile.size() && power(group[0]) > power(pile[0]));
}

bool cards::Round::play(const std::vector<int>& group) {
    if (!allows(group)) return false;
    std::vector<int>& hand = hands[size_t(turn)];
    std::erase_if(hand, [&](int card) { return std::find(group.begin(), group.end(), card) != group.end(); });
    // The seat and the pile have to be recorded before next(), which changes the turn and may
    // clear the pile.
    if (hand.empty()) places.push_back(turn);
    pile = group;
    next(true);
    return true;
}

bool cards::Round::pass() {
    if (leads() || over()) return false;
    // Stays set until the trick ends, so whoever has passed can't come back into it.
    passed_[size_t(turn)] = true;
    next(true);
    return true;
}

void cards::Round::leave(int seat) {
    gone_[size_t(seat)] = true;
    // The turn moves only if it was this seat's. The count in next() is needed either way, because
    // one player fewer may end the trick.
    next(turn == seat);
}

void cards::Round::next(bool moves) {
    if (over()) return;
    const auto answers = [&](int seat) { return plays(seat) && !passed_[size_t(seat)]; };
    int answering = 0;
    for (int seat = 0; seat < seats; seat++) answering += answers(seat);
    // Goes at least one seat on. If nobody can answer, for example when the last one to play ran
    // out of cards and the others had passed, the next seat with cards leads. At least two seats
    // still play here, so the search ends.
    if (moves) do
            turn = (turn + 1) % seats;
        while (answering ? !answers(turn) : !plays(turn));
    if (answering > 1) return;
    passed_ = {};
    pile.clear();
}

std::vector<int> cards::Round::touched(const std::vector<int>& selected, int card) const {
    const std::vector<int>& hand = hands[size_t(turn)];
    std::vector<int> same;
    for (int one : hand)
        if (power(one) == power(card)) same.push_back(one);
    if (leads()) {
        std::vector<int> now = selected;
        if (const auto found = std::find(now.begin(), now.end(), card); found != now.end())
            now.erase(found);
        else if (now.empty() || power(now[0]) == power(card))
            now.push_back(card);
        return now;
    }
    // Touching the first card of a selected group puts the group back. Any other card of it leaves the group selected.
    if (std::find(selected.begin(), selected.end(), card) != selected.end())
        return card == selected[0] ? std::vector<int>() : selected;
    if (same.size() < pile.size() || power(card) <= power(pile[0])) return selected;
    // The group begins at the touched card, or earlier if too few equal cards follow. With four
    // equal cards and a pair to beat, touching the last one gives min(3, 4 - 2) = 2, so the last
    // two are selected.
    const size_t at = size_t(std::find(same.begin(), same.end(), card) - same.begin()),
                 from = std::min(at, same.size() - pile.size());
    return {same.begin() + long(from), same.begin() + long(from + pile.size())};
}

std::vector<int> cards::Round::choice(float mood) const {
    if (!leads()) return weakest(pile.size(), mood);
    for (size_t count : {4, 3, 2, 1})
        if (std::vector<int> group = weakest(count, mood); !group.empty()) return group;
    // A leader may not pass, so if every group was held back, the weakest card has to go.
    return {hands[size_t(turn)][0]};
}

/// The weakest group that this player is willing to part with. They keep twos while they have many cards, don't play
/// high cards in groups, and don't break middle pairs. Once anybody has only one card left, the last two rules don't
/// count.
std::vector<int> cards::Round::weakest(size_t count, float mood) const {
    // These are strengths as power() gives them, not ranks: a six is card 20 to 23, and 20 / 4 =
    // 5.
    constexpr int ace = 13, two = 14, jack = 10, six = 5, ten = 9;
    const std::vector<int>& hand = hands[size_t(turn)];
    const size_t held = hand.size();
    const bool nearEnd =
        std::any_of(hands.begin(), hands.end(), [](const std::vector<int>& one) { return one.size() == 1; });
    for (size_t i = 0; i + count <= held; i++) {
        const int worth = power(hand[i]);
        if (worth == two && (held >= 10 || (held >= 8 && mood < 0.5f))) continue;
        // High groups are held back unless at most one card would be left: a pair of jacks goes
        // from a hand of three, but not of four. Aces and twos are held back even then.
        if (!nearEnd && count > 1 && (worth >= ace || (worth >= jack && held > count + 1))) continue;
        // The hand is sorted, so if the first and last card of this stretch are equal, those
        // between are too.
        if (power(hand[i + count - 1]) != worth) continue;
        if (!nearEnd && count == 1 && i + 1 < held && worth >= six && worth <= ten && power(hand[i + 1]) == worth) {
            // Together with the loop's own step this passes both cards of the pair. Of three
            // sevens, the third is still looked at and can be played alone.
            i++;
            continue;
        }
        if (!leads() && worth <= power(pile[0])) continue;
        return {hand.begin() + long(i), hand.begin() + long(i + count)};
    }
    return {};
}
