// Draws all people: finds out who is in view and in how much detail, then draws each surface pattern with one call.
#include <span>

#include "engine/render/figures/expression.h"
#include "engine/render/figures/fingers.h"
#include "engine/render/figures/hair_swing.h"
#include "engine/render/figures/person_glsl.h"
#include "engine/render/figures/shelf.h"
#include "engine/render/figures/skirt.h"
#include "engine/render/hidden.h"
#include "engine/render/painting.h"
#include "engine/render/renderers.h"
#include "engine/render/screen.h"
#include "engine/render/shared_glsl.h"
#include "engine/scene/scene.h"

namespace {
/// The data of one person for the shaders, four floats in each texel.
struct PersonBlock {
    std::array<glm::mat3x4, drawnBoneCount> bones;
    SkirtNumbers skirt;
    vec4 eyes, brows, mouth, eyeForm, looking, hair;
};

/// A mesh that somebody wears, with its data on the graphics card.
struct Worn {
    Ref<Renderer> renderer;
    std::array<Piece, 3> pieces;
    MeshRef mesh;
    std::vector<MaterialRef> materials;
    BodyShape shape;
    int generation = -1, person = -1;
    bool mirrored = false, hangs = false;  ///< it hangs open below, like a skirt or a robe
    int hairSlot = -1, faceSlot = -1;
    uint64_t seen = 0;
};

struct Person {
    Ref<Figure> figure;  ///< null for clothes on a hook
    Object* place = nullptr;
    std::vector<Worn*> wears;
    HairSwing hair;
    SkirtSwing skirt;
    vec3 middle{0};
    float radius = 0;
    bool located = false;  ///< `middle` is where the hips are, not a guess
    Sight sight;
    uint16_t number = 0;
    int detail = 2;
    uint64_t seen = 0, written = 0;
};

constexpr uint16_t spareNumber = 255;  ///< shared by everybody who came when no number was free
constexpr int mostPeople = spareNumber + 1, personsUnit = painting::unitCount, palettesUnit = personsUnit + 1,
              lightUnit = palettesUnit + 1;

struct Studio {
    Shelf shelf;
    std::array<GLuint, size_t(Surface::count)> programs{};
    GLuint lightProgram = 0, lightArray = 0, lightBuffer = 0, personLight = 0, personsTexture = 0;
    gl::Stream places, blocksOnCard, corners;
    std::unordered_map<const void*, Person> people;
    std::unordered_map<const Renderer*, Worn> worn;
    std::vector<PersonBlock> blocks;
    std::vector<uint16_t> freeNumbers;
    std::array<std::vector<const std::vector<uint32_t>*>, size_t(Surface::count)> lists;
    std::vector<uint32_t> stream;
    std::vector<hidden::Box> boxes;  ///< round the people in view, to test whether something hides them
    uint64_t frame = 0;
} studio;

/// Replaces the surfaces of places by plain cloth, for things that people wear.
Surface onPeople(Surface surface) {
    return surface < Surface::skin || surface > Surface::knit ? Surface::plain : surface;
}

std::string constantsFor(Surface surface) {
    constexpr std::pair<const char*, Surface> names[] = {
        {"skin", Surface::skin},         {"face", Surface::face},     {"hair", Surface::hair},
        {"shoe", Surface::shoe},         {"blazer", Surface::blazer}, {"shirt", Surface::shirt},
        {"cardigan", Surface::cardigan}, {"sailor", Surface::sailor}, {"track", Surface::track},
        {"sleeve", Surface::sleeve},     {"skirt", Surface::skirt},   {"trackLeg", Surface::trackLeg},
        {"apron", Surface::apron},       {"robe", Surface::robe},     {"knit", Surface::knit},
        {"lining", Surface::thin}};
    std::string text;
    auto add = [&](const char* name, size_t number) {
        text += "const int " + std::string(name) + " = " + std::to_string(number) + ";\n";
    };
    add("surface", size_t(surface));
    add("blockSize", sizeof(PersonBlock) / 16);
    add("skirtAt", offsetof(PersonBlock, skirt) / 16);
    add("faceAt", offsetof(PersonBlock, eyes) / 16);
    add("skirtBone", ::skirt);
    for (auto [name, number] : names) add(name, size_t(number));
    return text;
}

constexpr Glsl placeVertex = R"glsl(
    layout(location = 0) in vec4 place;  // position, and the person's number
    flat out vec3 here;
    flat out int row;
    void main() {
        row = gl_VertexID & 1;
        here = place.xyz;
        gl_PointSize = 1.0;
        gl_Position = vec4((place.w + 0.5) / 128.0 - 1.0, float(row) - 0.5, 0, 1);
    }
)glsl";
constexpr Glsl placeLight = R"glsl(
    flat in vec3 here;
    flat in int row;
    out vec4 o;
    void main() {
        vec3 around, sunshine;
        lightAt(here, vec3(0, 0.6, 0), around, sunshine);
        // Takes out most of the colour, or a blue sky would make people look ill.
        around = mix(around, vec3(dot(around, vec3(0.35, 0.45, 0.2))) * vec3(1.06, 1.0, 0.96), 0.6) * 1.25;
        sunshine = mix(sunshine, vec3(dot(sunshine, vec3(0.4, 0.4, 0.2))), 0.45);
        o = vec4(around * (row == 0 ? 1.0 : 1.06) + sunshine * (row == 0 ? 0.36 : 0.55), 1);
    }
)glsl";
/// The shader program of a surface, made when somebody first wears it.
GLuint programFor(Surface surface) {
    GLuint& program = studio.programs[size_t(surface)];
    if (program) return program;
    program =
        gl::program("people", {glsl::light, glsl::people, glsl::peopleVertex},
                    {glsl::light, glsl::people, glsl::faces, glsl::cloth, glsl::peopleFragment}, constantsFor(surface));
    glUniform1i(glGetUniformLocation(program, "persons"), personsUnit);
    glUniform1i(glGetUniformLocation(program, "palettes"), palettesUnit);
    glUniform1i(glGetUniformLocation(program, "personLight"), lightUnit);
    return program;
}

