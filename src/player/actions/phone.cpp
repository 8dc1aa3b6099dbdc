// The phone, held up as a camera. It has the frame until it is put away.
#include "character/everybody.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/claims.h"
#include "npc/states.h"
#include "player/actions/actions.h"
#include "ui/buttons.h"

namespace {
/// Busy people don't pose, who sits or rides only looks, and nobody stops on the stairs.
bool mayPose(const Character& who, const Character& player) {
    const bool level = std::abs(who.object().position().y - player.object().position().y) < 0.25f;
    return level && who.no != player.no && !who.wait && !who.zomFlag && !who.isCommunicate && !who.sleep &&
           !who.isSleep && !who.isSitdown && !who.isMobile && who.no != player.isDrag && who.no != player.isDrag2 &&
           who.no != player.isDakko &&
           !isOneOf(who.state,
                    {st::gotoAccident, st::gotoCapture, st::escape, st::escape2, st::actToilet, st::gotoClassRoom});
}

bool isCameraUp(const Main& main) { return main.SmartPhoneFrame && main.SmartPhoneFrame->enabled(); }

/// Somebody who has seen the phone stops and strikes a pose, then another one, until the player has gone.
Routine<> pose(Character& who, const Character& player) {
    constexpr float far = 4;
    Holding still(who, &Character::wait);
    who.personalSpace();
    float lasts = 0;
    while (isCameraUp(*who.main) && (who.lookable(player.no, far) || player.lookable(who.no, far))) {
        who.LookAtNow(player.no);
        if ((lasts -= frameTime) <= 0) {
            lasts = randomFloat(2, 7);
            Main::poseOrDance(who.no);
        }
        co_await nextFrame();
    }
    who.anim->fadeTo("idle");
}

void camera(Moment& now) {
    Main& main = now.main;
    Character& player = now.player;
    if (!player.messageWindow || !isCameraUp(main)) return;
    constexpr float near = 2.2f;
    for (Character& who : everybody())
        if (who.anim && mayPose(who, player) && who.lookable(player.no, near)) who.start(pose(who, player));
    const std::string_view text =
        main.selfieMode ? wording("(Y)キャンセル (A)ポーズ (L)撮影 (R)撮影+SNS (X)OUT",
                                  "(Y)Cancel (A)Pose (L)Capture (R)Cap+SNS (X)OUT")
                        : wording("(Y)キャンセル (L)撮影 (R)撮影+SNS (X)IN", "(Y)Cancel (L)Capture (R)Cap+SNS (X)IN");
    switch (now.offer(text, {}, Moment::Line::lasting)) {
        case 'Y':
            return lowerCamera(main, player);
        case 'X':
            main.selfieMode = !main.selfieMode;
            return;
        case 'A':
            return Main::poseOrDance(player.no);
        case 'L':
            player.playSound(Main::se38);
            player.start(main.Capture());
            return;
        case 'R':
            player.playSound(Main::se38);
            player.start(main.Share());
            return;
    }
}

constexpr Action all[] = {camera};
}  // namespace

const Actions actions::phone = all;
