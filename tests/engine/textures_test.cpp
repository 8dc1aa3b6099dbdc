/*
 * Writes and reads at the edge of a small texture, then uses its handle after it was destroyed.
 */
#include "engine/render/textures.h"

#include <doctest/doctest.h>

TEST_CASE("pixels past the edge of a texture, and old handles, do no harm") {
    int board = textures::create(256, 256, 0xFF0000FF);
    textures::setPixel(board, 255, 200, 0xFFFFFFFF);
    CHECK(textures::pixel(board, 255, 200) == 0xFFFFFFFF);
    CHECK(textures::pixel(board, 254, 200) == 0xFF0000FF);
    // The last column is 255, so 256 is ignored.
    textures::setPixel(board, 256, 0, 1);
    CHECK(textures::pixel(board, 256, 0) == 0);
    textures::destroy(board);
    CHECK(textures::width(board) == 0);
    textures::setPixel(board, 1, 1, 1);
}
