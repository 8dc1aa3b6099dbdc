// What students do after school, each alone.
#pragma once
#include "npc/states.h"

inline constexpr int pastimes[] = {
    st::freetime,        st::gotoShop,     st::gotoShop2,    st::actToilet,      st::cafe,
    st::library,         st::council,      st::sea,          st::toMusicClub,    st::toCookingClub,
    st::toGardeningClub, st::shrine,       st::sadouClub,    st::barber,         st::clothes,
    st::busStop1,        st::busStop2,     st::liftStop1,    st::StandStore,     st::amusument,
    st::onsen,           st::buffets,      st::toTennisClub, st::toSwimmingClub, st::toKarateClub,
    st::toGameClub,      st::toSoccerClub, st::toBaskeClub,  st::toBaseBallClub, st::home};
