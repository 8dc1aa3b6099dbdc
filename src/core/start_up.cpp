// From program start to the title: saved records, device, scene, the first three people, the clock.
#include "character/character.h"
#include "core/main_manager.h"
#include "core/steps.h"
#include "engine/base/device.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/sky.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "engine/ui/widget.h"
#include "services/videos.h"
#include "ui/missions.h"
#include "ui/quality.h"
#include "world/games/cards.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/rides/bus.h"
#include "world/scenery/house.h"

namespace {
void findAnchors(Main& main);
void findWidgets(Main& main);
void unlockWardrobe(Main& main);
void applyContentGate(Main& main);
void numberHouses(Main& main);
}  // namespace

static ComponentType<Main> type("Main");

namespace {
/// A place or thing that the game needs. If the scene doesn't have it, logs a note and goes on.
ObjectRef anchor(std::string_view path) {
    ObjectRef found = findAny(path);
    if (!found) logNote("the scene has no " + std::string(path));
    return found;
}
// Null if the object or the component is missing, so users must test it. A note is logged for a
// missing object, not for a missing component.
template <class T>
Ref<T> part(std::string_view path) {
    ObjectRef found = anchor(path);
    return found ? found->get<T>() : nullptr;
}
// Things that the scene lacks are passed over without a note, unlike in anchor.
void switchOff(std::initializer_list<const char*> paths) {
    for (const char* path : paths)
        if (ObjectRef thing = findAny(path)) thing->setOn(false);
}
// Stops the drawing but leaves the object switched on, so its position can still be used.
void hide(ObjectRef thing) {
    if (Ref<Renderer> renderer = thing ? thing->get<Renderer>() : nullptr) renderer->setVisible(false);
}

constexpr const char* panels[] = {"TopMenu", "SetupMenu", "Move", "Game", "Mission",   "Kakunin",    "SmartPhone",
                                  "Chat",    "Ghost",     "Kuji", "Talk", "HairColor", "ClothColor", "LOADING"};
}  // namespace

/// At the first start, switches on shadows and outlines if the graphics card draws the title quickly.
static Routine<> chooseQuality(Main& main) {
    constexpr double spare = 4;  // milliseconds of the sixteen that a frame has
    co_await seconds(1);         // by then everything visible has been loaded onto the card
    // Nine samples, a tenth of a second apart. With the first wait the measurement takes about two
    // seconds, during which the player can already use the title.
    std::array<double, 9> times{};
    for (double& time : times) {
        co_await seconds(0.1f);
        time = screen::cost().card;
    }
    // Puts the median at index 4, so a few slow frames don't decide: eight times of 3 and one of
    // 20 give 3.
    std::nth_element(times.begin(), times.begin() + 4, times.end());
    // A time of zero or less is no usable measurement. A quality above 0 has been chosen already
    // and is kept.
    if (times[4] <= 0 || times[4] > spare || main.env1.quality > 0) co_return;
    main.env1.quality = 1;
    main.env1.shadow = main.env1.outline = true;
    showQuality(main);
}

