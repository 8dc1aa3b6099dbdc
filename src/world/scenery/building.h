// A building is a block with rooms cut out of it: see builders/carving.h.
//
//     "Building": {
//         "blocks": [[x0, z0, x1, z1], ...], "from": -0.3, "to": 4.2,       outline and height
//         "walls": "wall", "foot": "brick", "top": "concrete", "trim": "white",
//         "inside": {"walls": "FBEFD6", "dado": "wood", "floor": "floor", ...},   what rooms have that don't say
//         "rooms": [{"name": "library", "rect": [x0, z0, x1, z1], "y": 4.4, "height": 3.2, "windows": "w"}],
//         "doors": [{"at": [x, z], "along": "x", "width": 1.8, "y": 4.4, "kind": "sliding"}],
//         "windows": [{"at": [x, z], "side": "w", "size": [5, 2.6], "y": 0.4}],     besides those of the rooms
//         "panes": "clear",                                                  one sees what goes on inside
//         "roof": {"ridge": "x", "rise": 2, "colour": "roofRed"},            a flat one when it says nothing
//         "home": true,                                                      somebody lives there
//         "ledges": [4.1, 7.8], "painted": [{"sides": "ns", "y": 4.7, "height": 1.5}],     windows nobody looks out of
//         "shapes": [...]}                                                   whatever else belongs to its walls
//
// `windows` names the sides (n, e, s, w) on which a room has a row of them; `sill` and `head` are their heights. A room
// that is `open` above has no ceiling: a terrace on the roof, a yard. Each pane is an object called "win"; it breaks.
// Doors open a way through the wall; their kind is the stored model "doors/<kind>" that hangs in it. A door's "plate":
// {"s": "library"} is a sign above it that sticks out to the south.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

enum class Surface : uint8_t;

class Building final : public Component {
public:
    struct Room {
        std::string name;
        vec3 low, high;
        Surface floor;
    };
    std::vector<Room> rooms;
    bool isHome = false;

    void read(const Data& data) override;
    /// Null outside.
    const Room* roomAt(vec3 place) const;

private:
    // Round all rooms: most places are far from most houses, and that is quickly told.
    vec3 middle_{0};
    float reach_ = 0;
};

/// A room of whatever building.
struct Indoors {
    const Building* house = nullptr;
    const Building::Room* room = nullptr;

    explicit operator bool() const { return room; }
    /// Is that place in it, or so near to it?
    bool holds(vec3 place, float near = 0) const;
};
/// Where somebody is who stands there; nothing outside.
Indoors indoorsAt(vec3 place);
/// In somebody's house or flat, or so near to one.
bool isHomeAt(vec3 place, float near = 0);
/// On the roof of a home: the way there ends in the rooms below.
bool isOnHome(vec3 place);
