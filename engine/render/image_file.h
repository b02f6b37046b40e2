// Reading PNG and JPEG, writing PNG.
#pragma once
#include "engine/base/bytes.h"
#include <filesystem>
#include <optional>
#include <string>

namespace engine {

// 4 bytes a pixel, red first, rows from the top. Refuses damaged files and those with more than 16 million pixels or a
// side of more than 8192.
std::optional<Bytes> DecodeImage(ByteView file, int& width, int& height, std::string* reason = nullptr);
// From the file's head alone; the same refusals.
bool ReadImageSize(ByteView file, int& width, int& height, std::string* reason = nullptr);
[[nodiscard]] bool WritePng(const std::filesystem::path& file, ByteView rgba, int width, int height,
                            std::string* reason = nullptr);

} // namespace engine
