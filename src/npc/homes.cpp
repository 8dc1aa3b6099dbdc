#include "npc/homes.h"

#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "world/landmarks.h"
#include "world/markers.h"

namespace {
Ref<OneRoom> flatOf(const Character& who) {
    for (const char* row : {"M", "L", "R"})
        if (ObjectRef flat = find("/OneRooms/OneRoom" + std::string(row) + std::to_string(who.no)))
            return flat->get<OneRoom>();
    return nullptr;
}
}  // namespace

Rooms roomsOf(const Character& who) {
    struct House {
        size_t door, sofa, bed;
    };
    constexpr size_t playersOwn = SIZE_MAX;  // the player's own house, `Character::home`
    constexpr House houses[homes::flats] = {{point::door0, point::sofa0, point::bed0},
                                            {point::door1, point::sofa1, point::bed1},
                                            {playersOwn, point::sofa2, point::bed2},
                                            {point::door3, point::sofa3, point::bed3}};
    if (who.no < homes::flats) {
        const auto [door, sofa, bed] = houses[who.no];
        return {door == playersOwn ? who.home : who.main->pointAt(door), who.main->pointAt(sofa),
                who.main->pointAt(bed)};
    }
    const Ref<OneRoom> flat = who.no < homes::townHouses ? flatOf(who) : nullptr;
    return flat ? Rooms{flat->home, flat->chair, flat->bed} : Rooms{};
}

int stateAtHome(const Character& who) {
    return who.no >= homes::flats && who.no < homes::townHouses ? st::home2 : st::home;
}

ObjectRef townHouseOf(const Character& who) {
    const size_t house = size_t(who.no - homes::townHouses);
    return who.no >= homes::townHouses && who.no < homes::outOfTown && house < who.main->myHome.size()
               ? who.main->myHome[house]
               : nullptr;
}

vec3 doorstep(const Object& townHouse) {
    const vec3 at = townHouse.position() + townHouse.forward() - townHouse.right() * 4.f;
    return {at.x, 0, at.z};
}

void leaveBagAtHome(Character& who) {
    if (isPlayer(who)) return;  // the player would have nobody to bring it back
    who.putDownBag();
    if (who.myBag && !holderOf(who.myBag)) who.myBag->setOn(false);
}

bool isBagAtHome(const Character& who) { return who.myBag && !who.myBag->isOn() && !who.myBag->parent(); }
