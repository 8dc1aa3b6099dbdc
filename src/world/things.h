// Vehicles, toys and games that stand in the world once.
#pragma once
#include <vector>

#include "engine/scene/component.h"

class CrawTrigger;
class Mover;
class trump;

struct Things {
    ObjectRef bus, tram;
    // Vehicles by number, see vehicles.h.
    std::vector<int> mobiles;  ///< slots of their drivers; -1 free
    std::vector<Ref<Mover>> mobilesCC;

    // The playground
    ObjectRef krutil;                        ///< the turning platform
    bool inKrutil = false;                   ///< the player stands on it
    ObjectRef swing, swing2;                 ///< one stands on the first, and sits on the second
    float swing_axis = 0, swing_axis2 = 0;   ///< how far they swing, in degrees
    bool onSwing = false, onSwing2 = false;  ///< the player is on it

    bool inPrecra = false;  ///< the player is in the photo booth: names and balloons are hidden
    bool inRoom = false;    ///< the player is in one of the town's houses
    ObjectRef targetRoom;   ///< what is inside of that house
    std::vector<Ref<CrawTrigger>> craw;
    Ref<trump> trumpGame;
    int MiniGameMode = 0;  ///< 1 while cards are played

    // Batting
    ObjectRef bat0, baseBall, sball;
    bool inBatterBox = false;                                       ///< the player stands there
    int stateBaseBall = 0;                                          ///< of the pitch, see games/balls.h
    int pitcherNo = -1;                                             ///< slot of who pitches
    int pitcherBallSpeed = 0;                                       ///< ten times the metres a second
    int unfairBall = 0, strikeBall = 0, outCount = 0, homeRun = 0;  ///< how often

    bool LODonoff = true;         ///< small things far away are hidden
    std::vector<ObjectRef> kagu;  ///< furniture that the player has placed, as the settings list it
    int MovableKaguCount = 0;     ///< how much of it there is
};
