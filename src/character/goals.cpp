// Chooses destinations: places to flee to, to wander to and to sit on. The caller plans the walk.
#include "character/bystanders.h"
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/scenery/building.h"
#include "world/seats.h"

namespace {
constexpr float sameFloor = 0.3f;  ///< metres up or down that still count as the same floor

vec3 within(float distance, float height) {
    float x = randomFloat(-distance, distance), y = randomFloat(-height, height);
    return {x, y, randomFloat(-distance, distance)};
}

/// True if the way leads from outside into a home. Places on its roof count, since paths to them end in the rooms
/// below.
bool leadsIntoHome(vec3 from, vec3 to) { return isHomeAt(to) ? !isHomeAt(from) : isOnHome(to); }

/// The first random point that is far enough away, in an allowed direction, and near walkable ground. `base` if there
/// is none after so many tries.
template <class Fits>
vec3 pick(int tries, vec3 base, float distance, float height, const quat& axes, Fits fits) {
    vec3 found;
    while (tries-- > 0) {
        vec3 offset = within(distance, height), point = base + axes * offset;
        if (glm::length(offset) >= distance / 2 && fits(point) && nav::nearest(point, 3, found, nav::open) &&
            !leadsIntoHome(base, found))
            return found;
    }
    return base;
}

/// Checks that a direction leads away from the danger.
struct AwayFromThreat {
    vec3 here, danger{0};
    explicit AwayFromThreat(const Character& who) : here(who.object().position()) {
        for (int no2 : {who.murderNo, who.deadNo, who.targetNo})
            if (Ref<Character> threat = person(no2)) {
                danger = threat->object().position() - here;
                break;
            }
    }
    bool operator()(vec3 point) const { return glm::dot(point - here, danger) <= 0.2f; }
};
}  // namespace

vec3 Character::getEscapePos(float dis) {
    return pick(30, object().position(), dis, dis, quat(1, 0, 0, 0), AwayFromThreat(*this));
}

vec3 Character::getEscapePos(vec3 pos0, float dis) {
    return pick(30, pos0, dis, sameFloor, quat(1, 0, 0, 0), AwayFromThreat(*this));
}

vec3 Character::getPosInSight(float dis) {
    const vec3 eyes(0, 1.4f, 0), here = object().position();
    for (int tries = 0; tries < 20; tries++)
        if (const vec3 point = getEscapePos(dis); !isPassage(point) && !lineBlocked(here + eyes, point + eyes))
            return point;
    return here;  // surrounded by walls
}

vec3 Character::getZombieNextPos(float dis) {
    return pick(20, object().position(), dis, dis, object().rotation(), [](vec3) { return true; });
}

void Character::getEscapeGoalPos() {
    enum { spots = 4, teachers, restroom, love, desk, away, farAway };  // the first few are known places
    goal = nullptr;
    int refuge = randomInt(0, farAway);
    const Ref<Character> dear = person(LoveMaxNo);
    const bool canHelp = dear && dear != this && !dear->zomFlag && !dear->isDead && murderNo != LovedMaxNo;
    if ((refuge == restroom && sex == 1) || (refuge == love && !canHelp) || (refuge == desk && !main)) refuge = farAway;
    if (refuge <= spots) {
        goal = landmark(main2, mark::freeTimeSpots + size_t(refuge));
    } else if (refuge == teachers) {
        showTalkText(words("先生！", "Teacher!"));
        goal = find("/School/TeacherRoom/Chair");
    } else if (refuge == restroom) {
        goal = toilet03;
    } else if (refuge == love) {
        showTalkText(words("助けて", "Help me"));
        goalPos = dear->object().position();
    } else if (refuge == desk) {
        goal = main->getMyDesk(no);
    } else {
        goalPos = getEscapePos(refuge == away ? 10 : 20);
    }
}

void Character::getSeat() {
    seat.giveBack();
    const int range = std::min(int(Main::freeSeat.size()), state == st::gotoShop ? 31 : 11);
    for (int tries = 10 * range; tries > 0 && !seat; tries--)
        seat = takeSeat(*this, Main::freeSeat[size_t(randomInt(0, range - 1))]);
    goal = seat ? seat.place : main ? getMySeat() : nullptr;
}
