// Outfits by number: the body that each one needs, and the materials it has.
#include "costume/outfits.h"

#include "character/everybody.h"
#include "combat/blood.h"
#include "costume/accessories.h"
#include "costume/bathing_suit.h"
#include "costume/covering.h"
#include "costume/occasions.h"
#include "costume/sets.h"
#include "costume/straps.h"
#include "costume/tailor.h"
#include "costume/tubes.h"
#include "engine/physics/physics.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"
#include "social/closeness.h"

namespace {
template <class List>
auto& entry(const List& list, int number) {
    return list[size_t(std::clamp(number, 0, int(list.size()) - 1))];
}

/// The material of the stockings with the number `soxNo`, for bodies that have an outfit of their own.
int legWear(int soxNo) {
    constexpr int materials[] = {1, 15, 13, 10, 24, 14, 16, 17, 18, 23, 54};
    return soxNo > 0 && soxNo < int(std::size(materials)) ? materials[soxNo] : materials[0];
}

int sailorMaterial(int model, int cosNo) {
    constexpr int summer[] = {1, 8, 9, 10, 43, 13, 14, 16, 19}, winter[] = {0, 40, 41, 44, 45, 52, 53};
    if (model == build::summerSailor) return summer[cosNo > 0 && cosNo < int(std::size(summer)) ? cosNo : 0];
    return winter[cosNo > 0 && cosNo < int(std::size(winter)) ? cosNo : 0];
}

struct Slots {
    int face;   ///< slot of the skin; the other slots show the clothes
    int cloth;  ///< index in `costuneMaterials`
};
Slots outfitBodySlots(const Character& who, int cosNo) {
    if (!dressesOf(who.model)) return {2, sailorMaterial(who.model, cosNo)};
    const bool onePiece = who.model == build::usualInDress && cosNo == dresses::onePiece;
    const bool own = cosNo == dresses::miko || cosNo == dresses::yukata || onePiece;
    const bool faceFirst = who.model == build::slimInDress || onePiece;
    return {faceFirst ? 0 : 2, own ? 3 : legWear(who.soxNo)};
}

/// Colours the suits of the staff, so that they aren't all the same.
MaterialRef suitOf(const Character& who, const MaterialRef& material) {
    constexpr uint32_t cloths[] = {0x5D5A6B, 0x35456E, 0x7A4A52, 0x6E6258, 0x3F5F54, 0x8C919E, 0xB09A7C, 0x4A4658};
    const uint32_t cloth = cloths[size_t(std::max(who.no, 0)) % std::size(cloths)];
    return materials::coloured(materials::coloured(material, colour::top, cloth), colour::bottom, cloth);
}

/// The colour of a person's shoes. Indoors at school everybody wears clean white ones. People change them at their
/// lockers; the player's change by themselves.
uint32_t shoesOf(const Character& who) {
    constexpr uint32_t white = 0xF8F6F0;
    const bool isWhite = who.isIndoors && isOfSchool(who.type) && (who.shoes == 1 || isSteered(who));
    return isWhite ? white : who.cloth->palette[colour::shoes];
}

MaterialRef shodFor(Character& who, const MaterialRef& cloth) {
    who.cloth = cloth;
    const uint32_t shoes = shoesOf(who);
    return shoes == cloth->palette[colour::shoes] ? cloth : materials::coloured(cloth, colour::shoes, shoes);
}

/// The material of a person who is frozen, turned to stone or burnt. Null for all others.
MaterialRef fateOf(const Character& who) {
    return who.isIced     ? fateMaterial("ice")
           : who.isRocked ? fateMaterial("stone")
           : who.isBurnt  ? fateMaterial("burnt")
                          : nullptr;
}

/// Remembers the materials of a body and its clothes while ice, stone or soot covers them.
class Uncovered final : public Component {
public:
    void keep(const Ref<Renderer>& part) {
        std::vector<MaterialRef> materials;
        for (int slot = 0; slot < part->slots(); slot++) materials.push_back(part->material(slot));
        parts_.push_back({part, std::move(materials)});
    }
    void restore() {
        for (const auto& [part, materials] : std::exchange(parts_, {}))
            for (size_t slot = 0; part && slot < materials.size(); slot++)
                part->setMaterial(int(slot), materials[slot]);
    }

private:
    std::vector<std::pair<Ref<Renderer>, std::vector<MaterialRef>>> parts_;
};

/// Keeps the mesh of a body that includes its dress, while the person wears something else.
class DressInLocker final : public Component {
public:
    MeshRef dress;
};

/// Is this part of the clothes, a hat or a scarf? Things in the hands or on the back aren't.
bool isWornOn(const Object& body, const Character& who, const Renderer& part) {
    if (part.object().parent() == &body || (who.pieces && part.object().isBelow(*who.pieces))) return true;
    for (ObjectRef thing = part.object(); thing && thing != &body; thing = thing->parent())
        if (isAccessory(thing->name().text())) return true;
    return false;
}

void cover(Character& who, const MaterialRef& fate) {
    auto freeze = [&](const Ref<Renderer>& part) {
        for (int slot = 0; part && slot < part->slots(); slot++) part->setMaterial(slot, fate);
    };
    const Ref<Uncovered> before = who.modelObject->getOrAdd<Uncovered>();
    for (const Ref<Renderer>& part : who.modelObject->getAllBelow<Renderer>(true)) {
        if (!isWornOn(*who.modelObject, who, *part)) continue;
        before->keep(part);
        freeze(part);
    }
    for (const Ref<Renderer>& hair : {who.myHair, who.myHair2, who.myHair3}) freeze(hair);
}

/// The name of an outfit that has a body of its own.
std::string outfitName(int model, int cosNo) {
    constexpr const char* outfits[] = {"punk", "maid", "miko", "lolita", "yukata", "onepiece"};
    const int count = dressesOf(model);
    if (model == build::summerSailor || (count && cosNo == count)) return "summerSalor";
    if (model == build::winterSailor) return "winterSalor";
    return outfits[cosNo >= 0 && cosNo < count ? cosNo : 0];
}

/// The outfit that a body includes. Nothing else can be worn on it: no pajamas over a yukata.
int ownOutfit(const Character& who, int cosNo) {
    const std::string& body = who.modelObject->name().text();
    const int count = dressesOf(who.model);
    for (int own = 0; count && own <= count; own++)
        if (body.find("_" + outfitName(who.model, own) + "_") != body.npos) return own;
    return cosNo;
}
}  // namespace

