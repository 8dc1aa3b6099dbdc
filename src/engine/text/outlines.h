// Icons are lines and areas on a small field; FreeType strokes and fills them at the size that is needed.
#pragma once
typedef struct FT_LibraryRec_* FT_Library;
typedef struct FT_FaceRec_* FT_Face;

namespace letters {
FT_Library freetype();
/// Opens a font. Each caller gets one of its own, and may set its size. Null if the font is missing.
FT_Face openFont(bool bold, bool chinese = false);
void forgetIcons();  ///< call it when their places in the atlas have become invalid
}  // namespace letters
