/*
 * Lets people mount, drive, share and leave the vehicles in the table, and looks after those that
 * stand empty. A person's mobileNo is the index into the table and into the lists of vehicles and
 * drivers, so these must keep the same order. mountVehicle stores the vehicle's marks and turning
 * parts in the driver's fields; holdVehicle, rollWheels and turnRotors then work from these fields
 * until leaveVehicle gives the vehicle back. A player becomes part of the vehicle, whereas another
 * driver carries the vehicle along. Passengers are tied to their leader by ridesWith, and seats
 * are found by position. After a ride settleEmptyVehicles brings the vehicle down to the ground
 * and rolls it out of the way of traffic.
 */
#include "world/rides/vehicles.h"

#include <bitset>

#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "character/reaching.h"
#include "combat/bodies.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/figure.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "social/closeness.h"
#include "social/company.h"
#include "ui/texts.h"
#include "world/in_the_way.h"
#include "world/rides/hum.h"
#include "world/rides/rides.h"
#include "world/rides/traffic.h"

// clang-format off
const Vehicle vehicles[9] = {
    {"mountine_bike2", Vehicle::cycle,      1.2f, 3.5f, 20, 4.2f, nullptr,    1,     20,  {}},
    {"Vespa",          Vehicle::cycle,      1.2f, 5,    20, 4.2f, Main::se25, 1.5f,  150, {"TireFront", "TireBack"}},
    {"yacht",          Vehicle::boat,       2,    5,    0,  10,   Main::se25, 0.75f, 0,   {}},
    {"Jeep",           Vehicle::car,        2,    6,    0,  7.5f, Main::se25, 0.85f, 200, {"wheel_F_L_LOD2", "wheel_F_R_LOD2", "wheel_B_L_LOD2", "wheel_B_R_LOD2"}},
    {"Heli",           Vehicle::helicopter, 2,    4,    0,  10,   Main::se35, 1,     0,   {"Special_Forces_Helicopter_mainrotor8", "Special_Forces_Helicopter_backrotor8"}},
    {"Car",            Vehicle::car,        2,    6,    0,  7.5f, Main::se25, 1,     200, {"Wheel_L", "Wheel_R", "Wheel_Back_L", "Wheel_Back_R"}},
    {"Bike",           Vehicle::cycle,      2,    6,    30, 4.5f, Main::se25, 1.25f, 160, {"FrontWheel", "BackWheel"}},
    {"OpenCar",        Vehicle::car,        2,    6,    0,  7.5f, Main::se25, 1.1f,  200, {"Wheel_L", "Wheel_R", "Wheel_Back_L", "Wheel_Back_R"}},
    {"KS750",          Vehicle::cycle,      2,    6,    0,  5,    Main::se25, 0.95f, 180, {"front_wheel", "back_wheel", "third wheel"}},
};
// clang-format on

