// How private a place is, and who may be followed, visited, watched or photographed there.
#pragma once
#include <string>

#include "engine/base/maths.h"

class Building;
class Camera;
class Character;

/// What kind of place it is, with the most private ones last.
enum class Privacy {
    none,      ///< a public place
    poolside,  ///< the school's pool and the hot spring's yard
    home,      ///< also a hut whose door is shut, and the cellar
    bedroom,   ///< any room where somebody lies in bed
    bathroom   ///< restrooms, changing rooms, baths, and homes' bathrooms with a tub
};
/// The most private place that is within `near` metres.
Privacy privacyAt(vec3 place, float near = 0);
Privacy privacyOf(const Character& who);
/// Within a few steps of a bed in the same room, even if it is empty.
bool isBesideBed(const Character& who);
/// True if the person wears ordinary clothes and is neither at home nor in a more private place nor beside a bed. Only
/// then may others come closer.
bool isInPublic(const Character& who);

/// The tag of restrooms, changing rooms and baths for girls or for boys.
inline const char* roomsFor(int sex) { return sex ? "boys" : "girls"; }
/// True in such a room, or within `near` metres of it.
bool isRoomFor(int sex, vec3 place, float near = 0);
/// In a bed, under its quilt.
bool liesInBed(const Character& who);
/// True for the nurse in the infirmary and the hospital. At a patient's home she is an ordinary guest.
bool isNurseOf(const Character& who, const Character& patient);
/// True if anybody except the nurse is still up in the room where this person lies in bed.
bool isSeenToBed(const Character& sleeper);
bool livesIn(const Character& who, const Building& house);
bool isAtOwnHome(const Character& who);

enum class Lens { openScope, scopeToOpen, camera };
/// The reason why this person may not look through a scope or take a picture with this view. It may not show private
/// places. From low down at somebody's feet no scope is opened and no picture taken, and nobody asleep is photographed
/// from near by. Empty if it is allowed.
std::string whyNotLook(const Character& who, const Camera& view, Lens lens = Lens::camera);
/// Adults and students don't visit each other at home, and nobody visits anybody at night. `near` also rules out places
/// within this distance of a home.
bool mayVisit(const Character& who, const Character& host, float near = 0);
/// False for baths and bedsides, and for restrooms and changing rooms of the other sex or another age. Staff and
/// officers may arrest people anywhere, and the nurse may go to her patients. Other hunters wait outside
/// (combat/pursuit.h).
bool mayFollow(const Character& who, const Character& other);
/// Where a person waits who may not follow: outside the door and out of sight.
vec3 placeOutside(const Character& who, const Character& other);
/// True if a person who may not follow is already waiting outside.
bool isOutside(const Character& who, const Character& other);
