// A player in the real game, for tests of whole sequences: buttons to press, people to do things with, and checks of
// what is left over afterwards.
#pragma once
#include <doctest/doctest.h>

#include <initializer_list>
#include <optional>

#include "character/claims.h"
#include "character/everybody.h"
#include "character/information.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/first_day.h"
#include "core/school_day.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/widget.h"
#include "npc/requests.h"
#include "social/conversations.h"
#include "ui/buttons.h"
#include "ui/windows.h"
#include "world/games/cards.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

/// The running game and its player's fingers.
struct Life : FirstDay {
    // -1 until meet() has chosen somebody, and again after tidy(). company() dereferences the
    // person with this number without a test, so it needs a successful meet() first; leftovers()
    // tests for null.
    int other = -1;  ///< number of the person who takes part in the player's activity
    // Whatever make() has created. tidy() destroys these objects and empties the list, so things
    // from one round don't lie about in the next.
    std::vector<ObjectRef> things;
    // leftovers() reports a crouching player only while this is false, so a test that lets the
    // player crouch beforehand has to set it.
    bool crouched = false;      ///< whether the player crouched before the interruption
    std::optional<vec3> place;  ///< where the interruption has moved the player
    explicit Life(Settings::Mode mode = Settings::Mode::headless) : FirstDay("desktop", mode) { begin(); }
    void begin() {
        main = find("/Main")->get<Main>();
        play();
        main->noZombie = true;
        main->env1.autoTalk = false;
    }
    Character& player() { return *person(Character::playerNo); }
    Character& company() { return *person(other); }
    // The list keeps one reference for tidy() while the caller gets another to the same object.
    ObjectRef make(const char* model, vec3 place = vec3(0)) { return things.emplace_back(create(model, place)); }
    // Puts the player at a place without company. The turn is an angle about the vertical axis in
    // degrees, and the wait at the end is part of the job: prompts read right after a bare warp
    // could still describe the old place.
    void go(vec3 place, float turn = 0) {
        // Only free people nearer than 3 m are sent off: one at 2.9 m goes to the soccer field,
        // one at exactly 3 m stays. Whoever is busy stays, however near.
        for (Character& one : everybody())  // sends people away who could be spoken to
            if (one.no != player().no && isFree(one) && glm::distance(one.object().position(), place) < 3)
                main->warp(one, landmark(one.main2, mark::soccerField)->position());
        main->warp(player(), place);
        player().object().setRotation(yaw(turn));
        pass(0.8f);  // until the buttons know what is in reach
    }
    // Takes over the marker's direction as well as its position, but only the angle about the
    // vertical axis, so a tilted marker doesn't tilt the player.
    void go(const char* place) { go(find(place)->position(), find(place)->angles().y); }
    // Unlike the overload for a path, this one ignores the landmark's direction and leaves the
    // player turned to 0.
    void go(size_t place) { go(landmark(player().main2, place)->position()); }
    /// A student with time, placed in front of the player.
    Character& meet(float away = 0.8f) {
        // The first match in the order of everybody() is taken. Idle people are passed over, and
        // the chosen one becomes idle below, so a second call finds somebody else as long as the
        // first is still idle.
        for (Character& one : everybody())
            if (one.type == student && one.no > 3 && one.clubNo < president && isFree(one) && one.state != st::idle &&
                main->canChangeEventNPC(one.no)) {
                other = one.no;
                // Conversation, activity, claims and posture end before the state is set. Whatever
                // these calls do to the state, the person is idle afterwards.
                one.stopTaklingEachOther();
                one.stopAll();
                one.giveBackClaims();
                one.standUp();
                one.state = st::idle;
                one.timer2 = 0;
                one.lastCommunicateNo = -1;
                // The same needs for whoever was chosen, so the outcome of a test doesn't hang on
                // how hungry or tired that person happened to be.
                one.power = 100, one.urine = one.hungry = 0;
                // With the player at the origin, facing (0, 0, 1), and the default of 0.8, the
                // person stands at (0, 0, 0.8).
                vec3 place = player().object().position() + player().object().forward() * away;
                one.object().setPosition(place);
                one.LookAtNow(player().no);
                player().LookAtNow2(one.object().position());
                pass(0.4f);
                return one;
            }
        // FAIL() ends the test case by throwing, so the return below is never reached and only
        // satisfies the compiler.
        FAIL("nobody has time");
        return player();
    }
    // Holds the left stick for the given time and then centres it. Without the two zeros the stick
    // would stay deflected, and the player would walk on during later waits. The short pass at the
    // end lets the release take effect before a caller measures anything.
    void push(vec2 stick, float time) {
        input::sendAxis("left x", stick.x), input::sendAxis("left y", stick.y);
        pass(time);
        input::sendAxis("left x", 0), input::sendAxis("left y", 0);
        pass(0.1f);
    }
};