namespace {
constexpr float fall = 4;  ///< metres per second at which a vehicle without a driver comes down

bool sits(const Vehicle& row) { return row.kind == Vehicle::car || row.kind == Vehicle::helicopter; }

/// The fields for the turning parts, in the order of the vehicle's row.
std::span<ObjectRef Character::* const> turningParts(Vehicle::Kind kind) {
    // A helicopter shares this list with the cycles, so its main rotor lands in the first field
    // and its back rotor in the second. The third field is for a third wheel. The order has to
    // match the names in the table.
    static constexpr ObjectRef Character::* cycle[] = {&Character::BikeZenrin, &Character::BikeKourin,
                                                       &Character::CarKourinR};
    static constexpr ObjectRef Character::* car[] = {&Character::CarZenrinL, &Character::CarZenrinR,
                                                     &Character::CarKourinL, &Character::CarKourinR};
    if (kind == Vehicle::car) return car;
    return cycle;
}

struct Mark {
    const char* name;
    ObjectRef Character::* where;
};
constexpr Mark marks[] = {{"RightGrip", &Character::BikeRightGrip}, {"LeftGrip", &Character::BikeLeftGrip},
                          {"RightFoot", &Character::BikeRightFoot}, {"LeftFoot", &Character::BikeLeftFoot},
                          {"gravity", &Character::gravity},         {"BikeLookAt", &Character::BikeLookAt},
                          {"PedalPivot", &Character::BikePedal},    {"HandleSet", &Character::BikeHandle}};

// Reads the slot from mobileNo, which must therefore be set before mounting is recorded and still
// be set when leaving is. A mobileNo of -1 turns into a huge index and changes nothing.
void setVehicleRider(Character& who, int slot) {
    const size_t code = size_t(who.mobileNo);
    if (who.main && code < who.main->mobiles.size()) who.main->mobiles[code] = slot;
}

/// True for a seat of its own, false for the end of a saddle.
bool isBesideDriver(const Vehicle& row, vec3 place) { return row.kind != Vehicle::cycle || std::abs(place.x) > 0.2f; }

/// True if a person is near enough and of a suitable size to ride along.
bool mayRide(const Character& other, const Character& driver, float near) {
    // The driver's own size is the upper limit, and whoever already hangs on a parent object, such
    // as another vehicle, is left out.
    return isFree(other) && other.no != draggedBy(driver) && other.titan >= 1 && other.titan <= driver.titan &&
           !other.object().parent() && glm::distance(other.object().position(), driver.object().position()) <= near;
}

/// Everybody who would ride along: people in love with the driver first, then friends who follow.
std::vector<Ref<Character>> companionsOf(const Character& who) {
    std::vector<Ref<Character>> found;
    // Someone may be found by more than one of the searches below, so duplicates are dropped here,
    // as is the driver. Those who come along are fetched from 8 metres, others from 4. Their
    // conversation is ended before mayRide asks whether they are free.
    auto add = [&](const Ref<Character>& other) {
        if (!other || other == &who || std::find(found.begin(), found.end(), other) != found.end()) return;
        if (comesAlong(*other, who)) other->stopTaklingEachOther();
        if (mayRide(*other, who, comesAlong(*other, who) ? 8 : 4)) found.push_back(other);
    };
    // The order matters, since takeCompanions hands out the seats in the order of this list.
    add(person(who.lover));
    for (Character& other : everybody())
        if (other.lover == who.no) add(&other);
    for (const Ref<Character>& other : companyOf(who)) add(other);
    return found;
}

// Nobody stores which seat is taken. It is worked out from the passengers on this vehicle: one who
// sits within 0.2 metres of the seat, height ignored, occupies it. Passengers must therefore stay
// where seatPassenger put them.
std::vector<ObjectRef> freeSeats(const ObjectRef& vehicle) {
    constexpr float same = 0.2f;
    std::vector<ObjectRef> found;
    for (Object& part : vehicle->children()) {
        if (!part.name().text().starts_with("Passenger")) continue;
        const bool taken = std::any_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& other) {
            return other && other->ridesWith >= 0 && other->object().parent() == vehicle &&
                   flatDistance(other->object().localPosition(), part.localPosition()) < same;
        });
        if (!taken) found.emplace_back(part);
    }
    return found;
}

bool isLove(const Character& other, const Character& driver) {
    return other.lover == driver.no || driver.lover == other.no;
}

// The seat must be a direct child of its vehicle, because its local position is used as the
// passenger's place there. A leader who merely stands in the boat isn't driving, so ridingLover
// stays as it is.
void seatPassenger(Character& other, Character& leader, const Object& seat) {
    const ObjectRef carrier = seat.parent();
    boardSeat(other, carrier, seat.localPosition(), seat.localRotation(), carrier != vehicleAt(vehicle::boat));
    rideWith(other, leader);
    if (leader.isMobile && isLove(other, leader)) leader.ridingLover = other.no;
}

