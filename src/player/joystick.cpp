#include "player/joystick.h"

#include "core/main_manager.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
ComponentType<TouchEventHandler> handlerType("TouchEventHandler");
ComponentType<Joystick> leftType("Joystick");
ComponentType<JoystickR> rightType("JoystickR");
}  // namespace

bool TouchEventHandler::isLeft() const { return object().name() == "TouchL"; }

bool TouchEventHandler::isTouchOk(vec2 at) const {
    return !Main::isBlackBoard && input::playsOnScreen() && (at.x < border * screen::size().x) == isLeft();
}

void TouchEventHandler::onStart() {
    Ref<PointerArea> area = object().getOrAdd<PointerArea>();
    area->down = [this](const PointerArea::Pointer& finger) {
        if (isTouchOk(finger.position) && onBeginPress) onBeginPress(finger.position);
    };
    // A finger that slides over the middle keeps moving its own stick.
    area->drag = [this](const PointerArea::Pointer& finger) {
        if (!Main::isBlackBoard && onDrag) onDrag(finger.position);
    };
    // The stick disappears wherever the finger is lifted.
    area->up = [this](const PointerArea::Pointer&) {
        if (onEndPress) onEndPress();
    };
}

void FloatingStick::onStart() {
    knob = object().childNamed("Stick");
    cursor = object().childNamed("TouchCursor");
    OnEndDrag();
    ObjectRef side = object().parent() ? object().parent()->childNamed(handler_) : nullptr;
    if (!side) return;
    Ref<TouchEventHandler> handler = side->getOrAdd<TouchEventHandler>();
    handler->onBeginPress = [this](vec2 at) { OnBeginPress(at); };
    handler->onDrag = [this](vec2 at) { OnDrag(at); };
    handler->onEndPress = [this] { OnEndDrag(); };
}

void FloatingStick::onSwitched(bool runs) {
    if (!runs) OnEndDrag();
}

void FloatingStick::OnBeginPress(vec2 at) {
    object().setLocalPosition(vec3(0));
    object().setLocalSize(vec3(1));
    object().setLocalPosition(vec3(object().get<Widget>()->toLocal(at), 0));
    if (cursor) cursor->setLocalSize(vec3(0.5f));
    setKnob(vec2(0));
}

void FloatingStick::OnDrag(vec2 at) {
    if (object().localSize().x == 0) return;
    vec2 offset = object().get<Widget>()->toLocal(at);
    if (cursor) cursor->setLocalPosition(vec3(offset, 0));
    float length = glm::length(offset);
    setKnob(length > _radius ? offset * (_radius / length) : offset);
}

void FloatingStick::OnEndDrag() {
    setKnob(vec2(0));
    if (cursor) {
        cursor->setLocalSize(vec3(0));
        cursor->setLocalPosition(vec3(0));
    }
    object().setLocalSize(vec3(0));
}

void FloatingStick::setKnob(vec2 offset) {
    if (knob) knob->setLocalPosition(vec3(offset, 0));
    Position = offset / _radius;
}

void Joystick::onStart() {
    FloatingStick::onStart();
    if (Ref<Main> main = gameManager()) main->_joystickL = this;
}

void JoystickR::onStart() {
    FloatingStick::onStart();
    if (Ref<Main> main = gameManager()) main->_joystickR = this;
}
