// Ice, stone and soot, which cover a person with all their clothes.
#pragma once

class Character;

/// Shows what covers a person now. When nothing does, shows their clothes again.
void showCovering(Character& who);
