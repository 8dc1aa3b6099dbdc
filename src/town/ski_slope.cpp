// A day at the slope: up by ropeway and down on a snowboard, again and again.
#include <optional>

#include "character/everybody.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "town/pastimes.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"
#include "world/rides/ropeway.h"
#include "world/rides/ski_board.h"
#include "world/zones.h"

namespace {
const quat stands = yaw(65);  ///< sideways on the board

/// Steers a snowboard down the slope. The run ends at the foot, or after a minute if the board gets stuck. A rider who
/// is called away takes the board along, hidden.
class SkiRun final : public Component {
public:
    Ref<Character> rider;
    float strength = 0.5f, push = 2, left = 60;
    void onFrame() override;

private:
    BoardOnSnow snow_;
};

void SkiRun::onFrame() {
    constexpr float footOfSlope = 0.7f;
    const Ref<Body> body = object().get<Body>();
    if (!rider || carrierOf(*rider) != object() || !body) {
        if (rider && flatDistance(rider->object().position(), object().position()) < 1) return;
        object().setOn(false);
        return object().remove(this);
    }
    left -= frameTime;
    push -= frameTime;
    if (push <= 0) {
        constexpr vec3 ways[] = {{2, 0, -2}, {-2, 0, -2}, {0, 0, -2.5f}};
        body->push(strength * ways[randomInt(0, 2)]);
        push = randomFloat(2, 5);
        rider->showTalkText(words("やっほー！", "Yeah!"));
    }
    // Keeps the board on the snow.
    constexpr float edgeWest = -101, edgeEast = -80.5f, back = 1.5f;
    vec3 going = body->velocity();
    const float x = object().position().x;
    if ((x < edgeWest && going.x < back) || (x > edgeEast && going.x > -back)) {
        going.x = moveTowards(going.x, x < edgeWest ? back : -back, 8 * frameTime);
        body->setVelocity(going);
    }
    quat level = snow_.level(object());
    if (flatLength(going) > 1) level = rotateTowards(level, yaw(yawOf(going)), 120 * frameTime);
    snow_.lay(object(), *rider, level, stands, frameTime);
    if (object().position().y >= footOfSlope && left > 0) return;
    rider->showTalkText(words("たのしい！", "fun!"));
    rider->smileSakura();
    if (rider->state == st::ski) rider->state = st::liftStop1;  // a rider who was called meanwhile goes there instead
    getOff(*rider);
    body->setVelocity(vec3(0));
}

/// Everybody wears the gym suit on the slope, since others look up at them.
void dressForSlope(Character& who) {
    if (!isOfSchool(who.type) || (!who.sex && !takesOutfits(who.model)) || who.wornNo == gymSuitFor(who)) return;
    changeInto(who, gymSuitFor(who));
}
}  // namespace

void leaveSlope(const Visit& here) {
    Character& who = here.who;
    if (!isSteered(who) && who.wornNo == gymSuitFor(who) && who.cosNo != who.wornNo) wearDayClothes(who);
}

Routine<> waitForRopeway(Character& who) {
    constexpr float foot = 130;
    const ObjectRef stop = landmark(who.main2, mark::ropewayQueue);
    if (!stop) co_return;
    if (who.object().position().z < foot) who.showTalkText(words("スキー場に行きます", "I'll go to\nski area."));
    who.speed = 5;
    while (!who.hasLesson() && !co_await who.gotoPosBias(stop->position())) co_await seconds(2);
    who.personalSpace();
    dressForSlope(who);
    const ObjectRef car = landmark(who.main2, mark::ropewayValley);  // the car arrives here
    while (!who.hasLesson()) {
        const bool isPushedOff = car && flatDistance(who.object().position(), car->position()) > lift::reach;
        if (isPushedOff && isFree(who)) {
            co_await who.gotoPosBias(stop->position());
            who.personalSpace();
        }
        co_await seconds(1);
    }
    who.goOnWith(st::freetime);  // free time sends them to the lesson
}

namespace {
constexpr float apart = 1.3f;  ///< metres between people who start side by side

/// True if somebody stands in the way of a start from here, or is about to start here themselves.
bool isStartTaken(const Character& who, vec3 start) {
    constexpr float ahead = 4;
    for (const Character& other : everybody()) {
        const vec3 to = other.object().position() - start;
        if (other.no != who.no && std::abs(to.x) < 0.8f * apart && to.z < apart / 2 && to.z > -ahead) return true;
    }
    return false;
}

/// The nearest free place along the upper edge of the slope.
std::optional<vec3> freeStart(const Character& who, vec3 top) {
    constexpr float breadth = 6;
    const float own = who.object().position().x;
    std::optional<vec3> best;
    for (float x = top.x - breadth; x <= top.x + breadth; x += apart)
        if ((!best || std::abs(x - own) < std::abs(best->x - own)) && !isStartTaken(who, {x, top.y, top.z}))
            best = vec3(x, top.y, top.z);
    return best;
}
}  // namespace

Routine<> skiDown(Character& who) {
    const ObjectRef top = landmark(who.main2, mark::slopeTop);
    if (!top) co_return;
    who.speed = randomFloat(0.5f, 1);
    if (glm::distance(who.object().position(), top->position()) > 4)
        while (!co_await who.gotoPosBias(top->position())) co_await seconds(2);
    co_await who.scaledWait(0, 3);  // so that people start one after the other
    std::optional<vec3> start;
    while (!(start = freeStart(who, top->position()))) co_await seconds(1);
    dressForSlope(who);
    if (!who.skiBall) who.skiBall = create(chance(0.5f) ? "SkiBall" : "SkiBall2");
    if (!who.skiBall) co_return;
    who.skiBall->setOn(true);
    who.skiBall->setPose(*start + vec3(0, 0.4f, 0), yaw(180));
    const Ref<Body> body = who.skiBall->get<Body>();
    if (body) body->setVelocity(vec3(0));
    boardSeat(who, who.skiBall, {0, -0.365f, 0}, stands, false);
    who.isSki = true;
    Ref<SkiRun> run = who.skiBall->getOrAdd<SkiRun>();
    run->rider = &who;
    run->left = 60;
    run->push = 2;
    run->strength = randomFloat(0.3f, 0.7f);
    if (body) body->push(vec3(0, 0, -4) * run->strength);
    who.showTalkText(words("やっほー！", "Yeah!"));
}
