// Ground that isn't level. A slope is a thin box that lies aslant: people climb stairs as if they were ramps.
#pragma once
#include "engine/scene/component.h"

/// Solid ground from `a` up to `b`, both points of its surface, on a child of the object.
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
/// A pond, as deep everywhere, has banks in place of walls, as wide as "bank", and whoever falls in wades or rides out.
class Basin final : public Component {
public:
    void read(const Data& data) override;
};

/// A hillside as wide as `x`, given by heights along z. Snow lies on its piste only.
///     "Hill": {"x": [-118, -58], "profile": [[150, 0.3], [262, 42]], "gullies": [...], "piste": [-104, -77]}
class Hill final : public Component {
public:
    void read(const Data& data) override;
    /// From any place on it down the piste, as a compass.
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

/// Solid where a builder's mesh is, for what can't be put together from boxes:
///     "SolidMesh": {"mesh": "water slides"}
class SolidMesh final : public Component {
public:
    void read(const Data& data) override;
};
