#include "world/rides/traffic.h"

#include <numeric>

#include "character/everybody.h"
#include "character/unobserved.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/markers.h"
#include "world/rides/hum.h"
#include "world/rides/parking.h"
#include "world/rides/rides.h"

namespace {
ComponentType<CarAI> traffic("CarAI");
ComponentType<Car> cars("Car");

constexpr RoadUser::Size carSize{2, 0.85f};
constexpr float corner = 9;    ///< metres from the middle of a crossing to the line where vehicles wait
constexpr float distance = 1;  ///< metres that stay free between two vehicles
constexpr float farAhead = 100;

/// The corners to which the streets lead from each corner; -1 none.
constexpr int exits[16][3] = {{1, 7, -1},   {2, 6, 0},    {3, 5, 1},   {4, 2, -1},  {5, 11, 3},  {6, 10, 2},
                              {7, 1, -1},   {8, 0, -1},   {9, 15, 7},  {10, 14, 8}, {11, 13, 5}, {12, 4, 10},
                              {13, 11, -1}, {14, 10, 12}, {15, 9, 13}, {8, 14, -1}};

Ref<CarAI> streets() {
    static Ref<CarAI> known;
    if (!known)
        if (ObjectRef found = find("/CarAI")) known = found->get<CarAI>();
    return known;
}

/// Offset from the middle of the street to the lane for this direction, clear of the tram's rails.
vec3 laneOf(vec3 along) { return rightOf(along) * 2.45f; }

/// Metres between the bumpers of two vehicles. A large number if the other isn't in front of this one.
float gapTo(const RoadUser& me, const RoadUser& other) {
    if ((me.size.onRails || other.size.onRails) && !other.parked) return farAhead;
    constexpr float roof = 2.5f;  // a thing higher up is in nobody's way
    if (other.at.y - me.at.y > roof) return farAhead;
    const vec3 way = flat(other.at - me.at);
    const float ahead = glm::dot(way, me.ahead);
    if (ahead <= 0 || ahead > 40) return farAhead;
    const float same = glm::dot(other.ahead, me.ahead), along = std::abs(same),
                across = std::sqrt(std::max(0.f, 1 - along * along));
    // Oncoming vehicles keep to their lane, however askew this one is at the end of a turn. Otherwise it would wait for
    // one that waits for this corner to become free.
    const bool oncoming = same < -0.8f && !other.parked;
    const float wide = other.size.width * along + (oncoming ? 0.f : other.size.length * across);
    const float deep = other.size.length * along + other.size.width * across;
    const float berth = other.parked ? 0.15f : 0;
    if (std::abs(glm::dot(way, rightOf(me.ahead))) > me.size.width + wide + berth) return farAhead;
    return ahead - me.size.length - deep - distance;
}

/// Metres to the line before a crossing that another vehicle occupies. Takes the crossing for this vehicle if it is
/// free.
float wayToCorner(const RoadUser& me, vec3 middle, const Component*& owner) {
    const vec3 way = flat(middle - me.at);
    const float away = glm::length(way), whole = me.size.length + corner + (me.size.onRails ? 2.f : 0);
    const bool behind = glm::dot(way, me.ahead) < 0;
    if (away > whole + 4 || (behind && away > whole)) {
        if (owner == me.who) owner = nullptr;
        return farAhead;
    }
    constexpr float heldUp = 3;  // seconds; a vehicle that is held up by something else gives up the crossing
    if (owner == me.who && away >= whole && me.stands > heldUp)
        owner = nullptr;
    else if (!owner)
        owner = me.who;
    return owner == me.who ? farAhead : std::max(0.f, away - whole);
}
}  // namespace

bool isOnStreet(vec3 at) {
    constexpr float kerb = 4.3f, roof = 2;
    const Ref<CarAI> all = streets();
    if (!all || all->pt.size() < std::size(exits) || std::abs(at.y) > roof) return false;
    for (size_t p = 0; p < std::size(exits); p++)
        for (int exit : exits[p]) {
            if (exit < 0) continue;
            const vec3 from = all->pt[p]->position(), to = all->pt[size_t(exit)]->position();
            if (flatDistance(at, nearestBetween(from, to, at)) < kerb) return true;
        }
    return false;
}

