// Requests to the server that all players share.
#pragma once
#include <memory>
#include <optional>

#include "engine/routine/routine.h"
#include "services/web_text.h"

class WebRequest;

namespace web {
/// One request. Destroying it cancels it.
class Question {
public:
    explicit Question(const std::string& query);
    Question(Question&&) = default;
    ~Question();
    bool done() const;
    /// The server's answer. Empty when it can't be reached, refuses, sends more than 16 KiB or takes more than 5 s.
    std::optional<std::string> answer() const;

private:
    std::shared_ptr<WebRequest> request_;
};

/// Sends a request and waits for the answer: auto reply = co_await web::ask("/share.cgi?act=cmd");
Routine<std::optional<std::string>> ask(std::string query);

/// The full address of a server named in the settings. Without a scheme it gets https.
std::string serverAddress(std::string_view named);
}  // namespace web
