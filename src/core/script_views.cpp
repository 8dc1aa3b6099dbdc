// How a script looks at the world for a picture, without panels in the way.
//     view gate                        the camera stands where assets/tour.json says
//     view -60 2.2 41  -78 4.5 18      or here, and looks there
//     watch 10                         it keeps to that person, three metres ahead
//     watch 10 from 90 5               on one side, five metres away; 180 is from behind
//     watch 10 towards 90 5            looking east, however that person turns
//     beside 2 90 3                    what the game shows, and in its right half that person from one side
//     view player                      behind the player's shoulders again, with all panels
//     clock 17:30                      the clock leaps, and everybody is where the timetable has them
//     weather rain                     and it stays so; also: sun, snow
//     tour                             a picture of every view of assets/tour.json
//     tour gate beach                  of these
#include <map>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/sky.h"
#include "engine/scene/scene.h"
#include "engine/script/script.h"
#include "player/tps_camera.h"

namespace {
using script::Words;

Data viewNamed(const std::string& name) {
    for (const Data& view : Data::load("tour.json").list())
        if (view.text("name") == name) return view;
    return {};
}

/// Keeps the camera near somebody.
class Watcher final : public Component {
public:
    int slot = -1;
    float side = 0, distance = 3;
    bool turnsAlong = true;

    void onLateFrame() override {
        Ref<Character> who = person(slot);
        if (!who) return;
        const vec3 eyes = who->object().position() + vec3(0, who->isSitdown || who->isCrouch ? 0.9f : 1.2f, 0);
        const quat turn = yaw(side + (turnsAlong ? who->object().angles().y : 180)) * euler(-12, 0, 0);
        const vec3 away = turn * vec3(0, 0, 1);
        const Hit wall = castRay(eyes, away, distance);
        object().setPosition(eyes + away * (wall ? std::max(0.5f, wall.distance - 0.2f) : distance));
        object().lookAt(eyes);
    }
};

/// The camera, free to go anywhere; or back with the player.
ObjectRef takeCamera(bool forPlayer = false) {
    Ref<Main> main = gameManager();
    if (!main || !main->mainCamera) return nullptr;
    Object& camera = main->mainCamera->object();
    if (Ref<TPSCamera> follower = camera.get<TPSCamera>()) follower->setEnabled(forPlayer);
    if (Ref<Watcher> watcher = camera.get<Watcher>()) watcher->slot = -1;
    if (main->canvas) main->canvas->setOn(forPlayer);
    return camera;
}

std::string watch(const Words& words) {
    const int slot = words.empty() ? -1 : std::atoi(words[0].c_str());
    ObjectRef camera = takeCamera();
    if (!camera || !person(slot)) return "whom?";
    Ref<Watcher> watcher = camera->getOrAdd<Watcher>();
    watcher->slot = slot;
    watcher->turnsAlong = words.size() < 2 || words[1] != "towards";
    watcher->side = words.size() > 2 ? std::strtof(words[2].c_str(), nullptr) : 0;
    watcher->distance = words.size() > 3 ? std::strtof(words[3].c_str(), nullptr) : 3;
    return "";
}

std::string watchBeside(const Words& words) {
    if (words.size() != 3) return "whom, from where, how far away?";
    static ObjectRef eye;
    if (!eye) {
        eye = createObject("Beside");
        Ref<Camera> second = eye->add<Camera>();
        second->viewport = {0.5f, 0, 0.5f, 1};
        second->fieldOfView = 40;
        second->depth = 1;
    }
    Ref<Watcher> watcher = eye->getOrAdd<Watcher>();
    watcher->slot = std::atoi(words[0].c_str());
    watcher->side = std::strtof(words[1].c_str(), nullptr);
    watcher->distance = std::strtof(words[2].c_str(), nullptr);
    return "";
}

std::string look(const Words& words) {
    const bool player = words.size() == 1 && words[0] == "player";
    ObjectRef camera = takeCamera(player);
    if (!camera) return "there is no camera";
    if (player) return "";
    vec3 eye, target;
    if (words.size() == 6) {
        auto number = [&](size_t i) { return std::strtof(words[i].c_str(), nullptr); };
        eye = {number(0), number(1), number(2)}, target = {number(3), number(4), number(5)};
    } else {
        const Data view = words.size() == 1 ? viewNamed(words[0]) : Data();
        if (!view.present()) return "the tour has no such view";
        eye = view.triple("at"), target = view.triple("look");
    }
    camera->setPosition(eye);
    camera->lookAt(target);
    return "";
}

std::string setClock(const Words& words) {
    Ref<Main> main = gameManager();
    int hour = 0, minute = 0;
    if (!main || words.empty() || std::sscanf(words[0].c_str(), "%d:%d", &hour, &minute) != 2) return "what time?";
    main->leapTo(float(hour * 3600 + minute * 60));
    sky::now().hour = main->datetime / 3600;
    return "";
}

std::string setWeather(const Words& words) {
    Ref<Main> main = gameManager();
    const std::string what = words.empty() ? "" : words[0];
    if (!main || (what != "rain" && what != "sun" && what != "snow")) return "rain, snow or sun?";
    what == "rain" ? main->Rainny() : what == "snow" ? main->Snowy() : main->Sunny();
    main->weatherTimer = 1e6f;
    return "";
}

std::string tour(const Words& names) {
    std::vector<std::string> steps;
    std::multimap<float, Data> views;  // by the hour: the clock only goes forward
    for (const Data& view : Data::load("tour.json").list()) views.emplace(view.number("hour"), view);
    float before = -1;
    for (const auto& [hour, view] : views) {
        const std::string name = view.text("name");
        if (!names.empty() && std::find(names.begin(), names.end(), name) == names.end()) continue;
        const int minutes = int(hour * 60);
        if (hour != before) {  // everybody finds the way to where the hour sends them
            steps.push_back("clock " + std::to_string(minutes / 60) + ":" + std::to_string(minutes % 60));
            steps.push_back("wait 45 s");
        }
        before = hour;
        steps.push_back(view.number("rain") > 0 ? "weather rain" : "weather sun");
        steps.push_back("view \"" + name + "\"");
        steps.push_back("wait 2 s");
        steps.push_back("picture \"" + name + ".png\"");
    }
    if (steps.empty()) return "the tour has no such view";
    script::insert(steps);
    return "";
}

const bool known = [] {
    script::addStep("view", look);
    script::addStep("watch", watch);
    script::addStep("beside", watchBeside);
    script::addStep("clock", setClock);
    script::addStep("weather", setWeather);
    script::addStep("tour", tour);
    return true;
}();
}  // namespace
