// Hunger, tiredness, breath and mood: how they change, and what people do about them.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "npc/activities.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
bool inDanger(int state) { return state >= st::escape && state <= st::gotoCapture; }
}  // namespace

bool Character::changeNeeds() {
    bool atHome = state == st::afterSchool || state == st::home;
    hungry += (atHome ? 0.008f : 0.006f) * frameTime;
    if (type == CharaType::clerk || type == CharaType::crowd2 || type == CharaType::naoko) hungry = 0;
    if (!zomFlag) {
        if (!atHome) urine += 0.02f * frameTime;
        power += 0.1f * frameTime;
        mp += 0.3f * magicLevel * frameTime;
    }
    o2 += 10 * frameTime;
    bool alive = !isDrowning() || loseBreath();
    o2 = std::clamp(o2, 0.f, 100.f);
    mp = std::min(mp, 100.f);
    power = std::clamp(power, 0.f, 100.f);
    hungry = std::clamp(hungry, 0.f, 250.f);
    urine = std::min(urine, 100.f);
    emotion = std::clamp(emotion, -100.f, 100.f);
    return alive;
}

bool Character::isDrowning() const {
    vec3 at = object().position();
    bool sea = at.z < -210 && at.y <= -0.7f;
    if (!inWater && !sea) return false;
    Ref<Character> player = person(playerNo);
    bool dragged = player && player->isDrag2 == no;
    if (inWater && (isCrouch || dragged || (player && player->isDakko == no))) return true;
    const float size = std::max(titan, 1.f);  // a giant's head is far above
    return sea && (dragged || at.y <= -1.972f * size || (isCrouch && at.y <= -1 * size));
}

/// False when it was the last one.
bool Character::loseBreath() {
    if (o2 < 10)
        showTalkText(words("(助けて)", "(Help Me!)"));
    else if (o2 < 30)
        showTalkText(words("(息ができない)", "(I can’ｔ\nbreathe)"));
    else if (o2 < 40)
        showTalkText("");
    o2 -= 15 * frameTime;
    if (o2 > 0) return true;
    o2 = 0;
    kill(object().forward(), 0, 0);
    if (!isDead) return true;
    if (no == playerNo) {
        Main::isGameOver = true;
        GameOver0();
    } else if (!main->isZombie) {
        Main::humanKillerCount++;
    }
    return false;
}

void Character::suffer() {
    if (hungry > 70 || power < 20 || urine > 79) emotion -= 0.05f * frameTime;
    if (urine >= 100) emotion -= 0.5f * frameTime;
}

bool Character::goToRestroom() {
    if (urine < 80 || zomFlag || inDanger(state)) return false;
    if (isOneOf(state, {st::home, st::home2})) {  // where there is one next door
        urine = 0;
        return false;
    }
    if (isOneOf(state, {st::actToilet, st::mensToilet, st::mobile, st::gotoPrison})) return false;
    // At the limit nothing else counts any more.
    if (urine < 100 && isOneOf(state, {st::live, st::buffets, st::gotoGate, st::gotoGate2})) return false;
    if (urine >= 100 && wait) return false;
    if (!canDo(sex ? st::mensToilet : st::actToilet)) return false;

    size_t lesson = size_t(getMyClassNo(no) - 1);
    bool inLesson = type == CharaType::student && state == st::gotoClassRoom && lesson < Main::startStudy.size() &&
                    Main::startStudy[lesson];
    showTalkText(inLesson ? words("先生\nトイレに\n行ってきます", "Teacher\nI'm going\n to the restroom.")
                          : words("トイレに行こう", "I have to pee\nreally bad!"));
    if (sex) {
        state = st::mensToilet;
    } else {
        bool school = type < 6 || type == CharaType::badGirl;
        state = st::actToilet;
        goalNo = -1;
        goal = school ? toilet03 : landmark(main2, mark::girlsRoom2);
    }
    newGoal();
    return true;
}

void Character::grumble() {
    if (distCamera >= 15 || isCommunicate) return;
    if (isBarabara >= 1) {
        emotion -= frameTime;
        return showTalkText(words("痛い", "Ouch!"));
    }
    if (fukidasi && !fukidasi->text().empty()) return;
    // Nobody complains of what can't be helped.
    const int restroom = sex ? st::mensToilet : st::actToilet;
    if (hungry > 75 && (canDo(st::cafe) || canDo(st::gotoShop)))
        showTalkText(words("腹減ったあ", "I'm hungry."));
    else if (power < 15)
        showTalkText(words("疲れた", "I'm tired."));
    else if (urine > 75 && state != restroom && canDo(restroom))
        showTalkText(words("トイレ行きたい", "I'm bursting!"));
}

bool Character::feedMyself() {
    if (hungry < 80 || inDanger(state) ||
        isOneOf(state, {st::gotoGate, st::gotoGate2, st::gotoShop, st::actToilet, st::gotoShop2, st::cafe,
                        st::mensToilet, st::mobile, st::gotoPrison, st::live, st::StandStore, st::buffets}))
        return false;
    if (isFoods(holdItem)) {
        start(eatFood());
        return false;
    }
    if (state == st::gotoClassRoom && hungry < 150) return false;  // after the lesson
    const float now = main->datetime;
    if (money < 120 || (main->isNight() && isOneOf(state, {st::home, st::home2}))) return false;

    auto open = [](int clerk) {
        Ref<Character> c = person(clerk);
        return c && !c->isDead && !c->zomFlag;
    };
    auto go = [&](int meal, ObjectRef there = nullptr) {
        if (!canDo(meal)) return false;
        state = meal;
        goal = there;
        goalNo = -1;
        newGoal();
        return true;
    };
    const bool evening = now >= 64800 || now < 25200, strolls = main->isWeekend() && state == st::freetime;
    if (type != CharaType::standClerk && open(Main::shopperNo3) && (inBeach || inShrine)) {
        standNo = inBeach ? 1 : chance(0.6f) ? 0 : 2;
        if (go(st::StandStore)) return true;
    }
    if (type == CharaType::sakura) return go(st::gotoShop2, find("/WayPoint/shop2"));
    if (chance(0.5f) && (evening || strolls || open(Main::shopperNo))) {
        if (evening || strolls) return go(st::gotoShop2, find("/WayPoint/shop2"));
        return go(st::gotoShop, landmark(main2, mark::schoolStore));
    }
    if (chance(0.3f) && go(st::buffets)) return true;
    cafeType = -1;
    if (go(st::cafe)) return true;
    return shoes == 0 && go(st::gotoShop2, find("/WayPoint/shop2"));  // who is in the town anyway
}