/// True if the passenger may have this seat. Close behind the driver of a bicycle or motorbike only a partner may sit.
bool suits(const Object& seat, const Character& other, const Character& driver) {
    return isBesideDriver(vehicles[driver.mobileNo], seat.localPosition()) ||
           (isLove(other, driver) && may(Closeness::shareSaddle, other, driver));
}

// The free seats are looked up once, and the iterator moves on only when somebody sits down. A
// seat that doesn't suit one companion is thus still there for the following one. With one saddle,
// a friend is passed over and a partner later in the list can still have it.
void takeCompanions(Character& who) {
    const std::vector<ObjectRef> places = freeSeats(who.Mobile);
    auto next = places.begin();
    for (const Ref<Character>& other : companionsOf(who)) {
        if (next == places.end() || !suits(**next, *other, who)) {
            // A reason is shown only if there was a seat and a partner was turned down for it.
            // When the seats have run out, there is nothing to explain.
            const bool isRefused = next != places.end() && isLove(*other, who);
            if (const std::string why = isRefused ? whyNot(Closeness::shareSaddle, *other, who) : ""; !why.empty())
                who.showMessage(why);
            if (comesAlong(*other, who))
                other->exclaim(words("席がないから\n走ってくね", "No seat for me.\nI'll run along"));
            continue;
        }
        seatPassenger(*other, who, **next++);
    }
}
}  // namespace

// The passenger's local position is measured from the vehicle that carries them, so the test for
// the saddle works without looking for the seat itself.
bool sitsBehindDriver(const Character& passenger) {
    const Ref<Character> driver = person(passenger.ridesWith);
    return driver && driver->isMobile &&
           !isBesideDriver(vehicles[driver->mobileNo], passenger.object().localPosition());
}

// The vehicles are listed in the player's character, whoever drives them. A negative code becomes
// a huge index and gives null, like a code past the end or a missing player.
ObjectRef vehicleAt(int code) {
    Ref<Character> player = person(Character::playerNo);
    return player && size_t(code) < player->mobiles.size() ? player->mobiles[size_t(code)] : nullptr;
}

ObjectRef boatRound(vec3 eye) {
    constexpr float nearest = 0.3f;
    const ObjectRef boat = vehicleAt(vehicle::boat);
    const Ref<Renderer> hull = boat ? boat->get<Renderer>() : nullptr;
    if (!hull || !hull->mesh()) return {};
    const vec3 at = boat->toLocal(eye),
               inside = glm::clamp(at, hull->mesh()->low - nearest, hull->mesh()->high + nearest);
    return at == inside ? boat : ObjectRef();
}

// Gives the driver's slot, or -1 if nobody drives, the code is out of range or there is no game
// manager.
int driverOf(int code) {
    const Ref<Main> main = gameManager();
    return main && size_t(code) < main->mobiles.size() ? main->mobiles[size_t(code)] : -1;
}

/// Starts the engine's sound of another driver's vehicle. The player's own engine is played elsewhere, as loud however
/// far back the camera is.
static void startEngine(Object& vehicle, const Vehicle& row) {
    // The component stays on the vehicle after the ride and is merely switched off by
    // leaveVehicle, so it has to be switched on again here.
    const Ref<Hum> engine = vehicle.getOrAdd<Hum>();
    engine->setEnabled(true);
    engine->clip = row.sound;
    engine->pitch = row.pitch;
    engine->idle = 0.6f;
}

static void setSolid(Object& vehicle, bool solid) {
    if (const Ref<Collider> body = vehicle.get<Collider>()) body->setEnabled(solid);
}

bool fitsOn(const Character& who, int code) {
    return vehicles[code].kind == Vehicle::cycle ? isOfUsualSize(who) : who.titan >= 1;
}

