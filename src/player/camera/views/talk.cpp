// Two people who talk, beside the talk window. The picture stays until the other one has answered or the player moves
// on.
#include "character/everybody.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/render/effects.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "player/camera/view.h"
#include "player/steering.h"
#include "social/conversations.h"
#include "social/talk_window.h"
#include "ui/phone.h"

namespace {
struct TalkView {
    Ref<Character> listener;  ///< the person that the player talks with, or who still answers
    int talkNo = -1;          ///< their talk
    float besideWindow = 0;   ///< 0..1: how far the two make room for the talk window
    long asked = -1;          ///< the last frame that asked this view

    std::optional<Framing> operator()(Shot& now);
    bool hasAnswered(const Shot& now) const;
    void end(Shot& now);
};

/// The view from before the talk. If the player's head would hide the partner there, it moves aside, to the side from
/// which the talk was seen.
float pastShoulder(const Character& player, const Character& partner, float before, float seen) {
    constexpr float aside = 35;
    const float there = yawOf(partner.object().position() - player.object().position());
    return std::abs(angleBetween(there, before)) < aside ? there + std::copysign(aside, angleBetween(there, seen))
                                                         : before;
}

/// The place from which both are seen, or none.
std::optional<vec3> placeFor(vec3 face, vec3 others, float away) {
    constexpr float tooNear = 1.5f, closeBy = 1.3f, fitsBeside = 16;  // metres; degrees between the two
    const vec3 middle = (face + others) / 2.f, back = normalized({face.x - others.x, 0, face.z - others.z});
    vec3 best = middle;
    float most = 0;
    bool isWhole = false;
    const bool areApart = flatDistance(face, others) > closeBy;
    for (float turn : {-50.f, 50.f, -80.f, 80.f, -105.f, 105.f, -130.f, 130.f, -25.f, 25.f}) {
        constexpr float hidden = 1.5f, hair = 0.15f, overShoulder = 25;
        // Between two walls, as in a doorway, there is only room behind the player.
        if (std::abs(turn) == overShoulder && isWhole) break;
        const vec3 eye = glideWide(middle, glideEye(middle, yaw(turn) * back * away));
        const bool fits = !areApart || std::abs(angleBetween(yawOf(face - eye), yawOf(others - eye))) < fitsBeside;
        float worth = glm::distance(eye, middle);
        if (!fits) worth -= hidden;
        if (worth <= most + 0.1f) continue;
        const bool seesPlayer = seesFace(eye, face + back * hair), seesOther = seesFace(eye, others - back * hair);
        if (!seesPlayer && !seesOther) continue;
        if (!seesPlayer || !seesOther) worth -= hidden;  // by a pillar, along the windows
        if (worth > most + 0.1f) most = worth, best = eye, isWhole = fits && glm::distance(eye, middle) >= tooNear;
    }
    if (glm::distance(best, middle) < tooNear) return {};
    return best;
}
}  // namespace

bool TalkView::hasAnswered(const Shot& now) const {
    constexpr float elsewhere = 5;  // one of them has gone there by the menu
    const Character& player = now.player;
    if (now.look.usesSticks(player) || Main::isGunUse || isCameraUp(*player.main) || !isAlive(*listener)) return true;
    if (apart(player, *listener) > elsewhere * spaceBetween(player, *listener)) return true;
    const bool embrace = player.freeze && listener->freeze;
    constexpr float brief = 5;  // an answer that is read after the two are free again
    const bool speaks = !listener->fukidasi->text().empty() && listener->ballonTalkTimer <= brief;
    return !embrace && !speaks && !(listener->isCommunicate && listener->talk == talkNo);
}

void TalkView::end(Shot& now) {
    // A player who walks on goes into the picture: the view doesn't turn about below the thumb.
    constexpr float about = 90;
    const float seen = yawOf(now.camera.object().forward());
    if (pushesStick(now.player) && std::abs(angleBetween(now.look.horizontalAngle, seen)) > about)
        now.look.horizontalAngle = seen;
    if (!now.look.usesSticks(now.player) && apart(now.player, *listener) < farthestTalk)
        now.look.horizontalAngle = pastShoulder(now.player, *listener, now.look.horizontalAngle, seen);
    listener = nullptr;
}

std::optional<Framing> TalkView::operator()(Shot& now) {
    const Character& player = now.player;
    if (std::exchange(asked, frameNumber()) + 1 != frameNumber()) listener = nullptr;  // another view was on
    const bool chooses = isTalkWindowOpen(player);
    if (Ref<Character> partner = chooses ? partnerOf(player) : nullptr) {
        if (!listener) besideWindow = 1;
        listener = partner, talkNo = partner->talk;
    } else if (listener && hasAnswered(now)) {
        end(now);
    }
    now.partner = listener;
    if (!listener || Main::vr != Main::usualView) return {};
    besideWindow = blend(besideWindow, float(chooses), 4 * frameTime);
    constexpr float usual = 3.2f;
    const vec3 face = facePoint(player), others = facePoint(*listener);
    // Beside a giant or somebody tiny, one face is far above the other. People may also call the player back from afar.
    const float away =
        std::max({usual, 1 + 3 * std::abs(face.y - others.y), usual + 0.9f * (flatDistance(face, others) - 1)});
    const std::optional<vec3> eye = placeFor(face, others, away);
    if (!eye) return {};
    // Beside the window the two stand in the left third, above the middle.
    const float half = std::tan(glm::radians(usualField / 2)), shape = screen::size().x / screen::size().y;
    const float toTheRight = glm::degrees(std::atan(0.62f * half * shape)),
                low = glm::degrees(std::atan(0.3f * half * usual / away));
    const float heading = yawOf(face - *eye) + angleBetween(yawOf(face - *eye), yawOf(others - *eye)) / 2;
    return Framing{.position = *eye,
                   .rotation = euler(low * besideWindow, heading + toTheRight * besideWindow, 0),
                   .showsPlayer = true};
}

CameraView talk() { return TalkView(); }
