// Ways from one place to another.
#include "character/poses.h"
#include "player/actions/actions.h"

namespace {
void homeAndSchool(Moment& now) {
    Character& player = now.player;
    if (player.isSitdown || player.isSleep || player.isCrouch) return;
    auto at = [&](const ObjectRef& place) {
        return place && glm::distance(place->position(), player.object().position()) < 1;
    };
    const bool leaves = at(player.home);
    if (!leaves && !at(player.spawnp)) return;
    const ObjectRef to = leaves ? player.spawnp : player.home;
    if (!to || !now.offer(leaves ? wording("(A)学校へ行く", "(A)去学校") : wording("(A)家に帰る", "(A)去我家"))) return;
    takePose(player, Pose::stand);
    now.main.warp(Ref<Character>(&player), to->position());
}

constexpr Action all[] = {homeAndSchool};
}  // namespace

const Actions actions::places = all;