RoadUser& roadUser(const Component& who, RoadUser::Size size) {
    static RoadUser alone;
    Ref<CarAI> all = streets();
    if (!all) return alone = {&who, who.object().position(), who.object().forward(), size};
    for (RoadUser& one : all->users)
        if (one.who == &who) return one;
    return all->users.emplace_back(RoadUser{&who, who.object().position(), who.object().forward(), size});
}

void leaveRoad(const Component& who) {
    Ref<CarAI> all = streets();
    if (!all) return;
    std::erase_if(all->users, [&](const RoadUser& one) { return one.who == &who; });
    for (const Component*& owner : all->crossing)
        if (owner == &who) owner = nullptr;
}

namespace {
/// True if the parked thing would hit a person or vehicle when it rolls this way.
bool isTaken(const RoadUser& parked, vec3 towards) {
    constexpr float step = 0.3f, body = 0.3f;
    auto meets = [&](const RoadUser& other) {
        const vec3 way = flat(other.at - parked.at), right = rightOf(parked.ahead);
        const float along = std::abs(glm::dot(other.ahead, parked.ahead)),
                    across = std::sqrt(std::max(0.f, 1 - along * along));
        const float length = parked.size.length + other.size.length * along + other.size.width * across,
                    width = parked.size.width + other.size.width * along + other.size.length * across;
        auto touches = [&](vec3 from) {
            return std::abs(glm::dot(from, parked.ahead)) < length && std::abs(glm::dot(from, right)) < width;
        };
        return std::abs(other.at.y - parked.at.y) < 2 && !touches(way) && touches(way - towards * step);
    };
    for (const RoadUser& other : streets()->users)
        if (other.who != parked.who && meets(other)) return true;
    for (const Character& who : everybody())
        if (!who.object().parent() && meets({&who, who.object().position(), {0, 0, 1}, {body, body}})) return true;
    return false;
}

/// The direction in which a parked thing rolls out of the way: to the nearer kerb, on a crossing to the nearest corner,
/// otherwise to another free side. No direction while people block all sides.
vec3 sideFor(const RoadUser& me, const RoadUser& parked) {
    vec3 across = rightOf(me.ahead), along(0), middle = me.at - (me.size.onRails ? vec3(0) : laneOf(me.ahead));
    for (const ObjectRef& crossing : streets()->pt)
        if (flatDistance(crossing->position(), parked.at) < corner)
            across = {1, 0, 0}, along = {0, 0, 1}, middle = crossing->position();
    if (glm::dot(parked.at - middle, across) < 0) across = -across;
    if (glm::dot(parked.at - middle, along) < 0) along = -along;
    constexpr float turns[] = {0, 180, 45, -45, 135, -135};
    for (size_t i = 0; i < std::size(turns); i++)
        if (const vec3 side = yaw(turns[(parked.failed + i) % std::size(turns)]) * normalized(across + along);
            !isTaken(parked, side))
            return side;
    return vec3(0);
}
}  // namespace

// Parked things roll to the kerb after somebody has waited three seconds for them, and try another side where they are
// blocked. After a minute they are put beside the street, as soon as the player doesn't see it.
vec3 pushedAside(RoadUser& parked, float seconds) {
    constexpr float patience = 3, further = 0.4f, muchPatience = 60, pace = 1.2f;
    parked.parked = true;
    if (std::exchange(parked.isWaitedFor, false))
        parked.hinders += seconds;
    else
        parked.hinders = std::max(std::min(parked.hinders, patience + further) - seconds, 0.f);
    if (parked.hinders <= 0) parked.aside = vec3(0), parked.failed = 0;
    if (parked.hinders > muchPatience && !isSeen(parked.who->object())) {
        parked.hinders = patience;  // or it would search again in every frame
        if (const std::optional<vec3> place = placeBesideStreet(parked)) return flat(*place - parked.at);
    }
    if (parked.hinders < patience || parked.aside == vec3(0)) return vec3(0);
    if (parked.stands > 2 * patience || isTaken(parked, parked.aside)) {
        parked.aside = vec3(0);
        parked.failed++;
        parked.stands = 0;
    }
    return parked.aside * (pace * seconds);
}

