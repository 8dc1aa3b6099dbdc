// Where one is left alone: baths, changing rooms, restrooms.
#include "character/privacy.h"
#include "days/players_life.h"
#include "player/turn_view.h"
#include "world/rides/vehicles.h"

TEST_CASE("one gets off before baths, changing rooms and restrooms, and whoever may go in walks on") {
    struct Door {
        vec3 before;
        float turn;
    };
    constexpr Door womensBath{{-145, 0, 135.6f}, 0}, girlsRestroom{{-136.2f, 0, 19.8f}, 270};
    Life life;
    Character& player = life.player();
    const ObjectRef bicycle = vehicleAt(vehicle::bicycle);
    for (int sex : {0, 1})
        for (const Door& door : {womensBath, girlsRestroom}) {
            CAPTURE(sex);
            CAPTURE(door.turn);
            player.sex = sex;
            life.go(door.before);
            bicycle->setPosition(door.before);
            bicycle->setRotation(yaw(door.turn));
            mountVehicle(player, vehicle::bicycle);
            REQUIRE(player.isMobile);
            turnView(player, door.turn);
            life.pass(1);
            life.push({0, 1}, 2);
            CHECK(!player.isMobile);
            CHECK(!isUndisturbed(player));
            bicycle->setPosition(vec3(0));
            life.go(door.before, door.turn);
            turnView(player, door.turn);
            life.pass(1);
            life.push({0, 1}, 2);
            CHECK(isUndisturbed(player) == !sex);
        }
}
