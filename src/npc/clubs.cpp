#include "npc/clubs.h"

#include <algorithm>

#include "character/kinds.h"
#include "costume/outfits.h"
#include "npc/states.h"

namespace {
constexpr ClubHour clubs[] = {{st::toTennisClub, boys::jersey, girls::gymSuit},
                              {st::toSwimmingClub, boys::swimmingTrunks, girls::swimsuit},
                              {st::toGameClub, -1, -1},
                              {st::toKarateClub, boys::jersey, girls::karateSuit},
                              {st::toBaskeClub, boys::jersey, girls::gymSuit},
                              {st::toGardeningClub, -1, -1},
                              {st::toMusicClub, -1, -1},
                              {st::toCookingClub, -1, -1},
                              {st::toSoccerClub, boys::jersey, girls::gymSuit}};
}  // namespace

const ClubHour* clubHourOf(int club) {
    return club >= tennisClub && club <= int(std::size(clubs)) ? &clubs[club - 1] : nullptr;
}

bool isSportswear(int sex, int cosNo) {
    return std::ranges::any_of(clubs, [&](const ClubHour& hour) { return cosNo == hour.outfit(sex); });
}

bool ClubHour::isDressed(int sex, int cosNo) const {
    return outfit(sex) < 0 ? !isSportswear(sex, cosNo) : outfit(sex) == cosNo;
}
