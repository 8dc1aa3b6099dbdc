// The records in the save file. Names, order and lengths of the fields are those of the file. `each` passes every field
// to a reader or a writer.
#pragma once
#include <array>
#include <cstdint>
#include <string>

template <class T, size_t count>
constexpr std::array<T, count> allOf(T value) {
    std::array<T, count> all{};
    all.fill(value);
    return all;
}

/// The settings, and the player's looks and belongings. Saved whenever one changes.
struct EnvData {
    /// Installation id; copied to Main::uuid at start and back by each settings save; sent nowhere
    std::string uuid;
    int axis = 0;                     ///< Layout of the gamepad (0 "Xbox/PS4", 1 "PS4(Hori)")
    bool BloodOK = false;             ///< Blood switch, copied to Main::BloodOk at start
    int ZombieSpawn = 1;              ///< Zombies added per game hour (0 to 4; 0 none), copied to Main::ZombieSpawn
    int playCount = 0;                ///< Number of starts of the game; incremented at every start
    float rotateSpeed = 1;            ///< Kept in the file; the game doesn't use it
    float cameraSpeed = 1;            ///< Camera rotation speed
    float autoCameraSpeed = 0;        ///< Kept in the file; the game doesn't use it
    int sex = 0;                      ///< The player's sex (0 girl, 1 boy)
    int hairNo = 1;                   ///< The player's hairstyle
    bool rev = false;                 ///< The player's hairstyle mirrored
    int hairColor = 0;                ///< The player's hair colour index
    int megane = 0;                   ///< The player's glasses (0 none)
    int eyeColor = 0;                 ///< The player's eye colour index
    int cosNo = 1;                    ///< The player's outfit number
    int clubNo = 0;                   ///< The player's ClubCode
    bool Fps = false;                 ///< First-person view
    int zombieKillerCount = 0;        ///< The highest zombie-kill count the player has reached
    std::array<int, 70> email{};      ///< 1 where the player has character i's contact (the phone)
    std::array<int, 200> lockItem{};  ///< 1 where item i + 2 of the wardrobe is unlocked
    std::string userName;             ///< The player's name
    float greenTimer = 0;             ///< Seconds of Boost left
    bool BloodOK2 = false;            ///< Blood painted on the player's body
    bool autoTalk = false;            ///< NPCs start conversations with the player
    int quality = 0;                  ///< Graphics quality (0 low, 1 medium, 2 and more high)
    bool autoCam = false;             ///< Camera follows automatically
    bool shadow = false;              ///< Real-time shadows
    int polMax = 2;                   ///< Size setting of the armed police squad (0 to 5)
    std::string chatUserName;         ///< The name used in the chat and ghost panels
    int chatRoomNo = 0;               ///< Chat room (0 to 4)
    std::string uniqueStr;            ///< The player's three-character online id
    int ghostMax = 5;                 ///< Number of other players shown as ghosts (3 to 10)
    std::string loverName;            ///< The name given to the player's lover
    bool chatOnOff = false;           ///< Chat button shown on the game panel
    int model = 0;                    ///< The player's body, see Identity
    float vol1 = 1;                   ///< Music volume (0, 0.3, 0.7 or 1)
    float vol2 = 1;                   ///< Sound-effect volume (0, 0.3, 0.7 or 1)
    bool outline = false;             ///< Outline shading of characters
    int uniform = 0;                  ///< Girls' school uniform (0 to 10)
    int uniform2 = 0;                 ///< Boys' school uniform
    int cars = 5;                     ///< Number of traffic cars (0, 3, 5, 7, 10 or 15)
    float kujiTimer = 0;              ///< Kept in the file; the game doesn't use it
    /// Earliest time of the next lottery ticket, in seconds since 1970-01-01 00:00 of the device's local clock; set
    /// to the current time at start when 0
    int64_t kujiTimer2 = 0;
    int hatNo = 0;                                ///< The player's hat (0 none)
    int nekoMimi = 0;                             ///< The player's animal ears (0 none)
    bool hairPsysics = true;                      ///< Hair physics
    int studentMax = -1;                          ///< Highest student slot kept in play (-1 all students)
    int flyMode = 0;                              ///< Action of the player's R button: 0 fly, 1 jump
    int fpsMode = 0;                              ///< 1 shows the frame-rate counter
    bool landScape = true;                        ///< Landscape orientation to the left (false: to the right)
    bool noZombie = true;                         ///< A game without zombies; copied to Main::noZombie at start
    float hairR = -1, hairG = -1, hairB = -1;     ///< The player's custom hair colour (-1 unset)
    float ShairR = -1, ShairG = -1, ShairB = -1;  ///< The player's custom hair shade colour (-1 unset)
    int soxNo = 0;                                ///< The player's socks
    int aim = 0;                                  ///< Aiming style (0 or 1)
    std::array<std::string, 20> acceList{};       ///< Names of the player's accessories
    bool kickMode = true;                         ///< Kicks enabled
    float clothR = -1, clothG = -1, clothB = -1;  ///< The player's first custom cloth colour (-1 unset)
    int saveCheck = 0;                      ///< A random number 1 to 9999 written by every settings save; never read
    float eyeR = -1, eyeG = -1, eyeB = -1;  ///< The player's custom eye colour (-1 unset)
    float clothR2 = -1, clothG2 = -1, clothB2 = -1;  ///< Second custom cloth colour
    float clothR3 = -1, clothG3 = -1, clothB3 = -1;  ///< Third custom cloth colour
    std::array<std::string, 50> kaguList{};          ///< Names of placed furniture; null or "" is a free slot
    /// Position and yaw of the furniture in the same slot
    std::array<float, 50> kaguX{}, kaguY{}, kaguZ{}, kaguAngY{};
    std::array<int, 10> shopMoney{};    ///< Money taken by the cafe, per maid type (elements 0 and 1 used), in cents
    std::array<int, 10> shopPopular{};  ///< Popularity of the cafe, per maid type (elements 0 and 1 used)
    float height = 1;                   ///< The player's height, as chosen in the title menu; older files don't have it

