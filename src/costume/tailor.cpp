/*
 * Turns the tables in the costume folder into meshes and materials, and picks from them what a
 * person wears. The builders serve stored models that name a mesh, while `fillWardrobe` prepares
 * the lists from which `dressFor` chooses by outfit number. Tables refer to each other by
 * position: a row of outfits.json holds indices into the bodies and materials, so inserting an
 * entry in the middle of one list shifts what the rows mean. Meshes of bodies are shared between
 * wardrobes, but their materials are read anew for each.
 */
#include "costume/tailor.h"

#include <map>

#include "character/kinds.h"
#include "costume/accessories.h"
#include "costume/garments.h"
#include "costume/hair.h"
#include "engine/base/log.h"
#include "engine/files/data.h"

namespace {
Data meshData() { return Data::load("costume/meshes.json"); }
Data colourData() { return Data::load("costume/colours.json"); }

BodyShape shapeNamed(const std::string& people) {
    Data data = meshData().field("shapes").field(people);
    if (!data.present()) logFault("there are no people called " + people);
    // Fields that a shape leaves out fall back to a female body of height 1.58.
    return {.female = data.flag("female", true),
            .adult = data.flag("adult"),
            .height = data.number("height", 1.58f),
            .build = data.number("build")};
}

/// Reads what a body wears. `build` selects the material slots where two builds of a body differ.
BodyMesh bodyOf(const Data& data, size_t build = 0) {
    // One entry for each build; a build beyond the end takes the last entry, and an empty list
    // means slot 2. Clothes use slot 0 unless the face has it. With [2, 0], build 0 gets face 2
    // and clothes 0, and build 1 gets face 0 and clothes 1.
    std::vector<Data> slots = data.field("face").list();
    auto face = uint8_t(slots.empty() ? 2 : slots[std::min(build, slots.size() - 1)].asNumber());
    return {.garments = data.field("wear").texts(),
            .dress = data.field("own").texts(),
            .faceSlot = face,
            .wearSlot = uint8_t(face == 0 ? 1 : 0)};
}

std::vector<MeshRef> bodies(const std::string& list, const std::string& people, size_t build = 0) {
    std::vector<MeshRef> meshes;
    BodyShape shape = shapeNamed(people);
    // The order of the list is kept, since `OutfitRow::mesh` is an index into the result.
    for (const Data& one : meshData().field(list).list()) meshes.push_back(makeBody(shape, bodyOf(one, build)));
    return meshes;
}

void readColours(const std::string& line, Material& material) {
    size_t at = 0;
    // Six hexadecimal digits and a separator make 7 characters. "FAF8F4 3F5A94" sets entries 0 and
    // 1, then stops because 14 is past the end. Entries that the line doesn't reach keep their
    // colour, and surplus colours are ignored.
    for (size_t i = 0; i < material.palette.size() && at < line.size(); i++, at += 7)
        material.palette[i] = uint32_t(std::stoul(line.substr(at, 6), nullptr, 16));
}

/// Reads a material, written as "FAF8F4 3F5A94 ..." or as {"colours": "...", "patterns": {"shirt": "cardigan"},
/// "cover": "ice"}.
MaterialRef readMaterial(const std::string& name, const Data& data, const Material* rest) {
    auto material = std::make_shared<Material>();
    // Copied before the line is read, so that the line overrides just the colours it names.
    if (rest) material->palette = rest->palette;
    material->name = name;
    readColours(data.isText() ? data.asText() : data.text("colours"), *material);
    if (data.isText()) return material;
    constexpr std::pair<const char*, Surface> surfaces[] = {{"shirt", Surface::shirt},
                                                            {"cardigan", Surface::cardigan},
                                                            {"blazer", Surface::blazer},
                                                            {"knit", Surface::knit}};
    auto surface = [&](const std::string& word) {
        for (auto [known, value] : surfaces)
            if (word == known) return value;
        data.complain("no cloth is called " + word);
        return Surface::plain;
    };
    // Each pair replaces the first surface by the second. A word that isn't in the list above is
    // reported and counts as plain.
    for (auto& [from, to] : data.field("patterns").fields())
        material->patterns.push_back({surface(from), surface(to.asText())});
    constexpr std::pair<const char*, Material::Cover> covers[] = {{"ice", Material::Cover::ice},
                                                                  {"stone", Material::Cover::stone},
                                                                  {"burnt", Material::Cover::burnt},
                                                                  {"zombie", Material::Cover::zombie}};
    // Unlike an unknown cloth, an unknown cover isn't reported: the material simply keeps its
    // default.
    for (auto [known, value] : covers)
        if (data.text("cover") == known) material->cover = value;
    return material;
}

/// The materials of a table, which is either a list or has a numbered line for each.
std::vector<MaterialRef> materialsOf(const std::string& table) {
    std::vector<MaterialRef> all;
    Data data = colourData().field(table);
    std::vector<Data> lines = data.isList() ? data.list() : std::vector<Data>();
    // The numbers themselves aren't read. A material's index is the place of its line in the order
    // that `fields()` gives.
    if (data.isObject())
        for (auto& [number, line] : data.fields()) lines.push_back(line);
    // The first line is the base for the others: if it has six colours and a later one names two,
    // that one takes its remaining four from the first.
    for (const Data& line : lines)
        all.push_back(
            readMaterial(table + " " + std::to_string(all.size()), line, all.empty() ? nullptr : all[0].get()));
    return all;
}

HairStyle styleOf(bool girl, int number) {
    return HairStyle(
        Data::load("costume/hairstyles.json").field(girl ? "girls" : "boys").field(std::to_string(number)));
}

// The meshes that stored models can name.

/// "mesh": "person", "of": "girls", "wears": 1      a body in the clothes of that number
/// "mesh": "person", "of": "girls", "outfit": "miko"
const MeshBuilder person("person", [](Mesh& mesh, const Data& data) {
    std::string people = data.text("of", "girls");
    // "outfit" goes before "dressed". If neither is given, or the name isn't in the table, the
    // number in "wears" decides, and one that is out of range takes the nearest entry.
    Data all = meshData();
    Data wanted = data.has("outfit")    ? all.field("outfits").field(data.text("outfit"))
                  : data.has("dressed") ? all.field(data.text("dressed"))
                                        : Data();
    if (!wanted.present()) {
        // The slim girls share the list of the girls; their shape and their face slot make the
        // difference.
        std::vector<Data> list = all.field(people == "boys" ? "boys" : "girls").list();
        wanted = list[size_t(std::clamp(data.whole("wears"), 0, int(list.size()) - 1))];
    }
    // The comparison doubles as the build: 1 for slim girls, 0 for all others.
    BodyMesh body = bodyOf(wanted, people == "slim girls");
    // A model can override the face slot. The slot of the clothes has to be worked out again, or
    // both could end up on the same one.
    if (data.has("face")) {
        body.faceSlot = uint8_t(data.whole("face"));
        body.wearSlot = body.faceSlot == 0 ? 1 : 0;
    }
    std::string part = data.text("part");
    // Without "part", or with any other word, both the head and the rest are made.
    body.head = part != "headless";
    body.rest = part != "head";
    mesh = *makeBody(shapeNamed(people), body);
});

/// "mesh": "clothes", "of": "clerks", "wears": "Naoko_Maid"
const MeshBuilder clothes("clothes", [](Mesh& mesh, const Data& data) {
    mesh = *makeClothes(shapeNamed(data.text("of", "clerks")),
                        meshData().field("clothes").field(data.text("wears")).texts());
});

/// "mesh": "hair", "girls": 31 is a hairstyle by number. "part": "head" leaves out the tails, "part": "tails" leaves
/// out all else, and "part": 0 or 1 is one tail alone.
const MeshBuilder hair("hair", [](Mesh& mesh, const Data& data) {
    // Girls are assumed unless the model has a "boys" field.
    bool girl = !data.has("boys");
    HairStyle style = styleOf(girl, data.whole(girl ? "girls" : "boys"));
    Data part = data.field("part");
    // Any text other than "head" counts as "tails", and is passed on as the largest `size_t` in
    // place of the index of one tail.
    if (part.isNumber())
        style = style.onlyTail(size_t(part.asNumber()));
    else if (part.present())
        style = part.asText() == "head" ? style.withoutTails() : style.onlyTail(~size_t(0));
    mesh = *makeHair(style);
});

/// "mesh": "accessory", "is": "WinterHat"
const MeshBuilder accessory("accessory", [](Mesh& mesh, const Data& data) {
    if (MeshRef made = makeAccessory(data.text("is")))
        mesh = *made;
    else
        data.complain("nobody makes a " + data.text("is"));
});
}  // namespace

