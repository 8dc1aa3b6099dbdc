// Which number each button of the panels sends.
#include "core/main_manager.h"
#include "engine/files/data.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
/// Buttons `from` to `to` of a panel send their number and `plus`. Gaps are fine.
struct Buttons {
    const char* path;
    int from, to, panel;
    int plus = 0;
};
constexpr Buttons numbered[] = {
    {"TopMenu/Button{}", 1, 30, 1},     {"SetupMenu/Button{}", 1, 70, 2},      {"Game/ONOFF/Button{}", 1, 1, 0},
    {"Game/ONOFF/Button{}", 3, 10, 0},  {"Game/Button{}", 11, 12, 0},          {"Game/Button{}", 2, 2, 0},
    {"Kakunin/Button{}", 1, 10, 3},     {"Mission/Button{}", 1, 1, 4},         {"SmartPhone/Button{}", 1, 10, 5},
    {"Move/Button{}", 1, 80, 12},       {"Kuji/Button ({})", 1, 8, 13},        {"Kuji/Button{}", 2, 3, 13, 7},
    {"Talk/Button{}", 1, 20, 14},       {"HairColor/Button{}", 1, 15, 15},     {"HairColor/Color{}", 1, 24, 15, 15},
    {"ClothColor/Button{}", 1, 15, 16}, {"ClothColor/Color{}", 1, 24, 16, 15},
};
constexpr int wardrobe = 8, chat = 10, ghosts = 11;
}  // namespace

void Main::bindButtons() {
    auto bind = [&](const std::string& path, int panel, int number) {
        ObjectRef found = canvas ? canvas->findPath(path, true) : nullptr;
        if (Ref<Button> button = found ? found->get<Button>() : nullptr)
            button->onClick([this, panel, number] { onButtonClick(panel, number); });
    };
    for (const Buttons& row : numbered)
        for (int n = row.from; n <= row.to; n++) {
            std::string path = row.path;
            path.replace(path.find("{}"), 2, std::to_string(n));
            bind(path, row.panel, n + row.plus);
        }
    for (auto& [name, number] : Data::load("tables/wardrobe_items.json").fields())
        bind("TopMenu/ScrollView/Content/" + name + "/Button", wardrobe, int(number.asNumber()));
    if (iOS) return;
    const char* const three[] = {"Button", "Button (1)", "Button (2)"};
    for (int i = 0; i < 3; i++) {
        bind(std::string("Chat/") + three[i], chat, i + 1);
        bind(std::string("Ghost/") + three[i], ghosts, i + 1);
    }
}
