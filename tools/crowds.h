#pragma once
#include <span>
#include <string>

class Main;

/// Stands for a minute in each of ten crowded places, then strolls there, and counts how often the prompts of (A) and
/// (B) change without the player's doing, how often within a second, and how often within the 0.4 s that a thumb needs.
/// Words may name a device, a part of a place's name, or "all" to report each change.
void standInCrowds(Main& main, std::span<const std::string> words);
