// Walks up to everything that the player might use, with an empty hand, a full one and a bag, presses the buttons on
// the screen, and prints the place, the prompt and what changed: see tools/look. Then it presses again while walking
// past. This finds buttons without effect, names from the code on the screen, and things that are never offered.
//     quorvane-prompts [part of a name ...]
//     quorvane-prompts cost
//     quorvane-prompts friends [part of a name ...]      prompts that disappear when friends are near
//     quorvane-prompts arrivals [part of a name ...]     where (A) changes after the player has stopped
//     quorvane-prompts thrice [part of a name ...]       what has become of everything after three presses in a row
//     quorvane-prompts talks [gamepad|keys|finger] [all] [boy] [0..6]
//                                                        how long people take to answer the player in each break of a
//                                                        day; "all" reports each talk, "boy" plays as a boy, and a
//                                                        number chooses another weekday than Monday
//     quorvane-prompts crowds [gamepad|keys|finger] [all] [part of a place]
//                                                        how often a button changes its meaning in ten crowded places,
//                                                        while the player stands and while they stroll
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <map>

#include "bodies_stage.h"
#include "crowds.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "first_words.h"
#include "items/holding.h"
#include "prompt_studies.h"
#include "usable.h"

namespace {
struct Hand {
    const char *name, *inHand, *onBack;
};
constexpr Hand hands[] = {{"bag", "foods/apple", "bag"}, {"full", "foods/apple", ""}, {"empty", "", ""}};

/// Tries each button at each thing, first standing, then walking past.
class Trial {
public:
    Trial(Main& main, std::span<const std::string> wanted) : main_(&main), places_(everything(main, wanted)) {}

    void tryEverything() {
        for (size_t number = 0; number < places_.size(); number++) tryThing(number);
        std::printf("%d buttons without effect, %d for who walks on; %d things never offered\n", dumb_, rough_,
                    silent_);
    }

private:
    struct Press {
        const Hand& hand;
        char letter;
        std::string prompt{};  ///< the prompt that was answered
        bool did = false;      ///< it had an effect for a standing player

        std::string button() const { return {'(', letter, ')'}; }
        bool refuses() const { return prompt.find('(') == prompt.npos || prompt.find("enough") != prompt.npos; }
        bool isAboutOwnThings() const {
            return prompt.empty() || prompt.find("tem menu") != prompt.npos || prompt.find("of the bag") != prompt.npos;
        }
    };

    /// The thing by its number, in the current world: the last press may have ended the game and started a new one.
    ObjectRef find(size_t number) {
        if (main_ && Main::isGameOver) {
            loadScene("Velmora");
            frames(2);
        }
        if (!main_) {
            main_ = begin();
            std::map<std::string, ObjectRef> now;
            for (const Usable& one : everything(*main_)) now[one.name] = one.thing;
            for (Usable& one : places_) one.thing = now[one.name];
        }
        return places_[number].thing;
    }

    /// The place from which a prompt is shown. A chair, for example, is behind its desk.
    int spotBefore(size_t number) {
        constexpr int last = 12;
        for (int spot = 0; spot < last; spot++) {
            const ObjectRef thing = find(number);
            if (!thing) return spot;
            Character& player = *person(Character::playerNo);
            prepare(player, "", "");
            const bool stands = thing && standBefore(player, *thing, spot);
            frames(25);
            if (!player.preAction1.empty()) return stands ? spot : 0;
            if (!stands) return 0;
        }
        return 0;
    }

    void tryThing(size_t number) {
        const std::string name = places_[number].name;
        const int spot = spotBefore(number);
        isOffered_ = false;
        instead_ = "nowhere to stand before it";
        for (const Hand& hand : hands)
            for (char letter : {'A', 'B', 'X', 'L', 'R'}) {
                Press now{hand, letter};
                if (press(number, spot, now, false) && now.did) press(number, spot, now, true);
            }
        if (isOffered_) return;
        silent_++;
        const vec3 at = places_[number].thing ? places_[number].thing->position() : vec3(0);
        std::printf("%-28s NEVER OFFERED at %.1f %.1f %.1f: %s\n", name.c_str(), at.x, at.y, at.z,
                    oneLine(instead_).c_str());
        std::fflush(stdout);
    }

