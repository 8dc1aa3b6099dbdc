// Checks whether people answer a new player who walks up to them and says hello.
#include "first_words.h"

#include <cstdio>
#include <set>
#include <vector>

#include "bodies_stage.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "feet.h"
#include "npc/states.h"
#include "social/conversations.h"
#include "social/talk_window.h"
#include "ui/autopilot.h"
#include "ui/buttons.h"

namespace {
// tell() counts the first three cumulatively, so an answer after 1 s counts for each of them. The
// last ends an attempt in speakTo().
constexpr float atOnce = 1.2f, soon = 5, inTime = 15, patience = 30;  // seconds in front of a person

struct Break {
    const char* name;
    float from, until;
};
// The order matters: sayFirstWords() goes through the list once and lets the game run until each
// `from`, so a break must not start before the one above it.
constexpr Break breaks[] = {
    {"before school", clockAt(7, 25), clockAt(7, 55)}, {"1st break", clockAt(8, 32), clockAt(8, 58)},
    {"2nd break", clockAt(9, 32), clockAt(9, 58)},     {"3rd break", clockAt(10, 32), clockAt(10, 58)},
    {"lunch", clockAt(11, 35), clockAt(12, 45)},       {"4th break", clockAt(13, 32), clockAt(13, 58)},
    {"clubs", clockAt(15), clockAt(17, 30)},           {"evening", clockAt(18, 2), clockAt(18, 50)}};

/// The person that a new player would speak to next: the nearest one on this floor that they haven't met.
Ref<Character> nextOne(const Character& player, const std::set<int>& met) {
    // As the starting value of `least`, this also keeps out anybody 30 or more away.
    constexpr float farthest = 30;
    Ref<Character> found;
    float least = farthest;
    for (Character& one : everybody()) {
        if (one.no == player.no || met.contains(one.no) || !isAwake(one) || one.isExit || one.isDakkoed >= 0) continue;
        if (one.lastCommunicateNo == player.no) continue;  // they talked on the way here
        if (one.isMobile || one.isBus || activityOf(one) == st::liftStop1 || activityOf(one) == st::ski) continue;
        // Somebody walking faster than 1 is still chosen if they are within 6 or have reached
        // their goal.
        if (one.speed > 1 && !one.isGoal && apart(one, player) > 6) continue;  // walking past
        const float away = apart(one, player);
        // The height difference stands for the floor: more than 2 up or down counts as another
        // one. Of two people equally far away, the first in the list stays.
        if (away >= least || std::abs(one.object().position().y - player.object().position().y) > 2) continue;
        least = away, found = one;
    }
    return found;
}

struct Meeting {
    std::string name, what;
    float took = 0;  ///< seconds in front of the person until they talked
    bool answered = false;
};

/// Walks up to a person and tries to talk, until they talk or the player gives up.
Meeting speakTo(Character& player, Ref<Character> other, Thumbs& thumbs) {
    // `near` is less than `reach` so that the player doesn't start and stop all the time. After
    // arriving within 0.75 they stay put at 0.9, and follow only beyond 0.95.
    constexpr float near = 0.75f, reach = 0.95f, again = 1, longestWalk = 25;
    Meeting meeting{"#" + std::to_string(other->no + 1) + " " + Character::getName(other->no), "out of reach"};
    // The space at the end keeps "#1 " from matching the prompt of "#12 ".
    const std::string number = "#" + std::to_string(other->no + 1) + " ";
    Feet feet;
    bool isThere = false;
    // Far enough in the past that the first press needn't wait for `again`. Being negative, it
    // also means "not pressed yet" in the tests below.
    double pressedAt = -100;
    // Both are noted before the walk, because the approach and the talk can change what the person
    // does.
    const std::string activity = st::name(activityOf(*other));
    const bool chats = other->isCommunicate;
    // Each turn adds its frame to one of two clocks: `walked` until the player has arrived, `took`
    // from then on. Arriving is never undone, so following a person who walks off counts as
    // waiting. The reference is tested again each turn, as frames have passed since.
    for (float walked = 0; other && meeting.took < patience && walked < longestWalk;) {
        const bool isTalking = partnerOf(player) == other;
        if (isTalking) {
            meeting.answered = true;
            break;
        }
        // Somebody else has begun to talk with the player. They are sent off so that the attempt
        // goes on with the chosen person.
        if (const Ref<Character> somebody = partnerOf(player)) waveOff(player, *somebody);
        const float away = apart(player, *other);
        if (away > (isThere ? reach : near)) {
            feet.walkTowards(player, other->object().position(), thumbs);
        } else {
            isThere = true;
            const float aside = angleBetween(yawOf(player.cameraTransform->forward()),
                                             yawOf(other->object().position() - player.object().position()));
            // Stands still and only turns the view. Less than 15 degrees is left alone, 20 degrees
            // turn at half speed, and 40 or more at full speed.
            thumbs.push(vec2(0), std::abs(aside) < 15 ? 0 : std::clamp(aside / 40, -1.f, 1.f));
        }
        const std::string prompt = player.preAction1 + player.preAction2;
        const bool isOffered = (prompt.find(number) != prompt.npos && prompt.find("(A)Talk") != prompt.npos) ||
                               prompt.find("reward") != prompt.npos;  // the principal's prompt comes first
        // The player has read the countdown by now.
        const bool mustWait = pressedAt > 0 && prompt.find("(A)Talk in ") != prompt.npos;
        // The first press ignores a countdown, and later ones wait until it is gone. A press also
        // counts as arriving, so `took` runs from here even if the player is farther away than
        // `near`.
        if (isOffered && !mustWait && timeNow() - pressedAt > again) {
            isThere = true;
            pressedAt = timeNow();
            pressA(thumbs);
            meeting.what = "never said anything";
        } else if (isThere && timeNow() - pressedAt > again) {
            // Overwritten as long as no talk is offered, so the report shows the last obstacle
            // before the player gave up.
            meeting.what = std::string(partnerOf(*other) ? "talks with others" : "is free") +
                           ", and the screen says \"" + oneLine(prompt) + "\"";
        }
        if (other->fukidasi && pressedAt > 0 && timeNow() - pressedAt < 1 && !other->fukidasi->text().empty())
            meeting.what = oneLine(other->fukidasi->text());
        Engine::frame();
        (isThere ? meeting.took : walked) += frameTime;
    }
    // Every way out of the loop leads here. Without it the stick would stay where the last push
    // left it, and the player would walk on.
    thumbs.push(vec2(0), 0);
    if (!meeting.answered && other) {
        char text[140];
        std::snprintf(text, sizeof text, ", %.1f m away, %.2f m higher, %s, player %s at %.0f %.0f %.0f",
                      double(apart(player, *other)),
                      double(other->object().position().y - player.object().position().y),
                      other->isSitdown                        ? "sits"
                      : other->speed > 0.1f && !other->isGoal ? "walks"
                                                              : "stands",
                      player.isSitdown ? "sits" : "stands", double(player.object().position().x),
                      double(player.object().position().y), double(player.object().position().z));
        meeting.what += text;
    }
    meeting.what += ", " + activity + (chats ? ", chatted" : "");
    if (partnerOf(player)) player.main->onButtonClick(int(UiPanel::Talk), 1);  // pays a compliment
    for (int i = 0; i < 60; i++) Engine::frame();
    return meeting;
}

void tell(const Break& now, const std::vector<Meeting>& meetings) {
    int answered = 0;
    // The limits include each other, so these counts can't be added up.
    const auto within = [&](float seconds) {
        return int(
            std::ranges::count_if(meetings, [&](const Meeting& one) { return one.answered && one.took <= seconds; }));
    };
    float sum = 0;
    const Meeting* worst = nullptr;
    for (const Meeting& one : meetings) {
        answered += one.answered;
        // People who never answered count with the time spent on them: 2 s with an answer and 30 s
        // without make an average of 16 s.
        sum += one.took;
        if (!worst || one.took > worst->took) worst = &one;
    }
    // The divisor is at least 1, so a break without any meeting prints an average of 0.
    std::printf(
        "%-14s %2zu spoken to, %2d talk at once, %2d within %.0f s, %2d within %.0f s, %2zu never; %4.1f s on average",
        now.name, meetings.size(), within(atOnce), within(soon), double(soon), within(inTime), double(inTime),
        meetings.size() - size_t(answered), double(sum / float(std::max<size_t>(meetings.size(), 1))));
    if (worst) std::printf("; longest %.0f s: %s (%s)", double(worst->took), worst->name.c_str(), worst->what.c_str());
    std::puts("");
    std::fflush(stdout);
}

struct Manner {
    std::string device = "gamepad";
    bool oneByOne = false, asBoy = false;
    int weekday = 0;
};
// Words may come in any order, and a later one replaces an earlier one of its kind. What isn't
// "all", "boy" or a number is taken as the device.
Manner mannerOf(std::span<const std::string> words) {
    Manner how;
    for (const std::string& word : words) {
        if (word == "all")
            how.oneByOne = true;
        else if (word == "boy")
            how.asBoy = true;
        else if (std::isdigit(word[0]))
            how.weekday = std::atoi(word.c_str());
        else
            how.device = word;
    }
    return how;
}
}  // namespace

