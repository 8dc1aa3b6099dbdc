// Copies the settings and the missions from and to the save file.
#include <random>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/net/platform.h"
#include "services/player_looks.h"
#include "services/save_data.h"
#include "town/furniture.h"
#include "ui/texts.h"

namespace {
/// A random id of hexadecimal digits in groups of 8-4-4-4-12.
std::string newGuid() {
    std::random_device source;
    std::string guid;
    for (int length : {8, 4, 4, 4, 12}) {
        // A dash goes before each group but the first, which gives 32 digits and 4 dashes: 36
        // characters, just what `fit` allows for the uuid.
        if (!guid.empty()) guid += '-';
        for (int i = 0; i < length; i++) guid += "0123456789abcdef"[source() % 16];
    }
    return guid;
}
}  // namespace

// Fills only env2; envCopy must follow before env1 holds the loaded settings.
void Main::loadRecords() {
    env2 = SaveData::GetClass("env1", EnvData());
    mis1 = SaveData::GetClass("mis1", MissionData());
}

void Main::envCopy() {
    env1 = env2;
    env1.studentMax = -1;  // this limit doesn't survive a restart
    if (env1.uuid.empty()) env1.uuid = newGuid();
}

// Gathers the live values in env1, then saves a copy in which gold that was bought or sold since
// the last saved game is undone.
void Main::envSave() {
    env1.uuid = uuid;
    env1.axis = axis;
    env1.BloodOK = BloodOk;
    env1.ZombieSpawn = ZombieSpawn;
    // Without a player character, env1 keeps the looks it had.
    if (Ref<Character> player = person(playerNo)) {
        copyLooks(*player, env1);
        env1.zombieKillerCount = std::max(env1.zombieKillerCount, player->zombieKillCount);
        env1.hatNo = player->hatNo;
        env1.nekoMimi = player->nekoMimi;
    }
    env1.noZombie = noZombie;
    env1.saveCheck = randomInt(1, 9999);
    noteCarriedFurniture(*this);
    // The changes below go into a copy, so the furniture in use stays as the player sees it.
    EnvData onFile = env1;
    // Done before the sold gold is put back, so that the slots emptied here are free for it.
    for (size_t no : goldSinceSave) onFile.kaguList[no].clear();
    for (const auto& [x, y, z, turn] : cashedSinceSave) {
        const auto free = std::ranges::find(onFile.kaguList, std::string());
        if (free == onFile.kaguList.end()) break;
        const size_t no = size_t(free - onFile.kaguList.begin());
        *free = goldPiece;
        onFile.kaguX[no] = x, onFile.kaguY[no] = y, onFile.kaguZ[no] = z, onFile.kaguAngY[no] = turn;
    }
    // Only replaces the text in memory; the Save after it queues the writing.
    SaveData::SetClass("env1", onFile);
    SaveData::Save();
    if (loadComplete3) showSaveWarning();  // before that the message wouldn't be seen
}

// Shows at most one message per call. The player is checked first because taking a warning clears
// it, and without a player it would be lost. A failed save is asked for only when no load warning
// is waiting, so it stays for the next call.
bool Main::showSaveWarning() {
    Ref<Character> player = person(playerNo);
    if (!player) return false;
    SaveData::Warning warning = SaveData::takeWarning();
    if (warning == SaveData::olderLoaded)
        player->showMessage(words("セーブデータを読めなかったため、\nひとつ前のデータを使います。",
                                  "The save file could not be read.\nThe one before it is used."));
    else if (warning == SaveData::nothingLoaded)
        player->showMessage(words("セーブデータが壊れていたため、\n別の名前で保管しました。",
                                  "The save file was damaged.\nIt is kept under another name."));
    else if (SaveData::takeFailure())
        player->showMessage(words("セーブできませんでした。", "The game could not be saved."));
    else
        return false;
    return true;
}

void Main::SendAnalyticsEvent(const std::string& eventName) { Platform::here().count(eventName); }
