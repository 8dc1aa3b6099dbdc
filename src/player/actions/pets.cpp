// Pets: called, carried, set down.
#include "combat/carrying.h"
#include "player/actions/actions.h"
#include "world/animals/animals.h"

namespace {
void setDown(Moment& now) {
    Character& player = now.player;
    if (player.isDakko != petInArms) return;
    if (!player.dakkoAnimal) {
        player.isDakko = -1;
        return;
    }
    if (now.offer(wording("(A)離す", "(A)丢"), Main::se22, Moment::Line::lasting)) player.dakkoAnimal->drop(player.no);
}

void meetPet(Moment& now) {
    Character& player = now.player;
    const Ref<animal> pet = player.animal;
    if (!pet || pet->wait || player.isDakko != -1 || player.isDrag >= 0 || player.isDrag2 >= 0) return;
    const bool follows = pet->goalNo == player.no;
    if (follows && player.holdItem) return;  // it waits for something to be thrown
    switch (now.offer(follows ? wording("(A)抱っこ (B)ByeBye", "(A)抱 (B)再见")
                              : wording("(A)抱っこ (B)ついてきて", "(A)背 (B)跟我来"))) {
        case 'A':
            return pet->carry(player.no);
        case 'B':
            player.showTalkText(follows ? words("Bye Bye", "Bye Bye") : words("ついてきて", "跟我来"));
            return pet->call(follows ? -1 : player.no);
    }
}

constexpr Action all[] = {setDown, meetPet};
}  // namespace

const Actions actions::pets = all;
