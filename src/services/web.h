// Questions to the server that games share, and giving up on it.
#pragma once
#include <memory>
#include <optional>

#include "engine/routine/routine.h"
#include "services/web_text.h"

class WebRequest;

namespace web {
/// One question. Whoever drops it no longer wants the answer.
class Question {
public:
    explicit Question(const std::string& query);
    Question(Question&&) = default;
    ~Question();
    bool done() const;
    /// None when the server can't be reached, refuses, says too much, or takes more than five seconds.
    std::optional<std::string> answer() const;

private:
    std::shared_ptr<WebRequest> request_;
};

/// Asks and waits: auto reply = co_await web::ask("/share.cgi?act=cmd");
Routine<std::optional<std::string>> ask(std::string query);

/// An address as it is named in settings: without a scheme it is reached safely.
std::string serverAddress(std::string_view named);
}  // namespace web
