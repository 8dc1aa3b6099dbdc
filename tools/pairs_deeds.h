// States and events for the study of pairs, besides those of the tests. Each is a line in a table. All begin on the
// open place where the player arrives in the morning.
#pragma once
#include <random>
#include <span>

#include "combat/captivity.h"
#include "costume/size.h"
#include "days/doings.h"
#include "engine/physics/ragdoll.h"
#include "items/medicines.h"
#include "player/camera/tps_camera.h"
#include "social/company.h"

// play writes the pair here before the event comes, and press appends what it does. takePicture
// makes a file name of it.
inline std::string playing;  ///< state, event and pressed buttons

// --- states

template <Pose pose, int sitType>
void onGround(Life& life) {
    // Pose and sitType are template arguments, so that each combination is a plain function that
    // fits into the table. sitType is set as well because sitsLow judges by it.
    takePose(life.player(), pose);
    life.player().sitType = sitType;
    life.pass(0.6f);
}
template <const char* const* thing>
void holding(Life& life) {
    // The argument is the address of a named pointer, as a string literal itself can't be a
    // template argument. The names are defined below.
    life.player().takeInHand(life.make(*thing));
    life.pass(0.5f);
}
template <const char* const* thing>
void wearing(Life& life) {
    life.player().stow(life.make(*thing));
    life.pass(0.5f);
}
template <int percent>
void sized(Life& life) {
    // Whole percents become a factor: 400 gives 4, 30 gives 0.3. cleanUp sets the size back to 1
    // before the next pair.
    life.main->setTitan(Character::playerNo, float(percent) / 100);
    life.pass(1);
}
inline void beFollowed(Life& life) {
    send(life.meet(1.2f), st::FollowMe, life.player());
    life.pass(1);
}
// For states that leave no mark to check, or that may be over quickly. play then goes on with the
// event in any case.
inline bool isThere(Life&) { return true; }
inline bool holds(Life& life) { return bool(life.player().holdItem); }
inline bool wears(Life& life) { return bool(life.player().holdItem2); }
inline bool sitsLow(Life& life) { return life.player().sitType >= 2; }
inline constexpr const char *knife = "Knife", *tray = "tray", *barricade = "Barricade", *ball = "sball", *bag = "bag",
                            *mask = "JasonMask";

