// Checks prompts in crowds, where a button applies to whatever is nearest and people come and go: can a player read
// what a button does, and press it in time?
#include "crowds.h"

#include <cstdio>
#include <deque>

#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "feet.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/talk_window.h"
#include "ui/move_menu.h"
#include "world/landmarks.h"

namespace {
// Measures how steady the prompts of (A) and (B) stay while people move around the player.
// standInCrowds() goes through the spots in the order of the clock, puts the player there and runs
// watch() twice, first standing, then strolling. watch() advances the game frame by frame and
// shows the player to two Watch objects, which compare the current prompt with the last one and
// with that of 24 frames ago. Both add to one Count, which is printed for each run and summed for
// each way of moving.
constexpr int minute = 60, framesOfThumb = 24;

struct Spot {
    const char* name;
    float clock;
    int button;  ///< of the menu that leads there; negative for other places
    // If false, the player is put on the spot itself, and watch() doesn't move them to another
    // crowd.
    bool amongPeople = true;
};
// Negative, so that they can't clash with a button's number; placeOf() takes any value not listed
// here for a button.
enum : int { locker = -1, busStop = -2, townCounter = -3, schoolCounter = -4 };
// Sorted by time, as standInCrowds() only leaps forward. A row placed after a later one would be
// visited at the wrong hour.
constexpr Spot spots[] = {{"gate", clockAt(7, 35), 24},
                          {"lockers", clockAt(7, 45), locker},
                          {"classroom", clockAt(8, 33), 2},
                          {"corridor", clockAt(9, 33), locker},
                          {"school store", clockAt(11, 36), schoolCounter, false},
                          {"cafeteria", clockAt(11, 50), 47},
                          {"pool", clockAt(15, 20), 5},
                          {"station", clockAt(16, 10), busStop},
                          {"park", clockAt(16, 30), 56},
                          {"town store", clockAt(17), townCounter, false}};

/// The text of a button's prompt without numbers: "Talk #7". A countdown doesn't count as a change.
std::string deedOf(const Character& player, char letter) {
    const std::string text = player.preAction1 + "\n" + player.preAction2 + "\n" + player.preActionStatic;
    const size_t at = text.find(std::string{'(', letter, ')'});
    if (at == text.npos) return "";
    std::string deed;
    for (size_t i = at + 3; i < text.size() && text[i] != '\n'; i++) {
        // The label of the next button ends the deed: "(A)Talk(B)Follow me" gives "Talk" for A.
        if (text[i] == '(' && i + 2 < text.size() && text[i + 2] == ')') break;
        if (!std::isdigit(text[i])) deed += text[i];
    }
    // The digits are gone by now, so "Steal in 12 s" has become "Steal in  s", with two blanks,
    // and is cut to "Steal".
    if (const size_t wait = deed.find(" in  s"); wait != deed.npos) deed.erase(wait);
    while (!deed.empty() && deed.back() == ' ') deed.pop_back();
    // These deeds depend on the person, so the first number sign in the text is added with what
    // follows it: a switch from #7 to #8 counts as a change. If nothing ends the number, substr()
    // stops at the end of the text.
    const size_t who = text.find('#');
    if (who != text.npos && isOneOf(deed, {"Talk", "Follow me", "Talk or give", "Give"}))
        deed += " " + text.substr(who, text.find_first_of(" :\n", who) - who);
    return deed;
}

struct Count {
    // `soon` is a part of `changes`, `thefts` of `slips`, and `slips` of `moments`. Two buttons
    // share one Count, so a frame can add two moments.
    int changes = 0, soon = 0, own = 0, slips = 0, thefts = 0, moments = 0;
    void add(const Count& other) {
        changes += other.changes, soon += other.soon, own += other.own;
        slips += other.slips, thefts += other.thefts;
        moments += other.moments;
    }
    void tell(const char* name, const char* how) const {
        std::printf(
            "%-13s %-7s %3d changes, %3d within a second; %3d by its own steps; %4.1f %% of lines are another one "
            "after 0.4 s, %d theft\n",
            name, how, changes, soon, own, 100.0 * slips / std::max(moments, 1), thefts);
        std::fflush(stdout);
    }
};

/// Follows the prompt of one button, frame by frame.
class Watch {
public:
    explicit Watch(char letter) : letter_(letter) {}
    /// Starts anew at another place, as if the player had seen this prompt for `aWhile` seconds.
    void forget(const Character& player, double aWhile) {
        read_.clear();
        shown_ = deedOf(player, letter_);
        // Backdated, so that a change right after the move isn't taken for one within a second
        // when `aWhile` is 1.
        since_ = timeNow() - aWhile;
    }
    // Call this once per frame, after Engine::frame(): the delay of the thumb is counted in calls,
    // not in seconds.
    void look(const Character& player, bool tells, Count& count) {
        constexpr double comesOfIt = 0.3;  // seconds after a step in which changes are the player's own doing
        if (player.ax != 0 || player.ay != 0) walkedAt_ = timeNow();
        const bool isOwn = timeNow() - walkedAt_ < comesOfIt;
        const std::string now = deedOf(player, letter_);
        if (now != shown_) {
            const double stood = timeNow() - since_;
            // A prompt that appears or vanishes isn't counted as a change, but it does restart the
            // time below.
            if (!now.empty() && !shown_.empty()) {
                isOwn ? count.own++ : count.changes++;
                count.soon += !isOwn && stood < 1;
                if (tells)
                    std::printf("    %s(%c) %s -> %s after %.2f s\n", isOwn ? "walks: " : "", letter_, shown_.c_str(),
                                now.c_str(), stood);
            }
            shown_ = now, since_ = timeNow();
        }
        read_.push_back(now);
        // With the 25th entry the front is exactly 24 frames old, which is 0.4 s at 60 frames per
        // second. Taking it out leaves 24 for the next call.
        if (read_.size() <= framesOfThumb) return;
        const std::string meant = read_.front();
        read_.pop_front();
        if (meant.empty()) return;
        count.moments++;
        // A prompt that has vanished by now stays a moment but is no slip, as the press wouldn't
        // do another deed.
        if (now.empty() || now == meant) return;
        count.slips++, count.thefts += now.starts_with("Steal");
    }

private:
    char letter_;
    std::string shown_;
    double since_ = 0, walkedAt_ = -100;
    std::deque<std::string> read_;  ///< the prompts shown while the thumb was on its way
};

vec3 placeOf(Main& main, Character& player, const Spot& spot) {
    ObjectRef place;
    switch (spot.button) {
        case locker:
            place = player.myLocker;
            break;
        case busStop:
            place = landmark(player.main2, mark::busStopTown);
            break;
        case townCounter:
            place = main.pointAt(point::townStore);
            break;
        case schoolCounter:
            place = player.shop;
            break;
        default:
            // Only this case moves the player; the others just look up a position, or fall back to
            // the player's own if there is no such object.
            goTo(main, player, spot.button);
            return player.object().position();
    }
    return place ? place->position() : player.object().position();
}

/// Moves the player next to the person with most others around them.
void joinCrowd(Main& main, Character& player, vec3 round) {
    constexpr float wide = 15, floor = 2, close = 2.5f;
    const Character* middle = nullptr;
    int most = 0;
    for (const Character& one : everybody()) {
        const vec3 at = one.object().position();
        // The limit on height leaves out people on other storeys.
        if (one.no == player.no || flatDistance(at, round) > wide || std::abs(at.y - round.y) > floor) continue;
        int count = 0;
        // Everyone counts themselves too, so even a person standing alone gets 1 and can be
        // chosen. With equal counts the first one found wins.
        for (const Character& other : everybody()) count += glm::distance(other.object().position(), at) < close;
        if (count > most) most = count, middle = &one;
    }
    if (!middle) return;
    const vec3 at = middle->object().position();
    main.warp(&player, nav::walkStraight(at, at + middle->object().forward() * 0.7f));
    // Comes after the warp, because the direction depends on the new position.
    player.object().setRotation(lookYaw(at - player.object().position(), player.object().rotation()));
}

bool isInCrowd(const Character& player) {
    constexpr float near = 2.5f;
    int others = 0;
    for (const Character& one : everybody()) others += one.no != player.no && apart(one, player) < near;
    // One neighbour isn't a crowd: it takes at least two within reach.
    return others > 1;
}

Count watch(Character& player, const Spot& spot, vec3 place, const std::string& device, bool strolls, bool tells) {
    constexpr float patience = 1.5f;
    float alone = 0;
    Count count;
    Watch a('A'), b('B');
    Thumbs thumbs(device);
    Feet feet;
    vec3 middle = player.object().position();
    vec3 to = middle;
    int leg = 0;
    // 3600 frames are one minute. The frames spent on settling into a new crowd come on top and
    // aren't watched.
    for (int i = 0; i < minute * 60; i++) {
        if (strolls) {  // walks three steps, then stops and looks
            constexpr int walk = 100, stop = 140;
            if (i % (walk + stop) == 0) {
                leg++;
                // Each leg starts from `middle`, not from where the last one ended, so the player
                // stays within 2.5 of it. Turning by 137 degrees spreads the legs: 137, 274, then
                // 51.
                to = nav::walkStraight(middle, middle + yaw(float(leg) * 137) * vec3(0, 0, 2.5f));
            }
            if (i % (walk + stop) < walk && flatDistance(to, player.object().position()) > 0.3f)
                feet.walkTowards(player, to, thumbs);
            else
                thumbs.push(vec2(0), 0);
        }
        Engine::frame();
        if (const Ref<Character> somebody = partnerOf(player)) waveOff(player, *somebody);
        alone = isInCrowd(player) ? 0 : alone + frameTime;
        if (spot.amongPeople && alone > patience) {  // follows the crowd
            alone = 0;
            joinCrowd(*player.main, player, place);
            // Strolls must go round the new place from now on, or the next leg would lead back to
            // the old one.
            middle = to = player.object().position();
            for (int wait = 0; wait < 60; wait++) Engine::frame();
            // The second matches the 60 frames just waited. Without this, the move itself would
            // count as a change of prompts.
            a.forget(player, 1), b.forget(player, 1);
        }
        a.look(player, tells, count);
        b.look(player, tells, count);
    }
    // Lets go of the stick, so that the player doesn't walk on into the next run.
    thumbs.push(vec2(0), 0);
    return count;
}
}  // namespace

