#include "player/camera/fader.h"

#include <array>

#include "character/character.h"
#include "character/reaching.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/camera/view.h"
#include "social/conversations.h"
#include "world/doors.h"
#include "world/games/cards.h"
#include "world/rides/traffic.h"
#include "world/rides/vehicles.h"

namespace {
constexpr vec3 up{0, 1, 0};
constexpr float never = 1e6f;      ///< seconds
constexpr float crosses = 0.2f;    ///< seconds for which people may pass between the camera and the player
constexpr float touching = 0.95f;  ///< metres: nobody so near before the camera is drawn
constexpr float passing = 2;       ///< metres: people so near thin out quickly and completely

Ref<Figure> figureOf(const Character& who) { return who.modelObject ? who.modelObject->get<Figure>() : nullptr; }

void addHeld(const Character& who, std::vector<ObjectRef>& things) {
    for (const ObjectRef* thing : {&who.holdItem, &who.holdItem2, &who.tempItem, &who.kasa, &who.ob1, &who.ob2})
        if (*thing) things.push_back(*thing);
}

/// What people hold whose bodies are too far away to be drawn: it would hang in the air. Switches their boards off,
/// too.
std::vector<ObjectRef> heldByUndrawn() {
    std::vector<ObjectRef> held;
    for (const Ref<Character>& who : Main::chcc) {
        const Ref<Figure> figure = who ? figureOf(*who) : nullptr;
        if (!figure) continue;
        const bool isDrawn = figure->shown >= 0.5f;
        const Ref<Renderer> board = who->isSki && who->skiBall ? who->skiBall->get<Renderer>() : nullptr;
        if (board && board->visible() != isDrawn) board->setVisible(isDrawn);
        if (!isDrawn) addHeld(*who, held);
    }
    return held;
}

/// Measures how people stand in the last frame's picture.
struct LastPicture {
    const Shot& now;
    const vec3 eye = now.camera.object().position();
    const vec3 toPlayer = facePoint(now.player) - eye;
    const vec3 toPartner = now.partner ? facePoint(*now.partner) - eye : toPlayer;

