// The game manager's frame: weather, clock, and the timetable that starts each school period.
#include <chrono>

#include "character/everybody.h"
#include "core/steps.h"
#include "core/whole_cast.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/sky.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "player/steering.h"
#include "ui/blackboard.h"
#include "ui/buttons.h"
#include "ui/dialog.h"
#include "ui/texts.h"
#include "world/lost.h"

namespace {
void changeWeather(Main& main);
void pressA(Main& main);
void turnWheel(Main& main);
void measureFrames(Main& main);
void showBoost(Main& main);
void fadeRatings();
void settleMoods();

constexpr float day = clockAt(24);

// A timer can end slightly below 0, so callers test for <= 0 and not for exactly 0.
void countDown(float& timer) {
    if (timer > 0) timer -= frameTime;
}
double wallClock() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}  // namespace

// The order of the early returns decides what runs when. Screenshots and weather go on during a
// pause, the title answers its keys after that, and until loadComplete3 is set only the clock
// hands are kept right. The rest needs a loaded game.
void Main::onFrame() {
    if (!loadComplete2) return;
    if (input::keyPressed("f12") || input::keyPressed("printscreen")) CaptchaScreen();
    countDown(cameraEffectTimer);
    if (cameraEffectTimer <= 0) cameraEffect = 0;
    countDown(weatherTimer);
    if (weatherTimer <= 0) changeWeather(*this);
    // Unlike countDown, this also takes a timer of exactly 0 below zero, and then leaves it alone.
    if (paintTimer >= 0) paintTimer -= frameTime;
    if (pause) return;

    if (isTopMenu && buttonA()) return pressA(*this);
    if (isTopMenu && input::keyPressed("escape")) return askForLeaving(*this);
    if (whether == 1) sky::now().turn = float(std::fmod(timeNow(), 360));
    if (!loadComplete3) return passHours(*this);
    turnWheel(*this);
    measureFrames(*this);
    // The slower jobs run about once a second. After a long frame they run once and don't catch
    // up.
    if (timeNow() >= double(nextTime)) {
        nextTime = float(timeNow()) + 1;
        passHours(*this);
        if (!isTopMenu) {
            rideFerrisWheel();
            bringBackLost();
            if (const Ref<Character> player = person(playerNo)) helpOutOfCorner(*player);
            updateStatusText();
            checkAfterSchool();
        }
    }
    if (!isTopMenu) showBoost(*this);
    if (!isBetween(clockAt(6), clockAt(18)))
        LightOn();
    else
        LightOff();
    passTime(*this);
    // Set after passTime, so that the sky gets the clock as it stands at the end of the frame.
    sky::now().hour = datetime / 3600;
    if (isBlackBoard > 0) drawWithFinger(*this);
}

namespace {
// Each branch has to set weatherTimer, or onFrame would call this again in the next frame. One
// fine spell in five lasts only 2 to 5 minutes, the others 40 to 80.
void changeWeather(Main& main) {
    if (main.whether == 1) {
        main.Sunny();
        main.weatherTimer = chance(0.2f) ? randomFloat(120, 300) : randomFloat(2400, 4800);
    } else {
        main.Rainny();
        main.weatherTimer = randomFloat(20, 60);
    }
}

void pressA(Main& main) {
    main.onButtonClick(int(UiPanel::TopMenu), 1);  // answers a dialog instead if one is open
}

void turnWheel(Main& main) {
    if (!main.kanranRotate || !main.kanranAxis) return;
    // fmod keeps the angle below 360, the range for which lowestGondola and endTurn are made.
    main.kanranAxisAngle = std::fmod(main.kanranAxisAngle + frameTime * 4, 360.f);
    main.kanranAxis->setLocalRotation(main.kanranRest * euler(0, 0, main.kanranAxisAngle));
    // Undoes the axis's turn and the gondola's own place on the wheel, so that it hangs upright.
    // Gondola 2 gets -60 - 50 = -110 degrees when the wheel is at 50.
    for (size_t i = 0; i < main.kanranGondra.size(); i++)
        if (main.kanranGondra[i])
            main.kanranGondra[i]->setLocalRotation(euler(0, 0, -30 * float(i) - main.kanranAxisAngle));
}

/// Measures frames in real time. If drawing is slow, shortens the view and thickens the haze.
void measureFrames(Main& main) {
    static double since = wallClock();
    const double now = wallClock();
    if (now - since < 1) return;
    const float before = main.fpsNow;
    const bool isPlayed = Engine::settings().mode == Settings::Mode::window;
    main.fpsNow = isPlayed ? float(double(screen::framesDrawn() - main.frameCount) / (now - since)) : 60;
    since = now;
    main.frameCount = screen::framesDrawn();
    if (main.fpsText) main.fpsText->setText(main.env1.fpsMode == 1 ? formatNumber(double(main.fpsNow), 1) + "fps" : "");

    if (!isPlayed || !main.mainCamera) return;
    constexpr float swift = 24;
    // Set once, when this line is first reached, and so before the view has been shortened below.
    static const float asFarAsItGoes = main.mainCamera->farthest;
    const float fps = std::max(main.fpsNow, before);  // ignores a single slow frame
    // 20 frames a second give a sight of 140, and 8 give 70 instead of 56. A sight of 0 stands for
    // no limit, so the next line restores the full view.
    sky::now().sight = fps < swift ? std::clamp(fps * 7, 70.f, 170.f) : 0;
    main.mainCamera->farthest = sky::now().sight > 0 ? sky::now().sight : asFarAsItGoes;
}

void showBoost(Main& main) {
    countDown(main.env1.greenTimer);
    if (!main.GreenTimerText) return;
    int seconds = int(main.env1.greenTimer);
    std::string text;
    // Minutes are rounded down: 125 seconds show as 2 minutes, 59 as plain seconds. Once the timer
    // has run out, the empty text clears the display.
    if (main.env1.greenTimer > 0)
        text = "Boost " + (seconds < 60 ? std::to_string(seconds) : std::to_string(seconds / 60) + words("分", "min"));
    main.GreenTimerText->setText(text);
}
}  // namespace

