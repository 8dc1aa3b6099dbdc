// What an eye between walls would like, and how far it can go.
#pragma once
#include <array>
#include <vector>

#include "engine/scene/object.h"

constexpr float usualField = 40;  ///< of view, degrees: with enough room behind the player
/// Farther from the picture's middle, as a share of half its width, its edge cuts off the player.
constexpr float wholeFigure = 0.8f;

/// What the camera would do in the open.
struct EyeWish {
    vec3 feet, look;        ///< of the player: where it stands, and what is looked at
    vec3 orbit;             ///< where the eye would like to be
    vec3 carried{0};        ///< how far a bus or the like has taken the player since the last frame: those are no steps
    float halfWidth = 33;   ///< of the picture, degrees, with `usualField`: from nearby it is wider
    float toTheRight = 1;   ///< share of that where nothing lies over the player
    float tilt = 0;         ///< of the view: degrees that it looks down
    float size = 1;         ///< of the player: 1 is usual
    float tub = 0;          ///< metres round the player that stay in the picture with it
    bool aims = false;      ///< along the view, which has to stay as it is
    bool isTurned = false;  ///< by hand, in this frame
    bool isLed = false;     ///< the player, by the left stick: where that leads goes by the view
    bool isPulled = false;  ///< and towards the eye
    bool isAboard = false;  ///< bus or tram: the street belongs to what one sees
    ObjectRef own;          ///< vehicle: no wall for whoever drives it
    /// Who lies in a bed or a tub has time, and sees the room rather from within, however far the eye goes round.
    bool rests() const { return tub > 0; }
    /// No wall is left out for it.
    bool staysInside() const { return aims || own; }
};

/// Degrees to turn in this frame, of those that are left: so many a second.
float takeTurn(float& left, float rate);

/// It keeps this far from walls: less than the player, whom it follows along them.
constexpr float eyeSize = 0.17f;
/// As far as the eye can go on a straight way; the object named is no wall.
vec3 glideEye(vec3 from, vec3 by, const ObjectRef& own = nullptr);
/// Metres that are free on a straight way, as far as things of these layers go.
float freeTo(vec3 from, vec3 direction, float reach, const ObjectRef& own, uint32_t layers);
/// Nothing is between the two. The eye may graze a wall that it touches already.
bool isWayFree(vec3 from, vec3 to, const ObjectRef& own);

/// Furniture, coats, cabins of restrooms: what the eye would look out of, or what stands right before it on the way to
/// a face. Goods on a shelf and bags on a back, which hold up nobody, are too small for that.
std::vector<ObjectRef> thingsAtEye(vec3 eye, vec3 face);

/// How far the eye could go back from a head, all around, so that it makes way for a post before the post is there.
class FreeWays {
public:
    /// Looks at some of the ways around the view, until all of them are known as they are now. True when something has
    /// moved, and they may be others.
    bool look(vec3 head, vec3 back, const EyeWish& wish, bool fresh);
    bool isSure() const { return unfelt_ == 0; }  ///< all of them are known
    /// How far back it may be at a heading, so that it can still come nearer in time when the view turns. Along a wall
    /// it has time, if it may go aside: there it can make way to the open side.
    float at(float heading) const;

private:
    bool hasChanged(vec3 head, vec3 back);

    static constexpr int ways = 60;
    static constexpr int aside = 14;  ///< of them on either side of the view matter
    static constexpr int thatMatter = 2 * aside + 1;
    static size_t wayNo(int way) { return size_t((way % ways + ways) % ways); }
    bool goesAside_ = true;
    int middle_ = 0;                  ///< the way at the view's middle
    std::array<float, ways> free_{};  ///< metres from the head, by heading
    int unfelt_ = 0;                  ///< of these: looked at before the last change
    int next_ = 0;                    ///< of those around the view: the one that is looked at next
    vec3 felt_{0};                    ///< the head, when it last looked around
    float feltTo_ = 0;                ///< and the heading
    vec3 seenFrom_{0}, seenTo_{0};    ///< head and way back, at the last change
    long stirred_ = 0;                ///< see `hasStirred`
};
