#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

#include "core/census.h"
#include "core/transcript.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/render/screen.h"
#include "engine/scene/loader.h"
#include "engine/scene/scene.h"
#include "engine/script/script.h"
#include "services/online.h"
#include "services/web.h"
#include "ui/dialog.h"

namespace {
constexpr const char* usage = R"(quorvane [options]
  --headless            no graphics, no sound, as fast as it goes
  --offscreen WxH       draws into a buffer of this size
  --seed N              the same seed and the same input give the same game
  --language ja|en|es|zh
  --platform phone|ios|desktop
  --notch L,T,R,B       pixels that a phone's notch and round corners cover: left, top, right, bottom
  --clock TIME          the device's: "2027-04-05 07:30" or "07:30"
  --data FOLDER         where the save file lives
  --server ADDRESS      where chat, other players and the lottery are (https:// unless it says http://)
  --script FILE         plays a script and ends; see src/engine/script/script.h
  --pictures FOLDER     where a script's pictures go (pictures)
  --scene NAME          starts in this scene
  --seconds N           ends after so much game time
  --new-game            leaves the title at once, with nobody at the controls; so do the next two
  --census FILE         writes what everybody does every ten minutes, a line of JSON for each person and one for the world
  --transcript FILE     writes every text that is said or shown meanwhile, each once; with a script, too
  --until DAY:HH:MM     ends then (0:19:00 is the first evening), and tells how fast the game went
  --verbose             more lines on standard error
)";

struct Options {
    Settings settings;
    std::string script, scene = "Velmora";
    std::string census, until, transcript;
    bool newGame = false;
    double seconds = 0;
};

/// Reads the command line. False if the game shouldn't start; `code` is then the exit code.
bool readOptions(int count, char** words, Options& options, int& code) {
    code = 2;
    for (int i = 1; i < count; i++) {
        std::string word = words[i];
        auto value = [&]() -> const char* {
            if (i + 1 < count) return words[++i];
            std::fprintf(stderr, "%s needs a value\n", word.c_str());
            return nullptr;
        };
        auto text = [&](std::string& into) {
            const char* given = value();
            if (given) into = given;
            return given != nullptr;
        };
        std::string number;
        auto refuse = [&](const std::string& given) {
            std::fprintf(stderr, "%s can't be \"%s\"\n", word.c_str(), given.c_str());
            return false;
        };
        auto read = [&](auto& into) {
            if (!text(number)) return false;
            const char* end = number.data() + number.size();
            auto [read, error] = std::from_chars(number.data(), end, into);
            return (error == std::errc() && read == end) || refuse(number);
        };
        auto choose = [&](std::string& into, std::initializer_list<const char*> known) {
            return text(into) && (std::find(known.begin(), known.end(), into) != known.end() || refuse(into));
        };
        Settings& s = options.settings;
        bool good = true;
        if (word == "--help") {
            std::fputs(usage, stdout);
            code = 0;
            return false;
        } else if (word == "--headless") {
            s.mode = Settings::Mode::headless;
        } else if (word == "--offscreen") {
            s.mode = Settings::Mode::offscreen;
            good = text(number) && std::sscanf(number.c_str(), "%dx%d", &s.width, &s.height) == 2 && s.width > 0 &&
                   s.height > 0;
        } else if (word == "--seed") {
            good = read(s.seed);
        } else if (word == "--seconds") {
            good = read(options.seconds);
        } else if (word == "--language") {
            good = choose(s.language, {"ja", "en", "es", "zh"});
        } else if (word == "--platform") {
            good = choose(s.platform, {"phone", "ios", "desktop"});
        } else if (word == "--notch") {
            good = text(number) &&
                   std::sscanf(number.c_str(), "%d,%d,%d,%d", &s.notch[0], &s.notch[1], &s.notch[2], &s.notch[3]) == 4;
        } else if (word == "--clock") {
            good = text(s.clock);
        } else if (word == "--data") {
            good = text(s.data);
        } else if (word == "--server") {
            good = text(number);
            Online::webHost = web::serverAddress(number);
        } else if (word == "--script") {
            good = text(options.script);
        } else if (word == "--pictures") {
            good = text(number);
            script::setPictureFolder(number);
        } else if (word == "--scene") {
            good = text(options.scene);
        } else if (word == "--new-game") {
            options.newGame = true;
        } else if (word == "--census") {
            good = options.newGame = text(options.census);
        } else if (word == "--transcript") {
            good = text(options.transcript);
        } else if (word == "--until") {
            good = options.newGame = text(options.until);
        } else if (word == "--verbose") {
            setVerbose(true);
        } else {
            std::fprintf(stderr, "there is no option %s\n", word.c_str());
            good = false;
        }
        if (!good) {
            std::fputs(usage, stderr);
            return false;
        }
    }
    return true;
}

/// Shows the loading screen until the world is there.
void showLoading() {
    buildObject(modelData("scenes/ui/LOADING"), createObject("Canvas"))->setOn(true);
    constexpr int untilLarge = 3;  // frames; the desktop may still resize the window
    for (int i = 0; i < untilLarge; i++) Engine::frame();
}
}  // namespace

int main(int count, char** words) {
    Options options;
    options.settings.mode = Settings::Mode::window;
    int code;
    if (!readOptions(count, words, options, code)) return code;
    if (!options.script.empty() && !script::load(options.script)) return 2;
    Census census;
    if (options.newGame && !census.begin(options.census, options.until.empty() ? "9999:00:00" : options.until)) {
        std::fprintf(stderr, "can't write %s, or %s is no day and time\n", options.census.c_str(),
                     options.until.c_str());
        return 2;
    }
    Transcript transcript;
    if (!options.transcript.empty() && !transcript.begin(options.transcript)) {
        std::fprintf(stderr, "can't write %s\n", options.transcript.c_str());
        return 2;
    }
    Engine::start(options.settings);
    if (options.script.empty() && !options.newGame) Engine::onClose(askBeforeLeaving);
    if (!screen::works()) {
        std::fprintf(stderr, "Nothing can be shown here. --headless plays without pictures.\n");
        return 1;
    }
    if (options.settings.mode == Settings::Mode::window) showLoading();
    const long begins = frameNumber() + 1;
    loadScene(options.scene);
    bool nothingThere = false;
    Engine::run([&] {
        if (frameNumber() == begins && topLevel().empty()) {  // the scene couldn't be read, which was reported
            nothingThere = true;
            return Engine::quit();
        }
        if (!options.script.empty()) {
            script::advance();
            if (!script::running()) Engine::quit();
        }
        transcript.frame();
        if (options.newGame && !Engine::quitting() && !census.frame()) Engine::quit();
        if (options.seconds > 0 && timeNow() >= options.seconds) Engine::quit();
    });
    if (options.newGame) census.report();
    Engine::stop();
    return script::failed() || nothingThere ? 1 : 0;
}
