// Makes what the wardrobe holds from assets/costume: meshes and materials by number.
#pragma once
#include "costume/wardrobe.h"

/// All meshes and materials that people wear. Done once; dressing only exchanges them.
void fillWardrobe(Wardrobe& wardrobe);

/// Skin, clothes and hair of somebody whom something befell: "ice", "stone", "burnt", "zombie".
MaterialRef fateMaterial(const std::string& name);
