// What a person did, saw, or is chasing somebody for.
#pragma once
struct Crime {
    /// Crime flags: violence, or a dangerous swing or throw, in the last second; cleared when timer4 runs out
    bool nowMurder = false, nowSwing = false;
    int deadNo = -1;         ///< Body this witness saw
    int murderNo = -1;       ///< Culprit this character flees, reports or chases
    int captureReason = -1;  ///< CaptureReason of the current arrest
    /// Staff member assigned to respond to this character (a body to attend or a culprit to chase), -1 none
    int targetedTeacher = -1;
    bool firstAttack = false;  ///< The first blow of a capture is still to come
};
