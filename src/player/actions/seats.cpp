// Seats and beds. The player reserves a place like everybody else, and keeps it until they walk away.
#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "core/lessons.h"
#include "engine/base/one_of.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "npc/activities.h"
#include "npc/requests.h"
#include "player/actions/actions.h"
#include "player/item_getter.h"
#include "social/closeness.h"
#include "social/company.h"
#include "social/conversations.h"
#include "town/errands.h"
#include "town/furniture.h"
#include "ui/missions.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/scenery/building.h"

namespace {
constexpr float reach = 1, reachAhead = 1.4f;  ///< metres; a seat in front counts from one step farther away

bool isAhead(const Character& player, vec3 place) {
    return glm::dot(normalized(place - player.object().position()), player.object().forward()) > 0.7f;
}

/// Remembers this place if it is nearer than the best one so far, in reach and free.
void consider(const Character& player, const ObjectRef& place, ObjectRef& best) {
    if (!place || place->getAbove<Character>()) return;  // somebody is carrying it
    const auto away = [&](const ObjectRef& one) {
        const vec3 at = one->position();
        return glm::distance(at, player.object().position()) - (isAhead(player, at) ? reachAhead - reach : 0);
    };
    if (away(place) >= (best ? std::min(away(best), reach) : reach) || !mayComeFirst(*place, player)) return;
    if (!isBehindWall(player, place->position())) best = place;
}

bool isPlaced(const ObjectRef& thing, std::string_view kind) {
    return isFurniture(thing) && !thing->parent() && thing->name().startsWith(kind);
}

/// The seat in reach, also if the player touches only a part of it.
ObjectRef seatAtHand(const Moment& now) {
    const ObjectRef thing = now.thing();
    const ObjectRef seat = now.thing({"0sofa"}) ? thing->parent() : thing;
    const bool known = seat && (seat != thing || seat->get<chair>() || isPlaced(seat, "kaguChair"));
    return known && mayComeFirst(*seat, now.player) ? seat : nullptr;
}

/// The seat that was in reach when (A) went down. A running player may have passed it when the button is released.
struct Chosen {
    ObjectRef seat;
    double at = 0;

