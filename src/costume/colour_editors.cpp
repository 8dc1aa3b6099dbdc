// The editors for the player's own colours: those of the hair and its shade, of the eyes, and of the outfits that come
// in any colour. The title menu has one panel for the hair and one for the rest.
#include "character/character.h"
#include "core/main_manager.h"
#include "costume/tubes.h"
#include "engine/base/random.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/texts.h"

namespace {
// A press moves a level by a twentieth of its range, about 13 of 255, as 0.05 * 255 is 12.75.
constexpr float step = 0.05f;
// These numbers lie above those of the level buttons, even after the hair editor subtracts 8 for
// the shade, so `press` ignores a swatch.
constexpr int firstSwatch = 16, lastSwatch = 39;

/// Red, green and blue of one colour, in the settings or in the editor. Red is -1 when no colour was chosen.
struct Shades {
    // References to levels kept elsewhere. A copy of a Shades therefore changes the same colour,
    // and since references can't be rebound, `set` copies the levels instead of an assignment.
    float &red, &green, &blue;
    bool chosen() const { return red >= 0; }
    uint32_t rgb() const {
        // Clamping keeps a level from spilling into the neighbouring byte, and turns the -1 of a
        // forgotten colour into 0. A level of 0.5 gives 127.5, which is rounded to 128.
        auto byte = [](float level) { return uint32_t(std::lround(std::clamp(level, 0.f, 1.f) * 255)); };
        return byte(red) << 16 | byte(green) << 8 | byte(blue);
    }
    void set(const Shades& other, float bright = 1) {
        red = other.red * bright, green = other.green * bright, blue = other.blue * bright;
    }
    void set(uint32_t rgb) {
        red = float(rgb >> 16 & 255) / 255, green = float(rgb >> 8 & 255) / 255, blue = float(rgb & 255) / 255;
    }
    void forget() { red = green = blue = -1; }
    /// Changes one of them by a step. Buttons 1 to 6 come in pairs, less and more, for red, green and blue.
    void press(int button) {
        float* levels[] = {&red, &green, &blue};
        if (button < 1 || button > 6) return;
        // Buttons 3 and 4 both give index 1, green, because the division drops the remainder. The
        // odd one of a pair lowers the level.
        float& level = *levels[(button - 1) / 2];
        level = std::clamp(level + (button % 2 ? -step : step), 0.f, 1.f);
    }
};
Shades editing(Main& main) { return {main.colorRed, main.colorGreen, main.colorBlue}; }
Shades editingShade(Main& main) { return {main.ScolorRed, main.ScolorGreen, main.ScolorBlue}; }
Shades savedHair(EnvData& env) { return {env.hairR, env.hairG, env.hairB}; }
Shades savedShade(EnvData& env) { return {env.ShairR, env.ShairG, env.ShairB}; }
Shades savedEyes(EnvData& env) { return {env.eyeR, env.eyeG, env.eyeB}; }

/// The parts of an outfit that can be coloured, in the order in which the editor shows them.
struct Part {
    uint8_t colour;
    const char *japanese, *second;
    // Refers to the settings themselves, so `set` and `forget` on the result change what is saved
    // later.
    Shades (*saved)(EnvData&);
};
// `colorEditMode2` is an index into this table. Where it's used it is clamped to 2, so a new row
// needs those clamps raised, while button 9 takes the count from the table.
constexpr Part parts[] = {
    {colour::bottom, "スカートの色", "Skirt Color", [](EnvData& e) { return Shades{e.clothR, e.clothG, e.clothB}; }},
    {colour::top, "服の色", "Cloth Color", [](EnvData& e) { return Shades{e.clothR2, e.clothG2, e.clothB2}; }},
    {colour::topAccent, "リボンの色", "Ribbon Color",
     [](EnvData& e) { return Shades{e.clothR3, e.clothG3, e.clothB3}; }}};

/// The slot of the player's model whose material comes from one of these tables, or -1.
int slotOf(const Character& who, std::initializer_list<const char*> tables) {
    // The lowest matching slot wins. Slots without a material are passed over, so a caller can use
    // the material of the slot it gets without testing it. Without a renderer the loop never
    // starts.
    for (int slot = 0; who.skinRender && slot < who.skinRender->slots(); slot++)
        for (const char* table : tables)
            if (MaterialRef worn = who.skinRender->material(slot); worn && worn->name.starts_with(table)) return slot;
    return -1;
}
int faceSlot(const Character& who) { return slotOf(who, {"faces", "boys' faces"}); }
int clothSlot(const Character& who) { return slotOf(who, {"girls 57", "girls 58", "girls 59"}); }

// The hair may consist of up to three renderers, and any of them may be null. All their slots get
// both colours, so that the parts match.
void paintHair(const Character& who, uint32_t main, uint32_t shade) {
    for (const Ref<Renderer>& hair : {who.myHair, who.myHair2, who.myHair3})
        for (int slot = 0; hair && slot < hair->slots(); slot++) {
            hair->own(slot).palette[colour::hair] = main;
            hair->own(slot).palette[colour::shade] = shade;
        }
}

// The label is the same in both languages, so it's passed to `words` twice. A text that the panel
// doesn't have is skipped.
void write(std::string_view panel, const char* text, const char* name, float level) {
    ObjectRef found = Main::canvas->findPath(std::string(panel) + "/" + text, true);
    if (found) found->get<Text>()->setText(words(name, name) + formatNumber(level, 2));
}

/// Copies the colour of the swatch with this button number.
void takeSwatch(std::string_view panel, int button, Shades to) {
    // Callers may pass on any button, as others than swatches end here. Button 16 reads the
    // picture Color1 and button 39 reads Color24. Although `to` is passed by value, it writes to
    // the caller's colour.
    if (button < firstSwatch || button > lastSwatch) return;
    std::string path = std::string(panel) + "/Color" + std::to_string(button - firstSwatch + 1);
    if (ObjectRef swatch = Main::canvas->findPath(path, true)) to.set(swatch->get<Picture>()->rgb);
}

/// Closes the editor and returns to the title menu, with the player dressed as the settings say.
void close(Main& main, std::string_view panel) {
    main.start(main.ChangeElements(0));
    Main::SetActive(Main::canvas, panel, false);
    Main::SetActive(Main::canvas, "TopMenu", true);
}

void writeHair(const Main& main) {
    write("HairColor", "Text", "Red:  ", main.colorRed);
    write("HairColor", "Text2", "Green:", main.colorGreen);
    write("HairColor", "Text3", "Blue: ", main.colorBlue);
    write("HairColor", "Text5", "Red:  ", main.ScolorRed);
    write("HairColor", "Text6", "Green:", main.ScolorGreen);
    write("HairColor", "Text7", "Blue: ", main.ScolorBlue);
}

void writeCloth(const Main& main) {
    const Part& part = parts[std::clamp(main.colorEditMode2, 0, 2)];
    if (ObjectRef label = Main::canvas->findPath("ClothColor/Button9/Text", true)) {
        Ref<Button> button = label->getAbove<Button>();
        button->chosen = main.colorEditMode;  // in this mode the eyes are the only part
        button->object().get<Widget>()->icon = main.colorEditMode ? "eye" : "shirt";
        label->get<Text>()->setText(main.colorEditMode ? words("瞳の色", "Eye Color")
                                                       : words(part.japanese, part.second));
    }
    write("ClothColor", "Text", "Red:  ", main.colorRed);
    write("ClothColor", "Text2", "Green:", main.colorGreen);
    write("ClothColor", "Text3", "Blue: ", main.colorBlue);
}
}  // namespace

