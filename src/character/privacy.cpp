#include "character/privacy.h"

#include <algorithm>

#include "character/everybody.h"
#include "character/poses.h"
#include "character/reaching.h"
#include "combat/undead.h"
#include "costume/occasions.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "npc/homes.h"
#include "social/closeness.h"
#include "social/conversations.h"
#include "ui/texts.h"
#include "world/glass.h"
#include "world/landmarks.h"
#include "world/scenery/building.h"
#include "world/scenery/fence.h"

namespace {
constexpr vec3 up(0, 1, 0);

/// False for windows and bars, which people can see through.
bool isOpaque(const Hit& hit) {
    const Ref<Fence> fence = hit.object->getAbove<Fence>();
    return fence ? hit.point.y < hit.object->position().y + fence->opaque
                 : hit.object->name() != "barred" && !isPane(*hit.object);
}

bool isOutOfSight(vec3 from, vec3 to) {
    return isHidden(from, to) &&
           std::ranges::any_of(castRayThrough(from, to - from, glm::distance(from, to), seesStandard), isOpaque);
}

bool touchesZone(vec3 place, float near, std::initializer_list<const char*> names) {
    return std::ranges::any_of(touchingSphere(place + up, near, seesZones),
                               [&](const Ref<Collider>& zone) { return isOneOf(zone->object().name(), names); });
}

/// True if the place is in the room of this sleeper's bed. A bed without walls counts as a room of some metres.
bool isBedroomOf(const Character& sleeper, vec3 place, float near = 0) {
    constexpr float largestRoom = 25, beside = 4;
    const vec3 bed = sleeper.object().position();
    const float away = glm::distance(bed, place);
    if (away > largestRoom) return false;
    const Indoors room = indoorsAt(bed);
    return room ? room.holds(place, near) : away < beside + near;
}

/// The person who lies in bed in the room at this place, if any.
Ref<Character> sleeperAt(vec3 place, float near = 0) {
    for (Character& one : everybody())
        if (liesInBed(one) && isBedroomOf(one, place, near)) return one;
    return nullptr;
}

/// The tub of the bathroom at this place, if any.
ObjectRef tubAt(vec3 here) {
    constexpr float room = 4;
    for (size_t place : {point::bath, point::bath0})
        if (const ObjectRef tub = gameManager()->pointAt(place);
            tub && glm::distance(tub->position(), here) < room && !isHidden(tub->position() + up, here + up))
            return tub;
    return nullptr;
}

bool touchesBath(vec3 place, float near) { return touchesZone(place, near, {"onsen2", "onsen3"}); }
bool isBathroom(vec3 place, float near) {
    return touchesZone(place, near, {"onsen2", "onsen3", "MensToiletArea", "WomensToiletArea", "DressingArea"}) ||
           tubAt(place);
}
}  // namespace

Privacy privacyAt(vec3 place, float near) {
    if (isBathroom(place, near)) return Privacy::bathroom;
    if (sleeperAt(place, near)) return Privacy::bedroom;
    if (isHomeAt(place, near) || touchesZone(place, near, {"BasementArea"})) return Privacy::home;
    return touchesZone(place, near, {"onsen", "poolside"}) ? Privacy::poolside : Privacy::none;
}
Privacy privacyOf(const Character& who) { return privacyAt(who.object().position()); }

bool isRoomFor(int sex, vec3 place, float near) {
    return std::ranges::any_of(touchingSphere(place + up, near, seesZones),
                               [&](const Ref<Collider>& zone) { return zone->object().tag() == roomsFor(sex); });
}

bool isNurseOf(const Character& who, const Character& patient) {
    return who.type == nurse && !isHomeAt(patient.object().position());
}

bool liesInBed(const Character& who) { return who.seat && isAsleep(who) && who.object().childNamed("quilt"); }