inline const Doing moreDoings[] = {
    {"sitting on the ground", onGround<Pose::ground, 2>, sitsLow},
    {"kneeling", onGround<Pose::kneel, 3>, sitsLow},
    {"lying on the ground", onGround<Pose::lie, 4>, sitsLow},
    {"asleep on the ground", onGround<Pose::sleep, 5>, sitsLow},
    {"knife", holding<&knife>, holds},
    {"tray", holding<&tray>, holds},
    {"barricade", holding<&barricade>, holds},
    {"ball", holding<&ball>, holds},
    {"bag in the hand", holding<&bag>, holds},
    {"bag on the back", wearing<&bag>, wears},
    {"masked", wearing<&mask>, wears},
    {"giant", sized<400>, isThere},
    {"tiny", sized<30>, isThere},
    {"throwing",
     [](Life& life) {
         // The event shall come in the middle of the throw, so this waits just a quarter of a
         // second. The ball may have left the hand by then, which is why holds can't be the check.
         holding<&ball>(life);
         life.player().start(life.player().ItemDrop(true));
         life.pass(0.25f);
     },
     isThere},
    {"kicking", [](Life& life) { life.press("x"); }, isThere},
    {"getting on the bus",
     [](Life& life) {
         const ObjectRef bus = find("/bus"), stop = landmark(life.player().main2, mark::busStopTown);
         // Waits until the bus is more than 60 away from the stop, so the player doesn't arrive
         // there just as it stands or leaves.
         life.within(200, [&] { return glm::distance(bus->position(), stop->position()) > 60; });
         life.go(mark::busStopTown);
         life.press("a");
     },
     [](Life& life) { return life.player().isBus; }},
    {"zombie",
     [](Life& life) {
         life.player().makeZombie(Character::playerNo);
         life.pass(1);
     },
     [](Life& life) { return life.player().zomFlag; }},
    {"frozen",
     [](Life& life) {
         cover(life.player(), Cover::ice);
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isIced; }},
    {"drugged",
     [](Life& life) {
         fallAsleep(life.player());
         life.pass(1);
     },
     [](Life& life) { return life.player().sleep; }},
    {"with a friend", beFollowed, [](Life& life) { return life.company().state == st::FollowMe; }},
    {"with a sweetheart",
     [](Life& life) {
         beFollowed(life);
         Character &one = life.company(), &who = life.player();
         one.setReputation2(one.no, who.no, 600), who.setReputation2(who.no, one.no, 600);  // or they would soon part
         // Both must name each other, and cleanUp also clears both. Following alone wouldn't make
         // them a couple.
         who.lover = one.no, one.lover = who.no;
         // Half a unit to the player's side and facing the same way, so the two start out next to
         // each other.
         life.main->warp(one, who.object().toWorld({0.5f, 0, 0}));
         one.object().setRotation(who.object().rotation());
         life.pass(1);
     },
     [](Life& life) { return life.player().lover == life.other; }},
    {"with a friend in the car",
     [](Life& life) {
         // The player goes to the car first, because beFollowed meets the friend where the player
         // is. Then the friend is close by when the player gets in.
         life.go(vehicleAt(vehicle::car)->position() + vec3(0, 0, 1.8f));
         beFollowed(life);
         mountVehicle(life.player(), vehicle::car);
         life.pass(2);
     },
     [](Life& life) { return life.player().isMobile; }},
    {"jailed",
     [](Life& life) {
         life.go(mark::prisonCell);
         life.player().isJailed = true;
         // A point in game time, in seconds over all days. On day 2 at 36000 seconds it is 172800
         // + 36000 + 600 = 209400, so the cell stays shut for another 600 seconds. The sum is a
         // double because a float loses fractions of a second at such sizes.
         life.player().cellOpens = life.main->day * 86400.0 + double(life.main->datetime) + 600;
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isJailed; }},
    {"arrested",
     [](Life& life) {
         life.player().captureReason = reason::theft;
         endGame(life.player());
         life.pass(1);
     },
     [](Life&) { return Main::isGameOver; }},
    {"autopilot",
     [](Life& life) {
         // The same button switches the autopilot off again, which cleanUp does. While it is on,
         // play skips the walk at the end.
         life.main->onButtonClick(int(UiPanel::SetupMenu), 12);
         life.pass(3);
     },
     [](Life&) { return Main::Auto; }},
    {"the sea",
     [](Life& life) {
         life.main->warp(life.player(), vec3(-60, -1.2f, -290));
         life.pass(1.5f);
     },
     [](Life& life) { return life.player().inSeaWater(Character::playerNo); }},
    {"the ropeway",
     [](Life& life) {
         const ObjectRef car = find("liftFloor");
         // Looks for the cabin's floor from above, because the origin of the object needn't be on
         // its surface. If the ray finds nothing, the origin has to do.
         const Hit floor = castRay(car->position() + vec3(0, 1, 0), {0, -1, 0}, 4);
         life.main->warp(life.player(), floor ? floor.point : car->position());
         // Getting in isn't immediate, so this waits up to 3 seconds for it and stops waiting once
         // the player is aboard.
         life.within(3, [&] { return life.player().isBus; });
     },
     [](Life& life) { return life.player().isBus; }},
};

// --- events

