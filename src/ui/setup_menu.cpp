// The settings. Every change is visible at once.
#include "character/claims.h"
#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/blood.h"
#include "combat/dying.h"
#include "combat/undead.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/sound/sound.h"
#include "engine/ui/widget.h"
#include "services/save_data.h"
#include "services/videos.h"
#include "social/company.h"
#include "ui/autopilot.h"
#include "ui/buttons.h"
#include "ui/dialog.h"
#include "ui/looks_buttons.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
/// Updates the buttons and saves the settings.
void keep(Main& main) {
    main.setButton();
    main.envSave();
}

void flip(Main& main, bool& setting) {
    setting = !setting;
    keep(main);
}

/// Switches shadows, outlines or moving hair. Switching one on raises the lowest quality, which shows none of them.
void flipFine(Main& main, bool& setting) {
    // Must come before the flip: showQuality clears shadow and outline while quality is 0, so a
    // flag switched on there wouldn't last. With quality 0 and the setting off, the result is
    // quality 1 and the setting on, both written by the one save in keep. Switching off leaves the
    // quality as it is.
    if (!setting && main.env1.quality == 0) main.env1.quality = 1;
    flip(main, setting);
}

/// 1 → 0.7 → 0.3 → 0 → 1; any other volume stays.
void stepVolume(float& volume) {
    // The 0 stands at both ends: std::find stops at the first, so the step after 0 is 1, and the
    // step after 0.3 is the last 0. The last entry is never the match, which keeps now[1] inside
    // the array. The comparison is exact, so a new step must be the very float that gets stored.
    static constexpr float steps[] = {0, 1, 0.7f, 0.3f, 0};
    const float* now = std::find(std::begin(steps), std::end(steps), volume);
    if (now != std::end(steps)) volume = now[1];
}

/// Hairstyles that needn't be unlocked. From a wardrobe style it goes back to these.
void stepHair(Main& main, Character& player, int by) {
    const int first = player.sex ? 0 : 1, last = player.sex ? 8 : 16, to = player.hairNo + by;
    // A step out of the range wraps by its direction: with 1 to 16, 16 + 1 gives 1 and 1 - 1 gives
    // 16. A style above the range lands on the last one going back and on the first going forward.
    player.hairNo = to >= first && to <= last ? to : by < 0 ? last : first;
    refreshLooks(main);
}

void stepCars(Main& main, Character&) {
    // As with the volumes, 0 is repeated at the end so that 15 is followed by 0 without reading
    // past the array. A count that isn't listed, such as 4, stays.
    static constexpr int counts[] = {0, 3, 5, 7, 10, 15, 0};
    const int* now = std::find(std::begin(counts), std::end(counts), main.env1.cars);
    if (now != std::end(counts)) main.env1.cars = now[1];
    keep(main);
}

void stepQuality(Main& main, Character&) {
    main.env1.quality = next(main.env1.quality, 2);
    // showQuality clears only shadow and outline at quality 0, so moving hair is switched off
    // here, before keep saves it.
    if (main.env1.quality == 0) main.env1.hairPsysics = false;
    keep(main);
}

void stepView(Main& main, Character&) {
    // Views outside this range aren't part of the cycle and must not be pulled into it by the
    // button.
    if (Main::vr < Main::usualView || Main::vr > Main::turningView) return;
    Main::vr = next(Main::vr, Main::turningView);
    main.setVRmode();
    main.setButton();
}

void makeGiants(Main& main) {
    int made = 0;
    std::string names;
    // Slots are drawn at random and may be empty, dead or giant already, so most draws can fail.
    // The limit of 3000 ends the search when fewer than three people are suitable. The player
    // isn't excluded.
    for (int draw = 0; draw < 3000 && made < 3 && !Main::chcc.empty(); draw++) {
        int slot = randomInt(0, int(Main::chcc.size()) - 1);
        Ref<Character> who = person(slot);
        if (!who || !isAlive(*who) || who->titan > 1) continue;
        int luck = randomInt(0, 9999);
        // The limits add up: below 1000 gives 7, up to 2999 gives 4, up to 5999 gives 3 and the
        // rest 2. A draw of 2500 therefore gives 4.
        main.setTitan(slot, luck < 1000 ? 7 : luck < 3000 ? 4 : luck < 6000 ? 3 : 2);
        made++;
        addName(names, *who);
    }
    if (made) tellPlayer(filled(words("巨人になった: {names}", "They are giants now: {names}"), {{"names", names}}));
}

