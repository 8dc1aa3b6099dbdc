// Texts are written where they are used, as a pair: Japanese, and English for everybody else. If neither is the
// player's language, the text is translated by a table (assets/texts).
//     showMessage(words("助けて！", "Help!"));
#pragma once
#include <string>
#include <string_view>

/// The text in the current language.
std::string words(std::string_view japanese, std::string_view second);
/// For the few texts with their own Spanish form.
std::string words(std::string_view japanese, std::string_view second, std::string_view spanish);

/// Like `words`, but without a copy, for texts needed in every frame. Valid until the language changes.
std::string_view wording(std::string_view japanese, std::string_view second);
std::string_view wording(std::string_view japanese, std::string_view second, std::string_view spanish);

/// The same name with a capital letter, for names that stand alone.
std::string capital(std::string name);

/// Fills values into a text, so that whole sentences can be translated:
///     filled(words("{name}を拾う", "Pick up {name}"), {{"name", "Ball"}})
struct Hole {
    std::string_view name;
    std::string value;
};
std::string filled(std::string text, std::initializer_list<Hole> holes);
