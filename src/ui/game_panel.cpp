/*
 * Connects the game's screen to the player's actions: what the panel's buttons do, what advice the
 * help gives and which icons are visible. The help goes from pressing matters, such as a restroom
 * or a lesson, through clubs and first hints to a random tip, and lastAdvice lets a repeated press
 * move on to something else. The small conditions at the top read the clock, the weekday and the
 * player's club to find the hints that suit the moment. Icons are switched by their paths inside
 * the panel "Game", so these paths and the button numbers must match the objects there.
 */
#include "ui/game_panel.h"

#include "combat/undead.h"
#include "core/lessons.h"
#include "engine/base/random.h"
#include "engine/files/data.h"
#include "npc/states.h"
#include "player/menus.h"
#include "town/errands.h"
#include "ui/buttons.h"
#include "ui/dialog.h"
#include "ui/move_menu.h"
#include "ui/phone.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
// The span crosses midnight, so its start is later than its end.
bool isEvening(const Character& player) { return player.main->isBetween(clockAt(18), clockAt(5)); }
bool isSchoolDay(const Character& player) { return !player.main->isWeekend(); }
bool isDayOff(const Character& player) { return !isSchoolDay(player) && !isEvening(player); }
bool hasLessonsAhead(const Character& player) {
    // Ends at 08:00, when missesLesson can take over. A player who already sits in the right
    // classroom needs neither hint.
    return isSchoolDay(player) && player.main->isBetween(clockAt(5), clockAt(8)) && !isInOwnClassroom(player);
}
bool missesLesson(const Character& player) { return player.hasLesson() && !isInOwnClassroom(player); }
bool isLunchBreak(const Character& player) {
    return isSchoolDay(player) && player.main->isBetween(clockAt(11, 30), clockAt(13));
}
bool hasClubs(const Character& player) {
    return isSchoolDay(player) && player.main->state == st::finStudyAll && !isEvening(player);
}
// Fails for a clubNo without a room, which is how a player without a club is told apart here.
bool hasOwnClub(const Character& player) { return hasClubs(player) && clubRoom(*player.main, player.clubNo); }
// whereClubMeets gives directions. An empty answer means that there is nowhere left to go.
bool isAtClub(const Character& player) { return hasOwnClub(player) && whereClubMeets(player).empty(); }
bool isWithClub(const Character& player) {
    constexpr float there = 15;
    // The list can hold empty entries, and it can hold the player, who must not count as company.
    // Somebody with isExit set doesn't count either.
    return isAtClub(player) && std::ranges::any_of(Main::chcc, [&](const Ref<Character>& one) {
               return one && one != &player && !one->isExit && one->clubNo == player.clubNo &&
                      apart(*one, player) < there;
           });
}
bool isFirstOfClub(const Character& player) { return isAtClub(player) && !isWithClub(player); }
bool seeksClub(const Character& player) { return hasClubs(player) && !hasOwnClub(player); }
bool isCleaningTime(const Character& player) { return player.main->state == st::cleanSchool; }

