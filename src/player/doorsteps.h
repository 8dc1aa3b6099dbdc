// What the player has to leave outside homes, baths, changing rooms and restrooms.
#pragma once
class Character;

/// Called in each frame. Living people can't be carried, ridden or driven into a home, a bath or a restroom: at the
/// door both stand on their own feet, and the other person waits if they may not follow. Carrying, piggyback and two on
/// a saddle also end where social/closeness.h no longer allows them, as in swimwear.
void letGoAtDoor(Character& player);
