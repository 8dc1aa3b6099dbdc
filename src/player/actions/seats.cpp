// Whatever one sits or lies on. The player takes a place as everybody does, and keeps it until it walks off.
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
constexpr float reach = 1, reachAhead = 1.4f;  ///< metres; whoever walks up to a seat means it a step before

bool isAhead(const Character& player, vec3 place) {
    return glm::dot(normalized(place - player.object().position()), player.object().forward()) > 0.7f;
}

/// The nearest of some places within reach that nobody else has.
void consider(const Character& player, const ObjectRef& place, ObjectRef& best) {
    if (!place || place->getAbove<Character>()) return;  // somebody carries it
    auto away = [&](const ObjectRef& one) { return glm::distance(one->position(), player.object().position()); };
    const float far = away(place), most = isAhead(player, place->position()) ? reachAhead : reach;
    if (far >= (best ? std::min(away(best), most) : most) || !maySitOn(*place, player)) return;
    if (!isBehindWall(player, place->position())) best = place;
}

bool isPlaced(const ObjectRef& thing, std::string_view kind) {
    return isFurniture(thing) && !thing->parent() && thing->name().startsWith(kind);
}

/// What is at hand may be a seat, or the part of one that can be touched.
ObjectRef seatAtHand(const Moment& now) {
    const ObjectRef thing = now.thing();
    const ObjectRef seat = now.thing({"0sofa"}) ? thing->parent() : thing;
    const bool known = seat && (seat != thing || seat->get<chair>() || isPlaced(seat, "kaguChair"));
    return known && maySitOn(*seat, now.player) ? seat : nullptr;
}

/// The seat in reach while (A) was down. Whoever runs is past it when the press ends, and still meant that one.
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
        return counts && maySitOn(*seat, now.player) ? seat : nearest;
    }
} chosen;

/// The lover, when it stands so near and nobody is disguised.
Ref<Character> partner(const Character& player, float near) {
    Ref<Character> lover = person(player.lover);
    const bool there = lover && isFree(*lover) && may(Closeness::court, player, *lover) &&
                       !Character::unknown(player.no) && !Character::unknown(lover->no) &&
                       glm::distance(lover->object().position(), player.object().position()) <= near;
    return there ? lover : nullptr;
}

/// On a bench one isn't alone: the lover takes the next seat, and comes along afterwards only if it did before.
void invite(Character& player) {
    Ref<Character> lover = partner(player, 4);
    if (!lover || lover->isSitdown || lover->state == st::FollowMe) return;
    lover->leaderNo = -1;
    lover->state = st::FollowMe;
    lover->headFor(player.seat.place);
    lover->goalNo = player.no;
    lover->newGoal();
}

