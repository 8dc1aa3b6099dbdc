/*
 * Checks a built skeleton without graphics: that each rig's own part names lead to the right
 * bones, and that the skinning matrices carry modelled points to where the posed body is. Names
 * are given to the bones before the figure is built.
 */
#include "engine/render/figure.h"

#include <doctest/doctest.h>

#include "engine/engine.h"
#include "engine/physics/ragdoll.h"
#include "engine/scene/scene.h"

TEST_CASE("a body's bones are found by the names that the game looks up") {
    Engine::start({.mode = Settings::Mode::headless});
    struct {
        const char *rig, *part;
        Bone role;
    } cases[] = {
        {"student", "Head", Bone::head},        {"student", "Spine", Bone::spine},
        {"student", "LeftArm", Bone::leftArm},  {"student", "RightHand", Bone::rightHand},
        {"shrine", "joint_Torso", Bone::spine}, {"shrine", "RightKnee", Bone::rightLeg},
        {"officer", "Neck", Bone::neck},        {"officer", "Wrist_R", Bone::rightHand},
        {"zombie", "joint_Head", Bone::head},   {"zombie", "LeftHand", Bone::leftHand},
    };
    for (auto& [rig, part, role] : cases) {
        CAPTURE(rig);
        CAPTURE(part);
        auto figure = createObject("body")->add<Figure>();
        figure->nameBones(rig);
        figure->build({});
        CHECK(figure->object().findContaining(part) == figure->bone(role));
    }
    Engine::stop();
}

TEST_CASE("the skin follows the bones wherever the body stands") {
    Engine::start({.mode = Settings::Mode::headless});
    auto figure = createObject("body")->add<Figure>();
    figure->build({.female = true, .height = 1.6f});
    figure->object().setPose({5, 0, 7}, yaw(90));
    std::array<mat4, skinBoneCount> skin;
    // Moves a point from the modelled pose into the world as if it hung on this one bone alone.
    auto where = [&](size_t bone, vec3 modelled) { return vec3(skin[bone] * vec4(modelled, 1)); };
    auto near = [](vec3 a, vec3 b) { return glm::length(a - b) < 1e-4f; };
    figure->skinning(skin);
    // In the unbent pose all bones must agree. The quarter turn maps forward, z, to x, so the
    // point 0.1 in front of the body lands at 5 + 0.1, and z stays 7.
    for (size_t i = 0; i < skinBoneCount; i++) CHECK(near(where(i, {0, 1, 0.1f}), {5.1f, 1, 7}));

    figure->bone(Bone::leftUpLeg)->setLocalRotation(euler(-90, 0, 0));  // sitting: thighs forward, shins down
    figure->bone(Bone::rightUpLeg)->setLocalRotation(euler(-90, 0, 0));
    figure->bone(Bone::leftLeg)->setLocalRotation(euler(90, 0, 0));
    figure->bone(Bone::rightLeg)->setLocalRotation(euler(90, 0, 0));
    figure->skinning(skin);
    const Measures& m = figure->measures();
    float thigh = m.hip - m.knee;
    // The thigh now points forward, which is x after the turn, and the shin hangs down from hip
    // height. The foot is therefore one thigh length ahead, one shin length below the hip, and
    // still half a stance to the side along z.
    CHECK(near(where(size_t(Bone::leftFoot), figure->joints()[size_t(Bone::leftFoot)]),
               {5 + thigh, m.hip - (m.knee - m.ankle), 7 + m.legApart()}));
    Engine::stop();
}
