#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

#include <cstdlib>

#include "core/switches.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/sound/sound.h"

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

/// Lets each test begin with the same chances and settings, whichever tests have run before.
struct FreshStart : doctest::IReporter {
    explicit FreshStart(const doctest::ContextOptions&) {}
    void test_case_start(const doctest::TestCaseData&) override {
        seedRandom(1);
        Switches::vr = Switches::usualView;
        Switches::speed4 = 1;
        Switches::MultiLang.clear();
        sound::setVolumes(1, 1);
    }
    void test_case_reenter(const doctest::TestCaseData& test) override { test_case_start(test); }
    void report_query(const doctest::QueryData&) override {}
    void test_run_start() override {}
    void test_run_end(const doctest::TestRunStats&) override {}
    void test_case_end(const doctest::CurrentTestCaseStats&) override {}
    void test_case_exception(const doctest::TestCaseException&) override {}
    void subcase_start(const doctest::SubcaseSignature&) override {}
    void subcase_end() override {}
    void log_assert(const doctest::AssertData&) override {}
    void log_message(const doctest::MessageData&) override {}
    void test_case_skipped(const doctest::TestCaseData&) override {}
};
REGISTER_LISTENER("fresh start", 1, FreshStart);
