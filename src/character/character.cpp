/*
 * Prepares people for play and looks them up by slot. Creation stores the game manager and the
 * landmarks, and the start relies on both: it sets the kind flags, sizes the distance list, finds
 * the places a person uses, prepares player and body, and last starts a first activity, which
 * depends on those flags.
 */
#include "character/character.h"

#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "world/landmarks.h"

static ComponentType<Character> type("Character");

Ref<Character> person(int slot) {
    // The range is tested before the cast, so -1 never turns into a huge unsigned index.
    return slot >= 0 && slot < int(Main::chcc.size()) ? Main::chcc[size_t(slot)] : nullptr;
}

bool Character::isTeacher(int type0) { return isStaff(type0) || type0 == sakura; }

int Character::getMyClassNo(int no2) { return Main::getMyClassNo(no2); }
bool Character::Random(float val) { return Main::Random(val); }

ObjectRef Character::getLocker(int no2) {
    Ref<Character> who = person(no2);
    if (!who) return nullptr;
    // Locker names count from 1 and end at 55: slot 0 gets locker1, and all slots from 54 up share
    // locker55.
    if (!who->sex) return find("/SCHOOL_ALL/lockers/locker" + std::to_string(std::min(no2, 54) + 1));
    constexpr int owners[] = {2, 7, 14, 22, 30, 45};
    // The place in the list picks the locker: slot 14 has index 2 and gets locker3. A slot that
    // isn't listed gives index 6, so locker7 is looked up.
    auto owner = std::find(std::begin(owners), std::end(owners), no2) - std::begin(owners);
    return find("/SCHOOL_ALL/Menslockers/locker" + std::to_string(owner + 1));
}

void Character::onCreate() {
    main = gameManager();
    if (ObjectRef landmarks = find("/Main2")) main2 = landmarks->get<Main2>();
}

namespace {
/// The first activity of a new person. Most wait for the timetable.
int firstActivity(const Character& who) {
    if (who.zomFlag) return who.type == zombieGirl ? st::zombie2 : st::zombie;
    switch (who.type) {
        case crowd:
        case crowd2:
        case sakura:
            return st::freetime;
        case killer:
            return st::jason;
        case naoko:
            return who.no == slot::clothesClerk ? st::clothes : st::cafeMaid;
        default:
            return st::none;
    }
}
}  // namespace

void Character::onStart() {
    killerFlag = type == killer;
    zomFlag = isBornZombie(type);
    distCache.assign(Main::chcc.size(), farAway);
    // A list that is long enough keeps its ratings; a shorter one is reset to zeros as a whole.
    if (!zomFlag && reputation.size() < size_t(Main::maxPlayer)) reputation.assign(size_t(Main::maxPlayer), 0);

    rb = object().get<Body>();
    cc = object().get<Mover>();
    audioSource = object().get<SoundSource>();
    LR = object().get<Line>();
    findHaunts();
    if (isPlayer(*this)) startPlayer();
    setupNPC();

    // Only the first few people may talk at once. The others wait, staff longest.
    timer2 = float(randomInt(10, 29));
    // A drawn 20 becomes 0 for slots below 4 and 60 for other staff.
    if (no < 4)
        timer2 = 0;
    else if (isStaff(type))
        timer2 *= 3;
    timerFast = randomFloat(0, 0.4f);
    personalSpace();

    // The dead have a body by now, but leave before a first activity could start.
    if (isDead) {
        stopAll();
        if (anim) anim->setEnabled(false);
        return;
    }
    if (anim && zomFlag) anim->set("Zombie", true);
    // The state must be set first, because `newGoal` starts whatever it names.
    if (int first = firstActivity(*this); first != st::none) {
        state = first;
        newGoal();
    }
}

void Character::findHaunts() {
    principalDesk = find("/School/TeacherRoom/Chair (6)");
    home = find("/WayPoint/home");
    dress = find("/WayPoint/myDress");
    spawnp = landmark(main2, mark::schoolArrival);
    nurse = find("/WayPoint/nurse");
    nurse2 = find("/WayPoint/nurse2");
    nurse3 = find("/WayPoint/nurse3");
    nurse4 = find("/WayPoint/nurse4");
    ball = find("/ball");
    ball2 = find("/ball2");
    ball3 = find("/ball3");
    drink = find("/SCHOOL_ALL/RESTAURANT/cold");
    drink2 = find("/SCHOOL_ALL/RESTAURANT/cold2");
    drink3 = find("/SCHOOL_ALL/RESTAURANT/cold3");
    drink4 = find("/Beach/cold");
    shop = find("/School/shop2");
    toilet03 = find("School/Toilet/Toilet03");
    mainCamera = Camera::main();
    if (mainCamera) cameraTransform = mainCamera->object();
}
