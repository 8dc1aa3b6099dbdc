// What each weapon does to a person near, far, behind glass, behind a wall, and in the player's own arms.
#include <doctest/doctest.h>

#include "combat/blasts.h"
#include "combat/blows.h"
#include "combat/bodies.h"
#include "combat/bombs.h"
#include "combat/guns.h"
#include "combat/thrown.h"
#include "engine/animation/animator.h"
#include "npc/room.h"
#include "social/presents.h"

namespace {
// Shooting range along the z axis, with the player at the origin. A round places a target and
// perhaps an obstacle, uses a weapon, measures the loss, then calls clear() so that the next round
// starts fresh.
struct Range : Room {
    Ref<Character> player, target;
    ObjectRef obstacle;
    Range() {
        layFloor(400);
        player = add(2, boy);
        player->main = main;
        player->gunTarget = createObject("GunTarget");
        frames(2);
    }
    // The target faces the player. lost() counts down from exactly 1000, so every measured round
    // needs a fresh target or its health set back.
    void stand(float away) {
        target = add(5, {.type = crowd}, {0, 0, away}, 180);
        frames(2);
        target->main = main;
        target->hp = target->hpMax = 1000;
        target->timer3 = 0;
        target->speed = 0;
    }
    // The shape is the same for every obstacle, so the name alone makes it glass, bars or a wall.
    void put(const char* name, float away) {
        obstacle = createObject(name);
        obstacle->setPosition({0, 1.5f, away});
        obstacle->add<Collider>()->setShape(Collider::Shape::box, {4, 3, 0.05f});
    }
    void aimAt(vec3 point) { player->gunTarget->setPosition(point); }
    // Uses the thing once. The pose is reset after it is taken in hand, so that the player faces
    // along z again, and timer4 is zeroed so that no wait since an earlier shot holds this one
    // back.
    void use(const std::string& thing) {
        player->takeInHand(create(thing));
        player->object().setPose(vec3(0), quat(1, 0, 0, 0));
        frames(1);
        player->timer4 = 0;
        // The bow, the knife and the star each have their own function; everything else goes
        // through fire().
        if (thing == "bow") return shootArrow(*player);
        if (thing == "ThrowingKnife") return throwKnife(*player);
        if (thing == "suriken") return throwStar(*player);
        player->fire();
    }
    void clear() {
        // Let go first, while the carried target still exists.
        if (player->isDakko >= 0) letGo(*player);
        if (player->holdItem) player->itemDelete();
        if (target) target->object().destroy();
        if (obstacle) obstacle->destroy();
        // The place in the shared table is emptied as well, so it doesn't keep the destroyed
        // target.
        Main::chcc[5] = nullptr;
        // A shot still in flight could otherwise hurt the target of the next round.
        for (const ObjectRef& thing : topLevel())
            if (thing->get<Projectile>()) thing->destroy();
        player->stopAll();
        player->hpMax = 100;
        if (player->isDead) player->Heal(2);
        frames(1);
    }
    /// The health the target loses within so many frames, while it is kept in its place.
    float lost(int atMost) {
        // Waits for the first loss and returns it, or 0 when the frames run out. A death counts as
        // the full 1000. A carried target isn't put back, since it has to move with the person who
        // holds it.
        const vec3 place = target->object().position();
        for (int i = 0; i < atMost && target->hp == 1000 && !target->isDead; i++) {
            if (target->isDakkoed < 0) target->object().setPosition(place);
            frames(1);
        }
        return target->isDead ? 1000 : 1000 - target->hp;
    }
};
// These let the weapon table read as words.
constexpr bool no = false, yes = true;
}  // namespace

