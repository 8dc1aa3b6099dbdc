// The number that each button of the panels sends.
#include "engine/files/data.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/buttons.h"

namespace {
/// The buttons `from` to `to` of a panel send their number plus `plus`. Numbers may be missing.
struct Buttons {
    const char* path;
    // Both ends are included.
    int from, to;
    UiPanel panel;
    int plus = 0;
};
using enum UiPanel;
// Where a panel has two sets of buttons, plus keeps their numbers apart. The second set of Kuji
// sends 2 + 7 = 9 and 10, after 1 to 8 from the first; the colours send 16 to 39, after 1 to 15
// from the buttons.
constexpr Buttons numbered[] = {
    {"TopMenu/Button{}", 1, 30, TopMenu},
    {"SetupMenu/Button{}", 1, 70, SetupMenu},
    {"Game/ONOFF/Button{}", 1, 1, Game},
    {"Game/ONOFF/Button{}", 3, 10, Game},
    {"Game/Button{}", 11, 13, Game},
    {"Game/Button{}", 2, 2, Game},
    {"Kakunin/Button{}", 1, 10, Kakunin},
    {"Mission/Button{}", 1, 1, Mission},
    {"SmartPhone/Button{}", 1, 10, SmartPhone},
    {"Move/Button{}", 1, 80, Move},
    {"Kuji/Button ({})", 1, 8, Kuji},
    {"Kuji/Button{}", 2, 3, Kuji, 7},
    {"Talk/Button{}", 1, 20, Talk},
    {"HairColor/Button{}", 1, 15, HairColor},
    {"HairColor/Color{}", 1, 24, HairColor, 15},
    {"ClothColor/Button{}", 1, 15, ClothColor},
    {"ClothColor/Color{}", 1, 24, ClothColor, 15},
};
}  // namespace

void Main::bindButtons() {
    auto bind = [&](const std::string& path, UiPanel panel, int number) {
        ObjectRef found = canvas ? canvas->findPath(path, true) : nullptr;
        // A missing button is passed over. Panel and number are captured by value because a click
        // comes after bind has returned.
        if (Ref<Button> button = found ? found->get<Button>() : nullptr)
            button->onClick([this, panel, number] { onButtonClick(int(panel), number); });
    };
    for (const Buttons& row : numbered)
        for (int n = row.from; n <= row.to; n++) {
            std::string path = row.path;
            // Every path in the table needs its {}. Without it, find returns npos and replace
            // throws.
            path.replace(path.find("{}"), 2, std::to_string(n));
            bind(path, row.panel, n + row.plus);
        }
    for (auto& [name, number] : Data::load("tables/wardrobe_items.json").fields())
        bind("TopMenu/ScrollView/Content/" + name + "/Button", UiPanel::Wardrobe, int(number.asNumber()));
    if (iOS) return;
    const char* const three[] = {"Button", "Button (1)", "Button (2)"};
    // The first name carries no number, so the numbers sent are one higher than those in the
    // names: "Button (2)" sends 3.
    for (int i = 0; i < 3; i++) {
        bind(std::string("Chat/") + three[i], UiPanel::Chat, i + 1);
        bind(std::string("Ghost/") + three[i], UiPanel::Ghost, i + 1);
    }
}
