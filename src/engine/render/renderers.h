// Every renderer of the world, for those who draw them.
#pragma once
#include <vector>

#include "engine/render/renderer.h"

struct RenderParts {
    static std::vector<Renderer*>& all();
    static bool shows(const Renderer& r) { return r.visible_ && r.mesh_ && r.runs(); }
    static const std::vector<MaterialRef>& materials(const Renderer& r) { return r.materials_; }
    static void setDrawn(Renderer& r, bool drawn) { r.drawn_ = drawn; }
};
