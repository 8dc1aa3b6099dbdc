// Starts a game from the title: creates the remaining people with their desks and looks, and prepares the world. This
// happens behind the loading panel, a few people in each frame.
#include "character/clubs.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "costume/occasions.h"
#include "costume/outfits.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/input/input.h"
#include "engine/render/effects.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/missions.h"
#include "ui/texts.h"
#include "world/games/cards.h"
#include "world/rides/traffic.h"

namespace {
void enrol(Main& main, int no);
void hangGondolas(Main& main);

/// Kinds of people after the class teachers, in the order of their slots.
constexpr int specialCast[] = {clerk,   principal, nurse,   crowd, crowd2,      naoko, naoko,      badBoy,  reimu,
                               badGirl, lecturer,  badGirl, naoko, hairdresser, naoko, standClerk, student, student};
// Spreads the work of both loops in StartSpawns(): they wait for a new frame before persons 0, 6,
// 12 and so on.
constexpr int peopleAFrame = 6;

// The animals of one model; low and high bound the height at which each of them is placed.
struct Herd {
    const char* model;
    int count;
    float low, high;
};
constexpr Herd seaAnimals[] = {{"foods/Tuna", 6, -1.5f, -1.2f},
                               {"foods/Shark", 3, -1.3f, -0.9f},
                               {"foods/Orca", 2, -1.3f, -0.9f},
                               {"foods/Dolphin", 4, -1.0f, -0.85f},
                               {"foods/Turtle", 2, -1.3f, -0.9f}};

void makeSeaAnimals() {
    for (const Herd& herd : seaAnimals)
        for (int i = 0; i < herd.count; i++) {
            float x = randomFloat(-200, 50), y = randomFloat(herd.low, herd.high), z = randomFloat(-478, -267);
            create(herd.model, vec3(x, y, z));
        }
}

/// How to walk, for the player's device. On a touch screen the stick appears only under the thumb.
std::string howToWalk() {
    // With a gamepad the message has no walking hint and starts directly with the line about the
    // goals.
    if (input::lastUsed() == input::Device::gamepad) return {};
    if (input::playsOnScreen())
        return words("画面の左側をドラッグで歩き、右側で見回せます。\n",
                     "Drag on the left: walk. On the right: look.\n");
    return filled(
        words("{keys}で歩き、マウスか矢印キーで見回せます。\n", "{keys}: walk. Mouse or arrows: look round.\n"),
        {{"keys", input::walkingKeys()}});
}

/// Shows the player's first words once the player can be seen and the day has begun.
Routine<> sayFirstWords(Main& main, Ref<Character> player, std::string words) {
    constexpr float lookRound = 1;
    while (!main.loadComplete3) co_await nextFrame();
    // Leaves the player a moment to look round after the loading panel has gone.
    co_await seconds(lookRound);
    // The state is checked only after the wait: by then the player may be busy or already have
    // words over their head, which must not be replaced.
    if (player && isFree(*player) && player->fukidasi->text().empty()) player->showTalkText(words);
}

void greet(Main& main, Character& player, int playCount) {
    // This limit also protects the index into the three first words below: counts 1 to 3 give
    // entries 0 to 2, and count 0 gets only the message.
    if (playCount > 3) return;
    player.showMessage(howToWalk() + words("星は目標、歩く人は移動。\n「？」を押すと遊び方のヒントが表示されます",
                                           "Star: your goals. Walker: where to go.\nQuestion mark: what to do"));
    const std::string first[] = {words("褒めたら\n仲良くなるよ", "Hello"), words("プレゼントで\n好感度アップ!", ""),
                                 words("私の教室は2階\n席は一番前の右端か", "")};
    if (playCount > 0) main.start(sayFirstWords(main, &player, first[playCount - 1]));
}
/// Everybody starts with the lowest picture quality. If the graphics card draws every frame, this tells the player
/// about the better ones.
Routine<> tellOfQuality(Main& main) {
    co_await seconds(40);
    // Compares two counters over five seconds instead of trusting a single moment. If 300 frames
    // pass and only 299 are drawn, the card is already at its limit and the player hears nothing.
    const long drawn = screen::framesDrawn(), frames = frameNumber();
    co_await seconds(5);
    if (main.env1.quality > 0 || screen::byProcessor() || screen::framesDrawn() - drawn < frameNumber() - frames)
        co_return;
    // Looked up only now, because the player's slot may have changed or emptied during the 45
    // seconds.
    if (Ref<Character> player = person(main.playerNo))
        player->showMessage(words("設定の「画質」を上げると、景色がもっときれいになります",
                                  "The world can look better:\nraise the quality in the settings"));
}
}  // namespace

