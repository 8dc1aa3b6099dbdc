#include "player/camera/collision/camera_room.h"

#include "engine/scene/scene.h"

namespace {
constexpr vec3 up{0, 1, 0};
constexpr float returnRate = 1.6f;  ///< how fast the camera goes back once there is room, a second
constexpr float nearest = 2.4f;     ///< metres: rather than come nearer, the camera stands behind a wall
constexpr float nearRate = 9;       ///< how fast the camera comes nearer when something blocks it, metres a second

/// 0 with enough room, 1 in the player's hair.
float closenessFrom(float away) { return 1 - glm::smoothstep(0.3f, 2.4f, away); }

float fieldFrom(float closeness) { return usualField + 36 * closeness; }

/// 1 right behind the player's head.
float nearness(float away) { return 1 - glm::smoothstep(0.1f, 1.7f, away); }

/// Half the picture's width in degrees.
float halfFrom(float closeness, const EyeWish& wish) {
    const float wider = std::tan(glm::radians(fieldFrom(closeness) / 2)) / std::tan(glm::radians(usualField / 2));
    return glm::degrees(std::atan(std::tan(glm::radians(wish.halfWidth)) * wider));
}
}  // namespace

float CameraRoom::field() const { return fieldFrom(close_); }

/// How far round the player there is so much more room that it is worth going there, in degrees. A player who stands
/// stays near the picture's middle. For one who walks, the view turns along, even round a doorpost.
float CameraRoom::findAside(const Frame& now, const EyeWish& wish) const {
    constexpr float step = 4, farthest = 76, standing = 0.6f;  // degrees; share of half the picture
    // The price in metres of a degree, the picture's edge, a change of sides, and a place below the buttons.
    constexpr float price = 0.006f, edge = 0.6f, across = 0.3f, below = 0.15f;
    constexpr float near = 1.9f;  // metres: enough for a player who stands and looks round
    const float heading = yawOf(now.back), most = std::min((came_ ? nearest : near) * wish.size, now.length);
    float best = std::min(ways_.at(heading), most), aside = 0;
    // A turn can't gain more than the metres that are missing.
    for (float turn = step; turn < farthest && best < most - price * turn * wish.size; turn += step)
        for (float side : {turn, -turn}) {
            const float free = std::min(ways_.at(heading + side), most);
            if (free <= best) continue;
            const float half = halfFrom(closenessFrom(free / wish.size), wish), share = turn / half;
            if (!now.walks() && share > standing) continue;
            const bool isBelow = side > std::min(wholeFigure, wish.toTheRight) * half;
            const float costs =
                price * turn + edge * share * share + (side * swung_ < 0 ? across : 0) + (isBelow ? below : 0);
            const float gain = free - costs * wish.size;
            if (gain > best) best = gain, aside = side;
        }
    return aside;
}

/// Limits how far the player may be from the picture's middle while the view keeps its direction. A player who walks
/// stays near the middle, and clear of the status boards at the upper left. That lasts until a hand turns the view.
void CameraRoom::keepInMiddle(const Frame& now, const EyeWish& wish) {
    constexpr float widens = 60, narrows = 30;                   // degrees a second
    constexpr float middle = 0.45f, under = 2.4f, clear = 3.2f;  // share of half the picture; metres
    if (!now.fresh && !now.walks() && !wish.isTurned && peeks_ != 0) return;
    const float left = glm::smoothstep(under, clear, away_ / wish.size);
    const vec2 goal = now.walks() || came_ ? middle * wish.halfWidth * vec2(left, 1)
                                           : vec2(wholeFigure * halfFrom(now.fresh ? 1 : close_, wish));
    for (int side : {0, 1}) {
        float& edge = edges_[side];
        edge =
            now.fresh ? goal[side] : moveTowards(edge, goal[side], (edge < goal[side] ? widens : narrows) * frameTime);
    }
}

