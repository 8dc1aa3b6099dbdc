// Which parts of the game's screen are visible.
#pragma once
class Main;

/// Shows or hides all icons at the top right. They are hidden while the player walks.
void showIcons(Main& main, bool on);
/// Shows or hides the zoom buttons, which are for dancing.
void showZoom(bool on);
