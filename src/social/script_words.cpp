// What a script says and asks about people and each other.
//     rate 5 7 150                     what #5 thinks of #7, from now on
//     couple 5 7
//     wish 5 Onigiri                   #5 has asked the player for it
//     carry Onigiri                    into the player's empty hand
//     meet 5 7                         #5 begins to talk with #7
//     approach 5                       the player stands before #5, who stays and has time
//     expect rating 5 7 > 10           also: lover, talkingTo, wishes
//     print company                    who comes along with the player, how far away, and what keeps them
#include <cstdlib>

#include "character/claims.h"
#include "character/everybody.h"
#include "core/script_people.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/scene/loader.h"
#include "engine/scene/scene.h"
#include "engine/script/script.h"
#include "items/holding.h"
#include "social/affection.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/ratings.h"
#include "town/furniture.h"

namespace {
using script::Words;

/// A free place to talk to this person: on the same floor, in front of them or where nobody else is as near.
vec3 placeBefore(const Character& who) {
    // Eight directions are tried, beginning straight ahead. Room is cut off at 1.2 and has to be
    // strictly larger to win, so the place in front is kept if it can be reached and nobody stands
    // within 1.2 of it. With somebody 0.5 away from it, a later direction with 1.2 free replaces
    // it. If no direction can be walked, the result is still the place ahead.
    constexpr float near = 0.8f, enough = 1.2f;
    const vec3 there = who.object().position(), ahead = who.object().forward() * near;
    vec3 best = there + ahead;
    float most = 0;
    for (float turn = 0; turn < 360; turn += 45) {
        const vec3 place = there + yaw(turn) * ahead;
        if (glm::distance(nav::walkStraight(there, place), place) > 0.2f) continue;  // a wall or stairs
        float room = enough;
        // The player is left out because they are about to be moved here. The person's own
        // distance is the same for all eight places and would decide nothing.
        for (const Character& one : everybody())
            if (one.no != who.no && !isPlayer(one))
                room = std::min(room, glm::distance(one.object().position(), place));
        if (room > most) most = room, best = place;
    }
    return best;
}

/// Keeps a person in place for some seconds.
Routine<> stay(Ref<Character> who) {
    // The hold lasts as long as this object, which lives in the routine until the three seconds
    // are over.
    const Holding still(*who, &Character::wait);
    co_await seconds(3);
}

// An unknown person gives an empty text, which a script can tell from a number such as -1.
void aboutOne(const char* name, int (*answer)(const Character&)) {
    script::addFact(name, [answer](const Words& words) {
        Ref<Character> who = named(words, 0);
        return who ? std::to_string(answer(*who)) : std::string();
    });
}
void betweenTwo(const char* name, void (*act)(Character&, Character&, const Words&)) {
    script::addStep(name, [act](const Words& words) -> std::string {
        Ref<Character> one = named(words, 0), other = named(words, 1);
        if (!one || !other) return "who, and whom?";
        act(*one, *other, words);
        return "";
    });
}

// Initialising this constant registers the words. The lambdas look people up when a script runs
// them, since nobody need exist yet at this point.
const bool registered = [] {
    betweenTwo("rate", [](Character& one, Character& other, const Words& words) {
        const float wanted = words.size() > 2 ? std::strtof(words[2].c_str(), nullptr) : 0;
        // changeRating adds, so the difference is passed: from 30 to 150 it is +120. Its limits
        // apply, so 900 ends at 700. A missing number counts as 0.
        changeRating(one, other, wanted - rating(one, other.no));
    });
    betweenTwo("couple", [](Character& one, Character& other, const Words&) { becomeLovers(one, other); });
    betweenTwo("meet", [](Character& one, Character& other, const Words&) {
        if (startTalk(one, other)) stepBefore(one, other);
    });
    script::addStep("approach", [](const Words& words) -> std::string {
        Ref<Character> player = person(Character::playerNo), who = named(words, 0);
        if (!player || !who) return "whom?";
        for (Character& one : everybody()) one.timer2 = std::max(one.timer2, 10.f);  // prevents interruptions
        who->stopTaklingEachOther();
        // Has to follow the loop, which has just raised this person's timer as well.
        who->timer2 = 0;
        who->lastCommunicateNo = -1;
        who->power = 100;
        who->start(stay(who));
        player->main->warp(player, placeBefore(*who));
        // Comes after the warp, because the direction depends on where the player now stands.
        player->LookAtNow2(who->object().position());
        return "";
    });
    script::addStep("wish", [](const Words& words) -> std::string {
        Ref<Character> who = named(words, 0);
        // With fewer than two words the search is skipped, so that words[1] isn't read past the
        // end. The name has to match exactly.
        const auto food = words.size() < 2 ? Character::foods.end()
                                           : std::find(Character::foods.begin(), Character::foods.end(), words[1]);
        if (!who || food == Character::foods.end()) return "who wants what?";
        who->wantAny = int(food - Character::foods.begin());
        return "";
    });
    script::addStep("carry", [](const Words& words) -> std::string {
        Ref<Character> player = person(Character::playerNo);
        if (!player || words.empty()) return "carry what?";
        const std::vector<std::string> models = storedModels();
        const bool isFood = std::find(models.begin(), models.end(), "foods/" + words[0]) != models.end();
        // `held` is a reference of its own, so the furniture can still be deleted after the hand
        // has let go of it.
        if (const ObjectRef held = player->holdItem; isFurniture(held)) {
            emptyHand(*player);
            player->main->deleteKagu(held);
        } else if (held) {
            player->itemDelete();
        }
        // Onigiri becomes foods/Onigiri if such a model is stored. Otherwise the word is used as
        // it stands, as for furniture.
        const ObjectRef thing = create(isFood ? "foods/" + words[0] : words[0]);
        if (isFurniture(thing)) {
            carryFurniture(*player, thing);
            player->main->addKagu(thing);
        } else {
            player->takeInHand(thing);
        }
        return player->holdItem ? "" : "there is no " + words[0];
    });
    script::addFact("rating", [](const Words& words) {
        Ref<Character> one = named(words, 0), other = named(words, 1);
        return one && other ? formatNumber(double(rating(*one, other->no)), 1) : std::string();
    });
    script::addFact("company", [](const Words&) {
        Ref<Character> player = person(Character::playerNo);
        std::string all;
        // Also lists those who have the player as leader while comesAlong is false, so that their
        // state shows what keeps them.
        for (const Character& who : everybody())
            if (player && who.no != player->no && (comesAlong(who, *player) || who.leaderNo == player->no))
                all += "#" + std::to_string(who.no) + " " +
                       formatNumber(double(glm::distance(who.object().position(), player->object().position())), 1) +
                       " m " + std::string(st::name(who.state)) + ", ";
        return all;
    });
    aboutOne("lover", [](const Character& who) { return who.lover; });
    aboutOne("talkingTo", [](const Character& who) { return who.talkingNo; });
    // This is the index in foods, not the name: after "wish 5 Onigiri" it is Onigiri's position in
    // that list.
    aboutOne("wishes", [](const Character& who) { return who.wantAny; });
    return true;
}();
}  // namespace
