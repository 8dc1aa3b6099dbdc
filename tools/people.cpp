// Takes pictures of people: a class photo, six moods, hairstyles, outfits and hats; and measures a crowd.
//   build/quorvane-people folder [picture ...]
#include <chrono>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <map>

#include "costume/accessories.h"
#include "costume/moods.h"
#include "costume/tailor.h"
#include "engine/animation/animator.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/screen.h"
#include "engine/render/sky.h"
#include "engine/scene/loader.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"

namespace {
// Filled once in main() before the first picture. person() takes dresses and hair materials from
// it, so nobody can be made earlier.
Wardrobe wardrobe;
std::string folder;

// What person() needs to know about somebody. The defaults make a calm girl of normal size, so the
// pictures below name only what differs.
struct Look {
    bool girl = true;
    int hair = 1, hairColour = 0, eyes = 0, outfit = 0, build = 0;
    Mood mood = Mood::calm;
    float size = 1;
    std::vector<std::string> extras;  ///< names of hats and glasses
    // Null leaves the animator in the state it starts in.
    const char* pose = nullptr;
    // When set, it takes the place of the dress's mesh, but the two materials of the dress are
    // still used.
    MeshRef mesh = nullptr;
};

/// Turns a place to the south, where the light comes from.
vec3 southwards(vec3 place) { return {-place.x, place.y, -place.z}; }

// Hangs a mesh on an object or bone as a new child. Materials fill the slots in their order, from
// 0; an empty list, as for hats and glasses, sets none.
Ref<Renderer> wear(ObjectRef on, const char* name, MeshRef mesh, std::vector<MaterialRef> materials) {
    Ref<Renderer> r = createObject(name, on)->add<Renderer>();
    r->setMesh(std::move(mesh));
    int slot = 0;
    for (auto& m : materials) r->setMaterial(slot++, m);
    return r;
}

// Builds a hairstyle at its first use and hands out the same mesh from then on, so a crowd with
// few hairstyles doesn't build them again. main() counts on this when it times the first call.
MeshRef hairMesh(bool girl, int number) {
    static std::map<std::pair<bool, int>, MeshRef> made;
    MeshRef& mesh = made[{girl, number}];
    if (!mesh) mesh = hairOf(girl, number);
    return mesh;
}

// Builds two objects: the parent "npc" has the place and the turn, its child "Body" the size,
// figure, animator and clothes. The body is returned, so callers that move or destroy the whole
// person must go through parent(). With a turn of 0 the person looks towards positive z in the
// coordinates of the caller, which is where the cameras stand.
ObjectRef person(const Look& look, vec3 at, float turn = 0) {
    ObjectRef body = createObject("Body", createObject("npc"));
    // southwards() makes {1, 0, 2} into {-1, 0, -2}. That is half a turn around the origin, so the
    // person needs the same 180 degrees on top of the wanted turn.
    body->parent()->setPose(southwards(at), yaw(turn + 180));
    body->setLocalSize(vec3(look.size));
    Ref<Figure> figure = body->add<Figure>();
    figure->build(look.girl ? BodyShape{} : BodyShape{.female = false, .height = 1.70f});
    figure->face = faceFor(look.mood);
    Ref<Animator> animator = body->add<Animator>();
    if (look.pose) animator->set(look.pose, true);
    Dress dress = dressFor(wardrobe, look.girl ? 0 : 1, look.build, look.outfit, look.eyes);
    wear(body, "Skin", look.mesh ? look.mesh : dress.mesh, {dress.materials[0], dress.materials[1]});
    // Hair and extras hang on the head bone and so follow it in each pose. hairColour is an index
    // into the list for girls or the one for boys and must fit the chosen list, as nothing checks
    // it here.
    wear(figure->bone(Bone::head), "Hair0", hairMesh(look.girl, look.hair),
         {(look.girl ? wardrobe.hairMaterials : wardrobe.maleHair02)[size_t(look.hairColour)]});
    for (const std::string& extra : look.extras) wear(figure->bone(Bone::head), "extra", makeAccessory(extra), {});
    return body;
}

// Eye and target are turned by southwards() just as the people are, so callers can think of a
// viewer at positive z. The viewport is a share of the picture, by default the whole of it; Sheet
// passes smaller ones to put many cameras into one picture.
ObjectRef camera(vec3 eye, vec3 target, float field, vec4 viewport = {0, 0, 1, 1}) {
    ObjectRef object = createObject("Camera");
    Ref<Camera> c = object->add<Camera>();
    object->setPosition(southwards(eye));
    object->lookAt(southwards(target));
    c->fieldOfView = field;
    c->viewport = viewport;
    return object;
}

// The wall stands at z = back, in the same coordinates that person() and camera() take: the room
// is built unturned and then rotated by 180 degrees to match southwards(). A negative back puts
// the wall behind people at the origin.
void floorAndWall(uint32_t floor, uint32_t wall, float back = -2) {
    Mesh mesh;
    mesh.ground(-40, back, 40, 40, 0, {.rgb = floor, .surface = Surface::boards});
    mesh.quad({40, 0, back}, {-40, 0, back}, {-40, 12, back}, {40, 12, back}, {.rgb = wall});
    ObjectRef place = createObject("Room");
    place->setRotation(yaw(180));
    Ref<Renderer> room = place->add<Renderer>();
    room->castsShadow = false;
    room->setMesh(meshes::keep(std::move(mesh)));
}

/// People who walk, with their speeds. Their cameras follow.
std::vector<std::pair<ObjectRef, float>> walkers;

// Lets the scene run, saves it and then clears away everything, so each picture has to build its
// own room, people and cameras. The picture is asked for after frames - 1 frames and one more
// follows before the objects go.
void take(const std::string& name, int frames = 45) {
    for (int i = 0; i < frames - 1; i++) {
        // A frame counts as a sixtieth of a second: at a speed of 4.2 a runner gets 0.07 further
        // each time.
        for (auto& [who, speed] : walkers) who->setPosition(who->position() + who->forward() * speed / 60.f);
        Engine::frame();
    }
    // Has to be emptied before the next picture, since these people are destroyed below and the
    // next loop would move them again.
    walkers.clear();
    screen::savePicture(folder + "/" + name + ".png");
    Engine::frame();
    for (ObjectRef top : topLevel()) top->destroy();
    Engine::frame();
}

/// A picture made of many small ones. Each has its own people, far from the others.
struct Sheet {
    // The number of the current cell, counted along the rows. Both place() and look() work from it
    // and only look() moves it on, so a person must be put at place() before look() is called for
    // the same cell.
    int columns, rows, next = 0;
    float apart = 30;
    ObjectRef last;  ///< the newest camera
    // With 8 columns and next at 10, the cell is in column 2 of row 1 and its people stand at {60,
    // 0, 30} when apart is 30.
    vec3 place() const { return {float(next % columns) * apart, 0, float(next / columns) * apart}; }
    // Adds a camera for the current cell, with eye and target measured from place(), and goes on
    // to the next cell.
    void look(vec3 eye, vec3 target, float field) {
        vec3 at = place();
        float w = 1.f / float(columns), h = 1.f / float(rows);
        // Viewports count from the bottom, but cells are filled from the top, hence the 1 minus.
        // In a sheet of 3 rows, row 0 starts at 2/3 of the height and row 2 at 0.
        last =
            camera(at + eye, at + target, field, {float(next % columns) * w, 1 - float(next / columns + 1) * h, w, h});
        next++;
    }
};

void classPhoto() {
    floorAndWall(0xD2A06C, 0xF4E9D6);
    // Runs through all three rows of 3, 4 and 5 people and picks from the four lists below, so
    // these need 12 entries each.
    int n = 0;
    const int hairs[] = {8, 17, 0, 15, 1, 3, 5, 4, 2, 6, 9, 0};
    const int colours[] = {0, 5, 2, 7, 0, 4, 1, 1, 4, 8, 9, 3};
    const bool girls[] = {true, true, false, true, false, true, true, false, false, true, true, false};
    const Mood moods[] = {Mood::calm, Mood::delighted, Mood::happy, Mood::happy, Mood::calm,      Mood::happy,
                          Mood::calm, Mood::happy,     Mood::calm,  Mood::happy, Mood::surprised, Mood::happy};
    for (int r = 0; r < 3; r++)
        for (int c = 0; c < 3 + r; c++, n++) {
            Look look{.girl = girls[n],
                      .hair = hairs[n],
                      .hairColour = colours[n],
                      .eyes = n % 6,
                      .outfit = girls[n] ? 30 : 7,
                      .mood = moods[n]};
            // Sizes go from 0.95 to 1.03 in five steps, so that heads don't stand in straight
            // lines.
            look.size = 0.95f + 0.02f * float(n % 5);
            if (n == 4 || n == 6) look.extras = {"megane"};
            if (r == 0) look.pose = "SitDown";
            // Centres each row: three people stand at -0.85, 0 and 0.85, four at -1.275 to 1.275.
            // Rows of odd and even length therefore leave gaps through which those behind can be
            // seen.
            float x = (float(c) - float(2 + r) / 2) * 0.85f;
            // The front row sits, the middle one stands and the last one stands 0.4 higher.
            person(look, {x, r == 2 ? 0.4f : 0.f, r == 0 ? 1.4f : r == 1 ? 0.4f : -0.7f}, 0);
        }
    camera({0, 1.45f, 7.6f}, {0, 1.0f, 0}, 23);
    take("class-photo", 90);
}

// Girls fill the upper row and boys the lower one, both with the same six moods from left to
// right. Mood(i % 6) relies on the first six values of Mood.
void portraits() {
    Sheet sheet{6, 2};
    for (int i = 0; i < 12; i++) {
        Look look{.girl = i < 6,
                  .hair = i < 6 ? 3 : 2,
                  .hairColour = i < 6 ? 3 : 0,
                  .eyes = i < 6 ? 2 : 1,
                  .outfit = i < 6 ? 30 : 7,
                  .mood = Mood(i % 6)};
        person(look, sheet.place(), i % 2 ? 14.f : -14.f);
        // Boys are built taller, so the camera and its target go up with the head.
        float head = i < 6 ? 1.42f : 1.53f;
        sheet.look({0, head, 2.2f}, {0, head - 0.02f, 0}, 15);
    }
    take("portraits");
}

// Shows each group of up to nine hairstyles in two rows, one from the front and one from behind,
// so that a hairstyle has both its views in the same column.
void hairstyles(const std::string& name, bool girls, int from, int count) {
    constexpr int columns = 9;
    // Rounds up to full groups of nine and doubles them: 10 hairstyles need 2 groups, so 4 rows.
    Sheet sheet{columns, 2 * ((count + columns - 1) / columns)};
    for (int row = 0; row * columns < count; row++)
        for (int behind = 0; behind < 2; behind++)
            for (int c = 0; c < columns; c++) {
                int number = from + row * columns + c;
                if (row * columns + c >= count) {
                    // An empty cell must be counted too. Otherwise the views from behind would
                    // begin in the rest of the row in front and no longer stand below their
                    // hairstyles.
                    sheet.next++;
                    continue;
                }
                // Boys get one of five hair colours and girls one of thirteen.
                Look look{.girl = girls,
                          .hair = number,
                          .hairColour = girls ? number % 13 : number % 5,
                          .outfit = girls ? 1 : 6,
                          .mood = Mood::happy};
                person(look, sheet.place(), behind ? 150.f : 24.f);
                float head = girls ? 1.33f : 1.43f;
                sheet.look({0, head + 0.06f, 2.6f}, {0, head, 0}, 19);
            }
    take(name);
}

// One row of people in front of a wall, an outfit each, turned to the left and right by turns.
void outfits(const char* name, bool girls, std::vector<int> numbers, int build = 0) {
    floorAndWall(0xCFA878, 0xEFE6D8, -1.5f);
    // Centres the row: 12 outfits go from -5.5 to 5.5, which the 0.72 below narrows to -3.96 to
    // 3.96.
    float x = -float(numbers.size() - 1) / 2;
    for (size_t i = 0; i < numbers.size(); i++, x += 1) {
        Look look{.girl = girls,
                  .hair = girls ? 3 : 0,
                  .hairColour = 1,
                  .outfit = numbers[i],
                  .build = build,
                  .mood = Mood::happy};
        person(look, {x * 0.72f, 0, 0}, i % 2 ? 20.f : -20.f);
    }
    camera({0, 1.3f, 9.0f}, {0, 0.85f, 0}, 31);
    take(name);
}

void wearables() {
    auto names = accessoryNames();
    // Rounds up, so 14 names get a second row.
    Sheet sheet{13, int(names.size() + 12) / 13};
    for (auto& name : names) {
        // These are worn at the back, so the person is turned around for them. Leaving out the
        // first letter finds both "Ribbon" and "ribbon".
        bool behind =
            name.find("ibbon") != std::string::npos || name.find("wing") != std::string::npos || name == "CatTail";
        person({.hair = 2, .hairColour = 1, .outfit = 1, .mood = Mood::calm, .extras = {name}}, sheet.place(),
               behind ? 150.f : 25.f);
        sheet.look({0, 1.42f, 2.7f}, {0, 1.33f, 0}, 21);
    }
    take("accessories");
}

/// Skirts, robes and hands in all poses, to check that clothes cover and nothing passes through them.
void poses() {
    const char* states[] = {"Walk",     "Run",        "Jump",        "Kick",     "Kick2",       "Roll",
                            "Tobibako", "SitDown2",   "SitDown3",    "Seiza",    "bathSitDown", "Sleep",
                            "Pose9",    "SlipDown",   "APPREHENDED", "Dance",    "Dance3",      "Dance5",
                            "Pickup",   "CrouchIdle", "Swim",        "FlyMove2", "ZomCrawl",    "Greet"};
    Sheet sheet{8, 3};
    // Six outfits in turn while the poses go by eights, so neighbours above and below wear
    // different ones too.
    const int worn[] = {1, 30, 7, 4, 0, 2};
    for (int i = 0; i < 24; i++) {
        ObjectRef body = person({.hair = 7, .hairColour = i % 13, .outfit = worn[i % 6], .mood = Mood::happy},
                                sheet.place(), i % 2 ? 35.f : -25.f);
        // The change of pose starts here and take() gives it only 24 frames, fewer than its usual
        // 45.
        body->get<Animator>()->fadeTo(states[i]);
        sheet.look({0, 0.55f, 3.4f}, {0, 0.78f, 0}, 35);
    }
    take("poses", 24);
}

/// Cloth in motion, from several sides, to check that skirts cover the legs in every movement.
void skirts() {
    // One cell of the sheet. With a speed above 0 the person walks and the state only says what is
    // meant; the animator gets the speed instead.
    struct {
        const char* state;
        float speed, seen;  ///< yaw of the camera, 180 is behind
        float height = 0.6f;
    } const views[] = {
        {"idle", 0, 180},      {"Walk", 1.2f, 180},      {"Run", 4.2f, 180},     {"Run", 4.2f, 90},
        {"Run", 4.2f, 20},     {"Run", 4.2f, 160, 0.1f}, {"Jump", 0, 150},       {"Kick", 0, 60},
        {"Kick2", 0, 120},     {"SitDown", 0, 30},       {"SitDown2", 0, 90},    {"SitDown2", 0, 5, 0.3f},
        {"Seiza", 0, 60},      {"bathSitDown", 0, 40},   {"Sleep", 0, 60, 1.4f}, {"SlipDown", 0, 30},
        {"CrouchIdle", 0, 20}, {"CrouchIdle", 0, 150},   {"Dance3", 0, 30},      {"Greet", 0, 140},
        {"Pickup", 0, 160},    {"ZomCrawl", 0, 150, 1},  {"Swim", 0, 100},       {"Onbu", 0, 120}};
    for (const char* name : {"skirts", "skirts-long"}) {
        Sheet sheet{8, 3};
        // "skirts" has six letters, so name[6] is the closing zero and false; in "skirts-long" it
        // is the dash and true.
        const bool isLong = name[6];
        for (size_t i = 0; i < std::size(views); i++) {
            auto& view = views[i];
            // Both lists have four entries, picked by i % 4. Outfit 25 stands twice among the long
            // ones.
            const int worn[] = {1, 30, 31, 7}, longWorn[] = {25, 2, 25, 4};
            ObjectRef body = person({.hair = 1, .hairColour = int(i) % 13, .outfit = (isLong ? longWorn : worn)[i % 4]},
                                    sheet.place());
            Ref<Animator> animator = body->get<Animator>();
            // take() moves walkers by the same speed that the animator gets, so that the steps fit
            // the ground covered. The others are switched to their state and stay in place.
            if (view.speed > 0) {
                animator->set("speed", view.speed);
                walkers.push_back({body->parent(), view.speed});
            } else {
                animator->set(view.state, true);
                animator->fadeTo(view.state);
            }
            float seen = glm::radians(view.seen);
            // Puts the camera on a circle of 2.6 around the person: 0 is in front, 90 gives {2.6,
            // height, 0} and 180 is behind.
            sheet.look(vec3(std::sin(seen), 0, std::cos(seen)) * 2.6f + vec3(0, view.height, 0), {0, 0.62f, 0}, 36);
            // take() moves the parent of the body, so a camera below it goes along and the walker
            // stays in the middle of the cell.
            sheet.last->setParent(body->parent());
        }
        // The longer time for long skirts also catches the movement at another moment.
        take(name, isLong ? 61 : 50);
    }
}

/// One pose from eight sides: `quorvane-people folder pose SitDown 30 [height of the target [frames]]`
void pose(const std::string& state, int outfit, float height, int frames) {
    Sheet sheet{4, 2};
    for (int i = 0; i < 8; i++) {
        ObjectRef body = person({.hair = 7, .outfit = outfit}, sheet.place());
        Ref<Animator> animator = body->get<Animator>();
        // Only these two states walk, at the speeds used in skirts(). The rest stay in place.
        float speed = state == "Walk" ? 1.2f : state == "Run" ? 4.2f : 0;
        if (speed > 0) {
            animator->set("speed", speed);
            walkers.push_back({body->parent(), speed});
        } else {
            animator->set(state, true);
            animator->fadeTo(state);
        }
        float seen = glm::radians(float(i) * 45);
        // Goes around in steps of 45 degrees, by turns from 1.2 and from 0.4 high, so the diagonal
        // views look up from below.
        sheet.look(vec3(std::sin(seen), 0, std::cos(seen)) * 3.f + vec3(0, i % 2 ? 0.4f : 1.2f, 0),
                   {0, height > 0 ? height : 0.6f, 0}, height > 0 ? 12 : 30);
        sheet.last->setParent(body->parent());
    }
    take("pose", frames);
}

/// Faces from near: eyes that look around, lips that talk, and bodies in ice, stone or soot.
void close() {
    // Ten cells: three gazes, a talking mouth, a frightened and a sleeping face, then the four
    // fates.
    Sheet sheet{5, 2};
    const char* fates[] = {"ice", "stone", "burnt", "zombie"};
    for (int i = 0; i < 10; i++) {
        ObjectRef body = person({.hair = 15,
                                 .hairColour = 7,
                                 .eyes = 3,
                                 .outfit = 1,
                                 .mood = i == 4   ? Mood::frightened
                                         : i == 5 ? Mood::asleep
                                                  : Mood::calm},
                                sheet.place(), 0);
        Ref<Figure> figure = body->get<Figure>();
        // The first two look to opposite sides and the third moves only the other part of the
        // gaze.
        if (i < 3) figure->face.gaze = vec2(i == 0 ? 1 : i == 1 ? -1 : 0, i == 2 ? 1 : 0);
        if (i == 3) figure->face.talking = 1;
        if (i >= 6 && i < 10) {
            Ref<Renderer> skin = body->childNamed("Skin")->get<Renderer>();
            // Ice, stone and soot cover both slots. The zombie in the last cell changes only the
            // slot that the first vertex of the mesh belongs to, and keeps the other material and
            // the hair.
            for (int slot = 0; slot < 2; slot++)
                if (i < 9 || skin->mesh()->vertices[0].slot == slot)
                    skin->setMaterial(slot, fateMaterial(fates[i - 6]));
            // Hair is a mesh of its own on the head bone, so it needs the material separately.
            if (i < 9)
                figure->bone(Bone::head)
                    ->childNamed("Hair0")
                    ->get<Renderer>()
                    ->setMaterial(0, fateMaterial(fates[i - 6]));
        }
        sheet.look({0, 1.36f, 2.0f}, {0, 1.34f, 0}, 15);
    }
    take("close");
}

/// A street corner at six times of day.
void hours() {
    // Noon comes twice: the sixth picture is the one with rain.
    const float moments[] = {6.5f, 12, 17.5f, 18.6f, 21, 12};
    for (int i = 0; i < 6; i++) {
        sky::now().hour = moments[i];
        sky::now().rain = i == 5 ? 1 : 0;
        // take() destroys the room and the people, so both are made anew for each hour.
        floorAndWall(0xB9B2A6, 0xE6D8C0, -4);
        for (int k = 0; k < 5; k++)
            person({.girl = k % 2 == 0,
                    .hair = k % 2 ? 2 : 3 + k,
                    .hairColour = k,
                    .eyes = k,
                    .outfit = k % 2 ? 6 : 1,
                    .mood = Mood::happy},
                   {float(k) * 0.9f - 1.8f, 0, 0}, float(k * 20 - 40));
        camera({0, 1.4f, 5.5f}, {0, 1.0f, 0}, 30);
        take("hour-" + std::to_string(i), 60);
    }
    // The sky isn't an object and outlives take(). Without this the later pictures would be rainy;
    // 10 is the hour that main() sets as well.
    sky::now() = {};
    sky::now().hour = 10;
}

/// Staff next to two students.
void staff() {
    // The first and the last are the students, at normal size; the four between them are a little
    // larger.
    floorAndWall(0xCFA878, 0xEFE6D8, -1.5f);
    const Look looks[] = {{.hair = 17, .hairColour = 5, .outfit = 1},
                          {.hair = 23, .hairColour = 2, .outfit = 2, .size = 1.05f, .extras = {"megane2"}},
                          {.girl = false, .hair = 1, .outfit = 12, .size = 1.06f, .extras = {"megane"}},
                          {.hair = 52, .hairColour = 3, .outfit = 12, .size = 1.05f, .extras = {"nurseHat"}},
                          {.hair = 10, .hairColour = 1, .outfit = 7, .size = 1.04f, .extras = {"SunHat"}},
                          {.girl = false, .hair = 2, .hairColour = 3, .outfit = 6}};
    for (int i = 0; i < 6; i++) {
        ObjectRef body = person(looks[i], {float(i) * 0.75f - 1.9f, 0, 0}, float(i % 3 * 15 - 15));
        // A size above 1 marks the grown-ups here, and their heads are scaled on their own.
        if (looks[i].size > 1) body->get<Figure>()->bone(Bone::head)->setLocalSize(vec3(headOfGrownUps));
    }
    camera({0, 1.35f, 5.2f}, {0, 0.95f, 0}, 26);
    take("staff");
}

/// Every stored body.
void bodies() {
    floorAndWall(0xCFA878, 0xEFE6D8, -6);
    // Only models of one folder whose names end in one of four ways, so that parts and other
    // things stored there stay out.
    std::vector<std::string> names;
    for (const std::string& name : storedModels())
        if (name.starts_with("Velmora/") &&
            (name.ends_with("oRag") || name.ends_with("norag") || name.ends_with("head") || name.ends_with("zomOyaji")))
            names.push_back(name);
    for (size_t i = 0; i < names.size(); i++) {
        // These places go to create() without southwards(), while the camera is still turned: it
        // stands at z = -8.6, and bodies turned by 180 degrees, give or take 12, look at it. The
        // first 12 stand in front from x = 4.4 to -4.4, the others 1.8 behind and 0.3 higher.
        ObjectRef body = create(names[i], vec3(4.4f - float(i % 12) * 0.8f, i < 12 ? 0.f : 0.3f, i < 12 ? 0.f : 1.8f),
                                yaw(i % 2 ? 192.f : 168.f));
        std::printf("%s ", body->name().text().c_str());
        // Bodies of girls get a stored hairstyle on the head bone.
        if (names[i].find("Girl") != names[i].npos)
            create("hairs/Hair0031", body->getBelow<Figure>()->bone(Bone::head));
    }
    std::printf("\n");
    camera({0, 1.5f, 8.6f}, {0, 1.0f, 0}, 32);
    take("bodies");
}

/// The model of a thing with this name.
std::string modelOf(const std::string& thing) {
    for (const char* folder : {"", "foods/", "hats/", "flowers/", "GachaToy/"})
        if (modelExists(folder + thing)) return folder + thing;
    return {};
}

/// Everything that can be held, in the hand and on the body, with a girl, a boy and a small person. Or only some
/// things: `quorvane-people folder held Axe chair`
void held(const std::vector<std::string>& wanted) {
    // The columns are a multiple of three, so the three bodies with the same thing stay side by
    // side. The full sheet of 60 cells holds 20 views, the smaller one of 36 cells holds 12.
    const int columns = wanted.empty() ? 12 : 9, rows = wanted.empty() ? 5 : 4;
    const Look bodies[] = {
        {.hair = 15, .outfit = 1}, {.girl = false, .hair = 1, .outfit = 6}, {.hair = 7, .outfit = 1, .size = 0.6f}};
    Data names = Data::load("tables/item_names.json").field("held");
    struct View {
        std::string thing;
        bool stowed;
    };
    std::vector<View> views;
    // Puts a thing on the list twice, in the hand and stowed on the body, but food only in the
    // hand. Things without a model or not among the wanted ones are left out; an empty list of
    // wishes lets everything through.
    auto add = [&](const std::string& thing, bool isFood) {
        const bool both = thing == "tray" || thing == "tray2" || thing == "cart";  // they need a player
        if (modelOf(thing).empty() || both) return;
        if (!wanted.empty() && std::find(wanted.begin(), wanted.end(), thing) == wanted.end()) return;
        views.push_back({thing, false});
        if (!isFood) views.push_back({thing, true});
    };
    // Only "foods" begins with an f, which tells food from the other two lists.
    for (const char* list : {"weapons", "foods", "items"})
        for (const Data& one : names.field(list).list()) add(one.asText(), list[0] == 'f');
    for (const std::string& food : furtherFoods()) add(food, true);
    // first runs on over the sheets, so each continues where the last one was full, and the last
    // may have empty cells.
    for (size_t first = 0, sheetNumber = 1; first < views.size(); sheetNumber++) {
        Sheet sheet{.columns = columns, .rows = rows, .apart = 7};  // small things aren't drawn from afar
        std::string shown;
        for (int i = 0; i < columns * rows / 3 && first < views.size(); i++, first++)
            for (const Look& look : bodies) {
                const auto& [thing, stowed] = views[first];
                ObjectRef body = person(look, sheet.place(), 0);
                // The place names the bone that carries the thing, and the choice of camera below
                // depends on it too.
                const CarryPlace place = stowed ? placeOnBody(thing) : placeInHand(thing);
                hang(create(modelOf(thing)), body->get<Figure>()->bone(place.bone), place);
                // Things stowed on the spine are seen from behind, those on the left hand from
                // that side and the rest from the other.
                const vec3 from = place.bone == Bone::spine && stowed ? vec3(-1.4f, 1.3f, -2.6f)
                                  : place.bone == Bone::leftHand      ? vec3(-1.4f, 1.2f, 2.6f)
                                                                      : vec3(1.4f, 1.2f, 2.6f);
                // Distance and target shrink with the person, so the small one at 0.6 fills the
                // cell as the others do.
                sheet.look(from * look.size, vec3(0, 0.9f, 0) * look.size, 34);
                // True only for the first of the three bodies, so a thing is printed once and not
                // three times.
                if (&look == bodies) shown += thing + (stowed ? " (stowed) " : " ");
            }
        const std::string name = "held-" + std::to_string(sheetNumber);
        std::printf("%s: %s\n", name.c_str(), shown.c_str());
        take(name);
        for (int i = 0; i < 61; i++) Engine::frame();  // frees the places for the next people
    }
}

void distances() {
    floorAndWall(0xEADFC8, 0xBFE0F2, -60);
    // Four groups of three, further aside the further away they are. Aside divided by away gives
    // about -0.33, 0.05, 0.21 and 0.34, so in the picture the groups stand next to each other
    // instead of one behind the other.
    const float away[] = {3, 8, 15, 30}, aside[] = {-1.0f, 0.4f, 3.1f, 10.2f};
    for (int i = 0; i < 4; i++)
        for (int k = 0; k < 3; k++)
            person({.girl = k != 1,
                    .hair = k == 0   ? 17
                            : k == 1 ? 2
                                     : 7,
                    .hairColour = k == 0   ? 7
                                  : k == 1 ? 1
                                           : 0,
                    .eyes = k,
                    .outfit = k == 1 ? 7
                              : k    ? 1
                                     : 30,
                    .mood = Mood::happy},
                   {-(aside[i] + float(k - 1) * 0.62f), 0, -away[i]});
    camera({0, 1.55f, 0}, {0, 0.9f, -6}, 45);
    take("distance");
}

/// A schoolyard full of people, with the time of a frame with and without them.
void schoolyard() {
    floorAndWall(0xEADFC8, 0xBFE0F2, -40);
    std::vector<ObjectRef> all;
    for (int i = 0; i < 80; i++) {
        bool girl = i % 3 != 0;
        Look look{.girl = girl,
                  .hair = girl ? 1 + i * 7 % 67 : i % 10,
                  .hairColour = girl ? i % 13 : i % 5,
                  .eyes = i % 8,
                  .outfit = girl ? i % 2 : i % 2 * 6,
                  .mood = Mood(i % 3)};
        // Eight rows of ten, from z = -3 to -31. The gaps widen from 1.0 to 3.1 towards the back,
        // as the camera sees more width there.
        all.push_back(person(look, {float(i % 10 - 5) * (1.0f + float(i / 10) * 0.3f), 0, -3 - float(i / 10) * 4.f},
                             float(i * 40)));
    }
    camera({0, 1.7f, 2}, {0, 1.0f, -8}, 55);
    // Lets 30 frames pass uncounted, so that what has just been made or destroyed doesn't weigh on
    // the mean of the next 60. Draws and triangles are those of the last frame.
    auto measure = [](const char* what) {
        double total = 0;
        for (int i = 0; i < 30; i++) Engine::frame();
        for (int i = 0; i < 60; i++) {
            Engine::frame();
            total += screen::cost().milliseconds;
        }
        std::printf("%-18s %.2f ms a frame, %d draws, %d triangles\n", what, total / 60, screen::cost().draws,
                    screen::cost().triangles);
    };
    measure("80 people");
    screen::savePicture(folder + "/crowd.png");
    Engine::frame();
    // Only the people go. Room and camera stay, so the difference between the two measurements is
    // the cost of the people. take() would have cleared everything, which is why it isn't used
    // here.
    for (ObjectRef body : all) body->parent()->destroy();
    measure("nobody");
    for (ObjectRef top : topLevel()) top->destroy();
    Engine::frame();
}
}  // namespace

