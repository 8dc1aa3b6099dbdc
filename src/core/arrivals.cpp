// Dangerous newcomers: zombies, every hour or all at once, and masked killers.
#include "character/character.h"
#include "core/main_manager.h"
#include "core/steps.h"
#include "costume/outfits.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "world/landmarks.h"

namespace {
void zombieArrives(Main& main, int type, vec3 pos, float spread) {
    main.spawn(type);
    // The code relies on spawn adding the new person at the end of chcc.
    Character& newcomer = *Main::chcc.back();
    // getStartPos below is given the object itself, so it has to stand at pos before the offset is
    // sought.
    newcomer.object().setPosition(pos);
    newcomer.hungry = randomFloat(0, 30);
    newcomer.urine = 0;
    newcomer.height = 1;
    newcomer.hp = newcomer.hpMax = randomFloat(50, 100);
    newcomer.money = randomInt(250, 599);
    newcomer.object().setPosition(pos + Main::getStartPos(newcomer.object(), spread));
}
}  // namespace

void zombieWave(Main& main) {
    if (Main::ZombieSpawn <= 0 || main.noZombie) return;
    int alive = 0;
    for (const Ref<Character>& who : Main::chcc) alive += who && !who->isDead && isBornZombie(who->type);
    const int most = std::min(3 * main.day + 5, 20);
    // Tops up to a limit that grows by 3 a day until it reaches 20. On day 1 it is 8: with 6 alive
    // and ZombieSpawn at 4, only 2 come. At or above the limit, the loop doesn't run.
    for (int i = std::min(Main::ZombieSpawn, most - alive); i > 0; i--)
        if (ObjectRef place = chance(0.3f) ? main.SpawnZ : main.SpawnZ2)
            zombieArrives(main, main.caniOS() && chance(0.3f) ? zombieGirl : zombie, place->position(), 1.5f);
}

void Main::spawnZombies(int num, vec3 pos) {
    if (noZombie) return;
    // The limit of zombieWave doesn't apply here.
    for (int i = 0; i < num; i++) zombieArrives(*this, zombie, pos, 2);
}

Routine<> Main::spawnJason() {
    constexpr int most = 5;
    if (JasonCount >= most) co_return;
    // Counted before the wait below, so that overlapping calls get different numbers from 0 to 4.
    // The number also chooses the hair.
    const int number = JasonCount++;
    if (Ref<Character> player = person(playerNo)) player->playSound(se46);
    spawn(killer);
    Ref<Character> newcomer = chcc.back();
    if (ObjectRef place = landmark(main2, mark::freeTimeSpots + size_t(randomInt(0, 3))))
        newcomer->object().setPosition(place->position());
    newcomer->height = 1.1f;
    newcomer->sex = 1;
    newcomer->cosNo = 12;
    newcomer->hairNo = newcomer->hairColor = number;
    newcomer->hp = newcomer->hpMax = randomFloat(500, 600);
    newcomer->money = 2000;
    newcomer->targetNo = playerNo;
    co_await seconds(0.2);
    // The newcomer may have been removed during the wait.
    if (!newcomer) co_return;
    dressAnew(*newcomer);
    newcomer->object().setLocalSize(vec3(newcomer->height));
}
