// What follows a deed in the real school: somebody sees it, nobody sees it, or nobody ever learns of it. Then two days
// in which people strike everybody near them, after which the school goes on.
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "character/privacy.h"
#include "combat/afflictions.h"
#include "combat/blasts.h"
#include "combat/blows.h"
#include "combat/bodies.h"
#include "combat/dying.h"
#include "core/first_day.h"
#include "core/steps.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/effects.h"
#include "engine/ui/widget.h"
#include "npc/requests.h"
#include "services/videos.h"
#include "social/conversations.h"
#include "social/rumours.h"
#include "town/errands.h"
#include "world/landmarks.h"
#include "world/scenery/building.h"

namespace {
// Runs the school frame by frame and keeps a record of the message text, so a test can ask what
// was said earlier and not just what shows at the end. Step through its own frame(), as leapTo()
// and within() do: a line shown during a bare Engine::frame() could be missed.
struct Aftermath : FirstDay {
    std::vector<std::string> said;  ///< the lines of the message text, in order
    Aftermath() {
        main->env1.polMax = 2;
        play();
        // speed4 and isGameOver are static, so they outlive a test case. They are set here, and
        // the destructor puts the speed back even when a failed REQUIRE leaves a test that was
        // running at 7.
        Main::speed4 = 1;
        Main::isGameOver = false;
    }
    ~Aftermath() { Main::speed4 = 1; }
    Character& who(int no) { return *person(no); }
    void frame() {
        // The engine goes first, so a line set during this frame is read in the same frame.
        Engine::frame();
        Ref<Character> player = person(Character::playerNo);
        if (!player || !player->gameMessage) return;
        const std::string text = player->gameMessage->text();
        // Stores changes, not frames: a line that stays for 100 frames is one entry. A line that
        // vanishes and returns with nothing else between is also one entry, as empty text is not
        // stored.
        if (!text.empty() && (said.empty() || said.back() != text)) said.push_back(text);
    }
    /// Moves the clock, and gives everybody time to reach where the timetable puts them.
    void leapTo(float clock) {
        main->leapTo(clock);
        for (int i = 0; i < 180; i++) frame();
    }
    template <class Holds>
    bool within(float time, Holds holds) {
        // The time is in seconds at 60 frames each, so 0.5 gives 30 frames. The condition is
        // tested after each frame and ends the wait at once when it holds. A condition that is
        // always false makes this a plain wait.
        for (int i = 0; i < int(time * 60); i++) {
            frame();
            if (holds()) return true;
        }
        return false;
    }
    bool wasSaid(const std::string& part) const {
        return std::any_of(said.begin(), said.end(),
                           [&](const std::string& one) { return one.find(part) != one.npos; });
    }
    std::string all() const {
        std::string text;
        for (const std::string& one : said) text += one + "\n";
        return text;
    }
    void strike(int by, int whom, float damage = 10) {
        Character &a = who(by), &b = who(whom);
        // The blow is delivered directly, whatever the distance between the two. It lands one unit
        // above the victim's position and pushes the way the striker faces, so no animation or
        // approach is needed first.
        b.timer3 = 0;
        b.getDamage2(by, "Spine", b.object().position() + vec3(0, 1, 0), a.object().forward(), 13, damage);
    }
};
}  // namespace

TEST_CASE("a student who hits another in a full corridor is jailed and released later" * doctest::skip(slow)) {
    Aftermath day;
    day.leapTo(clockAt(8, 32));
    // A boy and a girl of one class, during the break.
    int boy = -1, girl = -1;
    // There is no break, so the last match of each sex is kept. A number still at -1 means that no
    // one fitted, and the REQUIREs stop the test before it is used.
    for (Character& one : everybody())
        if (one.type == student && one.no > 3 && one.clubNo < president && !one.wait && !one.freeze)
            (one.sex ? boy : girl) = one.no;
    REQUIRE(boy >= 0);
    REQUIRE(girl >= 0);
    const vec3 corridor = day.who(girl).object().position();
    day.who(boy).object().setPosition(corridor + vec3(1, 0, 0));
    day.strike(boy, girl);
    CHECK(day.who(girl).state == st::escape);
    CHECK(day.within(300, [&] { return day.who(boy).isJailed; }));
    INFO(day.all());
    CHECK(day.wasSaid("追跡を始めた"));
    CHECK(day.wasSaid("逮捕した"));
    // This wait starts at the frame in which the boy was jailed, so the release has its own 400
    // seconds.
    CHECK(day.within(400, [&] { return !day.who(boy).isJailed; }));
    CHECK(day.who(boy).isDakkoed == -1);
    CHECK(!day.who(boy).freeze);
    // murderNo holds the number of the person being pursued, so this makes sure that the pursuit
    // did not outlive the punishment.
    for (Character& one : everybody()) CHECK(one.murderNo != boy);
}

