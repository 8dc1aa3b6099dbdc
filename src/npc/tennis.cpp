// Tennis: two students play, or one of them and the player; others wait for a place. The ball runs the match, and each
// student only takes care of one end of the court.
#include "character/claims.h"
#include "character/everybody.h"
#include "character/walking.h"
#include "core/played_time.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "npc/doing.h"
#include "player/camera/turn_view.h"
#include "social/together.h"
#include "ui/texts.h"
#include "world/games/balls.h"
#include "world/landmarks.h"

namespace {
using court::ends, court::net, court::sidelines;  // the server stands at the first end, the receiver at the other
constexpr float middle = (sidelines[0] + sidelines[1]) / 2;
constexpr float reach = 0.45f;             ///< of a racket, in metres
constexpr float swingTime = 0.58f;         ///< seconds from the start of a swing until the racket hits the ball
constexpr float last = 0.12f;              ///< the last seconds before the hit, in which it can't fail any more
constexpr float size = 0.06f, hip = 0.9f;  ///< the ball's size, and the height at which it is hit
constexpr float arc = 1.6f;                ///< metres by which the ball flies higher over the net

quat towardsNet(int end) { return yaw(end ? 0 : 180); }

/// The middle of the racket, or of an imagined one.
vec3 racketOf(const Character& who) {
    constexpr vec3 strings{0, 0, 0.42f};
    return isCalled(who.holdItem, {"Racket"}) ? who.holdItem->toWorld(strings)
                                              : who.object().toWorld({0.5f, hip, 0.5f});
}

/// The match. This component is on the ball.
class Match final : public Component {
public:
    Ref<Main2> landmarks;
    std::array<int, 2> ready{-1, -1};  ///< slots of the people at the two ends
    bool isPlayed = false;             ///< the ball is in the air

    void onStart() override { start(play()); }
    /// The player, if they are on the court: they replace the second student.
    Ref<Character> guest() const {
        Ref<Character> player = person(Character::playerNo);
        return player && player->inTennisCourt && !Main::Auto && !player->isDead ? player : nullptr;
    }
    /// Where on the baseline the student at this end runs, and how fast.
    float spotFor(int end) const {
        if (!isPlayed || end != int(away_)) return middle;
        const float aside = end ? -0.3f : 0.3f;  // a little beside the ball, so that the racket meets it
        return std::clamp(comesTo(lineOf(end)) + aside, sidelines[0], sidelines[1]);
    }
    float paceFor(int end) const { return isPlayed && end == int(away_) ? pace_ : pace_ / 2; }

    void onFrame() override {
        if (const bool is = bool(guest()); is != hasGuest_) {
            hasGuest_ = is;
            isWelcome_ = hasLooked_ = false;
            explain();
        }
        if (hasGuest_ && !hasLooked_ && ready[0] >= 0 && !isOnTheWay()) lookOverNet();
        if (isPlayed || isHeld_ || isPaused()) return;
        // Nobody plays: the ball bounces and rolls away.
        vec3 at = object().position() + fall_ * frameTime;
        fall_.y -= 9.8f * frameTime;
        const float z = object().position().z;
        if ((z < net) != (at.z < net) && at.y < 1) {
            at.z = z;
            fall_.z *= -0.3f;
        }
        if (at.y < size) {
            at.y = size;
            fall_ *= vec3(0.7f, fall_.y < -0.5f ? -0.6f : 0, 0.7f);
        }
        object().setPosition(at);
    }

