#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

#include <cstdlib>

#include "engine/base/log.h"

static const int silent = setenv("ALSOFT_DRIVERS", "null", 0);  // tests make no sound

#if defined(__has_feature) && __has_feature(address_sanitizer)
/// Newer graphics drivers keep some memory when a program ends. That is no leak of the game.
extern "C" const char* __lsan_default_suppressions() { return "leak:libgallium"; }
#endif

/// A fault that no test expects fails the running test: see faults.h.
static const FaultReader before = setFaultReader([](const std::string& line) {
    if (doctest::is_running_in_test)
        FAIL_CHECK("nobody expected this fault: ", line);
    else
        std::fprintf(stderr, "fault: %s\n", line.c_str());
});
