// Nobody's head comes close to the hips of a standing person, and people walk round each other.
#include "character/bystanders.h"

#include "character/poses.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "npc/room.h"

namespace {
// Number 2 plays the player and number 5 the other person, one metre apart along z.
struct Two : Room {
    Ref<Character> player, other;
    Two() {
        layFloor();
        player = add(2, {}, {0, 0, 0});
        other = add(5, {}, {0, 0, 1});
        frames(2);
        for (const Ref<Character>& who : {player, other}) who->main = main, who->main2 = landmarks;
    }
};
}  // namespace

TEST_CASE_FIXTURE(Two, "the player walks past others, not through them") {
    const vec3 ahead(0, -2, 3);
    other->anim->set("speed", 0);  // the walker stops in front of a person, or walks round them
    other->object().setPosition(vec3(0));
    vec3 place(0, 0, -2);
    float least = 1, longest = 0;
    // A straight walk over these 3 m takes 1 s at 3 m/s, so a time between 1.3 and 2 s shows that
    // the walker is held up but doesn't get stuck. The limit of 3 s ends the loop for one who
    // does.
    for (constexpr float step = 1 / 60.f; place.z < 1 && longest < 3; longest += step) {
        player->object().setPosition(place);
        const vec3 way = pastOthers(*player, ahead);
        place += vec3(way.x, 0, way.z) * step;
        least = std::min(least, flatDistance(place, vec3(0)));
    }
    CHECK(least > 0.4f);
    CHECK(longest < 2);
    CHECK(longest > 1.3f);

    place = {0.3f, 0, -1};  // walking straight at the middle of a person ends at arm's length
    for (int step = 0; step < 180; step++) {
        player->object().setPosition(place);
        // The direction is taken anew from the current place, so the walker aims at the person
        // again after a sidestep. 180 steps are 3 s, enough for 9 m where only about 1 m lies
        // between them.
        const vec3 way = pastOthers(*player, 3.f * normalized(-place));
        place += vec3(way.x, 0, way.z) / 60.f;
    }
    CHECK(flatDistance(place, vec3(0)) > 0.33f);

    player->object().setPosition(vec3(0));
    other->anim->set("speed", 1);
    // The way bends to the side opposite the person: at 0.2 way.x is below -0.8, at -0.2 above
    // 0.8. A person dead ahead counts like one on the positive side. The horizontal speed of 3 is
    // turned, not reduced.
    for (float aside : {0.f, 0.2f, -0.2f}) {
        CAPTURE(aside);
        other->object().setPosition({aside, 0, 0.6f});
        const vec3 way = pastOthers(*player, ahead);
        CHECK(way.x * (aside < 0 ? 1 : -1) > 0.8f);
        CHECK(way.z > 1);
        CHECK(way.y == ahead.y);
        CHECK(std::hypot(way.x, way.z) == doctest::Approx(3));
    }
    // Someone behind, 0.7 m aside or 2 m ahead is no hindrance, and the way must come back exactly
    // as given, hence no tolerance.
    for (vec3 place : {vec3(0, 0, -0.6f), vec3(0.7f, 0, 0.3f), vec3(0, 0, 2)}) {
        other->object().setPosition(place);
        CHECK(pastOthers(*player, ahead) == ahead);
    }
}

TEST_CASE_FIXTURE(Two, "the player steps back out of a person who can't make room") {
    for (const bool canMakeRoom : {false, true}) {
        other->wait = !canMakeRoom;
        for (const float away : {0.1f, 0.6f}) {
            other->object().setPosition({0, 0, away});
            const vec3 way = pastOthers(*player, {0, -2, 0});
            // Comparing two truth values covers all four combinations: only a person 0.1 m away
            // who can't make room causes a push of more than 0.5 m/s.
            CHECK((way.z < -0.5f) == (away < 0.3f && !canMakeRoom));
            CHECK(way.y == -2);
        }
    }
}

