// The title: new and saved games, and the player's looks.
#include <array>
#include <optional>

#include "costume/hair.h"
#include "engine/animation/animator.h"
#include "engine/base/device.h"
#include "engine/base/random.h"
#include "engine/render/screen.h"
#include "engine/ui/widget.h"
#include "services/videos.h"
#include "ui/buttons.h"
#include "ui/dialog.h"
#include "ui/looks_buttons.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
// Web pages of the game. There are none so far; to add one, also switch its button on in TopMenu.json.
constexpr const char* storePage = "";
constexpr const char* socialPage = "";
constexpr const char* videoPage = "";

// The first press stores the mode and either asks the player to wait or starts at once. While that
// question is open, a press on one of the start buttons only answers it with true, so the mode
// stored by the first press stays in force.
void startGameAfterAd(Main& main, int mode) {
    if (!Main::isTopMenu || !isOpen("TopMenu")) return;  // an editor is open, or a game is running
    if (isOpen("Kakunin")) return answerDialog(main, true);
    // Stored in main because neither the dialog nor afterLookingAd() is given the mode.
    main.loadGameMode = mode;
    // Has to come before ask(), because it also closes "Kakunin".
    main.allWindowFalse();
    if (!AdsScript::ready("video"))
        return ask(main, KakuninMode::StartAfterAd,
                   words("少し待つとゲームが始まります", "Just a moment.\nThe game is about to begin"));
    if (main.ads) main.ads->ShowAd();
    // Called even if main.ads is null, so starting a game doesn't depend on an ad object.
    main.afterLookingAd();
}

void showOutfit(Main& main, Character& player, int by) {
    stepOutfit(main, player, by);
    // The animator is read only after stepOutfit(), so the gesture goes to the one the player has
    // then.
    if (player.anim) player.anim->trigger(anyOf<std::string>({"Greet", "Greet2", "Greet4", "Joy"}));
}

// hatNo runs from 0 to hats.size(), one value more than there are hats. Adding count before the
// remainder keeps a step back from going negative: with 4 hats count is 5, and from 0 a step of -1
// gives (0 - 1 + 5) % 5 = 4.
void stepHat(Main& main, Character& player, int by) {
    int count = int(main.hats.size()) + 1;
    main.env1.hatNo = player.hatNo = (player.hatNo + by + count) % count;
    refreshLooks(main);
}

// One stop on the tour of the body button. Sex and model together identify a row, so no two rows
// may share both: the search would stop at the first of them and the tour would never get past the
// second. The uniform is worn on the first visit.
struct Body {
    int sex, model, uniform;
    const char* resource;  ///< none: depends on the outfit
};
// The order here is the order of the tour, and the last row leads back to the first.
constexpr Body bodies[] = {
    {0, build::usual, 1, "Velmora/f02_h_noRag"},   {0, build::usualInDress, 6, nullptr},
    {1, build::usual, 6, "Velmora/m01_h_noRag"},   {0, build::slim, 1, "Velmora/f05_h_noRag"},
    {0, build::slimInDress, 5, nullptr},           {0, build::cafeClerk, 0, "Velmora/Naoko_noRag"},
    {0, build::officer, 0, "Velmora/Sakura_noRag"}};

/// Remembers each body's outfit and hairstyle while the player looks through the bodies.
class DressedBodies final : public Component {
public:
    struct Choice {
        int outfit, hairstyle;
    };
    // One slot for each row of bodies, by index. A slot is empty until the player has stepped on
    // from that body.
    std::array<std::optional<Choice>, std::size(bodies)> choices;
};

// Saves the current looks under the old body, then takes those of the next one. For example, a
// player in the first body with outfit 3 steps on: slot 0 keeps 3, slot 1 is still empty, so the
// second body wears its uniform, 6. The seventh press returns to the first body and to outfit 3.
void stepBody(Main& main, Character& player) {
    auto now = std::find_if(std::begin(bodies), std::end(bodies),
                            [&](const Body& one) { return one.sex == player.sex && one.model == player.model; });
    // Both the last row and a body that isn't in the table lead to the first row.
    const Body& body = now == std::end(bodies) || now + 1 == std::end(bodies) ? bodies[0] : now[1];
    auto& choices = player.object().getOrAdd<DressedBodies>()->choices;
    // Must happen before the assignments below overwrite the outfit and hairstyle. A body outside
    // the table has no slot, so its looks aren't kept.
    if (now != std::end(bodies)) choices[size_t(now - bodies)] = {player.cosNo, player.hairNo};
    // On a first visit the hairstyle is carried over from the previous body, and only the outfit
    // changes.
    const auto choice = choices[size_t(&body - bodies)].value_or(DressedBodies::Choice{body.uniform, player.hairNo});
    main.env1.sex = player.sex = body.sex;
    main.env1.model = player.model = body.model;
    main.env1.cosNo = player.cosNo = choice.outfit;
    main.env1.hairNo = player.hairNo = choice.hairstyle;
    player.myLocker = Character::getLocker(player.no);  // boys' lockers are in another room
    refreshLooks(main);
    // Where the row has no resource, the name is built from the outfit, so cosNo must already hold
    // the new choice.
    player.changeBody(body.resource ? body.resource : Main::NewModelName(body.model, player.cosNo) + "noRag");
    main.setButton();
}

