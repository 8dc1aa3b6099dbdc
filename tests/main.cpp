#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

#include <cstdlib>

#include "engine/base/log.h"

static const int silent = setenv("ALSOFT_DRIVERS", "null", 0);  // whoever works next to the tests hears nothing

/// A fault that no test expects fails the one that runs: see faults.h.
static const FaultReader before = setFaultReader([](const std::string& line) {
    if (doctest::is_running_in_test)
        FAIL_CHECK("nobody expected this fault: ", line);
    else
        std::fprintf(stderr, "fault: %s\n", line.c_str());
});
