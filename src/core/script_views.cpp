// How a script looks at the world for a picture, without panels in the way.
//     view gate                        the camera stands where assets/tour.json says
//     view -60 2.2 41  -78 4.5 18      or here, and looks there
//     watch 10                         it keeps to that person, three metres ahead
//     watch 10 from 90 5               on one side, five metres away; 180 is from behind
//     watch 10 towards 90 5            looking east, however that person turns
//     watch toKarateClub               somebody who does that, rather with a thing in hand
//     beside 2 90 3                    what the game shows, and in its right half that person from one side
//     view -60 2.2 41  -78 4.5 18  to -64 1.6 38  -78 2 18  in 8 s
//                                      and it travels, also: watch 10 from 90 5 to 40 2 in 8 s
//     balloons                         from now on what people say is seen there, too
//     balloons off                     and no longer
//     view player                      behind the player's shoulders again, with all panels
//     clock 17:30                      the clock leaps, and everybody is where the timetable has them
//     weather rain                     and it stays so; also: sun, snow
//     tour                             a picture of every view of assets/tour.json
//     tour gate beach                  of these
#include <map>

#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/sky.h"
#include "engine/scene/scene.h"
#include "engine/script/script.h"
#include "npc/states.h"
#include "player/camera/tps_camera.h"

namespace {
using script::Words;

Data viewNamed(const std::string& name) {
    for (const Data& view : Data::load("tour.json").list())
        if (view.text("name") == name) return view;
    return {};
}

/// Moves smoothly from one value to another. With one value it stays there.
template <class T>
struct Travel {
    T from = {}, to = {};
    double began = 0, lasts = 0;

    T now() const {
        return lasts > 0 ? glm::mix(from, to, float(glm::smoothstep(0.0, lasts, timeNow() - began))) : from;
    }
};

/// Reads `... to NUMBERS in 8 s`: the numbers at the end, and the duration.
struct Way {
    std::vector<float> from, to;
    double lasts = 0;

    Way(const Words& words, size_t first) {
        std::vector<float>* end = &from;
        for (size_t i = first; i < words.size() && words[i] != "s"; i++)
            if (words[i] == "to")
                end = &to;
            else if (words[i] == "in" && i + 1 < words.size())
                lasts = std::strtod(words[++i].c_str(), nullptr);
            else
                end->push_back(std::strtof(words[i].c_str(), nullptr));
        if (to.size() != from.size() || lasts <= 0) {
            to = from;
            lasts = 0;
        }
    }
    vec3 triple(bool end, size_t i) const {
        const std::vector<float>& of = end ? to : from;
        return {of[i], of[i + 1], of[i + 2]};
    }
};

/// Moves the camera from one place to another.
class Traveller final : public Component {
public:
    Travel<vec3> eye, target;

    void onLateFrame() override {
        if (eye.lasts <= 0) return;
        object().setPosition(eye.now());
        object().lookAt(target.now());
    }
};

/// Keeps the camera near a person.
class Watcher final : public Component {
public:
    int slot = -1;
    Travel<vec2> place = {{0, 3}, {0, 3}};  ///< angle round the person, and distance
    bool turnsAlong = true;
    float height = -1;  ///< height above the feet at which the camera looks; -1: not known yet

