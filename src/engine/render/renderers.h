// The inner data of renderers, for the files that draw them.
#pragma once
#include <vector>

#include "engine/render/renderer.h"

struct View;

struct RenderParts {
    /// The renderers of bodies, clothes, hair and hats.
    static std::vector<Renderer*>& worn();
    static void setWorn(Renderer& r, bool worn);
    static bool shows(const Renderer& r) { return r.visible() && r.mesh_ && r.runs(); }
    static const std::vector<MaterialRef>& materials(const Renderer& r) { return r.materials_; }
    static bool ownsMaterial(const Renderer& r) {
        return std::find(r.owned_.begin(), r.owned_.end(), true) != r.owned_.end();
    }
    /// Notes that a camera draws it in this frame.
    static void setDrawn(Renderer& r, const View& view);
    /// Calls `onWillRender` of the components on its object, once for each camera.
    static void announce(const Renderer& r, const View& view);
    static bool isWatched(const Renderer& r);  ///< true if a component on its object overrides `onWillRender`
    static void forgetDrawn();
    /// Sets whether it counts as drawn, until this is called again. For things that stay in view, or out of it, for
    /// long.
    static void keepDrawn(Renderer& r, bool drawn) { r.drawn_ = drawn; }

    /// Renderers that were switched on or off, or look different, since they were last taken.
    static std::vector<Ref<Renderer>>& changes();
    static void tell(Renderer& r);
    static void forget(Renderer& r) { r.changed_ = false; }
    static int thing(const Renderer& r) { return r.thing_; }
    static void setThing(Renderer& r, int thing) { r.thing_ = thing; }
};
