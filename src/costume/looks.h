// The numbers that say how a person looks, and the renderers that show it.
#pragma once
#include "engine/scene/component.h"

class Renderer;
struct Material;

struct Looks {
    int hairNo = 0;                   ///< Hairstyle number
    int hairUndoNo = 0;               ///< Hairstyle restored by an undo ticket at the hair salon
    int cosUndoNo = 0;                ///< Outfit restored by an undo ticket at the clothes store
    bool rev = false;                 ///< Mirrored hairstyle flag, passed to Main::setupHair
    int hairColor = 0, eyeColor = 0;  ///< Hair and eye colour numbers
    int megane = 0;                   ///< Glasses number (0 none)
    float height = 1;                 ///< Body height factor
    int cosNo = 0;                    ///< Costume number
    int wornNo = 0;                   ///< Outfit worn now; in bed, in the water and in the bath it isn't cosNo
    int hatNo = 0;                    ///< Hat number (0 none)
    int soxNo = 0;                    ///< Socks number
    int nekoMimi = 0;                 ///< Animal-ears accessory number (0 none)
    bool isLongSkirt = false;         ///< The player's skirt is the long variant
    ObjectRef pieces;                 ///< Clothes worn piece by piece over a sports suit, in place of the outfit
    int piecesFor = 0;                ///< The outfit chosen when the pieces were put on; another one takes them off
    int cloth_separate = 0;           ///< How often the pieces were chosen since, which decides the ones shown
    std::shared_ptr<Material> cloth;  ///< Material of the clothes, with the colour of the outdoor shoes
    Ref<Renderer> modelClothes;       ///< Clothes of an adult body
    Ref<Renderer> myHair, myHair2, myHair3;  ///< Parts of the hair
    ObjectRef myHairObj;                     ///< The hair; Main::setupHair exchanges it
    Ref<Renderer> myMegane;                  ///< Glasses, animal ears and hat that are worn now
    ObjectRef myEar, myHat;
    Ref<Renderer> armBand;     ///< Council or committee armband on the left arm
    Ref<Renderer> skinRender;  ///< Renderer of the body skin
    /// The facial expression (0 none, 1 and 4 smile, 2 angry, 3 sad) and its progress, which grows by 6 per frame
    int sakuraSmile = 0, blendTimer = 0;
    int emotionFace = 0;    ///< 0 normal, 1 angry, 2 scared, 3 dead
    bool calmFace = false;  ///< No expression, not asleep and not speaking
};
