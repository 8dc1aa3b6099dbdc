#pragma once

/// Everybody strikes whoever is near, for some days; on the next morning the school should go on. Prints what is left
/// of it, and what is wrong with whom.
void watchChaos(int days);
