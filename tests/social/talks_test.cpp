// Talks: two people hold one together, and other talks don't end with it. Ratings stay within their limits.
#include <doctest/doctest.h>

#include "character/bystanders.h"
#include "character/poses.h"
#include "character/steps.h"
#include "character/walking.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "npc/room.h"
#include "social/affection.h"
#include "social/closeness.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/games.h"
#include "social/onlookers.h"
#include "social/presents.h"
#include "social/ratings.h"
#include "social/rumours.h"
#include "social/talk_window.h"
#include "social/together.h"
#include "town/pastimes.h"

namespace {
/// People who stand about idle, an arm's length from each other.
struct Party : Room {
    // Filled in the order of the numbers passed to add, so the cases can write a literal 3 in a
    // rating and mean party[3].
    std::vector<Ref<Character>> guests;
    Ref<Character>& operator[](size_t no) { return guests[no]; }
    explicit Party(int count = 4, const Kind& kind = {}) {
        // With four people the places along x are 0, 0.8, 1.6 and 2.4 metres. Persons 0 and 2 are
        // thus equally far from person 1, which matters wherever somebody picks the nearest.
        for (int no = 0; no < count; no++) guests.push_back(add(no, kind, {0.8f * float(no), 0, 0}));
        // The first frame passes before the reset below, so that stopAll and the idle state also
        // override whatever people began during it.
        frames(1);
        for (Ref<Character>& who : guests) {
            who->stopAll();
            who->state = st::idle;
            // The pause in seconds before the next talk, which runs down with time. Cases that
            // want people to talk of their own accord set it to 0 first; startTalk goes ahead in
            // spite of it.
            who->timer2 = 50;  // nobody starts a talk
            who->isGoal = true;
        }
    }
};
}  // namespace

TEST_CASE("officers salute each other unless one of them is driving") {
    for (bool drives : {true, false}) {
        CAPTURE(drives);
        Party party(2, {.type = sakura, .model = build::officer, .body = "Velmora/Sakura_noRagNPC"});
        Character &one = *party[0], &other = *party[1];
        one.stopTaklingEachOther();
        other.object().setPosition({1.5f, 0, 0});
        other.isMobile = drives;
        one.timer2 = one.timer7 = 0;
        // The distances are taken again after the move, before talkNearest looks for somebody
        // close.
        one.getAllDist();
        one.talkNearest();
        // A salute shows as freeze on both officers, although only one of them called talkNearest.
        // If the other drives, neither may be held.
        CHECK(one.freeze == !drives);
        CHECK(other.freeze == !drives);
    }
}

TEST_CASE("while zombies are about, people chat only far from the player") {
    Party party(3);
    Character &one = *party[0], &other = *party[1], &player = *party[2];
    party.main->isZombie = true;
    // The two who may chat stay 0.8 m apart while the player stands 10 m or 60 m along x. The 20
    // in the check below merely separates these two rows; it doesn't pin down the exact limit.
    for (const float away : {10.f, 60.f}) {
        player.object().setPosition({away, 0, 0});
        one.timer2 = other.timer2 = 0;
        // -1 stands for nobody. A partner left over from the previous round could hold back the
        // talk that this round expects.
        one.lastCommunicateNo = other.lastCommunicateNo = -1;
        one.getAllDist();
        one.talkNearest();
        CHECK(one.isCommunicate == (away > 20));
    }
}

TEST_CASE("nobody starts a talk with a person who sneaks or is getting up") {
    Party party(2);
    Character &sitter = *party[0], &other = *party[1];
    takePose(sitter, Pose::sit);
    party.frames(60);
    other.object().setPosition({0.5f, 0, 0});
    sitter.timer2 = other.timer2 = 0;
    sitter.lastCommunicateNo = other.lastCommunicateNo = -1;
    CHECK(Talkable(sitter, other));
    takePose(other, Pose::crouch);
    CHECK_FALSE(Talkable(sitter, other));
    takePose(other, Pose::stand);
    // An unreached goal and a speed make walkOn start the sitter on their way, which means getting
    // up first. The refusal is checked in both directions, because it must not matter which of the
    // two would begin.
    sitter.isGoal = false;
    sitter.speed = 1;
    walkOn(sitter);
    CHECK_FALSE(Talkable(sitter, other));
    CHECK_FALSE(Talkable(other, sitter));
}

