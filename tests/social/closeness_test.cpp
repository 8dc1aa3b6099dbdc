// How near two people may come: by where they are, what they wear, how old and how large they are.
#include "character/poses.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "costume/outfits.h"
#include "engine/physics/physics.h"
#include "npc/room.h"
#include "player/doorsteps.h"
#include "social/affection.h"
#include "social/courtesies.h"
#include "social/courtship.h"
#include "world/seats.h"

TEST_CASE("what two people are offered in private places, and between ages and sizes") {
    struct Pair : Room {
        Character &one = *add(0, {}), &other = *add(1, boy, {1, 0, 0}), &third = *add(2, {}, {8, 0, 0});
        ObjectRef bed(float away) { return create("furniture/bed", {away, 0.45f, 0}); }
        /// Where one may wear anything.
        void comeToBeach() {
            const ObjectRef beach = createObject("beach");
            beach->setLayer(Layer::zone);
            const Ref<Collider> room = beach->add<Collider>();
            room->setShape(Collider::Shape::box, {9, 4, 9});
            room->setTrigger(true);
        }
        std::string offered() {
            frames(2);
            std::string all;
            auto add = [&](const char* what, bool may) { all += may ? std::string(what) + " " : ""; };
            add("hands", mayHoldHands(one, other));
            add("confession", mayConfess(one, other));
            add("kiss", mayEmbrace(one, other));
            add("contact", givesContacts(other));
            add("company", mayFollow(other, one));
            add("piggyback", mayRideOn(one, other));
            return all;
        }
    };
    const struct {
        std::string where, offers;
        void (*arrange)(Pair& pair);
    } rows[] = {
        {"in the street", "hands confession kiss contact company piggyback ", [](Pair&) {}},
        {"some steps from a bed", "confession contact company ", [](Pair& now) { now.bed(-3); }},
        {"farther away", "hands confession kiss contact company piggyback ", [](Pair& now) { now.bed(-6); }},
        {"where somebody sleeps", "confession contact ",
         [](Pair& now) {
             const ObjectRef bed = now.bed(-3);
             now.third.seat = takeSeat(now.third, bed);
             lieDownOn(now.third, *bed);
             takePose(now.third, Pose::sleep);
         }},
        {"she in pajamas", "hands confession contact company ",
         [](Pair& now) { now.comeToBeach(), now.one.wornNo = girls::pajamas; }},
        {"she in a swimsuit", "hands confession contact company ",
         [](Pair& now) { now.comeToBeach(), now.one.wornNo = girls::bathingSuit; }},
        {"he in a robe", "hands confession contact company ",
         [](Pair& now) { now.comeToBeach(), now.other.wornNo = boys::robe; }},
        {"she in a changing room", "contact ", [](Pair& now) { now.one.inDressingArea = true; }},
        {"she in the staff's suit", "contact company ", [](Pair& now) { now.one.wornNo = girls::suit; }},
        {"she as an officer", "contact company ", [](Pair& now) { now.one.model = build::officer; }},
        {"at home", "hands confession contact company ", [](Pair&) { create("places/neighbour", {0, 0, 3}); }},
        {"she at home as an officer", "contact ",
         [](Pair& now) { now.one.model = build::officer, create("places/neighbour", {0, 0, 3}); }},
        {"a pupil and a teacher", "contact company ", [](Pair& now) { now.other.type = classTeacher; }},
        {"a pupil and a teacher at home", "contact ",
         [](Pair& now) {
             now.other.type = classTeacher;
             create("places/neighbour", {0, 0, 3});
         }},
        {"a pupil and a stranger", "company ", [](Pair& now) { now.other.type = crowd; }},
        {"two girls in a changing room", "contact company ",
         [](Pair& now) { now.other.sex = 0, now.one.inDressingArea = now.other.inDressingArea = true; }},
        {"a girl in a changing room, and a woman", "contact ",
         [](Pair& now) { now.other.sex = 0, now.other.type = classTeacher, now.one.inDressingArea = true; }},
        {"he is a giant", "contact company ", [](Pair& now) { now.other.titan = 3; }},
        {"she is 142 cm tall", "contact company piggyback ", [](Pair& now) { now.one.height = 0.9f; }},
        {"he is 196 cm tall", "hands confession kiss contact company ", [](Pair& now) { now.other.height = 1.15f; }},
        {"he is 196 cm tall, and she 150", "contact company ",
         [](Pair& now) { now.other.height = 1.15f, now.one.height = 0.95f; }},
        {"she is tiny", "contact company ", [](Pair& now) { now.one.titan = 0.3f; }},
    };
    for (const auto& row : rows) {
        CAPTURE(row.where);
        Pair pair;
        pair.frames(2);  // until all are dressed
        row.arrange(pair);
        CHECK(pair.offered() == row.offers);
    }
}

TEST_CASE("whoever is carried, borne or dragged along is let go before the doors of private places") {
    const struct {
        std::string how;
        void (*bind)(Character& one, Character& other);
    } ways[] = {{"in the arms", carry}, {"on the other's back", rideOn}, {"in tow", drag}};
    const struct {
        std::string where;
        void (*come)(Character& one);
        bool staysBound;
    } places[] = {{"in the street", [](Character&) {}, true},
                  {"changing room", [](Character& one) { one.inDressingArea = true; }, false},
                  {"home", [](Character&) { create("places/neighbour", {0, 0, 1.4f}); }, false}};
    for (const auto& way : ways)
        for (const auto& place : places) {
            CAPTURE(way.how);
            CAPTURE(place.where);
            Room room;
            Character &one = *room.add(0, {}), &other = *room.add(1, boy, {0, 0, 1});
            room.frames(2);
            one.object().setRotation(yaw(180));
            way.bind(one, other);
            place.come(one);
            room.frames(2);
            letGoAtDoor(one);
            CHECK(carriesSomebody(one) == place.staysBound);
            if (way.bind != drag) CHECK_FALSE(isAtHome(one));
        }
}
