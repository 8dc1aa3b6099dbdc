// School events that take some time. People who are called away come back to them, and everybody leaves when they end.
// `Character::event` says who takes part in which.
#pragma once
class Character;

/// True if the person is at this event, awake and free. A talk doesn't matter.
bool takesPart(const Character& who, int event);
/// True while the event still has its main person: the principal for a ceremony, a dancer for a show, anybody for the
/// health check.
bool goesOn(int event);
/// True while the stage show waits for dancers. Until all have come, no bell ends the show.
bool isShowDue();
/// The ceremony, show or health check that this person should go to now, or none.
int eventFor(const Character& who);
/// True for staff who speak to everybody at a ceremony.
bool speaksToAll(const Character& who);
/// True if a person of this kind can start an event now. They don't leave another event for it.
bool canBegin(int leader);
/// The activity for free time: back to the event, if it goes on.
int afterInterruption(Character& who);
/// Sends a person who was asleep or frozen back to the event, without starting it again.
void comeTo(Character& who);
/// Ends all events, because the clock has jumped past them.
void endEvents();
/// Ends the event for this person. Returns the next activity: free time, or going home.
int leaveEvent(Character& who);