/// The world has more than a hundred seats, and they seldom move: only those round the player are looked at in each
/// frame.
const std::vector<ObjectRef>& seatsRound(const Moment& now) {
    constexpr float wide = 3, step = wide - reachAhead;
    constexpr double often = 0.5;
    static std::vector<ObjectRef> near;
    static vec3 from(0);
    static double since = 0;
    static Ref<Character> whose;  // in the next world it may be as early, and the player in the same place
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

/// A lesson counts at the own desk only, and all of them look alike.
void tellWhoseDesk(Character& player, const ObjectRef& place) {
    if (player.main->isWeekend()) return;
    for (const Character& one : everybody())
        if (one.type == student && &one != &player && one.myChair == place)
            return player.showMessage(filled(words("ここは{name}の席。\n歩く人のボタンの「自分の席」で自分の席へ",
                                                   "{name} has this seat.\nThe walker takes you to yours"),
                                             {{"name", Character::getName(one.no)}}));
}

/// In the bedroom of a home: guests are seen off first.
bool hasCompanyAt(const Character& player, const Object& bed) {
    const Indoors room = indoorsAt(bed.position());
    return room && room.house->isHome && livesIn(player, *room.house) &&
           std::ranges::any_of(companyOf(player),
                               [&](const Ref<Character>& one) { return room.holds(one->object().position()); });
}

/// Nobody goes to bed in somebody else's home, with others in the arms or in tow, beside somebody limp, or in a room
/// where anybody is up: but for the nurse, and guests at home, who are seen off first.
bool mayGoToBed(const Character& player, const Object& bed) {
    constexpr float beside = 3;
    if (carriesSomebody(player)) return false;
    const Indoors room = indoorsAt(bed.position());
    const bool isHome = room && room.house->isHome, isOwn = isHome && livesIn(player, *room.house);
    if (isHome && !isOwn && !player.inBasement) return false;
    for (const Character& one : everybody()) {
        const bool isThere = room ? room.holds(one.object().position()) : apart(one, player) < beside,
                   isUp = isAwake(one) || isOneOf(activityOf(one), {st::home, st::home2}),
                   mayStay = isOwn ? comesAlong(one, player) : one.type == nurse;
        if (&one != &player && isThere && isUp && !mayStay) return false;
    }
    return std::ranges::none_of(Main::chcc, [&](const Ref<Character>& one) {
        return one && one != &player && !one->isExit && !one->isNoRagDoll &&
               glm::distance(one->object().position(), bed.position()) < beside;
    });
}

/// The one in reach, if the player may lie down there.
ObjectRef bedFor(const Moment& now) {
    const Character& player = now.player;
    if (player.isSleep || player.isJump || isFurniture(player.holdItem)) return nullptr;
    ObjectRef bed;
    if (now.thing({"0bed"}))
        bed = now.thing()->parent();
    else if (isPlaced(now.thing(), "kaguBed"))
        bed = now.thing();
    if (bed && (isTaken(*bed, player) || isBehindWall(player, bed->position()))) bed = nullptr;
    for (size_t home : {point::bed2, point::bed}) consider(player, now.main.pointAt(home), bed);
    return bed && mayGoToBed(player, *bed) ? bed : nullptr;
}

/// Whoever stands before a bed doesn't mean a chair behind the back.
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
    if (isFurniture(player.holdItem)) return;  // it is to be put down between the others
    ObjectRef place = seatAtHand(now);
    const ObjectRef own = player.myChair;
    for (const ObjectRef& one : seatsRound(now)) consider(player, one, place);
    place = chosen.among(now, place);
    if (!place || facesBedInstead(now, *place)) return;
    // (B) is for what (A) would be for without the seat.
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
        constexpr float pastTheNext = 35;  // degrees: whoever sits behind would hide player and board
        turnView(player, own->angles().y + pastTheNext);
        now.main.SetMissionComplete(mission::ownSeat);
        // Nobody else is there, if the class has its lesson elsewhere.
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

void sleep(Moment& now) {
    Character& player = now.player;
    const ObjectRef bed = bedFor(now);
    if (!bed) return;
    const bool isLate = now.main.isBetween(clockAt(18), clockAt(7));
    if (hasCompanyAt(player, *bed)) {
        const std::string farewell = isLate ? words("おやすみ", "Good night") : words("Bye Bye", "Bye Bye");
        if (!now.offer("(A)" + farewell)) return;
        sendByeBye(player);
        return player.showTalkText(farewell);
    }
    const char button = now.offer(std::string(wording("(A)寝る", "(A)Sleep")) + orPutDown(player));
    if (button == 'B') return letGo(player);
    if (!button) return;
    player.seat = takeSeat(player, bed);
    if (!player.seat) return;
    if (Ref<Character> lover = partner(player, 3)) {
        lover->LookAtNow(player.no);
        lover->showTalkText(words("おやすみ", "Good night"));
    }
    setDownBeside(player, *bed);
    lieDownOn(player, *bed);
    takePose(player, Pose::sleep);
    if (isLate)
        player.showMessage(words("歩く人のボタンの「翌日」で朝になる", "The walker's button has Next day, below Time"));
}

constexpr Action all[] = {sit, sleep};
}  // namespace

const Actions actions::seats = all;
