// Is somebody's head up? To know that takes no bones.
#pragma once

class Animator;

/// Stands, walks or runs, and does nothing else.
bool isUpright(const Animator& body);
