// What the game may know of the device; the command line can play any device.
#pragma once
#include <cstdint>
#include <string>

namespace device {
void start();  ///< a clock that was set begins to run
struct Date {
    int year, month, day, hour, minute, second, weekday;  ///< weekday 0 is a Sunday
    int millisecond;
};
const std::string& language();  ///< "ja", "en", "es", "zh", ...
const std::string& platform();  ///< "phone", "ios", "desktop"
bool isPhone();
Date clock();       ///< local date and time; runs on with frame time when it was set from outside
int64_t seconds();  ///< the same clock since 1970
bool online();
void openAddress(const std::string& address);  ///< in a browser; an empty one is a page that isn't there yet
}  // namespace device