void start() {
    studio.shelf.start();
    for (uint16_t number = spareNumber; number-- > 0;) studio.freeNumbers.push_back(number);
    studio.lightProgram = gl::program("light on people", {placeVertex}, {glsl::light, placeLight});
    studio.personLight = gl::texture(GL_RGBA16F, mostPeople, 2, GL_RGBA, GL_FLOAT, nullptr, GL_NEAREST);
    glGenFramebuffers(1, &studio.lightBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, studio.lightBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, studio.personLight, 0);
    glGenVertexArrays(1, &studio.lightArray);
    glGenTextures(1, &studio.personsTexture);
}

/// If the renderer shows something else than what lies on the graphics card, frees that and takes note of the new mesh.
void refresh(Worn& worn, const Renderer& r, const Person& person) {
    const Figure* figure = person.figure.get();
    BodyShape shape = figure ? figure->shape : BodyShape{};
    vec3 size = r.object().localSize();
    bool mirrored = size.x * size.y * size.z < 0;
    const auto& materials = RenderParts::materials(r);
    if (worn.mesh == r.mesh() && worn.materials == materials && worn.generation == studio.shelf.generation() &&
        worn.mirrored == mirrored && worn.person == person.number && worn.shape.height == shape.height &&
        worn.shape.build == shape.build)
        return;
    if (worn.generation == studio.shelf.generation())
        for (Piece& piece : worn.pieces) studio.shelf.free(piece);
    worn.pieces = {};
    worn.mesh = r.mesh();
    worn.materials = materials;
    worn.generation = studio.shelf.generation();
    worn.mirrored = mirrored;
    worn.person = person.number;
    worn.shape = shape;
    worn.hairSlot = worn.faceSlot = -1;
    worn.hangs = false;
    const Mesh* coarse = worn.mesh.get();
    while (coarse->coarser) coarse = coarse->coarser.get();
    for (const Vertex& v : coarse->vertices) {
        if (v.surface == Surface::hair) worn.hairSlot = v.slot;
        if (v.surface == Surface::face) worn.faceSlot = v.slot;
        worn.hangs |= v.boneA == ::skirt;
    }
}

/// Finds the middle of a person. The exact place of the hips needs the whole pose, which is too expensive for people
/// out of view, so theirs is estimated.
void locate(Person& person, bool exactly) {
    const float size = std::abs(person.place->size().y);
    const ObjectRef hips = person.figure ? person.figure->bone(Bone::hips) : nullptr;
    person.located = exactly || !hips || !hips->hasPlacer();
    person.middle = !person.located ? person.place->toWorld({0, 0.9f, 0})
                    : hips          ? hips->position()
                                    : person.place->position();
    person.radius = (person.located ? 1.35f : 2.4f) * size;
}

