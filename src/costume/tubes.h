// Bodies, clothes and hair are made of sheets: grids of points, open like a strand of hair or closed like a sleeve.
#pragma once
#include "engine/animation/skeleton.h"
#include "engine/render/figures/fingers.h"
#include "engine/render/mesh.h"

/// What the colours of a material are for. The face slot has the skin. The costume slot has three colours for each
/// garment: main, second and accent.
namespace colour {
enum OfFace : uint8_t { skin, brows, eyes };
enum OfWear : uint8_t {
    top,
    topSecond,
    topAccent,
    bottom,
    bottomSecond,
    bottomAccent,
    socks,
    shoes,
    extra,
    extraSecond,
    extraAccent,
    under  ///< the sports suit below all other clothes
};
enum OfHair : uint8_t { hair, tie, shade };  ///< a shade of 0 is made from the hair's colour
}  // namespace colour

/// Binds a point to two bones or to one. Bones can come from either of the two enums.
template <class A, class B>
Grip grip(A a, B b, float weightOfA) {
    return {uint8_t(a), uint8_t(b), weightOfA};
}
template <class A>
Grip grip(A a) {
    return {uint8_t(a), uint8_t(a), 1};
}

/// A mesh being built, with the measures of the body it's for and its level of detail.
struct Making {
    explicit Making(const Measures& measures, int detail = 0) : m(measures), detail(detail) {}
    Measures m;
    int detail;  ///< 0 near, 1 middle, 2 far
    uint8_t faceSlot = 0, wearSlot = 1;
    bool bare = true;  ///< adds the skin of arms and legs where it shows; clothes that are worn over a body have none
    Mesh mesh;

    Paint skin(Surface surface = Surface::skin) const { return paint(colour::skin, surface, faceSlot); }
    Paint cloth(uint8_t colour, Surface surface = Surface::plain) const { return paint(colour, surface, wearSlot); }
    static Paint paint(uint8_t colour, Surface surface, uint8_t slot) {
        return {.surface = surface, .palette = uint8_t(colour + 1), .slot = slot};
    }
};

Vertex makePoint(vec3 position, vec3 paint, Grip grip, Paint look, float shade = 0, float style = 0);

struct Sheet {
    int rows, columns;
    bool closed;  ///< the last column joins the first
    std::vector<Vertex> points;
    Sheet(int rows, int columns, bool closed)
        : rows(rows), columns(columns), closed(closed), points(size_t(rows * columns)) {}
    Vertex& at(int row, int column) { return points[size_t(row * columns + column)]; }
    int beside(int column, int step) const {
        int next = column + step;
        return closed ? (next + columns) % columns : std::clamp(next, 0, columns - 1);
    }
    void findNormals();
    void addTo(Mesh& mesh) const;
};

/// One cross-section of a tube: half width, and how far it reaches to the front and to the back.
struct Ring {
    vec3 centre;
    float side, front, back;
    Grip grip;
    float shade = 0;
};

struct TubeStyle {
    int sides;
    Paint paint;
    vec3 front = {0, 0, 1};
    float unit = 0.1f;   ///< metres that count as 1 in the pattern
    float pleats = 0;    ///< every second column stands out by this share, growing towards the start
    float flat = 0;      ///< 0 round, towards 1 flatter in front and at the sides
    bool level = false;  ///< rings stay horizontal instead of turning with the path
    float style = 0;     ///< variant of the pattern, see figures/cloth_glsl.cpp
};

/// Adds a tube and returns the index of its first vertex, so that the caller can change the tube.
size_t addTube(Making& making, const std::vector<Ring>& rings, const TubeStyle& style);
int sidesFor(int sides, int detail);
