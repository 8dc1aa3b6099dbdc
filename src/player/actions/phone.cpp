// The phone, held up as a camera. It has the frame until it is put away.
#include "character/everybody.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/ui/widget.h"
#include "npc/states.h"
#include "player/actions/actions.h"
#include "ui/buttons.h"

namespace {
/// Busy people don't pose, who sits or rides only looks, and nobody stops on the stairs.
bool mayPose(const Character& who, const Character& player) {
    const bool level = std::abs(who.object().position().y - player.object().position().y) < 0.25f;
    return level && who.no != player.no && !who.zomFlag && !who.isCommunicate && !who.sleep && !who.isSleep &&
           !who.isSitdown && !who.isMobile && who.no != player.isDrag && who.no != player.isDrag2 &&
           who.no != player.isDakko &&
           !isOneOf(who.state,
                    {st::gotoAccident, st::gotoCapture, st::escape, st::escape2, st::actToilet, st::gotoClassRoom});
}

/// Who sees the phone near by stops and strikes a pose, then another one, until the player has gone.
void pose(Character& who, const Character& player) {
    constexpr float near = 2.2f, far = 4;
    std::vector<int>& posing = who.main->posing;
    const auto found = std::find(posing.begin(), posing.end(), who.no);
    if (who.lookable(player.no, near) && (found != posing.end() || !who.wait)) {
        if (found == posing.end()) {
            posing.push_back(who.no);
            who.personalSpace();
            who.wait = true;
        }
        who.LookAtNow(player.no);
        if (who.timer4 > 0) return;
        who.timer4 = randomFloat(2, 7);
        Main::poseOrDance(who.no);
    } else if (found != posing.end() && who.timer4 <= 0 && !who.lookable(player.no, far) &&
               !player.lookable(who.no, far)) {
        posing.erase(found);
        who.wait = false;
        who.anim->fadeTo("idle");
    }
}

void camera(Moment& now) {
    Main& main = now.main;
    Character& player = now.player;
    if (!player.messageWindow || !main.SmartPhoneFrame || !main.SmartPhoneFrame->enabled()) return;
    for (Character& who : everybody())
        if (who.anim && mayPose(who, player)) pose(who, player);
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
