// The list of clothes and accessories at the title. A locked one is unlocked after a short wait.
#include "core/main_manager.h"
#include "ui/dialog.h"
#include "ui/looks_buttons.h"
#include "ui/texts.h"

void putOn(Main& main, int item) {
    main.setLockItems(item);
    if (main.cc) {
        main.env1.hairNo = main.cc->hairNo;
        main.env1.cosNo = main.cc->cosNo;
        main.env1.soxNo = main.cc->soxNo;
    }
    main.setButton();
}

void Main::wardrobeButtonClick(int item) {
    size_t at = size_t(item - 2);
    if (item < 2 || at >= env1.lockItem.size()) return;
    if (env1.lockItem[at] == 1) {
        putOn(*this, item);
    } else if (env1.lockItem[at] == 0) {
        KakuninVAR = item;
        ask(*this, ::KakuninMode::WatchAdForItem,
            words("少し待つとアイテムがもらえます\n待ちますか？",
                  "After a short wait this is yours.\nDo you want it?"));
    }
}
