// Notices when people enter and leave zones, and starts what follows. Zones are recognised by their names.
#include "character/everybody.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "costume/occasions.h"
#include "engine/scene/scene.h"
#include "npc/lockers.h"
#include "player/camera/turn_view.h"
#include "social/company.h"
#include "town/purse.h"
#include "ui/texts.h"
#include "world/markers.h"
#include "world/rides/rides.h"
#include "world/zones.h"

namespace {
void sendFollowersToBuffet(const Visit& here) {
    if (!isPlayer(here.who)) return;
    // The list can hold empty references and the player, and both are passed over. Those who can't
    // pay for a meal, aren't awake or are being carried stay as they are.
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who == &here.who || !comesAlong(*who, here.who) || who->money < mealPrice) continue;
        if (!isAwake(*who) || isCarried(*who, here.who)) continue;
        who->showTalkText(words("ビッフェに行きます", "I'll go to\nthe buffets"));
        who->state = st::buffets;
        who->newGoal();
    }
}

/// Tells the player which locker is theirs, since all look alike.
void tellWhichLocker(const Visit& here) {
    const bool hasLockers = !here.zone.tag().empty();  // the fitting cabin has none
    // The player gets no hint once inOnsen is set or when they know their locker already.
    if (!isPlayer(here.who) || !hasLockers || here.who.inOnsen || knowsOwnLocker) return;
    here.who.showMessage(here.who.sex ? words("あなたのロッカーは一番奥", "Your locker is the last one, at the far end")
                                      : words("あなたのロッカーは窓側の列、奥から3番目",
                                              "Your locker is in the row by the windows,\nthird from the far end"));
}

void leavePhotoBooth(const Visit& here) {
    if (isPlayer(here.who)) here.who.main->inPrecra = false;
}

// --- behind the counter of a stand

int standOf(const Visit& here) {
    const auto& stands = here.who.main->standStores;
    // Stands are matched by their clerk area, and empty entries are skipped. The result is the
    // index in standStores, so the third stand gives 2 and a zone without a stand gives -1.
    const auto found =
        std::ranges::find_if(stands, [&](const Ref<Store>& stand) { return stand && stand->clerkArea == here.zone; });
    return found == stands.end() ? -1 : int(found - stands.begin());
}

/// Explains the stand to a player who stays behind its counter, and turns the view to the guests.
Routine<> explainStand(Character& player, int stand) {
    co_await seconds(1.5);
    // The player may have walked on during the wait, or gone to another stand. Then the number
    // differs and nothing is shown.
    if (player.main->playerStandStoreNo != stand || !isSteered(player)) co_return;
    // Only a player who stands still is turned, so the view doesn't swing round while they walk.
    if (player.speed <= 0) turnView(player, yawOf(player.main->standStores[size_t(stand)]->object().forward()));
    const Main& main = *player.main;
    // A school day at noon gives the first message and a weekend at 6:30 the second. A school day
    // at 20:00 or a weekend at 10:00 gives the third, with the earnings.
    const bool areGuestsAtSchool = !main.isWeekend() && main.isBetween(clockAt(6), clockAt(18)),
               areOnTheirWay = main.isWeekend() && main.isBetween(clockAt(6), clockAt(7, 30));
    if (areGuestsAtSchool)
        player.showMessage(words("ここに立つと、あなたが売り子。\n学校のある日、お客さんは18時から来る",
                                 "You mind this stand now. On school days\nguests come from 18:00 on"));
    else if (areOnTheirWay)
        player.showMessage(words("ここに立つと、あなたが売り子。\n最初のお客さんは7時半ごろに来る",
                                 "You mind this stand now. The first\nguests come at about 7:30"));
    else
        player.showMessage(
            filled(words("ここに立つと、あなたが売り子。お客さんの\n注文の品を選ぶと、{least}から{most}もらえる",
                         "You mind this stand now: choose what a guest\nasks for, and you earn {least} to {most}"),
                   {{"least", priceText(leastForSweets)}, {"most", priceText(mostForSweets)}}));
}

void mindStand(const Visit& here) {
    int& minded = here.who.main->playerStandStoreNo;
    // The order matters: a stand already minded is kept, and only then is the new number stored
    // through the reference. If standOf finds none it stores -1, which still means no stand.
    if (!isPlayer(here.who) || minded != -1 || (minded = standOf(here)) < 0) return;
    // The routine gets the character and the number, not the Visit, which is a temporary of
    // onTouch and is gone when the wait ends.
    here.sensor.start(explainStand(here.who, minded));
}

void leaveStand(const Visit& here) {
    int& minded = here.who.main->playerStandStoreNo;
    // Only leaving the minded stand ends the work. With stand 2 minded, leaving the area of stand
    // 0 changes nothing.
    if (isPlayer(here.who) && minded == standOf(here)) minded = -1;
}

// --- all zones

