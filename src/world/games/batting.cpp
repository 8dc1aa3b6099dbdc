// The batting game: the flight of the ball after a pitch and off the bat, and the umpire's calls.
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/games/balls.h"
#include "world/landmarks.h"

namespace {
ComponentType<baseBall> baseballs("BaseBall");

constexpr float size = 0.05f;   ///< height of its middle when it lies on the ground
constexpr float net = 8;        ///< metres; a higher ball is out of the field
constexpr float longest = 30;   ///< seconds after which a ball is called foul
constexpr float toMiddle = 70;  ///< yaw of the bat that sends the ball to the middle of the field

/// How hard the player hits, by sex and body.
float strengthOf(const Character& player) {
    constexpr float usual = 7, models[] = {1.1f, 1, 0.85f, 1.2f};
    if (player.sex) return usual * 1.3f;
    return usual * (player.model >= 0 && player.model < 4 ? models[player.model] : 1);
}

/// Share of the force by distance from the middle of the bat's thick end.
float qualityOf(float distance) {
    constexpr std::pair<float, float> steps[] = {
        {0.4f, 0.2f}, {0.35f, 0.3f}, {0.3f, 0.5f}, {0.25f, 0.8f}, {0.2f, 0.9f}};
    for (auto [beyond, share] : steps)
        if (distance > beyond) return share;
    return 1;
}

/// An early or late swing has less force and sends the ball to the side.
struct Timing {
    float force = 1, aside = 0;
};
Timing timingOf(float late) {
    if (late > 25) return {0.7f, 20};
    if (late > 15) return {0.8f, 15};
    if (late > 5) return {0.9f, 10};
    if (late < -25) return {0.7f, -22};
    if (late < -15) return {0.8f, -12};
    if (late < -5) return {0.9f, -5};
    return {};
}

float liftFor(float power) {
    if (power <= 3) return randomFloat(-1, 4);
    if (power <= 4) return randomFloat(-1, 3);
    if (power <= 5) return randomFloat(-0.5f, 3);
    if (power <= 6) return randomFloat(-0.3f, 2);
    return randomFloat(0, 0.6f);
}
}  // namespace

vec3 battersPlace(const Character& batter) {
    constexpr vec3 besidePlate(0.8f, 0, -0.9f);
    constexpr float farthest = 0.35f;  // metres that the batter moves towards a ball that passes beside the plate
    const vec3 at = batter.object().position();
    const ObjectRef plate = landmark(batter.main2, mark::homePlate), thing = batter.main->baseBall;
    if (!plate || !thing) return at;
    vec3 place = plate->position() + besidePlate;
    const int state = batter.main->stateBaseBall;
    if (const Ref<baseBall> ball = thing->get<baseBall>(); state == pitch::thrown || state == pitch::swungAt) {
        const vec3 way = normalized({ball->speed.x, 0, ball->speed.z}), left = plate->position() - thing->position();
        const vec3 beside = way * glm::dot(left, way) - left;
        place += moveTowards(vec3(0), {beside.x, 0, beside.z}, farthest);
    }
    return {place.x, at.y, place.z};
}

void baseBall::onStart() { main = gameManager(); }

void baseBall::onFrame() {
    if (!main || main->pause) return;
    int& state = main->stateBaseBall;
    if (main->pitcherNo < 0) state = pitch::over;
    vec3 at = object().position() + speed * frameTime;
    if (state == pitch::over) {  // the game is over: the ball falls and rolls out
        speed = speed * (1 - frameTime) - vec3(0, 9.8f * frameTime, 0);
        aloft_ = 0;
    } else if (state > pitch::swungAt && at.y > size) {
        speed.y -= 0.71f * frameTime;  // little gravity, so that a hit can be watched
    }
    if (at.y < size) {
        at.y = size;
        speed.y = 0;
    }
    object().setPosition(at);
    if (state == pitch::over) return;

    aloft_ += frameTime;
    const bool hasStopped = glm::length(speed) < 0.15f;
    if (aloft_ > longest || (hasStopped && state == pitch::foul)) return callFoul();
    if (!hasStopped) return;
    main->strikeBall = main->unfairBall = 0;  // the ball was in play, which ends the count
    state = pitch::over;
}

