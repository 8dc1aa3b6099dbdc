/*
 * Lets a body turn after its person with steps, and holds feet to the ground while the body moves
 * over them. Footwork::advance runs once a frame and updates how far the body lags and where each
 * foot is; place then applies this to a pose without changing the state. Foot places are relative
 * to the body, so each movement of the body has to be taken off them again. Foothold::keep works
 * the other way: it remembers points in the world and corrects the clip's feet towards them.
 */
#include "engine/animation/footwork.h"

namespace {
constexpr float fastest = 300;  ///< how fast a body turns at most, in degrees a second
constexpr float stepTime = 0.17f;
constexpr float twist = 24;     ///< degrees between foot and hips at which the foot takes a step
constexpr float farthest = 62;  ///< degrees; no leg turns farther
constexpr float reachAhead = 48;
/// Metres between a foot and its place: the most there may be, and when it steps.
constexpr float longest = 0.3f, shift = 0.13f;

vec2 turnedBy(vec2 v, float degrees) {
    const vec3 turned = yaw(degrees) * vec3(v.x, 0, v.y);
    return {turned.x, turned.z};
}
}  // namespace

// A foot that stands still seems to move against the body: if the body turns by 10 degrees, the
// foot is at -10, and if it moves 0.1 m ahead, the foot is 0.1 m behind.
void Footwork::Place::follow(float turned, vec2 moved) {
    turn -= turned;
    by = turnedBy(by - moved, -turned);
}

void Footwork::advance(float seconds, float turned, vec2 moved, bool stands, float haste) {
    landed_ = -1;
    if (turned == 0 && !busy() && (moved == vec2(0) || !stands)) return;
    // Negative while the body lags behind a positive turn; place turns the pose by this angle, and
    // it returns to 0.
    behind_ -= turned;
    // Takes the shorter way round only beyond 200 degrees, so that a turn goes on in the direction in which it began.
    if (std::abs(behind_) > 200) behind_ = angleBetween(0.f, behind_);
    // At usual haste, a body 90 degrees behind would turn at 9 * 90 = 810 degrees a second and is
    // held to 300; at 20 degrees it turns at 180, and near the end at no less than 40.
    const float most = fastest * haste * seconds;
    // The body follows slow turns at their own speed. After a sudden turn it catches up, ever more slowly.
    const float step = std::clamp(std::max(std::abs(turned), 9 * std::abs(behind_) * seconds), 40 * seconds, most);
    const float before = behind_;
    behind_ = moveTowards(behind_, 0, step);
    if (stands) return this->step(seconds, behind_ - before, turnedBy(moved, -behind_));
    // Feet that don't stand glide back below the body. The new Foot also drops a step that was
    // under way, since its `left` is 0.
    for (Foot& foot : feet_) {
        const float far = glm::length(foot.now.by), left = std::max(far - 1.5f * seconds, 0.f);
        foot = {.now = {moveTowards(foot.now.turn, 0, 400 * seconds), far > 0 ? foot.now.by * (left / far) : vec2(0)}};
    }
}

void Footwork::step(float seconds, float bodyTurned, vec2 moved) {
    const bool moves = std::abs(bodyTurned) > 10 * seconds || glm::length(moved) > 0.05f * seconds;
    quiet_ = moves ? 0 : quiet_ + seconds;
    for (int side : {0, 1}) {
        Foot& foot = feet_[side];
        foot.now.follow(bodyTurned, moved);
        if (foot.left > 0) {
            // Start and goal are relative to the body as well, and would drift along with it if
            // only `now` were corrected.
            foot.from.follow(bodyTurned, moved), foot.to.follow(bodyTurned, moved);
            foot.left = std::max(foot.left - seconds, 0.f);
            const float t = 1 - foot.left / stepTime, gone = t * t * (3 - 2 * t);
            foot.now = {glm::mix(foot.from.turn, foot.to.turn, gone), glm::mix(foot.from.by, foot.to.by, gone)};
            if (foot.left == 0) landed_ = side;
        }
        foot.now.turn = std::clamp(foot.now.turn, -farthest, farthest);
        if (const float far = glm::length(foot.now.by); far > longest) foot.now.by *= longest / far;
    }
    // One foot has to stand before the other may leave the ground.
    if (feet_[0].left > 0 || feet_[1].left > 0) return;
    // 1 means that a step is due: 24 degrees or 0.13 m. The larger share counts, not the sum, so
    // 12 degrees together with 0.065 m give 0.5.
    auto need = [](const Foot& foot) {
        return std::max(std::abs(foot.now.turn) / twist, glm::length(foot.now.by) / shift);
    };
    Foot& foot = feet_[need(feet_[0]) >= need(feet_[1]) ? 0 : 1];
    // After 0.15 quiet seconds even 3 degrees or 1.6 cm are worth a step. Anything less is dropped
    // for both feet, so that busy() can become false.
    const bool settles = quiet_ > 0.15f;
    if (need(foot) < (settles ? 0.12f : 1)) {
        if (settles) feet_[0] = feet_[1] = {};
        return;
    }
    foot.from = foot.now;
    // Aims where the body will be: turned towards the person's direction, and ahead by the way
    // covered during the step plus a fifth. At 0.5 m/s that is 0.5 * 0.17 * 1.2, about 0.1 m.
    foot.to = {std::clamp(-behind_, -reachAhead, reachAhead), moved / seconds * stepTime * 1.2f};
    foot.left = stepTime;
}

