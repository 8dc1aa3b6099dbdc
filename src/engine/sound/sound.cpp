#include "engine/sound/sound.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <chrono>
#include <thread>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/sound/clips.h"

namespace {
using sound::Clip;

constexpr size_t mostAtOnce = 32;  ///< how many are heard at once; of more, the nearest win
constexpr float onceReach = 20;    ///< metres up to which one-shots are begun
constexpr float nearby = 3, faintest = 60;
constexpr float musicFades = 1.6f, loopsFade = 0.3f;  ///< seconds for fading in and out

/// Something that plays, audible or not.
struct Voice {
    uint32_t id = 0;
    Clip* clip = nullptr;
    Ref<SoundSource> owner;
    bool once = false;    ///< rings out by itself, also without its owner
    bool leaves = false;  ///< it fades out, and has no owner any more
    bool loop = false, paused = false, everywhere = false, begun = false;
    float volume = 1, pitch = 1;    ///< of this voice alone
    float loudness = 1, speed = 1;  ///< with the volume and pitch of its owner
    float position = 0;             ///< seconds into the clip; below 0 it has yet to begin
    float fade = 1;                 ///< 0..1
    Clip* piece = nullptr;          ///< the clip that its owner plays; `clip` may be a later part or another take of it
    Clip* before = nullptr;         ///< the part before this one
    float distance = 0;
    vec3 place{0};
    ALuint source = 0;
};

struct World {
    std::vector<Voice> voices;
    std::unique_ptr<sound::Clips> clips;
    uint32_t lastId = 0;
    vec3 ears{0};
    quat earsTurn{1, 0, 0, 0};
    float music = 1, others = 1;  ///< volumes
    bool calm = false;

    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    size_t sources = 0;        ///< how many the sound library gives
    std::vector<ALuint> free;  ///< sources that play nothing
};
World& world() {
    static auto* one = new World;
    return *one;
}

sound::Clips& clips() {
    if (!world().clips) world().clips = std::make_unique<sound::Clips>(world().context != nullptr);
    return *world().clips;
}

Clip* findClip(std::string_view name) {
    Clip* clip = clips().find(name);
    if (!clip) logFault("there is no sound \"" + std::string(name) + "\"");
    return clip;
}

Voice* findVoice(uint32_t id) {
    if (id)
        for (Voice& voice : world().voices)
            if (voice.id == id) return &voice;
    return nullptr;
}

void silence(Voice& voice) {
    if (!voice.source) return;
    alSourceStop(voice.source);
    alSourcei(voice.source, AL_BUFFER, 0);
    world().free.push_back(voice.source);
    voice.source = 0;
}

/// Ends a voice. Music and other loops fade out, and remember where they were. True if nothing is left of the voice.
bool takeLeave(Voice& voice) {
    if (!voice.once) voice.piece->left = {voice.clip, voice.position};
    if (voice.once || !voice.source) {
        silence(voice);
        return true;
    }
    voice.owner = nullptr;
    voice.id = 0;
    voice.leaves = true;
    return false;
}

void end(uint32_t id) {
    if (id) std::erase_if(world().voices, [&](Voice& voice) { return voice.id == id && takeLeave(voice); });
}

uint32_t begin(Voice voice) {
    voice.id = ++world().lastId;
    clips().want(*voice.clip);
    world().voices.push_back(std::move(voice));
    return world().lastId;
}

/// A random number, 0..1. It doesn't come from the game's own generator, because a loudspeaker must change nothing in
/// the game.
float anyShare() {
    static Chance next(1);
    return next(0, 1);
}

template <class T>
const T& drawFrom(const std::vector<T>& all) {
    return all[size_t(anyShare() * float(all.size()))];
}

/// Converts to the space of the sound library, which is right-handed.
void setVector(ALuint source, ALenum what, vec3 v) { alSource3f(source, what, v.x, v.y, -v.z); }

float loudnessAt(float distance) {
    if (distance <= nearby) return 1;
    return std::max(0.f, nearby / distance * (1 - (distance - nearby) / (faintest - nearby)));
}

/// How much of a sound gets through: walls and ceilings take away most of what happens in the next room.
float throughWalls(vec3 place, float distance) {
    // Metres within which nothing is muffled, because the player is never behind a wall. `left` is what a wall leaves.
    constexpr float beside = 4.5f, left = .3f;
    if (distance < beside) return 1;
    return lineBlocked(place + vec3(0, 1, 0), world().ears) ? left : 1;
}

/// True if two nearer sources have just begun the same clip. Of many people who say the same at once, only two are
/// heard.
bool isChorus(const Clip& clip, float distance) {
    constexpr float moment = .25f;
    return std::ranges::count_if(world().voices, [&](const Voice& voice) {
               return voice.once && voice.piece == &clip && voice.position < moment && voice.distance <= distance;
           }) >= 2;
}

float fadingTime(const Voice& voice) { return voice.clip->about->isMusic() ? musicFades : loopsFade; }

/// The next part of a piece: a calm one in the evening, and not the one that came before this one, if there is a
/// choice.
Clip* nextPart(const Voice& voice) {
    std::vector<Clip*> parts;
    for (const std::string& name : voice.clip->about->song.then)
        if (Clip* part = findClip(name)) parts.push_back(part);
    auto keep = [&](auto fits) {
        if (std::ranges::any_of(parts, fits)) std::erase_if(parts, [&](Clip* part) { return !fits(part); });
    };
    if (world().calm) keep([](Clip* part) { return part->about->song.calm; });
    keep([&](Clip* part) { return part != voice.before; });
    return parts.empty() ? voice.piece : drawFrom(parts);
}

/// Goes on to the next part of a piece. It begins after a rest, in which it is made.
void turnPage(Voice& voice) {
    constexpr float shortest = .6f, longest = 1.4f, evening = 2;
    const float rest = voice.clip->about->song.rest * (world().calm ? evening : 1);
    silence(voice);
    voice.before = std::exchange(voice.clip, nextPart(voice));
    voice.position = -rest * glm::mix(shortest, longest, anyShare());
    voice.begun = false;
    clips().want(*voice.clip);
}

/// True if a part of a piece has been heard to its end. The loudspeaker decides that, because it keeps its own time
/// when the game's frames take longer.
bool isThrough(const Voice& voice, float length) {
    if (!voice.source || voice.clip->about->song.then.empty()) return voice.position >= length;
    ALint state = AL_PLAYING;
    alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED && voice.position > length * 0.2f;  // an unplugged loudspeaker stops at once, each time
}

/// Moves a voice on by a frame. False when it is over.
bool advance(Voice& voice) {
    voice.fade = moveTowards(voice.fade, voice.leaves ? 0.f : 1.f, frameTime / fadingTime(voice));
    if (voice.leaves && voice.fade <= 0) return false;
    if (SoundSource* owner = voice.owner.get()) {
        voice.place = owner->object().position();
        voice.everywhere = owner->everywhere;
        voice.loudness = voice.volume * owner->volume();
        voice.speed = voice.pitch * owner->pitch();
        if (!voice.once) voice.loop = owner->loop();
    } else if (!voice.once && !voice.leaves) {
        return false;
    }
    if (voice.paused) return true;
    voice.position += frameTime * std::max(voice.speed, 0.f);
    float length = clips().length(*voice.clip);
    if (voice.loop && !voice.leaves && isThrough(voice, length)) {
        if (!voice.clip->about->song.then.empty())
            turnPage(voice);
        else
            voice.position = length > 0 ? std::fmod(voice.position, length) : 0;
    }
    // The sound may lag a little behind, so it gets 0.1 s more.
    return voice.loop || voice.position < length + (voice.source ? .1f : 0);
}

/// Gives a voice a source of the sound library if it has none, and updates its place, volume and pitch.
void sing(Voice& voice) {
    bool fresh = !voice.source;
    if (fresh) {
        voice.source = world().free.back();
        world().free.pop_back();
        alSourcei(voice.source, AL_BUFFER, ALint(voice.clip->buffer.load()));
    }
    alSourcei(voice.source, AL_SOURCE_RELATIVE, voice.everywhere);
    setVector(voice.source, AL_POSITION, voice.everywhere ? vec3(0) : voice.place);
    // With a width, the other ear hears it, too, and sounds that pass close by don't jump from ear to ear.
    alSourcef(voice.source, AL_SOURCE_RADIUS, 1 + voice.distance / 2);
    const float volume = (voice.clip->about->isMusic() ? world().music : world().others) * voice.fade;
    alSourcef(voice.source, AL_GAIN, std::clamp(volume * voice.loudness * loudnessAt(voice.distance), 0.f, 1.f));
    alSourcef(voice.source, AL_PITCH, std::clamp(voice.speed, .1f, 4.f));
    alSourcei(voice.source, AL_LOOPING, voice.loop && voice.clip->about->song.then.empty());
    if (!fresh) return;
    if (voice.begun)  // it was out of hearing for a while
        alSourcef(voice.source, AL_SEC_OFFSET, voice.position);
    else if (voice.loop)
        voice.position = 0;  // it took a while to make, so it begins at the start
    alSourcePlay(voice.source);
    voice.begun = true;
}

void connect(ALCdevice* device, const ALCint* attributes) {
    World& w = world();
    w.device = device;
    w.context = device ? alcCreateContext(device, attributes) : nullptr;
    if (!w.context) {
        if (device) alcCloseDevice(device);
        w.device = nullptr;
        return logNote("there is no loudspeaker: the game goes on silently");
    }
    alcMakeContextCurrent(w.context);
    alDistanceModel(AL_NONE);  // `loudnessAt` does that
    for (size_t i = 0; i < mostAtOnce; i++) {
        ALuint source = 0;
        alGenSources(1, &source);
        if (alGetError() != AL_NO_ERROR) break;
        w.free.push_back(source);
    }
    w.sources = w.free.size();
    clips();  // begins to make the clips while the game loads
}

const ComponentType<SoundSource> type("SoundSource");
}  // namespace