bool isSeenToBed(const Character& sleeper) {
    return liesInBed(sleeper) && std::ranges::any_of(Main::chcc, [&](const Ref<Character>& one) {
               return one && one != &sleeper && isAwake(*one) && !isNurseOf(*one, sleeper) &&
                      isBedroomOf(sleeper, one->object().position());
           });
}

bool isBesideBed(const Character& who) {
    constexpr float near = 4, aFloor = 2, doorway = 0.2f;
    const vec3 here = who.object().position();
    return std::ranges::any_of(touchingSphere(here, near, seesItems), [&](const Ref<Collider>& thing) {
        const std::string& name = thing->object().name().text();
        if (name != "0bed" && !name.starts_with("kaguBed")) return false;
        const vec3 bed = thing->object().position();
        const Indoors room = indoorsAt(bed);
        return room ? room.holds(here, doorway) : std::abs(bed.y - here.y) < aFloor;
    });
}

bool livesIn(const Character& who, const Building& house) {
    if (const ObjectRef own = townHouseOf(who)) return own == house.object();
    const ObjectRef bed = isPlayer(who) ? who.main->pointAt(point::bed) : roomsOf(who).bed;
    return bed ? indoorsAt(bed->position()).house == &house : isPlayer(who);
}

bool isAtOwnHome(const Character& who) {
    const Indoors room = indoorsAt(who.object().position());
    return room && room.house->isHome && livesIn(who, *room.house);
}

bool isInPublic(const Character& who) {
    return !wearsForBathOrBed(who) && privacyOf(who) < Privacy::home && !isBesideBed(who);
}

namespace {
/// True if the camera looks up at somebody from the feet, whether they stand higher up, sit or lie.
bool isSeenFromFeet(const Character& who, vec3 eye) {
    constexpr float over = 1, aside = 60;  // metres above hips and feet, and degrees from the legs
    if (!who.anim) return false;
    const vec3 hips = who.playerHipmaster->position();
    const vec3 feet = (who.anim->bone(Bone::leftFoot)->position() + who.anim->bone(Bone::rightFoot)->position()) / 2.f;
    return eye.y - std::min(hips.y, feet.y) < over &&
           glm::dot(normalized(eye - hips), normalized(feet - hips)) > std::cos(glm::radians(aside));
}
}  // namespace

std::string whyNotLook(const Character& who, const Camera& view, Lens lens) {
    constexpr float known = 0.08f, near = 0.33f;  // share of the picture's height
    const vec3 eye = view.object().position();
    const float wide = 2 * std::tan(glm::radians(view.fieldOfView) / 2);
    const std::string privately =
        words("人が着替えたり休んだりする所は見ないよ", "I won't look where people bathe, change or sleep");
    const auto isPrivate = [](const Character& one) {
        const Privacy place = privacyOf(one);
        return place != Privacy::none && place != Privacy::home;
    };
    const auto whyNot = [&](const Character& one, float tall) -> std::string {
        if (isPrivate(one)) return privately;
        if (lens == Lens::openScope || tall < near) return {};
        if (isSeenFromFeet(one, eye)) return words("こちら側からは見ないよ", "Not from this side");
        if (lens == Lens::camera && one.sleep)
            return words("眠っている人を近くからは撮らないよ", "No pictures so near somebody asleep");
        return {};
    };
    if (isPrivate(who)) return privately;
    for (const Ref<Character>& one : Main::chcc) {  // including the dead
        if (!one || one == &who || one->isExit || !one->playerHipmaster) continue;
        const vec3 there = one->playerHipmaster->position();
        const float tall = 1.6f * one->object().size().y / (wide * std::max(glm::distance(eye, there), 0.1f));
        if (tall < known || !view.seesPoint(there)) continue;
        if (const std::string why = whyNot(*one, tall); !why.empty() && !isOutOfSight(eye, there)) return why;
    }
    return {};
}

bool mayVisit(const Character& who, const Character& host, float near) {
    const bool isWelcome =
        areOfOneAge(who, host) && (!who.main->isNight() || isOneOf(activityOf(who), {st::home, st::home2}));
    return isWelcome || !isHomeAt(host.object().position(), near);
}

