// Attaches bodies to people, and clothes and things to bodies. The person's root object stays for life, while the body
// below it can be exchanged.
#include "character/character.h"
#include "character/clubs.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/steps.h"
#include "combat/beside.h"
#include "combat/guns.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/effects.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"
#include "items/cart.h"
#include "items/holding.h"
#include "world/rides/rides.h"
#include "world/sea.h"

namespace {
// Looks only at direct children and takes the first that has a Figure. The result is null while
// the person has no body yet.
ObjectRef bodyBelow(const Object& root) {
    for (Object& child : root.children())
        if (child.get<Figure>()) return child;
    return nullptr;
}

// The names are tried in order and the first child that exists decides. If that child has no
// renderer, the result is null and later names aren't tried.
Ref<Renderer> part(const Object& body, std::initializer_list<const char*> names) {
    for (const char* name : names)
        if (ObjectRef found = body.childNamed(name)) return found->get<Renderer>();
    return nullptr;
}

/// Moves things from one body's bone to the same bone of another body: things in the hand, hair, hats, an armband.
/// Child bones stay.
void moveThings(const Object& bone, const ObjectRef& to, const Figure& body) {
    for (Object& thing : bone.children()) {
        // The old bones perish with the old body. Whatever hangs on them is moved by the call that
        // changeBody makes for each bone.
        if (body.isBone(thing)) continue;
        // An object without components only marks a place. If the new bone has a place of the same
        // name, its contents go there and so follow the new body's own layout.
        const bool isPlace = thing.components().empty();
        if (const ObjectRef place = isPlace ? to->childNamed(thing.name().text()) : nullptr) {
            moveThings(thing, place, body);
            continue;
        }
        if (isPlace && !thing.childCount()) continue;
        // Read before the change of parent and written back after it, so that the thing sits at
        // the same offset from the new bone as from the old one.
        const vec3 at = thing.localPosition(), size = thing.localSize();
        const quat turn = thing.localRotation();
        thing.setParent(to);
        thing.setLocalPose(at, turn, size);
    }
}
}  // namespace

void Character::bindBody() {
    if (modelObject && playerHipmaster) return;
    ObjectRef body = bodyBelow(object());
    if (!body) return;
    Ref<Figure> figure = body->get<Figure>();
    modelObject = body;
    anim = body->get<Animator>();
    Ref<Ragdoll> ragdoll = body->get<Ragdoll>();
    // A body without a ragdoll counts as standing. Otherwise the ragdoll decides, so a body
    // exchanged while lying is still known to lie.
    isNoRagDoll = !ragdoll || !ragdoll->fallen();

    skinRender = part(*body, {"mesh", "f02_h_Merged", "m01_schoolwear_000_h", "U_Char", "Naoko_skin", "Body_skin"});
    modelClothes = part(*body, {"Naoko_Maid", "Armor_body"});

    playerHead = figure->bone(Bone::head);
    playerNeck = figure->bone(Bone::neck);
    playerTorso = figure->bone(Bone::spine);
    playerHipmaster = figure->bone(Bone::hips);
    playerRightHand = figure->bone(Bone::rightHand);
}

// Runs again after each exchange of the body, so its steps must bear repetition. bindBody comes
// first because the others need the bones, and wearGear comes before dressAnew because it may
// change hat, hair and height.
void Character::setupNPC() {
    bindBody();
    if (!modelObject) return;
    setupNPC2();
    takePen();
    setTriggerRightFoot(no);
    wearGear();
    if (main) {
        dressAnew(*this);
        if (isPlayer(*this)) main->restoreAcce();
    }
    if (isPlayer(*this)) playerRightHandSetJoint();
}

// Does nothing for anyone but the player. The capsule is a trigger: it notices what the leg
// touches without pushing it.
void Character::setTriggerRightFoot(int no2) {
    Ref<Character> who = person(no2);
    if (!who || !isPlayer(*who) || !who->anim) return;
    ObjectRef foot = who->anim->bone(Bone::rightFoot);
    if (!foot) return;
    Ref<Collider> leg = foot->getOrAdd<Collider>();
    leg->setTrigger(true);
    leg->setShape(Collider::Shape::capsule, {0.15f, 1, 0.15f}, {-0.05f, 0.4f, 0.02f});
}

void Character::takePen() {
    if (!isOfSchool(type) || !playerRightHand) return;  // students and staff
    auto take = [&](ObjectRef& thing, const char* model) {
        // Pen and chalk are created once. After an exchange of bodies they have already moved over
        // with the hand, and they are switched off again either way.
        if (!thing) hang(thing = create(model), playerRightHand, placeInHand(model));
        thing->setOn(false);
    };
    take(ob1, "writing_implements01_pen");
    take(ob2, "chalk01_white");
}

