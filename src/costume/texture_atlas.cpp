/*
 * Draws the meshes of face, hair, skin and cloth with one material by copying their four textures
 * onto a large one. read() notes the textures and the names of the objects, and onStart() finds
 * their renderers and starts pack(). That gives the meshes their separate textures, waits, finds
 * places with packed(), copies the pixels and at last moves the texture coordinates. The indices 0
 * to 3 mean face, hair, skin and cloth in all the arrays here, so their orders must stay alike.
 */
#include "costume/texture_atlas.h"

#include <numeric>

#include "engine/files/data.h"
#include "engine/render/textures.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<atlas> type("Atlas");

/// Copies a texture into a part of a larger one, with only every `every`th pixel.
void copyInto(int large, glm::ivec2 at, int small, int every) {
    // The divisions round down just as those for the sizes in pack() do. With `every` = 2, a width
    // of 5 gives 2 columns, from pixels 0 and 2.
    const int width = textures::width(small), height = textures::height(small);
    const std::vector<uint32_t> pixels = textures::pixels(small);
    for (int y = 0; y < height / every; y++)
        for (int x = 0; x < width / every; x++)
            textures::setPixel(large, at.x + x, at.y + y, pixels[size_t(y * every * width + x * every)]);
}
}  // namespace

std::vector<glm::ivec2> packed(const std::vector<glm::ivec2>& sizes, int square, int gap) {
    std::vector<size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), 0);
    // Tallest first, so the first rectangle of a row sets its height. The index settles ties,
    // because this sort doesn't keep the order of equals.
    std::ranges::sort(order, {}, [&](size_t i) { return std::pair(-sizes[i].y, i); });
    std::vector<glm::ivec2> places(sizes.size());
    glm::ivec2 next(0);
    int row = 0;  // height of the present row
    for (size_t i : order) {
        // The first rectangle of a row isn't moved on, as a new row would be no wider.
        if (next.x && next.x + sizes[i].x > square) next = {0, next.y + row + gap}, row = 0;
        if (next.x + sizes[i].x > square || next.y + sizes[i].y > square) return {};
        places[i] = next;
        next.x += sizes[i].x + gap;
        row = std::max(row, sizes[i].y);
    }
    return places;
}

/// Reads {"material": "atlas", "face": {"texture": "pictures/doll/face.png", "on": ["Face"]}, "hair": ..., "skin": ...,
/// "cloth": ...}: four textures, each with the objects below this one that show it.
void atlas::read(const Data& data) {
    if (data.has("material")) AtlasMaterial = materials::get(data.text("material"));
    int* const sources[] = {&FaceTex, &HairTex, &SkinTex, &ClothTex};
    const char* const parts[] = {"face", "hair", "skin", "cloth"};
    for (size_t i = 0; i < 4; i++) {
        const Data part = data.field(parts[i]);
        *sources[i] = textures::load(part.text("texture"));
        wearers_[i] = part.field("on").texts();
    }
}

void atlas::onStart() {
    std::vector<Ref<Renderer>>* const meshs[] = {&FaceMeshs, &HairMeshs, &SkinMeshs, &ClothMeshs};
    for (size_t i = 0; i < 4; i++)
        for (const std::string& name : wearers_[i])
            if (ObjectRef found = object().findPath(name, true)) meshs[i]->push_back(found->get<Renderer>());
    start(pack());
}

Routine<> atlas::pack() {
    const int sources[] = {FaceTex, HairTex, SkinTex, ClothTex};
    const std::vector<Ref<Renderer>>* const meshs[] = {&FaceMeshs, &HairMeshs, &SkinMeshs, &ClothMeshs};
    for (size_t i = 0; i < 4; i++)  // each has its own texture until the atlas is ready
        for (const Ref<Renderer>& mesh : *meshs[i])
            if (mesh) mesh->own().picture = sources[i];
    AtlasTex = textures::create(largest, largest);
    if (!AtlasMaterial) AtlasMaterial = std::make_shared<Material>();
    AtlasMaterial->picture = AtlasTex;
    co_await seconds(3);

    std::vector<glm::ivec2> sizes, places;
    int every = 1;  // doubles until the textures fit: large ones lose pixels
    // Four textures of 1024 x 1024 fail at first: with the gap, two side by side need 2050 pixels.
    // At 512 three stand in the first row and the fourth starts a row at y = 514.
    for (;; every *= 2) {
        sizes.clear();
        for (int source : sources)
            sizes.push_back(glm::ivec2(textures::width(source), textures::height(source)) / every);
        places = packed(sizes, largest, gap);
        if (!places.empty()) break;
    }
    for (size_t i = 0; i < 4; i++) {
        copyInto(AtlasTex, places[i], sources[i], every);
        Rects[i] = vec4(places[i], sizes[i]) / float(largest);
    }
    for (size_t i = 0; i < 4; i++) ApplyUVAndMaterial(*meshs[i], Rects[i], AtlasMaterial);
}

void atlas::ApplyUVAndMaterial(const std::vector<Ref<Renderer>>& meshs, vec4 rect, const MaterialRef& atlasMaterial) {
    for (const Ref<Renderer>& renderer : meshs) {
        if (!renderer || !renderer->mesh()) continue;
        // The change is made in a copy, so other users of the same mesh keep their coordinates. A
        // second call would squeeze them again, so a renderer must be in one list only.
        Mesh own = *renderer->mesh();
        for (Vertex& v : own.vertices) {  // its place in metres, on a face of the size in z and w
            const vec2 size(v.paint.z, v.paint.w);
            // With a size of 0.5, x = 0.25 is half of the face. A rect that starts at 0.5 and is
            // 0.25 wide makes that 0.625, stored as 0.3125.
            v.paint.x = (v.paint.x / size.x * rect.z + rect.x) * size.x;
            v.paint.y = (v.paint.y / size.y * rect.w + rect.y) * size.y;
        }
        renderer->setMesh(meshes::keep(std::move(own)));
        renderer->setMaterial(0, atlasMaterial);
    }
}

void atlas::onDestroy() {
    // The material is shared and can outlive this component, so it must let go of the texture
    // first.
    if (AtlasMaterial) AtlasMaterial->picture = 0;
    if (AtlasTex) textures::destroy(AtlasTex);
}