// Does nothing if the vehicle is missing or the person has the wrong size, so callers can check
// isMobile afterwards. The steps after the fields are set depend on Mobile and mobileNo.
void mountVehicle(Character& who, int code) {
    const ObjectRef vehicle = vehicleAt(code);
    if (!vehicle || !fitsOn(who, code)) return;
    const Vehicle& row = vehicles[code];
    const bool player = isPlayer(who);
    letGo(who);
    // The player is attached to the vehicle. Others first get off whatever carries them, because
    // the vehicle becomes their child further down.
    if (player)
        board(who, vehicle, vec3(0));
    else
        getOff(who);
    takePose(who, sits(row) ? Pose::sit : Pose::stand);
    if (who.anim) who.anim->set("speed", 0);
    who.isJump = false;
    who.Mobile = vehicle;
    who.MobileCC = vehicle->get<Mover>();
    who.isMobile = true;
    who.mobileNo = code;
    who.speed = who.bikeAngle = 0;
    who.weaponNo = 0;  // selects the vehicle's gun
    setVehicleRider(who, who.no);
    for (const Mark& mark : marks) who.*mark.where = vehicle->findContaining(mark.name);
    // Fields without a name in the table are set to null, so no wheel of an earlier vehicle stays
    // behind in them. The table's names and the list of fields are walked in step.
    size_t next = 0;
    for (ObjectRef Character::* part : turningParts(row.kind)) {
        const char* name = row.turning[next++];
        who.*part = name ? vehicle->findContaining(name) : nullptr;
    }
    if (!player) {  // other drivers follow their path, and the vehicle follows them
        if (row.sound) startEngine(*vehicle, row);
        vehicle->setParent(who.object());
        vehicle->setLocalPose(vec3(0), quat(1, 0, 0, 0));
        if (row.kind == Vehicle::helicopter) setSolid(*vehicle, false);  // so that shots reach the pilot
        return;
    }
    // From here the vehicle's Mover carries the player, so the player's own one is switched off
    // until leaveVehicle.
    if (who.cc) who.cc->setEnabled(false);
    if (who.MobileCC) who.MobileCC->setEnabled(true);
    // This comes last, since it looks for seats on who.Mobile and judges them by mobileNo.
    takeCompanions(who);
}

namespace {
/// Lets passengers off who are called elsewhere or are horrified.
void letOff(const Character& driver) {
    // Passengers change only at a speed of 0.5 or less, and not on boats or helicopters. Somebody
    // who still comes along stays. A partner who doesn't come along stays too, unless they are
    // beyond call; a friend gets off.
    if (!hasWheels(vehicles[driver.mobileNo]) || driver.speed > 0.5f) return;
    for (Character& who : everybody())
        if (who.ridesWith == driver.no && who.carrier == driver.Mobile && !comesAlong(who, driver) &&
            (isBeyondCall(who) || !isLove(who, driver)))
            getOff(who);
}
}  // namespace

void changePassengers(Character& driver) {
    letOff(driver);
    constexpr float near = 3;
    for (const Ref<Character>& other : companyOf(driver)) {
        if (!mayRide(*other, driver, near)) continue;
        // Looked up again for each person, because the one before may just have taken the first
        // seat.
        const std::vector<ObjectRef> places = freeSeats(driver.Mobile);
        if (places.empty()) return;
        if (suits(*places[0], *other, driver)) seatPassenger(*other, driver, *places[0]);
    }
}

// Compares the ground under front, middle and back to tilt the vehicle along a slope. For a body 4
// metres long the outer points lie 1.4 metres from the centre. If the front is 0.5 metres higher
// than the back, the angle is atan(0.5 / 2.8), about 10 degrees, and is negated to lift the nose.
// Without a collider or wheels the vehicle stays level.
quat onGround(const ObjectRef& vehicle, const Vehicle& row, float heading, float lean) {
    constexpr float axles = 0.35f, above = 1, down = 2.5f, thin = 0.05f, steepest = 35, stair = 0.25f;
    const Ref<Collider> body = vehicle->get<Collider>();
    if (!body || !hasWheels(row)) return euler(0, heading, lean);
    auto groundAt = [&](float along) {
        const vec3 over = vehicle->position() + yaw(heading) * vec3(0, above, body->centre.z + along);
        return castSphere(over, {0, -1, 0}, thin, down, seesStandard, false, vehicle);
    };
    const float reach = axles * body->size.z;
    const Hit front = groundAt(reach), middle = groundAt(0), back = groundAt(-reach);
    // A step in front of a wheel is a hedge or a wall, not a slope.
    const bool isEven =
        front && middle && back && std::abs((front.point.y + back.point.y) / 2 - middle.point.y) < stair;
    const float climb = isEven ? front.point.y - back.point.y : 0;
    const float pitch = glm::degrees(std::atan2(climb, 2 * reach));
    // A slope of 35 degrees or more is ignored altogether and not cut down to the limit.
    return euler(std::abs(pitch) < steepest ? -pitch : 0, heading, lean);
}