void sayFirstWords(Main& main, std::span<const std::string> words) {
    constexpr size_t many = 10;
    const Manner how = mannerOf(words);
    Thumbs thumbs(how.device);
    main.noZombie = true;
    if (how.asBoy) beOfSex(*person(Character::playerNo), 1);
    // 0 is also the default, so naming it changes nothing and the current day goes on.
    if (how.weekday > 0) beginDay(main, how.weekday);
    for (const Break& now : breaks) {
        Character& player = *person(Character::playerNo);
        // The first break starts right away, without the autopilot. Before the others the same
        // call comes ahead of the wait and after it, so the two must stay a pair.
        if (now.from > breaks[0].from) {  // the autopilot goes to the lessons
            switchAutopilot(player);
            while (main.datetime < now.from) Engine::frame();
            switchAutopilot(player);
            player.itemDelete();  // or (A) would use the thing in the hand
        }
        // New for each break, so somebody met in the morning can be spoken to again at lunch.
        std::set<int> met;
        std::vector<Meeting> meetings;
        // The clock is checked only between meetings. One that begins just before the end of the
        // break is still finished and counted.
        while (main.datetime < now.until && meetings.size() < many) {
            const Ref<Character> other = nextOne(player, met);
            if (!other) {
                // Nobody suitable is near. Time must pass here, or neither the clock nor the
                // people would move and the loop wouldn't end.
                Engine::frame();
                continue;
            }
            // Noted before the attempt, so a person who doesn't answer isn't chosen again in this
            // break.
            met.insert(other->no);
            meetings.push_back(speakTo(player, other, thumbs));
            if (how.oneByOne)
                std::printf("    %4.1f s %-3s %s (%s)\n", double(meetings.back().took),
                            meetings.back().answered ? "yes" : "no", meetings.back().name.c_str(),
                            meetings.back().what.c_str());
        }
        tell(now, meetings);
    }
}