/// Presses the button that the screen offers for leaving: "(A)Get Off", "(Y)Cancel".
inline bool leave(Life& life) {
    const Character& player = life.player();
    // The four prompts become one text, separated by line breaks, so that one search covers them
    // all. It is a copy, which later changes to the prompts don't touch.
    const std::string text =
        player.preAction + "\n" + player.preAction1 + "\n" + player.preAction2 + "\n" + player.preActionStatic;
    // An open conversation comes before any prompt: it is left through button 8 of its panel, and
    // the text above isn't searched.
    if (isOpen("Talk")) {
        life.main->onButtonClick(int(UiPanel::Talk), 8);
        life.pass(1);
        return true;
    }
    // Words that mean leaving, by priority. The outer loop runs over them, so an earlier word wins
    // whichever button it belongs to: "(A)やめる (B)降りる" presses B, because 降りる stands before やめる
    // here.
    constexpr const char* ways[] = {"続ける", "降りる", "キャンセル", "やめる", "止める",
                                    "離す",   "オフ",   "スキップ",   "起立"};
    constexpr std::pair<char, const char*> buttons[] = {
        {'A', "a"}, {'B', "b"}, {'X', "x"}, {'Y', "y"}, {'L', "left shoulder"}, {'R', "right shoulder"}};
    for (const char* way : ways)
        for (auto [letter, button] : buttons) {
            // Only the first label of a button is looked at, so if two prompts name the same
            // button, the earlier one decides.
            const size_t named = text.find(std::string("(") + letter + ")");
            if (named == text.npos) continue;
            // The word must stand between this label and the next parenthesis, or it belongs to
            // another button. After the last label `ends` is npos, the largest size_t, so any
            // later position is accepted.
            const size_t ends = text.find('(', named + 1), word = text.find(way, named);
            if (word == text.npos || word > ends) continue;
            life.press(button);
            life.pass(1);
            return true;
        }
    // Tells walkOff() that nothing is left to leave, which ends its loop.
    return false;
}

/// Metres that the player can walk: forward, and back if there is a wall.
inline float walk(Life& life) {
    float all = 0;
    // The distances are added up, so going there and back counts twice: 1.2 m forward and 1.2 m
    // back make 2.4 m, and a sideways push follows. Beyond 3 m the rest is skipped.
    for (vec2 way : {vec2(0, 1), vec2(0, -1), vec2(1, 0), vec2(-1, 0)}) {
        const vec3 from = life.player().object().position();
        life.push(way, 1.5f);
        all += flatDistance(from, life.player().object().position());
        if (all > 3) break;
    }
    return all;
}

// One visible part is enough, the head or the torso. It has to be in front of the camera, less
// than 16 away, inside the picture and not hidden behind something.
inline bool isSeen(Life& life) {
    const Ref<Camera> eye = Camera::main();
    for (const ObjectRef& part : {life.player().playerHead, life.player().playerTorso}) {
        const vec3 on = eye->toScreen(part->position());
        // The position as a share of the screen: on a screen 1920 wide, x = 960 gives 0.5 and
        // counts, while x = 1920 gives 1 and is outside.
        const vec2 share = vec2(on) / screen::size();
        if (on.z > 0 && on.z < 16 && share.x > 0 && share.x < 1 && share.y > 0 && share.y < 1 &&
            !lineBlocked(eye->object().position(), part->position()))
            return true;
    }
    return false;
}