    void onLateFrame() override { showFromAfar(object()); }

private:
    float lineOf(int end) const {
        const ObjectRef place = landmark(landmarks, end ? mark::tennisPlayer2 : mark::tennisPlayer1);
        return place ? place->position().z : ends[end];
    }
    float comesTo(float line) const { return spot_.x + way_.x * (line - spot_.z) / way_.z; }
    Ref<Character> playerAt(int end) const {
        if (Ref<Character> one = end ? guest() : nullptr) return one;
        return person(ready[size_t(end)]);
    }
    bool canPlay(int end) const {
        const Ref<Character> who = playerAt(end);
        return who && isFree(*who) && (who == guest() || std::abs(who->object().position().z - lineOf(end)) < 2);
    }
    /// True if two can play. The player also replaces a student who hasn't come.
    bool isOn() {
        main_->tennisState1 = (ready[0] >= 0) + (ready[1] >= 0 || guest());
        return main_->tennisState1 == 2 && canPlay(0) && canPlay(1);
    }
    /// False if the player has just come onto the court: the ball in the air was meant for somebody else.
    bool isSamePair() const { return pair_[0] == playerAt(0) && pair_[1] == playerAt(1); }
    bool goesOn() { return isOn() && isSamePair(); }
    bool isAtHome(int end) const {
        const Ref<Character> who = playerAt(end);
        return who == guest() || flatDistance(who->object().position(), {middle, 0, lineOf(end)}) < 0.6f;
    }
    std::string score() const { return std::to_string(points_[0]) + " vs " + std::to_string(points_[1]); }
    void tell(const std::string& text) {
        if (Ref<Character> player = guest()) player->showMessage(text);
    }

    Routine<> play() {
        for (;;) {
            while (!isOn() || !isAtHome(0) || !isAtHome(1)) co_await nextFrame();
            if (!isSamePair()) points_ = {};
            pair_ = {playerAt(0), playerAt(1)};
            co_await welcome();
            if (goesOn() && co_await serve()) co_await rally();
            fall_ = isPlayed ? flat(way_) * flight() : vec3(0);
            isPlayed = isHeld_ = false;
            co_await seconds(1);
        }
    }

    bool isBeyondNet() const { return guest() && guest()->object().position().z > net; }
    void explain() {
        tell(isBeyondNet()
                 ? words("あなたのコートはネットの向こう側。\nボールの来る所に立つと打ち返せる",
                         "Your half is on the other side of the net.\nStand where the ball comes, and you hit it")
                 : words("ボールの来る所に立つと打ち返せる", "Stand where the ball comes, and you hit it"));
    }
    bool isOnTheWay() const { return isBeyondNet() || (guest() && guest()->speed > 0); }
    /// Turns the player's view to the other half, once for each visit: the ball comes from there.
    void lookOverNet() {
        const Ref<Character> player = guest();
        hasLooked_ = true;
        if (player->cameraTransform && player->cameraTransform->forward().z < 0) turnView(*player, 0);
    }
    /// Gives the player time to go to their half.
    Routine<> welcome() {
        constexpr double patience = 12;
        if (!guest() || std::exchange(isWelcome_, true)) co_return;
        if (isBeyondNet()) explain();
        for (const double since = timeNow(); isOnTheWay() && isOn() && timeNow() < since + patience;)
            co_await nextFrame();
    }

    /// Serves. False if somebody is called away.
    Routine<bool> serve() {
        const Ref<Character> server = playerAt(0);
        pace_ = server->sex ? 3 : 2;
        isHeld_ = true;
        server->showTalkText(words("いくよー", "Let's go!"));
        constexpr float begins = 2.5f;  // seconds
        vec3 hand;
        bool swings = false;
        for (float time = 0; time < begins + swingTime; time += frameTime) {
            co_await nextPlayedFrame();
            if (!goesOn()) co_return false;
            if (!swings) hand = server->anim ? server->anim->bone(Bone::leftHand)->position() : racketOf(*server);
            if (!swings && time >= begins) {
                swings = true;
                tell(filled(words("SERVE: {score}", "SERVE: {score}"), {{"score", score()}}));
                server->anim->trigger("tennis");
            }
            const float tossed = swings ? (time - begins) / swingTime : 0;
            object().setPosition(blend(hand, racketOf(*server), tossed) + vec3(0, 1.2f * tossed * (1 - tossed), 0));
        }
        if (!goesOn()) co_return false;
        spot_ = server->object().position();
        hit(*server, 0, normalized({randomFloat(-0.3f, 0.3f), 0, -1}));
        isPlayed = true;
        co_return true;
    }

