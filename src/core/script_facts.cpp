// Facts that scripts can ask for, and steps that prepare a scene.
//
//     play                             a new game, as the title's button begins it
//     begin assembly                   also: graduation, "health check"
//     lesson 7                         the lesson that the player's class has now, by the numbers of the clubs
//     killer                           a masked one comes
//     press A                          what the screen names; also: B, X, Y, L, R, and press A by finger
//
//     wait until title == yes          it stands, and nobody plays yet
//     wait until ready == yes          everybody is there
//     expect clock >= 08:40            also: day, people
//     expect prompt contains "Pick up" what the player can do; also: message
//     expect holds == Cola             also: money, sits, sleeps, rides
//     print hands                      who else holds what, with what each does
//
// People are known by their numbers:
//     expect state 5 == gotoClassRoom
//     expect name 2 contains Itoh      also: label, the name over the head
//     expect says 5 contains Hello     the balloon there
//     expect health 5 < 100
//     expect zombie 5 == yes           also: masked, alive, held; leader (the person a zombie follows)
//     expect outfit 2 == 0/30          body and clothes
//     expect wears 2 == 3              what is on now, in the water or in bed
//     expect near 5 /School/ClassRoom/Teacher < 3      metres between somebody and a thing
//     print at 5                       where somebody stands
//
//     put 5 -41 3.4 4 90               there, at once; the last number is where it looks
//     send 5 inBox                     to do that
//     gesture 5 Greet
//     lift 2 5                         #2 takes #5 in its arms; also: drag, and ride, on the back
//     stalk 76 2                       #76 hunts #2 as masked killers do
//     dose 5 8                         of a medicine, by its number
//     health 5 1000
//     need 5 urine 90                  also: hungry
//     pay 2 5000                       in cents
//     fall 5                           dead; also: bitten, freeze, thaw
#include <cstdio>
#include <map>

#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "core/script_people.h"
#include "engine/animation/animator.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/script/script.h"
#include "engine/ui/widget.h"
#include "items/medicines.h"
#include "npc/requests.h"
#include "world/rides/rides.h"

