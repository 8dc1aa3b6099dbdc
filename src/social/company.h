// The player calls people, takes them along, and lets them go.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/object.h"

class Character;

/// Chases, flees, sees to a body, is under arrest or in the cell: no wave, no call and no curiosity comes first.
bool isBeyondCall(const Character& who);
/// Is beyond call, or in a fight.
bool hasBiggerWorries(const Character& who);

/// Does this one come along with that one? Also while it talks with others, or looks for a seat near by.
bool comesAlong(const Character& who, const Character& leader);
/// Comes because that one has called, or has come and waits for a word.
bool comesWhenCalled(const Character& who, const Character& caller);
/// All who come along with somebody, whoever likes it most first: where seats are few, friends come before strangers.
std::vector<Ref<Character>> companyOf(const Character& leader);
/// Is the leader already some steps ahead, about to swing into the follower, or where the follower has to leave? Then
/// the follower has no time to chat.
bool fallsBehind(const Character& who);
/// Takes somebody to a place at once, with those who come along and are near; who has to stay behind is named.
void goTogether(Character& leader, vec3 to);
/// Has something kept it from coming along, so that it comes back now?
bool comesBack(const Character& who);
/// Whoever has only stopped to look at something comes along again: now one leaves.
void gatherCompany(Character& leader);
/// Is a bell's duty so short, a lesson, a meal or the sweeping, that it comes back after it?
bool returnsAfter(const Character& who, int duty);
/// Says that it comes back after this duty.
void excuse(const Character& who, int duty);
/// Says goodbye, to whoever it came along with.
void takeLeave(Character& who, Character& leader);
/// One more in a message that names several.
void addName(std::string& names, const Character& who);

/// Everybody near who has time: to go where somebody goes, or to come there.
void sendFollowMe(Character& who);
void sendCall(Character& who);
/// Everybody who came or follows goes on with its day.
void sendByeBye(Character& who);

// following.cpp
/// Sits or poses, so that whoever comes along sits down, too; but not at its desk in a lesson.
bool invitesToSit(const Character& who);
/// Near somebody, with no wall in between: there one sits in company.
bool isInCompany(vec3 place, const Character& leader);
/// Whoever has sat down along with somebody stays there while that one gets up to serve, until it goes elsewhere.
bool keepsSeatFor(const Character& who, const Character& leader);
/// Before a place that is private, until whoever is in there comes out; but not into the night.
Routine<> waitOutside(Character& who, Character& host);
