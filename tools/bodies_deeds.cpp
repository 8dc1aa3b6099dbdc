#include "bodies_deeds.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <utility>

#include "bodies_stage.h"
#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/afflictions.h"
#include "combat/beside.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/figure.h"
#include "items/medicines.h"
#include "npc/requests.h"
#include "player/tps_camera.h"
#include "social/affection.h"
#include "social/conversations.h"
#include "touching.h"
#include "ui/buttons.h"
#include "world/landmarks.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"
#include "world/seats.h"

namespace {
constexpr vec3 field(-66, 0, -62);  // where there is room
constexpr float north = 0, east = 90, south = 180, west = 270;

/// Two or three people, and what happens between them.
class Stage {
public:
    Stage(Main& main, std::string folder, bool films) : main_(main), folder_(std::move(folder)), films_(films) {}

    Character& player() { return *person(Character::playerNo); }
    Character& other() { return *other_; }
    Character& third() { return *third_; }

    /// Time passes, and is watched.
    void pass(float time) {
        for (int left = int(time * 60); left > 0; left--) {
            Engine::frame();
            if (player().isBus)  // who is far from the eye hardly moves
                main_.mainCamera->object().setPosition(player().object().position() + vec3(0, 2.2f, -2));
            if (++frame_ % often == 0) look();
            if (films_ && frame_ % 120 == 0 && nearest_.one)
                picture(*nearest_.one, *nearest_.other, std::to_string(100 + frame_ / 120));
        }
    }
    /// The left stick.
    void walk(float heading, float time, float push = 1) {
        input::sendAxis("left x", push * std::sin(glm::radians(heading)));
        input::sendAxis("left y", push * std::cos(glm::radians(heading)));
        pass(time);
        input::sendAxis("left x", 0), input::sendAxis("left y", 0);
        pass(0.3f);
    }
    /// Round all corners, with the eyes on the way.
    void walkTo(vec3 to, float push = 0.8f) {
        constexpr float there = 0.35f, longest = 6;
        const nav::Path way = nav::findPath(player().object().position(), to);
        for (const vec3& corner : way.corners)
            for (float left = longest; left > 0; left -= 0.1f) {
                const vec3 at = player().object().position();
                if (flatDistance(at, corner) < there) break;
                const float heading = glm::radians(yawOf(corner - at));
                input::sendAxis("left x", push * std::sin(heading)),
                    input::sendAxis("left y", push * std::cos(heading));
                pass(0.1f);
            }
        input::sendAxis("left x", 0), input::sendAxis("left y", 0);
        pass(0.3f);
    }
    void press(const char* button) {
        input::sendPad(button, true);
        pass(0.05f);
        input::sendPad(button, false);
        pass(0.4f);
    }
    Main& main() { return main_; }
    /// The player and whoever is nearest, whatever the figures say.
    void show(const std::string& name) { picture(player(), nearest(), name); }
    /// The player from all four sides.
    void showAround(const std::string& name) {
        const vec3 middle = player().playerTorso->position();
        Sheet sheet{.columns = 4, .rows = 1};
        for (float side : {north, east, south, west})
            sheet.look(middle + yaw(side + 20) * vec3(0, 0.3f, 2.4f), middle, 45);
        sheet.take(folder_ + "/" + deed_ + "-" + cast_ + "-" + name);
    }
    const std::string& folder() const { return folder_; }
    /// All of them to another place.
    void go(vec3 at) {
        at_ = at;
        main_.mainCamera->object().setPosition(at + vec3(0, 2, -2));
        put(player(), at, north);
        put(*other_, placeToStand(*other_, at, {0.5f, 0, 0.5f}), south);
        frames(30);
    }
    /// Nobody comes by, helps or gets in the way.
    void closeOff() { isClosed_ = true; }
    /// Stands there and has time.
    void put(Character& who, vec3 at, float turn) {
        if (who.isCommunicate) who.stopTaklingEachOther();
        place(who, at, turn);
        if (who.no == Character::playerNo) main_.warp(&who, at);
        who.object().setPose(at, yaw(turn));
        who.wait = false;
    }
    /// The player looks north, the other one stands before it.
    void begin(const std::string& deed, const char* cast, int player, int other, vec3 at) {
        deed_ = deed, cast_ = cast;
        worst_ = nearest_ = Overlap();
        times_.clear(), touches_.clear();
        frame_ = 0;
        isClosed_ = false;
        at_ = at;
        other_ = pupil(other, 0), third_ = pupil(1 - other, 1);
        beOfSex(this->player(), player);
        main_.mainCamera->object().setPosition(at + vec3(5, 3, -5));
        main_.mainCamera->object().lookAt(at);
        main_.mainCamera->object().get<TPSCamera>()->keepsAhead = north;
        for (Character& who : everybody())
            if (&who != &this->player() && flatDistance(who.object().position(), at) < 20)
                put(who, at + vec3(-60, 0, float(who.no % 20) * 1.5f), 0);
        put(this->player(), at, north);
        put(*other_, at + vec3(0, 0, 0.8f), south);
        put(*third_, at + vec3(6, 0, 6), south);
        frames(30);
    }
    void end() {
        std::string text;
        for (const auto& [what, time] : times_) {
            char one[80];
            std::snprintf(one, sizeof one, "  %s %.1f s", what.c_str(), double(time));
            text += one;
        }
        const std::string pair = worst_ ? "  " + nameOf(*worst_.one) + " at " + nameOf(*worst_.other) : std::string();
        std::printf("%-18s %-10s %5.0f cm%s%s\n", deed_.c_str(), cast_.c_str(), double(worst_.deep * 100), text.c_str(),
                    pair.c_str());
        std::fflush(stdout);
        tidy();
    }

