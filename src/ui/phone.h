// The phone: calls, and its camera.
#pragma once
#include "engine/scene/object.h"

class Character;
class Main;

/// Opens the phone with its contacts, or closes it.
void togglePhone(Main& main, Character& player);
/// The phone is held up as a camera, and put away again.
void raiseCamera(Main& main, Character& player);
void lowerCamera(Main& main, Character& player);
bool isCameraUp(const Main& main);

/// Who has come because the player called, until it goes or comes along; the last one of several.
Ref<Character> phoneGuest();
