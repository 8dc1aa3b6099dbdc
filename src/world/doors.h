// Doors that open by themselves when somebody comes near. The component sits on a zone that covers both sides of the
// doorway and has the leaves as children. The player hears only the doors they open themselves.
#pragma once
#include "engine/scene/component.h"

/// Two leaves that slide apart.
class DoorOpen final : public Component {
public:
    ObjectRef doorL, doorR;
    bool closeOK = false;  ///< the zone is empty, and the leaves slide shut
    vec3 oldPosL{0}, oldPosR{0};

    void onStart() override;
    void onTouch(const Touch& touch) override;
    void onTouchStay(const Touch& touch) override;
    void onTouchEnd(const Touch& touch) override;
    void onFrame() override;
};

/// Leaves that swing open, and close some seconds after the last visitor.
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

/// A door with two leaves. Cats don't open it.
class DoorOpen3 final : public SwingingDoor {
public:
    ObjectRef doorL, doorR;
    void onStart() override;
    void onTouchStay(const Touch& touch) override;
    void onFrame() override;
};

/// A narrow door with two folding leaves, as in a restroom's cabin. It opens for people who walk through.
class FoldingDoor final : public SwingingDoor {
public:
    /// The door of the cabin at this place, if there is one.
    static Ref<FoldingDoor> at(vec3 place);
    void open();
    void onStart() override;
    void onFrame() override;

private:
    ObjectRef nearLeaf_, farLeaf_;
};

/// The doorway of a leaf that stands open by more than `ajar` degrees; else none.
ObjectRef openDoorOf(const Object& leaf, float ajar);
/// Open door leaves between the camera and a face, or close beside that line.
std::vector<ObjectRef> openLeavesBetween(vec3 eye, vec3 face);

/// A door of a hut: it stays open or shut as people leave it, and its name tells which. While it is shut, paths avoid
/// it, and the hut counts as a home.
class HutDoor final : public Component {
public:
    bool isShut() const;
    void turn();                            ///< opens the door, or shuts it
    vec3 inDoorway(vec3 fromMiddle) const;  ///< a point near the doorway's middle
    void onFrame() override;
    void onDestroy() override;
    /// The first shut door within reach.
    static Ref<HutDoor> shutNear(vec3 place, float reach);

private:
    int obstacle_ = 0;  ///< number of the shut door in the navigation mesh; 0 none
    vec3 was_{0};       ///< position in the last frame, since huts can be carried
};
