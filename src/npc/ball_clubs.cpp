// Soccer, basketball, and ball games in the pool: the nearest player runs after the ball and passes it on. Also the
// pitcher for the player's batting.
#include "character/everybody.h"
#include "character/poses.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "ui/texts.h"
#include "world/games/balls.h"
#include "world/landmarks.h"

struct BallClub {
    int club, state;
    float slowest, fastest;  ///< speed on the way to the club
    const char *clubJ, *clubE, *lessonJ, *lessonE;
    float chase;           ///< speed when running after the ball
    const char* movement;  ///< the movement that passes the ball
    float delay;
    void (Character::*hit)();
    float ahead = 0;  ///< metres from the meeting point to the middle of the game
};

namespace {
Routine<> playBall(Character& one, const BallClub& game, ObjectRef field, ObjectRef theBall);

constexpr BallClub soccer{soccerClub,
                          st::toSoccerClub,
                          2,
                          2.2f,
                          "サッカー部へ行きます",
                          "I'll go to\n the soccer club",
                          "サッカーの授業へ行きます",
                          "I'll go to\n the soccer class",
                          3,
                          "Kick",
                          0.4f,
                          &Character::kick},
    basketball{basketClub,
               st::toBaskeClub,
               2.4f,
               2.6f,
               "バスケ部へ行きます",
               "I'll go to\n the basketball club",
               "バスケの授業に行きます",
               "I'll go to\n the basketball class",
               3,
               "Kick",
               0.4f,
               &Character::kick2},
    swimming{swimmingClub,
             st::toSwimmingClub,
             1.8f,
             2.3f,
             "水泳部へ行きます",
             "I'll go to\n the swimming club",
             "水泳の授業へ行きます",
             "I'll go to\n the swimming class",
             2,
             "Punch",
             0.6f,
             &Character::punch,
             9};

/// False for teachers in the pool: they stay beside it in their clothes.
bool plays(const Character& who, const BallClub& game) { return game.club != swimmingClub || who.type == student; }

/// Everybody who plays except `without`. The player is asked to join.
std::vector<Ref<Character>> teamOf(const BallClub& game, const Character* without) {
    std::vector<Ref<Character>> team;
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who == without || !isAlive(*who) || who->freeze || !plays(*who, game)) continue;
        const bool member = who->clubNo == game.club || who->taikuNo == game.club;
        if (member && (who->state == game.state || isPlayer(*who))) team.push_back(who);
    }
    return team;
}

constexpr float withinReach = 0.8f;

/// Throws a ball back in that has stopped in a pond, behind a fence or at the other end of the school grounds.
void throwIn(const Character& who, Object& ball, vec3 middle) {
    constexpr float tooFar = 30;
    Ref<Body> body = ball.get<Body>();
    if (!body || ball.parent() || glm::length(body->velocity()) > 0.1f) return;
    const vec3 at = ball.position();
    const nav::Path way = nav::findPath(who.object().position(), at);
    const bool reachable = !way.corners.empty() && glm::distance(way.corners.back(), at) < withinReach;
    if (reachable && flatDistance(at, middle) < tooFar) return;
    ball.setPosition(middle + vec3(0, 1, 0));
}

/// A place near the game. Swimmers wait in the water.
vec3 placeToWait(Character& one, const BallClub& game, vec3 middle) {
    vec3 place;
    const bool swims = game.club == swimmingClub && plays(one, game);
    return swims && nav::randomPoint(middle, 5, place, nav::planned) ? place : one.getEscapePos(middle, 4);
}

void push(Character& who, const ObjectRef& thing, vec3 impulse) {
    constexpr float reach = 1.5f;  // the ball may have rolled on since the movement began
    who.playSound(Main::se27);
    crouch(who, false);
    if (thing && glm::distance(thing->position(), who.object().position()) <= reach * std::max(who.titan, 1.f))
        ::kick(*thing, impulse * who.main->titanSpeed(who.no));
}
}  // namespace

void Character::kick() { push(*this, ball, object().forward() * float(randomInt(5, 7)) + vec3(0, randomInt(1, 3), 0)); }
void Character::kick2() { push(*this, ball3, object().forward() * 3.f + vec3(0, randomInt(2, 5), 0)); }
void Character::punch() { push(*this, ball2, object().forward() * float(randomInt(13, 17))); }

Routine<> Character::stateSoccerClub() { return playBall(*this, soccer, landmark(main2, mark::soccerField), ball); }
Routine<> Character::stateBaskeClub() { return playBall(*this, basketball, find("/WayPoint/baske"), ball3); }
Routine<> Character::stateSwimmingClub() { return playBall(*this, swimming, find("/WayPoint/pool"), ball2); }