TEST_CASE("a seated person who gets up for a gift or a hug sits down again afterwards") {
    Party party(2);
    Character& who = *party[0];
    for (const auto& [pose, movement] :
         {std::pair(Pose::sit, "SitDown"), {Pose::type, "typing"}, {Pose::squat, "SitDown3"}}) {
        CAPTURE(movement);
        takePose(who, pose);
        {
            // The pose is given up for as long as this object lives. The inner block ends it, so
            // the checks after the block see the person seated again, with the movement's
            // animation value above zero as proof that the pose is really played.
            const Together both(who, *party[1]);
            CHECK(!isOffFeet(who));
        }
        CHECK(isOffFeet(who));
        CHECK(who.anim->value(movement) > 0);
    }
}

TEST_CASE("people who sit, write, type, lie or bathe aren't turned on their seat, and keep their pose when praised") {
    Party party(2);
    Character &who = *party[0], &other = *party[1];
    for (const Pose pose : {Pose::sit, Pose::write, Pose::type, Pose::seiza, Pose::kneel, Pose::lie, Pose::sleep,
                            Pose::bathe, Pose::soak, Pose::squat, Pose::ground, Pose::stand}) {
        CAPTURE(int(pose));
        const bool stands = pose == Pose::stand;
        takePose(who, pose);
        who.object().setRotation(yaw(180));
        party.frames(30);
        turnTowards(who, other);
        who.sendEval(other.no, 5);
        party.frames(3);
        // Both sides are truth values that must agree. A seated person still faces 180, so the
        // left side is true and so is !stands; a standing one has turned to the other, which makes
        // both false.
        CHECK((angleBetween(who.object().angles().y, 180) == doctest::Approx(0)) == !stands);
        CHECK(who.isAnime("Joy") == stands);
        takePose(who, Pose::stand);
        party.frames(1);
        // One frame after standing up, only four of the twelve poses still report a person getting
        // up. For the rest, lying and bathing included, getsUp must already be false.
        CHECK(getsUp(who) == isOneOf(pose, {Pose::sit, Pose::write, Pose::type, Pose::squat}));  // waits to walk
    }
}

TEST_CASE("people who differ in size stand farther apart when they talk") {
    const struct {
        // The size is height times titan, so {0.7, 1} is a child of 0.7 and {1, 4} a giant of 4,
        // for whom the two must end up 4 to 5 metres apart.
        float height, titan, least, most;  // size of one person, and allowed distance between the two in metres
    } rows[] = {{1, 1, 0.6f, 0.9f}, {0.7f, 1, 0.95f, 1.3f}, {1, 0.3f, 0.9f, 1.6f}, {1, 2, 2, 2.6f}, {1, 4, 4, 5}};
    for (const auto& row : rows)
        for (size_t larger : {0, 1}) {
            CAPTURE(row.height * row.titan);
            CAPTURE(larger);
            Party party(2);
            party[larger]->height = row.height;
            party.main->setTitan(party[larger]->no, row.titan);
            takePose(*party[0], Pose::crouch);
            party.frames(30);
            REQUIRE(startTalk(*party[0], *party[1]));
            stepBefore(*party[0], *party[1]);
            party.frames(240);
            // The index named larger picks who gets the row's size, even if that size is small.
            // The first person starts out crouching and may stay so only before a smaller partner:
            // with 0.7 and larger == 1 the crouch remains, with larger == 0 the small person is
            // the first one and has to stand up.
            const bool isOtherLow = larger == 1 && row.height * row.titan < 1;
            CHECK(party[0]->isCrouch == isOtherLow);
            const float apart = flatDistance(party[0]->object().position(), party[1]->object().position());
            CHECK(apart > row.least);
            CHECK(apart < row.most);
        }
}

TEST_CASE("the end of one talk doesn't end another") {
    Party party;
    Character &player = *party[2], &first = *party[1], &second = *party[3];
    REQUIRE(startTalk(player, first));
    CHECK(partnerOf(first) == &player);
    CHECK_FALSE(startTalk(second, player));  // the player is talking already
    CHECK_FALSE(second.isCommunicate);
    CHECK(second.state == st::idle);

    // Leaving is one-sided: the player is free at once, while the other still counts as talking
    // until their own half ends.
    leaveTalk(player);  // the first person finishes the answer
    CHECK_FALSE(player.isCommunicate);
    CHECK(first.isCommunicate);
    REQUIRE(startTalk(player, second));
    // This late end comes from a former partner. It may reset the first person but must not reach
    // the player, who by now belongs to the second.
    first.stopTaklingEachOther();
    CHECK(first.state == st::idle);
    CHECK(partnerOf(player) == &second);
    // Nobody calls an end here. With the talk's timer run out, the player has to drop a dead
    // partner within two frames.
    second.isDead = true;
    player.talkTimer = 0;
    party.frames(2);
    CHECK_FALSE(player.isCommunicate);
}

