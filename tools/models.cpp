// Takes pictures of stored models: all of a file in rows, scaled to fit, with their names.
//   build/quorvane-models folder file ...        such as: pictures foods weapons
#include <cstdio>
#include <filesystem>

#include "engine/animation/skeleton.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/sky.h"
#include "engine/scene/loader.h"
#include "engine/scene/scene.h"

namespace {
// main sets both for the file at hand before it calls picture, which uses them for the page size,
// the places in the grid and the camera's angle.
int columns = 10, rows = 5;

/// Bounds and number of triangles of everything drawn below an object.
void measure(ObjectRef object, vec3& low, vec3& high, int& triangles) {
    if (Ref<Renderer> r = object->get<Renderer>(); r && r->mesh()) {
        triangles += r->mesh()->triangles();
        for (const Vertex& v : r->mesh()->vertices) {
            // Worn things hang from their joint.
            vec3 joint = r->mesh()->wornBy ? r->mesh()->wornBy->joints()[v.boneA] : vec3(0);
            // The bounds are in world space, so show has to measure before it moves, turns or
            // scales the stand.
            vec3 at = object->toWorld(v.position - joint);
            low = glm::min(low, at), high = glm::max(high, at);
        }
    }
    // A kinematic body isn't moved by gravity or collisions, so the model keeps its place while
    // picture lets the frames run.
    if (Ref<Body> body = object->get<Body>()) body->setKinematic(true);
    for (ObjectRef child : object->children()) measure(child, low, high, triangles);
}

void show(const std::string& model, vec3 place) {
    // The stand carries the place, turn and scale, and the model is shifted inside it until its
    // middle lies on the stand's origin. That way it turns around its middle.
    ObjectRef stand = createObject("Stand"), thing = create(model, stand);
    vec3 low(1e9f), high(-1e9f);
    int triangles = 0;
    measure(thing, low, high, triangles);
    std::string size;
    // Without triangles the bounds are still inverted, with low above high, and can't give a
    // scale. Then the name appears without a size.
    if (triangles) {
        std::printf("%-32s x %.2f..%.2f  y %.2f..%.2f  z %.2f..%.2f  %d triangles\n", model.c_str(), low.x, high.x,
                    low.y, high.y, low.z, high.z, triangles);
        // The diagonal of the box, not its longest side, so the model fits however it is turned. A
        // box of 2 x 1 x 2 has a diagonal of 3 and is scaled by about 0.31.
        float widest = glm::length(high - low);
        thing->setLocalPosition(thing->localPosition() - (low + high) / 2.f);
        stand->setLocalSize(vec3(0.92f / widest));
        size = std::to_string(int(widest * 100)) + " cm, " + std::to_string(triangles);
    }
    vec3 wide = high - low;
    float turn =
        wide.z > 1.6f * std::max(wide.x, wide.y) ? 106 : 208;  // long things show their side, others their front
    stand->setPose(place, glm::angleAxis(glm::radians(-22.f), vec3(1, 0, 0)) * yaw(turn));
    ObjectRef words = createObject("Name");
    words->setPosition(place + vec3(0, -0.52f, -0.3f));
    Ref<Label> label = words->add<Label>();
    label->setText(model + "\n" + size);
    label->height = 0.062f, label->rgb = 0x2E3550, label->farthest = 100, label->facesViewer = false;
}

void picture(const std::string& path, const std::vector<std::string>& models, size_t first) {
    Mesh wall;
    wall.quad({-20, -10, 1.5f}, {20, -10, 1.5f}, {20, 10, 1.5f}, {-20, 10, 1.5f},
              {.rgb = 0xF2E8D5, .surface = Surface::smooth});
    createObject("Wall")->add<Renderer>()->setMesh(meshes::keep(std::move(wall)));
    for (size_t i = first; i < std::min(models.size(), first + size_t(columns * rows)); i++) {
        auto k = int(i - first);
        // The grid is centred on the origin. With 10 columns and 5 rows, k = 13 is column 3 of row
        // 1, at x = (3 - 4.5) * 1.15 = -1.725 and y = (2 - 1) * 1.26 = 1.26.
        show(models[i], {(float(k % columns) - (columns - 1) / 2.f) * 1.15f,
                         (float(rows - 1) / 2.f - float(k / columns)) * 1.26f, 0});
    }
    ObjectRef eye = createObject("Camera");
    eye->setPosition({0, 0, -30});
    // The angle grows with the rows. Five rows give 12.2 degrees, which show about 6.4 units of
    // height at a distance of 30, and the rows take up 5 * 1.26 = 6.3.
    eye->add<Camera>()->fieldOfView = 2.44f * float(rows);
    for (int i = 0; i < 12; i++) Engine::frame();
    screen::savePicture(path);
    Engine::frame();
    // Wall, camera, stands and names are all made anew for the next page, so nothing of this one
    // may remain.
    for (ObjectRef top : topLevel()) top->destroy();
    Engine::frame();
}
}  // namespace

int main(int count, char** words) {
    std::string folder = count > 1 ? words[1] : "pictures";
    std::filesystem::create_directories(folder);
    Engine::start({.mode = Settings::Mode::offscreen, .width = 1920, .height = 1080});
    sky::now().hour = 10;
    for (int i = 2; i < count; i++) {
        std::vector<std::string> models;
        for (const auto& [name, data] : Data::load("models/" + std::string(words[i]) + ".json").fields())
            models.push_back(name);
        // 28 models just fill 7 x 4 larger places; from 29 on, the pages have 10 x 5.
        const bool few = models.size() <= 28;
        columns = few ? 7 : 10, rows = few ? 4 : 5;
        for (size_t first = 0; first < models.size(); first += size_t(columns * rows))
            picture(folder + "/" + words[i] + "-" + std::to_string(first / size_t(columns * rows) + 1) + ".png", models,
                    first);
        std::printf("%s: %zu models\n", words[i], models.size());
    }
    screen::finishPictures();
    Engine::stop();
}
