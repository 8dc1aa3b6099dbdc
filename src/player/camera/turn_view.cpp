#include "player/camera/turn_view.h"

#include "character/character.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "player/camera/tps_camera.h"

void turnView(const Character& player, float compass) {
    if (Ref<TPSCamera> eye = player.mainCamera ? player.mainCamera->object().get<TPSCamera>() : nullptr)
        eye->face(compass);
}
