// Turns of the camera that no hand makes: they show what the player looks at.
#pragma once

struct Shot;

class AutoTurn {
public:
    /// While the autopilot walks or somebody carries the player: to the player's back, or to a side with room.
    void findRoom(const Shot& now);
    /// To the side of two people who sit face to face: from behind, one hides the other.
    void goBeside(const Shot& now);
    /// To the side of the player and the person that the buttons name, so that the fader doesn't fade one of them.
    void showAddressee(const Shot& now);

private:
    float watched_ = 0;         ///< seconds since a hand turned the view
    float left_ = 0;            ///< degrees that `findRoom` still has to turn
    bool turnsSeated_ = false;  ///< a hand has turned the view since the player sat down
    float addressed_ = 0;  ///< seconds that the buttons have named somebody; far below 0 once a hand turns the view
};