    void onLateFrame() override {
        Ref<Character> who = person(slot);
        if (!who) return;
        const float side = place.now().x, distance = place.now().y;
        // The chest is in the middle of the picture in every pose. The height changes slowly, so that a nod doesn't
        // shake the picture.
        const vec3 feet = who->object().position();
        const float chest = who->playerTorso ? who->playerTorso->position().y - feet.y : 1.2f;
        height = height < 0 ? chest : blend(height, chest, std::min(1.f, 4 * frameTime));
        vec3 eyes = feet + vec3(0, height, 0);
        const quat turn = yaw(side + (turnsAlong ? who->object().angles().y : 180)) * euler(-12, 0, 0);
        const vec3 away = turn * vec3(0, 0, 1);
        const Hit wall = castRay(eyes, away, distance);
        const float room = wall ? std::max(0.5f, wall.distance - 0.2f) : distance;
        eyes.y += 0.35f * std::clamp(2.2f - room, 0.f, 1.f);  // at a small distance, shows the face
        object().setPosition(eyes + away * room);
        object().lookAt(eyes);
    }
};

/// Frees the camera from the player, or gives it back.
ObjectRef takeCamera(bool forPlayer = false) {
    Ref<Main> main = gameManager();
    if (!main || !main->mainCamera) return nullptr;
    Object& camera = main->mainCamera->object();
    if (Ref<TPSCamera> follower = camera.get<TPSCamera>()) follower->setEnabled(forPlayer);
    if (Ref<Watcher> watcher = camera.get<Watcher>()) watcher->slot = -1;
    if (Ref<Traveller> traveller = camera.get<Traveller>()) traveller->eye = {};
    if (main->canvas) main->canvas->setOn(forPlayer);
    // Shows everything, also what is cut away in the player's view.
    if (Ref<Camera> eye = camera.get<Camera>(); eye && !forPlayer) {
        eye->cuts = Camera::uncut;
        eye->through = 0;
    }
    return camera;
}

/// Finds a person by number or by activity; -1 if there is none.
int slotOf(const std::string& whom) {
    if (whom.empty() || std::isdigit(whom[0])) return whom.empty() ? -1 : std::atoi(whom.c_str());
    int found = -1, most = -1;
    for (Character& who : everybody()) {
        const int worth = 2 * (who.holdItem || who.tempItem) + who.isGoal;
        if (!isPlayer(who) && whom == st::name(who.state) && worth > most) {
            found = who.no;
            most = worth;
        }
    }
    return found;
}

std::string watch(const Words& words) {
    const int slot = slotOf(words.empty() ? "" : words[0]);
    ObjectRef camera = takeCamera();
    if (!camera || !person(slot)) return "whom?";
    Ref<Watcher> watcher = camera->getOrAdd<Watcher>();
    watcher->slot = slot, watcher->height = -1;
    watcher->turnsAlong = words.size() < 2 || words[1] != "towards";
    Way way(words, 2);
    auto place = [](const std::vector<float>& of) { return vec2(of.empty() ? 0 : of[0], of.size() < 2 ? 3 : of[1]); };
    watcher->place = {place(way.from), place(way.to), timeNow(), way.lasts};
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
    watcher->place.from = {std::strtof(words[1].c_str(), nullptr), std::strtof(words[2].c_str(), nullptr)};
    return "";
}

std::string look(const Words& words) {
    const bool player = words.size() == 1 && words[0] == "player";
    ObjectRef camera = takeCamera(player);
    if (!camera) return "there is no camera";
    if (player) return "";
    vec3 eye, target;
    if (const Way way(words, 0); words.size() > 1 && way.from.size() == 6) {
        eye = way.triple(false, 0), target = way.triple(false, 3);
        Ref<Traveller> traveller = camera->getOrAdd<Traveller>();
        traveller->eye = {eye, way.triple(true, 0), timeNow(), way.lasts};
        traveller->target = {target, way.triple(true, 3), timeNow(), way.lasts};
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
    if (what == "rain") main->Rainny();
    if (what == "snow") main->Snowy();
    if (what == "sun") main->Sunny();
    main->weatherTimer = 1e6f;
    return "";
}

std::string tour(const Words& names) {
    std::vector<std::string> steps;
    std::multimap<float, Data> views;  // sorted by hour, since the clock only goes forward
    for (const Data& view : Data::load("tour.json").list()) views.emplace(view.number("hour"), view);
    float before = -1;
    for (const auto& [hour, view] : views) {
        const std::string name = view.text("name");
        if (!names.empty() && std::find(names.begin(), names.end(), name) == names.end()) continue;
        const int minutes = int(hour * 60);
        if (hour != before) {  // gives everybody time to get to where they are at that hour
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
    script::addStep("balloons",
                    [](const Words& words) -> std::string { return Label::balloonsStay = words.empty(), ""; });
    script::addStep("beside", watchBeside);
    script::addStep("clock", setClock);
    script::addStep("weather", setWeather);
    script::addStep("tour", tour);
    return true;
}();
}  // namespace
