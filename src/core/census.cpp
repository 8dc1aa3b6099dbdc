/*
 * Watches a game from the title to a set end time and measures how much processor time it costs.
 * After begin has set the end, each call of frame starts the game if needed, times the stretch
 * since the last call and, at each new ten-minute step of the clock, lets count write JSON lines:
 * one for the world and one for each person. A false result tells the caller to stop. Without
 * begin the end time stays at -1, so frame reports the end as soon as a game is loaded. Finally,
 * report sums up the times and adds a checksum of the people's condition.
 */
#include "core/census.h"

#include <malloc.h>

#include <ctime>
#include <nlohmann/json.hpp>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "social/ratings.h"
#include "world/landmarks.h"
#include "world/scenery/building.h"

namespace {
// Both are in seconds on the game's clock, not in real time.
constexpr double day = 86400, step = 600;
constexpr double slowFrame = 0.002;  // seconds

/// Processor time of this thread. Other programs and background threads don't count.
double seconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}
double clockOf(const Main& main) { return main.day * day + double(main.datetime); }

/// "classroom 3", or the nearest landmark.
std::string placeOf(const Character& who, const std::vector<Ref<Building>>& buildings) {
    const vec3 at = who.object().position();
    // A room without a name doesn't count, so the search goes on to the landmarks.
    for (const Ref<Building>& building : buildings)
        if (const Building::Room* room = building->roomAt(at); room && !room->name.empty()) return room->name;
    std::string nearest = "nowhere";
    float best = 1e9f;
    // An empty entry gets the distance 1e9, which is never less than best, and so is skipped.
    for (const ObjectRef& mark : who.main2 ? who.main2->wayPoints : std::vector<ObjectRef>())
        if (float distance = mark ? glm::distance(mark->position(), at) : 1e9f; distance < best) {
            best = distance;
            const std::string& name = mark->name();
            // Drops the first word of the name: "7 Old Gate" becomes "near Old Gate". Without a
            // space, npos + 1 wraps to 0 and the whole name stays.
            nearest = "near " + name.substr(std::min(name.size(), name.find(' ') + 1));
        }
    return nearest;
}

/// Metres to the ground below the person; -1 if there is none.
float heightOf(const Character& who) {
    constexpr float knee = 0.5f, deep = 1000;
    // The ray starts above the feet so that it still meets ground level with them or slightly
    // higher. A hit at 2.5 means a height of 2; one at 0.3 is raised to 0.
    const Hit ground = castRay(who.object().position() + vec3(0, knee, 0), {0, -1, 0}, deep);
    return ground ? std::max(0.f, ground.distance - knee) : -1;
}

/// Slot and rating of everybody that this person likes or dislikes.
nlohmann::ordered_json likesOf(const Character& who) {
    nlohmann::ordered_json likes = nlohmann::ordered_json::object();
    for (int other = 0; other < int(who.reputation.size()); other++)
        if (const float value = rating(who, other); std::abs(value) > 10)
            likes[std::to_string(other)] = int(std::lround(value));
    return likes;
}
}  // namespace

bool Census::begin(const std::string& file, const std::string& until) {
    int days = 0, hours = 0, minutes = 0;
    if (std::sscanf(until.c_str(), "%d:%d:%d", &days, &hours, &minutes) != 3) return false;
    // Counted in the same way as clockOf: "1:07:00" gives 86400 + 25200 = 111600.
    until_ = days * day + hours * 3600 + minutes * 60;
    // An empty file name is allowed. Times and checksum are then still taken, but count isn't
    // called.
    if (!file.empty() && !(file_ = std::fopen(file.c_str(), "w"))) return false;
    return true;
}

Census::~Census() {
    if (file_) std::fclose(file_);
}

