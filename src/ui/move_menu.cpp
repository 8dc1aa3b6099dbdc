/*
 * Carries out the player's choices in the "Move" panel: going to places, changing the clock or the
 * day, and starting weather and events. moveButtons hands out a table that ties button numbers to
 * functions, while goTo serves the buttons whose object carries a Destination. Entries that change
 * the time go through leapTo, and those that need people in their places at the new time call
 * followLeap before they begin. The clock buttons leave the menu open, so that they can be pressed
 * repeatedly.
 */
#include "ui/move_menu.h"

#include "combat/undead.h"
#include "core/lessons.h"
#include "core/steps.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/activities.h"
#include "npc/events.h"
#include "social/company.h"
#include "social/conversations.h"
#include "ui/buttons.h"
#include "ui/texts.h"
#include "ui/windows.h"
#include "world/rides/rides.h"

namespace {
ComponentType<Destination> type("Destination");

/// Moves the player to a place, facing its main sight.
void warpTo(Main& main, Character& player, vec3 to, const quat& facing) {
    player.showMessage("");  // the message was about another place
    goTogether(player, to);
    // A player who is being carried keeps their rotation. This is asked after the move, so it
    // reflects where goTogether has left them.
    if (!carrierOf(player)) player.object().setRotation(facing);
    closeWindows(main);
}

/// Updates the clock, which is visible below the menu.
void writeClock(Main& main) {
    // Comes before the texts are written, so that they show the state after the hours have passed.
    passHours(main);
    main.updateStatusText();
    // Day 0 is a Monday: day 12 gives 5, a Saturday.
    const size_t weekday = size_t(main.day % 7);
    if (const ObjectRef line = panelNamed("Move")->childNamed("Clock"))
        line->get<Text>()->setText(words(main.weekly[weekday], main.weeklyE[weekday]) + "  " +
                                   clockText(main.datetime));
}

// The amount is a template argument, so that each one makes a plain function for the button table.
template <int seconds>
void shiftClock(Main& main, Character& player) {
    player.showMessage("");  // the message was about another time
    // The clock counts seconds from midnight and stops there on the way back: half an hour before
    // 0:10 is 600 - 1800, which becomes 0. The day never changes here.
    main.leapTo(std::max(0.f, main.datetime + seconds));
    writeClock(main);
}

/// Starts a period of the school day, at any time.
template <void (Main::*period)(), int minutes>
void atSchool(Main& main, Character& player) {
    player.showMessage("");
    learnInClass(main);  // before the current lesson ends
    endEvents();
    main.state = st::none;
    // From minutes to seconds: 11 * 60 + 30 is 690 minutes, or 41400 seconds, which is 11:30.
    main.leapTo(minutes * 60);
    if (main.isWeekend()) {
        followLeap(main);  // people come from where they are at that time
    } else {
        // On a school day gatherAtSchool takes the place of followLeap, so the start of the leap
        // is reset.
        main.leaptFrom = -1;
        main.gatherAtSchool();
    }
    (main.*period)();
    closeWindows(main);
}

/// The evening of a free day: people are where their outing ends, since nobody was at school.
void endDayOff(Main& main, Character& player) {
    player.showMessage("");
    // The same hour as after school on other days, but no period is started.
    main.leapTo(18 * 3600);
    closeWindows(main);
}

/// Starts an event or other weather, and closes the menu.
template <void (Main::*what)()>
void begin(Main& main, Character&) {
    // Must come first, so that the event or weather begins with people caught up with the clock.
    followLeap(main);
    (main.*what)();
    closeWindows(main);
}

/// Changes the weather, which then stays for a while.
template <void (Main::*weather)()>
void choose(Main& main, Character& player) {
    begin<weather>(main, player);
    constexpr float aWhile = 1200;
    // Done after the weather function, so that a timer it has set is kept if it is longer: 300
    // becomes 1200, but 2000 stays.
    main.weatherTimer = std::max(main.weatherTimer, aWhile);
}

/// False for the clerks of stands and for the player's followers, who stay where they are.
bool isAsked(const Main& main, const Character& player, const Character& who) {
    return who.type != standClerk && main.canChangeEventNPC(who.no) && !comesAlong(who, player);
}

/// True at night, when nobody comes to shows and trips.
bool isTooLate(Main& main, Character& player) {
    followLeap(main);
    if (main.isBetween(clockAt(7), clockAt(20))) return false;
    player.showMessage(
        words("もうみんな家に帰りました。\n朝まで待って", "Everybody has gone home:\nwait for the morning"));
    closeWindows(main);
    return true;
}

// Sends everybody who can be asked to the show, then draws 2 to 9 places on stage among those who
// are in st::live. The others keep livePos -1.
void dance(Main& main, Character& player) {
    if (isTooLate(main, player)) return;
    player.showMessage(words("体育館でダンスのショーが始まります", "A dance show begins in the gym"));
    std::vector<Ref<Character>> dancers;
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->type == standClerk) continue;
        // Reset even for people who won't come, so that no place from an earlier show is left
        // over.
        who->livePos = who->event = -1;
        if (isAsked(main, player, *who)) who->newGoal0(st::live, nullptr);
        // Asks for the state instead of trusting the request: this leaves out people who didn't
        // take the goal, and includes those who were at the show already.
        if (who->state == st::live) dancers.push_back(who);
    }
    main.danceMax = randomInt(2, 9);
    // Fills places from the highest down and stops when nobody is left. With danceMax 4 and three
    // people, places 3, 2 and 1 are taken and 0 stays empty.
    for (int place = main.danceMax - 1; place >= 0 && !dancers.empty(); place--) {
        size_t drawn = size_t(randomInt(0, int(dancers.size()) - 1));
        dancers[drawn]->livePos = place;
        // Nobody may be drawn twice.
        dancers.erase(dancers.begin() + long(drawn));
    }
    closeWindows(main);
}