/// True if the view may turn along with a camera behind a wall: for a player who stops in a corner or backs into it.
/// While the player walks ahead, the view keeps its direction, and so it does once a hand has turned it.
bool CameraRoom::goesAlong(const EyeWish& wish) const {
    return came_ && !wish.isTurned && (!wish.isLed || wish.isPulled || (looksIn_ && joins_ > 0));
}

/// Moves the camera round the player to where there is room, or to a place behind the wall that shows only the room.
/// The view keeps its direction, so that the player is beside the picture's middle; farther aside, the view turns
/// along. The camera moves slowly, unless a wall comes near.
void CameraRoom::swing(const Frame& now, const EyeWish& wish) {
    constexpr float slow = 4, soft = 6, rate = 90,
                    quick = 260;  // degrees a second, but `soft` is the share that is left
    keepInMiddle(now, wish);
    came_ = now.walks() || (came_ && !wish.isTurned);
    const float goal = looksIn_ ? outside_.turn : wish.staysInside() || wish.rests() ? 0 : findAside(now, wish);
    const bool isFar = std::abs(goal) > wholeFigure * wish.halfWidth,
               isSqueezed = ways_.at(yawOf(now.back) + swung_) < away_;
    const float fast = isFar || (isSqueezed && comes_ == 0) ? quick
                       : comes_ > 0                         ? rate
                                                            : std::min(rate, slow + soft * std::abs(goal - swung_));
    swung_ = now.fresh ? goal : moveTowards(swung_, goal, fast * frameTime);
    const float seen = std::clamp(swung_, -edges_[0], edges_[1]);
    if (peeks_ == 0 && !now.walks() && !came_) swung_ = seen;
    constexpr float turns = 60, lasts = 0.35f;  // degrees a second; seconds
    const bool joins = looksIn_ && goesAlong(wish);
    if (joins) along_ = joins_ == 0 ? outside_.along : moveTowards(along_, outside_.along, turns * frameTime);
    joins_ = now.fresh ? 0 : moveTowards(joins_, joins, frameTime / lasts);
    peeks_ = glm::mix(swung_ - seen, along_, joins_);
}

/// Turns the camera round a player who stands where the picture doesn't show them: below a flight of stairs, or where
/// the stick pulls the player into the end of a corridor. Also once when the player lies down. A hand that turns the
/// view has the last word.
void CameraRoom::goRound(vec3 head, vec3 back, float reach, const EyeWish& wish) {
    constexpr float settled = 0.7f, lost = 0.1f;  // seconds until the head lies on its pillow; a moment
    constexpr float stays = 1;  // seconds out of sight after which the camera may go all the way round the player
    constexpr float little = 50, all = 180;  // degrees
    const bool isUnseen = solid_ == 0, comesIn = looksIn_ && wanted_ && !sees_ && away_ < wish.size;
    const bool mayGo = stands_ && !wish.isTurned && !wish.own && !wish.aims,
               isLost = mayGo && goes_ == 0 && (isUnseen || (comesIn && (!wish.isLed || wish.isPulled)));
    const float rested = std::exchange(rested_, wish.rests() ? rested_ + frameTime : 0),
                missed = std::exchange(missed_, isLost ? missed_ + frameTime : 0);
    const bool isStillLost = missed < stays && missed_ >= stays;
    if ((rested < settled && rested_ >= settled) || (missed < lost && missed_ >= lost) || isStillLost) {
        const bool mayGoFar = wish.rests() || wish.isPulled || isStillLost;
        goes_ = cutaway_.restingTurn(head, back, reach, mayGoFar ? all : little, wish);
        stoodBy_ = vec4(-1);  // this has tried other walls
    }
    if (wish.isTurned || (rested > 0 && !wish.rests())) goes_ = 0, rested_ = wish.rests() ? settled : 0;
    constexpr float rate = 200;  // a second
    turn_ = takeTurn(goes_, rate);
    // A hand that turns the view of a standing player takes over all turns: the camera stays where it is.
    if (!stands_ || !wish.isTurned) return;
    turn_ += peeks_, heading_ += peeks_, swung_ -= peeks_, outside_.turn -= peeks_;
    peeks_ = along_ = joins_ = outside_.along = 0;
}

