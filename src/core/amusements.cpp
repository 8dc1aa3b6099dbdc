// The Ferris wheel, fireworks, and falling coins.
#include <list>

#include "character/claims.h"
#include "character/everybody.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "core/steps.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "social/company.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

namespace {
/// The gondola at the platform.
size_t lowestGondola(const Main& main) {
    // Rounds the angle to the nearest twelfth of a turn. Gondola 6 is lowest at 0 degrees, 5 at
    // 30, 0 at 180, 11 at 210, and 6 again just before 360, where turned is 12.
    const int turned = int(main.kanranAxisAngle / 30 + 0.5f), lowest = turned <= 6 ? 6 - turned : 18 - turned;
    // The clamp covers a wheel with fewer than twelve gondolas. An empty list would make the upper
    // bound -1, so callers check for that first.
    return size_t(std::clamp(lowest, 0, int(main.kanranGondra.size()) - 1));
}

/// Lets riders off after one turn, just before others get on. The player stays as long as they like.
void endTurn(Main& main) {
    const float turned = main.kanranAxisAngle / 30 + 0.5f;
    constexpr float nearGround = 0.7f;  // share of the way from one gondola to the next
    if (turned - std::floor(turned) < nearGround) return;
    // The gondola that lowestGondola will name next. At 10 degrees turned is 0.83, which gives 17
    // % 12 = 5, and from 15 degrees on gondola 5 is the lowest.
    const int gondola = (17 - int(turned)) % 12;
    if (size_t(gondola) >= main.kanranGondraRideCount.size()) return;
    main.kanranGondraRideCount[size_t(gondola)] = 0;
    for (const Ref<Character>& who : Main::chcc) {
        // The number alone isn't enough: the person must also still be carried by this gondola.
        if (!who || who->rideLiftNo != gondola || carrierOf(*who) != main.kanranGondra[size_t(gondola)]) continue;
        getOff(*who);
        who->personalSpace();
    }
}

/// True if the bell would ring before the gondola is back on the ground.
bool isDueBeforeOneTurn(const Character& who) {
    // turnWheel moves the wheel by 4 degrees a second, so a turn takes 360 / 4 = 90 seconds.
    // Change both together.
    constexpr float turn = 90, clockPerSecond = 10;
    const Main& main = *who.main;
    if (!isOfSchool(who.type) || main.isWeekend()) return false;
    const float left = nextBell(main) - main.datetime;
    // With both speed factors at 1, a turn takes 90 * 10 = 900 seconds on the clock, so a bell
    // within the next 15 minutes keeps people on the ground.
    return who.hasLesson() || (left > 0 && left < turn * clockPerSecond * Main::speed3 * Main::speed4);
}

/// True for people who are waiting at the wheel. People who only walk past, such as those who have just got off, aren't
/// taken along.
bool waitsForWheel(const Character& who, vec3 platform) {
    constexpr float near = 3;
    return who.state == st::amusument && who.wait && who.rideLiftNo == -1 &&
           glm::distance(who.object().position(), platform) < near && !isDueBeforeOneTurn(who);
}
}  // namespace

void Main::rideFerrisWheel() {
    constexpr int seats = 6, platform = 60;
    ObjectRef entrance = landmark(main2, platform);
    if (!entrance || kanranGondra.empty()) return;
    endTurn(*this);
    const size_t g = lowestGondola(*this);
    // A reference, so that the loop raises the stored count, which still holds at the next call
    // for the same gondola.
    int& riders = kanranGondraRideCount[g];
    if (!kanranGondra[g]) return;

    std::vector<Ref<Character>> waiting;
    for (const Ref<Character>& who : chcc)
        if (who && waitsForWheel(*who, entrance->position())) waiting.push_back(who);
    for (; riders < seats && !waiting.empty(); riders++) {
        size_t next = size_t(randomInt(0, int(waiting.size()) - 1));
        Character& who = *waiting[next];
        waiting.erase(waiting.begin() + long(next));
        // Leaving the loop here skips riders++, so a failed attempt takes no seat.
        if (!sitInCar(who, kanranGondra[g])) break;
        kanranRotate = true;
        who.rideLiftNo = int(g);
    }
}

void boardFerrisWheel(Character& player) {
    Main& main = *player.main;
    const ObjectRef gondola = main.kanranGondra.empty() ? nullptr : main.kanranGondra[lowestGondola(main)];
    if (!gondola) return;
    letGo(player);
    takeCompanyAboard(player, gondola);
    board(player, gondola, {0, -2.1f, 0});
    // The player's ride is noted in the bus fields, not in rideLiftNo, by which endTurn finds the
    // people it lets off.
    player.isBus = true;
    player.busName = "FerrisWheel";
    main.kanranRotate = true;
}

