// Actions at certain places: scales, payments, cooking, baths, doors, cabins, and the way home.
#include <span>

#include "character/everybody.h"
#include "character/information.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "costume/bathing_suit.h"
#include "costume/outfits.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "player/camera/tps_camera.h"
#include "social/company.h"
#include "town/errands.h"
#include "town/purse.h"
#include "world/doors.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"
#include "world/scenery/building.h"

namespace {
// --- in the infirmary and the staff room
void stepOn(Character& player, const Object& place) { player.object().setPose(place.position(), place.rotation()); }

// Adds the weight of a person in the player's arms to the player's own. The player is first set on
// the scales with their exact position and rotation.
void scales(Moment& now) {
    Character& player = now.player;
    if (!now.at(player.nurse3, 0.6f) || !now.offer(wording("(A)体重測る", "(A)Mesure Weight"))) return;
    stepOn(player, *player.nurse3);
    // The number in isDakko names somebody only if person() finds them. Otherwise it adds 0 and
    // isn't used to look up a weight.
    const bool carries = person(player.isDakko) != nullptr;
    const float weight = Main::GetTaijyu(player.no) + (carries ? Main::GetTaijyu(player.isDakko) : 0);
    player.showTalkText(
        filled(words("体重{weight}kg", "My weight is\n{weight}kg"), {{"weight", formatNumber(weight, 1)}}));
}

// Works like scales(), but a carried person makes no difference here.
void heightGauge(Moment& now) {
    Character& player = now.player;
    if (!now.at(player.nurse2, 0.6f) || !now.offer(wording("(A)身長測る", "(A)Mesure Height"))) return;
    stepOn(player, *player.nurse2);
    player.showTalkText(filled(words("身長{height}cm", "My height is\n{height}cm"),
                               {{"height", formatNumber(Main::GetSincho(player.no), 1)}}));
}

// Stays silent unless the player is at the desk and a reward is waiting, so the refusals below are
// shown only to someone who has something to collect. The reward is handed over only with a living
// principal close by.
void reward(Moment& now) {
    constexpr int rewardReady = 1;
    constexpr float overTheDesk = 1.8f, behindTheChair = 3;
    const auto& missions = now.main.mis1.locked;
    if (!now.at(now.player.principalDesk, overTheDesk) ||
        std::find(missions.begin(), missions.end(), rewardReady) == missions.end())
        return;
    Ref<Character> principal = person(Main::TeacherStartNo + Main::classMax + 1);
    if (!principal || principal->isDead || !now.at(principal->object(), behindTheChair)) {
        // Picks one of two refusals. On a weekend, or at 19:00, the principal counts as out. At
        // 10:00 on a school day, if free and not gone but too far from the player, she is said to
        // be back soon, with her present activity in brackets unless that is free time.
        const bool isInSchool = principal && isFree(*principal) && !principal->isExit && !now.main.isWeekend() &&
                                now.main.isBetween(clockAt(7, 30), clockAt(18));
        if (!isInSchool)
            return now.refuse(wording("校長先生は留守です。学校のある日の\n7時半から18時までいます",
                                      "The principal is out. She is here\n7:30 to 18:00 on school days"));
        const std::string does = principal->state == st::freetime ? "" : activityName(principal->state);
        return now.refuse(words("校長先生はすぐに戻ります", "The principal will be back soon") +
                          (does.empty() ? "" : "\n(" + does + ")"));
    }
    if (now.offer(wording("(A)ミッション報酬受け取り", "(A)Get the mission reward"))) now.main.GetMissionReward();
}

// --- at a computer
/// A random student who fits. Nothing if there is none.
template <class Fits>
Ref<Character> anyPupil(Fits&& fits) {
    // Collects everybody who fits before drawing one, so the choice isn't tied to the order of the
    // list. An empty list gives null, which callers have to check.
    std::vector<Character*> all;
    for (Character& who : everybody())
        if (who.type == student && fits(who)) all.push_back(&who);
    return all.empty() ? nullptr : Ref<Character>(anyOf(all));
}
/// A person who doesn't know a rumour of this kind yet.
Ref<Character> hearerOf(int Relations::* rumour) {
    // A negative number means no rumour yet, so a person who has already heard one of this kind
    // keeps it.
    return anyPupil([&](const Character& who) { return !isPlayer(who) && who.*rumour < 0; });
}
Ref<Character> subjectFor(const Character& hearer) {
    // Leaves out only the hearer. The player can therefore be the subject of the rumour, though
    // never its hearer.
    return anyPupil([&](const Character& who) { return &who != &hearer; });
}

// The seat decides the kind of rumour. The hearer is drawn first, then a subject who is someone
// else, and the hearer stores the subject's number with a random strength from 30 to 69.
void postRumour(Moment& now) {
    constexpr int price = 1000;
    Character& player = now.player;
    if (!player.isSitdown || player.money < price) return;
    const bool isBad = now.at(landmark(now.main.main2, mark::badRumourSeat), 0.6f);
    if (!isBad && !now.at(landmark(now.main.main2, mark::goodRumourSeat), 0.6f)) return;
    player.pose("typing", true);
    const std::string what =
        isBad ? words("(A)悪い噂を流す", "(A)post Bad Rumor") : words("(A)良い噂を流す", "(A)post Good Rumor");
    if (!now.offer(what + priceBehind(price), isBad ? Main::se33 : Main::se22)) return;
    const Ref<Character> hearer = hearerOf(isBad ? &Relations::badRumorNo : &Relations::goodRumorNo);
    const Ref<Character> subject = hearer ? subjectFor(*hearer) : nullptr;
    if (!subject) return;
    // Paid only now that both people are found: if nobody fits, the method has already returned
    // and costs nothing.
    pay(player, price);
    (isBad ? hearer->badRumorNo : hearer->goodRumorNo) = subject->no;
    (isBad ? hearer->badRumorPower : hearer->goodRumorPower) = randomInt(30, 69);
    const std::string told = isBad ? words("{about}の悪い噂を{who}に流した", "{who} received {about}'s bad rumor")
                                   : words("{about}の良い噂を{who}に流した", "{who} received {about}'s good rumor");
    // substr(1) drops the first character of each tag, so the names fit into the sentence.
    player.showMessage(filled(told, {{"who", tag(*hearer).substr(1)}, {"about", tag(*subject).substr(1)}}));
}

// --- at home
void cook(Moment& now) {
    // Puts a random dish on the flame for a fixed price. timer6 blocks a second dish while it is
    // above zero, and cookingFood marks the dish so that loose() in pick_ups.cpp refuses to hand
    // it over until then.
    constexpr int price = 100;
    Character& player = now.player;
    const Ref<Particles> flame = now.main.gas;
    if (Character::isFoods(player.holdItem)) return;  // eats the cooked food before cooking more
    if (!flame || player.timer6 > 0 || player.money < price || !now.at(now.main.pointAt(point::stove), 1.3f)) return;
    if (!now.offer(words("(A)料理", "(A)Cook") + priceBehind(price))) return;
    pay(player, price);
    player.object().setRotation(
        lookYaw(flame->object().position() - player.object().position(), player.object().rotation()));
    const ObjectRef dish = create(anyOf<const char*>(
        {"foods/ham", "foods/cake", "foods/Hambuger", "foods/waffle", "foods/Cheese", "foods/HamEgg"}));
    // A kinematic body isn't moved by gravity or pushes, so the dish stays where it is placed on
    // the flame.
    if (Ref<Body> body = dish->get<Body>()) body->setKinematic(true);
    dish->setPosition(flame->object().position() + vec3(0, 0.05f, 0));
    now.main.cookingFood = dish;
    flame->play();
    player.playSoundLoop(Main::se41);
    player.timer6 = 7;
}

/// True in the player's own home, and in houses where nobody else is.
bool mayBatheIn(const Character& player, const Object& tub) {
    // A tub outside any house is open to everybody. Elsewhere, one other living person in any room
    // of the house is enough to forbid it, unless the player lives there. Dead people don't count.
    const Indoors room = indoorsAt(tub.position());
    return !room || livesIn(player, *room.house) || std::ranges::none_of(Main::chcc, [&](const Ref<Character>& one) {
        return one && one != &player && isAlive(*one) && room.house->roomAt(one->object().position());
    });
}

void bathe(Moment& now) {
    Character& player = now.player;
    if (player.isBath || player.isSitdown || player.isJump) return;
    ObjectRef tub;
    for (size_t place : {point::bath, point::bath0})
        if (now.at(now.main.pointAt(place), 1.3f)) tub = now.main.pointAt(place);
    if (!tub || isTaken(*tub, player) || !mayBatheIn(player, *tub)) return;
    if (!now.offer(wording("(A)風呂に入る", "(A)Take a bath"))) return;
    // The seat is taken before the player moves, and a carried person is set down while the player
    // still stands beside the tub.
    player.seat = takeSeat(player, tub);
    setDownBeside(player, player.object());
    takePose(player, Pose::bathe);
    stepOn(player, *tub);
    constexpr float deep = 0.5f;  // tiny people float: on the bottom they would be invisible
    // The smaller the player, the higher they are lifted: a titan of 0.4 gives 0.5 * 0.6 = 0.3,
    // and 1 or more gives no lift. This has to follow stepOn(), which sets the position anew.
    if (player.titan < 1)
        player.object().setPosition(player.object().position() + vec3(0, deep * (1 - player.titan), 0));
    if (!putOnBathingSuit(player))
        changeInto(player, player.sex ? int(boys::robe) : now.main.caniOS() ? int(girls::robe) : int(girls::swimsuit));
    player.hp = float(player.hpMax);
    player.showTalkText(words("いいお湯だね", "The water is\nnice and warm"));
    if (player.emotion >= 100) return;
    player.emotion += 10;
    player.pointText(words("+10感情", "+10 emotion"), 0xFFFFFF);
}

// --- doors
void houseDoor(Moment& now) {
    const ObjectRef door = now.thing({"0door"});
    if (!door) return;
    // A positive product means the player is on the side the door faces, which is indoors. The two
    // targets below match this: the room point lies 2 ahead of the door and the porch 0.8 behind
    // it, so the next offer is the way back.
    const bool inside = glm::dot(now.player.object().position() - door->position(), door->forward()) > 0;
    if (!now.offer(inside ? wording("(A)外に出る", "(A)go out of house") : wording("(A)家に入る", "(A)enter house")))
        return;
    // Relative to the doorway; the ground beside the porch is lower.
    constexpr vec3 porch(0, 0, -0.8f), room(0.5f, 0, 2);
    goTogether(now.player, door->toWorld(inside ? porch : room));
}

/// The stairs between the player's room and the basement.
void takeStairs(Moment& now) {
    Character& player = now.player;
    if (player.isSleep) return;  // a bed may stand beside the hatch
    // Each hatch has its own name, and the name alone decides the direction.
    const bool down = isCalled(player.triggerItemObj, {"basement"});
    if (!down && !isCalled(player.triggerItemObj, {"basement2"})) return;
    const ObjectRef there = landmark(player.main2, down ? mark::basement : mark::playersRoom);
    if (!there || !now.offer(down ? wording("(A)地下室へ行く", "(A)To the basement")
                                  : wording("(A)部屋へ戻る", "(A)Back to my room")))
        return;
    player.standUp();
    goTogether(player, there->position());
}

/// A door that stays open or shut.
void door(Moment& now) {
    const ObjectRef leaf = now.player.triggerItemObj;
    const Ref<HutDoor> hut = leaf ? leaf->get<HutDoor>() : nullptr;
    if (hut && now.offer(hut->isShut() ? wording("(A)ドアを開ける", "(A)Open the door")
                                       : wording("(A)ドアを閉める", "(A)Close door")))
        hut->turn();
}

// The cabin is passed by value because the routine can outlast the call in cabin(), whose own
// reference is gone by then. The seat is a local of the routine, so it is kept until useCabin()
// has finished. Without a seat nothing happens.
Routine<> visitCabin(Character& player, ObjectRef cabin) {
    const Seat mine = takeSeat(player, cabin);
    if (mine) co_await useCabin(player, cabin);
}

void cabin(Moment& now) {
    Character& player = now.player;
    if (player.isSitdown || player.isSleep || player.isJump) return;
    const std::array girls = {Main::Toilet01Pos, Main::Toilet02Pos, landmark(player.main2, mark::girlsRoom2Cabin)};
    // A span doesn't own its elements, so the array above has to live until the search is done.
    std::span<const ObjectRef> cabins = girls;
    if (player.sex && player.main2) cabins = player.main2->mensToilets;
    auto isHere = [&](const ObjectRef& one) { return now.at(one, 0.8f) && isCabinFree(one, player); };
    // The toilet at this point is tried first, then the cabins in list order; the first one that
    // is near and free wins.
    ObjectRef free = now.main.pointAt(point::toilet);
    if (!isHere(free)) {
        const auto found = std::find_if(cabins.begin(), cabins.end(), isHere);
        free = found != cabins.end() ? *found : nullptr;
    }
    if (!free) return;
    const char button = now.offer(std::string(wording("(A)入る", "(A)Go in")) + orPutDown(player));
    if (button == 'B') return letGo(player);
    if (!button) return;
    player.start(visitCabin(player, free));
}

/// The direction to the school's entrance, from any place near the gate.
float wayToEntrance(vec3 from) {
    // Aims at one point instead of using a fixed direction. From the starting place itself the
    // result is towardsSchool; from 3 metres to its side it turns about 6 degrees inwards. Without
    // the starting place, towardsSchool is used as it is.
    constexpr float farAhead = 27;  // metres ahead of the place where new games begin
    const ObjectRef start = find("/WayPoint/SpawnP");
    return start ? yawOf(start->position() + yaw(towardsSchool) * vec3(0, 0, farAhead) - from) : towardsSchool;
}

void homeAndSchool(Moment& now) {
    Character& player = now.player;
    const bool stands = !player.isSitdown && !player.isSleep && !player.isCrouch;
    // Only leaving home requires standing, so that a player who sits, sleeps or crouches there
    // isn't offered the way to school.
    const bool leaves = stands && now.at(player.home);
    if (!leaves && !now.at(player.spawnp)) return;
    const ObjectRef to = leaves ? player.spawnp : player.home;
    if (!to) return;
    const char button = now.offer(
        (leaves ? words("(A)学校へ行く", "(A)To school") : words("(A)家に帰る", "(A)Go home")) + orPutDown(player));
    if (button == 'B') return letGo(player);
    if (!button) return;
    takePose(player, Pose::stand);
    goTogether(player, to->position());
    // After arriving, the player looks at what is there: the school's entrance, or the way ahead at home.
    if (!carrierOf(player)) player.object().setRotation(yaw(leaves ? wayToEntrance(to->position()) : to->angles().y));
}

/// Calls zombies when the player steps on this place for the first time.
void wakeZombies(Moment& now) {
    // Needs no button press. While noZombie is set the flag stays untouched, so the place can
    // still call them later.
    if (now.main.noZombie || now.main.spawnZ3flag || !now.at(now.main.SpawnZ3)) return;
    now.main.spawnZ3flag = true;
    now.main.spawnZombies(10, now.main.SpawnZ3->position());
}

// An action runs only through these lists, so a new one must be entered here. Doors appear in
// several lists, but spots and all have no action in common.
constexpr Action spots[] = {scales, heightGauge, reward, postRumour, houseDoor, takeStairs},
                 through[] = {houseDoor, door, homeAndSchool}, out[] = {houseDoor, takeStairs, door},
                 all[] = {door, wakeZombies, homeAndSchool, cabin, cook, bathe};
}  // namespace

const Actions actions::places = spots, actions::ways = all, actions::entrances = through, actions::doors = out;
