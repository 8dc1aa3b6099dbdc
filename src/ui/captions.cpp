// Updates the texts of buttons that show a setting.
#include "core/main_manager.h"
#include "engine/base/device.h"
#include "engine/base/random.h"
#include "engine/ui/widget.h"
#include "services/save_data.h"
#include "services/videos.h"
#include "ui/game_panel.h"
#include "ui/looks_buttons.h"
#include "ui/quality.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
/// Sets texts on the buttons of one panel.
struct Captions {
    ObjectRef panel;
    void operator()(const std::string& button, const std::string& text) const {
        ObjectRef found = panel->childNamed(button);
        if (ObjectRef caption = found ? found->childNamed("Text") : nullptr) caption->get<Text>()->setText(text);
    }
    void operator()(int button, const std::string& text) const { (*this)("Button" + std::to_string(button), text); }
    void allow(int button, bool usable) const {
        if (ObjectRef found = panel->childNamed("Button" + std::to_string(button)))
            found->get<Button>()->usable = usable;
    }
};

/// A text in Japanese and in the second form, or one text for both.
struct Pair {
    const char *japanese, *second;
    constexpr Pair(const char* both) : japanese(both), second(both) {}
    constexpr Pair(const char* japaneseForm, const char* secondForm) : japanese(japaneseForm), second(secondForm) {}
};
std::string say(const Pair& text) { return words(text.japanese, text.second); }
std::string say(bool on, const Pair& whenOn, const Pair& whenOff) { return say(on ? whenOn : whenOff); }
/// The text with this number; the last one if the number is too high.
template <size_t count>
std::string say(const Pair (&list)[count], int number) {
    return say(list[size_t(std::clamp(number, 0, int(count) - 1))]);
}

std::string volume(const char* name, float level) {
    return say(name) + (level <= 0 ? say("Mute") : formatNumber(level * 100) + "%");
}

constexpr Pair girlsUniforms[] = {
    {"女子\n夏制服", "Girls' uniform\nSummer"}, {"女子\n冬制服", "Girls' uniform\nWinter"},
    {"女子\nブレザー1", "Girls\nBlazer1"},      {"女子\nブレザー2", "Girls\nBlazer2"},
    {"女子\n夏冬mix", "Girls\nS/W mix"},        {"女子\nブレザー3", "Girls\nBlazer3"},
    {"女子\nブレザー4", "Girls\nBlazer4"},      {"女子\nブレザー5", "Girls\nBlazer5"},
    {"女子\n夏ピンク", "Girls\nPink"},          {"女子\n冬白", "Girls\nWhite"},
    {"女子\n冬白２", "Girls\nWhite2"}};
constexpr Pair boysUniforms[] = {{"男子\n夏制服", "Boys\nSummer"},     {"男子\n冬制服", "Boys\nWinter"},
                                 {"男子\nブレザー1", "Boys\nBlazer1"}, {"男子\nブレザー2", "Boys\nBlazer2"},
                                 {"男子\n夏冬mix", "Boys\nS/W mix"},   {"男子\nブレザー3", "Boys\nBlazer3"},
                                 {"男子\nブレザー4", "Boys\nBlazer4"}, {"男子\nブレザー5", "Boys\nBlazer5"}};
constexpr Pair qualities[] = {{"低画質", "Quality:Low"}, {"中画質", "Quality:Medium"}, {"高画質", "Quality:High"}};
constexpr Pair views[] = {"3D/Gyro Off", "3D/Gyro On", "3D On\nGyro Off", "3D Off\nGyro On"};
constexpr Pair rooms[] = {
    {"全世界", "World"}, {"日本", "Japan"}, {"ルーム1", "Room.1"}, {"ルーム2", "Room.2"}, {"ルーム3", "Room.3"}};
constexpr const char* girls[] = {"Girl1", "Girl2", "Naoko", "Sakura", "Girl1+", "Girl2+", "Girl1+"};