void stepHeight(Main& main, Character& player) {
    player.height += 0.05f;
    // The heights go from 0.7 to 1.15 in ten steps. The limit is slightly below 1.2 because
    // repeated additions of 0.05f may end a little under it, which would let an eleventh height
    // through.
    if (player.height >= 1.199f) player.height = 0.7f;
    main.env1.height = player.height;
    main.setSincho(player.no);
    main.setButton();
    main.envSave();
}

void stepSocks(Main& main, Character& player) {
    // Leaves both sock numbers as they are, so they are still there after a change back to a body
    // of sex 0.
    if (player.sex) return;
    main.env1.soxNo = player.soxNo = next(player.soxNo, 10);
    refreshLooks(main);
}

void stepStudents(Main& main, Character&) {
    // -1 stands at both ends on purpose. The search stops at the first one, so now[1] is always
    // inside the array: -1 leads to 5, and 40 leads to the closing -1.
    static constexpr int counts[] = {-1, 5, 10, 20, 30, 40, -1};
    auto now = std::find(std::begin(counts), std::end(counts), main.env1.studentMax);
    // A number that isn't in the list, such as 15, stays unchanged.
    if (now != std::end(counts)) main.env1.studentMax = now[1];
    main.setButton();
}

/// Switches from the title to one of the colour editors.
void openEditor(std::string_view panel) {
    // Hiding the title also blocks the start buttons, since startGameAfterAd() returns unless
    // "TopMenu" is open.
    Main::SetActive(Main::canvas, "TopMenu", false);
    Main::SetActive(Main::canvas, panel, true);
}

void editCloth(Main& main, int mode) {
    openEditor("ClothColor");
    // Must be set before clothColorEditShow(), which isn't told the mode. Button 29 uses 0, button
    // 30 uses 1.
    main.colorEditMode = mode;
    main.clothColorEditShow();
}

void turn(Character& player, float degrees) { player.object().setRotation(player.object().rotation() * yaw(degrees)); }

// Pairs button numbers with actions. Functions that already take the manager and the player stand
// here directly; those that also need a direction, a mode or an angle are wrapped in a lambda that
// supplies it.
constexpr PanelButton buttons[] = {{1, [](Main& main, Character&) { startGameAfterAd(main, 0); }},
                                   {2, [](Main& main, Character&) { startGameAfterAd(main, 2); }},
                                   {16, [](Main& main, Character&) { startGameAfterAd(main, 3); }},
                                   {4, [](Main& main, Character& player) { showOutfit(main, player, -1); }},
                                   {15, [](Main& main, Character& player) { showOutfit(main, player, 1); }},
                                   {5, stepHairColor},
                                   {6, [](Main& main, Character& player) { stepHairStyle(main, player, -1); }},
                                   {7, [](Main& main, Character& player) { stepHairStyle(main, player, 1); }},
                                   {8, stepEyeColor},
                                   {9, stepGlasses},
                                   {10, [](Main&, Character&) { device::openAddress(storePage); }},
                                   {11, [](Main&, Character&) { device::openAddress(socialPage); }},
                                   {17, [](Main&, Character&) { device::openAddress(videoPage); }},
                                   {13, [](Main&, Character& player) { turn(player, 25); }},
                                   {14, [](Main&, Character& player) { turn(player, -25); }},
                                   {18, stepBody},
                                   {19, [](Main& main, Character& player) { stepHat(main, player, -1); }},
                                   {26, [](Main& main, Character& player) { stepHat(main, player, 1); }},
                                   {20, stepStudents},
                                   {21,
                                    [](Main& main, Character&) {
                                        main.env1.landScape = !main.env1.landScape;
                                        // The screen gets the opposite of the setting: landScape
                                        // true means not turned.
                                        screen::setTurned(!main.env1.landScape);
                                        main.setButton();
                                    }},
                                   {22,
                                    [](Main& main, Character&) {
                                        main.noZombie = !main.noZombie;
                                        main.setButton();
                                        main.envSave();
                                    }},
                                   {23,
                                    [](Main& main, Character&) {
                                        openEditor("HairColor");
                                        main.hairColorEditShow();
                                    }},
                                   {24, stepHeight},
                                   {25,
                                    [](Main& main, Character& player) {
                                        player.nekoMimi = next(player.nekoMimi, 6);
                                        // Ears and a hat aren't worn together. Value 0 leaves the
                                        // hat alone, and the hat has to go before the looks are
                                        // refreshed.
                                        if (player.nekoMimi) takeHatOff(player);
                                        refreshLooks(main);
                                    }},
                                   {27, stepSocks},
                                   {28,
                                    [](Main& main, Character&) {
                                        main.env1.kickMode = !main.env1.kickMode;
                                        main.setButton();
                                        main.envSave();
                                    }},
                                   {29,
                                    [](Main& main, Character& player) {
                                        // If the outfit fails this test, the press has no effect
                                        // and the title stays open.
                                        if (comesInAnyColour(player)) editCloth(main, 0);
                                    }},
                                   {30, [](Main& main, Character& player) {
                                        if (!wearsParts(player.model)) editCloth(main, 1);
                                    }}};
}  // namespace

PanelButtons titleButtons() { return buttons; }
