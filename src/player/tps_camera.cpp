#include "player/tps_camera.h"

#include <array>

#include "character/bystanders.h"
#include "character/character.h"
#include "character/reaching.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/labels.h"
#include "engine/ui/widget.h"
#include "items/kinds.h"
#include "player/joystick.h"
#include "player/steering.h"
#include "social/conversations.h"
#include "ui/phone.h"
#include "world/doors.h"
#include "world/games/cards.h"
#include "world/rides/rides.h"
#include "world/rides/traffic.h"
#include "world/rides/vehicles.h"

namespace {
ComponentType<TPSCamera> type("TPSCamera");

constexpr vec3 up{0, 1, 0};
constexpr float stepRate = 7;     ///< how fast it follows the player's steps, a second
constexpr float leapView = 0.3f;  ///< metres by which jumps and falls may leave it behind
constexpr float endless = 1e6f;
constexpr float calmRate = 4;    ///< how fast it follows the head within the body
constexpr float crosses = 0.2f;  ///< seconds: patience with whoever stands between the eye and the player

Ref<Figure> figureOf(const Character& who) { return who.modelObject ? who.modelObject->get<Figure>() : nullptr; }

void addHeld(const Character& who, std::vector<ObjectRef>& things) {
    for (const ObjectRef* thing : {&who.holdItem, &who.holdItem2, &who.tempItem, &who.kasa, &who.ob1, &who.ob2})
        if (*thing) things.push_back(*thing);
}

/// Also in one where nobody swims, as at the end of the water slides.
bool isInPool(const Character& who) {
    return who.inWater || (isSunk(who.object().position()) && !who.inBasement && !who.isBath && !who.isMobile);
}

/// What is in the hands of those whose bodies aren't drawn would hang in the air, and so would a board below its rider.
std::vector<ObjectRef> heldByUndrawn() {
    std::vector<ObjectRef> held;
    for (const Ref<Character>& who : Main::chcc) {
        const Ref<Figure> figure = who ? figureOf(*who) : nullptr;
        if (!figure) continue;
        const bool isDrawn = figure->shown >= 0.5f;
        const Ref<Renderer> board = who->isSki && who->skiBall ? who->skiBall->get<Renderer>() : nullptr;
        if (board && board->visible() != isDrawn) board->setVisible(isDrawn);
        if (!isDrawn) addHeld(*who, held);
    }
    return held;
}
}  // namespace

bool TPSCamera::ridesWheel(const Character& player) { return player.isBus && player.busName == "FerrisWheel"; }

/// What the present activity asks of the camera.
struct TPSCamera::Wish {
    float speed, distance;
    vec3 offset;
};

void TPSCamera::onStart() {
    cam = object().get<Camera>();
    main = gameManager();
    target = find("/Target");
}

void TPSCamera::setSolid(const Character& player, float share) {
    if (Ref<Figure> figure = figureOf(player)) figure->solid = share;
}

bool TPSCamera::place(vec3 position, const quat& rotation) {
    object().setPose(position, rotation);
    if (Ref<Camera> other = main->subCamera ? main->subCamera->get<Camera>() : nullptr)  // the second eye
        other->fieldOfView = cam->fieldOfView;
    return true;
}

/// Metres from the eye to a body, by the size of who has it; somebody half a metre below or above is as near.
float TPSCamera::nearness(const Character& who) const {
    constexpr float crown = 0.2f, over = 0.5f, far = 99;
    const vec3 feet = who.object().position() - object().position();
    const float height = facePoint(who).y - who.object().position().y + crown * who.titan;  // less of whoever sits
    return feet.y < over && -feet.y < height + over ? std::hypot(feet.x, feet.z) / who.titan : far;
}

