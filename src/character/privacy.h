// Where nobody is followed, watched or photographed: restrooms, changing rooms, baths, and whoever sits in a tub at
// home.
#pragma once
#include "engine/scene/object.h"

class Character;

/// In a restroom, a changing room or the bath.
bool isUndisturbed(const Character& who);
/// In whose bathroom it is; none elsewhere.
ObjectRef tubBeside(const Character& who);
/// With whatever camera.
bool mayTakePictures(const Character& who);
/// To no bath, nor into the restroom of the others. Whoever is after a culprit may go anywhere.
bool mayFollow(const Character& who, const Character& other);