/// Lists everything that differs from a player who just stands there.
inline std::string leftovers(Life& life) {
    std::string all;
    // Each true condition adds its name, so an empty result means that nothing was left over.
    auto is = [&](bool wrong, const std::string& what) {
        if (wrong) all += what + ", ";
    };
    Main& main = *life.main;
    Character& who = life.player();
    // If the bite isn't finished in that time, the check goes on and "meal" appears in the list.
    life.within(6, [&] { return !who.isStateEat; });  // until a bite is swallowed
    // All flags are read before the loop starts, so they describe the same moment. A missing `cc`
    // or `anim` counts as a leftover, like a disabled one, but a missing PanelImage doesn't.
    for (auto [name, flag] : std::initializer_list<std::pair<const char*, bool>>{
             {"pause", main.pause},
             {"gameOver", Main::isGameOver},
             {"autopilot", Main::Auto},
             {"blackboard", Main::isBlackBoard > 0},
             {"cards", main.MiniGameMode != 0 || main.trumpGame->has(who.no)},
             {"camera", main.SmartPhoneFrame->enabled()},
             {"booth", main.inPrecra},
             {"scope", main.isSniper},
             {"panel", who.PanelImage && who.PanelImage->enabled()},
             {"swing", main.onSwing || main.onSwing2},
             {"roundabout", main.inKrutil},
             {"barber", main.barber == who.no},
             {"clothes", main.clothes == who.no},
             {"batter", main.inBatterBox},
             {"wait", who.wait},
             {"freeze", who.freeze},
             {"dead", who.isDead},
             {"exit", who.isExit},
             {"zombie", who.zomFlag},
             {"ragdoll", !who.isNoRagDoll},
             {"sleep", who.sleep},
             {"talk", who.isCommunicate || who.isConfess},
             {"sits", who.isSitdown},
             {"lies", who.isSleep},
             {"bath", who.isBath},
             {"pose", who.isPoseDanceAnime},
             {"crouch", who.isCrouch && !life.crouched},
             {"flies", who.isJump || who.isJump2},
             {"mobile", who.isMobile},
             {"bus", who.isBus},
             {"ski", who.isSki},
             {"carrier", bool(who.carrier)},
             {"parent", bool(who.object().parent())},
             {"seat", bool(who.seat)},
             {"carries", who.isDakko != -1 || who.isDrag >= 0 || who.isDrag2 >= 0 || who.isStraddle >= 0},
             {"carried", who.isDakkoed >= 0},
             {"cc", !who.cc || !who.cc->enabled()},
             {"anim", !who.anim || !who.anim->enabled()},
             {"message window", who.messageWindow},
             {"item window", who.itemWindow},
             {"locker", who.lockerWindow},
             {"information", who.informationWindow},
             {"worn for a bath", who.TowelOrShampooHat},
             {"meal", who.isStateEat},
             {"piano", main.playMusic > 0},
             {"root motion", who.anim && who.anim->rootMotion},
             {"tempItem", bool(who.tempItem)},
             {"iced", who.isIced || who.isRocked}})
        is(flag, name);
    for (const char* panel : {"SetupMenu", "SmartPhone", "Move", "Kakunin", "Mission", "Talk", "Chat", "Kuji"})
        is(isOpen(panel), panel);
    life.within(6, [&] { return who.anim->playing("idle") || who.anim->playing("idleAim"); });  // a gesture may go on
    const bool swims = who.inWater || who.inSeaWater(who.no);
    // Asks the animator again, because the wait above may have run out. Swimmers and crouching
    // players are exempt, as they needn't play an idle animation.
    is(!swims && !who.isCrouch && !who.anim->playing("idle") && !who.anim->playing("idleAim"), "a movement");
    bool seen = isSeen(life);
    for (int looks = 0; looks < 6 && !seen; looks++) {  // the player stands at a wall, and looks round
        input::sendAxis("right x", 1);
        life.pass(0.4f);
        input::sendAxis("right x", 0);
        // Looks 1, 3 and 5 also take a step forward, since turning on the spot may not be enough
        // beside a wall.
        if (looks % 2) life.push({0, 1}, 0.5f);
        life.pass(0.3f);
        seen = isSeen(life);
    }
    is(!seen, "isn't seen");
    // up().y is the cosine of the tilt, so 0.01 tolerates about 8 degrees.
    is(std::abs(who.object().up().y - 1) > 0.01f, "stands askew");
    auto canCrouch = [&] { return who.preActionStatic.find("しゃがむ") != std::string::npos; };
    // Asks for the prompt before each press, and stops as soon as the player crouches. A player
    // who isn't offered to crouch skips the loop and isn't reported.
    for (int tries = 0; tries < 3 && canCrouch() && !who.isCrouch; tries++) {
        if (tries > 0) life.pass(1);  // the button was for talking to a passer-by
        life.press("b");
    }
    is(canCrouch() && !who.isCrouch, "(B) does nothing");
    // Ends the crouch that the check has just caused, so the caller gets a standing player back.
    takePose(who, Pose::stand);
    // Looks at the same ties from the other side: the player's own fields may be clear while
    // somebody else still points to the player.
    for (const Ref<Character>& one : Main::chcc) {
        if (!one || one == &who) continue;
        is(one->isDakkoed == who.no, "carried #" + std::to_string(one->no));
        is(one->isCommunicate && one->talkingNo == who.no, "talks with the player #" + std::to_string(one->no));
        is(one->object().isBelow(who.object()), "hangs on the player #" + std::to_string(one->no));
        is(one->ridesWith == who.no, "rides with the player #" + std::to_string(one->no));
    }
    if (Ref<Character> other = person(life.other);
        other && !other->isDead && !other->isExit && !other->sleep && other->isDakkoed < 0) {
        const bool idles = other->state == st::idle && !other->isCommunicate;
        // Both flags are noted before release() so that a change shows. An idle person must have
        // neither flag afterwards; in another state a flag may stay set, but release() mustn't
        // alter it.
        const std::array<bool, 2> held{other->wait, other->freeze};
        Holding::release(*other);
        is((idles && (other->wait || other->freeze)) || held != std::array<bool, 2>{other->wait, other->freeze},
           "the other is held in " + std::string(st::name(other->state)));
    }
    return all;
}