void Main::onStart() {
    // Must come before Awake2, whose calls of spawn look up landmarks in main2.
    if (ObjectRef landmarks = find("/Main2")) main2 = landmarks->get<Main2>();
    ads = object().getOrAdd<AdsScript>();
    // Reads the records and the platform and creates the first people. The steps below depend on
    // it: findWidgets needs the platform, and applyContentGate changes settings and missions that
    // are loaded here.
    Awake2();
    findWidgets(*this);
    applyContentGate(*this);

    BGMmode = 0;
    playBGM(se19);
    // Random numbers differ in every game that is played in a window. Tests and scripts always get the same ones.
    if (Engine::settings().mode == Settings::Mode::window)
        seedRandom(uint64_t(device::seconds()) * 1000 + uint64_t(device::clock().millisecond));
    // In one game out of five the first change of weather comes early, after 120 to 300 instead of
    // 1200 to 3600.
    weatherTimer = chance(0.2f) ? randomFloat(120, 300) : randomFloat(1200, 3600);
    sound::setVolumes(env1.vol1, env1.vol2);

    for (ObjectRef marker : withTag("Respawn")) hide(marker);
    numberHouses(*this);
    hide(findAny("/SCHOOL_ALL/pool/poolNavMesh"));
    busStop = anchor("/WayPoint/busStop");
    Things::bus = anchor("/bus");
    tram = anchor("/Tram");

    setOutline();
    Sunny();  // ends the weather of the last game
    setSnow(0);
    bindButtons();
    // Shows the title and hides the other panels. The string_view makes this a comparison of text;
    // two plain pointers would compare addresses.
    for (const char* panel : panels) SetActive(canvas, panel, panel == std::string_view("TopMenu"));

    setCharaStatus(0);
    setButton();  // some of the title's buttons depend on the player's body
    nameSavedGames();
    // Two characters or fewer mean that no id has been made yet. Later starts find the saved one
    // and keep it.
    if (env1.uniqueStr.size() <= 2) {
        env1.uniqueStr = randomId(3);
        envSave();  // only now, since it stores the player's current look
    }
    if (Ref<Character> player = person(playerNo)) {
        player->object().setRotation(yaw(-90));
        // The name would hide the logo.
        if (ObjectRef label = player->object().findNamed("StatusText")) label->setOn(false);
    }
    later(0.02f, &Main::delayedSetupHair);
    // Awake2 has already counted this start, so 1 is the very first. The routine runs on beside
    // the title and isn't waited for.
    if (env1.playCount == 1 && !drawsNothing()) start(chooseQuality(*this));
    // loadComplete3 isn't set here, because just the first three people exist at the title.
    loadComplete = loadComplete2 = true;
    hairColorEditSetup();
    clothColorEditSetup();
    kagu.assign(100, nullptr);
    logNote("main start finished");
}

// The order matters: records first, since nearly everything reads env1; then language and anchors,
// which spawn needs for names and places; people after that.
void Main::Awake2() {
    // Resets static settings that an earlier scene has left.
    isGunUse = isGameOver = Auto = false;
    isTopMenu = true;
    isBlackBoard = 0;
    // -1 stands for nobody, because 0 is the slot of a real person.
    shopperNo = shopperNo2 = shopperNo3 = nurseNo = -1;
    humanKillerCount = teacherKillCount = 0;

    loadRecords();
    envCopy();
    screen::setTurned(!env1.landScape);
    // Must be known before caniOS and hasOnline are asked.
    iOS = device::platform() == "ios";
    const std::string& language = device::language();
    Lang = language == "ja" ? 1 : language == "es" ? 2 : 0;
    // Means "not Japanese": with Spanish both English and Spanish are true, so code that treats
    // Spanish apart has to test Spanish too. Spanish players get the English names and setup.
    English = Lang != 1;
    Spanish = Lang == 2;
    loadMultiLang();

    axis = env1.axis;
    input::setPadLayout(axis);
    BloodOk = env1.BloodOK;
    ZombieSpawn = env1.ZombieSpawn;
    uuid = env1.uuid;
    noZombie = env1.noZombie;
    env1.playCount++;
    // Zero means that the timer has never been set, so it starts now. Later starts keep the stored
    // time.
    if (env1.kujiTimer2 == 0) env1.kujiTimer2 = device::seconds();

    findAnchors(*this);
    unlockWardrobe(*this);

    // assign replaces the old contents as well as setting the size, so nothing from an earlier
    // game remains in these lists.
    inventory.assign(5, nullptr);
    inventoryOrgScale.assign(5, vec3(1));
    netGhost.assign(15, nullptr);
    netGhostName.assign(15, nullptr);
    netGhostIsItemHave.assign(15, 0);
    mobiles.assign(10, -1);
    mobilesCC.assign(10, nullptr);
    freeSeat.assign(37, nullptr);
    startStudy.assign(size_t(classMax), false);
    leaders.assign(10, -1);
    mission.clear(), studentChair.clear();
    loadMission();
    if (English)
        setupEnglish();
    else
        setupJapanese();

    // These and chIndex belong together: slots begin at 0 again, and clearing hensu frees the
    // names for the new cast.
    ch.clear(), chcc.clear(), hensu.clear();
    chIndex = 0;
    // They get slots 0 to 2, and the student whose slot is playerNo gets the player's body.
    for (int i = 0; i < 3; i++) spawn(student);

    day = 0;
    state = -1;
    datetime = clockAt(7);
    timeSchedule = 0;
    // At the title the afternoon sun shines on the player's face. The game itself has its own time.
    sky::now().hour = 14.5f;
    if (ObjectRef behind = findAny("/Title")) behind->setOn(true);
    logNote("main awake finished");
}