void Main::afterLookingAd() {
    if (!isTopMenu) return;  // a game can only be started once
    Ref<Character> player = person(playerNo);
    if (!player) return;
    greet(*this, *player, env1.playCount);
    // Counts 0 and 1 start at the spawn point, later games at home. If the place is missing, the
    // player stays where they are.
    if (ObjectRef start = find(env1.playCount > 1 ? "/WayPoint/home" : "/WayPoint/SpawnP"))
        player->object().setPose(start->position(), start->rotation());
    if (loadGameMode == 0 && isForBathOrBed(*player, player->cosNo)) {  // an older version allowed this choice
        player->setSchoolUniform();
        // Must go back into the settings too: lookLikePupil() copies the outfit from there, and
        // envSave() below stores it.
        env1.cosNo = player->cosNo;
    }
    if (ObjectRef label = player->object().findNamed("StatusText", true)) label->setOn(true);
    if (ObjectRef behind = find("/Title")) behind->setOn(false);
    SetActive(canvas, "TopMenu", false);
    SetActive(canvas, "Game", true);
    pause = false;
    // From here on a second call returns at the top, so the cast can't be created twice.
    isTopMenu = false;
    setVRmode();
    envSave();
    start(StartSpawns());
    if (env1.playCount <= 3 && !drawsNothing()) start(tellOfQuality(*this));
}

// Works in two passes: first everybody is created, then they get looks, names and desks. The
// second pass relies on the first, because the rank of a squad member depends on the neighbouring
// slots. The saved game is loaded only when the whole cast is there.
Routine<> Main::StartSpawns() {
    SetActive(canvas, "LOADING", true);
    gameInit();

    // Fills the slots from chIndex up to the first teacher with students. chIndex must not be
    // beyond TeacherStartNo, as a negative difference would become a huge size.
    std::vector<int> kinds(size_t(TeacherStartNo - chIndex), student);
    kinds.insert(kinds.end(), size_t(classMax), classTeacher);
    kinds.insert(kinds.end(), std::begin(specialCast), std::end(specialCast));
    // Two more than the setting, because the first two of the squad only guard the post. With
    // polMax 3, five are created: two guards, the captain and two others.
    if (caniOS() && env1.polMax > 0) kinds.insert(kinds.end(), size_t(env1.polMax) + 2, sakura);
    for (size_t i = 0; i < kinds.size(); i++) {
        if (i % peopleAFrame == 0) co_await nextFrame();
        spawn(kinds[i]);
    }
    setStudentChairs();

    for (int s = 0; s < int(ch.size()); s++) {
        if (s % peopleAFrame == 0) co_await nextFrame();
        if (!person(s)) continue;
        // People up to the player's slot keep the looks they already have.
        if (s > playerNo) setFirstLook(s);
        // Follows setFirstLook(), so for everyone but the player the name, hair, eyes, glasses and
        // club from the lists replace what was drawn there.
        enrol(*this, s);
        if (s != playerNo) person(s)->setSchoolUniform();
        // Remembers the hair and outfit to go back to. This has to come after the uniform, or the
        // earlier outfit would be remembered.
        person(s)->hairUndoNo = person(s)->hairNo;
        person(s)->cosUndoNo = person(s)->cosNo;
    }
    co_await nextFrame();
    // Prepares the yukata during loading: cutting it later, at the shrine, would stop the game for a moment.
    for (int model : {build::usualInDress, build::slimInDress})
        create(NewModelName(model, dresses::yukata) + "noRagNPC")->destroy();

    // Indexed by club number; -1 means no leader. Entry 0 stays -1, since the loop starts at club
    // 1, and a short list in the roster leaves the remaining clubs without one.
    leaders.assign(10, -1);
    std::vector<Data> captains = Data::load("tables/roster.json").field("leaders").list();
    for (size_t club = 1; club < std::min(leaders.size(), captains.size()); club++) {
        leaders[club] = int(captains[club].asNumber());
        if (Ref<Character> leader = person(leaders[club])) leader->isArmBand = true;
    }
    // Sends two people to the restroom and the canteen early, so that not everybody goes there at the same time.
    if (Ref<Character> one = person(15)) one->urine = 85;
    if (Ref<Character> one = person(16)) one->hungry = 85;

    if (env1.quality > 0) makeSeaAnimals();
    // Modes 2 and 3 load with the numbers 1 and 2.
    if (loadGameMode == 2 || loadGameMode == 3) playLoad(loadGameMode - 1);
    if (noZombie)
        for (size_t s = 0; s < ch.size(); s++)
            if (chcc[s] && (chcc[s]->type == zombie || chcc[s]->type == zombieGirl)) {
                // Both lists are emptied at this slot but keep their length, so everybody else's
                // number stays valid. Loops over the cast must expect such gaps.
                destroy(ch[s]);
                ch[s] = nullptr;
                chcc[s] = nullptr;
            }
    if (ObjectRef roads = find("/CarAI"))
        if (Ref<CarAI> traffic = roads->get<CarAI>()) traffic->makeCars();
    hangGondolas(*this);

    // Releases sayFirstWords(), which waits for this flag, so it may be set only when people and
    // world are ready.
    loadComplete3 = true;
    SetActive(canvas, "LOADING", false);
    showSaveWarning();
    payWhatWaits(*this);
    loadKagu();
}

