// The quality of the picture.
#pragma once

class Main;

/// Applies the quality from the settings.
void showQuality(Main& main);
