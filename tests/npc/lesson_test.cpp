// What a lesson does to people who wait for it.
#include "engine/animation/animator.h"
#include "engine/render/effects.h"
#include "npc/requests.h"
#include "npc/room.h"

TEST_CASE_FIXTURE(Room, "a student whose chair disappears stands up, and still greets the teacher") {
    constexpr int slot = 3;
    const ObjectRef place = createObject("Chair");
    place->setPosition({2, 0, 3});
    Main::studentChair.assign(slot + 1, place);
    Main::startStudy.assign(6, false);
    const Ref<Character> pupil = add(slot, {}, {2, 0, 0});
    add(50, {.type = classTeacher}, {4, 0, 4});
    frames(1);
    send(*pupil, st::gotoClassRoom);
    for (int i = 0; i < 600 && !pupil->isSitdown; i++) frames(1);
    REQUIRE(pupil->isSitdown);

    place->destroy();
    frames(60);
    Main::startStudy[0] = true;
    bool greets = false;
    for (int i = 0; i < 600 && !pupil->routine.done(); i++) {
        frames(1);
        greets |= pupil->fukidasi->text() == "Yes,please.";
    }
    CHECK(greets);
    CHECK(!pupil->isSitdown);
    Main::startStudy.clear();
    Main::studentChair.clear();
}

TEST_CASE_FIXTURE(Room, "a teacher who was called away continues the lesson when they come back") {
    const ObjectRef desk = createObject("Teacher", createObject("ClassRoom", createObject("School")));
    desk->setPosition({2, 0, 3});
    Main::startStudy.assign(6, false);
    const Ref<Character> teacher = add(Main::TeacherStartNo, {.type = classTeacher}, {2, 0, 0});
    frames(1);
    for (int time = 0; time < 2; time++) {
        CAPTURE(time);
        send(*teacher, st::gotoClassRoom);
        bool writes = false;
        for (int i = 0; i < 900 && !writes; i++) {
            frames(1);
            writes = teacher->anim->value("BlackBoard") > 0;
        }
        CHECK(writes);
        CHECK(Main::startStudy[0]);
        send(*teacher, st::Call, vec3(0));
        frames(120);
    }
    Main::startStudy.clear();
}
