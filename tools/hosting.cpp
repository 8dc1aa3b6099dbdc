/*
 * Keeps the shared state of several games in memory and in a JSON file, and serves it over plain
 * HTTP. HostServer runs a single loop around poll(): it collects a request, passes its path to the
 * answer function, sends the reply and closes the connection. Host::answer() first drops what has
 * expired, then handles the lottery itself or leaves rooms, places and gifts to share(). Once a
 * request has changed something, write() saves the whole state, which read() loads in the
 * constructor. Nothing here is locked, so all calls to a Host must come from one thread.
 */
#include "hosting.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <nlohmann/json.hpp>
#include <random>

#include "services/web_text.h"

namespace {
// The reply is limited in bytes and the lines per room, while places and gifts are counted over
// all rooms together.
constexpr size_t longestReply = 15'000, mostLines = 100, mostPlaces = 1000, mostGifts = 1000;
constexpr int64_t hour = 3600, day = 24 * hour;
constexpr long family = 10;  ///< number of games that may share an address

/// The value of a field in "/share.cgi?act=add&no=1&val=...", still escaped.
std::string_view field(std::string_view query, std::string_view name) {
    // The "=" must follow directly, so "no" doesn't match "note=1". A missing field and an empty
    // one both give an empty view. The result points into the query and is valid only as long as
    // that is.
    for (std::string_view part : web::split(query, "&"))
        if (part.starts_with(name) && part.substr(name.size()).starts_with('=')) return part.substr(name.size() + 1);
    return {};
}

// Accepts only text that is a number from end to end. "12x", an empty text and a number too large
// for an int all give `wrong`, while "-5" is read as -5.
int number(std::string_view text, int wrong) {
    int value = wrong;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? value : wrong;
}

/// The permanent part of a player's id: "x7F" of "Anna:x7F". The name before it may change.
std::string_view letters(std::string_view id) { return id.substr(id.rfind(':') + 1); }

/// Joins as many lines as a game reads, the latest first.
std::string together(const std::vector<std::string>& lines) {
    std::string reply;
    for (const std::string& line : lines) {
        // Stops at the first line that doesn't fit instead of trying shorter ones after it, so a
        // game gets the latest lines without a gap.
        if (reply.size() + line.size() >= longestReply) break;
        reply += (reply.empty() ? "" : "\n") + line;
    }
    return reply;
}

/// Adds a row at the front. If one address has too many, it pushes out its own oldest row.
template <class Row>
void add(std::vector<Row>& rows, Row row, size_t most) {
    const auto isNeighbour = [&](const Row& other) { return other.by == row.by; };
    // The latest row is at the front, so the search from the back finds the oldest one of this
    // address. next() and base() turn the reverse iterator into a forward one to the same row.
    // Since one row leaves before the new one enters, a list at its limit doesn't grow.
    if (std::count_if(rows.begin(), rows.end(), isNeighbour) >= family)
        rows.erase(std::next(std::find_if(rows.rbegin(), rows.rend(), isNeighbour)).base());
    else if (rows.size() >= most)
        rows.pop_back();
    rows.insert(rows.begin(), std::move(row));
}
}  // namespace

Host::Host(std::string file) : file_(std::move(file)) {
    // Comes before read(), which replaces the number if the file has one. Without a file this one
    // stays.
    newNumber();
    read();
}

void Host::newNumber() {
    static std::random_device chance;
    // Both ends are included, the same range that answer() accepts as a guess.
    number_ = std::uniform_int_distribution(0, 9999)(chance);
}

bool Host::answer(std::string_view query, std::string_view from, int64_t now, std::string& reply) {
    reply.clear();
    forget(now);
    const size_t mark = query.find('?');
    if (mark == std::string_view::npos) return false;
    const std::string_view page = query.substr(0, mark), given = query.substr(mark + 1);
    const std::string_view act = field(given, "act"), value = field(given, "val");
    if (page == "/share.cgi") {
        const int room = number(field(given, "no"), 0);
        // A missing or malformed number means room 0. The range is checked before share() is
        // called, because share() uses the room as an index without checking it.
        return room >= 0 && size_t(room) < rooms_.size() && share(act, room, value, from, now, reply);
    }
    if (page != "/kuji.cgi") return false;
    if (act == "kuji3") {
        reply = std::to_string(tickets_) + "/" + std::to_string(lottery_);
        return true;
    }
    // A missing or malformed guess becomes -1 and is refused by the range check below, so it
    // doesn't count as a ticket.
    const int guess = number(value, -1);
    if (act != "kuji" || guess < 0 || guess > 9999) return false;
    // Tells where the number lies as seen from the guess: with 5000 to be found, 3000 gives
    // "upper" and 7000 gives "lower". It must be worked out before newNumber() replaces the
    // number.
    reply = guess == number_ ? "good" : guess < number_ ? "upper" : "lower";
    tickets_++;
    if (guess == number_) {
        newNumber();
        tickets_ = 0;
        lottery_++;
    }
    write();
    return true;
}

