// Vehicles, toys and games that exist once in the world.
#pragma once
#include <vector>

#include "engine/scene/component.h"

class CrawTrigger;
class Mover;
class trump;

struct Things {
    ObjectRef bus, tram;
    // Vehicles by number, see vehicles.h
    std::vector<int> mobiles;  ///< slots of the drivers; -1 none
    std::vector<Ref<Mover>> mobilesCC;

    // The playground
    ObjectRef krutil;         ///< the playground's turning platform
    bool inKrutil = false;    ///< the player stands on it
    ObjectRef swing, swing2;  ///< the two swings: the first for standing, the second for sitting
    /// Seconds since the player got on, which give the angle; 0 when nobody is on it.
    float swing_axis = 0, swing_axis2 = 0;
    bool onSwing = false, onSwing2 = false;  ///< true while the player is on it

    bool inPrecra = false;  ///< the player is in the photo booth, where names and balloons are hidden
    bool inRoom = false;    ///< the player is in one of the town's houses
    ObjectRef targetRoom;   ///< the rooms of that house
    std::vector<Ref<CrawTrigger>> craw;
    Ref<trump> trumpGame;
    int MiniGameMode = 0;  ///< 1 during a card game

    // Batting
    ObjectRef bat0, baseBall, sball;
    bool inBatterBox = false;  ///< the player stands in the box
    int stateBaseBall = 0;     ///< state of the pitch, see games/balls.h
    int pitcherNo = -1;        ///< slot of the pitcher, -1 none
    int pitcherBallSpeed = 0;  ///< speed of the pitch, in tenths of a metre per second
    int unfairBall = 0, strikeBall = 0, outCount = 0, homeRun = 0;  ///< counts of the current batting game

    bool LODonoff = true;         ///< small things far away are hidden; never set
    std::vector<ObjectRef> kagu;  ///< furniture that the player has placed, by its slot in the settings
    int MovableKaguCount = 0;     ///< number of those pieces
};