/// Hints for new players. Each is shown once, when it fits.
struct Hint {
    // Null means that the hint suits any moment.
    bool (*suits)(const Character& player);
    std::string (*text)();
};
// The order is the priority: the first unread hint that suits is shown, so those for a passing
// situation stand before the general ones. The position is also the hint's bit in hintsRead.
// Inserting or moving an entry therefore changes which hints count as read, and a uint32_t has
// room for 32 of them.
constexpr Hint firstHints[] = {
    {missesLesson,
     [] {
         return words("あなたの教室は2階の正門側の端。\n歩く人のボタンの「自分の席」ならすぐ着く",
                      "Your classroom is on 2F, at the end towards\nthe main gate. The walker also takes you there");
     }},
    {hasLessonsAhead,
     [] {
         return words(
             "授業は8時から。出ても、好きなことをしてもいい。\n誰かに近づくと、話したり、いっしょに歩いたりできる",
             "Lessons begin at 08:00. Go, or do what you like.\nWalk up to somebody to talk or to go together");
     }},
    {isLunchBreak,
     [] {
         return words("昼休み！カフェとハンバーガー店は同じ場所にある。\n歩く人のボタンの「カフェ」ですぐ行ける",
                      "Lunch break! Cafe and burger shop share a room:\nthe walker takes you to the cafe");
     }},
    {isCleaningTime,
     [] {
         return words(
             "今は掃除の時間。2階の生徒会室の棚の前に\nデッキブラシがある。持って立つと掃除ができる",
             "Cleaning time! A scrubbing brush is in the council\nroom on 2F. Take it, stand still, and you scrub");
     }},
    {seeksClub,
     [] {
         return words(
             "今は部活の時間。プール、空手道場、テニスコート、\n庭園へは、歩く人のボタンですぐ行ける",
             "Clubs meet now. The walker takes you to the pool,\nthe karate hall, the tennis court or the garden");
     }},
    {isFirstOfClub,
     [] {
         return words("ここで合っています。\n部のみんなは、これから来ます",
                      "You are in the right place. The others\nof your club are on their way");
     }},
    {isWithClub,
     [] {
         return words("部活中！「設定」の自動操作をオンにすると、\n着替えて、みんなといっしょに活動する",
                      "You're with your club! Switch on Autopilot\nin the settings to get changed and join in");
     }},
    {seeksClub,
     [] {
         return words("今は部活の時間。部長は青い腕章をしている。\n話しかけると入部できる",
                      "Clubs meet now. Leaders wear blue armbands:\ntalk to one to join the club");
     }},
    {isEvening,
     [] {
         return words("もう日が暮れた。歩く人のボタンで町へも家へも行ける。\n家のベッドで寝て、「翌日」で朝になる",
                      "The day is done. The walker takes you to town or\nhome, and has Next day when you are tired");
     }},
    {isEvening,
     [] {
         return words("神社の拝殿の脇に杖が落ちているらしい。\n森の小屋には近づかないほうがいい",
                      "They say a wand lies beside the shrine's hall.\nAnd keep away from the hut in the wood there");
     }},
    {isDayOff,
     [] {
         return words(
             "今日は授業がない。みんなは海や神社や遊園地にいる。\n歩く人のボタンの「町」ですぐ行ける",
             "No lessons today! The others are at the sea, the\nshrine or the amusement park: the walker goes there");
     }},
    {isDayOff,
     [] {
         return words(
             "お金がほしいなら、海か神社の屋台の中に立とう。\nみんながお菓子を買いに来る",
             "Want to earn money? Stand behind a counter at the\nsea or the shrine: people come to buy sweets");
     }},
    {isSchoolDay,
     [] {
         return words("星のボタンに目標が並んでいる。\n「報酬あり」になったら、1階の職員室の校長からもらおう",
                      "The star lists goals. When a reward is ready,\nthe principal has it, in the staff room on 1F");
     }},
    {isSchoolDay,
     [] {
         return words("お腹がすいたら1階の売店へ。\n手に持ったものは(A)で使える",
                      "Hungry? The school store is on 1F.\nWhat you hold is used with (A)");
     }},
    {isSchoolDay,
     [] {
         return words(
             "お金がほしいなら、11:30からカフェで注文の品を\n運ぼう。大きなハンバーガーほどもうかる",
             "Want to earn money? The cafe fills at 11:30: bring\nguests what they order. Big burgers pay best");
     }},
    {nullptr,
     [] {
         return words("三本線のボタンでセーブできる。\n歩く人のボタンで、時間も天気も変えられる",
                      "The three lines save the game.\nThe walker's button also changes time and weather");
     }},
};

/// The next hint that fits now and hasn't been read.
std::string nextHint(Main& main, const Character& player) {
    for (size_t i = 0; i < std::size(firstHints); i++) {
        const uint32_t bit = 1u << i;
        // With hintsRead = 5, which is binary 101, the hints 0 and 2 are skipped and hint 1 is the
        // first to be tested. An unread hint that doesn't suit keeps its bit clear and gets
        // another chance at the next press.
        if ((main.hintsRead & bit) || (firstHints[i].suits && !firstHints[i].suits(player))) continue;
        // Marked before it is returned, so the caller must really show the text.
        main.hintsRead |= bit;
        return firstHints[i].text();
    }
    // Empty if nothing unread suits now. adviceTo then draws a tip instead.
    return {};
}

