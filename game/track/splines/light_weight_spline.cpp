/*
 * Places a piece's knots in the world and builds curves from them. RecalulatePositions writes the
 * world fields that GetBezierControlsForKnots reads, so it has to run first. MeasureKnots sees to
 * that itself when a table is missing, then fills in tables, lengths and the total.
 */
#include "game/track/splines/light_weight_spline.h"
#include "game/util/vector_extensions.h"

namespace Krell {

DESCRIBE(LightWeightSpline, BaseSpline) { MEMBERS(m_knots, m_totalLength) }

void LightWeightSpline::LightWeightKnot::Initialise(const Matrix4& localTransform, KnotTrackType::Type knotType,
                                                    float length, Vector3 controlPointPrev, Vector3 controlPointNext,
                                                    std::vector<float> lut)
{
    m_localtransform = localTransform;
    m_type = knotType;
    m_length = length;
    m_controlPointPrev = controlPointPrev;
    m_controlPointNext = controlPointNext;
    m_tLut = std::move(lut);
}

void LightWeightSpline::MeasureKnots()
{
    bool isPlaced = false;
    for (int i = 0; i + 1 < KnotCount(); ++i) {
        LightWeightKnot& knot = m_knots[size_t(i)];
        if (!knot.m_tLut.empty()) continue;
        // Curves are read from the world fields, so the knots are placed once before the first
        // measurement, and not at all if no table is missing.
        if (!std::exchange(isPlaced, true)) RecalulatePositions();
        float length = Bezier::MeasureCurve(GetBezierControlsForKnots(i, i + 1), knot.m_tLut);
        if (knot.m_length == 0) knot.m_length = length;
    }
    // A total that is already set stays, even if knots were measured just now.
    if (m_totalLength != 0) return;
    for (auto& knot : m_knots) m_totalLength += knot.m_length;
}

Bezier::BezierControls LightWeightSpline::GetBezierControlsForKnots(int knot0Index, int knot1Index) const
{
    const LightWeightKnot &from = Knot(knot0Index), &to = Knot(knot1Index);
    Vector3 start = from.Transform.m_location, end = to.Transform.m_location;
    return {start, start + from.TangentNext, end + to.TangentPrev, end};
}

void LightWeightSpline::RecalulatePositions()
{
    const Matrix4& splineToWorld = Owner().LocalToWorld();
    for (LightWeightKnot& knot : m_knots) {
        Matrix4 toWorld = splineToWorld * knot.m_localtransform;
        knot.Transform = {toWorld.Position(), QuaternionExtensions::ExtractRotationFromMatrix(toWorld)};
        // Subtracting the knot's position leaves an offset that keeps turn and scale: (0, 0, 1) at
        // scale 2 becomes 2 long.
        knot.TangentNext = toWorld.MultiplyPoint(knot.m_controlPointNext) - toWorld.Position();
        knot.TangentPrev = toWorld.MultiplyPoint(knot.m_controlPointPrev) - toWorld.Position();
    }
}

} // namespace Krell