void writeSettings(const Main& main, const Captions& write) {
    const EnvData& env = main.env1;
    auto people = [](const Pair& who, int number) {
        return say(who) + std::to_string(number) + (Main::English ? "" : "人");
    };
    // Buttons that can't be used say why.
    const bool bored = env.greenTimer <= boostToSpare,
               furnished =
                   std::any_of(env.kaguList.begin(), env.kaguList.end(), [](auto& name) { return !name.empty(); });
    write.allow(39, bored);
    write(39, bored ? say({"待ち時間減少(30分)", "Talk again sooner (30 min)"})
                    : say({"待ち時間は\n減っています", "People already\ntalk again sooner"}));
    write.allow(64, furnished);
    write(64, furnished ? say({"家具整列", "Arrange furniture"})
                        : say({"家具整列\n(家具屋で買ってから)", "Arrange furniture\n(none bought yet)"}));
    if (ObjectRef speed = write.panel->childNamed("Speed"))
        speed->get<Text>()->setText(say("systemSpeed:") + formatNumber(Main::speed4, Main::speed4 < 1 ? 1 : 0));
    write(12, say(Main::Auto ? "AutoMode" : "ManualMode"));
    write(13, say(Main::BloodOk, "Blood OK", "Blood NG"));
    write(17, volume("BGM:", env.vol1));
    write(21, say({"ゾンビの数 ", "New zombies "}) + std::to_string(Main::ZombieSpawn) + "/h");
    write(25, say(env.axis, "PS4(Hori)", "Xbox/PS4"));
    write(26, say(views, Main::vr));
    write(36, say({"カメラ回転\n速度 = ", "Camera Rotate\nSpeed = "}) + formatNumber(env.cameraSpeed, 1));
    write(37, say("Camera\nDistance ") + formatNumber(main.cameraDistance));
    write(38, say(env.Fps, "First Person\nView On", "First Person\nView Off"));
    write(42, say(env.autoTalk, {"話してくる", "People talk to you On"}, {"話してこない", "People talk to you Off"}));
    write(43, say(qualities, env.quality));
    write(45, say(env.autoCam, {"自動カメラOn", "Auto camera On"}, {"自動カメラOff", "Auto camera Off"}));
    write(46, say(env.shadow, {"影あり", "Shadow On"}, {"影なし", "Shadow Off"}));
    write(49, people({"警察 ", "Police "}, env.polMax));
    write(50, people({"幽霊 ", "Ghost "}, env.ghostMax));
    write(51, say(env.chatOnOff, {"チャット オン", "Chat On"}, {"チャット オフ", "Chat Off"}));
    write(52, volume("Sound:", env.vol2));
    write(53, say(env.outline, {"キャラ枠線 On", "Outline On"}, {"キャラ枠線 Off", "Outline Off"}));
    write(54, say(girlsUniforms, env.uniform));
    write(55, say(boysUniforms, env.uniform2));
    write(56, say("Cars ") + std::to_string(env.cars));
    write(57, say(main.noZombie, {"ゾンビなし", "Zombies Off"}, {"ゾンビあり", "Zombies On"}));
    write(58, say(env.hairPsysics, {"髪物理\nOn", "Hair physics On"}, {"髪物理\nOff", "Hair physics Off"}));
    write(59, main.UImode ? say("UI:") + std::to_string(main.UImode) : say("UI ON"));
    write(60, say(env.flyMode, {"ジャンプ", "Jump"}, {"飛行", "R button:Fly"}));
    write(61, say(env.fpsMode, "FPS on", "FPS Off"));
    write(62, say(env.aim, "AIM 2", "AIM 1"));
}

}  // namespace

std::string bodyName(int sex, int model) {
    if (sex) return say("Boy");
    return model >= 0 && model < int(std::size(girls)) ? say(girls[model]) : std::string();
}

