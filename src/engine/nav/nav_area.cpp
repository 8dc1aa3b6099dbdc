/*
 * Collects from the scene what the walking mesh is built from. The two components only hold
 * settings read from data; `groundOfScene` looks them up while it goes through the colliders and
 * then the areas, and puts everything into world coordinates. Colliders become solids or loose
 * triangles, areas become marks.
 */
#include "engine/nav/nav_area.h"

#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<NavArea> area("NavArea");
ComponentType<NavShape> shape("NavShape");
}  // namespace

void NavArea::read(const Data& data) {
    size = data.triple("box", size);
    centre = data.triple("at", centre);
    closed = data.flag("closed", closed);
    home = data.flag("home", home);
}

void NavShape::read(const Data& data) {
    std::string word = data.asText();
    if (word == "ground")
        use = nav::Use::ground;
    else if (word == "solid")
        use = nav::Use::solid;
    else if (word == "nothing")
        use = nav::Use::nothing;
    else
        data.complain("a NavShape is \"ground\", \"solid\" or \"nothing\"");
}

nav::Ground nav::groundOfScene() {
    Ground ground;
    for (const Ref<Collider>& collider : everyOf<Collider>()) {
        const Object& object = collider->object();
        if (collider->trigger) continue;
        Ref<NavShape> wish = object.getAbove<NavShape>();
        const bool furniture = object.layer() != Layer::standard || object.getAbove<Body>();
        // A `NavShape` beats both defaults, so even a thing with a `Body` counts if one asks for
        // it.
        Use use = wish ? wish->use : furniture ? Use::nothing : Use::solid;
        if (use == Use::nothing) continue;
        mat4 at = object.matrix() * glm::translate(mat4(1), collider->centre) * glm::mat4_cast(collider->turn);
        vec3 size = collider->size;
        const size_t first = ground.solids.size();
        switch (collider->shape) {
            case Collider::Shape::box:
                ground.solids.push_back(Solid::make(Solid::Kind::box, at, vec3(0), size * 0.5f, use));
                break;
            case Collider::Shape::sphere:
                ground.solids.push_back(Solid::make(Solid::Kind::ball, at, vec3(0), vec3(size.x), use));
                break;
            case Collider::Shape::cylinder:
                ground.solids.push_back(
                    Solid::make(Solid::Kind::cylinder, at, vec3(0), {size.x, size.y * 0.5f, size.x}, use));
                break;
            case Collider::Shape::capsule:
                ground.addCapsule(at, vec3(0), size.x, size.y, use);
                break;
            case Collider::Shape::mesh: {
                int firstPoint = int(ground.points.size());
                for (vec3 p : collider->meshPoints()) ground.points.push_back(object.toWorld(p));
                // Corners count from the first point of their own mesh: with 8 points already
                // there, corner 2 becomes 10.
                for (uint32_t corner : collider->meshCorners()) ground.corners.push_back(firstPoint + int(corner));
                break;
            }
        }
        // A standing collider without a `NavShape` keeps its top, so people may stand on it. The
        // word "solid" takes the top away, so it isn't the same as saying nothing.
        const bool isObstacle = furniture || (wish && use == Use::solid);  // nobody steps onto these
        for (size_t i = first; isObstacle && i < ground.solids.size(); i++) ground.solids[i].top = false;
    }
    for (const Ref<NavArea>& area : everyOf<NavArea>()) {
        const Object& object = area->object();
        // `closed` wins over `home`; with neither, only planned walks may enter.
        const Mark as = area->closed ? Mark::closed : area->home ? Mark::home : Mark::planned;
        // Only the turn about the upright axis is kept, and `abs` stops a mirrored object from
        // flipping the sign of the size.
        ground.marks.push_back(
            {object.toWorld(area->centre), area->size * glm::abs(object.size()), yawOf(object.forward()), as});
    }
    return ground;
}
