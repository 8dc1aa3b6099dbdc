// Animals: pets that follow their caller, the house cat, the goats of the farm, and sea animals.
#pragma once
#include "engine/scene/component.h"
#include "world/animals/trail.h"

class Animator;
class Character;
class Main;
class SoundSource;

/// A pet, an object called "animal".
///     "Animal": {"type": 2}
class animal final : public Component {
public:
    int type = 0;   ///< 0 cat, 1 goat, 2 dog
    ObjectRef obj;  ///< the pet's body
    Ref<Animator> anim;
    Ref<SoundSource> audioSource;
    int goalNo = -1;    ///< slot of the person it follows, -1 nobody
    bool wait = false;  ///< true while somebody carries it
    float speed = 1;
    ObjectRef holdItem;  ///< what it carries in its mouth

    void call(int owner);  ///< follows this person from now on; -1: strolls by itself
    void carry(int no2);
    void drop(int no2);
    void lieOnHands(const Character& who);  ///< lays the pet in the arms of its carrier
    void onStart() override;
    void onFrame() override;
    void read(const Data& data) override;

private:
    void accompany(Character& owner);
    void take(Character& owner, Object& thing);
    void letGo();
    void walkAnim(float pace);
    void eatAnim();
    Trail trail;
    vec3 home{0};        ///< middle of its strolls
    ObjectRef meal;      ///< disappears when the timer is over
    float timer = 0;     ///< seconds left of a rest or meal
    float research = 0;  ///< seconds until it looks for a new path
    int tries = 0;
};

/// The cat of the player's house, "/cat".
class cat final : public Component {
public:
    Ref<Main> main;
    ObjectRef mesh;  ///< the cat's body
    Ref<Animator> anim;
    Ref<SoundSource> audioSource;
    ObjectRef goal;  ///< the person it follows, if any
    vec3 goalPos{0}, goalBias{0}, homePos{0};
    bool isGoal = true;
    float distOwn = 0, distHome = 0;  ///< metres to the player, and to its home
    void onStart() override;
    void onFrame() override;

private:
    Routine<> stateCat();
    void mew();
    Trail trail;
    float timer2 = 3;  ///< seconds until it checks where the player is
};

/// A goat that grazes.
class Goat final : public Component {
public:
    enum State { grazes, smells, hurries, dead };
    Ref<Animator> anim;
    float hp = 30, hpMax = 30;
    float speed = 1, timer = 0;  ///< timer: seconds left of a pause or a meal
    vec3 home{0};
    ObjectRef esa;  ///< the feed it goes for
    int state = grazes;
    void getDamage(float damage, vec3 at);
    void onStart() override;
    void onFrame() override;

private:
    void show(const char* movement);
    void stroll();
    void chase();
    void eat();
    void finishMeal();
    Trail trail;
    bool eats = false;
};

/// The zone in which a goat smells feed.
class esa final : public Component {
public:
    Ref<Goat> goat;
    void onStart() override;
    void onTouch(const Touch& touch) override;
};

/// An animal that swims off the beach. People can hold it like a thing; thrown back, it swims on.
class fish final : public Component {
public:
    float speed = 1, timer = 0.3f;
    void onStart() override;
    void onFrame() override;

private:
    Trail trail;
};
