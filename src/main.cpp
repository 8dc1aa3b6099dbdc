#include <cstdio>

#include "engine/engine.h"

int main() {
    Engine::start({.mode = Settings::Mode::window});
    Engine::stop();
    return 0;
}