TEST_CASE_FIXTURE(Two, "a crouching person's head stays away from the hips of people who stand") {
    takePose(*player, Pose::crouch);
    pass(0.5f);
    CHECK(isBentLow(*player));
    CHECK_FALSE(isBentLow(*other));
    // Measured from the floor below the bent head, not from the player's own position, and read
    // anew at each call because people move while time passes.
    const auto apart = [&] { return flatDistance(belowHead(*player), other->object().position()); };
    // Doctest runs the test case from the top for each subcase, so each begins with a new pair of
    // people and a fresh crouch.
    SUBCASE("who stands there steps back") {
        for (float turn : {0.f, 180.f}) {  // facing the person below, and with the back to them
            CAPTURE(turn);
            other->object().setPose(belowHead(*player) + vec3(0, 0, 0.3f), yaw(turn));
            pass(3);
            CHECK(apart() > (turn == 180 ? 0.8f : 0.55f));
            CHECK(apart() < 1.1f);
        }
    }
    SUBCASE("the way of whoever sneaks up leads round") {
        for (float turn : {0.f, 90.f, 180.f}) {
            CAPTURE(turn);
            other->object().setPose(belowHead(*player) + vec3(0.1f, 0, 0.4f), yaw(turn));
            // Of the 2 m/s towards the standing person less than 0.2 may remain, whereas the way
            // back keeps nearly its full speed, or the player would be stuck there.
            const vec3 ahead(0, 0, 2), way = roundOthers(*player, ahead);
            CHECK(way.z < 0.2f);  // doesn't come nearer
            CHECK(roundOthers(*player, -ahead).z < -1.9f);
        }
        other->object().setPosition(belowHead(*player) + vec3(0, 0, 1.5f));
        CHECK(roundOthers(*player, {0, 0, 2}) == vec3(0, 0, 2));
    }
    SUBCASE("nobody bends down there") {
        const vec3 here = player->object().position();
        // The place is an argument, so it can be judged before anyone goes there: 0.45 m from the
        // person is crowded, 1.05 m is not.
        other->object().setPosition(here + vec3(0, 0, 0.45f));
        CHECK(isCrowded(*player, here));
        CHECK_FALSE(isCrowded(*player, here - vec3(0, 0, 0.6f)));
    }
}

TEST_CASE_FIXTURE(Two, "the player steps away from the face of a person who sits or kneels on the floor") {
    for (Pose pose : {Pose::ground, Pose::kneel}) {
        CAPTURE(int(pose));
        takePose(*other, pose);
        other->isSitdown = pose == Pose::kneel;  // like the guests in the tea room
        pass(1);
        REQUIRE(isBentLow(*other));
        for (float turn : {0.f, 90.f, 180.f}) {
            CAPTURE(turn);
            // Nobody tells the player to walk: put 0.3 m from the head on three sides, they have
            // to leave by themselves within 2 s.
            player->object().setPosition(belowHead(*other) + yaw(turn) * vec3(0, 0, 0.3f));
            pass(2);
            CHECK(flatDistance(player->object().position(), belowHead(*other)) > 0.6f);
        }
    }
}

TEST_CASE_FIXTURE(Two, "the player walks round a person who sits on the ground or squats") {
    SUBCASE("in the sand") { takePose(*other, Pose::ground); }
    SUBCASE("squats") { takePose(*other, Pose::squat); }
    pass(1);
    const vec3 ahead(0, 0, 2);
    for (Pose pose : {Pose::stand, Pose::crouch}) {
        CAPTURE(int(pose));
        takePose(*player, pose);
        pass(0.5f);
        const auto wayFrom = [&](float away) {
            player->object().setPosition(belowHips(*other) - vec3(0, 0, away));
            // A crouching player is steered by roundOthers, a standing one by pastOthers, and both
            // must obey the same two distances.
            return pose == Pose::crouch ? roundOthers(*player, ahead) : pastOthers(*player, ahead);
        };
        CHECK(wayFrom(0.45f).z < 0.2f);
        CHECK(wayFrom(1) == ahead);
    }
}

TEST_CASE_FIXTURE(Two, "a dancer and a person close beside them move apart") {
    for (const bool dancesAlong : {false, true}) {
        CAPTURE(dancesAlong);
        for (const Ref<Character>& who : {player, other}) {
            const bool dances = who == player || dancesAlong;
            who->anim->fadeTo(dances ? "Dance" : "idle");
            who->isPoseDanceAnime = dances;
        }
        player->object().setPosition({0, 0, 0});
        other->object().setPosition({0, 0, 0.8f});
        // From 0.8 m they have to get beyond 1.1 m, and moving apart may neither end a dance nor
        // start one.
        pass(3);
        CHECK(flatDistance(player->object().position(), other->object().position()) > 1.1f);
        CHECK(other->anim->playing("Dance") == dancesAlong);
    }
}

TEST_CASE_FIXTURE(Two, "people make room for a person carried in the player's arms") {
    const Ref<Character> carried = add(6, {}, {0.5f, 0, 0});
    carried->main = main, carried->main2 = landmarks;
    pass(0.2f);
    carry(*player, *carried);
    other->object().setPosition({0, 0, 0.6f});
    pass(3);
    // The distance below only means something while the player's arms are still full.
    REQUIRE(player->isDakko == carried->no);
    CHECK(flatDistance(player->object().position(), other->object().position()) > 0.9f);
}
