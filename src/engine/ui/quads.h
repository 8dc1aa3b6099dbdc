// The parts of which widgets consist: rounded boxes with an edge and a lip, letters, and pictures. All go to the
// graphics card together.
#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/text/layout.h"

/// 0xRRGGBBAA
using Rgba = uint32_t;
inline Rgba solid(uint32_t rgb, float opacity = 1) { return rgb << 8 | uint32_t(std::clamp(opacity, 0.f, 1.f) * 255); }
inline Rgba faded(Rgba colour, float by) { return (colour & ~255u) | uint32_t(float(colour & 255) * by); }

struct Box {
    Rgba top = 0, low = 0;  ///< a gradient
    float radius = 0;
    float lowRadius = -1;  ///< of the lower corners; -1: the same
    float edge = 0;        ///< width of a border inside the box
    Rgba edgeColour = 0;
    bool dashed = false;
    float lip = 0;  ///< a strip along the lower inside, or the upper one when negative
    Rgba lipColour = 0;
    float blur = 0;  ///< above 0: draws a soft shadow
    float rim = 0;   ///< above 0: draws only this much along the border, because something covers the rest
};

class Quads {
public:
    struct Corner {
        vec4 position;  ///< clip space
        vec2 at;        ///< in the atlas, or from the middle of a box
        vec4 box;       ///< half size, radius, edge
        vec3 more;      ///< lip, blur, lower radius
        Rgba top, low, edge, lip;
    };
    enum Kind : uint8_t { box, shadow, letter, picture, tail, kindCount };
    struct Batch {
        Kind kind;
        int texture;      ///< of pictures
        size_t from, to;  ///< corners; four make a quad
    };

    // For everything that is added next. What lies outside of the clip rectangle is cut off.
    vec2 clipLow{-1e6f}, clipHigh{1e6f};
    float opacity = 1;
    vec2 shift{0};

    void begin(vec2 window);
    /// Puts the next quads onto a plane in the world. `toClip` turns pixels on that plane into clip space.
    void onPlane(const mat4& toClip);
    void onScreen();

    void add(vec2 low, vec2 high, const Box& look);
    void add(const letters::Spot& spot, vec2 pen, Rgba colour);
    /// Adds the tail of a speech balloon: a triangle that stands on its tip, with an edge on two sides. The tip is
    /// shifted aside by `lean`.
    void addTail(vec2 low, vec2 high, float lean, Rgba fill, float edge, Rgba edgeColour);
    void addPicture(vec2 low, vec2 high, int texture, Rgba colour, float radius = 0);
    /// `from` is the upper left corner of the laid text.
    void text(const letters::Layout& layout, vec2 from, Rgba colour);
    void icon(std::string_view name, vec2 middle, float height, Rgba colour);
    /// The badge of a gamepad's key: A, B, X, Y, L, R.
    void key(char32_t letter, vec2 middle, float diameter);

    const std::vector<Corner>& corners() const { return corners_; }
    const std::vector<Batch>& batches() const { return batches_; }

private:
    void quad(vec2 low, vec2 high, vec2 atLow, vec2 atHigh, Corner like, Kind kind, int texture = 0);
    std::vector<Corner> corners_;
    std::vector<Batch> batches_;
    vec2 window_{1};
    mat4 plane_{1};
    bool flat_ = true;
};
