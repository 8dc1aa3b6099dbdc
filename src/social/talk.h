// A person's current talk, and the pauses between talks.
#pragma once
struct Talk {
    bool isCommunicate = false;  ///< in a conversation
    int talkingNo = -1;          ///< slot of the partner; -1 if this person only finishes an answer
    int talk = 0;                ///< number of the talk, the same for both sides
    float talkTimer = 0;         ///< seconds until the talk ends
    int lastCommunicateNo = -1;  ///< slot of the last partner, until this person wants another talk
    float timer2 = 0;            ///< seconds until this person talks again
    float timer7 = 0;            ///< seconds until the next salute
    float kissTimer = 0;         ///< seconds until the next kiss or confession

    bool isConfess = false;    ///< somebody is confessing their love to the player
    bool isWantAny = false;    ///< is asking the player for food
    int wantAny = -1;          ///< the food they ask for, as an index of `foods`
    int informationNo = -1;    ///< slot of the person shown in the player's panel
    int jankenCombo = 0;       ///< games the player has won in a row
    bool isHandShake = false;  ///< walks hand in hand with the partner
    bool isKuji = false;       ///< busy with a lottery ticket
};
