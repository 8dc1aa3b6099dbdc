// School events that take a while: whoever is called away comes back to them, and nobody stays when they are over.
// `Character::event` says who belongs to which.
#pragma once
class Character;

/// Is at this event, awake and free; a conversation doesn't count.
bool takesPart(const Character& who, int event);
/// As long as the principal is there for a ceremony, a dancer for a show, and anybody for the health check.
bool goesOn(int event);
/// Bells end a show, but not before anybody has danced.
bool isShowDue();
/// The ceremony, show or health check to which this one of the school is called now, or none.
int eventFor(const Character& who);
/// Staff at a ceremony: what it says is for everybody who is there.
bool speaksToAll(const Character& who);
/// Could somebody of this kind begin an event now? They don't leave another one for it.
bool canBegin(int leader);
/// What free time comes to: back to the event, if that goes on.
int afterInterruption(Character& who);
/// For who was out of it, asleep or petrified: goes back to the event, but doesn't begin it anew.
void comeTo(Character& who);
/// Somebody has leapt past all that goes on: it is over for everybody.
void endEvents();
/// The event is over for this person. Answers what comes then: free time, or the way home.
int leaveEvent(Character& who);
