// How much the picture shows.
#pragma once

class Main;

/// The picture becomes what the settings say.
void showQuality(Main& main);
