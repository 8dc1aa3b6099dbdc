// A place for friends to meet: quorvane-host [port (8080)] [file (host.json)]
#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "hosting.h"

namespace {
std::atomic<bool> stop = false;
}  // namespace

int main(int count, char** words) {
    const int wanted = count > 1 ? std::atoi(words[1]) : 8080;
    Host host(count > 2 ? words[2] : "host.json");
    HostServer server(std::bind_front(&Host::answer, &host), wanted);
    if (!server.port()) {
        std::fprintf(stderr, "Port %d can't be had.\n", wanted);
        return 1;
    }
    for (int ending : {SIGINT, SIGTERM}) std::signal(ending, [](int) { stop = true; });
    std::printf("Games reach it with --server http://ADDRESS:%d\n", server.port());
    std::fflush(stdout);
    server.serve(stop);
}
