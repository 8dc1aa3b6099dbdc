#include "engine/render/textures.h"

#include <doctest/doctest.h>

TEST_CASE("lines can be drawn on a blackboard, even past its edge") {
    int board = textures::create(256, 256, 0x00000000);
    textures::drawLine(board, 10, 10, 100, 10, 4, 0xFFFFFFFF);
    CHECK(textures::pixel(board, 50, 10) == 0xFFFFFFFF);
    CHECK(textures::pixel(board, 50, 20) == 0);
    textures::drawLine(board, -500, 200, 900, 200, 4, 0xFF0000FF);  // a line that ends outside the board
    CHECK(textures::pixel(board, 255, 200) == 0xFF0000FF);
    textures::setPixel(board, 256, 0, 1);
    CHECK(textures::pixel(board, 256, 0) == 0);
    textures::destroy(board);
    CHECK(textures::width(board) == 0);
    textures::setPixel(board, 1, 1, 1);  // an old handle does no harm
}
