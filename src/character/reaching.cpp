// Adjusts hands, feet and head after the animation and before drawing.
#include "character/reaching.h"

#include "character/character.h"
#include "character/everybody.h"
#include "character/food_in_hand.h"
#include "character/poses.h"
#include "character/unobserved.h"
#include "character/water.h"
#include "combat/beside.h"
#include "combat/bite.h"
#include "combat/bodies.h"
#include "combat/guns.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "social/affection.h"
#include "social/conversations.h"
#include "town/furniture.h"
#include "world/animals/animals.h"
#include "world/games/cards.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"
#include "world/swings.h"

void holdGrips(const Character& who) {
    for (auto [hand, grip] : {std::pair(Limb::rightHand, who.BikeRightGrip), {Limb::leftHand, who.BikeLeftGrip}}) {
        if (!grip) continue;
        who.anim->reach(hand, grip->position());
        who.anim->turnLimb(hand, grip->rotation());
    }
}

namespace {
struct Axes {
    vec3 at, up, ahead, right;
    explicit Axes(const Object& o) : at(o.position()), up(0, 1, 0), ahead(o.forward()), right(o.right()) {}
};

/// Puts a snowboarder's feet into the bindings, with bent knees and spread arms.
void standOnBoard(const Character& who) {
    const ObjectRef board = carrierOf(who);
    if (!board) return;
    const vec3 middle = who.object().position(), along = board->forward(), up(0, 1, 0);
    const vec3 ahead = who.object().forward(), right = who.object().right();
    const float side = glm::dot(right, along) < -0.5f ? 1.f : -1.f;  // left or right foot in front
    who.anim->moveBody(middle + up * 0.72f);
    for (auto [foot, hand, way, out] :
         {std::tuple(Limb::leftFoot, Limb::leftHand, side, -right), {Limb::rightFoot, Limb::rightHand, -side, right}}) {
        who.anim->reach(foot, middle + along * (0.22f * way) + up * 0.06f);
        who.anim->reach(hand, middle + out * 0.55f + up * 0.95f + ahead * 0.15f);
    }
}

/// Puts the carrier's hands under the rider's knees, and the rider's hands on the carrier's shoulders.
void holdPiggyback(Character& carrier, Character& rider) {
    if (!carrier.anim || !rider.anim) return;
    const Axes a(carrier.object());
    const float size = sizeOf(carrier);
    for (auto [hand, knee, side] :
         {std::tuple(Limb::leftHand, Bone::leftLeg, -1.f), {Limb::rightHand, Bone::rightLeg, 1.f}}) {
        carrier.anim->reach(hand, rider.anim->bone(knee)->position() - (a.up * 0.07f + a.ahead * 0.04f) * size);
        const vec3 shoulder = carrier.anim->bone(side < 0 ? Bone::leftArm : Bone::rightArm)->position();
        rider.anim->reach(hand, shoulder + (a.up * 0.07f - a.ahead * 0.02f) * size);
    }
}

/// Holds the hand that drags a body low and in front of it, so that the body trails behind. A tiny person is held up.
void pullAlong(Character& who, const Character& body) {
    if (!body.playerTorso) return;
    const Axes a(who.object());
    if (!who.isCrouch)  // like a kitten
        return who.anim->reach(Limb::rightHand, a.at + (a.ahead * 0.5f + a.right * 0.35f + a.up * 1.3f) * sizeOf(who));
    // The arm is stretched out towards the body, as far as a right arm turns. If the body is behind, the hand stays
    // beside the back, away from the hips.
    constexpr float left = -30, right = 140, changes = -95, within = 15, arm = 0.48f;
    const float there = angleBetween(yawOf(a.ahead), yawOf(body.playerTorso->position() - a.at));
    const float way = there > changes ? std::clamp(there, left, right)
                                      : left + (right - left) * std::min(1.f, (changes - there) / within);
    const vec3 towards = yaw(yawOf(a.ahead) + way) * vec3(0, 0, 0.8f) - a.up * 0.6f;
    who.anim->reach(Limb::rightHand, who.anim->bone(Bone::rightArm)->position() + towards * (arm * sizeOf(who)));
}

/// Keeps the heads of two people apart who bow to each other: their hips move back and a little aside. If the other
/// person sits, only this one moves.
void bowClear(const Character& who) {
    constexpr float clear = 1.02f, lasts = 1.8f;
    if (!who.anim->playing("Greet")) return;
    const Axes a(who.object());
    for (const Character& other : everybody()) {
        if (&other == &who || !other.anim) continue;
        const bool bows = other.anim->playing("Greet");
        if (!bows && !other.isSitdown) continue;
        const vec3 way = other.object().position() - a.at;
        const float away = glm::length(way);
        if (away > clear || glm::dot(way, a.ahead) < 0.8f * away) continue;
        const float low = std::sin(3.14f * std::clamp(who.anim->stateTime() / lasts, 0.f, 1.f));
        const vec3 feet[] = {who.anim->limb(Limb::leftFoot), who.anim->limb(Limb::rightFoot)};
        who.anim->moveBody(who.anim->bodyCentre() -
                           (a.ahead * ((clear - away) / (bows ? 2 : 1)) - a.right * 0.05f) * low);
        who.anim->reach(Limb::leftFoot, feet[0]);
        who.anim->reach(Limb::rightFoot, feet[1]);
        return;
    }
}

/// Brings a hairdresser's hands to the customer's head, with bent knees if the customer is small.
void cutHair(const Character& who) {
    constexpr vec3 behindHead{0, 0.14f, -0.16f};
    constexpr float apart = 0.4f;  // the share of the movement's width that a head takes
    const Ref<Character> customer = who.anim->playing("HairCut") ? person(who.main->barber) : nullptr;
    if (!customer || !customer->playerHead) return;
    const vec3 left = who.anim->limb(Limb::leftHand), right = who.anim->limb(Limb::rightHand);
    const vec3 feet[] = {who.anim->limb(Limb::leftFoot), who.anim->limb(Limb::rightFoot)};
    const vec3 middle = (left + right) / 2.f, hair = customer->playerHead->toWorld(behindHead);
    who.anim->moveBody(who.anim->bodyCentre() + vec3(0, std::min((hair.y - middle.y) / 2, 0.f), 0));
    who.anim->reach(Limb::leftFoot, feet[0]);
    who.anim->reach(Limb::rightFoot, feet[1]);
    who.anim->reach(Limb::leftHand, hair + (left - middle) * apart);
    who.anim->reach(Limb::rightHand, hair + (right - middle) * apart);
}

/// Moves the right hand to the thing it is about to take, and back with it.
void reachOut(Character& who) {
    if (who.reach <= 0) return;
    who.reach -= stepTime();
    const float half = Character::reachTime / 2;
    if (who.reach > half && who.reachesFor) {
        Ref<Collider> shape = who.reachesFor->get<Collider>();
        who.reachAt = shape ? who.reachesFor->toWorld(shape->centre) : who.reachesFor->position();
    }
    constexpr float palm = 0.09f;  // metres from the wrist
    const vec3 shoulder = who.object().position() + vec3(0, 1.2f * sizeOf(who), 0);
    const float near = std::clamp(1 - std::abs(who.reach - half) / half, 0.f, 1.f);
    who.anim->reach(Limb::rightHand, who.reachAt + normalized(shoulder - who.reachAt) * palm * sizeOf(who),
                    near * near * (3 - 2 * near));
}

/// Sets `Character::afloat`. Divers are drawn so that they can be seen through the water.
void setAfloat(Character& who, float afloat) {
    who.afloat = afloat;
    if (const Ref<Figure> figure = who.modelObject ? who.modelObject->get<Figure>() : nullptr)
        figure->sunk = std::max(-afloat, 0.f);
}
}  // namespace

