/*
 * Converts between PNG or JPEG files and plain bytes with the stb libraries; a picture is encoded
 * in memory first, so a failed encoding never touches the file on disk.
 */
#include "engine/files/images.h"

#include "engine/files/save_file.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

Image readImage(const std::string& path, int channels) {
    Image image{.channels = channels};
    int stored;
    // `stored` gets the channel count of the file, which isn't needed: stb converts to `channels`,
    // so the size below is computed from that.
    uint8_t* bytes = stbi_load(path.c_str(), &image.width, &image.height, &stored, channels);
    if (!bytes) return {};
    image.bytes.assign(bytes, bytes + size_t(image.width) * size_t(image.height) * size_t(channels));
    stbi_image_free(bytes);
    return image;
}

bool writeImage(const std::string& path, const Image& i) {
    constexpr int quality = 90;
    std::string content;
    const auto add = [](void* to, void* bytes, int count) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), size_t(count));
    };
    // The PNG writer also wants the bytes in a row: 640 pixels with 3 channels make 1920, without
    // padding.
    const int made = path.ends_with(".jpg")
                         ? stbi_write_jpg_to_func(add, &content, i.width, i.height, i.channels, i.bytes.data(), quality)
                         : stbi_write_png_to_func(add, &content, i.width, i.height, i.channels, i.bytes.data(),
                                                  i.width * i.channels);
    return made && files::replaceSafely(path, content);
}
