// Every goal is reached by doing what its text says, and by nothing less: played in the real school.
#include <doctest/doctest.h>

#include "combat/harm.h"
#include "core/first_day.h"
#include "engine/base/random.h"
#include "engine/ui/widget.h"
#include "player/actions/actions.h"
#include "social/affection.h"
#include "social/conversations.h"
#include "social/ratings.h"
#include "town/goods.h"
#include "ui/missions.h"

namespace {
/// The player on the roof with two classmates and nobody else.
struct Goals : FirstDay {
    Character &player, &other, &third;
    Goals() : player((play(), *person(Character::playerNo))), other(pupil(0)), third(pupil(1)) {
        Main::speed4 = 1;
        for (Character* who : {&other, &third}) who->setEnabled(false), who->stopAll();
        player.money = 5000;
    }
    void meet() {
        const vec3 roof = find("/WayPoint/way2")->position();
        stand(player, roof, roof + vec3(0, 0, 1));
        stand(other, roof + vec3(0, 0, 0.9f), roof);
        stand(third, roof + vec3(0, 0, 2.5f), roof);
        for (Character* who : {&player, &other, &third}) who->getAllDist();
        pass(0.5f);
    }
    void goToDesk() {
        const vec3 chair = player.myChair->position();
        stand(player, chair + vec3(0.4f, 0, 0), chair);
        pass(0.5f);
    }
    void ringBell() {
        main->state = st::gotoClassRoom;
        main->FreeTime();
    }
    /// Starts a talk, presses a button of the talk window and waits.
    void say(int button, float until = 1) {
        for (Character* who : {&player, &other}) who->stopTaklingEachOther();
        player.timer2 = other.timer2 = 0;
        other.kissTimer = player.kissTimer = 0;
        REQUIRE(startTalk(player, other));
        main->onButtonClick(14, button);
        pass(until);
    }
    void defeat(Character& by, Character& whom, const HarmKind& weapon = harm::blow) {
        whom.timer3 = 0;
        whom.hp = 1;
        takeHarm(whom, weapon, {.by = by.no, .part = "Spine", .damage = 30});
        pass(2.5f);
        whom.zomFlag = false;
        whom.Heal(whom.no);
    }
    void putAway() {
        destroy(std::exchange(player.holdItem, nullptr));
        player.isItemHave = -1;
    }
    /// Tries several times: a partner isn't always in the mood.
    void kiss() {
        for (int tries = 0; tries < 5 && !main->mis1.locked[mission::kiss]; tries++) say(4, 8);
    }
    /// The numbers of the goals that were reached since the last call.
    std::string reached() {
        std::string all;
        for (size_t no = 0; no < main->mis1.locked.size(); no++)
            if (main->mis1.locked[no]) all += std::to_string(no) + " ";
        main->mis1 = {};
        return all;
    }
};
}  // namespace