using People = decltype(studio.people);
People::iterator forget(People::iterator gone) {
    hidden::forget(gone->second.sight);
    if (gone->second.number != spareNumber) studio.freeNumbers.push_back(gone->second.number);
    return studio.people.erase(gone);
}

/// A number for a new person. If none is free, the person who hasn't been drawn for longest gives theirs up: above all
/// people of a scene that has ended.
uint16_t takeNumber() {
    if (studio.freeNumbers.empty()) {
        const auto longest = std::min_element(studio.people.begin(), studio.people.end(),
                                              [](auto& a, auto& b) { return a.second.seen < b.second.seen; });
        if (longest->second.seen == studio.frame) return spareNumber;
        forget(longest);
        if (studio.freeNumbers.empty()) return spareNumber;
    }
    const uint16_t number = studio.freeNumbers.back();
    studio.freeNumbers.pop_back();
    return number;
}

Person& personOf(Figure* figure, Renderer& r) {
    const void* key = figure ? static_cast<const void*>(figure) : &r;
    auto found = studio.people.find(key);
    if (found == studio.people.end()) {
        const uint16_t number = takeNumber();
        found = studio.people.try_emplace(key).first;
        found->second.number = number;
    }
    Person& person = found->second;
    if (person.number == spareNumber && !studio.freeNumbers.empty()) person.number = takeNumber();
    if (person.seen != studio.frame) {
        person.seen = studio.frame;
        person.wears.clear();
        if (person.figure != figure) {  // a new figure at the address of an old one
            person.hair = {};
            person.skirt = {};
        }
        person.figure = figure;
        person.place = figure ? &figure->object() : &r.object();
        locate(person, person.written + 1 >= studio.frame);
    }
    return person;
}

void forgetTheGone() {
    for (auto it = studio.worn.begin(); it != studio.worn.end();) {
        Worn& worn = it->second;
        bool gone = worn.seen + 600 < studio.frame || !worn.renderer;
        if (gone && worn.generation == studio.shelf.generation())
            for (Piece& piece : worn.pieces) studio.shelf.free(piece);
        it = gone ? studio.worn.erase(it) : std::next(it);
    }
    for (auto it = studio.people.begin(); it != studio.people.end();) {
        const bool gone = it->second.seen + 600 <= studio.frame;
        it = gone ? forget(it) : std::next(it);
    }
}

/// Finds the light of each person at their chest, with the lamps, roofs and shadows of the place. It counts for the
/// whole body.
void lightEverybody() {
    std::vector<vec4> places;
    for (auto& [key, person] : studio.people)
        if (person.seen == studio.frame)
            for (int row = 0; row < 2; row++)
                places.push_back({person.middle + vec3(0, 0.35f, 0), float(person.number)});
    if (places.empty()) return;
    painting::sendFrame();
    glBindFramebuffer(GL_FRAMEBUFFER, studio.lightBuffer);
    glViewport(0, 0, mostPeople, 2);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glUseProgram(studio.lightProgram);
    glBindVertexArray(studio.lightArray);
    studio.places.send(GL_ARRAY_BUFFER, std::span<const vec4>(places));
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 4, GL_FLOAT, false, 0, nullptr);
    glDrawArrays(GL_POINTS, 0, GLsizei(places.size()));
    glEnable(GL_DEPTH_TEST);
}

/// The person who wears a mesh. A hat in somebody's hand isn't worn.
Ref<Figure> wearerOf(const Renderer& r) {
    Ref<Figure> figure = r.object().getAbove<Figure>();
    const ObjectRef below = r.object().parent();
    if (!figure || !below || r.mesh()->vertices.empty()) return figure;
    for (Bone hand : {Bone::leftHand, Bone::rightHand})
        if (below == figure->bone(hand) && r.mesh()->vertices[0].boneA != size_t(hand)) return nullptr;
    return figure;
}

