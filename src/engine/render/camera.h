// Eyes of the game: what they see goes to the screen, to a part of it, or into a picture.
#pragma once
#include <array>

#include "engine/scene/object.h"

class Camera final : public Component {
public:
    float fieldOfView = 60;  ///< vertical, degrees
    float nearest = 0.1f, farthest = 1000;
    /// What it looks at, and metres before the eye up to which nothing hides that: things between the two thin out.
    vec3 subject{0};
    float through = 0;
    bool covered = false;  ///< by a roof that moves along, below which it doesn't rain
    /// Upright planes, behind which nothing is drawn but the ground: as into a doll's house it can look into a room
    /// from behind a wall. x, z, w: the plane, facing what is drawn; y: the height from which on it cuts.
    std::array<vec4, 2> cuts = uncut;
    static constexpr std::array<vec4, 2> uncut{vec4(0, 0, 0, 1), vec4(0, 0, 0, 1)};
    /// What a cut would go through, but is drawn whole or not at all: least and most x and z of each piece. The first
    /// bears the subject, and is always drawn.
    std::array<vec4, 8> pieces = noPieces;
    static constexpr std::array<vec4, 8> noPieces{};
    vec4 viewport{0, 0, 1, 1};  ///< x, y, width, height as shares of the screen, from the lower left
    int depth = 0;              ///< higher ones are drawn later, over the others
    int texture = 0;            ///< draws into this texture (see textures.h) instead of the screen
    uint32_t sees = ~0u;        ///< layers

    mat4 view() const;
    mat4 projection() const;
    /// Pixels of the window, y downwards; z is the distance ahead, negative behind.
    vec3 toScreen(vec3 worldPoint) const;
    vec3 toWorld(vec2 screenPoint, float ahead) const;
    void ray(vec2 screenPoint, vec3& from, vec3& direction) const;
    bool seesPoint(vec3 worldPoint) const;
    /// On the way from the eye to a point: from here on things are drawn, and may hide it.
    vec3 drawnFrom(vec3 worldPoint) const;

    /// The enabled camera that draws the screen; the first one when there are several.
    static Ref<Camera> main();
    void read(const Data& data) override;
    void onSwitched(bool runs) override;
};