    template <class Visit>
    void each(Visit&& visit) {
        visit("uuid", uuid);
        visit("axis", axis);
        visit("BloodOK", BloodOK);
        visit("ZombieSpawn", ZombieSpawn);
        visit("playCount", playCount);
        visit("rotateSpeed", rotateSpeed);
        visit("cameraSpeed", cameraSpeed);
        visit("autoCameraSpeed", autoCameraSpeed);
        visit("sex", sex);
        visit("hairNo", hairNo);
        visit("rev", rev);
        visit("hairColor", hairColor);
        visit("megane", megane);
        visit("eyeColor", eyeColor);
        visit("cosNo", cosNo);
        visit("clubNo", clubNo);
        visit("Fps", Fps);
        visit("zombieKillerCount", zombieKillerCount);
        visit("email", email);
        visit("lockItem", lockItem);
        visit("userName", userName);
        visit("greenTimer", greenTimer);
        visit("BloodOK2", BloodOK2);
        visit("autoTalk", autoTalk);
        visit("quality", quality);
        visit("autoCam", autoCam);
        visit("shadow", shadow);
        visit("polMax", polMax);
        visit("chatUserName", chatUserName);
        visit("chatRoomNo", chatRoomNo);
        visit("uniqueStr", uniqueStr);
        visit("ghostMax", ghostMax);
        visit("loverName", loverName);
        visit("chatOnOff", chatOnOff);
        visit("model", model);
        visit("vol1", vol1);
        visit("vol2", vol2);
        visit("outline", outline);
        visit("uniform", uniform);
        visit("uniform2", uniform2);
        visit("cars", cars);
        visit("kujiTimer", kujiTimer);
        visit("kujiTimer2", kujiTimer2);
        visit("hatNo", hatNo);
        visit("nekoMimi", nekoMimi);
        visit("hairPsysics", hairPsysics);
        visit("studentMax", studentMax);
        visit("flyMode", flyMode);
        visit("fpsMode", fpsMode);
        visit("landScape", landScape);
        visit("noZombie", noZombie);
        visit("hairR", hairR);
        visit("hairG", hairG);
        visit("hairB", hairB);
        visit("ShairR", ShairR);
        visit("ShairG", ShairG);
        visit("ShairB", ShairB);
        visit("soxNo", soxNo);
        visit("aim", aim);
        visit("acceList", acceList);
        visit("kickMode", kickMode);
        visit("clothR", clothR);
        visit("clothG", clothG);
        visit("clothB", clothB);
        visit("saveCheck", saveCheck);
        visit("eyeR", eyeR);
        visit("eyeG", eyeG);
        visit("eyeB", eyeB);
        visit("clothR2", clothR2);
        visit("clothG2", clothG2);
        visit("clothB2", clothB2);
        visit("clothR3", clothR3);
        visit("clothG3", clothG3);
        visit("clothB3", clothB3);
        visit("kaguList", kaguList);
        visit("kaguX", kaguX);
        visit("kaguY", kaguY);
        visit("kaguZ", kaguZ);
        visit("kaguAngY", kaguAngY);
        visit("shopMoney", shopMoney);
        visit("shopPopular", shopPopular);
        visit("height", height);
    }
};