/// Things that people of some kinds always carry.
void Character::wearGear() {
    auto give = [&](const char* weapon) {
        if (holdItem || !isNoRagDoll) return;  // a hand holds one thing
        holdItem = create(weapon);
        itemEquipRightHand(holdItem);
    };
    auto wear = [&](const char* accessory) {
        // The search by name prevents a second copy when this runs again for a new body.
        if (!object().findNamed(accessory)) AcceEquip(create(accessory));
    };
    // Comes before the choice by type, so the axe wins: a killer of type badBoy already has a full
    // hand when the bat is offered.
    if (killerFlag) {
        if (!holdItem2) {
            holdItem2 = create("JasonMask");
            itemEquipTorso(holdItem2);
        }
        give("Axe");
    }
    switch (type) {
        case CharaType::nurse:
            hatNo = 19;
            break;
        case sakura:
            // About four in ten get the launcher: a draw of 6000 still gives the M4a1, 6001 the
            // RocketLauncher.
            give(randomInt(0, 9999) > 6000 ? "RocketLauncher" : "M4a1");
            takeUpWeapon(*this);
            break;
        case naoko:
            if (no != slot::clothesClerk) wear("Hairband");
            break;
        case badBoy:
            give("Bat");
            break;
        case badGirl:
            if (model != build::usual) {
                hairNo = 34;
                height = 1;
                wear("ribbon 5");
            }
            wear(model == build::usual ? "healthMask" : "healthMask2");
            give("Bat");
            break;
        default:
            break;
    }
}

namespace {
/// The material of the armband for an office.
size_t armBandFor(int club) {
    switch (club) {
        case president:
            return 2;
        case secretary:
        case treasurer:
            return 3;
        case safetyCommittee:
            return 1;
        default:
            return 0;
    }
}
}  // namespace

void belongTo(Character& who, int club) {
    who.clubNo = club;
    who.isArmBand = isInCouncil(club);
    if (who.armBand) who.armBand->object().destroy();
    // setupNPC2 creates an armband only where this is null, so without the reset the person would
    // go without one after changing office.
    who.armBand = nullptr;
    who.setupNPC2();  // puts on the new armband
}

void Character::setupNPC2() {
    // Stands before the early return for Baloon, so that belongTo can renew the armband of a
    // person whose signs are long set up.
    if (isArmBand && !armBand && anim && main)
        if (ObjectRef arm = anim->bone(Bone::leftArm)) {
            armBand = create("Velmora/ArmBand", arm)->get<Renderer>();
            // If the list of materials is too short for this office, the armband keeps the
            // material it was created with.
            if (size_t look = armBandFor(clubNo); look < main->armBands.size())
                armBand->setMaterial(0, main->armBands[look]);
        }
    // Set once and kept, since the signs hang on the person's root and not on the body.
    if (Baloon) return;
    Baloon = object().childNamed("characterUI");
    if (!Baloon) return;
    auto mark = [&](const char* name, ObjectRef& place, Ref<Sprite>& sprite) {
        place = Baloon->childNamed(name);
        if (!place) return;
        sprite = place->get<Sprite>();
        if (sprite) sprite->setEnabled(false);
    };
    mark("SmileImage", SmileTransform, SmileImage);
    mark("NamidaImage", NamidaTransform, NamidaImage);
    mark("WarnImage", WarnTransform, WarnImage);
    Fukidasi = Baloon->childNamed("Fukidasi");
    if (Fukidasi) {
        fukidasi = Fukidasi->get<Label>();
        fukidasi->setText(preTalkText);
        Fukidasi->setOn(!preTalkText.empty());
    }
    if (ObjectRef name = Baloon->childNamed("StatusText")) StatusText = name->get<Label>();
    if (ObjectRef hearts = Baloon->childNamed("HeartParticle")) heart = hearts->get<Particles>();
    UpdateStatusName();
}

bool Character::isAnime(std::string_view name) const { return anim && anim->playing(name); }

// Builds the new body beside the old one, moves things, head size and animation across, copies the
// pose if the person lies, and only then destroys the old body. setupNPC finally binds the new
// one.
void Character::changeBody(std::string_view resource) {
    ObjectRef old = modelObject ? modelObject : bodyBelow(object());
    ObjectRef body = create(resource, ObjectRef(object()));
    Ref<Figure> from = old ? old->get<Figure>() : nullptr, to = body->get<Figure>();
    if (!to) {  // the new body can't be used
        // Nothing has been taken from the old body yet, so the person simply keeps it.
        body->destroy();
        return;
    }
    body->setLocalPose(vec3(0), quat(1, 0, 0, 0));
    if (from) {
        // Must happen before the old body is destroyed, or the things on its bones would go with
        // it.
        for (size_t i = 0; i < size_t(Bone::count); i++) moveThings(*from->bone(Bone(i)), to->bone(Bone(i)), *from);
        to->bone(Bone::head)->setLocalSize(from->bone(Bone::head)->localSize());
        if (Ref<Animator> before = old->get<Animator>()) body->get<Animator>()->goOnFrom(*before);
    }
    // isNoRagDoll still describes the old body here; bindBody updates it only at the end.
    bool lies = from && !isNoRagDoll;
    if (lies) {  // keeps lying in the same pose
        body->get<Animator>()->letGo();
        body->setLocalPose(old->localPosition(), old->localRotation());
        for (size_t i = 0; i < size_t(Bone::count); i++)
            to->bone(Bone(i))->setLocalRotation(from->bone(Bone(i))->localRotation());
        // Only the hips get a position. The other bones take over rotations alone, so the new body
        // keeps its own proportions.
        to->bone(Bone::hips)->setLocalPosition(from->bone(Bone::hips)->localPosition());
    }
    if (old) {
        body->setHidden(old->isHidden());
        old->destroy();
    }
    // Has to precede setupNPC, since bindBody asks the ragdoll whether it has fallen and would
    // otherwise take the person for standing.
    if (lies) body->getOrAdd<Ragdoll>()->fall();
    setupNPC();
}

