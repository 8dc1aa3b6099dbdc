// The game manager: one component on "/Main", and the state of the whole game. Made of one plain struct for each
// subject, as `Character` is. What is static outlives a scene.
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
    static constexpr int maxPlayer = 70;  ///< slots whose data a saved game holds

    // --- core/
    void onCreate() override;  ///< fills the tables
    void onStart() override;
    void Awake2();            ///< the first half of start-up: records, device, scene, the first three people, the clock
    void bindButtons();       ///< every button of the panels sends its panel's number and its own
    bool caniOS() const;      ///< content that the gate keeps back may be shown
    static bool hasOnline();  ///< chat and other players exist for this player
    void setVRmode();         ///< cameras and pads for the view in `vr`
    void afterLookingAd();    ///< from the title into play; once in a scene
    Routine<> StartSpawns();  ///< builds the cast behind the loading panel; `loadComplete3` tells that it is done
    void gameInit();          ///< what play needs of the scene
    /// Makes a person of this kind in the next free slot: `chcc[chIndex - 1]` right after the call.
    void spawn(int type);
    /// Looks, needs, money and start place by kind, for everybody from this slot on.
    void setCharaStatus(int startNo);
    void setFirstLook(int no);          ///< looks, needs, money and start place of one person
    static int getMyClassNo(int no2);   ///< 1 to 6, 7 for the lecturer
    ObjectRef getMyDesk(int no) const;  ///< the seat of a pupil, the place of a member of staff
    void setStudentChairs();
    void SetDeskChair(ObjectRef pa, int no2);  ///< chair and desk at the seat marker of a pupil
    void SetTeacherDesk(ObjectRef pa);
    void setStartPos(int type, int i);
    /// A free random offset around an object, within this distance in either direction.
    static vec3 getStartPos(ObjectRef ob, float dis);
    void warp(Ref<Character> cc, vec3 pos);
    /// First active object from here down whose name contains the text; `FindDeep2`: equals it.
    static ObjectRef FindDeep(ObjectRef self, std::string_view name);
    static ObjectRef FindDeep2(ObjectRef self, std::string_view name);
    /// Switches a direct child, also one that is off.
    static void SetActive(ObjectRef parent, std::string_view name, bool b);
    static void AllDestroy2(ObjectRef o);  ///< all children but "gravel"
    /// Places and turns of all parts of the same name.
    static void CopyTransformRecursively(ObjectRef src, ObjectRef dst);
    /// Music, in a loop: from its beginning, or from where it was left.
    void playBGM(std::string_view au, bool goesOn = false);
    static bool Random(float val);        ///< true with about this probability
    void playSound(std::string_view au);  ///< once, over the music, heard everywhere
    void stopSound();
    void playSoundLoop2(std::string_view au);  ///< the engine of what the player drives
    void stopSound2();
    bool isAnime(std::string_view name) const;  ///< of the player
    void setSnow(float snow);
    Routine<> makeSnow();  ///< the ground turns white
    void Sunny();
    void Rainny();
    void ThunderStorm();
    void SunShower();
    void Snowy();
    void onFrame() override;
    std::string getDatetime() const;  ///< the clock, "07:05"
    void checkAfterSchool();          ///< at night everybody who idles goes home
    void leapTo(float clock);         ///< another time of the day, with the school as it is then
    void gatherAtSchool();            ///< pupils and staff who are out or at home stand at their seats, dressed
    void sendHome();                  ///< whoever isn't there yet
    // The school day goes on with this period now.
    void GotoSchool();
    void GotoClassRoom();
    void FreeTime();  ///< a lesson is over
    void lunchTime();
    void CleanSchool();
    void ClubTime();
    void AfterSchool();
    void AfterSchool2();
    void beginDayOff();  ///< Saturday or Sunday begins
    void holiday();      ///< an outing for everybody
    void NextDay();
    /// A special lesson for a class, counted from 0; its kind is that of the club.
    void TaikuClass(int classNo, int taikuNo);
    void AllSchoolMeetings();
    void physicalMeasure();
    void Graduation();
    bool canChangeEventNPC(int no2) const;      ///< may an event take this person?
    void setMyState(int no);                    ///< sends a person where the school is now
    void rideFerrisWheel();                     ///< people get on the lowest gondola
    Routine<> doFireWorks(int type, vec3 pos);  ///< a show of twice as many bursts, with onlookers
    void doFireWorks(std::string_view name, vec3 pos);
    Routine<> MakeFence();                 ///< a stone wall round the school, a piece a frame
    void dropCoin(float value, vec3 pos);  ///< the value only chooses which
    void spawnZombies(int num, vec3 pos);
    Routine<> spawnJason();  ///< a masked killer comes; at most five
    void LightOn();
    void LightOff();

    // --- combat/
    void setSakuraAttack();             ///< all officers set off after the player
    Routine<> setSuriken(int thrower);  ///< a throwing star takes a second

    // --- social/
    void talkWindowButtonClick(int button);

    // --- player/
    // Pressed in this frame: a tap on the screen, or a button of the gamepad that was let go.
    bool buttonA() const;
    bool buttonB() const;
    bool buttonX() const;
    bool buttonY() const;
    bool buttonL() const;
    bool buttonR() const;
    // Held now.
    bool buttonAdown() const;
    bool buttonXdown() const;
    bool buttonLdown() const;
    bool buttonRdown() const;
    // The sticks, -1..1, up and right positive.
    float joystickLx() const;
    float joystickLy() const;
    float joystickRx() const;
    float joystickRy() const;
    float joystickAxis3() const;

    // --- items/
    static bool isBag(ObjectRef item);
    bool canPickUpInventory() const;                     ///< there is a bag, and room in it
    bool emptyInventory() const;                         ///< nothing is in the bag
    void setInventory(ObjectRef item, ObjectRef item2);  ///< the first goes into the bag, the second into the hand
    void rotateInventory();                              ///< the hand's thing into the bag, and the next one out of it
    int getItemNo(std::string_view name) const;          ///< -1 for a thing that no gift can be

    // --- costume/
    /// The whole look of a person: hair, glasses, hat, ears, outfit, eyes.
    void setupHair(int no, int hairNo, bool rev, int hairColor, int eyeColor, int megane, int cosNo);
    bool isHat(std::string_view name) const;
    int hatNo(std::string_view name) const;  ///< 0 for a thing that is no hat
    static bool isNekoMimi(std::string_view name);
    static int nekoMimiNo(std::string_view name);
    void setupAllUniform();       ///< everybody who wears one puts on the uniform of the settings
    void setupAllUniformForce();  ///< everybody but the player in uniform
    static int getTicket2CosNo(int ticketNo, int model);
    void delayedSetupHair();                                 ///< binds and dresses the player's body on the title
    void costumeEyeChange(int no, int cosNo, int eyeColor);  ///< clothes and eyes alone
    void costumeChangePlus(int no);                          ///< the body that somebody's outfit needs
    Routine<> ChangeElements(float delay);                   ///< dresses the player anew after a button of the menu
    // The player's accessories. Those in the settings come back with every new body.
    void setAcceList(const std::string& name);
    void removeAcceList(const std::string& name);
    void removeAcce(const std::string& name);
    void removeOrSetAcce(const std::string& name);  ///< takes it off, or puts it on
    void restoreAcce();
    static float GetSincho(int no);      ///< height in centimetres
    static float GetTaijyu(int no);      ///< weight in kilograms
    void setSincho(int no);              ///< gives the body its height
    void setTitan(int no2, float size);  ///< 1 is everybody's size, 0.3 tiny, 7 a giant
    void setTitan(int no2);              ///< one step larger
    float titanSpeed(int no2) const;     ///< how much faster such a body is
    static void dance(int no2);
    static void poseOrDance(int no2);
    static std::string NewModelName(int model, int cosNo);  ///< "Velmora/Girl1_punk_": start of a body's name
    void hairColorEditSetup();
    void clothColorEditSetup();
    void hairColorEditShow();
    void clothColorEditShow();  ///< `colorEditMode` says whose colours: the outfit's or the eyes'
    void hairColorEditWindowButtonClick(int button);
    void clothColorEditWindowButtonClick(int button);
    void setLockItems(int b);  ///< puts a wardrobe item on the player

    // --- ui/
    void onButtonClick(int panel, int button);  ///< every button of every panel
    void allWindowFalse();                      ///< closes the windows that open over the game
    void setUImode();                           ///< shows the parts of the game's screen that `UImode` leaves
    void setupMenuOpenClose();
    void takeTypedNames();  ///< of the player and the lover, from the settings
    void wardrobeButtonClick(int item);
    void kujiButtonClick(int button);
    void chatButtonClick(int button);
    void ghostButtonClick(int button);
    void openChat();
    void openGhosts();
    void callContact(int no2);
    void showTimeline(int no2);
    void addTimeline(int no2, int no3, const std::string& text);  ///< of one person, about another
    void deleteContact(int no2);
    void setButton();  ///< captions that show a setting, and the settings of the picture
    void setOutline();
    void nameSavedGames();  ///< on the buttons that load and save them: which day they have reached
    void nextLanguage();    ///< Japanese, Spanish, English and round again
    // Words that stand in the panels, in the language in use.
    void setupEnglish();
    void setupJapanese();
    void loadMission();
    void setMissionLang();
    void SetMissionComplete(int no2);  ///< that happened which a mission asks for; repeats don't matter
    void GetMissionReward();           ///< the principal pays the first that is due
    void updateStatusText();
    void Draw(vec2 p);                       ///< chalk from `prePos` to here, in pixels of the board
    static std::string numberName(int num);  ///< "1st"
    static void pointText(const std::string& text, uint32_t col, vec3 pos);
    static void loadMultiLang();  ///< the translation table of the language in use
    /// A text in the language in use: translated when the table has it, else as it stands.
    static std::string TL(std::string_view text);

    // --- services/
    void loadRecords();  ///< `env1` and `mis1` as stored; fresh ones where nothing is
    void envCopy();      ///< merges `env2`, as read, into a fresh `env1`
    void userCopy();     ///< merges `p2`, as read, into `p1`, and `userCopy2` hats and ears
    void userCopy2();
    void envSave();  ///< writes the settings; costs the frame next to nothing
    void missionSave();
    void playSave(int slot);  ///< 1, anything else is the second
    void playLoad(int slot);
    void copyChcc2user();  ///< everybody into `p1` and `p1b`, and back
    void copyUser2chcc();
    bool showSaveWarning();  ///< tells the player once that a damaged file was set aside, or that none can be written
    static void SendAnalyticsEvent(const std::string& eventName);
    Routine<> Capture();     ///< a picture of the screen, "image.png" beside the save file
    void CaptchaScreen();    ///< the whole screen as it is, under the time's name; the key for screenshots takes it
    Routine<> Share();       ///< a picture of the screen, handed to other programs
    Routine<> ChatUpdate();  ///< shows what is said in the room, again and again; the next two are alike
    Routine<> UserUpdate();  ///< other players stand where they were last
    Routine<> CmdUpdate();   ///< takes what they give
    Routine<> ChatUpdateNow();
    void makeGhosts();  ///< figures for other players, until `chatOff`
    void webChat(const std::string& name, const std::string& text);
    void webPosSendNow(const std::string& name);
    void chatOff();  ///< ends what the chat and the ghosts do

    // --- world/
    void loadKagu();  ///< the furniture that the player has placed
    void arrangeKagu();
    void addKagu(ObjectRef ob);     ///< remembers a piece of furniture that was bought
    void updateKagu(ObjectRef ob);  ///< remembers where a piece is now
    void deleteKagu(ObjectRef ob);  ///< forgets a piece that is gone
};

/// The game manager of the present scene; none in a scene without a game.
Ref<Main> gameManager();
/// A menu is open, and the game waits.
inline bool isPaused() {
    const Ref<Main> main = gameManager();
    return main && main->pause;
}
