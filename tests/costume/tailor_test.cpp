/*
 * Checks the meshes and materials that the wardrobe hands out, and that stored models load without
 * faults. The first two tests share one wardrobe, filled on first use and never changed
 * afterwards. The last one needs no wardrobe and compares the fault counter before and after each
 * model.
 */
#include "costume/tailor.h"

#include <doctest/doctest.h>

#include "costume/accessories.h"
#include "engine/base/log.h"
#include "engine/scene/loader.h"

namespace {
const Wardrobe& wardrobe() {
    // The lambda runs only on the first call, so the costly filling happens once.
    static const Wardrobe filled = [] {
        Wardrobe w;
        fillWardrobe(w);
        return w;
    }();
    return filled;
}

int slotOf(const Mesh& mesh, Surface surface) {
    for (const Vertex& v : mesh.vertices)
        if (v.surface == surface) return v.slot;
    // No vertex has this surface. Callers must rule this out before they use the result as an
    // index.
    return -1;
}
}  // namespace

TEST_CASE("every outfit has a mesh, with the face material on the face") {
    const Wardrobe& w = wardrobe();
    struct {
        int sex, model, outfits;
        const std::vector<MaterialRef>& faces;
    } const people[] = {{0, 0, 60, w.faceMaterials}, {0, 1, 60, w.faceMaterials}, {1, 0, 13, w.maleHairFace}};
    for (auto& who : people)
        for (int outfit = 0; outfit < who.outfits; outfit++) {
            CAPTURE(who.sex);
            CAPTURE(who.model);
            CAPTURE(outfit);
            Dress dress = dressFor(w, who.sex, who.model, outfit, 3);
            if (who.model == 1 && outfit == 8) {
                CHECK_FALSE(dress.mesh);  // the second body has no such outfit and keeps the current one
                continue;
            }
            REQUIRE(dress.mesh);
            int face = slotOf(*dress.mesh, Surface::face);
            // The other slot is found as 1 - face, so anything but 0 or 1 would index outside the
            // pair.
            REQUIRE((face == 0 || face == 1));
            CHECK(dress.materials[size_t(face)] == who.faces[3]);
            CHECK(dress.materials[size_t(1 - face)] != who.faces[3]);
        }
}

TEST_CASE("bodies, hair and hats have simpler meshes for the distance") {
    for (const MeshRef& mesh :
         {wardrobe().humanoidMeshes[0], wardrobe().maleMesh[0], hairOf(true, 7), makeAccessory("WinterHat")}) {
        REQUIRE(mesh->coarser);
        REQUIRE(mesh->coarser->coarser);
        // For a mesh of 2000 triangles, the next level must have fewer than 1400 and the last
        // fewer than 1000.
        CHECK(mesh->coarser->triangles() * 10 < mesh->triangles() * 7);
        CHECK(mesh->coarser->coarser->triangles() * 2 < mesh->triangles());
        CHECK(mesh->triangles() < 2600);
    }
}

TEST_CASE("every stored person, hairstyle and hat can be created twice without faults") {
    // Faults of earlier tests may already be counted, so only a rise above this number matters.
    int faults = faultCount();
    for (int twice = 0; twice < 2; twice++)
        for (const std::string& name : storedModels())
            if (name.starts_with("Velmora/") || name.starts_with("hairs/") || name.starts_with("hats/")) {
                CAPTURE(name);
                create(name)->destroy();
                REQUIRE(faultCount() == faults);
            }
    Scene::clear();
}
