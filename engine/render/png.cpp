#include "engine/render/png.h"
#include "engine/files/files.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 8192
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace engine {

static bool Refuse(std::string* reason, std::string text)
{
    if (reason) *reason = std::move(text);
    return false;
}

bool ReadImageSize(ByteView file, int& width, int& height, std::string* reason)
{
    constexpr int64_t kMostPixels = 16'000'000; // a small file may unpack to more than the device has
    int channels = 0, size = int(std::min<size_t>(file.size(), INT32_MAX));
    if (!stbi_info_from_memory(file.data(), size, &width, &height, &channels))
        return Refuse(reason, std::string("no PNG or JPEG: ") + stbi_failure_reason());
    return int64_t(width) * height <= kMostPixels || Refuse(reason, "has more than 16 million pixels");
}

std::optional<Bytes> DecodeImage(ByteView file, int& width, int& height, std::string* reason)
{
    if (!ReadImageSize(file, width, height, reason)) return std::nullopt;
    int channels = 0, size = int(std::min<size_t>(file.size(), INT32_MAX));
    auto* pixels = stbi_load_from_memory(file.data(), size, &width, &height, &channels, 4);
    if (!pixels) {
        Refuse(reason, std::string("no PNG or JPEG: ") + stbi_failure_reason());
        return std::nullopt;
    }
    Bytes copy(pixels, pixels + size_t(width) * height * 4);
    stbi_image_free(pixels);
    return copy;
}

bool WritePng(const std::filesystem::path& file, ByteView rgba, int width, int height, std::string* reason)
{
    Bytes png;
    auto collect = [](void* to, void* data, int size) {
        auto* from = static_cast<uint8_t*>(data);
        static_cast<Bytes*>(to)->insert(static_cast<Bytes*>(to)->end(), from, from + size);
    };
    if (rgba.size() != size_t(width) * height * 4 ||
        !stbi_write_png_to_func(collect, &png, width, height, 4, rgba.data(), width * 4)) {
        if (reason) *reason = "The picture could not be packed.";
        return false;
    }
    return Files::WriteAtomic(file, ByteView(png), reason);
}

} // namespace engine
