// The shrine's lottery: a guess of four digits.
#include <cstdio>

#include "engine/base/device.h"
#include "engine/ui/widget.h"
#include "ui/buttons.h"

void Main::kujiButtonClick(int button) {
    int* digits[] = {&kujiNumber1, &kujiNumber2, &kujiNumber3, &kujiNumber4};
    if (button >= 1 && button <= 8) *digits[(button - 1) % 4] += button <= 4 ? 1 : -1;
    kujiNumber = 0;
    for (int* digit : digits) kujiNumber = kujiNumber * 10 + (*digit = std::clamp(*digit, 0, 9));

    if (button <= 8) {
        char text[8];
        std::snprintf(text, sizeof text, "%04d", kujiNumber);
        if (ObjectRef shown = panelNamed("Kuji")->childNamed("Text (1)")) shown->get<::Text>()->setText(text);
        return;
    }
    if (button == 9) {
        webBuyKuji(std::to_string(kujiNumber));
    } else if (button == 10) {
        for (int who : {playerNo, reimuNo})
            if (Ref<Character> one = person(who)) one->wait = one->isKuji = false;
        env1.kujiTimer2 = device::seconds() + 10;
        envSave();
    }
    SetActive(canvas, "Kuji", false);
}