TEST_CASE("each deed reaches exactly the goals meant for it" * doctest::skip(slow)) {
    Goals game;
    Main& main = *game.main;
    Character &player = game.player, &other = game.other, &third = game.third;
    const struct {
        std::string deed;
        std::vector<int> goals;
        std::function<void()> act;
    } deeds[] = {
        {"sits down at the own desk",
         {mission::ownSeat},
         [&] {
             game.goToDesk();
             game.press("a");
             game.press("a");  // and stands up
         }},
        {"hears the bell at the desk",
         {mission::wholeLesson},
         [&] {
             player.inteli = 10;
             game.goToDesk();
             game.ringBell();
         }},
        {"hears it elsewhere", {}, [&] { game.ringBell(); }},
        {"has learnt a lot by then",
         {mission::wholeLesson, mission::clever},
         [&] {
             player.inteli = 95;
             game.goToDesk();
             game.ringBell();
         }},
        {"praises", {mission::praise}, [&] { game.say(1); }},
        {"teases", {}, [&] { game.say(2); }},
        {"joins the council",
         {mission::joinClub},
         [&] {
             other.clubNo = president;
             game.say(5);
             other.clubNo = 0;
         }},
        {"gives an apple",
         {mission::giveFood},
         [&] {
             player.takeInHand(create("foods/apple"));
             game.say(3);
         }},
        {"steals another one",
         {mission::stealFood},
         [&] {
             if (other.holdItem) other.itemDelete();
             other.takeInHand(create("foods/apple"));
             game.pass(1.5f);  // until the screen offers another action than eating
             game.press("right shoulder");
             game.putAway();
         }},
        {"buys something at school",
         {mission::buySnack},
         [&] {
             const vec3 before = player.shop->toWorld({0, 0, 0.9f}), behind = player.shop->toWorld({0, 0, -0.9f});
             game.stand(*person(Main::shopperNo), behind, before);
             game.stand(player, before, behind);
             game.pass(0.5f);
             game.press("a");
             game.putAway();
         }},
        {"buys what lies on the shelf there",
         {mission::buySnack},
         [&] {
             game.stand(player, player.shop->position() + vec3(0, 0, 3), player.shop->position());
             for (const Ref<buy>& good : everyOf<buy>())
                 if (good->itemName == "choco") buyFromClerk(player, good->object());
             game.putAway();
         }},
        {"asks a classmate for contacts", {mission::confess}, [&] { game.say(6, 6); }},
        {"asks a teacher for them",
         {},
         [&] {
             other.type = classTeacher;
             main.env1.email[size_t(other.no)] = 0;
             game.say(6, 6);
             other.type = student;
         }},
        {"confesses", {mission::confess, mission::couple}, [&] { game.say(7, 12); }},
        {"kisses", {mission::kiss}, [&] { game.kiss(); }},
        {"confesses before a lover",
         {mission::confess, mission::couple, mission::seenConfessing},
         [&] {
             becomeLovers(third, player);
             other.lover = -1;
             game.say(7, 12);
         }},
        {"kisses before a lover",
         {mission::kiss, mission::seenKissing},
         [&] {
             becomeLovers(player, third);
             becomeLovers(player, other);
             game.kiss();
         }},
        {"sees nobody fall who was alone", {}, [&] { game.defeat(other, third); }},
        {"strikes somebody down unseen", {mission::unseen1}, [&] { game.defeat(player, third); }},
        {"does so before a classmate's eyes",
         {},
         [&] {
             other.setEnabled(true);
             game.defeat(player, third);
             player.clearMurderNo(player.no);
             other.setEnabled(false);
             other.stopAll();
         }},
        {"the fifth",
         {mission::unseen1, mission::unseen5},
         [&] {
             Main::humanKillerCount = 4;
             game.defeat(player, third);
         }},
        {"the thirtieth",
         {mission::unseen1, mission::unseen5, mission::unseen30},
         [&] {
             Main::humanKillerCount = 29;
             game.defeat(player, third);
         }},
        {"cures a classmate",
         {mission::cureZombie},
         [&] {
             other.makeZombie(other.no);
             player.takeInHand(create("foods/Cauldron"));
             game.pass(0.5f);
             game.press("a");
             game.putAway();
             other.stopAll();
         }},
        {"sees another one cured",
         {},
         [&] {
             other.makeZombie(other.no);
             third.RestoreZombie(other.no);
             other.stopAll();
         }},
        {"sees a classmate win",
         {mission::classmateWins},
         [&] {
             third.zomFlag = true;
             game.defeat(other, third);
         }},
        {"sees a classmate shoot a born zombie",
         {mission::classmateWins},
         [&] {
             third.zomFlag = true;
             third.type = zombie;
             game.defeat(other, third, harm::shot);
             third.type = student;
         }},
        {"sees an officer win",
         {},
         [&] {
             third.zomFlag = true;
             other.type = sakura;
             game.defeat(other, third, harm::shot);
             other.type = student;
         }},
        {"blows up a zombie",
         {mission::zombie},
         [&] {
             third.zomFlag = true;
             main.env1.zombieKillerCount = 0;
             game.defeat(player, third, harm::blast);
         }},
        {"wins against one that had been a classmate",
         {mission::zombie},
         [&] {
             third.zomFlag = true;
             main.env1.zombieKillerCount = 0;
             game.defeat(player, third);
         }},
        {"the tenth time",
         {mission::zombie, mission::zombies10},
         [&] {
             third.zomFlag = true;
             main.env1.zombieKillerCount = 9;
             game.defeat(player, third);
         }},
        {"the two hundredth time",
         {mission::zombie, mission::zombies10, mission::zombies100, mission::zombies200},
         [&] {
             third.zomFlag = true;
             main.env1.zombieKillerCount = 199;
             game.defeat(player, third);
         }},
    };
    game.reached();
    for (const auto& one : deeds) {
        CAPTURE(one.deed);
        Main::humanKillerCount = 0;
        game.meet();
        for (Character* who : {&other, &third}) changeRating(player, *who, 400), changeRating(*who, player, 400);
        one.act();
        INFO(player.preAction1 << "|" << player.preAction2);
        std::string goals;
        for (int goal : one.goals) goals += std::to_string(goal) + " ";
        CHECK(game.reached() == goals);
    }
}

TEST_CASE("the message about a reached goal isn't replaced by the deed's own message") {
    Goals game;
    Main& main = *game.main;
    main.datetime = clockAt(7, 10);
    main.comingLesson = {Main::getMyClassNo(game.player.no) - 1, karateClub, 1};
    game.goToDesk();
    game.press("a");
    std::string told = game.player.gameMessage->text();
    CAPTURE(told);
    CHECK(told.find("達成") != std::string::npos);
    CHECK(told.find("08:00") != std::string::npos);  // this class has its lesson elsewhere
    game.pass(3);
    game.player.showMessage("later");
    CHECK(game.player.gameMessage->text() == "later");
}
