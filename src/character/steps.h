// The steps of a person's frame that several files share. What one file alone needs is a function of that file.
#pragma once
#include "character/character.h"

/// One frame in so many, and everybody in another: what costs much is spread over them.
bool takesTurn(const Character& who, long often);

// Parts of `onFrame`
void comeBack(Character& who);
void Mob(Character& who);
void Zombie(Character& who);

// People who are dead, asleep or held still
void lieDead(Character& who);
void lieStill(Character& who);

// Needs
bool changeNeeds(Character& who);
void suffer(Character& who);
bool goToRestroom(Character& who);
void grumble(Character& who);
bool feedMyself(Character& who);

// Thoughts
bool think(Character& who);
void refreshHandles(Character& who);
bool decide(Character& who);
void showLove(Character& who);  ///< hearts rise over somebody who sees a great love

// Witnesses
bool witnessCrime(Character& who);
void guardPrivacy(Character& who);
bool noticeAlarms(Character& who);

// Walking
void walkOn(Character& who);
void setPace(Character& who, float pace);
void mindOthers(Character& who);
void keepLane(Character& who, vec3 here);
void cutCorner(Character& who);
/// Where the ground has a step, ways lead over a slope, and at the foot of some stairs a way goes on through the air.
/// Whoever stops there stands on the ground.
void standOnStep(Character& who);
bool isStepUp(vec3 here, vec3 place);  ///< onto a sofa, to which the mesh leads as to a stair
void standApart(Character& who);
void stepPastOthers(Character& who);                  ///< on its way to another place to stand
void stepOutOfSeat(Character& who);                   ///< for whoever has got up, and stays there for a moment
float lacksRoomAt(const Character& who, vec3 there);  ///< how many metres nearer to others than people stand
void standApartAboard(Character& who);
bool isAisleBlocked(const Character& who, vec3 next);  ///< by others, for whoever goes on to there aboard
void walkCorners(Character& who, float step);
void walkAboard(Character& who, float step);
bool goalHasMoved(Character& who);
Routine<bool> walkRightTo(Character& who, vec3 pos);           ///< to a point, and not to `goalBias` beside it
void planWay(Character& who);                                  ///< to where it is going
void openWayOut(const Character& who);                         ///< of a hut that somebody has shut
void leaveFootsteps(Character& who);                           ///< where the mesh ends, for whoever follows
bool walkInFootsteps(Character& who);                          ///< false where the mesh leads on
bool isWayBlocked(Character& who);                             ///< by something that stands there only now
ObjectRef tubBeside(const Character& who);                     ///< in whose bathroom it is; none elsewhere
bool mayFollow(const Character& who, const Character& other);  ///< to no bath, nor into the restroom of the others
bool isUndisturbed(const Character& who);                      ///< in a restroom, a changing room or the bath
bool mayTakePictures(const Character& who);                    ///< with whatever camera; not there, nor beside a tub
vec3 insideRide(const Character& who, vec3 at);
vec3 placeAboard(Character& who, const Character& other);  ///< where it stands with the other, on a moving floor
vec3 stepAlongAisle(vec3 at, vec3 goal, float step);       ///< between those who stand there
/// Where somebody can stand in this bus or tram, as near as possible to a place in it. None when it is full.
std::optional<vec3> standingRoom(const Character& who, const Object& car, vec3 wish);
/// Metres to the north: the sea begins at the one, and paths end a little way out at the other.
inline constexpr float seaBegins = -200, pathsEnd = -203;
/// In the water: on its ground, or as deep as one swims.
vec3 footing(const Character& who, vec3 at);