// --- sources
void SoundSource::setClip(std::string_view clip) {
    if (clip == clip_) return;
    end(voice_);
    clip_ = clip;
}

void SoundSource::play(float from) { begin(false, from); }
void SoundSource::goOn() { begin(true, 0); }

void SoundSource::begin(bool whereItWas, float from) {
    end(voice_);
    voice_ = 0;
    if (clip_.empty() || !runs()) return;
    Clip* clip = findClip(clip_);
    if (!clip) return;
    Voice voice{.clip = clip, .owner = this, .loop = loop_, .position = from, .piece = clip};
    if (whereItWas && clip->left.part) {
        voice.clip = clip->left.part;
        voice.position = clip->left.position;
    }
    voice.begun = voice.position != 0;
    voice.fade = voice.begun ? 0 : 1;
    voice_ = ::begin(std::move(voice));
}

void SoundSource::stop() {
    std::erase_if(world().voices, [&](Voice& voice) { return voice.owner == this && takeLeave(voice); });
}

void SoundSource::pause(bool on) {
    Voice* voice = findVoice(voice_);
    if (!voice || voice->paused == on) return;
    voice->paused = on;
    if (on) silence(*voice);
}

bool SoundSource::playing() const {
    Voice* voice = findVoice(voice_);
    return voice && !voice->paused && (loop_ || voice->position < clips().length(*voice->clip));
}

