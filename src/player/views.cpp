// What the player looks at, and from where: a list that is asked in order, at the end of this file. A view is a
// function. It looks whether it applies, places the eye and answers that it did. A step that only prepares the next
// ones answers that it didn't.
#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/reaching.h"
#include "core/lessons.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "player/steering.h"
#include "player/tps_camera.h"
#include "social/conversations.h"
#include "ui/phone.h"
#include "world/games/crane.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/rides/public_cars.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"
#include "world/sea.h"

namespace {
constexpr vec3 up{0, 1, 0};
constexpr float endless = 1e6f;
constexpr float standing = 1.65f;  ///< metres up to the eyes of those who stand

/// The crane that the player steers.
ObjectRef craneOf(const Main& main, const Character& player) {
    constexpr float near = 1.6f;
    for (const Ref<CrawTrigger>& claw : main.craw)
        if (claw && claw->crawState != CrawTrigger::idle &&
            flatDistance(claw->object().position(), player.object().position()) < near)
            return claw->craw->parent();
    return nullptr;
}

/// On its back, on the floor or in bed.
bool isFlat(const Character& who) {
    constexpr float high = 0.5f;
    return who.playerHead->position().y - who.object().position().y < high * who.titan;
}

/// Does the player sit at its own desk, while the class is taught?
bool isInLesson(const Character& player) {
    return player.main->isLessonHour() && player.isSitdown && player.myChair && whoHas(*player.myChair) == player.no &&
           isLessonOpen(player);
}

constexpr float eyesAt = 1.5f;  // metres, of somebody of the usual size

/// How much higher a phone is held for the face of whoever is larger and stands before it, instead of the hips.
float toFacesOfGiants(const Character& player, const quat& view) {
    constexpr float inPicture = 0.12f, aside = 1.2f;
    const vec3 here = player.object().position();
    const float eye = here.y + eyesAt * sizeOf(player);
    float most = 0;
    for (const Character& one : everybody()) {
        if (&one == &player || !isLarger(one, player)) continue;
        const vec3 there = one.object().position(), seen = glm::inverse(view) * (there - here);
        const float away = flatLength(seen), tall = sizeOf(one);
        const bool isAhead = seen.z >= 0 && std::abs(seen.x) <= aside * seen.z + tall / 2,
                   isOnFloor = std::abs(seen.y) < tall;
        if (!isAhead || !isOnFloor) continue;
        most = std::max(most, there.y + eyesAt * tall - inPicture * away - eye);
    }
    return most;
}
}  // namespace

bool TPSCamera::title(Shot& now) {
    if (!Main::isTopMenu) return !now.player || !now.player->playerHead;  // nobody to look at
    const float shape = screen::size().x / screen::size().y;
    place({-72, 1.2f, shape >= 2 ? 22.36f : shape < 1.5f ? 22.65f : 22.5f}, euler(3.4f, -253, 0));
    if (target) target->setPose(object().position(), object().rotation());
    return fresh = true;
}

bool TPSCamera::drawing(Shot& now) {
    if (!Main::isBlackBoard) return false;
    setSolid(*now.player, 0);  // the own head would hide the drawing
    return place(Main::isBlackBoard == 1 ? vec3(-86.6f, 6.129f, 25.27f) : vec3(-41, 1.7f, 15.2f), euler(0, 90, 0));
}

bool TPSCamera::photoBooth(Shot& now) {
    const ObjectRef lens = main->inPrecra ? landmark(main->main2, mark::photoBoothLens) : nullptr;
    if (!lens) return false;
    cam->fieldOfView = 40;
    cam->through = 0;
    // Small and tall players are in the picture, and so are friends of the usual size.
    constexpr float share = 0.8f;
    const vec3 at = lens->position();
    return place(at + up * (at.y * share * (std::min(sizeOf(*now.player), 1.2f) - 1)), yaw(0));
}

bool TPSCamera::movesOn() const { return stick != vec2(0) || main->joystickLx() != 0 || main->joystickLy() != 0; }

