#include "engine/ui/image.h"

namespace engine {

DESCRIBE(Image, Graphic)
{
    MEMBERS(picture, overridePicture, keepShape, slices, sliceScale, bottomColour, radius, border, borderColour,
            softness, fill, fillFrom)
}

void Image::Note(Fingerprint& print) const
{
    Graphic::Note(print);
    // Not by its address: the next picture may get that of one that has gone.
    print.Add(Shown() ? Shown()->Id() : 0).Add(keepShape).Add(slices).Add(sliceScale);
    print.Add(bottomColour.value_or(colour)).Add(radius).Add(border);
    print.Add(borderColour).Add(softness).Add(fill).Add(fillFrom);
}

Colour Image::ColourAt(float share) const { return bottomColour ? Lerp(*bottomColour, colour, share) : colour; }

void Image::BuildMesh(MeshBuilder& mesh, float pixelsPerUnit)
{
    Rect place = GetRect(), uv{0, 0, 1, 1};
    auto& shown = Shown();
    if (shown && keepShape && shown->Width() > 0 && shown->Height() > 0) {
        float scale = std::min(place.width / float(shown->Width()), place.height / float(shown->Height()));
        Vector2 centre = place.Centre(), size = Vector2(float(shown->Width()), float(shown->Height())) * scale;
        place = {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
    }
    float part = Clamp01(fill);
    if (part <= 0) return;
    // Bars of plain colour get shorter; a picture is cut.
    bool across = fillFrom == FillFrom::Left || fillFrom == FillFrom::Right;
    float cut = (across ? place.width : place.height) * (1 - part);
    (across ? place.width : place.height) -= cut;
    (across ? uv.width : uv.height) = part;
    if (fillFrom == FillFrom::Right) place.x += cut, uv.x = 1 - part;
    if (fillFrom == FillFrom::Top) place.y += cut, uv.y = 1 - part;

    bool sliced = slices.left + slices.right + slices.top + slices.bottom > 0;
    if (shown && sliced)
        BuildSlices(mesh, place);
    else if (radius > 0 || border > 0 || softness > 0)
        BuildShape(mesh, place, uv, pixelsPerUnit);
    else
        mesh.Rectangle(place, uv, ColourAt(0), ColourAt(1));
}

void Image::BuildSlices(MeshBuilder& mesh, Rect place) const
{
    float width = float(Shown()->Width()), height = float(Shown()->Height());
    // Edges that together are longer than the rectangle shrink alike.
    float x = std::min(sliceScale, place.width / std::max(1e-3f, slices.left + slices.right));
    float y = std::min(sliceScale, place.height / std::max(1e-3f, slices.top + slices.bottom));
    float scale = std::min(x, y);
    float px[] = {place.x, place.x + slices.left * scale, place.XMax() - slices.right * scale, place.XMax()};
    float py[] = {place.y, place.y + slices.bottom * scale, place.YMax() - slices.top * scale, place.YMax()};
    float ux[] = {0, slices.left / width, 1 - slices.right / width, 1};
    float uy[] = {0, slices.bottom / height, 1 - slices.top / height, 1};
    auto share = [&](float at) { return (at - place.y) / std::max(1e-3f, place.height); };
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            mesh.Rectangle({px[column], py[row], px[column + 1] - px[column], py[row + 1] - py[row]},
                           {ux[column], uy[row], ux[column + 1] - ux[column], uy[row + 1] - uy[row]},
                           ColourAt(share(py[row])), ColourAt(share(py[row + 1])));
}

namespace {
// The outline of a rectangle with round corners, drawn in by some distance. All have the same number of points.
struct Outline {
    static constexpr int kMost = 4 * 17;
    Vector2 points[kMost];
    int count = 0;

    Outline(Rect place, float radius, float inset, int steps)
    {
        inset = std::min({inset, place.width / 2, place.height / 2});
        place = {place.x + inset, place.y + inset, place.width - 2 * inset, place.height - 2 * inset};
        radius = std::max(0.f, std::min({radius - inset, place.width / 2, place.height / 2}));
        const Vector2 centres[] = {{place.XMax() - radius, place.YMax() - radius},
                                   {place.x + radius, place.YMax() - radius},
                                   {place.x + radius, place.y + radius},
                                   {place.XMax() - radius, place.y + radius}};
        for (int corner = 0; corner < 4; ++corner)
            for (int i = 0; i <= steps; ++i) {
                float angle = 1.5707964f * (float(corner) + float(i) / float(steps));
                points[count++] = centres[corner] + Vector2(std::cos(angle), std::sin(angle)) * radius;
            }
    }
};
} // namespace

void Image::BuildShape(MeshBuilder& mesh, Rect place, Rect uv, float pixelsPerUnit) const
{
    if (place.width <= 0 || place.height <= 0) return;
    float round = std::min({radius, place.width / 2, place.height / 2});
    int steps = std::clamp(int(std::sqrt(round * pixelsPerUnit) * 1.3f), 1, 16);
    float fade = std::max(softness, 1 / pixelsPerUnit); // one pixel smooths the edge

    auto vertex = [&](Vector2 at, const Colour* plain, float alpha) {
        float x = (at.x - place.x) / place.width, y = (at.y - place.y) / place.height;
        Colour c = plain ? *plain : ColourAt(Clamp01(y));
        c.a *= alpha;
        return MeshVertex{{at.x, at.y, 0}, {uv.x + uv.width * Clamp01(x), uv.y + uv.height * Clamp01(y)}, {}, c};
    };
    auto ring = [&](float outer, float outerAlpha, const Colour* outerColour, float inner, float innerAlpha,
                    const Colour* innerColour) {
        Outline a(place, round, outer, steps), b(place, round, inner, steps);
        for (int i = 0, last = a.count - 1; i < a.count; last = i++)
            mesh.Quad(vertex(a.points[last], outerColour, outerAlpha), vertex(a.points[i], outerColour, outerAlpha),
                      vertex(b.points[i], innerColour, innerAlpha), vertex(b.points[last], innerColour, innerAlpha));
    };

    const Colour* rim = border > 0 ? &borderColour : nullptr;
    int bands = softness * pixelsPerUnit > 4 ? 6 : 1; // a wide fade needs a curve
    auto smooth = [](float t) { return t * t * (3 - 2 * t); };
    for (int i = 0; i < bands; ++i) {
        float a = float(i) / float(bands), b = float(i + 1) / float(bands);
        ring((a - 0.5f) * fade, smooth(a), rim, (b - 0.5f) * fade, smooth(b), rim);
    }
    float inner = fade / 2;
    if (rim) {
        ring(inner, 1, rim, std::max(inner, border - inner), 1, rim);
        ring(std::max(inner, border - inner), 1, rim, border + inner, 1, nullptr);
        inner = border + inner;
    }
    Outline core(place, round, inner, steps);
    auto centre = vertex(place.Centre(), nullptr, 1);
    for (int i = 0, last = core.count - 1; i < core.count; last = i++)
        mesh.Triangle(centre, vertex(core.points[last], nullptr, 1), vertex(core.points[i], nullptr, 1));
}

} // namespace engine
