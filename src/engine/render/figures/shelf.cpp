/*
 * Copies meshes into one large vertex buffer and keeps the colours they use in a texture beside
 * it. `put` finds room, fits the points to the wearer, gives each vertex the number of a palette
 * and a colour in it, and lists the triangles by surface. `usePalettes` later sends the colours,
 * so a material can change its colours without its meshes being put again. When the buffer has to
 * grow, its contents are lost and `generation` rises; whoever holds pieces must then put them all
 * again. `start` has to come first, with a graphics context.
 */
#include "engine/render/figures/shelf.h"

#include <glm/gtc/packing.hpp>

#include "engine/render/figures/fingers.h"

namespace {
// A mesh of 100 vertices gets room for 128.
constexpr uint32_t step = 64;  ///< room is given in multiples of this, so that gaps can be used again

/// Fits a mesh that was modelled on one body to another: each bone moves and scales the part that follows it.
struct Fit {
    // These three are filled only if `same` is false.
    std::array<vec3, drawnBoneCount> from, to;
    std::array<float, drawnBoneCount> size;
    bool same = true;

    // The measures know no finger joints, so those four bones get theirs from the hand. The left
    // ones come first in the enum, hence the comparison with `rightKnuckles`.
    static vec3 jointOf(const Measures& m, const std::array<vec3, skinBoneCount>& joints, size_t bone) {
        if (bone < skinBoneCount) return joints[bone];
        HandFrame hand(m, bone < rightKnuckles ? -1.f : 1.f);
        return bone == leftKnuckles || bone == rightKnuckles ? hand.knuckles() : hand.tips();
    }
    Fit(const Measures& model, const Measures& wearer) {
        const BodyShape &a = model.shape, &b = wearer.shape;
        // For equal bodies the arrays stay unset, and `operator()` returns before it would read
        // them.
        if (a.height == b.height && a.build == b.build && a.female == b.female && a.adult == b.adult) return;
        same = false;
        auto modelJoints = model.joints(), wearerJoints = wearer.joints();
        for (size_t i = 0; i < drawnBoneCount; i++) {
            from[i] = jointOf(model, modelJoints, i);
            to[i] = jointOf(wearer, wearerJoints, i);
            bool onHead = i == size_t(Bone::head) || i == size_t(Bone::hairTail);
            // The head has a ratio of its own because it doesn't grow with the height. From 1.60 m
            // to 1.76 m, all other bones scale by 1.1.
            size[i] = onHead ? wearer.head / model.head : b.height / a.height;
        }
        // Hair hangs from the head, so its bone is fitted like the head.
        from[size_t(Bone::hairTail)] = from[size_t(Bone::head)];
        to[size_t(Bone::hairTail)] = to[size_t(Bone::head)];
    }
    // A point on the joint lands exactly on the wearer's joint. One that is 0.10 away ends up 0.11
    // away if the size is 1.1.
    vec3 moved(vec3 p, size_t bone) const { return to[bone] + (p - from[bone]) * size[bone]; }
    vec3 operator()(const Vertex& v) const {
        if (same) return v.position;
        // `mix` gives its second point the weight, so bone A has to stand second. The vertex
        // shader blends its two bones in the same proportion.
        return glm::mix(moved(v.position, v.boneB), moved(v.position, v.boneA), float(v.weightOfA) / 255);
    }
};

// Only wet and glow change colours here. The other covers leave them as they are in the palette.
uint32_t covered(uint32_t rgb, Material::Cover cover) {
    if (cover == Material::Cover::wet) return mixColours(rgb, 0x18202C, 0.22f);
    if (cover == Material::Cover::glow) return mixColours(rgb, 0xFFFFFF, 0.45f);
    return rgb;
}
/// True if a cover also replaces the colours that belong to the mesh: the hat of a frozen person is as white as they
/// are.
bool hidesColours(Material::Cover cover) {
    // `put` asks this while it writes the vertices. If a cover of this kind comes or goes later,
    // the mesh's own colours follow only when it is put again.
    return cover == Material::Cover::ice || cover == Material::Cover::stone || cover == Material::Cover::burnt;
}
}  // namespace

