// Tells whether somebody is upright, without placing their bones.
#pragma once

class Animator;

/// True if the person stands, walks or runs, and does nothing else.
bool isUpright(const Animator& body);