/// The arm that holds the phone turns with the body, and a little later: the face stays in the picture.
void TPSCamera::comeAlong(const Character& player) {
    const float way = player.object().angles().y;
    armLags += angleBetween(armsWay, way);
    armsWay = way;
    constexpr float fastest = 120;
    const float step = takeTurn(armLags, fastest);
    if (!isDriving(player)) horizontalAngle += step;  // there the view comes along anyway
}

/// Whoever sits opposite in the cabin is so near, and aslant, that the phone would look past.
static float towardsFriend(const Character& player) {
    const ObjectRef cabin = carrierOf(player);
    for (const Ref<Character>& who : Main::chcc)
        if (who && who->no != player.no && cabin && carrierOf(*who) == cabin)
            return yawOf(who->object().position() - player.object().position());
    return player.object().angles().y;
}

/// Level, for what is far away or whoever the crosshair was on; not for the ground before the feet.
void TPSCamera::beginScope(const Character& player) {
    verticalAngle = 0;
    if (player.crosshair && player.crosshair->enabled() && player.gunTarget && player.gunfire)
        horizontalAngle = yawOf(player.gunTarget->position() - player.gunfire->position());
}

/// Among people who stand, an eye as low as somebody who crouches, lies or swims would see hips. It looks over them,
/// whatever the stick says.
void TPSCamera::riseOverHips(const Character& player) {
    constexpr float low = 0.75f, usual = 1.6f, pace = 3, tiny = 0.6f;
    const float near = usual / std::min(sizeOf(player), 1.f);  // from the floor one sees skirts farther off
    const vec3 feet = player.object().position(), back = yaw(horizontalAngle) * vec3(0, 0, -distance);
    // Who wades and takes a selfie shows its face, and whole friends behind it.
    const bool swims = player.waterDepth() > 0 && !takesSelfie;
    const bool isLow = Offset.y < low || swims || isBentLow(player);
    const bool isCarried = player.isMobile || player.object().parent();
    const bool aims = fight.takesAim() && !looksFar && sizeOf(player) >= tiny;
    const std::optional<float> floor =
        isLow && !isCarried && !aims ? floorOfOthers(player, feet, feet + back, near) : std::nullopt;
    overGiants =
        moveTowards(overGiants, holdsPhone ? toFacesOfGiants(player, yaw(horizontalAngle)) : 0, pace * frameTime);
    rises = moveTowards(rises, floor ? std::max(0.f, *floor) + standing : 0, pace * frameTime);
}

/// Where the eye would be without walls: all that follows starts from there.
bool TPSCamera::aim(Shot& now) {
    const Character& player = *now.player;
    const bool phone = isCameraUp(*main);
    if (phone != std::exchange(holdsPhone, phone)) {  // it looks into faces
        verticalAngle = phone ? 0 : usualTilt;
        if (ridesWheel(player)) horizontalAngle = phone ? towardsFriend(player) : player.object().angles().y;
    }
    const bool scope = Main::isGunUse && main->isSniper;
    if (scope != std::exchange(looksFar, scope)) {
        if (scope)
            beginScope(player);
        else
            verticalAngle = usualTilt;
    }
    const bool selfie = phone && main->selfieMode;
    if (selfie != std::exchange(takesSelfie, selfie) && selfie) {
        armsWay = horizontalAngle = player.object().angles().y;
        armLags = 0;
    }
    if (selfie) comeAlong(player);
    kick = blend(kick, 0.f, frameTime * 7);
    riseOverHips(player);
    const float steepest = player.titan < 1 ? 30 : 35;  // the wide picture, see `behind`, has the player in it anyway
    const float down = glm::degrees(std::asin(std::clamp((rises - Offset.y) / std::max(distance, 0.1f), 0.f, 1.f)));
    const float tilt = phone || scope || down == 0 ? verticalAngle : std::max(verticalAngle, std::min(down, steepest));
    now.view = Main::vr == Main::gogglesView ? player.object().rotation() : euler(tilt - kick, horizontalAngle, 0);
    const vec3 feet = player.object().position(), look = follows + Offset;
    now.orbit = look - now.view * vec3(0, 0, distance);
    now.facing = distance < 0 ? now.view * yaw(180) : now.view;
    if (quat device; (Main::vr == Main::gogglesView || Main::vr == Main::turningView) && input::gyroscope(device)) {
        now.orbit -= now.facing * vec3(0.2f, 0, 0);  // the left one of two eyes
        now.facing = now.facing * euler(90, 0, 0) * quat(device.w, -device.x, -device.y, device.z);
    }
    // To look up it stays at the player's hips: it sees nobody from below.
    constexpr float hips = 0.85f;
    const float level = feet.y + hips * player.titan;
    if (distance > 0) now.orbit.y = std::max(now.orbit.y, isBentLow(player) ? level : std::min(look.y, level));
    if (Main::vr == Main::gogglesView || player.titan < 1)  // goggles don't tilt
        now.orbit.y = std::max(now.orbit.y, feet.y + std::min(rises, standing));
    if (target) target->setPose(now.orbit, now.facing);
    now.eyes = feet + Offset + (belowHead(player) + 0.12f * sizeOf(player)) * up;
    if (!selfie) now.eyes.y = std::max(now.eyes.y, feet.y + std::min(rises, standing));  // with the arm stretched up
    const bool sitsLow = player.isBath || sitsOnGround(player);
    if (selfie && (sitsLow || isFlat(player))) {  // the face is lower than the eye that follows, or elsewhere
        const vec3 face = player.playerHead->position() + 0.12f * sizeOf(player) * up;
        now.eyes = isFlat(player) ? face : vec3(now.eyes.x, std::min(now.eyes.y, face.y), now.eyes.z);
    }
    if (player.waterDepth() > 0) now.eyes.y = std::max(now.eyes.y, waterSurface + 0.2f);
    cam->fieldOfView = usualField;
    cam->through = 0;
    return false;
}

