// Things that are drawn but never solid: particles, trails, lines, flat pictures and words in the world.
#pragma once
#include <memory>

#include "engine/render/mesh.h"
#include "engine/scene/object.h"

/// A burst or a stream of small cards: "Particles": {"kind": "sparks"}; the kinds are data, see assets/effects.json.
/// "playing": false waits for `play`.
class Particles final : public Component {
public:
    void play();  ///< starts from the beginning
    void stop();  ///< adds no more; particles in the air live on
    bool alive() const;
    std::string kind;
    float rate = -1;  ///< particles a second; -1 takes the kind's own rate
    void onFrame() override;
    void onSwitched(bool runs) override;
    void read(const Data& data) override;

private:
    friend struct EffectParts;
    struct Speck {
        vec3 at, speed;
        float age, life, size, turn;
    };
    void add(const struct EffectKind& kind, int count);
    std::vector<Speck> specks_;
    float due_ = 0, time_ = 0;
    double until_ = 0;  ///< when the last particle in the air is gone
    bool playing_ = true;
};

/// A line through points, or a trail behind something that moves (`trail` is its length in seconds).
class Line final : public Component {
public:
    std::vector<vec3> points;
    float width = 0.05f, trail = 0;
    uint32_t rgb = 0xFFFFFF;
    std::optional<uint32_t> endRgb;  ///< the colour changes to this one along the line
    float opacity = 1;
    bool local = false;
    void onLateFrame() override;
    void onSwitched(bool runs) override;
    void read(const Data& data) override;

private:
    friend struct EffectParts;
    std::vector<double> times_;
};

/// Words in the world. Names, marks and speech balloons turn to the viewer and stay readable from afar. The writing on
/// boards doesn't turn; one reads it by looking along the label's forward.
class Label final : public Component {
public:
    void setText(const std::string& text);
    const std::string& text() const { return text_; }
    float height = 0.12f;  ///< height of a line in metres
    uint32_t rgb = 0xFFFFFF;
    enum class Back : uint8_t { none, board, balloon } back = Back::none;
    float farthest = 20, opacity = 1;
    bool facesViewer = true;
    bool alwaysInFront = false;               ///< other names give way to this one, and no board hides it
    bool comesFirst = false;                  ///< names and other words give way to it, and no wall hides it
    bool isOwn = false;                       ///< the player's own words, which need no name
    static inline bool balloonsStay = false;  ///< shows balloons while the canvas is off, as for a film
    void onSwitched(bool runs) override;
    void read(const Data& data) override;

private:
    friend struct LabelParts;
    std::string text_;
    float seen_ = -1;  ///< 1 if nothing stands between it and the viewer; fades when that changes
    bool hidden_ = false, crowded_ = false;
    std::shared_ptr<struct LabelText> laid_;
};

/// A flat picture in the world.
class Sprite final : public Component {
public:
    int texture = 0;
    std::string picture;  ///< name of an icon (assets/ui/icons.json), instead of a texture
    vec2 size{1, 1};
    uint32_t rgb = 0xFFFFFF;
    float opacity = 1;
    bool facesViewer = true;
    void onSwitched(bool runs) override;
    void read(const Data& data) override;
};

/// Paint on a body, and its removal: blood, mud, scribbles.
namespace decals {
void paint(ObjectRef body, vec3 at, vec3 direction, float size, uint32_t rgb);
void clean(ObjectRef body);
}  // namespace decals
