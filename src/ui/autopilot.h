// The player's character lives by itself, like everybody else.
#pragma once

class Character;

void switchAutopilot(Character& player);