/// Of somebody so near that the picture can't hold the whole body: is that in it, and the face isn't?
bool TPSCamera::seesNoFaceOf(const Character& who) const {
    const vec3 feet = who.object().position(), face = facePoint(who), eye = object().position();
    const float wide = 2 * std::tan(glm::radians(cam->fieldOfView) / 2), tall = face.y - feet.y;
    constexpr float brow = 0.13f;  // a chin alone is no face
    if (tall < wide * glm::distance(eye, (feet + face) / 2.f) || cam->seesPoint(face + brow * who.titan * up))
        return false;
    return std::ranges::any_of(std::array{0.2f, 0.4f, 0.6f, 0.8f},
                               [&](float share) { return cam->seesPoint(glm::mix(feet, face, share)); });
}

/// Seconds for which somebody may stand there. Right before the eye nobody does; between the eye and the player, where
/// a part of the face or of the chest is hidden, who crosses the picture; and beside that way, near the eye, who
/// lingers.
float TPSCamera::patienceWith(const Character& who, vec3 way, float margin) const {
    constexpr float players = 0.06f, crown = 0.2f, chest = 0.4f, beside = 0.4f, filling = 1.7f, body = 0.2f;
    constexpr float lingers = 1;
    const float near = nearness(who), breadth = listener || near < filling ? 0.36f : 0.22f;
    const vec3 feet = who.object().position() - object().position();
    if (near < touching + margin && glm::dot(feet, normalized({way.x, 0, way.z})) > -body) return 0;
    const float length = std::hypot(way.x, way.z), along = feet.x * way.x + feet.z * way.z;
    if (along <= 0 || along >= length * (length - beside)) return endless;
    const float height = facePoint(who).y - who.object().position().y + crown * who.titan;
    const float share = along / (length * length);  // from the eye, where all lines meet, to the player
    const vec3 crossed = way * share - feet;
    const bool hides = flatDistance(crossed, vec3(0)) < breadth * who.titan + players * share + margin &&
                       crossed.y > 0 && crossed.y - chest * share < height;
    return hides ? crosses : near < filling + margin ? lingers : endless;
}

/// Things at the eye, and doors that stand open before the face.
void TPSCamera::lookForThings(vec3 eye, vec3 face) {
    constexpr float step = 0.05f;
    constexpr long seldom = 15;  // frames, while the eye stands still
    if (frameNumber() % seldom != 0 && glm::distance(eye, lookedFrom) + glm::distance(face, lookedTo) <= step) return;
    lookedFrom = eye, lookedTo = face;
    inView = thingsAtEye(eye, face);
    for (const ObjectRef& leaf : openLeavesBetween(eye, face)) inView.push_back(leaf);
}

/// Metres up to a ceiling over this point. While it stays there, that is looked for now and then.
float TPSCamera::roomAbove(vec3 place, float reach) {
    constexpr float step = 0.05f;
    constexpr long often = 6;
    if (frameNumber() % often == 0 || glm::distance(place, below) > step) {
        below = place;
        const Hit ceiling = castRay(place, up, reach);
        above = ceiling ? ceiling.distance : reach;
    }
    return std::min(above, reach);
}

/// Between the eye of whoever draws and the blackboard.
bool TPSCamera::isBeforeBoard(const Character& who) const {
    const ObjectRef board = Main::isBlackBoard == 2 ? main->blackBoard2 : main->blackBoard;
    if (!board) return false;
    const vec3 way = who.object().position() - object().position(), whole = board->position() - object().position();
    constexpr float wide = 3;
    const float ahead = glm::dot(way, object().forward());
    return ahead > 0 && ahead < glm::dot(whole, object().forward()) && flatDistance(way, vec3(0)) < wide;
}

