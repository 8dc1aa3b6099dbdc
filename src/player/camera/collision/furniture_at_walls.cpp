#include "player/camera/collision/furniture_at_walls.h"

#include <algorithm>

#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "world/glass.h"

namespace {
constexpr float thin = 0.02f;
constexpr float deep = 0.8f;      ///< metres from the wall: no row of lockers is deeper
constexpr float handles = 0.05f;  ///< no handle or sign sticks out farther

/// The box that a thing fills, along the world's axes.
struct Piece {
    vec3 least{1e9f}, most{-1e9f};

    Piece(const Object& thing, const Mesh& mesh) {
        for (int corner = 0; corner < 8; corner++) {
            const vec3 at = thing.toWorld({corner & 1 ? mesh.low.x : mesh.high.x, corner & 2 ? mesh.low.y : mesh.high.y,
                                           corner & 4 ? mesh.low.z : mesh.high.z});
            least = glm::min(least, at), most = glm::max(most, at);
        }
    }
    vec3 size() const { return most - least; }
    float depth(vec3 out) const { return glm::dot(glm::abs(out), size()); }
    bool isLong() const { return std::max(size().x, size().z) > 2.6f; }
    bool isTall() const { return size().y > 1.4f; }
    /// True if the piece would hide much of the room from behind.
    bool isBroad() const { return isLong() || isTall() || std::max(size().x, size().z) * size().y > 2.5f; }
    bool isBelow(vec3 feet) const { return feet.x > least.x && feet.x < most.x && feet.z > least.z && feet.z < most.z; }
};

/// True for pieces as high as a wardrobe at most. Long ones count only if they are as low and flat as a row of lockers.
bool isFurniture(const Piece& piece, vec3 out) {
    constexpr float wardrobe = 2.2f;
    return piece.isLong() ? !piece.isTall() && piece.depth(out) <= deep : piece.size().y <= wardrobe;
}

/// True for low things that stand a little before the wall: the cut doesn't touch them.
bool standsClear(const Piece& piece, const vec4& cut) {
    const vec3 middle = (piece.least + piece.most) / 2.f;
    return !piece.isTall() && cut.x * middle.x + cut.z * middle.z + cut.w > piece.depth({cut.x, 0, cut.z}) / 2 + thin;
}

std::vector<Piece> piecesAt(const vec4& cut, vec3 feet) {
    constexpr float wide = 9, high = 0.8f, knee = 0.5f;
    constexpr float leans = 0.24f;  // metres from the cut within which a piece counts
    const vec3 out(cut.x, 0, cut.z);
    const vec3 middle = feet - out * (glm::dot(out, feet) + cut.w - leans / 2) + vec3(0, knee, 0);
    std::vector<Piece> found;
    for (const Ref<Collider>& shape :
         touchingBox(middle, {wide, high, leans}, lookYaw(out, quat(1, 0, 0, 0)), seesStandard | seesItems, false)) {
        const Ref<Renderer> seen = shape->object().get<Renderer>();
        if (!seen || !seen->mesh() || isPane(shape->object())) continue;  // a window's pane is part of the wall
        const Piece piece(shape->object(), *seen->mesh());
        if (isFurniture(piece, out) && !standsClear(piece, cut)) found.push_back(piece);
    }
    return found;
}

/// True if something else stands right at that side.
bool hasNeighbour(const Piece& piece, vec3 side) {
    constexpr float gap = 0.01f, middle = 0.5f;  // share of that side: things that only touch its corner don't count
    const vec3 size = piece.size(), along = glm::abs(side);
    const vec3 beside = (piece.least + piece.most) / 2.f + side * (glm::dot(along, size) / 2 + (gap + handles) / 2);
    return !touchingBox(beside, glm::mix(size * middle, vec3(handles - gap), along), quat(1, 0, 0, 0),
                        seesStandard | seesItems, false)
                .empty();
}

/// How far past a piece its place on the ground reaches, on each side. Signs and handles belong to it, but not the
/// frame of a window behind it or the end of the next counter.
vec4 rimOf(const Piece& piece, const std::array<vec4, 2>& cuts) {
    auto edge = [&](float x, float z) {
        constexpr float back = 0.01f, beside = 0.002f;
        const bool isBack = std::ranges::any_of(cuts, [&](const vec4& cut) { return x * cut.x + z * cut.z < -0.5f; });
        return isBack ? back : hasNeighbour(piece, {x, 0, z}) ? beside : handles;
    };
    return {-edge(-1, 0), -edge(0, -1), edge(1, 0), edge(0, 1)};
}

vec4 groundOf(const Piece& piece) { return {piece.least.x, piece.least.z, piece.most.x, piece.most.z}; }
}  // namespace

const std::array<vec4, 8>& FurnitureAtWalls::look(const std::array<vec4, 2>& cuts, vec3 feet, bool rests) {
    constexpr float step = 0.05f;
    constexpr long seldom = 15;  // frames
    const bool isSame = cuts == cuts_ && glm::distance(feet, feet_) < step && rests == rests_;
    if (isSame && frameNumber() % seldom != 0) return found_;
    cuts_ = cuts, feet_ = feet, rests_ = rests;
    found_ = Camera::noPieces;
    std::vector<vec4> places;
    for (const vec4& cut : cuts) {
        const vec3 out(cut.x, 0, cut.z);
        if (out == vec3(0)) continue;
        for (Piece& piece : piecesAt(cut, feet)) {
            if (rests && piece.isBelow(feet)) {
                found_[0] = groundOf(piece) + rimOf(piece, cuts);
                continue;
            }
            const vec4 rim = rimOf(piece, cuts);
            // Broad pieces are cut away with their wall, so their place reaches into it.
            if (piece.isBroad()) {
                piece.least = glm::min(piece.least, piece.least - deep * out);
                piece.most = glm::max(piece.most, piece.most - deep * out);
            }
            const vec4 place = groundOf(piece) + rim;
            if (std::ranges::find(places, place) == places.end()) places.push_back(place);
        }
    }
    // The first place belongs to the piece that the player sits or lies on. In a full room the nearest others follow.
    const size_t count = std::min(places.size(), found_.size() - 1);
    const vec2 here(feet.x, feet.z);
    std::ranges::partial_sort(places, places.begin() + long(count), {}, [&](const vec4& place) {
        return glm::distance(here, glm::clamp(here, vec2(place.x, place.y), vec2(place.z, place.w)));
    });
    std::copy_n(places.begin(), count, found_.begin() + 1);
    return found_;
}
