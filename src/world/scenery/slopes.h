// Ground that isn't level. Slopes are thin tilted boxes, and people climb stairs as if they were ramps.
#pragma once
#include "engine/scene/component.h"

/// Adds solid ground from `a` up to `b`, both on its surface, as a child of the object.
void addRamp(Object& object, vec3 a, vec3 b, float width);

/// Steps. Straight ones rise along local +z from the object's place; the others turn round half way and come back on
/// the right:
///     "Stairs": {"width": 3.8, "length": 7, "rise": 4.4, "turns": true, "colour": "stone"}
class Stairs final : public Component {
public:
    void read(const Data& data) override;
};

/// A pool: walls, a floor that may slope toward +z, steps on the far side and water on top.
///     "Basin": {"size": [15, 26], "depth": [0.9, 1.4], "water": -0.3, "steps": 2}
/// A pond has the same depth everywhere. Instead of walls it has banks of the width "bank", where people can wade or
/// ride out.
class Basin final : public Component {
public:
    void read(const Data& data) override;
};

/// A hillside as wide as `x`, given by heights along z. Snow lies on its piste only.
///     "Hill": {"x": [-118, -58], "profile": [[150, 0.3], [262, 42]], "gullies": [...], "piste": [-104, -77]}
class Hill final : public Component {
public:
    void read(const Data& data) override;
    /// The yaw that leads from a place on the hill down the slope.
    float downhill(vec3 from) const;

private:
    vec2 piste_{0};
};

/// Ground that falls along z, as wide as the world: the beach, and the floor of the sea.
///     "Shore": {"x": [-600, 600], "profile": [[-200, 0], [-212, -2.2], ...]}
class Shore final : public Component {
public:
    void read(const Data& data) override;
};

/// A collider with the shape of a builder's mesh, for things that can't be put together from boxes:
///     "SolidMesh": {"mesh": "water slides"}
class SolidMesh final : public Component {
public:
    void read(const Data& data) override;
};
