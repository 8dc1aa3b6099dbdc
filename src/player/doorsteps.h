// What the player leaves before the doors of homes, baths, changing rooms and restrooms.
#pragma once
class Character;

/// Each frame of the player. Nobody living is carried, borne or driven into a home, a bath or a restroom: at
/// the door both go on their own feet, and whoever came along waits where it may not follow.
/// Carrying, piggyback and two on a saddle also end where social/closeness.h no longer allows them, as in swimwear.
void letGoAtDoor(Character& player);
