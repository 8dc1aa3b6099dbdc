// A server for friends who play together: quorvane-host [port (8080)] [file (host.json)]
#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstring>

#include "hosting.h"

namespace {
std::atomic<bool> stop = false;
}  // namespace

int main(int count, char** words) {
    uint16_t wanted = 8080;
    if (count > 1) {
        const char* end = words[1] + std::strlen(words[1]);
        // The whole word must be a number that fits into 16 bits: "80x" stops before the end and
        // "70000" is out of range, so both print the usage and return 2.
        if (auto [read, error] = std::from_chars(words[1], end, wanted); error != std::errc() || read != end)
            return std::fputs("quorvane-host [port (8080)] [file (host.json)]\n", stderr), 2;
    }
    Host host(count > 2 ? words[2] : "host.json");
    // Calls into `host` for each request, so `host` must be declared first and thereby outlive it.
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