namespace {
/// Slides a person who falls off a seat onto the floor in front of it, or beside it if there is a desk.
void slideOffSeat(const Character& who, Ragdoll& limbs) {
    constexpr float seat = 0.3f, away = 0.8f, edge = 0.5f;
    const vec3 here = who.object().position();
    // Skips people who don't sit, who are attached to a parent object, or whose hips are too low:
    // at size 1, less than 0.3 m above the root.
    if (!who.isSitdown || who.object().parent() || !who.playerHipmaster ||
        who.playerHipmaster->position().y - here.y < seat * sizeOf(who))
        return;
    // Tries the front first, then both sides. If all three are blocked, the person falls without
    // being slid.
    for (float turn : {0.f, 90.f, -90.f}) {
        const vec3 way = yaw(turn) * who.object().forward(), place = here + way * away + vec3(0, 0.6f, 0);
        // A school bag on the floor is no obstacle.
        if (!touchingBox(place, {0.5f, 0.35f, 0.5f}, who.object().rotation(), seesStandard | seesItems, false).empty())
            continue;
        return limbs.slideOff(here + way * edge * sizeOf(who), way);
    }
}
}  // namespace

// With `stands` false the person collapses into a ragdoll, with true they get up again. Asking for
// the state the body is already in changes little beyond hiding the marks.
void Character::restoreRagDoll(bool stands) {
    for (const Ref<Sprite>& mark : {SmileImage, NamidaImage, WarnImage})
        if (mark) mark->setEnabled(false);
    if (!modelObject) return;
    if (stands && !isNoRagDoll) {  // before the body is used: a person who fell in the bath is dressed first
        standUp();
        crouch(*this, false);  // also ends a zombie's crawling
    }
    Ref<Ragdoll> ragdoll = modelObject->getOrAdd<Ragdoll>();
    // Equal values mean a change is due: fallen and asked to stand, or upright and asked to fall.
    if (ragdoll->fallen() != stands) return;
    isNoRagDoll = stands;
    // The ragdoll lies where the person stood.
    if (Ref<Collider> room = object().get<Collider>()) room->setTrigger(!stands);
    if (cc) cc->setEnabled(stands);
    if (!stands) {
        fallAboard(*this);
        ragdoll->fall();
        return slideOffSeat(*this, *ragdoll);
    }

    // Looked up while the person still lies there. They are detached before getting up and put at
    // the cart's place afterwards.
    const ObjectRef cart = cartUnder(*this);
    if (cart) object().setParent(nullptr);
    // Gets up onto hands and knees in place, with the head where it already is. Otherwise the body would swing round
    // its hips.
    constexpr float lying = 0.25f;
    vec3 ahead = playerHead && playerHipmaster ? playerHead->position() - playerHipmaster->position() : vec3(0);
    // If the head is almost straight above or below the hips, the vector between them gives no
    // useful direction. At size 1, a horizontal distance of 0.1 m is under the 0.25 m limit, so
    // the old heading is kept.
    if (flatLength(ahead) < lying * sizeOf(*this)) ahead = object().forward();
    ragdoll->getUp();
    // The root moves to where the body is, and the body then returns to zero offset below it. Read
    // later, the position would already have shifted with the root.
    vec3 at = modelObject->position();
    object().setPose(at, lookYaw(ahead, object().rotation()));
    modelObject->setLocalPose(vec3(0), quat(1, 0, 0, 0));
    for (const char* held : {"Aim", "AimP", "speed"}) anim->set(held, 0);
    thinkAtOnce(*this);
    if (!cart) return standUpAboard(*this);
    object().setPosition(cart->position());  // the hips may have hung over the edge
    carrier = cart;
    getOff(*this);
}

/// Moves the person to where the ragdoll lies.
void Character::followFall() {
    lieAboard(*this);
    keepApart(*this);
    // Moving the root carries the body along, so the body's place is remembered here and restored
    // at the end. The root ends up at the hips while the body stays put in the world.
    vec3 lies = playerHipmaster->position(), was = object().position(), body = modelObject->position();
    // Shifts under 2 cm are ignored.
    if (glm::length(lies - was) < 0.02f) return;
    modelObject->get<Ragdoll>()->water = inWater || waterDepth() > 0 ? waterSurface : Ragdoll::noWater;
    quat turn = modelObject->rotation();
    object().setPosition(lies);
    modelObject->setPose(body, turn);
}
