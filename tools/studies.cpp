// Runs the studies whose pictures and figures are to be read, and which check nothing: see tools/look.
#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

#include <cstdlib>

static const int silent = setenv("ALSOFT_DRIVERS", "null", 0);  // they make no sound
