#include "world/incinerator.h"

#include "core/main_manager.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"

static ComponentType<incinerator> type("Incinerator");

void incinerator::onStart() {
    main = gameManager();
    if (!main) return;
    doorL = object().childNamed("doorL");
    doorR = object().childNamed("doorR");
    central = object().childNamed("central");
    auto fire = [&](const char* name) -> Ref<Particles> {
        ObjectRef flame = object().childNamed(name);
        return flame ? flame->get<Particles>() : nullptr;
    };
    p1 = fire("p1"), p2 = fire("p2");
    if (!doorL || !doorR) return;
    StartL = doorL->localPosition(), StartR = doorR->localPosition();
    EndL = StartL + vec3(0, 0, 0.7f), EndR = StartR - vec3(0, 0, 0.7f);
}
