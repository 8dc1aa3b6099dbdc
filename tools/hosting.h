// The server between the games of friends: five chat rooms, everybody's last place, gifts and a lottery. It trusts no
// game: values are shortened, and can't contain separators.
#pragma once
#include <array>
#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class Host {
public:
    /// Keeps everything in this file. Without a file it is lost when the program ends.
    explicit Host(std::string file = "");
    /// Answers a request such as "/share.cgi?act=chat&no=0" from the address `from` at the time `now`, in seconds.
    /// False for unknown requests.
    bool answer(std::string_view query, std::string_view from, int64_t now, std::string& reply);

private:
    struct Place {
        int room;
        std::string record;
        int64_t at;
        std::string from;
    };
    struct Gift {
        std::string from, to, what;
        int64_t at;
        std::string by;  ///< the sender's address
    };
    struct Line {
        std::string text, by;
    };
    bool share(std::string_view act, int room, std::string_view value, std::string_view from, int64_t now,
               std::string& reply);
    void stand(const std::string& id, Place place);
    void forget(int64_t now);
    void newNumber();
    void read();
    void write() const;

    std::string file_;
    std::array<std::vector<Line>, 5> rooms_;  ///< the latest first
    std::map<std::string, Place> places_;     ///< by player
    std::vector<Gift> gifts_;                 ///< the latest first
    int number_ = 0, tickets_ = 0, lottery_ = 1;
};

/// Answers requests on a port until told to stop.
class HostServer {
public:
    using Answer = std::function<bool(std::string_view query, std::string_view from, int64_t now, std::string& reply)>;
    /// Port 0 uses any free port.
    HostServer(Answer answer, int port, bool onlyHere = false);
    ~HostServer();
    HostServer(const HostServer&) = delete;
    HostServer& operator=(const HostServer&) = delete;
    int port() const { return port_; }  ///< 0 if the port isn't available
    void serve(const std::atomic<bool>& stop);

private:
    struct Guest;
    void read(Guest& guest);
    void welcome();

    Answer answer_;
    int socket_ = -1, port_ = 0;
    std::vector<Guest> guests_;
};