void prepare() {
    studio.frame++;
    for (Renderer* r : RenderParts::worn()) {
        if (!RenderParts::shows(*r)) continue;
        Ref<Figure> figure = wearerOf(*r);
        Worn& worn = studio.worn[r];
        if (worn.renderer != r) {  // a new renderer at the address of an old one
            worn.renderer = r;
            worn.mesh = nullptr;
        }
        worn.seen = studio.frame;
        personOf(figure.get(), *r).wears.push_back(&worn);
    }
    if (studio.frame % 60 == 0) forgetTheGone();
    lightEverybody();
}

void setFingers(const Figure& figure, std::array<mat4, drawnBoneCount>& skin) {
    const mat4 one(1);
    for (float side : {-1.f, 1.f}) {
        Bone role = side < 0 ? Bone::leftHand : Bone::rightHand;
        const mat4& hand = skin[size_t(role)];
        size_t knuckles = side < 0 ? leftKnuckles : rightKnuckles;
        float closed = figure.grip[side < 0 ? 0 : 1];
        for (Object& held : figure.bone(role)->children())
            if (held.isOn() && !held.name().startsWith("chouchou")) closed = std::max(closed, 0.9f);
        skin[knuckles] = skin[knuckles + 1] = hand;
        if (closed <= 0) continue;
        HandFrame frame(figure.measures(), side);
        vec3 axis = normalized(glm::cross(frame.along, frame.inward));
        auto bent = [&](const mat4& from, vec3 joint, float degrees) {
            return from * glm::translate(one, joint) * glm::rotate(one, glm::radians(degrees * closed), axis) *
                   glm::translate(one, -joint);
        };
        skin[knuckles] = bent(hand, frame.knuckles(), 68);
        skin[knuckles + 1] = bent(skin[knuckles], frame.tips(), 78);
    }
}

void writeBones(PersonBlock& block, Person& person) {
    std::array<mat4, drawnBoneCount> skin;
    if (const Figure* figure = person.figure.get()) {
        std::array<mat4, skinBoneCount> bones;
        figure->skinning(bones);
        std::copy(bones.begin(), bones.end(), skin.begin());
        setFingers(*figure, skin);
        block.skirt = person.skirt.hang(*figure);
        if (person.detail < 2) person.hair.apply(*figure, skin[size_t(Bone::hairTail)]);
    } else {
        skin.fill(person.place->matrix());
        block.skirt = hungUp(*person.wears[0]->renderer->mesh()->wornBy, person.place->matrix());
    }
    for (size_t i = 0; i < drawnBoneCount; i++) block.bones[i] = glm::mat3x4(glm::transpose(skin[i]));
}

void writeFace(PersonBlock& block, const Person& person) {
    const Figure* figure = person.figure.get();
    const Face face = figure ? livelyFace(*figure, person.number) : Face{};
    const bool girl = !figure || figure->shape.female;
    const float head = figure ? figure->bone(Bone::head)->localSize().y : 1;
    const float grown = (figure && figure->shape.adult) || head < 0.95f ? 1.f : 0.f;
    const Features own = figure ? figure->features : Features{};
    block.eyes = {face.open, face.closedArc, face.squint, face.iris * (1 - 0.06f * grown)};
    block.brows = {face.browRaise, face.browTilt + own.browTilt, face.lidTilt, (girl ? 0.0095f : 0.0135f) * own.brows};
    block.mouth = {face.mouthCurve, face.mouthOpen, face.mouthWidth * own.mouth,
                   face.blush * (girl ? 1.f : 0.6f) * (1 - 0.5f * grown)};
    block.eyeForm = {(girl ? 0.110f : 0.104f) * own.eyeWide,
                     (girl ? 0.118f : 0.098f) * (1 - 0.14f * grown) * own.eyeTall, (girl ? 1.f : 0.72f) * own.lashes,
                     0};
    block.looking = {face.gaze.x, face.gaze.y, 0, 1};
}

/// Writes the colour of the hair, and whether ice or stone covers the face.
void writeMaterials(PersonBlock& block, const Person& person) {
    auto tint = [](uint32_t rgb) {
        return vec4(float(rgb >> 16 & 255), float(rgb >> 8 & 255), float(rgb & 255), 255) / 255.f;
    };
    block.hair = {0.2f, 0.17f, 0.19f, 1};
    bool hairSeen = false;
    for (const Worn* worn : person.wears) {
        if (worn->hairSlot >= 0 && size_t(worn->hairSlot) < worn->materials.size()) {
            block.hair = tint(worn->materials[size_t(worn->hairSlot)]->palette[0]);
            hairSeen = true;
        }
        if (worn->faceSlot < 0 || size_t(worn->faceSlot) >= worn->materials.size()) continue;
        const Material& skinMaterial = *worn->materials[size_t(worn->faceSlot)];
        if (!hairSeen) block.hair = tint(skinMaterial.palette[1]);
        using Cover = Material::Cover;
        if (skinMaterial.cover == Cover::ice || skinMaterial.cover == Cover::stone) block.looking.z = 0.85f;
    }
}

