// Fades panels of the game's screen while the player's head is behind them. Scenes choose which panels do that.
#include "character/character.h"
#include "character/everybody.h"
#include "costume/size.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
class SeeThrough final : public Component {
public:
    void onLateFrame() override {
        constexpr float least = 0.3f, rate = 3;  // the lowest opacity, and its change in a second
        constexpr long often = 6;                // frames between two checks
        const Ref<Widget> board = object().get<Widget>();
        if (frameNumber() % often == 0) hides_ = hidesPlayer(*board);
        board->opacity = moveTowards(board->opacity, hides_ ? least : 1, rate * frameTime);
    }

private:
    static bool hidesPlayer(const Widget& board) {
        constexpr float head = 0.12f, ownEyes = 0.3f;
        const Ref<Character> player = person(Main::playerNo);
        const Ref<Camera> eye = Camera::main();
        if (!player || !player->playerHead || !eye) return false;
        const vec3 middle = player->playerHead->position() + vec3(0, head, 0) * sizeOf(*player);
        const vec3 aside = eye->object().right() * head * sizeOf(*player);
        const vec4 area = board.rectangle();
        for (float side : {-1.f, 0.f, 1.f}) {
            const vec3 at = eye->toScreen(middle + aside * side);
            const float up = screen::size().y - at.y;
            const bool isBehind = at.x >= area.x && at.x < area.z && up >= area.y && up < area.w;
            if (at.z > ownEyes && isBehind) return true;
        }
        return false;
    }
    bool hides_ = false;
};
ComponentType<SeeThrough> type("SeeThrough");
}  // namespace
