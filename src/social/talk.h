// A conversation, and the pauses between two.
#pragma once
struct Talk {
    bool isCommunicate = false;  ///< in a conversation
    int talkingNo = -1;          ///< with whom; none for who only finishes an answer
    int talk = 0;                ///< which conversation: its two sides bear the same number
    float talkTimer = 0;         ///< seconds until it ends
    int lastCommunicateNo = -1;  ///< whom it has talked to, as long as it wants no other talk
    float timer2 = 0;            ///< seconds until it talks again
    float timer7 = 0;            ///< seconds until it salutes again
    float kissTimer = 0;         ///< seconds until the next kiss or confession

    bool isConfess = false;    ///< somebody confesses to the player
    bool isWantAny = false;    ///< asks the player for food
    int wantAny = -1;          ///< which food it asks for, by its place among `foods`
    int informationNo = -1;    ///< slot of whom the player's panel tells about
    int jankenCombo = 0;       ///< games that the player has won in a row
    bool isHandShake = false;  ///< hand in hand with the lover
    bool isKuji = false;       ///< busy with a lottery ticket
};
