// PNG and JPEG files.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct Image {
    int width = 0, height = 0, channels = 3;
    std::vector<uint8_t> bytes;  ///< row by row from above
};
/// An empty one when the file can't be read.
Image readImage(const std::string& path, int channels);
/// The name's end says which kind of file it becomes. False when it couldn't be written; what was there is whole then.
bool writeImage(const std::string& path, const Image& image);