    float nearness(const Character& who) const;
    bool lacksFaceOf(const Character& who) const;
    bool isBeforeBoard(const Character& who) const;
    float patienceBefore(vec3 way, const Character& who, float margin) const;
    float patience(const Character& who, float margin) const;
};

/// Metres from the camera to a body, divided by its size. Half a metre above or below the body counts as beside it.
float LastPicture::nearness(const Character& who) const {
    constexpr float crown = 0.2f, over = 0.5f, far = 99;
    const vec3 feet = who.object().position() - eye;
    const float height = facePoint(who).y - who.object().position().y + crown * who.titan;
    return feet.y < over && -feet.y < height + over ? std::hypot(feet.x, feet.z) / who.titan : far;
}

/// True if a body is in the picture without its face, and too near to fit into it.
bool LastPicture::lacksFaceOf(const Character& who) const {
    const vec3 feet = who.object().position(), face = facePoint(who);
    const float wide = 2 * std::tan(glm::radians(now.camera.fieldOfView) / 2), tall = face.y - feet.y;
    constexpr float brow = 0.13f;  // a chin alone is no face
    if (tall < wide * glm::distance(eye, (feet + face) / 2.f) || now.camera.seesPoint(face + brow * who.titan * up))
        return false;
    return std::ranges::any_of(std::array{0.2f, 0.4f, 0.6f, 0.8f},
                               [&](float share) { return now.camera.seesPoint(glm::mix(feet, face, share)); });
}

/// True if somebody stands between the camera and the blackboard that the player draws on.
bool LastPicture::isBeforeBoard(const Character& who) const {
    const ObjectRef board = Main::isBlackBoard == 2 ? now.player.main->blackBoard2 : now.player.main->blackBoard;
    if (!board) return false;
    const vec3 way = who.object().position() - eye, whole = board->position() - eye,
               forward = now.camera.object().forward();
    constexpr float wide = 3;
    const float ahead = glm::dot(way, forward);
    return ahead > 0 && ahead < glm::dot(whole, forward) && flatDistance(way, vec3(0)) < wide;
}

/// How long a person may block the way from the camera to a face: not at all right in front of the camera, 0.2 s
/// between camera and face, 1 s beside that line.
float LastPicture::patienceBefore(vec3 way, const Character& who, float margin) const {
    constexpr float players = 0.06f, crown = 0.2f, chest = 0.4f, beside = 0.4f, filling = 1.7f, body = 0.2f;
    constexpr float lingers = 1;
    const float near = nearness(who), breadth = now.partner || near < filling ? 0.36f : 0.22f;
    const vec3 feet = who.object().position() - eye;
    if (near < touching + margin && glm::dot(feet, normalized({way.x, 0, way.z})) > -body) return 0;
    const float length = std::hypot(way.x, way.z), along = feet.x * way.x + feet.z * way.z;
    if (along <= 0 || along >= length * (length - beside)) return never;
    const float height = facePoint(who).y - who.object().position().y + crown * who.titan;
    const float share = along / (length * length);  // 0 at the camera, where all lines meet, 1 at the face
    const vec3 crossed = way * share - feet;
    const bool hides = flatDistance(crossed, vec3(0)) < breadth * who.titan + players * share + margin &&
                       crossed.y > 0 && crossed.y - chest * share < height;
    return hides ? crosses : near < filling + margin ? lingers : never;
}

/// How many seconds a person may stay there before they thin out.
float LastPicture::patience(const Character& who, float margin) const {
    const Main& main = *now.player.main;
    if (main.trumpGame && main.trumpGame->has(who.no)) return never;  // a hand of cards needs its player
    constexpr float atCrane = 0.75f;                                  // metres from the camera
    if (Main::isBlackBoard) return isBeforeBoard(who) ? 0 : never;    // not even the teacher hides the drawing
    if (now.last.showsCrane) return who.no != now.player.no && nearness(who) < atCrane + margin ? 0 : never;
    if (who.no == now.player.no || now.partner == &who) return never;
    if (!now.last.showsPlayer)
        return !Main::isTopMenu && lacksFaceOf(who) && (now.last.isPhoto || !isPreyOf(now.player, who)) ? 0 : never;
    const float least = patienceBefore(toPlayer, who, margin);
    if (now.player.isMobile && who.ridesWith == now.player.no && least > 0) return never;  // on the seat behind
    if (!now.partner) return least;
    return std::min(least, patienceBefore(toPartner, who, margin)) < never ? 0 : never;
}
}  // namespace

