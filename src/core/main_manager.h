// The game manager: one component on "/Main" with the state of the whole game. Like Character, it is put together from
// one plain struct for each subject. Static members stay when the scene changes.
#pragma once
#include "combat/horror.h"
#include "core/cast.h"
#include "core/channels.h"
#include "core/ferris_wheel.h"
#include "core/school_day.h"
#include "core/sound_numbers.h"
#include "core/start_up.h"
#include "core/switches.h"
#include "core/weather.h"
#include "costume/wardrobe.h"
#include "items/item_tables.h"
#include "npc/clubs.h"
#include "player/cameras.h"
#include "player/pads.h"
#include "services/online.h"
#include "services/saved_records.h"
#include "town/services.h"
#include "ui/blackboard.h"
#include "ui/panels.h"
#include "world/things.h"

class Character;

class Main final : public Component,
                   public SoundNumbers,
                   public Switches,
                   public Cast,
                   public SchoolDay,
                   public Weather,
                   public StartUp,
                   public Channels,
                   public FerrisWheel,
                   public Clubs,
                   public Services,
                   public Horror,
                   public Wardrobe,
                   public Cameras,
                   public Pads,
                   public Panels,
                   public BlackBoards,
                   public SavedRecords,
                   public Online,
                   public Things,
                   public ItemTables {
public:
    static constexpr int maxPlayer = 70;  ///< slots that a saved game contains

    // --- core/
    void onCreate() override;  ///< reads the tables
    void onStart() override;
    void Awake2();  ///< the first half of start-up: saved records, device, scene, the first three people, the clock
    void bindButtons();       ///< lets every button send its panel's number and its own
    bool caniOS() const;      ///< false if this device hides some content
    static bool hasOnline();  ///< true if this player can use the chat and meet other players
    void setVRmode();         ///< sets cameras and pads for the view in `vr`
    void afterLookingAd();    ///< starts the game from the title, once per scene
    Routine<> StartSpawns();  ///< creates all people behind the loading panel; sets `loadComplete3` at the end
    void gameInit();          ///< prepares the scene for play
    /// Creates a person of this kind in the next free slot. Right afterwards the person is `chcc[chIndex - 1]`.
    void spawn(int type);
    /// Sets looks, needs, money and starting place by kind, for everybody from this slot on.
    void setCharaStatus(int startNo);
    void setFirstLook(int no);          ///< sets looks, needs, money and starting place of one person
    static int getMyClassNo(int no2);   ///< number of a person's class: 1 to 6, 7 for the lecturer
    ObjectRef getMyDesk(int no) const;  ///< a student's seat, or the place of a member of staff
    void setStudentChairs();
    void SetDeskChair(ObjectRef pa, int no2);  ///< adds chair and desk at a student's seat marker
    void SetTeacherDesk(ObjectRef pa);
    void setStartPos(int type, int i);
    /// A random free offset from an object, at most this far in each direction.
    static vec3 getStartPos(ObjectRef ob, float dis);
    void warp(Ref<Character> cc, vec3 pos);
    /// The first active object, from `self` downwards, whose name contains the text. `FindDeep2` needs the exact name.
    static ObjectRef FindDeep(ObjectRef self, std::string_view name);
    static ObjectRef FindDeep2(ObjectRef self, std::string_view name);
    /// Switches a direct child on or off.
    static void SetActive(ObjectRef parent, std::string_view name, bool b);
    static void AllDestroy2(ObjectRef o);  ///< destroys all children except "gravel"
    /// Copies the poses of all parts with equal names.
    static void CopyTransformRecursively(ObjectRef src, ObjectRef dst);
    /// Plays music in a loop, from the beginning or from where it stopped.
    void playBGM(std::string_view au, bool goesOn = false);
    static bool Random(float val);        ///< true with about this probability
    void playSound(std::string_view au);  ///< plays a sound once over the music, heard everywhere
    void stopSound();
    void playSoundLoop2(std::string_view au);  ///< plays the engine of the player's vehicle
    void stopSound2();
    bool isAnime(std::string_view name) const;  ///< true if the player's body plays this movement
    void setSnow(float snow);
    Routine<> makeSnow();  ///< makes the ground white
    void Sunny();
    void Rainny();
    void ThunderStorm();
    void SunShower();
    void Snowy();
    void onFrame() override;
    std::string getDatetime() const;  ///< the clock, "07:05"
    void checkAfterSchool();          ///< sends idle people home at night
    void leapTo(float clock);         ///< moves the clock, and everybody to where they are at that time
    void gatherAtSchool();  ///< puts students and staff who are out or at home at their seats, dressed for school
    void sendHome();        ///< sends everybody home who isn't there yet
    // These start a period of the school day.
    void GotoSchool();
    void GotoClassRoom();
    void FreeTime();  ///< starts the break after a lesson
    void lunchTime();
    void CleanSchool();
    void ClubTime();
    void AfterSchool();
    void AfterSchool2();
    void beginDayOff();  ///< starts a Saturday or Sunday
    void holiday();      ///< sends everybody on an outing
    void NextDay();
    /// Starts a special lesson for a class (counted from 0). Its kind is a club number.
    void TaikuClass(int classNo, int taikuNo);
    void AllSchoolMeetings();
    void physicalMeasure();
    void Graduation();
    bool canChangeEventNPC(int no2) const;      ///< true if an event may include this person
    void setMyState(int no);                    ///< gives a person the activity that the school has now; not used yet
    void rideFerrisWheel();                     ///< lets people get on the lowest gondola
    Routine<> doFireWorks(int type, vec3 pos);  ///< a show of 2 * `type` bursts, with onlookers
    void doFireWorks(std::string_view name, vec3 pos);
    Routine<> MakeFence();  ///< builds a stone wall round the school, a piece in each frame; not used yet
    void dropCoin(float value, vec3 pos);  ///< the value only chooses the kind of coin
    void spawnZombies(int num, vec3 pos);
    Routine<> spawnJason();  ///< sends a masked killer, up to five in all
    void LightOn();
    void LightOff();

    // --- combat/
    void setSakuraAttack();             ///< sends all officers after the player; not used yet
    Routine<> setSuriken(int thrower);  ///< waits for a second, as long as throwing a star takes; not used yet

    // --- social/
    void talkWindowButtonClick(int button);

    // --- player/
    // Pressed in this frame: a tap on the screen, or a button of the gamepad that was let go.
    bool buttonA() const;
    bool buttonB() const;
    bool buttonX() const;  ///< not used yet
    bool buttonY() const;  ///< not used yet
    bool buttonL() const;  ///< not used yet
    bool buttonR() const;
    // True while the button is held.
    bool buttonAdown() const;  ///< not used yet
    bool buttonXdown() const;
    bool buttonLdown() const;
    bool buttonRdown() const;
    // The sticks, from -1 to 1. Up and right are positive.
    float joystickLx() const;
    float joystickLy() const;
    float joystickRx() const;
    float joystickRy() const;
    float joystickAxis3() const;  ///< not used yet

    // --- items/
    static bool isBag(ObjectRef item);
    bool canPickUpInventory() const;  ///< there is a bag with room in it
    bool emptyInventory() const;      ///< the bag is empty
    /// Puts the first thing into the bag and the second into the hand.
    void setInventory(ObjectRef item, ObjectRef item2);
    void rotateInventory();                      ///< puts the hand's thing into the bag, and takes out the next one
    int getItemNo(std::string_view name) const;  ///< number of a present; -1 for things that can't be one

    // --- costume/
    /// Sets a person's whole look: hair, glasses, hat, ears, outfit, eyes.
    void setupHair(int no, int hairNo, bool rev, int hairColor, int eyeColor, int megane, int cosNo);
    bool isHat(std::string_view name) const;
    int hatNo(std::string_view name) const;  ///< number of a hat; 0 for other things
    static bool isNekoMimi(std::string_view name);
    static int nekoMimiNo(std::string_view name);
    void setupAllUniform();       ///< dresses everybody who wears a uniform in the one from the settings
    void setupAllUniformForce();  ///< dresses everybody except the player in uniform; not used yet
    static int getTicket2CosNo(int ticketNo, int model);
    void delayedSetupHair();                                 ///< binds and dresses the player's body at the title
    void costumeEyeChange(int no, int cosNo, int eyeColor);  ///< changes clothes and eyes only
    void costumeChangePlus(int no);                          ///< gives a person the body that their outfit needs
    Routine<> ChangeElements(float delay);                   ///< dresses the player again after a menu button
    // The player's accessories. Those in the settings are restored with every new body.
    void setAcceList(const std::string& name);
    void removeAcceList(const std::string& name);
    void removeAcce(const std::string& name);
    void removeOrSetAcce(const std::string& name);  ///< takes it off if it is worn, and puts it on otherwise
    void restoreAcce();
    static float GetSincho(int no);      ///< height in centimetres
    static float GetTaijyu(int no);      ///< weight in kilograms
    void setSincho(int no);              ///< scales the body to the person's height
    void setTitan(int no2, float size);  ///< sets the size: 1 is usual, 0.3 tiny, 7 a giant
    void setTitan(int no2);              ///< makes the person one step larger
    float titanSpeed(int no2) const;     ///< how much faster a body of this size moves
    static void dance(int no2);
    static void poseOrDance(int no2);
    /// The beginning of a body's model name: "Velmora/Girl1_punk_".
    static std::string NewModelName(int model, int cosNo);
    void hairColorEditSetup();
    void clothColorEditSetup();
    void hairColorEditShow();
    void clothColorEditShow();  ///< `colorEditMode` chooses between the outfit's and the eyes' colours
    void hairColorEditWindowButtonClick(int button);
    void clothColorEditWindowButtonClick(int button);
    void setLockItems(int b);  ///< puts a wardrobe item on the player

    // --- ui/
    void onButtonClick(int panel, int button);  ///< handles every button of every panel
    void allWindowFalse();                      ///< closes all windows that open over the game
    void setUImode();                           ///< shows the parts of the game's screen that `UImode` allows
    void setupMenuOpenClose();
    void takeTypedNames();  ///< takes over the player's and the partner's name from the settings
    void wardrobeButtonClick(int item);
    void kujiButtonClick(int button);
    void chatButtonClick(int button);
    void ghostButtonClick(int button);
    void openChat();
    void openGhosts();
    void callContact(int no2);
    void showTimeline(int no2);
    /// Adds a text to one person's timeline, about another.
    void addTimeline(int no2, int no3, const std::string& text);
    void deleteContact(int no2);
    void setButton();  ///< updates button texts that show a setting, and applies the picture settings
    void setOutline();
    void nameSavedGames();  ///< shows on the load and save buttons which day the saved games have reached
    void nextLanguage();    ///< switches between Japanese, Spanish and English
    // Set the panels' texts in the current language.
    void setupEnglish();
    void setupJapanese();
    void loadMission();
    void setMissionLang();
    void SetMissionComplete(int no2);  ///< called when a goal is reached; repeats are ignored
    void GetMissionReward();           ///< the principal pays the first reward that is due
    void updateStatusText();
    void Draw(vec2 p);                       ///< draws chalk from `prePos` to here, in the board's pixels
    static std::string numberName(int num);  ///< "1st"
    static void pointText(const std::string& text, uint32_t col, vec3 pos);
    static void loadMultiLang();  ///< loads the translation table of the current language
    /// A text in the current language. If the table doesn't have it, returns it unchanged.
    static std::string TL(std::string_view text);

    // --- services/
    void loadRecords();  ///< reads settings (`env2`) and missions (`mis1`), or creates new ones
    void envCopy();      ///< copies the loaded settings from `env2` to `env1`
    void userCopy();     ///< copies the loaded game from `p2` to `p1`; `userCopy2`: hats and ears
    void userCopy2();
    void envSave();  ///< saves the settings in the background
    void missionSave();
    void playSave(int slot);  ///< saves the game: 1 in the first slot, else in the second
    void playLoad(int slot);
    void copyChcc2user();  ///< copies everybody into `p1` and `p1b`; the next one copies them back
    void copyUser2chcc();
    bool showSaveWarning();  ///< tells the player once if a damaged file was set aside, or if nothing can be saved
    static void SendAnalyticsEvent(const std::string& eventName);
    Routine<> Capture();     ///< takes a picture of the game as "image.png" beside the save file
    void CaptchaScreen();    ///< saves the whole screen under the current time's name; used by the screenshot key
    Routine<> Share();       ///< takes a picture of the game and hands it to other programs
    Routine<> ChatUpdate();  ///< keeps the chat room up to date; the next two do the same for players and gifts
    Routine<> UserUpdate();  ///< shows other players where they were last
    Routine<> CmdUpdate();   ///< receives gifts from other players
    Routine<> ChatUpdateNow();
    void makeGhosts();  ///< creates figures for other players, until `chatOff`
    void webChat(const std::string& name, const std::string& text);
    void webPosSendNow(const std::string& name);
    void chatOff();  ///< ends the chat and removes the ghosts

    // --- world/
    void loadKagu();  ///< loads the furniture that the player has placed
    void arrangeKagu();
    void addKagu(ObjectRef ob);     ///< stores a new piece of furniture
    void updateKagu(ObjectRef ob);  ///< stores a piece's new place
    void deleteKagu(ObjectRef ob);  ///< removes a piece from the stored furniture
};

/// The current scene's game manager. Nothing in scenes without a game.
Ref<Main> gameManager();
/// True while an open menu pauses the game.
inline bool isPaused() {
    const Ref<Main> main = gameManager();
    return main && main->pause;
}
