// Reading PNG and JPEG, writing PNG.
#pragma once
#include "engine/base/bytes.h"
#include <filesystem>
#include <optional>
#include <string>

namespace engine {

// A small file may unpack to more than the device has; one from outside may hold a frame for seconds, too.
inline constexpr int kMostPixels = 16'000'000, kMostPixelsFromOutside = 6'000'000;

// 4 bytes a pixel, red first, rows from the top. Refuses damaged and larger files, and sides of more than 8192.
std::optional<Bytes> DecodeImage(ByteView file, int& width, int& height, std::string* reason = nullptr,
                                 int mostPixels = kMostPixels);
// From the file's head alone; the same refusals.
bool ReadImageSize(ByteView file, int& width, int& height, std::string* reason = nullptr);
[[nodiscard]] bool WritePng(const std::filesystem::path& file, ByteView rgba, int width, int height,
                            std::string* reason = nullptr);

} // namespace engine