static void sayItWasFun(Character& who) { who.exclaim(words("楽しかった", "I really feel joy")); }

void leaveVehicle(Character& who) {
    // Vehicle and row are fetched first because mobileNo is cleared below. For the same reason the
    // entry in the list of drivers is freed before that.
    const ObjectRef vehicle = who.Mobile;
    const Vehicle& row = vehicles[who.mobileNo];
    setVehicleRider(who, -1);
    who.isMobile = false;
    who.mobileNo = -1;
    who.speed = isPlayer(who) ? 0 : 1.5f;  // others keep walking
    takePose(who, Pose::stand);
    if (vehicle) {
        if (const Ref<Hum> engine = vehicle->get<Hum>()) engine->setEnabled(false);
        // Another driver's vehicle is a child of that person and would follow them on foot if it
        // kept its parent.
        if (vehicle->parent() == who.object()) vehicle->setParent(find("/Mobiles"));
        // Keeps the heading but drops the lean of the last bend.
        vehicle->setRotation(onGround(vehicle, row, yawOf(vehicle->forward())));
        if (const Ref<Mover> wheels = vehicle->get<Mover>()) wheels->setEnabled(true);  // until it stands still
        // Undoes what mountVehicle did to the helicopter of another driver.
        setSolid(*vehicle, true);
    }
    for (const Mark& mark : marks) who.*mark.where = nullptr;
    if (isCalled(who.holdItem, {"tray", "tray2"})) {  // the tray's grips are in use again
        who.BikeRightGrip = who.holdItem->findContaining("RightGrip");
        who.BikeLeftGrip = who.holdItem->findContaining("LeftGrip");
    }
    if (!isPlayer(who)) return;
    if (row.kind == Vehicle::helicopter) who.AimWeaponOff();
    who.going = vec3(0);
    who.main->stopSound2();
    if (who.cc) who.cc->setEnabled(true);
    who.ridingLover = -1;
    // leaveBoatWithLeader lets them off later, once their leader is far enough away on land.
    if (row.kind == Vehicle::boat) return;  // the passengers stay aboard
    for (Character& other : everybody())
        if (other.ridesWith == who.no && !isBeyondCall(other)) sayItWasFun(other);
}

