// Checks that the main scene has everything the game relies on, and prints file and line of what is missing: names that
// the code looks up, landmarks that can be reached from the school gate, seats that don't overlap, room for people who
// appear, slides that work. Also lists texts of the code without a translation.
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "core/main_manager.h"
#include "engine/base/log.h"
#include "engine/base/one_of.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/nav/ground.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/loader.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "npc/states.h"
#include "ui/move_menu.h"
#include "world/landmarks.h"
#include "world/markers.h"

namespace fs = std::filesystem;

namespace {
int missing = 0;
/// The path of an object with its position, since several may share a name.
std::string whereIs(const Object& object) {
    const vec3 at = object.position();
    char place[60];
    std::snprintf(place, sizeof place, " (%.1f %.1f %.1f)", double(at.x), double(at.y), double(at.z));
    return object.path() + place;
}
void report(const std::string& where, const std::string& what) {
    std::printf("%s: %s\n", where.c_str(), what.c_str());
    missing++;
}

/// Expands "door{1..8}" to eight names.
std::vector<std::string> spelledOut(const std::string& path) {
    static const std::regex range(R"(\{(\d+)\.\.(\d+)\})");
    std::smatch found;
    if (!std::regex_search(path, found, range)) return {path};
    std::vector<std::string> all;
    for (int i = std::stoi(found[1]); i <= std::stoi(found[2]); i++)
        for (std::string& rest : spelledOut(found.suffix()))
            all.push_back(found.prefix().str() + std::to_string(i) + rest);
    return all;
}

std::vector<std::string> words(const Data& data) {
    std::vector<std::string> all;
    for (const Data& one : data.list()) all.push_back(one.asText());
    return all;
}

/// What the object lacks of the parts and components in its row; empty if it has all.
std::string lacks(const Data& row, Object& object) {
    const auto parts = words(row.field("parts"));
    for (const std::string& type : words(row.field("with"))) {
        ComponentTypes::GetOrAdd get = ComponentTypes::find(type);
        const size_t before = object.components().size();
        if (!get || !get(object) || object.components().size() != before) return "is no " + type;
    }
    for (const std::string& part : parts)
        if (!object.findNamed(part, true)) return "has no " + part;
    return "";
}

void checkRow(const Data& row, const std::string& name, const std::vector<ObjectRef>& found, size_t needed) {
    if (found.size() < needed) {
        const bool some = needed > 1;
        report(row.where(),
               name + (some ? ": " + std::to_string(found.size()) + " of " + std::to_string(needed) + " are there"
                            : " is missing"));
    }
    for (ObjectRef object : found)
        if (std::string fault = lacks(row, *object); !fault.empty()) report(row.where(), name + " " + fault);
}

void checkList(const char* file) {
    for (const Data& row : Data::load(file).list()) {
        const auto needed = size_t(row.whole("count", 1));
        for (const std::string& path : spelledOut(row.text("path")))
            if (ObjectRef object = path.empty() ? nullptr : findAny(path))
                checkRow(row, path, {object}, 1);
            else if (!path.empty())
                checkRow(row, path, {}, 1);
        for (const std::string& name : words(row.field("named"))) {
            std::vector<ObjectRef> all;
            if (const Name::Entry* entry = Name::known(name)) all.assign(entry->bearers.begin(), entry->bearers.end());
            checkRow(row, name, all, needed);
        }
        if (row.has("tag")) checkRow(row, "tag " + row.text("tag"), withTag(row.text("tag")), needed);
        for (const std::string& pattern : words(row.field("model")))
            for (const std::string& model : spelledOut(pattern)) {
                if (!modelExists(model)) {
                    report(row.where(), "there is no stored model " + model);
                    continue;
                }
                ObjectRef made = create(model, vec3(0, -900, 0));
                checkRow(row, model, {made}, 1);
                made->destroy();
            }
        row.complainAboutRest("a row of the checklist");
    }
}

/// True for names in other scenes, and for things that may be absent.
bool optional(const std::string& name) {
    constexpr const char* elsewhere[] = {"/testModel", "/Hoshi", "/Hoshi_cloth", "GOAL", "f02_h_ragdoll"};
    return std::find(std::begin(elsewhere), std::end(elsewhere), name) != std::end(elsewhere);
}

/// Checks names that the code uses as whole texts: find("/Main2"), create("foods/Tuna").
void checkCode() {
    static const std::regex lookUp(R"rx((?:^|[^.>\w])(find|findAny|create)\("([^"]+)"(.?))rx");
    for (const auto& entry : fs::recursive_directory_iterator("src")) {
        const std::string file = entry.path().string();
        if (entry.path().extension() != ".cpp" || file.starts_with("src/engine/")) continue;
        std::ifstream in(file);
        std::string line;
        for (int number = 1; std::getline(in, line); number++)
            for (std::sregex_iterator it(line.begin(), line.end(), lookUp), end; it != end; ++it) {
                const std::string verb = (*it)[1], name = (*it)[2], next = (*it)[3];
                if ((next != ")" && next != ",") || name.find('{') != name.npos)
                    continue;  // the name is composed at run time
                if (optional(name)) continue;
                const std::string where = file + ":" + std::to_string(number);
                if (verb == "create" ? !modelExists(name) : !findAny(name)) report(where, name + " is missing");
            }
    }
}

/// Collects the names of all components in a scene or model: "Blood" in "Blood": {"Collider": ..., "Blood": {}}.
void collectWorn(const Data& data, bool models, std::set<std::string>& worn) {
    for (const auto& [word, value] : data.fields()) {
        if (!models) worn.insert(word);  // in files of models the outermost names are those of the models
        collectWorn(value, false, worn);
    }
    if (data.isList())
        for (const Data& one : data.list()) collectWorn(one, false, worn);
}

/// Looks for components that no scene, model or code uses.
void checkComponents() {
    // These exist for people who build scenes, or for shells that nothing uses yet.
    constexpr const char* spare[] = {"bullet2", "LODdynamic", "Test0"};
    static const std::regex made(R"((?:add|getOrAdd)<(?:::)?(\w+)>)"),
        registered(R"rx(ComponentType<(?:::)?(\w+)> \w+\("([^"]+)"\))rx");
    std::set<std::string> worn, added;
    for (const char* folder : {"scenes", "models"})
        for (const std::string& file : assetFiles(folder, ".json"))
            collectWorn(Data::load(file), folder == std::string("models"), worn);
    struct Found {
        std::string where, type, name;
    };
    std::vector<Found> types;
    for (const auto& entry : fs::recursive_directory_iterator("src")) {
        std::ifstream in(entry.path());
        std::string line;
        for (int number = 1; std::getline(in, line); number++) {
            for (std::sregex_iterator it(line.begin(), line.end(), made), end; it != end; ++it) added.insert((*it)[1]);
            if (std::smatch type; entry.path().extension() == ".cpp" && std::regex_search(line, type, registered))
                types.push_back({entry.path().string() + ":" + std::to_string(number), type[1], type[2]});
        }
    }
    for (const Found& type : types)
        if (!worn.contains(type.name) && !added.contains(type.type) &&
            std::find(std::begin(spare), std::end(spare), type.name) == std::end(spare))
            report(type.where, "no scene, model or code makes a " + type.name);
}

/// Reads the next argument of a call if it is a text, and moves `at` behind it.
bool nextText(const std::string& code, size_t& at, std::string& text) {
    text.clear();
    auto skipBlanks = [&] { at = std::min(code.find_first_not_of(" \n", at), code.size()); };
    bool found = false;
    for (skipBlanks(); at < code.size() && code[at] == '"'; skipBlanks(), found = true) {
        for (at++; at < code.size() && code[at] != '"'; at++) {
            bool escaped = code[at] == '\\';
            if (escaped) at++;
            text += escaped && code[at] == 'n' ? '\n' : code[at];
        }
        at++;
    }
    return found && at < code.size() && (code[at] == ',' || code[at] == ')');
}

/// Checks words("助けて", "Help me") and wording(...): the second text is English, and needs a Spanish translation.
void checkTexts() {
    Main::English = Main::Spanish = true;
    Main::loadMultiLang();
    for (const auto& entry : fs::recursive_directory_iterator("src")) {
        if (entry.path().extension() != ".cpp") continue;
        std::ifstream in(entry.path());
        const std::string code{std::istreambuf_iterator<char>(in), {}};
        static const std::regex calls(R"(\b(words|wording)\()");
        for (std::sregex_iterator call(code.begin(), code.end(), calls), end; call != end; ++call) {
            const auto begin = size_t(call->position());
            size_t at = begin + size_t(call->length());
            std::string japanese, second;
            if (!nextText(code, at, japanese) || code[at++] != ',' || !nextText(code, at, second)) continue;
            const bool isChinese = std::any_of(second.begin(), second.end(),
                                               [](char c) { return uint8_t(c) >= 0xE4 && uint8_t(c) <= 0xE9; });
            const bool hasOwnSpanish = code[at] == ',' || std::none_of(second.begin(), second.end(),
                                                                       [](char c) { return std::isalpha(uint8_t(c)); });
            if (!isChinese && (hasOwnSpanish || Main::MultiLang.contains(second))) continue;
            const auto line = std::count(code.begin(), code.begin() + long(begin), '\n') + 1;
            report(entry.path().string() + ":" + std::to_string(line),
                   "\"" + second +
                       (isChinese ? "\" belongs in assets/texts/zh.txt" : "\" is missing in assets/texts/es.txt"));
        }
    }
}

/// Checks that all things that can be carried, and all activities, have a name in every language: "thing Cola", "state
/// freetime".
void checkNames() {
    std::vector<std::string> keys;
    for (int state = 0; state <= st::idle; state++)
        if (*st::name(state)) keys.push_back(std::string("state ") + st::name(state));
    const Data held = Data::load("tables/item_names.json").field("held");
    for (const char* list : {"foods", "weapons", "items"})
        for (const std::string& name : words(held.field(list))) {
            const ObjectRef thing = createObject(name);
            if (isLoose(*thing)) keys.push_back("thing " + name);
            thing->destroy();
        }
    for (const std::string& food : furtherFoods()) keys.push_back("thing " + food);
    for (const char* language : {"ja", "en", "es", "zh"}) {
        const std::string file = std::string("assets/texts/") + language + ".txt";
        std::ifstream in(file);
        const std::string lines{std::istreambuf_iterator<char>(in), {}};
        for (const std::string& key : keys)
            if (lines.find("\n" + key + ",") == lines.npos) report(file, "\"" + key + "\" is missing");
    }
}

void checkDestinations() {
    for (Ref<Destination> to : everyOf<Destination>(true))
        for (const std::string& place : {to->place, to->boys})
            if (!findAny(place)) report(to->object().path(), "there is no place " + place);
}

/// True for landmarks that nobody walks to: they are only seen, hang in the air, or are closed.
bool closed(size_t landmark) {
    using namespace mark;
    return isOneOf(landmark, {basement, photoBoothLens, ropewayValley, ropewayTop, ropewayReturnTop,
                              ropewayReturnValley, prisonCell});
}

void checkWays() {
    if (!nav::load("Velmora")) nav::use(nav::buildMesh(nav::groundOfScene()));
    const vec3 gate = find("/WayPoint/SpawnP")->position();
    auto check = [&](const Object& place) {
        constexpr float besideLounger = 0.7f;  // metres from its middle
        const nav::Path path = nav::findPath(gate, place.position());
        const float left = path.corners.empty() ? 1000 : flatDistance(path.corners.back(), place.position());
        if (left > besideLounger)
            report(place.path(), "the way from the gate ends " + std::to_string(left) + " m before it");
    };
    size_t number = 0;
    for (ObjectRef place : find("/Main2")->get<Main2>()->wayPoints)
        if (!closed(number++)) check(*place);
    for (Object& place : find("/WayPoint")->children()) check(place);
    const ObjectRef cell = find("/Town/cell");
    for (Ref<chair> seat : everyOf<chair>())
        if (!cell || !seat->object().isBelow(*cell)) check(seat->object());
}

bool inAWall(vec3 feet) { return !touchingSphere(feet + vec3(0, 1, 0), 0.2f, seesStandard, false).empty(); }

/// Checks that no two seats overlap, and that there is room for a head above each.
void checkSeats() {
    const auto seats = everyOf<chair>();
    for (size_t i = 0; i < seats.size(); i++) {
        const vec3 at = seats[i]->object().position();
        if (inAWall(at)) report(whereIs(seats[i]->object()), "whoever sits here sits in a wall");
        for (size_t k = 0; k < i; k++)
            if (glm::distance(at, seats[k]->object().position()) < 0.45f)
                report(whereIs(seats[i]->object()), "stands in " + seats[k]->object().path());
    }
}

/// Checks that there is floor and no wall where people appear, and room for many round the large start places.
void checkStarts() {
    auto check = [](const std::string& name, vec3 at) {
        if (inAWall(at)) report(name, "whoever appears here stands in a wall");
        if (!castRay(at + vec3(0, 0.5f, 0), vec3(0, -1, 0), 1.2f)) report(name, "has no floor");
    };
    for (const char* root : {"/WayPoint", "/points"})
        for (Object& place : find(root)->children()) check(place.path(), place.position());
    for (ObjectRef house : withTag("House"))
        check(house->path(), house->position() + house->forward() - house->right() * 4.f - vec3(0, 2.8f, 0));
    const auto& places = find("/Main2")->get<Main2>()->wayPoints;
    for (size_t number : {mark::startA, mark::startB})
        for (float x = -4; x <= 4; x += 0.5f)
            for (float z = -4; z <= 4; z += 0.5f) {
                const vec3 middle = places[number]->position(), at = middle + vec3(x, 0, z), knee(0, 0.3f, 0);
                if (!lineBlocked(middle + knee, at + knee)) check(places[number]->path(), at);
            }
}

/// Checks that people who slide from the top arrive below.
void checkSlides() {
    struct Ride {
        size_t top;
        const char* model;
        vec3 push;
        float lowest;
    };
    const auto& places = find("/Main2")->get<Main2>()->wayPoints;
    for (const Ride& ride : {Ride{mark::slideTop1, "SlideBody", {4, 0, 0}, -0.7f},
                             {mark::slideTop2, "SlideBody", {4, 0, 0}, -0.7f},
                             {mark::slopeTop, "SkiBall", {0, 0, -1.2f}, 0.7f}}) {
        ObjectRef body = create(ride.model, places[ride.top]->position());
        body->get<Body>()->push(ride.push);
        for (int frame = 0; frame < 60 * 60 && body->position().y > ride.lowest; frame++) Engine::frame();
        if (body->position().y > ride.lowest) report(places[ride.top]->path(), "the way down from here ends too high");
        body->destroy();
    }
}
}  // namespace

int main() {
    if (!canReadScenes()) return 1;
    Settings settings;
    settings.mode = Settings::Mode::headless;
    Engine::start(settings);
    buildScene("Velmora");
    Engine::frame();
    checkList("../tools/checklist.json");
    const bool isComplete = missing == 0;
    checkCode();
    checkComponents();
    checkTexts();
    checkNames();
    checkDestinations();
    if (isComplete) {  // these need landmarks and start places
        checkWays();
        checkSeats();
        checkStarts();
        checkSlides();
    }
    missing += faultCount();
    std::printf(missing ? "%d faults\n" : "The world is complete.\n", missing);
    return missing ? 1 : 0;
}
