// Clubs and lessons in a room or in the garden: music, cooking, plants, games, karate, tea.
#include "character/bystanders.h"
#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "npc/doing.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

bool isOutside(vec3 place, vec3 room) {
    constexpr vec3 eyes{0, 1.4f, 0};
    return lineBlocked(room + eyes, place + eyes);
}

bool isTakenUp(vec3 place, float within, const Character& but) {
    if (isAnybodyAt(place, within, but)) return true;
    for (const Character& who : everybody()) {
        const bool comes = &who != &but && !who.isGoal && !who.isGoal2 && who.speed > 0 && !who.object().parent();
        if (comes && flatDistance(who.goalPos, place) < within && std::abs(who.goalPos.y - place.y) < 1) return true;
    }
    return false;
}

vec3 drawFreePlace(const Character& who, vec3 middle, const std::function<vec3()>& draw) {
    constexpr float apart = 0.9f;  // keeps people from standing face to face
    vec3 place = draw();
    for (int tries = 0; tries < 8 && (isOutside(place, middle) || isTakenUp(place, apart, who)); tries++)
        place = draw();
    return place;
}

Routine<bool> gather(Character& who, ObjectRef place, std::string club, std::string lesson) {
    who.stackPoint = 0;
    who.showTalkText(who.taikuNo ? lesson : club);
    who.standUp();
    if (!place) co_return false;
    while (!co_await who.walkNear(place->position())) co_await who.scaledWait(1, 3);
    who.goalBias = vec3(0);
    if (isOutside(who.object().position(), place->position())) co_await who.walkNear(place->position());
    who.showTalkText("");
    co_return true;
}

namespace {
/// Goes to another place nearby for a while.
Routine<> potter(Character& who, vec3 around, float within) {
    while (who.isCommunicate) co_await nextFrame();
    who.goalBias = vec3(0);
    who.standUp();
    co_await who.walkNear(drawFreePlace(who, around, [&] { return who.getEscapePos(around, within); }));
    who.personalSpace();
    co_await who.scaledWait(6, 10);
}

/// Work at the edge of a table or a flower bed.
struct Work {
    const char* movement;
    float height;  ///< height of the edge
    float feet;    ///< distance between the feet and the edge
    float reach;   ///< metres within which the person looks for an edge
};
constexpr Work cook{"Cook", 0.7f, 0.3f, 2}, waterFlowers{"Water", 0.25f, 0.45f, 8};

/// Works at the nearest free edge near `around`, facing it.
Routine<> work(Character& who, vec3 around, const Work& work) {
    const vec3 low{0, work.height, 0}, high{0, 1.2f, 0};
    constexpr float elbowRoom = 0.65f;
    Hit edge;
    for (int turn = 0; turn < 360; turn += 45) {
        const vec3 way = yaw(float(turn)) * vec3(0, 0, 1);
        const Hit hit = castRay(around + low, way, edge ? edge.distance : work.reach);
        if (!hit || std::abs(hit.normal.y) > 0.1f || castRay(around + high, way, hit.distance + 0.4f)) continue;
        const vec3 place = hit.point + hit.normal * work.feet - low;
        if (!isTakenUp(place, elbowRoom, who)) edge = hit;
    }
    if (!edge || !co_await who.walkNear(edge.point + edge.normal * work.feet - low)) co_return;
    who.LookAtNow(edge.point - edge.normal);
    who.pose(work.movement, true);
    co_await who.scaledWait(12, 20);
    who.pose(work.movement, false);
}

/// Puts a thing on the floor within reach.
void layBeside(const Character& who, const ObjectRef& thing) {
    if (!thing) return;
    const Object& owner = who.object();
    thing->setParent(nullptr);
    const vec3 by = owner.right() * 0.75f - owner.forward() * 0.25f;
    thing->setPose(owner.position() + by + vec3(0, 0.06f, 0),
                   lookRotation(owner.forward(), owner.rotation(), {0, 1, 0}));
}

/// Plays the guitar, held in front of the chest with its neck to the left.
Routine<> strum(Character& who) {
    if (!who.tempItem || !who.anim || !isFree(who)) co_return;
    constexpr CarryPlace beforeChest{Bone::spine, {0.08f, -0.03f, 0.19f}, {-0.93f, 0.36f, 0}, {0, 0, 1}};
    hang(who.tempItem, who.anim->bone(beforeChest.bone), beforeChest);
    who.pose("Guitar", true);
    who.playSound("guitar");
    co_await who.scaledWait(12, 20);
    who.pose("Guitar", false);
    who.itemEquipTorso(who.tempItem);
}

/// The nearest person who is training, too.
Ref<Character> opponentOf(const Character& who) {
    Ref<Character> found;
    float least = 5;
    for (Character& other : everybody()) {
        const float far = glm::distance(other.object().position(), who.object().position());
        if (other.no == who.no || other.state != who.state || far >= least || !isFree(other)) continue;
        found = other;
        least = far;
    }
    return found;
}

/// Brings both to a distance of one and a half arms, face to face.
Routine<Ref<Character>> faceOpponent(Character& who) {
    Ref<Character> other = opponentOf(who);
    if (!other) co_return nullptr;
    const vec3 there = other->object().position(), apart = who.object().position() - there;
    if (glm::length(apart) > 1.7f) co_await who.walkNear(there + normalized(apart) * 1.2f);
    if (!other) co_return nullptr;
    who.LookAtNow(other->no);
    if (!isFree(*other) || !other->anim || !other->anim->playing("idle")) co_return nullptr;
    other->LookAtNow(who.no);
    co_return other;
}
}  // namespace

Routine<> takeInGoodPart(Character& who, float after) {
    co_await seconds(double(after));
    co_await who.gesture("damage");
    co_await seconds(0.3);
    if (isFree(who)) co_await who.gesture("Greet");
}

