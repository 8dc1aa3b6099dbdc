// How people hold food and drink, and bring them to the mouth.
#pragma once

class Character;

/// Holds the food in the right hand upright, and lowers the hand once the food is gone. Call it in every frame, before
/// anything else reaches for something with a hand that eats.
void holdFood(Character& who);
