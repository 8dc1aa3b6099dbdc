// Studies of bodies in the running game, as pictures and figures.
//   build/quorvane-bodies folder carried   people who are carried or dragged: all bodies, also very small and large
//   build/quorvane-bodies folder falls     falls from the side, a picture each half second, and when they lie still
//   build/quorvane-bodies folder rest      the cost of a frame with thirty people on the ground
//   build/quorvane-bodies folder chaos 5 7
//                                          plays 7 days in which everybody fights, with the random seed 5, and reports
//                                          what is wrong with the school on the next morning
//   build/quorvane-bodies folder aftermath 5 3
//                                          plays 3 days of whims, bites and fights, revives everyone, and prints
//                                          figures of two quiet days; -3 plays the same weekdays in an undisturbed game
//   build/quorvane-bodies folder moving 1 21 14.4 5
//                                          watches everybody's movements until 21:00, from 14.4 (14:24) or 7:30 on, on
//                                          a Monday or 5 days later: frozen legs, flips, jumps, sliding feet, things in
//                                          heads; writes each case to moving.txt
//   build/quorvane-bodies folder places 1 21 14.4 5
//                                          only checks places, which is faster: people who stand in each other, sit on
//                                          nothing or never arrive; prints a line for each kind, and writes all cases
//                                          to places.txt. With "autopilot" the player lives along, with "whims" they
//                                          press whatever is offered
//   build/quorvane-bodies folder deeds 1 drag filmed
//                                          plays everything that brings two bodies close together, or only deeds of
//                                          this name ("stairs girl-boy"), and reports heads and hands that come too
//                                          close, with a picture of the worst moment, or with many pictures
//   build/quorvane-bodies folder blades 1 Flail
//                                          how many of eight blows hit, with each weapon that is swung or with this
//                                          one, and pictures of the swing
//   build/quorvane-bodies folder ceremonies
//                                          an assembly and a graduation: when they begin, and people who stand in each
//                                          other
//   build/quorvane-bodies folder things 1 Dig
//                                          sheets of people with things in their hands: every food and every movement
//                                          made for a thing, or only those whose names begin like this; 110 and 195 cm
//                                          tall, standing and seated
//   build/quorvane-bodies folder films     gate, bell, stairs, cleaning, tennis and music club as strips
#include "bodies_blades.h"
#include "bodies_chaos.h"
#include "bodies_deeds.h"
#include "bodies_ground.h"
#include "bodies_moving.h"
#include "bodies_stage.h"
#include "bodies_things.h"
#include "whole_day.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <set>

#include "character/everybody.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "player/camera/tps_camera.h"
#include "world/markers.h"
#include "world/seats.h"