int dressesOf(int model) {
    if (model == build::usualInDress) return dresses::onePiece + 1;
    return model == build::slimInDress ? dresses::yukata + 1 : 0;
}

bool hasOutfit(const Character& who, int outfit) {
    if (!takesOutfits(who.model)) return true;  // bodies that include their clothes find one for every number
    const bool isHidden = outfit == girls::robe && !who.main->caniOS();  // also the boys' outfit with the same number
    return !isHidden && dressFor(*who.main, who.sex, who.model, outfit, who.eyeColor).mesh;
}

bool isSwimwear(const Character& who) {
    if (who.sex) return who.wornNo == boys::swimmingTrunks;
    if (!takesOutfits(who.model)) return who.wornNo == girls::anyBathingSuit;
    const int last = who.model == build::slim ? girls::bathingSuit : girls::lastBathingSuit;
    return who.wornNo == girls::swimsuit || (who.wornNo >= girls::bathingSuit && who.wornNo <= last);
}

void colourHair(const Wardrobe& wardrobe, const Character& who, int hairColor) {
    const auto& colours = who.sex ? wardrobe.maleHair02 : wardrobe.hairMaterials;
    for (const Ref<Renderer>& hair : {who.myHair, who.myHair2, who.myHair3})
        for (int slot = 0; hair && !colours.empty() && slot < hair->slots(); slot++)
            hair->setMaterial(slot, entry(colours, hairColor));
}

std::string Main::NewModelName(int model, int cosNo) {
    return (model == build::slimInDress ? "Velmora/Girl2_" : "Velmora/Girl1_") + outfitName(model, cosNo) + "_";
}