TEST_CASE("the bell frees every student in the cell" * doctest::skip(slow)) {
    Aftermath day;
    day.leapTo(clockAt(8, 32));
    const ObjectRef cell = landmark(day.who(0).main2, mark::prisonCell);
    std::vector<int> locked;
    for (Character& one : everybody()) {
        if (one.type != student || one.no == Character::playerNo || locked.size() == 8) continue;
        one.isJailed = true;
        one.state = st::basement;
        // Places them on a grid three wide around the middle of the cell. The fifth has size 4, so
        // x is 4 % 3 - 1 = 0 and z is 4 / 3 - 1 = 0; the seventh has size 6 and gets x = -1, z =
        // 1.
        one.object().setPosition(cell->position() +
                                 vec3(float(locked.size() % 3) - 1, 0, float(locked.size() / 3) - 1));
        one.newGoal();
        locked.push_back(one.no);
    }
    // Six seconds without a bell must leave them locked up; otherwise the release checked below
    // could not be put down to chime().
    day.within(6, [] { return false; });
    for (int no : locked) CHECK(day.who(no).isJailed);
    chime(*day.main);
    day.within(4, [] { return false; });
    for (int no : locked) {
        CAPTURE(no);
        CHECK(!day.who(no).isJailed);
        CHECK(!day.who(no).inBasement);
        CHECK(day.who(no).state != st::basement);
    }
}

TEST_CASE("the cell opens at the time that the player was told") {
    Aftermath day;
    Character& player = day.who(Character::playerNo);
    for (float clock : {clockAt(8, 59), clockAt(18, 30), clockAt(20, 5)}) {
        CAPTURE(clock);
        day.leapTo(clock);
        Character& teacher = day.who(0);
        // Starting at the prison door with the player already in the teacher's arms keeps the walk
        // short enough for the 20 seconds below.
        teacher.object().setPosition(landmark(player.main2, mark::prisonDoor)->position());
        carry(teacher, player);
        send(teacher, st::gotoPrison);
        REQUIRE(day.within(20, [&] { return player.isJailed; }));
        const float from = day.main->datetime;
        // Ten seconds at normal speed must not open the cell, so the text is read while the player
        // is still inside.
        CHECK(!day.within(10, [&] { return !player.isJailed; }));
        // cellOpens is in seconds; it is rounded up to a whole minute and wrapped at midnight. For
        // example, 36010 gives 601, which is 10:01, and 87000 gives 1450 % 1440 = 10, which is
        // 0:10. The next check looks for the hour and its colon in the joined action texts.
        const int minutes = int(std::ceil(player.cellOpens / 60)) % (24 * 60);
        const std::string shown = player.preAction + player.preAction1 + player.preAction2 + player.preActionStatic;
        CHECK_MESSAGE(shown.find(std::to_string(minutes / 60) + ":") != std::string::npos, shown);
        Main::speed4 = 7;
        CHECK(day.within(120, [&] { return !player.isJailed; }));
        Main::speed4 = 1;
        // Rounding up to the minute can account for nearly 60 seconds of difference, so the limit
        // is 90. The check after it bounds the whole stay at 61 minutes of school time.
        CHECK(std::abs(day.main->datetime - float(minutes) * 60) < 90);
        CHECK(day.main->datetime - from <= clockAt(1, 1));
    }
}

TEST_CASE("people left in the player's basement climb out after some minutes" * doctest::skip(slow)) {
    Aftermath day;
    day.leapTo(clockAt(12, 20));
    Character &pupil = day.who(20), &clerk = day.who(slot::clothesClerk);
    const vec3 basement = landmark(pupil.main2, mark::basement)->position();
    for (Character* who : {&pupil, &clerk}) {
        who->object().setPosition(basement);
        // They are moved here and do not walk in, so the flag is set by hand along with the
        // position.
        who->inBasement = true;
        who->urine = 95;
        send(*who, st::freetime);
    }
    // Out means more than two units above the basement landmark, wherever they come up.
    const auto isOut = [&](const Character& who) { return who.object().position().y > basement.y + 2; };
    CHECK_FALSE(day.within(100, [&] { return isOut(pupil) || isOut(clerk); }));
    CHECK(activityOf(clerk) == st::basement);  // the two may talk
    CHECK(!clothesClerk(*day.main));
    bool isInRoom = false;
    CHECK(day.within(300, [&] {
        // Gathered in each frame with |=, because a clerk who came up inside the home and then
        // walked away would look fine at the end of the wait.
        isInRoom |= isOut(clerk) && isHomeAt(clerk.object().position());
        return isOut(pupil) && isOut(clerk);
    }));
    CHECK(!isInRoom);
    CHECK(day.within(60, [&] { return pupil.state != st::basement && clothesClerk(*day.main); }));
}

