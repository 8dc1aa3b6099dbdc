// A weekend that runs without a player: all places have visitors, people spend it in different ways, and on Monday they
// are back at school.
#include <doctest/doctest.h>

#include <array>
#include <map>

#include "character/everybody.h"
#include "core/first_day.h"
#include "costume/outfits.h"
#include "players_life.h"
#include "world/animals/animals.h"

namespace {
// Pairs the name shown in the report with the flag that is set while a person is there. The flags
// are pointers to members, read as who.*places[i].second, and the array of counts takes its size
// from this table, so a new row is counted and checked without other changes.
constexpr std::pair<const char*, bool Character::*> places[] = {{"beach", &Character::inBeach},
                                                                {"slope", &Character::inSki},
                                                                {"baths", &Character::inOnsen},
                                                                {"shrine", &Character::inShrine},
                                                                {"amusement park", &Character::inAmuse}};
constexpr int sunday = 6;
}  // namespace

TEST_CASE("students spend the weekend differently and are back in uniform on Monday" * doctest::skip(slow)) {
    FirstDay game;
    game.play();
    Main& main = *game.main;
    // Day 6 - 2 = 4 is Friday. Midnight then passes in ordinary frames, and the wait ends as soon
    // as the day reaches 5.
    main.day = sunday - 2;
    main.leapTo(clockAt(23, 55));
    while (main.day < sunday - 1) Engine::frame();
    main.leapTo(clockAt(6, 55));
    Main::speed4 = 7;
    // Counts samples, not visitors: one person seen at the beach in three samples adds 3.
    std::array<int, std::size(places)> visits{};
    std::map<int, std::vector<int>> weekends;  // the activities of each student, in order
    while (main.day <= sunday) {
        Engine::frame();
        if (frameNumber() % 60) continue;
        for (Character& who : everybody()) {
            if (who.type != student || who.no == Character::playerNo) continue;
            for (size_t i = 0; i < std::size(places); i++) visits[i] += who.*places[i].second;
            std::vector<int>& done = weekends[who.no];
            // Only a change of activity is stored: the states 4, 4, 7, 4 seen in a row become 4,
            // 7, 4. So a longer stay alone doesn't make two weekends different.
            if (done.empty() || done.back() != who.state) done.push_back(who.state);
        }
    }
    for (size_t i = 0; i < std::size(places); i++) {
        MESSAGE(std::string(places[i].first) << ": " << visits[i]);
        CHECK(visits[i] > 0);
    }
    for (auto one = weekends.begin(); one != weekends.end(); ++one)
        for (auto other = std::next(one); other != weekends.end(); ++other) CHECK(one->second != other->second);

    for (Ref<Goat> goat : everyOf<Goat>()) CHECK(flatDistance(goat->object().position(), goat->home) < 20);
    for (Ref<cat> one : everyOf<cat>()) CHECK(glm::distance(one->object().position(), one->homePos) < 45);

    // The loop above ended when the day went past 6, so this is Monday morning, still at the
    // raised speed.
    main.leapTo(clockAt(6, 55));
    while (main.datetime < clockAt(8, 20)) Engine::frame();
    int pupils = 0, dressed = 0;
    for (Character& who : everybody())
        if (who.type == student && who.no != Character::playerNo) {
            CAPTURE(who.no);
            CAPTURE(std::string(st::name(who.state)));
            // The inner parentheses are needed because doctest can't split an expression with ||
            // into its two sides.
            CHECK((who.shoes == 1 || who.taikuNo));  // some have sports outside, and came late
            pupils++;
            dressed += who.isUniform(who.no) || who.taikuNo;
        }
    CHECK(dressed == pupils);
    // The speed is static, so it would stay at 7 for the tests that run after this one.
    Main::speed4 = 1;
}

TEST_CASE("a student in a yukata puts the school bag down before bathing") {
    Life life;
    life.main->leapTo(clockAt(16, 30));
    life.pass(2);  // until people have reached where they are at that hour
    for (const auto& [outing, place] : {std::pair(st::onsen, mark::girlsBathChanging), {st::sea, mark::beach}}) {
        CAPTURE(std::string(st::name(outing)));
        Ref<Character> girl;
        // The search doesn't stop at the first match, so the last suitable student is used.
        for (Character& one : everybody())
            if (one.type == student && !one.sex && takesOutfits(one.model) && one.no != Character::playerNo) girl = one;
        REQUIRE(girl);
        life.main->warp(*girl, landmark(girl->main2, place)->position());
        girl->takeBag();
        // Without a bag in her hand here, the check at the end that it is gone would prove
        // nothing.
        REQUIRE(girl->holdItem2);
        girl->model = build::usualInDress;
        girl->cosNo = dresses::yukata;
        life.main->costumeChangePlus(girl->no);
        life.pass(0.5f);
        send(*girl, outing);
        CHECK(life.within(30, [&] { return girl->wornNo == girls::anyBathingSuit; }));
        CHECK(!girl->holdItem2);
    }
}