// Reads a material on first use and then returns the same one for that name, so a change to it
// shows on everybody who wears it. No base palette is passed, so colours that the line leaves out
// keep the defaults of `Material`.
MaterialRef fateMaterial(const std::string& name) {
    static auto* made = new std::map<std::string, MaterialRef>;
    MaterialRef& material = (*made)[name];
    if (!material) material = readMaterial(name, colourData().field(name), nullptr);
    return material;
}

MeshRef hairOf(bool girl, int hairNo) { return makeHair(styleOf(girl, hairNo)); }

namespace {
// What one outfit number stands for. A `mesh` of -1 means that there is no such outfit. In
// `slots`, 0 and above is an index into the clothes' materials, -2 a robe that depends on the cast
// slot, and any other negative number the face.
struct OutfitRow {
    int mesh = -1, slots[2] = {0, 0};
};
const std::vector<OutfitRow>& outfitRows(const char* people) {
    static auto* read = new std::map<std::string, std::vector<OutfitRow>>;
    auto& rows = (*read)[people];
    // Read once for each kind of people. The reference stays valid when other kinds are added, as
    // a map doesn't move its entries.
    if (rows.empty())
        for (const Data& line : Data::load("costume/outfits.json").field(people).list()) {
            std::vector<Data> n = line.list();
            // A line with fewer than three numbers still takes up a row, so that the outfits after
            // it keep their numbers.
            rows.push_back(n.size() < 3
                               ? OutfitRow{}
                               : OutfitRow{int(n[0].asNumber()), {int(n[1].asNumber()), int(n[2].asNumber())}});
        }
    return rows;
}
}  // namespace

