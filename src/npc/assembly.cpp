// The school assembly: everybody stands in rows in the gym while the principal speaks.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
Routine<> holdAssembly(Character& one);

enum Speaker : uint8_t { emcee, head, pupils };
struct Speech {
    Speaker who;
    const char *japanese, *second;
    float pause;  ///< until the next one
    const char* movement = nullptr;
};
constexpr Speech ceremony[] = {{emcee, "全校集会を\n始めます", "We will start \n the all school meeting", 3},
                               {emcee, "校長先生から\nお話があります", "A speech from \nthe principal\n begins", 3},
                               {head, "みなさん\nこんにちわ", "Hello \neveryone!", 2},
                               {pupils, "こんにちわ", "hello", 7, "Greet"},
                               {head, "元気がないな\nもう一度！", "You are \nnot energetic.\n once again!", 3},
                               {head, "みなさん\nこんにちわ！", "Hello \neveryone!", 1},
                               {pupils, "こんにちわ！", "HELLO!", 5, "Greet2"},
                               {head, "よろしい", "Good!", 3},
                               {pupils, "", "", 3},
                               {head, "(校長からの言葉)", "(The speech from\n the principal)", 13},
                               {head, "私からは\n以上です", "My speech is over", 3},
                               {emcee, "これにて\n全校集会を\n終わります", "All school meeting\n has ended.", 3},
                               {emcee, "一同礼！", "Rei!", 1},
                               {pupils, "", "", 5, "Greet"},
                               {emcee, "解散！", "dissolve", 3}};

/// Rows of eight, one class behind the other.
vec3 placeInGym(const Character& who) {
    ObjectRef rows = landmark(who.main2, mark::gym);
    return rows ? rows->position() + vec3(-1.5f * float(who.no % 8), 0, 1.2f * float(who.no / 8))
                : who.object().position();
}
}  // namespace

Routine<> Character::stateAllSchoolMeetings() {
    ObjectRef rows = landmark(main2, mark::gym), stage = find("/WayPoint/Gym0"), wall = find("/WayPoint/Gym2");
    if (type >= crowd || type == clerk || !rows || !stage || !wall) co_return goOnWith(st::freetime);
    const ObjectRef facing = type == student ? rows : type == principal ? stage : wall;
    const int along = type == lecturer ? 7 : no % 10;
    const vec3 place = type == student     ? placeInGym(*this)
                       : type == principal ? stage->position()
                                           : wall->position() + vec3(0, 0, 0.5f * float(along));
    standUp();
    do {
        speed = type == principal ? 1 : type == classTeacher ? 2.5f : randomFloat(1.5f, 2.5f);
    } while (!co_await walkNear(place));
    object().setPose(place, facing->rotation());
    if (type == principal) co_await holdAssembly(*this);
}

namespace {
Routine<> holdAssembly(Character& one) {
    constexpr float talkPause = 20;
    Ref<Character> host = person(one.no - 2);
    co_await one.scaledWait(10, 10);
    for (const Speech& line : ceremony) {
        const std::string text = words(line.japanese, line.second);
        if (line.who != pupils) {
            if (host) host->showTalkText(line.who == emcee ? text : "");
            if (line.who == head) one.showTalkText(text);
        }
        for (const Ref<Character>& pupil : Main::chcc) {
            if (line.who != pupils || !pupil || pupil->type != student) continue;
            if (line.movement && pupil->anim) pupil->anim->trigger(line.movement);
            pupil->showTalkText(text);
        }
        co_await one.scaledWait(line.pause, line.pause);
    }
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->type >= crowd) continue;
        who->timer2 = talkPause;
        who->newGoal0(st::freetime, nullptr);
    }
}
}  // namespace
