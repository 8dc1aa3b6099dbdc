// Brings people and vehicles back into the world: those who sank into the ground, fell over its edge, were left on a
// roof, or are held by nobody.
#pragma once

/// Called once a second, for people (dead or alive) and parked vehicles.
void bringBackLost();
