/*
 * Steps through outfits, hair, eyes and glasses when a button is pressed. A step changes the
 * number in the player and, for most looks, its copy in env1, and then refreshLooks starts the
 * coroutine that rebuilds the body. Outfits take a longer way: nextOutfit finds one that may be
 * worn here, and chooseOutfit keeps the day's outfit apart from what is worn for bath or bed.
 */
#include "ui/looks_buttons.h"

#include "costume/occasions.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/buttons.h"
#include "ui/windows.h"

void refreshLooks(Main& main) {
    main.start(main.ChangeElements(0));
    if (Main::isTopMenu) main.setButton();
}

int lastOutfit(const Main& main, const Character& player) {
    // Indexed by the girl's model. The value is the last valid number, hence the sizes minus one.
    const int ofGirls[] = {
        main.cosNoMax, main.cosNoMax1, int(main.naokoMaterials.size()) - 1, int(main.sakuraMaterials.size()) - 1, 6, 5};
    return player.sex ? 12 : ofGirls[std::clamp(player.model, 0, 5)];
}

int nextOutfit(const Main& main, const Character& player, int by) {
    const int last = lastOutfit(main, player);
    int to = wearsForBathOrBed(player) && player.wornNo >= 0 ? player.wornNo : player.cosNo;
    do {
        to += by;
        // Going up from 12 leads to 30, and going down from 30 leads back to 12.
        if (!player.sex && to > 12 && to < 30) to = by > 0 ? 30 : 12;  // the outfits in between are earned in the game
        if (to > last || to < 0) to = to > last && by > 0 ? 0 : last;
    } while (outfitHere(player, to) != to);
    return to;
}

namespace {
int before = 0;  // the day's outfit before the first press
int seen = 0;    // the day's outfit after the last press
double pressedAt = -10;
}  // namespace

void chooseOutfit(Main& main, Character& player, int by) {
    constexpr double glance = 2.5;  // seconds after which an outfit counts as chosen
    // A pause, or a cosNo changed elsewhere, starts a new series of presses. Within a series the
    // first outfit is remembered.
    if (timeNow() - pressedAt > glance || player.cosNo != seen) before = player.cosNo;
    pressedAt = timeNow();
    player.wornNo = nextOutfit(main, player, by);
    seen = main.env1.cosNo = player.cosNo = wearsForBathOrBed(player) ? before : player.wornNo;
}

void stepOutfit(Main& main, Character& player, int by) {
    chooseOutfit(main, player, by);
    refreshLooks(main);
}

void stepHairStyle(Main& main, Character& player, int by) {
    static const std::vector<int> girls = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 32, 33};
    static const std::vector<int> boys = {0, 1, 2, 3, 4, 5, 6, 7, 8};
    const std::vector<int>& styles = player.sex ? boys : girls;
    // If the hairstyle comes from the wardrobe, continues with the nearest one of this list.
    size_t at = size_t(std::lower_bound(styles.begin(), styles.end(), player.hairNo) - styles.begin());
    // For a girl with style 20, the next is 32 and the previous is 16. Adding the size before the
    // modulo keeps a step back from the first entry above zero.
    bool listed = at < styles.size() && styles[at] == player.hairNo;
    size_t to = by < 0 ? at + styles.size() - 1 : at + (listed ? 1 : 0);
    player.hairNo = styles[to % styles.size()];
    refreshLooks(main);
    main.envSave();
}

// Choosing a colour from the list replaces a mixed colour.
void stepHairColor(Main& main, Character& player) {
    EnvData& env = main.env1;
    env.hairR = env.hairG = env.hairB = env.ShairR = env.ShairG = env.ShairB = -1;
    main.env1.hairColor = player.hairColor = next(player.hairColor, player.sex ? 4 : 12);
    refreshLooks(main);
    main.envSave();
}

void stepEyeColor(Main& main, Character& player) {
    // As with hair, -1 drops a mixed colour in favour of the list.
    main.env1.eyeR = main.env1.eyeG = main.env1.eyeB = -1;
    main.env1.eyeColor = player.eyeColor = next(player.eyeColor, player.sex ? 9 : 12);
    refreshLooks(main);
    main.envSave();
}

void stepGlasses(Main& main, Character& player) {
    main.env1.megane = player.megane = next(player.megane, 6);
    refreshLooks(main);
    main.envSave();
}

bool choosesLooks() {
    constexpr int looks = 2;
    const Ref<Grid> pages = isOpen("SetupMenu") ? panelNamed("SetupMenu")->get<Grid>() : nullptr;
    return pages && pages->page == looks;
}