Routine<> Character::stateCookingClub() {
    speed = randomFloat(1.4f, 1.6f);
    if (!co_await gather(*this, landmark(main2, mark::cookingRoom),
                         words("調理部へ行きます", "I'll go to\n the cooking club"),
                         words("調理の授業へ行きます", "I'll go to\n the cooking class")))
        co_return goOnWith(st::freetime);
    putDownBag();
    const vec3 kitchen = object().position();
    for (;;) {
        co_await potter(*this, kitchen, chance(0.5f) ? 2.f : 4.f);
        co_await work(*this, object().position(), cook);
    }
}

Routine<> Character::stateGardeningClub() {
    speed = randomFloat(2, 2.2f);
    if (!co_await gather(*this, landmark(main2, mark::flowerBeds),
                         words("園芸部へ行きます", "I'll go to\n the gardening club"),
                         words("園芸の授業へ行きます", "I'll go to\n the gardening class")))
        co_return goOnWith(st::freetime);
    putDownBag();
    takeTool(*this, "WaterCan");
    const vec3 beds = object().position();
    for (;;) {
        co_await potter(*this, beds, chance(0.5f) ? 2.f : 4.f);
        co_await work(*this, object().position(), waterFlowers);
    }
}

Routine<> Character::stateMusicClub() {
    constexpr size_t instrument = 5, pianoStool = 25;
    speed = randomFloat(1.4f, 1.6f);
    if (!co_await gather(*this, landmark(main2, mark::musicRoom),
                         words("音楽部へ行きます", "I'll go to\n the music club"),
                         words("音楽の授業へ行きます", "I'll go to\n the music class")))
        co_return goOnWith(st::freetime);
    putDownBag();
    ::destroy(tempItem);
    tempItem = create(main->gameItems[instrument]);
    itemEquipTorso(tempItem);
    const vec3 room = object().position();
    for (;;) {
        Seat stool;
        if (chance(0.1f) && pianoStool < main2->libChairs.size()) stool = takeSeat(*this, main2->libChairs[pianoStool]);
        if (stool && co_await walkTo(stool.place)) {
            sitDown(*stool.place);
            pose("SitDown", false);
            pose("Piano", true);
            playSound("piano");
            layBeside(*this, tempItem);
            co_await scaledWait(12, 20);
            pose("Piano", false);
            itemEquipTorso(tempItem);
        }
        stool.giveBack();
        co_await potter(*this, room, 2);
        if (chance(0.7f)) co_await strum(*this);
    }
}

Routine<> Character::stateGameClub() {
    speed = randomFloat(1.4f, 1.6f);
    const std::string going = words("ゲーム研究会へ行きます", "I'll go to\n the game club");
    if (!co_await gather(*this, find("/WayPoint/game"), going, going)) co_return goOnWith(st::freetime);
    putDownBag();
    const vec3 room = object().position();
    for (;;) {
        while (isCommunicate) co_await nextFrame();
        Seat seat;
        const bool strolls = chance(0.3f);
        for (size_t i : {10, 31, 32, 33, 34, 35, 36})
            if (!strolls && !seat && i < Main::freeSeat.size()) seat = takeSeat(*this, Main::freeSeat[i]);
        if (!seat || !co_await walkTo(seat.place)) {
            seat.giveBack();
            co_await potter(*this, room, 4);
            continue;
        }
        showTalkText(words("楽しい", "It's fun."));
        sitDown(*seat.place);
        takePose(*this, Pose::type);
        co_await stay(*this, 20, 50);
        showTalkText("");
        while (!chance(0.3f)) co_await stay(*this, 6, 10);
        standUp();
        seat.giveBack();
        co_await potter(*this, room, 4);
    }
}

Routine<> Character::statekarateClub() {
    speed = randomFloat(1.4f, 1.6f);
    if (!co_await gather(*this, find("/WayPoint/karate"), words("空手部へ行きます", "I'll go to\n the karate club"),
                         words("空手の授業へ行きます", "I'll go to\n the karate class")))
        co_return goOnWith(st::freetime);
    const vec3 mats = object().position();
    for (;;) {
        while (isCommunicate) co_await nextFrame();
        const int move = randomInt(0, 9999);
        if (move > 5500) {
            showTalkText("");
            co_await potter(*this, mats, 2);
            continue;
        }
        const Ref<Character> opponent = co_await faceOpponent(*this);
        if (move <= 1000) showTalkText(words("せいや", "Seiyah!"));
        playSound(Main::se27);
        if (opponent) opponent->start(takeInGoodPart(*opponent, 0.3f));
        co_await gesture(move <= 1000 ? "Nage" : move <= 2500 ? "Punch" : move <= 4000 ? "Kick2" : "Kick");
        co_await scaledWait(6, 10);
    }
}

/// The tea ceremony: guests kneel in a row, and the host kneels in front of them.
Routine<> Character::stateSadouClub() {
    ObjectRef row = landmark(main2, mark::teaRow);
    if (!row) co_return goOnWith(st::freetime);
    const bool host = mySadohNo < 0;
    speed = host ? 5 : randomFloat(2.5f, 3);
    const vec3 place = row->position() + (host ? vec3(-2, 0, 2.2f) : vec3(-0.9f * float(mySadohNo), 0, 0));
    const quat turn = yaw(host ? 180 : 0);
    while (!co_await move(place, turn)) co_await scaledWait(1, 3);
    putDownBag();
    for (;; co_await seconds(2)) {
        if (isCommunicate) continue;
        showTalkText("");
        object().setPose(place, turn);
        if (!isAnime("Seiza")) takePose(*this, Pose::seiza);
    }
}
