#include "engine/render/picture.h"
#include "engine/app/session.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "engine/log/log.h"
#include "engine/render/frame_picture.h"
#include "engine/render/image_file.h"
#include "engine/threads/workers.h"
#include <deque>
#include <mutex>

namespace engine {

DESCRIBE(Picture, AssetObject)
{
    READONLY(Width, Width)
    READONLY(Height, Height)
}

// --- files -----------------------------------------------------------------------------------------------------------

namespace {
// A picture's file. It is unpacked by a worker, or when the pixels are asked for before: a page that opens doesn't wait
// for its pictures, and without a window nobody unpacks them.
struct Packed {
    std::string name;
    Bytes file;
    std::mutex mutex;
    bool isDone = false;
    std::vector<uint8_t> pixels; // rows from the bottom; none when the file is broken
    std::string problem;

    void Unpack() // any thread
    {
        std::lock_guard lock(mutex);
        if (std::exchange(isDone, true)) return;
        int width = 0, height = 0;
        if (auto rows = DecodeImage(file, width, height, &problem)) {
            size_t row = size_t(width) * 4;
            pixels.resize(rows->size());
            for (size_t y = 0; y < size_t(height); ++y)
                std::copy_n(rows->data() + row * y, row, pixels.data() + row * (size_t(height) - 1 - y));
        }
        file = {};
    }
};

struct Unseen {
    Ref<Picture> picture;
    std::shared_ptr<Packed> packed;
};
Session<std::vector<Unseen>> s_unseen; // whose pixels nobody has asked for

// One worker for them all.
class Unpacker {
public:
    void Add(const std::shared_ptr<Packed>& packed)
    {
        std::lock_guard lock(m_mutex);
        m_waiting.push_back(packed);
        if (!std::exchange(m_isAtWork, true)) Workers::Run("pictures", [this] { Work(); });
    }

private:
    void Work()
    {
        for (;;) {
            std::shared_ptr<Packed> next;
            {
                std::lock_guard lock(m_mutex);
                while (!m_waiting.empty() && !next) {
                    next = m_waiting.front().lock();
                    m_waiting.pop_front();
                }
                if (!next) {
                    m_isAtWork = false;
                    return;
                }
            }
            next->Unpack();
        }
    }
    std::mutex m_mutex;
    std::deque<std::weak_ptr<Packed>> m_waiting;
    bool m_isAtWork = false;
} s_unpacker;

Asset<AssetObject> LoadPicture(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    std::string reason = "can't be read";
    auto bytes = Files::ReadBytes(file);
    int width = 0, height = 0;
    if (!bytes || !ReadImageSize(*bytes, width, height, &reason)) {
        problems.push_back(file.string() + ": " + reason);
        return nullptr;
    }
    auto picture = Asset<Picture>::Make(width, height);
    auto packed = std::make_shared<Packed>();
    packed->name = file.string();
    packed->file = std::move(*bytes);
    std::erase_if(*s_unseen, [](auto& unseen) { return !unseen.picture; });
    s_unseen->push_back({picture.Get(), packed});
    if (Drawing::HasPainter()) s_unpacker.Add(packed);
    return picture;
}
const ResourceKind s_kinds[] = {
    {".png", &TypeOf<Picture>, &LoadPicture},
    {".jpg", &TypeOf<Picture>, &LoadPicture},
};

std::vector<uint8_t> PixelsOf(const Picture& picture)
{
    auto unseen = std::ranges::find(*s_unseen, &picture, [](auto& unseen) { return unseen.picture.Get(); });
    if (unseen == s_unseen->end()) return {};
    auto packed = unseen->packed;
    s_unseen->erase(unseen);
    packed->Unpack();
    if (!packed->problem.empty()) Log::Error(packed->name + ": " + packed->problem);
    return std::move(packed->pixels);
}
} // namespace

// --- pixels ----------------------------------------------------------------------------------------------------------

Picture::Picture(int width, int height, Format format) : m_width(width), m_height(height), m_format(format) {}

std::vector<uint8_t>& Picture::Data()
{
    if (m_data.empty() && m_format == Format::Rgba) m_data = PixelsOf(*this);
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

static Asset<Picture> Half(const Picture& picture)
{
    size_t across = size_t(picture.Width()), width = std::max<size_t>(across / 2, 1);
    size_t upwards = size_t(picture.Height()), height = std::max<size_t>(upwards / 2, 1);
    auto half = Asset<Picture>::Make(int(width), int(height));
    auto& from = picture.Data();
    auto& to = half->Data();
    for (size_t i = 0; i < to.size(); ++i) {
        size_t byte = i % 4, x = i / 4 % width * 2, y = i / 4 / width * 2;
        size_t right = std::min(x + 1, across - 1), above = std::min(y + 1, upwards - 1);
        auto at = [&](size_t x, size_t y) { return int(from[(y * across + x) * 4 + byte]); };
        to[i] = uint8_t((at(x, y) + at(right, y) + at(x, above) + at(right, above) + 2) / 4);
    }
    return half;
}

Asset<Picture> Picture::Decode(ByteView file, int longestSide, std::string* reason)
{
    int width = 0, height = 0;
    auto pixels = DecodeImage(file, width, height, reason, kMostPixelsFromOutside);
    auto picture = pixels ? FromRgba(*pixels, width, height) : nullptr;
    while (picture && std::max(picture->Width(), picture->Height()) > longestSide) picture = Half(*picture);
    return picture;
}

Colour32 Picture::Pixel(int x, int y) const
{
    if (m_format != Format::Rgba || x < 0 || y < 0 || x >= m_width || y >= m_height) return {0, 0, 0, 0};
    auto* p = &Data()[(size_t(y) * m_width + x) * 4];
    return {p[0], p[1], p[2], p[3]};
}

} // namespace engine