namespace {
void findAnchors(Main& main) {
    Main::canvas = anchor("/Canvas");
    main.shadow = anchor("/shadow");
    if (ObjectRef eye = anchor("/Camera")) {
        // The sources below use add instead of getOrAdd, since a second getOrAdd would return the
        // first source again.
        main.mainCamera = eye->get<Camera>();
        // Two sound sources: one for music, one for the player's vehicle.
        main.audioSource = eye->add<SoundSource>();
        main.audioSource2 = eye->add<SoundSource>();
        main.audioSource->everywhere = main.audioSource2->everywhere = true;
    }
    // An optional camera, so no note is logged. It stays off until setVRmode splits the picture.
    main.subCamera = findAny("/Camera/Camera");
    if (main.subCamera) main.subCamera->setOn(false);
    main.sun = anchor("/Directional light");
    main.Spawn = anchor("/WayPoint/Spawn");
    main.SpawnZ = anchor("/WayPoint/SpawnZ");
    main.SpawnZ2 = anchor("/WayPoint/SpawnZ2");
    main.SpawnZ3 = anchor("/WayPoint/SpawnZ3");
    const char* stands[] = {"/store", "/store1", "/store2"};
    for (size_t i = 0; i < 3; i++)
        if (ObjectRef stand = find(stands[i])) main.standStores[i] = stand->get<Store>();

    // Emptied first, as otherwise a second start would append the same places again. The order is
    // that of the children in the scene.
    main.points.clear();
    if (ObjectRef places = anchor("/points"))
        for (Object& place : places->children()) main.points.push_back(place);
    main.blackBoard = anchor("/BlackBoard");
    main.blackBoard2 = anchor("/BlackBoard2");
    findThings(main);
}

void findWidgets(Main& main) {
    switchOff({"/Canvas/Game/ONOFF/Button5", "/Canvas/SetupMenu/Button20"});
    main.talkWindow = anchor("/Canvas/Talk");
    main.talkInfoWindow = part<::Text>("/Canvas/Talk/Text2");
    main.talkInfo2Window = part<::Text>("/Canvas/Talk/Text3");
    main.PanelImage = part<Picture>("/Canvas/Game/Panel");
    main.MobileView = anchor("/Canvas/SmartPhone/ScrollView/Content");
    main.PlayerNameField = anchor("/Canvas/SetupMenu/UserName");
    main.LoverNameField = anchor("/Canvas/SetupMenu/LoverName");
    main.GreenTimerText = part<::Text>("/Canvas/Game/Timer");
    if (main.GreenTimerText) main.GreenTimerText->setText("");
    main.fpsText = part<::Text>("/Canvas/FPS");
    main.ONOFFUI = anchor("/Canvas/Game/ONOFF");
    main.StatusText = part<::Text>("/Canvas/Game/StatusText");
    main.text = part<::Text>("/Canvas/Game/Text");

    // Without online play the chat and ghost fields are not looked up. On iOS the chat setting is
    // switched off too; elsewhere the player's choice is kept for when a host is set.
    if (!Main::hasOnline()) {
        if (Main::iOS) main.env1.chatOnOff = false;
        switchOff({"/Canvas/Game/ONOFF/Button8", "/Canvas/Game/ONOFF/Button9", "/Canvas/SetupMenu/Button51",
                   "/Canvas/SetupMenu/Button50"});
        return;
    }
    main.ChatNameField = part<InputField>("/Canvas/Chat/NameField");
    main.ChatTextField = part<InputField>("/Canvas/Chat/TextField");
    main.ChatText = part<::Text>("/Canvas/Chat/Text");
    main.GhostNameField = part<InputField>("/Canvas/Ghost/NameField");
}

void unlockWardrobe(Main& main) {
    main.LockSprite = "lock";
    main.UnLockSprite = "check";
    // Has the same indexes as env1.lockItem. An item without a lock picture on the title stays
    // null and is neither drawn nor counted below.
    main.LockItems.assign(main.env1.lockItem.size(), nullptr);
    for (auto& [name, number] : Data::load("tables/wardrobe_items.json").fields())
        if (ObjectRef lock = findAny("/Canvas/TopMenu/ScrollView/Content/" + name + "/Button/Lock"))
            main.LockItems[size_t(number.asNumber()) - 2] = lock->get<Picture>();
    main.unLockCount = 0;
    for (size_t i = 0; i < main.LockItems.size(); i++) {
        if (!main.LockItems[i]) continue;
        bool unlocked = main.env1.lockItem[i] == 1;
        main.LockItems[i]->icon = unlocked ? main.UnLockSprite : main.LockSprite;
        main.unLockCount += unlocked;
    }
    logNote("UnLock=" + std::to_string(main.unLockCount));
}
}  // namespace

