#include "npc/clubs.h"

#include <algorithm>

#include "character/character.h"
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

bool ClubHour::isDressed(const Character& who) const {
    const bool isInDress = dressesOf(who.model);  // on such bodies the same numbers mean other clothes
    if (outfit(who.sex) < 0) return isInDress || !isSportswear(who.sex, who.cosNo);
    return !isInDress && who.cosNo == outfit(who.sex);
}
