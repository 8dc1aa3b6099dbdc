/*
 * Drives a bus round a closed line of points and takes people on and off at the stops. Each frame,
 * onFrame counts down a halt, looks for somebody on the road and then calls moveOn, which reports
 * the bus to the traffic and steers to the next point. stopFlag and greenTimer serve both kinds of
 * halt, at stops and for walkers, while index is the point ahead. The free functions put people,
 * the player and their company aboard; they also serve other vehicles, and they record the floor
 * in the fields of each standing passenger.
 */
#include "world/rides/bus.h"

#include "character/aboard.h"
#include "character/bystanders.h"
#include "character/everybody.h"
#include "combat/bodies.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/scene/scene.h"
#include "npc/activities.h"
#include "social/company.h"
#include "social/conversations.h"
#include "ui/texts.h"
#include "ui/windows.h"
#include "world/landmarks.h"
#include "world/rides/public_cars.h"
#include "world/rides/rides.h"
#include "world/rides/traffic.h"

namespace {
ComponentType<bus> type("Bus");

// reach is how near, in metres, people must be to get aboard. Above neededBreak, hunger or an urge
// ends the ride in town.
constexpr float reach = 6, neededBreak = 75;
constexpr RoadUser::Size size{5.5f, 1.25f};

// The land between z = -160 and z = 0 is neither town nor seaside, so arrivesFor lets nobody off
// there.
bool isTown(vec3 at) { return at.z > 0; }
bool isSeaside(vec3 at) { return at.z < -160; }

bool canRide(const Character& who) { return isAwake(who) && !who.freeze && !isBornZombie(who.type) && !isSteered(who); }

/// What a passenger does after getting off at this stop; -1 if they stay aboard.
int arrivesFor(const Character& who, vec3 at) {
    if (who.talkingNo == Character::playerNo) return -1;  // they miss their stop while they talk to the player
    // Company stays aboard as long as its leader does, even if somebody is hungry.
    if (Ref<Character> leader = person(who.leaderNo); leader && leader->isBus && comesAlong(who, *leader)) return -1;
    if (isTown(at) && (who.hungry > neededBreak || who.urine > neededBreak)) return st::freetime;
    const int state = activityOf(who);
    // A call to the seaside is answered at the sea, and other calls in the town.
    const bool isAskedToSea = state == st::Call && isSeaside(who.goalPos);
    // Called away: they get off here.
    if (!goesOnAboard(who, state) && (isAskedToSea ? isSeaside(at) : isTown(at))) return state;
    if (state != st::mobile) return -1;
    // People on their way to the sea stay aboard in town; everybody else who travels gets off
    // there, with freetime if no next state is set.
    if (who.nextState == st::sea) return isSeaside(at) ? int(st::sea) : -1;
    if (!isTown(at)) return -1;
    return who.nextState >= 0 ? who.nextState : int(st::freetime);
}

/// Moves a person who waits farther back in the crowd up to the door.
void stepUp(Character& who, const Object& bus) {
    constexpr float crowd = 16;
    // isGoal is cleared below, so a second call doesn't send the same person off again while they
    // are still walking.
    if (glm::distance(who.object().position(), bus.position()) > crowd || !who.isGoal) return;
    who.goal = nullptr;
    who.goalNo = -1;
    who.goalPos = bus.position() + bus.right() * 2.4f;
    who.speed = 3;
    who.isGoal = who.isGoal2 = false;
    who.calcPath();
}

/// A free place at the windows; none if the bus is full.
std::optional<vec3> findRoom(const Character& who, const Object& vehicle) {
    // The vehicle must be in the table of public cars, since the result is used unchecked.
    const vec3 aisle = publicCar(vehicle.name().text())->aisle;
    return standingRoom(who, vehicle, {randomFloat(-aisle.x, aisle.x), aisle.y, randomFloat(-aisle.z, aisle.z)});
}

void boardFloor(Character& who, const ObjectRef& vehicle, vec3 place, int state, int next) {
    who.showTalkText("");
    // People face the window on their own side: left of the middle they look left.
    board(who, vehicle, place, yaw(place.x < 0 ? -90 : 90));
    standOnFloor(who, *vehicle);
    // Both states are set before newGoal, which must come last.
    who.state = state;
    who.nextState = next;
    who.newGoal();
}
}  // namespace

void bus::read(const Data& data) { wayPath_ = data.text("way", wayPath_); }

void bus::onStart() {
    main_ = gameManager();
    way.clear();
    if (ObjectRef line = find(wayPath_))
        for (Object& point : line->children()) way.push_back(point);
    stopFlag = false;
    greenTimer = 0;
    // The bus starts at the first point. Without a line, way stays empty and onFrame does nothing.
    if (!way.empty()) object().setPosition(way[0]->position());
}

