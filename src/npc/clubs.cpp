#include "npc/clubs.h"

#include "character/kinds.h"
#include "costume/outfits.h"
#include "npc/states.h"

const ClubHour* clubHourOf(int club) {
    static constexpr ClubHour clubs[] = {{st::toTennisClub, boys::jersey, girls::gymSuit},
                                         {st::toSwimmingClub, boys::swimmingTrunks, girls::swimsuit},
                                         {st::toGameClub, -1, -1},
                                         {st::toKarateClub, boys::jersey, girls::karateSuit},
                                         {st::toBaskeClub, boys::jersey, girls::gymSuit},
                                         {st::toGardeningClub, -1, -1},
                                         {st::toMusicClub, -1, -1},
                                         {st::toCookingClub, -1, -1},
                                         {st::toSoccerClub, boys::jersey, girls::gymSuit}};
    return club >= tennisClub && club <= int(std::size(clubs)) ? &clubs[club - 1] : nullptr;
}
