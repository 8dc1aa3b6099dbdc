// Goals: each is reached once and shown to the player. The principal pays the reward, and for some goals it comes at
// once.
#include "ui/missions.h"

#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "services/save_data.h"
#include "town/purse.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
// The numbers are kept in mis1.locked and also index the texts in writeRow, so their order must
// not change.
enum MissionState { notAchieved, rewardReady, complete };

// One goal as read from the tables: its name in the current language, and what it pays.
struct Mission {
    std::string text;
    int money, gp;
};
// Each goal takes three entries in a row, so goal 2 reads entries 6, 7 and 8. Money and points
// come from missionJ in both languages. The number must be in range, and the last two texts must
// start with a number, or std::stoi throws.
Mission missionOf(const Main& main, int no) {
    size_t at = size_t(no) * 3;
    return {words(main.missionJ[at], main.missionE[at]), std::stoi(main.missionJ[at + 1]),
            std::stoi(main.missionJ[at + 2])};
}
/// False for unused rows, and for goals that some phones don't show at first.
bool isOffered(const Main& main, int no) { return !main.missionE[size_t(no) * 3].empty(); }
/// True for goals about love and unseen crimes: the school doesn't pay for those.
bool paysByItself(int no) {
    return isOneOf(no, {mission::unseen1, mission::unseen5, mission::unseen30, mission::confess, mission::kiss,
                        mission::couple, mission::seenConfessing, mission::seenKissing});
}
// Only whole groups of three count, and missionMax caps them: 100 texts give 33 goals, of which 30
// are used.
int missionCount(const Main& main) { return std::min(int(main.missionJ.size() / 3), main.missionMax); }

// Writes one row from the goal's state in mis1, so the state has to be changed before this is
// called.
void writeRow(const Main& main, int no) {
    // There are no rows until loadMission has built them. A goal can still be reached and recorded
    // before that.
    if (no >= int(Main::mission.size()) || !Main::mission[size_t(no)]) return;
    static constexpr std::pair<const char*, const char*> states[] = {{" [未達成]", " [Not Achieved]"},
                                                                     {" [達成:報酬受取可]", " [Get Reward Possible]"},
                                                                     {" [報酬受取済]", " [Complete]"}};
    auto write = [&](const char* part, const std::string& text) {
        Main::mission[size_t(no)]->childNamed(part)->get<Text>()->setText(text);
    };
    Mission mission = missionOf(main, no);
    std::string number = "#" + std::to_string(no + 1) + ". ";
    Main::mission[size_t(no)]->setOn(isOffered(main, no));
    if (!isOffered(main, no)) {
        write("Text", number + words("[not equip]", "[not equip]"));
        write("State", "");
        return write("Reward", "");
    }
    // The state comes from saved data. Clamping keeps an odd number from reading outside the three
    // texts.
    auto& state = states[std::clamp(main.mis1.locked[size_t(no)], 0, 2)];
    write("Text", number + mission.text);
    write("State", words(state.first, state.second));
    write("Reward", words(" 報酬:", " Reward:") + priceText(mission.money) + ", " +
                        filled(words("{gp}GP", "{gp}GP"), {{"gp", std::to_string(mission.gp)}}));
}
}  // namespace

// Builds the list anew. Rows are added in the order of the goals, so that an index in mission is
// also the number of the goal, as writeRow expects. The texts come last, from setMissionLang.
void Main::loadMission() {
    ObjectRef panel = panelNamed("Mission"), rows = panel ? panel->findPath("ScrollView/Content", true) : nullptr;
    if (!rows) return;
    rows->get<ScrollList>()->clearRows();
    mission.clear();
    for (int no = 0; no < missionCount(*this); no++) mission.push_back(rows->get<ScrollList>()->addRow("goal"));
    setMissionLang();
}

// Fills in all texts without touching the rows themselves, so it can run again on a list that
// exists.
void Main::setMissionLang() {
    if (ObjectRef panel = panelNamed("Mission"))
        panel->childNamed("Text")->get<::Text>()->setText(
            words("「報酬あり」の報酬は職員室で受け取れます", "Rewards that are ready wait in the staff room"));
    for (int no = 0; no < missionCount(*this); no++) writeRow(*this, no);
}

namespace {
std::string news;  // the message about the last goal, and its time
double toldAt = 0;
}  // namespace

std::string belowGoal(const Character& player, const std::string& text) {
    // The news counts only if it was told at this very time and is still what the message shows.
    const bool isNew = !news.empty() && toldAt == timeNow() && player.gameMessage->text() == news;
    // A text that already starts with the news is returned as it is, so the news can't appear
    // twice. With news "A", the text "B" becomes "A", an empty line and "B".
    return isNew && !text.empty() && !text.starts_with(news) ? news + "\n\n" + text : text;
}

