// The school assembly: everybody stands in rows in the gym while the principal speaks.
#include "character/everybody.h"
#include "core/steps.h"
#include "npc/ceremony.h"
#include "npc/events.h"

namespace {
constexpr Speech speeches[] = {{emcee, "全校集会を\n始めます", "We will start \n the all school meeting", 3},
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
}  // namespace

Routine<> attendAssembly(Character& who) {
    if (co_await standInGym(who)) {
        if (who.type == principal) {
            co_await who.scaledWait(10, 10);
            turnToFront(who.state);
            co_await playSpeeches(who, speeches);
            constexpr float among = 8;
            if (Ref<Character> player = Main::Auto ? nullptr : person(Main::playerNo);
                player && flatDistance(player->object().position(), placeInRows(*player)) < among)
                learn(*player);
            for (Character& one : everybody())
                if (isOfSchool(one.type)) dismiss(one);
        }
        co_await stayInGym(who);
    }
    who.goOnWith(leaveEvent(who));
}
