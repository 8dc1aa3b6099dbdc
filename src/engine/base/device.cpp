/*
 * Answers what the game asks about its surroundings: language, platform, time, network and
 * browser. Values in the engine's settings go before what the device says, and are looked up again
 * on each call. Both `clock` and `seconds` take their moment from `clockNow`, so they agree about
 * a pretended time. `device::start` has to run before a set clock is read, because the time since
 * then is added to it.
 */
#include "engine/base/device.h"

#include <SDL_locale.h>
#include <SDL_misc.h>
#include <SDL_stdinc.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace {
using namespace std::chrono;
using Moment = sys_time<milliseconds>;
double started = 0;

/// Local date and time, counted as if it were universal time, so that nothing else has to know of time zones.
Moment deviceTime() {
    auto now = floor<milliseconds>(system_clock::now());
    std::time_t seconds = system_clock::to_time_t(now);
    std::tm local{};
    localtime_r(&seconds, &local);
    // For a zone two hours ahead, `tm_gmtoff` is 7200, so 10:00 universal time is counted as
    // 12:00.
    return now + std::chrono::seconds(local.tm_gmtoff);
}

/// "2026-04-08 07:30", with or without seconds; "07:30" is today.
bool parse(const std::string& text, Moment& moment) {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    char separator;
    // The extra `%c` must find nothing: "07:30" gives 2 matches, "07:30x" gives 3 and is refused.
    // A full date stops at its first hyphen with 1 match and goes on to the second pattern.
    if (std::sscanf(text.c_str(), "%d:%d%c", &hour, &minute, &separator) == 2 && hour >= 0 && hour < 24 &&
        minute >= 0 && minute < 60) {
        moment = floor<days>(deviceTime()) + hours(hour) + minutes(minute);
        return true;
    }
    int found =
        std::sscanf(text.c_str(), "%d-%d-%d%c%d:%d:%d", &year, &month, &day, &separator, &hour, &minute, &second);
    year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    // Without seconds there are 6 matches, the separator included, and `second` stays 0. A date
    // alone gives 3 and is refused. `date.ok()` refuses days such as 30 February.
    if (found < 6 || !date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        return false;
    moment = sys_days(date) + hours(hour) + minutes(minute) + std::chrono::seconds(second);
    return true;
}

std::string preferredLanguage() {
    SDL_Locale* locales = SDL_GetPreferredLocales();
    std::string first = locales && locales->language ? locales->language : "";
    SDL_free(locales);
    // Only codes of two letters are taken. No locale at all, or a longer code, gives English.
    return first.size() == 2 ? first : "en";
}
}  // namespace

void device::start() { started = timeNow(); }

const std::string& device::language() {
    static const std::string own = preferredLanguage();
    return Engine::settings().language.empty() ? own : Engine::settings().language;
}

const std::string& device::platform() {
    static const std::string own = "desktop";
    return Engine::settings().platform.empty() ? own : Engine::settings().platform;
}

bool device::isPhone() { return platform() == "phone" || platform() == "ios"; }

static Moment clockNow() {
    Moment now;
    const std::string& set = Engine::settings().clock;
    // Frame time is added, not real time: 2.5 s of frames after the start move the clock by 2500
    // ms.
    if (!set.empty() && parse(set, now)) return now + milliseconds(std::lround((timeNow() - started) * 1000));
    if (!set.empty()) logFault("a clock is set like \"2026-04-08 07:30\", not \"" + set + "\"");
    return deviceTime();
}

int64_t device::seconds() { return floor<std::chrono::seconds>(clockNow()).time_since_epoch().count(); }

device::Date device::clock() {
    Moment now = clockNow();
    // `today` is local midnight, so the rest, `now - today`, is the time of day.
    auto today = floor<days>(now);
    year_month_day date(today);
    hh_mm_ss time(now - today);
    return {int(date.year()),
            int(unsigned(date.month())),
            int(unsigned(date.day())),
            int(time.hours().count()),
            int(time.minutes().count()),
            int(time.seconds().count()),
            int(weekday(today).c_encoding()),
            int(time.subseconds().count())};
}

bool device::online() {
    static bool answer = false;
    static auto askAgain = steady_clock::time_point::min();  // the answer is kept, because callers ask in every frame
    if (steady_clock::now() < askAgain) return answer;
    askAgain = steady_clock::now() + 5s;
    // Set before asking, so that a failed query counts as offline until the next one, 5 seconds
    // later.
    answer = false;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all)) return false;
    // An interface may have no address, hence the null test. One running IPv4 or IPv6 interface
    // besides loopback is enough; whether the internet can be reached isn't tested.
    for (ifaddrs* one = all; one; one = one->ifa_next)
        answer |= one->ifa_addr && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK) &&
                  (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
    freeifaddrs(all);
    return answer;
}

void device::openAddress(const std::string& address) {
    if (address.empty()) return;
    if (!address.starts_with("https://") && !address.starts_with("http://"))
        return logFault("not an address of the web: " + address);
    // Without a window, as in tests, no browser is started.
    if (Engine::settings().mode != Settings::Mode::window) return logNote("would open " + address);
    if (SDL_OpenURL(address.c_str())) logFault("can't open " + address + ": " + SDL_GetError());
}
