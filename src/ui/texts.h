// Texts stand where they are shown, as a pair: the Japanese form, and a second form, English or Chinese, for everybody
// else. Whatever isn't in the reader's language goes through that language's table (assets/texts).
//     showMessage(words("助けて！", "Help!"));
#pragma once
#include <string>
#include <string_view>

/// The form for the language in use.
std::string words(std::string_view japanese, std::string_view second);
/// For the few places that have a Spanish text of their own.
std::string words(std::string_view japanese, std::string_view second, std::string_view spanish);

/// As `words`, but without a copy, for what is asked for in every frame. Good until the language changes.
std::string_view wording(std::string_view japanese, std::string_view second);
std::string_view wording(std::string_view japanese, std::string_view second, std::string_view spanish);

/// With a large first letter, as a thing's name stands alone.
std::string capital(std::string name);

/// Puts values into the holes of a text, so that whole sentences are translated:
///     filled(words("{name}を拾う", "Pick up {name}"), {{"name", "Ball"}})
struct Hole {
    std::string_view name;
    std::string value;
};
std::string filled(std::string text, std::initializer_list<Hole> holes);
