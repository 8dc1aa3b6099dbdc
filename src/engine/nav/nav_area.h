// Words for scenes that say who may walk where.
#pragma once
#include "engine/nav/ground.h"
#include "engine/scene/object.h"

/// A box whose ground only planned walks enter (water, a stage), or nobody; or nobody on the way to somewhere else, as
/// at the doors of a home.
///     "NavArea": {"box": [20, 4, 10], "at": [0, 1, 0], "closed": true}
///     "NavArea": {"box": [2, 1, 2], "home": true}
class NavArea final : public Component {
public:
    vec3 size{1}, centre{0};
    bool closed = false, home = false;
    void read(const Data& data) override;
};

/// What the colliders of an object, and of everything below it, are for those who walk.
///     "NavShape": "nothing"   a door, a curtain: they are no hindrance
///     "NavShape": "ground"    a ramp, a gangway: one walks on it, and below it
///     "NavShape": "solid"     a machine, a parked car: items and things with a Body are no hindrance otherwise
///     "NavShape": "avoid"     a seat: one walks round it, and to it
class NavShape final : public Component {
public:
    nav::Use use = nav::Use::nothing;
    void read(const Data& data) override;
};
