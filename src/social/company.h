// Calling people, taking them along, and sending them away.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/object.h"

class Character;

/// True for people who chase, flee, tend a body, are under arrest or sit in the cell. They react to no wave or call,
/// and aren't curious.
bool isBeyondCall(const Character& who);
/// Beyond call, or in a fight.
bool hasBiggerWorries(const Character& who);

/// True if `who` follows `leader`, even while talking to others or looking for a seat nearby.
bool comesAlong(const Character& who, const Character& leader);
/// True if `who` is coming because `caller` has called, or has arrived and waits to be spoken to.
bool comesWhenCalled(const Character& who, const Character& caller);
/// All followers of this leader. Those who like the leader most come first, so that they get the seats if there are
/// few.
std::vector<Ref<Character>> companyOf(const Character& leader);
/// True if the leader has moved on, is about to swing something at this follower, or is where the follower may not
/// stay: no time to chat.
bool fallsBehind(const Character& who);
/// Moves a person and their nearby followers to another place at once. Names those who have to stay behind.
void goTogether(Character& leader, vec3 to);
/// True if this person has a leader, and would return to them after an interruption.
bool comesBack(const Character& who);
/// Makes followers come along who have only stopped to look at something, because the leader is leaving.
void gatherCompany(Character& leader);
/// True if the duty is short (a lesson, a meal or cleaning) and the follower comes back after it.
bool returnsAfter(const Character& who, int duty);
/// Tells the leader that this follower comes back after the duty.
void excuse(const Character& who, int duty);
/// Says goodbye to the leader and stops following.
void takeLeave(Character& who, Character& leader);
/// Adds a name to a message that lists several people.
void addName(std::string& names, const Character& who);

/// Asks everybody nearby who has time: to follow, or to come here.
void sendFollowMe(Character& who);
void sendCall(Character& who);
/// Sends away everybody who came or follows.
void sendByeBye(Character& who);

// following.cpp
/// True if this person sits or poses, so that followers sit down, too. A desk during a lesson doesn't count.
bool invitesToSit(const Character& who);
/// True if the place is near the leader and no wall is in between, so that a follower may sit there.
bool isInCompany(vec3 place, const Character& leader);
/// True if the follower keeps their seat while the leader gets up to serve, until the leader goes elsewhere.
bool keepsSeatFor(const Character& who, const Character& leader);
/// Waits outside a private place until the host comes out, but not into the night.
Routine<> waitOutside(Character& who, Character& host);
