// The tram between the amusement park and the park. It drives back and forth without turning.
#pragma once
#include "engine/scene/component.h"

class CarAI;
class Main;

class tram final : public Component {
public:
    Ref<CarAI> cars;
    float speed = 3;
    int next = 13;  ///< the corner ahead: 13 or 2
    void onStart() override;
    void onFrame() override;

private:
    Ref<Main> main_;
};
