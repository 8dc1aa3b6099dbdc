// The inner side of renderers, for those who draw them.
#pragma once
#include <vector>

#include "engine/render/renderer.h"

struct View;

struct RenderParts {
    /// Bodies, clothes, hair and hats.
    static std::vector<Renderer*>& worn();
    static void setWorn(Renderer& r, bool worn);
    static bool shows(const Renderer& r) { return r.visible() && r.mesh_ && r.runs(); }
    static const std::vector<MaterialRef>& materials(const Renderer& r) { return r.materials_; }
    static bool ownsMaterial(const Renderer& r) {
        return std::find(r.owned_.begin(), r.owned_.end(), true) != r.owned_.end();
    }
    /// A camera draws it now. Holds for this frame.
    static void setDrawn(Renderer& r, const View& view);
    /// Tells those beside it who want to know, once for each camera.
    static void announce(const Renderer& r, const View& view);
    static bool isWatched(const Renderer& r);  ///< does anybody want to know?
    static void forgetDrawn();
    /// For those who stay in sight or out of it for long: holds until it is said otherwise.
    static void keepDrawn(Renderer& r, bool drawn) { r.drawn_ = drawn; }

    /// Renderers that were switched on or off, or look different, since they were last taken.
    static std::vector<Ref<Renderer>>& changes();
    static void tell(Renderer& r);
    static void forget(Renderer& r) { r.changed_ = false; }
    static int thing(const Renderer& r) { return r.thing_; }
    static void setThing(Renderer& r, int thing) { r.thing_ = thing; }
};
