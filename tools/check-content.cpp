// Proves that the main scene holds what the game relies on, and prints file and line of what is missing: names that the
// code looks up, landmarks that can be walked to from the school gate, seats that don't overlap. Texts of the code that
// no table translates are listed too.
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <regex>

#include "core/main_manager.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/nav/ground.h"
#include "engine/nav/navigation.h"
#include "engine/scene/loader.h"
#include "engine/scene/scene.h"
#include "world/landmarks.h"
#include "world/markers.h"

namespace fs = std::filesystem;

namespace {
int missing = 0;
void report(const std::string& where, const std::string& what) {
    std::printf("%s: %s\n", where.c_str(), what.c_str());
    missing++;
}

/// "door{1..8}" stands for eight names.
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

void checkList(const char* file) {
    for (const Data& row : Data::load(file).list())
        for (const std::string& path : spelledOut(row.text("path"))) {
            ObjectRef object = findAny(path);
            if (!object) {
                report(row.where(), path + " is missing");
                continue;
            }
            std::string type = row.text("with");
            ComponentTypes::GetOrAdd get = type.empty() ? nullptr : ComponentTypes::find(type);
            if (type.empty()) continue;
            const size_t before = object->components().size();
            if (!get || !get(*object) || object->components().size() != before)
                report(row.where(), path + " is no " + type);
        }
}

/// Names of the other scenes, and things that may be absent.
bool optional(const std::string& name) { return name == "/testModel"; }

/// Whole names in the code of the game: find("/Main2"), create("foods/Tuna").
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
                    continue;  // put together when the game runs
                if (optional(name)) continue;
                const std::string where = file + ":" + std::to_string(number);
                if (verb == "create" ? !modelExists(name) : !findAny(name)) report(where, name + " is missing");
            }
    }
}

/// The next argument of a call, if it is a text; `at` is then behind it.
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

/// words("助けて", "Help me"): the second form has a Spanish one, and an English one when it is Chinese.
void checkTexts() {
    auto chinese = [](char c) { return uint8_t(c) >= 0xE4 && uint8_t(c) <= 0xE9; };
    auto letter = [&](char c) { return std::isalpha(uint8_t(c)) || chinese(c); };
    for (bool spanish : {false, true}) {
        Main::English = true;
        Main::Spanish = spanish;
        Main::loadMultiLang();
        for (const auto& entry : fs::recursive_directory_iterator("src")) {
            if (entry.path().extension() != ".cpp") continue;
            std::ifstream in(entry.path());
            const std::string code{std::istreambuf_iterator<char>(in), {}};
            for (size_t at = code.find("words("); at != code.npos; at = code.find("words(", at)) {
                const size_t begin = at;
                at += 6;
                std::string japanese, second;
                if (!nextText(code, at, japanese) || code[at++] != ',' || !nextText(code, at, second)) continue;
                bool ownSpanish = code[at] == ',';
                bool needs = spanish ? !ownSpanish && std::any_of(second.begin(), second.end(), letter)
                                     : std::any_of(second.begin(), second.end(), chinese);
                if (!needs || Main::MultiLang.contains(second)) continue;
                auto line = std::count(code.begin(), code.begin() + long(begin), '\n') + 1;
                report(entry.path().string() + ":" + std::to_string(line),
                       "\"" + second + "\" is missing in assets/texts/" + (spanish ? "es" : "en") + ".txt");
            }
        }
    }
}

/// Those that nobody walks to: seen or hung in the air, or closed on purpose.
bool closed(int landmark) {
    for (int one : {6, 19, 33, 34, 35, 36, 42})
        if (one == landmark) return true;
    return false;
}

void checkWays() {
    if (!nav::load("Velmora")) nav::use(nav::buildMesh(nav::groundOfScene()));
    const vec3 gate = find("/WayPoint/SpawnP")->position();
    auto check = [&](const Object& place) {
        const nav::Path path = nav::findPath(gate, place.position());
        const float left = path.corners.empty() ? 1000 : flatDistance(path.corners.back(), place.position());
        if (left > 0.6f) report(place.path(), "the way from the gate ends " + std::to_string(left) + " m before it");
    };
    int number = 0;
    for (ObjectRef place : find("/Main2")->get<Main2>()->wayPoints)
        if (!closed(number++)) check(*place);
    for (const char* root : {"/WayPoint", "/Waypoint"})
        for (Object& place : find(root)->children()) check(place);
    const ObjectRef cell = find("/Town/cell");
    for (Ref<chair> seat : everyOf<chair>())
        if (!cell || !seat->object().isBelow(*cell)) check(seat->object());
}

void checkSeats() {
    const auto seats = everyOf<chair>();
    for (size_t i = 0; i < seats.size(); i++)
        for (size_t k = 0; k < i; k++)
            if (glm::distance(seats[i]->object().position(), seats[k]->object().position()) < 0.45f)
                report(seats[i]->object().path(), "stands in " + seats[k]->object().path());
}
}  // namespace

int main() {
    Settings settings;
    settings.mode = Settings::Mode::headless;
    Engine::start(settings);
    buildScene("Velmora");
    Engine::frame();
    checkList("../tools/checklist.json");
    checkCode();
    checkTexts();
    checkWays();
    checkSeats();
    missing += faultCount();
    std::printf(missing ? "%d faults\n" : "The world is complete.\n", missing);
    return missing ? 1 : 0;
}