/// A phone or a scope is held before the player's eyes, however fast it runs, and not through a wall.
bool TPSCamera::holdAt(const Shot& now, vec3 position, const quat& rotation) {
    return place(glideEye(now.eyes, position - now.eyes), rotation);
}

bool TPSCamera::phone(Shot& now) {
    if (!holdsPhone || main->selfieMode) return false;
    const float own = now.player->object().position().y + eyesAt * sizeOf(*now.player);
    const vec3 eyes(now.eyes.x, std::max(now.eyes.y, own + overGiants), now.eyes.z);  // over hips it has risen already
    return holdAt(now, eyes + now.view * vec3(0, 0, 0.3f), now.facing);
}

/// Over the player's place: all the others are in the picture.
bool TPSCamera::miniGame(Shot& now) {
    if (main->MiniGameMode <= 0) return false;
    setSolid(*now.player, 0);
    // Where onlookers stand the eye is higher than who kneels, and looks down as much more.
    constexpr float across = 2;
    const float kneeling = (now.player->object().position() + Offset).y + belowHead(*now.player) + 0.12f;
    const float down = glm::degrees(std::atan(std::max(0.f, now.eyes.y - kneeling) / across));
    return holdAt(now, now.eyes + yaw(horizontalAngle) * vec3(0, 0.2f, -0.9f), now.facing * euler(down, 0, 0));
}

/// At arm's length, and never lower than the face; whoever lies holds it above that, and nearer. Somebody small holds
/// it up between the own face and those of others.
bool TPSCamera::selfie(Shot& now) {
    constexpr float overHips = 35, fromAbove = 75, near = 0.65f, aboveFaces = 0.15f;
    const Character& player = *now.player;
    const bool lies = isFlat(player), stands = !lies && !isBentLow(player);
    const float others = player.object().position().y + rises - aboveFaces;
    const float taller = stands ? std::max(0.f, others - now.eyes.y) : 0;
    const float least = lies ? fromAbove : stands ? 0 : overHips * std::min(rises / standing, 1.f);
    const quat view = euler(std::max(verticalAngle, least), horizontalAngle + 180, 0);
    const float arm = (lies ? near : 1) * player.titan + 0.5f * taller;
    return holdsPhone && holdAt(now, now.eyes + 0.3f * taller * up - view * vec3(0, 0, arm), view);
}

