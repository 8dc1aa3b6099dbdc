// A match on an empty court.
#include "engine/render/effects.h"
#include "npc/room.h"

namespace {
struct Court : Room {
    Ref<Character> one, other, third;
    Court() {
        static const nav::Bytes mesh = [] {
            nav::Ground g;
            g.addBox({-103, -0.25f, -65}, {30, 0.5f, 40});
            return nav::buildMesh(g);
        }();
        REQUIRE(nav::use(mesh));
        const ObjectRef marks = landmarks->object().childNamed("wayPoints");
        createObject("61 beside", marks)->setPosition({-93, 0, -65});
        createObject("62 first", marks)->setPosition({-103.5f, 0, -52.5f});
        createObject("63 second", marks)->setPosition({-103.5f, 0, -77.5f});
        landmarks->onStart();
        one = come(5);
        for (int i = 0; i < 600 && main->tennisPlayer1 != 5; i++) frames(1);
        other = come(6);
    }
    Ref<Character> come(int slot) {
        Ref<Character> who = add(slot, {}, {-94, 0, -65});
        frames(1);
        who->timer5 = 1e6f;
        who->state = st::toTennisClub;
        who->newGoal();
        return who;
    }
    /// Plays until so many points are won in all. The winners call the score: "3 vs 4".
    template <class F>
    std::array<int, 2> play(int points, F&& each) {
        std::array<int, 2> score{};
        for (int left = 4000 * 60 * points / 10; score[0] + score[1] < points && left > 0; left--) {
            frames(1);
            each();
            for (const Ref<Character>& who : {one, other, third}) {
                if (!who) continue;
                who->urine = who->hungry = 0;
                const std::string text = who->fukidasi->text();
                const size_t line = std::min(text.find('\n'), text.size());
                int a = 0, b = 0;
                if (std::sscanf(text.c_str() + line, "%d vs %d", &a, &b) == 2 && a + b > score[0] + score[1])
                    score = {a, b};
            }
        }
        return score;
    }
    /// Waits until the ball flies over the net towards the second player.
    void awaitBallOverNet() {
        for (float before = netAt, z = netAt; before <= netAt || z > netAt; z = main->tball1->position().z)
            before = z, frames(1);
    }
    float netAt = -65;
};
}  // namespace

TEST_CASE_FIXTURE(Court, "both tennis players win points, and the ball flies over the net") {
    vec3 before(0);
    float lowest = 100;
    const auto [first, second] = play(24, [&] {
        const vec3 at = main->tball1 ? main->tball1->position() : vec3(0);
        if ((at.z < netAt) != (before.z < netAt) && std::abs(at.z - before.z) < 1) lowest = std::min(lowest, at.y);
        before = at;
    });
    CHECK(first >= 4);
    CHECK(second >= 4);
    CHECK(lowest > 1);
    CHECK(lowest < 10);
}

TEST_CASE_FIXTURE(Court, "the player can join a tennis match, and wins by running to the ball") {
    Ref<Character> player = add(Character::playerNo, {}, {-103.5f, 0, -77.5f});
    frames(1);
    player->inTennisCourt = true;
    const auto [server, guest] = play(50, [&] {
        if (!main->tball1) return;
        constexpr float run = 4.5f / 60;
        vec3 at = player->object().position();
        at.x = moveTowards(at.x, main->tball1->position().x, run);
        player->object().setPosition(at);
    });
    CHECK(guest > server);
    CHECK(other->object().position().x > -96);  // has made room for the guest
}

TEST_CASE_FIXTURE(Court, "a player who joins a tennis match loses no point for a ball that was already in the air") {
    play(1, [] {});
    Ref<Character> player = add(Character::playerNo, {}, {-98, 0, -75});
    awaitBallOverNet();
    one->showTalkText("");
    player->inTennisCourt = true;
    frames(120);
    CHECK(one->fukidasi->text().find("vs") == std::string::npos);
}

TEST_CASE_FIXTURE(Court, "the tennis ball stands still while the game is paused") {
    play(1, [] {});
    awaitBallOverNet();
    const vec3 there = main->tball1->position();
    main->pause = true;
    frames(120);
    CHECK(main->tball1->position() == there);
    main->pause = false;
    frames(5);
    CHECK(main->tball1->position().z < there.z);
}

TEST_CASE_FIXTURE(Court, "a student who waits alone on the tennis court can play against the player") {
    other->isExit = true;
    other->stopAll();
    add(Character::playerNo, {}, {-103.5f, 0, -77.5f})->inTennisCourt = true;
    const auto [server, guest] = play(2, [] {});
    CHECK(server + guest >= 2);
}

TEST_CASE_FIXTURE(Court, "a waiting student takes the place of a tennis player who leaves") {
    play(1, [] {});
    third = come(7);
    SUBCASE("the one who serves") {}
    SUBCASE("the one who answers") { std::swap(one, other); }
    for (int i = 0; i < 900 && main->tennisPlayer1b != 7; i++) frames(1);
    REQUIRE(main->tennisPlayer1b == 7);
    one->isExit = true;
    one->stopAll();
    frames(1);
    const vec3 left = one->object().position();
    const auto [a, b] = play(3, [] {});
    CHECK(a + b >= 3);
    CHECK(one->object().position() == left);
    CHECK(main->tennisPlayer1 + main->tennisPlayer2 == 7 + other->no);
}

TEST_CASE_FIXTURE(Court, "tennis goes on after a bell broke off the match that the player was joining") {
    play(1, [] {});
    Ref<Character> player = add(Character::playerNo, {}, {-99, 0, -58});  // has to go to the other half of the court
    player->inTennisCourt = true;
    frames(300);
    for (const Ref<Character>& who : {one, other}) who->stopAll(), who->giveBackClaims();
    frames(60 * 15);
    player->inTennisCourt = false;
    for (const Ref<Character>& who : {one, other}) who->newGoal();
    const auto [first, second] = play(2, [] {});
    CHECK(first + second >= 2);
}

TEST_CASE_FIXTURE(Court, "on a day off, a student who finds no tennis partner gives up after a while") {
    for (const Ref<Character>& who : {one, other}) who->stopAll(), who->giveBackClaims();
    main->day = 5;
    one = come(8);
    frames(60 * 60);
    CHECK(one->state == st::toTennisClub);
    frames(60 * 60);
    CHECK(one->state != st::toTennisClub);
    CHECK(main->tennisPlayer1 < 0);
}
