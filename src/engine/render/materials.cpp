/*
 * Turns the JSON files of the asset folder "materials" into shared materials and finds them by
 * name. The first call of `has`, `get` or `store` loads them all into one map that lives until the
 * program ends. `coloured` keeps a second map, of copies in which one palette colour is replaced.
 */
#include <map>

#include "engine/base/log.h"
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/renderer.h"
#include "engine/render/shapes.h"

namespace {
Material::Cover readCover(const Data& data) {
    constexpr std::pair<const char*, Material::Cover> names[] = {
        {"none", Material::Cover::none},   {"ice", Material::Cover::ice},       {"stone", Material::Cover::stone},
        {"burnt", Material::Cover::burnt}, {"zombie", Material::Cover::zombie}, {"wet", Material::Cover::wet},
        {"glow", Material::Cover::glow}};
    if (!data.present()) return Material::Cover::none;
    std::string name = data.asText();
    for (auto [known, cover] : names)
        if (name == known) return cover;
    data.complain("nothing covers a material that is called " + name);
    return Material::Cover::none;
}

/// "name": {"palette": ["2B3A67", "white"], "cover": "ice", "snow": 0.5, "outline": false,
///          "patterns": {"blazer": "cardigan"}}
MaterialRef read(const std::string& name, const Data& data) {
    auto made = std::make_shared<Material>();
    made->name = name;
    size_t k = 0;
    // Colours beyond the size of the palette are dropped. With fewer, the other places keep what
    // `Material` starts with.
    for (const Data& one : data.field("palette").list())
        if (k < made->palette.size()) made->palette[k++] = readColour(one, 0);
    made->cover = readCover(data.field("cover"));
    made->snow = data.number("snow");
    made->outline = data.flag("outline", true);
    for (const auto& [from, to] : data.field("patterns").fields())
        if (Surface old; surfaceNamed(from, old))
            made->patterns.push_back({old, readSurface(to)});
        else
            to.complain("there is no surface " + from);
    // Stands last, so that the fields read above don't count as the rest.
    data.complainAboutRest("a material");
    return made;
}

auto& stored() {
    static auto* all = [] {
        auto* made = new std::map<std::string, MaterialRef, std::less<>>;
        // Where two files use the same name, the one loaded later wins.
        for (const std::string& file : assetFiles("materials", ".json"))
            for (const auto& [name, data] : Data::load(file).fields()) (*made)[name] = read(name, data);
        return made;
    }();
    return *all;
}
}  // namespace

bool materials::has(std::string_view name) { return stored().count(name) > 0; }

// An unknown name gives a grey material, which is stored under that name. So the fault is logged
// once, and `has` is true for the name from then on.
MaterialRef materials::get(std::string_view name) {
    auto found = stored().find(name);
    if (found != stored().end()) return found->second;
    logFault("there is no material " + std::string(name));
    auto grey = std::make_shared<Material>();
    grey->name = name;
    grey->palette.fill(0x9A9A9A);
    return stored()[std::string(name)] = grey;
}

void materials::store(MaterialRef material) { stored()[material->name] = std::move(material); }

// The key is the pointer, not the name: equal arguments give the same copy, and the map keeps the
// material alive, so its address can't be taken by another one.
MaterialRef materials::coloured(const MaterialRef& material, int colour, uint32_t rgb) {
    static auto* known = new std::map<std::tuple<MaterialRef, int, uint32_t>, MaterialRef>;
    if (colour < 0 || colour >= Material::colours) return material;
    MaterialRef& made = (*known)[{material, colour, rgb}];
    if (!made) {
        made = std::make_shared<Material>(*material);
        made->palette[size_t(colour)] = rgb;
    }
    return made;
}
