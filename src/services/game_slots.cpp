// The two saved games. Saving copies the state of all people into a record; loading copies it back and starts at seven
// in the morning. The player saves in the settings (ui/setup_menu.cpp) and loads in the title menu
// (core/game_start.cpp). The player's looks and furniture are part of the settings instead (services/settings.cpp).
#include "character/clubs.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "core/steps.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "services/player_looks.h"
#include "services/record_text.h"
#include "services/save_data.h"
#include "social/closeness.h"
#include "ui/texts.h"

namespace {
constexpr int saved = Main::maxPlayer;  ///< number of people in a saved game

/// Is this person part of a saved game? People who are there only for a while aren't.
bool isSaved(const Character& c) { return !isBornZombie(c.type) && c.type != sakura && c.type != standClerk; }

/// Calls `body` for each person of a saved game. An error with one person is logged, and the others go on.
template <class F>
void forEachSaved(const char* what, F&& body) {
    for (int i = 0; i < std::min(saved, int(Main::chcc.size())); i++) {
        Ref<Character> c = person(i);
        if (!c || !isSaved(*c)) continue;
        try {
            body(i, *c);
        } catch (const std::exception& error) {
            logFault("#" + std::to_string(i) + ":" + what + " game error: " + error.what());
        }
    }
}

bool wearsHat(const Character& player) {
    return player.holdItem2 && player.main->isHat(player.holdItem2->name().text());
}

/// Does the player hold or carry anything that a saved game doesn't keep?
bool carriesThings(const Character& player) { return player.holdItem || (player.holdItem2 && !wearsHat(player)); }
}  // namespace

void Main::userCopy() {
    User fresh;
    p1 = p2;
    p1.noZombie = fresh.noZombie;  // these four are only stored in the file; the game doesn't use the loaded values
    p1.type = fresh.type;
    p1.fname = fresh.fname;
    p1.lname = fresh.lname;
}

void Main::userCopy2() {
    for (const User2* record : {&p2b, &p1b}) {
        logNote("hats and ears " + RecordWriter::text(*record));
        logNote("hats of " + std::to_string(record->hatNo.size()) + " people");
    }
    p1b = p2b;
}

void Main::playSave(int slot) {
    bool first = slot == 1;
    goldSinceSave.clear();
    cashedSinceSave.clear();
    envSave();
    copyChcc2user();
    SaveData::SetClass(first ? "p1" : "p2", p1);
    SaveData::SetClass(first ? "p1b" : "p2b", p1b);
    paidSinceSave.clear();
    missionSave();
    if (!SaveData::SaveNow()) return tellPlayer(words("セーブできませんでした。", "The game could not be saved."));
    loadGameMode = slot == 1 ? 2 : 3;  // the game being played is now the one in this slot
    std::string text =
        words("ゲームセーブ", "SAVE GAME") + "\n\n" +
        words("ロードすると、この日の朝から始まります", "When you load it, this day begins again in the morning");
    if (Ref<Character> player = person(playerNo); player && carriesThings(*player))
        text += "\n\n" + words("持っている物は残りません", "What you carry isn't saved");
    tellPlayer(text);
}

void Main::playLoad(int slot) {
    bool first = slot == 1;
    p2 = SaveData::GetClass(first ? "p1" : "p2", User());
    userCopy();
    p2b = SaveData::GetClass(first ? "p1b" : "p2b", User2());
    userCopy2();
    state = st::gotoSchool;
    datetime = clockAt(7);
    timeSchedule = 0;
    copyUser2chcc();
    if (showSaveWarning()) return;
    tellPlayer(words("ロードゲームでは時間は朝に戻ります\n信頼度や所持金は保存されています。",
                     "Load Game: Time goes back to morning \n but Eval and Money are restored") +
               "\n" +
               words("持っていた物や置いた物（景品も）のうち、\n残るのは家具だけです",
                     "What you carried or put down is gone, toys too.\nOnly furniture stays"));
}

