#include "engine/base/log.h"

#include <cstdio>
#include <unordered_map>

namespace {
bool verbose = false;
int faults = 0;

/// Prints the 1st, 10th, 100th ... time.
void print(const char* kind, const std::string& line) {
    static std::unordered_map<std::string, long> seen;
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