/// Resets people and things to an ordinary morning.
inline void tidy(Life& life) {
    Main& main = *life.main;
    Character& player = life.player();
    if (player.isMobile || player.carrier) getOff(player);
    for (Character& one : everybody())
        if (one.isMobile) getOff(one);  // the player needs these vehicles
    setFree(player);
    // Hands are emptied before the things are destroyed, because the player may be holding one of
    // them, such as a syringe from make().
    player.ItemDrop(), player.ItemDrop2();
    for (const ObjectRef& thing : life.things) destroy(thing);
    life.things.clear();
    life.place.reset();
    if (player.informationWindow) lookOver(player, player.informationNo);
    takePose(player, Pose::stand);
    // The dead are healed unless they have already left; empty places in the list are skipped.
    for (const Ref<Character>& one : Main::chcc)
        if (one && one->isDead && !one->isExit) one->Heal(one->no);
    for (Character& one : everybody()) player.RestoreZombie(one.no);
    player.clearMurderNo(player.no);
    player.setSchoolUniform();  // hugs need school uniforms
    player.hp = player.hpMax;
    player.hungry = player.urine = 0, player.power = player.o2 = 100, player.money = 10000;
    player.timer2 = player.timer3 = player.timer4 = 0;
    // meet() leaves people idle and passes over idle ones, so without this step each round would
    // use up another student.
    for (Character& one : everybody())
        if (one.state == st::idle) send(one, st::freetime);
    life.other = -1;
    Main::isGameOver = false;
    // The clock is set before go(), which already lets time pass, so a test starts slightly later
    // than 12:10.
    main.leapTo(clockAt(12, 10));
    life.go("/WayPoint/SpawnP");
    life.pass(0.5f);
}
/// Leaves the activity, if the screen offers that, and walks. Returns what is wrong afterwards.
inline std::string walkOff(Life& life) {
    life.within(8, [&] { return !life.player().freeze; });  // a kiss ends by itself
    // The best walk counts, not the sum. Somebody seated may manage 0.4 m at first and 3.2 m after
    // getting off, which gives 3.2 and passes.
    float way = walk(life);
    // leave() runs before each further walk, at most five times, because leaving one activity may
    // bring up another prompt.
    for (int tries = 0; tries < 5 && leave(life); tries++) way = std::max(way, walk(life));
    life.pass(1);
    // Empty when all is well. The distance is added only below 3 m, which a player with room to
    // walk exceeds.
    return leftovers(life) + (way < 3 ? "walked only " + std::to_string(way) + " m" : "");
}
