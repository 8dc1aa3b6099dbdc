// PNG and JPEG files.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct Image {
    int width = 0, height = 0, channels = 3;
    std::vector<uint8_t> bytes;  ///< row by row, from the top
};
/// The image is empty if the file can't be read.
Image readImage(const std::string& path, int channels);
/// Writes a PNG or a JPEG, depending on the ending of the name. False if that failed; the old file is whole then.
bool writeImage(const std::string& path, const Image& image);
