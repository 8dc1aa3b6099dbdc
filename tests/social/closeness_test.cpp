// How close two people may come, by place, clothes, age and size.
#include "social/closeness.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "costume/outfits.h"
#include "engine/physics/physics.h"
#include "npc/room.h"
#include "player/doorsteps.h"
#include "world/scenery/building.h"
#include "world/seats.h"

namespace {
// Both tests use this zone, the one where the rules about changing rooms apply.
void comeToChangingRoom() { makeZone("DressingArea", "girls"); }
}  // namespace

TEST_CASE("when two people may hold hands, kiss or carry each other") {
    struct Pair : Room {
        // The two stand one unit apart, near enough for every deed. The third person is 8 units
        // away and takes no part until a row brings them in.
        Character &one = *add(0, {}), &other = *add(1, boy, {1, 0, 0}), &third = *add(2, {}, {8, 0, 0});
        ObjectRef bed(float away) { return create("furniture/bed", {away, 0.45f, 0}); }
        void comeHome() { create("places/neighbour", {0, 0, 3}); }
        /// Everything that the two may do, and the reasons why they may not kiss or carry each other.
        std::string offered() {
            constexpr std::pair<const char*, Closeness> deeds[] = {
                {"court ", Closeness::court},      {"hands ", Closeness::holdHands},
                {"confess ", Closeness::confess},  {"kiss ", Closeness::kiss},
                {"carry ", Closeness::carry},      {"piggyback ", Closeness::piggyback},
                {"ride ", Closeness::shareSaddle},
            };
            std::string all;
            // The frames come after the arrangement and before the questions, so that new places,
            // beds and clothes have taken effect.
            frames(2);
            for (const auto& [name, deed] : deeds)
                if (may(deed, one, other)) all += name;
            // The order is turned round here: the question is whether the other may follow the
            // first.
            if (mayFollow(other, one)) all += "company ";
            // whyNot gives an empty text if the deed is allowed, but also for some that are
            // refused. A pupil and a teacher in the street get "company " alone, with neither a
            // kiss nor a reason.
            for (Closeness deed : {Closeness::kiss, Closeness::carry})
                if (const std::string reason = whyNot(deed, one, other); !reason.empty()) all += reason + ". ";
            return all;
        }
    };
    // The text lists the deeds in the order of the table above, then company, then the reasons. A
    // bed 3 units away already forbids holding hands, and one 6 units away changes nothing. The
    // heights are factors on 158 cm for her and 170 cm for him: 0.9 gives 142 and 153, his 1.15
    // gives 196 and her 0.95 gives 150. So 196 beside 158 may still kiss, and 196 beside 150 may
    // not.
    const struct {
        std::string where, offers;
        void (*arrange)(Pair& pair);
    } rows[] = {
        {"in the street", "court hands confess kiss carry piggyback ride company ", [](Pair&) {}},
        {"some steps from a bed",
         "court confess company Kiss or hug: not at home or by a bed. Carry: not at home or by a bed. ",
         [](Pair& now) { now.bed(-3); }},
        {"farther away", "court hands confess kiss carry piggyback ride company ", [](Pair& now) { now.bed(-6); }},
        {"where somebody sleeps",
         "court confess Kiss or hug: not at home or by a bed. Carry: not at home or by a bed. ",
         [](Pair& now) {
             // The third person takes the seat, then lies down, and gets the sleeping pose last.
             // Compared with the empty bed at the same distance, the sleeper also rules out
             // company.
             const ObjectRef bed = now.bed(-3);
             now.third.seat = takeSeat(now.third, bed);
             lieDownOn(now.third, *bed);
             takePose(now.third, Pose::sleep);
         }},
        {"she in a swimsuit",
         "court hands confess company Kiss or hug: only in day clothes. Carry: only in day clothes. ",
         [](Pair& now) { makeZone("beach"), now.one.wornNo = girls::bathingSuit; }},
        {"he in a robe", "court hands confess company Kiss or hug: only in day clothes. Carry: only in day clothes. ",
         [](Pair& now) { makeZone("beach"), now.other.wornNo = boys::robe; }},
        {"she in a changing room",
         "Kiss or hug: not in restrooms, changing rooms or baths. Carry: not in restrooms, changing rooms or baths. ",
         [](Pair&) { comeToChangingRoom(); }},
        {"she in the staff's suit", "carry piggyback ride company Kiss or hug: not with these looks. ",
         [](Pair& now) { now.one.wornNo = girls::suit; }},
        {"she as an officer", "carry piggyback ride company Kiss or hug: not with these looks. ",
         [](Pair& now) { now.one.model = build::officer; }},
        {"at home",
         "court hands confess company Kiss or hug: not at home or by a bed. Carry: not at home or by a bed. ",
         [](Pair& now) { now.comeHome(); }},
        {"she at home as an officer", "company Kiss or hug: not with these looks. Carry: not at home or by a bed. ",
         [](Pair& now) { now.one.model = build::officer, now.comeHome(); }},
        {"a pupil and a teacher", "company ", [](Pair& now) { now.other.type = classTeacher; }},
        {"a pupil and a teacher at home", "", [](Pair& now) { now.other.type = classTeacher, now.comeHome(); }},
        {"two girls in a changing room",
         "company Kiss or hug: not in restrooms, changing rooms or baths. Carry: not in restrooms, changing rooms or "
         "baths. ",
         [](Pair& now) { now.other.sex = 0, comeToChangingRoom(); }},
        {"a girl in a changing room, and a woman", "",
         [](Pair& now) { now.other.sex = 0, now.other.type = classTeacher, comeToChangingRoom(); }},
        {"she carries somebody", "carry piggyback ride company Kiss or hug: not with somebody in your arms. ",
         [](Pair& now) { carry(now.one, now.third); }},
        {"he is a giant", "ride company Kiss or hug: not with giants or tiny people. Carry: too tall for you. ",
         [](Pair& now) { now.other.titan = 3; }},
        {"she is tiny", "ride company Kiss or hug: not with giants or tiny people. Carry: too tall for you. ",
         [](Pair& now) { now.one.titan = 0.3f; }},
        {"he is 153 cm tall", "court hands confess kiss carry piggyback ride company ",
         [](Pair& now) { now.other.height = 0.9f; }},
        {"she is 142 cm tall", "carry piggyback ride company Kiss or hug: not with these looks. ",
         [](Pair& now) { now.one.height = 0.9f; }},
        {"he is 196 cm tall", "court hands confess kiss ride company Carry: too tall for you. ",
         [](Pair& now) { now.other.height = 1.15f; }},
        {"he is 196 cm tall, and she 150",
         "court hands confess ride company Kiss or hug: too different in height. Carry: too tall for you. ",
         [](Pair& now) { now.other.height = 1.15f, now.one.height = 0.95f; }},
    };
    for (const auto& row : rows) {
        CAPTURE(row.where);
        // Each row gets a new pair, so that zones, clothes and sizes of one row don't reach the
        // next.
        Pair pair;
        pair.frames(2);  // until all are dressed
        // Comes after the dressing, so that the clothes set by a row aren't replaced by it.
        row.arrange(pair);
        // The whole text must match, so a deed that is offered too much fails just like one that
        // is missing.
        CHECK(pair.offered() == row.offers);
    }
}