// The joint by which a piece hangs when nobody wears it, or zero if its vertices don't all have
// the same first bone.
vec3 hookOf(const Mesh& mesh) {
    if (!mesh.wornBy || mesh.vertices.empty()) return vec3(0);
    const size_t bone = mesh.vertices[0].boneA;
    for (const Vertex& v : mesh.vertices)
        if (v.boneA != bone) return vec3(0);
    // Finger bones are numbered after the skin bones and have no entry in `joints()`.
    return bone < skinBoneCount ? mesh.wornBy->joints()[bone] : vec3(0);
}

// The five locations and their types have to match the inputs of `glsl::peopleVertex`.
void Shelf::start() {
    glGenVertexArrays(1, &array_);
    glGenBuffers(1, &buffer_);
    glGenBuffers(1, &paletteBuffer_);
    glGenTextures(1, &paletteTexture_);
    // Counted in vertices: 262144 of 32 bytes each are 8 MiB.
    size_ = 1 << 18;
    glBindVertexArray(array_);
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size_ * sizeof(CardVertex)), nullptr, GL_STATIC_DRAW);
    auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    constexpr GLsizei stride = sizeof(CardVertex);
    glVertexAttribPointer(0, 3, GL_FLOAT, false, stride, at(offsetof(CardVertex, position)));
    // Normalised, so 127 reaches the shader as 1.0.
    glVertexAttribPointer(1, 4, GL_BYTE, true, stride, at(offsetof(CardVertex, normal)));
    glVertexAttribPointer(2, 4, GL_HALF_FLOAT, false, stride, at(offsetof(CardVertex, paint)));
    // The `I` variant keeps whole numbers, as the shader's `uvec4` needs. It reads four bytes in a
    // row: both bones, the weight and the colour.
    glVertexAttribIPointer(3, 4, GL_UNSIGNED_BYTE, stride, at(offsetof(CardVertex, boneA)));
    glVertexAttribIPointer(4, 2, GL_UNSIGNED_SHORT, stride, at(offsetof(CardVertex, person)));
    for (GLuint i = 0; i < 5; i++) glEnableVertexAttribArray(i);
}

void Shelf::stop() {
    *this = Shelf();  // its buffers are deleted with the graphics context
}

// Returns the number of the first vertex of a free range. It tries the smallest gap that is large
// enough, then the end of the used part.
uint32_t Shelf::take(uint32_t count) {
    auto gap = gaps_.lower_bound(count);
    // A much larger gap is kept for larger meshes. For 128 vertices, a gap of up to 128 + 64 + 64
    // = 256 will do.
    if (gap != gaps_.end() && gap->first <= count + count / 2 + step) {
        auto [size, first] = *gap;
        gaps_.erase(gap);
        // What is left over becomes a gap again: 192 for 128 leaves 64.
        if (size > count) gaps_.emplace(size - count, first + count);
        return first;
    }
    if (used_ + count > size_) {  // doubles the room; everything has to be put there again
        while (size_ < count * 2) size_ *= 2;
        size_ *= 2;
        glBindBuffer(GL_ARRAY_BUFFER, buffer_);
        // The buffer keeps its name, so the vertex array still points to it. Its old contents are
        // gone.
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size_ * sizeof(CardVertex)), nullptr, GL_STATIC_DRAW);
        // Old gaps and the old end describe contents that no longer exist. The range now asked for
        // becomes the first in the new buffer.
        gaps_.clear();
        used_ = 0;
        generation_++;
    }
    used_ += count;
    return used_ - count;
}

// The piece is emptied, so freeing it twice does nothing. Its range must belong to the present
// generation; an older one could overlap pieces that were put since.
void Shelf::free(Piece& piece) {
    if (piece.room) gaps_.emplace(piece.room, piece.first);
    piece = {};
}