namespace {
void paint(const Ref<Renderer>& part, const MaterialRef& material) {
    if (part) part->setMaterial(0, material);
}

/// Dresses a person whose body includes a dress in an outfit of the ordinary bodies.
void wearInPlaceOfDress(Main& main, Character& who, int outfit, int eyeColor) {
    const int ordinary = who.model == build::slimInDress ? build::slim : build::usual;
    const Dress dress = dressFor(main, who.sex, ordinary, outfit, eyeColor, who.no);
    const Ref<DressInLocker> locker = who.modelObject->getOrAdd<DressInLocker>();
    if (!locker->dress) locker->dress = who.skinRender->mesh();
    who.skinRender->setMesh(dress.mesh);
    for (int slot = 0; slot < 2; slot++) who.skinRender->setMaterial(slot, dress.materials[size_t(slot)]);
}

/// Dresses a person whose body includes its dress.
void wearOwnDress(Main& main, Character& who, int cosNo, int eyeColor) {
    if (cosNo == girls::anyPajamas) return wearInPlaceOfDress(main, who, girls::pajamas, eyeColor);
    if (const Ref<DressInLocker> locker = who.modelObject->get<DressInLocker>(); locker && locker->dress)
        who.skinRender->setMesh(std::exchange(locker->dress, nullptr));
    cosNo = ownOutfit(who, cosNo);
    const Slots slots = outfitBodySlots(who, cosNo);
    MaterialRef cloth = entry(main.costuneMaterials, slots.cloth);
    // Only the colour of the socks can be chosen.
    if (dressesOf(who.model) && outfitName(who.model, cosNo) == "summerSalor")
        cloth =
            materials::coloured(entry(main.costuneMaterials, legWear(0)), colour::socks, cloth->palette[colour::socks]);
    cloth = shodFor(who, cloth);
    for (int i = 0; i < 3; i++)
        who.skinRender->setMaterial(i, i == slots.face ? entry(main.faceMaterials, eyeColor) : cloth);
    if (who.skinRender->slots() > 3)
        who.skinRender->setMaterial(3, materials::get("outfit " + outfitName(who.model, cosNo)));
}

/// Dresses clerks and officers. Each piece of their clothes is an object of its own.
void wearParts(Main& main, Character& who, int cosNo, int eyeColor) {
    const Ref<MadeUp> extra = who.modelObject->get<MadeUp>();
    const MaterialRef outfit =
        extra && !extra->colours.empty()
            ? materials::get(extra->colours)
            : entry(who.model == build::cafeClerk ? main.naokoMaterials : main.sakuraMaterials, cosNo);
    const bool looksDead = who.zomFlag || (extra && extra->isZombie);
    who.skinRender->setMaterial(0, looksDead ? fateMaterial("zombie") : entry(main.faceMaterials, eyeColor));
    // The suit below has the colour of the outfit, so that it isn't noticed when the person bends.
    who.skinRender->setMaterial(1, materials::coloured(outfit, colour::under, outfit->palette[colour::top]));
    for (Object& part : who.modelObject->children())
        if (Ref<Renderer> cloth = part.get<Renderer>(); cloth && cloth != who.skinRender) {
            paint(cloth, outfit);
            cloth->setVisible(true);
        }
}

void wearBadBoys(Main& main, Character& who) {
    who.skinRender->setMaterial(0, entry(main.maleCos, 13));
    who.skinRender->setMaterial(1, entry(main.maleHairFace, who.hairColor));
    if (ObjectRef hair = who.modelObject->childNamed("Hair"))
        paint(hair->get<Renderer>(), entry(main.maleHair02, who.hairColor));
}

/// The mesh and materials of an outfit for this person, with their long skirt, a delinquent's clothes, or pieces over a
/// sports suit.
Dress fittingDress(Main& main, Character& who, int cosNo, int eyeColor) {
    Dress outfit = dressFor(main, who.sex, who.model, cosNo, eyeColor, who.no);
    constexpr size_t longSkirtMesh = 10;
    if (who.isLongSkirt)
        outfit.mesh = (who.model == build::slim ? main.humanoidMeshes2 : main.humanoidMeshes)[longSkirtMesh];
    if (!who.sex &&
        (who.type == badGirl || cosNo == (who.model == build::slim ? girls::slimDelinquents : girls::delinquents)))
        outfit.mesh = who.model == build::slim ? main.badGirlMesh2 : main.badGirlMesh;
    if (who.pieces && who.cosNo != who.piecesFor) takeSetOff(who);
    if (who.pieces) who.pieces->setOn(cosNo == who.piecesFor);  // the pieces aren't worn for swimming or sleeping
    if (!who.pieces || !who.pieces->isOn()) return outfit;
    return {main.sportsSuit,
            {entry(who.sex ? main.maleHairFace : main.faceMaterials, eyeColor), entry(main.costuneMaterials, 0)}};
}

/// Dresses pupils and most other people. Their clothes are one mesh with two materials, one of which is the face.
void wearDress(Main& main, Character& who, int cosNo, int eyeColor) {
    who.isLongSkirt = !who.sex && cosNo >= 14 && cosNo <= 25 && who.isLongSkirt;
    if (who.cosNo < 0) who.cosNo = 0;
    const Dress outfit = fittingDress(main, who, cosNo, eyeColor);
    if (who.skinRender->mesh() != outfit.mesh) who.skinRender->setMesh(outfit.mesh);
    const bool wearsSuit = !who.sex && cosNo == girls::suit && who.type >= classTeacher && who.type <= principal;
    const MaterialRef face = entry(who.sex ? main.maleHairFace : main.faceMaterials, eyeColor);
    for (size_t i = 0; i < 2; i++) {
        MaterialRef material = outfit.materials[i];
        if (material != face) {
            if (!who.sex && who.soxNo > 0)
                material = materials::coloured(
                    material, colour::socks, entry(main.costuneMaterials, legWear(who.soxNo))->palette[colour::socks]);
            if (wearsSuit) material = suitOf(who, material);
            material = shodFor(who, material);
        }
        who.skinRender->setMaterial(int(i), material);
    }
}

/// Puts on the outfit with this number.
void putOn(Main& main, Character& who, int cosNo, int eyeColor) {
    if (who.type == reimu) return;  // she has nothing but her robe
    if (ObjectRef apron = who.modelObject->childNamed("apron")) {
        paint(apron->get<Renderer>(), materials::get("cafe"));
        apron->get<Renderer>()->setVisible(!isSwimwear(who));
    }
    if (!who.sex && hasOwnDress(who.model)) return wearOwnDress(main, who, cosNo, eyeColor);
    if (!who.sex && wearsParts(who.model)) return wearParts(main, who, cosNo, eyeColor);
    if (who.type == badBoy) return wearBadBoys(main, who);
    wearDress(main, who, cosNo, eyeColor);
}

/// Gives grown-ups one of four faces, so that they can be told apart from some metres away: wakeful, gentle, stern,
/// merry.
void giveFeatures(Character& who) {
    constexpr Features faces[] = {{1.06f, 0.88f, 1.25f, 0.85f, 1.00f, 0.04f},
                                  {0.96f, 0.98f, 0.85f, 1.15f, 0.90f, -0.10f},
                                  {1.04f, 0.72f, 1.10f, 1.45f, 0.85f, 0.14f},
                                  {0.94f, 0.86f, 1.00f, 1.00f, 1.30f, -0.05f}};
    Ref<Figure> figure = who.modelObject ? who.modelObject->get<Figure>() : nullptr;
    if (figure && isGrownUp(who) && !isPlayer(who)) figure->features = faces[who.no % 4];
}
}  // namespace

