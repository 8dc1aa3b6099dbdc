// Rooms in which players of different games talk.
#include "core/main_manager.h"
#include "engine/ui/widget.h"
#include "services/web.h"
#include "ui/dialog.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
Routine<> say(Main& main, std::string query, std::string text) {
    if (co_await web::ask(std::move(query))) {
        if (main.ChatTextField && main.ChatTextField->text == text) main.ChatTextField->text.clear();
        main.start(main.ChatUpdateNow());
    } else if (main.preChatText == text) {
        // Nobody has read it: it still stands there, and can be sent again.
        main.preChatText.clear();
        const std::string reason = words("ほかの人に届きません", "Can't reach the others");
        if (main.ChatText && !main.ChatText->text().starts_with(reason))
            main.ChatText->setText(reason + "\n" + main.ChatText->text());
    }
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
