// The dialog that asks for a yes or no.
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "services/videos.h"
#include "ui/buttons.h"

void ask(Main& main, KakuninMode mode, const std::string& question) {
    main.KakuninMode = int(mode);
    Main::SetActive(Main::canvas, "Kakunin", true);
    ObjectRef dialog = panelNamed("Kakunin");
    if (!dialog) return;
    if (ObjectRef text = dialog->childNamed("Text")) text->get<Text>()->setText(question);
    const bool tells = mode == KakuninMode::none;
    dialog->get<Widget>()->back = tells ? "Button3" : "Button2";
    Main::SetActive(dialog, "Note", tells);
    Main::SetActive(dialog, "Button3", tells);
    Main::SetActive(dialog, "Button1", !tells);
    Main::SetActive(dialog, "Button2", !tells && mode != KakuninMode::StartAfterAd);  // which has one way on
}

void answerDialog(Main& main, bool yes) {
    KakuninMode mode = KakuninMode(std::exchange(main.KakuninMode, 0));
    if (yes && mode == KakuninMode::ReturnToTitle) {
        main.envSave();
        return loadScene(sceneName());
    }
    Main::SetActive(Main::canvas, "Kakunin", false);
    if (yes && mode == KakuninMode::WatchAdForItem) {
        if (main.ads) main.ads->ShowRewardedAd(main.KakuninVAR);
        return;  // the video holds the game, and lets it go
    }
    if (yes && mode == KakuninMode::StartAfterAd) {
        if (main.ads) main.ads->ShowAd();
        main.afterLookingAd();
    }
    main.pause = false;
}
