// Cuts rooms out of solid blocks. The rest is walls, floors and ceilings. So walls always have a thickness and meet
// without gaps, and neighbouring rooms share the same wall.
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
    /// What a piece of space is. Numbers from `firstSpace` on are spaces that were cut out.
    enum Kind : int16_t { outside, solid, firstSpace };

    void addBlock(const Box& box) { volumes_.push_back({box, solid, false}); }
    /// Cuts out a space and returns its number. Later cuts win. Spaces that can't be `passed`, such as windows, keep
    /// their collider.
    int16_t cut(const Box& box, bool passed = true);
    /// Divides faces at this height, so that a wall can have two colours.
    void divideAt(float height) { heights_.push_back(height); }

    /// A face between wall and air. `look` is any number chosen by the caller.
    struct Face {
        int axis;    ///< 0, 1 or 2: x, y or z
        float side;  ///< direction along that axis, +1 or -1
        vec3 low, high;
        int look;
    };
    /// Returns the look of a face, by the space in front of it, its axis, side and middle. Neighbouring faces of the
    /// same look become one. Faces with a negative look are left out.
    using Look = std::function<int(int16_t space, int axis, float side, vec3 middle)>;
    std::vector<Face> faces(const Look& look) const;
    /// The solid parts, as few boxes as possible.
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
