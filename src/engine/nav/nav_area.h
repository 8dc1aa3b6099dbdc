// Components for scene files that say who may walk where.
#pragma once
#include "engine/nav/ground.h"
#include "engine/scene/object.h"

/// A box whose ground only planned walks enter, such as water or a stage. With `closed`, nobody enters it. With `home`,
/// people only enter it if they want to go there, as at the doors of a home.
///     "NavArea": {"box": [20, 4, 10], "at": [0, 1, 0], "closed": true}
///     "NavArea": {"box": [2, 1, 2], "home": true}
class NavArea final : public Component {
public:
    vec3 size{1}, centre{0};
    bool closed = false, home = false;
    void read(const Data& data) override;
};

/// Says what the colliders of an object, and of everything below it, are to people who walk.
///     "NavShape": "nothing"   a door, a curtain: people walk through it
///     "NavShape": "ground"    a ramp, a gangway: people walk on it, and below it
///     "NavShape": "solid"     a seat, a parked car: items and things with a Body are no obstacles otherwise
class NavShape final : public Component {
public:
    nav::Use use = nav::Use::nothing;
    void read(const Data& data) override;
};
