// Autopilot: the player's character acts alone, like everybody else.
#pragma once

class Character;

void switchAutopilot(Character& player);
