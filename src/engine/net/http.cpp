/*
 * Fetches pages on one background thread that runs several curl transfers side by side. get()
 * queues a request's State and wakes the thread, which starts a transfer, gathers the answer and
 * finishes the State with a reply or an error. The game's handle and the thread share that State,
 * and the atomic `done` hands its strings over to the game. cancel() only raises a flag, which the
 * thread acts on in its next round. After stop(), the next get() starts a new thread.
 */
#include "engine/net/http.h"

#include <curl/curl.h>

#include <atomic>
#include <csignal>
#include <mutex>
#include <thread>
#include <vector>

/// The network thread writes it until `done` is true. From then on, the game reads it.
struct WebRequest::State {
    std::string address;
    long milliseconds;
    size_t largest;
    std::atomic<bool> done = false, cancelled = false;
    std::string reply, error;
    CURL* transfer = nullptr;
    char reason[CURL_ERROR_SIZE] = "";

    // Sets `done` last, because whoever sees it true may read both strings without a lock. A fault
    // drops whatever part of the reply has come in.
    void finish(std::string fault) {
        error = std::move(fault);
        if (!error.empty()) reply.clear();
        done = true;
    }
};

namespace {
using Request = std::shared_ptr<WebRequest::State>;

// Taking less than `size` makes curl stop with CURLE_WRITE_ERROR, which end() reports as too long.
// With a limit of 100 and 90 bytes stored, 10 more still fit, but 11 end the transfer.
size_t receive(char* data, size_t, size_t size, void* to) {
    auto& state = *static_cast<WebRequest::State*>(to);
    if (state.reply.size() + size > state.largest) return 0;
    state.reply.append(data, size);
    return size;
}

class Line {
public:
    void add(Request request) {
        std::lock_guard guard(lock_);
        if (!thread_.joinable()) {
            static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
            multi_ = ready == CURLE_OK ? curl_multi_init() : nullptr;
            if (!multi_) return request->finish("the network can't be used");
            // Still true after a stop(), and then the new thread would leave its loop at once.
            quits_ = false;
            thread_ = std::thread(&Line::work, this);
        }
        fresh_.push_back(std::move(request));
        curl_multi_wakeup(multi_);
    }
    void wake() {
        std::lock_guard guard(lock_);
        if (thread_.joinable()) curl_multi_wakeup(multi_);
    }
    void stop() {
        if (!thread_.joinable()) return;
        quits_ = true;
        wake();
        // Waits without holding lock_, which work() takes on its way out. The multi handle goes
        // last, since the thread uses it until it ends.
        thread_.join();
        curl_multi_cleanup(multi_);
    }

private:
    void work() {
        sigset_t pipe;  // a server that hangs up must not end the game
        sigemptyset(&pipe);
        sigaddset(&pipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &pipe, nullptr);

        while (!quits_) {
            std::vector<Request> fresh;
            {
                std::lock_guard guard(lock_);
                fresh.swap(fresh_);
            }
            for (Request& request : fresh) begin(std::move(request));
            int running = 0, left = 0;
            curl_multi_perform(multi_, &running);
            while (CURLMsg* message = curl_multi_info_read(multi_, &left))
                if (message->msg == CURLMSG_DONE) end(message->easy_handle, message->data.result);
            // Requests that end() closed in this round have a null `transfer`. They only leave the
            // list, and a late cancel can't close them twice.
            std::erase_if(running_, [&](Request& request) {
                if (request->transfer && request->cancelled) close(*request, "cancelled");
                return !request->transfer;
            });
            // Sleeps until a socket, one of curl's timers or a wakeup needs attention. A wakeup
            // sent just before this call isn't lost: it ends the sleep at once.
            curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
        }
        for (Request& request : running_)
            if (request->transfer) close(*request, "the game ends");
        running_.clear();
        std::lock_guard guard(lock_);
        for (Request& request : fresh_) request->finish("the game ends");
        fresh_.clear();
    }

