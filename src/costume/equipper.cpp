/*
 * Makes equipment move with a body by matching the bones of the two by name. `Equip` first hands
 * the equipment's figure the body's bones and records those without a match, then moves the
 * recorded ones over to the body, and last hangs the object itself on the root bone. The second
 * step relies on the record made by the first. It runs from `onStart` when the data names a
 * wearer, or can be called directly.
 */
#include "costume/equipper.h"

#include <set>

#include "engine/base/log.h"
#include "engine/files/data.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<Equipper> type("Equipper");
}

Equipper::Bones bonesOf(const Figure& body) {
    Equipper::Bones bones;
    // Places without a bone are left out. If two bones share a name, the later one is kept.
    for (size_t i = 0; i < boneCount; i++)
        if (ObjectRef bone = body.bone(Bone(i))) bones[bone->name().text()] = bone;
    return bones;
}

/// "Equipper": {"on": "/Anna/Body"}
void Equipper::read(const Data& data) { wearer_ = data.text("on"); }

void Equipper::onStart() {
    ObjectRef wearer = wearer_.empty() ? nullptr : find(wearer_);
    if (Ref<Figure> body = wearer ? wearer->getBelow<Figure>() : nullptr) Equip(body->bone(Bone::hips), bonesOf(*body));
}

void Equipper::Equip(ObjectRef root, Bones bones) {
    rootBone = root;
    bodyBones = std::move(bones);
    if (!equipmentRenderer) equipmentRenderer = object().get<Figure>();
    if (!equipmentRenderer || !rootBone) return;
    ReplaceSameNameBonesAndRecordUniqueBones();
    TransplantUniqueEquipmentBones();
    // Position and rotation are read before the parent changes and set again after, so they now
    // count from the root bone.
    const vec3 at = object().localPosition();
    const quat turn = object().localRotation();
    object().setParent(rootBone);
    object().setLocalPose(at, turn);
}

void Equipper::ReplaceSameNameBonesAndRecordUniqueBones() {
    for (size_t i = 0; i < boneCount; i++) {
        const ObjectRef own = equipmentRenderer->bone(Bone(i));
        if (!own) continue;
        if (auto same = bodyBones.find(own->name().text()); same != bodyBones.end())
            equipmentRenderer->setBone(Bone(i), same->second);
        else
            equipmentUniqueBones[own->name().text()] = own;
    }
}

void Equipper::TransplantUniqueEquipmentBones() {
    std::set<std::string> moved;
    for (auto& [name, bone] : equipmentUniqueBones) {
        if (moved.contains(name)) continue;  // moved together with its parent
        // Climbs the equipment's own skeleton to the nearest bone whose name the body has. From a
        // second skirt bone it passes the first and stops at the hips; the first is then moved and
        // takes the second along.
        ObjectRef known = bone;
        while (known && !bodyBones.contains(known->name().text())) known = known->parent();
        if (!known) {
            logNote(name + "は体に対応するボーンを持っていません");
            continue;
        }
        // Collected beforehand, because changing a parent alters the list of children.
        std::vector<ObjectRef> branches;
        for (Object& child : known->children())
            if (equipmentUniqueBones.contains(child.name().text())) branches.push_back(child);
        for (const ObjectRef& branch : branches) {
            const vec3 at = branch->localPosition();
            const quat turn = branch->localRotation();
            branch->setParent(bodyBones[known->name().text()]);
            branch->setLocalPose(at, turn);
            for (auto& [other, below] : equipmentUniqueBones)
                if (below->isBelow(*branch)) moved.insert(other);
        }
    }
}

void Equipper::onDestroy() {
    // Transplanted bones hang on the body by now, so they wouldn't go away with the equipment's
    // object.
    for (auto& [name, bone] : equipmentUniqueBones) destroy(bone);
}
