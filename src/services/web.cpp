/*
 * Asks the server at `Online::webHost` a question and hands back its reply as text. `ask` keeps a
 * `Question` among its own locals and polls it once a frame, so a routine that is destroyed early
 * cancels its request too.
 */
#include "services/web.h"

#include "engine/base/log.h"
#include "engine/net/http.h"
#include "services/online.h"

std::string Online::webHost = web::serverAddress(WEB_HOST);

std::string web::serverAddress(std::string_view named) {
    while (named.ends_with('/')) named.remove_suffix(1);
    if (named.empty()) return {};
    return std::string(named.find("://") == std::string_view::npos ? "https://" : "").append(named);
}

web::Question::Question(const std::string& query) {
    constexpr float patience = 5;
    constexpr size_t longest = 16 << 10;
    request_ = WebRequest::get(Online::webHost + query, patience, longest);
}

web::Question::~Question() {
    // A `Question` that has been moved from holds no request any more, so it has nothing to
    // cancel.
    if (request_) request_->cancel();
}

bool web::Question::done() const { return request_->done(); }

std::optional<std::string> web::Question::answer() const {
    if (!done() || !request_->error().empty()) return std::nullopt;
    return request_->reply();
}

Routine<std::optional<std::string>> web::ask(std::string query) {
    const Question question(query);
    while (!question.done()) co_await nextFrame();
    std::optional<std::string> answer = question.answer();
    if (!answer) logNote("the server of the other players doesn't answer");
    co_return answer;
}