void tripToSea(Main& main, Character& player) {
    if (isTooLate(main, player)) return;
    player.showMessage(words("手の空いている人はバスで海へ行きます。\nバス停は自宅の前",
                             "Whoever is free takes the bus to the sea.\nIt stops before your home"));
    for (const Ref<Character>& who : Main::chcc)
        if (who && who->state != st::sea && who->state != st::busStop1 && isAsked(main, player, *who)) {
            // The bus stop is only the first goal; the sea is noted as the state to follow it.
            // People already in either state are passed over, so a second press doesn't send them
            // again.
            who->nextState = st::sea;
            who->newGoal0(st::busStop1, nullptr);
        }
    closeWindows(main);
}

// Each number is the one in the name of the button's object, such as "Button69". The lambdas can't
// capture anything, so all they need comes in as main and player.
constexpr PanelButton buttons[] = {{18, [](Main& main, Character&) { closeWindows(main); }},
                                   {2,
                                    [](Main& main, Character& player) {
                                        const ObjectRef desk = main.getMyDesk(player.no);
                                        // Without a desk nothing happens, and the menu stays open.
                                        if (!desk) return;
                                        // One step behind the desk, facing the same way as the
                                        // desk.
                                        warpTo(main, player, desk->position() - desk->forward(), desk->rotation());
                                        const std::string lesson = whereLessonIs(player);
                                        // Shown after warpTo, which clears the message.
                                        if (!lesson.empty()) player.showMessage(lesson);
                                    }},
                                   {16, shiftClock<1800>},
                                   {49, shiftClock<-1800>},
                                   {19,
                                    [](Main& main, Character& player) {
                                        player.clearMurderNo(player.no);
                                        player.showMessage("");
                                        main.NextDay();
                                        closeWindows(main);
                                    }},
                                   {28, atSchool<&Main::lunchTime, 11 * 60 + 30>},
                                   {29,
                                    [](Main& main, Character& player) {
                                        atSchool<&Main::ClubTime, 14 * 60 + 45>(main, player);
                                        // Follows atSchool, so that the clubs meet when club time
                                        // has already begun.
                                        meetClubs(main);
                                    }},
                                   {30,
                                    [](Main& main, Character& player) {
                                        if (main.isWeekend()) return endDayOff(main, player);
                                        atSchool<&Main::AfterSchool, 18 * 60>(main, player);
                                        spreadAfterSchool(main);
                                    }},
                                   {59,
                                    [](Main& main, Character& player) {
                                        constexpr int saturday = 5;
                                        player.showMessage("");
                                        // Nights until this week's Saturday: day 9 gives 7 + 5 - 9
                                        // = 3 and leads to day 12. On Saturday the result is 0 and
                                        // on Sunday -1, and the day stays as it is.
                                        const int nights = main.day / 7 * 7 + saturday - main.day;
                                        if (nights > 0) {
                                            passPauses(overNight * float(nights));
                                            main.day += nights;
                                        }
                                        main.leaptFrom = 0;  // whatever happened earlier that day
                                        closeWindows(main);
                                    }},
                                   {69, begin<&Main::Graduation>},
                                   {52, choose<&Main::Sunny>},
                                   {53, choose<&Main::ThunderStorm>},
                                   {54, choose<&Main::Rainny>},
                                   {55, choose<&Main::SunShower>},
                                   {57, choose<&Main::Snowy>},
                                   {63, dance},
                                   {64, tripToSea}};
}  // namespace

PanelButtons moveButtons() { return buttons; }

// toggleWindow returns false if it closed a window, and then there is nothing to prepare.
void toggleMoveMenu(Main& main) {
    if (!toggleWindow(main, "Move")) return;
    // Always opens at the first page, so that each entry is at its usual place.
    panelNamed("Move")->get<Grid>()->page = 1;
    writeClock(main);
    // Button69 starts the graduation. Whether it can begin is asked only on opening, not again
    // when the clock is shifted in the open menu.
    if (ObjectRef ceremony = panelNamed("Move")->childNamed("Button69")) ceremony->setOn(canBegin(principal));
}

void Destination::read(const Data& data) {
    place = data.text("place");
    // Falls back to `place`, which therefore has to be read first.
    boys = data.text("boys", place);
    // Stays empty if the data has no turn, because 0 is a direction too.
    if (data.has("turn")) turn = data.number("turn");
}

// The result only says whether the button has a destination. It is true even if the place isn't
// found and the player stays where they are.
bool goTo(Main& main, Character& player, int button) {
    const ObjectRef menu = panelNamed("Move"),
                    pressed = menu ? menu->childNamed("Button" + std::to_string(button)) : nullptr;
    const Ref<Destination> to = pressed ? pressed->get<Destination>() : nullptr;
    if (!to) return false;
    if (const ObjectRef place = findAny(player.sex ? to->boys : to->place))
        warpTo(main, player, place->position(), yaw(to->turn.value_or(place->angles().y)));
    // The advice comes after the move, since warpTo clears the message.
    constexpr int cafe = 47;
    if (button == cafe)
        player.showMessage(player.zomFlag ? adviceToZombie()
                                          : words("注文はカウンターで、\nまたは席に座って",
                                                  "Order at the counter,\nor sit down at a table"));
    return true;
}