void baseBall::onTouch(const Touch& touch) {
    if (!main || main->pitcherNo < 0 || main->stateBaseBall == pitch::over || !touch.otherObject) return;
    int& state = main->stateBaseBall;
    const Name thing = touch.otherObject->name();
    const bool isHit = state > pitch::swungAt, isOverNet = object().position().y > net;
    auto dropOffNet = [&] { speed *= isOverNet ? vec3(1) : vec3(-0.2f, 0, -0.2f); };
    if (thing == "bat0" && state == pitch::swungAt) return meetBat(*touch.otherObject);
    if (thing == "ballTarget" && !isHit) return callStrike();
    if (thing == "ballTarget2" && !isHit) return state == pitch::thrown ? callBall() : callStrike();
    if (!isHit) return;
    if (isOneOf(thing, {"Ground", "infield", "pitching_mound"})) {
        speed *= vec3(0.8f, -0.4f, 0.8f);
        if (state == pitch::inAir) state = pitch::onGround;
    } else if (thing == "Ami") {
        if (state == pitch::inAir) return callHomeRun();
        speed *= vec3(-0.9f, 1, -0.9f);
    } else if (thing == "Ami2" || (thing == "Ami3" && isOverNet)) {
        dropOffNet();
        callFoul();
    } else if (thing == "Ami3") {
        dropOffNet();
        state = pitch::foul;
    }
}

void baseBall::onTouchStay(const Touch& touch) {
    if (main && main->stateBaseBall > pitch::swungAt && touch.otherObject && touch.otherObject->name() == "Ground")
        speed *= vec3(0.95f, 1, 0.95f);
}

void baseBall::meetBat(const Object& bat) {
    const Ref<Character> player = person(Character::playerNo);
    if (!player) return;
    const float points = bat.angles().y;
    const Timing timing = timingOf(angleBetween(toMiddle, points));
    const float power = strengthOf(*player) * qualityOf(glm::distance(bat.position(), object().position())) *
                        timing.force * randomFloat(0.85f, 1.1f);
    constexpr float weakest = 2.5f;
    if (power < weakest || !chance(0.7f)) return;  // a miss
    vec3 way = yaw(points + 180 + timing.aside + randomFloat(-15, 15)) * vec3(0, 0, 1);
    way.y = liftFor(power);
    speed = normalized(way) * power;
    aloft_ = 0;
    main->stateBaseBall = pitch::inAir;
    player->playSound(Main::se27);
}

void baseBall::call(const std::string& text) {
    main->stateBaseBall = pitch::over;
    tellPlayer(text);
}

namespace {
/// A call with the speed of the pitch. Balls fly slower here than real ones, so the km/h on the screen are ten times
/// the metres per second.
std::string withSpeed(const char* text, const Main& main) {
    return filled(words(text, text), {{"speed", std::to_string(main.pitcherBallSpeed)}});
}
}  // namespace

void baseBall::callStrike() {
    if (++main->strikeBall < 3) return call(withSpeed("Strike {speed}km/h", *main));
    main->strikeBall = main->unfairBall = 0;
    main->outCount++;
    call(withSpeed("Strike Out {speed}km/h", *main));
    if (Ref<Character> pitcher = person(main->pitcherNo)) {
        if (pitcher->anim) pitcher->anim->trigger("Joy");
        pitcher->showTalkText(words("やったー！", "Yeah!"));
    }
}

void baseBall::callBall() {
    if (++main->unfairBall < 4) return call(withSpeed("Ball {speed}km/h", *main));
    main->strikeBall = main->unfairBall = 0;
    call(withSpeed("Four Ball {speed}km/h", *main));
}

void baseBall::callFoul() {
    if (main->strikeBall < 2) main->strikeBall++;  // a foul is never the third strike
    call(words("Foul Ball", "Foul Ball"));
}

void baseBall::callHomeRun() {
    main->homeRun++;
    call(words("Home Run", "Home Run"));
    if (Ref<Character> player = person(Character::playerNo)) rejoice(*player);
}