void removeMasks() {
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || isPlayer(*who)) continue;
        takeOffMask(*who);
        for (const char* mask : {"healthMask2", "healthMask3", "healthMask", "Anbumask", "musk"}) who->removeAcce(mask);
    }
}

void saveGame(Main& main, int slot) {
    closeWindows(main);  // closing takes over the typed names, so that they are saved, too
    constexpr int none = -1;
    // A day of -1 marks a slot without a saved game, because it is the default handed to GetClass.
    const int day = SaveData::GetClass(slot == 1 ? "p1" : "p2", User{.day = none}).day;
    // loadGameMode is one more than the slot: 2 belongs to slot 1, 3 to slot 2. Only another
    // game's save needs the question; an empty slot or this game's own is written at once.
    const bool isThisGame = main.loadGameMode == slot + 1;
    if (day != none && !isThisGame) return askForReplacing(main, slot, day);
    main.playSave(slot);
}

/// Offers a rewarded video. The game pauses until it has ended.
void askForBoost(Main& main) {
    if (main.env1.greenTimer > boostToSpare) return;
    main.allWindowFalse();
    if (main.ads)
        main.ads->ShowRewardedAd(boost);
    else
        main.pause = false;
}

// The setting and its limits are template arguments, so that each instance has the plain (Main&,
// Character&) form the table needs, without captures. The first value is 0 unless given: ghostMax
// starts from 3.
template <int EnvData::* field, int last, int first = 0>
void step(Main& main, Character&) {
    main.env1.*field = next(main.env1.*field, last, first);
    keep(main);
}

template <bool EnvData::* field>
void flip(Main& main, Character&) {
    // The second argument is a bool here, so this calls the plain flip above and not the template
    // again.
    flip(main, main.env1.*field);
}