/// Sends the camera behind a wall or back, once that has been wanted for a while.
void CameraRoom::lookIn(bool wants, bool stays, bool fresh) {
    constexpr float lasts = 0.35f;  // seconds
    constexpr float hair = 1.1f;    // metres: so near, a player who stops would see nothing but hair
    const bool hurries = stands_ && !turned_ && away_ < hair;
    const float patience = !wants ? 0.35f : !stays ? 0.5f : hurries ? 0.05f : 0.35f;
    waited_ = wants == looksIn_ ? 0 : waited_ + frameTime;
    if (fresh || waited_ > patience) looksIn_ = wants;
    behind_ = fresh ? float(looksIn_) : moveTowards(behind_, looksIn_, frameTime / lasts);
}

void CameraRoom::fade(const EyeWish& wish, bool fresh) {
    constexpr float crown = 0.3f;
    const vec3 body(wish.feet.x, std::min(eye_.y, wish.look.y + crown * wish.size), wish.feet.z);
    const float far = glm::distance(eye_, body) / wish.size;
    // The player is drawn completely or not at all: half thinned out, they would be a cloud of dots.
    constexpr float hair = 0.36f, again = 0.42f;
    const float solid = far > (solid_ > 0.5f ? hair : again);
    solid_ = fresh ? solid : moveTowards(solid_, solid, 8 * frameTime);
}

/// Keeps as many metres to the player as are free. The camera comes nearer at once, and goes back slowly.
void CameraRoom::keepAway(float free, const Frame& now, const EyeWish& wish) {
    if (now.fresh) away_ = free;
    // From right behind the head it goes back faster. To a driver, posts come as fast as the vehicle is.
    const float rate = returnRate * (1 + 4 * nearness(away_ / wish.size));
    away_ =
        free > away_ ? blend(away_, free, rate * frameTime) : moveTowards(away_, free, nearRate * frameTime + now.step);
}

/// Looks for the farthest place behind the wall from which the picture shows only the room. Near a corner only a near
/// one does. While the player walks, the camera may come nearer but not go back, or it would move to and fro. For a
/// player who stands, a nearer place is better than one with the head below the status board.
bool CameraRoom::findOutside(const Frame& now, float room, const EyeWish& wish) {
    constexpr float nearer = 0.84f, nearestShare = 0.4f, nearestClear = 0.55f;
    const bool along = goesAlong(wish);
    std::optional<Outside> found;
    for (float share = 1; share > (found ? nearestClear : nearestShare) && share * now.reach > room; share *= nearer) {
        if (now.walks() && looksIn_ && share < 1 && share > outside_.share) continue;
        const std::optional<Cutaway::Aside> aside =
            cutaway_.findTurn(now.head, now.way, share * now.reach, room, outside_.turn, looksIn_, along, wish);
        if (!aside || !aside->isBetterThan(found)) continue;
        found = Outside{*aside, share};
        if (now.walks() || aside->along == 0) break;
    }
    if (found) outside_ = *found;
    if (!along) outside_.along = 0;
    return found.has_value();
}

