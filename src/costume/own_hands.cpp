// Hands without a body, for whoever looks at what they hold.
#include "costume/garments.h"
#include "engine/files/data.h"

namespace {
/// {"mesh": "own hand", "side": -1}     the left one: its wrist is the origin, the fingers point up, the palm looks
/// back
const MeshBuilder ownHand("own hand", [](Mesh& mesh, const Data& data) {
    const float side = data.number("side", 1);
    Making making{Measures()};
    const HandFrame frame(making.m, side);
    addHand(making, side);
    std::vector<Ring> arm;
    for (auto [along, radius] : {std::pair(-0.34f, 0.040f), {-0.2f, 0.036f}, {-0.08f, 0.025f}, {-0.01f, 0.019f}})
        arm.push_back({frame.at({along, 0, 0}), radius, radius, radius, grip(Bone::leftHand)});
    addTube(making, arm, {9, making.skin()});
    // From the axes of the hand to those of the picture.
    const vec3 up(0, 1, 0), back(0, 0, -1), thumb = glm::cross(up, back) * -side;
    const glm::mat3 turn = glm::mat3(up, back, thumb) * glm::transpose(glm::mat3(frame.along, frame.inward, {0, 0, 1}));
    for (Vertex& v : making.mesh.vertices) {
        v.position = turn * (v.position - frame.wrist);
        v.normal = turn * v.normal;
    }
    mesh = std::move(making.mesh);
    mesh.wornBy = std::make_shared<const Measures>(making.m);
});
}  // namespace