TEST_CASE("a seated person gets up after a talk, not during it") {
    Party party(2);
    Character &player = *party[0], &sitter = *party[1];
    sitter.object().setPosition({1.2f, 0, 0});
    constexpr Pastime sitting{1, rest, 2, 2, Pose::sit};
    sitter.start(rest(sitter, sitting));
    party.frames(30);
    REQUIRE(sitter.isSitdown);
    REQUIRE(startTalk(player, sitter));
    // Together with the 30 frames above, the pastime gets four and a half seconds at 60 frames a
    // second. Getting up must wait for the end of the talk and then follow within five frames.
    party.frames(240);
    REQUIRE(sitter.isCommunicate);
    CHECK(sitter.isSitdown);
    player.stopTaklingEachOther();
    party.frames(5);
    CHECK_FALSE(sitter.isSitdown);
}

TEST_CASE("a person who sits on the ground gets up to talk to a standing player") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    takePose(other, Pose::ground);
    party.frames(60);
    // Makes sure the person really is down first, as the last check would otherwise pass without
    // anybody getting up.
    REQUIRE(isBentLow(other));
    REQUIRE(startTalk(player, other));
    party.frames(60);
    CHECK_FALSE(isBentLow(other));
}

TEST_CASE("the end of a talk frees a killer's captive but nobody else who is held") {
    Party party;
    // Both rounds hold the person by freeze, and mayuFlag alone tells the captive apart. After the
    // first round freeze is still set, so the second talk also has to begin with somebody who is
    // held.
    for (bool captive : {false, true}) {
        REQUIRE(startTalk(*party[0], *party[1]));
        party[1]->freeze = true;
        party[1]->mayuFlag = captive;
        party[0]->stopTaklingEachOther();
        CHECK(party[1]->freeze == !captive);
    }
}

TEST_CASE("a follower has time for the player right after talking to others") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    other.power = 100;
    // Person 3 was the last partner and the pause of 50 seconds from Party still runs, so the
    // first request is refused. Following the player is what lets the second one through, even
    // with the power down to 10.
    other.lastCommunicateNo = 3;
    talkTo(player, other);
    CHECK_FALSE(player.isCommunicate);
    send(other, st::FollowMe, player);
    other.power = 10;  // tired from walking, not from talking
    talkTo(player, other);
    CHECK(partnerOf(player) == &other);
    player.stopTaklingEachOther();
    talkTo(player, other);  // but doesn't start the same talk again at once
    CHECK_FALSE(player.isCommunicate);
}

TEST_CASE("a person who asks the player to wait counts down the seconds") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    other.power = 100;
    other.timer2 = 4;
    // Having just talked to the player, the person gets no shortened pause, so it runs in real
    // seconds. After the 90 frames below, 1.5 seconds, 2.5 of the 4 are left and the balloon shows
    // 3.
    other.lastCommunicateNo = player.no;
    talkTo(player, other);
    CHECK(other.fukidasi->text().find("(4") != std::string::npos);
    party.frames(90);
    CHECK(other.fukidasi->text().find("(3") != std::string::npos);
}

TEST_CASE("a talk asked for up to two seconds too early starts by itself") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    other.power = 100;
    const auto wait = [&](int frames) {
        for (int frame = 0; frame < frames; frame++) {
            // The request has to be renewed each frame, because a player who stops addressing
            // somebody soon counts as having turned away.
            player.addressee = other.no, player.addressedAt = timeNow();
            promisedPause(other, player);
            party.frames(1);
        }
    };
    send(other, st::FollowMe, player);
    // For a follower the pause passes ten times as fast, so 50 means a wait of 5 seconds, of which
    // 4 remain after 60 frames.
    other.timer2 = 50, other.lastCommunicateNo = player.no;
    wait(60);
    CHECK(promisedPause(other, player) == doctest::Approx(4).epsilon(0.1));
    // The tenfold speed of a follower ends here, yet the promise already made has to hold: a
    // second later it stands at 3, not at some 40.
    other.stopAll(), other.state = st::idle;  // the end of a visit
    wait(60);
    CHECK(promisedPause(other, player) == doctest::Approx(3).epsilon(0.1));
    // Brings the promise from 3 down to 1.5 seconds, which is inside the two-second margin. The
    // request is therefore kept without starting a talk at once, and the 100 frames after it
    // outlast the remaining 90.
    wait(90);
    talkTo(player, other);
    CHECK_FALSE(player.isCommunicate);
    wait(100);
    CHECK(partnerOf(player) == &other);
    player.stopTaklingEachOther();
    wait(2);
    CHECK(promisedPause(other, player) > 10);  // the pause before the next talk
}

