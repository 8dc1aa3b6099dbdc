// What is used where it stands.
#include "player/actions/actions.h"

namespace {
void vault(Moment& now) {
    if (!now.thing({"vaulting horse"})) return;
    if (!now.offer(wording("(A)跳び箱", "(A)Tobibako "), "")) return;
    now.player.start(now.player.tobibako());
    Main::SendAnalyticsEvent("tobinako");
}

constexpr Action all[] = {vault};
}  // namespace

const Actions actions::playground = all;
