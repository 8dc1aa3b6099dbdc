// What the game knows of the device. The command line can pretend that it is another one.
#pragma once
#include <cstdint>
#include <string>

namespace device {
void start();  ///< starts the clock, if one was set on the command line
struct Date {
    int year, month, day, hour, minute, second, weekday;  ///< weekday 0 is a Sunday
    int millisecond;
};
const std::string& language();  ///< "ja", "en", "es", "zh", ...
const std::string& platform();  ///< "phone", "ios", "desktop"
bool isPhone();
Date clock();       ///< local date and time; if it was set on the command line, it runs with frame time
int64_t seconds();  ///< the same clock, in seconds since 1970
bool online();
void openAddress(const std::string& address);  ///< in a browser; an empty address does nothing
}  // namespace device
