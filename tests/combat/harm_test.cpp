// How much a hit costs, and how people react to it.
#include <doctest/doctest.h>

#include "character/claims.h"
#include "character/steps.h"
#include "combat/afflictions.h"
#include "combat/blood.h"
#include "combat/blows.h"
#include "combat/bodies.h"
#include "combat/dying.h"
#include "combat/harm.h"
#include "combat/undead.h"
#include "engine/animation/animator.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/effects.h"
#include "engine/ui/widget.h"
#include "npc/doing.h"
#include "npc/room.h"
#include "world/incinerator.h"
#include "world/rides/riding.h"

namespace {
// The player is a boy in slot 2, and `other` is the one person that a test is about at the moment.
// Tests that try several cases call victim() for each, so that no case inherits wounds or
// suspicions from the one before.
struct Fight : Room {
    Ref<Character> player, other;
    Fight() {
        Main::BloodOk = true;  // the setting of an earlier game may differ
        layFloor();
        player = add(2, boy);
        player->main = main;
        frames(2);
        // timer3 shields a person for a while after a hit. At zero the next hit counts, which is
        // why tests clear it before they measure damage.
        player->timer3 = 0;
    }
    // Replaces the current victim by a new one, 1.5 m in front of the player and facing them. The
    // reference is good until the next call, which destroys this person.
    Character& victim(const Kind& kind, int slot = 5) {
        // The frame lets the old person go before a new one takes the slot.
        if (other) other->object().destroy(), frames(1);
        player->clearMurderNo(2);
        other = add(slot, kind, {0, 0, 1.5f}, 180);
        frames(2);
        other->main = main;
        other->hp = other->hpMax = 100;
        other->timer3 = 0;
        // A known state to start from: a reaction shows as a change, and no reaction as
        // st::library.
        other->state = st::library;
        return *other;
    }
};
constexpr People::Kind of(int type, int sex = 0) { return {.type = type, .sex = sex}; }
}  // namespace

TEST_CASE_FIXTURE(Fight, "damage depends on the body part, the kind of hit and the size of both people") {
    struct {
        const char* what;
        const HarmKind& kind;
        const char* part;
        // With a damage of 10, a leg costs 13, the chest one and a half times and the head twice
        // as much. A shot by people costs a third of a blow, and a blast takes 10 even on the
        // head. A victim of twice the attacker's size loses half, 6.5 instead of 13.
        float titan, attackers, loses;
    } cases[] = {{"a blow on the head", harm::blow, "Head", 1, 1, 26},
                 {"on the chest", harm::blow, "Spine", 1, 1, 19.5f},
                 {"on a leg", harm::blow, "LeftLeg", 1, 1, 13},
                 {"a shot of people's", harm::shot, "LeftLeg", 1, 1, 13 / 3.f},
                 {"a blast", harm::blast, "Head", 1, 1, 10},
                 {"a giant feels less", harm::blow, "LeftLeg", 2, 1, 6.5f},
                 {"not from another one", harm::blow, "LeftLeg", 2, 2, 13}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character& who = victim(of(crowd));
        // The number is set directly instead of through setTitan, so the size counts in the damage
        // but the bodies stay as they are.
        who.titan = c.titan;
        player->titan = c.attackers;
        takeHarm(who, c.kind, {.by = 2, .part = c.part, .damage = 10});
        CHECK(100 - who.hp == doctest::Approx(c.loses).epsilon(0.01));
        takeHarm(who, c.kind, {.by = 2, .part = c.part, .damage = 10});
        // A person who was just hit is safe for a moment.
        CHECK(100 - who.hp == doctest::Approx(c.loses).epsilon(0.01));
        player->titan = 1;
    }
}

TEST_CASE_FIXTURE(Fight, "how different people react when they are hurt") {
    struct {
        const char* what;
        Kind kind;
        const HarmKind& harm;
        int then;
    } cases[] = {{"boys strike back", boy, harm::blow, st::gotoCapture},
                 {"girls run and tell", of(student), harm::blow, st::escape},
                 {"teachers give chase", of(classTeacher), harm::blow, st::gotoCapture},
                 {"passers-by dodge", of(crowd), harm::blow, st::escape2},
                 {"nobody chases who shoots from afar", boy, harm::farShot, st::escape2},
                 {"officers shoot back", of(sakura), harm::shot, st::gotoCapture},
                 {"staff runs from shots", of(classTeacher), harm::shot, st::escape},
                 {"a blast is nobody's fault", boy, harm::blast, st::library}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character& who = victim(c.kind);
        takeHarm(who, c.harm, {.by = 2, .damage = 10});
        CHECK(who.state == c.then);
        if (c.then == st::escape2) CHECK(who.targetNo == 2);
        // People name a culprit exactly when they chase one or run to tell. Those who merely dodge
        // remember whom to avoid in targetNo.
        CHECK((who.murderNo == 2) == (c.then == st::gotoCapture || c.then == st::escape));
    }
    Character& who = victim(of(crowd));
    takeHarm(who, harm::blow, {.by = -1, .damage = 10});
    CHECK(who.state == st::escape2);  // runs away even when there is no attacker
}

