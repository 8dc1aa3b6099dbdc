// The stage for the study of deeds: puts two or three people in place, lets something happen, and watches their bodies.
#pragma once
#include <algorithm>
#include <cstdio>
#include <map>
#include <span>
#include <utility>

#include "bodies_stage.h"
#include "character/bystanders.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/afflictions.h"
#include "combat/beside.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/figure.h"
#include "npc/requests.h"
#include "player/camera/tps_camera.h"
#include "touching.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

// Plays short scenes with the player and two pupils and measures how deep bodies sink into each
// other. begin() casts and places the people, the deed then drives them through calls such as
// go(), put(), walk() and press(), and end() prints one line and tidies up for the next deed.
// pass() is the heart: it runs the frames and calls look() at every twelfth, which finds the
// deepest overlap, adds up times and keeps the worst case with a picture. Frames run in other ways
// aren't watched.
constexpr vec3 field(-66, 0, -62);  // an open field
// Degrees, clockwise from above: walk() turns 0 into a push up the stick and 90 into one to the
// right.
constexpr float north = 0, east = 90, south = 180, west = 270;

/// Two or three people, and what happens between them.
class Stage {
public:
    Stage(Main& main, std::string folder, bool films) : main_(main), folder_(std::move(folder)), films_(films) {}

    Character& player() { return *person(Character::playerNo); }
    // Unset until begin() has cast the pupils, so no deed may run before it.
    Character& other() { return *other_; }
    Character& third() { return *third_; }