bool comesInAnyColour(const Character& who) {
    return !who.sex && !who.pieces && takesOutfits(who.model) && who.cosNo >= 51 && who.cosNo <= 53;
}

void Main::hairColorEditSetup() {
    Ref<Character> player = person(playerNo);
    // Hair and shade are saved and forgotten together, so testing the hair is enough.
    if (!player || !savedHair(env1).chosen()) return;
    editing(*this).set(savedHair(env1));
    editingShade(*this).set(savedShade(env1));
    paintHair(*player, editing(*this).rgb(), editingShade(*this).rgb());
}

// Starts from the colours the player is wearing, which needn't have been saved, and puts them into
// the fields that the buttons change.
void Main::hairColorEditShow() {
    Ref<Character> player = person(playerNo);
    if (!player || !player->myHair) return;
    MaterialRef hair = player->myHair->material();
    editing(*this).set(hair->palette[colour::hair]);
    // An entry of 0 counts as no shade, and so does a pure black one. The shade is then nine
    // tenths of the hair: a level of 0.8 gives 0.72.
    if (uint32_t shade = hair->palette[colour::shade])
        editingShade(*this).set(shade);
    else
        editingShade(*this).set(editing(*this), 0.9f);
    writeHair(*this);
}

// Buttons 1 to 6 change the hair and 9 to 14 its shade. Until button 7 copies them to the
// settings, changes exist only in the editor's fields and on the hair, so button 8 can drop them
// just by closing. Button 15 forgets the saved colours.
void Main::hairColorEditWindowButtonClick(int button) {
    Ref<Character> player = person(playerNo);
    if (!player) return;
    Shades colour = editing(*this), shade = editingShade(*this);
    switch (button) {
        case 7:
            savedHair(env1).set(colour);
            savedShade(env1).set(shade);
            envSave();
            return close(*this, "HairColor");
        case 8:
            return close(*this, "HairColor");
        case 15:
            savedHair(env1).forget();
            savedShade(env1).forget();
            return close(*this, "HairColor");
        default:
            break;
    }
    if (button >= firstSwatch && button <= lastSwatch) {
        takeSwatch("HairColor", button, colour);
        // `colour` refers to the editor's fields and holds the swatch's levels by now. Before
        // `takeSwatch`, this would derive the shade from the former colour.
        shade.set(colour, 0.9f);
    }
    colour.press(button);
    // Both calls ignore numbers outside 1 to 6, so at most one of them acts. Button 9 becomes 1
    // here, less red, while button 3 becomes -5 and does nothing.
    shade.press(button - 8);
    paintHair(*player, colour.rgb(), shade.rgb());
    writeHair(*this);
}

