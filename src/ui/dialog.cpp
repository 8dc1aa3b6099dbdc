#include "ui/dialog.h"

#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/holding.h"
#include "services/videos.h"
#include "ui/texts.h"
#include "ui/windows.h"

void ask(Main& main, KakuninMode mode, const std::string& question) {
    main.KakuninMode = int(mode);
    Main::SetActive(Main::canvas, "Kakunin", true);
    ObjectRef dialog = panelNamed("Kakunin");
    if (!dialog) return;
    if (ObjectRef text = dialog->childNamed("Text")) text->get<Text>()->setText(question);
    const bool tells = mode == KakuninMode::none;
    const bool loses = isOneOf(mode, {KakuninMode::ReturnToTitle, KakuninMode::LeaveGame, KakuninMode::Discard,
                                      KakuninMode::DeleteContact, KakuninMode::Arrange, KakuninMode::Replace});
    dialog->get<Widget>()->back = tells ? "Button3" : "Button2";
    ui::setFocus(dialog->childNamed(tells ? "Button3" : loses ? "Button2" : "Button1"));
    Main::SetActive(dialog, "Note", tells);
    Main::SetActive(dialog, "Button3", tells);
    Main::SetActive(dialog, "Button1", !tells);
    // This question can only be confirmed.
    Main::SetActive(dialog, "Button2", !tells && mode != KakuninMode::StartAfterAd);
}

void askForTitle(Main& main) {
    main.allWindowFalse();
    ask(main, KakuninMode::ReturnToTitle,
        words("本当にTopMenuに戻りますか？", "Back to the title?\nWhat you have not saved is lost."));
    main.pause = true;
}

void askForLeaving(Main& main) {
    if (isOpen("TopMenu") && !isOpen("Kakunin"))
        ask(main, KakuninMode::LeaveGame, words("ゲームを終了しますか？", "Leave the game?"));
}

void askForDiscarding(Main& main, const std::string& piece) {
    ask(main, KakuninMode::Discard,
        filled(words("{thing}を捨てますか？\nもう戻ってきません。", "Discard this for good?\n{thing}"),
               {{"thing", piece}}));
    main.pause = true;
}

void askForArranging(Main& main) {
    main.allWindowFalse();
    ask(main, KakuninMode::Arrange,
        words("家具をすべて部屋から出して、\n家の横のテラスに並べますか？",
              "Take all furniture out of its place and\nline it up on the terrace beside your home?"));
    main.pause = true;
}

void askForReplacing(Main& main, int slot, int day) {
    main.allWindowFalse();
    main.KakuninVAR = slot;
    ask(main, KakuninMode::Replace,
        filled(words("別のゲームのデータがあります（{day}日目）。\n上書きしますか？",
                     "Another game is saved there (day {day}).\nReplace it with this one?"),
               {{"day", std::to_string(day + 1)}}));
    main.pause = true;
}

void askForDeleting(Main& main, int contact) {
    main.KakuninVAR = contact;
    ask(main, KakuninMode::DeleteContact,
        filled(words("{name}の連絡先を消しますか？", "Delete this contact?\n{name}"),
               {{"name", Character::getName(contact)}}));
}

void answerDialog(Main& main, bool yes) {
    KakuninMode mode = KakuninMode(std::exchange(main.KakuninMode, 0));
    if (yes && mode == KakuninMode::ReturnToTitle) {
        main.envSave();
        return loadScene(sceneName());
    }
    if (yes && mode == KakuninMode::LeaveGame) {
        main.envSave();
        return Engine::quit();
    }
    Main::SetActive(Main::canvas, "Kakunin", false);
    if (yes && mode == KakuninMode::WatchAdForItem) {
        if (main.ads) main.ads->ShowRewardedAd(main.KakuninVAR);
        return;  // the video pauses the game and continues it
    }
    if (const Ref<Character> player = person(Main::playerNo); yes && mode == KakuninMode::Discard && player) {
        const ObjectRef piece = player->holdItem;
        emptyHand(*player);
        main.deleteKagu(piece);
    }
    if (yes && mode == KakuninMode::Arrange) main.arrangeKagu();
    if (yes && mode == KakuninMode::Replace) main.playSave(main.KakuninVAR);
    if (mode == KakuninMode::DeleteContact) {  // the phone stays open
        if (yes) main.deleteContact(main.KakuninVAR);
        return;
    }
    if (yes && mode == KakuninMode::StartAfterAd) {
        if (main.ads) main.ads->ShowAd();
        main.afterLookingAd();
    }
    main.pause = false;
}

bool askBeforeLeaving() {
    Ref<Main> main = gameManager();
    if (!main || !main->loadComplete) return false;
    const bool asked = isOpen("Kakunin") && main->KakuninMode == int(KakuninMode::LeaveGame);
    main->allWindowFalse();  // closing the settings saves them
    if (asked || Main::isTopMenu) {
        main->envSave();
        return false;
    }
    ask(*main, KakuninMode::LeaveGame,
        words("ゲームを終了しますか？\n保存していないことは消えます。",
              "Leave the game?\nWhat you have not saved is lost."));
    main->pause = true;
    return true;
}
