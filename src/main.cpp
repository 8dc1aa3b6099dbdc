#include <cstdio>

#include "engine/engine.h"

int main() {
    Engine::start({});
    Engine::stop();
    return 0;
}
