#include "ui/blackboard.h"

#include <optional>

#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/textures.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/windows.h"

namespace {
constexpr int side = 256;  ///< width and height of the board in pixels

struct Chalk {
    uint32_t rgba;
    int half;  ///< half the width of its mark
};
constexpr Chalk chalks[] = {{0, 8}, {0xFFFFFFFF, 1}, {0xFFB2B2FF, 1}, {0xFFFFB2FF, 1}};  // the first one is the sponge

void showPads(const Main& main, bool on) {
    constexpr int lastWithPads = 1;
    const ObjectRef game = panelNamed("Game"), pads = game ? game->childNamed("Joypad") : nullptr;
    if (!pads) return;
    for (const char* pad : {"PadL", "PadR"}) Main::SetActive(pads, pad, on && main.UImode <= lastWithPads);
}

/// The chalk's place on the screen in pixels while it touches the board: the first finger, or a pointer that is moved
/// with the stick and pressed with (X).
std::optional<vec2> chalkAt(const Main& main) {
    const auto& fingers = input::fingers();
    const bool hasPointer = !input::playsOnScreen() && input::lastUsed() != input::Device::mouse;
    const ObjectRef game = panelNamed("Game"), pointer = game ? game->childNamed("Chalk") : nullptr;
    if (pointer) pointer->setOn(hasPointer);
    if (!fingers.empty() && !fingers[0].onWidget) return fingers[0].position;
    if (!hasPointer || !pointer) return {};
    constexpr float speed = 300;
    const Ref<Widget> place = pointer->get<Widget>();
    place->offset += vec2(main.joystickLx(), main.joystickLy()) * speed * frameTime;
    place->offset = glm::clamp(place->offset, vec2(-600, -320), vec2(600, 320));
    const vec4 shown = place->rectangle();
    if (!main.buttonXdown()) return {};
    return vec2((shown.x + shown.z) / 2, screen::size().y - (shown.y + shown.w) / 2);
}

void stamp(const Main& main, int x, int y) {
    const Chalk& chalk = chalks[size_t(std::clamp(main.chokeColor, 0, 3))];
    for (int row = std::max(y - chalk.half, 0); row < std::min(y + chalk.half, side); row++)
        for (int column = std::max(x - chalk.half, 0); column < std::min(x + chalk.half, side); column++)
            textures::setPixel(main.drawTexture, column, row, chalk.rgba);
}
}  // namespace

void startDrawing(Main& main, const ObjectRef& board) {
    const Ref<Renderer> face = board ? board->get<Renderer>() : nullptr;
    if (!face) return;
    const bool isGlass = board == main.blackBoard2;
    int& drawing = main.drawings[isGlass];
    if (!drawing) drawing = textures::create(side, side);
    main.drawTexture = drawing;
    if (!drawsNothing()) {
        face->own().picture = drawing;
        face->own().seeThrough = isGlass;
        face->setVisible(true);
    }
    Main::isBlackBoard = isGlass ? 2 : 1;
    main.strokes = false;
    showPads(main, false);
}

void stopDrawing(Main& main) {
    if (!Main::isBlackBoard) return;
    Main::isBlackBoard = 0;
    main.strokes = false;
    showPads(main, true);
    Main::SetActive(panelNamed("Game"), "Chalk", false);
}

void drawWithFinger(Main& main) {
    const ObjectRef board = Main::isBlackBoard == 2 ? main.blackBoard2 : main.blackBoard;
    if (!board) return stopDrawing(main);  // the window was broken
    const std::optional<vec2> chalk = chalkAt(main);
    Hit hit;
    if (chalk && main.mainCamera) {
        vec3 from, direction;
        main.mainCamera->ray(*chalk, from, direction);
        hit = castRay(from, direction, 5, seesStandard | seesItems);
    }
    if (!hit || hit.object != board) {  // starts a new stroke when the finger returns
        main.strokes = false;
        return;
    }
    const vec2 point = hit.place * float(side);
    const bool lands = !input::fingers().empty() && input::fingers()[0].phase == input::Finger::Phase::began;
    if (!std::exchange(main.strokes, true) || lands) main.prePos = point;
    main.Draw(point);
}

/// Draws pixel by pixel along the longer direction, and steps sideways when enough has added up.
void Main::Draw(vec2 p) {
    const vec2 way = glm::abs(p - prePos);
    const int steps = int(std::max(way.x, way.y)), x = int(prePos.x), y = int(prePos.y);
    const vec2 each = steps ? (p - prePos) / float(steps) : vec2(0);
    for (int i = 0; i <= steps; i++)
        stamp(*this, x + int(std::round(each.x * float(i))), y + int(std::round(each.y * float(i))));
    prePos = p;
}