float freeWay(const RoadUser& me) {
    Ref<CarAI> all = streets();
    if (!all) return farAhead;
    float free = farAhead;
    for (RoadUser& other : all->users) {
        if (other.who == me.who) continue;
        const float gap = gapTo(me, other);
        constexpr float waiting = 4;
        if (other.parked && gap < waiting) {
            // One direction for everybody who waits, so that it doesn't roll to and fro.
            if (other.aside == vec3(0)) other.aside = sideFor(me, other);
            if (!other.isWaitedFor && other.hinders <= 0) other.stands = 0;
            other.isWaitedFor = true;
        }
        free = std::min(free, gap);
    }
    for (size_t p = 0; p < std::min(all->pt.size(), all->crossing.size()); p++)
        free = std::min(free, wayToCorner(me, all->pt[p]->position(), all->crossing[p]));
    return std::max(free, 0.f);
}

Ref<Character> somebodyBefore(const RoadUser& me, float reach) {
    for (Character& who : everybody()) {
        const vec3 way = who.object().position() - me.at;
        if (std::abs(way.x) > 12 || std::abs(way.z) > 12 || std::abs(way.y) > 2 || isSteered(who)) continue;
        const float ahead = glm::dot(way, me.ahead) - me.size.length;
        if (ahead < -0.5f || ahead > reach || std::abs(glm::dot(way, rightOf(me.ahead))) > me.size.width + 0.35f)
            continue;
        if (!who.isBus && !carrierOf(who)) return who;
    }
    return nullptr;
}

float wayToPlayer(const RoadUser& me) {
    const Ref<Character> player = person(Character::playerNo);
    if (!player || Main::Auto || player->isMobile || player->object().parent()) return farAhead;
    const vec3 way = player->object().position() - me.at;
    const float ahead = glm::dot(way, me.ahead);
    if (std::abs(way.y) > 2 || ahead < 0 || std::abs(glm::dot(way, rightOf(me.ahead))) > me.size.width + 0.35f)
        return farAhead;
    constexpr float respect = 0.7f;
    return std::max(0.f, ahead - me.size.length - respect);
}

namespace {
/// True for a vehicle in motion that neither carries the player nor is driven by them.
bool passesBy(const RoadUser& one) {
    constexpr float halts = 0.5f;  // seconds; a short stop at a corner still counts as motion
    if (!one.who || one.parked || one.stands >= halts) return false;
    const Ref<Character> player = person(Character::playerNo);
    const Object& vehicle = one.who->object();
    return !player || !(player->object().isBelow(vehicle) || vehicle.isBelow(player->object()));
}
}  // namespace

ObjectRef drivingBy(const Object& part) {
    if (const Ref<CarAI> all = streets())
        for (const RoadUser& one : all->users)
            if (passesBy(one) && part.isBelow(one.who->object())) return ObjectRef(one.who->object());
    return {};
}

std::vector<ObjectRef> drivingThrough(vec3 eye) {
    constexpr float roof = 3.5f, leaves = 0.5f;  // metres
    std::vector<ObjectRef> found;
    if (const Ref<CarAI> all = streets())
        for (const RoadUser& one : all->users) {
            const vec3 way = eye - one.at;
            if (passesBy(one) && way.y > 0 && way.y < roof &&
                std::abs(glm::dot(way, one.ahead)) < one.size.length + leaves &&
                std::abs(glm::dot(way, rightOf(one.ahead))) < one.size.width + leaves)
                found.push_back(ObjectRef(one.who->object()));
        }
    return found;
}