namespace {
/// How far the body goes from its usual seat until arms and legs are long enough for grips and pedals: small riders sit
/// lower and farther forward.
vec3 comeCloser(const Character& driver) {
    // Starts with the hips at the usual seat and pulls them towards a goal by as much as a limb is
    // too short. An arm of 0.6 metres whose grip is 0.75 metres away moves them by 0.15. Body
    // measures are fractions of the height, hence the factor size. The result is the shift from
    // the usual place, zero if everything is within reach.
    const Ref<Figure> figure = driver.modelObject->get<Figure>();
    if (!figure || !driver.gravity) return vec3(0);
    const Measures& m = figure->measures();
    const float size = driver.modelObject->size().y;
    const quat turn = driver.Mobile->rotation();
    const vec3 up = turn * vec3(0, 1, 0), right = turn * vec3(1, 0, 0);
    auto lowest = [&](const ObjectRef& foot) {  // the lowest point of a foot on its way round with the pedal
        const vec3 ankle = up * (m.ankle * size);
        if (!driver.BikePedal) return foot->position() + ankle;
        // The crank is split into its part along the axle and its radius. The radius doesn't
        // change while the pedal turns, so the result is the same at every pedal position and the
        // body doesn't bob up and down.
        const vec3 pivot = driver.BikePedal->position(), crank = foot->position() - pivot;
        const vec3 aside = right * glm::dot(crank, right);
        return pivot + aside - up * glm::length(crank - aside) + ankle;
    };
    constexpr float centre = 0.08f;  // metres from the hips up to the centre of mass
    constexpr int tries = 10;
    const bool hasSeat = sits(vehicles[driver.mobileNo]);  // drivers in a seat don't slide down to the pedals
    const quat bent = euler(15, 0, 0);                     // towards the grips, see below
    const vec3 usual = driver.gravity->position() - up * (centre * size);
    vec3 hips = usual;
    auto reach = [&](vec3 joint, float length, vec3 goal) {
        const vec3 way = goal - (hips + turn * joint * size);
        hips += normalized(way) * std::max(0.f, glm::length(way) - length * size);
    };
    // Moving closer for one limb may take another out of reach, so the limbs take turns several
    // times and the hips settle between their goals.
    for (int i = 0; i < tries; i++)
        for (float side : {-1.f, 1.f}) {
            const ObjectRef &grip = side < 0 ? driver.BikeLeftGrip : driver.BikeRightGrip,
                            &foot = side < 0 ? driver.BikeLeftFoot : driver.BikeRightFoot;
            if (grip)
                reach(bent * (m.shoulderJoint(side) - vec3(0, m.hip, 0)), m.upperArm + m.foreArm, grip->position());
            if (foot && !hasSeat) reach({side * m.legApart(), 0, 0}, m.hip - m.ankle, lowest(foot));
        }
    return hips - usual;
}
}  // namespace

// Sets the goals for hands, feet, body and gaze from the marks of the vehicle. The driver must
// have an animator. Marks that the vehicle lacks are skipped.
void holdVehicle(const Character& driver) {
    Animator& anim = *driver.anim;
    holdGrips(driver);
    // The pedal is under the ball of the foot.
    const vec3 heel = driver.BikePedal ? driver.object().forward() * -0.08f : vec3(0);
    if (driver.BikeRightFoot) anim.reach(Limb::rightFoot, driver.BikeRightFoot->position() + heel);
    if (driver.BikeLeftFoot) anim.reach(Limb::leftFoot, driver.BikeLeftFoot->position() + heel);
    const vec3 closer = comeCloser(driver);
    if (driver.gravity) anim.moveBody(driver.gravity->position() + closer);
    if (!driver.BikeLookAt) return;
    constexpr float far = 0.15f;  // metres by which the body comes closer when the driver bends fully towards the grips
    const vec3 ahead = driver.BikeLookAt->position();
    // Without both grips this is the same point as ahead, and the blend below changes nothing.
    const vec3 grips = driver.BikeLeftGrip && driver.BikeRightGrip
                           ? (driver.BikeLeftGrip->position() + driver.BikeRightGrip->position()) / 2.f
                           : ahead;
    // A driver who came 0.06 metres closer looks 40 percent of the way from the mark to the grips;
    // from 0.15 metres on it is the grips themselves.
    anim.lookAt(glm::mix(ahead, grips, std::min(1.f, glm::length(closer) / far)),
                {.all = 1, .body = 1, .head = 0, .eyes = 0, .clamp = 1});
}

namespace {
/// Puts a passenger's feet on the floor in front of a low seat, if it has a mark for them.
void restFeet(const Character& passenger, const Object& vehicle) {
    // The seat is recognised by its position, with the same tolerance as in freeSeats. Other parts
    // of the vehicle nearby have no child of this name and are passed over.
    constexpr float same = 0.2f, apart = 0.09f;
    for (const Object& seat : vehicle.children()) {
        if (flatDistance(seat.localPosition(), passenger.object().localPosition()) > same) continue;
        const ObjectRef feet = seat.childNamed("Feet");
        if (!feet) continue;
        passenger.anim->reach(Limb::rightFoot, feet->toWorld({apart, 0, 0}));
        passenger.anim->reach(Limb::leftFoot, feet->toWorld({-apart, 0, 0}));
    }
}
}  // namespace