/// People who stay before the player thin out. In a crowd somebody always crosses the picture: that hides the player
/// only for a moment, and is calmer to look at than people who come and go.
/// Right before the camera, and before two who talk, people vanish completely: dots over a face are no better than a
/// back. They also do when the player stands, but a walking player still sees people in the way. Hunters stay visible.
/// In first person, through a phone or through a scope, people are seen with their faces or not at all.
void Fader::fadePeople(const Shot& now, std::vector<ObjectRef>& hidden) {
    constexpr float rate = 4, quick = 15;  // a second
    constexpr float leaves = 0.5f;         // seconds until somebody who has left is solid again: they may come back
    constexpr float leftOver = 0.1f;       // metres that thin people have to go farther away
    constexpr float faint = 0.65f;         // below this, what a person holds would float in the air
    constexpr long often = 6;              // frames between two looks at everybody
    const LastPicture picture{now};
    const bool looksOn = now.last.showsPlayer;
    const bool looksAtAll = frameNumber() % often == 0;
    for (const Ref<Character>& who : Main::chcc)
        if (who && (looksAtAll || flatDistance(who->object().position(), picture.eye) < passing) &&
            picture.patience(*who, 0) < never && std::ranges::find(blockers_, who, &Blocker::who) == blockers_.end())
            blockers_.push_back({who});
    std::erase_if(blockers_, [&](Blocker& one) {
        Ref<Figure> figure = one.who ? figureOf(*one.who) : nullptr;
        if (!figure) return true;
        const float lasts = picture.patience(*one.who, one.isThin ? leftOver : 0), near = picture.nearness(*one.who);
        const bool blocks = lasts < never, isAtOnce = !looksOn || one.who == now.partner;
        one.waited = blocks == one.isThin ? 0 : one.waited + frameTime;
        if (one.waited > (blocks ? lasts : isAtOnce ? 0 : leaves)) one.isThin = blocks, one.waited = 0;
        const bool hunts = isPreyOf(now.player, *one.who) || now.fight.isWith(*one.who);
        const bool stays = hunts || (!now.partner && isAddressed(*one.who));
        const bool vanishes = !looksOn || Main::isBlackBoard || now.last.showsCrane || now.partner ||
                              near < (stays ? touching : passing) || (!stays && now.last.playerStands);
        const float dense = hunts || lasts > crosses ? faint : 0.3f;  // the player doesn't talk to thin air
        const float least = vanishes ? 0 : stays ? dense : 0.2f;
        figure->solid = moveTowards(figure->solid, one.isThin ? least : 1,
                                    (one.isThin && (near < passing || !looksOn) ? quick : rate) * frameTime);
        if (figure->solid < faint) addHeld(*one.who, hidden);
        return figure->solid == 1 && !one.isThin && !blocks;
    });
}

/// Looks for things at the camera, and for open doors before the face.
void Fader::findThings(vec3 eye, vec3 face) {
    constexpr float step = 0.05f;
    constexpr long seldom = 15;  // frames, while the camera stands still
    if (frameNumber() % seldom != 0 && glm::distance(eye, lookedFrom_) + glm::distance(face, lookedTo_) <= step) return;
    lookedFrom_ = eye, lookedTo_ = face;
    things_ = thingsAtEye(eye, face);
    for (const ObjectRef& leaf : openLeavesBetween(eye, face)) things_.push_back(leaf);
}

/// Hides these things, and shows all others again.
void Fader::hide(std::vector<ObjectRef> things) {
    auto isIn = [](const std::vector<ObjectRef>& all, const ObjectRef& one) {
        return std::find(all.begin(), all.end(), one) != all.end();
    };
    for (const ObjectRef& thing : hidden_)
        if (thing && !isIn(things, thing)) thing->setHidden(false);
    for (const ObjectRef& thing : things)
        if (thing && !isIn(hidden_, thing)) thing->setHidden(true);
    hidden_ = std::move(things);
}

void Fader::fade(const Shot& now) {
    constexpr float faint = 0.65f;  // below this, what the player holds would float in the air
    constexpr float swims = 0.5f;   // metres of water: players who stand in the boat are higher
    constexpr long often = 6;       // frames
    const Character& player = now.player;
    if (frameNumber() % often == 0) undrawn_ = heldByUndrawn();
    std::vector<ObjectRef> hidden = undrawn_;
    const bool looksOn = now.last.showsPlayer;
    if (now.last.playerSolid < faint) addHeld(player, hidden);
    if (looksOn && now.fight.takesAim() && isCalled(player.holdItem2, {"shield", "Barricade"}))
        hidden.push_back(player.holdItem2);  // as broad as the picture
    fadePeople(now, hidden);
    if (looksOn) {
        const vec3 eye = now.camera.object().position();
        findThings(eye, facePoint(player));
        hidden.insert(hidden.end(), things_.begin(), things_.end());
        for (const ObjectRef& vehicle : drivingThrough(eye)) hidden.push_back(vehicle);
        if (const ObjectRef boat = player.waterDepth() > swims ? boatRound(eye) : nullptr) hidden.push_back(boat);
    }
    hide(std::move(hidden));
}