void Character::onPose() {
    if (afloat < 0 && (isDead || !isNoRagDoll)) setAfloat(*this, 0);
    if (!isNoRagDoll && playerHipmaster && modelObject) {
        if (const Ref<Figure> figure = modelObject->get<Figure>()) figure->wades = 0;  // the body may be dragged ashore
        return followFall();
    }
    if (isSleep || isBath || isPoseDanceAnime || isGettingUp(*this)) keepApart(*this);
    glide();
    if (!main || !main->loadComplete || Main::isGameOver || !anim || isDead || isExit || isPetrified(*this)) return;
    if (!anim->posed || (skinRender && !skinRender->visible())) return;
    if (const Ref<Figure> figure = modelObject ? modelObject->get<Figure>() : nullptr) {
        figure->pack = Main::isBag(holdItem2) ? 0.12f : 0;
        figure->wades = waterDepth();
    }
    floatUp();
    bool lies = isSleep || sleep;
    bool plain = titan >= 1;  // tiny people's hands can't reach anything
    if (plain) useHands();
    if (plain && zomFlag) useClaws(*this);
    if (!lies) {
        if (isPlayer(*this) && !zomFlag) aim();
        turnHead();
    }
    // Vehicles and rides have a level floor.
    const bool near = !object().parent() && distCamera < 12 && isInSight(*this);
    if (near || footing != decltype(footing){}) standOnGround(near);
}

