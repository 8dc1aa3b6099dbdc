// What a person did, saw, or is chasing somebody for.
#pragma once

/// What somebody knows of a deed. It is handed on whole, and forgotten whole.
struct Deed {
    int murderNo = -1;       ///< culprit whom this one flees, reports or chases, whatever the deed was
    int deadNo = -1;         ///< the body
    int captureReason = -1;  ///< of the arrest, see `reason`

    void learnOf(const Deed& deed) { *this = deed; }
    void forgetDeed() { *this = {}; }
};

/// Why somebody is arrested.
namespace reason {
enum : int { violence = 0, kiss = 1, offLimits = 2, weapon = 3, theft = 4 };
}

struct Crime : Deed {
    /// Violence, or a dangerous swing or throw, in the last second
    bool nowMurder = false, nowSwing = false;
    float crimeTimer = 0;  ///< what is left of that second
    /// Staff member assigned to respond to this character (a body to attend or a culprit to chase), -1 none
    int targetedTeacher = -1;
    bool firstAttack = false;  ///< its first blow at a culprit is still to come
    bool isJailed = false;     ///< in the cell
    double cellOpens = 0;      ///< when, by the clock of the game, in seconds since its first day began
};