namespace {
/// Shows a message to the player, and remembers it as the current news.
void tellNews(Character& player, const std::string& text) {
    player.showMessage(text);
    // Read back from the window, since belowGoal compares the news with the text on show there.
    if (player.gameMessage) news = player.gameMessage->text(), toldAt = timeNow();
}

// Doesn't check the state, so the caller must make sure that the goal is at rewardReady; a second
// call would pay again. It doesn't save either: the number goes to paidSinceSave, which
// missionSave reads.
void pay(Main& main, Character& player, int no) {
    const Mission mission = missionOf(main, no);
    main.mis1.locked[size_t(no)] = complete;
    writeRow(main, no);
    player.pointText("+" + priceText(mission.money), 0xFFFF00);
    player.pointText("+" + std::to_string(mission.gp), 0x00FF00);
    player.money += mission.money;
    main.mis1.GP += mission.gp;
    main.paidSinceSave.push_back(no);
}

std::string rewardText(const Main& main, int no) {
    const Mission mission = missionOf(main, no);
    return filled(words("#{no}ミッション『{mission}』\nの達成報酬{money}と{gp}GPを受け取りました",
                        "You got #{no}mission\"{mission}\" \n achievement reward {money} and {gp}GP"),
                  {{"no", std::to_string(no + 1)},
                   {"mission", mission.text},
                   {"money", priceText(mission.money)},
                   {"gp", std::to_string(mission.gp)}});
}
}  // namespace

// Only a goal at notAchieved gets past the checks, so code may report the same goal as often as it
// likes. Without a player the goal stays at rewardReady, and payWhatWaits or GetMissionReward can
// pay it later.
void Main::SetMissionComplete(int no2) {
    if (Auto || no2 < 0 || no2 >= missionCount(*this) || !isOffered(*this, no2) ||
        mis1.locked[size_t(no2)] != notAchieved)
        return;
    playSound(se29);
    mis1.locked[size_t(no2)] = rewardReady;
    writeRow(*this, no2);
    if (Ref<Character> player = person(playerNo)) {
        const std::string number = std::to_string(no2 + 1);
        player->pointText(filled(words("#{no} ミッション達成", "#{no} Mission Complete"), {{"no", number}}), 0xFFFF00);
        if (paysByItself(no2)) {
            pay(*this, *player, no2);
            tellNews(*player, rewardText(*this, no2));
        } else {
            tellNews(*player,
                     filled(words("#{no}ミッション『{mission}』達成\n校長より報酬受け取り可能",
                                  "You achieved #{no} mission\"{mission}\"\nYou can get rewards from Principal"),
                            {{"no", number}, {"mission", missionOf(*this, no2).text}}));
        }
    }
    missionSave();
    envSave();
}

// missionSave writes a fresh payment as still open, so a loaded game can hold goals at rewardReady
// that nobody has to hand out.
void payWhatWaits(Main& main) {
    const Ref<Character> player = person(Character::playerNo);
    if (!player || Main::Auto) return;
    for (int no = 0; no < missionCount(main); no++)
        if (paysByItself(no) && isOffered(main, no) && main.mis1.locked[size_t(no)] == rewardReady)
            pay(main, *player, no);
    main.missionSave();
}

// Pays one goal for each call, the ready one with the lowest number. Without a principal the
// reward is still paid, just without the greeting.
void Main::GetMissionReward() {
    int no = 0;
    while (no < missionCount(*this) && mis1.locked[size_t(no)] != rewardReady) no++;
    Ref<Character> player = person(playerNo), principal = person(slot::principal);
    if (no == missionCount(*this) || !player) return;
    playSound(se29);
    if (principal) {
        if (principal->anim) principal->anim->trigger("Greet2");
        principal->LookAtNow(playerNo);
        principal->showTalkText(words("おめでとう", "Congrats"));
        player->LookAtNow(slot::principal);
    }
    if (player->anim) player->anim->trigger("Joy");
    pay(*this, *player, no);
    player->showMessage(rewardText(*this, no));
    missionSave();
}

// Goals paid since the last save go to the file as rewardReady and without their points, so that
// loading it pays them again, money included. With 50 GP of which 20 are such a reward, the file
// gets 30.
void Main::missionSave() {
    // The changes are made to a copy, so the running game keeps its points and its completed
    // goals.
    MissionData onFile = mis1;
    for (int no : paidSinceSave) {
        onFile.locked[size_t(no)] = rewardReady;
        onFile.GP -= missionOf(*this, no).gp;
    }
    SaveData::SetClass("mis1", onFile);
    SaveData::Save();
}
