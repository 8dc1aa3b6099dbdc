// Dresses a person from the numbers of their looks: hat, ears, glasses, hair and clothes. Things they wear already are
// kept.
#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "costume/accessories.h"
#include "costume/hair.h"
#include "costume/outfits.h"
#include "costume/tailor.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "world/games/crane.h"

namespace {
constexpr const char* ears[] = {"Neko01", "Neko02", "Neko03", "FoxEar", "usamimi", "usaRibbon"};
constexpr const char* boysHair[] = {"m01_hair", "m02_hair", "Hair0018", "m03_hair", "m04_hair",
                                    "m05_hair", "m06_hair", "Hair0050", "Hair0051", "Hair0056"};
constexpr int girlsHairMax = 67;

/// The hat a person has put on over the one they chose: one they have bought or found. Null when there's none.
ObjectRef hatOnTop(const Character& who) {
    const ObjectRef& thing = who.holdItem2;
    if (isPlush(thing)) return nullptr;
    const bool isHat = thing && who.main && who.main->isHat(thing->name().text());
    return isHat || isCalled(thing, {"Helmet", "Worker_Helm", "Bear", "Cat", "Bunny"}) ? thing : nullptr;
}

/// Hats are hidden in bed and in the bath.
bool isBareheaded(const Character& who) { return isAsleep(who) || who.isBath; }

/// Does a hat or a hood press the hair flat? All hats do, but for a crown, a hairpin and a nurse's cap, which lie on
/// the hair.
bool hairIsPressed(const Character& who) {
    const ObjectRef onTop = hatOnTop(who), hat = onTop ? onTop : who.myHat;
    return (hat && !isBareheaded(who) && hat->name() != "crown" && hat->name() != "hairpin" &&
            hat->name() != "nurseHat") ||
           (who.playerTorso && who.playerTorso->childNamed("santaHood"));
}

/// The place of a name in a list, counted from 1. 0 when the name isn't there.
template <class List>
int placeIn(const List& list, std::string_view name) {
    auto found = std::find(std::begin(list), std::end(list), name);
    return found == std::end(list) ? 0 : int(found - std::begin(list)) + 1;
}

/// The entry of a list with this number, counted from 1. Empty for 0 and for numbers past the end.
template <class List>
std::string numbered(const List& list, int number) {
    return number > 0 && size_t(number) <= std::size(list) ? std::string(list[size_t(number - 1)]) : std::string();
}

/// Replaces what was worn by the stored model of this name. An empty name takes the old one off.
ObjectRef exchange(ObjectRef old, const std::string& folder, const std::string& name, ObjectRef on) {
    if (old && !name.empty() && old->name() == name) return old;
    if (old) old->destroy();
    if (name.empty() || !modelExists(folder + name)) return nullptr;
    return create(folder + name, on);
}

/// The player has variants of their own for three hairstyles.
int playersHair(int hairNo) {
    for (auto [usual, own] : {std::pair(17, 21), {15, 20}, {1, 18}})
        if (hairNo == usual) return own;
    return hairNo;
}
}  // namespace

bool Main::isHat(std::string_view name) const { return hatNo(name) > 0; }
int Main::hatNo(std::string_view name) const { return placeIn(hats, name); }
bool Main::isNekoMimi(std::string_view name) { return nekoMimiNo(name) > 0; }
int Main::nekoMimiNo(std::string_view name) { return placeIn(ears, name); }

void fitHairToHat(const Character& who) {
    const ObjectRef onTop = hatOnTop(who);
    if (who.myHat) who.myHat->setOn(!onTop && !isBareheaded(who));
    if (onTop) onTop->setOn(!isBareheaded(who));
    const bool pressed = hairIsPressed(who);
    if (who.playerHead)
        for (Object& thing : who.playerHead->children())
            if (Ref<Renderer> shown = standsOnHair(thing.name().text()) ? thing.getBelow<Renderer>() : nullptr)
                shown->setVisible(!pressed);
    for (const Ref<Renderer>& part : {who.myHair, who.myHair2, who.myHair3})
        if (const MeshRef mesh = part ? hairBelowHat(part->mesh(), pressed) : nullptr; mesh && mesh != part->mesh())
            part->setMesh(mesh);
}

bool takeHatOff(Character& who) {
    if (!hairIsPressed(who)) return false;
    who.hatNo = 0;
    who.removeAcce("santaHood");
    return true;
}

