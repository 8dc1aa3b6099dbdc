// The card game on the floor: the player and three who are near kneel down in a ring.
#pragma once
#include <memory>

#include "engine/scene/component.h"

class Character;

/// On the game manager's own object.
class trump final : public Component {
public:
    trump();
    ~trump() override;
    std::array<int, 4> member{-1, -1, -1, -1};  ///< slots of the players; the first is the person at the controls
    bool has(int no) const { return std::find(member.begin(), member.end(), no) != member.end(); }
    void initGame();
    void endGame();

    // --- for the person at the controls
    bool isMyTurn() const;
    std::string line() const;  ///< what happened last, and who is next
    void dropCard();           ///< plays what is selected, or tells what could be
    void passCard();
    bool canPass() const;           ///< whoever leads can't
    void selectCard(int place);     ///< touches the card at this place of the hand
    void moveCursor(int by);        ///< with the stick of a gamepad
    int cursor() const;             ///< the place it points at
    int cardAt(vec2 finger) const;  ///< the place in the hand that lies under a finger; -1 for none
    void onLateFrame() override;
    /// Both hands of somebody who plays are at its cards. From `onPose`.
    void holdCards(const Character& who) const;

private:
    struct Table;
    std::unique_ptr<Table> table_;
};