/// Whoever stays there thins out, and what it holds isn't seen. In a crowd somebody always crosses the picture: that
/// hides the player for a moment only, and is calmer to look at than people who come and go. Before two who talk, and
/// near the eye, nobody is left: points over a face are no better than a back. Nor while the player stands, who would
/// look thin itself; on the way it sees whom it may run into. Whoever hunts the player stays in sight, with its axe.
/// With its own eyes, through a phone or a scope the player sees people by their faces, or not at all.
void TPSCamera::thinOut(const Character& player, bool looksOn) {
    constexpr float rate = 4, quick = 15, passing = 2;  // who passes the eye is there in no time
    constexpr float leaves = 0.5f;                      // seconds: it may come back
    constexpr float leftOver = 0.1f;                    // metres beside the way where who is thin stays so
    constexpr float atCrane = 0.75f;                    // metres from the eye that looks into it
    constexpr long often = 6;                           // frames between two looks at everybody
    const vec3 way = facePoint(player) - object().position();
    const vec3 other = listener ? facePoint(*listener) - object().position() : way;
    const bool draws = Main::isBlackBoard;  // and nobody's head, not even the teacher's, covers the drawing
    const bool fishes = bool(machine);      // nor the crane, though friends stand close to whoever steers it
    auto patience = [&](const Character& who, float margin) {
        if (main->trumpGame && main->trumpGame->has(who.no)) return endless;  // a hand of cards needs its player
        if (draws) return isBeforeBoard(who) ? 0 : endless;
        if (fishes) return who.no != player.no && nearness(who) < atCrane + margin ? 0 : endless;
        if (who.no == player.no || listener == &who) return endless;
        if (!looksOn)
            return !Main::isTopMenu && seesNoFaceOf(who) && (holdsPhone || !isPreyOf(player, who)) ? 0 : endless;
        const float least = patienceWith(who, way, margin);
        if (player.isMobile && who.ridesWith == player.no && least > 0)
            return endless;  // on the seat behind, all along
        return !listener ? least : std::min(least, patienceWith(who, other, margin)) < endless ? 0 : endless;
    };
    const bool looks = frameNumber() % often == 0;
    if (looks) undrawn = heldByUndrawn();
    for (const Ref<Character>& who : Main::chcc)
        if (who && (looks || flatDistance(who->object().position(), object().position()) < passing) &&
            patience(*who, 0) < endless && std::ranges::find(hiders, who, &Hider::who) == hiders.end())
            hiders.push_back({who});
    std::vector<ObjectRef> hidden = undrawn;
    constexpr float faint = 0.65f;  // a bag on a back that is seen through would float there
    constexpr float gone = 0.25f;   // in a fight the player is thin, and still holds a bat
    const Ref<Figure> own = figureOf(player);
    const float solid = own ? own->solid : 1;  // in the last picture
    if (solid < faint) hidden.push_back(player.holdItem2);
    if (solid < gone) addHeld(player, hidden);
    if (looksOn && fight.takesAim() && isCalled(player.holdItem2, {"shield", "Barricade"}))
        hidden.push_back(player.holdItem2);  // as broad as the picture
    std::erase_if(hiders, [&](Hider& one) {
        Ref<Figure> figure = one.who ? figureOf(*one.who) : nullptr;
        if (!figure) return true;
        const float lasts = patience(*one.who, one.isThin ? leftOver : 0), near = nearness(*one.who);
        const bool hides = lasts < endless, isAtOnce = !looksOn || one.who == listener;
        one.waited = hides == one.isThin ? 0 : one.waited + frameTime;
        if (one.waited > (hides ? lasts : isAtOnce ? 0 : leaves)) one.isThin = hides, one.waited = 0;
        const bool hunts = isPreyOf(player, *one.who) || fight.isWith(*one.who);
        const bool stays = hunts || (!listener && isAddressed(*one.who));
        const bool goes =
            !looksOn || draws || fishes || listener || near < (stays ? touching : passing) || (!stays && room.stands());
        const float dense = hunts || lasts > crosses ? faint : 0.3f;  // nobody talks to thin air, nor hides the player
        const float least = goes ? 0 : stays ? dense : 0.2f;
        figure->solid = moveTowards(figure->solid, one.isThin ? least : 1,
                                    (one.isThin && (near < passing || !looksOn) ? quick : rate) * frameTime);
        if (figure->solid < faint) addHeld(*one.who, hidden);
        return figure->solid == 1 && !one.isThin && !hides;
    });
    if (looksOn) {
        lookForThings(object().position(), object().position() + way);
        hidden.insert(hidden.end(), inView.begin(), inView.end());
        for (const ObjectRef& vehicle : drivingThrough(object().position())) hidden.push_back(vehicle);
        constexpr float swims = 0.5f;  // metres of water: whoever stands in the boat is higher
        const ObjectRef boat = player.waterDepth() > swims ? boatRound(object().position()) : nullptr;
        if (boat) hidden.push_back(boat);
    }
    hide(std::move(hidden));
}