// Lays the saved colours over what the player wears. A part without one keeps the colour of its
// material. The eyes are handled apart from the outfit, as they can be coloured whatever is worn.
void Main::clothColorEditSetup() {
    Ref<Character> player = person(playerNo);
    if (!player) return;
    if (int slot = clothSlot(*player); slot >= 0 && comesInAnyColour(*player))
        for (const Part& part : parts)
            if (Shades saved = part.saved(env1); saved.chosen())
                player->skinRender->own(slot).palette[part.colour] = saved.rgb();
    if (int slot = faceSlot(*player); slot >= 0 && savedEyes(env1).chosen())
        player->skinRender->own(slot).palette[colour::eyes] = savedEyes(env1).rgb();
}

void Main::clothColorEditShow() {
    Ref<Character> player = person(playerNo);
    if (!player) return;
    int slot = colorEditMode ? faceSlot(*player) : clothSlot(*player);
    // With nothing to colour, the editor's levels and texts stay as they were.
    if (slot < 0) return;
    uint8_t which = colorEditMode ? uint8_t(colour::eyes) : parts[std::clamp(colorEditMode2, 0, 2)].colour;
    editing(*this).set(player->skinRender->material(slot)->palette[which]);
    writeCloth(*this);
}

// Unlike the hair editor, this one puts a change into the settings at once and repaints the player
// from them. Button 7 only has to write them out. Button 15 forgets the eyes or, for an outfit,
// all its parts and not just the one shown.
void Main::clothColorEditWindowButtonClick(int button) {
    if (button == 7 || button == 15) {
        if (button == 7)
            envSave();
        else if (colorEditMode)
            savedEyes(env1).forget();
        else
            for (const Part& part : parts) part.saved(env1).forget();
        return close(*this, "ClothColor");
    }
    if (button == 9) {
        // Goes from 0 to 1 to 2 and back to 0. The levels must then be read again, or the next
        // press would give the new part the colour of the former one.
        if (colorEditMode == 0) colorEditMode2 = (colorEditMode2 + 1) % int(std::size(parts));
        return clothColorEditShow();
    }
    Shades colour = editing(*this);
    takeSwatch("ClothColor", button, colour);
    colour.press(button);
    (colorEditMode ? savedEyes(env1) : parts[std::clamp(colorEditMode2, 0, 2)].saved(env1)).set(colour);
    // Paints from the settings, so it has to come after the colour is stored there.
    clothColorEditSetup();
    writeCloth(*this);
}
