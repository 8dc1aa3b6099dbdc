// A building is a block with rooms cut out of it, see builders/carving.h.
//
//     "Building": {
//         "blocks": [[x0, z0, x1, z1], ...], "from": -0.3, "to": 4.2,       outline and height
//         "walls": "wall", "foot": "brick", "top": "concrete", "trim": "white",
//         "inside": {"walls": "FBEFD6", "dado": "wood", "floor": "floor", ...},   defaults for the rooms
//         "rooms": [{"name": "library", "rect": [x0, z0, x1, z1], "y": 4.4, "height": 3.2, "windows": "w"}],
//         "doors": [{"at": [x, z], "along": "x", "width": 1.8, "y": 4.4, "kind": "sliding"}],
//         "windows": [{"at": [x, z], "side": "w", "size": [5, 2.6], "y": 0.4}],     besides those of the rooms
//         "panes": "clear",                                                  people can look inside
//         "roof": {"ridge": "x", "rise": 2, "colour": "roofRed"},            flat if missing
//         "home": true,                                                      somebody lives there
//         "ledges": [4.1, 7.8], "painted": [{"sides": "ns", "y": 4.7, "height": 1.5}],     windows without rooms
//         "shapes": [...]}                                                   other parts of its walls
//
// `windows` names the sides (n, e, s, w) on which a room has a row of them; `sill` and `head` are their heights. A room
// that is `open` above has no ceiling: a terrace on the roof, a yard. Each pane is an object called "win" and can
// break. Doors open a way through the wall; their kind is the stored model "doors/<kind>" that hangs in it. A door's
// "plate": {"s": "library"} is a sign above it that sticks out to the south.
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
    /// The room at this place, or within `near` metres of it; null if there is none.
    const Room* roomAt(vec3 place, float near = 0) const;

private:
    // A sphere round all rooms, for a quick check.
    vec3 middle_{0};
    float reach_ = 0;
};

/// A room and its building.
struct Indoors {
    const Building* house = nullptr;
    const Building::Room* room = nullptr;

    explicit operator bool() const { return room; }
    /// True if the place is in this room, or within `near` metres.
    bool holds(vec3 place, float near = 0) const;
};
/// The room at this place; none outside.
Indoors indoorsAt(vec3 place);
/// True inside a house or flat where somebody lives, or within `near` metres.
bool isHomeAt(vec3 place, float near = 0);
/// True on the roof of a home. Paths to it end in the rooms below.
bool isOnHome(vec3 place);