namespace {
/// Both hands lead the broom in front of the body, with its bristles on the floor. While sweeping, the broom is held
/// near its upper end. The place of the grip on the shaft also says how far the change from carrying to sweeping is.
void sweepWith(Character& who, Object& brush) {
    constexpr float toTop = 0.36f, toFloor = 1, apart = 0.2f;  // metres along the shaft from the usual grip
    const float size = sizeOf(who), swing = std::sin(who.anim->stateTime() * 3.9f);
    const Axes a(who.object());
    const vec3 top = a.at + (a.right * (0.05f + 0.03f * swing) + a.up + a.ahead * 0.27f) * size;
    const float down = top.y - a.at.y, reach = (toTop + toFloor) * size;
    const vec3 ahead = normalized(a.right * (0.3f * swing) + a.ahead);
    const vec3 shaft = normalized(ahead * std::sqrt(reach * reach - down * down) - a.up * down);
    const CarryPlace place = placeInHand(brush.name().text());
    const float sweeps = who.anim->playing("Sanity") ? 1 : 0;
    const float along = moveTowards(glm::distance(brush.localPosition(), place.at) / toTop, sweeps, 3.5f * stepTime());
    brush.setLocalPosition(place.at + place.along * (toTop * along));
    const float near = along * along * (3 - 2 * along);
    if (who.anim->value("FlyMove") == 0) {  // carried upright, so that it doesn't touch desks and people
        const quat upright = lookRotation(a.up + a.ahead * 0.15f, who.object().rotation(), -a.ahead);
        const quat carried = glm::conjugate(brush.parent()->rotation()) * upright;
        brush.setLocalRotation(glm::slerp(carried, place.turn(), near));
    }
    if (along <= 0) return;
    const quat turn = lookRotation(shaft, who.object().rotation(), a.up + a.right * 0.4f);
    const quat hand = turn * glm::conjugate(place.turn());
    who.anim->reach(Limb::rightHand, top - hand * place.at * size, near);
    who.anim->turnBone(Limb::rightHand, hand, near);
    who.anim->reach(Limb::leftHand, top + shaft * (apart * size) - (a.ahead * 0.07f - a.up * 0.02f) * size, near);
    who.anim->turnLimb(Limb::leftHand, lookRotation(a.ahead, who.object().rotation(), a.up - a.right), near);
}

/// True for things longer than the distance from hand to floor, such as a broom, a sword or a rifle.
bool isLong(Object& thing) {
    constexpr float least = 0.6f, slim = 0.5f;
    const Ref<Collider> shape = thing.get<Collider>();
    return shape && shape->size.z > least && std::max(shape->size.x, shape->size.y) < slim * shape->size.z;
}

bool isLow(const Animator& anim) {
    constexpr const char* low[] = {"CrouchIdle", "CrouchWalk", "SitDown", "SitDown2",
                                   "SitDown3",   "typing",     "Seiza",   "Bath"};
    return std::any_of(std::begin(low), std::end(low), [&](const char* state) { return anim.playing(state); });
}

/// Holds a long thing upright in front of the shoulder, with its lower end at the floor. The usual grip would push it
/// through thighs and ground. People on chairs hold it beside their legs if it reaches far below the hand.
void holdUpright(const Character& who, Object& thing) {
    constexpr float lap = 0.2f;  // metres; what reaches less far below the hand ends above the thighs
    const Axes a(who.object());
    const Object& hand = *thing.parent();
    const Collider& shape = *thing.get<Collider>();
    const quat turned = hand.rotation();
    const quat wish =
        glm::conjugate(turned) * lookRotation(a.up + (a.ahead + a.right) * 0.2f, who.object().rotation(), -a.ahead);
    const vec3 grip = placeInHand(thing.name().text()).at;
    const float below = shape.size.z / 2 - shape.centre.z;
    const Animator& anim = *who.anim;
    if (below > lap && (anim.playing("SitDown") || anim.playing("SitDown2") || anim.playing("Bath"))) {
        const float size = sizeOf(who), aside = 0.3f * std::max(size, 1.f);  // past the edge of the chair
        const vec3 beside = a.right * aside + (a.up + a.ahead) * (0.12f * size);
        who.anim->reach(Limb::rightHand, who.anim->bone(Bone::hips)->position() + beside,
                        glm::smoothstep(0.f, 0.4f, who.anim->stateTime()));
        who.anim->turnBone(Limb::rightHand, turned);
    }
    const float room = (hand.toWorld(grip).y - a.at.y) / sizeOf(who);
    thing.setLocalPose(grip + wish * vec3(0, 0, std::max(0.f, below - room)),
                       rotateTowards(thing.localRotation(), wish, 500 * stepTime()));
}

/// Lays the left hand on a shaft that points away from the body.
void gripShaft(const Character& who, vec3 at, vec3 shaft, float weight) {
    constexpr float palm = 0.08f, flesh = 0.025f;
    const vec3 fingers = who.object().right(), back = normalized(glm::cross(shaft, fingers));
    who.anim->reach(Limb::leftHand, at - (fingers * palm - back * flesh) * sizeOf(who), weight);
    who.anim->turnLimb(Limb::leftHand, lookRotation(fingers, who.object().rotation(), back), weight);
}

/// Keeps the left hand on the shovel's shaft while the movement holds the shovel with its blade down.
void digWith(const Character& who, const Object& shovel) {
    const vec3 from = shovel.position(), shaft = shovel.forward();
    const float along = glm::dot(who.anim->limb(Limb::leftHand) - from, shaft);
    gripShaft(who, from + shaft * along, shaft, 1 - std::abs(who.anim->turnOfThing().w));
}

/// Leads the flying broom from the hands to below the hips, so that its rider sits on it.
void flyOn(const Character& who, Object& broom) {
    constexpr float flesh = 0.12f, farther = 0.08f, apart = 0.15f;  // metres
    const float size = sizeOf(who), firm = glm::smoothstep(0.f, 0.3f, who.anim->stateTime());
    const vec3 up(0, 1, 0), seat = who.anim->bone(Bone::hips)->position() - up * (flesh * size);
    const Object& hand = *broom.parent();
    const quat turned = hand.rotation();
    who.anim->reach(Limb::rightHand, hand.position() + who.object().forward() * (farther * size), firm);
    who.anim->turnBone(Limb::rightHand, turned);
    const vec3 grip = placeInHand(broom.name().text()).at, at = hand.toWorld(grip), back = normalized(seat - at);
    const quat wish = glm::conjugate(turned) * lookRotation(back, who.object().rotation(), up);
    broom.setLocalPose(grip, rotateTowards(broom.localRotation(), wish, 500 * stepTime()));
    gripShaft(who, at - back * (apart * size), -back, firm);
}

/// Turns a held thing as the movement says, and adjusts it to the person's posture.
void carryWell(Character& who, Object& thing) {
    if (isPlayer(who) && Main::isGunUse && gunNamed(thing)) return;  // it points at the crosshair
    const bool isBrush = isOneOf(thing.name(), {"deckbrush", "Broom"}), isPole = isBrush || isLong(thing);
    if (isPole && isLow(*who.anim)) return holdUpright(who, thing);
    if (isBrush && who.anim->playing("FlyBroom")) return flyOn(who, thing);
    CarryPlace place = placeInHand(thing.name().text());
    // While running, the racket is held at the hip, not in front of the eyes.
    if (thing.name() == "Racket" && who.anim->playing("Run"))
        place.along = {0.5f, -0.78f, 0.38f}, place.upper = {0, 0.34f, 0.94f};
    const quat turned = gunNamed(thing) ? quat(1, 0, 0, 0) : who.anim->turnOfThing();  // guns lie along the fingers
    const quat wish = turned * place.turn();
    thing.setLocalRotation(isPole ? rotateTowards(thing.localRotation(), wish, 500 * stepTime()) : wish);
    if (isBrush) return sweepWith(who, thing);
    if (isPole) thing.setLocalPosition(place.at);
    if (who.anim->playing("Dig")) digWith(who, thing);
}

/// Holds the shield by its handle, with the arm behind it. People on the ground have it on the floor, in front of their
/// knees or beside their legs; drivers wear it on the back.
void holdShield(Character& who, Object& shield) {
    constexpr float half = 0.48f, arm = 0.55f, fast = 2.5f;
    const ObjectRef chest = shield.parent();
    if (!chest) return;
    const quat facing = yaw(yawOf(chest->forward()));  // the body turns later than its person
    const vec3 here = who.object().position(), ahead = facing * vec3(0, 0, 1), right = facing * vec3(1, 0, 0);
    const CarryPlace place = who.isMobile ? placeOnBody("shield") : placeInHand("shield");
    vec3 at = place.at;
    quat turn = place.turn();
    if (!who.isMobile && (who.isCrouch || who.sitType > 0)) {
        float knees = 0;
        for (Bone joint : {Bone::leftLeg, Bone::leftFoot, Bone::rightLeg, Bone::rightFoot})
            knees = std::max(knees, glm::dot(who.anim->bone(joint)->position() - here, ahead) / sizeOf(who));
        const bool stretched = knees + 0.15f > arm;
        const vec3 where =
            vec3(0, half, 0) + ahead * (stretched ? 0.25f : knees + 0.15f) + right * (stretched ? 0.5f : 0.1f);
        at = chest->toLocal(here + where * sizeOf(who));
        turn = glm::conjugate(chest->rotation()) * facing;
    }
    shield.setLocalPose(moveTowards(shield.localPosition(), at, fast * stepTime()),
                        rotateTowards(shield.localRotation(), turn, 400 * stepTime()));
    if (who.isMobile) return;
    who.anim->reach(Limb::rightHand, shield.position() - ahead * (0.075f * sizeOf(who)));
    who.anim->turnLimb(Limb::rightHand, facing);
}

/// Puts the left hand below the barrel, halfway to the muzzle.
void supportBarrel(const Character& who) {
    const Gun* gun = gunNamed(who.holdItem);
    if (!gun || gun->is(Gun::oneHanded) || !(who.anim->playing("Aim") || who.anim->playing("CrouchAim"))) return;
    const ObjectRef muzzle = who.holdItem->childNamed("gunFire");
    if (!muzzle) return;
    const Object& thing = *who.holdItem;
    constexpr float palm = 0.07f, thick = 0.025f, farthest = 0.34f;
    const vec3 end = muzzle->localPosition();
    const vec3 below = thing.toWorld({0, end.y - 0.055f, std::min(end.z / 2, farthest)});
    who.anim->reach(Limb::leftHand, below - (thing.forward() * palm + thing.up() * thick) * sizeOf(who));
    who.anim->turnLimb(Limb::leftHand, lookRotation(thing.forward(), who.object().rotation(), -thing.up()));
}

/// Holds a barricade by its upper board.
void holdBarricade(const Character& who, const Object& barricade) {
    const Axes a(who.object());
    for (auto [hand, side] : {std::pair(Limb::rightHand, 1.f), {Limb::leftHand, -1.f}}) {
        who.anim->reach(hand, barricade.toWorld({side * 0.24f, 0.97f, -0.07f}));
        who.anim->turnLimb(hand, lookRotation(a.ahead - a.up * 0.5f, who.object().rotation(), a.up));
    }
}

/// True if there is a table in front of the sitting person. Without one, a tray lies on the thighs.
bool hasTable(const Character& who) {
    const Object& body = who.object();
    const vec3 above = body.position() + body.forward() * 0.45f + vec3(0, 0.69f, 0);
    return bool(castRay(above, {0, -1, 0}, 0.25f));
}
vec3 trayPlace(const Character& who) {
    if (who.isCrouch || who.isSleep || who.sitType >= 1 || who.isAnime("Seiza")) return {0, 0.31f, 0.36f};
    if (who.isSitdown || who.isMobile) return {0, hasTable(who) ? 0.71f : 0.6f, 0.30f};
    return {0, 1.21f, 0.36f};
}

/// Pulls the feet back below the chair if a desk or counter is in front of it. Giants stretch their legs in front of a
/// bench.
void drawFeetBack(const Character& who) {
    constexpr float shins = 0.3f, chair = 0.25f, lap = 0.5f, tables = 1;  // metres
    const Axes a(who.object());
    const float far = glm::dot(who.anim->limb(Limb::leftFoot) - a.at, a.ahead);
    if (!castRay(a.at + a.ahead * lap + a.up * tables, -a.up, tables - lap) &&
        !castRay(a.at + a.ahead * chair + a.up * shins, a.ahead, far - chair))
        return;
    for (auto [foot, side] : {std::pair(Limb::leftFoot, -1.f), {Limb::rightFoot, 1.f}}) {
        who.anim->reach(foot, a.at + (a.right * (0.06f * side) + a.up * 0.06f - a.ahead * 0.05f) * sizeOf(who));
        who.anim->turnLimb(foot, who.object().rotation() * euler(50, 0, 0));
    }
}

/// Lays a tall person's hands on the thighs, which rise towards the knees on a chair. Otherwise they would sink in.
void layHandsOnThighs(const Character& who) {
    constexpr float thick = 0.1f;  // metres from the middle of the thigh to the wrist
    for (auto [hand, hip, knee] : {std::tuple(Limb::leftHand, Bone::leftUpLeg, Bone::leftLeg),
                                   {Limb::rightHand, Bone::rightUpLeg, Bone::rightLeg}}) {
        const vec3 at = who.anim->limb(hand), from = who.anim->bone(hip)->position();
        const vec3 thigh = who.anim->bone(knee)->position() - from;
        const float along = std::clamp(glm::dot(at - from, thigh) / glm::dot(thigh, thigh), 0.f, 1.f);
        const float lap = from.y + thigh.y * along + thick * sizeOf(who);
        if (at.y < lap) who.anim->reach(hand, {at.x, lap, at.z});
    }
}
}  // namespace