    /// Presses a button. False if nobody can stand there, or if the button is for something else.
    bool press(size_t number, int spot, Press& now, bool walks) {
        const ObjectRef thing = find(number);
        if (!thing) return false;
        Character& player = *person(Character::playerNo);
        prepare(player, now.hand.inHand, now.hand.onBack);
        if (!thing) return false;
        if (walks) {
            if (!walkUpTo(player, *thing, spot, now.prompt)) return false;
        } else {
            if (!standBefore(player, *thing, spot)) return false;
            if (instead_.starts_with("nowhere")) instead_.clear();
            frames(25);
            now.prompt = player.preAction1 + player.preAction2;
        }
        if (!thing) isOffered_ = true;  // the player picks up coins by walking over them
        if (!thing) return false;
        if (!now.isAboutOwnThings()) instead_ = now.prompt;
        const bool isNamed = now.prompt.find(now.button()) != now.prompt.npos;
        if (now.isAboutOwnThings() || (!isNamed && !(now.letter == 'A' && now.refuses()))) return false;

        const ObjectRef taken = player.pickupItemObj ? player.pickupItemObj : thing, hungOn = taken->parent();
        const vec3 at = taken->position();
        const quat turn = taken->rotation();
        const std::string changed = whatComesOf(player, thing, now, walks);
        isOffered_ = true;
        if (main_ && taken) {  // restores the thing for the next press
            if (player.holdItem == taken) player.ItemDrop();
            if (player.holdItem2 == taken) player.ItemDrop2();
            if (taken->position() != at) {
                putDown(taken);
                taken->setParent(hungOn);
                taken->setPose(at, turn);
            }
        }
        tell(places_[number].name, now, walks, changed);
        return true;
    }

    std::string whatComesOf(Character& player, const ObjectRef& thing, const Press& now, bool walks) {
        const auto before = stateOf(player, *thing);
        const vec3 from = player.object().position();
        ::press(now.letter, walks);
        if (!main_) return " a new game;";
        std::string changed;
        const bool strolls = walks && flatDistance(player.object().position(), from) < 1.3f;
        for (const auto& [what, after] : stateOf(player, thing ? *thing : player.object()))
            if (after != before.at(what) && !(strolls && what == "at") && !(walks && what == "near"))
                changed += " " + what + ": " + oneLine(after) + ";";
        const std::string prompt = player.preAction1 + player.preAction2;
        if (prompt != now.prompt && !walks) changed += " prompt: " + oneLine(prompt) + ";";
        return changed;
    }

    void tell(const std::string& name, Press& now, bool walks, const std::string& changed) {
        if (walks) {
            if (!changed.empty()) return;
            rough_++;
            std::printf("        -> NOTHING for who walks on\n");
            return;
        }
        now.did = !changed.empty() && !now.refuses();
        if (changed.empty() && !now.refuses()) dumb_++;
        std::printf("%-28s %-6s %s  %s\n        ->%s\n", name.c_str(), now.hand.name, now.button().c_str(),
                    oneLine(now.prompt).c_str(), changed.empty() ? " NOTHING" : changed.c_str());
        std::fflush(stdout);
    }

    Ref<Main> main_;
    std::vector<Usable> places_;
    bool isOffered_ = false;  ///< some prompt was shown at the current thing
    std::string instead_;     ///< the prompt shown there instead
    int dumb_ = 0, silent_ = 0, rough_ = 0;
};

using Words = std::span<const std::string>;
struct Study {
    std::string_view name;
    void (*run)(Main&, Words);
};
constexpr Study studies[] = {{"cost", [](Main&, Words) { cost(*person(Character::playerNo)); }},
                             {"friends",
                              [](Main& main, Words wanted) {
                                  for (const char* inHand : {"", "foods/apple"}) withFriends(main, wanted, inHand);
                              }},
                             {"arrivals", [](Main& main, Words wanted) { arrive(main, wanted); }},
                             {"thrice", [](Main& main, Words wanted) { pressThrice(main, wanted); }},
                             {"talks", sayFirstWords},
                             {"crowds", standInCrowds}};
}  // namespace

int main(int count, char** words) {
    const std::vector<std::string> wanted(words + 1, words + count);
    const struct Folder {  // one for each process, as several may run at once
        std::string path = std::filesystem::temp_directory_path() / ("quorvane-prompts-" + std::to_string(getpid()));
        ~Folder() { std::filesystem::remove_all(path); }
    } data;
    Engine::start({.mode = Settings::Mode::headless,
                   .language = "en",
                   .platform = "desktop",
                   .clock = "2027-04-05 07:30",
                   .data = data.path});
    Main& main = *begin();
    const auto study = std::find_if(std::begin(studies), std::end(studies),
                                    [&](const Study& one) { return !wanted.empty() && wanted[0] == one.name; });
    if (study != std::end(studies))
        study->run(main, Words(wanted).subspan(1));
    else
        Trial(main, wanted).tryEverything();
    Engine::stop();
}