namespace {
Routine<> playBall(Character& one, const BallClub& game, ObjectRef field, ObjectRef theBall) {
    constexpr float near = 3;
    one.speed = randomFloat(game.slowest, game.fastest);
    if (!theBall || !co_await gather(one, field, words(game.clubJ, game.clubE), words(game.lessonJ, game.lessonE)))
        co_return one.goOnWith(st::freetime);
    vec3 middle = field->position();
    if (plays(one, game)) nav::nearest(middle + field->forward() * game.ahead, 2, middle);
    one.goalBias = vec3(0);
    auto distance = [&](const Character& who) { return glm::distance(who.object().position(), theBall->position()); };
    for (bool passed = false;;) {
        while (one.isCommunicate) co_await nextFrame();
        bool chases = !std::exchange(passed, false) && plays(one, game);
        // Two players may run for one ball. If more did, they would form a ring in which nobody reaches it.
        if (chases) {
            const std::vector<Ref<Character>> team = teamOf(game, &one);
            const auto isNearer = [&](const Ref<Character>& other) { return distance(*other) < distance(one); };
            chases = std::ranges::count_if(team, isNearer) <= (distance(one) > near ? 0 : 1);
        }
        if (chases) throwIn(one, *theBall, middle);
        chases ? one.headFor(theBall) : one.headFor(placeToWait(one, game, middle));
        one.speed = chases ? game.chase : 1.5f;
        one.showTalkText(chases ? words("ボールを追う", "I'll follow\n the ball.") : "");
        if (!co_await one.walkToGoal() || !chases ||
            flatDistance(theBall->position(), one.object().position()) > withinReach) {
            co_await one.scaledWait(1.5f, 3);
            continue;
        }
        Ref<Character> receiver = !isPlayer(one) && chance(0.3f) ? person(Character::playerNo) : nullptr;
        passed = bool(receiver);
        if (std::vector<Ref<Character>> team = teamOf(game, &one); !receiver && !team.empty()) receiver = anyOf(team);
        if (!receiver) {
            co_await nextFrame();
            continue;
        }
        one.LookAtNow(receiver->no);
        if (one.anim) one.anim->trigger(game.movement);
        one.later(game.delay, game.hit);
        one.showTalkText(filled(words("{name}にボールをパス", "Pass the ball\n to {name}"),
                                {{"name", Character::getLname(receiver->no)}}));
        co_await seconds(1.5);
    }
}

bool canPitch(const Character& who) {
    const Main& main = *who.main;
    return main.inBatterBox && main.stateBaseBall == pitch::over && isFree(who);
}

/// True if the player has left, so that the pitcher needn't wait any longer.
bool isLeftAlone(const Character& who) {
    constexpr float tooFar = 25;
    const Ref<Character> batter = person(Character::playerNo);
    return !who.main->inBatterBox && isFree(who) &&
           (!batter || glm::distance(batter->object().position(), who.object().position()) > tooFar);
}

/// Throws the ball past the batter, mostly through the strike zone. After two balls the throws are more accurate.
void throwPitch(const Character& who, baseBall& ball, vec3 plate) {
    struct Spread {
        float from, to;
    };
    constexpr Spread spreads[] = {{-0.4f, 0.3f}, {-0.4f, 0.3f}, {-0.3f, 0.25f}, {-0.25f, 0.25f}};
    Main& main = *who.main;
    const Spread spread = spreads[std::clamp(main.unfairBall, 0, 3)];
    constexpr float talents[] = {0.9f, 1.2f, 1};
    float speed = randomFloat(4, 7) * talents[who.no % 3];
    if (who.sex) speed *= 1.6f;
    if (!who.sex && who.model == build::officer) speed *= 1.7f;
    if (who.type == reimu) speed *= 1.9f;  // she throws surprisingly hard
    const vec3 hand = who.playerRightHand ? who.playerRightHand->position() : who.object().toWorld({0, 1.4f, 0.5f});
    ball.object().setPosition(hand);
    ball.speed = normalized(plate + vec3(1, 0, -1) * randomFloat(spread.from, spread.to) - hand) * speed;
    main.pitcherBallSpeed = int(speed * 10);
    main.stateBaseBall = pitch::thrown;
}
}  // namespace

Routine<> Character::stateBaseBallClub() {
    const ObjectRef mound = landmark(main2, mark::pitchersMound), plate = landmark(main2, mark::homePlate);
    const Ref<baseBall> theBall = main->baseBall ? main->baseBall->get<baseBall>() : nullptr;
    if (main->pitcherNo != no || !mound || !plate || !theBall) co_return goOnWith(st::freetime);
    main->unfairBall = main->strikeBall = main->outCount = main->homeRun = 0;
    speed = 2.5f;
    if (!co_await move(mound)) co_return goOnWith(st::freetime);
    for (;;) {
        LookAtNow(plate);
        pose("Pitcher", true);
        while (!canPitch(*this)) {
            if (isLeftAlone(*this)) co_return goOnWith(st::freetime);
            co_await nextFrame();
        }
        co_await scaledWait(4, 6);
        tellPlayer("");
        if (!canPitch(*this)) continue;
        if (anim) anim->trigger("PitcherPitch");
        co_await seconds(2.4);
        if (!isFree(*this)) continue;
        throwPitch(*this, *theBall, plate->position());
        playSound(Main::se27);
        co_await seconds(5);
    }
}