void Character::useHands() {
    constexpr float seen = 25;  // metres beyond which a hand is a few dots
    const bool player = isPlayer(*this), isSeen = distCamera < seen * titan;
    const ObjectRef held = holdItem && holdItem->isOn() ? holdItem : nullptr;  // things are hidden during a bath
    reachOut(*this);
    if (isSeen) {
        holdFood(*this);
        for (const ObjectRef& thing : {held, tempItem})
            if (thing && playerRightHand && thing->parent() == playerRightHand && !isFoods(thing)) {
                carryWell(*this, *thing);
                break;
            }
        if (held) supportBarrel(*this);
    }
    if (isCalled(held, {"shield"})) holdShield(*this, *held);
    if (isCalled(held, {"Barricade"}) && !isMobile) holdBarricade(*this, *held);
    if (isJump) anim->moveBody(object().position() + vec3(0, 0.9f * sizeOf(*this), 0));
    if (kasa) {  // the hand grips the shaft, thumb up
        Axes a(object());
        anim->reach(Limb::leftHand, kasa->position() - (a.ahead * 0.07f + a.right * 0.015f) * sizeOf(*this));
        anim->turnLimb(Limb::leftHand, lookRotation(a.ahead, object().rotation(), -a.right));
    }
    if (isMobile) holdVehicle(*this);
    if (ridesWith >= 0) holdOnToDriver(*this);
    if (isSki) standOnBoard(*this);
    if (isCalled(held, {"cart"}) && BikeRightGrip) holdGrips(*this);
    if (player && held && held->parent() == object() && carriesFurniture(*this)) holdFurniture(*this);
    if (!isStateEat && BikeRightGrip && isCalled(held, {"tray", "tray2"})) {
        held->setLocalPosition(trayPlace(*this));
        if (!isSitdown || held->name() != "tray2") holdGrips(*this);
    }
    if (isDakko == petInArms && dakkoAnimal) dakkoAnimal->lieOnHands(*this);
    if (Ref<Character> rider = person(isDakko); rider && dakkoType && !killerFlag) holdPiggyback(*this, *rider);
    if (Ref<Character> carrier = player ? person(isStraddle) : nullptr) holdPiggyback(*carrier, *this);
    if (Ref<Character> body = person(draggedBy(*this))) pullAlong(*this, *body);
    holdInArms(*this);
    if (isSeen) cutHair(*this);
    if (isSeen) bowClear(*this);
    const bool sits = isSitdown && !isMobile && ridesWith < 0;
    if (isSeen && titan > 1 && sits) drawFeetBack(*this);
    if (distCamera < 8 && sizeOf(*this) > 1 && sits && anim->playing("SitDown")) layHandsOnThighs(*this);
    if (main->trumpGame && main->trumpGame->has(no)) main->trumpGame->holdCards(*this);
    if (player && (main->onSwing || main->onSwing2)) holdRopes(*this);
    if (player && isHandShake) holdHands();
}

