#include "npc/clubs.h"

#include "character/kinds.h"
#include "npc/states.h"

const ClubHour* clubHourOf(int club) {
    static constexpr ClubHour clubs[] = {
        {st::toTennisClub, 2, 5},  {st::toSwimmingClub, 1, 3},  {st::toGameClub, -1, -1},
        {st::toKarateClub, 2, 11}, {st::toBaskeClub, 2, 5},     {st::toGardeningClub, -1, -1},
        {st::toMusicClub, -1, -1}, {st::toCookingClub, -1, -1}, {st::toSoccerClub, 2, 5}};
    return club >= tennisClub && club <= int(std::size(clubs)) ? &clubs[club - 1] : nullptr;
}