TEST_CASE("a talk asked for too early is dropped when the player turns to somebody else") {
    // Person 1 is the one who was asked, person 0 somebody else. The first round shows that the
    // talk does come about if the player stays, so that its absence in the second has just one
    // cause.
    for (const int named : {1, 0}) {
        CAPTURE(named);
        Party party(3);
        Character &player = *party[2], &other = *party[1];
        other.power = 100;
        other.timer2 = 1.5f, other.lastCommunicateNo = -1;
        player.addressee = other.no, player.addressedAt = timeNow();
        talkTo(player, other);
        REQUIRE_FALSE(player.isCommunicate);
        // 150 frames are 2.5 seconds, longer than the pause of 1.5, so a talk that hasn't begun by
        // then was dropped and isn't merely late.
        for (int frame = 0; frame < 150 && !player.isCommunicate; frame++) {
            player.addressee = party[size_t(named)]->no, player.addressedAt = timeNow();
            party.frames(1);
        }
        CHECK((partnerOf(player) == &other) == (named == 1));
    }
}

TEST_CASE("a person the player waves off doesn't ask for a talk again until the next period") {
    Party party(3);
    Character &player = *party[2], &other = *party[1];
    other.main->env1.autoTalk = true;
    // Clears the pauses, last partners, addressee and player's state before each try, so that
    // being waved off is the one thing left to keep the person away. The result is read from the
    // player's side: it would also be true if waveOff had left the first talk running.
    const auto asks = [&] {
        other.timer2 = player.timer2 = 0;
        other.lastCommunicateNo = player.lastCommunicateNo = -1;
        player.addressee = -1, player.state = st::idle;
        for (Ref<Character>& who : party.guests) who->getAllDist();
        other.talkNearest();
        return partnerOf(player) == &other;
    };
    // Leaves the player as the nearest person; before this, person 0 was just as close.
    party[0]->object().setPosition({-5, 0, 0});
    party.frames(30);
    REQUIRE(asks());
    waveOff(player, other);
    CHECK_FALSE(asks());
    other.main->timeSchedule += 1;
    CHECK(asks());
}

TEST_CASE("a person asked to come along answers before going to eat") {
    for (const auto& [hungry, answer] : {std::pair(100.f, "OK"), {160.f, "I'm hungry."}}) {
        Party party;
        Character &player = *party[2], &other = *party[1];
        other.hungry = hungry, other.money = 5000;
        send(other, st::FollowMe, player);
        // Holds for both rows: even at 160 the answer has to come before the meal.
        CHECK_FALSE(feedMyself(other));
        CHECK(party.within(1, [&] { return other.fukidasi->text() == answer; }));
        if (hungry > 150) continue;
        party.frames(60);
        CHECK(other.fukidasi->text() == answer);
    }
}

TEST_CASE("a person with a ticket for clothes or hair uses it before a meal") {
    Party party;
    Character &given = *party[1], &works = *party[3];
    // Both are hungry and can pay, and both are in the same state. The ticket in hand is the sole
    // difference, so the person without one goes to eat.
    for (Character* who : {&given, &works}) who->hungry = 100, who->money = 5000;
    for (const auto& [service, ticket] : {std::pair(st::clothes, "ClothTicket"), {st::barber, "HairTicket"}}) {
        given.state = works.state = service;
        // Takes away the ticket of the previous row, so that the one in hand fits the service
        // being tried.
        if (given.holdItem) given.itemDelete();
        given.takeInHand(create(ticket));
        CHECK_FALSE(feedMyself(given));
        CHECK(feedMyself(works));
    }
    // The hair ticket is still in hand, but outside the two services it no longer puts off a meal.
    given.state = st::freetime;
    CHECK(feedMyself(given));
}

TEST_CASE("a person called by the player comes before having a meal") {
    Party party;
    Character &player = *party[2], &called = *party[1], &elsewhere = *party[3];
    called.money = 1000;
    called.hungry = 100;
    for (Character* one : {&called, &elsewhere}) {
        // Both are called to the same place, and reportNo tells who called. Only the one who
        // carries the player's number may skip the meal and come along.
        one->reportNo = one == &called ? player.no : 0;
        send(*one, st::Call, player.object().position());
    }
    CHECK_FALSE(feedMyself(called));
    sendFollowMe(player);
    CHECK(comesAlong(called, player));
    CHECK_FALSE(comesAlong(elsewhere, player));
}

