// Animals: pets that follow whoever calls them, the house cat, the goats of the farm.
#pragma once
#include "engine/scene/component.h"

class Animator;
class Main;
class SoundSource;

/// A pet, an object called "animal".
///     "Animal": {"type": 2}
class animal final : public Component {
public:
    int type = 0;   ///< 0 cat, 1 goat, 2 dog
    ObjectRef obj;  ///< its body
    Ref<Animator> anim;
    Ref<SoundSource> audioSource;
    int goalNo = -1;  ///< slot of whom it follows, -1 nobody
    vec3 goalPos{0};
    bool isGoal = false;   ///< arrived, or told to stop
    bool isGoal2 = false;  ///< the way ended before
    bool wait = false;     ///< it is being carried
    float speed = 1;
    ObjectRef holdItem;  ///< what it carries in its mouth
    void onStart() override;
    void read(const Data& data) override;
};

/// The cat of the player's house, "/cat".
class cat final : public Component {
public:
    Ref<Main> main;
    ObjectRef mesh;  ///< its body
    Ref<Animator> anim;
    Ref<SoundSource> audioSource;
    ObjectRef goal;  ///< whom it follows, or nobody
    vec3 goalPos{0}, goalBias{0}, homePos{0};
    bool isGoal = true;
    float distOwn = 0, distHome = 0;  ///< metres to the player, and to its home
    void onStart() override;
};

/// A goat that grazes.
class Goat final : public Component {
public:
    Ref<Animator> anim;
    float hp = 30, hpMax = 30;
    float speed = 1, timer = 0;
    vec3 goal{0};
    ObjectRef esa;  ///< the feed that it is after
    int state = 0;  ///< 0 wanders, 1 has seen feed, 2 is after it, 3 dead
    void onStart() override;
};

/// How far a goat smells feed: a zone round it.
class esa final : public Component {
public:
    Ref<Goat> goat;
    void onStart() override;
};