uint16_t Shelf::numberOf(const MaterialRef& material) {
    // The raw pointer can serve as key because `palettes_` holds a reference to the material, so
    // its address isn't used for another one.
    auto [found, isNew] = numbers_.try_emplace(material.get(), uint16_t(palettes_.size()));
    if (isNew) {
        palettes_.push_back({material});
        changed_ = true;
    }
    return found->second;
}

/// Stores a colour that belongs to a mesh. Twelve of them share a palette. Returns palette * 12 + index.
uint16_t Shelf::ownColour(uint32_t rgb) {
    // The count of earlier colours is only a running number, which tells the place in a palette.
    // It is replaced below by the final number.
    auto [found, isNew] = ownColours_.try_emplace(rgb, uint16_t(ownColours_.size()));
    if (isNew) {
        size_t place = found->second % Material::colours;
        static MaterialRef filling;
        // Every twelfth new colour starts another palette. After `stop` the map is empty, so the
        // first colour gets a fresh one as well.
        if (place == 0) filling = std::make_shared<Material>();
        filling->palette[place] = rgb;
        // The 14th colour has running number 13 and so place 1. If its palette is number 5, the
        // result is 5 * 12 + 1 = 61.
        found->second = uint16_t(numberOf(filling) * Material::colours + place);
        changed_ = true;
    }
    return found->second;
}

void Shelf::usePalettes(int unit) {
    texels_.resize(palettes_.size() * Material::colours);
    for (size_t i = 0; i < palettes_.size(); i++) {
        Palette& p = palettes_[i];
        const Material& m = *p.material;
        // Compares with a copy of what was sent last, so nobody has to report a change of colour.
        // Once one palette differs, all after it are written too.
        if (p.sent == m.palette && p.cover == m.cover && !changed_) continue;
        p.sent = m.palette;
        p.cover = m.cover;
        changed_ = true;
        for (size_t k = 0; k < Material::colours; k++) {
            uint32_t rgb = covered(m.palette[k], m.cover);
            // Swaps red and blue, as the card wants the bytes in the order red, green, blue,
            // alpha: 0x112233 becomes 0xFF332211 on a little-endian machine.
            texels_[i * Material::colours + k] = (rgb >> 16 & 255) | (rgb & 0xFF00) | (rgb & 255) << 16 | 0xFF000000u;
        }
    }
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_BUFFER, paletteTexture_);
    // Returns only after binding, because the texture is needed for drawing even if no colour
    // changed.
    if (!changed_) return;
    changed_ = false;
    glBindBuffer(GL_TEXTURE_BUFFER, paletteBuffer_);
    glBufferData(GL_TEXTURE_BUFFER, GLsizeiptr(texels_.size() * 4), texels_.data(), GL_DYNAMIC_DRAW);
    // Acts on the texture bound above, in the unit made active there.
    glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA8, paletteBuffer_);
}

namespace {
/// The surface that a material shows in place of the mesh's own.
Surface patterned(const Vertex& v, const std::vector<MaterialRef>& materials) {
    // A mesh may have more slots than there are materials, and a material may be null. Then the
    // mesh keeps its own surface.
    if (v.slot < materials.size() && materials[v.slot])
        for (auto [from, to] : materials[v.slot]->patterns)
            if (from == v.surface) return to;
    return v.surface;
}

/// Adds the triangles of a mesh, grouped by their surface.
void addParts(Piece& piece, const Mesh& mesh, const std::vector<MaterialRef>& materials, bool mirrored) {
    // For each surface, the index of its part in the piece; -1 until a triangle needs it.
    std::array<int, size_t(Surface::count)> partOf;
    partOf.fill(-1);
    // Mirroring turns the triangles inside out. Exchanging their second and third corner (2 and 1
    // instead of 1 and 2) makes the front face outwards again.
    const size_t second = mirrored ? 2 : 1;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        // The first corner decides for the whole triangle.
        const Surface surface = patterned(mesh.vertices[mesh.indices[i]], materials);
        int& part = partOf[size_t(surface)];
        if (part < 0) {
            part = int(piece.parts.size());
            piece.parts.push_back({surface, {}});
        }
        // The numbers count from the start of the buffer, not of the mesh, so that triangles of
        // many pieces fit in one call. `piece.first` has to be set before.
        auto& corners = piece.parts[size_t(part)].corners;
        corners.insert(corners.end(), {piece.first + mesh.indices[i], piece.first + mesh.indices[i + second],
                                       piece.first + mesh.indices[i + 3 - second]});
    }
}
}  // namespace