// Looks up mesh and materials for an outfit number. The wardrobe must have been filled before, as
// the rows are used as indices into its lists. `model` matters for girls only, since a nonzero
// `sex` selects the boys' lists first.
Dress dressFor(const Wardrobe& w, int sex, int model, int cosNo, int eyeColor, int slot) {
    const auto& rows = outfitRows(sex ? "boys" : model == build::slim ? "slim girls" : "girls");
    // Negative numbers, such as `girls::anyBathingSuit`, get row 0, and numbers past the end get
    // the last row.
    const OutfitRow& row = rows[size_t(std::clamp(cosNo, 0, int(rows.size()) - 1))];
    const auto& meshes = sex ? w.maleMesh : model == build::slim ? w.humanoidMeshes2 : w.humanoidMeshes;
    const auto &faces = sex ? w.maleHairFace : w.faceMaterials, &cloth = sex ? w.maleCos : w.costuneMaterials;
    Dress dress;
    // The caller gets a `Dress` without a mesh and has to expect that.
    if (row.mesh < 0) return dress;
    dress.mesh = meshes[size_t(row.mesh)];
    constexpr int robes[3] = {55, 56, 4};
    for (size_t i = 0; i < 2; i++) {
        // Robes go round in threes by cast slot: slot 7 gives 7 % 3 = 1 and so material 56, and a
        // negative slot counts as 0 and gives 55.
        int number = row.slots[i] == -2 ? robes[std::max(slot, 0) % 3] : row.slots[i];
        dress.materials[i] =
            number < 0 ? faces[size_t(std::clamp(eyeColor, 0, int(faces.size()) - 1))] : cloth[size_t(number)];
    }
    return dress;
}

namespace {
/// The meshes of all bodies. They're made once and used in every game, since the renderer keeps data for each mesh.
struct Bodies {
    // Both builds of girls are made from the same list in the same order, so a mesh index means
    // the same clothes in either. The last argument picks the slim build's face slot.
    std::vector<MeshRef> boys = bodies("boys", "boys"), girls = bodies("girls", "girls"),
                         slimGirls = bodies("girls", "slim girls", 1);
    MeshRef sportsSuit = makeBody(shapeNamed("girls"), bodyOf(meshData().field("under clothes")));
    MeshRef badGirl = makeBody(shapeNamed("girls"), bodyOf(meshData().field("delinquent girls")));
    MeshRef slimBadGirl = makeBody(shapeNamed("slim girls"), bodyOf(meshData().field("delinquent girls"), 1));
};
}  // namespace

// Call this before `dressFor`. Each call makes new materials, so wardrobes don't share them.
void fillWardrobe(Wardrobe& w) {
    w.hairMaterials = materialsOf("hair");
    w.maleHair02 = materialsOf("boys' hair");
    w.maleHairFace = materialsOf("boys' faces");
    w.faceMaterials = materialsOf("faces");
    w.costuneMaterials = materialsOf("girls");
    w.maleCos = materialsOf("boys");
    w.naokoMaterials = materialsOf("clerks");
    w.sakuraMaterials = materialsOf("officers");
    w.armBands = materialsOf("arm bands");

    // Built on the first call and never freed. The lists below are copied, but their entries refer
    // to the same meshes in each wardrobe.
    static const auto* all = new Bodies;
    w.maleMesh = all->boys;
    w.humanoidMeshes = all->girls;
    w.humanoidMeshes2 = all->slimGirls;
    w.sportsSuit = all->sportsSuit;
    w.badGirlMesh = all->badGirl;
    w.badGirlMesh2 = all->slimBadGirl;
}
