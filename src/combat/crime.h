// What a person did, what they saw, and why they chase somebody.
#pragma once

/// What a person knows about a crime. It is always copied or cleared as a whole.
struct Deed {
    int murderNo = -1;       ///< slot of the culprit to flee from, report or chase, whatever the crime was
    int deadNo = -1;         ///< slot of the dead body
    int captureReason = -1;  ///< the reason of the arrest, see `reason`

    void learnOf(const Deed& deed) { *this = deed; }
    void forgetDeed() { *this = {}; }
};

/// Reasons for an arrest.
namespace reason {
enum : int { violence = 0, kiss = 1, offLimits = 2, weapon = 3, theft = 4 };
}

struct Crime : Deed {
    /// violence, or a dangerous swing or throw, within the last second
    bool nowMurder = false, nowSwing = false;
    float crimeTimer = 0;  ///< the rest of that second
    /// Staff member assigned to respond to this character (a body to attend or a culprit to chase), -1 none
    int targetedTeacher = -1;
    bool firstAttack = false;  ///< this person's first blow at a culprit is still to come
    bool isJailed = false;     ///< the person is in the cell
    double cellOpens = 0;      ///< release time in seconds since the first day of the game began
};
