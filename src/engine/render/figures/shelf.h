// Keeps the vertices of all people on the graphics card. Each piece of clothing lies there once for each level of
// detail that was ever needed. Every vertex has the number of its wearer, so that a single call draws all people.
#pragma once
#include <map>

#include "engine/render/figure.h"
#include "engine/render/gl.h"
#include "engine/render/renderer.h"

/// A vertex as the shader gets it: 32 bytes.
struct CardVertex {
    float position[3];
    int8_t normal[4];   ///< the fourth is the shade
    uint16_t paint[4];  ///< half floats
    uint8_t boneA, boneB, weightOfA, colour;
    uint16_t person, material;
};
static_assert(sizeof(CardVertex) == 32);

/// One level of detail of one renderer, on the card.
struct Piece {
    uint32_t first = 0, room = 0;  ///< where its vertices lie
    struct Part {
        Surface surface;
        std::vector<uint32_t> corners;
    };
    std::vector<Part> parts;
    int triangles = 0;
};

class Shelf {
public:
    /// Puts a mesh on the graphics card, fitted to its wearer. Without a wearer it stays as it was modelled. `mirrored`
    /// exchanges left and right.
    Piece put(const Mesh& mesh, const std::vector<MaterialRef>& materials, const Figure* wearer, uint16_t person,
              bool mirrored);
    void free(Piece& piece);
    /// Grows when all meshes have to be put there again.
    int generation() const { return generation_; }
    GLuint array() const { return array_; }
    /// Binds the colours of all materials in use, and sends those that changed.
    void usePalettes(int unit);
    void start();
    void stop();

private:
    uint16_t numberOf(const MaterialRef& material);
    uint16_t ownColour(uint32_t rgb);
    uint32_t take(uint32_t count);

    GLuint array_ = 0, buffer_ = 0, paletteBuffer_ = 0, paletteTexture_ = 0;
    uint32_t size_ = 0, used_ = 0;
    int generation_ = 0;
    std::multimap<uint32_t, uint32_t> gaps_;  ///< free ranges of the buffer, by size
    std::vector<CardVertex> fresh_;

    struct Palette {
        MaterialRef material;
        std::array<uint32_t, Material::colours> sent{};
        Material::Cover cover{};
    };
    std::vector<Palette> palettes_;
    std::map<const Material*, uint16_t> numbers_;
    std::map<uint32_t, uint16_t> ownColours_;
    std::vector<uint32_t> texels_;  ///< all colours, as the graphics card has them
    bool changed_ = true;
};
