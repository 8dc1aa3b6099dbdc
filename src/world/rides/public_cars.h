// Bus, tram, ropeway and Ferris wheel: people who step onto their floor ride along under a roof.
#pragma once
#include <string_view>

#include "engine/base/maths.h"

struct PublicCar {
    enum class Way : uint8_t { none, platform, doors };

    std::string_view name;
    vec2 standing;  ///< half the size of the floor between the benches, for standing people
    vec2 lying;     ///< half the size of the floor for lying people
    Way out;        ///< how people walk out: never, onto a platform, or through the doors of a standing vehicle
    vec3 aisle{0};  ///< where passengers stroll: half the width, the height, half the length
};
constexpr PublicCar publicCars[] = {{"liftFloor", {0.46f, 0.32f}, {0.64f, 0.42f}, PublicCar::Way::platform},
                                    {"FerrisWheel", {0.33f, 0.75f}, {0.36f, 0.85f}, PublicCar::Way::none},
                                    {"bus", {0.6f, 5}, {0.7f, 4.9f}, PublicCar::Way::doors, {0.65f, 0.28f, 4.6f}},
                                    {"Tram", {0.5f, 6}, {0.68f, 5.9f}, PublicCar::Way::doors, {0.5f, 0.4f, 5.6f}}};

constexpr const PublicCar* publicCar(std::string_view name) {
    for (const PublicCar& car : publicCars)
        if (car.name == name) return &car;
    return nullptr;
}
/// True for bus and tram.
constexpr bool hasDoors(std::string_view name) {
    const PublicCar* car = publicCar(name);
    return car && car->out == PublicCar::Way::doors;
}
