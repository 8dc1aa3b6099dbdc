// Everybody's desk, and everybody's place at the start of the day.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/homes.h"
#include "world/landmarks.h"
#include "world/markers.h"

namespace {
/// "Chair", "Chair (1)", "Chair (2)" ...
std::string numbered(const char* name, int number) {
    return number ? std::string(name) + " (" + std::to_string(number) + ")" : name;
}
// Rooms count from 0 here: classRoom(0) is "/School/ClassRoom" and classRoom(2) is
// "/School/ClassRoom (2)". getMyClassNo counts from 1.
std::string classRoom(int number) { return "/School/" + numbered("ClassRoom", number); }

/// 48 students sit in the order of their slots. Two who joined later have the chairs behind them.
constexpr int lateComers[] = {70, 71};
// Turns a slot into an index of studentChair. A slot below TeacherStartNo is its own index, slot
// 70 gives TeacherStartNo and slot 71 the index after it. A negative result means no chair, so
// callers test for it.
int chairOf(int slot) {
    for (int i = 0; i < 2; i++)
        if (slot == lateComers[i]) return Main::TeacherStartNo + i;
    return slot < Main::TeacherStartNo ? slot : -1;
}

/// True if somebody already stands there.
bool crowded(vec3 at) {
    // Distance counts on the ground plane, with less than 1 of height between them, so a person on
    // another floor doesn't block the spot.
    constexpr float elbowRoom = 0.6f;
    return std::any_of(Main::ch.begin(), Main::ch.end(), [&](const ObjectRef& who) {
        return who && flatDistance(who->position(), at) < elbowRoom && std::abs(who->position().y - at.y) < 1;
    });
}
}  // namespace

// The late comers are tested first because their slots say nothing about their class: the division
// at the end would clamp them into the wrong one. That clamp also gives a valid class for negative
// or very large numbers.
int Main::getMyClassNo(int no2) {
    if (no2 == lateComers[0]) return 1;
    if (no2 == lateComers[1]) return 2;
    if (Ref<Character> who = person(no2); who && who->type == lecturer) return 7;
    if (no2 >= TeacherStartNo && no2 < TeacherStartNo + classMax) return no2 - TeacherStartNo + 1;
    return std::clamp(no2 / classStudentMax + 1, 1, classMax);
}

ObjectRef Main::getMyDesk(int no) const {
    Ref<Character> who = person(no);
    if (!who) return nullptr;
    switch (who->type) {
        case clerk:
            return find("/School/shopChair");
        case principal:
            return find("/School/TeacherRoom/Chair (6)");
        case ::nurse:
            return find("/WayPoint/nurse");
        case lecturer:
            return find("/School/TeacherRoom/Chair (7)");
        case classTeacher: {
            int room = no - TeacherStartNo;
            // A slot outside the range gives null instead of the path of a room that doesn't
            // exist. Slot TeacherStartNo + 2 leads to "/School/ClassRoom (2)/Teacher".
            return room >= 0 && room < classMax ? find(classRoom(room) + "/Teacher") : nullptr;
        }
        default:
            break;
    }
    int chair = chairOf(no);
    // Awake2 empties studentChair, so until setStudentChairs has filled it the size test fails and
    // the result is null.
    const ObjectRef seat = chair >= 0 && chair < int(studentChair.size()) ? studentChair[size_t(chair)] : nullptr;
    return seat && seat->getAbove<Character>() ? who->myDesk : seat;  // somebody is carrying the chair
}