bool TPSCamera::scope(Shot& now) {
    if (!Main::isGunUse || !main->isSniper) return false;
    cam->fieldOfView = 10;
    if (!now.player->gunfire) return false;
    vec3 eye = now.player->gunfire->position() + now.view * vec3(0, 0, 1) + 0.2f * up;
    eye.y = std::max(eye.y, now.player->object().position().y + std::min(rises, standing));
    return holdAt(now, eye, now.facing);
}

bool TPSCamera::placeInHead(const Character& player, const quat& view) {
    cam->fieldOfView = 52;
    // One looks down on the player, but not out of the head, nor up from the floor.
    const quat level = isBentLow(player) ? view : view * euler(-10, 0, 0);
    const vec3 head = player.playerHead->position(), at = player.object().position();
    // A stock lies at the cheek: whoever aims looks past it, over the barrel.
    const vec3 brow = Main::isGunUse && !player.isMobile ? vec3(0.13f, 0.17f, 0.12f) : vec3(0, 0.05f, 0.12f);
    const vec3 neck(at.x, head.y, at.z), reach = head + view * brow - neck;
    const float length = glm::length(reach);
    // It doesn't press through a wall: there it is drawn back, and out of the head.
    constexpr float face = 0.14f, crown = 0.45f;
    const Hit wall = length > 0 ? castSphere(neck, reach / length, face, length, seesStandard) : Hit{};
    const float share = wall ? wall.distance / length : 1;
    const vec3 eye = neck + reach * share + up * (crown * (1 - share));
    return place(glideEye(eye, up * std::max(0.f, at.y + std::min(rises, standing) - eye.y)), level);
}

bool TPSCamera::ownEyes(Shot& now) {
    if (!main->env1.Fps) return false;
    Character& player = *now.player;
    // Who looks aside turns; who is turned by something else looks along.
    const bool free = !player.isMobile && !player.wait && !player.freeze && !player.object().parent();
    if (stick.x == 0 || Main::vr == Main::gogglesView)
        horizontalAngle = player.object().angles().y;
    else if (free)
        player.object().setRotation(yaw(horizontalAngle));
    return placeInHead(player, euler(verticalAngle, horizontalAngle, 0));
}

/// Through its glass, with claw and prizes in the picture, until one has seen what fell.
bool TPSCamera::crane(Shot& now) {
    constexpr float longEnough = 3.5f, beside = 3;
    if (const ObjectRef played = craneOf(*main, *now.player))
        machine = played, watches = longEnough;
    else if ((watches -= frameTime) <= 0 || movesOn() ||
             (machine && flatDistance(machine->position(), now.player->object().position()) > beside))
        machine = nullptr;
    if (!machine) return false;
    cam->fieldOfView = 62;
    setSolid(*now.player, 0);
    return place(machine->toWorld({0, 1.62f, 1.2f}), yaw(machine->angles().y + 180) * euler(27, 0, 0));
}

bool TPSCamera::head(Shot& now) { return main->cameraDistance == 0 && placeInHead(*now.player, now.facing); }

/// From the own desk over all heads: blackboard and teacher are in the middle of the picture, below the panels.
bool TPSCamera::lesson(Shot& now) {
    const Character& player = *now.player;
    const bool attended = std::exchange(attends, isInLesson(player) && Main::vr == Main::usualView);
    if (!attends) return false;
    if (!attended) {
        const ObjectRef teacher = find("/School/ClassRoom/Teacher"), seat = player.myChair;
        horizontalAngle = teacher ? yawOf(teacher->position() - seat->position()) : seat->angles().y;
        verticalAngle = usualTilt;
        around = 0;
        seesSelf = 0;
    }
    constexpr float looksDown = 4, rate = 6;  // degrees; a second
    seesSelf = moveTowards(seesSelf, verticalAngle > usualTilt + looksDown, rate * frameTime);
    setSolid(player, seesSelf);
    cam->fieldOfView = 52;
    const quat heading = yaw(horizontalAngle);
    const vec3 face = facePoint(player);
    return place(glideEye(face, heading * vec3(0, 0.5f, -0.6f)), heading * euler(verticalAngle - usualTilt, 0, 0));
}