bool putOnBathingSuit(Character& who) {
    if (who.sex || takesOutfits(who.model) || who.type == reimu || !who.skinRender || !who.modelObject) return false;
    // A person keeps their clothes on where swimwear isn't worn.
    if (outfitHere(who, girls::anyBathingSuit) != girls::anyBathingSuit) return true;
    who.wornNo = girls::anyBathingSuit;
    washOff(who);
    layAside(who);
    if (hasOwnDress(who.model)) {
        wearInPlaceOfDress(*who.main, who, girls::swimsuit, who.eyeColor);
        return true;
    }
    constexpr uint32_t navy = 0x2F4470;
    for (Object& part : who.modelObject->children())
        if (Ref<Renderer> cloth = part.get<Renderer>(); cloth && cloth != who.skinRender) cloth->setVisible(false);
    who.skinRender->setMaterial(1, materials::coloured(who.skinRender->material(1), colour::under, navy));
    return true;
}

bool changesToBathe(const Character& who) { return isOfSchool(who.type) || wearsParts(who.model); }

namespace {
/// Is this person in the school's court? Both kinds of shoes are worn there, since people come from lessons and from
/// the street.
bool isInCourt(const Character& who) {
    constexpr float head = 1.7f, highest = 10;  // metres; no roof is higher than the gym's
    return who.isIndoors && !castRay(who.object().position() + vec3(0, head, 0), vec3(0, 1, 0), highest);
}
}  // namespace

