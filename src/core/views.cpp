// How a script looks at the world for a picture, without panels in the way.
//     view gate                        the camera stands where assets/tour.json says
//     view -60 2.2 41  -78 4.5 18      or here, and looks there
//     view player                      behind the player's shoulders again, with all panels
//     clock 17:30                      the clock leaps; everybody follows the timetable
//     weather rain                     and it stays so; also: sun, snow
//     tour                             a picture of every view of assets/tour.json
//     tour gate beach                  of these
#include <map>

#include "core/main_manager.h"
#include "engine/files/data.h"
#include "engine/render/camera.h"
#include "engine/render/sky.h"
#include "engine/scene/scene.h"
#include "engine/script/script.h"
#include "player/tps_camera.h"

namespace {
using script::Words;

Ref<Main> manager() {
    ObjectRef found = find("/Main");
    return found ? found->get<Main>() : nullptr;
}

Data viewNamed(const std::string& name) {
    for (const Data& view : Data::load("tour.json").list())
        if (view.text("name") == name) return view;
    return {};
}

std::string look(const Words& words) {
    Ref<Main> main = manager();
    if (!main || !main->mainCamera) return "there is no camera";
    const bool player = words.size() == 1 && words[0] == "player";
    if (Ref<TPSCamera> follower = main->mainCamera->object().get<TPSCamera>()) follower->setEnabled(player);
    if (main->canvas) main->canvas->setOn(player);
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
    main->mainCamera->object().setPosition(eye);
    main->mainCamera->object().lookAt(target);
    return "";
}

std::string setClock(const Words& words) {
    Ref<Main> main = manager();
    int hour = 0, minute = 0;
    if (!main || words.empty() || std::sscanf(words[0].c_str(), "%d:%d", &hour, &minute) != 2) return "what time?";
    main->datetime = float(hour * 3600 + minute * 60);
    sky::now().hour = main->datetime / 3600;
    return "";
}

std::string setWeather(const Words& words) {
    Ref<Main> main = manager();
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
    for (const auto& [hour, view] : views) {
        const std::string name = view.text("name");
        if (!names.empty() && std::find(names.begin(), names.end(), name) == names.end()) continue;
        const int minutes = int(hour * 60);
        steps.push_back("clock " + std::to_string(minutes / 60) + ":" + std::to_string(minutes % 60));
        steps.push_back(view.number("rain") > 0 ? "weather rain" : "weather sun");
        steps.push_back("view \"" + name + "\"");
        steps.push_back("wait 3 s");
        steps.push_back("picture \"" + name + ".png\"");
    }
    if (steps.empty()) return "the tour has no such view";
    script::insert(steps);
    return "";
}

const bool known = [] {
    script::addStep("view", look);
    script::addStep("clock", setClock);
    script::addStep("weather", setWeather);
    script::addStep("tour", tour);
    return true;
}();
}  // namespace
