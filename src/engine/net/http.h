// HTTP GET that never holds up a frame, because another thread does the waiting.
#pragma once
#include <memory>
#include <string>

class WebRequest {
public:
    /// Fails after `timeout` seconds, and for answers of more than `largest` bytes.
    static std::shared_ptr<WebRequest> get(const std::string& address, float timeout = 5, size_t largest = 1 << 20);
    bool done() const;
    const std::string& reply() const;  ///< once done; empty on failure
    const std::string& error() const;  ///< empty on success
    /// Gives up a request whose answer isn't wanted any more. It is done at once, with an error.
    void cancel();
    static std::string escape(const std::string& text);
    /// Ends the thread and whatever still runs, without waiting for any server. The next request starts it again.
    static void stop();

    struct State;
    explicit WebRequest(std::shared_ptr<State> state) : state_(std::move(state)) {}

private:
    std::shared_ptr<State> state_;
};
