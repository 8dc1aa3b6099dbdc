// Fits things that have bones of their own to a body.
#pragma once
#include <map>

#include "engine/scene/component.h"

class Figure;

/// Sits on a piece of equipment, beside its Figure. Where the body has a bone of the same name, that one carries the
/// equipment; further bones hang from the nearest one that the body has, and go when the equipment goes.
class Equipper final : public Component {
public:
    using Bones = std::map<std::string, ObjectRef>;
    Ref<Figure> equipmentRenderer;
    ObjectRef rootBone;  ///< of the body: the equipment hangs from it
    Bones bodyBones;
    Bones equipmentUniqueBones;  ///< those that the body lacks

    void Equip(ObjectRef rootBone, Bones bodyBones);
    void onStart() override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    void ReplaceSameNameBonesAndRecordUniqueBones();
    void TransplantUniqueEquipmentBones();
    std::string wearer_;  ///< whom a scene gives it to
};

/// All that a body hangs on, by name.
Equipper::Bones bonesOf(const Figure& body);