// True on every platform except iOS.
bool Main::caniOS() const { return !iOS; }
// Online play needs a host name as well as a platform other than iOS.
bool Main::hasOnline() { return !iOS && !webHost.empty(); }

namespace {
void applyContentGate(Main& main) {
    if (main.caniOS()) return;
    // Has to run after Awake2, which copies BloodOk from the saved settings and would undo this.
    Main::BloodOk = main.env1.BloodOK2 = false;
    switchOff({"/Onsen2", "/area/onsen", "/area/onsen2", "/area/onsen3", "/Canvas/Move/Button65",
               "/Canvas/Move/Button66", "/Items", "/ShopItems", "/Canvas/TopMenu/Button28",
               "/Canvas/SetupMenu/Button13", "/Canvas/SetupMenu/Button49", "/Canvas/SetupMenu/Button62",
               "/Canvas/SetupMenu/Later"});
    // The house stays, but the hot spring in it is closed.
    if (ObjectRef shutter = findAny("/Onsen/shutter")) shutter->setOn(true);
    // A mission's texts begin at three times its number: mission 4 would begin at entry 12. The
    // first text is emptied in both languages.
    for (int no : {mission::unseen1, mission::unseen5, mission::unseen30})
        main.missionJ[size_t(no) * 3].clear(), main.missionE[size_t(no) * 3].clear();
}

void numberHouses(Main& main) {
    main.myHome.clear();
    size_t no = 0;
    for (ObjectRef building : withTag("House")) {
        // `no` grows only when a building has a house component. For a house, a shed and another
        // house, the shed is put at index 1 and the second house then replaces it there, so a
        // house's number is also its index in myHome.
        main.myHome.resize(no + 1);
        main.myHome[no] = building;  // a building without rooms gets no number of its own
        if (Ref<house> numbered = building->get<house>()) numbered->no = int(no++);
    }
}
}  // namespace

void Main::setVRmode() {
    // An unknown view leaves cameras, sensor and buttons as they are.
    if (vr < usualView || vr > turningView) return;
    // Goggles split the picture, follow the device and hide the pads. The split view keeps the
    // pads and doesn't follow the device; the turning view follows it with a full picture. The
    // usual view has just the pads.
    const bool goggles = vr == gogglesView, split = goggles || vr == splitView,
               turnsWithDevice = goggles || vr == turningView, pads = !goggles;
    if (mainCamera) mainCamera->viewport = {0, 0, split ? 0.5f : 1, 1};
    if (subCamera) {
        // The second camera draws the right half, shifted by 0.3 from the main camera, so the two
        // halves differ as two eyes' views do. In an unsplit view it is switched off.
        subCamera->setOn(split);
        subCamera->setLocalPosition({0.3f, 0, 0});
        if (Ref<Camera> second = subCamera->get<Camera>()) second->viewport = {0.5f, 0, 0.5f, 1};
    }
    input::setGyroscope(turnsWithDevice);
    if (ObjectRef game = findAny("/Canvas/Game")) {
        SetActive(game, "Joypad", pads);
        SetActive(game, "Button2", pads);
    }
    if (!ONOFFUI) return;
    for (const char* button : {"Button4", "Button6", "Button7"}) SetActive(ONOFFUI, button, pads);
    // These two buttons also need online play and the chat setting, so leaving the goggles view
    // doesn't bring them back by itself.
    for (const char* meetsOthers : {"Button8", "Button9"})
        SetActive(ONOFFUI, meetsOthers, pads && hasOnline() && env1.chatOnOff);
    // Comes last because the lines above switch buttons on without regard to UImode.
    if (pads && UImode) setUImode();  // shows fewer parts
}
