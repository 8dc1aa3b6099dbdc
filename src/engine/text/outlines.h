// Icons are lines and areas on a small field; FreeType strokes and fills them at the size that is needed.
#pragma once
typedef struct FT_LibraryRec_* FT_Library;
typedef struct FT_FaceRec_* FT_Face;

namespace letters {
FT_Library freetype();
/// Whoever asks gets the font anew, to set sizes as it likes; null when it is missing.
FT_Face openFont(bool bold, bool chinese = false);
void forgetIcons();  ///< their places in the atlas are void
}  // namespace letters
