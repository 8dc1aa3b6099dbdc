// Speaking to everybody nearby; the phone's camera, which has the frame until it is put away; and the photo booth,
// until the player walks out.
#include "ui/phone.h"

#include <array>
#include <optional>

#include "character/bystanders.h"
#include "character/claims.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/privacy.h"
#include "character/unobserved.h"
#include "combat/beside.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/activities.h"
#include "npc/states.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "social/company.h"
#include "social/side_by_side.h"
#include "ui/game_panel.h"
#include "world/landmarks.h"

namespace {
/// True for people who stand in the sea, whose sloping floor is on no navigation mesh. The pool has walls.
bool wades(const Character& player) { return player.waterDepth() > 0 && !player.inWater; }

/// False for busy people, for those who sit or ride, and on stairs.
bool mayPose(const Character& who, const Character& player) {
    const float slope = wades(player) ? 0.8f : 0.25f;
    const bool level = std::abs(who.object().position().y - player.object().position().y) < slope;
    return level && isFree(who) && !keepsOff(who, player) && who.no != player.no && !isOffFeet(who) && !who.isMobile &&
           who.no != draggedBy(player) && !hasTrait(who.state, isEmergency) &&
           !isOneOf(who.state, {st::actToilet, st::gotoClassRoom});
}

constexpr float towardsLens = 180;  ///< the player's direction in the photo booth

bool sees(const Character& who, const Character& player) {
    constexpr float far = 4;
    if (who.main->inPrecra || (isCameraUp(*who.main) && who.main->selfieMode))
        return glm::distance(who.object().position(), player.object().position()) < far;
    return isCameraUp(*who.main) && (who.lookable(player.no, far) || player.lookable(who.no, far));
}

/// Places for other people in a selfie: beside the player, or in a row behind.
constexpr vec3 placesInPicture[] = {{0.45f, 0, -0.2f},  {-0.45f, 0, -0.2f}, {0.85f, 0, -0.7f},
                                    {-0.85f, 0, -0.7f}, {0.4f, 0, -1.2f},   {-0.4f, 0, -1.2f}};

/// A place beside the player, unless a wall is in between.
std::optional<vec3> groundBeside(const Character& player, vec3 aside) {
    const vec3 there = player.object().toWorld(aside);
    if (wades(player)) return there;
    const vec3 ground = nav::walkStraight(player.object().position(), there);
    return flatDistance(ground, there) < 0.05f ? std::optional(ground) : std::nullopt;
}

/// One of the places, or one in line with the player if there is a wall behind. Nothing in a corner.
std::optional<vec3> placeInPicture(const Character& player, int place) {
    constexpr float shoulders = 0.45f, ahead = 0.05f;
    // Room between people who pose; low ones need more.
    const float elbows = isBentLow(player) ? 2 : player.main->inPrecra ? 1.2f : 1;
    const float spread = elbows / player.height;  // independent of the player's size
    const float side = place % 2 ? -shoulders : shoulders;
    for (vec3 aside : {placesInPicture[place], vec3(side * float(1 + place / 2), 0, ahead)})
        if (const std::optional<vec3> there = groundBeside(player, aside * spread)) return there;
    return {};
}

/// The first free place. Places beside the player are kept for friends. -1 if the picture is full, or the person's face
/// would be above or below it.
int freePlace(const Character& who, const Character& player) {
    if (who.titan != player.titan) return -1;
    const std::array<int, 6>& posesAt = who.main->posesAt;
    const bool isRight = player.object().toLocal(who.object().position()).x > 0;
    const bool isBehindFriends = !comesAlong(who, player) && !companyOf(player).empty();
    for (int row = isBehindFriends ? 2 : 0; row < int(posesAt.size()); row += 2)
        for (int place : {isRight ? row : row + 1, isRight ? row + 1 : row})
            if (posesAt[size_t(place)] < 0 && placeInPicture(player, place)) return place;
    return -1;
}

/// The next step to the place in the picture, round people who are going there, too.
vec3 stepRoundOthers(const Character& who, vec3 to, float step) {
    constexpr float squeezes = 0.12f;  // less distance than people keep elsewhere
    const vec3 here = who.object().position(), straight = moveTowards(here, to, step);
    const float least = std::max(squeezes, lacksRoomAt(who, here));
    const auto isFree = [&](vec3 place) { return lacksRoomAt(who, place) <= least; };
    // Also works in water, where there is no navigation mesh.
    return isFree(straight) ? straight : nextStep(here, to, step, isFree);
}

/// The way to this place. If a wall is behind the player, it leads past the player's front. People without a place
/// leave the picture.
vec3 wayIntoPicture(const Character& who, const Character& player, int place) {
    constexpr float arm = 0.6f, besideLens = 1.2f;
    const float size = spaceBetween(who, player) / sizeOf(player);  // relative to the player's size
    const vec3 here = who.object().position(), from = player.object().toLocal(here);
    const std::optional<vec3> there = place < 0 ? std::nullopt : placeInPicture(player, place);
    if (!there)
        return nav::walkStraight(here,
                                 player.object().toWorld({size * (from.x > 0 ? besideLens : -besideLens), 0, arm}));
    const float side = player.object().toLocal(*there).x;
    const bool isBefore = from.z > 0 && from.x / side < 0.7f;
    return isBefore && !groundBeside(player, {0, 0, -arm}) ? player.object().toWorld({side, 0, arm}) : *there;
}

/// Goes to a free place and keeps it as long as `claim` exists. Finds another one if the player has moved on.
Routine<> stepIntoPicture(Character& who, const Character& player, Claim& claim) {
    constexpr float pace = 1.6f, longest = 3;
    claim.giveBack();
    const int place = freePlace(who, player);
    if (place >= 0) claim = Claim(who.main, who.main->posesAt[size_t(place)], who.no);
    who.makesRoom = vec3(0);
    for (float left = longest; left > 0 && sees(who, player); left -= frameTime) {
        const vec3 here = who.object().position(), there = wayIntoPicture(who, player, place);
        if (flatDistance(here, there) < 0.05f) break;
        // Lowers the arms, so that none comes in front of a face.
        if (std::exchange(who.isPoseDanceAnime, false)) who.anim->fadeTo("idle");
        const vec3 next = stepRoundOthers(who, there, pace * frameTime);
        who.object().setPose(next, lookYaw(there - here, who.object().rotation()));
        who.anim->set("speed", next == here ? 0 : pace);
        co_await nextFrame();
    }
    who.anim->set("speed", 0);
}

/// A person who has seen the camera stops and poses, again and again, until the player has gone.
Routine<> pose(Character& who, const Character& player) {
    Holding still(who, &Character::wait);
    const bool selfie = who.main->selfieMode && !who.main->inPrecra, joins = selfie || who.main->inPrecra;
    Claim place;
    if (joins)
        co_await stepIntoPicture(who, player, place);
    else
        who.personalSpace();
    float lasts = 0;
    while (sees(who, player) && selfie == (who.main->selfieMode && !who.main->inPrecra)) {
        if (who.main->inPrecra)
            who.object().setRotation(yaw(towardsLens));
        else if (selfie)
            who.object().setRotation(player.object().rotation());
        else
            who.LookAtNow(player.no);
        // The player may have turned or moved, so that this person is now in front of the lens.
        const bool hides = place && player.object().toLocal(who.object().position()).z > 0.2f;
        if ((lasts -= frameTime) <= 0 || hides) {
            if (joins) co_await stepIntoPicture(who, player, place);
            lasts = randomFloat(2, 7);
            Main::poseOrDance(who.no);
        }
        constexpr long often = 12;  // frames between two checks of people nearby
        if (!who.main->inPrecra && takesTurn(who, often)) standApart(who);
        co_await nextFrame();
    }
    who.anim->fadeTo("idle");
}

/// Takes a picture, and shares it if the button is (R). The player reads why if that isn't allowed.
void take(Moment& now, char button) {
    if (const std::string why = whyNotLook(now.player, *Camera::main()); !why.empty())
        return now.player.showMessage(why);
    now.player.playSound(Main::se38);
    now.player.start(button == 'R' ? now.main.Share() : now.main.Capture());
}

void camera(Moment& now) {
    Main& main = now.main;
    Character& player = now.player;
    if (!player.messageWindow || !isCameraUp(main)) return;
    constexpr float near = 2.2f;
    for (Character& who : everybody()) {
        const bool isFriend = main.selfieMode && comesAlong(who, player) && sees(who, player);
        if (isFriend && who.isCommunicate) who.stopTaklingEachOther();  // interrupts a chat
        if (who.anim && mayPose(who, player) &&
            (isFriend || (who.lookable(player.no, near) && (!main.selfieMode || freePlace(who, player) >= 0))))
            who.start(pose(who, player));
    }
    const std::string_view text =
        main.selfieMode ? wording("(Y)キャンセル (A)ポーズ (L)撮影 (R)撮影+SNS (X)OUT",
                                  "(Y)Cancel (A)Pose (L)Capture (R)Cap+SNS (X)OUT")
                        : wording("(Y)キャンセル (L)撮影 (R)撮影+SNS (X)IN", "(Y)Cancel (L)Capture (R)Cap+SNS (X)IN");
    const char button = now.offer(text, {}, Moment::Line::lasting);
    if (!button && now.press('A')) return Main::poseOrDance(player.no);
    switch (button) {
        case 'Y':
            return lowerCamera(main, player);
        case 'X':
            main.selfieMode = !main.selfieMode;
            return;
        case 'A':
            return Main::poseOrDance(player.no);
        case 'L':
        case 'R':
            return take(now, button);
    }
}

bool isInBooth(const Character& player) {
    for (const Ref<Collider>& zone : touchingSphere(player.object().position() + vec3(0, 1, 0), 0.1f, seesZones))
        if (zone->object().name() == "inPrikura") return true;
    return false;
}

void poseForBooth(Character& player) {
    constexpr float near = 3;
    for (Character& who : everybody())
        if (who.anim && mayPose(who, player) &&
            glm::distance(who.object().position(), player.object().position()) < near)
            who.start(pose(who, player));
    player.object().setRotation(yaw(towardsLens));
    Main::poseOrDance(player.no);
}

void photoBooth(Moment& now) {
    Main& main = now.main;
    Character& player = now.player;
    if (!main.inPrecra) return;
    const ObjectRef lens = landmark(main.main2, mark::photoBoothLens);
    constexpr float tooClose = 0.8f;  // closer than this, the picture would only show an eye
    main.inPrecra =
        isInBooth(player) && !(lens && flatDistance(lens->position(), player.object().position()) < tooClose);
    if (!main.inPrecra) return;
    const char button =
        now.offer(wording("(A)撮影 (B)ポーズ (R)撮影+SNS", "(A)capture (B)pose (R)cap+SNS"), {}, Moment::Line::lasting);
    now.end();
    if (button == 'B') return poseForBooth(player);
    if (button) take(now, button);
}

void enterBooth(Moment& now) {
    if (!now.thing({"precra"}) || !isInBooth(now.player) ||
        !now.offer(wording("(A)写真機を使う", "(A)use photo Booth")))
        return;
    now.main.inPrecra = true;
    now.player.UpdateStatusName();  // the picture shows no names
    now.player.stickWaits = true;
    if (const ObjectRef lens = landmark(now.main.main2, mark::photoBoothLens)) {
        constexpr float away = 1.4f, elbows = 0.45f, beside = 0.5f;
        const vec3 at = lens->position(), place(at.x, now.player.object().position().y, at.z + away);
        now.player.object().setPose(place, yaw(towardsLens));
        for (Character& who : everybody())  // a friend may already stand there
            if (&who != &now.player && isFree(who) && glm::distance(who.object().position(), place) < elbows) {
                who.stoodAt = placeToStand(who, place, now.player.object().right() * beside);
                who.object().setPosition(who.stoodAt);
            }
    }
    Main::SendAnalyticsEvent("use photo booth");
}

void dance(Moment& now) {
    letGo(now.player);  // dancing needs both hands and both feet
    getUp(now.player);
    Main::dance(now.player.no);
    showZoom(true);
    for (Character& who : everybody())
        if (comesAlong(who, now.player)) {
            who.stopTaklingEachOther();
            if (isFree(who) && !isOffFeet(who)) Main::dance(who.no);
        }
}

void callOut(Moment& now) {
    Character& player = now.player;
    const char button =
        chooseCall(now, wording("(Y)キャンセル (R)カメラ使う\n(X)ついてきて (A)来て \n(B)ByeBye (L)踊る",
                                "(Y)Cancel (R)Camera (X)Follow me\n(A)Call (B)Bye-bye (L)Dance"));
    if (isOneOf(button, {'X', 'A', 'B'}) && player.anim) player.anim->trigger("Greet2");
    switch (button) {
        case 'R':
            return raiseCamera(now.main, player);
        case 'L':
            return dance(now);
        case 'X':
            return sendFollowMe(player);
        case 'A':
            return sendCall(player);
        case 'B':
            return sendByeBye(player);
    }
}

constexpr Action all[] = {photoBooth, camera}, calling[] = {callOut}, booth[] = {enterBooth};
}  // namespace

const Actions actions::phone = all, actions::callingOut = calling, actions::photoBooth = booth;

char chooseCall(Moment& now, std::string_view choices) {
    Character& player = now.player;
    auto setWindow = [&](bool open) {
        player.messageWindow = open;
        if (player.PanelImage) player.PanelImage->setEnabled(open);
    };
    if (!player.messageWindow) {
        if (!now.press(wording("(Y)呼びかけ", "(Y)Call out", "(Y)Mensaje"))) return 0;
        player.playSound(Main::se22);
        setWindow(true);
        return 0;
    }
    const char button = now.offer(choices);
    if (button) setWindow(false);
    return button;
}