namespace {
std::string folder;
constexpr vec3 field(-66, 0, -62);  // an open field

/// One person of each kind of body, and as many students to carry them.
struct Pairs {
    std::vector<int> carried, carriers;
    Pairs() {
        std::set<std::tuple<int, int, int>> kinds;
        for (Character& who : everybody())
            if (who.no != Character::playerNo && who.type != crowd && who.type != crowd2 &&
                kinds.insert({who.type == student ? 0 : who.type, who.sex, who.model}).second)
                carried.push_back(who.no);
        for (Character& who : everybody())
            if (who.type == student && who.no != Character::playerNo && carriers.size() < carried.size() &&
                std::find(carried.begin(), carried.end(), who.no) == carried.end())
                carriers.push_back(who.no);
    }
};

void carried() {
    struct Way {
        const char* name;
        void (*take)(Character& carrier, Character& who);
    };
    const Way ways[] = {{"arms", [](Character& a, Character& b) { a.dakkoType = 0, carry(a, b); }},
                        {"back", [](Character& a, Character& b) { a.dakkoType = 1, carry(a, b); }},
                        {"shoulder",
                         [](Character& a, Character& b) {
                             a.killerFlag = true;
                             carry(a, b);
                         }},
                        {"dragged", [](Character& a, Character& b) {
                             b.kill({0, 0, 1}, 0);
                             a.playerRightHandSetJoint();
                             a.pose("Crouch", true);
                             drag(a, b);
                         }}};
    const Pairs pairs;
    const int count = int(std::min(pairs.carriers.size(), pairs.carried.size()));
    for (bool sizes : {false, true})
        for (const Way& way : ways) {
            constexpr std::pair<float, float> tall[] = {{0.3f, 1}, {1, 0.3f}, {3, 1}, {3, 3}};
            Sheet sheet{.columns = 4, .rows = 2};
            std::string shown;
            for (int side = 0; side < 2; side++)
                for (int i = 0; i < sheet.columns; i++) {
                    const vec3 at = field + vec3(float(i % 6) * 4 - 10, 0, float(i / 6) * 4 - 4);
                    Character &carrier = *person(pairs.carriers[size_t(i)]), &who = *person(pairs.carried[size_t(i)]);
                    const float size = sizes ? std::max(tall[i].first, tall[i].second * 0.5f) : 1;
                    if (!side) {
                        carrier.putDownBag();
                        place(carrier, at);
                        place(who, at + vec3(0, 0, 1) * size);
                        who.main->setTitan(carrier.no, sizes ? tall[i].first : 1);
                        who.main->setTitan(who.no, sizes ? tall[i].second : 1);
                        frames(1);
                        way.take(carrier, who);
                        shown += Character::getName(who.no) + " ";
                    }
                    sheet.look(at + vec3(side ? -0.9f : 0.9f, side ? 1.5f : 1.1f, side ? 1.6f : 2.1f) * size,
                               at + vec3(0, 0.95f, 0) * size, 42);
                }
            frames(90);
            sheet.take(folder + "/carried-" + way.name + (sizes ? "-sizes" : ""));
            std::printf("%s: %s\n", way.name, shown.c_str());
            for (int i = 0; i < count; i++)
                for (int no : {pairs.carriers[size_t(i)], pairs.carried[size_t(i)]}) {
                    setFree(*person(no));
                    person(no)->killerFlag = false;
                    person(no)->main->setTitan(no, 1);
                    person(no)->pose("Crouch", false);
                }
        }
}

float groundBelow(vec3 at) {
    const Hit ground = castRay(at, {0, -1, 0}, 60);
    return ground ? ground.point.y : at.y;
}

/// Depth of the deepest limb in the ground.
float sunkBy(const Character& who) {
    float deepest = 0;
    for (int i = 0; i < int(Bone::count); i++) {
        const vec3 at = who.anim->bone(Bone(i))->position();
        const Hit above = castRay(at + vec3(0, 0.3f, 0), {0, -1, 0}, 0.3f);
        if (above) deepest = std::max(deepest, above.point.y - at.y);
    }
    return deepest;
}

void falls() {
    struct Fall {
        vec3 at;
        float turn, push = 8;
        bool sits = false;
    };
    struct Film {
        const char* name;
        vec3 eye, target;
        std::vector<Fall> falls;
    };
    Ref<Main> main = gameManager();
    std::vector<int> people;
    for (Character& who : everybody())
        if (who.type == student && who.no != Character::playerNo) people.push_back(who.no);
    std::vector<Film> films;

    Film stairs{"stairs", {-96.2f, 1.4f, 18.6f}, {-99.6f, 1, 23}, {}};
    for (float z : {20.6f, 21.4f, 22.2f, 23.f}) {
        const vec3 at(-100.2f, 3.2f, z);
        stairs.falls.push_back({{at.x, groundBelow(at), z}, 180});
    }
    films.push_back(stairs);
    const vec3 desk = main->getMyDesk(people[0])->position();
    Film desks{"desks", {-93.2f, 6, 22.4f}, desk + vec3(0, 0.2f, 0), {}};
    for (vec3 aside : {vec3(0.5f, 0, 0), vec3(-0.5f, 0, 0), vec3(0, 0, 0.6f), vec3(0, 0, -0.6f)})
        desks.falls.push_back({desk + aside, aside.x * 180 + aside.z * 50});
    films.push_back(desks);
    float edge = 19;
    while (edge > 0 && groundBelow({-95, 25, edge}) > 8) edge -= 0.2f;
    Film roof{"roof", {-91, 3, edge - 9}, {-95, 1.5f, edge - 4}, {}};
    for (float x : {-97.f, -95.f, -93.f}) roof.falls.push_back({{x, groundBelow({-95, 25, 19}), edge - 0.6f}, 180});
    films.push_back(roof);
    Film water{"water", {-126, 2, -63}, {-129.5f, -0.2f, -66}, {}};
    for (float x : {-131.f, -129.5f, -128.f}) water.falls.push_back({{x, 0.6f, -66}, 90});
    films.push_back(water);
    Film heap{"heap", field + vec3(2.8f, 1.1f, 0.8f), field + vec3(0, 0.4f, 0), {}};
    for (int i = 0; i < 6; i++)
        heap.falls.push_back(
            {field + vec3(0.15f * float(i % 3), 0.45f * float(i), 0.1f * float(i % 2)), float(i) * 70, 1});
    films.push_back(heap);
    // Pushed from behind, from the front, and off a chair.
    const vec3 lawn = field + vec3(0, 0, 9);
    Film pushed{"pushed", lawn + vec3(5.5f, 1.6f, 3), lawn + vec3(0, 0.3f, 0.5f), {}};
    for (int i = 0; i < 8; i++)
        pushed.falls.push_back({lawn + vec3(float(i) - 3.5f, 0, 0), 0, i % 4 == 3 ? -13.f : 13.f, i >= 4});
    films.push_back(pushed);

    size_t next = 0;
    for (const Film& film : films) {
        Object& eye = main->mainCamera->object();
        eye.setPosition(film.eye);
        eye.lookAt(film.target);
        std::vector<Ref<Character>> fallen;
        for (const Fall& fall : film.falls) {
            fallen.push_back(person(people[next++]));
            fallen.back()->putDownBag();
            place(*fallen.back(), fall.at, fall.turn);
            fallen.back()->pose("SitDown", fall.sits);
        }
        if (film.falls.back().sits) frames(60);
        for (size_t i = 0; i < fallen.size(); i++) {
            fallen[i]->object().setPosition(film.falls[i].at);
            fallen[i]->kill(fallen[i]->object().forward(), film.falls[i].push);
        }
        std::vector<float> still(fallen.size());
        for (int i = 1; i <= 300; i++) {
            if (i % 30 == 29) Engine::drawOneIn(1);
            frames(1);
            if (i % 30 == 0) {
                screen::savePicture(folder + "/" + film.name + std::to_string(100 + i / 30) + ".png");
                frames(1);
                Engine::drawOneIn(1000);
            }
            for (size_t k = 0; k < fallen.size(); k++)
                if (!fallen[k]->modelObject->get<Ragdoll>()->atRest()) still[k] = float(i) / 60;
        }
        for (size_t k = 0; k < fallen.size(); k++) {
            const vec3 lies = fallen[k]->playerHipmaster->position();
            float foot = 0;
            for (Bone bone : {Bone::leftFoot, Bone::rightFoot}) {
                const vec3 at = fallen[k]->anim->bone(bone)->position();
                foot = std::max(foot, at.y - groundBelow(at + vec3(0, 0.3f, 0)));
            }
            std::printf("%-7s still after %.1f s, %.0f cm in the ground, a foot %.0f cm above it, at %.1f %.1f %.1f\n",
                        film.name, double(still[k]), double(sunkBy(*fallen[k]) * 100), double(foot * 100),
                        double(lies.x), double(lies.y), double(lies.z));
        }
    }
}

/// Measures thirty people standing, fallen, and standing again.
void rest() {
    std::vector<Ref<Character>> people;
    for (Character& who : everybody())
        if (who.type == student && who.no != Character::playerNo && people.size() < 30) people.push_back(who);
    auto measure = [](const char* what) {
        const std::vector<FrameCost> before(Engine::costs().begin(), Engine::costs().end());
        constexpr int count = 600;
        frames(count);
        double all = 0;
        std::printf("%-16s", what);
        for (size_t i = 0; i < before.size(); i++) {
            const double cost = (Engine::costs()[i].milliseconds - before[i].milliseconds) / count;
            all += cost;
            if (cost > 0.02) std::printf("%s %.2f  ", before[i].part, cost);
        }
        std::printf("together %.2f ms a frame\n", all);
    };
    for (int round = 0; round < 2; round++) {
        for (size_t i = 0; i < people.size(); i++)
            place(*people[i], field + vec3(float(i % 6) * 1.5f - 4, 0, float(i / 6) * 1.5f - 3));
        frames(120);
        measure("thirty stand");
        for (const Ref<Character>& who : people) who->kill(who->object().forward(), 8);
        frames(300);
        measure("thirty lie");
    }
}

}  // namespace

