// People's activities. The text tables contain their names on the screen: "state freetime".
#pragma once

namespace st {
enum State : int {
    none = -1,
    freetime = 0,
    escape = 1,        ///< runs from a crime or a body, and tells a teacher
    escape2 = 2,       ///< runs from a danger, and tells nobody
    gotoAccident = 3,  ///< tends a body
    gotoCapture = 4,   ///< chases a culprit
    gotoLocker = 5,    ///< changes clothes for a club or a lesson outside the classroom
    gotoLocker2 = 6,   ///< changes back into uniform before the way home
    gotoGate = 7,      ///< arrives at school: puts on indoor shoes
    gotoGate2 = 8,     ///< leaves school: fetches the bag, puts on street shoes
    toTennisClub = 9,
    toSwimmingClub = 10,
    gotoClassRoom = 11,  ///< has a lesson in the classroom
    gotoSchool = 12,     ///< goes to their desk in the morning
    afterSchool = 13,    ///< goes home, from the shoe lockers on
    finStudy = 14,       ///< a lesson ends; becomes free time at once
    finStudyAll = 15,    ///< cleaning is over; becomes the club or free time at once
    gotoShop = 16,       ///< has lunch at the school store or a table
    waitShop = 17,       ///< never set
    actToilet = 18,
    talking = 19,
    FollowMe = 20,
    Call = 21,    ///< comes to a person who called
    zombie = 22,  ///< the slow kind
    toGameClub = 23,
    home = 24,  ///< at home in a house
    toKarateClub = 25,
    gotoShop2 = 26,  ///< buys a snack in the town
    waitShop2 = 27,  ///< never set
    attack = 28,     ///< fights monsters and masked killers
    toBaskeClub = 29,
    allSchoolMeetings = 30,
    physicalMeasure = 31,  ///< has a health check
    home2 = 32,            ///< at home in a flat
    sakura = 33,           ///< never set
    cafe = 34,
    cafeMaid = 35,
    zombie2 = 36,  ///< the fast kind
    mensToilet = 37,
    library = 38,
    council = 39,
    sea = 40,
    bad = 41,    ///< delinquents hang about
    reimu = 42,  ///< the shrine's girl receives visitors
    toMusicClub = 43,
    toSoccerClub = 44,
    toCookingClub = 45,
    toGardeningClub = 46,
    basement = 47,  ///< in a basement or in the cell
    catchball = 48,
    inBox = 49,
    cleanSchool = 50,
    toBaseBallClub = 51,
    shrine = 52,
    sadouClub = 53,
    barber = 54,
    clothes = 55,
    mobile = 56,    ///< rides on a bus, tram or ropeway
    busStop1 = 57,  ///< waits for the bus to the sea
    busStop2 = 58,  ///< waits for the bus back
    liftStop1 = 59,
    ski = 60,
    gotoPrison = 61,  ///< takes a culprit to the cell
    live = 62,        ///< dances or watches at the show in the gym
    StandStore = 63,
    StandStoreClerk = 64,
    jason = 65,  ///< the masked killer looks for victims
    amusument = 66,
    onsen = 67,
    graduation = 68,
    buffets = 69,
    buffetsMaid = 70,
    idle = 99,  ///< stays where they are, such as at a card table
};
/// "freetime"; empty for other numbers.
const char* name(int state);
}  // namespace st
