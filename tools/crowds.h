#pragma once
#include <span>
#include <string>

class Main;

/// Stands for a minute in each of ten crowded places, then strolls about there, and counts how often (A) and (B) become
/// something else without the player's doing, how often within a second, and what a thumb would meet that needs 0.4 s.
/// Words may name a device as for the first words, part of a place, or "all", which tells of each change.
void standInCrowds(Main& main, std::span<const std::string> words);
