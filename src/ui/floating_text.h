// Short texts that rise from where something happened: "+5", "-$1.2".
#pragma once
#include <string>

#include "engine/scene/component.h"

/// Rises for three seconds and disappears.
class point final : public Component {
public:
    std::string text;
    uint32_t col = 0xFFFFFF;
    float timer = 3;

    void onStart() override;
    void onFrame() override;
};