namespace {
/// True if `who` may not go to this place while `other` is there. Two girls or two men may wait for each other in their
/// own changing room or restroom, but not in a bath or a cabin.
bool isClosedTo(const Character& who, const Character& other, vec3 place, float near) {
    const bool areAlike = who.sex == other.sex && areOfOneAge(who, other) && !isHunter(who);
    return isBathroom(place, near) && !(areAlike && isRoomFor(who.sex, place, near) && !touchesBath(place, near));
}
}  // namespace

bool mayFollow(const Character& who, const Character& other) {
    const bool arrests = who.state == st::gotoCapture && (isStaff(who.type) || who.type == sakura);
    if (arrests) return true;
    const vec3 there = other.object().position();
    if (isHunter(who)) return privacyAt(there) < Privacy::bedroom && !(isHomeAt(there) && isBesideBed(other));
    return !isClosedTo(who, other, there, 0) && mayVisit(who, other) && (!sleeperAt(there) || isNurseOf(who, other));
}

namespace {
/// The tub and the sleeper near a person, looked up once for all places that are checked.
struct Company {
    ObjectRef tub;
    Ref<Character> sleeper;

    explicit Company(vec3 place) : tub(tubAt(place)), sleeper(sleeperAt(place)) {}
};

bool isOutside(vec3 place, const Character& who, const Character& other, const Company& company) {
    constexpr float doorway = 0.8f;
    const auto& [tub, sleeper] = company;
    if (tub && !isOutOfSight(place + up, tub->position() + up)) return false;
    if (sleeper &&
        (isBedroomOf(*sleeper, place, doorway) || !isOutOfSight(place + up, sleeper->object().position() + up)))
        return false;
    if (const Indoors room = indoorsAt(place); room && room.room->name.find("bath") != std::string::npos) return false;
    return !isClosedTo(who, other, place, doorway);
}

/// True if nobody else stands here or is about to.
bool isFree(vec3 place, const Character& who) {
    constexpr float body = 0.7f;
    return std::ranges::none_of(Main::chcc, [&](const Ref<Character>& one) {
        return one && one != &who && isAlive(*one) &&
               std::min(flatDistance(one->object().position(), place), flatDistance(one->goalPos, place)) < body;
    });
}
}  // namespace

bool isOutside(const Character& who, const Character& other) {
    return isOutside(who.object().position(), who, other, Company(other.object().position()));
}

vec3 placeOutside(const Character& who, const Character& other) {
    constexpr float farthest = 16, step = 0.8f;
    const vec3 here = who.object().position(), there = other.object().position();
    vec3 from, best = here, ground;
    if (!nav::nearest(there, 2, from)) return here;
    const Company company(there);
    if (isOutside(here, who, other, company)) {  // outside the door through which the person would enter
        const nav::Path way = nav::findPath(from, here);
        for (size_t i = 1; i < way.corners.size(); i++) {
            const vec3 corner = way.corners[i - 1], next = way.corners[i];
            const int steps = int(std::ceil(glm::distance(corner, next) / step));
            for (int n = 0; n < steps; n++)
                if (const vec3 place = glm::mix(corner, next, float(n) / float(steps));
                    isOutside(place, who, other, company) && isFree(place, who))
                    return place;
        }
        return here;
    }
    float least = 2 * farthest;
    for (float away = step; away < std::min(farthest, least); away += step)
        for (float turn = 0; turn < 360; turn += glm::degrees(step / away)) {
            if (!nav::nearest(there + yaw(turn) * vec3(0, 0, away), 0.3f, ground)) continue;
            if (!isOutside(ground, who, other, company) || !isFree(ground, who)) continue;
            const nav::Path way = nav::findPath(from, ground);
            if (!way.endsShort && way.length() < least) least = way.length(), best = ground;
        }
    return best;
}
