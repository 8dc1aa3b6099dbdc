// Lessons outside the classroom, as the player finds them who follows the class.
#include "core/lessons.h"
#include "npc/clubs.h"
#include "players_life.h"
#include "social/closeness.h"
#include "ui/autopilot.h"

namespace {
struct Class : Life {
    std::vector<Ref<Character>> pupils;
    Ref<Character> teacher;
    /// Starts this lesson for the player's class, and gives everybody time to get there.
    void have(int lesson) {
        const int mine = Main::getMyClassNo(player().no);
        main->comingLesson = {mine - 1, lesson, 1};
        main->leapTo(clockAt(10, 1));
        pass(1);
        for (Character& one : everybody())
            if (one.no != player().no && Main::getMyClassNo(one.no) == mine && one.type <= classTeacher)
                (one.type == student ? pupils.emplace_back(&one) : teacher = &one)->urine = one.hungry = 0;
    }
};
}  // namespace

TEST_CASE("students swim in a swimming lesson while their teacher stays dry") {
    Class life;
    life.have(swimmingClub);
    const auto swims = [](const Ref<Character>& one) { return one->waterDepth() > 0.3f; };
    CHECK(life.within(150, [&] { return std::ranges::count_if(life.pupils, swims) >= 5; }));
    for (int i = 0; i < 20; i++) {
        life.pass(1);
        CHECK(life.teacher->waterDepth() <= 0);
    }
}

TEST_CASE("a player who sits down in an empty classroom reads where the class is") {
    Class life;
    life.have(cookingClub);
    life.player().gameMessage->setText("");
    life.go(life.player().myChair->position(), life.player().myChair->angles().y);
    life.press("a");
    REQUIRE(life.player().isSitdown);
    const std::string where = whereLessonIs(life.player());
    CHECK(!where.empty());
    // Below the message about the goal that was just reached.
    CHECK(life.player().gameMessage->text().ends_with(where));
}

TEST_CASE("the camera shows the lesson through the player's eyes until the bell for lunch") {
    Class life;
    life.main->leapTo(clockAt(11, 5));
    life.pass(1);
    life.go(life.player().myChair->position(), life.player().myChair->angles().y);
    life.press("a");
    REQUIRE(life.player().isSitdown);
    const size_t room = size_t(Main::getMyClassNo(life.player().no) - 1);
    Main::startStudy[room] = true;
    const auto fromOwnHead = [&] {
        const vec3 head = life.player().playerHead->position();
        return glm::distance(Camera::main()->object().position(), head) < 1.2f;
    };
    CHECK(life.within(5, fromOwnHead));
    life.main->datetime = clockAt(11, 29);
    CHECK(life.within(15, [&] { return life.main->state == st::gotoShop && !fromOwnHead(); }));
}

TEST_CASE("a player who sits in a lesson can't kiss anybody and is told why") {
    Class life;
    life.main->leapTo(clockAt(11, 5));
    life.pass(1);
    life.go(life.player().myChair->position(), life.player().myChair->angles().y);
    life.press("a");
    REQUIRE(life.player().isSitdown);
    const Character& classmate = *person(4);
    CHECK(may(Closeness::court, life.player(), classmate));
    CHECK_FALSE(may(Closeness::confess, life.player(), classmate));
    CHECK_FALSE(may(Closeness::kiss, life.player(), classmate));
    CHECK_FALSE(whyNot(Closeness::kiss, life.player(), classmate).empty());
    life.player().standUp();
    CHECK(may(Closeness::kiss, life.player(), classmate));
}

TEST_CASE("students cook in a cooking lesson and water plants in a gardening lesson") {
    int lesson = cookingClub;
    const char* movement = "Cook";
    SUBCASE("at the tables") {}
    SUBCASE("at the flower beds") { lesson = gardeningClub, movement = "Water"; }
    Class life;
    life.have(lesson);
    const auto works = [&](const Ref<Character>& one) { return one->isAnime(movement); };
    REQUIRE(life.within(200, [&] { return std::ranges::count_if(life.pupils, works) >= 2; }));

    // Called away from the work, they sit down like everybody.
    Character& called = **std::ranges::find_if(life.pupils, works);
    takePose(called, Pose::sit);
    CHECK(life.within(1, [&] { return called.isAnime("SitDown"); }));
}

TEST_CASE("a student who trains in the karate hall takes a kick without harm and trains on") {
    bool talksFirst = false;
    SUBCASE("from the start") {}
    SUBCASE("also after a word") { talksFirst = true; }
    Class life;
    life.have(karateClub);
    Character& other = *life.pupils[0];
    const ObjectRef hall = find("/WayPoint/karate");
    const auto trains = [&] { return flatDistance(other.object().position(), hall->position()) < 6; };
    REQUIRE(life.within(150, trains));
    life.pass(3);
    const float health = other.hp;
    bool bows = false;
    for (int tries = 0; tries < 5 && !bows; tries++) {
        const vec3 there = other.object().position();
        life.main->warp(life.player(), there + other.object().forward() * 0.8f);
        life.player().LookAtNow(other.no);
        if (talksFirst) {
            other.stopTaklingEachOther();
            other.timer2 = 0, other.lastCommunicateNo = -1;
            talkTo(life.player(), other);
            life.pass(0.5f);
            leaveTalk(life.player());
            life.pass(0.1f);
            CHECK(other.state == st::talking);
        }
        life.press("x");
        bows = life.within(4, [&] { return other.isAnime("damage"); });
    }
    CHECK(bows);
    CHECK(other.hp == health);
    CHECK(activityOf(other) == st::toKarateClub);
}

TEST_CASE("a person who knelt at the tea ceremony stands up afterwards") {
    Life life;
    life.main->leapTo(clockAt(10, 2));
    life.pass(3);
    Character& guest = FirstDay::pupil();
    guest.mySadohNo = 0;
    send(guest, st::sadouClub);
    REQUIRE(life.within(90, [&] { return guest.anim->playing("Seiza"); }));
    send(guest, st::freetime);
    life.pass(1);
    CHECK(!isOffFeet(guest));
}

TEST_CASE("the camera faces the teacher after the autopilot has taken the player to a lesson") {
    Life life;
    Character& player = life.player();
    life.main->leapTo(clockAt(11, 5));
    life.pass(20);
    const vec3 teacher = find("/School/ClassRoom/Teacher")->position();
    for (float from : {225.f, 270.f, 315.f}) {
        CAPTURE(from);
        life.go(teacher + yaw(from) * vec3(0, 0, 1.4f), 2 * from);
        switchAutopilot(player);
        send(player, st::gotoClassRoom);
        Main::startStudy[size_t(Main::getMyClassNo(player.no) - 1)] = true;
        REQUIRE(life.within(10, [&] { return player.isSitdown; }));
        life.pass(2);
        const vec3 way = teacher - player.object().position();
        CHECK(std::abs(angleBetween(Camera::main()->object().angles().y, yawOf(way))) < 5);
        switchAutopilot(player);
    }
}
