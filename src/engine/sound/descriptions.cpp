/*
 * Reads the JSON files under "sounds" into descriptions of clips, and renders a description when
 * it is asked for. The constructor of Book loads levels and instruments first, because good()
 * checks the clips against them; a clip that passes enters the list once for each take. The small
 * readers above it keep a default where a field is missing, and complain about entries that they
 * can't use. Afterwards make() picks the renderer for a song or a sound and brings the result to
 * the level that the clip names.
 */
#include "engine/sound/descriptions.h"

#ifdef __SSE__
#include <xmmintrin.h>
#endif

#include "engine/files/data.h"

namespace synth {
namespace {

/// While it exists, extremely small numbers count as zero. Tones that die away end in such numbers, which slow the
/// processor down a hundredfold. It is only used here: the game's own sums must not depend on which thread makes a
/// clip.
struct NoTinyNumbers {
#ifdef __SSE__
    // The old state is read before the constructor body changes it, so the destructor can put it
    // back. The two bits of 0x8040 make tiny results and tiny operands zero; the register belongs
    // to the thread, so other threads don't notice.
    unsigned before = _mm_getcsr();
    NoTinyNumbers() { _mm_setcsr(before | 0x8040); }
    ~NoTinyNumbers() { _mm_setcsr(before); }
#endif
};

// Reads a plain number as a single point at time 0, and a list as pairs of time and value. It
// takes the curve as a whole or not at all: after one bad entry the default is used.
Curve curve(const Data& data, Curve otherwise) {
    if (!data.present()) return otherwise;
    Curve read;
    if (data.isNumber()) read.points = {{0, data.asNumber()}};
    if (data.isList())
        for (const Data& point : data.list()) {
            std::vector<Data> pair = point.list();
            if (pair.size() == 2) read.points.push_back({pair[0].asNumber(), pair[1].asNumber()});
        }
    // A point that isn't a pair was left out above, so the counts differ: [[0, 440], [0.5]] gives
    // one point for two entries and is refused. An empty list is refused too.
    bool good = !read.points.empty() && (data.isNumber() || read.points.size() == data.list().size());
    for (auto [time, value] : read.points) good &= value > 0;
    if (good) return read;
    data.complain("a number above 0 is needed here, or [[seconds, number], ...]");
    return otherwise;
}

/// Reads a mouth, which is written as vowels: [[0, "u"], [0.2, "a"]]. A `throat` above 1 makes a smaller mouth.
std::array<Curve, 3> mouth(const Data& vowels, float throat) {
    // Three values for each vowel, one for each of the curves. With a throat of 1.2, "a" becomes
    // 1020, 1500 and 3360.
    static const std::map<std::string, std::array<float, 3>> shapes{{"a", {850, 1250, 2800}}, {"e", {480, 1950, 2600}},
                                                                    {"i", {300, 2300, 3000}}, {"o", {480, 850, 2600}},
                                                                    {"u", {340, 800, 2300}},  {"m", {260, 1000, 2200}}};
    // A bad entry adds to none of the three curves, so they keep the same number of points at the
    // same times. Without vowels all three stay empty.
    std::array<Curve, 3> curves;
    for (const Data& vowel : vowels.list()) {
        std::vector<Data> pair = vowel.list();
        auto shape = pair.size() == 2 ? shapes.find(pair[1].asText()) : shapes.end();
        if (shape == shapes.end())
            vowel.complain("[seconds, \"a\"] is needed here, or another of e i o u m");
        else
            for (size_t f = 0; f < 3; f++) curves[f].points.push_back({pair[0].asNumber(), shape->second[f] * throat});
    }
    return curves;
}

// A missing wave is a sine without complaint; an unknown name gives a sine too, but is reported.
Wave wave(const Data& data) {
    static const std::map<std::string, Wave> waves{{"sine", Wave::sine},
                                                   {"triangle", Wave::triangle},
                                                   {"saw", Wave::saw},
                                                   {"square", Wave::square},
                                                   {"noise", Wave::noise}};
    if (!data.present()) return Wave::sine;
    if (auto found = waves.find(data.asText()); found != waves.end()) return found->second;
    data.complain("there is no such wave");
    return Wave::sine;
}

std::vector<Layer> layers(const Data& all) {
    std::vector<Layer> read;
    for (const Data& data : all.list()) {
        Layer l;
        l.wave = wave(data.field("wave"));
        // Names stand beside the addresses of the members they fill. The present value is passed
        // as the default, so a field that is not written keeps what Layer starts with.
        for (auto [name, value] : {std::pair("pitch", &l.pitch),
                                   {"lowpass", &l.lowpass},
                                   {"highpass", &l.highpass},
                                   {"bandpass", &l.bandpass}})
            *value = curve(data.field(name), *value);
        for (auto [name, value] : {std::pair("gain", &l.gain),
                                   {"attack", &l.attack},
                                   {"hold", &l.hold},
                                   {"fade", &l.fade},
                                   {"fmRatio", &l.fmRatio},
                                   {"fmDepth", &l.fmDepth},
                                   {"fmFade", &l.fmFade},
                                   {"vibrato", &l.vibrato},
                                   {"vibratoRate", &l.vibratoRate},
                                   {"tremolo", &l.tremolo},
                                   {"tremoloRate", &l.tremoloRate},
                                   {"detune", &l.detune},
                                   {"drive", &l.drive},
                                   {"q", &l.q},
                                   {"perSecond", &l.perSecond},
                                   {"until", &l.until},
                                   {"vary", &l.vary},
                                   {"varyGain", &l.varyGain}})
            *value = data.number(name, *value);
        l.steady = data.flag("steady");
        l.voices = data.whole("voices", l.voices);
        l.vowel = mouth(data.field("vowel"), data.number("throat", 1));
        // Times that are written replace the default ones instead of being added to them.
        if (std::vector<Data> times = data.field("at").list(); !times.empty()) {
            l.at.clear();
            for (const Data& time : times) l.at.push_back(time.asNumber());
        }
        data.complainAboutRest("a layer of a sound");
        read.push_back(std::move(l));
    }
    return read;
}

/// Joins a long text that is written in several lines.
std::string lines(const Data& data) {
    // ["C D", "E F"] becomes "C D|E F". No bar is put in while the text is still empty, so empty
    // lines at the start leave no trace.
    std::string all;
    for (const Data& line : data.list()) all += (all.empty() ? "" : "|") + line.asText();
    return all;
}

Part part(const Data& data) {
    Part p;
    p.instrument = data.text("instrument");
    p.notes = lines(data.field("notes"));
    p.pattern = lines(data.field("pattern"));
    // A range that isn't a pair is reported and left out; the part itself is kept with its other
    // ranges.
    for (const Data& range : data.field("bars").list()) {
        std::vector<Data> ends = range.list();
        if (ends.size() == 2)
            p.bars.push_back({int(ends[0].asNumber()), int(ends[1].asNumber())});
        else
            range.complain("[first bar, last bar] is needed here");
    }
    p.around = data.whole("around", p.around);
    p.loud = data.number("loud");
    p.pan = data.number("pan");
    data.complainAboutRest("a part of a song");
    return p;
}

// Fills the sound and the song alike, without deciding which of them the clip needs; good() judges
// that later. The room is read last, since isSong() is asked about the description as filled so
// far.
Description describe(const std::string& name, const Data& data) {
    Description d;
    d.name = name;
    d.purpose = data.text("for");
    d.level = data.text("level");
    d.varies = data.flag("varies");
    d.takes = data.whole("takes", d.takes);
    d.carries = data.number("carries", d.carries);
    d.kind = data.text("kind", name);
    d.apart = data.number("apart", d.apart);
    d.sound.layers = layers(data.field("layers"));
    d.sound.length = data.number("length");
    if (Data echo = data.field("echo"); echo.present())
        d.sound.echo = {echo.number("amount"), echo.number("seconds", d.sound.echo.seconds)};
    d.song.tempo = data.number("tempo", d.song.tempo);
    d.song.beats = data.whole("beats", d.song.beats);
    d.song.swing = data.number("swing");
    d.song.chords = data.text("chords");
    d.song.once = data.flag("once");
    d.song.calm = data.flag("calm");
    for (const Data& next : data.field("then").list()) d.song.then.push_back(next.asText());
    d.song.rest = data.number("rest", d.song.rest);
    for (const Data& one : data.field("parts").list()) d.song.parts.push_back(part(one));
    if (Data room = data.field("room"); room.present())
        (d.isSong() ? d.song.room : d.sound.room) = {room.number("amount"), room.number("seconds", 1)};
    data.complainAboutRest("a clip");
    return d;
}

/// Each clip has its own noise, the same on every machine.
uint32_t seedOf(const std::string& name) {
    // Overflow simply wraps, as the number is unsigned. "ab" gives 7 * 31 + 97 = 314, then 314 *
    // 31 + 98 = 9832. The cast to uint8_t matters for letters beyond ASCII, as char is signed on
    // some machines only.
    uint32_t seed = 7;
    for (char c : name) seed = seed * 31 + uint8_t(c);
    return seed;
}
}  // namespace

Book::Book() {
    const std::string common = "sounds/instruments.json";
    Data shared = Data::load(common);
    lowest_ = shared.number("lowest", lowest_);
    highest_ = shared.number("highest", highest_);
    for (auto& [name, level] : shared.field("levels").fields()) levels[name] = level.asNumber();
    for (auto& [name, data] : shared.field("instruments").fields())
        instruments_[name] = {layers(data.field("layers")), data.flag("held")};
    // A clip is checked once, before its takes are copied, so a mistake is reported once and costs
    // only that clip. With takes = 3, three entries follow each other that differ in take: 0, 1
    // and 2.
    for (const std::string& path : assetFiles("sounds", ".json"))
        if (path != common)
            for (auto& [name, data] : Data::load(path).fields())
                if (Description d = describe(name, data); good(d, data))
                    for (d.take = 0; d.take < d.takes; d.take++) sounds.push_back(d);
}

/// Finds mistakes while reading, so that make() can't fail later on another thread.
bool Book::good(const Description& d, const Data& data) const {
    // Holds one fault at a time: a later check overwrites an earlier one, so a clip with several
    // mistakes shows them one after another as they are mended.
    std::string fault;
    if (!levels.contains(d.level)) fault = "there is no level \"" + d.level + "\"";
    if (d.sound.layers.empty() && d.song.parts.empty()) fault = "a clip needs layers or parts";
    if (d.isSong() && d.song.chords.empty()) fault = "a song needs chords, one a bar";
    if (d.song.tempo <= 0 || d.song.beats <= 0) fault = "tempo and beats are above 0";
    // The notes and chords are parsed only to see whether that throws; the result is dropped.
    try {
        for (const Part& part : d.song.parts) {
            if (!instruments_.contains(part.instrument)) fault = "there is no instrument \"" + part.instrument + "\"";
            read(part, readChords(d.song));
        }
    } catch (const std::exception& error) {
        fault = error.what();
    }
    if (!fault.empty()) data.complain(fault);
    return fault.empty();
}

Clip Book::make(const Description& d) const {
    // Lives until the function returns, so it covers both rendering and finish().
    NoTinyNumbers zero;
    Clip clip;
    // A sound's seed comes from its name, plus 97 for each take: with 9832 for take 0, take 1 gets
    // 9929. Takes thus differ in their noise, yet come out the same each time.
    if (d.isSong())
        clip = render(d.song, instruments_);
    else
        clip = {render(d.sound, seedOf(d.name) + 97 * uint32_t(d.take)), {}, d.isLoop()};
    // at() throws for an unknown level, but good() has kept such clips out of the list. Music has
    // its own lower limit of 70 in place of the one from the shared file.
    finish(clip, levels.at(d.level), d.listen(), d.isMusic() ? 70 : lowest_, highest_);
    return clip;
}

}  // namespace synth