    /// Where no wall is between.
    static vec3 eyeAt(vec3 middle, vec3 way) {
        constexpr float before = 0.2f;
        const vec3 other(-way.x, way.y, -way.z);
        auto room = [&](vec3 to) {
            const Hit wall = castRay(middle, normalized(to), glm::length(to) + before);
            return wall ? std::max(wall.distance - before, 0.f) : glm::length(to);
        };
        const vec3 freer = room(other) > room(way) + before ? other : way;
        return middle + normalized(freer) * room(freer);
    }

private:
    static constexpr long often = 12;
    static Ref<Character> pupil(int sex, int which) {
        for (Character& who : everybody())
            if (who.type == student && who.no > 10 && who.sex == sex && which-- == 0) return who;
        return {};
    }
    bool takesPart(const Character& who) {
        const bool isCrowd = who.zomFlag || (who.isBus && player().isBus);
        return &who == &player() || &who == &other() || &who == &third() || isCrowd;
    }
    std::string nameOf(const Character& who) {
        if (&who == &player()) return "player";
        if (&who == &other() || &who == &third()) return &who == &other() ? "other" : "third";
        return "#" + std::to_string(who.no) + " (" + std::string(st::name(who.state)) + ")";
    }
    void sendOthersAway() {
        constexpr float sight = 25;
        for (Character& who : everybody())
            if (!takesPart(who) && flatDistance(who.object().position(), at_) < sight)
                place(who, field + vec3(-60, 0, float(who.no % 20) * 1.5f));
    }
    /// Two who stand or walk touch each other for a moment, in a door or on the stairs; no head is at anybody.
    bool brushesPast(const Overlap& now) {
        constexpr long moment = 36;  // frames
        const auto walks = [](const Character& who) { return who.anim->value("speed") > 0.1f; };
        const bool areOnFeet =
            !isBentLow(*now.one) && !isBentLow(*now.other) && !liesThere(*now.one) && !liesThere(*now.other);
        if (!areOnFeet || (!walks(*now.one) && !walks(*now.other)) ||
            std::string_view(now.what).find("head") != std::string_view::npos)
            return false;
        auto& [since, last] = touches_[std::minmax(int(now.one->no), int(now.other->no))];
        if (frame_ - last > 2 * often) since = frame_;
        last = frame_;
        return frame_ - since < moment;
    }
    void look() {
        constexpr float around = 15;
        if (isClosed_) sendOthersAway();
        std::vector<Ref<Character>> near;
        const vec3 middle = player().isBus ? player().object().position() : at_;
        for (const Ref<Character>& who : Main::chcc)
            if (who && !who->isExit && flatDistance(who->object().position(), middle) < around) near.push_back(who);
        Overlap now;
        for (size_t i = 0; i < near.size(); i++)
            for (size_t k = i + 1; k < near.size(); k++)
                if (!takesPart(*near[i]) && !takesPart(*near[k]))
                    continue;
                else if (Overlap one = overlapOf(*near[i], *near[k]); one.deep > now.deep)
                    now = one;
        nearest_ = now;
        if (now) times_[brushesPast(now) ? "brushes past" : now.what] += float(often) / 60;
        if (now)
            std::fprintf(stderr, "    %5.1f s %s %.0f cm, %s at %s\n", double(frame_) / 60, now.what,
                         double(now.deep * 100), nameOf(*now.one).c_str(), nameOf(*now.other).c_str());
        if (const float length = dragsSomebody(player()) ? armLength(other()) : 0; length > 1.2f) {
            times_["long arm"] += float(often) / 60;
            std::fprintf(stderr, "    %5.1f s arm of %.2f times its length\n", double(frame_) / 60, double(length));
        }
        const float deeper = now ? 0.02f : 0.2f;
        if (now.deep < worst_.deep + deeper || !now.one) return;
        worst_ = now;
        picture(*now.one, *now.other, "worst");
    }
    /// To the player, of all who take part.
    Character& nearest() {
        const vec3 here = player().playerHipmaster->position();
        const bool isThird = glm::distance(third().playerHipmaster->position(), here) <
                             glm::distance(other().playerHipmaster->position(), here);
        return isThird ? third() : other();
    }
    /// From shoulder to wrist, as a share of what it is: limbs that are torn at look like ropes.
    static float armLength(const Character& who) {
        float longest = 0;
        for (const auto& [arm, fore, hand] : {std::tuple(Bone::leftArm, Bone::leftForeArm, Bone::leftHand),
                                              {Bone::rightArm, Bone::rightForeArm, Bone::rightHand}}) {
            const Object &upper = *who.anim->bone(arm), &lower = *who.anim->bone(fore), &end = *who.anim->bone(hand);
            const Measures& body = who.modelObject->get<Figure>()->measures();
            const float whole = (body.upperArm + body.foreArm) * who.modelObject->size().y;
            longest = std::max(longest, (glm::distance(upper.position(), lower.position()) +
                                         glm::distance(lower.position(), end.position())) /
                                            whole);
        }
        return longest;
    }
    /// From the side, and from before or behind.
    void picture(const Character& one, const Character& another, const std::string& name) {
        const vec3 a = one.playerHipmaster->position(), b = another.playerHipmaster->position();
        const vec3 along = normalized({b.x - a.x, 0, b.z - a.z}), side(along.z, 0, -along.x), middle = (a + b) / 2.f;
        Sheet sheet{.columns = 2, .rows = 1};
        const ObjectRef line = player().isBus ? find("/bus") : nullptr;
        const Ref<bus> driven = line ? line->get<bus>() : nullptr;
        if (driven) driven->setEnabled(false);  // it stands for the picture
        sheet.look(eyeAt(middle, side * 2.6f + vec3(0, 0.5f, 0)), middle, 42);
        sheet.look(eyeAt(middle, along * 2.2f - side * 0.9f + vec3(0, 1.1f, 0)), middle, 42);
        sheet.take(folder_ + "/" + deed_ + "-" + cast_ + "-" + name);
        if (driven) driven->setEnabled(true);
    }
    void tidy() {
        input::sendAxis("left x", 0), input::sendAxis("left y", 0);
        Main::isGameOver = false;
        if (player().isMobile || player().carrier) getOff(player());
        for (const Ref<Character>& who : Main::chcc) {
            if (!who) continue;
            setFree(*who);
            if (who->isDead) who->Heal(who->no);
            if (who->zomFlag) player().RestoreZombie(who->no);
            if (who->sleep) wake(*who);
            who->leaderNo = -1;
            if (who->state == st::FollowMe) send(*who, st::freetime);
            who->killerFlag = who->isJailed = false;
            who->lover = -1;
        }
        player().itemDelete();
        takePose(player(), Pose::stand);
        player().clearMurderNo(player().no);
        frames(60);
    }