    void hit(Character& by, int end, vec3 way) {
        by.playSound(Main::se27);
        away_ = end == 0;
        way_ = way;
        from_ = spot_;
        from_.y = object().position().y;
        bend_ = vec3(0);
        bend_ = object().position() - onPath();
        swings_ = false;
        meets_ = -1;
    }
    /// The ball's speed in metres a second. It depends on the server, and is fixed against the player.
    float flight() const { return guest() ? 10 : 2 * pace_; }
    /// The ball's place on its way over the net to the hip of the other player.
    vec3 onPath() const {
        const float whole = std::max(std::abs(lineOf(away_) - from_.z), 1.f),
                    gone = std::abs(spot_.z - from_.z) / whole;
        return {spot_.x, std::max(blend(from_.y, hip, gone) + 4 * arc * gone * (1 - gone), size), spot_.z};
    }

    /// Plays until somebody misses the ball or hits it out, or the match is interrupted.
    Routine<> rally() {
        for (;; co_await nextPlayedFrame()) {
            if (!goesOn()) co_return;
            spot_ += way_ * (flight() * frameTime);
            const bool isOut = spot_.x < sidelines[0] || spot_.x > sidelines[1];
            if (isOut || (away_ ? spot_.z <= ends[1] : spot_.z >= ends[0])) co_return award(isOut);
            const Ref<Character> receiver = playerAt(away_);
            const float distance = flatDistance(receiver->object().position(), spot_);
            if (meets_ < 0 && isMet(*receiver, distance)) meets_ = last;
            if (meets_ >= 0 && (meets_ -= frameTime) <= 0) {
                hitBack(*receiver);
            } else if (distance < reach + swingTime * flight() && !std::exchange(swings_, true)) {
                if (receiver == guest()) receiver->object().setRotation(towardsNet(1));
                if (receiver->anim) receiver->anim->trigger("tennis");
            }
            // Follows its path, and for the last part moves to the racket that is about to hit it.
            bend_ = meets_ >= 0 ? (racketOf(*receiver) - onPath()) * (1 - meets_ / last)
                                : moveTowards(bend_, vec3(0), 2 * frameTime);
            object().setPosition(onPath() + bend_);
        }
    }
    bool isMet(const Character& who, float distance) const {
        const vec3 feet = who.object().position();
        return distance < reach || (distance < reach + last * flight() && std::abs(comesTo(feet.z) - feet.x) < reach);
    }
    /// Returns the ball, towards the middle rather than out.
    void hitBack(Character& who) {
        const float x = who.object().position().x;
        const vec2 aside = x < -105 ? vec2(-0.05f, 0.4f) : x > -102 ? vec2(-0.4f, 0.05f) : vec2(-0.3f, 0.3f);
        hit(who, away_, {randomFloat(aside.x, aside.y), 0, away_ ? 1 : -1});
    }

    void award(bool isOut) {
        const int winner = isOut ? away_ : !away_;
        points_[size_t(winner)]++;
        const Ref<Character> who = playerAt(winner), player = guest();
        tell(filled(isOut ? words("OUT POINT:{name} ({score})", "OUT POINT:{name} ({score})")
                          : words("POINT:{name} ({score})", "POINT:{name} ({score})"),
                    {{"name", Character::getName(who->no)}, {"score", score()}}));
        if (who != player)
            who->showTalkText(words("やったー", "Yeah!") + "\n" + score());
        else if (isOut)
            who->showTalkText(words("やったー", "Yeah!"));
        else
            rejoice(*who);
    }

