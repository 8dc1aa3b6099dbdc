// Zombies in the real school: their victims rise as zombies, and cured people go on with their day.
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "combat/bite.h"
#include "combat/undead.h"
#include "core/first_day.h"
#include "engine/base/one_of.h"

TEST_CASE("bitten people don't stay on the ground, and cured students return to class" * doctest::skip(slow)) {
    struct Outbreak : FirstDay {
        std::vector<float> lies;  ///< seconds each person has been on the ground without being dead
        Outbreak() {
            play();
            Main::speed4 = 7;
        }
        ~Outbreak() { Main::speed4 = 1; }
        void until(int hour, int minute) {
            while (main->datetime < float(hour * 3600 + minute * 60)) {
                Engine::frame();
                Main::isGameOver = false;
                lies.resize(Main::chcc.size());
                for (Character& who : everybody()) {
                    float& time = lies[size_t(who.no)];
                    time = who.isNoRagDoll || who.sleep ? 0 : time + frameTime;
                    if (time > 30) FAIL(who.no);
                }
            }
        }
    } day;
    auto pupils = [](auto&& act) {
        for (Character& who : everybody())
            if (who.type == student && who.no != Character::playerNo) act(who);
    };
    day.until(8, 10);
    int first = 0, turned = 0;
    pupils([&](Character& who) {
        if (who.no % 3 == 2) who.makeZombie(who.no), first++;
    });
    day.until(11, 40);
    pupils([&](Character& who) { turned += who.zomFlag; });
    CHECK(turned > first);

    // A victim rises a moment after the bite, and bites the next person.
    const auto isOver = [] {
        return std::none_of(Main::chcc.begin(), Main::chcc.end(), [](const Ref<Character>& who) {
            return who && (who->isTurning || Bite::isHeld(*who) || (who->zomFlag && isAlive(*who)));
        });
    };
    for (int minute = 41; minute < 59 && !isOver(); minute += 2) {
        for (Character& who : everybody())
            if (isBornZombie(who.type))
                who.kill(who.object().forward(), 0);
            else
                who.RestoreZombie(who.no);
        day.until(11, minute);
    }
    day.until(13, 22);
    int living = 0, seated = 0;
    pupils([&](Character& who) {
        CAPTURE(who.no);
        CHECK(!who.freeze);
        const ObjectRef desk = day.main->getMyDesk(who.no);
        // On such a fast day the canteen still serves some of them.
        const bool elsewhere =
            who.taikuNo || isOneOf(who.state, {st::actToilet, st::mensToilet, st::cafe, st::buffets, st::gotoShop});
        living++;
        seated += elsewhere || (desk && flatDistance(desk->position(), who.object().position()) < 2);
    });
    MESSAGE(turned << " turned, " << living << " living, " << seated << " in the lesson");
    CHECK(seated > living * 3 / 4);
}
