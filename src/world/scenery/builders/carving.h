// Rooms cut out of solid blocks. Whatever is not room, doorway or window is wall, floor or ceiling: walls have their
// thickness by themselves, meet without gaps, and two rooms can't disagree about the wall between them.
#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/maths.h"

struct Box {
    vec3 low, high;
    bool contains(vec3 p) const {
        return p.x > low.x && p.x < high.x && p.y > low.y && p.y < high.y && p.z > low.z && p.z < high.z;
    }
};

class Carving {
public:
    /// What a piece of space is; numbers from `firstSpace` on are spaces that were cut out.
    enum Kind : int16_t { outside, solid, firstSpace };

    void addBlock(const Box& box) { volumes_.push_back({box, solid, false}); }
    /// Later ones win. What can be `passed` has no collider; windows can't.
    int16_t cut(const Box& box, bool passed = true);
    /// Faces are divided at this height, so that a wall can wear two colours.
    void divideAt(float height) { heights_.push_back(height); }

    /// A face between wall and air, and its look: any number that the caller chose.
    struct Face {
        int axis;    ///< 0, 1 or 2: x, y or z
        float side;  ///< +1 or -1: where it looks along that axis
        vec3 low, high;
        int look;
    };
    /// Asks for the look of each face by the space before it, its axis, side and middle; faces of one look are joined
    /// to large ones. A negative look is left out.
    using Look = std::function<int(int16_t space, int axis, float side, vec3 middle)>;
    std::vector<Face> faces(const Look& look) const;
    /// The solid parts as few boxes.
    std::vector<Box> boxes() const;

private:
    struct Volume {
        Box box;
        int16_t kind;
        bool passed;
    };
    struct Cells {
        std::vector<float> at[3];
        std::vector<int16_t> kind;
        std::vector<bool> passed;
        int count(int axis) const { return int(at[axis].size()) - 1; }
        size_t index(int x, int y, int z) const { return size_t((y * count(2) + z) * count(0) + x); }
    };
    Cells cells() const;

    std::vector<Volume> volumes_;
    std::vector<float> heights_;
    int16_t next_ = firstSpace;
};
