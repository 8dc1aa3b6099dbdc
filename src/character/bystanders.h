// People who stand or sit where somebody goes or bends down. No head comes to their hips: whoever is low keeps off
// them, and they make room for it (elbow_room.cpp). The player walks past the shoulders of those who walk.
#pragma once
#include <optional>

#include "engine/base/maths.h"

class Character;

/// Does somebody else stand or lie that near to a place, on the same floor?
bool isAnybodyAt(vec3 place, float within, const Character& but);
/// Its feet go, also when it only steps aside.
bool isWalking(const Character& who);
/// Does one get past whoever stands there, on one side or the other? In a narrow door one squeezes through.
bool hasRoomBeside(vec3 there, vec3 right);
/// Who stays there is in everybody's way: between two hedges, or between the end of a table and the lockers.
bool isPassage(vec3 place);
/// Prays, talks or is held, and doesn't make room for anybody.
bool staysThere(const Character& who);
/// Crouches, kneels, ties a shoe, picks something up or is tiny: the head is as low as the hips of those who stand.
bool isBentLow(const Character& who);
/// The point of the floor that is below the head of whoever bends.
vec3 belowHead(const Character& who);
/// The point of the floor that is below the hips of whoever stands.
vec3 belowHips(const Character& who);
/// How far from somebody who stands or sits a low head stays: one sneaks up from behind, not before the knees.
float roomBefore(const Character& who, vec3 head);
/// Somebody stands so near that there is no room to bend down.
bool isCrowded(const Character& who, vec3 place);
/// Who else stands near the line between two places, or farther on up a stair or at the rim of a pool: how far the
/// floor of the highest one is above the first place. Nothing if nobody does.
std::optional<float> floorOfOthers(const Character& but, vec3 from, vec3 to, float reach);
/// The way of somebody low, in metres a second, led round those who stand or sit there. Who rests is led off those who
/// can't make room.
vec3 roundOthers(const Character& low, vec3 way);
/// The way of somebody upright, led past the shoulders of those who walk there. One comes up to whoever stands, and who
/// pushes on goes round: nobody goes through anybody, or stops in whoever can't make room.
vec3 pastOthers(const Character& who, vec3 way);
/// Each frame of whoever sits on the floor: the player who stops right before or behind it steps back.
void keepPlayerOff(const Character& sitting);
