// People who come to somebody on the ground never lie, kneel or sit on them.
#include "combat/beside.h"

#include "character/poses.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "npc/room.h"
#include "town/furniture.h"
#include "world/seats.h"

namespace {
// The player in slot 2 stands at the origin and `body` in slot 5 one metre in front. Both are
// alive and upright at first; a test that needs somebody on the ground calls fall() or puts them
// to sleep.
struct Floor : Room {
    Ref<Character> player, body;
    Floor() {
        layFloor();
        player = stand(2, {0, 0, 0});
        body = stand(5, {0, 0, 1});
    }
    Ref<Character> stand(int slot, vec3 at) {
        Ref<Character> who = add(slot, {}, at);
        // The fields below are filled in after two frames, when the new person's first updates are
        // over.
        frames(2);
        who->main = main;
        who->main2 = landmarks;
        who->hp = who->hpMax = 100;
        return who;
    }
    void fall() {
        body->kill({0, 0, 1}, 0);
        pass(4);
    }
    /// Distance in metres from `place` to the head or the hips of the person on the ground, whichever is nearer.
    float away(vec3 place) const {
        // Height is left out, and so are the legs: somebody at the feet of a lying person can be
        // far away by this measure.
        return std::min(flatDistance(place, body->playerHead->position()),
                        flatDistance(place, body->playerHipmaster->position()));
    }
};
// Wraps stepBeside in a routine that Character::start can run. `who` is kept as a reference, so
// that person has to outlive the routine, while `lying` is held by the routine itself.
Routine<> seeTo(Character& who, Ref<Character> lying) { co_await stepBeside(who, lying); }
}  // namespace

TEST_CASE_FIXTURE(Floor, "a dragged person trails behind the player, clear of the player's feet") {
    player->playerRightHandSetJoint();
    // The sleeping person comes first, because the second round kills the same body.
    for (bool dead : {false, true}) {
        CAPTURE(dead);
        if (dead)
            fall();
        else
            body->sleep = true, body->sleepTimer = 1000, pass(0.1f);
        drag(*player, *body);
        CHECK(player->isCrouch);
        pass(1);
        // Each leg is 120 frames of 1.5 cm, so the player goes 1.8 m out and 1.8 m back. The way
        // back leads towards the trailing body, where feet and body could meet.
        for (int i = 0; i < 240; i++) {  // first away, then back
            player->object().setRotation(yaw(i < 120 ? 180.f : 0.f));
            player->object().setPosition(player->object().position() + player->object().forward() * 0.015f);
            frames(1);
            // Checked after every 30 steps, which makes eight times in a round.
            if (i % 30 == 29) CHECK(away(player->object().position()) > 0.5f);
        }
        CHECK(away(player->object().position()) < 2);  // the body is dragged along
        letGo(*player);
        CHECK(!player->isCrouch);
        pass(2);
    }
}

TEST_CASE_FIXTURE(Floor, "a player who drags a body stays in place while digging") {
    player->playerRightHandSetJoint();
    fall();
    drag(*player, *body);
    pass(1);
    // Measured once the drag has had time to settle, so that a first tug from the body doesn't
    // count as sliding.
    const vec3 pit = player->object().position();
    // A small slip with each dig would add up over five of them, and the total may not reach 10
    // cm.
    for (int digs = 0; digs < 5; digs++) {
        player->anim->trigger("Dig");
        pass(2);
    }
    CHECK(flatDistance(player->object().position(), pit) < 0.1f);
    CHECK(away(player->object().position()) > 0.5f);
}

TEST_CASE_FIXTURE(Floor, "a dragged body follows the player round the end of a rail") {
    const ObjectRef rail = createObject("rail", nullptr);
    rail->setPosition({0.7f, 0.5f, -1});
    // The rail is 6 cm wide and 6 m long around z = -1, so it ends at z = 2, and its sides are at
    // x = 0.67 and 0.73. The first corner at z = 2.5 leads the player past that end.
    rail->add<Collider>()->setShape(Collider::Shape::box, {0.06f, 1, 6});
    player->playerRightHandSetJoint();
    fall();
    drag(*player, *body);
    pass(1);
    for (vec3 corner : {vec3(-0.2f, 0, 2.5f), vec3(1.6f, 0, 2.5f), vec3(1.6f, 0, 0), vec3(1.6f, 0, -2)})
        while (flatDistance(player->object().position(), corner) > 0.05f) {
            const vec3 here = player->object().position();
            // The player is set from place to place, 2 cm a frame, so the rail can't stop them; it
            // is the body that has to find its way. The loop ends 5 cm before a corner, so the
            // direction to look in doesn't shrink to zero.
            player->object().setPose(moveTowards(here, corner, 0.02f), lookYaw(corner - here, {}));
            frames(1);
        }
    const vec3 chest = body->playerTorso->position();
    // The far side of the rail is at x = 0.73, so a chest beyond 0.75 has come round to the
    // player's side. The next check makes sure that it has also kept up.
    CHECK(chest.x > 0.75f);
    CHECK(flatDistance(chest, player->object().position()) < 1.6f);
}

