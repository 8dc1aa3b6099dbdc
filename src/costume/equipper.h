// Attaches things with bones of their own to a body.
#pragma once
#include <map>

#include "engine/scene/component.h"

class Figure;

/// Part of a piece of equipment that has a Figure. Where the body has a bone of the same name, that bone moves the
/// equipment. Other bones are attached to the nearest parent that the body has, and are removed with the equipment.
class Equipper final : public Component {
public:
    using Bones = std::map<std::string, ObjectRef>;
    Ref<Figure> equipmentRenderer;
    ObjectRef rootBone;  ///< the bone of the body that the equipment hangs from
    Bones bodyBones;
    Bones equipmentUniqueBones;  ///< bones that the body doesn't have

    void Equip(ObjectRef rootBone, Bones bodyBones);
    void onStart() override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    void ReplaceSameNameBonesAndRecordUniqueBones();
    void TransplantUniqueEquipmentBones();
    std::string wearer_;  ///< path of the person who gets it when a scene is loaded
};

/// All bones of a body, by name.
Equipper::Bones bonesOf(const Figure& body);
