// Small scenes besides the world: a loading screen and a menu.
#include "core/scene_changes.h"

#include "engine/animation/animator.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
ComponentType<SchneChange> loading("SchneChange");
ComponentType<SceneExit> wayBack("SceneExit");
ComponentType<MenuButton> menu("MenuButton");
}  // namespace

void SchneChange::onStart() {
    if (ObjectRef label = find("/Canvas/LOADING")) text = label->get<Text>();
    // Only the drawing of the markers is turned off. The objects stay in the scene.
    for (ObjectRef marker : withTag("Respawn"))
        if (Ref<Renderer> renderer = marker->get<Renderer>()) renderer->setVisible(false);
    if (ObjectRef model = find("/testModel"))
        if (Ref<Animator> animator = model->get<Animator>()) animator->trigger("Greet2");
}

void SchneChange::onFrame() {
    timer -= frameTime;
    const auto& fingers = input::fingers();
    // Only the first finger counts, and only when it is lifted, so a finger held down doesn't cut
    // the wait short. Otherwise the timer decides: at 60 frames a second, its three seconds are
    // about 180 frames.
    if (timer <= 0 || (!fingers.empty() && fingers[0].phase == input::Finger::Phase::ended)) {
        if (text) text->setText("NOW LOADING");
        loadScene("Velmora");
    }
}

void SceneExit::onFrame() {
    if (input::keyPressed("escape")) loadScene("SchoolSceneMenu");
}

void MenuButton::read(const Data& data) { SceneName = data.text("SceneName"); }

void MenuButton::onStart() {
    // The button must be on the same object as this component; without one, only the escape key
    // works. The callback keeps a plain pointer to this component, so it must not be called after
    // the component is gone. SceneName is read at the click, not here.
    if (Ref<Button> button = object().get<Button>()) button->onClick([this] { ButtonClick(); });
}

void MenuButton::ButtonClick() { loadScene(SceneName); }

void MenuButton::onFrame() {  // only a new press counts: the key may still be held from the previous scene
    if (input::keyPressed("escape")) Engine::quit();
}
