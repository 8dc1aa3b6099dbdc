// What the player leaves before the doors of homes, baths, changing rooms and restrooms.
#pragma once
class Character;

/// Each frame of the player. Nobody living is carried, borne or driven into a home, a bath or a restroom: at
/// the door both go on their own feet, and whoever came along waits where it may not follow.
/// Whoever is in the arms, on a back or close behind on two wheels is also let go where social/closeness.h no longer
/// allows it, as in swimwear or beside a bed.
void letGoAtDoor(Character& player);
