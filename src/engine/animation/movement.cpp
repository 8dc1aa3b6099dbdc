#include "engine/animation/movement.h"

namespace {
constexpr float walkPace = 1.1f, runPace = 3;  ///< metres a second for which the two clips are written
float smoothstep(float from, float to, float value) {
    float t = std::clamp((value - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}
}  // namespace

Movement::Movement(const Graph& graph, int number)
    : graph_(&graph),
      values_(size_t(Graph::parameters().count())),
      shown_(graph.start),
      life_(float(number % 23) * 1.7f),
      odd_(number % 2 != 0) {
    body_.state = graph.start;
    for (auto [parameter, value] : graph.numbers) values_[size_t(parameter)] = value;
    triggers_.reserve(4);
}

void Movement::set(int parameter, float value) {
    if (!std::isfinite(value)) return;
    float& old = values_[size_t(parameter)];
    if (old == value) return;
    old = value;
    if (parameter == 0) return;  // the speed is checked in every frame anyway
    changed_ = true;
    if (value != 0) interrupted_ = true;
}

bool Movement::isMove(int state) const {
    for (const auto& [speed, move] : graph_->moves)
        if (move == state) return true;
    return false;
}

// --- the clock

void Movement::Track::enter(int next, float fade, Until how, bool counts) {
    if (fade > 0) {
        past = {state, time, fade, fade, counts, nullptr};
    } else {
        past = {};
    }
    state = next;
    time = 0;
    clock = 1;
    until = how;
}

void Movement::Track::advance(float seconds) {
    time += seconds * clock;
    if (past.left <= 0) return;
    past.time += seconds;
    past.left -= seconds;
}

void Movement::advance(float seconds, float distance) {
    life_ += seconds;
    if (!std::isfinite(distance)) distance = 0;
    if (seconds > 0) pace_ += (std::abs(distance) / seconds - pace_) * std::min(1.f, seconds * 8);
    landed_ = -1;
    float before = body_.time;
    const Clip& now = clip(body_.state);
    if (body_.state == graph_->walk || body_.state == graph_->run) {
        const float from = phase_;
        phase_ += distance / (glm::mix(clip(graph_->walk).stride, clip(graph_->run).stride, running()) * reach());
        setDown(from, phase_);
        phase_ -= std::floor(phase_);
        body_.advance(seconds);
    } else if (now.stride > 0) {
        body_.advance(seconds);
        body_.time = before + distance / now.stride * now.length * body_.clock;
        setDown(before / now.length, body_.time / now.length);
    } else {
        body_.advance(seconds);
    }
    upper_.advance(seconds);
    travel(before);

    if (changed_) pose_ = due(graph_->poses);
    for (Wish* wish : {&wish_, &upperWish_})
        if (wish->state >= 0) take(std::exchange(*wish, {}));
    if (!triggers_.empty()) takeTriggers(seconds);  // after the fades, so that gestures start from the new state
    const Clip& last = clip(body_.state);
    bool over =
        (body_.until == Until::end || (body_.until == Until::walking && !last.loop)) && body_.time >= last.length;
    bool left = (body_.until == Until::walking && speed() > 0) ||
                (interrupted_ && (body_.until == Until::walking || body_.until == Until::fade));
    if (over || left) body_.until = Until::due;
    if (body_.until == Until::due) followPoses();
    if (changed_ || upper_.state >= 0) followUpperPoses();
    if (std::exchange(cuts_, false)) body_.past = upper_.past = {};
    changed_ = interrupted_ = false;

    bool stands = body_.state == graph_->start && speed() <= 0;
    legsToo_ = moveTowards(legsToo_, stands ? 1.f : 0.f, seconds * 6);
    const Past& old = body_.past;
    shown_ = old.left > 0 && old.counts ? old.state : body_.state;
    shownUpper_ = upper_.state;
}

/// Notes which foot was set down. A stride begins with the left heel; the right one follows half a stride later.
void Movement::setDown(float before, float after) {
    const float steps = std::floor(std::max(before, after) * 2);
    if (steps != std::floor(std::min(before, after) * 2)) landed_ = int(steps) & 1;
}

void Movement::travel(float before) {
    step_ = {};
    const Clip& now = clip(body_.state);
    if (!travelling || !now.travels) return;
    vec3 from = now.way(before), to = now.way(body_.time);
    if (now.loop && std::floor(body_.time / now.length) > std::floor(before / now.length))
        to += now.way(now.length * 0.9999f) - now.way(0);
    step_ = {{to.x - from.x, 0, to.z - from.z}, from.y, to.y - from.y};
}

// --- which state comes next

void Movement::takeTriggers(float seconds) {
    for (Waiting& waiting : triggers_) {
        if (const Graph::Way* way = graph_->gesture(waiting.parameter)) {
            const bool upper = way->upper || graph_->states[size_t(body_.state)].legsStay;
            // The arms carry somebody, and can't wave.
            const bool isLaden = upper_.state >= 0 && upper_.until == Until::fade;
            if (!upper || !isLaden) enter(upper ? upper_ : body_, way->state, way->fade, Until::end);
            waiting.left = 0;
        }
        waiting.left -= seconds;
    }
    std::erase_if(triggers_, [](const Waiting& waiting) { return waiting.left <= 0; });
}

void Movement::take(const Wish& wish) {
    const auto& [state, seconds, upper, onlyToStand] = wish;
    if (onlyToStand && dueState(pose_) != graph_->start) return;
    const Graph::State* known = size_t(state) < graph_->states.size() ? &graph_->states[size_t(state)] : nullptr;
    if (!known || !known->clip) return;
    if (const Graph::Way* way = known->way) {
        Track& track = upper || (way->upper && way->until == Until::fade) ? upper_ : body_;
        if (state != track.state) cutTo(track, state, seconds, way->until);
        return;
    }
    // Any other state is chosen by the parameters. The fade leads to the state that they ask for, and ends gestures and
    // held poses.
    if (int next = dueState(pose_); next != body_.state) cutTo(body_, next, seconds, Until::due);
    if (upper_.state >= 0 && upper_.until == Until::fade) cutTo(upper_, -1, seconds, Until::due);
}

const Graph::Pose* Movement::due(const std::vector<Graph::Pose>& rows) const {
    for (const Graph::Pose& row : rows) {
        float now = value(row.parameter);
        if (row.value > 0 ? now == row.value : now != 0) return &row;
    }
    return nullptr;
}

int Movement::dueState(const Graph::Pose* pose) const {
    if (pose && pose->endsWalking && speed() > 0) pose = nullptr;
    if (!pose) {
        int state = graph_->start;
        for (const auto& [from, move] : graph_->moves)
            if (speed() >= from) state = move;
        return state;
    }
    if (pose->walking >= 0 && speed() > 0) return pose->walking;
    return pose->heldState >= 0 && holds && holds(pose->held) ? pose->heldState : pose->state;
}

/// Seconds in which a state fades out. A pose takes as long as it took to begin, so people leave a chair as they sat
/// down.
float Movement::fadeOf(int state) const {
    for (const Graph::Pose& row : graph_->poses)
        if (row.state == state || row.heldState == state) return row.fade;
    return graph_->fade;
}

void Movement::enter(Track& track, int next, float fade, Until how, bool counts) {
    const bool between = &track == &body_ && track.past.left > 0;
    auto still = between ? std::make_shared<const Moment>(legs()) : nullptr;
    track.enter(next, fade, how, counts);
    track.past.still = std::move(still);
}

/// Changes to a state that was asked for by name. With 0 seconds, `playing` sees the new state at once, but the visible
/// body still takes the time that its pose needs.
void Movement::cutTo(Track& track, int next, float seconds, Until how) {
    const float least = std::max(track.state >= 0 ? fadeOf(track.state) : 0, next >= 0 ? fadeOf(next) : 0);
    enter(track, next, std::max(seconds, least), how, seconds > 0);
}

void Movement::followPoses() {
    int state = dueState(pose_);
    if (state != body_.state) {
        if (state != graph_->start && body_.state != graph_->start && isMove(state) && isMove(body_.state))
            body_.state = state;  // walking and running are one movement and need no fade
        else
            enter(body_, state, pose_ ? pose_->fade : fadeOf(body_.state), Until::due);
    }
    body_.clock = pose_ && pose_->clock >= 0 ? value(pose_->clock) : 1;
}

void Movement::followUpperPoses() {
    if (upper_.state >= 0 && upper_.until == Until::fade) return;
    if (upper_.state >= 0 && upper_.until == Until::end && upper_.time < clip(upper_.state).length) return;
    const Graph::Pose* pose = due(graph_->upperPoses);
    int state = pose ? pose->state : -1;
    if (state != upper_.state) upper_.enter(state, pose ? pose->fade : graph_->fade, Until::due);
}

// --- the pose

/// 0 while walking, 1 while running.
float Movement::running() const { return smoothstep(walkPace * 1.4f, runPace * 0.9f, pace_); }
/// Length of the steps, 0.4..1. Somebody who walks slowly takes shorter steps, not only fewer.
float Movement::reach() const { return std::clamp(std::sqrt(pace_ / walkPace), 0.4f, 1.f); }

Moment Movement::gait() const {
    const Clip &walk = clip(graph_->walk), &run = clip(graph_->run);
    float runs = running(), steps = reach() * smoothstep(0, 0.12f, pace_);  // somebody who doesn't get ahead stands
    if (runs >= 1) return run.at(phase_ * run.length);
    Moment m = walk.at(phase_ * walk.length);
    if (runs > 0) return blend(m, run.at(phase_ * run.length), runs);
    return steps < 1 ? blend(Clip::stand(), m, steps) : m;
}

Moment Movement::sample(int state, float time) const {
    if (state == graph_->walk || state == graph_->run) return gait();
    if (state != graph_->start) return clip(state).at(time, travelling);
    Moment m = clip(state).at(life_);
    return odd_ ? mirrored(m) : m;
}

/// Lets an arm go on with what it did, such as swinging or lying in the lap, if the gesture only lets it hang. The arm
/// keeps its direction, even if the gesture straightens the back of somebody who crouches.
static void leaveIdleArms(Moment& gesture, const Moment& below) {
    const quat straightens =
        glm::conjugate(spineOn(below, gesture) * gesture[Bone::chest]) * below[Bone::spine] * below[Bone::chest];
    for (Bone arm : {Bone::leftArm, Bone::rightArm}) {
        float like = 1;  // cosine of half the angle to an arm at ease
        for (size_t i = size_t(arm); i < size_t(arm) + 2; i++)
            like = std::min(like, std::abs(glm::dot(gesture.turn[i], Clip::stand().turn[i])));
        float acts = smoothstep(0.0055f, 0.034f, 1 - like);  // from 12 to 30 degrees
        gesture[arm] = between(straightens * below[arm], gesture[arm], acts);
        for (size_t i = size_t(arm) + 1; i < size_t(arm) + 3; i++)
            gesture.turn[i] = between(below.turn[i], gesture.turn[i], acts);
    }
}

/// Adds breathing, which goes on whatever else a person does.
void Movement::breathe(Moment& m) const {
    float in = std::sin(life_ * 1.7f) * 0.013f;  // radians
    m[Bone::chest] = m[Bone::chest] * quat(1, -in, 0, 0);
    m[Bone::neck] = m[Bone::neck] * quat(1, in * 0.7f, 0, 0);
    for (Bone arm : {Bone::leftArm, Bone::rightArm})
        m[arm] = m[arm] * quat(1, in * 0.8f, 0, (arm == Bone::leftArm ? -0.6f : 0.6f) * in);
}

/// The pose of the whole body, before gestures of the upper body are added.
Moment Movement::legs() const {
    const Past& before = body_.past;
    Moment m = sample(body_.state, body_.time);
    return before.left > 0 ? stepOver(sample(before), m, 1 - before.left / before.fade) : m;
}

Moment Movement::moment() const {
    Moment m = legs();
    const Past& faded = upper_.past;
    float fading = faded.left > 0 ? faded.left / faded.fade : 0;
    auto lay = [&](int state, float time, float weight) {
        Moment above = sample(state, time);
        leaveIdleArms(above, m);
        if (legsToo_ > 0 && !clip(state).upper) m = blend(m, above, weight * legsToo_);
        m = layered(m, above, weight);
    };
    if (fading > 0 && faded.state >= 0) lay(faded.state, faded.time, upper_.state >= 0 ? 1 : fading);
    if (upper_.state >= 0) lay(upper_.state, upper_.time, 1 - fading);
    if (graph_->walk >= 0) breathe(m);
    return m;
}
