// Every activity after school is interrupted by every accident. The next morning nobody is still held, lies on the
// ground, hangs on somebody or holds what belongs to others, and the class is complete.
#include <doctest/doctest.h>

#include <cstdlib>
#include <map>

#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "combat/harm.h"
#include "core/first_day.h"
#include "engine/base/random.h"
#include "npc/requests.h"
#include "pastimes.h"
#include "world/landmarks.h"

namespace {
struct Interruption {
    const char* name;
    void (*comes)(Character& who);
    void (*ends)(Character& who) = nullptr;  ///< called a minute later
};
constexpr Interruption interruptions[] = {
    {"a blow",
     [](Character& who) { takeHarm(who, harm::blow, {.by = -1, .at = who.object().position(), .damage = 5}); }},
    {"death", [](Character& who) { who.kill({0, 0, 1}, 3); }, [](Character& who) { who.Heal(who.no); }},
    {"ice", [](Character& who) { cover(who, Cover::ice); }, [](Character& who) { uncover(who); }},
    {"sleep", [](Character& who) { fallAsleep(who); }},
    {"a call", [](Character& who) { send(who, st::Call, who.object().position() + vec3(1, 0, 0)); }},
    {"a leap across the map", [](Character& who) { who.main->warp(&who, landmark(who.main2, mark::gym)->position()); }},
    {"a flight", [](Character& who) { send(who, st::escape2); }},
};
constexpr size_t kinds = std::size(interruptions);
}  // namespace

TEST_CASE("students whose activity was interrupted are in class the next morning" * doctest::skip(slow)) {
    const char* asked = std::getenv("SEED");  // a study tries several seeds
    const size_t seed = asked ? size_t(std::atoi(asked)) : 0;
    FirstDay day;
    day.play();
    seedRandom(unsigned(seed));
    Main& main = *day.main;
    auto until = [&](int date, float clock) {
        while (main.day < date || (main.day == date && main.datetime < clock)) Engine::frame();
    };
    main.leapTo(clockAt(15, 5));
    day.pass(3);
    std::map<int, std::string> tried;
    std::map<int, size_t> kindOf;
    size_t next = seed;
    for (Character& who : everybody()) {
        if (who.type != student || who.no == main.playerNo || !isFree(who)) continue;
        const int activity = pastimes[next % std::size(pastimes)];
        kindOf[who.no] = (next / 3 + seed) % kinds;
        tried[who.no] = std::string(st::name(activity)) + " and " + interruptions[kindOf[who.no]].name;
        send(who, activity);
        next++;
    }
    REQUIRE(tried.size() > 30);
    until(0, clockAt(16, 30));
    for (auto& [no, kind] : kindOf)
        if (Ref<Character> who = person(no); who && !who->isDead && !who->isExit) interruptions[kind].comes(*who);
    until(0, clockAt(16, 40));
    for (auto& [no, kind] : kindOf)
        if (Ref<Character> who = person(no); who && interruptions[kind].ends) interruptions[kind].ends(*who);
    Main::speed4 = 5;
    until(1, clockAt(7, 10));
    Main::speed4 = 1;
    until(1, clockAt(8, 28));  // at the end of the first lesson, when latecomers are there, too
    for (auto& [no, what] : tried) {
        const Character& who = *person(no);
        INFO("#" << no << ", " << what << ", now " << std::string(st::name(who.state)));
        CHECK(!who.isDead);
        CHECK(!who.zomFlag);
        CHECK(!who.freeze);
        CHECK(!who.wait);
        CHECK(who.isDakkoed < 0);
        CHECK(main.barber != no);
        CHECK(main.clothes != no);
        if (who.taikuNo) continue;  // this class is in the cooking room or on the sports field
        CHECK(flatDistance(main.getMyDesk(no)->position(), who.object().position()) < 2);
    }
}
