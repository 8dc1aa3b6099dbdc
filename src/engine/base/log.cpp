/*
 * Counts faults and prints notes and faults, thinning out repeats. A fault goes either to the
 * reader that was set or to standard error, but is counted in both cases.
 */
#include "engine/base/log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <unordered_map>
#include <utility>

namespace {
std::atomic<int> faults = 0;

/// Threads that write files report too, until the very end.
struct Log {
    std::mutex lock;
    std::unordered_map<std::string, long> seen;
    FaultReader reader;
    bool verbose = false;
};
Log& log() {
    // Never freed, so that threads still running at exit can report.
    static auto* all = new Log;
    return *all;
}

/// Prints a line when it comes for the 1st, 10th, 100th ... time.
void print(const char* kind, const std::string& line) {
    std::lock_guard hold(log().lock);
    // Counted by text alone: a note and a fault with the same words share one count.
    long times = ++log().seen[line];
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
    if (log().verbose) print("", line);
}

void logFault(const std::string& line) {
    faults++;
    FaultReader reader;
    {
        // The reader is copied and called after unlocking, because `print` takes the same lock,
        // and so would a reader that logs.
        std::lock_guard hold(log().lock);
        reader = log().reader;
    }
    reader ? reader(line) : print("fault: ", line);
}

FaultReader setFaultReader(FaultReader reader) {
    std::lock_guard hold(log().lock);
    return std::exchange(log().reader, std::move(reader));
}

int faultCount() { return faults; }
void setVerbose(bool on) { log().verbose = on; }