namespace {
/// True for people who flee, hunt or fight.
bool isBusyWithDanger(const Character& who) { return hasBiggerWorries(who) || who.killerFlag || who.zomFlag; }

/// A person who stands still and looks up at the fireworks.
class Onlooker {
public:
    Onlooker(Character& who, vec3 sight) : who_(who), still_(who, &Character::wait) {
        who.lookPoint = sight;
        who.lookWeight = 0;
    }
    ~Onlooker() {
        if (who_) who_->lookPoint.reset();
    }
    bool is(const Character& who) const { return who_ == &who; }
    bool hasToGo() const { return !who_ || isBusyWithDanger(*who_); }

private:
    Ref<Character> who_;
    Holding still_;
};
}  // namespace

// Sets off 2 * type bursts with 2 to 3 seconds after each, then waits 3 to 5 more. Type 3 gives 6
// bursts in 15 to 23 seconds.
Routine<> Main::doFireWorks(int type, vec3 pos) {
    constexpr const char* effects[] = {"Eff_FireWorks_00_oneShot", "Eff_FireWorks_01_oneShot",
                                       "Eff_FireWorks_02_oneShot", "Eff_FireWorks_26_oneShot",
                                       "Eff_FireWorks_27_oneShot"};
    auto onlookers = [&](float within, auto&& visit) {
        Ref<Character> player = person(playerNo);
        for (const Ref<Character>& who : chcc) {
            if (!who || who == player || (player && player->isDakko == who->no)) continue;
            if (!isAwake(*who) || isBusyWithDanger(*who) || glm::distance(who->object().position(), pos) > within)
                continue;
            visit(*who);
        }
    };
    // A list builds each Onlooker in place and never moves it. In a container that copies its
    // elements, the destructor of the old copy would wipe the person's lookPoint.
    std::list<Onlooker> watching;
    const vec3 sight = pos + vec3(0, 14, 0);
    auto watch = [&](float time) -> Routine<> {
        for (; time > 0; time -= frameTime) {
            // Checked every frame, so that people are free to run as soon as danger comes.
            watching.remove_if([](const Onlooker& one) { return one.hasToGo(); });
            co_await nextFrame();
        }
    };
    for (int burst = 0; burst < 2 * type; burst++) {
        doFireWorks(effects[randomInt(0, 4)], pos);
        onlookers(15, [&](Character& who) {
            if (!who.isSitdown && !carrierOf(who)) who.LookAtNow(pos);
            who.showTalkText(words("たまや～", "Tamaya!"));
            // With two Onlookers for one person, the end of the first would clear the lookPoint
            // that the second still needs.
            const bool watches = std::any_of(watching.begin(), watching.end(), [&](auto& one) { return one.is(who); });
            if (!watches) watching.emplace_back(who, sight);
        });
        co_await watch(randomFloat(2, 3));
    }
    co_await watch(randomFloat(3, 5));
}

Routine<> Main::MakeFence() {
    struct Row {
        int first, count;
        vec3 from, step;
        float turn;
    };
    constexpr float length = 3;
    // The last two rows share the line x = -44. One ends at z = -152 + 31 * 3 = -59, the other
    // begins one step early at -50 - 3 = -53, so the place at -56 stays open.
    const Row rows[] = {{0, 51, {50, 0, -152}, {0, 0, length}, 0},
                        {0, 31, {-42, 0, -153.26f}, {length, 0, 0}, -90},
                        {0, 31, {-42, 0, 33}, {length, 0, 0}, -90},
                        {0, 32, {-44, 0, -152}, {0, 0, length}, 0},
                        {-1, 29, {-44, 0, -50}, {0, 0, length}, 0}};
    const ObjectRef fence = find("/SCHOOL_ALL/Fence2");
    if (!fence) co_return;
    for (const Row& row : rows)
        for (int i = 0; i < row.count; i++) {
            const ObjectRef piece = create("StoneFence_Wall_LOD2", fence);
            // One piece a frame spreads the work of 174 pieces. The piece is tested after the wait
            // because it may be gone by then.
            co_await nextFrame();
            if (piece) piece->setLocalPose(row.from + row.step * float(row.first + i), yaw(row.turn));
        }
}

void Main::doFireWorks(std::string_view name, vec3 pos) {
    const ObjectRef burst = create("FireWorks/" + std::string(name), pos);
    if (!burst) return;
    burst->getOrAdd<SoundSource>()->playOnce("firework");
    destroy(burst, 15);
}

void Main::dropCoin(float value, vec3 pos) {
    const size_t coin = value <= 50 ? 39 : value <= 90 ? 40 : 41;
    // Declarators are evaluated from left to right. As arguments of vec3, the three draws would
    // have no fixed order.
    float x = randomFloat(-0.5f, 0.5f), y = randomFloat(1, 2), z = randomFloat(-0.5f, 0.5f);
    create(gameItems[coin], pos + vec3(x, y, z));
}