void castShadow(const Person& person) {
    const Figure* figure = person.figure.get();
    if (!figure || !person.wears[0]->renderer->castsShadow) return;
    const Object& place = *person.place;
    // The hips of somebody who lies are this many metres above the ground. They may lie below their object, if they
    // were dragged or fell.
    constexpr float lying = 0.1f;
    const float ground = std::min(place.position().y, person.middle.y - lying * place.size().y);
    painting::castShadow({person.middle.x, ground, person.middle.z}, figure->shape.height * place.size().y,
                         0.24f * place.size().x);
    if (figure->wades > 0 && figure->sunk <= 0)
        painting::ripple({person.middle.x, place.position().y + figure->wades, person.middle.z}, 0.2f * place.size().x);
}

/// Writes a person's data for the shaders, once a frame, when the first view sees them.
void write(Person& person) {
    if (person.written == studio.frame) return;
    person.written = studio.frame;
    if (studio.blocks.size() <= person.number) studio.blocks.resize(person.number + 1u);
    PersonBlock& block = studio.blocks[person.number];
    writeBones(block, person);
    writeFace(block, person);
    writeMaterials(block, person);
    castShadow(person);
}

int detailFor(const Person& person, const View& view, float away) {
    float tall = 1.6f / (std::max(away, 0.1f) * view.pixel);  // pixels from head to foot
    float near = person.detail == 0 ? 150 : 165, middle = person.detail < 2 ? 68 : 75;
    return view.mirrored ? 2 : tall > near ? 0 : tall > middle ? 1 : 2;
}

/// True if a person is in view and not hidden behind something.
bool isSeen(Person& person, const View& view) {
    if (person.seen != studio.frame || !view.sees(person.middle, person.radius)) return false;
    if (view.mirrored) {
        if (person.sight.hidden) return false;
    } else if (view.main) {
        const vec3 half(1.1f * person.radius / (person.located ? 1.35f : 2.4f));
        const vec3 low = person.middle - half, high = person.middle + half;
        if (glm::distance(glm::clamp(view.eye, low, high), view.eye) > 0.5f) {
            studio.boxes.push_back({&person.sight, low, high});
            if (hidden::isHidden(person.sight) && !(person.figure && person.figure->sunk > 0)) return false;
        }
    }
    if (person.located) return true;
    locate(person, true);
    return view.sees(person.middle, person.radius);
}

/// The opacity of a person, 0..1. Nobody is shown from below the hem: people in skirts fade out when the camera is
/// below them, and are gone before it comes near. Far up a stair they may stay, as long as the camera looks at them
/// more from the front than from below. They also fade out when the camera gets into the skirt.
float shareFor(const Person& person, const View& view) {
    constexpr float hem = 0.3f, waist = 0.15f;            // metres below and over the hips
    constexpr float steepest = 0.2f;                      // metres up for each metre ahead
    constexpr float inSkirt = 0.4f, besideSkirt = 0.55f;  // metres from the middle of the body
    // Metres: added in front of people who sit, whose hips are lower than `low`.
    constexpr float lap = 0.9f, low = 0.7f;
    if (std::none_of(person.wears.begin(), person.wears.end(), [](const Worn* worn) { return worn->hangs; })) return 1;
    const float size = std::max(std::abs(person.place->size().y), 0.01f);
    const vec3 way = person.middle - vec3(0, hem * size, 0) - view.eye;
    const float away = std::max(std::hypot(way.x, way.z), 0.01f), gone = std::min(0.1f * away / size, steepest);
    const float share = 1 - glm::smoothstep(0.6f * gone, gone, way.y / away);
    if (way.y < -(hem + waist) * size) return share;
    const float knees = person.middle.y - person.place->position().y < low * size ? lap : 0;
    return std::min(share, glm::smoothstep(inSkirt + knees, besideSkirt + knees, away / size));
}

