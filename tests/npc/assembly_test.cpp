// The school assembly with everybody.
#include <doctest/doctest.h>

#include "core/first_day.h"
#include "world/landmarks.h"

TEST_CASE("at an assembly the school stands in rows before the principal, and leaves afterwards") {
    FirstDay day;
    day.play();
    day.pass(5);  // the first bell of the day
    ObjectRef rows = landmark(find("/Main2")->get<Main2>(), 43), stage = find("/WayPoint/Gym0");
    // Gathers everybody whose type is below crowd at one point near the rows, so that the way to
    // their places is short enough for the wait below.
    for (const Ref<Character>& who : Main::chcc)
        if (who && who->type < crowd) who->object().setPosition(rows->position() + vec3(-8, 0, 4));
    day.main->AllSchoolMeetings();
    day.pass(40);
    Ref<Character> principal = person(55), pupil = person(10);
    CHECK(flatDistance(principal->object().position(), stage->position()) < 0.1f);
    // The pupil's own place is an offset from the rows. The limit is twice the principal's.
    CHECK(flatDistance(pupil->object().position(), rows->position() + vec3(-3, 0, 1.2f)) <
          0.2f);  // others have squeezed past
    CHECK(glm::dot(pupil->object().forward(), rows->forward()) > 0.99f);
    CHECK(pupil->state == st::allSchoolMeetings);
    // Long enough for the assembly to end by itself; nothing here sends them away.
    day.pass(90);
    CHECK(pupil->state != st::allSchoolMeetings);
    CHECK(principal->state != st::allSchoolMeetings);
}
