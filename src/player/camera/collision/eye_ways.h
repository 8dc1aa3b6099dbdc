// How far the camera can move between walls, and what stands in its way.
#pragma once
#include <array>
#include <vector>

#include "engine/scene/object.h"

constexpr float usualField = 40;  ///< field of view in degrees, with enough room behind the player
/// Share of half the picture's width. Farther from the middle, the edge cuts off the player.
constexpr float wholeFigure = 0.8f;

/// What the camera would do without walls.
struct EyeWish {
    vec3 feet, look;        ///< the player's feet, and the point that the camera looks at
    vec3 orbit;             ///< the place behind the player
    vec3 carried{0};        ///< how far a bus or the like has moved the player since the last frame
    float halfWidth = 33;   ///< half the picture's width with `usualField`, in degrees
    float toTheRight = 1;   ///< share of that up to which no button covers the player
    float tilt = 0;         ///< pitch: degrees that the camera looks down
    float size = 1;         ///< the player's size: 1 is usual
    float tub = 0;          ///< metres round a player in a bed or tub that are never cut away
    bool aims = false;      ///< the player aims, so that the view has to stay as it is
    bool isTurned = false;  ///< a hand turns the view in this frame
    bool isLed = false;     ///< the left stick moves the player
    bool isPulled = false;  ///< the left stick moves the player towards the camera
    bool isAboard = false;  ///< in a bus or tram, where the picture may show the street
    ObjectRef own;          ///< the vehicle that the player drives: it never blocks the camera
    /// True in a bed or a tub. The camera may go far round the player then, to stay inside the room.
    bool rests() const { return tub > 0; }
    /// True if no wall may be cut away.
    bool staysInside() const { return aims || own; }
};

/// Degrees to turn in this frame, at so many a second. They are taken off those that are left.
float takeTurn(float& left, float rate);

/// The camera keeps this many metres from walls. The player keeps more, so that it can follow along them.
constexpr float eyeSize = 0.17f;
/// Where the camera gets to on a straight way. The vehicle `own` doesn't block it.
vec3 glideEye(vec3 from, vec3 by, const ObjectRef& own = nullptr);
/// How far back the camera can go from a point, with the view turned that way.
float roomBehind(vec3 middle, float tilt, float heading, float away);
/// How many metres of a straight way are free of things in these layers.
float freeTo(vec3 from, vec3 direction, float reach, const ObjectRef& own, uint32_t layers);
/// True if nothing is between the two points. The camera may graze a wall that it touches already.
bool isWayFree(vec3 from, vec3 to, const ObjectRef& own);

/// Where the camera gets to on the way from the middle of a picture, if it also has to see what is beside that middle.
vec3 glideWide(vec3 middle, vec3 eye);
/// True if no wall, furniture, machine or door blocks the view of a face.
bool seesFace(vec3 eye, vec3 face);

/// Furniture, coats and restroom cabins that the camera is inside of, or that stand right before it on the way to a
/// face. Things that nobody runs into, such as goods on a shelf, are too small to matter.
std::vector<ObjectRef> thingsAtEye(vec3 eye, vec3 face);

/// How far the camera could go back from the player's head, all around. So it can move away from a post in time.
class FreeWays {
public:
    /// Measures some of the directions, until all are up to date. True when something has moved, so that it starts
    /// anew.
    bool look(vec3 head, vec3 back, const EyeWish& wish, bool fresh);
    bool isSure() const { return unfelt_ == 0; }  ///< all directions are up to date
    /// How far back the camera may be at a heading, so that it can still come nearer in time when the view turns. Along
    /// a wall it may stay farther away, if it can go to the open side.
    float at(float heading) const;

private:
    bool hasChanged(vec3 head, vec3 back);

    static constexpr int ways = 60;
    static constexpr int aside = 14;  ///< so many matter on either side of the view
    static constexpr int thatMatter = 2 * aside + 1;
    static size_t wayNo(int way) { return size_t((way % ways + ways) % ways); }
    bool goesAside_ = true;
    int middle_ = 0;                  ///< the direction of the view
    std::array<float, ways> free_{};  ///< metres that are free, by heading
    int unfelt_ = 0;                  ///< how many were measured before the last change
    int next_ = 0;                    ///< the one that is measured next
    vec3 felt_{0};                    ///< the player's head at the last measurement
    float feltTo_ = 0;                ///< the heading then
    vec3 seenFrom_{0}, seenTo_{0};    ///< head and way back at the last change
    long stirred_ = 0;                ///< see `hasStirred`
};