void bus::onFrame() {
    if (!main_ || main_->pause || way.empty()) return;
    if (greenTimer > 0) {
        greenTimer -= frameTime;
    } else {
        if (stopFlag && isStop(index - 1)) rideNPC();  // takes people who arrived during the stop
        stopFlag = false;
    }
    looks_ -= frameTime;
    if (!stopFlag && looks_ <= 0) {
        looks_ = 0.1f;
        const RoadUser me{this, object().position(), object().forward(), size};
        Ref<Character> walker = somebodyBefore(me, 4);
        // Halts once for each walker. If the same person still stands there after the 2 seconds,
        // the bus doesn't halt for them again; when the road is clear, they are forgotten.
        if (walker && walker->no != waitsFor_) halt(2);
        waitsFor_ = walker ? walker->no : -1;
    }
    moveOn();
}

// Adding the size before the remainder keeps the result from being negative: with 10 points and
// index 0 it is 9. The way must not be empty.
int bus::lastPoint() const { return (index + int(way.size()) - 1) % int(way.size()); }

bool bus::standsAtStop() const {
    // stopFlag alone isn't enough, because the bus also halts for walkers between stops.
    if (way.empty() || !stopFlag || !isStop(lastPoint())) return false;
    return flatDistance(way[size_t(lastPoint())]->position(), object().position()) < 2;
}

std::string bus::stopWords() const {
    if (way.empty()) return {};
    const int points = int(way.size());
    const bool stands = standsAtStop();
    // Searches from here round the loop, so the way must have at least one stop.
    int stop = stands ? lastPoint() : index;
    while (!isStop(stop)) stop = (stop + 1) % points;
    if (isSeaside(way[size_t(stop)]->position()))
        return stands ? words("ここは海", "This is the sea") : words("次は海", "Next stop: the sea");
    return stands ? words("ここは町", "This is the town") : words("次は町", "Next stop: the town");
}

void bus::halt(float seconds) {
    // The bus has to gain speed again after the halt.
    speed = 0;
    stopFlag = true;
    greenTimer = seconds;
}

void bus::moveOn() {
    RoadUser& me = roadUser(*this, size);
    // The entry is brought up to date during a halt too, before the return below.
    me.at = object().position(), me.ahead = object().forward();
    const vec3 to = way[size_t(index)]->position() - me.at;
    const float distance = flatDistance(to, vec3(0)), change = 5 * frameTime;
    // Speeds up to 6, which takes 1.2 seconds from standing, and slows within 4 metres of a point.
    // There it keeps at least 2, so it doesn't stall before it arrives.
    if (!stopFlag) speed = distance < 4 ? std::clamp(speed - change, 2.f, 6.f) : std::min(speed + change, 6.f);
    // The bus moves along its own direction and may miss a point in a curve. A near point that
    // lies behind counts as reached, so the bus doesn't circle round it.
    const bool passed = distance < 4 && glm::dot(to, me.ahead) < 0;
    if (distance < 0.5f || passed) {
        if (isStop(index)) {
            // Must come before index moves on, and before the halt, during which late arrivals can
            // walk up. onFrame calls it again when the time is over.
            rideNPC();
            halt(5);
        }
        index = (index + 1) % int(way.size());
    }
    if (stopFlag) return;
    // With a clear way of 1 metre before the player, the speed is at most 2.
    speed = std::min(speed, 2 * wayToPlayer(me));
    // At full speed this makes 9 metres per second, cut to the free way ahead.
    const float step = std::min(1.5f * speed * frameTime, freeWay(me));
    if (step <= 0) {
        speed = 0;
        return;
    }
    const quat look = lookRotation(way[size_t(index)]->position() - me.at, object().rotation());
    const quat turned = blend(object().rotation(), look, 3 * frameTime);
    // The slope is taken over at once, but the turn to the side is gradual, and the bus never
    // leans.
    object().setRotation(euler(eulerOf(look).x, eulerOf(turned).y, 0));
    object().setPosition(me.at + object().forward() * step);
}

