// A person's identity: set when the person is created, and hardly ever changed.
#pragma once
#include "engine/scene/component.h"

class Main;
class Main2;

struct Identity {
    int type = 0;              ///< CharaType, the kind of person; set at creation and never changed
    int no = 0;                ///< Cast slot; index of this character in Main::ch and Main::chcc
    int sex = 0;               ///< 0 female, 1 male
    int model = 0;             ///< the body, one of the values in `build`
    int fname = 0, lname = 0;  ///< family name and given name, as indexes of Main::fnames and Main::lnames
    int character = 0;         ///< personality, 0..99, derived from the name; not used yet
    int clubNo = 0;            ///< ClubCode: club, or council or committee role
    /// The club-style activity used for the current physical-education lesson, keyed like ClubCode; set by
    /// Main::TaikuClass, Main::FreeTime and Main::lunchTime
    int taikuNo = 0;
    /// Wears a council or committee armband; set at creation and when the player joins or quits
    bool isArmBand = false;
    bool keepsPost = false;             ///< one of the two armed officers who guard the post and arrest nobody
    static constexpr int playerNo = 2;  ///< The player's cast slot
    Ref<Main> main;                     ///< The game manager
    Ref<Main2> main2;                   ///< The landmarks
};