void Main::setupHair(int no, int hairNo, bool reverse, int hairColor, int eyeColor, int megane, int cosNo) {
    Ref<Character> who = person(no);
    if (!who) return;
    who->bindBody();
    if (who->type == badBoy) return costumeEyeChange(no, cosNo, eyeColor);
    if (who->type == reimu || isBornZombie(who->type)) return;
    who->cosNo = std::max(who->cosNo, 0);
    if (!who->playerHead) return;

    ObjectRef oldHat = who->myHat;
    who->myHat = exchange(oldHat, "hats/", numbered(hats, who->hatNo), nullptr);
    if (who->myHat && who->myHat != oldHat) who->AcceEquip(who->myHat);
    who->myEar = exchange(who->myEar, "", numbered(ears, who->nekoMimi), who->playerHead);

    std::string frame;
    if (megane >= 1 && megane <= 6) frame = megane > 1 ? "megane" + std::to_string(megane) : "megane";
    ObjectRef glasses = who->myMegane ? ObjectRef(who->myMegane->object()) : nullptr;
    glasses = exchange(glasses, "hairs/", frame, who->playerHead);
    who->myMegane = glasses ? glasses->get<Renderer>() : nullptr;

    std::string style;
    if (who->sex) {
        style = boysHair[std::clamp(hairNo, 0, int(std::size(boysHair)) - 1)];
    } else {
        hairNo = std::clamp(hairNo, 1, girlsHairMax);
        style = "Hair00" + std::to_string(isPlayer(*who) ? playersHair(hairNo) : hairNo);
    }
    who->myHairObj = exchange(who->myHairObj, "hairs/", style, who->playerHead);
    std::vector<Ref<Renderer>> parts;
    if (who->myHairObj) parts = who->myHairObj->getAllBelow<Renderer>(true);
    parts.resize(3);
    who->myHair = parts[0];
    who->myHair2 = parts[1];
    who->myHair3 = parts[2];
    fitHairToHat(*who);
    colourHair(*this, *who, hairColor);
    if (who->myHairObj) who->myHairObj->setLocalSize({reverse && !who->sex ? -1 : 1, 1, 1});

    costumeEyeChange(no, cosNo, eyeColor);
}

void Main::delayedSetupHair() {
    if (Ref<Character> player = person(playerNo)) player->setupNPC();
}

namespace {
/// The bone that an accessory hangs on. Null for things that aren't worn.
ObjectRef boneFor(const Character& who, Name thing) {
    if (!isAccessory(thing.text())) return nullptr;
    if (thing == "wing" || thing == "Hara_wing" || thing == "santaHood") return who.playerTorso;
    if (thing.startsWith("chouchou")) return who.playerRightHand;
    if (thing == "CatTail") return who.playerHipmaster;
    if (thing == "Choker" || thing == "Muffler" || thing == "scarf") return who.playerNeck;
    return who.playerHead;
}
}  // namespace

void Character::delayedChange() {
    if (!main) return;
    main->envSave();
    dressAnew(*this);
}

void Character::AcceEquip(ObjectRef ob) {
    if (!ob) return;
    bindBody();
    if (Ref<Body> body = ob->get<Body>()) body->setKinematic(true);
    if (Ref<Collider> collider = ob->get<Collider>()) collider->setTrigger(true);
    ObjectRef bone = boneFor(*this, ob->name());
    if (!bone) return;
    ob->setParent(bone);
    // Things that are worn are fitted to the body when they're drawn.
    ob->setLocalPose(vec3(0), quat(1, 0, 0, 0), vec3(1));
    if (ob->name() == "witchCap") magicLevel = 1.5f;
    fitHairToHat(*this);
}

namespace {
ObjectRef worn(const Character& who, const std::string& name) {
    return name.empty() ? ObjectRef() : who.object().findNamed(name);
}

bool isWearable(const std::string& name) { return isAccessory(name) && modelExists(name); }
}  // namespace

void Character::removeAcce(const std::string& name) {
    if (ObjectRef thing = worn(*this, name)) thing->destroy();
}

void Character::removeOrSetAcce(const std::string& name) {
    if (worn(*this, name)) return removeAcce(name);
    if (isWearable(name)) AcceEquip(create(name));
}

void Main::setAcceList(const std::string& name) {
    auto free = std::find(env1.acceList.begin(), env1.acceList.end(), "");
    if (free != env1.acceList.end()) *free = name;
}

void Main::removeAcceList(const std::string& name) {
    auto found = std::find(env1.acceList.begin(), env1.acceList.end(), name);
    if (found != env1.acceList.end()) found->clear();
}

void Main::removeAcce(const std::string& name) {
    Ref<Character> player = person(playerNo);
    if (!player || !worn(*player, name)) return;
    player->removeAcce(name);
    removeAcceList(name);
}

void Main::removeOrSetAcce(const std::string& name) {
    Ref<Character> player = person(playerNo);
    if (!player) return;
    if (worn(*player, name)) return removeAcce(name);
    player->removeOrSetAcce(name);
    const ObjectRef thing = worn(*player, name);
    if (!thing) return;
    setAcceList(name);
    if (standsOnHair(name) && takeHatOff(*player)) start(ChangeElements(0));
}

void Main::restoreAcce() {
    Ref<Character> player = person(playerNo);
    if (!player) return;
    for (const std::string& name : env1.acceList)  // the names come from the save file, and may be wrong
        if (isWearable(name) && !worn(*player, name)) player->AcceEquip(create(name));
}
