// Picture: pixels that can be shown on the canvas and on meshes. Loaded from .png and .jpg under content/resources, or
// made by code. The texture is made when it is first drawn and goes when nobody holds the picture any more.
#pragma once
#include "engine/base/bytes.h"
#include "engine/maths/colour.h"
#include "engine/reflect/declare.h"

namespace engine {

class Picture final : public AssetObject {
    TYPE(Picture)
public:
    enum class Format : uint8_t {
        Rgba,  // 4 bytes a pixel, alpha not multiplied in
        Alpha, // 1 byte a pixel, drawn white
        Astc,  // compressed in blocks of 12 x 12 pixels; white on devices that can't read it
    };

    Picture() = default;
    Picture(int width, int height, Format format = Format::Rgba); // all 0
    static const Asset<Picture>& White();                         // one pixel

    // A PNG or JPEG from outside, halved until no side is longer. None when it is damaged or too large to be unpacked.
    static Asset<Picture> Decode(ByteView file, int longestSide = INT_MAX, std::string* reason = nullptr);
    // None when the bytes don't have the length that the size asks for.
    static Asset<Picture> FromRgba(ByteView pixels, int width, int height); // rows from the top
    static Asset<Picture> FromAstc(ByteView blocks, int width, int height);

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    Format GetFormat() const { return m_format; }

    // Rows from the bottom, as uv count: (0, 0) is the lower left corner. Call MarkChanged after writing.
    std::vector<uint8_t>& Data();
    const std::vector<uint8_t>& Data() const { return const_cast<Picture*>(this)->Data(); }
    Colour32 Pixel(int x, int y) const; // of Rgba pictures; y upwards
    void MarkChanged() { ++m_version; }
    uint32_t Version() const { return m_version; }

    bool smooth = true;  // blended between pixels; false shows them as squares
    bool repeat = false; // uv outside 0 to 1 start again; else the edge goes on

private:
    int m_width = 0, m_height = 0;
    Format m_format = Format::Rgba;
    std::vector<uint8_t> m_data;
    uint32_t m_version = 1;
};

} // namespace engine