void standInCrowds(Main& main, std::span<const std::string> words) {
    std::string device = "gamepad", wanted;
    bool tells = false;
    for (const std::string& word : words) {
        if (isOneOf(word, {"gamepad", "keys", "finger"}))
            device = word;
        else if (word == "all")
            tells = true;
        else
            wanted = word;
    }
    main.noZombie = true;
    Count sums[2];
    for (const Spot& spot : spots) {
        // Without a place among the words `wanted` is empty and is found in each name. "store"
        // picks both stores.
        if (std::string(spot.name).find(wanted) == std::string::npos) continue;
        Character& player = *person(Character::playerNo);
        if (spot.clock > main.datetime + 60) main.leapTo(spot.clock);
        // Gives people 20 seconds to get to their places after the leap.
        for (int i = 0; i < 20 * 60; i++) Engine::frame();
        const vec3 place = placeOf(main, player, spot);
        player.itemDelete();
        player.money = 5000;
        if (spot.amongPeople) {
            joinCrowd(main, player, place);
        } else {
            main.warp(&player, place);
        }
        for (int i = 0; i < 60; i++) Engine::frame();
        for (bool strolls : {false, true}) {
            const Count count = watch(player, spot, place, device, strolls, tells);
            count.tell(spot.name, strolls ? "strolls" : "stands");
            // `strolls` serves as the index: 0 for standing, 1 for strolling.
            sums[strolls].add(count);
        }
    }
    sums[0].tell("all", "stands");
    sums[1].tell("all", "strolls");
}