const std::vector<std::string>& tipsFor(const Main& main) {
    // Spanish must be tested first, because English is also true while Spanish is selected.
    if (Main::Spanish) return Main::iOS ? main.HelpSpa_iOS : main.HelpSpa;
    if (Main::English) return Main::iOS ? main.helpE_iOS : main.helpE;
    return Main::iOS ? main.help_iOS : main.help;
}

/// A random tip. On free days none about clubs and lessons.
std::string drawTip(const Main& main) {
    // Loaded once, at the first call. The entries are compared with whole tips, so a tip that is
    // reworded in only one of the two places would no longer be held back on free days.
    static const std::vector<std::string> onSchoolDays =
        Data::load("tables/help_tips.json").field("onSchoolDays").texts();
    // A copy, because the weekend's tips are erased from it and the lists in Main must stay
    // complete.
    std::vector<std::string> tips = tipsFor(main);
    if (main.isWeekend())
        std::erase_if(tips, [](const std::string& tip) {
            return std::find(onSchoolDays.begin(), onSchoolDays.end(), tip) != onSchoolDays.end();
        });
    // The check comes first, since a weekend can leave nothing to draw from.
    return tips.empty() ? std::string() : anyOf(tips);
}

// The text that showHelp gave last. adviceTo compares it with new directions to notice a repeated
// question.
std::string lastAdvice;

// Tries the sources in a fixed order and returns the first text that isn't empty. Directions to a
// restroom or a club give way when they were also the last advice. Advice on lessons isn't
// compared, so it is repeated for as long as it applies. Two presses near a club's meeting time
// can thus give the way to the club first and then a hint or a tip.
std::string adviceTo(Main& main, const Character& player) {
    if (player.zomFlag) return adviceToZombie();
    // If the player asks again, they want to know something else.
    if (const std::string restroom = whereRestroomIs(player); !restroom.empty() && restroom != lastAdvice)
        return restroom;
    if (const std::string lesson = adviceOnLessons(player); !lesson.empty()) return lesson;
    // Outside club time the directions are replaced by an empty text, which skips this source.
    if (const std::string club = hasClubs(player) ? whereClubMeets(player) : ""; !club.empty() && club != lastAdvice)
        return club;
    constexpr int newcomers = 3;  // the first games of a player
    // From the fourth game on the hints are passed over, even those that are still unread.
    if (main.env1.playCount <= newcomers)
        if (const std::string hint = nextHint(main, player); !hint.empty()) return hint;
    return Main::TL(drawTip(main));
}

void showHelp(Main& main, Character& player) {
    main.allWindowFalse();
    // The assignment inside the call stores the advice as it is shown. Without it the same
    // directions would come up at each press.
    player.showMessage(lastAdvice = adviceTo(main, player));
}

/// Moves the camera closer or farther away for some seconds, and round the player.
void zoom(Main& main, float from, float to) {
    main.cameraEffectTimer = randomFloat(4, 6);
    main.cameraEffect = randomFloat(from, to);
    // The sign gives the direction of the turn, so it can go either way round, and a value near
    // zero hardly turns at all.
    main.cameraEffectRotateSpeed = randomFloat(-15, 15);
}

// Named because both the table below and showZoom need them. showZoom builds the objects' names
// from them, such as "Button11".
constexpr int nearer = 11, farther = 12;
// Each entry pairs a button's number with its action. The actions capture nothing, so the table
// can be constexpr, and they get the game and the player as arguments instead.
constexpr PanelButton buttons[] = {{1, [](Main& main, Character&) { main.setupMenuOpenClose(); }},
                                   {2, [](Main& main, Character&) { askForTitle(main); }},
                                   {4,
                                    [](Main& main, Character&) {
                                        // The texts are only filled in when the press has opened
                                        // the window, not when it has closed it.
                                        if (toggleWindow(main, "Mission")) main.setMissionLang();
                                    }},
                                   {6, showHelp},
                                   {7, togglePhone},
                                   {8, [](Main& main, Character&) { main.openChat(); }},
                                   {9, [](Main& main, Character&) { main.openGhosts(); }},
                                   {10, [](Main& main, Character&) { toggleMoveMenu(main); }},
                                   {nearer, [](Main& main, Character&) { zoom(main, 1, 1.5f); }},
                                   {farther, [](Main& main, Character&) { zoom(main, 10, 15); }},
                                   {13, [](Main&, Character& player) { closeMenus(player); }}};
}  // namespace

