// Chat rooms, in which players talk to each other online.
#include "core/main_manager.h"
#include "engine/ui/widget.h"
#include "services/web.h"
#include "ui/dialog.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
/// Puts a line that couldn't be sent back into the text field. If the player is writing the next line already, it's
/// shown in the chat window instead.
void giveBack(Main& main, const std::string& text) {
    std::string reason = words("ほかの人に届きません", "Can't reach the others");
    if (const Ref<InputField> field = main.ChatTextField; field && field->text.empty()) {
        field->text = text;
        if (field->focused()) field->focus();  // moves the caret behind the text
    } else {
        reason += ": " + text;
    }
    if (main.ChatText && !main.ChatText->text().starts_with(reason))
        main.ChatText->setText(reason + "\n" + main.ChatText->text());
}

/// Sends one chat line. Lines go out in the order in which they were written: `preChatText` is the one being sent.
Routine<> say(Main& main, std::string query, std::string text) {
    while (!main.preChatText.empty()) co_await nextFrame();
    main.preChatText = text;
    const auto reply = co_await web::ask(std::move(query));
    main.preChatText.clear();
    if (reply)
        main.start(main.ChatUpdateNow());
    else
        giveBack(main, text);
}

std::string asText(std::string_view reply) {
    constexpr size_t longestLine = 200;
    std::string text;
    for (std::string_view line : web::split(reply, "\n")) text += web::plain(line, longestLine) + "\n";
    return text;
}
}  // namespace

void Main::webChat(const std::string& name, const std::string& text) {
    start(say(*this,
              "/share.cgi?act=add&no=" + std::to_string(env1.chatRoomNo) + "&val=" + web::escape(web::plainName(name)) +
                  "<>" + web::escape(env1.uniqueStr + ":" + text),
              text));
}

Routine<> Main::ChatUpdateNow() {
    const int room = env1.chatRoomNo;
    const auto reply = co_await web::ask("/share.cgi?act=chat&no=" + std::to_string(room));
    if (reply && ChatText && room == env1.chatRoomNo && isOpen("Chat")) ChatText->setText(asText(*reply));
}

Routine<> Main::ChatUpdate() {
    while (true) {
        co_await seconds(3);
        co_await ChatUpdateNow();
    }
}
