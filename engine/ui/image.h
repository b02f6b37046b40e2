// Image: a picture, or a shape of its own when there is none: a rectangle with round corners, a border, a colour that
// may run from top to bottom, and soft edges for shadows. Panels, buttons and bars need no pictures.
#pragma once
#include "engine/render/picture.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

class Image : public Graphic {
    TYPE(Image)
public:
    enum class FillFrom { Left, Right, Bottom, Top };

    Asset<Picture> picture;
    Asset<Picture> overridePicture; // shown in place of the picture while it is set
    bool keepShape = false;         // as large as fits without distorting the picture
    Padding slices;       // of the picture, in its pixels: edges that keep their size while the middle stretches
    float sliceScale = 1; // units for one pixel of the edges

    std::optional<Colour> bottomColour; // the colour runs there from `colour` at the top
    float radius = 0;                   // of the corners; more than fits makes half circles
    float border = 0;                   // width of a rim within the rectangle
    Colour borderColour{0, 0, 0};
    float softness = 0; // width over which the edges fade, half of it outside the rectangle

    float fill = 1; // part that is shown, for bars; may exceed 1, which shows no more than all
    FillFrom fillFrom = FillFrom::Left;

    const Asset<Picture>& Shown() const { return overridePicture ? overridePicture : picture; }
    const Asset<Picture>& Texture() const override { return Shown(); }

protected:
    void Note(Fingerprint& print) const override;
    void BuildMesh(MeshBuilder& mesh, float pixelsPerUnit) override;

private:
    Colour ColourAt(float share) const; // 0 bottom, 1 top
    void BuildSlices(MeshBuilder& mesh, Rect place) const;
    void BuildShape(MeshBuilder& mesh, Rect place, Rect uv, float pixelsPerUnit) const;
};
ENUM(Image::FillFrom, Left, Right, Bottom, Top)

} // namespace engine
