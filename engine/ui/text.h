// Text: lines of one font, size and colour within a rectangle. Measured by the font's own numbers, so that lines break
// at the same words with and without a window.
#pragma once
#include "engine/render/font.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

class Text : public Graphic, public LayoutPart {
    TYPE(Text)
public:
    std::string text;
    float size = 32;        // of the letters, in units
    float smallestSize = 0; // above 0: shrinks as far as this until everything fits into the rectangle
    bool bold = false;
    Alignment alignment = Alignment::Centre;
    bool wrap = false; // breaks lines that are too wide
    float lineSpacing = 1;
    bool fitWidth = false, fitHeight = false; // the rectangle follows the text

    float PreferredWidth() const;             // of the longest line, unwrapped
    float PreferredHeight(float width) const; // wrapped, if it wraps, to that width

    const Asset<Picture>& Texture() const override { return m_letters; }
    void Measure(int axis) override;
    uint64_t Print() const override;

protected:
    void Note(Fingerprint& print) const override;
    void BuildMesh(MeshBuilder& mesh, float pixelsPerUnit) override;

private:
    TextFormat Format(float width) const;
    Vector2 Measured(float width) const;

    Asset<Picture> m_letters;
    struct Measuring { // of the last question for each axis
        uint64_t print = 0;
        Vector2 size;
    };
    mutable Measuring m_measured[2];
};

} // namespace engine