TEST_CASE("ratings between people stay within their limits") {
    Party party;
    Character &who = *party[0], &other = *party[1];
    const struct {
        int from, of;
        // The rows build on each other: 900 is cut to 700, then 700 - 1000 = -300 is raised to
        // -100, and -100 + 112 gives 12. The last three aim at the person themselves and at the
        // numbers 80 and -1, which nobody here has, and must leave 0.
        float by, then;
    } changes[] = {{0, 1, 900, 700}, {0, 1, -1000, -100}, {0, 1, 112, 12},
                   {0, 0, 50, 0},    {0, 80, 50, 0},      {0, -1, 5, 0}};
    for (const auto& change : changes) {
        who.setReputation(change.from, change.of, change.by);
        CHECK(rating(who, change.of) == change.then);
    }
    other.isDead = true;
    // The dead person's rating has to stay at 12 instead of rising to 22.
    who.setReputation2(0, 1, 10);
    CHECK(rating(who, 1) == 12);
    other.isDead = false;

    who.setReputation2(0, 3, 30);
    who.setReputation2(0, 2, 90);
    party[2]->type = principal;  // a favourite, but nobody to fall in love with
    // Works out the favourites from the ratings. Person 2 has the highest with 90 but is passed
    // over as principal, which leaves person 3 with 30; person 1 has the lowest with 12 and so
    // counts as the most hated, though the value is positive.
    who.informationUpdate();
    CHECK(who.LoveMaxNo == 3);
    CHECK(who.HateMaxNo == 1);
    for (int talk = 0; talk < 20; talk++) startTalk(who, other), who.stopTaklingEachOther();
    CHECK(rating(who, who.no) == 0);
}

TEST_CASE("a rumour doesn't get stronger when it is heard again") {
    Party party;
    Character &who = *party[0], &other = *party[1];
    for (int time = 0; time < 3; time++) {
        // The teller is refilled to 30 each time. Telling passes on half, 15, and leaves the
        // teller 70 per cent, 21. The listener's power stays at 15 instead of adding up, whereas
        // the rating of person 3 grows each time, 3 * 15 = 45.
        who.goodRumorNo = 3;
        who.goodRumorPower = 30;
        CHECK(tellRumour(who, other));
        CHECK(other.goodRumorPower == 15);
        CHECK(who.goodRumorPower == 21);
    }
    CHECK(rating(other, 3) == 45);
    other.goodRumorNo = 0;
    CHECK_FALSE(tellRumour(who, other));  // already full of another rumour
    who.goodRumorNo = 1;
    // Empties the listener, so that this refusal can't come from a rumour they already carry.
    other.goodRumorNo = -1;
    CHECK_FALSE(tellRumour(who, other));  // the rumour is about the listener
}

TEST_CASE("a kiss holds both people until it ends and upsets a lover who sees it") {
    Party party;
    Character &player = *party[2], &other = *party[1], &jealous = *party[0];
    becomeLovers(jealous, player);
    becomeLovers(player, other);
    party[0]->getAllDist();
    // Faces along x, where the pair stands; the jealous person has to see the kiss for the rating
    // to drop.
    jealous.object().setRotation(yaw(90));
    // The routine runs up to its first wait inside start, which is why both are held before a
    // single frame has passed.
    player.start(kiss(player, other));
    CHECK(player.freeze);
    CHECK(other.freeze);
    CHECK(rating(jealous, player.no) < fond);
    party.frames(500);
    CHECK_FALSE(player.freeze);
    CHECK_FALSE(other.freeze);
    CHECK(rating(other, player.no) > 0);

    const float before = rating(other, player.no);
    // The routine is still started, but it has to end by itself without holding anybody or
    // changing a rating.
    player.type = classTeacher;  // teachers may not
    player.start(kiss(player, other));
    CHECK_FALSE(player.freeze);
    CHECK(rating(other, player.no) == before);

    player.type = student;
    // Confirms that the kiss is allowed again, so the refusal below comes from the other person
    // being in the water, a metre lower.
    CHECK(may(Closeness::kiss, player, other));
    other.isSwim = true;
    other.object().setPosition(other.object().position() - vec3(0, 1, 0));
    CHECK_FALSE(may(Closeness::kiss, player, other));
}

TEST_CASE("a kiss ends as soon as it is no longer allowed") {
    struct {
        const char* what;
        void (*befalls)(Character& who, Character& third);
        // What must be true of the person after the kiss has let go. Ending it mustn't undo the
        // interruption: somebody covered in ice stays frozen although the player is released,
        // while beside a bed nothing else holds the person, so freeze has to be gone.
        bool (*stays)(const Character& who);
    } cases[] = {
        {"asleep", [](Character& who, Character&) { fallAsleep(who); }, [](const Character& who) { return who.sleep; }},
        {"frozen", [](Character& who, Character&) { cover(who, Cover::ice); },
         [](const Character& who) { return who.isIced && who.freeze; }},
        {"lifted", [](Character& who, Character& third) { carry(third, who); },
         [](const Character& who) { return who.isDakkoed == 0 && who.freeze; }},
        {"beside a bed",
         [](Character& who, Character&) { create("furniture/bed", who.object().position() + vec3(3, 0.45f, 0)); },
         [](const Character& who) { return !who.freeze; }}};
    for (const auto& one : cases) {
        CAPTURE(one.what);
        Party party;
        Character &player = *party[2], &other = *party[1];
        player.start(kiss(player, other));
        party.frames(100);
        REQUIRE(player.freeze);
        // Read in the middle of the kiss and compared long after its usual end, which shows that a
        // broken-off kiss earns nothing, not even later.
        const float before = rating(other, player.no);
        one.befalls(other, *party[0]);
        party.frames(2);
        CHECK_FALSE(player.freeze);
        CHECK(one.stays(other));
        party.frames(500);
        CHECK(rating(other, player.no) == before);
        CHECK_FALSE(may(Closeness::kiss, player, other));
    }
}

