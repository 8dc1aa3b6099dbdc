// Makes what the wardrobe holds from assets/costume: meshes and materials by number.
#pragma once
#include "costume/wardrobe.h"

/// All meshes and materials that people wear. Done once; dressing only exchanges them.
void fillWardrobe(Wardrobe& wardrobe);

/// What somebody has on with an outfit number: a mesh, and what goes into its two slots. No mesh: as before.
struct Dress {
    MeshRef mesh;
    std::array<MaterialRef, 2> materials;
};
/// `slot` of the cast chooses among three bath robes.
Dress dressFor(const Wardrobe& wardrobe, int sex, int model, int cosNo, int eyeColor, int slot = 0);

/// Grown-ups share the bodies of students, but have smaller heads beside the rest.
constexpr float headOfGrownUps = 0.87f;

/// A hairstyle by its number.
MeshRef hairOf(bool girl, int hairNo);

/// Skin, clothes and hair of somebody whom something befell: "ice", "stone", "burnt", "zombie".
MaterialRef fateMaterial(const std::string& name);

/// Hair of a listed colour, in place of a mixed one or of ice.
void colourHair(const Wardrobe& wardrobe, const Character& who, int hairColor);
