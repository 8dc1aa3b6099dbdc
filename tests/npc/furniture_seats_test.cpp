#include "character/elbow_room.h"
#include "combat/bodies.h"
#include "engine/nav/navigation.h"
#include "npc/requests.h"
#include "town/furniture.h"
#include "world/landmarks.h"
#include "world/seats.h"
#include "world/trip.h"

TEST_CASE("of two followers who want the player's chair, only one sits down on it") {
    Trip trip;
    Character &leader = *trip.player, &one = *trip.friend_, &other = *person(21);
    const vec3 at(-60, 0, 24);
    leader.object().setPosition(at + vec3(0, 0, 3.5f));
    const ObjectRef chair = trip.main->kagu[0] = create("kagu/kaguChair1", at + vec3(0, 0.47f, 0));
    putFurnitureDown(chair);
    leader.isSitdown = true;
    for (Character* who : {&one, &other}) {
        who->stopAll();
        who->object().setPosition(at + vec3(who == &one ? 2 : -3, 0, -3));
        who->state = st::FollowMe;
        who->goalNo = leader.no;
        who->start(who->stateKaguChair2());
    }
    auto away = [&](const Character& who) { return flatDistance(who.object().position(), at); };
    for (int i = 0; i < 60 * 12; i++) {
        Engine::frame();
        CHECK(std::max(away(one), away(other)) > 0.5f);
    }
    CHECK(one.isSitdown != other.isSitdown);
    CHECK(std::min(away(one), away(other)) < 0.1f);
    leader.isSitdown = false;
    leader.object().setPosition(at + vec3(0, 0, 12));
    trip.pass(1);
    CHECK(std::min(away(one), away(other)) > 0.6f);
}

TEST_CASE("at a low table a guest kneels opposite the player") {
    Trip trip;
    Character &leader = *trip.player, &guest = *trip.friend_;
    const vec3 at(-60, 0, 24);
    const ObjectRef table = trip.main->kagu[0] = create("kagu/kaguChair6", at + vec3(0, 0.47f, 0));
    putFurnitureDown(table);
    leader.seat = takeSeat(leader, table);
    settle(leader, *table);
    guest.stopAll();
    guest.object().setPosition(at + vec3(2, 0, 3));
    send(guest, st::FollowMe, leader);
    trip.pass(12);
    CHECK((guest.isSitdown && guest.isAnime("Seiza")));
    CHECK(apart(guest, leader) > 1);
    CHECK(apart(guest, leader) < 1.4f);
    CHECK(glm::dot(guest.object().forward(), leader.object().forward()) < -0.9f);
    CHECK(leader.addressee == guest.no);
}

TEST_CASE("a carried person who is put down beside a sofa stands on the floor, not on the sofa") {
    Trip trip;
    Character &player = *trip.player, &carried = *trip.friend_;
    int places = 0;
    for (size_t spot : {point::sofa0, point::sofa1, point::sofa2})
        for (float turn : {0.f, 90.f, 180.f, 270.f}) {
            CAPTURE(spot);
            CAPTURE(turn);
            const ObjectRef sofa = trip.main->pointAt(spot);
            const vec3 beside = sofa->position() + yaw(turn) * vec3(0, 0, 0.9f);
            vec3 floor;
            if (!nav::nearest(beside, 0.4f, floor) || isOtherGround({floor.x, 0, floor.z}, floor)) continue;
            places++;
            send(carried, st::FollowMe, player);
            trip.pass(0.5f);
            carry(player, carried);
            player.object().setPose(floor, lookYaw(sofa->position() - floor, {}));
            trip.pass(1);
            letGo(player);
            for (int i = 0; i < 5; i++) {
                trip.pass(1);
                CHECK(std::abs(carried.object().position().y) < 0.05f);
            }
        }
    CHECK(places > 4);
}
