// The studio and the other small scenes around the game, right after they open.
#include <doctest/doctest.h>

#include "costume/equipper.h"
#include "costume/texture_atlas.h"
#include "engine/animation/animator.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"
#include "passing.h"
#include "player/camera/follow_camera.h"

namespace {
struct Studio : Passing {
    explicit Studio(const char* scene = "Preview") {
        Engine::start({.mode = Settings::Mode::headless});
        loadScene(scene);
        pass(0.1f);
    }
    ~Studio() { Engine::stop(); }
    Ref<Figure> figure(const char* of) { return find(of)->getBelow<Figure>(); }
};
}  // namespace

TEST_CASE_FIXTURE(Studio, "clothes and equipment are attached to the bones of their wearer") {
    const Ref<Figure> body = figure("/Hoshi/Body"), clothes = figure("/Hoshi/Hoshi_cloth");
    for (size_t i = 0; i < boneCount; i++) CHECK(clothes->bone(Bone(i)) == body->bone(Bone(i)));

    const Ref<Figure> wearer = figure("/v02_i_rizodi/Body");
    const ObjectRef armour = wearer->bone(Bone::hips)->childNamed("Armour"), chest = wearer->bone(Bone::chest);
    REQUIRE(armour);
    const Ref<Figure> plates = armour->get<Figure>();
    CHECK(plates->bone(Bone::chest) == chest);
    CHECK(plates->bone(Bone::leftArm)->parent() == chest);  // the body uses another name for this bone
    CHECK(armour->get<Equipper>()->equipmentUniqueBones.size() == 2);
    armour->destroy();
    pass(0.1f);
    CHECK_FALSE(chest->childNamed("LeftPauldron"));
    CHECK(wearer->bone(Bone::leftArm));
}

TEST_CASE_FIXTURE(Studio, "the space bar changes clothes in the studio") {
    const Ref<Renderer> skin = find("/v02_i_rizodi/Body/Skin")->get<Renderer>();
    const MeshRef other = findAny("/Wardrobe")->get<Renderer>()->mesh();
    CHECK(skin->mesh() != other);
    input::sendKey("space", true);
    pass(0.1f);
    input::sendKey("space", false);
    CHECK(skin->mesh() == other);
}

TEST_CASE_FIXTURE(Studio, "a chain of extra bones keeps its order and pose when equipment is put on") {
    const ObjectRef glove = createObject("Glove", find("/Floor"));
    const Ref<Figure> figure = glove->add<Figure>();
    figure->build({});
    const ObjectRef claw = figure->bone(Bone::leftHand), arm = figure->bone(Bone::leftForeArm);
    arm->rename("Shaft");
    claw->rename("Claw");
    const vec3 apart = claw->localPosition();
    const Ref<Figure> body = this->figure("/Hoshi/Body");
    glove->add<Equipper>()->Equip(body->bone(Bone::leftHand), bonesOf(*body));
    CHECK(arm->parent() == body->bone(Bone::leftArm));
    CHECK(claw->parent() == arm);
    CHECK(claw->localPosition() == apart);
}

TEST_CASE_FIXTURE(Studio, "meshes that share a packed texture use separate parts of it") {
    const Ref<atlas> packed = find("/Doll")->get<atlas>();
    pass(3.2f);
    const std::vector<Ref<Renderer>>* const meshs[] = {&packed->FaceMeshs, &packed->HairMeshs, &packed->SkinMeshs,
                                                       &packed->ClothMeshs};
    for (size_t i = 0; i < 4; i++) {
        CAPTURE(i);
        const vec4 own = packed->Rects[i];
        CHECK(own.z > 0);
        REQUIRE(meshs[i]->size() == 1);
        const Renderer& mesh = *meshs[i]->front();
        CHECK(mesh.material() == packed->AtlasMaterial);
        vec2 low(1), high(0);
        for (const Vertex& v : mesh.mesh()->vertices) {
            const vec2 at(v.paint.x / v.paint.z, v.paint.y / v.paint.w);
            low = glm::min(low, at), high = glm::max(high, at);
        }
        CHECK(glm::distance(low, vec2(own)) < 0.001f);
        CHECK(glm::distance(high, vec2(own.x + own.z, own.y + own.w)) < 0.001f);
        for (size_t other = 0; other < i; other++) {
            const vec4 its = packed->Rects[other];
            CHECK(
                (own.x >= its.x + its.z || its.x >= own.x + own.z || own.y >= its.y + its.w || its.y >= own.y + own.w));
        }
    }
    CHECK(::packed({{1500, 10}, {1000, 10}}, 2048, 2) == std::vector<glm::ivec2>{{0, 0}, {0, 12}});
    CHECK(::packed({{2049, 10}}, 2048, 2).empty());
}

TEST_CASE_FIXTURE(Studio, "the follow camera stays behind a walking person and comes nearer at a wall") {
    const ObjectRef eye = find("/FollowCamera"), girl = find("/f02_h_ragdoll");
    const vec3 start = girl->position();
    input::sendAxis("left y", 1);
    pass(3);
    CHECK(flatDistance(girl->position(), start) > 7);
    const vec3 away = girl->position() - eye->position();
    CHECK(glm::dot(normalized(away), girl->forward()) > 0.8f);
    CHECK(glm::length(away) < 5);
    input::sendAxis("left y", 0);
    input::sendAxis("right y", 1);
    pass(2);
    CHECK(eye->position().y > girl->position().y + 0.8f);
    input::sendAxis("right y", 0);

    // A wall between camera and girl brings the camera nearer.
    const Ref<FPScamera> camera = eye->get<FPScamera>();
    CHECK(camera->focus == doctest::Approx(1));
    createObject("Wall")->add<Collider>()->setShape(Collider::Shape::box, {9, 9, 0.2f},
                                                    blend(eye->position(), girl->position(), 0.5f));
    input::sendAxis("right x", 0.01f);
    pass(1);
    CHECK(camera->focus < 0.6f);
    input::sendAxis("right x", 0);
}

TEST_CASE_FIXTURE(Studio, "the path drawn to the goal leads around obstacles") {
    input::sendPad("a", true);
    pass(0.1f);
    input::sendPad("a", false);
    const std::vector<vec3>& way = find("/Start")->get<Line>()->points;
    REQUIRE(way.size() > 2);
    CHECK(flatDistance(way.back(), find("/GOAL")->position()) < 0.3f);
    CHECK(flatDistance(way[1], find("/NAV2")->position()) < 0.01f);
}

TEST_CASE("escape leads from the studio to the menu, and only a second press quits the game") {
    Studio studio;
    input::sendKey("escape", true);
    studio.pass(0.5f);
    CHECK(sceneName() == "SchoolSceneMenu");
    CHECK_FALSE(Engine::quitting());
    input::sendKey("escape", false);
    studio.pass(0.1f);
    input::sendKey("escape", true);
    studio.pass(0.1f);
    CHECK(Engine::quitting());
    input::sendKey("escape", false);
}

TEST_CASE("the loading screen ends after three seconds, or when a finger is lifted") {
    for (bool taps : {false, true}) {
        Studio studio("Loading");
        studio.pass(0.5f);
        if (taps) input::sendFinger(0, input::Finger::Phase::began, {5, 5});
        studio.pass(2);
        CHECK(sceneName() == "Loading");
        if (taps) input::sendFinger(0, input::Finger::Phase::ended, {5, 5});
        studio.pass(taps ? 0.1f : 0.6f);
        CHECK(sceneName() == "Velmora");
    }
}
