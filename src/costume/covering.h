// Ice, stone and soot lie over whatever somebody has on.
#pragma once

class Character;

/// Shows what covers somebody now, or else the clothes as they were below.
void showCovering(Character& who);
