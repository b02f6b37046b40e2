#include "engine/render/image_file.h"
#include "engine/base/number.h"
#include "engine/files/files.h"
#include <memory>
#include <png.h>
#include <turbojpeg.h>

namespace engine {

namespace {

bool Refuse(std::string* reason, std::string text)
{
    if (reason) *reason = std::move(text);
    return false;
}

// Only the interfaces that return their errors: the classic ones leave by longjmp, past destructors.
class PngFile {
public:
    explicit PngFile(ByteView file)
    {
        m_image.version = PNG_IMAGE_VERSION;
        if (png_image_begin_read_from_memory(&m_image, file.data(), file.size())) {
            m_image.format = PNG_FORMAT_RGBA;
            m_image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB; // else 16 bits a channel count as linear light
        }
    }
    ~PngFile() { png_image_free(&m_image); }
    PngFile(const PngFile&) = delete;

    bool ReadSize(int& width, int& height) const
    {
        width = int(std::min<uint32_t>(m_image.width, INT32_MAX));
        height = int(std::min<uint32_t>(m_image.height, INT32_MAX));
        return !PNG_IMAGE_FAILED(m_image);
    }
    bool Unpack(Bytes& pixels) { return png_image_finish_read(&m_image, nullptr, pixels.data(), 0, nullptr); }
    std::string Problem() const { return m_image.message; }

private:
    png_image m_image{};
};

class JpegFile {
public:
    explicit JpegFile(ByteView file) : m_file(file) {}

    bool ReadSize(int& width, int& height) const
    {
        int sampling = 0, colours = 0;
        return !tjDecompressHeader3(m_jpeg.get(), m_file.data(), m_file.size(), &width, &height, &sampling, &colours);
    }
    bool Unpack(Bytes& pixels)
    {
        constexpr int kFlags = TJFLAG_LIMITSCANS | TJFLAG_STOPONWARNING; // thousands of scans would take minutes
        return !tjDecompress2(m_jpeg.get(), m_file.data(), m_file.size(), pixels.data(), 0, 0, 0, TJPF_RGBA, kFlags);
    }
    std::string Problem() const { return tjGetErrorStr2(m_jpeg.get()); }

private:
    ByteView m_file;
    std::unique_ptr<void, int (*)(tjhandle)> m_jpeg{tjInitDecompress(), tjDestroy};
};

bool IsPng(ByteView file) { return file.size() >= 8 && !png_sig_cmp(file.data(), 0, 8); }

bool ReadSize(const auto& image, int& width, int& height, std::string* reason, int mostPixels)
{
    constexpr int kLongestSide = 8192;
    if (!image.ReadSize(width, height)) return Refuse(reason, "no PNG or JPEG: " + image.Problem());
    if (int64_t(width) * height > mostPixels)
        return Refuse(reason, "has more than " + ToText(mostPixels / 1'000'000) + " million pixels");
    return std::max(width, height) <= kLongestSide ||
           Refuse(reason, "has a side of more than 8192 pixels");
}

std::optional<Bytes> Decode(auto image, int& width, int& height, std::string* reason, int mostPixels)
{
    if (!ReadSize(image, width, height, reason, mostPixels)) return std::nullopt;
    Bytes pixels(size_t(width) * height * 4);
    if (image.Unpack(pixels)) return pixels;
    Refuse(reason, "broken PNG or JPEG: " + image.Problem());
    return std::nullopt;
}

} // namespace

bool ReadImageSize(ByteView file, int& width, int& height, std::string* reason)
{
    return IsPng(file) ? ReadSize(PngFile(file), width, height, reason, kMostPixels)
                       : ReadSize(JpegFile(file), width, height, reason, kMostPixels);
}

std::optional<Bytes> DecodeImage(ByteView file, int& width, int& height, std::string* reason, int mostPixels)
{
    return IsPng(file) ? Decode(PngFile(file), width, height, reason, mostPixels)
                       : Decode(JpegFile(file), width, height, reason, mostPixels);
}

bool WritePng(const std::filesystem::path& file, ByteView rgba, int width, int height, std::string* reason)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.format = PNG_FORMAT_RGBA;
    image.width = uint32_t(width);
    image.height = uint32_t(height);
    if (width <= 0 || height <= 0 || rgba.size() != size_t(width) * height * 4)
        return Refuse(reason, "The picture has no size that fits its pixels.");
    Bytes png(PNG_IMAGE_PNG_SIZE_MAX(image));
    size_t size = png.size();
    if (!png_image_write_to_memory(&image, png.data(), &size, 0, rgba.data(), 0, nullptr))
        return Refuse(reason, "The picture could not be packed.");
    return Files::WriteAtomic(file, ByteView(png).first(size), reason);
}

} // namespace engine
