// How large somebody is beside others.
#pragma once

class Character;

/// How many times the usual body, whatever made it so: growth (`height`) as well as medicines (`titan`).
float sizeOf(const Character& who);