bool Census::frame() {
    Ref<Main> main = gameManager();
    if (!main || !main->loadComplete) return true;
    if (Main::isTopMenu) main->afterLookingAd();
    if (!main->loadComplete3) return true;

    const double now = seconds();
    // The first frame has no earlier reading to compare with, so it only sets the starting points.
    if (began_ == 0) {
        began_ = now;
        from_ = timeNow();
    } else {
        const double took = now - last_;
        if (took > worst_) {
            worst_ = took;
            worstClock_ = int(main->datetime);
        }
        if (took > slowFrame) {
            char told[80];
            std::snprintf(told, sizeof told, "slow frame %ld: %.1f ms, day %d at %s", frameNumber(), took * 1000,
                          main->day, main->getDatetime().c_str());
            logNote(told);
        }
    }
    last_ = now;
    const double clock = clockOf(*main);
    if (clock >= counted_ + step || counted_ < 0) {
        // Rounded down to a full step: a first count at 06:07 is stored as 06:00, so the next is
        // due at 06:10. A jump over several steps gives a single count.
        counted_ = std::floor(clock / step) * step;
        if (file_) count();
        // Read again so that the time spent on writing isn't charged to the next frame.
        last_ = seconds();
    }
    return clock < until_;
}

void Census::count() const {
    Ref<Main> main = gameManager();
    std::fprintf(file_, "%s\n",
                 nlohmann::ordered_json{{"day", main->day},
                                        {"clock", int(main->datetime)},
                                        {"objects", Scene::objectCount()},
                                        {"memory", mallinfo2().uordblks}}
                     .dump()
                     .c_str());
    const std::vector<Ref<Building>> buildings = everyOf<Building>(true);
    for (const Ref<Character>& who : Main::chcc) {
        if (!who) continue;
        const vec3 at = who->object().position();
        const nlohmann::ordered_json line{{"day", main->day},
                                          {"clock", int(main->datetime)},
                                          {"slot", who->no},
                                          {"name", Character::getName(who->no)},
                                          {"kind", who->type},
                                          {"state", st::name(who->state)},
                                          {"place", who->isExit ? "gone" : placeOf(*who, buildings)},
                                          {"at", {at.x, at.y, at.z}},
                                          {"height", heightOf(*who)},
                                          {"goal", who->goal ? who->goal->name().text() : ""},
                                          {"hp", who->hp},
                                          {"dead", who->isDead},
                                          {"jailed", who->isJailed},
                                          {"hungry", who->hungry},
                                          {"urine", who->urine},
                                          {"power", who->power},
                                          {"emotion", who->emotion},
                                          {"money", who->money},
                                          {"inteli", who->inteli},
                                          {"wears", who->cosNo},
                                          {"uniform", who->isUniform(who->no)},
                                          {"shoes", who->shoes},
                                          {"holds", who->holdItem ? who->holdItem->name().text() : ""},
                                          {"talkingTo", who->talkingNo},
                                          {"lover", who->lover},
                                          {"likes", likesOf(*who)},
                                          {"heldBy", who->isDakkoed}};
        // Text that isn't valid UTF-8 would make dump throw. With this handler the bad bytes are
        // replaced, and the indent of -1 keeps each person on one line.
        std::fprintf(file_, "%s\n", line.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace).c_str());
    }
}

uint64_t Census::checksum() {
    uint64_t sum = 1469598103934665603u;
    auto add = [&](float value) {
        // Works on the exact bits, so even the smallest difference in a value changes the sum. The
        // order of slots and values matters too.
        uint32_t bits;
        std::memcpy(&bits, &value, sizeof bits);
        sum = (sum ^ bits) * 1099511628211u;
    };
    for (const Ref<Character>& who : Main::chcc) {
        if (!who) continue;
        const vec3 at = who->object().position();
        for (float value : {at.x, at.y, at.z, who->hungry, who->power, float(who->state)}) add(value);
    }
    return sum;
}

void Census::report() const {
    // The lower bound avoids a division by zero when there was only one frame. The total includes
    // the time spent in count, the worst frame doesn't.
    std::printf("%.1f seconds of frame time a second, worst frame %.1f ms at %02d:%02d, checksum %016llx\n",
                (timeNow() - from_) / std::max(last_ - began_, 1e-6), worst_ * 1000, worstClock_ / 3600,
                worstClock_ % 3600 / 60, (unsigned long long)checksum());
}