    Main& main_;
    std::string folder_, deed_, cast_;
    bool films_, isClosed_ = false;
    long frame_ = 0;
    Ref<Character> other_, third_;
    vec3 at_{0};
    Overlap worst_, nearest_;  ///< in all that time, and now
    std::map<std::string, float> times_;
    std::map<std::pair<int, int>, std::pair<long, long>> touches_;  ///< of two: since when, and when last
};

void fell(Character& who) { who.kill(who.object().forward(), 3); }

void dragAbout(Stage& s) {
    drag(s.player(), s.other());
    s.pass(1.5f);
    s.walk(north, 2);
    s.walk(south, 2);
    s.walk(west, 1, 0.6f);
    s.walk(east, 1.5f);
    s.walk(north, 0.3f);
    s.pass(2);
    letGo(s.player());
    s.pass(2);
}
void dragDead(Stage& s) {
    fell(s.other());
    s.pass(2.5f);
    s.player().isCrouch = true;
    s.player().pose("Crouch", true);
    dragAbout(s);
}
void dragAsleep(Stage& s) {
    fallAsleep(s.other());
    s.pass(2.5f);
    dragAbout(s);
}

/// Somebody a third as tall.
void dragTiny(Stage& s) {
    s.main().setTitan(s.other().no, 0.3f);
    dragAbout(s);
    fell(s.other());
    s.pass(2);
    dragAbout(s);
    s.main().setTitan(s.other().no, 1);
}

template <int type>
void carryAbout(Stage& s) {
    s.player().dakkoType = type;
    if (type == 2) s.player().stow(create("JasonMask"));
    s.pass(0.1f);
    carry(s.player(), s.other());
    s.pass(1);
    s.walk(north, 1.5f);
    s.pass(1);
    s.showAround("holds");
    letGo(s.player());
    s.pass(2);
    if (type == 2) destroy(std::exchange(s.player().holdItem2, nullptr));  // else people run from the mask
}
void rideOnBack(Stage& s) {
    rideOn(s.player(), s.other());
    s.pass(1);
    s.walk(north, 1.5f);
    letGo(s.player());
    s.pass(2);
}

/// Onto somebody who stands there, and onto somebody who lies there.
void throwOnto(Stage& s) {
    for (bool lies : {false, true}) {
        s.put(s.player(), field, north);
        if (!s.other().isDead) fell(s.other());
        s.put(s.third(), s.player().object().position() + vec3(0, 0, 2.6f), south);
        if (lies) fell(s.third());
        s.pass(2);
        drag(s.player(), s.other());
        s.pass(1);
        s.player().object().setRotation(yaw(north));
        s.press("left shoulder");
        s.pass(5);
    }
}
void fallOnto(Stage& s) {
    s.put(s.player(), field + vec3(3, 0, 0), north);
    s.put(s.third(), s.other().object().position() - vec3(0, 0, 0.7f), north);
    s.other().kill({0, 0, -1}, 6);
    s.pass(4);
    s.third().kill({0, 0, 1}, 6);  // who stands by falls onto whoever lies there
    s.pass(5);
}

void bite(Character& who, Character& whom, Stage& s) {
    who.makeZombie(who.no);
    who.stopAll();
    s.pass(0.5f);
    who.start(who.ZombieAttack(whom.no));
    s.pass(12);
}
void biteOther(Stage& s) { bite(s.player(), s.other(), s); }
void beBitten(Stage& s) { bite(s.other(), s.player(), s); }
void biteEachOther(Stage& s) {
    s.put(s.third(), s.other().object().position() + vec3(0.8f, 0, 0), 270);
    s.put(s.player(), field + vec3(0, 0, -8), north);
    bite(s.third(), s.other(), s);
}

template <int type>
void tend(Stage& s) {
    Ref<Character> who;
    for (Character& one : everybody())
        if (one.type == type && !who) who = one;
    if (!who) return;
    s.put(s.player(), field + vec3(0, 0, -8), north);
    s.put(*who, field + vec3(5, 0, 1), 270);
    fell(s.other());
    s.pass(3);
    who->deadNo = s.other().no;
    send(*who, st::gotoAccident);
    who->deadNo = s.other().no;
    s.pass(32);
}

template <int medicine>
void injectInto(Stage& s) {
    Character& player = s.player();
    if (medicine == 1) fell(s.other());
    s.pass(2);
    player.takeInHand(create("syringe"));
    s.pass(0.2f);
    const ObjectRef bottle = create("medicine");
    if (Ref<Medicine> inside = bottle ? bottle->get<Medicine>() : nullptr; inside && player.syr) {
        inside->no = medicine;
        player.syr->fill(*inside);
    }
    destroy(bottle);
    s.pass(0.3f);
    s.press("x");
    s.pass(9);
}

void arrest(Stage& s) {
    for (Character& officer : everybody()) {
        if (officer.type != sakura) continue;
        s.put(officer, field + vec3(0, 0, 6), south);
        officer.murderNo = s.other().no;
        officer.captureReason = reason::violence;
        send(officer, st::gotoCapture, s.other());
        officer.murderNo = s.other().no;
        s.pass(14);
        return;
    }
}
void beArrested(Stage& s) {
    for (Character& officer : everybody()) {
        if (officer.type != sakura) continue;
        s.put(officer, field + vec3(0, 0, -6), north);
        officer.murderNo = s.player().no;
        officer.captureReason = reason::violence;
        send(officer, st::gotoCapture, s.player());
        officer.murderNo = s.player().no;
        s.pass(14);
        return;
    }
}

void fallInLove(Stage& s) { s.player().lover = s.other().no, s.other().lover = s.player().no; }
void embrace(Stage& s) {
    fallInLove(s);
    s.player().start(hug(s.player(), s.other()));
    s.pass(7);
}
void kissEachOther(Stage& s) {
    fallInLove(s);
    s.player().start(kiss(s.player(), s.other()));
    s.pass(7);
}
/// Hand in hand.
void strollTogether(Stage& s) {
    fallInLove(s);
    send(s.other(), st::FollowMe, s.player());
    s.pass(3);
    for (float way : {north, east, south, west}) s.walk(way, 2, 0.6f), s.pass(2);
}
void danceTogether(Stage& s) {
    send(s.other(), st::FollowMe, s.player());
    s.pass(3);
    Main::dance(s.player().no);
    Main::dance(s.other().no);
    s.pass(15);
}

/// Beside or on somebody who lies there, whatever the player tries.
void everyPosture(Stage& s) {
    const vec3 lies = s.other().playerHipmaster->position(), head = s.other().playerHead->position();
    for (vec3 at : {lies, (lies + head) / 2.f, head}) {
        takePose(s.player(), Pose::stand);
        const vec3 across = normalized({head.z - lies.z, 0, lies.x - head.x});
        s.put(s.player(), vec3(at.x, 0, at.z) - across * 1.5f, yawOf(across));
        s.walk(yawOf(across), 1, 0.5f);
        for (int i = 0; i < 6; i++) s.press("b"), s.pass(0.8f);
    }
    s.player().object().setPosition(field + vec3(0, 0, -1.5f));  // there and stop
    takePose(s.player(), Pose::stand);
    s.player().isCrouch = true;
    s.player().pose("Crouch", true);
    s.walk(yawOf(vec3(head.x, 0, head.z) - s.player().object().position()), 3, 0.7f);
    s.pass(1);
}
void posturesOnDead(Stage& s) {
    fell(s.other());
    s.pass(3);
    everyPosture(s);
}
void posturesOnSleeper(Stage& s) {
    fallAsleep(s.other());
    s.pass(3);
    everyPosture(s);
}
/// Across the body, and halfway back.
void walkOver(Stage& s) {
    fell(s.other());
    s.pass(3);
    for (Bone bone : {Bone::head, Bone::hips}) {
        const vec3 at = s.other().anim->bone(bone)->position();
        for (float turn : {0.f, 90.f}) {
            const vec3 from = vec3(at.x, 0, at.z) - yaw(turn) * vec3(0, 0, 1.5f);
            s.player().object().setPosition(from);
            s.walk(turn, 1, 0.7f);
            s.pass(1);
        }
    }
}

/// To the side of a bed where the floor is free; the player looks at it. Which way that is from the bed, or nothing.
vec3 goToBed(Stage& s, const ObjectRef& bed) {
    for (float side : {1.f, -1.f}) {
        const vec3 way = bed->right() * side;
        const vec3 wish = bed->position() + way * 1.1f;
        vec3 beside;
        if (!nav::nearest(wish, 1, beside, nav::open) || flatDistance(wish, beside) > 0.3f) continue;
        s.go(beside);
        s.put(s.player(), beside, yawOf(-way));
        return way;
    }
    return vec3(0);
}
/// The player lies down and gets up again while its sweetheart is there.
void inBed(Stage& s) {
    const ObjectRef bed = s.main().pointAt(point::bed2);
    if (!bed || goToBed(s, bed) == vec3(0)) return;
    fallInLove(s);
    send(s.other(), st::FollowMe, s.player());
    s.pass(3);
    s.press("a");
    s.pass(5);
    s.show("sleeps");
    s.press("b");
    s.pass(3);
}

/// Every posture round a bed in which somebody sleeps.
void besideBed(Stage& s) {
    const ObjectRef bed = s.main().pointAt(point::bed2);
    const vec3 way = bed ? goToBed(s, bed) : vec3(0);
    if (way == vec3(0)) return;
    Character& sleeper = s.other();
    s.put(sleeper, bed->position() - way * 1.1f, yawOf(way));  // not past the player
    sleeper.seat = takeSeat(sleeper, bed);
    sleeper.wait = true;
    lieDownOn(sleeper, *bed);
    sleeper.pose("Sleep", true);
    s.pass(2);
    for (float along : {-0.6f, 0.f, 0.6f}) {
        const vec3 beside = bed->position() + way * 1.1f + bed->forward() * along;
        takePose(s.player(), Pose::stand);
        s.put(s.player(), {beside.x, s.player().object().position().y, beside.z}, yawOf(-way));
        s.walk(yawOf(-way), 1.5f);
        for (int i = 0; i < 6; i++) s.press("b"), s.pass(0.6f);
    }
    s.show("tries");
    s.put(sleeper, field, south);
    sleeper.standUp();
}

template <int vehicle>
void rideTogether(Stage& s) {
    send(s.other(), st::FollowMe, s.player());
    fallInLove(s);  // only they sit close behind
    const ObjectRef thing = vehicleAt(vehicle);
    if (!thing) return;
    const vec3 at = thing->position();
    const quat turn = thing->rotation();
    thing->setPose(field + vec3(1.5f, 0.3f, 0), yaw(0));
    s.pass(1);
    mountVehicle(s.player(), vehicle);
    s.pass(3);
    s.walk(north, 2, 0.6f);
    s.pass(1);
    getOff(s.player());
    s.pass(2);
    thing->setPose(at, turn);
}

/// Every posture an arm's length away, with head or feet towards whoever lies there.
void lieBeside(Stage& s) {
    fell(s.other());
    s.pass(3);
    const vec3 head = s.other().playerHead->position(), hips = s.other().playerHipmaster->position();
    const float along = yawOf(head - hips);
    for (float side : {0.f, 90.f, 180.f, 270.f})
        for (float turn : {0.f, 90.f, 180.f}) {
            const vec3 from = side == 180 ? hips : head, out = yaw(along + side) * vec3(0, 0, 1);
            takePose(s.player(), Pose::stand);
            s.player().object().setPose(vec3(from.x, 0, from.z) + out * 0.95f, yaw(along + side + turn));
            s.pass(0.3f);
            for (int i = 0; i < 6; i++) s.press("b"), s.pass(0.5f);
        }
}
Routine<> walkTo(Character& who, vec3 to) { co_await who.walkNear(to); }
void walkAcross(Stage& s, Character& who, vec3 lies) {
    for (float along : {-0.6f, 0.f, 0.5f})
        for (float side : {-1.f, 1.f}) {
            s.put(who, lies + vec3(3 * side, 0, along), side > 0 ? west : east);
            who.stopAll();
            who.start(walkTo(who, lies + vec3(-3 * side, 0, along)));
            s.pass(5);
        }
}
/// Somebody lies there, dead or for fun, and others have their ways across.
void walkPastLying(Stage& s) {
    for (Pose pose : {Pose::lie, Pose::sleep}) {
        s.put(s.player(), field, north);
        takePose(s.player(), pose);
        walkAcross(s, s.other(), field);
    }
}
void walkPastDead(Stage& s) {
    fell(s.third());
    s.pass(3);
    const vec3 lies = s.third().playerTorso->position();
    walkAcross(s, s.other(), {lies.x, 0, lies.z});
}
/// The player falls towards somebody who stands, and towards somebody who lies.
void dieBeside(Stage& s) {
    s.player().kill({0, 0, 1}, 4);
    s.pass(4);
    s.third().object().setPosition(s.player().object().position() + vec3(0, 0, 1));
    s.third().kill({0, 0, -1}, 4);
    s.pass(4);
}
/// Out of the arms, over somebody who lies there.
void putDownOnto(Stage& s) {
    fell(s.third());
    s.third().object().setPosition(field + vec3(0, 0, 2));
    s.pass(3);
    for (int type : {0, 1}) {
        s.put(s.player(), field, north);
        s.player().dakkoType = type;
        carry(s.player(), s.other());
        s.pass(1);
        const vec3 chest = s.third().playerTorso->position();
        s.player().object().setPosition({chest.x, 0, chest.z - 0.8f});
        s.pass(0.5f);
        letGo(s.player());
        s.pass(3);
    }
}
Routine<> goUpAndDown(Character& who, vec3 foot, vec3 top, bool up) {
    for (;; up = !up) co_await who.walkNear(up ? top : foot);
}
/// Up the stairs with a dead one, and down again.
void dragOnStairs(Stage& s) {
    const vec3 foot(-99.3f, 0.1f, 19), top(-99.4f, 4.4f, 21.6f);
    s.closeOff();
    s.go(foot);
    fell(s.other());
    s.pass(2.5f);
    drag(s.player(), s.other());
    s.pass(1);
    for (vec3 to : {top, foot}) {
        s.walkTo(to);
        s.pass(1);
    }
    letGo(s.player());
    s.pass(2);
}
/// The player goes up and down again while a dozen pupils do so, too.
void passOnStairs(Stage& s) {
    const vec3 foot(-99.3f, 0.1f, 19), top(-99.4f, 4.4f, 21.2f);
    s.go(foot);
    int count = 0;
    auto sendThere = [&](Character& who) {
        const bool goesUp = count % 2 == 0;
        const vec3 aside(float(count % 3) * -0.7f, 0, float(count / 3) * -0.8f);  // nobody turns round in a crowd
        s.put(who, (goesUp ? foot : top) + aside, north);
        who.stopAll();
        who.state = st::freetime;  // whoever hunts a murderer keeps no distance
        who.start(goUpAndDown(who, foot + aside, top + aside, goesUp));
        count++;
    };
    sendThere(s.other()), sendThere(s.third());
    for (Character& who : everybody())
        if (who.type == student && who.no > 10 && &who != &s.other() && &who != &s.third() && count < 12)
            sendThere(who);
    for (vec3 to : {top, foot, top, foot}) s.walkTo(to);
}
/// Eight pupils at their desks, pushed to all sides: nothing of them stays up there.
void dieAtDesk(Stage& s) {
    s.closeOff();
    s.go(s.main().getMyDesk(s.other().no)->position());
    std::vector<Ref<Character>> seated;
    for (Character& who : everybody())
        if (who.type == student && who.no > 10 && who.no != Character::playerNo && seated.size() < 8)
            seated.push_back(who);
    for (const Ref<Character>& who : seated) {
        place(*who, field);
        settle(*who, *s.main().getMyDesk(who->no));
    }
    frames(60);
    for (size_t i = 0; i < seated.size(); i++)
        seated[i]->kill(yaw(float(i) * 90) * seated[i]->object().forward(), i < 4 ? 0.f : 8.f);
    frames(300);
    for (const Ref<Character>& who : seated) {
        float highest = 0;
        Bone which = Bone::hips;
        const float floor = s.main().getMyDesk(who->no)->position().y;
        for (Bone bone : {Bone::head, Bone::hips, Bone::leftFoot, Bone::rightFoot, Bone::leftHand, Bone::rightHand})
            if (const float high = who->anim->bone(bone)->position().y - floor; high > highest)
                highest = high, which = bone;
        std::printf("    %-24s %s %.2f m up\n", Character::getName(who->no).c_str(), boneName(which), double(highest));
        const vec3 middle = who->playerHipmaster->position();
        Sheet sheet{.columns = 2, .rows = 1};
        sheet.look(middle + vec3(0.3f, 2.4f, 0), middle, 50);
        sheet.look(s.eyeAt(middle, who->playerHipmaster->right() * 2.f + vec3(0, 1, 0)), middle, 50);
        sheet.take(s.folder() + "/desk-" + std::to_string(who->no));
    }
}
/// Six of them around one who stands and one who lies.
void zombieCrowd(Stage& s) {
    fell(s.third());
    s.third().object().setPosition(field + vec3(0.8f, 0, 1));
    int count = 0;
    for (Character& who : everybody()) {
        if (who.type != student || who.no <= 10 || &who == &s.other() || &who == &s.third() || ++count > 6) continue;
        s.put(who, field + yaw(float(count) * 60) * vec3(0, 0, 3), float(count) * 60 + 180);
        who.makeZombie(who.no);
    }
    s.pass(25);
}
void bury(Stage& s) {
    fell(s.other());
    s.pass(3);
    s.player().takeInHand(create("Shovel"));
    const vec3 at = s.other().playerHipmaster->position();
    s.put(s.player(), {at.x, 0, at.z - 1.2f}, north);
    s.player().anim->trigger("Dig");
    s.pass(2);
}
/// Both bathe; the player tries all postures before, beside and on the other one.
void inBaths(Stage& s) {
    s.go({-142, 0, 150});
    s.pass(1);
    send(s.other(), st::FollowMe, s.player());
    s.pass(2);
    for (int i = 0; i < 8; i++) s.press("b"), s.pass(1.5f);
    s.press("a");
    s.pass(4);
}
/// Behind somebody who washes there.
void patInBaths(Stage& s) {
    Character &player = s.player(), &bather = s.other();
    if (player.sex != bather.sex) return;
    const std::vector<ObjectRef>& stools = player.sex ? s.main().main2->BathChairs2 : s.main().main2->BathChairs;
    if (stools.empty()) return;
    const ObjectRef stool = stools[0];
    s.go(stool->toWorld({0, 0, -0.56f}));
    for (Character* who : {&player, &bather})
        who->putDownBag(),
            s.main().costumeEyeChange(who->no, who->sex ? int(boys::robe) : int(girls::robe), who->eyeColor);
    s.put(bather, stool->toWorld({0, 0, 0.6f}), yawOf(stool->forward()));
    bather.seat = takeSeat(bather, stool);
    bather.wait = true;
    settle(bather, *stool);
    s.put(player, stool->toWorld({0, 0, -0.7f}), yawOf(stool->forward()));
    s.pass(1);
    s.press("a");
    s.pass(4);
    s.show("pats");
    s.walk(south, 0.5f);
    s.put(bather, field, south);
    bather.standUp();
}
/// On the bus, with six who come along; one of them falls there.
void inBus(Stage& s) {
    const ObjectRef line = find("/bus");
    if (!line) return;
    s.go(line->toWorld({2.6f, 0, 0}));
    int count = 0;
    for (Character& who : everybody()) {
        if (who.type != student || who.no <= 10 || ++count > 6) continue;
        s.put(who, line->toWorld({3, 0, float(count) - 3}), south);
        send(who, st::FollowMe, s.player());
    }
    send(s.other(), st::FollowMe, s.player());
    s.pass(0.2f);
    boardBusWithCompany(s.player());
    s.pass(15);
    s.show("rides");
    fell(s.other());
    s.pass(8);
    s.show("limp");
    getOff(s.player());
    for (Character& who : everybody())
        if (who.isBus) getOff(who);
}
/// Up the mountain with two who sit there; the stick gets nobody up between their knees.
void inRopeway(Stage& s) {
    const ObjectRef car = find("/ropeway car"), floor = car ? car->findNamed("liftFloor", true) : nullptr;
    if (!floor) return;
    s.go(floor->position());
    sitInCar(s.other(), car), sitInCar(s.third(), car);
    board(s.player(), floor);
    s.player().isBus = true;
    s.player().busName = "liftFloor";
    s.pass(2);
    s.show("rides");
    s.walk(north, 2);
    s.walk(east, 2);
    s.show("pushes");
    for (Character* who : {&s.player(), &s.other(), &s.third()}) getOff(*who);
}
/// In front of the booth's lens, with a friend.
void photoBooth(Stage& s) {
    const ObjectRef lens = landmark(s.main().main2, mark::photoBoothLens);
    if (!lens) return;
    vec3 floor = lens->position() + lens->forward();
    nav::nearest(floor, 2, floor);
    s.go(floor);
    send(s.other(), st::FollowMe, s.player());
    s.pass(5);
    s.press("a");
    s.pass(4);
    s.press("b");  // they pose
    s.pass(5);
}

void talk(Stage& s) {
    s.press("a");
    s.pass(4);
    s.main().onButtonClick(int(UiPanel::Talk), 8);
    s.pass(2);
}

/// Two talk, and the player sneaks up to them from all sides and stays there.
void sneakToTalkers(Stage& s) {
    Character &one = s.other(), &another = s.third();
    for (float side : {north, east, south, west}) {
        const vec3 there = field + vec3(0, 0, 0.8f);
        s.put(one, there, east), s.put(another, there + vec3(0.7f, 0, 0), west);
        if (startTalk(one, another)) stepBefore(one, another);
        s.put(s.player(), there - yaw(side) * vec3(0, 0, 2), side);
        s.player().isCrouch = true;
        s.player().pose("Crouch", true);
        s.walk(side, 3, 0.7f);
        s.pass(2);
    }
}

struct Act {
    const char* name;
    void (*play)(Stage&);
};
constexpr Act deeds[] = {
    {"drag-dead", dragDead},
    {"drag-asleep", dragAsleep},
    {"drag-tiny", dragTiny},
    {"carry-arms", carryAbout<0>},
    {"carry-back", carryAbout<1>},
    {"carry-shoulder", carryAbout<2>},
    {"ride-on-back", rideOnBack},
    {"throw", throwOnto},
    {"fall", fallOnto},
    {"bite", biteOther},
    {"bitten", beBitten},
    {"bite-others", biteEachOther},
    {"tend-nurse", tend<nurse>},
    {"tend-teacher", tend<classTeacher>},
    {"revive", injectInto<1>},
    {"inject-sleep", injectInto<2>},
    {"arrest", arrest},
    {"arrested", beArrested},
    {"hug", embrace},
    {"kiss", kissEachOther},
    {"stroll", strollTogether},
    {"dance", danceTogether},
    {"postures-dead", posturesOnDead},
    {"postures-asleep", posturesOnSleeper},
    {"walk-over", walkOver},
    {"lie-beside", lieBeside},
    {"pass-lying", walkPastLying},
    {"pass-dead", walkPastDead},
    {"die-beside", dieBeside},
    {"put-down-onto", putDownOnto},
    {"stairs", dragOnStairs},
    {"pass-on-stairs", passOnStairs},
    {"die-at-desk", dieAtDesk},
    {"zombies", zombieCrowd},
    {"digging", bury},
    {"baths", inBaths},
    {"pat-shoulders", patInBaths},
    {"bus", inBus},
    {"ropeway", inRopeway},
    {"photo-booth", photoBooth},
    {"bed", inBed},
    {"beside-bed", besideBed},
    {"vehicle-0", rideTogether<0>},
    {"vehicle-1", rideTogether<1>},
    {"vehicle-2", rideTogether<2>},
    {"vehicle-3", rideTogether<3>},
    {"vehicle-4", rideTogether<4>},
    {"vehicle-5", rideTogether<5>},
    {"vehicle-6", rideTogether<6>},
    {"vehicle-7", rideTogether<7>},
    {"vehicle-8", rideTogether<8>},
    {"talk", talk},
    {"low-at-talk", sneakToTalkers},
};

/// Does it begin like one of these, with commas between?
bool isWanted(std::string_view name, std::string_view only) {
    for (;; only.remove_prefix(only.find(',') + 1)) {
        if (name.starts_with(only.substr(0, only.find(',')))) return true;
        if (only.find(',') == only.npos) return false;
    }
}
}  // namespace

void watchDeeds(const std::string& folder, const std::string& only, std::span<const int> players, bool films) {
    Stage stage(*gameManager(), folder, films);
    constexpr const char* casts[2][2] = {{"girl-girl", "girl-boy"}, {"boy-girl", "boy-boy"}};
    for (int player : players)
        for (const Act& deed : deeds)
            for (int other : {0, 1}) {
                const std::string name = deed.name + std::string(" ") + casts[player][other];
                if (!isWanted(name, only)) continue;
                stage.begin(deed.name, casts[player][other], player, other, field);
                deed.play(stage);
                stage.end();
            }
}
