// A student's desk. Books lie on it while its owner sits in a lesson.
#pragma once
#include "engine/scene/component.h"

class desk final : public Component {
public:
    ObjectRef ob1, ob2;  ///< books and pens for lessons
    ObjectRef item;      ///< the thing that somebody has put inside
    int owner = -1;      ///< slot of the student who sits here
    void onStart() override;
    void onFrame() override;
};