TEST_CASE_FIXTURE(Fight, "a puddle of blood spreads, and disappears when it is brushed away or dries") {
    // Searches the scene at each call, so it comes back empty as soon as the puddle is gone.
    const auto puddle = [] { return find("Blood"); };
    spillBlood({0, 1, 4});
    frames(30);
    REQUIRE(puddle());
    const float young = puddle()->localSize().x;
    frames(180);
    CHECK(puddle()->localSize().x > 2 * young);
    const ObjectRef brush = create("deckbrush", {0, 0.6f, 2});  // pushed over the floor with the bristles down
    // A kinematic body stays where it is set, so gravity doesn't pull the brush down between two
    // steps.
    brush->get<Body>()->setKinematic(true);
    // The stroke is 5 cm a frame and ends early when the puddle disappears, since a later step
    // would have nothing to brush.
    for (float z = 2; z < 4 && puddle(); z += 0.05f) {
        brush->setPose({0, 0.6f, z}, euler(35, 0, 0));
        frames(1);
    }
    CHECK(!puddle());

    spillBlood({0, 1, 4});
    frames(2);
    // Cuts the time to dry to about a second, which the 70 frames below exceed.
    puddle()->get<Blood>()->timer2 = 1;
    frames(70);
    CHECK(!puddle());
}

TEST_CASE_FIXTURE(Fight, "the money gained for killing a zombie depends on the weapon") {
    struct {
        const char* what;
        const HarmKind& harm;
        // The gain from a blow varies, so it is checked as a range; equal limits demand an exact
        // sum.
        int from, to;
    } cases[] = {{"a blow", harm::blow, 200, 400},
                 {"a shot", harm::shot, 900, 900},
                 {"from afar", harm::farShot, 0, 0},
                 {"a blast", harm::blast, 0, 0}};
    // The officer stands in slot 7, outside the slot that victim() refills, and so lives through
    // all the cases. That is why their money is set back to 0 each time.
    Ref<Character> officer = add(7, of(sakura), {0, 0, -3});
    frames(2);
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character& who = victim(of(zombie));
        who.zomFlag = true;
        who.money = 1000;
        officer->money = 0;
        takeHarm(who, c.harm, {.by = 7, .part = "Spine", .damage = 500});
        CHECK(who.isDead);
        CHECK(officer->money >= c.from);
        CHECK(officer->money <= c.to);
    }
}

TEST_CASE_FIXTURE(Fight, "only blows behead zombie girls and zombies on the ground") {
    struct {
        const char* what;
        const HarmKind& harm;
        int type;
        bool lies, isOff;
    } cases[] = {{"a blow on a zombie girl", harm::blow, zombieGirl, false, true},
                 {"a blow on a zombie that lies there", harm::blow, zombie, true, true},
                 {"a shot at a zombie", harm::farShot, zombie, false, true},
                 {"a shot at a zombie girl", harm::farShot, zombieGirl, false, false},
                 {"an officer's at a zombie girl", harm::shot, zombieGirl, false, false},
                 {"a shot at a zombie that lies there", harm::farShot, zombie, true, false}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character& who = victim(of(c.type));
        who.zomFlag = true;
        if (c.lies) who.kill({0, 0, 1}, 0);
        // One point of damage can't kill a person with 100, so a death here comes from the loss of
        // the head.
        takeHarm(who, c.harm, {.by = 2, .part = "Head", .damage = 1});
        CHECK(who.existHead != c.isOff);
        CHECK(who.isDead == (c.lies || c.isOff));
    }
}

TEST_CASE_FIXTURE(Fight, "a walking giant hurts a small person underfoot") {
    Character& who = victim(of(crowd));
    // `titan` is the size that the rules count with, and the scale of the object is what moves the
    // bones. Setting the number alone would leave the foot where it was.
    player->titan = 4;
    player->object().setLocalSize(vec3(4));
    frames(1);
    // The factor takes away the height of the foot and leaves the spot on the floor below it.
    who.object().setPosition(player->anim->bone(Bone::rightFoot)->position() * vec3(1, 0, 1));
    // The same foot on the same spot does nothing while the giant stands still.
    player->anim->set("speed", 0);
    trample(*player);
    CHECK(who.hp == 100);
    player->anim->set("speed", 1);
    trample(*player);
    CHECK(who.hp < 100);
}