namespace {
bool isHandFull(const Character& who, Limb hand) {
    if (hand == Limb::leftHand) return bool(who.kasa);
    return std::ranges::any_of(std::array{who.holdItem, who.tempItem},
                               [&](const ObjectRef& thing) { return thing && thing->parent() == who.playerRightHand; });
}
}  // namespace

/// Joins the nearer hands of the player and the player's partner, halfway between them.
void Character::holdHands() {
    Ref<Character> other = person(lover);
    if (!other || !other->anim || isDriving(*this) || isStraddle != -1) return;
    const auto embraces = [](const Character& who) { return who.anim->playing("Hug") || who.anim->playing("Kiss"); };
    if (embraces(*this) || embraces(*other)) return;
    const Axes a(object());
    const bool isSameWay = glm::dot(a.ahead, other->object().forward()) > 0;
    const float aside = glm::dot(a.right, other->object().position() - a.at);
    const Limb mine = aside > 0 ? Limb::rightHand : Limb::leftHand,
               theirs = isSameWay == aside > 0 ? Limb::leftHand : Limb::rightHand;
    if (isHandFull(*this, mine) || isHandFull(*other, theirs)) return;
    constexpr float waist = 0.15f;  // when they face each other, metres above their hanging hands
    // Not if one walks behind the other.
    const float firm = isSameWay ? glm::smoothstep(0.1f, 0.25f, std::abs(aside)) : 1;
    const vec3 middle =
        (anim->limb(mine) + other->anim->limb(theirs)) / 2.f + a.up * (isSameWay ? 0 : waist * sizeOf(*this));
    // If the partner fades out, as during a talk with somebody else, the player's hand goes down: otherwise it would be
    // held out to nobody.
    const Ref<Figure> figure = other->modelObject ? other->modelObject->get<Figure>() : nullptr;
    anim->reach(mine, middle, firm * (figure ? figure->solid : 1));
    other->anim->reach(theirs, middle, firm);
}