// Needs `mesh.wornBy`, the body that the mesh was modelled on. The materials are numbered by the
// slots of the vertices.
Piece Shelf::put(const Mesh& mesh, const std::vector<MaterialRef>& materials, const Figure* wearer, uint16_t person,
                 bool mirrored) {
    Piece piece;
    auto count = uint32_t(mesh.vertices.size());
    piece.room = (count + step - 1) / step * step;
    // This may empty the whole buffer and raise the generation.
    piece.first = take(piece.room);
    piece.triangles = mesh.triangles();
    Fit fit(*mesh.wornBy, wearer ? wearer->measures() : *mesh.wornBy);
    // Without a wearer, the joint it hangs by is moved to the origin.
    vec3 hung = wearer ? vec3(0) : hookOf(mesh);
    std::vector<uint16_t> numbers;
    // The 0 for a missing material is never used: its vertices take colours of their own below.
    for (const MaterialRef& m : materials) numbers.push_back(m ? numberOf(m) : 0);

    fresh_.resize(count);
    const float flip = mirrored ? -1.f : 1.f;
    // Without the clamp, a value slightly above 1 could overflow the signed byte.
    auto byte = [](float x) { return int8_t(std::clamp(x, -1.f, 1.f) * 127); };
    for (uint32_t i = 0; i < count; i++) {
        const Vertex& v = mesh.vertices[i];
        CardVertex& c = fresh_[i];
        vec3 p = fit(v) - hung;
        c.position[0] = p.x * flip;
        c.position[1] = p.y;
        c.position[2] = p.z;
        c.normal[0] = byte(v.normal.x * flip);
        c.normal[1] = byte(v.normal.y);
        c.normal[2] = byte(v.normal.z);
        // Halved for the signed byte, and divided by 127 on the card: a shade of 200 arrives as
        // 100 / 127, about 0.79.
        c.normal[3] = int8_t(v.shade / 2);
        for (int k = 0; k < 4; k++) c.paint[k] = glm::packHalf1x16(v.paint[k]);
        c.boneA = v.boneA;
        c.boneB = v.boneB;
        c.weightOfA = v.weightOfA;
        c.person = person;
        const Material* material = v.slot < materials.size() ? materials[v.slot].get() : nullptr;
        // Palette numbers start at 1; 0 means that the vertex has its own colour. A palette colour
        // of 0 counts as not set, so black falls through to the cases below.
        if (material && v.palette && material->palette[v.palette - 1u]) {
            c.material = numbers[v.slot];
            c.colour = uint8_t(v.palette - 1);
        } else if (material && hidesColours(material->cover)) {
            c.material = numbers[v.slot];
            // Becomes 0 or 1. A grey of 100 sums to 300, below 384, and takes colour 1.
            c.colour = v.red + v.green + v.blue < 3 * 128;  // dark parts take its second colour
        } else {
            uint16_t own = ownColour(uint32_t(v.red) << 16 | uint32_t(v.green) << 8 | v.blue);
            c.material = uint16_t(own / Material::colours);
            c.colour = uint8_t(own % Material::colours);
        }
    }
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(piece.first * sizeof(CardVertex)), GLsizeiptr(count * sizeof(CardVertex)),
                    fresh_.data());

    addParts(piece, mesh, materials, mirrored);
    return piece;
}