void CarAI::onStart() { pt = listed(object(), "pt"); }

void CarAI::onFrame() {
    constexpr float still = 0.001f;
    if (const Ref<Main> main = gameManager(); main && main->pause) return;
    for (RoadUser& one : users) {
        one.stands = glm::distance(one.at, one.was) > still ? 0 : one.stands + frameTime;
        one.was = one.at;
    }
}

void CarAI::makeCars() {
    const Ref<Main> main = gameManager();
    if (!main) return;
    carMax = main->env1.cars;
    std::vector<int> corners(pt.size());
    std::iota(corners.begin(), corners.end(), 0);
    cars.clear();
    for (int i = 0; i < carMax && !corners.empty(); i++) {  // each car starts at a corner of its own
        const auto chosen = corners.begin() + randomInt(0, int(corners.size()) - 1);
        ObjectRef car = create(chance(0.5f) ? "Car" : "Car2", object());
        if (!car) return;
        car->setPosition(pt[size_t(*chosen)]->position());
        car->getOrAdd<Car>()->old = *chosen;
        corners.erase(chosen);
        cars.push_back(car);
    }
}

int Car::exitOf(int point, int from) const {
    int found[3], count = 0;
    for (int exit : exits[point])
        if (exit >= 0 && exit != from) found[count++] = exit;
    return count ? found[randomInt(0, count - 1)] : from;
}

void Car::onStart() {
    main_ = gameManager();
    rb = object().get<Body>();
    cars_ = streets();
    if (!main_ || !cars_ || cars_->pt.size() < std::size(exits) || old < 0) return;
    if (rb) rb->setKinematic(true);
    next = exitOf(old, -1);
    after_ = exitOf(next, old);
    speed = randomFloat(8, 12);
    const vec3 from = cars_->pt[size_t(old)]->position(),
               along = normalized(cars_->pt[size_t(next)]->position() - from);
    object().setPose(from + along * (corner + carSize.length + 1), yaw(yawOf(along)));
}

void Car::onDestroy() { leaveRoad(*this); }

RoadUser& Car::tellOthers() {
    RoadUser& me = roadUser(*this, carSize);
    me.at = object().toWorld({offset.x, 0, offset.z});
    me.ahead = object().forward();
    return me;
}

/// Makes the wreck an obstacle that others push aside.
void Car::lieInWay() {
    const vec3 step = pushedAside(tellOthers(), stepTime());
    if (glm::length(step) > 1)
        object().setPosition(object().position() + step);
    else if (rb && step != vec3(0))
        rb->setVelocity(step / stepTime());
}

void Car::onFrame() {
    if (!main_ || main_->pause || !cars_ || old < 0) return;
    if (hp <= 0) return lieInWay();
    if (main_->fpsNow < 5) return;
    stopFlag ? stepOneIn(1) : stepAsSeen(object());  // a waiting car has to report that in every frame
    RoadUser& me = tellOthers();
    if ((timer -= stepTime()) <= 0) {
        timer = 0.1f;
        stopFlag = false;
        lookOut(me);
    }
    const float free = freeWay(me);
    if (free < 3) stopFlag = true;
    brake = std::clamp(brake * std::pow(stopFlag ? 0.9f : 1.1f, stepTime() / frameTime), 0.1f, 1.f);
    if (brake > 0.1f || !stopFlag)
        driveOn(me, std::min(stepTime() * speed * Main::speed2 * Main::speed4 * brake, free));
    runOver(me);
}

/// Stops for a person on the road. After two seconds the person is asked to step aside.
void Car::lookOut(const RoadUser& me) {
    Ref<Character> walker = somebodyBefore(me, 3.5f);
    if (walker && walker->no != waitsFor_) {
        stopFlag = true;
        timer = 2;
    } else if (walker && walker->makesRoom == vec3(0)) {
        const vec3 side = rightOf(me.ahead);
        const float where = glm::dot(walker->object().position() - me.at, side);
        walker->makesRoom = side * std::copysign(1.6f, where);
        stopFlag = true;
        timer = 1;
    }
    waitsFor_ = walker ? walker->no : -1;
}

