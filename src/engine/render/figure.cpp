/*
 * Builds the skeleton of a person or an animal as a tree of scene objects, and gives the matrices
 * that bend a mesh with it. Joint positions are worked out first, from body measures or from a few
 * numbers of an animal; the bones are then created or renamed after a rig, and placed by their
 * offsets from their parents. Building again moves the existing bones instead of making new ones.
 * Skinning needs bones, so one of the building paths must have run before it.
 */
#include "engine/render/figure.h"

#include "engine/animation/clips.h"
#include "engine/base/log.h"
#include "engine/files/data.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<Figure> figure("Figure");

/// The names of one body's bones, and further places on them that are looked up by name.
struct Rig {
    struct Place {
        Name name;
        // The place becomes a child of `on`, and lies where the joint `at` is in the modelled
        // pose.
        Bone on, at;
    };
    Name top;  ///< an object between the body and its hips, if it has one
    std::array<Name, boneCount> names;
    std::vector<Place> places;
};

Bone roleOf(const Data& role) {
    std::string name = role.asText();
    for (size_t i = 0; i < boneCount; i++)
        if (name == boneRole(Bone(i))) return Bone(i);
    role.complain("no bone is a " + name);
    return Bone::hips;
}

// Reads each rig once. An unknown name is also remembered, so it is logged only the first time.
// The returned reference stays valid when more rigs are added, because an unordered_map doesn't
// move its elements.
const Rig& rigNamed(std::string_view name) {
    static auto* known = new std::unordered_map<std::string, Rig>;
    auto [found, fresh] = known->try_emplace(std::string(name));
    Rig& rig = found->second;
    if (!fresh) return rig;
    Data data = Data::load("animation/rigs.json").field(name);
    if (!data.present()) logFault("no body has the rig " + std::string(name));
    rig.top = data.text("top");
    for (size_t i = 0; i < boneCount; i++)
        rig.names[i] = data.field("bones").text(boneRole(Bone(i)), boneName(Bone(i)));
    for (auto& [place, where] : data.field("more").fields()) {
        std::vector<Data> bones = where.list();
        if (bones.size() == 2)
            rig.places.push_back({place, roleOf(bones[0]), roleOf(bones[1])});
        else
            where.complain("a place needs a bone, and the joint it lies at");
    }
    return rig;
}

}  // namespace

void Figure::build(const BodyShape& wanted) {
    shape = wanted;
    measures_ = Measures(shape);
    joints_ = measures_.joints();
    scale_ = shape.height / authoredHeight;
    // The joints must be set by now, since nameBones places the new objects by them.
    if (!bones_[0]) nameBones("student");
    placeBones();
}

void Figure::buildAnimal(std::string_view kind) {
    Data data = Data::load("animation/rigs.json").field("animals").field(kind);
    if (!data.present()) return logFault("there is no animal " + std::string(kind));
    // Must be set before the bones are named, because parent() depends on it when they are
    // created.
    animal_ = true;
    vec3 back(0, data.number("back", 0.5f), 0);
    float length = data.number("length", 0.5f), apart = data.number("thick", 0.1f) * 0.62f, neck = data.number("neck");
    scale_ = back.y / 0.56f;
    // Bones that get no position of their own below stay at the back, with no offset between them.
    joints_.fill(back);
    auto at = [&](Bone bone) -> vec3& { return joints_[size_t(bone)]; };
    at(Bone::neck) = back + vec3(0, 0.02f, length * 0.42f);
    at(Bone::head) = at(Bone::neck) + vec3(0, neck, neck * 0.55f);
    at(Bone::hairTail) = back + vec3(0, 0.02f, -length * 0.48f);
    for (int side : {-1, 1})
        for (size_t i = 0; i < 3; i++) {
            // The arms serve as front legs. With a back height of 0.5 the three joints of a leg
            // lie at 0.48, 0.24 and 0. The three bones of each limb must follow one another in
            // Bone.
            float x = float(side) * apart, y = (back.y - 0.02f) * (1 - float(i) * 0.5f);
            joints_[size_t(side < 0 ? Bone::leftArm : Bone::rightArm) + i] = {x, y, length * 0.34f};
            joints_[size_t(side < 0 ? Bone::leftUpLeg : Bone::rightUpLeg) + i] = {x, y, -length * 0.38f};
        }
    if (!bones_[0]) nameBones("animal");
    placeBones();
}

int Figure::parent(Bone bone) const { return animal_ && bone == Bone::hairTail ? 0 : parentOf(bone); }

// For an animal with back and length 0.5, the tail joint is at (0, 0.52, -0.24) and its parent at
// (0, 0.5, 0), so the offset is (0, 0.02, -0.24).
vec3 Figure::offset(Bone bone) const {
    int above = parent(bone);
    return joints_[size_t(bone)] - (above < 0 ? vec3(0) : joints_[size_t(above)]);
}

// Also resets every rotation, so a pose that the bones had is lost.
void Figure::placeBones() {
    for (size_t i = 0; i < boneCount; i++) bones_[i]->setLocalPose(offset(Bone(i)), quat(1, 0, 0, 0));
}

void Figure::nameBones(std::string_view wanted) {
    const Rig& rig = rigNamed(wanted);
    if (bones_[0]) {
        for (size_t i = 0; i < boneCount; i++) bones_[i]->rename(rig.names[i]);
    } else {
        ObjectRef top = rig.top.empty() ? ObjectRef(object()) : createObject(rig.top, object());
        for (size_t i = 0; i < boneCount; i++) {
            // Bone must list parents before their children, or the parent object wouldn't exist
            // yet.
            int above = parent(Bone(i));
            bones_[i] = createObject(rig.names[i], above < 0 ? top : bones_[size_t(above)]);
        }
        placeBones();
        object().setLayer(object().layer(), true);
    }
    for (const Rig::Place& place : rig.places) {
        ObjectRef on = bone(place.on);
        // Keeps a second call from adding the same place twice.
        if (on->childNamed(place.name.text())) continue;
        createObject(place.name, on)->setLocalPosition(joints_[size_t(place.at)] - joints_[size_t(place.on)]);
    }
}

void Figure::skinning(std::array<mat4, skinBoneCount>& skin) const {
    const mat4 one(1);
    // First moves the joint to the origin, then applies the bone. A point at height 1.1 on a joint
    // at height 1 thus lies 0.1 above the bone's origin, wherever the bone is now.
    for (size_t i = 0; i < boneCount; i++) skin[i] = bones_[i]->matrix() * glm::translate(one, -joints_[i]);
    // The skirt and seat entries are left as the caller passed them.
    if (animal_) return;
    // The seat turns about the hips by the rotation halfway between both thighs: if one is raised
    // by 60 degrees and the other hangs straight, by 30. The skirt entry follows the hips alone.
    quat thighs = glm::slerp(bone(Bone::leftUpLeg)->localRotation(), bone(Bone::rightUpLeg)->localRotation(), 0.5f);
    skin[skirt] = bones_[0]->matrix() * glm::translate(one, -joints_[0]);
    skin[seat] = bones_[0]->matrix() * glm::mat4_cast(thighs) * glm::translate(one, -joints_[0]);
}

void Figure::read(const Data& data) {
    if (data.has("animal")) return buildAnimal(data.text("animal"));
    // Comes before build, which would otherwise find no bones and name them after the student rig.
    nameBones(data.text("rig", "student"));
    solid = data.number("solid", solid);
    build({.female = data.flag("female", shape.female),
           .adult = data.flag("adult", shape.adult),
           .height = data.number("height", shape.height),
           .build = data.number("build", shape.build)});
}