int main(int count, char** words) {
    if (count < 3)
        return std::fputs(
                   "quorvane-bodies folder "
                   "carried|falls|rest|moving|places|ground|ceremonies|deeds|blades|things|films|chaos|aftermath\n",
                   stderr),
               2;
    folder = words[1];
    std::filesystem::create_directories(folder);
    auto wanted = [&](const char* name) {
        return std::any_of(words + 2, words + count, [&](const char* word) { return !std::strcmp(word, name); });
    };
    const std::string data = folder + "/save";
    std::filesystem::remove_all(data);
    Engine::start({.mode = Settings::Mode::offscreen,
                   .width = wanted("things") ? 1800 : 1200,
                   .height = wanted("things") ? 1200 : 600,
                   .seed = count > 3 ? uint64_t(std::atoi(words[3])) : 1,
                   .clock = "2027-04-05 07:30",
                   .data = data});
    Engine::drawOneIn(1000);
    loadScene("Velmora");
    frames(3);
    Ref<Main> main = gameManager();
    main->afterLookingAd();
    while (!main->loadComplete3) frames(1);
    frames(60);
    main->canvas->setOn(wanted("whims") || wanted("aftermath"));  // the player's whims read the prompts
    main->mainCamera->object().get<TPSCamera>()->setEnabled(false);
    // Moves the camera to the people of the study, since people far from it aren't drawn.
    main->mainCamera->object().setPosition(field + vec3(0, 2, 0));
    if (wanted("boy")) beOfSex(*person(Character::playerNo), 1);
    if (wanted("carried")) carried();
    if (wanted("falls")) falls();
    if (wanted("rest")) rest();
    using Player = Watched::Player;
    if (wanted("moving") || wanted("places"))
        watchMovements(folder, {.fromHour = count > 5 ? float(std::atof(words[5])) : 0,
                                .untilHour = count > 4 ? float(std::atof(words[4])) : 21,
                                .weekday = count > 6 ? std::atoi(words[6]) : 0,
                                .closely = wanted("moving"),
                                .player = wanted("autopilot") ? Player::autopilot
                                          : wanted("whims")   ? Player::whims
                                          : wanted("sneaks")  ? Player::sneaks
                                                              : Player::idle});
    if (wanted("ground")) findAirWalks(person(Character::playerNo)->object().position());
    if (wanted("ceremonies")) watchCeremonies(folder);
    if (wanted("deeds")) {
        const std::string name = count > 4 ? words[4] : "";
        const bool isName = name != "girl" && name != "boy" && name != "filmed";
        std::vector<int> players;
        if (!wanted("boy")) players.push_back(0);
        if (!wanted("girl")) players.push_back(1);
        watchDeeds(folder, isName ? name : "", players, wanted("filmed"));
    }
    if (wanted("blades")) measureBlades(folder, count > 4 ? words[4] : "");
    if (wanted("films")) filmMovements(folder, count > 4 ? float(std::atof(words[4])) : 0);
    if (wanted("things")) filmThings(folder, count > 4 ? words[4] : "");
    if (wanted("chaos")) watchChaos(count > 4 ? std::atoi(words[4]) : 7);
    if (wanted("aftermath")) watchAftermath(count > 4 ? std::atoi(words[4]) : 3);
    screen::finishPictures();
    Engine::stop();
    std::filesystem::remove_all(data);
}