    ObjectRef among(const Moment& now, const ObjectRef& nearest) {
        constexpr double moment = 0.25;
        constexpr float near = 2;
        if (nearest && now.hold('A')) {
            seat = nearest;
            at = timeNow();
        }
        const bool counts = !nearest && now.main.buttonA() && timeNow() - at < moment && now.at(seat, near);
        return counts && mayComeFirst(*seat, now.player) ? seat : nearest;
    }
} chosen;

/// Invites a nearby partner to the next seat of a bench, unless one of the two is disguised. Afterwards they only
/// follow the player if they did before.
void invite(Character& player) {
    constexpr float near = 4;
    Ref<Character> lover = person(player.lover);
    if (!lover || !isFree(*lover) || lover->isSitdown || lover->state == st::FollowMe ||
        !may(Closeness::court, player, *lover) || Character::unknown(player.no) || Character::unknown(lover->no) ||
        apart(*lover, player) > near)
        return;
    lover->leaderNo = -1;
    lover->state = st::FollowMe;
    lover->headFor(player.seat.place);
    lover->goalNo = player.no;
    lover->newGoal();
}

/// The seats near the player. The world has more than a hundred, and they seldom move, so the list is renewed only now
/// and then.
const std::vector<ObjectRef>& seatsRound(const Moment& now) {
    constexpr float wide = 3, step = wide - reachAhead;
    constexpr double often = 0.5;
    static std::vector<ObjectRef> near;
    static vec3 from(0);
    static double since = 0;
    static Ref<Character> whose;  // another player means that a new game has begun
    Character& player = now.player;
    const vec3 here = player.object().position();
    if (whose == &player && glm::distance(here, from) < step && timeNow() < since + often) return near;
    near.clear();
    whose = &player, from = here, since = timeNow();
    auto add = [&](const ObjectRef& place) {
        if (place && glm::distance(place->position(), here) < wide) near.push_back(place);
    };
    add(player.myChair);
    for (const auto* chairs : {&Main::freeSeat, &now.main.CafeChair})
        for (const ObjectRef& chair : *chairs) add(chair);
    if (person(Main::shopperNo)) add(now.main.getMyDesk(Main::shopperNo));
    if (player.main2)
        for (const auto* chairs : {&player.main2->libChairs, &player.main2->CouncilChairs, &player.main2->SeaChairs,
                                   &player.main2->BuffetsChairs})
            for (const ObjectRef& chair : *chairs) add(chair);
    for (size_t spot : {point::sofa2, point::sofa0, point::sofa1, point::sofa3, point::desk, point::seat,
                        point::dressing, point::shop})
        add(now.main.pointAt(spot));
    return near;
}

/// Tells the player whose desk this is, since all look alike and lessons only count at the player's own.
void tellWhoseDesk(Character& player, const ObjectRef& place) {
    if (player.main->isWeekend()) return;
    for (const Character& one : everybody())
        if (one.type == student && &one != &player && one.myChair == place)
            return player.showMessage(filled(words("ここは{name}の席。\n歩く人のボタンの「自分の席」で自分の席へ",
                                                   "{name} has this seat.\nThe walker takes you to yours"),
                                             {{"name", Character::getName(one.no)}}));
}

/// The reason why the player can't sleep in this bed; empty if they can. Guests leave without being asked.
std::string whyNoSleep(const Character& player, const Object& bed) {
    constexpr float beside = 3;
    const Indoors room = indoorsAt(bed.position());
    const Building* others = room && room.house->isHome && !livesIn(player, *room.house) ? room.house : nullptr;
    const auto because = [](std::string_view reason, const Character& who) {
        return filled(std::string(reason), {{"name", Character::getName(who.no)}});
    };
    if (const Ref<Character> owner = person(takenBy(bed, player)))
        return because(words("{name}のベッドだ", "{name} has this bed"), *owner);
    for (const Ref<Character>& one : Main::chcc) {
        if (!one || one == &player || one->isExit) continue;
        const vec3 there = belowHips(*one);
        if (others && others->roomAt(there) && livesIn(*one, *others))
            return because(words("{name}が家にいる", "{name} is at home"), *one);
        const bool isHere = room ? room.holds(there) : glm::distance(there, bed.position()) < beside;
        if (!isHere) continue;
        if (one->isDead) return because(words("{name}が死んでいる", "{name} lies dead"), *one);
        const bool leaves = comesAlong(*one, player) || comesWhenCalled(*one, player);
        if (!leaves && !liesInBed(*one) && !isNurseOf(*one, player))
            return because(words("{name}がそばにいる", "{name} is around"), *one);
    }
    return {};
}

/// The bed in reach.
ObjectRef bedFor(const Moment& now) {
    const Character& player = now.player;
    if (player.isSleep || player.isJump || isFurniture(player.holdItem)) return nullptr;
    ObjectRef bed;
    if (now.thing({"0bed"}))
        bed = now.thing()->parent();
    else if (isPlaced(now.thing(), "kaguBed"))
        bed = now.thing();
    if (bed && isBehindWall(player, bed->position())) bed = nullptr;
    for (size_t home : {point::bed2, point::bed}) consider(player, now.main.pointAt(home), bed);
    return bed;
}

/// True if the player faces a bed, and so doesn't mean a chair behind them.
bool facesBedInstead(const Moment& now, const Object& seat) {
    const auto aheadOf = [&](const Object& place) {
        return glm::dot(normalized(flat(place.position() - now.player.object().position())),
                        now.player.object().forward());
    };
    if (aheadOf(seat) > 0) return false;
    const ObjectRef bed = bedFor(now);
    return bed && aheadOf(*bed) > 0;
}

void sit(Moment& now) {
    Character& player = now.player;
    if (player.isSitdown || player.isSleep || player.isJump || player.isBath || player.isPoseDanceAnime) return;
    if (isFurniture(player.holdItem)) return;  // furniture is put down between the others
    ObjectRef place = seatAtHand(now);
    const ObjectRef own = player.myChair;
    for (const ObjectRef& one : seatsRound(now)) consider(player, one, place);
    place = chosen.among(now, place);
    if (!place || facesBedInstead(now, *place)) return;
    // (B) takes over what (A) would do without the seat.
    const ObjectRef dish = player.holdItem ? nullptr : onTableBefore(*place);
    const bool isLaden = hasBurden(player);
    std::string text(wording("(A)座る", "(A)Sit down")), other(dish ? pickUpLine(dish) : itemMenuLine(player));
    if (isLaden)
        text += orPutDown(player);
    else if (!other.empty())
        text += "\n" + onButton('B', other);
    const char button = now.offer(isLaden ? text : leaveB(player, text));
    if (button == 'B') return isLaden ? letGo(player) : dish ? pickUp(player, dish) : openItemMenu(now);
    if (!button) return;
    player.seat = comeFirst(player, place);
    if (!player.seat) return;
    setDownBeside(player, *place);
    settle(player, *place);
    if (place->name() == "loungeChair") lookFromHead(player);
    if (place->name() == "kaguChair6") lookFromBeside(player, *place);
    orderAtTable(player, *place);
    if (place == own) {
        // Degrees; from straight behind, the person at the next desk would hide the player and the blackboard.
        constexpr float pastTheNext = 35;
        turnView(player, own->angles().y + pastTheNext);
        now.main.SetMissionComplete(mission::ownSeat);
        // Says where the class is if it has its lesson elsewhere.
        if (const std::string lesson = whereLessonIs(player); !lesson.empty()) player.showMessage(lesson);
        player.hangUpBag(player.holdItem, player.isItemHave);
        player.hangUpBag(player.holdItem2, player.isItemHave2);
    } else {
        tellWhoseDesk(player, place);
    }
    if (place->name() == "pianoChair") now.main.playMusic = 1;
    if (isOneOf(place->name(), {"Bench", "arbor_bench", "bench01_red"})) invite(player);
    if (place->name() == "bathChair" && !player.object().findNamed("ShampooHat")) {
        player.AcceEquip(create("ShampooHat"));
        player.TowelOrShampooHat = true;
    }
}

/// Tells a player in bed how to sleep until the morning. In real time the night takes an hour.
void lieInBed(Moment& now) {
    if (now.player.isSleep && now.player.seat)
        now.suggest(words("朝まで寝るには、右上の歩く人のボタンの\n「時間変更」から「翌日」",
                          "To sleep until morning, press the walker\nat the top right, then Time and Next day"),
                    "", Moment::Line::lasting);
}

/// Offers the bed in reach. A person in front of the player comes first.
void sleep(Moment& now) {
    Character& player = now.player;
    const ObjectRef bed = bedFor(now);
    const Ref<Character> listener = bed ? now.listener() : nullptr;
    if (!bed || (listener && now.looksAt(*listener) && listensTo(*listener, player))) return;
    if (const std::string reason = whyNoSleep(player, *bed); !reason.empty()) {
        now.suggest(words("ここでは寝られない: ", "You can't sleep here: ") + reason);
        return;
    }
    const char button = now.offer(std::string(wording("(A)寝る", "(A)Sleep")) + orPutDown(player));
    if (button == 'B') return letGo(player);
    if (!button) return;
    player.seat = takeSeat(player, bed);
    if (!player.seat) return;
    setDownBeside(player, *bed);
    lieDownOn(player, *bed);
    takePose(player, Pose::sleep);
}

constexpr Action all[] = {sit, sleep, lieInBed};
}  // namespace

const Actions actions::seats = all;
