#include "engine/base/log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <unordered_map>

namespace {
bool verbose = false;
std::atomic<int> faults = 0;

/// Prints the 1st, 10th, 100th ... time.
void print(const char* kind, const std::string& line) {
    // Threads that write files report too, until the very end.
    static auto& lock = *new std::mutex;
    static auto& seen = *new std::unordered_map<std::string, long>;
    std::lock_guard hold(lock);
    long times = ++seen[line];
    long shown = 1;
    while (shown < times) shown *= 10;
    if (shown != times) return;
    if (times == 1)
        std::fprintf(stderr, "%s%s\n", kind, line.c_str());
    else
        std::fprintf(stderr, "%s%s (%ld times)\n", kind, line.c_str(), times);
}
}  // namespace

void logNote(const std::string& line) {
    if (verbose) print("", line);
}

void logFault(const std::string& line) {
    faults++;
    print("fault: ", line);
}

int faultCount() { return faults; }
void setVerbose(bool on) { verbose = on; }
