// The lens of the photo booth.
#include "character/character.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "player/camera/view.h"
#include "world/landmarks.h"

std::optional<Framing> photoBooth(Shot& now) {
    const Main& main = *now.player.main;
    const ObjectRef lens = main.inPrecra ? landmark(main.main2, mark::photoBoothLens) : nullptr;
    if (!lens) return {};
    // The lens moves up and down, so that small and tall players are in the picture with friends of the usual size.
    constexpr float share = 0.8f;
    const vec3 at = lens->position();
    const float higher = at.y * share * (std::min(sizeOf(now.player), 1.2f) - 1);
    return Framing{.position = at + vec3(0, higher, 0), .rotation = yaw(0)};
}