void fitShoes(Character& who) {
    if (!who.cloth || !who.skinRender) return;
    const uint32_t shoes = shoesOf(who);
    for (int slot = 0; slot < who.skinRender->slots(); slot++) {
        const MaterialRef worn = who.skinRender->material(slot);
        if (worn->name != who.cloth->name || worn->palette[colour::shoes] == shoes) continue;
        if (isInCourt(who)) return;
        who.skinRender->setMaterial(slot, shodFor(who, who.cloth));
        if (isPlayer(who)) who.main->clothColorEditSetup();
    }
}

void showCovering(Character& who) {
    if (!who.modelObject) return;
    if (const Ref<Uncovered> before = who.modelObject->get<Uncovered>()) before->restore();
    if (const MaterialRef fate = fateOf(who)) return cover(who, fate);
    if (who.type == zombie) return;
    if (who.myHair && who.myHair->material()->cover != Material::Cover::none)
        colourHair(*who.main, who, who.hairColor);  // the hair isn't covered any more
    if (!isPlayer(who)) return;
    who.main->hairColorEditSetup();
    who.main->clothColorEditSetup();
}

void Main::costumeEyeChange(int no, int cosNo, int eyeColor) {
    Ref<Character> who = person(no);
    if (!who) return;
    if (who->type == zombie) return showCovering(*who);
    if (who->modelObject)
        if (const Ref<Uncovered> before = who->modelObject->get<Uncovered>()) before->restore();
    washOff(*who);  // clean clothes
    if (!who->skinRender) return;
    who->wornNo = cosNo = outfitHere(*who, cosNo);
    putOn(*this, *who, cosNo, eyeColor);
    giveFeatures(*who);
    fitStraps(*who);
    layAside(*who);
    showCovering(*who);
}

void Main::costumeChangePlus(int no) {
    Ref<Character> who = person(no);
    if (!who || who->sex || wearsParts(who->model) || !who->modelObject) return;
    std::string body = who->model == build::usual  ? "Velmora/f02_h_noRag"
                       : who->model == build::slim ? "Velmora/f05_h_noRag"
                                                   : NewModelName(who->model, who->cosNo) + "noRag";
    if (!isPlayer(*who)) body += "NPC";
    if (body.ends_with(who->modelObject->name().text())) return;
    who->changeBody(body);
}

void dressAnew(Character& who) {
    who.main->setupHair(who.no, who.hairNo, who.rev, who.hairColor, who.eyeColor, who.megane, who.cosNo);
}

void changeInto(Character& who, int outfit) {
    if (outfit == girls::anyBathingSuit && putOnBathingSuit(who)) return;
    who.main->costumeEyeChange(who.no, outfit, who.eyeColor);
}

void wearDayClothes(Character& who) { changeInto(who, who.cosNo); }

int pajamasFor(const Character& girl) { return hasOwnDress(girl.model) ? girls::anyPajamas : girls::pajamas; }

int gymSuitFor(const Character& who) { return who.sex ? int(boys::jersey) : int(girls::gymSuit); }

Routine<> Main::ChangeElements(float delay) {
    co_await seconds(delay);
    const Ref<Character> who = person(playerNo);
    if (!who) co_return;
    if (hasOwnDress(who->model)) costumeChangePlus(who->no);
    const int worn = who->wornNo;
    dressAnew(*who);
    if (isForBathOrBed(*who, worn)) changeInto(*who, worn);
}
