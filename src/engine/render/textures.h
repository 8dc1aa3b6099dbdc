// Pictures made while the game runs: blackboards, what a camera sees, loaded images. They are numbered from 1; rows
// count from below. Without a screen they can be written and read all the same.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace textures {
int create(int width, int height, uint32_t rgba = 0);
void destroy(int texture);
/// 0xRRGGBBAA; changes are sent to the graphics card once a frame.
void setPixel(int texture, int x, int y, uint32_t rgba);
uint32_t pixel(int texture, int x, int y);
void fill(int texture, uint32_t rgba);
std::vector<uint32_t> pixels(int texture);
/// A PNG or JPEG below the asset folder; 0, and a report, when it can't be read. Loaded once.
int load(const std::string& file);
int width(int texture);
int height(int texture);

/// For drawing: the graphics library's name for a texture, 0 for none.
unsigned cardName(int texture);
}  // namespace textures