    /// Lets time pass and watches.
    void pass(float time) {
        // Parts of a frame are dropped: 0.05 s gives 3 frames, and less than a sixtieth of a
        // second gives none.
        for (int left = int(time * 60); left > 0; left--) {
            Engine::frame();
            if (player().isBus)  // people far from the camera hardly move
                main_.mainCamera->object().setPosition(player().object().position() + vec3(0, 2.2f, -2));
            // frame_ runs on across calls, so many short passes are watched as closely as a long
            // one.
            if (++frame_ % often == 0) look();
            // A picture every two seconds, if the look just taken found an overlap. Frame 120
            // gives 101; starting at 100 keeps the names sorted.
            if (films_ && frame_ % 120 == 0 && nearest_.one)
                picture(*nearest_.one, *nearest_.other, std::to_string(100 + frame_ / 120));
        }
    }
    /// Pushes the left stick.
    void walk(float heading, float time, float push = 1) {
        input::sendAxis("left x", push * std::sin(glm::radians(heading)));
        input::sendAxis("left y", push * std::cos(glm::radians(heading)));
        pass(time);
        // The stick keeps its last value until told otherwise, so it has to be released before the
        // player can come to a stop.
        input::sendAxis("left x", 0), input::sendAxis("left y", 0);
        pass(0.3f);
    }
    /// Walks the player along a path.
    void walkTo(vec3 to, float push = 0.8f) {
        // The time limit holds for each corner. A player who is blocked gives up after about 6
        // seconds and heads for the next corner.
        constexpr float there = 0.35f, longest = 6;
        const nav::Path way = nav::findPath(player().object().position(), to);
        for (const vec3& corner : way.corners)
            for (float left = longest; left > 0; left -= 0.1f) {
                const vec3 at = player().object().position();
                if (flatDistance(at, corner) < there) break;
                // Worked out anew every 0.1 s, so a player pushed off the path still finds the
                // corner. The world's heading goes straight to the stick, which is right only
                // while up means north.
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
    /// Takes a picture of the player and the nearest person.
    void show(const std::string& name) { picture(player(), nearest(), name); }
    /// Takes pictures of the player from four sides.
    void showAround(const std::string& name) {
        const vec3 middle = player().playerTorso->position();
        Sheet sheet{.columns = 4, .rows = 1};
        for (float side : {north, east, south, west})
            sheet.look(middle + yaw(side + 20) * vec3(0, 0.3f, 2.4f), middle, 45);
        sheet.take(folder_ + "/" + deed_ + "-" + cast_ + "-" + name);
    }
    const std::string& folder() const { return folder_; }
    /// Moves everybody to another place.
    void go(vec3 at) {
        // look() and sendOthersAway() measure their distances from here, so they follow the deed
        // to its new place.
        at_ = at;
        main_.mainCamera->object().setPosition(at + vec3(0, 2, -2));
        put(player(), at, north);
        // The third person stays where they are; deeds that need them nearby place them on their
        // own.
        put(*other_, placeToStand(*other_, at, {0.5f, 0, 0.5f}), south);
        frames(30);
    }
    /// Keeps other people away.
    void closeOff() { isClosed_ = true; }
    /// Puts a person somewhere with nothing to do.
    void put(Character& who, vec3 at, float turn) {
        // A talk has to end before one of the two is moved away.
        if (who.isCommunicate) who.stopTaklingEachOther();
        place(who, at, turn);
        if (who.no == Character::playerNo) main_.warp(&who, at);
        // Set after the other moves, so that this position and direction are the ones that stay.
        who.object().setPose(at, yaw(turn));
        // A deed that wants somebody to wait must set this after put(), not before.
        who.wait = false;
    }
    /// Begins a deed: the player looks north at the other person.
    void begin(const std::string& deed, const char* cast, int player, int other, vec3 at) {
        deed_ = deed, cast_ = cast;
        // Nothing measured may carry over from the last deed. closeOff() too lasts for one deed
        // only.
        worst_ = nearest_ = Overlap();
        times_.clear(), touches_.clear();
        frame_ = 0;
        isClosed_ = false;
        at_ = at;
        // The other is the first pupil of the wanted sex, the third is the second one of the
        // opposite sex, so they can't be the same person.
        other_ = pupil(other, 0), third_ = pupil(1 - other, 1);
        beOfSex(this->player(), player);
        main_.mainCamera->object().setPosition(at + vec3(5, 3, -5));
        main_.mainCamera->object().lookAt(at);
        main_.mainCamera->object().get<TPSCamera>()->keepsAhead = north;
        // Clears the surroundings into a row 60 to the west. This can catch the two pupils as
        // well, so they must be placed afterwards.
        for (Character& who : everybody())
            if (&who != &this->player() && flatDistance(who.object().position(), at) < 20)
                put(who, at + vec3(-60, 0, float(who.no % 20) * 1.5f), 0);
        put(this->player(), at, north);
        // Face to face with the player, 0.8 apart. The third waits further off, but still within
        // the range of look().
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
        // Written out before tidying, so the result is there even if that goes wrong.
        std::fflush(stdout);
        tidy();
    }

    /// The camera's place for a picture: on the side with more room.
    static vec3 eyeAt(vec3 middle, vec3 way) {
        constexpr float before = 0.2f;
        const vec3 other(-way.x, way.y, -way.z);
        // Free length towards `to`, at most its own length. The ray reaches 0.2 further to keep
        // the eye off walls: for a way of 2.6 and a wall at 1.5 it returns 1.3.
        auto room = [&](vec3 to) {
            const Hit wall = castRay(middle, normalized(to), glm::length(to) + before);
            return wall ? std::max(wall.distance - before, 0.f) : glm::length(to);
        };
        // The other side must offer clearly more room, so the wanted side wins when both are about
        // equal.
        const vec3 freer = room(other) > room(way) + before ? other : way;
        return middle + normalized(freer) * room(freer);
    }

private:
    // Frames between two looks, 0.2 s. look() adds this same time for each finding, so both change
    // together.
    static constexpr long often = 12;
    // `which` counts down only at pupils who fit: with 1 the first is skipped and the second
    // returned. The result is empty if there are too few.
    static Ref<Character> pupil(int sex, int which) {
        for (Character& who : everybody())
            if (who.type == student && who.no > 10 && who.sex == sex && which-- == 0) return who;
        return {};
    }
    // Those who take part are spared by sendOthersAway(), and look() ignores a pair if neither of
    // them does.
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
        // Wider than the range of look(), so strangers are gone before they can be measured.
        constexpr float sight = 25;
        for (Character& who : everybody())
            if (!takesPart(who) && flatDistance(who.object().position(), at_) < sight)
                place(who, field + vec3(-60, 0, float(who.no % 20) * 1.5f));
    }
    /// True if two people on foot only touch for a moment, in a doorway or on the stairs, without their heads.
    bool brushesPast(const Overlap& now) {
        constexpr long moment = 36;  // frames
        const bool areOnFeet =
            !isBentLow(*now.one) && !isBentLow(*now.other) && !liesThere(*now.one) && !liesThere(*now.other);
        if (!areOnFeet || (!isWalking(*now.one) && !isWalking(*now.other)) ||
            std::string_view(now.what).find("head") != std::string_view::npos)
            return false;
        // Keyed by the smaller number first, so that a pair shares one entry in whichever order it
        // is found.
        auto& [since, last] = touches_[std::minmax(int(now.one->no), int(now.other->no))];
        // One look without a touch is forgiven; after a longer gap a new touch begins.
        if (frame_ - last > 2 * often) since = frame_;
        last = frame_;
        // A touch first seen at frame 600 passes as brushing at 600, 612 and 624. From 636 on it
        // counts as a real overlap.
        return frame_ - since < moment;
    }
    void look() {
        constexpr float around = 15;
        if (isClosed_) sendOthersAway();
        std::vector<Ref<Character>> near;
        // On the bus the people move away from at_, so the player is the centre there.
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
        // Stored even if nothing was found, or pass() would go on filming an overlap that is over.
        nearest_ = now;
        // Only the deepest pair of each look adds time, so five looks with the same finding make
        // 1.0 s.
        if (now) times_[brushesPast(now) ? "brushes past" : now.what] += float(often) / 60;
        if (now)
            std::fprintf(stderr, "    %5.1f s %s %.0f cm, %s at %s\n", double(frame_) / 60, now.what,
                         double(now.deep * 100), nameOf(*now.one).c_str(), nameOf(*now.other).c_str());
        if (const float length = dragsSomebody(player()) ? armLength(other()) : 0; length > 1.2f) {
            times_["long arm"] += float(often) / 60;
            std::fprintf(stderr, "    %5.1f s arm of %.2f times its length\n", double(frame_) / 60, double(length));
        }
        const float deeper = now ? 0.02f : 0.2f;
        // A new worst case must be 2 cm deeper, which spares pictures of tiny gains: after 5 cm, 6
        // cm is ignored and 8 cm is taken. The printed depth can thus lie slightly below the true
        // maximum. Brushing past counts here too.
        if (now.deep < worst_.deep + deeper || !now.one) return;
        worst_ = now;
        picture(*now.one, *now.other, "worst");
    }
    /// The participant nearest to the player.
    Character& nearest() {
        const vec3 here = player().playerHipmaster->position();
        const bool isThird = glm::distance(third().playerHipmaster->position(), here) <
                             glm::distance(other().playerHipmaster->position(), here);
        return isThird ? third() : other();
    }
    /// Length of the longer arm, from shoulder to wrist, as a share of its real length. Values above 1 mean that it is
    /// stretched.
    static float armLength(const Character& who) {
        float longest = 0;
        for (const auto& [arm, fore, hand] : {std::tuple(Bone::leftArm, Bone::leftForeArm, Bone::leftHand),
                                              {Bone::rightArm, Bone::rightForeArm, Bone::rightHand}}) {
            const Object &upper = *who.anim->bone(arm), &lower = *who.anim->bone(fore), &end = *who.anim->bone(hand);
            const Measures& body = who.modelObject->get<Figure>()->measures();
            // The measures are scaled by the height of the model, so tall and short people can be
            // compared.
            const float whole = (body.upperArm + body.foreArm) * who.modelObject->size().y;
            // Adds up both parts of the arm, so a bent elbow doesn't matter: 0.36 and 0.30 against
            // a real length of 0.55 give 1.2.
            longest = std::max(longest, (glm::distance(upper.position(), lower.position()) +
                                         glm::distance(lower.position(), end.position())) /
                                            whole);
        }
        return longest;
    }
    /// Takes a picture from the side, and one from the front or back.
    void picture(const Character& one, const Character& another, const std::string& name) {
        const vec3 a = one.playerHipmaster->position(), b = another.playerHipmaster->position();
        // `side` is `along` turned by a right angle on the ground, so the first picture shows both
        // people next to each other.
        const vec3 along = normalized({b.x - a.x, 0, b.z - a.z}), side(along.z, 0, -along.x), middle = (a + b) / 2.f;
        Sheet sheet{.columns = 2, .rows = 1};
        const ObjectRef line = player().isBus ? find("/bus") : nullptr;
        const Ref<bus> driven = line ? line->get<bus>() : nullptr;
        if (driven) driven->setEnabled(false);  // the bus stops for the picture
        sheet.look(eyeAt(middle, side * 2.6f + vec3(0, 0.5f, 0)), middle, 42);
        // Slightly aslant, so that the nearer person doesn't hide the other one.
        sheet.look(eyeAt(middle, along * 2.2f - side * 0.9f + vec3(0, 1.1f, 0)), middle, 42);
        sheet.take(folder_ + "/" + deed_ + "-" + cast_ + "-" + name);
        if (driven) driven->setEnabled(true);
    }
    void tidy() {
        // A deed may end with the stick still pushed.
        input::sendAxis("left x", 0), input::sendAxis("left y", 0);
        Main::isGameOver = false;
        if (player().isMobile || player().carrier) getOff(player());
        for (const Ref<Character>& who : Main::chcc) {
            if (!who) continue;
            setFree(*who);
            // Undoes what deeds do to people, such as fell(), so the same pupils can be cast
            // again.
            if (who->isDead) who->Heal(who->no);
            if (who->zomFlag) player().RestoreZombie(who->no);
            if (who->sleep) wake(*who);
            who->leaderNo = -1;
            if (who->state == st::FollowMe) send(*who, st::freetime);
            who->killerFlag = who->isJailed = false;
            // Takes back fallInLove(), which would otherwise last into later deeds.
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
    // Counts only the frames of pass() since begin(), so the times in the log are those of the
    // deed.
    long frame_ = 0;
    Ref<Character> other_, third_;
    vec3 at_{0};
    Overlap worst_, nearest_;  ///< the worst case so far, and the current one
    // Seconds by kind of overlap; end() prints them in alphabetical order.
    std::map<std::string, float> times_;
    /// Of two people: frames of the first and last touch.
    std::map<std::pair<int, int>, std::pair<long, long>> touches_;
};

struct Act {
    const char* name;
    // A plain function pointer, so a table can also hold instances of a template such as
    // rideTogether<0>.
    void (*play)(Stage&);
};
/// Deeds that need a bed, a bath, stairs, a vehicle or another place of their own. All others take place on the field.
std::span<const Act> deedsWithPlaces();

inline void fell(Character& who) { who.kill(who.object().forward(), 3); }
// Set on both sides, as each person stores only their own sweetheart.
inline void fallInLove(Stage& s) { s.player().lover = s.other().no, s.other().lover = s.player().no; }