namespace {
/// Shows the wardrobe at the title. Boys only see what boys can wear, on a boy's body. Girls learn when they choose a
/// dress which body it needs.
void showWardrobe(const Main& main, const Object& panel) {
    const Ref<Character> player = person(main.playerNo);
    int offered = 0, unlocked = 0;
    for (size_t i = 0; i < main.LockItems.size(); i++) {
        const ObjectRef button = main.LockItems[i] ? main.LockItems[i]->object().parent() : nullptr;
        if (!button || !button->parent()) continue;
        const bool isOffered = !player || !player->sex || suitsWardrobe(int(i) + 2, *player);
        button->parent()->setOn(isOffered);
        if (const ObjectRef face = isOffered ? button->childNamed("Face") : nullptr)
            face->get<Picture>()->file = std::string(player && player->sex ? "ui/wardrobe/boys/" : "ui/wardrobe/") +
                                         button->parent()->name().text() + ".jpg";
        offered += isOffered;
        unlocked += isOffered && main.env1.lockItem[i] == 1;
    }
    if (const ObjectRef count = panel.findPath("ScrollView/Head/Count", true))
        count->get<Text>()->setText(std::to_string(unlocked) + " / " + std::to_string(offered));
}

void writeTitle(const Main& main, const Captions& write) {
    const EnvData& env = main.env1;
    if (const std::string body = bodyName(env.sex, env.model); !body.empty())
        write(18, filled(words("体型\n{body}", "Body\n{body}"), {{"body", body}}));
    write(20, env.studentMax < 0 ? say({"生徒数\n全員", "Students\nall"})
                                 : say({"生徒数\n", "Students\n"}) + std::to_string(env.studentMax + 4));
    write(21, say(env.landScape, {"画面左", "Screen left"}, {"画面右", "Screen right"}));
    write(22, say(main.noZombie, {"ゾンビなし", "Zombies Off"}, {"ゾンビあり", "Zombies On"}));
    write(24, std::to_string(int(Main::GetSincho(main.playerNo))) + " cm");
    write(28, say(env.kickMode, {"キックあり", "Kick ON"}, {"キックなし", "Kick OFF"}));
    showWardrobe(main, *write.panel);
    // Disables buttons that have nothing to choose for this body and outfit.
    if (Ref<Character> player = person(main.playerNo)) {
        write.allow(21, device::isPhone());
        write.allow(27, !player->sex);
        write.allow(29, comesInAnyColour(*player));
        write.allow(30, !wearsParts(player->model));
    }
}

}  // namespace

void Main::setButton() {
    auto shows = [&](std::string_view panel) { return panelNamed(panel) && (!loadComplete || isOpen(panel)); };
    if (shows("Game")) {
        showZoom(false);
        for (const char* meetsOthers : {"Button8", "Button9"})
            SetActive(panelNamed("Game")->childNamed("ONOFF"), meetsOthers,
                      env1.chatOnOff && UImode == 0 && hasOnline());
    }
    if (shows("SetupMenu")) {
        showQuality(*this);
        if (!env1.fpsMode && fpsText) fpsText->setText("");
        writeSettings(*this, {panelNamed("SetupMenu")});
    }
    if (shows("Chat")) {
        if (English && env1.chatRoomNo == 1) env1.chatRoomNo = 0;  // people write Japanese in this room
        Captions{panelNamed("Chat")}("Button (2)", say(rooms, env1.chatRoomNo));
    }
    if (shows("Ghost")) Captions{panelNamed("Ghost")}("Button (1)", say(rooms, env1.chatRoomNo));
    if (shows("TopMenu")) writeTitle(*this, {panelNamed("TopMenu")});
}

void Main::nameSavedGames() {
    struct Slot {
        const char* key;
        int load, save;  ///< the buttons at the title and in the settings
        Pair toLoad, toSave;
    };
    static constexpr Slot slots[] = {
        {"p1", 2, 1, {"ロード\nゲーム1", "Load\ngame 1"}, {"セーブゲーム1", "Save game 1"}},
        {"p2", 16, 40, {"ロード\nゲーム2", "Load\ngame 2"}, {"セーブゲーム2", "Save game 2"}}};
    const Captions title{panelNamed("TopMenu")}, settings{panelNamed("SetupMenu")};
    if (!title.panel || !settings.panel) return;
    for (const Slot& slot : slots) {
        constexpr int none = -1;
        int day = SaveData::GetClass(slot.key, User{.day = none}).day;
        std::string reached =
            "\n" + (day == none ? say({"なし", "Empty"})
                                : filled(say({"{day}日目", "Day {day}"}), {{"day", std::to_string(day + 1)}}));
        title(slot.load, say(slot.toLoad) + reached);
        title.allow(slot.load, day != none);
        settings(slot.save, say(slot.toSave) + reached);
    }
}