/// The camera's place behind the wall, or the head if there is room before it. Players who aim need the view as it is,
/// and drivers pass walls too fast: for them there is always "room". While nothing moves, the answer stays the same.
vec3 CameraRoom::standOutside(const Frame& now, const EyeWish& wish) {
    constexpr float little = 0.003f;  // less than the camera glides in a frame
    const vec4 state(away_, swung_, behind_, share_);
    const bool isSame = !isNews_ && ways_.isSure() && waited_ == 0 && turned_ == wish.isTurned;
    if (isSame && glm::distance(state, stoodBy_) < little) return now.head + stood_;
    stoodBy_ = state;
    cutaway_.leaveNothingOut();
    constexpr float almost = 0.85f;  // share of the distance that is enough, once the camera is before the wall
    // From behind the wall the camera comes back only to where there is room, or it would move to and fro.
    const float room = looksIn_ && stands_ ? std::min(ways_.at(yawOf(now.back) + findAside(now, wish)), away_) : away_;
    const bool hasRoom = wish.staysInside() || room >= (looksIn_ || comes_ > 0 ? 1 : almost) * now.reach;
    const vec3 farthest = hasRoom ? now.head : cutaway_.standBehind(now.head, now.way, now.reach, wish);
    // Through doors and round corners one wall follows the other: there the camera rather stays close to the player.
    constexpr float enough = 1.1f, stillFar = 0.75f, frames = 24;
    const vec3 soon = now.head + frames * (wish.feet - feet_);
    const bool stays = !now.walks() || cutaway_.isLasting(soon, now.way, nearest * wish.size, wish.own),
               isFar = away_ > stillFar * now.reach;
    const bool wants = glm::distance(farthest, now.head) > room && (stays || room < enough * wish.size);
    const bool isLeft = std::exchange(turned_, wish.isTurned) && !wish.isTurned;  // the hand has let go of the view
    if (!wants || isNews_ || isLeft || !wanted_) sees_ = wants && findOutside(now, room, wish);
    wanted_ = wants;
    lookIn(sees_, stays, now.fresh || hasRoom || (isFar && stays && !looksIn_));
    if (now.fresh && looksIn_) swung_ = outside_.turn;
    constexpr float nearer = 1.5f, back = 0.5f;  // shares of the distance a second
    constexpr float higher = 0.55f;              // metres that a near camera is higher: the hair stays in the picture
    const float goal = outside_.share;
    share_ = now.fresh || behind_ == 0 ? goal : moveTowards(share_, goal, (goal < share_ ? nearer : back) * frameTime);
    cutaway_.leaveNothingOut();
    stood_ = vec3(0);
    if (behind_ > 0 && !hasRoom)
        stood_ = cutaway_.standBehind(now.head, yaw(swung_) * now.way, share_ * now.reach, wish) - now.head +
                 up * (higher * (1 - share_) * wish.size);
    return now.head + stood_;
}

/// Widens the picture when the camera is near.
void CameraRoom::widen(float near, bool fresh) {
    constexpr float slow = 1.2f, quick = 5;                       // a second
    const bool isMet = comes_ > 0 || (behind_ > 0 && !looksIn_);  // the player and the camera approach each other
    const float close = closenessFrom(near);
    close_ = fresh ? close : moveTowards(close_, close, (close > close_ && !isMet ? slow : quick) * frameTime);
}

float CameraRoom::meet(const Frame& now, const EyeWish& wish) const {
    constexpr float least = 1;
    const bool makesWay = wish.own || looksIn_ || ways_.at(yawOf(now.back)) >= now.length;
    const float pace = glm::dot(wish.feet - feet_, now.back) / (now.length * frameTime);
    return makesWay || pace < least ? 0 : pace;
}

/// How much higher the camera's way back has to begin to lead over a flower bed or a counter, in metres.
float CameraRoom::passOver(vec3 head, bool fresh, const EyeWish& wish) {
    constexpr float gain = 0.9f, rate = 2;  // metres that the camera has to gain by it; metres a second
    constexpr float soon = 30;              // degrees: things so far aside may soon be in the way
    constexpr float little = 0.005f;
    constexpr float tables = 1.05f;  // metres: a table's height and the camera's own size
    const vec3 orbit(wish.orbit.x, std::max(wish.orbit.y, wish.feet.y + tables * std::min(wish.size, 1.f)),
                     wish.orbit.z);
    const float height = (wish.tilt < 0 ? wish.orbit : orbit).y - head.y;  // to look up, the camera stays low
    const bool asks =
        fresh || isNews_ || glm::distance(head, liftedAt_) + glm::distance(wish.orbit, liftedTo_) > little;
    if (asks) lifts_ = 0, liftedAt_ = head, liftedTo_ = wish.orbit;
    if (asks && height > 0 && !wish.own && !wish.rests()) {
        const vec3 level = head + up * height, low = wish.orbit - head, over(low.x, 0, low.z);
        auto gains = [&](float side) {
            const float below = glm::distance(glideEye(head, yaw(side) * low), head),
                        enough = below + (lifted_ > 0 ? gain / 2 : gain);
            return glm::length(over) > enough && glm::distance(glideEye(level, yaw(side) * over), level) > enough;
        };
        if ((gains(0) || gains(soon) || gains(-soon)) && isWayFree(head, level, nullptr)) lifts_ = height;
    }
    lifted_ = fresh ? lifts_ : moveTowards(lifted_, lifts_, rate * frameTime);
    return lifted_;
}

