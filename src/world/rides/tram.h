// The tram between the amusement park and the park: it never turns.
#pragma once
#include "engine/scene/component.h"

class CarAI;
class Main;

class tram final : public Component {
public:
    Ref<CarAI> cars;
    float speed = 3;
    int next = 13;  ///< road point ahead: 13 or 2
    void onStart() override;
    void onFrame() override;

private:
    Ref<Main> main_;
};