/// These, and nothing else any more.
void TPSCamera::hide(std::vector<ObjectRef> things) {
    auto isIn = [](const std::vector<ObjectRef>& all, const ObjectRef& one) {
        return std::find(all.begin(), all.end(), one) != all.end();
    };
    for (const ObjectRef& thing : unseen)
        if (thing && !isIn(things, thing)) thing->setHidden(false);
    for (const ObjectRef& thing : things)
        if (thing && !isIn(unseen, thing)) thing->setHidden(true);
    unseen = std::move(things);
}

/// No names and no words lie over the player's face, nor over the one that it speaks with.
void TPSCamera::showFaces(const Character& player) const {
    constexpr float radius = 0.15f, ownEyes = 0.5f;
    auto show = [&](const Character& who) {
        const vec3 face = who.playerHead ? who.playerHead->position() : facePoint(who);
        if (glm::distance(face, object().position()) > ownEyes) labels::faces.push_back({face, radius * who.titan});
    };
    show(player);
    if (const Ref<Character> other = listener ? listener : person(player.lookTarget); other && other->no != player.no)
        show(*other);
}

/// Whoever carries the player, and doesn't walk through walls as a head over that shoulder may; else the player.
static const Character& bearerOrSelf(const Character& player) {
    const Ref<Character> carrier = person(player.isDakkoed);
    return carrier && carrier->playerHead ? *carrier : player;
}

/// Whoever goes by itself, or in somebody's arms, is as fast as the settings have the day.
static float hasteOf(const Character& player) {
    return isSteered(bearerOrSelf(player)) ? 1 : std::max(1.f, Main::speed4);
}

float TPSCamera::belowHead(const Character& player) { return 0.3f * std::min(player.titan, 1.f); }

TPSCamera::Wish TPSCamera::wish(const Character& player) {
    const EnvData& settings = main->env1;
    const Character& leader = bearerOrSelf(player);
    vec3 head = leader.playerHead->position() - leader.object().position(), right = object().right();
    float speed = settings.cameraSpeed;
    bool eyeView = isCameraUp(*main) || main->MiniGameMode > 0;
    Wish wish{std::clamp(speed * 70, 14.f, 105.f), usualDistance * main->cameraDistance / 4,
              head - belowHead(player) * up};
    // Whoever lies is seen from above, not from the ground.
    wish.offset.y = std::max(wish.offset.y, 0.55f * std::min(player.titan, 1.f));
    // From the water it looks over the rim of a pool; what a hand holds stays before the face.
    const bool isAtSea = player.waterDepth() > 0 && !player.inWater;
    if ((isAtSea || isInPool(player)) && !eyeView)
        wish.offset.y = std::max(wish.offset.y, (isAtSea ? 0 : 0.22f) - player.object().position().y);
    // Under a ceiling it looks a little lower, and so has room behind.
    constexpr float headroom = 1.1f, lower = 0.3f;
    const float room = roomAbove(player.object().position() + wish.offset, headroom);
    wish.offset.y -= std::min(headroom - room, lower * player.titan);
    if (eyeView) wish.speed = std::clamp(speed * 30, 6.f, 45.f);
    const float size = player.titan == 0.3f ? 0.5f : player.titan;
    if (fight.looksPast()) wish.offset += 0.5f * size * right;
    if (fight.takesAim()) {
        wish.speed = std::clamp(speed * 45, 9.f, 67.5f);
        wish.distance = 2.5f;
        if (main->isSniper)
            wish.speed = std::clamp(speed * 8, 1.6f, 12.f);
        else if (settings.aim)
            wish.distance = 3, wish.offset = head + 0.4f * up;
        else {
            constexpr float higher = 0.16f;  // so near, the own head would be behind the status line
            wish.offset += fight.beside(player, right, size, wish.distance) * right + higher * size * up;
        }
    }
    if (ridesWheel(player)) {  // over the shoulder, and within the rims, whose arms would stand before the player
        constexpr float between = 1.1f;
        wish.distance = between;
        if (!eyeView) wish.offset += 0.42f * right + 0.3f * up;
    }
    if (main->inAttack) wish.offset.y = std::max(wish.offset.y, Offset.y);  // who swings a bat bows for a moment
    if (Main::vr == Main::gogglesView) wish.distance = 2;
    if (main->inBatterBox) {  // past the batter, who would hide the pitcher, and before the posts of the backstop
        wish.distance = 3.6f;
        wish.offset += 0.8f * size * right;
    }
    if (player.isMobile) wish.distance = std::max(wish.distance, vehicles[player.mobileNo].view);
    if (settings.Fps) {
        wish.distance = 0.5f;
        wish.offset = head + 0.1f * player.object().forward();
    }

    wish.distance *= size;
    if (player.isMobile) wish.distance = std::min(wish.distance, 10.f);
    if (main->cameraEffect != 0) wish.distance = main->cameraEffect;
    return wish;
}

