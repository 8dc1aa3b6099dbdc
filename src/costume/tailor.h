// Makes the meshes and materials of the wardrobe from the files in assets/costume.
#pragma once
#include "costume/wardrobe.h"

/// Makes all meshes and materials that people wear. This is done once; dressing a person only exchanges them.
void fillWardrobe(Wardrobe& wardrobe);

/// How an outfit looks: a mesh, and the materials of its two slots. There is no mesh if the body hasn't got
/// this outfit.
struct Dress {
    MeshRef mesh;
    std::array<MaterialRef, 2> materials;
};
/// The mesh and materials of an outfit number. `slot` is the person's slot in the cast, which chooses one of three
/// bathrobes.
Dress dressFor(const Wardrobe& wardrobe, int sex, int model, int cosNo, int eyeColor, int slot = 0);

/// Scale of a grown-up's head. They have the same bodies as students, but smaller heads in proportion.
constexpr float headOfGrownUps = 0.87f;

/// The mesh of a hairstyle number.
MeshRef hairOf(bool girl, int hairNo);

/// The material that covers skin, clothes and hair: "ice", "stone", "burnt" or "zombie".
MaterialRef fateMaterial(const std::string& name);

/// Gives the hair one of the listed colours. It replaces a mixed colour, or ice.
void colourHair(const Wardrobe& wardrobe, const Character& who, int hairColor);