vec3 CameraRoom::eyeFor(const EyeWish& wish) {
    const bool fresh = used_ + 1 != frameNumber();  // another view was on, or the player was moved elsewhere
    if (fresh) *this = {};
    used_ = frameNumber();
    feet_ += wish.carried, eye_ += wish.carried;
    // The head may lean into a wall, but not the middle of the body.
    const vec3 middle(wish.feet.x, wish.look.y, wish.feet.z), face = glideEye(middle, wish.look - middle, wish.own);
    // The way back begins above tables, and for drivers above fences.
    constexpr float fence = 2.15f, table = 0.95f;
    const float above = wish.own ? fence : wish.rests() ? 0 : table * std::min(wish.size, 1.f);
    const vec3 low = glideEye(face, up * std::max(0.f, wish.feet.y + above - face.y), wish.own);
    const vec3 head = low + up * passOver(low, fresh, wish);
    Frame now{.head = head, .back = wish.orbit - head, .fresh = fresh};
    if (lifted_ > 0) now.back.y = std::max(now.back.y, 0.f);
    now.length = glm::length(now.back);
    if (now.length < 0.01f) return head;
    now.reach = std::min(nearest * wish.size, now.length);
    now.step = fresh ? 0 : glm::distance(wish.feet, feet_);
    stands_ = !now.walks();
    goRound(head, now.back / now.length, now.reach, wish);
    now.back = yaw(turn_) * now.back;
    now.way = now.back / now.length;
    isNews_ = ways_.look(head, now.back, wish, fresh);
    comes_ = fresh ? 0 : meet(now, wish);
    swing(now, wish);
    const vec3 beside = yaw(swung_) * now.back;
    keepAway(std::min(ways_.at(yawOf(beside)), now.length), now, wish);

    vec3 outside = standOutside(now, wish);
    const float behind = std::max(glm::distance(outside, head), away_), share = glm::smoothstep(0.f, 1.f, behind_);
    widen((looksIn_ ? glm::mix(away_, std::max(behind, now.reach), share) : away_) / wish.size, fresh);
    const vec3 inside = glideEye(head, beside * (away_ / now.length), wish.own);
    away_ = std::min(away_, glm::distance(head, inside) + 0.02f);
    const vec3 goal = glm::mix(inside, outside, share);
    cutaway_.settle(head, eye_, fresh || stands_);
    // In the open the camera goes round the player as fast as a hand turns the view.
    constexpr float nearer = 0.1f;
    const float heading = yawOf(now.back), turned = angleBetween(heading_, heading);
    if (glm::distance(goal, head) > glm::distance(eye_, head) - nearer) eye_ = head + yaw(turned) * (eye_ - head);
    // No hand turns so fast: the game has turned the view, as when the player sits down.
    constexpr float leap = 40;  // degrees in a frame
    const bool isThere = fresh || std::abs(turned) > leap;
    constexpr float speed = 9;  // metres a second for the usual size: at corners the camera flies, but doesn't leap
    eye_ = isThere ? goal : moveTowards(eye_, goal, speed * wish.size * frameTime + now.step);
    heading_ = heading;
    feet_ = wish.feet;
    fade(wish, fresh);
    return eye_;
}
