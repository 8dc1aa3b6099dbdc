// People left by the player in places without a path get back to the others before they starve.
#include "days/players_life.h"
#include "engine/nav/navigation.h"

namespace {
/// One point of each roof, hedge or platform on which people can walk, but from which no path leads to the town.
std::vector<vec3> placesWithoutWay(vec3 town) {
    constexpr float around = 140, highest = 30, step = 2;
    std::vector<vec3> found;
    for (float x = -around; x < around; x += step)
        for (float z = -around; z < around; z += step)
            for (float y = 1; y < highest; y++) {
                vec3 ground;
                if (!nav::nearest({x, y, z}, 0.5f, ground) || nav::canReach(ground, town)) continue;
                if (std::none_of(found.begin(), found.end(), [&](vec3 one) { return nav::canReach(one, ground); }))
                    found.push_back(ground);
            }
    return found;
}
}  // namespace

TEST_CASE("people stranded on roofs can reach the town again within two game hours" * doctest::skip(slow)) {
    Life life;
    const vec3 town = landmark(life.player().main2, mark::busStopTown)->position();
    const std::vector<vec3> places = placesWithoutWay(town);
    REQUIRE(places.size() > 40);
    life.pass(11);
    life.main->leapTo(clockAt(15, 5));  // this counts for nobody as waiting
    life.pass(3);
    std::vector<std::pair<Character*, vec3>> left;
    for (Character& who : everybody()) {
        if (left.size() == places.size() || !isFree(who) || isPlayer(who) || who.object().parent()) continue;
        send(who, st::freetime);
        left.push_back({&who, places[left.size()]});
        putAt(who, left.back().second);
    }
    REQUIRE(left.size() > 40);
    Character& companion = *left.back().first;
    putAt(life.player(), places.back());
    putAt(companion, places.back());
    left.pop_back();
    auto passHour = [&] {
        for (const float until = life.main->datetime + clockAt(1); life.main->datetime < until; life.pass(1))
            std::erase_if(left, [&](const auto& one) { return nav::canReach(one.first->object().position(), town); });
    };
    passHour();
    REQUIRE(left.size() > 30);
    Character &one = *left[0].first, &other = *left[1].first;  // who talk on one roof wait no longer
    putAt(other, one.object().position());
    one.timer2 = other.timer2 = 0;
    REQUIRE(startTalk(one, other));
    passHour();
    for (const auto& [who, place] : left) {
        CAPTURE(place.x);
        CAPTURE(place.y);
        CAPTURE(place.z);
        CHECK(!"is back");
    }
    CHECK(apart(companion, life.player()) < 10);
}
