// A pupil's desk. Books lie on it while its owner sits in a lesson.
#pragma once
#include "engine/scene/component.h"

class desk final : public Component {
public:
    ObjectRef ob1, ob2;  ///< what lies on it in lessons
    ObjectRef item;      ///< what somebody has put inside
    int owner = -1;      ///< slot of whose seat it stands before
    void onStart() override;
    void onFrame() override;
};