// Passengers in a seat of their own just rest their feet. Those on the saddle also put their hands
// on the driver's sides, 0.17 metres from the middle and a little above the centre of mass.
// Nothing happens while the leader isn't driving.
void holdOnToDriver(const Character& passenger) {
    Ref<Character> driver = person(passenger.ridesWith);
    if (!passenger.isSitdown || !driver || !driver->isMobile || !driver->gravity) return;
    restFeet(passenger, *driver->Mobile);
    const vec3 way = driver->object().toLocal(passenger.object().position());
    if (isBesideDriver(vehicles[driver->mobileNo], way)) return;
    const vec3 waist = driver->gravity->position() + vec3(0, 0.12f, 0), side = driver->object().right() * 0.17f;
    passenger.anim->reach(Limb::rightHand, waist + side);
    passenger.anim->reach(Limb::leftHand, waist - side);
}

void rollWheels(Character& driver, float degrees) {
    const Vehicle& row = vehicles[driver.mobileNo];
    if (!driver.Mobile || !hasWheels(row)) return;
    // The axle is taken from the vehicle and converted into the space of the wheel, so wheels turn
    // the same way however their own axes lie. Normalizing after each turn keeps rounding errors
    // from adding up.
    const vec3 axle = driver.Mobile->right();
    for (ObjectRef Character::* part : turningParts(row.kind))
        if (const ObjectRef& wheel = driver.*part)
            wheel->setLocalRotation(
                glm::normalize(wheel->localRotation() *
                               glm::angleAxis(glm::radians(degrees), glm::inverse(wheel->rotation()) * axle)));
}

// Uses bikeAngle as the rotor's speed, not as an angle. It starts at 0 when mounting and grows by
// 3 per second, so full speed is reached after 8 seconds.
void turnRotors(Character& driver) {
    constexpr float fastest = 24;  // degrees per frame
    driver.bikeAngle = std::min(driver.bikeAngle + 3 * frameTime, fastest);
    auto turn = [&](const ObjectRef& rotor, vec3 by) {
        if (rotor) rotor->setLocalRotation(rotor->localRotation() * euler(by));
    };
    turn(driver.BikeZenrin, {0, 0, driver.bikeAngle});
    turn(driver.BikeKourin, {driver.bikeAngle, 0, 0});
}

