// Where nobody is followed, watched or photographed: restrooms, changing rooms, baths, whoever sits in a tub at home,
// and rooms in which somebody lies in bed.
#pragma once
#include <string>

#include "engine/scene/object.h"

class Building;
class Camera;
class Character;
class Main;

/// In a restroom, a changing room or the bath.
bool isUndisturbed(const Character& who);
/// Is a restroom, a changing room or the bath so near to a place?
bool isUndisturbed(vec3 place, float near);
/// In whose bathroom it is; none elsewhere.
ObjectRef tubBeside(const Character& who);
/// In a bed, below its quilt.
bool liesInBed(const Character& who);
/// Who lies in bed in the room where somebody is, be it that one itself; none elsewhere.
Ref<Character> sleeperBeside(const Character& who);
/// The nurse in infirmary and hospital; at home she is a guest like others.
bool isNurseOf(const Character& who, const Character& patient);
/// Is anybody but the nurse still up where somebody lies in bed?
bool isSeenToBed(const Character& sleeper);
bool livesIn(const Character& who, const Building& house);
bool isAtOwnHome(const Character& who);
/// Is anybody else in that house, up or in bed?
bool isShared(const Building& house, const Character& who);
/// In a restroom, a changing room, a bath or a bathroom with a tub, or where somebody lies in bed.
bool isPrivate(const Character& who);
/// Within a few steps of a bed in the same room, whoever lies in it or not.
bool isBesideBed(const Character& who);
/// Not in what one swims, bathes or sleeps in, nor at home, in a private place or beside a bed: nobody comes closer
/// otherwise.
bool isInPublic(const Character& who);

/// A restroom, a changing room, the hot spring, the school's pool, a bathroom with a tub, or where somebody lies in
/// bed. Nobody who plays elsewhere comes there.
bool isPrivatePlace(const Main& main, vec3 place);
/// Why somebody takes no picture and looks through no scope with this camera: it is in a private place or looks into
/// one, at a killer's captive, or from nearby at a body from its feet; the phone, also from nearby at somebody drugged.
/// Nothing if it may.
std::string whyNotLook(const Character& who, const Camera& lens, bool isPhone = false);
/// Grown-ups and pupils don't visit each other at home, and nobody visits anybody at night; nor, if that is asked, so
/// near to a home.
bool mayVisit(const Character& who, const Character& host, float near = 0);
/// To no bath and no bedside, nor into a restroom or a changing room of the others, or of another age. Staff and
/// officers arrest people anywhere, and the nurse sees to her patients; whoever else hunts somebody waits outside
/// (combat/pursuit.h).
bool mayFollow(const Character& who, const Character& other);
/// Where somebody waits who may not follow: before the door, and not in sight.
vec3 placeOutside(const Character& who, const Character& other);
/// Does somebody who may not follow already wait outside?
bool isOutside(const Character& who, const Character& other);
