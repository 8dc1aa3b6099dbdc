// The mirror above the wash basins. It renders the room only while the camera is in front of it.
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/textures.h"
#include "engine/scene/scene.h"

namespace {
/// "Mirror": {"size": [2.2, 0.8]}. Its front points along z.
class Mirror final : public Component {
public:
    // Keeps the default of 1 by 1 metre unless "size" is a list of exactly two entries.
    void read(const Data& data) override {
        if (std::vector<Data> size = data.field("size").list(); size.size() == 2)
            size_ = {size[0].asNumber(), size[1].asNumber()};
    }
    void onStart() override {
        // After this return eye_ stays empty and picture_ stays 0, and onFrame and onDestroy check
        // for just that.
        if (drawsNothing()) return;
        // A mirror of 2.2 by 0.8 metres gets a picture of 528 by 192 pixels.
        constexpr float pixelsEachMetre = 240;
        picture_ = textures::create(int(size_.x * pixelsEachMetre), int(size_.y * pixelsEachMetre));
        eye_ = createObject("eye", object());
        // Two centimetres in front of the glass, on the side that faces the room.
        eye_->setLocalPose({0, 0, 0.02f}, quat(1, 0, 0, 0));
        Ref<Camera> camera = eye_->add<Camera>();
        camera->texture = picture_;
        camera->fieldOfView = 52;
        camera->farthest = 25;
        // Eye and glass both start switched off. onFrame reads eye_->isOn() as the state of both,
        // so they must change together.
        eye_->setOn(false);

        Mesh glass;
        glass.board(vec3(0), {0, 0, 1}, {0, 1, 0}, size_.x, size_.y, {});
        for (Vertex& corner : glass.vertices) corner.paint.x = corner.paint.z - corner.paint.x;  // mirrored
        Ref<Renderer> shown = object().getOrAdd<Renderer>();
        shown->setMesh(meshes::keep(std::move(glass)));
        shown->own().picture = picture_;
        shown->own().cover = Material::Cover::glow;
        shown->setVisible(false);
    }
    void onFrame() override {
        Ref<Camera> viewer = Camera::main();
        if (!eye_ || !viewer) return;
        // The dot product is positive on the front side of the glass. A viewer 3 metres behind it
        // is near enough, yet the mirror stays off.
        const vec3 away = viewer->object().position() - object().position();
        const bool seen = glm::length(away) < 7 && glm::dot(away, object().forward()) > 0;
        if (seen == eye_->isOn()) return;
        eye_->setOn(seen);
        if (Ref<Renderer> glass = object().get<Renderer>())
            glass->setVisible(seen);  // from a distance the pale pane behind it shows
    }
    void onDestroy() override {
        // 0 means that onStart made no picture.
        if (picture_) textures::destroy(picture_);
    }

private:
    vec2 size_{1};
    int picture_ = 0;
    ObjectRef eye_;
};
ComponentType<Mirror> type("Mirror");
}  // namespace