/// Holds a button for this many tenths of a second.
template <const char* const* button, int tenths = 1>
void hold(Life& life) {
    // The game must run between pressing and releasing, or it would see no press at all. The pause
    // afterwards lets a menu open before pressBoth presses the next button.
    input::sendPad(*button, true);
    life.pass(float(tenths) / 10);
    input::sendPad(*button, false);
    life.pass(0.5f);
}
inline constexpr const char *a = "a", *b = "b", *x = "x", *y = "y", *l = "left shoulder", *r = "right shoulder";
/// Presses two buttons in a row: a menu, and an entry in it.
template <const char* const* first, const char* const* second>
void pressBoth(Life& life) {
    hold<first>(life);
    hold<second>(life);
}
inline const Interruption buttons[] = {
    {"(A)", hold<&a>},
    {"(B)", hold<&b>},
    {"(X)", hold<&x>},
    {"(Y)", hold<&y>},
    {"(L)", hold<&l>},
    {"(R)", hold<&r>},
    {"(R) held", hold<&r, 15>},
    {"a jump by (R)",
     [](Life& life) {
         // cleanUp doesn't reset this setting, so the event has to do it itself, or later pairs
         // would play with it.
         life.main->env1.flyMode = 1;
         hold<&r, 5>(life);
         life.pass(2);
         life.main->env1.flyMode = 0;
     }},
    {"the stick", [](Life& life) { life.push({0, 1}, 3); }},
    {"(A) (A)", pressBoth<&a, &a>},
    {"(A) (L)", pressBoth<&a, &l>},
    {"(A) (R)", pressBoth<&a, &r>},
    {"(Y) (L)", pressBoth<&y, &l>},
    {"(Y) (R)", pressBoth<&y, &r>},
    {"(Y) (X)", pressBoth<&y, &x>},
    {"(B) (R)", pressBoth<&b, &r>},
};

/// Presses random buttons that the screen offers, with a step now and then.
template <int which>
void press(Life& life) {
    // One generator for each instance of the template, which goes on from pair to pair. The same
    // buttons come again only if the same pairs are played in the same order, so playing records
    // what was pressed.
    static std::mt19937 random(which);
    const auto draw = [](size_t end) { return size_t(random() % end); };
    constexpr std::pair<char, const char*> all[] = {{'A', a}, {'B', b}, {'X', x}, {'Y', y}, {'L', l}, {'R', r}};
    for (int presses = 0; presses < 4; presses++) {
        const Character& who = life.player();
        // The texts on the screen name their buttons in brackets, such as "(A)". Searching all
        // three texts at once gives the buttons that do something now.
        const std::string offered = who.preAction1 + who.preAction2 + who.preActionStatic;
        std::vector<const char*> named;
        for (auto [letter, button] : all)
            if (offered.find(std::string("(") + letter + ")") != offered.npos) named.push_back(button);
        // If the screen offers nothing, any of the six buttons will do.
        const char* button = named.empty() ? all[draw(6)].second : named[draw(named.size())];
        playing += std::string(" ") + button;
        input::sendPad(button, true);
        // Three of four presses are short taps, the fourth is held for half a second.
        life.pass(draw(4) ? 0.07f : 0.5f);
        input::sendPad(button, false);
        life.pass(0.9f);
        // One time in three a step follows. Its directions are -1, 0 or 1 on both axes, so it can
        // also be no step at all.
        if (draw(3)) continue;
        playing += " step";
        life.push({float(draw(3)) - 1, float(draw(3)) - 1}, 0.8f);
    }
}
inline const Interruption presses[] = {
    {"presses 1", press<1>}, {"presses 2", press<2>}, {"presses 3", press<3>}, {"presses 4", press<4>}};