// The first word is the folder and the rest choose pictures. The engine must run before the
// wardrobe is filled, and the wardrobe must be full before the first picture.
int main(int count, char** words) {
    folder = count > 1 ? words[1] : "pictures";
    std::filesystem::create_directories(folder);
    // Without names after the folder everything is wanted, otherwise only what is named.
    auto wanted = [&](const char* name) {
        for (int i = 2; i < count; i++)
            if (!std::strcmp(words[i], name)) return true;
        return count <= 2;
    };
    // Only when the crowd is the single wish: a quarter of the pixels leaves more of the frame's
    // time to the people themselves.
    bool small = count == 3 && wanted("crowd");
    Engine::start({.mode = Settings::Mode::offscreen, .width = small ? 640 : 1280, .height = small ? 360 : 720});
    auto begun = std::chrono::steady_clock::now();
    auto passed = [&] {
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begun).count();
    };
    fillWardrobe(wardrobe);
    if (wanted("crowd")) {
        // begun is taken after the engine has started, so this is the time of fillWardrobe()
        // alone. No hairstyle has been made yet, so the call below really builds one.
        double sewn = passed();
        hairMesh(true, 7);
        std::printf("all clothes %.1f ms, one hairstyle %.2f ms\n", sewn, passed() - sewn);
    }
    sky::now().hour = 10;
    if (wanted("class")) classPhoto();
    if (wanted("portraits")) portraits();
    if (wanted("hair")) {
        // Sheets start at 1, 19, 37 and 55. The last has 68 - 55 = 13 hairstyles and so ends with
        // number 67.
        for (int first = 1; first <= 67; first += 18)
            hairstyles("hair-" + std::to_string(first), true, first, std::min(18, 68 - first));
        hairstyles("hair-boys", false, 0, 10);
    }
    if (wanted("outfits")) {
        outfits("outfits-1", true, {0, 1, 2, 3, 4, 5, 6, 7, 11, 12, 25, 30});
        outfits("outfits-2", true, {31, 32, 36, 37, 38, 39, 40, 42, 43, 44, 45, 14});
        outfits("outfits-3", true, {8, 9, 10, 13, 15, 16, 17, 18, 19, 20, 21, 22});
        outfits("outfits-4", true, {23, 24, 33, 34, 35, 41, 46, 47, 48, 49, 51, 54});
        outfits("outfits-slim", true, {1, 2, 6, 12, 32, 35, 41, 42, 43, 44, 45, 47}, 1);
        outfits("outfits-boys", false, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 12});
    }
    if (wanted("accessories")) wearables();
    // Words after "held" are the things to show. With only a folder, min() keeps the start from
    // passing the end, and the empty list means everything.
    if (wanted("held")) held({words + std::min(3, count), words + count});
    if (wanted("close")) close();
    if (wanted("hours")) hours();
    if (wanted("poses")) poses();
    // Needs a state and an outfit after its name, so it is never part of a run without wishes.
    if (count > 4 && wanted("pose"))
        pose(words[3], std::atoi(words[4]), count > 5 ? float(std::atof(words[5])) : 0,
             count > 6 ? std::atoi(words[6]) : 61);
    if (wanted("skirts")) skirts();
    if (wanted("staff")) staff();
    if (wanted("bodies")) bodies();
    if (wanted("distances")) distances();
    if (wanted("crowd")) schoolyard();
    screen::finishPictures();
    Engine::stop();
}
