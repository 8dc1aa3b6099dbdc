// Nobody and nothing stays out of the world: what sank through the ground or fell past its edge, and who was left on a
// roof or is held by nobody.
#pragma once

/// Once a second: people, dead and alive, and vehicles that stand about.
void bringBackLost();
