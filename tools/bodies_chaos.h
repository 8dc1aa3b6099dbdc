#pragma once

/// Everybody strikes whoever is near, for some days; on the next morning the school should go on. Prints what is left
/// of it, and what is wrong with whom.
void watchChaos(int days);
/// Some days of whims, bites and fights; then all are revived, and two quiet days should be like those of a game in
/// which nothing has happened: 0 days play that, and -3 does so from the same weekday on as 3.
void watchAftermath(int days);
