// The card game on the floor: the player and three people nearby kneel in a ring.
#pragma once
#include <memory>

#include "engine/scene/component.h"

class Character;

/// Belongs to the game manager's object.
class trump final : public Component {
public:
    trump();
    ~trump() override;
    std::array<int, 4> member{-1, -1, -1, -1};  ///< slots of the players; the first is the player's
    bool has(int no) const { return std::find(member.begin(), member.end(), no) != member.end(); }
    void initGame();
    void endGame();

    // --- for the person at the controls
    bool isMyTurn() const;
    std::string line() const;  ///< the last move, and who is next
    void dropCard();           ///< plays the selected cards, or explains what could be played
    void passCard();
    bool canPass() const;           ///< false for the player who leads
    void selectCard(int place);     ///< selects or deselects the card at this place of the hand
    void moveCursor(int by);        ///< moves the cursor, with the stick of a gamepad
    int cursor() const;             ///< place in the hand of the card under the cursor
    int cardAt(vec2 finger) const;  ///< the place in the hand of the card under a finger; -1 for none
    void onLateFrame() override;
    /// Moves both hands of a player to their cards. Called from `onPose`.
    void holdCards(const Character& who) const;

private:
    struct Table;
    std::unique_ptr<Table> table_;
};