TEST_CASE_FIXTURE(Floor, "the player holds a tiny person up instead of dragging them") {
    player->playerRightHandSetJoint();
    main->setTitan(body->no, 0.3f);
    drag(*player, *body);
    // Dragging makes the player crouch, so standing upright shows that the tiny person is held in
    // another way.
    CHECK_FALSE(player->isCrouch);
    pass(2);
    CHECK(body->playerHead->position().y > player->playerHipmaster->position().y + 0.1f);
    letGo(*player);
}

TEST_CASE_FIXTURE(Floor, "a ride on a person's back ends when either of the two grows") {
    for (const Ref<Character>& grows : {player, body}) {
        rideOn(*player, *body);
        REQUIRE(bearsPlayer(*body));
        main->setTitan(grows->no, 2);
        CHECK(player->isStraddle < 0);
        CHECK(!body->object().parent());
        // Back to normal size, so that the next ride starts with two people of equal size again.
        main->setTitan(grows->no, 1);
    }
}

TEST_CASE_FIXTURE(Floor, "a body on the ground keeps its proportions at any size") {
    fall();
    for (float size : {4.f, 0.3f, 1.f}) {
        CAPTURE(size);
        main->setTitan(body->no, size);
        // The pass is in the loop's step, so the first look comes right after the change of size,
        // before the physics has had time to correct anything.
        for (int i = 0; i < 3; i++, pass(0.5f)) {
            CHECK_FALSE(body->isNoRagDoll);
            const vec3 hips = body->playerHipmaster->position();
            for (Bone end : {Bone::head, Bone::leftHand, Bone::rightHand, Bone::leftFoot, Bone::rightFoot}) {
                const float away = glm::distance(hips, body->anim->bone(end)->position());
                // The limits grow with the person: at size 4 a hand must be between 0.4 and 3.8 m
                // from the hips, at size 0.3 between 3 and 28.5 cm. A limb that collapses or
                // stretches falls outside.
                CHECK(away > 0.1f * size);
                CHECK(away < 0.95f * size);
            }
        }
    }
}

TEST_CASE_FIXTURE(Floor, "a person who dies at a desk falls beside it") {
    const ObjectRef chair = createObject("Chair", nullptr);
    chair->setPosition({5, 0, 5});
    // The three boxes are the seat, with its top at 0.425 m, the back behind it, and the desk in
    // front, with its top at 0.725 m.
    for (auto [middle, size] : {std::pair(vec3(0, 0.4f, 0), vec3(0.4f, 0.05f, 0.4f)),
                                {vec3(0, 0.65f, -0.22f), vec3(0.4f, 0.5f, 0.04f)},
                                {vec3(0, 0.7f, 0.55f), vec3(0.65f, 0.05f, 0.45f)}})
        chair->add<Collider>()->setShape(Collider::Shape::box, size, middle);
    takePose(*body, Pose::sit);
    placeOn(*body, *chair);
    pass(1);
    fall();
    // The limit is lower than the top of the seat, so a body that still hangs on the chair or the
    // desk fails.
    for (Bone bone : {Bone::head, Bone::hips, Bone::leftFoot, Bone::rightFoot})
        CHECK(body->anim->bone(bone)->position().y < 0.3f);
}

TEST_CASE_FIXTURE(Floor, "there is no room to crouch or lie down on top of a lying person") {
    CHECK_FALSE(isOverSomebody(*player, body->object().position()));
    fall();
    const vec3 head = body->playerHead->position(), hips = body->playerHipmaster->position();
    // `along` points from the hips to the head and `aside` is at right angles to it, both one
    // metre long, so the places below fit however the body fell.
    const vec3 along = normalized({head.x - hips.x, 0, head.z - hips.z}), aside(along.z, 0, -along.x);
    for (vec3 place : {head, hips, (head + hips) / 2.f + aside * 0.8f, body->anim->bone(Bone::leftHand)->position()})
        CHECK(isOverSomebody(*player, place));
    // One metre past the head, one metre beside the hips, and three metres above them, as on a
    // higher storey, are all free.
    for (vec3 place : {head + along, hips - aside, hips + vec3(0, 3, 0)}) CHECK_FALSE(isOverSomebody(*player, place));
    // A lying person doesn't count as being in their own way.
    CHECK_FALSE(isOverSomebody(*body, head));
}

