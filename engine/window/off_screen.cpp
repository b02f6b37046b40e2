#include "engine/window/off_screen.h"
#include "engine/render/image_file.h"

namespace engine {

bool OffScreen::Save(const std::filesystem::path& file, std::string* reason)
{
    int width = 0, height = 0;
    Bytes pixels = Read(width, height);
    return WritePng(file, pixels, width, height, reason);
}

} // namespace engine