/// Sets how people are placed in the water: swimmers lie in it, not on it, and people who crouch in deep water dive.
void Character::floatUp() {
    const float wish = anim->value("Swim") > 0 ? 1 : isCrouch && !inWater && isInDeepWater(*this) ? -1 : 0;
    if (const Ref<Character> bearer = bearerOf(*this)) {  // carried along by the bearer
        setAfloat(*this, std::min(bearer->afloat, 0.f));
        return;
    }
    if (afloat != wish) setAfloat(*this, moveTowards(afloat, wish, 3 * stepTime()));
    if (afloat == 0) return;
    constexpr float dive = 0.85f;
    vec3 centre = anim->bodyCentre();
    centre.y = afloat < 0 ? centre.y + dive * sizeOf(*this) * afloat : blend(centre.y, waterSurface, afloat);
    anim->moveBody(centre);
}

/// Places each foot on its own ground on stairs and slopes.
void Character::standOnGround(bool near) {
    if (isOffFeet(*this) || isMobile || isJump || inWater || isSki || isDakkoed != -1 || titan != 1 || isAfloat(*this))
        return void(footing = {});
    vec3 at = object().position();
    vec3 soles[2];
    for (size_t side : {0, 1}) {
        Limb foot = side ? Limb::rightFoot : Limb::leftFoot;
        soles[side] = anim->limb(foot);
        const Hit ground = near ? castRay({soles[side].x, at.y + 0.4f, soles[side].z}, {0, -1, 0}, 0.75f) : Hit();
        float step = ground && ground.normal.y > 0.6f ? ground.point.y - at.y : 0;
        footing[size_t(side)] = moveTowards(footing[size_t(side)], step, 1.5f * stepTime());
    }
    if (std::max(std::abs(footing[0]), std::abs(footing[1])) < 0.01f) return;
    anim->moveBody(anim->bodyCentre() + vec3(0, std::min(footing[0], footing[1]), 0));
    anim->reach(Limb::leftFoot, soles[0] + vec3(0, footing[0], 0));
    anim->reach(Limb::rightFoot, soles[1] + vec3(0, footing[1], 0));
}