/// What stands between gives way, but for the own vehicle, tub, quilt, seat or pet.
void TPSCamera::lookThrough(const Character& player, vec3 eye) {
    const float arms = isOffFeet(player) ? 0.75f : player.isDakko == petInArms ? 0.6f : 0.4f;
    float before = player.isMobile ? 3 : (player.isBath || player.isSleep ? 1.2f : arms) * player.titan;
    const vec3 feet = player.object().position();
    cam->subject = feet + Offset;
    if (player.isMobile && fight.takesAim() && player.gunTarget) {  // nor does the own machine hide what it aims at
        cam->subject = player.gunTarget->position();
        before = -before;
    }
    // Whoever leans against the back of a machine has that nearer than the own arms.
    if (!player.isMobile && !player.isBath && player.isDakko < 0 && !isOffFeet(player)) {
        const Hit thing = castRay(cam->subject, normalized(eye - cam->subject), before, seesItems);
        if (thing && !thing.object->isBelow(player.object())) before = std::max(0.f, thing.distance - 0.05f);
    }
    const bool isBehindDoor = player.object().isHidden();  // of a restroom: that stays shut
    const bool isBehindRim = cam->cuts != Camera::uncut && isSunk(feet);
    cam->through = isBehindDoor || isBehindRim ? 0 : std::max(0.f, glm::distance(eye, feet + Offset) - before);
    // Before somebody tiny the ground doesn't: so far it lies below all that may.
    constexpr float reach = 0.48f;
    if (const float high = eye.y - feet.y; Offset.y < reach)
        cam->through *= std::clamp((high - reach) / std::max(high - Offset.y, 0.01f), 0.f, 1.f);
}

/// From over the head it looks down as far as it takes to keep the player's hair in the picture, and of a diver the
/// whole body. On the way round a corner it is there for a moment only, and hardly begins.
void TPSCamera::bowOver(const Character& player, vec3 eye) {
    constexpr float crown = 0.48f, inside = 5, most = 42, quick = 160;
    const bool dives = player.afloat < 0 && player.playerHead;
    const float slow = room.isMet() ? quick : room.stands() ? 120 : 40;
    const vec3 top =
        dives ? player.playerHead->position() : player.object().position() + Offset + crown * player.titan * up;
    const vec3 hair = glm::inverse(yaw(horizontalAngle)) * (top - eye);
    const float below = glm::degrees(std::atan2(-hair.y, hair.z)), edge = dives ? 0 : cam->fieldOfView / 2 - inside;
    const float wanted = room.above() > 0 || dives ? std::clamp(below - edge - verticalAngle, 0.f, most) : 0;
    bows = moveTowards(bows, wanted, (wanted > bows ? slow : quick) * frameTime);
}

/// Whom the buttons name is to be seen. Somebody who stands before the eye would hide the player, and so be thin air:
/// while both stand, the eye goes round them until they are side by side. It stays there, as if by hand; and a hand
/// that has turned the view has the last word until the player walks on.
void TPSCamera::showAddressee(const Character& player) {
    constexpr float patience = 0.3f, rate = 80;  // seconds; degrees in one
    constexpr float apart = 0.5f, most = 60, enough = 0.8f;
    const Ref<Character> other = person(player.addressee);
    const bool isMeant =
        other && isAddressed(*other) && !isWalking(*other) && !player.isMobile && !player.isBus && !fight.takesAim();
    if (looksRound() && !pushesStick(player))
        addressed = -endless;
    else
        addressed = pushesStick(player) ? 0 : isMeant ? addressed + frameTime : std::min(addressed, 0.f);
    if (addressed < patience) return;
    const vec3 way = other->object().position() - player.object().position();
    const float size = std::max(player.titan, other->titan), far = std::max(flatDistance(way, vec3(0)), 0.1f);
    const float wanted = std::min(glm::degrees(std::asin(std::min(apart * size / far, 1.f))), most);
    const float line = angleBetween(horizontalAngle, yawOf(-way));  // where one would hide the other
    if (std::abs(line) >= wanted) return;
    const vec3 look = follows + Offset;
    auto room = [&](float turn) { return freeBehind(look, verticalAngle, horizontalAngle + turn, distance); };
    const float side = line < 0 ? wanted : -wanted, here = enough * room(0);
    const float turn = room(line + side) >= here ? line + side : room(line - side) >= here ? line - side : 0;
    horizontalAngle += moveTowards(0, turn, rate * frameTime);
}