void bus::rideNPC() {
    if (!main_) return;
    const vec3 at = object().position();
    for (Character& who : everybody()) {
        if (!canRide(who)) continue;
        if (who.isBus) {
            // Passengers of other vehicles also have isBus set, so the carrier is compared.
            const int next = carrierOf(who) == object() ? arrivesFor(who, at) : -1;
            if (next < 0) continue;
            if (who.isCommunicate) who.stopTaklingEachOther();
            getOff(who);
            who.state = next;
            who.newGoal();
        } else if (isOneOf(who.state, {st::busStop1, st::busStop2})) {
            // At 10 metres a person walks up to the door, and at 20 stepUp leaves them where they
            // are.
            if (glm::distance(who.object().position(), at) > reach)
                stepUp(who, object());
            else if (const std::optional<vec3> room = findRoom(who, object()))  // otherwise they wait for the next bus
                boardFloor(who, object(), *room, st::mobile, who.state == st::busStop1 ? int(st::sea) : who.nextState);
        }
    }
}

bool goesOnAboard(const Character& who, int state) {
    const Ref<Character> caller = state == st::Call ? person(who.reportNo) : nullptr;
    // Somebody called from outside the bus has to get off, although st::Call is among the states
    // below that go on aboard.
    if (caller && who.busName == "bus" && carrierOf(*caller) != carrierOf(who))
        return false;  // the caller waits elsewhere
    const bool isUrgent = hasTrait(state, isEmergency) && state != st::gotoPrison;
    return isUrgent || isOneOf(state, {st::mobile, st::FollowMe, st::Call, st::attack});
}

void standOnFloor(Character& who, const Object& vehicle) {
    const vec3 room = publicCar(vehicle.name().text())->aisle;
    who.rideRangeX = room.x;
    who.rideRangeZ = room.z;
    who.rideFloorY = room.y;
    who.isBus = true;
    who.busName = vehicle.name().text();
}

void boardBus(Character& who, int state, int next) {
    const ObjectRef vehicle = find("/bus");
    if (!vehicle) return;
    // In a full bus the person still gets aboard, at the corner of the aisle.
    boardFloor(who, vehicle, findRoom(who, *vehicle).value_or(publicCar("bus")->aisle), state, next);
}

void takeCompanyAboard(Character& leader, const ObjectRef& car) {
    gatherCompany(leader);
    std::string left;  // names of people who are too far away or find no room
    for (const Ref<Character>& each : companyOf(leader)) {
        Character& who = *each;
        if (who.isBus || who.strapped) continue;
        if (!isAwake(who) || who.freeze) continue;
        const bool walksIn = hasDoors(car->name().text());
        const std::optional<vec3> room = walksIn ? findRoom(who, *car) : std::nullopt;
        // Distance is measured to the leader, not to the car, so the leader must not have boarded
        // yet.
        if (glm::distance(who.object().position(), leader.object().position()) > reach || (walksIn && !room)) {
            addName(left, who);
            continue;
        }
        if (walksIn) {
            boardFloor(who, car, *room, st::FollowMe, -1);
        } else if (!sitInCar(who, car, 1)) {  // one seat stays free for the leader
            // These people speak for themselves and aren't named in the leader's message.
            who.exclaim(car->name() == "FerrisWheel"
                            ? words("席がないから\nここで待ってるね", "No seat for me.\nI'll wait here")
                            : words("席がないから\n走ってくね", "No seat for me.\nI'll run along"));
            continue;
        }
        rideWith(who, leader);
    }
    if (!left.empty())
        leader.showMessage(filled(words("置いてきた人: {names}", "Left behind: {names}"), {{"names", left}}));
}

void boardBusWithCompany(Character& player) {
    const ObjectRef vehicle = find("/bus"), seat = find("/bus/seat");
    if (!vehicle || !seat) return;
    // The player may board while the bus is out of sight, so the screen goes dark for a moment.
    constexpr float inSight = 15;
    if (glm::distance(vehicle->position(), player.object().position()) > inSight)
        player.main->start(thinAway("Dark", 1.2f));
    // Comes before the player takes the seat, while their company is still near them.
    takeCompanyAboard(player, vehicle);
    // Kept from before boarding, so that a person who is dragged along is moved by the same
    // distance as the player.
    const vec3 from = player.object().position();
    board(player, seat, vec3(0));
    // The player sits and doesn't pass through standOnFloor, so these fields are set here;
    // stopLine reads them.
    player.isBus = true;
    player.busName = "bus";
    if (Ref<Character> other = person(draggedBy(player))) {
        other->object().setPosition(other->object().position() + player.object().position() - from);
        board(*other, seat);
        rideWith(*other, player);
    }
}

// Empty for anybody who isn't on the bus. Otherwise it ends with a line break, so other text can
// follow directly.
std::string stopLine(const Character& rider) {
    const ObjectRef line = rider.isBus && rider.busName == "bus" ? find("/bus") : nullptr;
    const Ref<bus> driven = line ? line->get<bus>() : nullptr;
    return driven ? driven->stopWords() + "\n" : std::string();
}
