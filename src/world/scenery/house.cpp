#include "world/scenery/house.h"

#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "core/steps.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/homes.h"
#include "npc/requests.h"

namespace {
ComponentType<house> houses("House");

constexpr float floorBelow = 0.4838f;

/// The game manager, if it is the player who touches the zone of the rooms. The house's walls report touches, too.
Ref<Main> mainOfPlayer(const Touch& touch) {
    if (!touch.mine || !touch.mine->trigger) return nullptr;
    Ref<Character> who = touch.otherObject ? touch.otherObject->getAbove<Character>() : nullptr;
    return who && isPlayer(*who) ? who->main : nullptr;
}

/// Scatters two things on the floor, a few steps inside, and sometimes a coin.
void scatterFinds(Main& main, const Object& room) {
    constexpr int firstFind = 13, lastFind = 38;
    auto place = [&] {
        return room.toWorld({randomFloat(-1.2f, 1.2f), randomFloat(0.3f, 0.6f), randomFloat(-2.6f, -1)});
    };
    if (chance(0.3f)) main.dropCoin(randomFloat(50, 149), place());
    for (int i = 0; i < 2; i++) {
        const size_t find = size_t(randomInt(firstFind, lastFind));
        if (find < main.gameItems.size() && !main.gameItems[find].empty())
            create(main.gameItems[find], place(), room.rotation());
    }
}

/// Brings the owner into the house if they have gone home for the night, while its room exists.
Routine<> expectOwner(int owner, ObjectRef room) {
    for (bool isLate = false; room; isLate = true) {
        if (Ref<Character> who = person(owner); who && who->isExit && !who->isDead && !who->isLeftOut) {
            bringBack(*who);
            const ObjectRef place = room->findNamed("chair01");
            who->object().setPosition((isLate || !place ? room : place)->position());
            send(*who, st::home);
        }
        co_await seconds(1);
    }
}
}  // namespace

void house::onTouch(const Touch& touch) {
    Ref<Main> main = mainOfPlayer(touch);
    if (!main || main->inRoom) return;
    main->inRoom = true;
    destroy(main->targetRoom);
    main->targetRoom = create(no % 2 ? "room2" : "room", object());
    main->targetRoom->setLocalPose({0, -floorBelow, 0}, quat(1, 0, 0, 0));
    if (std::exchange(first, false)) scatterFinds(*main, *main->targetRoom);
    if (const int owner = homes::townHouses + no; owner < homes::outOfTown) start(expectOwner(owner, main->targetRoom));
}

void house::onTouchEnd(const Touch& touch) {
    Ref<Main> main = mainOfPlayer(touch);
    if (!main || !main->inRoom || !main->targetRoom || main->targetRoom->parent() != object()) return;
    main->inRoom = false;
    destroy(main->targetRoom);
    main->targetRoom = nullptr;
}
