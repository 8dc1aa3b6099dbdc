
/*
 * Acts out situations in which bodies touch, such as dragging, carrying, biting, embracing or
 * lying down, so that they can be watched or filmed. Each deed is a function that gets a Stage
 * with the player, another person and a third one, moves them into place, starts something and
 * lets time pass. The table `deeds` gives them names, and watchDeeds runs those that match `only`
 * for each cast, with Stage::begin before and Stage::end after. Many deeds depend on order: a
 * person must be felled and have come to rest before their bone positions are read.
 */
#include "bodies_deeds.h"
#include "deeds_stage.h"
#include "items/medicines.h"
#include "social/affection.h"
#include "social/conversations.h"
#include "ui/buttons.h"

namespace {
// Shared by the dragging deeds. Walks in all four directions, so that the dragged body is pulled
// straight as well as round corners, and gives it time to settle after the release.
void dragAbout(Stage& s) {
    drag(s.player(), s.other());
    s.pass(1.5f);
    s.walk(north, 2);
    s.walk(south, 2);
    s.walk(west, 1, 0.6f);
    s.walk(east, 1.5f);
    s.walk(north, 0.3f);
    s.pass(2);
    letGo(s.player());
    s.pass(2);
}
void dragDead(Stage& s) {
    fell(s.other());
    s.pass(2.5f);
    // The player crouches here before the drag begins, which the other dragging deeds don't ask
    // for.
    s.player().isCrouch = true;
    s.player().pose("Crouch", true);
    dragAbout(s);
}
void dragAsleep(Stage& s) {
    fallAsleep(s.other());
    s.pass(2.5f);
    dragAbout(s);
}

/// With a person of a third of the usual height.
void dragTiny(Stage& s) {
    // Drags the small person twice, first alive and then dead.
    s.main().setTitan(s.other().no, 0.3f);
    dragAbout(s);
    fell(s.other());
    s.pass(2);
    dragAbout(s);
    // Restores the usual height, as the person would otherwise stay small.
    s.main().setTitan(s.other().no, 1);
}

// The type goes to dakkoType and picks the way of carrying: 0 in the arms, 1 on the back, 2 over
// the shoulder. As a template argument it lets the table hold plain functions.
template <int type>
void carryAbout(Stage& s) {
    s.player().dakkoType = type;
    if (type == 2) s.player().stow(create("JasonMask"));
    s.pass(0.1f);
    carry(s.player(), s.other());
    s.pass(1);
    s.walk(north, 1.5f);
    s.pass(1);
    s.showAround("holds");
    letGo(s.player());
    s.pass(2);
    if (type == 2) destroy(std::exchange(s.player().holdItem2, nullptr));  // or people would flee from the mask
}
void rideOnBack(Stage& s) {
    rideOn(s.player(), s.other());
    s.pass(1);
    s.walk(north, 1.5f);
    letGo(s.player());
    s.pass(2);
}

/// Throws a body at a standing person, then at a lying one.
void throwOnto(Stage& s) {
    // In the second round the thrown body is already dead and isn't felled again, while the target
    // is felled before the throw.
    for (bool lies : {false, true}) {
        s.put(s.player(), field, north);
        if (!s.other().isDead) fell(s.other());
        s.put(s.third(), s.player().object().position() + vec3(0, 0, 2.6f), south);
        if (lies) fell(s.third());
        s.pass(2);
        drag(s.player(), s.other());
        s.pass(1);
        // Turns the player back to the target, which was put 2.6 ahead on the same line.
        s.player().object().setRotation(yaw(north));
        s.press("left shoulder");
        s.pass(5);
    }
}
// The player stands 3 to the side, out of the way. The other person is pushed backwards to the
// third, who stands 0.7 behind and is then pushed the opposite way.
void fallOnto(Stage& s) {
    s.put(s.player(), field + vec3(3, 0, 0), north);
    s.put(s.third(), s.other().object().position() - vec3(0, 0, 0.7f), north);
    s.other().kill({0, 0, -1}, 6);
    s.pass(4);
    s.third().kill({0, 0, 1}, 6);  // falls onto the body
    s.pass(5);
}

void bite(Character& who, Character& whom, Stage& s) {
    who.makeZombie(who.no);
    // Ends what the person was doing, so that no earlier routine competes with the attack.
    who.stopAll();
    s.pass(0.5f);
    who.start(who.ZombieAttack(whom.no));
    s.pass(12);
}
void biteOther(Stage& s) { bite(s.player(), s.other(), s); }
void beBitten(Stage& s) { bite(s.other(), s.player(), s); }
// Moves the player 8 back, so that the bite concerns just the two others, who stand 0.8 apart.
void biteEachOther(Stage& s) {
    s.put(s.third(), s.other().object().position() + vec3(0.8f, 0, 0), 270);
    s.put(s.player(), field + vec3(0, 0, -8), north);
    bite(s.third(), s.other(), s);
}

// Takes the first person of this type and does nothing if there is none. The player is moved away,
// and the helper starts about 5 to the side of the victim.
template <int type>
void tend(Stage& s) {
    Ref<Character> who;
    for (Character& one : everybody())
        if (one.type == type && !who) who = one;
    if (!who) return;
    s.put(s.player(), field + vec3(0, 0, -8), north);
    s.put(*who, field + vec3(5, 0, 1), 270);
    fell(s.other());
    s.pass(3);
    who->deadNo = s.other().no;
    send(*who, st::gotoAccident);
    // Set both before and after send(), so that the number is there when the state begins and also
    // holds afterwards.
    who->deadNo = s.other().no;
    s.pass(32);
}

// Medicine 1 is tried on a dead person and 2 on a living one. The bottle is needed only to fill
// the syringe, so it is destroyed before the injection.
template <int medicine>
void injectInto(Stage& s) {
    Character& player = s.player();
    if (medicine == 1) fell(s.other());
    s.pass(2);
    player.takeInHand(create("syringe"));
    s.pass(0.2f);
    const ObjectRef bottle = create("medicine");
    // Either the bottle or its Medicine may be missing, and the player may have no syringe; then
    // nothing is filled.
    if (Ref<Medicine> inside = bottle ? bottle->get<Medicine>() : nullptr; inside && player.syr) {
        inside->no = medicine;
        player.syr->fill(*inside);
    }
    destroy(bottle);
    s.pass(0.3f);
    s.press("x");
    s.pass(9);
}

// Sends the first officer found after the person in murderNo and returns, so that the others stay
// out of it. That number is written again after send(), as in tend().
void arrest(Stage& s) {
    for (Character& officer : everybody()) {
        if (officer.type != sakura) continue;
        s.put(officer, field + vec3(0, 0, 6), south);
        officer.murderNo = s.other().no;
        officer.captureReason = reason::violence;
        send(officer, st::gotoCapture, s.other());
        officer.murderNo = s.other().no;
        s.pass(14);
        return;
    }
}
void beArrested(Stage& s) {
    for (Character& officer : everybody()) {
        if (officer.type != sakura) continue;
        s.put(officer, field + vec3(0, 0, -6), north);
        officer.murderNo = s.player().no;
        officer.captureReason = reason::violence;
        send(officer, st::gotoCapture, s.player());
        officer.murderNo = s.player().no;
        s.pass(14);
        return;
    }
}

void embrace(Stage& s) {
    fallInLove(s);
    s.player().start(hug(s.player(), s.other()));
    s.pass(7);
}
void kissEachOther(Stage& s) {
    fallInLove(s);
    s.player().start(kiss(s.player(), s.other()));
    s.pass(7);
}
/// Walks hand in hand.
void strollTogether(Stage& s) {
    fallInLove(s);
    send(s.other(), st::FollowMe, s.player());
    s.pass(3);
    // Four legs of equal length form a square, so the pair turns three corners and ends near its
    // start.
    for (float way : {north, east, south, west}) s.walk(way, 2, 0.6f), s.pass(2);
}
void danceTogether(Stage& s) {
    send(s.other(), st::FollowMe, s.player());
    s.pass(3);
    Main::dance(s.player().no);
    Main::dance(s.other().no);
    s.pass(15);
}

/// Checks each posture next to a lying person: nobody should come to rest on them.
void everyPosture(Stage& s) {
    // Read once, before the player comes near, so all three places refer to the body as it lay at
    // first. It must already lie, because the direction from hips to head is used below.
    const vec3 lies = s.other().playerHipmaster->position(), head = s.other().playerHead->position();
    for (vec3 at : {lies, (lies + head) / 2.f, head}) {
        takePose(s.player(), Pose::stand);
        // At right angles to the body on the ground: with the hips at (0, 0) and the head at (0,
        // 1) in x and z this gives (1, 0). The player starts 1.5 before the body and walks across
        // it.
        const vec3 across = normalized({head.z - lies.z, 0, lies.x - head.x});
        s.put(s.player(), vec3(at.x, 0, at.z) - across * 1.5f, yawOf(across));
        s.walk(yawOf(across), 1, 0.5f);
        // Steps through the postures with the button, pausing after each press so that the new one
        // can be seen.
        for (int i = 0; i < 6; i++) s.press("b"), s.pass(0.8f);
    }
    // Then sneaks straight to the lying person and stops there.
    s.player().object().setPosition(field + vec3(0, 0, -1.5f));
    takePose(s.player(), Pose::stand);
    s.player().isCrouch = true;
    s.player().pose("Crouch", true);
    s.walk(yawOf(vec3(head.x, 0, head.z) - s.player().object().position()), 3, 0.7f);
    s.pass(1);
}
void posturesOnDead(Stage& s) {
    fell(s.other());
    s.pass(3);
    everyPosture(s);
}
void posturesOnSleeper(Stage& s) {
    fallAsleep(s.other());
    s.pass(3);
    everyPosture(s);
}
/// Walks across the body and halfway back.
void walkOver(Stage& s) {
    fell(s.other());
    s.pass(3);
    for (Bone bone : {Bone::head, Bone::hips}) {
        // Read anew for each bone, as the walks over the head may have moved the body. Both walks
        // over one bone use the same spot.
        const vec3 at = s.other().anim->bone(bone)->position();
        for (float turn : {0.f, 90.f}) {
            const vec3 from = vec3(at.x, 0, at.z) - yaw(turn) * vec3(0, 0, 1.5f);
            s.player().object().setPosition(from);
            s.walk(turn, 1, 0.7f);
            s.pass(1);
        }
    }
}

/// Checks each posture at arm's length from a lying person.
void lieBeside(Stage& s) {
    fell(s.other());
    s.pass(3);
    const vec3 head = s.other().playerHead->position(), hips = s.other().playerHipmaster->position();
    const float along = yawOf(head - hips);
    // Four sides with three turns each make 12 places, and six presses at each go through the
    // postures.
    for (float side : {0.f, 90.f, 180.f, 270.f})
        for (float turn : {0.f, 90.f, 180.f}) {
            // The side at 180 degrees is measured from the hips, the other three from the head. So
            // 0 lies beyond the head and 180 towards the feet, both on the body's own line.
            const vec3 from = side == 180 ? hips : head, out = yaw(along + side) * vec3(0, 0, 1);
            takePose(s.player(), Pose::stand);
            s.player().object().setPose(vec3(from.x, 0, from.z) + out * 0.95f, yaw(along + side + turn));
            s.pass(0.3f);
            for (int i = 0; i < 6; i++) s.press("b"), s.pass(0.5f);
        }
}
// Takes the target by value, because the routine goes on after the caller's temporary is gone. The
// person is held by reference and must outlive it.
Routine<> walkTo(Character& who, vec3 to) { co_await who.walkNear(to); }
// Six crossings, from 3 on one side to 3 on the other, at three places along z. The person lying
// there should therefore lie along z, or the offsets miss the head and legs.
void walkAcross(Stage& s, Character& who, vec3 lies) {
    for (float along : {-0.6f, 0.f, 0.5f})
        for (float side : {-1.f, 1.f}) {
            s.put(who, lies + vec3(3 * side, 0, along), side > 0 ? west : east);
            // The former walk may still be going on when the next one starts.
            who.stopAll();
            who.start(walkTo(who, lies + vec3(-3 * side, 0, along)));
            s.pass(5);
        }
}
/// Lets others walk past the player, who lies on the ground.
void walkPastLying(Stage& s) {
    for (Pose pose : {Pose::lie, Pose::sleep}) {
        s.put(s.player(), field, north);
        takePose(s.player(), pose);
        walkAcross(s, s.other(), field);
    }
}
void walkPastDead(Stage& s) {
    fell(s.third());
    s.pass(3);
    const vec3 lies = s.third().playerTorso->position();
    // Drops the height, since the walkers are placed on the ground and not at the level of the
    // chest.
    walkAcross(s, s.other(), {lies.x, 0, lies.z});
}
/// Lets the player fall towards a standing person, then towards a lying one.
void dieBeside(Stage& s) {
    s.player().kill({0, 0, 1}, 4);
    s.pass(4);
    // Placed just 1 beyond where the player came to rest, and pushed back towards them.
    s.third().object().setPosition(s.player().object().position() + vec3(0, 0, 1));
    s.third().kill({0, 0, -1}, 4);
    s.pass(4);
}
/// Puts down a carried person where somebody lies.
void putDownOnto(Stage& s) {
    fell(s.third());
    s.third().object().setPosition(field + vec3(0, 0, 2));
    s.pass(3);
    for (int type : {0, 1}) {
        s.put(s.player(), field, north);
        s.player().dakkoType = type;
        carry(s.player(), s.other());
        s.pass(1);
        // Read again in each round, because the person put down before may have shifted the body.
        // The player stops 0.8 short of the chest, so that the burden comes down on it.
        const vec3 chest = s.third().playerTorso->position();
        s.player().object().setPosition({chest.x, 0, chest.z - 0.8f});
        s.pass(0.5f);
        letGo(s.player());
        s.pass(3);
    }
}
/// Six zombies around a standing and a lying person.
void zombieCrowd(Stage& s) {
    fell(s.third());
    s.third().object().setPosition(field + vec3(0.8f, 0, 1));
    int count = 0;
    for (Character& who : everybody()) {
        // The count goes up last in the condition, so just those who pass the other tests use up a
        // place. The first six stand on a circle of radius 3, 60 degrees apart, and face inwards:
        // number 1 stands at 60 and looks to 240.
        if (who.type != student || who.no <= 10 || &who == &s.other() || &who == &s.third() || ++count > 6) continue;
        s.put(who, field + yaw(float(count) * 60) * vec3(0, 0, 3), float(count) * 60 + 180);
        who.makeZombie(who.no);
    }
    s.pass(25);
}
void bury(Stage& s) {
    fell(s.other());
    s.pass(3);
    s.player().takeInHand(create("Shovel"));
    const vec3 at = s.other().playerHipmaster->position();
    // The player faces the hips from 1.2 away. The digging is then triggered on the animator
    // directly, without a button press.
    s.put(s.player(), {at.x, 0, at.z - 1.2f}, north);
    s.player().anim->trigger("Dig");
    s.pass(2);
}

void talk(Stage& s) {
    s.press("a");
    s.pass(4);
    s.main().onButtonClick(int(UiPanel::Talk), 8);
    s.pass(2);
}

/// Lets the player sneak up to two people who talk, from all sides.
void sneakToTalkers(Stage& s) {
    Character &one = s.other(), &another = s.third();
    for (float side : {north, east, south, west}) {
        const vec3 there = field + vec3(0, 0, 0.8f);
        s.put(one, there, east), s.put(another, there + vec3(0.7f, 0, 0), west);
        // Sets the two face to face just if the talk really starts. They are put back at the
        // beginning of each round, since the last approach may have disturbed them.
        if (startTalk(one, another)) stepBefore(one, another);
        // Starts 2 behind the meeting place as seen along `side`, so walking in that direction
        // leads straight to it.
        s.put(s.player(), there - yaw(side) * vec3(0, 0, 2), side);
        s.player().isCrouch = true;
        s.player().pose("Crouch", true);
        s.walk(side, 3, 0.7f);
        s.pass(2);
    }
}

// These names are what `only` is compared with, and the order is the order of play.
constexpr Act deeds[] = {
    {"drag-dead", dragDead},
    {"drag-asleep", dragAsleep},
    {"drag-tiny", dragTiny},
    {"carry-arms", carryAbout<0>},
    {"carry-back", carryAbout<1>},
    {"carry-shoulder", carryAbout<2>},
    {"ride-on-back", rideOnBack},
    {"throw", throwOnto},
    {"fall", fallOnto},
    {"bite", biteOther},
    {"bitten", beBitten},
    {"bite-others", biteEachOther},
    {"tend-nurse", tend<nurse>},
    {"tend-teacher", tend<classTeacher>},
    {"revive", injectInto<1>},
    {"inject-sleep", injectInto<2>},
    {"arrest", arrest},
    {"arrested", beArrested},
    {"hug", embrace},
    {"kiss", kissEachOther},
    {"stroll", strollTogether},
    {"dance", danceTogether},
    {"postures-dead", posturesOnDead},
    {"postures-asleep", posturesOnSleeper},
    {"walk-over", walkOver},
    {"lie-beside", lieBeside},
    {"pass-lying", walkPastLying},
    {"pass-dead", walkPastDead},
    {"die-beside", dieBeside},
    {"put-down-onto", putDownOnto},
    {"zombies", zombieCrowd},
    {"digging", bury},
    {"talk", talk},
    {"low-at-talk", sneakToTalkers},
};

/// True if the name begins like one of the parts of `only`, separated by commas.
bool isWanted(std::string_view name, std::string_view only) {
    // With "hug,ki" the loop tries "hug", then "ki". An empty `only` matches every name, and so
    // does an empty part, as after a trailing comma. The test for npos must come before the step,
    // because npos + 1 is 0 and the loop would never end.
    for (;; only.remove_prefix(only.find(',') + 1)) {
        if (name.starts_with(only.substr(0, only.find(',')))) return true;
        if (only.find(',') == only.npos) return false;
    }
}
}  // namespace

void watchDeeds(const std::string& folder, const std::string& only, std::span<const int> players, bool films) {
    Stage stage(*gameManager(), folder, films);
    // The first index is the player, the second the other person; 0 is a girl and 1 a boy. The
    // values in `players` must therefore be 0 or 1.
    constexpr const char* casts[2][2] = {{"girl-girl", "girl-boy"}, {"boy-girl", "boy-boy"}};
    const auto watch = [&](const Act& deed, int player, int other) {
        const char* cast = casts[player][other];
        // The cast belongs to the compared name, so "hug girl-boy" picks a single film, while
        // "hug" picks all casts.
        if (!isWanted(deed.name + std::string(" ") + cast, only)) return;
        stage.begin(deed.name, cast, player, other, field);
        deed.play(stage);
        stage.end();
    };
    // Plays all deeds for one kind of player before the next, first those of this table and then
    // those of deedsWithPlaces(), each with a girl and then a boy as the other person.
    for (int player : players)
        for (std::span<const Act> some : {std::span<const Act>(deeds), deedsWithPlaces()})
            for (const Act& deed : some)
                for (int other : {0, 1}) watch(deed, player, other);
}