TEST_CASE_FIXTURE(Fight, "a dead person who is healed stands up, and the witness forgets the death") {
    Character& who = victim(of(student));
    Ref<Character> witness = add(6, of(student), {3, 0, 3});
    frames(2);
    witness->main = main;
    // Written by hand as if the witness had seen it: 2 is the player's slot and 5 the victim's.
    witness->murderNo = 2, witness->deadNo = 5;
    witness->state = st::gotoCapture;
    witness->showTalkText("Stop!");
    takeHarm(who, harm::blow, {.by = 2, .along = {0, 0, 1}, .push = 13, .damage = 500});
    CHECK(who.isDead);
    CHECK(!who.isNoRagDoll);
    CHECK(player->nowMurder);
    frames(30);
    CHECK(player->nowMurder);  // the murder is visible for a second
    frames(40);
    CHECK(!player->nowMurder);
    // Waits four seconds at most and stops as soon as the body rests. The height of the hips then
    // shows that it didn't sink through the floor.
    for (int i = 0; i < 240 && !who.modelObject->get<Ragdoll>()->atRest(); i++) frames(1);
    CHECK(who.modelObject->get<Ragdoll>()->atRest());
    CHECK(who.playerHipmaster->position().y > 0);

    // Heal takes the slot of the person, not an amount. It makes the witness forget whom they
    // found dead, and clearMurderNo below makes them forget who did it.
    player->Heal(5);
    CHECK(!who.isDead);
    CHECK(who.isNoRagDoll);
    CHECK(who.hp == who.hpMax);
    CHECK(witness->deadNo == -1);
    player->clearMurderNo(2);
    CHECK(witness->murderNo == -1);
    CHECK(witness->fukidasi->text().empty());
}

TEST_CASE_FIXTURE(Fight, "healing brings back a beheaded zombie, but not a beheaded zombie girl") {
    const struct {
        int type;
        bool isBeheaded, getsUp;
    } cases[] = {{zombie, true, true}, {zombieGirl, false, true}, {zombieGirl, true, false}};
    for (auto& c : cases) {
        CAPTURE(c.type);
        CAPTURE(c.isBeheaded);
        Character& who = victim(of(c.type));
        takeHarm(who, harm::blow, {.by = 2, .part = c.isBeheaded ? "Head" : "Spine", .damage = 500});
        frames(5);
        REQUIRE(who.existHead != c.isBeheaded);
        player->Heal(5);
        frames(5);
        // Life, an upright body and the head come back together or not at all, so one expected
        // value serves for all three checks.
        CHECK(who.isDead != c.getsUp);
        CHECK(who.isNoRagDoll == c.getsUp);
        CHECK(who.existHead == c.getsUp);
    }
}

TEST_CASE_FIXTURE(Fight, "armed people are armed again when they come back to life") {
    for (int type : {int(sakura), int(badBoy)}) {
        Character& who = victim(of(type));
        takeHarm(who, harm::blow, {.by = 2, .damage = 500});
        frames(5);
        REQUIRE(!who.holdItem);
        player->Heal(5);
        frames(5);
        // Exactly one of the two must be true: the person holds a weapon again, either to swing or
        // to aim.
        CHECK(who.isSwingWeapon() != who.isAimWeapon());
    }
}

TEST_CASE_FIXTURE(Fight, "a person who dies drops the tool they worked with") {
    Character& who = victim(of(student));
    takeTool(who, "WaterCan");
    // Kept separately, because tempItem is emptied at the death while the can itself stays in the
    // world.
    const ObjectRef can = who.tempItem;
    REQUIRE(can->parent());
    who.kill({0, 0, 1}, 5);
    frames(2);
    CHECK(!who.tempItem);
    REQUIRE(can);
    CHECK(!can->parent());

    player->Heal(5);
    // This box was not given by takeTool. Such a thing vanishes with the death instead of dropping
    // to the ground.
    const ObjectRef box = who.tempItem = createObject("box");
    box->setParent(who.object());
    who.kill({0, 0, 1}, 5);
    frames(2);
    CHECK(!box);
}

