// The partner in a talk at a glance: name, role, mood and friendship. The L button shows more.
#pragma once
#include "engine/scene/component.h"

class Character;

/// Part of the talk window.
class PartnerCard final : public Component {
public:
    void onStart() override;
    void onLateFrame() override;

private:
    void show(const Character* other, float friendship);
};
