// Vehicles, toys and games that stand in the world once.
#pragma once
#include <vector>

#include "engine/scene/component.h"

class CrawTrigger;
class Mover;
class bus;
class trump;

struct Things {
    ObjectRef bus;  ///< The town bus
    ObjectRef tram;
    std::vector<int> mobiles;                ///< Per vehicle number (vehicleCode): slot of its rider, -1 free
    std::vector<Ref<Mover>> mobilesCC;       ///< The movement controller of each vehicle
    ObjectRef krutil;                        ///< The turning platform
    bool inKrutil = false;                   ///< The player stands on the turning platform
    ObjectRef swing, swing2;                 ///< The two playground swings
    float swing_axis = 0, swing_axis2 = 0;   ///< Current swing angle of swing 1 and swing 2 while the player rides it
    bool onSwing = false, onSwing2 = false;  ///< The player rides swing 1 or swing 2
    /// The player is inside the photo booth: name labels and balloons are blank, look-at is suspended, the camera
    /// takes the booth pose
    bool inPrecra = false;
    bool inRoom = false;                 ///< The player is inside a town house
    ObjectRef targetRoom;                ///< The interior loaded for that house
    std::vector<Ref<CrawTrigger>> craw;  ///< The three crane-game machines
    Ref<trump> trumpGame;                ///< The card game
    int MiniGameMode = 0;                ///< Mini-game in progress: 0 none, 1 the card game
    ObjectRef bat0;                      ///< The batting-game bat
    ObjectRef baseBall;                  ///< The batting-game ball
    bool inBatterBox = false;            ///< The player stands in the batter's box (set by the zone sensor)
    int stateBaseBall = 0;               ///< Phase of the current pitch of the batting game; 0 no ball in play
    int pitcherNo = -1;        ///< Slot of the baseball club member pitching to the player; -1 none (a service slot)
    int pitcherBallSpeed = 0;  ///< Speed of the current pitch x 10, set by the pitcher and shown by the batting game
    /// Batting-game counts of balls, strikes, outs and home runs, shown in the player's status line
    int unfairBall = 0, strikeBall = 0, outCount = 0, homeRun = 0;
    /// Distance culling of scenery: scene parts that carry the culling component hide beyond 50 m from the camera
    /// while true and always show while false. No code changes it.
    bool LODonoff = true;
    std::vector<ObjectRef> kagu;  ///< placed furniture by slot of the saved furniture list
    /// Number of placed furniture pieces counted by the status refresh; the player may place more only while it is
    /// below 50
    int MovableKaguCount = 0;
};