TEST_CASE("moving the player to another place ends their talk or confession") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    const vec3 here = player.object().position();
    REQUIRE(startTalk(player, other));
    party.main->warp(&player, here + vec3(40, 0, 0));
    CHECK_FALSE(player.isCommunicate);
    CHECK_FALSE(other.isCommunicate);

    party.main->warp(&player, here);
    // 700 is the upper limit of a rating. With both at the top, the missing lover at the end can
    // only be due to the move.
    changeRating(player, other, 700);
    changeRating(other, player, 700);  // would say yes
    player.start(LoveYou(player, other));
    party.frames(60);
    REQUIRE(other.freeze);
    party.main->warp(&player, here + vec3(40, 0, 0));
    party.frames(300);
    CHECK(player.lover == -1);
    CHECK_FALSE(other.freeze);
}

TEST_CASE("people who chase or flee don't stop to look at somebody") {
    Party party;
    Character& one = *party[1];
    // Only an idle person may switch to st::Call; with the other two states, comeAndSee has to
    // leave the state alone.
    for (int state : {st::gotoCapture, st::escape, st::idle}) {
        one.state = state;
        comeAndSee(one, *party[2]);
        CHECK((one.state == st::Call) == (state == st::idle));
    }
}

TEST_CASE("a follower ends a chat for the player at once, other people a moment later") {
    Party party;
    Character &player = *party[2], &other = *party[1], &third = *party[0];
    other.power = 100;
    for (const bool isFriend : {false, true}) {
        // The friend round comes second, because the order to follow stays in force once sent.
        if (isFriend) send(other, st::FollowMe, player);
        other.timer2 = 0;
        REQUIRE(startTalk(other, third));
        CHECK(listensTo(other, player));
        talkTo(player, other);
        CHECK((partnerOf(player) == &other) == isFriend);
        CHECK((partnerOf(third) == &other) == !isFriend);
        // Clears the pause so that the second request succeeds for either kind of person. A
        // non-follower was still with the third person after the first request; a follower already
        // talks to the player and must stay with them.
        other.timer2 = 0;
        talkTo(player, other);
        CHECK(partnerOf(player) == &other);
        other.stopTaklingEachOther();
    }
}

TEST_CASE("a person the player waits for has time sooner and talks to nobody else") {
    Party party;
    Character &player = *party[2], &other = *party[1], &third = *party[0];
    other.object().setPosition(third.object().position() + vec3(0.5f, 0, 0));
    // Returns how many seconds of pause pass in one real second while the player keeps turned to
    // the person. A result of 10 means ten times the normal speed.
    const auto waited = [&](int lastPartner) {
        other.timer2 = 60;
        other.lastCommunicateNo = lastPartner;
        for (int frame = 0; frame < 60; frame++) {
            player.addressee = other.no;
            player.addressedAt = timeNow();
            party.frames(1);
        }
        return 60 - other.timer2;
    };
    CHECK(waited(-1) == doctest::Approx(10).epsilon(0.1));
    CHECK(waited(player.no) == doctest::Approx(1).epsilon(0.1));  // the two have just talked
    other.timer2 = third.timer2 = 0;
    other.lastCommunicateNo = third.lastCommunicateNo = -1;
    // The player's last address is from the frame before, so the person is still being waited for.
    // Neither side may start a talk, although both pauses are over.
    CHECK_FALSE(Talkable(other, third));
    CHECK_FALSE(Talkable(third, other));
    party.frames(30);  // the player has turned away
    other.timer2 = third.timer2 = 0;
    CHECK(Talkable(other, third));
    other.timer2 = 60;
    other.exclaim("Hello");
    // Skips 50 seconds at once, 60 - 50 = 10, and must clear spoken words as if that time had
    // really passed.
    passPauses(50);
    CHECK(other.timer2 == 10);
    CHECK_FALSE(other.Fukidasi->isOn());  // old words are cleared
    send(other, st::FollowMe, player);
    CHECK(waited(player.no) == doctest::Approx(10).epsilon(0.1));  // followers have time for the player anyway
}

