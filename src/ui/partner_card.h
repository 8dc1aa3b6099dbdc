// Who one talks to, at a glance: name, role, mood and friendship. The L button tells the rest.
#pragma once
#include "engine/scene/component.h"

class Character;

/// Sits in the talk window.
class PartnerCard final : public Component {
public:
    void onStart() override;
    void onLateFrame() override;

private:
    void show(const Character* other, float friendship);
};