template <UiPanel panel, int button>
void choose(Life& life) {
    // Calls what the button on the panel calls, without opening the panel or moving through it
    // with the pad.
    life.main->onButtonClick(int(panel), button);
    life.pass(0.3f);
    // A window that pauses the game would stop everything that play wants to watch afterwards.
    if (life.main->pause) life.main->allWindowFalse(), life.main->pause = false;
}
template <int button>
void goTo(Life& life) {
    // Takes the way through the game's own menu: first the button there, then the destination on
    // the next panel.
    life.main->onButtonClick(int(UiPanel::Game), 10);
    life.pass(0.3f);
    life.main->onButtonClick(int(UiPanel::Move), button);
}
inline const Interruption menus[] = {
    {"My seat", goTo<2>},
    {"My home", goTo<27>},
    {"Rooftop", goTo<4>},
    {"Pool", goTo<5>},
    {"Sea", goTo<50>},
    {"Hot spring", goTo<65>},
    {"Mountain", goTo<51>},
    {"rain", choose<UiPanel::Move, 54>},
    {"everybody alive", choose<UiPanel::SetupMenu, 44>},
};
/// These change the time of day.
inline const Interruption later[] = {
    {"lunch break", choose<UiPanel::Move, 28>},  {"club time", choose<UiPanel::Move, 29>},
    {"after school", choose<UiPanel::Move, 30>}, {"holiday", choose<UiPanel::Move, 59>},
    {"graduation", choose<UiPanel::Move, 69>},   {"a dance show", choose<UiPanel::Move, 63>},
};

inline void comeNear(Life& life, Character& one, float away) {
    vec3 ground;
    // Moves nobody who is near enough already, and leaves them where they are if there is no
    // walkable ground within 4 of the point beside the player. Callers can't rely on the person
    // being near afterwards.
    if (apart(one, life.player()) > away &&
        nav::nearest(life.player().object().position() + vec3(away, 0, 0), 4, ground))
        life.main->warp(one, ground);
}
inline const Interruption others[] = {
    {"a friend comes",
     [](Life& life) {
         comeNear(life, somebody(life), 2);
         send(somebody(life), st::FollowMe, life.player());
     }},
    {"who was with it is called off",
     [](Life& life) {
         Character& one = somebody(life);
         // Takes the partner away without telling the player, whose state then has to notice by
         // itself that it is alone.
         life.main->warp(one, landmark(one.main2, mark::gym)->position());
     }},
    {"an officer comes",
     [](Life& life) {
         for (Character& one : everybody()) {
             // Officers at their posts only strike.
             if (one.type != sakura || one.keepsPost || one.isDead || one.isExit) continue;
             comeNear(life, one, 3);
             if (!isCalled(one.holdItem, {"M4a1"})) one.takeInHand(life.make("M4a1"));  // a rocket would end the study
             // The officer must know of a deed by the player before being sent to capture them.
             // The weapon comes first, so that it is in hand when the hunt begins.
             one.learnOf({.murderNo = Character::playerNo, .captureReason = reason::theft});
             send(one, st::gotoCapture, life.player());
             life.pass(12);
             // Ends the hunt after its 12 seconds. An officer who still knew of the deed could
             // take it up again in a later pair.
             one.forgetDeed();
             send(one, st::freetime);
             // One officer is enough; the loop just looks for the first who is free to come.
             break;
         }
     }},
};