TEST_CASE("a dead body is found and taken care of even if nobody saw the death" * doctest::skip(slow)) {
    Aftermath day;
    day.leapTo(clockAt(8, 31));
    Character& teacher = day.who(Main::TeacherStartNo);
    Character& victim = day.who(20);
    victim.object().setPosition(teacher.object().position() + teacher.object().forward() * 2.f);
    // kill() is called directly and not through strike(), so no striker's number is handed over
    // with this death.
    victim.kill({0, 0, 1}, 0);
    CHECK(victim.isDead);
    // Either ending will do: the body has left the school, or the victim is alive again.
    // Afterwards no deadNo may still point at the victim.
    CHECK(day.within(500, [&] { return victim.isExit || !victim.isDead; }));
    for (Character& one : everybody()) CHECK(one.deadNo != victim.no);
}

TEST_CASE("a body found beside an officer is taken care of" * doctest::skip(slow)) {
    Aftermath day;
    day.leapTo(clockAt(8, 31));
    Character &victim = day.who(20), &finder = day.who(21), &officer = day.who(72);
    const vec3 heliport(76, 0, 57);
    for (Character* one : {&victim, &finder, &officer}) one->stopAll();
    victim.object().setPosition(heliport);
    finder.object().setPosition(heliport + vec3(3, 0, 0));
    officer.object().setPosition(heliport + vec3(5, 0, 0));
    send(officer, st::freetime);
    victim.kill({0, 0, 1}, 0);
    // The finder is given the body's number by hand, so the test begins just after the discovery
    // and does not depend on anybody looking that way.
    finder.deadNo = victim.no;
    send(finder, st::escape);
    CHECK(day.within(500, [&] { return victim.isExit || !victim.isDead; }));
}

TEST_CASE("the screen names the player's pursuer until the pursuit ends") {
    Aftermath life;
    life.main->noZombie = true;
    Character &player = life.who(Character::playerNo), &hunter = FirstDay::pupil();
    const Ref<Text> line = find("/Canvas/Game/Hunt")->get<Text>();
    // Sets up a pursuit from 12 units away. The target and the reason are filled in before the
    // state is sent, and 90 frames give the screen 1.5 seconds to show it. It is used again below
    // to show that the line returns after being cleared.
    const auto chase = [&] {
        life.main->warp(&hunter, player.object().position() + vec3(0, 0, 12));
        hunter.murderNo = player.no;
        hunter.captureReason = reason::weapon;
        send(hunter, st::gotoCapture, player);
        for (int i = 0; i < 90; i++) life.frame();
    };
    chase();
    CHECK(line->text().find(Character::getName(hunter.no)) != std::string::npos);
    player.showMessage("the bell");
    // Gossip must give way to a message already on show and appear once that text is empty. No
    // frame runs between these calls, so the checks see their direct effect.
    tellGossip("gossip");
    CHECK(player.gameMessage->text() == "the bell");
    player.showMessage("");
    tellGossip("gossip");
    CHECK(player.gameMessage->text() == "gossip");
    CHECK_FALSE(line->text().empty());
    // A second pursuer at 4 units, against the first who started at 12, must take over the line
    // within 12 frames.
    Character& nearer = life.who(20);
    nearer.murderNo = player.no;
    nearer.captureReason = reason::weapon;
    life.main->warp(&nearer, player.object().position() + vec3(0, 0, 4));
    send(nearer, st::gotoCapture, player);
    for (int i = 0; i < 12; i++) life.frame();
    CHECK(line->text().find(Character::getName(nearer.no)) != std::string::npos);
    player.clearMurderNo(player.no);
    for (int i = 0; i < 10; i++) life.frame();
    CHECK(line->text().empty());
    // A result of 0 means that the message begins with these words, not merely that it contains
    // them.
    CHECK(life.said.back().find("もう誰も") == 0);
    chase();
    CHECK_FALSE(line->text().empty());
    // The second way for a pursuit to end: the player has been caught and is being carried off, so
    // the line must empty although clearMurderNo() was not called.
    carry(hunter, player);
    send(hunter, st::gotoPrison);
    for (int i = 0; i < 10; i++) life.frame();
    CHECK(line->text().empty());
}

