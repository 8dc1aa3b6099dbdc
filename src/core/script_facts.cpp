// What scripts may ask about the world and its people, and the step that starts play.
//     wait until title
//     play                     a new game, as the title's button begins it
//     wait until ready         everybody is there
//     begin assembly           also: graduation, "health check"
//     expect clock >= 08:40    also: day, people
//     expect state 5 == gotoClassRoom
//     expect name 2 contains Itoh
//     expect prompt contains "Pick up"
//     press A                  also: press A by finger
//     killer                   a masked one comes
//     expect holds == Cola     also: money, sits, sleeps
//     print at 5               where somebody stands
//     expect health 5 < 100
//     expect zombie 5 == yes           also: masked, alive, held, leader
//     expect says 5 contains Hello     the balloon over the head
//     expect outfit 2 == 0/30          body and clothes; also: label, the name over the head
//     expect near 5 /School/ClassRoom/Teacher < 3      metres between somebody and a thing
#include <cstdio>
#include <map>

#include "character/character.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/script/script.h"
#include "engine/ui/widget.h"
#include "items/medicines.h"
#include "npc/requests.h"
#include "world/rides/rides.h"

namespace {
template <class... Values>
std::string print(const char* form, Values... values) {
    char line[100];
    std::snprintf(line, sizeof line, form, values...);
    return line;
}

float number(const std::string& word) { return std::strtof(word.c_str(), nullptr); }

template <class F>
void aboutGame(const char* name, F answer) {
    script::addFact(name, [answer](const script::Words&) {
        Ref<Main> main = gameManager();
        return main ? answer(*main) : std::string();
    });
}
template <class F>
void aboutPerson(const char* name, F answer) {
    script::addFact(name, [answer](const script::Words& words) {
        Ref<Character> who = words.empty() ? nullptr : person(std::atoi(words[0].c_str()));
        return who ? answer(*who, words) : std::string();
    });
}

const bool registered = [] {
    script::addStep("play", [](const script::Words&) -> std::string {
        Ref<Main> main = gameManager();
        if (!main || !main->loadComplete) return "the game hasn't reached its title";
        if (!Main::isTopMenu) return "somebody plays already";
        main->afterLookingAd();
        return "";
    });
    script::addStep("begin", [](const script::Words& words) -> std::string {
        const std::map<std::string, void (Main::*)()> events = {{"assembly", &Main::AllSchoolMeetings},
                                                                {"graduation", &Main::Graduation},
                                                                {"health check", &Main::physicalMeasure}};
        const auto found = words.empty() ? events.end() : events.find(words[0]);
        Ref<Main> main = gameManager();
        if (!main || found == events.end()) return "assembly, graduation or health check?";
        (*main.*found->second)();
        return "";
    });
    script::addStep("killer", [](const script::Words&) -> std::string {
        Ref<Main> main = gameManager();
        main->start(main->spawnJason());
        return "";
    });
    aboutGame("title", [](Main& main) { return std::string(main.loadComplete && Main::isTopMenu ? "yes" : "no"); });
    aboutGame("ready", [](Main& main) { return std::string(main.loadComplete3 ? "yes" : "no"); });
    aboutGame("clock", [](Main& main) {
        int minutes = int(main.datetime) / 60;
        return print("%02d:%02d", minutes / 60 % 24, minutes % 60);
    });
    aboutGame("day", [](Main& main) { return std::to_string(main.day); });
    aboutGame("people", [](Main&) {
        return std::to_string(std::count_if(Main::chcc.begin(), Main::chcc.end(),
                                            [](const Ref<Character>& who) { return who && !who->isExit; }));
    });
    aboutPerson("state", [](Character& who, const script::Words&) { return std::string(st::name(who.state)); });
    auto aboutPlayer = [](const char* name, std::string (*answer)(Character&)) {
        script::addFact(name, [answer](const script::Words&) {
            Ref<Character> player = person(Character::playerNo);
            return player ? answer(*player) : std::string();
        });
    };
    aboutPlayer("prompt", [](Character& who) { return who.preAction1 + who.preAction2; });
    aboutPlayer("message", [](Character& who) { return who.gameMessage ? who.gameMessage->text() : std::string(); });
    aboutPlayer("holds", [](Character& who) { return who.holdItem ? who.holdItem->name().text() : "nothing"; });
    aboutPlayer("money", [](Character& who) { return std::to_string(who.money); });
    aboutPlayer("sits", [](Character& who) { return std::string(who.isSitdown ? "yes" : "no"); });
    aboutPlayer("sleeps", [](Character& who) { return std::string(who.isSleep ? "yes" : "no"); });
    aboutPlayer("rides", [](Character& who) {
        const ObjectRef carrier = carrierOf(who);
        return carrier ? carrier->name().text() : "nothing";
    });
    script::addStep("press", [](const script::Words& words) -> std::string {
        const std::map<std::string, std::string> pad = {
            {"A", "a"}, {"B", "b"}, {"X", "x"}, {"Y", "y"}, {"L", "left shoulder"}, {"R", "right shoulder"}};
        const auto found = words.empty() ? pad.end() : pad.find(words[0]);
        if (found == pad.end()) return "press A, B, X, Y, L or R";
        if (words.back() == "finger") {
            script::insert({"tap /Canvas/Game/Joypad/Pad" + words[0], "wait 0.1 s"});
            return "";
        }
        script::insert({"pad \"" + found->second + "\" for 0.1 s", "wait 0.1 s"});
        return "";
    });
    auto isIt = [](const char* name, bool (*answer)(const Character&)) {
        script::addFact(name, [answer](const script::Words& words) {
            Ref<Character> who = words.empty() ? nullptr : person(std::atoi(words[0].c_str()));
            return std::string(who && answer(*who) ? "yes" : "no");
        });
    };
    isIt("zombie", [](const Character& who) { return who.zomFlag; });
    isIt("masked", [](const Character& who) { return who.killerFlag; });
    isIt("alive", [](const Character& who) { return !who.isDead && !who.isExit; });
    isIt("held", [](const Character& who) { return who.freeze || who.isDakkoed >= 0; });
    aboutPerson("leader", [](Character& who, const script::Words&) { return std::to_string(who.zomMaster); });
    aboutPerson("outfit", [](Character& who, const script::Words&) { return print("%d/%d", who.model, who.cosNo); });
    aboutPerson("label", [](Character& who, const script::Words&) {
        return who.StatusText ? who.StatusText->text() : std::string();
    });
    aboutPerson("health", [](Character& who, const script::Words&) { return std::to_string(int(who.hp)); });
    aboutPerson("says", [](Character& who, const script::Words&) {
        return who.fukidasi ? who.fukidasi->text() : std::string();
    });
    // For films: "send 5 inBox", "put 5 -41 3.4 4", "fall 5", "lift 2 5", "drag 2 5", "ride 2 5" (on the back),
    // "dose 5 8" (of a medicine, by its number), "bitten 5", "freeze 5", "thaw 5",
    // "health 5 1000", "need 5 urine 90" (or hungry), "stalk 76 2" (a masked killer), "gesture 5 Greet".
    auto toPeople = [](const char* name, size_t count, void (*act)(Character&, const script::Words&)) {
        script::addStep(name, [=](const script::Words& words) -> std::string {
            Ref<Character> who = words.size() >= count ? person(std::atoi(words[0].c_str())) : nullptr;
            if (!who) return "there is no such person";
            act(*who, words);
            return "";
        });
    };
    toPeople("put", 4, [](Character& who, const script::Words& to) {
        who.stopAll();
        who.standUp();
        who.object().setPosition({number(to[1]), number(to[2]), number(to[3])});
        if (to.size() > 4) who.object().setRotation(yaw(number(to[4])));
        who.isGoal = true;
    });
    toPeople("send", 2, [](Character& who, const script::Words& words) {
        for (int state = 0; state < st::idle; state++)
            if (st::name(state) == words[1]) send(who, state);
    });
    toPeople("gesture", 2, [](Character& who, const script::Words& words) { who.anim->trigger(words[1]); });
    toPeople("fall", 1, [](Character& who, const script::Words&) { who.kill(who.object().forward(), 8); });
    toPeople("lift", 2, [](Character& who, const script::Words& words) {
        if (Ref<Character> other = person(std::atoi(words[1].c_str()))) carry(who, *other);
    });
    toPeople("ride", 2, [](Character& who, const script::Words& words) {
        if (Ref<Character> other = person(std::atoi(words[1].c_str()))) rideOn(who, *other);
    });
    toPeople("dose", 2, [](Character& who, const script::Words& words) {
        takeMedicine(who, std::atoi(words[1].c_str()), Character::playerNo);
    });
    toPeople("health", 2, [](Character& who, const script::Words& words) { who.hp = number(words[1]); });
    toPeople("need", 3, [](Character& who, const script::Words& words) {
        (words[1] == "urine" ? who.urine : who.hungry) = number(words[2]);
    });
    toPeople("bitten", 1, [](Character& who, const script::Words&) { who.makeZombie(who.no); });
    toPeople("freeze", 1, [](Character& who, const script::Words&) { cover(who, Cover::ice); });
    toPeople("thaw", 1, [](Character& who, const script::Words&) { uncover(who); });
    toPeople("stalk", 2, [](Character& who, const script::Words& words) {
        who.targetNo = std::atoi(words[1].c_str());
        who.state = st::jason;
        who.newGoal();
    });
    toPeople("drag", 2, [](Character& who, const script::Words& words) {
        if (Ref<Character> other = person(std::atoi(words[1].c_str()))) drag(who, *other);
    });
    aboutPerson("name", [](Character& who, const script::Words&) { return Character::getName(who.no); });
    aboutPerson("at", [](Character& who, const script::Words&) {
        vec3 at = who.object().position();
        return print("%.1f %.1f %.1f", double(at.x), double(at.y), double(at.z));
    });
    aboutPerson("near", [](Character& who, const script::Words& words) {
        ObjectRef thing = words.size() > 1 ? find(words[1]) : nullptr;
        return thing ? print("%.2f", double(glm::distance(thing->position(), who.object().position()))) : std::string();
    });
    return true;
}();
}  // namespace
