// Changing shoes, at the beginning and end of a school day.
#include "character/character.h"
#include "character/claims.h"
#include "character/everybody.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "npc/doing.h"
#include "npc/homes.h"
#include "npc/lockers.h"
#include "ui/texts.h"

namespace {
Routine<> cryForBag(Character& who);
Routine<bool> fetchBag(Character& who);

constexpr int staffLocker = 8;
int lockerOf(const Character& who) { return who.type == student ? Character::getMyClassNo(who.no) - 1 : staffLocker; }
/// The door of a locker with eight pairs of shoes, four above four. Each is shared by every eighth person.
struct ShoeDoor {
    ObjectRef locker, door;
    vec3 hinge{0};  ///< its left edge
    explicit ShoeDoor(const Character& who) {
        const int number = who.no % 8 + 1;
        locker = find("/SCHOOL_ALL/SCHOOL_EQUIP/shoesLocker (" + std::to_string(lockerOf(who)) + ")");
        if (locker) door = locker->childNamed("door" + std::to_string(number));
        if (!door) logNote("#" + std::to_string(who.no) + "ob is null");
        hinge = {-0.78f + 0.39f * float((number - 1) % 4), 0, 0.2f};
    }
    vec3 front() const { return locker->toWorld(hinge + vec3(0.2f, 0, 0.5f)); }
};

void putOnShoes(Character& who, bool indoors) {
    who.shoes = indoors;
    if (who.main) wearDayClothes(who);
}

/// True if somebody nearby is already saying this, so that a crowd doesn't repeat it.
bool isSaidNear(const Character& who, const std::string& text) {
    constexpr float earshot = 8;
    return std::any_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& other) {
        return other && other != &who && other->fukidasi && other->fukidasi->text() == text &&
               glm::distance(other->object().position(), who.object().position()) < earshot;
    });
}
}  // namespace

Routine<> changeShoes(Character& who, bool indoors, float dawdles) {
    ShoeDoor mine(who);
    if (mine.door) {
        const vec3 place = mine.front();
        who.standUp();
        // People who can't get there change where the path ends.
        if (!co_await who.walkNear(place)) logNote("#" + std::to_string(who.no) + " changes shoes far from the locker");
        who.personalSpaceMini();
        who.LookAtNow(mine.door->toWorld(mine.hinge));
        OpenLocker open(mine.door, mine.hinge, -90);
        co_await who.scaledWait(dawdles, dawdles);
        if (who.anim) who.anim->trigger("Pickup");
        co_await seconds(0.6);  // until the hands are at the feet
        putOnShoes(who, indoors);
        co_await seconds(0.6);
    }
    const std::string text =
        indoors ? words("上履きにチェンジ", "I changed \nmy shoes") : words("上履きをチェンジ", "Shoes change");
    if (!isSaidNear(who, text)) who.showTalkText(text);
    if (!mine.door) putOnShoes(who, indoors);
}

bool wearsOthersShoes(const Character& who) {
    if (!isOfSchool(who.type) || who.type == clerk || who.main->isWeekend()) return false;
    return who.shoes != who.main->isBetween(clockAt(7), clockAt(18));
}

Routine<> changeShoesOnTheWay(Character& who) {
    constexpr float near = 12, storey = 2;
    const ShoeDoor mine(who);
    const vec3 way = mine.door ? mine.front() - who.object().position() : vec3(0);
    if (!mine.door || flatLength(way) > near || std::abs(way.y) > storey) co_return putOnShoes(who, true);
    who.goalBias = vec3(0);
    co_await changeShoes(who, true, 0);  // the leader is waiting
}

Routine<> Character::stateGotoGate() {
    if (!isOfSchool(type)) co_return goOnWith(st::freetime);
    if (type == student && !isPlayer(*this)) {
        if (!myBag) showTalkText(words("カバンが無い！", "My bag \nis gone!"));
        takeBag();
    }
    if (shoes == 0 && type != clerk) {
        ShoeDoor mine(*this);
        if (mine.door) {  // waits at a distance until it is this person's turn
            bool northward = type != student || lockerOf(*this) == 2 || lockerOf(*this) == 3;
            vec3 queue = mine.door->position() + vec3(3, 0, float(no % 6) * (northward ? -0.4f : 0.4f));
            co_await gotoPos({queue.x, 0, queue.z});
        }
        co_await changeShoes(*this, true);
    }
    goOnWith(st::gotoSchool);
}

Routine<> Character::stateGotoGate2() {
    goal = nullptr;
    co_await scaledWait(2, 8);
    if (type == student && !holdItem && !holdItem2 && !isBagAtHome(*this)) {
        // At the place where the club meets.
        const bool leftIt = !isPlayer(*this) && myBag && myBag->isOn() && !myBag->parent();
        co_await walkTo(leftIt ? myBag : main->getMyDesk(no));
        if (isPlayer(*this) || co_await fetchBag(*this))
            takeBag();
        else
            co_await cryForBag(*this);
        co_await sayGoodbye();
    }
    if (shoes == 1) {
        co_await scaledWait(2, 4);
        co_await changeShoes(*this, false);
        co_await scaledWait(2, 4);
    }
    co_await sayGoodbye();
    goOnWith(st::freetime);
}

namespace {
/// Cries because the bag is gone. People who see it come to console.
Routine<> cryForBag(Character& who) {
    who.showTalkText(words("カバンが無い！", "My bag \nis gone!"));
    co_await seconds(2);
    {
        Holding still(who, &Character::wait);
        who.pose("APPREHENDED", true);
        co_await seconds(2);
        who.start(who.EmotionMarkMoving("Namida"));
        for (Character& friendly : everybody()) {
            if (friendly.zomFlag || friendly.sleep || !friendly.lookable(who.no, 10)) continue;
            friendly.reportNo = who.no;
            friendly.goalPos = who.object().position();
            friendly.newGoal0(st::Call, nullptr);
            friendly.showTalkText(words("まじで？", "That's \ntoo bad."));
        }
        co_await who.scaledWait(12, 12);
        co_await seconds(3);
    }
    who.pose("APPREHENDED", false);
    who.emotion -= 50;
    who.pointText(Main::TL("-50emotion"), 0x0000FF);
}

/// Takes the bag back from the thief, or from beside the thief's desk. False if it is out of reach.
Routine<bool> fetchBag(Character& who) {
    if (!who.myBag) co_return false;
    const Ref<Character> thief = holderOf(who.myBag), player = person(Character::playerNo);
    const ObjectRef place = thief ? ObjectRef(thief->object()) : who.myBag->parent();
    if (!place || place == who.myDesk) co_return true;
    who.showTalkText(words("カバンが無い！", "My bag \nis gone!"));
    co_await who.scaledWait(3, 3);
    constexpr float arm = 2, inSight = 30;  // metres
    auto distance = [&] { return glm::distance(place->position(), who.object().position()); };
    for (int tries = 0; tries < 4 && place && distance() > arm && distance() < inSight; tries++)
        co_await who.walkNear(place->position());
    if (thief && distance() > arm && holderOf(who.myBag) == thief) co_return false;
    if (player && (thief == player || (place == player->myDesk && who.lookable(player->no, 10)))) {
        who.takeBag();
        who.LookAtNow(player->no);
        who.showTalkText(words("ゆるせない！", "I'll never forgive you"));
        co_await who.scaledWait(3, 3);
    }
    co_return true;
}
}  // namespace