bool Host::share(std::string_view act, int room, std::string_view value, std::string_view from, int64_t now,
                 std::string& reply) {
    constexpr size_t longestName = 32, longestWords = 60;  // games accept no more, either
    constexpr std::string_view separators = "<>,";
    std::vector<std::string> values;
    // Split first and unescaped afterwards, so an escaped separator ends up inside one value and
    // can't change how many there are. The branches below rely on that count.
    for (std::string_view part : web::split(value, "<>")) values.push_back(web::unescape(part));

    if (act == "chat") {
        std::vector<std::string> lines;
        for (const Line& line : rooms_[size_t(room)]) lines.push_back(line.text);
        reply = together(lines);
    } else if (act == "user") {
        // Games show only a few: the players who were here last.
        std::vector<std::pair<int64_t, std::string>> here;
        // The negative time makes the ascending sort put the latest first. Players with equal
        // times are ordered by their text.
        for (const auto& [id, place] : places_)
            if (place.room == room) here.emplace_back(-place.at, id + ">" + place.record);
        std::sort(here.begin(), here.end());
        std::vector<std::string> lines;
        for (auto& [at, line] : here) lines.push_back(std::move(line));
        reply = together(lines);
    } else if (act == "cmd") {
        // The first gifts come first, but the latest are never left out.
        for (const Gift& gift : gifts_) {
            // Goes from the latest gift to the oldest and puts each in front of the others. The
            // gifts C, B, A become the lines A, B, C, and if only two fit, A is left out.
            const std::string line = gift.from + "<>" + gift.to + "<>" + gift.what;
            if (reply.size() + line.size() >= longestReply) break;
            reply.insert(0, line + (reply.empty() ? "" : "\n"));
        }
    } else if (act == "add" && values.size() == 2) {
        // The second value is the sender's letters, a colon, and the text.
        const std::string name = web::plain(values[0], longestName, separators),
                          words = web::plain(values[1].substr(std::min(values[1].find(':') + 1, values[1].size())),
                                             longestWords);
        // "x7F:hello" leaves "hello". Without a colon, npos + 1 wraps to 0 and the whole value is
        // the text. An empty text is refused before it can push out another line.
        if (words.empty()) return false;
        add(rooms_[size_t(room)], {(name.empty() ? "noname" : name) + ": " + words, std::string(from)}, mostLines);
        write();
    } else if (act == "pos" && values.size() == 2) {
        const std::string id = web::plain(values[0], longestName, separators);
        if (id.empty()) return false;
        stand(id, {room, web::plain(values[1], 100, "<>"), now, std::string(from)});
        write();
    } else if (act == "set" && values.size() == 3) {
        add(gifts_,
            {web::plain(values[0], longestName, separators), web::plain(values[1], longestName, separators),
             web::plain(values[2], longestName, "<>"), now, std::string(from)},
            mostGifts);
        write();
    } else if (act == "unset" && values.size() == 1) {
        // Compares only the permanent part of the id, so gifts to "Anna:x7F" are also removed when
        // the player now asks as "Bea:x7F".
        std::erase_if(gifts_, [&](const Gift& gift) { return letters(gift.to) == letters(values[0]); });
        write();
    } else {
        return false;
    }
    return true;
}

/// Stores a player's place. Each player has one, whatever name they use, and a full list drops the oldest place of the
/// same address first.
void Host::stand(const std::string& id, Place place) {
    // Comes before the count below, so players who only move don't count their own old place and
    // push out a neighbour. It also removes the entry under an earlier name.
    std::erase_if(places_, [&](const auto& one) { return letters(one.first) == letters(id); });
    // The map is ordered by id, not by time, so finding the oldest place takes a pass over all of
    // them.
    auto leaveOldest = [&](auto&& counts) {
        auto oldest = places_.end();
        for (auto one = places_.begin(); one != places_.end(); ++one)
            if (counts(one->second) && (oldest == places_.end() || one->second.at < oldest->second.at)) oldest = one;
        if (oldest != places_.end()) places_.erase(oldest);
    };
    const auto isNeighbour = [&](const Place& other) { return other.from == place.from; };
    const long neighbours =
        std::count_if(places_.begin(), places_.end(), [&](const auto& one) { return isNeighbour(one.second); });
    if (neighbours >= family)
        leaveOldest(isNeighbour);
    else if (places_.size() >= mostPlaces)
        leaveOldest([](const Place&) { return true; });
    // Must stay last, since isNeighbour refers to place.from until here.
    places_[id] = std::move(place);
}