void Main::copyChcc2user() {
    p1.day = day;
    p1.ZombieSpawn = ZombieSpawn;
    if (Ref<Character> player = person(playerNo)) {
        copyLooks(*player, p1);
        p1.cosNo = env1.cosNo;
        p1.model = Auto ? env1.model : player->model;
    }
    forEachSaved("save", [&](int i, Character& c) {
        size_t at = size_t(i);
        p1.isDead[at] = c.isDead && !c.isTurning;
        p1.isExit[at] = c.isExit;
        p1.money[at] = c.money;
        p1.inteli[at] = c.inteli;
        p1.hpMax[at] = c.hpMax;
        p1.lover[at] = c.lover;
        const bool wearsBought = isPlayer(c) && wearsHat(c);
        p1b.hatNo[at] = wearsBought ? hatNo(c.holdItem2->name().text()) : isPlayer(c) ? 0 : c.hatNo;
        p1b.nekoMimi[at] = c.nekoMimi;
        size_t count = std::min<size_t>(saved, c.reputation.size());
        std::copy_n(c.reputation.begin(), count, p1.reputation.begin() + at * saved);
    });
}

namespace {
/// Puts a person's saved hat back on. The player's hat is a thing on the head; other people's is part of their looks.
void putOnSavedHat(const Main& main, Character& c) {
    const size_t at = size_t(c.no);
    const int hat = main.p1b.hatNo[at];
    if (!isPlayer(c)) {
        c.hatNo = hat;
        c.nekoMimi = main.p1b.nekoMimi[at];
        if (c.hatNo > 0 || c.nekoMimi > 0) dressAnew(c);
    } else if (hat > 0 && c.hatNo == 0 && !c.holdItem2) {
        const auto worn = std::ranges::find_if(main.hats, [&](const auto& name) { return main.hatNo(name) == hat; });
        if (worn != main.hats.end()) c.stow(create("hats/" + std::string(*worn)));
    }
}

void wakeUpFresh(Character& c) {
    c.hungry = randomFloat(0, 30);
    c.urine = randomFloat(0, 75);
    c.power = 100;
    c.emotion = 0;
    c.o2 = 100;
    c.hp = c.hpMax;
}
}  // namespace

void Main::copyUser2chcc() {
    loadComplete = false;
    day = p1.day;
    ZombieSpawn = p1.ZombieSpawn;
    if (Ref<Character> player = person(playerNo)) belongTo(*player, p1.clubNo);
    forEachSaved("load", [&](int i, Character& c) {
        size_t at = size_t(i);
        if (c.type == clerk) shopperNo = i;
        if (c.type == nurse) nurseNo = i;
        if (!isPlayer(c)) {
            c.isDead = p1.isDead[at] && !isStaff(c.type);
            c.isExit = false;  // in the morning, people who had gone home are back
        }
        putOnSavedHat(*this, c);
        c.money = std::max(p1.money[at], 1500);
        c.inteli = p1.inteli[at];
        if (p1.hpMax[at] > 0) c.hpMax = p1.hpMax[at];
        Ref<Character> lover = person(p1.lover[at]);
        c.lover = lover && areOfOneAge(c, *lover) ? lover->no : -1;
        size_t count = std::min<size_t>(saved, c.reputation.size());
        std::copy_n(p1.reputation.begin() + at * saved, count, c.reputation.begin());
        c.UpdateStatusName();
        wakeUpFresh(c);
        if (c.isDead) {
            if (c.anim) c.anim->setEnabled(false);
            c.restoreRagDoll(false);
            c.isExit = true;
        } else if (!isPlayer(c)) {
            setOutForSchool(*this, c);
        }
    });
    if (Ref<Character> player = person(playerNo))
        if (Ref<Character> love = person(player->lover)) love->UpdateStatusName();  // it may be a pet name
    // People who aren't part of the saved game start their morning, too.
    for (int i = 0; i < int(chcc.size()); i++) {
        Ref<Character> c = person(i);
        if (!c || (i < saved && isSaved(*c)) || c->state != st::none) continue;
        setOutForSchool(*this, *c);
    }
    loadComplete = true;
}
