// What a thing is good for. A thing is what its object is called.
#include "character/character.h"
#include "engine/scene/scene.h"

namespace {
bool isOneOf(const ObjectRef& thing, std::initializer_list<const char*> names) {
    return thing && std::any_of(names.begin(), names.end(), [&](const char* name) { return thing->name() == name; });
}
}  // namespace

bool Character::isAimWeapon() const {
    constexpr int helicopter = 4;
    if (isMobile && mobileNo == helicopter) return true;
    return isOneOf(holdItem, {"Mk98", "flamegun", "Pistol", "Revolver", "UZI", "Ak-47", "Shotgun", "M4_Rifle",
                              "RocketLauncher", "waterGun", "GravityGun", "M4a1"});
}

bool Character::unknown(int no2) {
    Ref<Character> who = person(no2);
    return who && isOneOf(who->holdItem2, {"Anbumask", "Anbumask2"});
}
