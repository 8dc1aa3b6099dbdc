#include "world/small_props.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/files/data.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<LODdynamic> culled("LODdynamic");
ComponentType<FireWorks> rockets("FireWorks");
ComponentType<flowers> bunches("Flowers");
ComponentType<himo> ropes("Rope");
ComponentType<rotate> turntables("Turntable");

Ref<Main> manager() {
    ObjectRef found = find("/Main");
    return found ? found->get<Main>() : nullptr;
}
}  // namespace

void LODdynamic::onStart() {
    main_ = manager();
    if (!main_) return;
    camera_ = find("/Camera");
    render_ = object().get<Renderer>();
    if (!render_) mesh_ = Main::FindDeep2(object(), "mesh");
    show(false);
}

void LODdynamic::onFrame() {
    if (!main_ || !camera_) return;
    if (!main_->LODonoff) return show(true);
    timer -= frameTime;
    if (timer > 0) return;
    timer = 2;
    const vec3 here = object().position(), viewer = camera_->position();
    dist = glm::distance(here, viewer);
    if (dist > 10 && here.y > viewer.y + 2) dist = 60;
    show(dist <= 50);
}

void LODdynamic::show(bool on) {
    if (render_ && render_->enabled() != on) render_->setEnabled(on);
    if (mesh_ && mesh_->isOn() != on) mesh_->setOn(on);
}

void FireWorks::read(const Data& data) { type = data.whole("type", type); }
void FireWorks::onFrame() {
    if (timer <= 0) return;
    object().setRotation(yaw(object().angles().y));  // nose up, however it fell
    timer -= frameTime;
    if (timer > 0) return;
    if (Ref<Main> main = manager()) main->start(main->doFireWorks(type, object().position()));
    object().destroy(30);
}

void flowers::read(const Data& data) { unit = data.whole("unit", unit); }
void flowers::onFrame() {
    timer -= frameTime;
    if (timer > 0) return;
    timer = 1.5f;
    constexpr int player = 2;
    if (Ref<Character> who = person(player); who && who->holdItem == &object()) return;
    object().setRotation(yaw(object().angles().y));
}

void himo::onFrame() {
    if (!flag) return;
    if (flag2) {
        if (ObjectRef holder = object().parent()) holder->setPosition(holder->position() + fw * frameTime);
        return;
    }
    const vec3 at = object().localPosition() + fw * frameTime;
    object().setLocalPose(at, object().localRotation(), {0.1f, at.z, 0.1f});
}
void himo::onTouch(const Touch& touch) {
    if (touch.otherObject && touch.otherObject->layer() == Layer::standard) flag2 = true;
}

void rotate::onPhysicsStep() {
    constexpr float degreesPerSecond = 70;
    angle = std::fmod(angle + degreesPerSecond * physicsTime, 360.f);
    object().setRotation(yaw(angle));
}