TEST_CASE_FIXTURE(Range, "each weapon hurts and breaks only what it should") {
    const struct {
        std::string weapon;
        // The target stands at 3 for near and at 25 for far. For glass and wall it stands at 8,
        // with the pane at 5 or the wall at 7. In the last case the player carries it.
        bool hurtsNear, hurtsFar, breaksGlass, hurtsBehindWall, hurtsInArms;
    } rows[] = {{"Pistol", yes, yes, yes, no, no},
                {"Revolver", yes, yes, yes, no, no},
                {"UZI", yes, yes, yes, no, no},
                {"Ak-47", yes, yes, yes, no, no},
                {"M4_Rifle", yes, yes, yes, no, no},
                {"Mk98", yes, yes, yes, no, no},
                {"Shotgun", yes, yes, yes, no, no},
                {"RocketLauncher", yes, yes, yes, yes, no},
                {"flamegun", yes, no, no, no, no},
                {"waterGun", no, no, yes, no, no},
                {"GravityGun", yes, yes, no, yes, no},
                {"bow", yes, yes, no, no, no},
                {"ThrowingKnife", yes, yes, no, no, no},
                {"suriken", yes, no, yes, no, no},
                {"M4a1", no, no, no, no, no}};
    const vec3 chest(0, 1.1f, 0);
    for (const auto& row : rows) {
        CAPTURE(row.weapon);
        stand(3);
        aimAt(chest + vec3(0, 0, 3));
        use(row.weapon);
        CHECK((lost(300) > 0) == row.hurtsNear);
        clear();

        stand(25);
        aimAt(chest + vec3(0, 0, 25));
        use(row.weapon);
        CHECK((lost(1600) > 0) == row.hurtsFar);
        clear();

        stand(8);
        put("win", 5);
        aimAt(chest + vec3(0, 0, 8));
        use(row.weapon);
        // Only the pane matters here, not the person behind it. A broken pane is switched off
        // rather than destroyed, so isOn() tells the result.
        for (int i = 0; i < 120 && obstacle->isOn(); i++) frames(1);
        CHECK(!obstacle->isOn() == row.breaksGlass);
        clear();

        stand(8);
        // The wall is 1 in front of the target, so a blast can still reach round it: the
        // RocketLauncher row expects harm here and the Pistol row doesn't.
        put("wall", 7);
        aimAt(chest + vec3(0, 0, 8));
        use(row.weapon);
        CHECK((lost(700) > 0) == row.hurtsBehindWall);
        clear();

        stand(0.6f);
        carry(*player, *target);
        // The aim point is far ahead, past the person in the player's arms, and no row expects
        // that person to be hurt.
        aimAt(chest + vec3(0, 0, 30));
        use(row.weapon);
        CHECK((lost(60) > 0) == row.hurtsInArms);
        clear();
    }
}

TEST_CASE_FIXTURE(Range, "people notice and strike others through bars, but not through a wall") {
    for (const std::string between : {"", "barred", "wall"}) {
        CAPTURE(between);
        const bool hidden = between == "wall";
        stand(1.1f);
        // An empty name leaves the space open, as the case to compare with. Otherwise the obstacle
        // stands between the player at 0 and the target at 1.1.
        if (!between.empty()) put(between.c_str(), 0.6f);
        player->takeInHand(create("katana"));
        player->getAllDist();
        // 5 is the target's place. Open space and bars must give it, a wall must not.
        CHECK((player->GetNearestHuman() == 5) == !hidden);
        swingAt(*player, "Swing");
        CHECK((lost(90) > 0) == !hidden);
        clear();
    }
}

TEST_CASE_FIXTURE(Range, "a shield stops shots from the front when held, and from behind when worn on the back") {
    for (bool onBack : {false, true})
        for (bool fromBehind : {false, true}) {
            CAPTURE(onBack);
            CAPTURE(fromBehind);
            stand(5);
            onBack ? target->stow(create("shield")) : target->takeInHand(create("shield"));
            // stand() made the target face the player, so this turns its back to the shot.
            if (fromBehind) target->object().setRotation(yaw(0));
            target->setEnabled(false);  // doesn't turn round
            target->stopAll();
            aimAt({0, 1.1f, 5});
            use("Pistol");
            // Harm is expected when the shield is on the wrong side. Held and shot from behind
            // gives false != true, so it hurts; worn and shot from behind gives true != true, so
            // it is stopped.
            CHECK((lost(120) > 0) == (onBack != fromBehind));
            clear();
        }
}

