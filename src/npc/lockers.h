// Doors of lockers.
#pragma once
#include "engine/scene/object.h"

/// A locker's door that stands open as long as somebody uses it.
class OpenLocker {
public:
    /// `hinge` is where it turns, seen from the locker.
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

/// Of a high locker for clothes, which has its handle on the right.
struct OpenClothesLocker : OpenLocker {
    explicit OpenClothesLocker(ObjectRef door) : OpenLocker(std::move(door), {-0.38f, 0, 0.2f}, -90) {}
};

/// Has the player opened its own? Then nobody has to tell any more which one that is.
inline bool knowsOwnLocker = false;