struct Zone {
    const char* name;
    bool Places::* flag = nullptr;  ///< true while somebody is in the zone
    // Either may be null, and the sensor tests before it calls.
    OnWay entered = nullptr, left = nullptr;
    bool isClosedToZombies = false;
};
// Names must equal those of the scene's objects. A new zone needs only a row here, with a flag,
// functions or both.
constexpr Zone zones[] = {
    {"beach", &Places::inBeach, nullptr, fetchBag},
    {"shrine", &Places::inShrine, nullptr, fetchBag},
    {"ski", &Places::inSki, nullptr, leaveSlope},
    {"amuse", &Places::inAmuse},
    {"island", &Places::inIsland},
    {"indoors", &Places::isIndoors},
    {"onsen", &Places::inOnsen, enterHotSpring, leaveHotSpring},
    {"onsen2", &Places::inOnsen2, enterBath, leaveBath},
    {"onsen3", &Places::inOnsen3, enterBath, leaveBath},
    {"buffets", &Places::inBuffets, sendFollowersToBuffet},
    {"clerkArea", nullptr, mindStand, leaveStand},
    {"tennisCourt", &Places::inTennisCourt, takeRacket, putRacketAway},
    {"inBatterBox", nullptr, enterBattersBox, leaveBattersBox},
    {"inPrikura", nullptr, nullptr, leavePhotoBooth},
    {"MensToiletArea", &Places::inMensToilet, nullptr, nullptr, true},
    {"WomensToiletArea", &Places::inWomensToilet, nullptr, nullptr, true},
    {"DressingArea", &Places::inDressingArea, tellWhichLocker, nullptr, true},
    {"BasementArea", &Places::inBasement, nullptr, nullptr, true},
    {"poolInTrigger", nullptr, enterPool, leavePool, true},
    {"waterCollider", &Places::inWater, enterPool, nullptr, true},
    {"swimCollider", &Places::isSwim, enterDeepWater, nullptr, true},
};

// Gives null for a name without a row, and the sensor then ignores the touch.
const Zone* zoneNamed(Name name) {
    for (const Zone& zone : zones)
        if (name == zone.name) return &zone;
    return nullptr;
}

// --- rooms of the others

/// True if the player can't enter this restroom or changing room: it is for the other sex, or they come on a vehicle.
/// Passengers and carried players aren't stopped.
bool isShut(const Character& player, const Object& zone) {
    // A zone without a tag is open to both sexes. Main::Auto switches the whole check off.
    if (zone.tag().empty() || Main::Auto) return false;
    // Comes before the comparison of sexes, so a driver is stopped at the rooms of their own sex
    // as well.
    if (isDriving(player)) return true;
    return zone.tag() == roomsFor(!player.sex) && !carrierOf(player) && !player.object().parent();
}

/// Puts the player back outside the door. False if they are farther in, or between two such rooms: then they have come
/// by another way and may stay.
bool turnBack(Character& player, const Touch& touch) {
    constexpr float threshold = 1, step = 0.3f;
    const Object& zone = *touch.otherObject;
    vec3 at = zone.toLocal(player.object().position());
    const vec3 half = touch.other->size / 2.f;
    // Depth behind the nearest wall on each axis, negative while the player's origin is still
    // outside the box.
    const float x = half.x - std::abs(at.x), z = half.z - std::abs(at.z);
    if (std::min(x, z) > threshold) return false;
    float& along = x < z ? at.x : at.z;
    // Pushes out through the nearer wall, on the side the player is on. With a half width of 2 and
    // at.x = -1.8 the depth is 0.2, so at.x becomes -1.8 - (0.2 + 0.3) = -2.3, which is 0.3
    // outside. A negative depth counts as 0, so the push is outward even then.
    along += std::copysign(std::max(std::min(x, z), 0.f) + step, along);
    const vec3 outside = zone.toWorld(at);
    // The next room would send the player back into this one.
    for (const Ref<Collider>& next : touchingSphere(outside, step / 2, ~0u))
        if (next->trigger && isShut(player, next->object())) return false;
    if (player.isMobile) {  // leaves the door free
        constexpr float itsLength = 1.5f;
        // The vehicle is moved before the player gets off, while it is still theirs to move.
        player.MobileCC->move(normalized(outside - player.object().position()) * itsLength);
        getOff(player);
    } else {
        stepOff(player);
        player.object().setPosition(outside);
    }
    // Stops the walk, which would otherwise lead straight back to the door.
    player.going = vec3(0);
    // A driver at a room of their own sex is turned back without the words about the other sex.
    if (zone.tag() != roomsFor(!player.sex)) return true;
    player.showTalkText(words("立入禁止", "off limits"));
    player.showMessage(player.sex ? words("こちらは女子用です", "This side is for girls")
                                  : words("こちらは男子用です", "This side is for boys"));
    return true;
}

/// The zone sensor of a person.
class water final : public Component {
public:
    static constexpr uint32_t hears = seesZones;
    // The sensor may sit on a child object, so the person is looked up at the root.
    void onStart() override { who_ = object().root()->get<Character>(); }
    void onTouch(const Touch& touch) override {
        if (!touch.trigger || !isInPlay(touch)) return;
        // A player who is put back outside has not entered: neither the flag nor the zone's
        // function is touched. If turnBack declines, the visit goes on as usual.
        if (isPlayer(*who_) && isShut(*who_, *touch.otherObject) && turnBack(*who_, touch)) return;
        const Zone* zone = zoneNamed(touch.otherObject->name());
        // Relies on the order of the types: zombie and every type after it are kept out.
        if (!zone || (zone->isClosedToZombies && who_->type >= zombie)) return;
        if (zone->flag) (*who_).*zone->flag = true;
        if (zone->entered) zone->entered({*who_, *touch.otherObject, touch.other, *this});
    }
    void onTouchEnd(const Touch& touch) override {
        // Neither isShut nor isClosedToZombies is asked here. A person who became a zombie inside
        // still has the flag cleared, and a left function can run without its entered function
        // having run.
        const Zone* zone = isInPlay(touch) ? zoneNamed(touch.otherObject->name()) : nullptr;
        if (!zone) return;
        if (zone->flag) (*who_).*zone->flag = false;
        if (zone->left) zone->left({*who_, *touch.otherObject, touch.other, *this});
        // Comes last, when the flag is already cleared and the zone's own function has finished.
        dressForPlace(*who_);
    }

private:
    // Both callbacks must ask this before they use who_, which is empty until onStart has run and
    // if the root has no Character.
    bool isInPlay(const Touch& touch) const { return touch.otherObject && who_ && who_->main; }
    Ref<Character> who_;
};
ComponentType<water> type("ZoneSensor");
}  // namespace
