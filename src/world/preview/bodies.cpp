// Components for preview scenes: clothes on a body, poses, and a ragdoll that jumps at a key.
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/files/data.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"

namespace {
/// Puts the clothes "/Hoshi_cloth" on the body "/Hoshi". The body's bones then move them.
class test final : public Component {
public:
    void onStart() override {
        const ObjectRef body = find("/Hoshi"), clothes = find("/Hoshi_cloth");
        if (!body || !clothes) return;
        if (Ref<Figure> figure = body->getBelow<Figure>())
            for (const Ref<Figure>& piece : clothes->getAllBelow<Figure>()) copyBones(*figure, *piece);
        clothes->setParent(body);
        clothes->setLocalPose(vec3(0), quat(1, 0, 0, 0));
    }

private:
    static void copyBones(const Figure& body, Figure& clothes) {
        for (size_t i = 0; i < boneCount; i++) {
            const Name name = clothes.bone(Bone(i))->name();
            if (ObjectRef same = body.object().findNamed(name.text(), true))
                clothes.setBone(Bone(i), same);
            else
                logNote("bone not found '" + std::string(name.text()) + "'");
        }
    }
};

/// Plays a greeting on one of two models, after getting up if it lies.
class test2 final : public Component {
public:
    void onStart() override {
        if (Ref<Ragdoll> limbs = object().getBelow<Ragdoll>(); limbs && limbs->fallen()) limbs->getUp();
        Ref<Animator> anim = object().getBelow<Animator>();
        if (!anim) return;
        if (object().name() == "v02_i_rizodi") anim->fadeTo("Greet");
        if (object().name() == "f02_h_ragdoll") anim->fadeTo("Greet2");
    }
};

/// "RagdollTest": {"force": 3}
class RagdollTest final : public Component {
public:
    void read(const Data& data) override { force = data.number("force", force); }
    void onFrame() override {
        if (!input::keyPressed("space")) return;
        if (Ref<Body> rb = object().getBelow<Body>()) rb->push({0, force, 0});
    }

private:
    float force = 3;
};

/// Changes clothes at a key. "SkinnedMeshUpdater": {"original": "/Rack/Blazer"}
class SkinnedMeshUpdater final : public Component {
public:
    void read(const Data& data) override { original = data.text("original"); }
    void onFrame() override {
        if (!input::keyPressed("space")) return;
        if (ObjectRef from = findAny(original)) UpdateMeshRenderer(from->getBelow<Renderer>(true));
    }

private:
    /// Copies the mesh. All bodies have the same bones, so it fits.
    void UpdateMeshRenderer(const Ref<Renderer>& from) {
        if (Ref<Renderer> own = object().getBelow<Renderer>(); own && from) own->setMesh(from->mesh());
    }
    std::string original;
};

ComponentType<test> clothing("Test");
ComponentType<test2> poses("Test2");
ComponentType<RagdollTest> jump("RagdollTest");
ComponentType<SkinnedMeshUpdater> change("SkinnedMeshUpdater");
}  // namespace
