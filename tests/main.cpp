#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

#include <cstdlib>

static const int silent = setenv("ALSOFT_DRIVERS", "null", 0);  // whoever works next to the tests hears nothing
