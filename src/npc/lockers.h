// Opens lockers.
#pragma once
#include "engine/scene/object.h"

/// Keeps a locker's door open while somebody uses it.
class OpenLocker {
public:
    /// `hinge` is the door's axis, relative to the locker.
    OpenLocker(ObjectRef door, vec3 hinge, float degrees) : door_(std::move(door)) {
        if (door_) door_->setLocalPose(hinge - yaw(degrees) * hinge, yaw(degrees));
    }
    OpenLocker(const OpenLocker&) = delete;
    OpenLocker& operator=(const OpenLocker&) = delete;
    ~OpenLocker() {
        if (door_) door_->setLocalPose(vec3(0), quat(1, 0, 0, 0));
    }

private:
    ObjectRef door_;
};

/// The door of a tall clothes locker, with its handle on the right.
struct OpenClothesLocker : OpenLocker {
    explicit OpenClothesLocker(ObjectRef door) : OpenLocker(std::move(door), {-0.38f, 0, 0.2f}, -90) {}
};

/// True once the player has opened their own locker. Until then a hint shows which one it is.
inline bool knowsOwnLocker = false;
