// Windows that break.
#pragma once
#include "engine/scene/object.h"

bool isPane(const Object& thing);
/// Removes the pane and throws shards from the point of impact.
void breakPane(Object& pane, vec3 at);
/// Breaks all panes near an explosion.
void breakPanes(vec3 at, float reach);