namespace {
// Gives a student their name and looks from the roster, a desk and a bag.
void enrol(Main& main, int no) {
    Character& one = *person(no);
    const size_t s = size_t(no);
    // The lists hold one, two or three entries per person. For person 4 the names are at 8 and 9,
    // and rev, glasses and club at 12, 13 and 14. Only the length of hairNo is checked, so the
    // other lists must be long enough to match it.
    if (!isPlayer(one) && s < main.hairNo.size()) {
        one.fname = main.nameNo[2 * s], one.lname = main.nameNo[2 * s + 1];
        one.hairNo = main.hairNo[s];
        one.hairColor = main.hairEyeColor[2 * s], one.eyeColor = main.hairEyeColor[2 * s + 1];
        one.rev = main.revMeganeClubNo[3 * s] == 1;
        one.megane = main.revMeganeClubNo[3 * s + 1], one.clubNo = main.revMeganeClubNo[3 * s + 2];
    }
    // Needs the final club number, so it comes after the lists have been read.
    belongTo(one, one.clubNo);
    one.UpdateStatusName();

    ObjectRef seat = main.getMyDesk(no);
    if (one.type == classTeacher) main.SetTeacherDesk(seat);
    if (one.type != student) return;
    main.SetDeskChair(seat, no);
    if (isPlayer(one)) {
        if (!one.playerTorso) one.setupNPC();
    } else if (isAlive(one)) {
        // Four in five carry item 1, the others item 2. The same object is both the bag and the
        // thing in the second hand.
        one.myBag = one.holdItem2 = create(main.gameItems[chance(0.8f) ? 1 : 2], one.object());
        one.isItemHave2 = 14;
        one.itemEquipTorso(one.myBag);
    }
}
}  // namespace

void Main::gameInit() {
    trumpGame = object().get<trump>();
    // Finds a picture on the canvas and hides it until it is needed. The result is null if the
    // object or its picture doesn't exist.
    auto frame = [](const char* path) {
        ObjectRef found = findAny(path);
        Ref<Picture> picture = found ? found->get<Picture>() : nullptr;
        if (picture) picture->setEnabled(false);
        return picture;
    };
    SmartPhoneFrame = frame("/Canvas/Game/SmartPhone");
    ScopeFrame = frame("/Canvas/Game/Scope");
    for (size_t i = 0; i < freeSeat.size(); i++)
        freeSeat[i] = find("/School/FreeSeat/Chair (" + std::to_string(i) + ")");
    waypoint.assign(15, nullptr);
    for (size_t i = 0; i < waypoint.size(); i++) waypoint[i] = find("/Waypoint/ (" + std::to_string(i) + ")");
    Toilet01Pos = find("/School/Toilet/Toilet01");
    Toilet02Pos = find("/School/Toilet/Toilet02");
    CafeChair = withTag("CafeChair");
    CafeFood = withTag("CafeFood");
    CafeFood2 = withTag("CafeFood3");
    LightOff();

    // Both lists grow together, so the same index gives the long and the short hand of one clock.
    // Clearing them first keeps a repeated call from adding every clock twice.
    ClockLong2.clear(), ClockShort2.clear();
    for (ObjectRef hands : withTag("CLOCK")) {
        ClockLong2.push_back(hands->childNamed("long"));
        ClockShort2.push_back(hands->childNamed("short"));
    }
}

namespace {
void hangGondolas(Main& main) {
    constexpr int count = 12;
    main.kanranAxis = find("/Amusument/KanranSha/hasira/axis");
    main.kanranAxisAngle = 0;
    // Sized before the check for the axle, so that an index from 0 to 11 is valid even in a world
    // without the wheel.
    main.kanranGondra.assign(count, nullptr);
    main.kanranGondraRideCount.assign(count, 0);
    if (!main.kanranAxis) return;
    main.kanranRest = main.kanranAxis->localRotation();
    for (int k = 0; k < count; k++) {
        // Twelve arms stand 30 degrees apart; arm 3, for example, is at 90.
        float angle = 360.f / count * float(k);
        ObjectRef arm = create("flame", main.kanranAxis);
        arm->setLocalPose({0.03f, 0.117f, -0.14f}, euler(0, 0, angle));
        if (ObjectRef gondola = Main::FindDeep(arm, "FerrisWheel")) {
            // Turns the gondola back by the angle of its arm, so that it hangs upright: 90 degrees
            // for arm 3, then -90.
            gondola->setLocalRotation(euler(0, 0, -angle));
            main.kanranGondra[size_t(k)] = gondola;
        }
    }
}
}  // namespace
