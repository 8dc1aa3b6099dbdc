// Poses and faces of toys. All toys of one kind share a model; they differ in arms, head and face.
#include <map>

#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/render/renderer.h"
#include "engine/scene/object.h"
#include "world/games/crane.h"

namespace {
struct ToyPose {
    vec3 right, left;          ///< from each shoulder to its hand: outward, up, forward
    float turn = 0, lean = 0;  ///< rotation of the head, in degrees
};
// A hand's x counts outward on both sides, so a negative one, as in the last row, brings the hands
// towards the middle: with the plush build from 0.042 at the shoulder to 0.022.
constexpr ToyPose poses[] = {{{0.05f, 0.05f, 0.03f}, {0.03f, -0.045f, 0.02f}, -10, 9},  // waves
                             {{0.05f, 0.07f, 0}, {0.05f, 0.07f, 0}, 0, 0},              // both paws up, like ears
                             {{0.045f, -0.04f, 0.01f}, {0.045f, -0.04f, 0.01f}, 18, 0},
                             {{0.07f, 0.015f, 0.01f}, {0.07f, 0.015f, 0.01f}, 0, -10},  // arms wide
                             {{0.01f, 0, 0.075f}, {0.01f, 0, 0.075f}, 0, 7},            // asks to be carried
                             {{0, 0.01f, 0.08f}, {0.045f, -0.045f, 0}, 14, 8},
                             {{-0.02f, -0.02f, 0.07f}, {-0.02f, -0.02f, 0.07f}, -16, -7}};

/// Measures of the two builds: stout plush animals, and slender figures on a stand.
struct Build {
    float neck, shoulder, out, arm;
};
constexpr Build plush{0.1f, 0.098f, 0.042f, 0.019f}, slender{0.15f, 0.14f, 0.026f, 0.009f};

enum Face : int { plain, blushing, laughing, stern, faces };

// Draws on the unbent model, at places that lie on the head of the plush build. It has to run
// before posed() turns the head, so that the face turns along.
void addFace(Mesh& mesh, int face) {
    constexpr Paint pink{0xF29CAB, Surface::smooth}, red{0xC8524E, Surface::smooth}, ink{0x2A2A33, Surface::smooth};
    for (float side : {-1.f, 1.f}) {
        if (face == blushing) mesh.ball({side * 0.052f, 0.148f, 0.054f}, vec3(0.012f, 0.009f, 0.008f), pink, 6);
        if (face == stern)
            mesh.bar({side * 0.022f, 0.19f, 0.069f}, {side * 0.05f, 0.2f, 0.057f}, 0.004f, 0.004f, ink, 4, true);
    }
    if (face == laughing) mesh.ball({0, 0.124f, 0.078f}, vec3(0.014f, 0.01f, 0.012f), red, 7);
}

/// The body's paint at the place where an arm begins.
Paint paintAt(const Mesh& mesh, vec3 place) {
    const Vertex* nearest = nullptr;
    for (const Vertex& one : mesh.vertices)
        if (!nearest || glm::distance(one.position, place) < glm::distance(nearest->position, place)) nearest = &one;
    if (!nearest) return {};
    return {uint32_t(nearest->red) << 16 | uint32_t(nearest->green) << 8 | nearest->blue, nearest->surface,
            nearest->palette, nearest->slot};
}

// Makes each mix of model, pose and face once and shares the mesh between toys. The build isn't
// part of the key, so a model must come with the same build each time.
MeshRef posed(const MeshRef& cast, const Build& build, int pose, int face) {
    static auto* known = new std::map<std::tuple<MeshRef, int, int>, MeshRef>;
    MeshRef& made = (*known)[{cast, pose, face}];
    if (made) return made;
    const ToyPose& row = poses[pose];
    Mesh mesh;
    mesh.vertices = cast->vertices, mesh.indices = cast->indices, mesh.colours = cast->colours;
    // Taken before the face is added, so that the sleeve's paint can only come from the model
    // itself.
    const Paint sleeve = paintAt(mesh, {build.out, build.shoulder, 0});
    addFace(mesh, face);
    const vec3 neck(0, build.neck, 0);
    for (Vertex& one : mesh.vertices) {
        // The turn fades in around the neck, so that the surface bends without a break: none up to
        // 0.015 below it, all from 0.02 above it. At the neck itself part is about 0.39, so a turn
        // of 18 degrees comes to 7 there.
        const float part = glm::smoothstep(-0.015f, 0.02f, one.position.y - build.neck);
        const quat turn = euler(0, row.turn * part, row.lean * part);
        one.position = neck + turn * (one.position - neck);
        one.normal = turn * one.normal;
    }
    for (float side : {-1.f, 1.f}) {
        const vec3 reach = side > 0 ? row.right : row.left, shoulder(side * build.out, build.shoulder, 0.01f);
        // This compares addresses, so the caller has to pass one of the two constants and not a
        // copy.
        const float size = &build == &plush ? 1.f : 0.8f;
        mesh.bar(shoulder, shoulder + vec3(side * reach.x, reach.y, reach.z) * size, build.arm, 0.85f * build.arm,
                 sleeve, 7, true);
    }
    return made = meshes::keep(std::move(mesh));
}
}  // namespace

// The toy's present mesh is the model to pose, so this should run only once for a toy; a second
// run would add another pair of arms.
void poseToy(Object& toy) {
    const Ref<Renderer> seen = toy.get<Renderer>();
    if (!seen || !seen->mesh()) return;
    const bool isFigure = toyKind(toy.name().text()) == Name("Naoko_toy");
    const MaterialRef colours = seen->material();
    seen->setMesh(posed(seen->mesh(), isFigure ? slender : plush, randomInt(0, int(std::size(poses)) - 1),
                        isFigure ? int(plain) : randomInt(0, faces - 1)));
    seen->setMaterial(0, colours);
}