float SoundSource::position() const {
    const Voice* voice = findVoice(voice_);
    return voice ? voice->position : 0;
}

void SoundSource::playOnce(std::string_view name, float volume) {
    Clip* clip = findClip(name);
    if (!clip || !world().context) return;
    const float away = everywhere ? 0 : glm::distance(object().position(), world().ears),
                distance = away / clip->about->carries;
    if (distance >= onceReach || isChorus(*clip, distance)) return;
    if (!isDue(clip->about->kind, clip->about->apart)) return;
    // Varies the volume, because the very same sound soon gets on one's nerves.
    if (!clip->takes.empty()) volume *= glm::mix(.7f, 1.f, anyShare());
    if (!everywhere) volume *= throughWalls(object().position(), away);
    ::begin({.clip = clip->takes.empty() ? clip : drawFrom(clip->takes),
             .owner = this,
             .once = true,
             .volume = volume,
             .pitch = clip->about->varies ? glm::mix(.95f, 1.05f, anyShare()) : 1,
             .piece = clip,
             .distance = distance});
}

/// True if this source has played no clip of this kind for `apart` seconds. Two leaves of a door make one sound, and a
/// person who cries has to draw breath.
bool SoundSource::isDue(std::string_view kind, float apart) {
    const double now = timeNow();
    std::erase_if(lately_, [&](const Lately& one) { return one.until <= now; });
    if (std::ranges::find(lately_, kind, &Lately::kind) != lately_.end()) return false;
    lately_.push_back({std::string(kind), now + double(apart)});
    return true;
}

void SoundSource::onSwitched(bool runs) {
    if (!runs) end(voice_);
}

void SoundSource::onDestroy() { end(voice_); }

// --- the whole
void sound::start() {
    stop();
    if (Engine::settings().mode == Settings::Mode::window) connect(alcOpenDevice(nullptr), nullptr);
}

