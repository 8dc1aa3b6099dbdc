/*
 * Checks web requests against a small HTTP server that runs on a thread of its own in the same
 * process. A test builds its addresses from the server's root, starts its requests, waits until
 * they are done and compares reply and error. The worker handles one connection at a time and
 * closes it after the answer, apart from silent ones, which stay open so that only a timeout, a
 * cancel or a stop can end the request.
 */
#include <arpa/inet.h>
#include <doctest/doctest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/net/http.h"

namespace {
/// Answers each path in its own way until it is destroyed.
class Server {
public:
    // No port is given, so bind takes a free one and getsockname reads it back for root. The
    // socket listens before the thread starts, so a client can connect as soon as the constructor
    // returns.
    Server() {
        setenv("no_proxy", "127.0.0.1", 1);
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        REQUIRE(bind(socket_, reinterpret_cast<sockaddr*>(&address), size) == 0);
        REQUIRE(listen(socket_, 16) == 0);
        getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        root = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread_ = std::thread(&Server::work, this);
    }
    // The shutdown makes the blocked accept fail, which ends the worker. Only after the join may
    // silent_ be read here, since the worker appends to it without a lock.
    ~Server() {
        shutdown(socket_, SHUT_RDWR);
        thread_.join();
        for (int silent : silent_) close(silent);
        close(socket_);
    }
    std::string root;

private:
    void work() {
        for (int client; (client = accept(socket_, nullptr, nullptr)) >= 0;) {
            std::string request;
            char part[1000];
            // A request may arrive in several pieces, so reading goes on up to the blank line that
            // ends the headers.
            while (request.find("\r\n\r\n") == std::string::npos) {
                ssize_t got = recv(client, part, sizeof part, 0);
                if (got <= 0) break;
                request.append(part, size_t(got));
            }
            // The space after the path makes the match exact: "/hello" alone would not match
            // "/hello?name=...".
            auto asks = [&](const char* path) { return request.starts_with(std::string("GET ") + path + " "); };
            if (asks("/silent")) {
                silent_.push_back(client);
                continue;
            }
            std::string head = "404 Not Found", text = "nothing here";
            // The path holds the UTF-8 bytes E6 98 A5, a space as %20 and an ampersand as %26. An
            // address escaped in another way gets the 404.
            if (asks("/hello?name=%E6%98%A5%20%26")) head = "200 OK", text = "hello";
            if (asks("/long")) head = "200 OK", text = std::string(5000, 'x');
            if (asks("/moved")) head = "302 Found\r\nLocation: /hello?name=%E6%98%A5%20%26";
            if (asks("/trap")) head = "302 Found\r\nLocation: file:///etc/hostname";
            std::string answer = "HTTP/1.1 " + head + "\r\nConnection: close\r\n\r\n" + text;
            // MSG_NOSIGNAL turns a client that has hung up into an error result; a SIGPIPE would
            // end the whole test process.
            send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
            close(client);
        }
    }
    int socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::vector<int> silent_;
    std::thread thread_;
};

void await(const WebRequest& request) {
    for (int i = 0; i < 20'000 && !request.done(); i++) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    REQUIRE(request.done());
}
}  // namespace

TEST_CASE("a web request ends with a reply or an error") {
    Server server;
    struct {
        std::string address, reply, error;
    } const cases[]{{server.root + "/hello?name=" + WebRequest::escape("春 &"), "hello", ""},
                    {server.root + "/moved", "hello", ""},
                    {server.root + "/missing", "", "404"},
                    {server.root + "/long", "", "too long"},
                    {server.root + "/silent", "", "timed out"},
                    {server.root + "/trap", "", "rotocol"},
                    {"file:///etc/hostname", "", "rotocol"},
                    {"no address", "", "URL"}};
    std::vector<std::shared_ptr<WebRequest>> requests;
    for (auto& c : cases) {
        // Only the silent case has to run out of time, so it alone gets a short wait. All requests
        // start before the first is awaited, so their waiting times overlap.
        const float patience = c.error == "timed out" ? 0.5f : 20;
        requests.push_back(WebRequest::get(c.address, patience, 1000));
    }
    for (size_t i = 0; i < std::size(cases); i++) {
        CAPTURE(cases[i].address);
        await(*requests[i]);
        CHECK(requests[i]->reply() == cases[i].reply);
        CHECK(requests[i]->error().empty() == cases[i].error.empty());
        // An expected error of "" is found in any string, so the check before this one is what
        // proves success.
        CHECK(requests[i]->error().find(cases[i].error) != std::string::npos);
    }
}

TEST_CASE("a request to a silent server ends at once when it is cancelled") {
    Server server;
    auto cancelled = WebRequest::get(server.root + "/silent", 1000),
         other = WebRequest::get(server.root + "/silent", 1000);
    CHECK(!cancelled->done());
    cancelled->cancel();
    CHECK(cancelled->done());
    CHECK(cancelled->error() == "cancelled");
    // Cancelling one request must leave the other to the same server running; stop then ends that
    // one too.
    CHECK(!other->done());
    WebRequest::stop();
    CHECK(other->done());
    CHECK(!other->error().empty());

    auto later = WebRequest::get(server.root + "/moved");  // as a second game in the same process would ask
    await(*later);
    CHECK(later->reply() == "hello");
    WebRequest::stop();
}