TEST_CASE("a talk asked for in an earlier game makes nobody wait in the next one") {
    // The order matters: the first round makes the person wait, and the second starts a new game
    // with the same numbers, in which merely addressing the person must not revive that request.
    for (const bool asks : {true, false}) {
        Party party;
        Character &player = *party[2], &other = *party[1];
        other.timer2 = 900;  // too long to wait for
        if (!asks) party.frames(60);
        player.addressee = other.no;
        player.addressedAt = timeNow();
        if (asks) talkTo(player, other);
        CHECK(waitsForWord(other) == asks);
    }
}

TEST_CASE("a person on their way stops when asked for a talk, except on stairs") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    // Returns how far the person gets in 40 frames, two thirds of a second, on the way to z = 6.
    // While asks makes the request, stays keeps the player turned to the person; without stays
    // they stop briefly at most and walk on.
    const auto walked = [&](bool asks, bool stays, bool onStairs) {
        player.object().setPosition({1.6f, 0, 0}), other.object().setPosition({0.8f, 0, 0});
        other.path.corners = {{0.8f, 0, 0}, {0.8f, 0, 6}};
        other.index = 1, other.goalPos = {0.8f, 0, 6}, other.speed = 1;
        other.isGoal = other.isGoal2 = false;
        other.isSakamichi = onStairs;
        other.timer2 = 90, other.lastCommunicateNo = -1;
        player.addressee = asks || stays ? other.no : -1;
        player.addressedAt = timeNow();
        if (asks) talkTo(player, other);
        for (int frame = 0; frame < 40; frame++) {
            if (stays) player.addressedAt = timeNow();
            party.frames(1);
            // Set again after each frame, so that it holds whatever the frame made of it.
            other.isSakamichi = onStairs;
        }
        return other.object().position().z;
    };
    CHECK(walked(false, true, false) > 0.3f);
    CHECK(walked(true, true, false) < 0.1f);
    CHECK(walked(true, true, true) > 0.3f);
    CHECK(walked(true, false, false) > 0.2f);
}

TEST_CASE("a person who isn't in a hurry stops when the player walks up to them") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    struct Case {
        // The player's push on the stick, which also moves them: at 1 they come from z = -3 to
        // about -1.2 within 60 frames, at -1 they back away.
        float stick;
        bool hurries, justTalked, stops;
        float waited;  ///< seconds by which the waiting time shrinks in a second
        bool isOnLanding = false;
    };
    for (const Case& now : {Case{1, false, false, true, 30},
                            {-1, false, false, false, 1},
                            {1, true, false, false, 30},
                            {1, false, true, false, 1},
                            {1, false, false, false, 10, true}}) {
        CAPTURE(now.stick);
        CAPTURE(now.hurries);
        CAPTURE(now.justTalked);
        CAPTURE(now.isOnLanding);
        player.object().setPosition({0, 0, -3});
        other.object().setPosition({0, 0, 0});
        const float rises = now.isOnLanding ? 2 : 0;
        // The person heads for the third corner, towards the player. On a landing the path is
        // level here but comes from 2 m below and ends 2 m above, and there they must keep
        // walking.
        other.path.corners = {{0, -rises, 4}, {0, 0, 0}, {0, 0, -2}, {0, rises, -9}};
        other.index = 2, other.goalPos = other.path.corners.back(), other.speed = 0.5f;
        other.isGoal = other.isGoal2 = false;
        other.state = now.hurries ? st::gotoClassRoom : st::idle;
        other.timer2 = 90, other.lastCommunicateNo = now.justTalked ? player.no : -1;
        float place = 0, pause = 0;
        for (int frame = 0; frame < 60; frame++) {
            player.ax = 0, player.ay = now.stick;
            player.object().setPosition({0, 0, -3 + 0.03f * now.stick * float(frame)});
            party.frames(1);
            // The first half second lets the person react; the second half is measured. Somebody
            // who has stopped moves less than 5 cm in it, and the pause lost is doubled to get a
            // rate per second: 15 lost means 30.
            if (frame == 29) place = other.object().position().z, pause = other.timer2;
        }
        CHECK((std::abs(other.object().position().z - place) < 0.05f) == now.stops);
        CHECK(2 * (pause - other.timer2) == doctest::Approx(now.waited).epsilon(0.2));
    }
}

