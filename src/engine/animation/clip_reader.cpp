// Reads assets/animation/clips.json; the file itself says what its fields mean.
#include <map>
#include <memory>

#include "engine/animation/clips.h"
#include "engine/base/log.h"
#include "engine/files/data.h"

namespace {
/// Animals have the same bones: front legs for arms, hind legs for legs.
constexpr const char* animalBones[boneCount] = {"Body",
                                                "",
                                                "",
                                                "Neck",
                                                "Head",
                                                "Tail",
                                                "FrontLeft",
                                                "FrontLeftKnee",
                                                "",
                                                "FrontRight",
                                                "FrontRightKnee",
                                                "",
                                                "HindLeft",
                                                "HindLeftKnee",
                                                "",
                                                "HindRight",
                                                "HindRightKnee",
                                                ""};

const Joints& authoredJoints() {
    static const Joints joints = Measures({.height = authoredHeight}).joints();
    return joints;
}

/// Turns about x first, then about y, then about z.
quat turned(vec3 degrees) {
    vec3 r = glm::radians(degrees);
    return glm::angleAxis(r.z, vec3(0, 0, 1)) * glm::angleAxis(r.y, vec3(0, 1, 0)) * glm::angleAxis(r.x, vec3(1, 0, 0));
}

void rememberFoot(Moment& m, int side) {
    Leg leg = legOf(authoredJoints(), m, m.shift, side);
    m.ankle[size_t(side)] = leg.ankle;
    m.sole[size_t(side)] = leg.sole;
}
}  // namespace

struct ClipReader {
    using Library = std::map<std::string, std::unique_ptr<Clip>, std::less<>>;
    Library people, animals;
    std::vector<const Clip*> order[2];
    Moment stand;

    static const ClipReader& library() {
        static const auto* all = new ClipReader;
        return *all;
    }

    ClipReader() {
        Data data = Data::load("animation/clips.json");
        stand.turn.fill(quat(1, 0, 0, 0));
        stand.sole.fill(quat(1, 0, 0, 0));
        readBones(data.field("stand"), stand, false);
        for (int side : {0, 1}) rememberFoot(stand, side);
        for (bool animal : {false, true})
            for (auto& [name, entry] : data.field(animal ? "animals" : "people").fields()) {
                auto clip = read(entry, animal);
                clip->name = name;
                order[animal].push_back(clip.get());
                (animal ? animals : people)[name] = std::move(clip);
            }
    }

    static void readBones(const Data& entry, Moment& m, bool animal) {
        for (size_t i = 0; i < boneCount; i++) {
            std::string_view name = animal ? animalBones[i] : boneRole(Bone(i));
            if (Data bone = entry.field(name); bone.present()) m.turn[i] = turned(bone.asTriple());
        }
    }

    Clip::Key readKey(const Data& entry, const std::string& usualEase, bool animal) const {
        static const std::map<std::string, Clip::Ease> eases = {{"soft", Clip::Ease::soft},
                                                                {"even", Clip::Ease::even},
                                                                {"hit", Clip::Ease::hit},
                                                                {"settle", Clip::Ease::settle},
                                                                {"flow", Clip::Ease::flow}};
        Clip::Key key;
        if (animal)
            key.turn.fill(quat(1, 0, 0, 0));
        else
            static_cast<Moment&>(key) = stand;
        key.at = entry.number("at");
        if (auto ease = eases.find(entry.text("ease", usualEase)); ease != eases.end())
            key.ease = ease->second;
        else
            entry.complain("there is no such ease");
        key.shift = entry.triple("shift");
        vec3 way = entry.triple("root");
        key.way = {way.x, way.z, way.y};
        readBones(entry, key, animal);
        key.thing = turned(entry.triple("thing"));
        if (animal) return key;
        for (int side : {0, 1})
            if (entry.has(boneRole(side == 0 ? Bone::leftUpLeg : Bone::rightUpLeg)))
                rememberFoot(key, side);
            else  // a leg that the key doesn't mention keeps its foot where it usually stands
                placeFoot(authoredJoints(), key, key.shift, side, stand.ankle[size_t(side)], stand.sole[size_t(side)]);
        return key;
    }

    const Clip& other(const Data& entry, std::string_view field, bool animal) const {
        const Library& library = animal ? animals : people;
        auto found = library.find(entry.text(field));
        if (found != library.end()) return *found->second;
        entry.complain("there is no clip " + entry.text(field) + " above this one");
        return *library.begin()->second;
    }

    std::unique_ptr<Clip> read(const Data& entry, bool animal) const {
        auto made = std::make_unique<Clip>();
        Clip& clip = *made;
        if (entry.has("like")) {
            clip = other(entry, "like", animal);
        } else if (entry.has("mirror")) {
            clip = other(entry, "mirror", animal);
            for (auto& key : clip.keys_) static_cast<Moment&>(key) = mirrored(key);
        } else if (entry.has("legs")) {
            const Clip &legs = other(entry, "legs", animal), &arms = other(entry, "arms", animal);
            clip = arms.length > legs.length && !arms.loop ? arms : legs;
            for (auto& key : clip.keys_) static_cast<Moment&>(key) = layered(legs.at(key.at), arms.at(key.at), 1);
        }
        clip.length = entry.number("length", clip.length);
        clip.stride = entry.number("stride", clip.stride);
        clip.loop = entry.flag("loop", clip.loop);
        clip.upper = entry.text("layer") == "upper";
        clip.holds = entry.text("next") == "hold";
        std::string ease = entry.text("ease", "soft");
        for (const Data& key : entry.field("keys").list()) clip.keys_.push_back(readKey(key, ease, animal));
        if (clip.keys_.empty()) clip.keys_.emplace_back();
        if (entry.flag("mirrored"))
            for (size_t i = 0, count = clip.keys_.size(); i < count; i++) {
                Clip::Key key = clip.keys_[i];
                static_cast<Moment&>(key) = mirrored(key);
                key.way *= vec3(-1, -1, 1);
                key.at += clip.length / 2;
                clip.keys_.push_back(key);
            }
        if (float seat = entry.number("seat"); seat > 0)
            for (auto& key : clip.keys_) {
                key.seat = seat;
                key.seated = 1;
            }
        for (auto& key : clip.keys_) key.grip = entry.number("grip", key.grip);
        if (std::vector<Data> offset = entry.field("offset").list(); offset.size() == 2)
            for (auto& key : clip.keys_) carry(key, offset[0].asTriple(), euler(offset[1].asTriple()));
        for (auto& key : clip.keys_) clip.travels |= key.way != vec3(0);
        return made;
    }
};

const Clip* Clip::find(std::string_view name, bool animal) {
    const auto& library = animal ? ClipReader::library().animals : ClipReader::library().people;
    auto found = library.find(name);
    return found == library.end() ? nullptr : found->second.get();
}
std::vector<const Clip*> Clip::all(bool animals) { return ClipReader::library().order[animals]; }
const Moment& Clip::stand() { return ClipReader::library().stand; }
