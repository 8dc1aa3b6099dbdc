// All panels, one at a time, on a screen of any size.
#pragma once
#include <doctest/doctest.h>

#include "engine/engine.h"
#include "engine/scene/loader.h"
#include "engine/ui/parts.h"
#include "ui/status_board.h"

// Keeps the engine running for as long as it lives. The constructor needs the canvas scene to
// contain /Canvas, and references into that scene are of no use once the destructor has stopped
// the engine.
struct Screens {
    ObjectRef canvas;
    Screens(Settings::Mode mode, int width, int height, std::array<int, 4> notch = {}) {
        Engine::start({.mode = mode, .width = width, .height = height, .notch = notch});
        buildScene("canvas");
        canvas = find("/Canvas");
        REQUIRE(canvas);
    }
    ~Screens() {
        ui::setLanguage("");
        Engine::stop();
    }
    /// Calls `look` for every panel alone, and for each of its pages.
    template <class F>
    void each(F&& look) {
        // Everything goes off first; otherwise panels that the scene starts with would show beside
        // the one being looked at.
        for (Object& panel : canvas->children()) panel.setOn(false);
        for (Object& panel : canvas->children()) {
            panel.setOn(true);
            Ref<Grid> grid = panel.get<Grid>();
            // A panel without a grid gets one call, with page 1. A grid of three pages gets calls
            // with 1, 2 and 3, and is left on page 3.
            for (int page = 1; page <= (grid ? grid->pages : 1); page++) {
                // No frame runs between this and `look`, so `look` has to run frames itself if it
                // needs the page drawn.
                if (grid) grid->page = page;
                look(panel, page);
            }
            panel.setOn(false);
        }
    }
};

/// Examples for lines that the game fills in while it runs.
inline const std::pair<const char*, const char*> samples[] = {
    {"Game/StatusText2", "HP100.0 Hungry12.5 $124.5 Eval50.0"},
    {"Game/Timer", "Boost 24:10"},
    {"Game/ActionText (1)", "(A)Sit down\n(X)Pick up chair"},
    {"Game/ActionText (2)", "(B)Get off the bicycle"},
    {"Game/Message", "Hinata Mori \"I'm coming\""},
    {"Game/ONOFF/ActionStatic", "(A) use, talk\n(B) sit, crouch\n(X) attack, throw\n(Y) cancel\n(L) about a person"},
    {"FPS", "60 fps"},
    {"Talk/Text2",
     "Hinata Mori's information\n\n#13 Class 2 Club:Cooking\nInteligence:40 Power:20 H.P:100/100\nEmotion:35\n"
     "eval for you:64 Distance:1.2\n"},
    {"Talk/Text3", "You are good friends"},
    {"Kuji/Text", "Draw of Friday: guess four digits"}};

// Needs the canvas scene. Sample paths that aren't found are skipped, but the status board must
// exist, because it is used without a check.
inline void fillIn() {
    for (auto& [path, text] : samples)
        if (ObjectRef found = findAny(std::string("/Canvas/") + path)) found->get<Text>()->setText(text);
    findAny("/Canvas/Game/Status")
        ->get<StatusBoard>()
        ->show({"Día 21", "Mié", "Revisión física", "12:24", {"Alumnos 62", " Prof. 10", " Pol. 4", " Zom. 12"}});
    // Rows are added, not replaced: each call puts eleven more into both lists.
    for (auto& [path, pattern] : {std::pair("Mission", "goal"), std::pair("SmartPhone", "Node2")})
        for (int i = 1; i <= 11; i++) {
            ObjectRef row = create(pattern, findAny(std::string("/Canvas/") + path + "/ScrollView/Content"));
            // The std::string makes this compare characters; two plain `const char*` would compare
            // addresses.
            row->getBelow<Text>()->setText(pattern == std::string("goal")
                                               ? "#" + std::to_string(i) +
                                                     ". Kiss another before your sweetheart's eyes"
                                               : "Hinata Mori Class2 #13 Cooking [Lover]");
        }
}
