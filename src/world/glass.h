// Windows that break.
#pragma once
#include "engine/scene/object.h"

bool isPane(const Object& thing);
/// The pane is gone, and its shards fly from where it was struck.
void breakPane(Object& pane, vec3 at);
/// All panes near a blast.
void breakPanes(vec3 at, float reach);