    void begin(Request request) {
        if (request->cancelled) return request->finish("cancelled");
        CURL* transfer = curl_easy_init();
        if (!transfer) return request->finish("out of memory");
        // A page that came by https may not lead on to http, where anybody on the way could change it.
        const char* schemes = request->address.starts_with("https:") ? "https" : "http,https";
        curl_easy_setopt(transfer, CURLOPT_URL, request->address.c_str());
        curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(transfer, CURLOPT_REDIR_PROTOCOLS_STR, schemes);
        curl_easy_setopt(transfer, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(transfer, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(transfer, CURLOPT_TIMEOUT_MS, request->milliseconds);
        curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(transfer, CURLOPT_QUICK_EXIT, 1L);  // doesn't wait for a slow search of the host's name
        curl_easy_setopt(transfer, CURLOPT_USERAGENT, "Quorvane");
        // From here on, curl holds plain pointers into the State. The shared pointer in running_
        // keeps it alive until close() has removed the transfer, even if the game drops its
        // handle.
        curl_easy_setopt(transfer, CURLOPT_ERRORBUFFER, request->reason);
        curl_easy_setopt(transfer, CURLOPT_PRIVATE, request.get());
        curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, receive);
        curl_easy_setopt(transfer, CURLOPT_WRITEDATA, request.get());
        request->transfer = transfer;
        curl_multi_add_handle(multi_, transfer);
        running_.push_back(std::move(request));
    }

    // For curl, a 404 is a success, so the status is checked as well: the page is dropped and the
    // error reads "the server answers 404".
    void end(CURL* transfer, CURLcode result) {
        WebRequest::State* request = nullptr;
        long status = 0;
        curl_easy_getinfo(transfer, CURLINFO_PRIVATE, &request);
        curl_easy_getinfo(transfer, CURLINFO_RESPONSE_CODE, &status);
        std::string fault;
        if (result == CURLE_WRITE_ERROR)
            fault = "the answer is too long";
        else if (result != CURLE_OK)
            fault = request->reason[0] ? request->reason : curl_easy_strerror(result);
        else if (status < 200 || status > 299)
            fault = "the server answers " + std::to_string(status);
        close(*request, std::move(fault));
    }

    void close(WebRequest::State& request, std::string fault) {
        curl_multi_remove_handle(multi_, request.transfer);
        curl_easy_cleanup(request.transfer);
        request.transfer = nullptr;
        request.finish(std::move(fault));
    }

    std::mutex lock_;
    std::thread thread_;
    CURLM* multi_ = nullptr;
    std::atomic<bool> quits_ = false;
    // Callers fill fresh_ under lock_; running_ is used by the network thread alone and needs no
    // lock.
    std::vector<Request> fresh_, running_;
};

Line& line() {
    // Never deleted, because destroying a std::thread that hasn't been joined ends the program
    // with std::terminate.
    static auto* one = new Line;
    return *one;
}
}  // namespace

std::shared_ptr<WebRequest> WebRequest::get(const std::string& address, float timeout, size_t largest) {
    auto state = std::make_shared<State>();
    state->address = address;
    // To curl, 0 means no limit at all, so a timeout of 0 becomes 1 ms. 2.5 seconds become 2500.
    state->milliseconds = std::max(1L, long(timeout * 1000));
    state->largest = largest;
    line().add(state);
    return std::make_shared<WebRequest>(state);
}

bool WebRequest::done() const { return state_->done || state_->cancelled; }

const std::string& WebRequest::reply() const {
    static const std::string none;
    return state_->done && !state_->cancelled ? state_->reply : none;
}

const std::string& WebRequest::error() const {
    static const std::string none, cancelled = "cancelled";
    // A cancel wins even if the thread finishes the request at the same moment, so that reply()
    // and error() agree.
    return state_->cancelled ? cancelled : state_->done ? state_->error : none;
}

void WebRequest::cancel() {
    if (state_->done) return;
    state_->cancelled = true;
    line().wake();
}

std::string WebRequest::escape(const std::string& text) {
    std::string escaped;
    for (char c : text) {
        constexpr char digits[] = "0123456789ABCDEF";
        auto byte = uint8_t(c);
        // Bytes from 128 up are escaped whatever the locale counts as a letter. A space, 32,
        // becomes %20: 32 / 16 is 2, and 32 % 16 is 0.
        if (byte < 128 && (std::isalnum(byte) || std::string_view("-._~").find(c) != std::string::npos))
            escaped += c;
        else
            escaped.append({'%', digits[byte / 16], digits[byte % 16]});
    }
    return escaped;
}

void WebRequest::stop() { line().stop(); }