namespace {
// The vehicle must have a Mover, which is its key in the list of road users. Half sizes are passed
// on: a body 4 metres long and 1.8 wide gives 2 and 0.9. Without a collider, a width and length of
// 2 metres are assumed. The flag for parked vehicles is left to the callers.
RoadUser& entryOf(const Object& vehicle) {
    const Ref<Collider> body = vehicle.get<Collider>();
    const vec3 size = body ? body->size : vec3(2), middle = body ? body->centre : vec3(0);
    RoadUser& me = roadUser(*vehicle.get<Mover>(), {size.z / 2, size.x / 2});
    me.at = vehicle.toWorld({middle.x, 0, middle.z});
    me.ahead = vehicle.forward();
    return me;
}

/// Moves a parked vehicle out of the way of traffic. True while it rolls.
bool makeWay(Mover& mover, float seconds) {
    const vec3 step = pushedAside(entryOf(mover.object()), seconds);
    if (step == vec3(0)) return false;
    // The Mover of a vehicle at rest is switched off, so it has to be on before the step.
    mover.setEnabled(true);
    // More than a metre at once is the whole way in one step, and the vehicle is put there
    // directly instead of being driven.
    if (glm::length(step) > 1)
        mover.object().setPosition(mover.object().position() + step);
    else
        mover.move(step);
    return true;
}

/// Lets companions leave the boat when their leader has gone ashore.
void leaveBoatWithLeader(const Object& boat) {
    constexpr float aboard = 4;
    for (Character& who : everybody()) {
        if (who.ridesWith < 0 || !who.object().isBelow(boat)) continue;
        const Ref<Character> leader = person(who.ridesWith);
        // Companions wait while their leader swims, however far away, or is within 4 metres of the
        // boat. With the leader on land 5 metres away they get off, as they do if the leader is
        // gone.
        if (isHere(leader) &&
            (leader->waterDepth() > 0 || glm::distance(leader->object().position(), boat.position()) < aboard))
            continue;
        getOff(who);
        sayItWasFun(who);
        if (leader && comesAlong(who, *leader)) who.newGoal();
    }
}

/// Seats the player's companions in the boat while the player stands in it. Otherwise they would swim through its
/// floor.
void joinLeaderInBoat(const ObjectRef& boat) {
    constexpr float near = 3;
    const Ref<Character> leader = person(Character::playerNo);
    // A leader at the wheel is left out here, since mountVehicle has already seated the
    // companions.
    if (!isHere(leader) || leader->isMobile || boatRound(leader->object().position()) != boat) return;
    for (const Ref<Character>& other : companyOf(*leader)) {
        const std::vector<ObjectRef> places = freeSeats(boat);
        if (places.empty()) return;
        // No test with suits is needed, because a boat has no saddle and its seats are open to
        // every companion.
        if (mayRide(*other, *leader, near)) seatPassenger(*other, *leader, *places[0]);
    }
}
}  // namespace

// Called for a vehicle with a driver: updates its place in traffic and marks it as not parked.
void tellTraffic(const Object& vehicle) { entryOf(vehicle).parked = false; }

void seatFriendsInBoat() {
    constexpr long often = 10;  // frames between two checks
    const ObjectRef boat = frameNumber() % often == 0 ? vehicleAt(vehicle::boat) : nullptr;
    if (!boat) return;
    // Leaving comes first, so that seats given up now can be filled in the same check.
    leaveBoatWithLeader(*boat);
    joinLeaderInBoat(boat);
}

// Takes over a vehicle after leaveVehicle, which leaves its Mover switched on. The vehicle sinks
// until it touches the ground, and then the Mover is switched off. Later it is switched on again
// whenever traffic needs the space.
void settleEmptyVehicles() {
    constexpr long often = 10;
    static std::bitset<std::size(vehicles)> moves;  // vehicles that move are checked in every frame, others in turn
    for (int code = 0; code < int(std::size(vehicles)); code++) {
        const bool moved = moves[size_t(code)];
        // The code shifts the turn so that resting vehicles aren't checked in the same frame:
        // number 3 has its turn in frames 7, 17 and 27.
        if (!moved && (frameNumber() + code) % often != 0) continue;
        // Cleared before the exits below, so a vehicle that is gone or has a driver again falls
        // back to the slower check.
        moves[size_t(code)] = false;
        const ObjectRef vehicle = vehicleAt(code);
        Ref<Mover> mover = vehicle && code != vehicle::boat ? vehicle->get<Mover>() : nullptr;
        if (!mover) continue;
        vehicle->getOrAdd<InTheWay>();
        if (driverOf(code) >= 0) continue;
        // A vehicle at rest was last checked ten frames ago, so that much time is passed on.
        const bool rolls = makeWay(*mover, moved ? frameTime : often * frameTime);
        if (mover->enabled()) {
            // The step down also follows a step aside, so a vehicle that rolls off a kerb comes
            // down with it.
            mover->move({0, -fall * frameTime, 0});
            if (mover->grounded()) mover->setEnabled(false);  // until somebody drives it again
        }
        // A vehicle still in the air keeps its Mover and is handled again in the next frame,
        // otherwise it would fall in jerks.
        moves[size_t(code)] = rolls || mover->enabled();
    }
}
