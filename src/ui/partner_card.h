// Who one talks to: name, role, mood and friendship, taken from the long information text of the talk window.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Text;

struct Partner {
    std::string name, role;
    float emotion = 0, friendship = 0;
};
/// False for a text that isn't about a person.
bool readPartner(const std::string& information, Partner& partner);

/// Sits beside "Text2", which the game writes. The whole text is to be read with the L button.
class PartnerCard final : public Component {
public:
    void onStart() override;
    void onLateFrame() override;

private:
    void show(const std::string& information);
    Ref<::Text> source_;
    std::string shown_;
};