constexpr PanelButton buttons[] = {
    // The game
    {1, [](Main& main, Character&) { saveGame(main, 1); }},
    {40, [](Main& main, Character&) { saveGame(main, 2); }},
    {18, [](Main& main, Character&) { closeWindows(main); }},
    {14,
     [](Main& main, Character&) {
         // Up from 0.5 goes to 1, not 1.5, which keeps the faster speeds whole: 0.5, 1, 2 and so
         // on to 7, where it stays.
         Main::speed4 = Main::speed4 < 1 ? 1 : std::min(Main::speed4 + 1, 7.f);
         main.setButton();
     }},
    {15,
     [](Main& main, Character&) {
         // The way back: 3, 2, 1, then 0.5 as the slowest.
         Main::speed4 = Main::speed4 < 2 ? 0.5f : Main::speed4 - 1;
         main.setButton();
     }},
    {12,
     [](Main& main, Character& player) {
         switchAutopilot(player);
         main.setButton();
     }},
    {44,
     [](Main&, Character& player) {
         int dead = 0;
         for (const Ref<Character>& who : Main::chcc) {
             if (!who) continue;
             who->clearMurderNo(who->no);  // once everybody lives again, there is nothing to avenge
             // Stays below clearMurderNo, which has to reach the living as well. Born zombies and
             // killers aren't brought back.
             if (isBornZombie(who->type) || who->type == killer || isAlive(*who)) continue;
             // Read before bringToLife changes the person. Somebody who isn't alive but doesn't
             // have isDead set is restored without being counted.
             dead += who->isDead;
             bringToLife(*who);
             who->zomMaster = -1;
             sleepOffBite(*who);
             who->state = st::freetime;
             who->newGoal();
         }
         washOff(player);
         // replaces the message about people who chase the player
         player.showMessage(
             dead ? filled(words("生き返った人: {count}", "Alive again: {count}"), {{"count", std::to_string(dead)}})
                  : words("みんな生きている", "Everybody is alive"));
     }},
    {63, [](Main& main, Character&) { makeGiants(main); }},
    {39, [](Main& main, Character&) { askForBoost(main); }},
    // Looks
    {31, [](Main& main, Character& player) { stepOutfit(main, player, -1); }},
    {6, [](Main& main, Character& player) { stepOutfit(main, player, 1); }},
    {8, [](Main& main, Character& player) { stepHair(main, player, -1); }},
    {9, [](Main& main, Character& player) { stepHair(main, player, 1); }},
    {7, stepHairColor},
    {10, stepEyeColor},
    {11, stepGlasses},
    // Sound and picture
    {17,
     [](Main& main, Character&) {
         // Sound and buttons follow at once, but this handler doesn't call envSave; the volume is
         // written with the next save, such as the one in takeTypedNames.
         stepVolume(main.env1.vol1);
         sound::setVolumes(main.env1.vol1, main.env1.vol2);
         main.setButton();
     }},
    {52,
     [](Main& main, Character&) {
         stepVolume(main.env1.vol2);
         sound::setVolumes(main.env1.vol1, main.env1.vol2);
         main.setButton();
     }},
    {43, stepQuality},
    {46, [](Main& main, Character&) { flipFine(main, main.env1.shadow); }},
    {53,
     [](Main& main, Character&) {
         flipFine(main, main.env1.outline);
         // Has to follow flipFine, as it hands the new value of the flag to the renderer.
         main.setOutline();
     }},
    {58, [](Main& main, Character&) { flipFine(main, main.env1.hairPsysics); }},
    {61, step<&EnvData::fpsMode, 1>},
    {59,
     [](Main& main, Character&) {
         // updateStatusText shows the status line and its board only while this is 0 or less.
         main.UImode = next(main.UImode, 2);
         main.setUImode();
         main.setButton();
     }},
    {26, stepView},
    {23, [](Main& main, Character&) { main.nextLanguage(); }},
    // Controls
    {37,
     [](Main& main, Character&) {
         // Counts down and starts again: 7, 6 ... 1, 0, then 7.
         main.cameraDistance = main.cameraDistance < 1 ? 7 : main.cameraDistance - 1;
         main.setButton();
     }},
    {36,
     [](Main& main, Character&) {
         float& speed = main.env1.cameraSpeed;
         // The limit lies between two steps, so that rounding errors from adding 0.1f don't
         // matter: about 1.4 still goes to 1.5, and 1.5 goes back to 0.2.
         speed = speed > 1.45f ? 0.2f : speed + 0.1f;
         keep(main);
     }},
    {38, flip<&EnvData::Fps>},
    {45, flip<&EnvData::autoCam>},
    {25,
     [](Main& main, Character&) {
         // Main::axis is the value in use and env1.axis the saved one; both must change together.
         main.env1.axis = Main::axis = next(Main::axis, 1);
         input::setPadLayout(Main::axis);
         keep(main);
     }},
    {60, step<&EnvData::flyMode, 1>},
    {62, step<&EnvData::aim, 1>},
    {42, flip<&EnvData::autoTalk>},
    {51, flip<&EnvData::chatOnOff>},
    {50, step<&EnvData::ghostMax, 10, 3>},
    // People and town
    {21,
     [](Main& main, Character&) {
         Main::ZombieSpawn = next(Main::ZombieSpawn, 4);
         keep(main);
     }},
    {57, [](Main& main, Character&) { flip(main, main.noZombie); }},
    {49, step<&EnvData::polMax, 5>},
    {13,
     [](Main& main, Character&) {
         main.env1.BloodOK2 = Main::BloodOk = !Main::BloodOk;
         keep(main);
     }},
    {54,
     [](Main& main, Character& player) {
         step<&EnvData::uniform, 10>(main, player);
         main.setupAllUniform();
     }},
    {55,
     [](Main& main, Character& player) {
         // A value outside 0 to 7 is kept, but the uniforms are set up again either way.
         if (main.env1.uniform2 >= 0 && main.env1.uniform2 <= 7) step<&EnvData::uniform2, 7>(main, player);
         main.setupAllUniform();
     }},
    {56, stepCars},
    {64, [](Main& main, Character&) { askForArranging(main); }},
    {65, [](Main&, Character&) { removeMasks(); }}};
}  // namespace

PanelButtons setupButtons() { return buttons; }

void Main::setupMenuOpenClose() {
    // The fields are filled only if toggleWindow returns true, so names being typed aren't
    // overwritten on the other path.
    if (!toggleWindow(*this, "SetupMenu")) return;
    auto fill = [](const ObjectRef& field, const std::string& name) {
        if (field) field->get<InputField>()->text = name;
    };
    fill(PlayerNameField, env1.userName);
    fill(LoverNameField, env1.loverName);
    nameSavedGames();
    setButton();
}

// The counterpart of the filling above. Both fields must exist, or neither name is read and
// nothing is saved. An empty field is taken over as an empty name.
void Main::takeTypedNames() {
    if (!PlayerNameField || !LoverNameField) return;
    env1.userName = PlayerNameField->get<InputField>()->text;
    env1.loverName = LoverNameField->get<InputField>()->text;
    // The name displays are updated after env1 holds the new names. Without a player or a lover
    // that part is skipped, and the names are saved all the same.
    if (Ref<Character> player = person(playerNo)) {
        player->UpdateStatusName();
        if (Ref<Character> love = person(player->lover)) love->UpdateStatusName();
    }
    envSave();
}