/// Degrees by which the mouse is drawn along: the view goes with it, however fast.
vec2 TPSCamera::mouse() const {
    constexpr float wholeScreen = 150;
    vec2 moved(0);
    for (const input::Finger& finger : input::fingers())
        if (!finger.onWidget) moved += finger.moved;
    return vec2(moved.x, -moved.y) * (wholeScreen * main->env1.cameraSpeed / screen::size().x);
}

void TPSCamera::turnBehind(const Character& player) {
    if (isDriving(player)) {  // it stays behind, unless one looks back to turn round
        const float away = angleBetween(horizontalAngle, player.object().angles().y);
        if (std::abs(away) < 5) comesRound = false;
        const float rate = comesRound ? 3 : 1.5f, most = comesRound ? 130 : 70;
        if (comesRound || (player.speed > 0 && std::abs(away) < 150))
            horizontalAngle += std::clamp(rate * away, -most, most) * frameTime;
        return;
    }
    float away = angleBetween(horizontalAngle, player.object().angles().y);
    if (std::abs(away) >= 30 && std::abs(away) <= 150) horizontalAngle += std::copysign(50 * frameTime, away);
}

/// Where the left stick points, degrees.
static float stickOf(const Character& player) { return glm::degrees(std::atan2(player.ax, player.ay)); }

/// The eye goes round the player, who keeps going where it did.
void TPSCamera::keepAhead(const Character& player) {
    if (!keepsAhead) keepsAhead = horizontalAngle, pulled = stickOf(player);
}

/// Until the left stick points elsewhere; and whoever walks goes by the view again once a hand turns that.
void TPSCamera::forgetAhead(const Character& player) {
    constexpr float otherWay = 30;
    const bool isKept = pushesStick(player) && std::abs(angleBetween(pulled, stickOf(player))) <= otherWay &&
                        (isDriving(player) || stick == vec2(0)) && !main->env1.Fps && Main::vr != Main::gogglesView;
    if (!isKept) keepsAhead.reset();
}

/// Nobody sees what lies ahead who drives towards the eye: after a moment that flies round to the back.
void TPSCamera::comeRound(const Character& driver) {
    constexpr float patience = 0.4f, back = 150;
    const bool drives = isDriving(driver) && pushesStick(driver) && !main->env1.Fps && Main::vr != Main::gogglesView;
    if (!isDriving(driver) || stick != vec2(0)) comesRound = false;
    const float away = angleBetween(horizontalAngle, driver.object().angles().y);
    const bool isBlind =
        drives && !keepsAhead && stick == vec2(0) && std::abs(away) > back && std::abs(stickOf(driver)) > back;
    blind = isBlind ? blind + frameTime : 0;
    if (blind < patience) return;
    keepAhead(driver);
    comesRound = true;
}

