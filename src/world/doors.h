// Doors that open by themselves for whoever comes near. Each sits on a zone that reaches to both sides of the doorway,
// with its leaves as children. The player hears those that open for it.
#pragma once
#include "engine/scene/component.h"

/// Two leaves that slide apart.
class DoorOpen final : public Component {
public:
    ObjectRef doorL, doorR;
    bool closeOK = false;  ///< the zone has been left, and the leaves are sliding shut
    vec3 oldPosL{0}, oldPosR{0};

    void onStart() override;
    void onTouch(const Touch& touch) override;
    void onTouchStay(const Touch& touch) override;
    void onTouchEnd(const Touch& touch) override;
    void onFrame() override;
};

/// Leaves that swing open, and shut again some seconds after the last visitor.
class SwingingDoor : public Component {
public:
    float openAngle = 90, closeAngle = 0;
    bool openFlag = false;
    float timer = 0;

    void onTouch(const Touch& touch) override;
    void onTouchStay(const Touch& touch) override;
    void read(const Data& data) override;

protected:
    void swing(std::initializer_list<ObjectRef> leaves);
};

class DoorOpen2 final : public SwingingDoor {
public:
    ObjectRef door;
    void onStart() override;
    void onFrame() override;
};

/// Two leaves. Cats don't open them.
class DoorOpen3 final : public SwingingDoor {
public:
    ObjectRef doorL, doorR;
    void onStart() override;
    void onTouchStay(const Touch& touch) override;
    void onFrame() override;
};

/// A narrow one whose two leaves fold, as restroom cabins have it. Whoever goes through opens it.
class FoldingDoor final : public SwingingDoor {
public:
    /// Of the cabin round this place; null for a place without one.
    static Ref<FoldingDoor> at(vec3 place);
    void open();
    void onStart() override;
    void onFrame() override;

private:
    ObjectRef nearLeaf_, farLeaf_;
};

/// The doorway of a leaf that stands open by more than so many degrees.
ObjectRef openDoorOf(const Object& leaf, float ajar);
/// Leaves that stand open before somebody whom one looks at, or before a part of it.
std::vector<ObjectRef> openLeavesBetween(vec3 eye, vec3 face);

/// A leaf that stays as it is left; its name tells how it stands. While it is shut, people look for another way.
class HutDoor final : public Component {
public:
    bool isShut() const;
    void turn();                            ///< open, or shut
    vec3 inDoorway(vec3 fromMiddle) const;  ///< a place there, however the leaf stands
    void onFrame() override;
    void onDestroy() override;
    /// The nearest shut one within reach.
    static Ref<HutDoor> shutNear(vec3 place, float reach);

private:
    int obstacle_ = 0;  ///< of the walking mesh; 0 none
    vec3 was_{0};       ///< a frame ago: huts can be carried
};