    const Ref<Main> main_ = gameManager();
    std::array<Ref<Character>, 2> pair_;  ///< the current opponents
    std::array<int, 2> points_{};
    float pace_ = 2;      ///< the students' running speed; depends on the server
    vec3 spot_{0};        ///< the point on the ground below the ball
    vec3 way_{0, 0, -1};  ///< metres to the side for each metre along the court
    vec3 from_{0};        ///< where the ball was hit
    vec3 bend_{0};        ///< offset from the path, near a racket
    vec3 fall_{0};
    bool away_ = true;  ///< flying away from the server
    bool swings_ = false;
    float meets_ = -1;  ///< seconds until the racket hits for certain; -1 if it isn't certain
    bool isHeld_ = false;
    bool hasGuest_ = false, isWelcome_ = false;  ///< the player has been told how to play, and given time
    bool hasLooked_ = false;
};

Ref<Match> matchOf(const Character& one) {
    ObjectRef& theBall = one.main->tball1;
    if (!theBall) theBall = create("tball2");
    const Ref<Match> match = theBall->getOrAdd<Match>();
    match->landmarks = one.main2;
    return match;
}

void takeRacket(Character& one) {
    if (one.holdItem && !isCalled(one.holdItem, {"Racket"})) one.ItemDrop();
    if (!one.holdItem) one.takeInHand(create("Racket"));
}

/// Runs along the baseline to this place, and waits for the ball.
void runAlong(Character& one, int end, float x, float pace) {
    constexpr float turning = 600;  // degrees a second
    vec3 at = one.object().position();
    const float step = std::clamp(x - at.x, -pace * frameTime, pace * frameTime);
    const bool runs = std::abs(step) > 0.5f * pace * frameTime;
    at.x += step;
    const quat facing = runs ? yaw(step > 0 ? 90 : -90) : towardsNet(end);
    one.object().setPose(at, rotateTowards(one.object().rotation(), facing, turning * frameTime));
    setPace(one, runs ? pace : 0);
}

Routine<> watchCourt(Character& one) {
    one.LookAtNow(vec3(middle, 0, (ends[0] + ends[1]) / 2));
    co_await seconds(1);
}

/// Plays at this end until called away, exhausted, or alone on a free day.
Routine<> playAt(Character& one, Ref<Match> match, int end) {
    const ObjectRef home = landmark(one.main2, end ? mark::tennisPlayer2 : mark::tennisPlayer1);
    const ObjectRef court = landmark(one.main2, mark::tennisCourt);
    Claim place;
    constexpr float patience = 90;
    float alone = 0;
    for (bool stepsAside = false; match && home && court && isOnItsFeet(one);) {
        const bool isAsked = end == 0 || !match->guest();
        if (!isAsked && place) {
            if (!std::exchange(stepsAside, true)) {
                co_await one.gotoPosBias(court->position());
                one.personalSpace();
            }
            co_await watchCourt(one);
            continue;
        }
        stepsAside = false;
        takeRacket(one);
        if (isFree(one) && match->isPlayed && place) {
            runAlong(one, end, match->spotFor(end), match->paceFor(end));
        } else if (flatDistance(one.object().position(), home->position()) > 0.3f) {
            co_await one.gotoPos(home->position());
        } else {
            one.object().setRotation(rotateTowards(one.object().rotation(), towardsNet(end), 400 * frameTime));
            if (!place) place = Claim(match, match->ready[size_t(end)], one.no);
            alone = match->ready[size_t(1 - end)] < 0 && !match->guest() ? alone + frameTime : 0;
            if (alone > patience && one.main->isWeekend()) co_return;
        }
        co_await nextFrame();
    }
}
}  // namespace

Routine<> Character::stateTennisClub() {
    speed = randomFloat(2, 3);
    if (!co_await gather(*this, landmark(main2, mark::tennisCourt),
                         words("テニス部へ行きます", "I'll go to\n the tennis club"),
                         words("テニスの授業へ行きます", "I'll go to\n the tennis class")))
        co_return goOnWith(st::freetime);
    personalSpace();
    putDownBag();
    int* const places[] = {&main->tennisPlayer1, &main->tennisPlayer2, &main->tennisPlayer1b, &main->tennisPlayer2b};
    for (Claim place;;) {
        if (!isOnItsFeet(*this)) {
            place.giveBack();
            co_await seconds(1);
            continue;
        }
        for (int* one : places) {  // takes the best free place: players before those who wait
            if (*one == no) break;
            if (*one >= 0) continue;
            place = Claim(main, *one, no);
            break;
        }
        if (main->tennisPlayer1 == no)
            co_await playAt(*this, matchOf(*this), 0);
        else if (main->tennisPlayer2 == no)
            co_await playAt(*this, matchOf(*this), 1);
        else
            co_await watchCourt(*this);
        if (isOnItsFeet(*this) && (main->tennisPlayer1 == no || main->tennisPlayer2 == no)) {
            setSchoolUniform();  // otherwise the club would call this person back at once
            co_return goOnWith(st::freetime);
        }
    }
}