void sound::step() {
    World& w = world();
    if (Ref<Camera> camera = Camera::main()) {
        w.ears = camera->object().position();
        w.earsTurn = camera->object().rotation();
    }
    std::erase_if(w.voices, [](Voice& voice) {
        if (advance(voice)) return false;
        silence(voice);
        return true;
    });
    if (!w.context) return;

    vec3 ahead = w.earsTurn * vec3(0, 0, 1), up = w.earsTurn * vec3(0, 1, 0);
    const float axes[]{ahead.x, ahead.y, -ahead.z, up.x, up.y, -up.z};
    alListener3f(AL_POSITION, w.ears.x, w.ears.y, -w.ears.z);
    alListenerfv(AL_ORIENTATION, axes);

    std::vector<Voice*> heard;
    for (Voice& voice : w.voices) {
        voice.distance = voice.everywhere ? 0 : glm::distance(voice.place, w.ears) / voice.clip->about->carries;
        if (voice.clip->buffer && !voice.paused && voice.position >= 0 && voice.distance < faintest)
            heard.push_back(&voice);
        else
            silence(voice);
    }
    if (heard.size() > w.sources) {
        std::ranges::nth_element(heard, heard.begin() + long(w.sources), {}, &Voice::distance);
        for (size_t i = w.sources; i < heard.size(); i++) {
            silence(*heard[i]);
            if (heard[i]->once) heard[i]->position = INFINITY;  // a one-shot isn't played later instead
        }
        heard.resize(w.sources);
    }
    for (Voice* voice : heard) sing(*voice);
    w.clips->keepOnly(
        [&](const Clip& clip) { return std::ranges::find(w.voices, &clip, &Voice::clip) != w.voices.end(); });
}

void sound::stop() {
    World& w = world();
    for (Voice& voice : w.voices) silence(voice);
    w.voices.clear();
    alDeleteSources(ALsizei(w.free.size()), w.free.data());
    w.free.clear();
    w.clips.reset();
    w.ears = vec3(0);  // a scene without a camera is heard from its middle
    if (!w.context) return;
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(w.context);
    alcCloseDevice(w.device);
    w.context = nullptr;
    w.device = nullptr;
}

void sound::rest(bool on) {
    if (!world().device) return;
    const char* call = on ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    if (auto act = LPALCDEVICEPAUSESOFT(alcGetProcAddress(world().device, call))) act(world().device);
}

void sound::setVolumes(float music, float others) {
    world().music = std::clamp(music, 0.f, 1.f);
    world().others = std::clamp(others, 0.f, 1.f);
}

void sound::setCalm(bool on) { world().calm = on; }

bool sound::known(std::string_view clip) { return clips().find(clip); }

float sound::length(std::string_view name) {
    Clip* clip = findClip(name);
    return clip ? clips().length(*clip) : 0;
}

void sound::startRecording() {
    std::vector<Voice> voices = std::move(world().voices);
    for (Voice& voice : voices) silence(voice);
    std::erase_if(voices, [](const Voice& voice) { return voice.once || voice.leaves; });
    std::vector<std::array<std::string, 2>> names;
    for (Voice& voice : voices) names.push_back({voice.clip->about->name, voice.piece->about->name});
    stop();
    auto open = LPALCLOOPBACKOPENDEVICESOFT(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
    const ALCint format[]{ALC_FORMAT_CHANNELS_SOFT,
                          ALC_STEREO_SOFT,
                          ALC_FORMAT_TYPE_SOFT,
                          ALC_FLOAT_SOFT,
                          ALC_FREQUENCY,
                          synth::sampleRate,
                          ALC_HRTF_SOFT,
                          ALC_FALSE,
                          0};
    connect(open ? open(nullptr) : nullptr, format);
    for (size_t i = 0; i < voices.size(); i++) {  // what played before the recording plays on
        voices[i].clip = findClip(names[i][0]);
        voices[i].piece = findClip(names[i][1]);
        voices[i].before = nullptr;
        clips().want(*voices[i].clip);
    }
    world().voices = std::move(voices);
}

std::vector<float> sound::record(float seconds) {
    // Waits until all clips are made, so that a recording lacks nothing, however busy the machine is.
    for (const Voice& voice : world().voices)
        while (world().context && !voice.clip->buffer) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    std::vector<float> heard(size_t(synth::toSamples(seconds)) * 2);
    auto render = LPALCRENDERSAMPLESSOFT(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    if (render && world().device) render(world().device, heard.data(), ALCsizei(heard.size() / 2));
    return heard;
}
