// Who somebody is. Set when a person is made, and hardly ever changed.
#pragma once
#include "engine/scene/component.h"

class Main;
class Main2;

struct Identity {
    int type = 0;              ///< CharaType, the kind of person; set at creation and never changed
    int no = 0;                ///< Cast slot; index of this character in Main::ch and Main::chcc
    int sex = 0;               ///< 0 female, 1 male
    int model = 0;             ///< Its body, as `build` names it
    int fname = 0, lname = 0;  ///< Family name and given name, by their places in Main::fnames and Main::lnames
    int character = 0;         ///< 0..99, by the name
    int clubNo = 0;            ///< ClubCode: club, or council or committee role
    /// The club-style activity used for the current physical-education lesson, keyed like ClubCode; set by
    /// Main::TaikuClass, Main::FreeTime and Main::lunchTime
    int taikuNo = 0;
    /// Wears a council or committee armband; set at creation and when the player joins or quits
    bool isArmBand = false;
    bool keepsPost = false;             ///< one of the two armed officers who stand at the post, and arrest nobody
    static constexpr int playerNo = 2;  ///< The player's cast slot
    Ref<Main> main;                     ///< The game manager
    Ref<Main2> main2;                   ///< The landmarks
};