void Car::driveOn(RoadUser& me, float step) {
    const auto point = [&](int number) { return cars_->pt[size_t(number)]->position(); };
    constexpr float sight = 4.5f, stride = 0.4f, circle = 3.4f;  // metres; `circle` is the smallest turning radius
    while (step > 0) {
        vec3 along = normalized(flat(point(next) - point(old)));
        const vec3 then = normalized(flat(point(after_) - point(next)));
        // The point where the lanes of both streets meet.
        const vec3 meet = point(next) + laneOf(along) + (glm::dot(along, then) > 0.9f ? vec3(0) : laneOf(then));
        const float left = glm::dot(flat(meet - me.at), along);
        if (left < 10) speed = std::min(speed, 5.f);
        if (left < circle) {
            old = next;
            next = after_;
            after_ = exitOf(next, old);
            speed = randomFloat(8, 12);
            along = then;
        }
        const vec3 start = point(old) + laneOf(along);
        const vec3 aim = start + along * (glm::dot(flat(me.at - start), along) + sight);
        const float part = std::min(step, stride);
        const quat turn =
            rotateTowards(yaw(yawOf(me.ahead)), yaw(yawOf(flat(aim - me.at))), glm::degrees(part / circle));
        me.ahead = turn * vec3(0, 0, 1);
        me.at += me.ahead * part;
        step -= part;
    }
    const quat turn = yaw(yawOf(me.ahead));
    object().setPose(vec3(me.at.x, 0, me.at.z) - turn * vec3(offset.x, 0, offset.z), turn);
}

void Car::runOver(const RoadUser& me) {
    Ref<Character> player = person(Character::playerNo);
    if (!player || Main::Auto || player->isBus || player->isMobile || player->object().parent()) return;
    const vec3 at = player->object().position(), way = at - me.at;
    const bool hits = std::abs(way.y) < 1.3f && std::abs(glm::dot(way, me.ahead)) < carSize.length + 0.3f &&
                      std::abs(glm::dot(way, rightOf(me.ahead))) < carSize.width + 0.25f;
    const bool isFast = brake > 0.3f;
    if (hits && isFast && !struck_) player->getDamage2(-1, "player", at, me.ahead, 40, 10);
    struck_ = hits;
    if (!hits || !isFast || !player->cc) return;
    constexpr float quick = 6;  // metres per second, to the side of the car
    const vec3 side = rightOf(me.ahead);
    player->cc->move(side * std::copysign(quick * stepTime(), glm::dot(way, side)));
}

void Car::fire(vec3 direction, float power) {
    auto push = [&] {
        if (rb) rb->push((direction + vec3(0, 1, 0)) * (0.2f * power));
    };
    if (hp <= 0) return push();
    hp -= power;
    const vec3 middle = object().toWorld(offset);
    Main::pointText("-" + formatNumber(power, power == std::floor(power) ? 0 : 1), 0xFFFF00, middle);
    auto effect = [&](const char* name, float lasts) {
        ObjectRef made = create(name, object());
        if (!made) return made;
        made->setLocalPosition(offset);
        destroy(made, lasts);
        return made;
    };
    if (hp <= 5 && !flagSmoke) {
        flagSmoke = true;
        effect("Smoke", 20);
    }
    if (hp <= 0) {
        if (rb) {  // the wreck is a loose thing like others
            rb->setKinematic(false);
            rb->setGravity(true);
        }
        leaveRoad(*this);  // and frees the crossing it was on
        if (const Ref<Hum> engine = object().getBelow<Hum>()) engine->setEnabled(false);
        if (ObjectRef blast = effect("Explosion", 6)) blast->setLocalSize(vec3(5));
        effect("Eff_Fire_Fix", 30);
        if (main_) main_->playSound(Main::se34);
    }
    push();
}
