// The health check: students in gym suits queue for the two scales, and the nurse reads out height and weight.
#include <algorithm>
#include <optional>

#include "character/claims.h"
#include "character/everybody.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "npc/events.h"
#include "npc/requests.h"
#include "ui/texts.h"

namespace {
constexpr int closed = -2, unused = -1;

bool isExpected(const Character& who) { return who.type == student && who.event == st::physicalMeasure; }

/// The nurse, called back if she is elsewhere, but not from the restroom. Nothing if she can't come.
Ref<Character> nurseOnDuty() {
    Ref<Character> nurse = person(Main::nurseNo);
    if (!nurse || isOneOf(nurse->state, {st::actToilet, st::mensToilet, st::talking})) return nurse;
    if (nurse->state != st::physicalMeasure) request(*nurse, st::physicalMeasure);
    const bool comes = nurse->state == st::physicalMeasure && isAlive(*nurse) && !nurse->sleep;
    return comes ? nurse : nullptr;
}

/// The line of the queue, from the scales out of the door along the way to the lockers.
nav::Path queueFor(const Character& who, vec3 first) {
    const ObjectRef locker = Character::getLocker(who.no);
    nav::Path way = nav::findPath(first, locker ? locker->position() + locker->forward() * 0.5f : first);
    if (way.corners.empty()) way.corners = {first};
    return way;
}
vec3 placeInQueue(const nav::Path& queue, size_t ahead) {
    constexpr float apart = 0.7f;
    float far = apart * float(ahead);
    for (size_t i = 1; i < queue.corners.size(); i++) {
        const vec3 from = queue.corners[i - 1], leg = queue.corners[i] - from;
        if (far < glm::length(leg)) return from + normalized(leg) * far;
        far -= glm::length(leg);
    }
    return queue.corners.back();
}

/// A student in the queue. When one leaves, the others move up.
class Waiting {
public:
    Waiting() { all_.push_back(this); }
    Waiting(const Waiting&) = delete;
    ~Waiting() { std::erase(all_, this); }
    size_t ahead() const { return size_t(std::find(all_.begin(), all_.end(), this) - all_.begin()); }
    static size_t count() { return all_.size(); }

private:
    static inline std::vector<const Waiting*> all_;
};

/// The place after `ahead` others. If the player stands in the queue, everybody behind moves back by one.
size_t placeBehind(const nav::Path& queue, size_t ahead) {
    constexpr float onIt = 0.4f;
    Ref<Character> player = Main::Auto ? nullptr : person(Main::playerNo);
    for (size_t i = 0; player && i <= ahead; i++)
        if (glm::distance(placeInQueue(queue, i), player->object().position()) < onIt) return ahead + 1;
    return ahead;
}

Routine<> moveUp(Character& who, const nav::Path& queue, size_t ahead) {
    ahead = placeBehind(queue, ahead);
    const vec3 place = placeInQueue(queue, ahead);
    if (flatDistance(who.object().position(), place) < 0.2f) co_return;
    co_await who.walkNear(place);
    who.LookAtNow(ahead ? placeInQueue(queue, ahead - 1) : find("/WayPoint/nurse2")->position());
}

/// Waits for a scale and reserves it. Returns an empty claim if there is no nurse, or she can't reach the scale.
Routine<Claim> waitForScale(Character& who, int& scale, const nav::Path* queue = nullptr) {
    constexpr double poll = 0.1, patience = 120;
    double waited = 0;
    std::optional<Waiting> turn;
    if (queue) turn.emplace();
    while (Ref<Character> nurse = waited < patience ? nurseOnDuty() : nullptr) {
        const bool isOpen = scale != closed && nurse->state == st::physicalMeasure;
        if (isOpen && scale == unused && (!turn || !turn->ahead())) co_return Claim(who.main, scale, who.no);
        if (turn) co_await moveUp(who, *queue, turn->ahead());
        co_await seconds(poll);
        waited = isOpen ? 0 : waited + poll * double(Main::speed4);
    }
    co_return Claim();
}

/// Lets the nurse say a text, once the previous one has been shown long enough. False if there is no nurse any more.
Routine<bool> announce(std::string text) {
    constexpr float each = 2, longest = 40;  // seconds at which a balloon's countdown starts
    Ref<Character> nurse = nurseOnDuty();
    while (nurse && nurse->ballonTalkTimer > longest - each / Main::speed4) {
        co_await seconds(0.1);
        nurse = nurseOnDuty();
    }
    if (nurse) nurse->showTalkText(text);
    co_return nurse != nullptr;
}

Routine<> bringToScales(Character& who) {
    ObjectRef height = find("/WayPoint/nurse2"), weight = find("/WayPoint/nurse3"), front = find("/WayPoint/nurse4");
    if (!height || !weight || !front) co_return;
    const nav::Path queue = queueFor(who, front->position());
    who.goalBias = vec3(0);
    if (!co_await who.walkNear(placeInQueue(queue, Waiting::count()))) co_return;
    who.showTalkText("");
    who.LookAtNow(front);

    Claim first = co_await waitForScale(who, Main::mesure1, &queue);
    if (!first || !co_await who.move(height)) co_return;
    who.showTalkText(words("背が伸びたかな？", "Has my height\nincreased?"));
    co_await who.scaledWait(5, 5);
    if (!co_await announce(filled(words("身長{height}cm", "your height is\n{height}cm"),
                                  {{"height", formatNumber(Main::GetSincho(who.no), 1)}})))
        co_return;
    co_await who.scaledWait(2, 2);

    Claim second = co_await waitForScale(who, Main::mesure2);
    if (!second || !co_await who.move(weight)) co_return;
    first.giveBack();  // the next student can be measured now
    who.showTalkText(words("・・・", "・・・"));
    co_await who.scaledWait(5, 5);
    if (!co_await announce(filled(words("体重{weight}kg", "Your weight is\n{weight}kg"),
                                  {{"weight", formatNumber(Main::GetTaijyu(who.no), 1)}})))
        co_return;
    co_await who.scaledWait(2, 2);
    co_await announce(words("次", "Next!"));
}

Routine<> examine(Character& nurse) {
    for (int* scale : {&Main::mesure1, &Main::mesure2})
        if (!Claim::isHeld(*scale)) *scale = closed;
    ObjectRef post = find("/WayPoint/nurse");
    if (!post) co_return;
    nurse.speed = 2.5f;
    while (!co_await nurse.walkNear(post->position())) co_await nurse.scaledWait(2, 2);
    nurse.showTalkText(words("身体測定\nはじめるわよ", "Start \nPhisical Mesurement!"));
    for (int* scale : {&Main::mesure1, &Main::mesure2})
        if (!Claim::isHeld(*scale)) *scale = unused;

    auto isOver = [] {
        for (Character& who : everybody())
            if (isExpected(who)) return false;
        return true;
    };
    while (!isOver()) {
        const int measured = Main::mesure1 >= 0 ? Main::mesure1 : Main::mesure2;
        if (measured >= 0) nurse.LookAtNow(measured);
        co_await seconds(0.1);
    }
    nurse.showTalkText("");
}
}  // namespace

Routine<> takeHealthCheck(Character& who) {
    who.event = who.state;
    if (who.type == nurse) {
        co_await examine(who);
    } else if (who.type == student) {
        who.standUp();
        who.speed = 2.5f;
        who.showTalkText(words("身体測定だから\nロッカーに行きます", "Phyical Mesurement\nI'll go to my locker"));
        if (co_await changeIntoGymSuit(who)) co_await bringToScales(who);
        who.event = st::none;
        who.isToBeMeasured = false;
        who.showTalkText("");
        who.speed = 2;
        co_await changeIntoUniform(who);
        if (!who.isUniform(who.no)) who.setSchoolUniform();
    }
    who.goOnWith(leaveEvent(who));
}
