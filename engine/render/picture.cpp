#include "engine/render/picture.h"
#include "engine/app/session.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "engine/render/png.h"

namespace engine {

DESCRIBE(Picture, AssetObject)
{
    READONLY(Width, Width)
    READONLY(Height, Height)
}

Picture::Picture(int width, int height, Format format) : m_width(width), m_height(height), m_format(format) {}

std::vector<uint8_t>& Picture::Data()
{
    // Only now: without a window nobody asks for the pixels of letters.
    if (m_data.empty() && m_format != Format::Astc)
        m_data.resize(size_t(m_width) * m_height * (m_format == Format::Rgba ? 4 : 1));
    return m_data;
}

const Asset<Picture>& Picture::White()
{
    static Session<Asset<Picture>> white([] { return FromRgba(Bytes(4, 255), 1, 1); });
    return *white;
}

Asset<Picture> Picture::FromRgba(ByteView pixels, int width, int height)
{
    if (width <= 0 || height <= 0 || pixels.size() != size_t(width) * height * 4) return nullptr;
    auto picture = Asset<Picture>::Make(width, height);
    size_t row = size_t(width) * 4;
    for (int y = 0; y < height; ++y)
        std::copy_n(pixels.data() + row * y, row, picture->Data().data() + row * (height - 1 - y));
    return picture;
}

Asset<Picture> Picture::FromAstc(ByteView blocks, int width, int height)
{
    auto across = [](int pixels) { return size_t(pixels + 11) / 12; };
    if (width <= 0 || height <= 0 || blocks.size() != across(width) * across(height) * 16) return nullptr;
    auto picture = Asset<Picture>::Make(width, height, Format::Astc);
    picture->m_data.assign(blocks.begin(), blocks.end());
    return picture;
}

Asset<Picture> Picture::Decode(ByteView file, std::string* reason)
{
    int width = 0, height = 0;
    auto pixels = DecodeImage(file, width, height, reason);
    return pixels ? FromRgba(*pixels, width, height) : nullptr;
}

Colour32 Picture::Pixel(int x, int y) const
{
    if (m_format != Format::Rgba || x < 0 || y < 0 || x >= m_width || y >= m_height) return {0, 0, 0, 0};
    auto* p = &Data()[(size_t(y) * m_width + x) * 4];
    return {p[0], p[1], p[2], p[3]};
}

static Asset<AssetObject> LoadPicture(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    std::string reason = "can't be read";
    auto bytes = Files::ReadBytes(file);
    auto picture = bytes ? Picture::Decode(*bytes, &reason) : nullptr;
    if (!picture) problems.push_back(file.string() + ": " + reason);
    return picture;
}
static const ResourceKind s_kinds[] = {
    {".png", &TypeOf<Picture>, &LoadPicture},
    {".jpg", &TypeOf<Picture>, &LoadPicture},
};

} // namespace engine