TEST_CASE_FIXTURE(Range, "no shot passes through a wall or a person") {
    const ShotKind* kinds[] = {&shot::bullet, &shot::rocket, &shot::arrow, &shot::peoples};
    for (const ShotKind* kind : kinds)
        for (int i = 0; i < 100; i++) {
            CAPTURE(kind->model);
            CAPTURE(i);
            // Runs from 0.3 to about 3.96 in small steps, so that shots meet the target at many
            // points of their path. In the first 19 rounds the target is nearer than the muzzle at
            // 1, and the shot must still stop. Odd rounds use a wall, even rounds a person.
            const float away = 0.3f + 0.037f * float(i);
            const bool atWall = i % 2;
            if (atWall)
                put("wall", away);
            else
                stand(away);
            if (kind == &shot::peoples && target) target->zomFlag = true;
            // The muzzle of a long gun reaches past a person who stands close, and into the wall.
            Ref<Projectile> shot = shoot(*kind, {.by = 2, .from = {0, 1.1f, 1}, .way = {0, 0, 1}, .speed = 45});
            // A shot has ended when its object is gone, its kind is cleared or it is stuck in
            // something.
            for (int frame = 0; frame < 20 && shot && shot->kind && !shot->isStuck; frame++) frames(1);
            // The inner brackets are needed, as doctest can't take apart an expression with || in
            // it.
            CHECK((!shot || !shot->kind || shot->isStuck));
            if (shot && atWall) CHECK(shot->object().position().z < away + 0.01f);
            clear();
        }
}

TEST_CASE_FIXTURE(Range, "an empty gun can't fire until it is reloaded") {
    player->takeInHand(create("Revolver"));
    aimAt({0, 1, 30});
    const int full = player->reload, spare = player->magazine;
    REQUIRE(full > 0);
    // Two pulls more than there are bullets, to show that the count stops at 0 and doesn't go
    // below. timer4 is cleared each time so that the wait between shots doesn't swallow a pull.
    for (int i = 0; i < full + 2; i++) player->timer4 = 0, player->fire();
    CHECK(player->reload == 0);
    CHECK(!canFire(*player));
    const ObjectRef gun = player->holdItem;
    player->ItemDrop();
    CHECK(player->reload == 0);
    player->takeInHand(gun);
    CHECK(player->reload == 0);  // a gun keeps its own bullets
    CHECK(reloadGun(*player));
    // Reloading fills the gun completely and costs one spare magazine.
    CHECK(player->reload == full);
    CHECK(player->magazine == spare - 1);
}

TEST_CASE_FIXTURE(Range, "when bombs, mines and dynamite explode") {
    stand(1.5f);
    // A reference becomes empty when its object is destroyed, so this returns true as soon as the
    // thing has exploded and false if it is still there after the given frames.
    auto gone = [&](const ObjectRef& thing, int within) {
        for (int i = 0; i < within && thing; i++) frames(1);
        return !thing;
    };
    const auto lay = [&](const char* thing) { return create(thing, {0, 0.02f, 12}); };
    ObjectRef bomb = lay("TimeBomb");
    CHECK(!gone(bomb, 420));  // a bomb that isn't armed stays
    shoot(shot::bullet, {.by = 2, .from = {0, 0.06f, 8}, .way = {0, 0, 1}});
    CHECK(gone(bomb, 60));
    shoot(shot::water, {.by = 2, .from = {0, 0.06f, 8}, .way = {0, 0, 1}});
    // The bomb is laid after the water is shot, but no frame runs in between, so the water still
    // has its whole way to go. Unlike a bullet, it must not set the bomb off.
    CHECK(!gone(bomb = lay("TimeBomb"), 60));
    bomb->destroy();

    player->takeInHand(create("TimeBomb"));
    bomb = player->holdItem;
    // Giving the bomb away arms it and hands over the same object. The fuse must last more than 5
    // seconds and at most 7, not counting the pause.
    givePresent(*player, *target);
    CHECK(target->holdItem == bomb);
    // Far enough away that the blast kills only at the target's end and leaves the player alive.
    target->object().setPosition({0, 0, 30});
    CHECK(!gone(bomb, 5 * 60));
    main->pause = true;
    CHECK(!gone(bomb, 5 * 60));  // the fuse stops while a menu is open
    main->pause = false;
    CHECK(gone(bomb, 2 * 60));
    CHECK(target->hp < 1000);
    CHECK(!player->isDead);
    clear();

    const ObjectRef mine = lay("Mine");
    arm(*mine);
    player->object().setPosition({0, 0, 12});
    CHECK(!gone(mine, 180));  // the player doesn't set off their own mine
    // The player steps away before the target comes, or the blast would reach both.
    player->object().setPosition(vec3(0));
    // stand() runs frames of its own, so the target starts at 20 and is moved onto the mine only
    // when the count of 3 frames begins.
    stand(20);
    target->object().setPosition({0, 0, 12});
    CHECK(gone(mine, 3));
    CHECK(target->hp < 1000);
    clear();

    player->takeInHand(create("Dynamite"));
    const ObjectRef stick = player->holdItem;
    // Dropping the stick lays it at the player's feet and makes it ready, so the player has to
    // move 9 away before setting it off.
    player->ItemDrop();
    CHECK(main->useDynamite);
    player->object().setPosition({0, 0, 9});
    detonate(*main);
    frames(1);
    CHECK(!stick);
    CHECK(!player->isDead);

    player->takeInHand(create("Dynamite"));
    CHECK(isConnected(*main));
    player->itemDelete();  // as when it is sold
    frames(1);
    CHECK(!isConnected(*main));

    player->hp = 100;
    player->timer3 = 0.4f;  // the player was hit just now, and is safe from blows for a moment
    // A blast ignores that short protection, and at no distance it takes all 100 health.
    explode(blast::mine, player->object().position(), player->no);
    CHECK(player->isDead);
}

