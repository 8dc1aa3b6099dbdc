// Cameras. Each draws to the screen, to a part of it, or into a texture.
#pragma once
#include <array>

#include "engine/scene/object.h"

class Camera final : public Component {
public:
    float fieldOfView = 60;  ///< vertical, degrees
    float nearest = 0.1f, farthest = 1000;
    /// The point that the camera looks at, and the distance in metres up to which nothing hides it: nearer things in
    /// between fade out.
    vec3 subject{0};
    float through = 0;
    bool covered = false;  ///< below a roof that moves along, as in a vehicle: no rain is drawn
    /// Upright planes behind which only the ground is drawn, so that a camera behind a wall can look into the room as
    /// into a doll's house. x, z, w: the plane, facing what is drawn. y: the height above which it cuts.
    std::array<vec4, 2> cuts = uncut;
    static constexpr std::array<vec4, 2> uncut{vec4(0, 0, 0, 1), vec4(0, 0, 0, 1)};
    /// Things that a cut would go through, but that are drawn whole or not at all: least and most x and z of each. The
    /// first one carries the subject, and is always drawn.
    std::array<vec4, 8> pieces = noPieces;
    static constexpr std::array<vec4, 8> noPieces{};
    vec4 viewport{0, 0, 1, 1};  ///< x, y, width, height as shares of the screen, from the lower left
    int depth = 0;              ///< cameras with a higher depth are drawn later, over the others
    int texture = 0;            ///< draws into this texture (see textures.h) instead of the screen
    uint32_t sees = ~0u;        ///< the layers that it draws

    mat4 view() const;
    mat4 projection() const;
    /// Position in window pixels, y downwards. z is the distance ahead, negative behind the camera.
    vec3 toScreen(vec3 worldPoint) const;
    vec3 toWorld(vec2 screenPoint, float ahead) const;
    void ray(vec2 screenPoint, vec3& from, vec3& direction) const;
    bool seesPoint(vec3 worldPoint) const;
    /// The point on the way from the camera to `worldPoint` from which on things are drawn, and may hide it. `cuts`
    /// remove what is nearer.
    vec3 drawnFrom(vec3 worldPoint) const;

    /// The enabled camera that draws the screen; the first one when there are several.
    static Ref<Camera> main();
    void read(const Data& data) override;
    void onSwitched(bool runs) override;
};
