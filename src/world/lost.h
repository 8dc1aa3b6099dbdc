// Nobody and nothing stays out of the world: what sank through the ground, or fell past its edge, lies on it again.
#pragma once

/// Once a second: people, dead and alive, and vehicles that stand about. Whom everybody has forgotten goes on, too.
void bringBackLost();
