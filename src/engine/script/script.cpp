#include "engine/script/script.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "engine/sound/wav.h"
#include "engine/ui/widget.h"

namespace script {
namespace {
struct Step {
    int line;
    Words words;
};

struct Play {
    std::string file, pictures = "pictures";
    std::ifstream more;  ///< the file; from a pipe, steps come while the script goes on
    int lines = 0;
    std::vector<Step> steps;
    size_t next = 0;
    double begun = -1;  ///< when the step that is waiting began, -1 while none is
    bool failed = false;
    bool drawn = true;              ///< a picture was taken this frame, or nothing was drawn yet
    std::function<void()> release;  ///< lifts the finger or key that a step holds
    size_t typed = 0;               ///< how much of a text was typed
    long tapped = 0;                ///< the frame in which the effect of a tap is complete; 0: there is none
    std::string film;               ///< name of the pictures that are taken while the script goes on
    double filmEach = 0.1, filmNext = 0;
    int filmed = 0;
    std::string hears;  ///< name of the recording that is made while the script goes on
    synth::Clip heard;
};
Play play;

std::map<std::string, std::function<std::string(const Words&)>>& facts() {
    static auto* all = new std::map<std::string, std::function<std::string(const Words&)>>;
    return *all;
}
std::map<std::string, std::function<std::string(const Words&)>>& steps() {
    static auto* all = new std::map<std::string, std::function<std::string(const Words&)>>;
    return *all;
}

/// Words are separated by blanks; quotes keep them together.
Words split(const std::string& line) {
    Words words;
    for (size_t i = 0; i < line.size();) {
        if (line[i] == ' ' || line[i] == '\t' || line[i] == '\r') {
            i++;
        } else if (line[i] == '#') {
            break;
        } else if (line[i] == '"') {
            size_t end = line.find('"', i + 1);
            words.push_back(line.substr(i + 1, end == line.npos ? end : end - i - 1));
            i = end == line.npos ? line.size() : end + 1;
        } else {
            size_t end = line.find_first_of(" \t\r", i);
            words.push_back(line.substr(i, end == line.npos ? end : end - i));
            i = end == line.npos ? line.size() : end;
        }
    }
    return words;
}

/// "3", "-0.5", or a time of day as seconds: "08:40".
bool number(const std::string& text, double& value) {
    if (text.empty()) return false;
    char* end = nullptr;
    value = std::strtod(text.c_str(), &end);
    if (*end == ':') {
        const char* minutes = end + 1;
        double m = std::strtod(minutes, &end);
        value = value * 3600 + m * 60;
    }
    return end && *end == 0;
}

float numberAt(const Words& words, size_t i, float otherwise) {
    double value;
    return i < words.size() && number(words[i], value) ? float(value) : otherwise;
}

size_t placeOf(const Words& words, const std::string& word) {
    return size_t(std::find(words.begin(), words.end(), word) - words.begin());
}

std::string answer(const Words& question, std::string& fault) {
    if (question.empty()) return fault = "nothing to ask", "";
    auto fact = facts().find(question[0]);
    if (fact == facts().end()) return fault = "nobody knows \"" + question[0] + "\"", "";
    return fact->second(Words(question.begin() + 1, question.end()));
}

/// Index of the comparison sign between the question and the expected answer.
size_t signOf(const Words& words) {
    static const char* const signs[] = {"==", "!=", "<", "<=", ">", ">=", "contains"};
    size_t at = words.size();
    for (const char* sign : signs) at = std::min(at, placeOf(words, sign));
    return at;
}

bool holds(const Words& words, std::string& found, std::string& fault) {
    const size_t at = signOf(words);
    found = answer(Words(words.begin(), words.begin() + long(at)), fault);
    if (at >= words.size()) return !found.empty() && found != "0" && found != "no";
    std::string sign = words[at], wanted = at + 1 < words.size() ? words[at + 1] : "";
    if (sign == "contains") return found.find(wanted) != found.npos;
    double a, b;
    if (number(found, a) && number(wanted, b)) {
        if (sign == "==") return std::abs(a - b) < 1e-6;
        if (sign == "!=") return std::abs(a - b) >= 1e-6;
        return sign == "<" ? a < b : sign == "<=" ? a <= b : sign == ">" ? a > b : a >= b;
    }
    return sign == "==" ? found == wanted : sign == "!=" ? found != wanted : false;
}

std::string joined(const Words& words, size_t from = 0) {
    std::string text;
    for (size_t i = from; i < words.size(); i++) text += (i > from ? " " : "") + words[i];
    return text;
}

void fail(const Step& step, const std::string& why) {
    std::fprintf(stderr, "%s:%d: %s\n    %s\n", play.file.c_str(), step.line, why.c_str(), joined(step.words).c_str());
    play.failed = true;
}

/// Takes the next step from the file, if there is one.
bool readStep() {
    std::string line;
    while (std::getline(play.more, line)) {
        play.lines++;
        if (Words words = split(line); !words.empty()) return play.steps.push_back({play.lines, words}), true;
    }
    return false;
}

/// For steps that come from a pipe. The game pauses until the next step is written, so that the writer first sees what
/// came of the last one. It also goes on after a step that failed.
void awaitStep() {
    if (!play.more.is_open()) return;
    if (std::exchange(play.failed, false)) play.next = play.steps.size(), play.begun = -1;
    if (play.next < play.steps.size()) return;
    std::fflush(stdout);
    if (!readStep()) play.more.close();
}

enum class Now { done, waits };

/// The step `when`: what stands at the end of the line is done next if the condition holds.
Now consider(const Step& step) {
    const Words question(step.words.begin() + 1, step.words.end());
    const size_t end = signOf(question) + 2;
    std::string found, fault;
    if (end >= question.size()) return fail(step, "when what is how, and what then?"), Now::done;
    const bool isSo = holds(Words(question.begin(), question.begin() + long(end)), found, fault);
    if (!fault.empty()) return fail(step, fault), Now::done;
    const Step next{step.line, Words(question.begin() + long(end), question.end())};
    if (isSo) play.steps.insert(play.steps.begin() + long(play.next) + 1, next);
    return Now::done;
}

/// Holds something down for the time that a step names.
Now holdFor(const Words& words, double since, const std::function<void()>& press, std::function<void()> release) {
    float time = numberAt(words, placeOf(words, "for") + 1, 0.1f);
    if (!play.release) {
        press();
        play.release = std::move(release);
        return Now::waits;
    }
    if (since < double(time)) return Now::waits;
    std::exchange(play.release, nullptr)();
    return Now::done;
}

Now holdWidget(const Step& step, double since) {
    constexpr int finger = 9;
    static vec2 at;  // where the finger is lifted: on the widget, like a tap
    ObjectRef widget = find(step.words[1]);
    Ref<Widget> area = widget ? widget->get<Widget>() : nullptr;
    if (!area && !play.release) {
        if (since > 5) fail(step, "there is no such widget");
        return Now::waits;
    }
    return holdFor(
        step.words, since,
        [&] {
            vec4 r = area->rectangle();
            vec2 middle((r.x + r.z) / 2, screen::size().y - (r.y + r.w) / 2), half((r.z - r.x) / 2, (r.w - r.y) / 2);
            size_t towards = placeOf(step.words, "towards");
            vec2 pull(numberAt(step.words, towards + 1, 0), -numberAt(step.words, towards + 2, 0));
            at = middle + pull * half;
            input::sendFinger(finger, input::Finger::Phase::began, middle);
            if (pull != vec2(0)) input::sendFinger(finger, input::Finger::Phase::moved, at);
        },
        [] { input::sendFinger(finger, input::Finger::Phase::ended, at); });
}

/// A finger or the mouse that presses anywhere, and may be dragged to somewhere else.
Now holdAt(const Step& step, double since, const std::function<void(input::Finger::Phase, vec2)>& send) {
    const Words& w = step.words;
    const size_t to = placeOf(w, "to");
    const vec2 from(numberAt(w, 1, 0), numberAt(w, 2, 0));
    const vec2 end = to < w.size() ? vec2(numberAt(w, to + 1, 0), numberAt(w, to + 2, 0)) : from;
    return holdFor(
        w, since,
        [&] {
            send(input::Finger::Phase::began, from);
            if (end != from) send(input::Finger::Phase::moved, end);
        },
        [=] { send(input::Finger::Phase::ended, end); });
}
void sendOneFinger(input::Finger::Phase phase, vec2 at) { input::sendFinger(8, phase, at); }

/// Types one letter after another, each with its key, as a keyboard reports them.
Now typeLetters(const std::string& text, double since) {
    constexpr double each = 0.05;
    size_t end = 0;
    for (double due = 0; due <= since && end < text.size(); due += each) {
        const size_t begin = end++;
        while (end < text.size() && (text[end] & 0xc0) == 0x80) end++;
        if (begin < play.typed) continue;
        play.typed = end;
        const std::string letter = text.substr(begin, end - begin);
        const std::string key = letter == " " ? "space" : std::string(1, char(std::tolower(letter[0] & 0x7f)));
        if (letter.size() == 1) input::sendKey(key, true);
        input::sendText(letter);
        if (letter.size() == 1) input::sendKey(key, false);
    }
    return end < text.size() ? Now::waits : (play.typed = 0, Now::done);
}

/// True for the name of a gamepad button. Names of two words stand in quotes: `pad right shoulder` would press "right".
bool isButton(const std::string& name) {
    constexpr std::string_view buttons[] = {
        "a",     "b",     "x",  "y",    "left shoulder", "right shoulder", "left stick", "back",
        "start", "guide", "up", "down", "left",          "right",          "right stick"};
    return std::find(std::begin(buttons), std::end(buttons), name) != std::end(buttons);
}

/// A second finger, which stays down during further steps: `thumb 150 600 to 150 500`, then `thumb up`.
Now holdThumb(const Words& w) {
    constexpr int finger = 7;
    static vec2 at;
    if (w[1] == "up") return input::sendFinger(finger, input::Finger::Phase::ended, at), Now::done;
    const size_t to = placeOf(w, "to");
    at = vec2(numberAt(w, 1, 0), numberAt(w, 2, 0));
    input::sendFinger(finger, input::Finger::Phase::began, at);
    if (to < w.size()) {
        at = vec2(numberAt(w, to + 1, 0), numberAt(w, to + 2, 0));
        input::sendFinger(finger, input::Finger::Phase::moved, at);
    }
    return Now::done;
}

Now press(const Step& step, double since, void (*send)(std::string_view, bool)) {
    const Words& w = step.words;
    const bool halves = w.size() > 2 && w[2] != "for" && (w[1] == "down" || w[1] == "up");
    if (send == input::sendPad &&
        (w.size() < 2 || !isButton(w[halves ? 2 : 1]) || (!halves && w.size() > 2 && w[2] != "for"))) {
        fail(step, "no gamepad has such a button");
        return Now::done;
    }
    if (halves) {
        send(w[2], w[1] == "down");
        return Now::done;
    }
    std::string what = w.size() > 1 ? w[1] : "";
    return holdFor(w, since, [&] { send(what, true); }, [=] { send(what, false); });
}

Now waitFor(const Step& step, double since) {
    const Words& w = step.words;
    if (w.size() < 2 || w[1] != "until") return since >= double(numberAt(w, 1, 0)) ? Now::done : Now::waits;
    size_t within = placeOf(w, "within");
    std::string found, fault;
    if (holds(Words(w.begin() + 2, w.begin() + long(within)), found, fault)) return Now::done;
    if (!fault.empty())
        fail(step, fault);
    else if (since > double(numberAt(w, within + 1, 60)))
        fail(step, "waited in vain; it is \"" + found + "\"");
    return Now::waits;
}

/// Takes the next picture of a film when it is due, whatever the script does meanwhile.
void film() {
    if (play.film.empty()) return;
    constexpr double settles = 0.25;
    if (timeNow() > play.filmNext - settles) Engine::drawOneIn(1);
    if (timeNow() < play.filmNext) return;
    play.filmNext = timeNow() + play.filmEach - 0.001;
    char number[20];
    std::snprintf(number, sizeof number, "-%03d.png", play.filmed++);
    screen::savePicture(play.pictures + "/" + play.film + number);
}

void beginFilm(const Words& w) {
    play.film = w.size() > 1 && w[1] != "ends" ? w[1] : "";
    play.filmEach = double(numberAt(w, placeOf(w, "each") + 1, 0.1f));
    play.filmNext = timeNow() + 0.2;  // shadows and labels need some frames to settle
    play.filmed = 0;
}

void hear() {
    if (play.hears.empty()) return;
    const std::vector<float> samples = sound::record(frameTime);
    for (size_t i = 0; i + 1 < samples.size(); i += 2) {
        play.heard.left.push_back(samples[i]);
        play.heard.right.push_back(samples[i + 1]);
    }
}

/// Saves the last recording, and prints how loud each of its seconds was. Then begins the next one.
void beginHearing(const Words& w) {
    if (!play.hears.empty()) {
        std::printf("%s:", play.hears.c_str());
        const synth::Samples& all = play.heard.left;
        for (size_t second = synth::sampleRate, i = 0; i + second <= all.size(); i += second)
            std::printf(" %.0f", double(synth::loudness({&all[i], &all[i] + second}, 1, 100)));
        std::puts(" dB");
        std::filesystem::create_directories(play.pictures);
        if (const std::string path = play.pictures + "/" + play.hears + ".wav"; !synth::writeWav(path, play.heard))
            std::fprintf(stderr, "%s can't be written\n", path.c_str());
    }
    play.hears = w.size() > 1 && w[1] != "ends" ? w[1] : "";
    play.heard = {};
    if (!play.hears.empty()) sound::startRecording();
}

/// Without a window, only the frames before a picture are drawn: shadows and labels need some of them to settle.
Now takePicture(const std::string& name, double since) {
    bool unseen = Engine::settings().mode == Settings::Mode::offscreen;
    if (unseen) Engine::drawOneIn(1);
    if (unseen && since < 0.6) return Now::waits;
    screen::savePicture(play.pictures + "/" + name);
    return Now::done;
}

Now perform(const Step& step, double since) {
    const Words& w = step.words;
    const std::string& what = w[0];
    if (what == "wait") return waitFor(step, since);
    if (what == "tap") {
        if (play.tapped) return frameNumber() < play.tapped ? Now::waits : (play.tapped = 0, Now::done);
        std::string why;
        if (w.size() > 1 && ui::tap(w[1], &why)) return play.tapped = frameNumber() + 3, Now::waits;
        if (since > 5) fail(step, why);
        return Now::waits;
    }
    if (what == "hold" && w.size() > 1) return holdWidget(step, since);
    if (what == "finger" && w.size() > 2) return holdAt(step, since, sendOneFinger);
    if (what == "mouse" && w.size() > 2) return holdAt(step, since, input::sendMouse);
    if (what == "thumb" && w.size() > 1) return holdThumb(w);
    if (what == "key") return press(step, since, input::sendKey);
    if (what == "pad") return press(step, since, input::sendPad);
    if (what == "axis" && w.size() > 2) return input::sendAxis(w[1], numberAt(w, 2, 0)), Now::done;
    if (what == "type") return typeLetters(joined(w, 1), since);
    if (what == "picture" && w.size() > 1) return takePicture(w[1], since);
    if (what == "film") {
        beginFilm(w);
        return play.film.empty() && since < 0.05 ? Now::waits : Now::done;  // the last picture is still drawn
    }
    if (what == "hear") return beginHearing(w), Now::done;
    if (what == "print") {
        std::string fault, found = answer(Words(w.begin() + 1, w.end()), fault);
        std::printf("%s: %s\n", joined(w, 1).c_str(), fault.empty() ? found.c_str() : fault.c_str());
        return Now::done;
    }
    if (what == "when") return consider(step);
    if (what == "expect") {
        std::string found, fault;
        if (!holds(Words(w.begin() + 1, w.end()), found, fault))
            fail(step, fault.empty() ? "it is \"" + found + "\"" : fault);
        return Now::done;
    }
    auto own = steps().find(what);
    std::string why = own == steps().end() ? "there is no such step" : own->second(Words(w.begin() + 1, w.end()));
    if (!why.empty()) fail(step, why);
    return Now::done;
}

void addOwnFacts() {
    addFact("text", [](const Words& w) {
        ObjectRef object = w.empty() ? nullptr : find(w[0]);
        Ref<Text> text = object ? object->getBelow<Text>() : nullptr;
        return text ? text->text() : std::string();
    });
    addFact("exists", [](const Words& w) { return std::string(!w.empty() && find(w[0]) ? "yes" : "no"); });
    addFact("focus", [](const Words&) { return ui::focused() ? ui::focused()->path() : std::string(); });
    addFact("scene", [](const Words&) { return sceneName(); });
    addFact("time", [](const Words&) { return std::to_string(timeNow()); });
}
}  // namespace

void addFact(const std::string& name, std::function<std::string(const Words&)> answer) {
    facts()[name] = std::move(answer);
}
void addStep(const std::string& name, std::function<std::string(const Words&)> act) { steps()[name] = std::move(act); }
void setPictureFolder(const std::string& folder) { play.pictures = folder; }
void insert(const std::vector<std::string>& lines) {
    size_t at = play.next + 1;
    for (const std::string& line : lines)
        play.steps.insert(play.steps.begin() + long(at++), {play.steps[play.next].line, split(line)});
}

bool load(const std::string& file) {
    std::string pictures = play.pictures;
    play = {};
    play.pictures = pictures;
    play.file = file;
    play.more.open(file);
    if (!play.more) {
        std::fprintf(stderr, "%s: can't be read\n", file.c_str());
        return false;
    }
    addOwnFacts();
    if (std::filesystem::is_fifo(file)) return true;
    while (readStep()) {}
    play.more.close();
    return true;
}

bool running() { return play.more.is_open() || (!play.failed && play.next < play.steps.size()); }
bool failed() { return play.failed; }

void advance() {
    awaitStep();
    bool unseen = Engine::settings().mode == Settings::Mode::offscreen;
    if (unseen && play.next < play.steps.size() && play.steps[play.next].words[0] != "picture")
        Engine::drawOneIn(play.begun >= 0 && timeNow() - play.begun > 5 ? 600 : 20);
    if (running()) film(), hear();
    while (!play.failed && play.next < play.steps.size()) {
        if (play.begun < 0) play.begun = timeNow();
        const Step& step = play.steps[play.next];  // invalid after a step that inserts others
        const bool picture = step.words[0] == "picture";
        if (perform(step, timeNow() - play.begun) == Now::waits) return;
        play.next++;
        play.begun = -1;
        if (picture) return;  // the picture shows this frame, before the next step changes anything
        awaitStep();
    }
}
}  // namespace script
