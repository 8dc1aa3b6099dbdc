// The landmarks of the world by their fixed numbers, and its shared seats.
#pragma once
#include <vector>

#include "engine/scene/component.h"

class Main;

/// The lists of "/Main2". Each holds the children of the child with its name: landmarks by the number at the start of
/// their names, the others in order. For a landmark that is a thing, the thing is its only child.
class Main2 final : public Component {
public:
    Ref<Main> main;
    std::vector<ObjectRef> wayPoints;
    std::vector<ObjectRef> libChairs, mensToilets, CouncilChairs, SeaChairs, BathChairs, BathChairs2, BuffetsChairs;
    std::vector<ObjectRef> BuffetsFoods;  ///< dishes of the buffet
    std::vector<ObjectRef> pat;           ///< steam of the hot spring

    void onStart() override;
};

/// Landmarks by name.
namespace mark {
enum : size_t {
    libraryTables = 0,  ///< reading area of the library
    boysRoom = 1,
    councilRoom = 2,
    beach = 3,
    flowerBeds = 4,
    playersRoom = 5,
    basement = 6,
    hangoutBicycles = 7,
    shrineGirl = 8,
    cookingRoom = 9,
    soccerField = 10,
    musicRoom = 11,
    librarian = 12,
    shrine = 13,
    gameLand = 14,
    badRumourSeat = 15,
    goodRumourSeat = 16,
    hangoutGate = 17,
    hangoutLamp = 18,
    photoBoothLens = 19,
    pitchersMound = 20,
    homePlate = 21,
    teaRow = 22,
    salonQueue = 23,
    salonChair = 24,
    hairdresser = 25,
    clothesQueue = 26,
    clothesClerk = 27,
    fittingCabin = 28,
    busStopTown = 29,
    busStopBeach = 30,
    heliport = 31,
    wheelExit = 32,
    ropewayValley = 33,
    ropewayTop = 34,
    ropewayReturnTop = 35,
    ropewayReturnValley = 36,
    ropewayQueue = 37,
    slopeTop = 38,
    slideTop1 = 39,
    slideTop2 = 40,
    prisonDoor = 41,
    prisonCell = 42,
    gym = 43,
    stage = 44,
    startA = 45,
    schoolArrival = 46,
    startB = 47,
    squadPost = 51,
    schoolStore = 52,
    freeTimeSpots = 53,  ///< the first of five places
    killersLair = 58,
    amusementPark = 59,
    wheelBoarding = 60,
    tennisCourt = 61,
    tennisPlayer1 = 62,
    tennisPlayer2 = 63,
    girlsRoom2Cabin = 64,
    girlsRoom2 = 65,
    girlsBathChanging = 66,
    girlsPools = 67,  ///< the first of four pools
    boysBathChanging = 71,
    boysPools = 72,  ///< the first of four pools
    clothesShop = 76,
    hotSpring = 77,
    podium = 78,
    piano = 79,
    furnitureShop = 80,
    buffet = 81,
};
}

/// A landmark by its number; none if the world doesn't have it.
inline ObjectRef landmark(const Ref<Main2>& main2, size_t number) {
    return main2 && number < main2->wayPoints.size() ? main2->wayPoints[number] : nullptr;
}

/// Numbers for `pointAt`: places in the town and in the homes of the first four people. Home 2 is the player's.
namespace point {
enum : size_t {
    shop = 0,
    townStore = 1,
    sofa2 = 2,
    bed2 = 3,
    desk = 4,
    bath = 5,
    bed0 = 6,
    sofa0 = 7,
    bath0 = 8,
    door0 = 9,
    door1 = 11,
    sofa1 = 12,
    bed1 = 13,
    bed3 = 14,
    sofa3 = 15,
    door3 = 16,
    seat = 17,
    bed = 18,
    toilet = 19,
    fountain = 20,
    arbour = 21,
    incinerator = 22,
    patrol = 23,
    dressing = 24,
    stove = 25,
};
}