TEST_CASE_FIXTURE(Fight, "only officers and the nurse take care of a dead officer") {
    const struct {
        int finder, body;
        bool sets;
    } cases[] = {{principal, student, true},
                 {principal, sakura, false},
                 {nurse, sakura, true},
                 {sakura, sakura, true},
                 {sakura, student, false}};
    for (auto& c : cases) {
        CAPTURE(c.finder);
        CAPTURE(c.body);
        victim(of(c.body)).kill({0, 0, 1}, 0);
        Ref<Character> finder = add(6, of(c.finder), {0, 0, -2});
        frames(2);
        finder->main = main;
        finder->state = st::freetime;
        // Assigns just the Deed part of the person; slot, type and state stay as they were set
        // above.
        static_cast<Deed&>(*finder) = {};  // forgets what it has noticed so far
        // A body that somebody already takes care of could be passed over, so this one is marked
        // as free.
        other->targetedTeacher = -1;
        // The finder has just been placed, so the distances to other people are brought up to date
        // before it looks around.
        finder->getAllDist();
        CHECK(noticeAlarms(*finder) == c.sets);
        finder->object().destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Fight, "a pursuer gives up the chase after being picked up and put down") {
    takeHarm(victim(of(classTeacher)), harm::blow, {.by = 2, .damage = 1});
    frames(60);
    REQUIRE(other->state == st::gotoCapture);
    carry(*player, *other);
    frames(60);
    letGo(*player);
    // Five seconds would be enough for a pursuer who still gave chase to catch a player who stands
    // still.
    frames(5 * 60);
    CHECK(other->state != st::gotoCapture);
    CHECK(!Main::isGameOver);
    Main::isGameOver = false;
}

TEST_CASE_FIXTURE(Fight, "a carried person has their bat on the back, and in the hand again afterwards") {
    Character& who = victim(of(student));
    who.takeInHand(create("Bat"));
    const ObjectRef bat = who.holdItem;
    carry(*player, who);
    // Comparing with the bat from before shows that the same one moved to the back, not that a new
    // one appeared.
    CHECK(who.holdItem2 == bat);
    letGo(*player);
    frames(2);
    CHECK(who.holdItem == bat);
    CHECK(!who.holdItem2);
}

TEST_CASE_FIXTURE(Fight, "a menu pauses a chase, and the player has a moment to run after closing it") {
    takeHarm(victim(of(classTeacher)), harm::blow, {.by = 2, .damage = 1});
    frames(60);
    REQUIRE(other->state == st::gotoCapture);
    main->pause = true;
    frames(5 * 60);
    main->pause = false;
    // One second after the menu closes the player must still be free. By the fifth second, having
    // stood still, they must be caught, which shows that the chase does go on.
    frames(60);
    CHECK(!Main::isGameOver);
    frames(4 * 60);
    CHECK(Main::isGameOver);
    Main::isGameOver = false;
}

TEST_CASE_FIXTURE(Fight, "deaths by fire and by explosion are told apart") {
    touchWithFire(victim(of(crowd)), -1, {0, 0, 1});
    // victim() has just pointed `other` at the new person, so this reads how that one died.
    CHECK(other->diedOf == DeathBy::fire);
    takeHarm(victim(of(crowd)), harm::blast, {.damage = 1000});
    CHECK(other->diedOf == DeathBy::blast);
}

namespace {
/// A small incinerator whose doors are on its east side.
Ref<incinerator> buildIncinerator(vec3 middle) {
    ObjectRef place = createObject("Incinerator");
    place->setPosition(middle);
    // The middle and the two doors are in place before the incinerator is added. The doors sit 0.8
    // m from the middle along x, which is the side that the tests below measure from.
    for (const auto& [name, at] :
         {std::pair("central", vec3(0)), {"doorL", vec3(0.8f, 0, 0.4f)}, {"doorR", vec3(0.8f, 0, -0.4f)}}) {
        ObjectRef part = createObject(name);
        part->setParent(place);
        part->setLocalPosition(at);
    }
    return place->add<incinerator>();
}
}  // namespace

TEST_CASE_FIXTURE(Fight, "a person who comes to life in the incinerator stands outside its doors") {
    Character& body = victim(of(student));
    // Built around the body, so that it lies in the middle.
    main->incinerator = buildIncinerator(body.object().position());
    body.kill({0, 0, 1}, 0);
    frames(2);
    main->incinerator->state = 2;
    main->incinerator->burnTimer = 30;
    bringToLife(body);
    frames(90);
    CHECK(!body.isDead);
    // The body lay at x = 0 and the doors are at 0.8, so beyond 1.5 the person is clearly outside
    // and on the side of the doors.
    CHECK(body.object().position().x > 1.5f);
}

TEST_CASE_FIXTURE(Fight, "a body between the incinerator's doors ends up inside when they close") {
    Character& body = victim(of(student));
    body.kill({0, 0, 1}, 0);
    frames(90);
    // This puts the body 1.2 m from the middle, just past the line of the doors, where it would
    // block them.
    const vec3 middle = body.object().position() - vec3(1.2f, 0, 0);
    main->incinerator = buildIncinerator(middle);
    // The switch and the state count differently: sw 2 leads to state 1, which is open, and sw 1
    // leads back to state 0, which is closed.
    main->incinerator->sw = 2;
    frames(200);
    REQUIRE(main->incinerator->state == 1);
    main->incinerator->sw = 1;
    frames(200);
    CHECK(main->incinerator->state == 0);
    CHECK(flatDistance(body.object().position(), middle) < 0.3f);
}

TEST_CASE_FIXTURE(Fight, "a player near the incinerator reads how long it burns, unless another message shows") {
    const Ref<Text> line = player->gameMessage = createObject("Message")->add<Text>();
    main->incinerator = buildIncinerator(player->object().position() - vec3(5, 0, 0));
    main->incinerator->state = 2;
    main->incinerator->burnTimer = 30;
    // Two frames pass before the text is read, so that the line has been refreshed after the
    // change.
    const auto told = [&] { return frames(2), line->text(); };
    CHECK(told().find("30") != std::string::npos);
    player->showMessage("news");
    CHECK(told() == "news");
    // An empty message gives the line back to the burning time.
    player->showMessage("");
    CHECK(told().find("30") != std::string::npos);
    // Moves the middle part alone, so the distance that counts is the one to `central`.
    main->incinerator->central->setPosition(player->object().position() + vec3(100, 0, 0));
    CHECK(told().empty());
}

TEST_CASE_FIXTURE(Fight, "a teacher buries a body they find, unless it is dragged away first") {
    for (bool isTaken : {false, true}) {
        CAPTURE(isTaken);
        Character& body = victim(of(student));
        body.kill({0, 0, 1}, 0);
        frames(90);
        Ref<Character> teacher = add(7, of(classTeacher), {0, 0, 3}, 180);
        frames(2);
        teacher->main = main;
        teacher->deadNo = body.no;
        teacher->start(teacher->stateGotoAccident());
        frames(60 * 14);
        // After 14 seconds the teacher is still busy with the body, which leaves the player a
        // moment to take it.
        CHECK(!body.isExit);
        if (isTaken) {
            player->playerRightHandSetJoint();
            drag(*player, body);
        }
        frames(60 * 12);
        CHECK(body.isExit == !isTaken);
        // The player may still be dragging this body, and the next victim() destroys it.
        setFree(body);
        teacher->object().destroy();
        // Destroying a person doesn't take their entry out of the list, so the slot is emptied by
        // hand.
        Main::chcc[7] = nullptr;
        frames(1);
    }
}

TEST_CASE_FIXTURE(Fight, "carrying a person ends for both of them, whatever the cause") {
    struct {
        const char* what;
        // A row holds a plain function, which works because these lambdas capture nothing; they
        // get both people as arguments.
        void (*end)(Character& carrier, Character& carried);
    } cases[] = {{"the carrier dies", [](Character& a, Character&) { a.kill({0, 0, 1}, 0); }},
                 {"the carried one dies", [](Character&, Character& b) { b.kill({0, 0, 1}, 0); }},
                 {"the carried one turns into a zombie", [](Character&, Character& b) { b.makeZombie(b.no); }},
                 {"it is taken by somebody else", [](Character&, Character& b) { setFree(b); }},
                 {"it is buried", [](Character&, Character& b) { bury(b); }}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character& who = victim(of(student));
        Ref<Character> teacher = add(7, of(classTeacher), {0, 0, 3});
        frames(2);
        teacher->main = main;
        teacher->hp = 100;
        carry(*teacher, who);
        frames(5);
        CHECK(who.freeze);
        // A carried person hangs below the carrier in the scene. After each ending that tie must
        // be gone, as well as the number that each of the two keeps of the other.
        CHECK(who.object().isBelow(teacher->object()));
        c.end(*teacher, who);
        CHECK(teacher->isDakko == -1);
        CHECK(who.isDakkoed == -1);
        CHECK(!who.object().parent());
        // The living must be able to move again. A dead person isn't checked for this.
        if (!who.isDead) CHECK(!who.freeze);
        teacher->object().destroy();
        Main::chcc[7] = nullptr;
        frames(1);
    }
    Character& body = victim(of(student));
    body.kill({0, 0, 1}, 0);
    player->playerRightHandSetJoint();
    drag(*player, body);
    CHECK(player->isDrag == 5);
    // Dragging ties the hand to the body through this joint. The tie has to last while the body is
    // dead and to be cut when the person comes back to life.
    Ref<Joint> hand = player->playerRightHand->get<Joint>();
    frames(90);
    CHECK(player->isDrag == 5);
    CHECK(bool(hand->partner));
    player->Heal(5);
    CHECK(player->isDrag == -1);
    CHECK(!hand->partner);
}

TEST_CASE_FIXTURE(Fight, "a vehicle hurts a person only if it touches them, and only once") {
    const ObjectRef car = createObject("some car");
    car->add<Collider>()->setShape(Collider::Shape::box, {1.6f, 1.4f, 3.6f}, {0, 0.7f, 0});
    Character& who = victim(of(crowd));
    player->Mobile = car;
    player->mobileNo = vehicle::car;
    player->speed = 1;
    // The car reaches to z = 1.8. At 2.6 the person stands 0.8 m in front of it, at 1.9 just 10
    // cm, which is less than the thickness of a body.
    who.object().setPosition({0, 0, 2.6f});
    runOver(*player);
    CHECK(who.hp == 100);
    who.object().setPosition({0, 0, 1.9f});
    runOver(*player);
    const float left = who.hp;
    CHECK(left < 100);
    CHECK(left > 0);
    // Takes away the shield that follows a hit, so it has to be the car that remembers whom it has
    // hit already.
    who.timer3 = 0;
    runOver(*player);
    CHECK(who.hp == left);
    player->Mobile = nullptr;
}

TEST_CASE_FIXTURE(Fight, "the helicopter flies over a house, not through it") {
    Character& pilot = victim(of(sakura));
    pilot.stopAll();
    pilot.object().setPosition({0, 0, -18});
    pilot.isMobile = true;
    pilot.mobileNo = vehicle::helicopter;
    pilot.goal = nullptr;
    pilot.goalNo = -1;
    pilot.goalPos = {0, 0, 18};
    pilot.isGoal = pilot.isGoal2 = false;
    pilot.speed = 3;
    for (int i = 0; i < 60 * 60 && !pilot.isGoal; i++) {
        frames(1);
        const vec3 at = pilot.object().position();
        // The way leads from z = -18 to 18, and within 4 m of the middle the helicopter has to be
        // higher than 12 m.
        if (std::abs(at.z) < 4) REQUIRE(at.y > 12);
    }
    CHECK(pilot.isGoal);

    // Above a person the helicopter keeps its height: its own cabin doesn't count as a roof.
    createObject("cabin", pilot.object())->add<Collider>()->size = vec3(2, 2, 6);
    player->object().setPosition({0, 0, 18});
    pilot.goal = player->object();
    pilot.goalNo = player->no;
    for (int second = 0; second < 20; second++) {
        // Arriving would end the flight, so the goal is opened again each second. A climb caused
        // by its own cabin could then add up over the 20 seconds.
        pilot.isGoal = false;
        frames(60);
    }
    CHECK(pilot.object().position().y < 8);
}

TEST_CASE_FIXTURE(Fight, "a dragged person is teleported along with the player, and let go on arrival") {
    for (bool dead : {true, false}) {
        CAPTURE(dead);
        Character& who = victim(of(crowd));
        if (dead) who.kill({0, 0, 1}, 0);
        frames(10);
        drag(*player, who);
        frames(10);
        // A dead body is noted in isDrag and a living person in isDrag2, so both must be empty on
        // arrival.
        REQUIRE((dead ? player->isDrag : player->isDrag2) == who.no);
        main->warp(player, {12, 0, 9});
        CHECK((player->isDrag == -1 && player->isDrag2 == -1));
        frames(60);
        CHECK(glm::distance(who.playerHipmaster->position(), vec3(12, 0, 9)) < 2);
        // This holds for the dead person too, as kill() leaves hp alone; a loss would come from
        // the journey.
        CHECK(who.hp == 100);
        // Brings the player back to the origin, because the next victim is placed 1.5 m from
        // there.
        main->warp(player, {0, 0, 0});
    }
}

TEST_CASE_FIXTURE(Fight, "a sleeping person who is teleported to the ground takes no fall damage") {
    Character& who = victim(of(crowd));
    // The person is teleported in the middle of a fall from 20 m, and neither that height nor the
    // speed may count at the new place.
    who.object().setPosition({0, 20, 0});
    fallAsleep(who);
    frames(2);
    main->warp(&who, {6, 0, 6});
    frames(120);
    CHECK(glm::distance(who.playerHipmaster->position(), vec3(6, 0, 6)) < 2);
    CHECK(who.hp == 100);
}

TEST_CASE_FIXTURE(Fight, "a person's kick that lands doesn't use up the player's own blow") {
    Character& who = victim(of(crowd));
    who.stopAll();
    who.isGoal = true;
    frames(60);
    player->object().setPosition(who.object().position() + who.object().forward() * 0.7f);
    player->hp = player->hpMax = 100;
    main->FirstAttack = true;  // the player's first blow hasn't landed yet
    kickAt(who);
    // The kicker has a firstAttack of their own, which is set when the kick starts and used up
    // when it lands. The player's is kept in Main and must stay untouched.
    CHECK(who.firstAttack);
    for (int i = 0; i < 120 && player->hp == 100; i++) frames(1);
    CHECK(player->hp < 100);
    CHECK(!who.firstAttack);
    CHECK(main->FirstAttack);
}

TEST_CASE_FIXTURE(Fight, "an attacker bends down to strike a lying person, then stands upright again") {
    Character& who = victim(of(crowd));
    Character& lying = *add(6, of(crowd), {0, 0, 0.5f}, 180);
    lying.main = main;
    who.stopAll();
    who.takeInHand(create("Bat"));
    frames(30);
    fallAsleep(lying);
    frames(120);
    // Places the attacker 0.8 m from the chest in the direction they already face, at floor
    // height.
    who.object().setPosition(flat(lying.playerTorso->position()) - who.object().forward() * 0.8f);
    frames(1);
    const auto high = [&] { return who.anim->bone(Bone::head)->position().y; };
    const float upright = high();
    float least = upright;
    lying.hp = lying.hpMax = 100;
    lying.timer3 = 0;
    swingAt(who, "HitterHitting");
    // Keeps the lowest height of the head during the whole swing. It must dip by more than 30 cm
    // and be back within 10 cm at the end.
    for (int i = 0; i < 240; i++) frames(1), least = std::min(least, high());
    CHECK(lying.hp < 100);
    CHECK(least < upright - 0.3f);
    CHECK(high() > upright - 0.1f);
}

TEST_CASE_FIXTURE(Fight, "a thrown item hurts the person it hits, but not a person who steps on it or picks it up") {
    Character& who = victim(of(crowd));
    who.stopAll();
    player->hp = player->hpMax = 100;
    who.takeInHand(create("foods/Cola"));
    // The hand is empty after the throw, so the thing is remembered here for the rest of the test.
    const ObjectRef thing = who.holdItem;
    who.start(who.ItemDrop(true));
    frames(180);
    CHECK(player->hp < 100);

    player->hp = 100;
    // Without this the shield left by the throw could hide damage from stepping on the item.
    player->timer3 = 0;
    // The player crosses the item in steps of 10 cm, from 1.5 m before it to 1.4 m beyond.
    for (int i = -15; i < 15; i++) {
        player->object().setPosition({thing->position().x, 0, thing->position().z + 0.1f * float(i)});
        frames(1);
    }
    CHECK(player->hp == 100);

    player->hp = 100;
    player->takeInHand(thing);
    for (int i = 0; i < 4; i++) {
        player->anim->trigger("Pickup");
        frames(40);
    }
    CHECK(player->hp == 100);
}

TEST_CASE_FIXTURE(Fight, "officers can't hurt a person who is already arrested") {
    Character& who = victim(of(student));
    add(7, of(sakura), {0, 0, -3});
    frames(2);
    // Starts each try with full health and no shield, so the order of the checks below doesn't
    // matter.
    const auto isHurt = [&](Character& one, int by) {
        one.hp = one.hpMax = 100;
        one.timer3 = 0;
        takeHarm(one, harm::shot, {.by = by, .damage = 5});
        return one.hp < 100;
    };
    // The same shot does hurt before the arrest, which gives the refusals below their meaning.
    CHECK(isHurt(*player, 7));
    Main::isGameOver = true;
    CHECK(!isHurt(*player, 7));
    CHECK(!isHurt(*player, soldierNo));  // the bullet was fired before the game over
    Main::isGameOver = false;
    who.isJailed = true;
    CHECK(!isHurt(who, 7));
    // Jail shields the person from officers; a hit by the player still counts.
    CHECK(isHurt(who, 2));
}

TEST_CASE_FIXTURE(Fight, "a sleeping person who is dropped from a height is hurt by the fall once") {
    Character& who = victim(of(student));
    who.sleep = true;
    who.sleepTimer = 100;
    carry(*player, who);
    player->object().setPosition({0, 6, 0});
    frames(2);
    letGo(*player);
    // The player is moved out of the way, and the person falls from 6 m alone.
    player->object().setPosition({9, 0, 0});
    frames(300);
    const float left = who.hp;
    // The fall must cost more than 10 but not kill. Two seconds later, while the person lies
    // there, nothing more may be lost.
    CHECK(left < 90);
    CHECK(left > 0);
    frames(120);
    CHECK(who.hp == left);
}

TEST_CASE_FIXTURE(Fight, "a dragged person who wakes up is free and goes on") {
    for (bool byBlow : {true, false}) {
        CAPTURE(byBlow);
        Character& who = victim(of(crowd));
        // Gives the person something to go on with after waking up.
        who.state = st::escape2;
        fallAsleep(who);
        frames(30);
        drag(*player, who);
        frames(10);
        REQUIRE(player->isDrag2 == who.no);
        // Two ways to wake up: a blast that is nobody's fault, or the end of the time to sleep.
        if (byBlow)
            takeHarm(who, harm::blast, {.by = -1, .damage = 10});
        else
            who.sleepTimer = 0;
        frames(2);
        CHECK(player->isDrag2 == -1);
        CHECK(!who.sleep);
        CHECK(!who.freeze);
        frames(60);
        // A routine that still runs shows that the person is acting again and not just standing
        // there.
        CHECK(!who.routine.done());
    }
}

TEST_CASE_FIXTURE(Fight, "a limp person gets up again after being held and let go") {
    Character& who = victim(of(student));
    {
        // Freezes the person until the end of this block, so they go limp while held and are let
        // go at the closing brace.
        const Holding gripped(who, &Character::freeze);
        stopShort(who);
        who.restoreRagDoll(false);
        frames(10);
    }
    frames(300);
    CHECK(who.isNoRagDoll);
    CHECK(!who.routine.done());
}

TEST_CASE_FIXTURE(Fight, "a fallen person gets up on hands and knees, even if somebody stands close by") {
    Character& who = victim(of(student));
    stopShort(who);
    who.restoreRagDoll(false);
    frames(120);
    // The player is 20 cm from the hips, well within the space that the person needs to get up.
    player->object().setPosition(who.playerHipmaster->position() + vec3(0.2f, 0, 0));
    who.restoreRagDoll(true);
    who.isGoal = true;
    frames(45);
    // After 45 frames the person is in the middle of the motion; 150 frames later it must be over.
    CHECK(who.anim->playing("GetUp"));
    frames(150);
    CHECK(!who.anim->rises());
}

TEST_CASE_FIXTURE(Fight, "passers-by run from violence and zombies, unless they are masked killers") {
    const struct {
        bool violence, undead, masked, notices;
    } cases[] = {{false, false, false, false},
                 {true, false, false, true},
                 {true, false, true, false},
                 {false, true, false, true}};
    for (auto& c : cases) {
        Character& who = victim(of(crowd2));
        who.killerFlag = c.masked;
        who.state = st::freetime;
        // Three metres straight ahead, so that the person has the player in view.
        player->object().setPosition(who.object().position() + who.object().forward() * 3.f);
        player->zomFlag = c.undead;
        player->nowMurder = c.violence;
        player->crimeTimer = 3;
        bool runs = false;
        // Remembers whether the person ran at any moment, since the state may have changed again
        // by the last frame.
        for (int i = 0; i < 240; i++) frames(1), runs = runs || who.state == st::escape2;
        CHECK(runs == c.notices);
        letGo(who);  // a masked killer may have caught the player by now
    }
}

TEST_CASE_FIXTURE(Fight, "a student without the mask is no killer any more, but a born killer still is") {
    for (bool born : {false, true}) {
        Character& who = victim(of(born ? killer : student));
        who.killerFlag = true;
        who.wearGear();
        REQUIRE(who.holdItem);
        who.state = st::gotoCapture;  // nobody in a mask chases culprits, even when the state is set
        who.newGoal();
        CHECK(who.state != st::gotoCapture);
        takeOffMask(who);
        CHECK(who.killerFlag == born);
        // The born killer keeps both weapons without the mask, while the student loses both along
        // with the role.
        CHECK(bool(who.holdItem) == born);
        CHECK(bool(who.holdItem2) == born);
    }
}
