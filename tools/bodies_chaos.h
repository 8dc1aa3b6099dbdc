#pragma once

/// Lets everybody fight for some days, then prints what is wrong with the school on the next morning.
void watchChaos(int days);
/// Plays some days of whims, bites and fights, revives everybody, and prints the figures of two quiet days. They should
/// be like those of an undisturbed game: 0 days plays that, and -3 plays it from the same weekday on as 3.
void watchAftermath(int days);
