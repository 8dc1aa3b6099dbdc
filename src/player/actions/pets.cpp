// Pets: calling them, and picking them up.
#include "combat/bodies.h"
#include "items/holding.h"
#include "player/actions/actions.h"
#include "world/animals/animals.h"

namespace {
void meetPet(Moment& now) {
    Character& player = now.player;
    const Ref<animal> pet = player.animal;
    if (!pet || pet->wait || hasBurden(player)) return;
    const bool follows = pet->goalNo == player.no;
    if (follows && player.holdItem) return;  // waits for a thrown thing
    // The pet is beside the player, who means the person.
    if (const Ref<Character> other = now.listener(); follows && other && now.looksAt(*other)) return;
    const std::string text(follows ? wording("(A)抱っこ (B)ByeBye", "(A)Pick up (B)Bye-bye")
                                   : wording("(A)抱っこ (B)ついてきて", "(A)Pick up (B)Follow me"));
    switch (now.offer(leaveB(player, text))) {
        case 'A':
            freeHands(player);
            return pet->carry(player.no);
        case 'B':
            player.showTalkText(follows ? words("Bye Bye", "Bye Bye") : words("ついてきて", "Follow me"));
            return pet->call(follows ? -1 : player.no);
    }
}

constexpr Action all[] = {meetPet};
}  // namespace

const Actions actions::pets = all;