TEST_CASE_FIXTURE(Range, "a person who is given a pistol shoots at a zombie until the bullets are gone") {
    stand(2);
    player->takeInHand(create("Pistol"));
    // The count is noted before the gift, because the bullets must go over with the gun.
    const int bullets = player->reload;
    givePresent(*player, *target);
    CHECK(target->reload == bullets);
    Ref<Character> undead = add(6, {.type = zombie, .body = "Velmora/zomOyaji"}, {0, 0, 9});
    frames(2);
    undead->main = main;
    undead->zomFlag = true;
    undead->existHead = false;  // so that no lucky headshot ends the fight
    // Enough health to outlast every bullet, so the fight can end only by an empty gun or after
    // two minutes.
    undead->hp = undead->hpMax = 1e5f;
    target->start(target->stateAttack());
    for (int i = 0; i < 120 * 60 && target->reload > 0; i++) {
        // The zombie is put back 7 away and frozen on every frame, so it can neither reach the
        // shooter nor leave the line of fire.
        undead->object().setPosition(target->object().position() + vec3(0, 0, 7));
        undead->freeze = true;
        frames(1);
    }
    CHECK(target->reload == 0);
    CHECK(undead->hp < 1e5f - 30);
}

TEST_CASE_FIXTURE(Range, "a thrown star returns to the player's hand, and a wire pulls a chair to the player") {
    aimAt({0, 1.1f, 30});
    use("suriken");
    CHECK(!player->holdItem);
    // The star is still away after 300 frames and must be back by 540.
    frames(300);
    CHECK(!player->holdItem);
    frames(240);
    // The next line reads the item's name, so the test has to stop here if the hand is empty.
    REQUIRE(player->holdItem);
    CHECK(player->holdItem->name() == "suriken");
    player->itemDelete();

    const ObjectRef seat = createObject("chair");
    seat->setLayer(Layer::item);
    seat->setPosition({0, 0.5f, 9});
    seat->add<Collider>()->setShape(Collider::Shape::box, vec3(0.8f));
    // This person stands in the wire's path, between the player and the chair at 9, and must not
    // end up attached to it.
    stand(5);
    shoot(shot::wire, {.by = 2, .from = {0, 0.7f, 0.5f}, .way = {0, 0, 1}});
    frames(300);
    CHECK(flatDistance(seat->position(), vec3(0)) < 1.5f);
    // Once the chair has arrived it must be free again, not left hanging on the wire or the
    // player.
    CHECK(!seat->parent());
    CHECK(!target->object().parent());
}

TEST_CASE_FIXTURE(Range, "a window pane breaks into pieces that disappear after a while") {
    const auto pieces = [] {
        size_t count = 0;
        // The comparison adds 1 for each top object with that name and 0 for the others.
        for (const ObjectRef& thing : topLevel()) count += thing->name() == "GlassBreak";
        return count;
    };
    put("win", 5);
    // Laid 0.1 in front of the pane, close enough to touch it and go off without being fired.
    const ObjectRef shell = create("Bullet", {0, 1, 4.9f});  // a shell explodes when something touches it
    shell->add<bullet2>();
    frames(30);
    CHECK(!shell);
    CHECK(!obstacle->isOn());
    CHECK(pieces() == 6);
    // 21 seconds at 60 frames each, by which time the six pieces must have removed themselves.
    frames(21 * 60);
    CHECK(pieces() == 0);
}