TEST_CASE("the soldier at the heliport warns before shooting, and a revived player is out of range") {
    Aftermath life;
    Character& player = life.who(Character::playerNo);
    const ObjectRef soldier = find("/Town/soldier");
    REQUIRE(soldier);
    for (int time : {1, 2}) {
        CAPTURE(time);
        life.main->warp(&player, soldier->position() + soldier->forward() * 6.f);
        // Without this, the warning recorded in the first round would satisfy the check in the
        // second.
        life.said.clear();
        CHECK(life.within(12, [&] { return life.wasSaid("兵士"); }));
        // within() returns in the very frame the warning is first seen, so full health here proves
        // that the warning came before any hit.
        CHECK(player.hp == player.hpMax);
        player.hp = 1;
        REQUIRE(life.within(30, [] { return Main::isGameOver; }));
        CHECK(life.main->ads);
        // The reward of the finished video is a new life.
        life.main->ads->HandleShowResultReward(Platform::Video::finished);
        for (int i = 0; i < 60; i++) life.frame();
        CHECK(glm::distance(player.object().position(), soldier->position()) > 25);
    }
}

TEST_CASE("a player arrested while asleep or frozen reads that the game is over") {
    Aftermath life;
    Character& player = life.who(Character::playerNo);
    // The unary plus turns each lambda into a plain function pointer. Two lambdas have different
    // types and could not share this list otherwise.
    for (void (*befalls)(Character&) :
         {+[](Character& who) { fallAsleep(who); }, +[](Character& who) { cover(who, Cover::ice); }}) {
        // The second round starts with the player whose game the first round ended.
        bringToLife(player);
        befalls(player);
        for (int i = 0; i < 60; i++) life.frame();
        endGame(player);
        for (int i = 0; i < 60; i++) life.frame();
        CHECK(player.ActionText1->text().find("ゲームオーバー") != std::string::npos);
    }
}

TEST_CASE("four pellets don't fling a body away too fast, and a nearby bomb lifts the body") {
    Aftermath life;
    Character& body = life.who(20);
    life.main->warp(&life.who(Character::playerNo), {-66, 0, -62});
    body.object().setPosition({-66, 0, -50});
    // A zero direction lets the body drop without a push, so the speed measured later comes from
    // the pellets.
    body.kill(vec3(0), 0);
    for (int i = 0; i < 180; i++) life.frame();
    const Ref<Body> hips = body.playerHipmaster->get<Body>();
    for (int pellet = 0; pellet < 4; pellet++) {
        pushBody(body, {1, 0, 0}, 40, 1);
        life.frame();
    }
    for (int i = 0; i < 6; i++) life.frame();
    CHECK(glm::length(hips->velocity()) < 14);
    // Four seconds for the body to settle, so that the height taken next is a resting one and the
    // rise below belongs to the bomb.
    for (int i = 0; i < 240; i++) life.frame();
    const vec3 lay = hips->object().position();
    explode(blast::timeBomb, lay + vec3(0, 0, 1), -1);
    float rises = 0;
    // Keeps the highest point over the second, since the body may have come down again by the last
    // frame.
    for (int i = 0; i < 60; i++) life.frame(), rises = std::max(rises, hips->object().position().y - lay.y);
    CHECK(rises > 0.5f);
}

TEST_CASE("a killing that nobody learns of counts as unseen" * doctest::skip(slow)) {
    Aftermath day;
    Character &player = day.who(Character::playerNo), &victim = day.who(20);
    const ObjectRef basement = landmark(player.main2, mark::basement);
    day.main->warp(&player, basement->position());
    victim.object().setPosition(basement->position() + vec3(1, 0, 0));
    // The counter is static, so it is zeroed to make the expected value exactly 1.
    Main::humanKillerCount = 0;
    day.strike(player.no, victim.no, 1000);
    CHECK(victim.isDead);
    player.makeDeadbodyToExit(victim.no);
    // One wait covers two rules for 60 seconds: the game does not end, and the count stays at 1,
    // neither taken back nor raised.
    CHECK(!day.within(60, [&] { return Main::isGameOver || Main::humanKillerCount != 1; }));
    for (Character& one : everybody()) CHECK(one.murderNo < 0);
}

