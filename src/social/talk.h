// A conversation, and the pauses between two.
#pragma once
struct Talk {
    bool isCommunicate = false;  ///< In a conversation
    /// This character is being confessed to in the current conversation (set by Character::talkNearest)
    bool isConfess = false;
    /// The character voiced a wish; wantAny is the index in foods of the wished food (drawn among indexes 2..10 and
    /// 16..20), answered through the talk window
    bool isWantAny = false;
    int wantAny = -1;
    int talkingNo = -1;          ///< Conversation partner; none for who only finishes an answer
    int talk = 0;                ///< Which conversation: its two sides bear the same number
    int informationNo = -1;      ///< The character whose information the player's panel shows (player only; -1 none)
    int lastCommunicateNo = -1;  ///< Last conversation partner; cleared to -1 when timer2 has run out
    /// Conversation cool-down: an NPC starts a conversation only at or below 0; runs twice as fast while the talk
    /// boost (Main::envData green timer) is active
    float timer2 = 0;
    float timer7 = 0;     ///< Pause between salutes of two armed officers (20 to 60 s, set by Character::talkNearest)
    float talkTimer = 0;  ///< Remaining length of the current conversation
    float kissTimer = 0;  ///< Time until the next kiss or ask-out is allowed
    /// Rock-paper-scissors winning streak of this character (the player); the prize grows with it and a loss resets
    /// it
    int jankenCombo = 0;
    bool isHandShake = false;  ///< The player holds hands with the lover (IK pass)
    /// Lottery in progress: set on the player and on the shrine girl while the lottery window is open; such
    /// characters start no conversation
    bool isKuji = false;
};