/// Moves the player there with everything they hold, carry and ride, as if on their way.
inline void take(Life& life, vec3 there) {
    Character& who = life.player();
    // A driver is moved by moving the vehicle, a little above the place so that it settles on the
    // ground. A player who hangs below another object stays where that object is.
    if (who.Mobile && who.isMobile)
        who.Mobile->setPosition(there + vec3(0, 0.3f, 0));
    else if (!who.object().parent())
        who.object().setPosition(there);
    // Somebody straddled or dragged is tied to the player by a number, so they have to be put
    // there separately. Numbers without a person are skipped.
    for (int one : {who.isStraddle, draggedBy(who)})
        if (Ref<Character> other = person(one)) putAt(*other, there);
    // Otherwise the camera would still be at the old place and have to cross the whole map.
    if (who.mainCamera) who.mainCamera->object().setPosition(there + vec3(0, 2, -2));
    life.pass(1);
    // A short walk after the arrival sets off what depends on moving, such as entering an area.
    // The seconds after it leave time for the consequences.
    life.push({0, 1}, 1.5f);
    life.pass(5);
}
template <size_t place>
void takeTo(Life& life) {
    take(life, landmark(life.main->main2, place)->position());
}
inline vec3 inPool() { return find("/WayPoint/pool")->position() + vec3(0, 0, -8); }
inline constexpr vec3 atSea(-60, -1.2f, -240);
inline const Interruption places[] = {
    {"at the pool", [](Life& life) { take(life, inPool()); }},
    {"at sea", [](Life& life) { take(life, atSea); }},
    {"on the beach", takeTo<mark::beach>},
    {"in the baths",
     [](Life& life) { (life.player().sex ? takeTo<mark::boysPools> : takeTo<mark::girlsPools>)(life); }},
    {"in the bus", [](Life& life) { take(life, find("/bus")->toWorld({0, 0.9f, 0})); }},
    {"in the tram", [](Life& life) { take(life, find("/Tram")->toWorld({0, 1, 0})); }},
    {"on the roundabout", [](Life& life) { take(life, life.main->krutil->position() + vec3(0.8f, 0.3f, 0)); }},
    {"on the stairs", [](Life& life) { take(life, vec3(-99.3f, 0.1f, 19)); }},
    {"on the piste", takeTo<mark::slopeTop>},
    {"at the own desk", [](Life& life) { take(life, life.player().myChair->position() + vec3(0.4f, 0, 0)); }},
    {"at home", takeTo<mark::playersRoom>},
    {"high up", [](Life& life) { take(life, find("/WayPoint/SpawnP")->position() + vec3(0, 6, 0)); }},
    {"a minute", [](Life& life) { life.pass(60); }},
    {"a minute at sea", [](Life& life) { take(life, atSea), life.pass(60); }},
    {"a minute in the pool", [](Life& life) { take(life, inPool()), life.pass(50); }},
};

/// Uses the syringe in the player's hand on the player, where the screen offers that.
template <int medicine>
void injectItself(Life& life) {
    Character& who = life.player();
    const Ref<Syringe> syringe = who.holdItem ? who.holdItem->get<Syringe>() : nullptr;
    // play hands out the syringe for events whose name starts with "injects", so a new one in the
    // table needs such a name. If the state has put something else in the hand, nothing happens.
    if (!syringe) return;
    // Turns whatever syringe it is into one with the wanted medicine, so one kind of object serves
    // all these events.
    syringe->no = medicine, syringe->zansu = 5, syringe->mname = "medicine";
    who.syr = syringe;
    // The first press may go to something that the state offers on the same button, so there is a
    // second try. It isn't made once the window is open, where the button would mean something
    // else.
    for (int tries = 0; tries < 2 && !who.itemWindow; tries++) hold<&a>(life);
    // If the window stays shut, the state doesn't allow an injection, and pressing on would test
    // another event than the one named.
    if (!who.itemWindow) return;
    hold<&l>(life);
    life.pass(3);
}
/// Lasting changes to the player.
inline const Interruption fates[] = {
    {"grows", sized<400>},
    {"shrinks", sized<30>},
    {"turns into a zombie", [](Life& life) { life.player().makeZombie(Character::playerNo); }},
    {"freezes", [](Life& life) { cover(life.player(), Cover::ice); }},
    {"falls asleep", [](Life& life) { fallAsleep(life.player()); }},
    {"dies", [](Life& life) { life.player().kill({0, 0, 1}, 3); }},
    {"is arrested",
     [](Life& life) {
         // Sets up the same as the state "arrested" but doesn't wait, since play lets time pass
         // after the event.
         life.player().captureReason = reason::theft;
         endGame(life.player());
     }},
    {"injects giant", injectItself<12>},
    {"injects tiny", injectItself<13>},
    {"injects sleep", injectItself<2>},
    {"injects ice", injectItself<8>},
};