// Runs at the start of each request, so replies hold nothing expired. An entry exactly at its
// limit still stays. Chat lines have no time and leave only when add() pushes them out.
void Host::forget(int64_t now) {
    std::erase_if(places_, [&](const auto& one) { return now - one.second.at > hour; });
    std::erase_if(gifts_, [&](const Gift& gift) { return now - gift.at > day; });
}

void Host::read() {
    std::ifstream in(file_);
    // A missing file is the normal first start and not an error: the rooms stay empty and the
    // lottery begins at 1.
    if (file_.empty() || !in) return;
    try {
        const nlohmann::json all = nlohmann::json::parse(in);
        // A line is either a pair of text and address or just a string, which gets an empty
        // address.
        for (size_t room = 0; room < rooms_.size(); room++)
            for (const auto& line : all.at("rooms").at(room))
                rooms_[room].push_back(line.is_string() ? Line{line, ""} : Line{line.at(0), line.at(1)});
        for (const auto& one : all.at("places"))
            places_[one.at(0).get<std::string>()] = {std::clamp(one.at(1).get<int>(), 0, 4), one.at(2), one.at(3),
                                                     one.size() > 4 ? one.at(4).get<std::string>() : ""};
        for (const auto& one : all.at("gifts"))
            gifts_.push_back(
                {one.at(0), one.at(1), one.at(2), one.at(3), one.size() > 4 ? one.at(4).get<std::string>() : ""});
        std::reverse(gifts_.begin(), gifts_.end());  // the file has the oldest first
        number_ = all.at("number");
        tickets_ = all.at("tickets");
        lottery_ = all.at("lottery");
    } catch (const std::exception& fault) {
        // Moved out of the way because the next write() would otherwise replace it, and its
        // contents would be lost.
        const std::string aside = file_ + ".unreadable";
        std::rename(file_.c_str(), aside.c_str());
        std::fprintf(stderr, "%s can't be read and is now called %s: %s\n", file_.c_str(), aside.c_str(), fault.what());
    }
}

void Host::write() const {
    if (file_.empty()) return;
    nlohmann::json places = nlohmann::json::array(), gifts = places, rooms = places;
    for (const auto& [id, place] : places_) places.push_back({id, place.room, place.record, place.at, place.from});
    for (auto gift = gifts_.rbegin(); gift != gifts_.rend(); ++gift)
        gifts.push_back({gift->from, gift->to, gift->what, gift->at, gift->by});
    for (const std::vector<Line>& room : rooms_) {
        nlohmann::json& lines = rooms.emplace_back(nlohmann::json::array());
        for (const Line& line : room) lines.push_back({line.text, line.by});
    }
    const nlohmann::json all = {{"rooms", rooms},    {"places", places},    {"gifts", gifts},
                                {"number", number_}, {"tickets", tickets_}, {"lottery", lottery_}};
    // The new state goes to a second file, which then takes the old one's name in one step. If the
    // program dies while writing, the old file is still whole.
    const std::string fresh = file_ + ".new";
    // The flush brings a write error, such as a full disk, to light while the stream can still
    // report it, so a broken file isn't renamed over the good one.
    bool good = bool(std::ofstream(fresh) << all.dump(1) << "\n" << std::flush);
    good = good && std::rename(fresh.c_str(), file_.c_str()) == 0;
    if (!good) std::fprintf(stderr, "%s can't be written\n", file_.c_str());
}

// --- the server

namespace {
using Clock = std::chrono::steady_clock;
constexpr size_t mostGuests = 200, longestRequest = 8192;
// Counts from the moment a connection is accepted, not from its last byte, so sending slowly
// doesn't extend it.
constexpr auto patience = std::chrono::seconds(5);
}  // namespace

/// A connection, with a single request.
struct HostServer::Guest {
    int socket;
    std::string address;
    Clock::time_point since;
    std::string asked, left;  ///< received so far; still to be sent
    // `answered` switches the connection from receiving to sending. `gone` only marks it, and
    // serve() removes it after its loop.
    bool answered = false, gone = false;
};

