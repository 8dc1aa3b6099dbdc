// Deeds in beds, baths, vehicles, on stairs and at desks.
#include "costume/outfits.h"
#include "deeds_stage.h"
#include "world/landmarks.h"
#include "world/rides/vehicles.h"
#include "world/seats.h"

namespace {
/// Walks to the side of a bed where the floor is free, and faces the bed. Returns the direction from the bed, or zero
/// if there is no room.
vec3 goToBed(Stage& s, const ObjectRef& bed) {
    for (float side : {1.f, -1.f}) {
        const vec3 way = bed->right() * side;
        const vec3 wish = bed->position() + way * 1.1f;
        vec3 beside;
        if (!nav::nearest(wish, 1, beside, nav::open) || flatDistance(wish, beside) > 0.3f) continue;
        s.go(beside);
        s.put(s.player(), beside, yawOf(-way));
        return way;
    }
    return vec3(0);
}
/// Lets the player lie down and get up while a sweetheart is near: they should keep away.
void inBed(Stage& s) {
    const ObjectRef bed = s.main().pointAt(point::bed2);
    if (!bed || goToBed(s, bed) == vec3(0)) return;
    fallInLove(s);
    send(s.other(), st::FollowMe, s.player());
    s.pass(3);
    s.press("a");
    s.pass(5);
    s.show("sleeps");
    s.press("b");
    s.pass(3);
}

/// Checks each posture next to a bed in which somebody sleeps.
void besideBed(Stage& s) {
    const ObjectRef bed = s.main().pointAt(point::bed2);
    const vec3 way = bed ? goToBed(s, bed) : vec3(0);
    if (way == vec3(0)) return;
    Character& sleeper = s.other();
    s.put(sleeper, bed->position() - way * 1.1f, yawOf(way));  // on the side without the player
    sleeper.seat = takeSeat(sleeper, bed);
    sleeper.wait = true;
    lieDownOn(sleeper, *bed);
    sleeper.pose("Sleep", true);
    s.pass(2);
    for (float along : {-0.6f, 0.f, 0.6f}) {
        const vec3 beside = bed->position() + way * 1.1f + bed->forward() * along;
        takePose(s.player(), Pose::stand);
        s.put(s.player(), {beside.x, s.player().object().position().y, beside.z}, yawOf(-way));
        s.walk(yawOf(-way), 1.5f);
        for (int i = 0; i < 6; i++) s.press("b"), s.pass(0.6f);
    }
    s.show("tries");
    s.put(sleeper, field, south);
    sleeper.standUp();
}

template <int vehicle>
void rideTogether(Stage& s) {
    send(s.other(), st::FollowMe, s.player());
    fallInLove(s);  // only sweethearts share a saddle
    const ObjectRef thing = vehicleAt(vehicle);
    if (!thing) return;
    const vec3 at = thing->position();
    const quat turn = thing->rotation();
    thing->setPose(field + vec3(1.5f, 0.3f, 0), yaw(0));
    s.pass(1);
    mountVehicle(s.player(), vehicle);
    s.pass(3);
    s.walk(north, 2, 0.6f);
    s.pass(1);
    getOff(s.player());
    s.pass(2);
    thing->setPose(at, turn);
}

Routine<> goUpAndDown(Character& who, vec3 foot, vec3 top, bool up) {
    for (;; up = !up) co_await who.walkNear(up ? top : foot);
}
/// Drags a body up the stairs and down again.
void dragOnStairs(Stage& s) {
    const vec3 foot(-99.3f, 0.1f, 19), top(-99.4f, 4.4f, 21.6f);
    s.closeOff();
    s.go(foot);
    fell(s.other());
    s.pass(2.5f);
    drag(s.player(), s.other());
    s.pass(1);
    for (vec3 to : {top, foot}) {
        s.walkTo(to);
        s.pass(1);
    }
    letGo(s.player());
    s.pass(2);
}
/// Sends the player up and down the stairs among a dozen students.
void passOnStairs(Stage& s) {
    const vec3 foot(-99.3f, 0.1f, 19), top(-99.4f, 4.4f, 21.2f);
    s.go(foot);
    int count = 0;
    auto sendThere = [&](Character& who) {
        const bool goesUp = count % 2 == 0;
        // Spreads them, as nobody can turn round in a crowd.
        const vec3 aside(float(count % 3) * -0.7f, 0, float(count / 3) * -0.8f);
        s.put(who, (goesUp ? foot : top) + aside, north);
        who.stopAll();
        who.state = st::freetime;  // people who pursue somebody keep no distance
        who.start(goUpAndDown(who, foot + aside, top + aside, goesUp));
        count++;
    };
    sendThere(s.other()), sendThere(s.third());
    for (Character& who : everybody())
        if (who.type == student && who.no > 10 && &who != &s.other() && &who != &s.third() && count < 12)
            sendThere(who);
    for (vec3 to : {top, foot, top, foot}) s.walkTo(to);
}
/// Eight students die at their desks, pushed to all sides. None should stay on the desk.
void dieAtDesk(Stage& s) {
    s.closeOff();
    s.go(s.main().getMyDesk(s.other().no)->position());
    std::vector<Ref<Character>> seated;
    for (Character& who : everybody())
        if (who.type == student && who.no > 10 && who.no != Character::playerNo && seated.size() < 8)
            seated.push_back(who);
    for (const Ref<Character>& who : seated) {
        place(*who, field);
        settle(*who, *s.main().getMyDesk(who->no));
    }
    frames(60);
    for (size_t i = 0; i < seated.size(); i++)
        seated[i]->kill(yaw(float(i) * 90) * seated[i]->object().forward(), i < 4 ? 0.f : 8.f);
    frames(300);
    for (const Ref<Character>& who : seated) {
        float highest = 0;
        Bone which = Bone::hips;
        const float floor = s.main().getMyDesk(who->no)->position().y;
        for (Bone bone : {Bone::head, Bone::hips, Bone::leftFoot, Bone::rightFoot, Bone::leftHand, Bone::rightHand})
            if (const float high = who->anim->bone(bone)->position().y - floor; high > highest)
                highest = high, which = bone;
        std::printf("    %-24s %s %.2f m up\n", Character::getName(who->no).c_str(), boneName(which), double(highest));
        const vec3 middle = who->playerHipmaster->position();
        Sheet sheet{.columns = 2, .rows = 1};
        sheet.look(middle + vec3(0.3f, 2.4f, 0), middle, 50);
        sheet.look(s.eyeAt(middle, who->playerHipmaster->right() * 2.f + vec3(0, 1, 0)), middle, 50);
        sheet.take(s.folder() + "/desk-" + std::to_string(who->no));
    }
}
/// Checks that two guests of the baths keep their distance, whatever the player tries.
void inBaths(Stage& s) {
    s.go({-142, 0, 150});
    s.pass(1);
    send(s.other(), st::FollowMe, s.player());
    s.pass(2);
    for (int i = 0; i < 8; i++) s.press("b"), s.pass(1.5f);
    s.press("a");
    s.pass(4);
}
/// Stands behind a guest who washes.
void patInBaths(Stage& s) {
    Character &player = s.player(), &bather = s.other();
    if (player.sex != bather.sex) return;
    const std::vector<ObjectRef>& stools = player.sex ? s.main().main2->BathChairs2 : s.main().main2->BathChairs;
    if (stools.empty()) return;
    const ObjectRef stool = stools[0];
    s.go(stool->toWorld({0, 0, -0.56f}));
    for (Character* who : {&player, &bather})
        who->putDownBag(), changeInto(*who, who->sex ? int(boys::robe) : int(girls::robe));
    s.put(bather, stool->toWorld({0, 0, 0.6f}), yawOf(stool->forward()));
    bather.seat = takeSeat(bather, stool);
    bather.wait = true;
    settle(bather, *stool);
    s.put(player, stool->toWorld({0, 0, -0.7f}), yawOf(stool->forward()));
    s.pass(1);
    s.press("a");
    s.pass(4);
    s.show("pats");
    s.walk(south, 0.5f);
    s.put(bather, field, south);
    bather.standUp();
}
/// Takes the bus with six friends; one of them falls.
void inBus(Stage& s) {
    const ObjectRef line = find("/bus");
    if (!line) return;
    s.go(line->toWorld({2.6f, 0, 0}));
    int count = 0;
    for (Character& who : everybody()) {
        if (who.type != student || who.no <= 10 || ++count > 6) continue;
        s.put(who, line->toWorld({3, 0, float(count) - 3}), south);
        send(who, st::FollowMe, s.player());
    }
    send(s.other(), st::FollowMe, s.player());
    s.pass(0.2f);
    boardBusWithCompany(s.player());
    s.pass(15);
    s.show("rides");
    fell(s.other());
    s.pass(8);
    s.show("limp");
    getOff(s.player());
    for (Character& who : everybody())
        if (who.isBus) getOff(who);
}
/// Takes the ropeway with two others. The player should stay seated between them.
void inRopeway(Stage& s) {
    const ObjectRef car = find("/ropeway car"), floor = car ? car->findNamed("liftFloor", true) : nullptr;
    if (!floor) return;
    s.go(floor->position());
    sitInCar(s.other(), car), sitInCar(s.third(), car);
    board(s.player(), floor);
    s.player().isBus = true;
    s.player().busName = "liftFloor";
    s.pass(2);
    s.show("rides");
    s.walk(north, 2);
    s.walk(east, 2);
    s.show("pushes");
    for (Character* who : {&s.player(), &s.other(), &s.third()}) getOff(*who);
}
/// Poses in the photo booth with a friend.
void photoBooth(Stage& s) {
    const ObjectRef lens = landmark(s.main().main2, mark::photoBoothLens);
    if (!lens) return;
    vec3 floor = lens->position() + lens->forward();
    nav::nearest(floor, 2, floor);
    s.go(floor);
    send(s.other(), st::FollowMe, s.player());
    s.pass(5);
    s.press("a");
    s.pass(4);
    s.press("b");  // they pose
    s.pass(5);
    s.show("poses");
}

constexpr Act deeds[] = {
    {"stairs", dragOnStairs},
    {"pass-on-stairs", passOnStairs},
    {"die-at-desk", dieAtDesk},
    {"baths", inBaths},
    {"pat-shoulders", patInBaths},
    {"bus", inBus},
    {"ropeway", inRopeway},
    {"photo-booth", photoBooth},
    {"bed", inBed},
    {"beside-bed", besideBed},
    {"vehicle-0", rideTogether<0>},
    {"vehicle-1", rideTogether<1>},
    {"vehicle-2", rideTogether<2>},
    {"vehicle-3", rideTogether<3>},
    {"vehicle-4", rideTogether<4>},
    {"vehicle-5", rideTogether<5>},
    {"vehicle-6", rideTogether<6>},
    {"vehicle-7", rideTogether<7>},
    {"vehicle-8", rideTogether<8>},
};
}  // namespace

std::span<const Act> deedsWithPlaces() { return deeds; }
