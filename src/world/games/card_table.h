// The state of one card game: the seats, the cards, and whose turn it is.
#pragma once
#include "character/character.h"
#include "world/games/card_rules.h"
#include "world/games/cards.h"

namespace cards {
constexpr int self = 0;        ///< the player's seat
constexpr float speed = 2.5f;  ///< factor for the cards' movement and the others' thinking time

/// The places of the four players, who kneel round a middle and look at it.
struct Ring {
    vec3 middle{0};
    float turn = 0;
    static constexpr float radius = 0.75f;
    vec3 place(int seat) const { return middle - yaw(turn + 90 * float(seat)) * vec3(0, 0, radius); }
    float facing(int seat) const { return turn + 90 * float(seat); }
};

/// Where a card should be: on an object, or in the world if `on` is none.
struct Spot {
    ObjectRef on;
    vec3 at{0};
    quat turn{1, 0, 0, 0};
    float size = 1;
};
}  // namespace cards

struct trump::Table {
    enum class Step { dealing, thinking, laying };
    cards::Round round;
    cards::Ring ring;
    Step step = Step::dealing;
    double until = 0;  ///< time at which the current step ends
    std::array<int, cards::deck> order;
    int dealt = 0;
    std::array<ObjectRef, cards::deck> card;
    std::array<ObjectRef, 2> ownHands;  ///< left and right, behind the player's cards
    std::vector<int> laid;              ///< cards of this trick, the latest last
    std::vector<int> chosen;
    int cursor = 6;
    std::string status, status2;
    std::string advice;  ///< replaces the status after a move that isn't allowed
    struct Guest {
        Ref<Character> who;
        std::unique_ptr<Holding> stays;  ///< set once the guest kneels
        double since = 0;
        Running way;
        bool left = false;
    };
    std::array<Guest, cards::seats> guests;

    void say(std::string text) {
        status2 = std::exchange(status, std::move(text));
        advice.clear();
    }
    std::string nameOf(int seat) const { return Character::getLname(guests[size_t(seat)].who->no); }
    const std::vector<int>& hand(int seat) const { return round.hands[size_t(seat)]; }
    cards::Spot spotOf(int number, const ObjectRef& eye) const;
    cards::Spot inOwnHand(size_t place, const ObjectRef& eye) const;
    float handStep() const;
    void moveCards(const ObjectRef& eye) const;
    void moveHands(const ObjectRef& eye) const;
    void shuffle();
    void makeCards();
    bool seat(int number);
    void beginTurn();
    void lay(const std::vector<int>& group);
    void think();
    void explain();
    void tellPlace() const;
};
