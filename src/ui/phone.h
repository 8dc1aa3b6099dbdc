// The phone: calls, and its camera.
#pragma once
#include "engine/scene/object.h"

class Character;
class Main;

/// Opens the phone with its contacts, or closes it.
void togglePhone(Main& main, Character& player);
/// Holds the phone up as a camera, or puts it away.
void raiseCamera(Main& main, Character& player);
void lowerCamera(Main& main, Character& player);
bool isCameraUp(const Main& main);

/// The last person who came because the player called. Nothing once they have left or become a follower.
Ref<Character> phoneGuest();