/// Who only watches goes along behind the player, or that would come through the eye where the way is narrow; and wants
/// to see more than a wall, so the eye goes to the nearest side with room.
void TPSCamera::findRoom(const Character& player, vec3 look) {
    watched = stick == vec2(0) ? watched + frameTime : 0;
    constexpr float patience = 2, wide = 2.4f, farRound = 0.008f, calm = 20;
    const bool isCarried = player.isDakkoed >= 0;  // by somebody who runs, and cuts corners
    const float haste = std::min(hasteOf(player), 3.f);
    const float again = isCarried ? 0.1f : 0.3f / haste, most = isCarried ? 240 : 120 * haste;
    if (watched == 0) around = 0;
    const Character& leader = bearerOrSelf(player);
    const bool walks = isWalking(leader) && !leader.isBus;
    const float behind = walks ? leader.object().angles().y : horizontalAngle;
    const bool isAhead = walks && std::abs(angleBetween(horizontalAngle, behind)) > calm;
    if (watched > patience && (isAhead || room.closeness() > 0.5f)) {
        watched = patience - again;
        float best = -1e6f;
        for (float turn : {0.f, 40.f, -40.f, 80.f, -80.f, 120.f, -120.f, 160.f, -160.f}) {
            const vec3 back = yaw(behind + turn) * vec3(0, 0, -wide);
            const float free = glm::distance(glideEye(look, back), look) - farRound * std::abs(turn);
            if (free <= best) continue;
            best = free;
            around = angleBetween(horizontalAngle, behind + turn);
        }
    }
    horizontalAngle += takeTurn(around, most);
}

/// Of two who sit face to face one hides the other, from behind either: so they are seen from the side, unless a hand
/// has turned the view.
void TPSCamera::goBeside(const Character& player) {
    constexpr float table = 3, side = 65, rate = 90, straight = 0.8f, far = 3, tighter = 0.5f;
    const bool sits = player.isSitdown && !player.isMobile && !player.isBus;
    turnsSeated = sits && (turnsSeated || stick != vec2(0));
    if (!sits || turnsSeated) return;
    const vec3 self = facePoint(player), ahead = player.object().forward();
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->no == player.no || !who->isSitdown) continue;
        const bool turnsHere = glm::dot(who->object().forward(), ahead) < -straight;
        if (!turnsHere || flatDistance(who->object().position(), self) > 2 * table)
            continue;  // before its face is asked for
        const vec3 way = facePoint(*who) - self;
        if (glm::length(way) >= table || glm::dot(normalized(way), ahead) <= straight) continue;
        float line = yawOf(way);
        if (std::abs(angleBetween(line, horizontalAngle)) > 90) line += 180;
        const float away = angleBetween(line, horizontalAngle);
        if (std::abs(away) >= side) return;
        const auto room = [&](float turn) {
            return glm::distance(glideEye(self, yaw(line + turn) * vec3(0, 0, -far)), self);
        };
        const float near = std::copysign(side, away);
        const float goal = room(near) + tighter < room(-near) ? -near : near;
        horizontalAngle += moveTowards(away, goal, rate * frameTime) - away;
        return;
    }
}

/// Bus, tram, ropeway, wheel or animal: it follows the steps of passengers softly, but not what carries them, so that
/// they stay in the picture however fast that is. Whoever sits opposite friends still sees them when it turns.
void TPSCamera::rideAlong(const Character& player) {
    const ObjectRef now = player.isBus ? carrierOf(player) : nullptr;
    const float faces = now ? yawOf(now->forward()) : 0;
    const bool isSame = now && now == carrier;
    carried = isSame ? now->toWorld(placeAboard) - before : vec3(0);
    const bool satThere = std::exchange(sitsAboard, now && player.isSitdown);  // who just sat down looks ahead already
    if (isSame && satThere && sitsAboard) horizontalAngle += angleBetween(carrierFaces, faces);
    carrier = now, carrierFaces = faces;
    if (now) placeAboard = now->toLocal(player.object().position());
    follows += carried;
}

