#include "social/onlookers.h"

#include "character/everybody.h"
#include "npc/requests.h"
#include "social/company.h"
#include "ui/texts.h"

void comeAndSay(Character& onlooker, const Character& who, const std::string& text) {
    if (isPlayer(onlooker)) return;
    onlooker.exclaim(text);
    if (!isFree(onlooker) || isBeyondCall(onlooker)) return;
    onlooker.reportNo = who.no;
    send(onlooker, st::Call, who.object().position());
}

void comeAndSee(Character& onlooker, const Character& who) { comeAndSay(onlooker, who, words("わお", "wow")); }

void Character::wow(bool flag, const Character* other) {
    constexpr float sight = 13;
    forWitnesses(*this, other, sight, [&](Character& one) {
        if (isTeacher(one.type)) return;
        const bool isHurt = flag && one.lover == no;
        isHurt ? comeAndSay(one, *this, words("ふざけんな", "drop dead!")) : comeAndSee(one, *this);
    });
}
