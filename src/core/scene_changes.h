// Small scenes besides the world: a loading screen and a menu.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Text;

/// Opens the world after three seconds, or after a tap.
class SchneChange final : public Component {
public:
    float timer = 3;
    Ref<Text> text;
    void onStart() override;
    void onFrame() override;
};

/// Returns to the menu with the escape key.
class SceneExit final : public Component {
public:
    void onFrame() override;
};

/// A menu's button opens its scene. The escape key ends the game.
class MenuButton final : public Component {
public:
    std::string SceneName;
    void ButtonClick();
    void onStart() override;
    void onFrame() override;
    void read(const Data& data) override;
};