void Main::setStudentChairs() {
    // Two places more than TeacherStartNo, for the late comers. Places start as null and stay so
    // if the chair isn't found.
    studentChair.assign(size_t(TeacherStartNo) + std::size(lateComers), nullptr);
    for (Ref<Character> pupil : chcc) {
        if (!pupil || pupil->type != student) continue;
        int chair = chairOf(pupil->no);
        if (chair < 0) continue;
        // Chair classStudentMax + 3 is "Chair (3)" in room 1. Late comer 71 also goes to room 1,
        // on the chair numbered classStudentMax, one past the regular ones. This agrees with
        // getMyClassNo, which gives class 2.
        int room = chair < TeacherStartNo ? chair / classStudentMax : chair - TeacherStartNo;
        int seat = chair < TeacherStartNo ? chair % classStudentMax : classStudentMax;
        std::string path = classRoom(room) + "/" + numbered("Chair", seat);
        studentChair[size_t(chair)] = find(path);
        if (!studentChair[size_t(chair)]) logFault("a pupil has no seat: " + path);
    }
}

void Main::SetDeskChair(ObjectRef pa, int no2) {
    Ref<Character> pupil = person(no2);
    if (!pa || !pupil) return;
    // The marker has a fifth of the usual size, so its children are enlarged.
    auto place = [&](const char* model, vec3 at) {
        ObjectRef made = create(model, pa);
        // The pose counts from the marker, so it must be set before the model is detached.
        made->setLocalPose(at, quat(1, 0, 0, 0), vec3(5));
        made->setParent(nullptr);
        return made;
    };
    pupil->myDesk = place("desk02", {0, 0.02f, -0.5f});
    pupil->myChair = place("Chair", {0, 0, -1.4f});
    // Must follow both calls of place: they use the marker as parent, and a chair still hanging on
    // it couldn't become its parent in turn.
    pa->setParent(pupil->myChair);  // the seat moves with the chair
}

void Main::SetTeacherDesk(ObjectRef pa) {
    if (pa) create("desk01", pa)->setLocalPose({0.32f, 0, 2.22f}, quat(1, 0, 0, 0), vec3(5));
}

void Main::setStartPos(int type, int i) {
    ObjectRef who = i >= 0 && i < int(ch.size()) ? ch[size_t(i)] : nullptr;
    if (!who) return;
    // Without a place the person stays where spawn put them. With `around` they get a random free
    // spot near it.
    auto at = [&](ObjectRef place, float around = 0) {
        if (place) who->setPosition(place->position() + (around > 0 ? getStartPos(place, around) : vec3(0)));
    };

    if (type == hairdresser || type == naoko) {
        at(landmark(main2, mark::startB), 4);
    } else if (type == crowd2) {
        at(pointAt(point::shop));  // the shop's first customers come early
    } else if (type == sakura) {
        // One who doesn't keep the post stays put, and the later cases are not tried.
        if (person(i)->keepsPost) at(landmark(main2, mark::squadPost), 2);
    } else if (type == student && i == playerNo) {
        return;
    } else if (const ObjectRef house = townHouseOf(*person(i))) {
        who->setPosition(doorstep(*house));
    } else if (type == student && i < homes::townHouses) {
        at(roomsOf(*person(i)).door);
    } else if (isOfSchool(type)) {
        at(landmark(main2, chance(0.5f) ? mark::startA : mark::startB), 4);
    }
}

// Returns an offset from `ob`, not a position; callers add it themselves. Zero means no object, or
// no free spot in twenty tries, so people may then share a place.
vec3 Main::getStartPos(ObjectRef ob, float dis) {
    if (!ob) return vec3(0);
    const vec3 knee(0, 0.3f, 0), from = ob->position() + knee;
    for (int i = 0; i < 20; i++) {
        // The spots form a square turned with the object: with `dis` 4 a corner is about 5.7 away.
        vec3 by = ob->forward() * randomFloat(-dis, dis) + ob->right() * randomFloat(-dis, dis);
        if (crowded(from + by) || lineBlocked(from, from + by)) continue;
        // Neither on a railing nor behind one.
        const vec3 to = ob->position() + by;
        vec3 ground;
        // The walkable point must lie almost exactly below or above the spot, and there must be a
        // way to it from the object. Without navigation data, a free spot in view is enough.
        if (!nav::loaded() || (nav::nearest(to, 0.5f, ground) && flatDistance(ground, to) < 0.1f &&
                               nav::canReach(ob->position(), ground)))
            return by;
    }
    return vec3(0);
}