TEST_CASE_FIXTURE(Floor, "a helper stops beside a person on the ground, whichever side they come from") {
    fall();
    const vec3 head = body->playerHead->position();
    // The first start is right on the head, where there is no direction to step back in; the
    // others are 1.2 m away on four sides.
    for (vec3 from : {vec3(0), vec3(1.2f, 0, 0), vec3(-1.2f, 0, 0), vec3(0, 0, 1.2f), vec3(0, 0, -1.2f)}) {
        CAPTURE(from.x);
        CAPTURE(from.z);
        player->object().setPosition(vec3(head.x, 0, head.z) + from);
        player->start(seeTo(*player, body));
        pass(3);
        const float far = away(player->object().position());
        CHECK((far > 0.6f && far < 1.2f));
    }
    // Six people on a circle of one metre, 60 degrees apart, stand one metre from each other,
    // which leaves no gap beside the head. placeBeside must then report that it found no place.
    for (int i = 0; i < 6; i++)
        stand(20 + i, vec3(head.x, 0, head.z) + yaw(float(i) * 60) * vec3(0, 0, 1))->wait = true;
    CHECK_FALSE(placeBeside(*player, *body));
}

TEST_CASE_FIXTURE(Floor, "nobody stays standing on a lying person's head or legs") {
    const ObjectRef bench = createObject("Bench", nullptr);
    bench->setPosition({9, 0, 9});
    // The seat is far from where the body will lie, so what a person holds must not be taken for
    // where they are.
    body->seat = takeSeat(*body, bench);  // still holds a bench elsewhere
    for (bool dead : {false, true}) {
        CAPTURE(dead);
        if (dead)
            fall();
        else
            takePose(*body, Pose::lie), pass(0.5f);
        const vec3 head = body->playerHead->position(), knee = body->anim->bone(Bone::leftLeg)->position();
        // The two rounds use different slots, because the newcomer of the first round stays in the
        // world.
        const Ref<Character> other = stand(dead ? 7 : 8, vec3(head.x, 0, head.z));
        pass(2);
        CHECK(away(other->object().position()) > 0.35f);
        other->object().setPosition({knee.x, 0, knee.z});
        pass(2);
        CHECK(flatDistance(other->object().position(), knee) > 0.25f);
    }
}

TEST_CASE_FIXTURE(Floor, "a carried person is put down beside a lying person, not on top of them") {
    fall();
    const Ref<Character> other = stand(7, {3, 0, 0});
    const vec3 chest = (body->playerHead->position() + body->playerHipmaster->position()) / 2.f;
    for (int type : {0, 1}) {
        CAPTURE(type);
        const vec3 out = yaw(type * 180.f) * vec3(0.8f, 0, 0);  // carried in front, or on the back
        // The player stands 0.8 m from the chest. With type 0 they face it, with type 1 they turn
        // their back to it, so both ways of carrying hold the person right over the chest.
        player->object().setPose({chest.x - 0.8f, 0, chest.z}, lookYaw(out, {}));
        player->dakkoType = type;
        carry(*player, *other);
        pass(0.5f);
        letGo(*player);
        const vec3 there = other->object().position();
        // The person has to give way to the body and still end up within reach of the player,
        // between 0.6 and 1 m away.
        CHECK(away(there) > 0.45f);
        CHECK(flatDistance(there, player->object().position()) > 0.6f);
        CHECK(flatDistance(there, player->object().position()) < 1);
    }
}

TEST_CASE_FIXTURE(Floor, "the player puts a carried person down to take a tray, a table or a shield") {
    for (const char* thing : {"fastFood/tray2", "kagu/kagu1", "shield"}) {
        CAPTURE(thing);
        const ObjectRef found = create(thing);
        carry(*player, *body);
        // Furniture is taken up by a function of its own, and both ways must make the player put
        // the person down first.
        if (isFurniture(found))
            carryFurniture(*player, found);
        else
            player->takeInHand(found);
        CHECK(player->isDakko == -1);
        CHECK(body->isDakkoed == -1);
        CHECK(!hasFreeArms(*player));
        // Empties the arms, so that the next thing can be tried with a person in them again.
        player->itemDelete();
        CHECK(hasFreeArms(*player));
    }
}

TEST_CASE_FIXTURE(Floor, "a person who is teleported to an occupied spot arrives beside it") {
    const vec3 there(5, 0, 5);
    main->warp(player, there);
    CHECK(flatDistance(player->object().position(), there) < 0.01f);
    main->warp(body, there);
    // Reads both positions anew at each call, so it can be used after every teleport.
    const auto apart = [&] { return flatDistance(player->object().position(), body->object().position()); };
    CHECK((apart() > 0.55f && apart() < 1));
    carry(*player, *body);
    main->warp(player, {-5, 0, 5});  // a person in the player's arms comes along
    // A person left behind at the old spot would be 10 m away.
    CHECK((apart() > 0.55f && apart() < 1));
}