TEST_CASE("a person who shows the player a waiting time stays until it is over") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    auto stays = [&](float pause) {
        other.timer2 = pause, other.lastCommunicateNo = -1;
        player.addressee = other.no;
        float time = 0;
        // The first pass runs unconditionally, since the person starts to wait only once
        // promisedPause has been asked. The limit of 40 seconds ends the loop if the waiting never
        // does.
        for (bool first = true; time < 40 && (std::exchange(first, false) || waitsForWord(other)); time += frameTime) {
            player.addressedAt = timeNow();
            promisedPause(other, player);
            party.frames(1);
        }
        return time;
    };
    // 60 at tenfold speed is over after 6 seconds, and the person goes on waiting for about 6
    // more.
    CHECK(stays(60) == doctest::Approx(6 + 6).epsilon(0.1));  // ten times as fast as without the player
    CHECK(stays(600) < 1);                                    // nobody waits for minutes
    player.addressee = -1, other.timer2 = 90;
    CHECK(promisedPause(other, player) == doctest::Approx(9));  // correct from the first frame on
    // A person who is walking promises nothing, so the wait just announced is withdrawn.
    other.anim->set("speed", 1);
    CHECK(promisedPause(other, player) == 0);
    CHECK_FALSE(waitsForWord(other));
}

TEST_CASE("the rock-paper-scissors prize grows with each win and starts again after a loss") {
    Party party;
    party.main->setEnabled(true);
    Character &player = *party[2], &other = *party[1];
    bool won = false, lost = false;
    // Who wins is left to chance, so rounds are played until both a win and a loss have been seen,
    // 60 at most.
    for (int round = 0; round < 60 && !(won && lost); round++) {
        const int money = player.money, combo = player.jankenCombo, all = money + other.money;
        playJanken(player, other, Hand::rock);
        party.frames(200);
        const int change = player.money - money;
        // The stake uses the combo from before the round: with two wins behind them the player
        // gains 300 * 3 = 900 or loses 100 * 3 = 300. The other person pays or receives it, so the
        // sum of both stays the same.
        CHECK((change == 0 || change == 300 * (combo + 1) || change == -100 * (combo + 1)));
        CHECK(player.money + other.money == all);
        won = won || change > 0;
        lost = lost || change < 0;
        if (change < 0) CHECK(player.jankenCombo == 0);
    }
    CHECK(won);
    CHECK(lost);
    for (int round = 0; round < 20 && (player.money != 0 || player.jankenCombo != 0); round++) {
        // Less than the smallest stake of 100. A loss may take just the 80 that are there, and the
        // loop goes on until one has left the player with 0 and no combo.
        player.money = 80;
        playJanken(player, other, Hand::rock);
        party.frames(200);
        CHECK(player.money >= 0);
    }
    CHECK(player.money == 0);
}

TEST_CASE("a person takes the player's present and stops waiting if it is the food they want") {
    Party party;
    Character &player = *party[2], &other = *party[1];
    Character::foods = {"Cake", "Onigiri"};
    // Fills the second slot, to show that a present goes into the hand and leaves the stowed bag
    // where it is.
    other.stow(create("bag"));
    const ObjectRef bag = other.holdItem2, toy = create("Cat");
    player.takeInHand(toy);
    givePresent(player, other);
    CHECK(other.holdItem == toy);
    CHECK(other.holdItem2 == bag);
    CHECK(!player.holdItem);
    CHECK(rating(other, player.no) >= 15);
    CHECK(isPresent(toy));

    other.ItemDrop();
    CHECK_FALSE(isPresent(toy));
    // An index into foods, here the Onigiri; -1 means that nothing is wanted. The wish ends as
    // soon as the food is handed over, the waiting itself a little later.
    other.wantAny = 1;
    awaitFood(other);
    CHECK(other.wait);
    player.takeInHand(create("foods/Onigiri"));
    givePresent(player, other);
    CHECK(other.wantAny == -1);
    party.frames(40);
    CHECK_FALSE(other.wait);
}

TEST_CASE("a speech balloon disappears sooner when the speaker walks on") {
    Party party;
    Character &stays = *party[0], &goes = *party[1];
    for (Character* who : {&stays, &goes}) who->showTalkText("This is fun");
    // The person is a parameter, not a capture: the closure is gone after this statement while the
    // routine runs on, and captures would go with it.
    goes.start([](Character& who) -> Routine<> {
        for (;;) {
            setPace(who, 1.5f);
            co_await nextFrame();
        }
    }(goes));
    party.frames(6 * 60);
    CHECK(!goes.fukidasi->text().empty());
    // The walker's words are still there after 6 seconds and have gone after 15, while the
    // standing person's outlast both.
    party.frames(9 * 60);
    CHECK(goes.fukidasi->text().empty());
    CHECK(!stays.fukidasi->text().empty());
}