/// Behind the player's shoulders.
bool TPSCamera::behind(Shot& now) {
    const Character& player = *now.player;
    showAddressee(player);
    const vec3 feet = player.object().position();
    // Close to a wall the eye looks over a car, not out of its bonnet.
    const float size = player.isMobile ? vehicles[player.mobileNo].view / usualDistance : player.titan;
    const float shape = screen::size().x / screen::size().y;
    constexpr float beforeButtons = 0.42f;
    const vec3 look = follows + Offset;
    const float halfWidth = glm::degrees(std::atan(std::tan(glm::radians(cam->fieldOfView / 2)) * shape));
    const float aside = fight.stepAside(
        player, horizontalAngle, looksRound(),
        {.back =
             [&](float heading) {
                 return glm::distance(glideEye(look, euler(verticalAngle, heading, 0) * vec3(0, 0, -distance)), look);
             },
         .usual = distance,
         .halfWidth = halfWidth});
    const bool isPulled = pushesStick(player) && player.ay < -std::abs(player.ax);
    vec3 eye = room.eyeFor({.feet = feet,
                            .look = feet + Offset,
                            .orbit = look + yaw(aside) * (now.orbit - look),
                            .carried = carried,
                            .halfWidth = halfWidth,
                            .toTheRight = input::playsOnScreen() ? beforeButtons : 1,
                            .tilt = verticalAngle,
                            .size = size,
                            .tub = player.isBath || sitsOnGround(player) || player.isSleep ? 1.f : 0.f,
                            .aims = fight.takesAim(),
                            .isTurned = looksRound(),
                            .isLed = pushesStick(player),
                            .isPulled = isPulled,
                            .isAboard = player.isBus && hasDoors(player.busName),
                            .own = player.isMobile ? player.Mobile : nullptr});
    peeks = room.peeks() + aside;
    const float after = fight.lookAfter(eye, horizontalAngle + room.turn() + peeks, halfWidth);
    const quat facing = yaw(room.turn() + peeks + after) * now.facing;
    if (room.turn() != 0 && isPulled) keepAhead(player);
    horizontalAngle += room.turn() + (looksRound() ? fight.handOver() : pushesStick(player) ? 0 : fight.stay());
    // Over somebody tiny the picture is so wide that the others' faces are in it, too.
    constexpr float withFaces = 62;
    const float among = player.titan < 1 ? std::min(rises / standing, 1.f) : 0;
    cam->fieldOfView = ridesWheel(player) ? 58 : std::max(room.field(), glm::mix(room.field(), withFaces, among));
    cam->cuts = room.cutaway().cuts();
    cam->pieces = furniture.look(cam->cuts, feet, isOffFeet(player));
    setSolid(player, std::min(room.solid(), fight.solid(player, eye)));
    lookThrough(player, eye);
    if (player.waterDepth() > 0)  // it never dives, but rises over whoever does
        eye.y = std::max(eye.y, waterSurface + 0.3f + std::max(-player.afloat, 0.f));
    orbits = true;
    bowOver(player, eye);
    return place(eye, facing * euler(bows, 0, 0));
}

// clang-format off
const std::vector<TPSCamera::View> TPSCamera::views = {
    &TPSCamera::title,
    &TPSCamera::drawing,
    &TPSCamera::photoBooth,
    &TPSCamera::follow,
    &TPSCamera::ending,
    &TPSCamera::looks,
    &TPSCamera::talk,
    &TPSCamera::aim,
    &TPSCamera::phone,
    &TPSCamera::miniGame,
    &TPSCamera::selfie,
    &TPSCamera::scope,
    &TPSCamera::ownEyes,
    &TPSCamera::crane,
    &TPSCamera::head,
    &TPSCamera::lesson,
    &TPSCamera::behind,
};
// clang-format on
