// Where things hang that people hold or carry along. Long things are made along z, with the grip at their origin.
#include "character/character.h"
#include "engine/physics/physics.h"

namespace {
constexpr vec3 palm{-0.02f, -0.075f, 0.01f};

bool isOneOf(const ObjectRef& thing, std::initializer_list<const char*> names) {
    return std::any_of(names.begin(), names.end(), [&](const char* name) { return thing->name() == name; });
}

void hang(ObjectRef thing, ObjectRef bone, vec3 at, vec3 turn) {
    if (!thing || !bone) return;
    if (Ref<Body> body = thing->get<Body>()) body->setKinematic(true);
    for (Component* c : thing->components())
        if (auto* collider = dynamic_cast<Collider*>(c)) collider->setTrigger(true);
    thing->setParent(bone);
    thing->setLocalPose(at, euler(turn), vec3(1));
}
}  // namespace

void Character::itemEquipRightHand(ObjectRef ob) {
    bindBody();
    // Barrels go on where the fingers point; everything else is held across the palm, a scrubber with its brush down.
    bool barrel = ob == holdItem && isAimWeapon() && !isMobile;
    hang(ob, playerRightHand, palm, barrel ? vec3(90, 0, 0) : isOneOf(ob, {"deckbrush"}) ? vec3(0, 180, 0) : vec3(0));
}

void Character::itemEquipTorso(ObjectRef ob) {
    if (!ob) return;
    bindBody();
    if (isOneOf(ob,
                {"JasonMask", "Anbumask", "Anbumask2", "Helmet", "Worker_Helm", "Earphone", "Bear", "Cat", "Bunny"}))
        hang(ob, playerHead, vec3(0), vec3(0));
    else if (isOneOf(ob, {"kodachi", "WaterCan", "zgirl_head", "ZomOyaji_head"}))
        hang(ob, playerLeftHand, palm, vec3(0));
    else
        hang(ob, playerTorso, {0, 0.16f, -0.13f}, vec3(0));
    UpdateStatusName();
}

void Character::ItemHandToInventry() {
    if (holdItem && holdItem2) ItemDrop2();
    if (!holdItem || holdItem2) return;
    holdItem2 = std::exchange(holdItem, nullptr);
    itemEquipTorso(holdItem2);
}

void Character::ItemInventryToHand() {
    if (holdItem || !holdItem2 || isOneOf(holdItem2, {"bag", "bag2"})) return;
    holdItem = holdItem2;
    itemEquipRightHand(holdItem);
    holdItem2 = nullptr;
}