TEST_CASE("carrying ends at the door of a home or changing room") {
    // Both functions take the pair in the same order, so one loop can test them, and the check
    // below asks about the same person each time.
    const struct {
        std::string how;
        void (*bind)(Character& one, Character& other);
    } ways[] = {{"in the arms", carry}, {"on the other's back", rideOn}};
    // The street is the counterexample: there letGoAtDoor must leave the two together, which shows
    // that the place ends the carrying and not the call itself.
    const struct {
        std::string where;
        void (*come)(Character& one);
        bool staysBound;
    } places[] = {{"in the street", [](Character&) {}, true},
                  {"changing room", [](Character&) { comeToChangingRoom(); }, false},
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
            // The place appears after the two are joined, as if they had walked up to it. Made
            // earlier, it could keep them from joining at all, and the test would show nothing.
            place.come(one);
            // Lets the new place take effect before letGoAtDoor looks for it.
            room.frames(2);
            letGoAtDoor(one);
            CHECK(carriesSomebody(one) == place.staysBound);
            // The person still stands outside, even in the row with the home: at 1.4 units it is
            // near but doesn't include them, unlike the one at 3 units in the test above. So the
            // carrying ends before anybody is carried in.
            CHECK_FALSE(isHomeAt(one.object().position()));
        }
}