void Footwork::place(Moment& m, bool animal, float size) const {
    if (behind_ != 0) carry(m, vec3(0), yaw(behind_));
    if (animal) return;
    for (int side : {0, 1}) {
        const Foot& foot = feet_[side];
        if (!foot.isAside()) continue;
        const quat turn = yaw(foot.now.turn);
        vec3& ankle = m.ankle[size_t(side)];
        // `by` is in real metres, the pose in those of the clips.
        ankle = turn * ankle + vec3(foot.now.by.x, 0, foot.now.by.y) / size;
        m.sole[size_t(side)] = turn * m.sole[size_t(side)];
        quat& thigh = m[side ? Bone::rightUpLeg : Bone::leftUpLeg];
        thigh = yaw(foot.now.turn * 0.6f) * thigh;  // the knee points between hips and foot
        const float t = foot.left / stepTime;
        ankle.y += 0.045f * 4 * t * (1 - t);
    }
}

void Foothold::keep(Moment& m, const Object& body, float scale, float seconds, bool walks, bool rests) {
    constexpr float unseen = 0.2f, touches = 0.02f, farthest = 0.26f, widest = 45;
    // Metres and degrees: a person who stands sets a foot right that is farther off.
    constexpr float awry = 0.05f, askew = 15;
    static const vec3 underAnkle(0, -Measures({.height = authoredHeight}).ankle, 0.03f);
    if (seconds > unseen) feet_[0] = feet_[1] = {};
    const quat facing = body.rotation();
    const float size = scale * body.size().y;
    for (int side : {0, 1}) {
        Foot& foot = feet_[side];
        vec3& ankle = m.ankle[size_t(side)];
        quat& sole = m.sole[size_t(side)];
        const vec3 contact = ankle + sole * underAnkle, at = body.toWorld(contact * scale);
        const float heading = yawOf(facing * sole * vec3(0, 0, 1));
        float lifted = 0;
        if (foot.left > 0) {
            const float before = std::exchange(foot.left, std::max(foot.left - seconds, 0.f));
            // The factors multiply to the share of time left, so the offset shrinks evenly and is
            // 0 when the step ends.
            foot.by *= foot.left / before, foot.turn *= foot.left / before;
            const float t = foot.left / stepTime;
            lifted = 0.035f * 4 * t * (1 - t);
            foot.holds = false;
        } else if ((walks || rests) && contact.y < touches) {
            // A foot that touches down keeps the offset it still has; otherwise it would jump to
            // the clip's place.
            if (!std::exchange(foot.holds, true)) foot.at = at + foot.by, foot.heading = heading + foot.turn;
            foot.by = {foot.at.x - at.x, 0, foot.at.z - at.z};
            foot.turn = angleBetween(heading, foot.heading);
            if (const float far = glm::length(foot.by); far > farthest * size) {
                foot.by *= farthest * size / far;
                foot.at = at + foot.by;
            }
            if (std::abs(foot.turn) > widest) {
                foot.turn = std::clamp(foot.turn, -widest, widest);
                foot.heading = heading + foot.turn;
            }
            const bool isOff = glm::length(foot.by) > awry * size || std::abs(foot.turn) > askew;
            // The other foot must not be stepping. As the left one is handled first, it goes first
            // if both are off.
            if (rests && isOff && feet_[1 - side].left == 0) foot.left = stepTime;
        } else {
            // Fades the offset of a lifted foot quickly while it is large; the constant part lets
            // it reach 0.
            const float far = glm::length(foot.by), back = std::max(far - (0.3f * size + 9 * far) * seconds, 0.f);
            foot.by = far > 0 ? foot.by * (back / far) : vec3(0);
            foot.turn = moveTowards(foot.turn, 0, (60 + 9 * std::abs(foot.turn)) * seconds);
            foot.holds = false;
        }
        if (foot.by == vec3(0) && foot.turn == 0) continue;
        const quat turn = yaw(foot.turn);
        sole = turn * sole;
        // The foot turns about the point where it touches the ground, so the ankle is worked out
        // back from there with the new sole.
        ankle = contact + glm::conjugate(facing) * foot.by / size - sole * underAnkle + vec3(0, lifted, 0);
        quat& thigh = m[side ? Bone::rightUpLeg : Bone::leftUpLeg];
        thigh = yaw(foot.turn * 0.6f) * thigh;
    }
}

void goAside(Moment& m, float degrees) {
    carry(m, vec3(0), yaw(degrees));
    // The three shares add up to the whole turn: for 60 degrees, spine, chest and neck turn back
    // by 24, 21 and 15.
    m[Bone::spine] = yaw(-0.4f * degrees) * m[Bone::spine];
    m[Bone::chest] = yaw(-0.35f * degrees) * m[Bone::chest];
    m[Bone::neck] = yaw(-0.25f * degrees) * m[Bone::neck];
}