PanelButtons gameButtons() { return buttons; }

void showZoom(bool on) {
    const ObjectRef panel = panelNamed("Game"), ghosts = panel ? panel->findPath("ONOFF/Button9", true) : nullptr;
    constexpr float twoIcons = 200;
    for (int button : {nearer, farther}) {
        const ObjectRef icon = panel ? panel->findPath("Button" + std::to_string(button), true) : nullptr;
        // An icon that is already in the wanted state is left alone, so its place is decided only
        // at the moment when it is switched.
        if (!icon || icon->isOn() == on) continue;
        // With the chat's icons visible the zoom button moves 200 to the left, otherwise it stays
        // at its own origin.
        icon->setLocalPosition({ghosts && ghosts->isOn() ? -twoIcons : 0, 0, 0});  // beside the chat's icons
        icon->setOn(on);
    }
}

PanelButtons missionButtons() {
    // Static, so that the array still exists after the function has returned.
    static constexpr PanelButton close[] = {{1, [](Main& main, Character&) { closeWindows(main); }}};
    return close;
}

void showIcons(Main& main, bool on) {
    if (main.ONOFFUI) main.ONOFFUI->setOn(on);
    // Button2 is switched on its own, under the same limit of UImode 0 that setUImode gives it,
    // and it stays hidden in the goggles' view. Asking for the icons is therefore not enough to
    // show it.
    Main::SetActive(panelNamed("Game"), "Button2", on && main.UImode == 0 && Main::vr != Main::gogglesView);
}

// Shows the parts that belong to the current UImode. A higher mode shows fewer: 0 allows the whole
// table, 1 leaves the six pads and Button10, and from 2 on nothing in it remains. Call it again
// after a change of UImode, of chatOnOff or of isGameOver, since the conditions are only read
// here.
void Main::setUImode() {
    constexpr auto chats = [](const Main& main) { return hasOnline() && main.env1.chatOnOff; };
    // After a game over these can't be used.
    constexpr auto plays = [](const Main&) { return !isGameOver; };
    // A part needs both its mode and its condition. Without a condition the mode alone decides.
    struct Part {
        const char* path;
        int last;  ///< the highest `UImode` that shows it
        bool (*suits)(const Main&) = nullptr;
    };
    static constexpr Part parts[] = {{"Joypad/PadA", 1},
                                     {"Joypad/PadB", 1},
                                     {"Joypad/PadX", 1},
                                     {"Joypad/PadY", 1},
                                     {"Joypad/PadL", 1},
                                     {"Joypad/PadR", 1},
                                     {"Button2", 0},
                                     {"ONOFF/Button4", 0},
                                     {"ONOFF/Button6", 0},
                                     {"ONOFF/Button7", 0, plays},
                                     {"ONOFF/Button8", 0, chats},
                                     {"ONOFF/Button9", 0, chats},
                                     {"ONOFF/Button10", 1, plays},
                                     {"JoystickL/Base", 0},
                                     {"JoystickL/TouchCursor", 0},
                                     {"JoystickL/Stick", 0},
                                     {"JoystickR/Base", 0},
                                     {"JoystickR/TouchCursor", 0},
                                     {"JoystickR/Stick", 0}};
    ObjectRef game = panelNamed("Game");
    // Without the panel there is nothing to switch. A single path that isn't found is skipped in
    // the loop below.
    if (!game) return;
    for (const Part& part : parts)
        if (ObjectRef found = game->findPath(part.path, true))
            found->setOn(UImode <= part.last && (!part.suits || part.suits(*this)));
}