void TPSCamera::steer(const Character& player, const Wish& wish) {
    stick = {main->joystickRx(), main->joystickRy()};
    if (main->_joystickR) {
        if (stick.x == 0) stick.x = main->_joystickR->Position.x;
        if (stick.y == 0) stick.y = main->_joystickR->Position.y;
    }
    // Held at its rim the stick turns faster and faster: a glance is exact, and looking back takes a second.
    const bool held = std::abs(stick.x) > 0.95f && !Main::isGunUse;
    haste = held ? moveTowards(haste, 1, 1.5f * frameTime) : 0;
    stick.x *= 1 + haste;
    if (!input::playsOnScreen()) stick += mouse() / (frameTime * wish.speed);
    forgetAhead(player);
    comeRound(player);
    if ((main->env1.autoCam || isDriving(player)) && stick == vec2(0) && !main->inBatterBox) turnBehind(player);
    if (Main::vr == Main::usualView || Main::vr == Main::splitView) {
        horizontalAngle += stick.x * frameTime * wish.speed * 1.2f;
        verticalAngle += (main->selfieMode ? stick.y : -stick.y) * frameTime * wish.speed;
        verticalAngle = std::clamp(verticalAngle, player.isCrouch ? 0.f : -20.f, 70.f);
    }
    if (main->cameraEffect != 0) horizontalAngle += frameTime * main->cameraEffectRotateSpeed;
    horizontalAngle = std::fmod(horizontalAngle + 360, 360.f);
}

/// Turns with the sticks, and comes along with the player.
bool TPSCamera::follow(Shot& now) {
    if (!main->loadComplete) return true;
    const Character& player = *now.player;
    const Wish wished = wish(player);
    rideAlong(player);
    steer(player, wished);
    goBeside(player);
    if (!attends && (Main::Auto || player.isDakkoed >= 0)) findRoom(player, follows + Offset);
    const vec3 feet = bearerOrSelf(player).object().position();
    const bool hasHull = player.isMobile && vehicles[player.mobileNo].kind != Vehicle::cycle;
    bool atOnce = !std::exchange(inHull, hasHull) && hasHull;  // it doesn't fly out through the roof
    const bool isTold = std::exchange(isFaced, false);
    if (fresh || glm::distance(feet, before) > 2) {  // the player was taken elsewhere
        if (!isTold) horizontalAngle = player.object().angles().y;
        verticalAngle = holdsPhone ? 0 : usualTilt;
        const bool firstGame = fresh && main->env1.playCount == 1;
        if (firstGame) {  // the student's face, with the school behind
            horizontalAngle = towardsSchool;
            verticalAngle = 2;
        }
        atOnce = true;
    }
    if (atOnce) {
        follows = feet, Offset = wished.offset, distance = wished.distance;
        room.forget();
        bows = 0;
        fresh = false;
    }
    before = feet;
    const bool isTaken = isDriving(player) || player.freeze;  // the ski lift is faster than any feet
    const float rate = Main::vr == Main::gogglesView ? 15 : isTaken ? 25 : stepRate * hasteOf(player);
    follows = blend(follows, feet, frameTime * rate);
    follows.y = std::clamp(follows.y, feet.y - leapView, feet.y + leapView);
    Offset = blend(Offset, wished.offset, frameTime * calmRate);
    distance = blend(distance, wished.distance, frameTime * calmRate);
    return false;
}

void TPSCamera::onLateFrame() {
    if (!main || !cam) return;
    Shot now;
    now.player = person(main->playerNo);
    labels::faces.clear();
    if (now.player) {
        showFaces(*now.player);
        fight.watch(*now.player);
        thinOut(*now.player, std::exchange(orbits, false));
        setSolid(*now.player, 1);
    }
    peeks = 0;
    cam->cuts = Camera::uncut;
    cam->covered = now.player && now.player->isBus && isPublicCar(now.player->busName);
    for (View view : views)
        if ((this->*view)(now)) return;
}
