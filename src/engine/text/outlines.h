// Icons are lines and areas on a small field; FreeType strokes and fills them at the size that is needed.
#pragma once
typedef struct FT_LibraryRec_* FT_Library;

namespace letters {
FT_Library freetype();
void forgetIcons();  ///< their places in the atlas are void
}  // namespace letters