std::string clockText(float clock) {
    char text[16];
    // Hours wrap at midnight: 90000 gives 01:00.
    std::snprintf(text, sizeof text, "%02d:%02d", int(clock) / 3600 % 24, int(clock) / 60 % 60);
    return text;
}

std::string Main::getDatetime() const { return clockText(datetime); }

void passHours(Main& main) {
    if (main.datetime > day) {
        main.day++;
        main.envSave();
        // Subtracting keeps the seconds already past midnight, which setting the clock to 0 would
        // lose.
        main.datetime -= day;
    }
    const int hour = int(main.datetime) / 3600, minute = int(main.datetime) % 3600 / 60;
    if (main.loadComplete3) {
        // Hours are numbered across days, so 07:00 on day 2 is 55. A jump from 55 to 58 counts as
        // one change, and a jump by whole days as none, because the hour is the same.
        const int before = std::exchange(main.preHour, main.day * 24 + hour);
        if (main.preHour > before && hour != before % 24) {  // ratings don't fade when the clock is turned back
            zombieWave(main);
            if (before >= 0) {  // nor when a game starts
                fadeRatings();
                settleMoods();
            }
        }
    }
    auto turn = [](const ObjectRef& hand, float degrees) {
        if (hand) hand->setLocalRotation(euler(0, 0, degrees));
    };
    // At 07:30 the short hand stands at 7.5 * 30 = 225 degrees and the long one at 180.
    for (const ObjectRef& hand : main.ClockShort2) turn(hand, (float(hour) + float(minute) / 60) * 30);
    for (const ObjectRef& hand : main.ClockLong2) turn(hand, float(minute) * 6);
}

namespace {
void fadeRatings() {
    auto counts = [](const Ref<Character>& who) { return who && isAlive(*who) && isOfSchool(who->type); };
    for (const Ref<Character>& rater : Main::chcc) {
        if (!counts(rater)) continue;
        const float ofPlayer = rater->lover == Main::playerNo ? 0.955f : 0.945f;
        // The two lists may differ in length, so the shorter one sets the end. Likes and dislikes
        // both shrink towards 0: in an hour 50 becomes 49.5 for others, 47.25 for the player, and
        // 47.75 if the player is the rater's lover.
        for (size_t s = 0; s < std::min(rater->reputation.size(), Main::chcc.size()); s++)
            if (counts(Main::chcc[s])) rater->reputation[s] *= int(s) != Main::playerNo ? 0.99f : ofPlayer;
    }
}

/// Lets moods fade. Without that, all the pleasant things in a day would make everybody perfectly happy by ten o'clock.
void settleMoods() {
    // Called once per change of hour, so a mood of 80 falls to 40 and then to 20 if nothing else
    // touches it.
    for (const Ref<Character>& who : Main::chcc)
        if (who && !who->killerFlag) who->emotion *= 0.5f;  // a killer's mood depends on the hunt
}
}  // namespace