/// The progress of the missions.
struct MissionData {
    int GP = 50;  ///< The player's mission points
    /// MissionState of mission i (0 not achieved, 1 reward ready, 2 reward collected); the game uses the first
    /// Main::missionMax entries
    std::array<int, 50> locked{};

    template <class Visit>
    void each(Visit&& visit) {
        visit("GP", GP);
        visit("locked", locked);
    }
};

/// A saved game.
struct User {
    int day = 0;            ///< Main::day at the time of saving
    int ZombieSpawn = 1;    ///< The Main::ZombieSpawn (zombies per game hour) at the time of saving
    bool noZombie = false;  ///< Kept in the file; the game doesn't use it
    std::array<int, 70> type{}, fname{}, lname{};    ///< Kept in the file; never filled
    std::array<float, 4900> reputation{};            ///< What everybody thinks of everybody: element rater x 70 + rated
    std::array<bool, 70> isDead{};                   ///< Character of cast slot i is dead
    std::array<bool, 70> isExit{};                   ///< Character of cast slot i has left the scene
    std::array<int, 70> money{};                     ///< Money of cast slot i, in cents
    std::array<float, 70> inteli{};                  ///< Intelligence of cast slot i
    std::array<float, 70> hpMax{};                   ///< Full health of cast slot i (0: not known, drawn anew)
    std::array<int, 70> lover = allOf<int, 70>(-1);  ///< Lover's slot of cast slot i (-1 none)
    int sex = 0;                                     ///< The player's sex
    int hairNo = 1;                                  ///< The player's hairstyle
    bool rev = false;                                ///< The player's hairstyle mirrored
    int hairColor = 0;                               ///< The player's hair colour index
    int megane = 0;                                  ///< The player's glasses
    int eyeColor = 0;                                ///< The player's eye colour index
    int cosNo = 1;                                   ///< The player's outfit
    int clubNo = 0;                                  ///< The player's ClubCode
    int model = 0;                                   ///< The player's body, see Identity

    template <class Visit>
    void each(Visit&& visit) {
        visit("day", day);
        visit("ZombieSpawn", ZombieSpawn);
        visit("noZombie", noZombie);
        visit("type", type);
        visit("fname", fname);
        visit("lname", lname);
        visit("reputation", reputation);
        visit("isDead", isDead);
        visit("isExit", isExit);
        visit("money", money);
        visit("inteli", inteli);
        visit("hpMax", hpMax);
        visit("lover", lover);
        visit("sex", sex);
        visit("hairNo", hairNo);
        visit("rev", rev);
        visit("hairColor", hairColor);
        visit("megane", megane);
        visit("eyeColor", eyeColor);
        visit("cosNo", cosNo);
        visit("clubNo", clubNo);
        visit("model", model);
    }
};

/// Hats and ears of a saved game.
struct User2 {
    std::array<int, 70> hatNo{};     ///< Hat of cast slot i (0 none)
    std::array<int, 70> nekoMimi{};  ///< Animal ears of cast slot i (0 none)

    template <class Visit>
    void each(Visit&& visit) {
        visit("hatNo", hatNo);
        visit("nekoMimi", nekoMimi);
    }
};

/// Limits every field of a record that was read to values the game can use, whatever the file says.
void fit(EnvData& record);
void fit(MissionData& record);
void fit(User& record);
void fit(User2& record);