namespace {
using script::Words;

template <class... Values>
std::string print(const char* form, Values... values) {
    char line[100];
    std::snprintf(line, sizeof line, form, values...);
    return line;
}
std::string yesOrNo(bool is) { return is ? "yes" : "no"; }
template <class Line>
std::string textOf(const Ref<Line>& line) {
    return line ? line->text() : std::string();
}

float number(const std::string& word) { return std::strtof(word.c_str(), nullptr); }

// --- the game

template <class F>
void aboutGame(const char* name, F answer) {
    script::addFact(name, [answer](const Words&) {
        Ref<Main> main = gameManager();
        return main ? answer(*main) : std::string();
    });
}

void addGameFacts() {
    aboutGame("title", [](Main& main) { return yesOrNo(main.loadComplete && Main::isTopMenu); });
    aboutGame("ready", [](Main& main) { return yesOrNo(main.loadComplete3); });
    aboutGame("clock", [](Main& main) { return main.getDatetime(); });
    aboutGame("day", [](Main& main) { return std::to_string(main.day); });
    aboutGame("people", [](Main&) {
        return std::to_string(std::count_if(Main::chcc.begin(), Main::chcc.end(),
                                            [](const Ref<Character>& who) { return who && !who->isExit; }));
    });
}

std::string play(const Words&) {
    Ref<Main> main = gameManager();
    if (!main || !main->loadComplete) return "the game hasn't reached its title";
    if (!Main::isTopMenu) return "somebody plays already";
    main->afterLookingAd();
    return "";
}

std::string beginEvent(const Words& words) {
    const std::map<std::string, void (Main::*)()> events = {{"assembly", &Main::AllSchoolMeetings},
                                                            {"graduation", &Main::Graduation},
                                                            {"health check", &Main::physicalMeasure}};
    const auto found = words.empty() ? events.end() : events.find(words[0]);
    Ref<Main> main = gameManager();
    if (!main || found == events.end()) return "assembly, graduation or health check?";
    (*main.*found->second)();
    return "";
}

std::string beginLesson(const Words& words) {
    Ref<Main> main = gameManager();
    if (!main || words.empty()) return "which one?";
    main->TaikuClass(Main::getMyClassNo(Main::playerNo) - 1, std::atoi(words[0].c_str()));
    return "";
}

std::string sendKiller(const Words&) {
    Ref<Main> main = gameManager();
    main->start(main->spawnJason());
    return "";
}

// --- the player

void addPlayerFacts() {
    auto aboutPlayer = [](const char* name, std::string (*answer)(Character&)) {
        script::addFact(name, [answer](const Words&) {
            Ref<Character> player = person(Character::playerNo);
            return player ? answer(*player) : std::string();
        });
    };
    aboutPlayer("prompt", [](Character& who) { return who.preAction1 + who.preAction2; });
    aboutPlayer("message", [](Character& who) { return textOf(who.gameMessage); });
    aboutPlayer("holds", [](Character& who) { return who.holdItem ? who.holdItem->name().text() : "nothing"; });
    script::addFact("hands", [](const Words&) {
        std::string all;
        for (const Character& who : everybody())
            if (who.holdItem && !isPlayer(who))
                all += print("%d %s %s, ", who.no, who.holdItem->name().text().c_str(), st::name(who.state));
        return all;
    });
    aboutPlayer("money", [](Character& who) { return std::to_string(who.money); });
    aboutPlayer("sits", [](Character& who) { return yesOrNo(who.isSitdown); });
    aboutPlayer("sleeps", [](Character& who) { return yesOrNo(who.isSleep); });
    aboutPlayer("rides", [](Character& who) {
        const ObjectRef carrier = carrierOf(who);
        return carrier ? carrier->name().text() : "nothing";
    });
}

/// Holds a button for a moment after a pause: between reading a line and pressing, the line may change to somebody
/// else.
std::string press(const Words& words) {
    const std::map<std::string, std::string> pad = {
        {"A", "a"}, {"B", "b"}, {"X", "x"}, {"Y", "y"}, {"L", "left shoulder"}, {"R", "right shoulder"}};
    const auto found = words.empty() ? pad.end() : pad.find(words[0]);
    if (found == pad.end()) return "press A, B, X, Y, L or R";
    const bool byFinger = words.back() == "finger";
    script::insert({"wait 0.35 s",
                    byFinger ? "tap /Canvas/Game/Joypad/Pad" + words[0] : "pad \"" + found->second + "\" for 0.1 s",
                    "wait 0.1 s"});
    return "";
}

// --- anybody

void addPeopleFacts() {
    auto isIt = [](const char* name, bool (*answer)(const Character&)) {
        script::addFact(name, [answer](const Words& words) {
            const Ref<Character> who = named(words, 0);
            return yesOrNo(who && answer(*who));
        });
    };
    isIt("zombie", [](const Character& who) { return who.zomFlag; });
    isIt("masked", [](const Character& who) { return who.killerFlag; });
    isIt("alive", isAlive);
    isIt("held", [](const Character& who) { return who.freeze || who.isDakkoed >= 0; });

    auto about = [](const char* name, std::string (*answer)(Character&)) {
        script::addFact(name, [answer](const Words& words) {
            const Ref<Character> who = named(words, 0);
            return who ? answer(*who) : std::string();
        });
    };
    about("state", [](Character& who) { return std::string(st::name(who.state)); });
    about("name", [](Character& who) { return Character::getName(who.no); });
    about("label", [](Character& who) { return textOf(who.StatusText); });
    about("says", [](Character& who) { return textOf(who.fukidasi); });
    about("health", [](Character& who) { return std::to_string(int(who.hp)); });
    about("leader", [](Character& who) { return std::to_string(who.zomMaster); });
    about("wears", [](Character& who) { return std::to_string(who.wornNo); });
    about("outfit", [](Character& who) { return print("%d/%d", who.model, who.cosNo); });
    about("at", [](Character& who) {
        const vec3 at = who.object().position();
        return print("%.1f %.1f %.1f", double(at.x), double(at.y), double(at.z));
    });
    script::addFact("near", [](const Words& words) {
        const Ref<Character> who = named(words, 0);
        const ObjectRef thing = words.size() > 1 ? find(words[1]) : nullptr;
        if (!who || !thing) return std::string();
        return print("%.2f", double(glm::distance(thing->position(), who->object().position())));
    });
}

/// Adds a step that does something with a person. It needs `count` words; the first is the person's number.
template <class F>
void toPeople(const char* name, size_t count, F act) {
    script::addStep(name, [=](const Words& words) -> std::string {
        Ref<Character> who = words.size() >= count ? named(words, 0) : nullptr;
        if (!who) return "there is no such person";
        act(*who, words);
        return "";
    });
}

void addDeeds() {
    toPeople("put", 4, [](Character& who, const Words& to) {
        who.stopAll();
        who.standUp();
        who.object().setPosition({number(to[1]), number(to[2]), number(to[3])});
        if (to.size() > 4) who.object().setRotation(yaw(number(to[4])));
        who.isGoal = true;
    });
    toPeople("send", 2, [](Character& who, const Words& words) {
        for (int state = 0; state < st::idle; state++)
            if (st::name(state) == words[1]) send(who, state);
    });
    toPeople("gesture", 2, [](Character& who, const Words& words) { who.anim->trigger(words[1]); });
    toPeople("stalk", 2, [](Character& who, const Words& words) {
        who.targetNo = std::atoi(words[1].c_str());
        who.state = st::jason;
        who.newGoal();
    });
    auto toAnother = [](const char* name, void (*act)(Character&, Character&)) {
        toPeople(name, 2, [act](Character& who, const Words& words) {
            if (const Ref<Character> other = named(words, 1)) act(who, *other);
        });
    };
    toAnother("lift", carry);
    toAnother("drag", drag);
    toAnother("ride", rideOn);
}

void addConditions() {
    toPeople("dose", 2, [](Character& who, const Words& words) {
        takeMedicine(who, std::atoi(words[1].c_str()), Character::playerNo);
    });
    toPeople("health", 2, [](Character& who, const Words& words) { who.hp = number(words[1]); });
    toPeople("pay", 2, [](Character& who, const Words& words) { who.money += std::atoi(words[1].c_str()); });
    toPeople("need", 3, [](Character& who, const Words& words) {
        (words[1] == "urine" ? who.urine : who.hungry) = number(words[2]);
    });
    toPeople("fall", 1, [](Character& who, const Words&) { who.kill(who.object().forward(), 8); });
    toPeople("bitten", 1, [](Character& who, const Words&) { who.makeZombie(who.no); });
    toPeople("freeze", 1, [](Character& who, const Words&) { cover(who, Cover::ice); });
    toPeople("thaw", 1, [](Character& who, const Words&) { uncover(who); });
}

const bool registered = [] {
    script::addStep("play", play);
    script::addStep("begin", beginEvent);
    script::addStep("lesson", beginLesson);
    script::addStep("killer", sendKiller);
    script::addStep("press", press);
    addGameFacts();
    addPlayerFacts();
    addPeopleFacts();
    addDeeds();
    addConditions();
    return true;
}();
}  // namespace
