// The meshes and materials of clothes by number, which all people share, and the state of the colour editor.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/scene/component.h"

class Picture;

class Character;
/// Can the colour editor change what this person wears?
bool comesInAnyColour(const Character& who);
/// Can this person wear an item of the title menu's wardrobe? It depends on their sex and body.
bool suitsWardrobe(int item, const Character& who);
/// Takes off the clothes that are worn piece by piece.
void takeSetOff(Character& who);

struct Wardrobe {
    /// Hair materials by hair colour
    std::vector<MaterialRef> hairMaterials, maleHairFace, maleHair02;
    /// Costume, face and eye materials by number
    std::vector<MaterialRef> costuneMaterials, faceMaterials, naokoMaterials, sakuraMaterials, maleCos;
    std::vector<MeshRef> maleMesh, humanoidMeshes, humanoidMeshes2;  ///< Body meshes by costume number
    MeshRef sportsSuit;                                              ///< The sports suit below all other clothes
    MeshRef badGirlMesh, badGirlMesh2;  ///< The delinquent girl's body for body model 0 and for the others
    std::vector<MaterialRef> armBands;  ///< Arm-band materials of the council and committee roles
    /// Highest costume number offered at the locker for girl body models 0 and 1; past it the choice wraps to 0
    int cosNoMax = 48, cosNoMax1 = 50;
    std::vector<Ref<Picture>> LockItems;  ///< The wardrobe's lock icons and the two icon sprites
    std::string UnLockSprite, LockSprite;
    int colorEditMode = 0, colorEditMode2 = 0;  ///< Which colour the colour editor changes (hair, cloth parts)
    /// The colour editor's current hair colour and shade colour
    float colorRed = 1, colorGreen = 1, colorBlue = 1, ScolorRed = 1, ScolorGreen = 1, ScolorBlue = 1;
};