HostServer::HostServer(Answer answer, int port, bool onlyHere) : answer_(std::move(answer)) {
    socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const int yes = 1;
    // Lets a restarted server have its port again while connections of the previous run are still
    // winding down.
    setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(onlyHere ? INADDR_LOOPBACK : INADDR_ANY);
    socklen_t size = sizeof address;
    // On failure `port_` keeps its 0, which is how the caller learns of it. The destructor closes
    // the socket.
    if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) || listen(socket_, SOMAXCONN)) return;
    // Asks for the port actually in use, since the system picks one when 0 was wanted.
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
}

HostServer::~HostServer() {
    for (const Guest& guest : guests_) close(guest.socket);
    close(socket_);
}

void HostServer::read(Guest& guest) {
    char part[2048];
    const ssize_t got = recv(guest.socket, part, sizeof part, 0);
    // 0 means that the other side has closed the connection, and less than 0 is an error. Either
    // way no reply is sent.
    if (got <= 0) {
        guest.gone = true;
        return;
    }
    guest.asked.append(part, size_t(got));
    const bool whole = guest.asked.find("\r\n\r\n") != std::string::npos;
    // A request may arrive in pieces, so this returns until the blank line that ends the headers
    // is there. One that reaches 8192 bytes without it goes on and gets a 400.
    if (!whole && guest.asked.size() < longestRequest) return;
    const auto words = web::split(std::string_view(guest.asked).substr(0, guest.asked.find("\r\n")), " ");
    std::string reply;
    const int64_t now =
        std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
    // The order of the tests matters: only a complete GET with three words in its first line
    // reaches the answer function, which fills `reply` before the header below takes its size.
    const bool good = whole && words.size() == 3 && words[0] == "GET" && answer_(words[1], guest.address, now, reply);
    guest.left = std::string("HTTP/1.1 ") + (good ? "200 OK" : "400 Bad Request") +
                 "\r\nContent-Type: text/plain; charset=utf-8\r\nCache-Control: no-store\r\nConnection: close\r\n"
                 "Content-Length: " +
                 std::to_string(reply.size()) + "\r\n\r\n" + reply;
    guest.answered = true;
}

void HostServer::serve(const std::atomic<bool>& stop) {
    while (!stop) {
        // Built anew for each round, with the listening socket at 0 and guest i at i + 1. Guests
        // may therefore be removed or added only after the loop below.
        std::vector<pollfd> watched{{socket_, POLLIN, 0}};
        for (const Guest& guest : guests_)
            watched.push_back({guest.socket, short(guest.answered ? POLLOUT : POLLIN), 0});
        constexpr int lookUp = 100;  // milliseconds between checks of `stop`
        // Returns after 100 ms even without traffic, so `stop` is noticed soon on an idle server.
        poll(watched.data(), watched.size(), lookUp);
        for (size_t i = 0; i < guests_.size(); i++) {
            Guest& guest = guests_[i];
            if (watched[i + 1].revents && !guest.answered) read(guest);
            if (guest.answered && !guest.left.empty()) {
                // Tried right after reading, without another poll(). What the socket doesn't take
                // stays in `left` for the next round, and EAGAIN just means to wait. MSG_NOSIGNAL
                // turns a closed connection into an error instead of a signal that would end the
                // program.
                const ssize_t sent = send(guest.socket, guest.left.data(), guest.left.size(), MSG_NOSIGNAL);
                if (sent > 0) guest.left.erase(0, size_t(sent));
                if (sent < 0 && errno != EAGAIN) guest.gone = true;
            }
            if ((guest.answered && guest.left.empty()) || Clock::now() - guest.since > patience) guest.gone = true;
            if (guest.gone) close(guest.socket);
        }
        std::erase_if(guests_, [](const Guest& guest) { return guest.gone; });
        if (watched[0].revents & POLLIN) welcome();
    }
}

/// Accepts waiting connections. When the server is full, the oldest connection is closed: requests are answered at
/// once, so it is probably idle.
void HostServer::welcome() {
    // The limit lets the present guests have their turn during a rush. As it is half of the
    // places, a connection accepted in this call can't be pushed out by a later one in the same
    // call.
    for (size_t i = 0; i < mostGuests / 2; i++) {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        const int came = accept4(socket_, reinterpret_cast<sockaddr*>(&address), &size, SOCK_CLOEXEC | SOCK_NONBLOCK);
        if (came < 0) return;
        // New guests are added at the back, so the front one has been here longest.
        if (guests_.size() >= mostGuests) {
            close(guests_.front().socket);
            guests_.erase(guests_.begin());
        }
        char name[INET_ADDRSTRLEN] = "";
        inet_ntop(AF_INET, &address.sin_addr, name, sizeof name);
        guests_.push_back({came, name, Clock::now(), {}, {}});
    }
}