TEST_CASE("people who fall dead lie still after four seconds and don't sink into the floor" * doctest::skip(slow)) {
    Aftermath day;
    day.leapTo(clockAt(8, 15));
    std::vector<int> fallen;
    vec3 heap(0);
    for (Character& one : everybody()) {
        if (one.type != student || one.no == Character::playerNo || fallen.size() == 20) continue;
        // The first twelve fall where they stand. The thirteenth marks the heap, and the eight
        // from there on are shifted and raised: the last, at size 19, gets x = 0.15 and y = 0.84.
        if (fallen.size() == 12) heap = one.object().position();
        if (fallen.size() >= 12)  // stacked, and dropped from above
            one.object().setPosition(heap +
                                     vec3(0.15f * float(fallen.size() % 3), 0.12f * float(fallen.size() - 12), 0));
        fallen.push_back(one.no);
    }
    // A loop of its own, so that the whole heap is in place before anybody falls and they all die
    // in the same frame.
    for (int no : fallen) day.who(no).kill(day.who(no).object().forward(), 8);
    for (int i = 0; i < 240; i++) day.frame();
    for (int no : fallen) {
        CAPTURE(no);
        Character& who = day.who(no);
        CHECK(who.modelObject->get<Ragdoll>()->atRest());
        for (Bone bone : {Bone::hips, Bone::head, Bone::leftFoot, Bone::rightFoot, Bone::leftHand, Bone::rightHand}) {
            const vec3 at = who.anim->bone(bone)->position();  // the body may lie across a step
            // The ray starts 0.3 above the bone, so that it still meets the floor when the bone
            // has sunk slightly below the surface.
            const Hit floor = castRay(at + vec3(0, 0.3f, 0), {0, -1, 0}, 5);
            REQUIRE(floor);
            CHECK(at.y > floor.point.y - 0.08f);  // a heap presses bodies into the floor a little
        }
    }
}

TEST_CASE("survivors keep the timetable after two days of fighting" * doctest::skip(slow)) {
    Aftermath day;
    Main::speed4 = 7;
    const int player = Character::playerNo;
    int blows = 0;
    for (long i = 0; day.main->day < 2; i++) {
        day.frame();
        // Cleared after each frame, and a dead player is healed, so that the two days are not cut
        // short.
        Main::isGameOver = false;
        if (day.who(player).isDead) day.who(player).Heal(player);
        // One attempt in 115 frames. The striker is drawn at random and hits the first other
        // person found within two units, if there is one; the player neither strikes nor is
        // struck.
        if (i % 115) continue;
        const int who = randomInt(0, int(Main::chcc.size()) - 1);
        Ref<Character> one = person(who);
        if (!one || who == player || one->isDead || one->isExit || one->freeze) continue;
        for (Character& other : everybody())
            if (other.no != who && other.no != player &&
                glm::distance(other.object().position(), one->object().position()) < 2) {
                day.strike(who, other.no, randomFloat(5, 60));
                blows++;
                break;
            }
    }
    // Guards against a run in which hardly anybody stood close enough, which would prove nothing
    // about the aftermath.
    CHECK(blows > 50);
    while (day.main->datetime < clockAt(8, 20)) day.frame();
    int living = 0, seated = 0, arrested = 0;
    for (Character& one : everybody()) {
        if (one.no == player || one.type > classTeacher) continue;
        CAPTURE(one.no);
        CAPTURE(std::string(st::name(one.state)));
        living++;
        const Ref<Character> bearer = bearerOf(one);
        // These people are locked up or being carried, so the checks for free survivors below do
        // not apply. They still count as living and so lower the share that is seated.
        if (one.isJailed || (bearer && bearer->state == st::gotoPrison)) {  // for a deed that a witness remembers
            arrested++;
            continue;
        }
        CHECK(!one.freeze);
        CHECK(one.isDakkoed == -1);
        CHECK(!one.object().parent());
        const ObjectRef desk = day.main->getMyDesk(one.no);
        // People with a taikuNo or in one of the toilet states count as present without being near
        // a desk.
        const bool elsewhere = one.taikuNo || one.state == st::actToilet || one.state == st::mensToilet;
        seated += elsewhere || (desk && flatDistance(desk->position(), one.object().position()) < 2);
    }
    MESSAGE(blows << " blows, " << living << " living, " << seated << " in the lesson");
    CHECK(arrested < 3);
    // Integer arithmetic: with 30 living the bound is 90 / 4 = 22, so at least 23 must be in
    // place.
    CHECK(seated > living * 3 / 4);
}
