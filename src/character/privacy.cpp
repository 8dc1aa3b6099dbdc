#include "character/privacy.h"

#include "character/reaching.h"
#include "core/main_manager.h"
#include "world/landmarks.h"

bool isUndisturbed(const Character& who) {
    return who.inWomensToilet || who.inMensToilet || who.inDressingArea || isInBaths(who);
}

ObjectRef tubBeside(const Character& who) {
    constexpr float room = 4;
    constexpr vec3 up(0, 1, 0);
    const vec3 here = who.object().position();
    for (size_t place : {point::bath, point::bath0})
        if (const ObjectRef tub = who.main->pointAt(place);
            tub && glm::distance(tub->position(), here) < room && !isHidden(tub->position() + up, here + up))
            return tub;
    return nullptr;
}

bool mayTakePictures(const Character& who) { return !isUndisturbed(who) && !who.inOnsen && !tubBeside(who); }

bool mayFollow(const Character& who, const Character& other) {
    if (who.state == st::gotoCapture) return true;
    return !other.isBath && !isInBaths(other) && !tubBeside(other) && (who.sex == other.sex || !isUndisturbed(other));
}