void collect(const View& view) {
    static std::vector<std::pair<float, Person*>> inView;
    inView.clear();
    studio.boxes.clear();
    for (auto& [key, person] : studio.people)
        if ((!person.figure || person.figure->solid > 0) && isSeen(person, view))
            inView.push_back({glm::distance(person.middle, view.eye), &person});
    std::sort(inView.begin(), inView.end());
    for (auto& list : studio.lists) list.clear();
    const int generation = studio.shelf.generation();
    for (auto [away, person] : inView) {
        person->detail = detailFor(*person, view, away);
        for (Worn* worn : person->wears) refresh(*worn, *worn->renderer, *person);
        const float share = shareFor(*person, view);
        if (person->figure && view.main && !view.mirrored) person->figure->shown = share;
        if (share <= 0) continue;
        for (Worn* worn : person->wears) {
            Renderer& r = *worn->renderer;
            if ((r.farthest > 0 && away > r.farthest) || !(view.layers >> int(r.object().layer()) & 1)) continue;
            auto detail = size_t(person->detail);
            Piece& piece = worn->pieces[detail];
            if (!piece.room) {
                const Mesh* mesh = worn->mesh.get();
                for (size_t i = 0; i < detail && mesh->coarser; i++) mesh = mesh->coarser.get();
                piece = studio.shelf.put(*mesh, worn->materials, person->figure.get(), person->number, worn->mirrored);
            }
            for (const Piece::Part& part : piece.parts)
                studio.lists[size_t(onPeople(part.surface))].push_back(&part.corners);
            RenderParts::setDrawn(r, view);
        }
        write(*person);
        PersonBlock& block = studio.blocks[person->number];
        block.looking.w = share * (person->figure ? person->figure->solid : 1);
        block.hair.w = person->figure && !view.mirrored ? person->figure->sunk : 0;
        if (view.main) painting::drawn().people++;
    }
    // The shelf grew, and everything has to be put there again.
    if (generation != studio.shelf.generation()) collect(view);
}

void drawCollected() {
    if (studio.blocks.empty()) return;
    glActiveTexture(GL_TEXTURE0 + lightUnit);
    glBindTexture(GL_TEXTURE_2D, studio.personLight);
    studio.shelf.usePalettes(palettesUnit);
    glActiveTexture(GL_TEXTURE0 + personsUnit);
    studio.blocksOnCard.send(GL_TEXTURE_BUFFER, std::span<const PersonBlock>(studio.blocks));
    glBindTexture(GL_TEXTURE_BUFFER, studio.personsTexture);
    glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, studio.blocksOnCard.name());

    studio.stream.clear();
    std::array<std::pair<size_t, size_t>, size_t(Surface::count)> ranges;
    for (size_t i = 0; i < studio.lists.size(); i++) {
        ranges[i].first = studio.stream.size();
        for (const auto* corners : studio.lists[i])
            studio.stream.insert(studio.stream.end(), corners->begin(), corners->end());
        ranges[i].second = studio.stream.size() - ranges[i].first;
    }
    if (studio.stream.empty()) return;
    painting::drawn().triangles += int(studio.stream.size() / 3);
    glBindVertexArray(studio.shelf.array());
    studio.corners.send(GL_ELEMENT_ARRAY_BUFFER, std::span<const uint32_t>(studio.stream));
    for (size_t i = 0; i < ranges.size(); i++) {
        if (!ranges[i].second) continue;
        auto surface = Surface(i);
        bool bothSides = surface == Surface::thin || surface == Surface::skirt || surface == Surface::robe ||
                         surface == Surface::apron;
        if (bothSides) glDisable(GL_CULL_FACE);
        glUseProgram(programFor(surface));
        painting::drawn().calls++;
        glDrawElements(GL_TRIANGLES, GLsizei(ranges[i].second), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(ranges[i].first * 4));
        if (bothSides) glEnable(GL_CULL_FACE);
    }
}

void solid(const View& view) {
    collect(view);
    drawCollected();
    hidden::ask(studio.boxes);  // also if nobody was drawn, because somebody hidden may step out
}

void stop() { studio = Studio(); }

const Painter people{{.name = "people", .order = 20, .start = start, .prepare = prepare, .solid = solid, .stop = stop}};
}  // namespace
