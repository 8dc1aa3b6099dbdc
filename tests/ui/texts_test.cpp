/*
 * Restarts the engine for each language and checks which wording `words` picks, from the loaded
 * table or from its own arguments.
 */
#include "ui/texts.h"

#include <doctest/doctest.h>

#include "core/main_manager.h"
#include "engine/engine.h"

TEST_CASE("texts appear in the player's language") {
    struct Row {
        const char* language;
        bool english, spanish;
        const char *fixed, *own;
    };
    // Chinese also counts as english here, so a text that lacks a Chinese wording falls back to
    // "Yes".
    for (const Row& row : {Row{"ja", false, false, "画面左", "はい"}, Row{"en", true, false, "Turn\nscreen", "Yes"},
                           Row{"es", true, true, "Pantalla izq.", "Sí"}, Row{"zh", true, false, "画面向左", "Yes"}}) {
        CAPTURE(row.language);
        Engine::start({.language = row.language});
        Main::English = row.english;
        Main::Spanish = row.spanish;
        Main::loadMultiLang();
        CHECK(words("画面左", "Screen left") == row.fixed);
        CHECK(words("はい", "Yes", "Sí") == row.own);
        // A key that isn't in the table gives the first argument in Japanese and the second in the
        // other languages.
        CHECK(words("", "no such key") == (row.english ? "no such key" : ""));
        Engine::stop();
    }
}
