// When a picture or a look through the scope at a person is refused: from which side, from how far away, and what
// the player reads then.
#include "character/privacy.h"
#include "combat/afflictions.h"
#include "engine/animation/animator.h"
#include "engine/render/camera.h"
#include "npc/room.h"

TEST_CASE_FIXTURE(Room, "people can't be watched low from the feet, nor photographed close by while they sleep") {
    Main::English = true;
    layFloor();
    Character &player = *add(2, boy, {0, 0, -15}), &other = *add(5, {}, {0, 0, 0});
    frames(2);
    player.main = other.main = main;
    const Ref<Camera> lens = createObject("Lens")->add<Camera>();
    using enum Lens;
    const struct {
        std::string what;
        /// Position of the camera in metres from the hips: towards the feet, to the side, and up.
        float toFeet, aside, high;
        Lens through;
        std::string why;  ///< part of the text that the player reads; empty if the picture is taken
    } rows[] = {{"from the feet, low, already looking", 2, 0, 0.3f, openScope, ""},
                {"from the feet, low, by phone", 2, 0, 0.3f, camera, "this side"},
                {"from the feet, low", 2, 0, 0.3f, scopeToOpen, "this side"},
                {"from the feet, low, some steps away", 8, 0, 0.3f, scopeToOpen, ""},
                {"from the feet, standing", 4, 0, 1.5f, scopeToOpen, ""},
                {"from the head, low", -4, 0, 0.3f, scopeToOpen, ""},
                {"from the side, low", 0, 4, 0.3f, scopeToOpen, ""},
                {"from the side, by phone", 0, 8, 1.5f, camera, ""},
                {"close by, by phone", 0, 2, 1.5f, camera, "asleep"},
                {"close by, otherwise", 0, 2, 1.5f, scopeToOpen, ""}};
    fallAsleep(other);
    frames(240);
    const vec3 hips = other.playerHipmaster->position();
    const vec3 legs = other.anim->bone(Bone::leftFoot)->position() - hips, way = normalized(vec3(legs.x, 0, legs.z));
    for (const auto& row : rows) {
        CAPTURE(row.what);
        const vec3 eye = hips + way * row.toFeet + vec3(way.z, 0, -way.x) * row.aside + vec3(0, row.high, 0);
        lens->object().setPose(eye, glm::quatLookAtLH(normalized(hips - eye), vec3(0, 1, 0)));
        const std::string why = whyNotLook(player, *lens, row.through);
        CHECK(why.empty() == row.why.empty());
        CHECK(why.find(row.why) != why.npos);
    }
    wake(other);
    frames(120);
    CHECK(whyNotLook(player, *lens).empty());
    other.object().setPosition({0, 3, 0});  // at the top of some stairs
    for (auto [away, isRefused] : {std::pair(2.f, true), {6.f, false}}) {
        CAPTURE(away);
        const vec3 above = other.playerHipmaster->position(), eye(0, 1.5f, away);
        lens->object().setPose(eye, glm::quatLookAtLH(normalized(above - eye), vec3(0, 1, 0)));
        for (Lens through : {scopeToOpen, camera}) CHECK(whyNotLook(player, *lens, through).empty() != isRefused);
    }
}
