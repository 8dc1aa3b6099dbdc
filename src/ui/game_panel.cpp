// The buttons over the running game.
#include "engine/base/random.h"
#include "ui/buttons.h"
#include "ui/texts.h"

namespace {
void showHelp(Main& main, Character& player) {
    main.allWindowFalse();
    const std::vector<std::string>& tips = Main::iOS       ? Main::Spanish   ? main.HelpSpa_iOS
                                                             : Main::English ? main.helpE_iOS
                                                                             : main.help_iOS
                                           : Main::Spanish ? main.HelpSpa
                                           : Main::English ? main.helpE
                                                           : main.help;
    if (!tips.empty()) player.showMessage(Main::TL(anyOf(tips)));
}

/// The camera goes near or far for some seconds, and round the player.
void zoom(Main& main, float from, float to) {
    main.cameraEffectTimer = randomFloat(4, 6);
    main.cameraEffect = randomFloat(from, to);
    main.cameraEffectRotateSpeed = randomFloat(-15, 15);
}

constexpr int nearer = 11, farther = 12;
constexpr PanelButton buttons[] = {{1, [](Main& main, Character&) { main.setupMenuOpenClose(); }},
                                   {2,
                                    [](Main& main, Character&) {
                                        main.allWindowFalse();
                                        ask(main, KakuninMode::ReturnToTitle,
                                            words("本当にTopMenuに戻りますか？", "你确定吗?\n返回顶部菜单?"));
                                        main.pause = true;
                                    }},
                                   {4,
                                    [](Main& main, Character&) {
                                        if (toggleWindow(main, "Mission")) main.setMissionLang();
                                    }},
                                   {6, showHelp},
                                   {7, togglePhone},
                                   {8, [](Main& main, Character&) { main.openChat(); }},
                                   {9, [](Main& main, Character&) { main.openGhosts(); }},
                                   {10, [](Main& main, Character&) { toggleMoveMenu(main); }},
                                   {nearer, [](Main& main, Character&) { zoom(main, 1, 1.5f); }},
                                   {farther, [](Main& main, Character&) { zoom(main, 10, 15); }},
                                   {13, lowerCamera}};
}  // namespace

PanelButtons gameButtons() { return buttons; }

void showZoom(bool on) {
    for (int button : {nearer, farther}) Main::SetActive(panelNamed("Game"), "Button" + std::to_string(button), on);
}

PanelButtons missionButtons() {
    static constexpr PanelButton close[] = {{1, [](Main& main, Character&) { closeWindows(main); }}};
    return close;
}
