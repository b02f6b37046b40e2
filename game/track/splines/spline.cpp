/*
 * Answers questions about a path from knots that are scene components, found through m_knots.
 * Positions and control points are read from the objects at each call, while lengths and tables
 * are stored by MeasureKnots and do not follow later changes. PointOnSpline relies on those stored
 * lengths and on the total, so MeasureKnots has to run before it.
 */
#include "game/track/splines/spline.h"

namespace Krell {

DESCRIBE(Knot, Component) { MEMBERS(m_controlPointNext, m_controlPointPrev, m_length, m_tLUT) }
DESCRIBE(Spline, BaseSpline) { MEMBERS(RouteNodeIndex, m_UID, m_knots) }

void Knot::ResetControlPoints()
{
    m_controlPointNext = {0, 0, 1};
    m_controlPointPrev = {0, 0, -1};
}

Ref<Spline> Knot::GetSpline() const
{
    auto parent = Owner().Parent();
    // Only the direct parent is asked, so a knot deeper down belongs to no spline.
    return parent ? parent->Get<Spline>() : nullptr;
}

void Spline::OnCreate() { MeasureKnots(); }

void Spline::MeasureKnots()
{
    for (int i = 0; i + 1 < KnotCount(); ++i) {
        Knot& knot = (*this)[i];
        // A table marks the knot as measured. After its curve has changed shape, clear the table
        // and set the length to 0 before measuring again; otherwise the old values stay.
        if (!knot.m_tLUT.empty()) continue;
        float length = Bezier::MeasureCurve(GetBezierControlsForKnots(i, i + 1), knot.m_tLUT);
        if (knot.m_length == 0) knot.m_length = length;
    }
    // Summed anew each time, so lengths changed by code reach the total through another call.
    m_totalLength = CalculateTotalLength();
}

float Spline::CalculateTotalLength() const
{
    float length = 0;
    for (auto& knot : m_knots) length += knot->m_length;
    return length;
}

KnotTrackType::Type Spline::GetKnotType(int index) const
{
    auto type = (*this)[index].Get<KnotTrackType>();
    // A knot without the component counts as track; only gaps need one.
    return type ? type->m_type : KnotTrackType::Type::Track;
}

Bezier::BezierControls Spline::GetBezierControlsForKnots(int knot0Index, int knot1Index) const
{
    Knot &from = (*this)[knot0Index], &to = (*this)[knot1Index];
    return {from.GetPosition(), from.ControlPointNextWorld(), to.ControlPointPrevWorld(), to.GetPosition()};
}

void Spline::RecalulatePositions()
{
    throw std::logic_error("The spline " + Owner().Path() + " stands in a scene and reads its knots where they are. " +
                           "Only the splines of pooled pieces are placed anew.");
}

// --- knots -----------------------------------------------------------------------------------------------------------

bool Spline::ContainsKnot(const Knot& knot) const
{
    // Both must hold: a knot can be a child of this spline's object without being listed in
    // m_knots.
    return knot.GetSpline() == this && std::ranges::find(m_knots, &knot, &Ref<Knot>::Get) != m_knots.end();
}

int Spline::GetKnotIndex(const Knot& knot) const
{
    const std::string &own = Owner().Name(), &name = knot.Owner().Name();
    if (m_knots.empty()) throw std::invalid_argument("No knots to search in " + own);
    if (auto spline = knot.GetSpline(); spline != this)
        throw std::invalid_argument("knot " + name + " is part of spline " +
                                    (spline ? spline->Owner().Name() : "none") + ", not us, " + own);
    // Compares addresses, so the very same component is looked for and not one with equal values.
    auto found = std::ranges::find(m_knots, &knot, &Ref<Knot>::Get);
    if (found == m_knots.end()) throw std::invalid_argument("Couldn't find position of knot " + name);
    return int(found - m_knots.begin());
}
Ref<Knot> Spline::GetKnotBefore(const Knot& knot) const
{
    int index = GetKnotIndex(knot);
    return index > 0 ? m_knots[size_t(index - 1)] : nullptr;
}
Ref<Knot> Spline::GetKnotAfter(const Knot& knot) const
{
    int index = GetKnotIndex(knot);
    return index + 1 < KnotCount() ? m_knots[size_t(index + 1)] : nullptr;
}

// --- points ----------------------------------------------------------------------------------------------------------

Vector3 Spline::GetApproximateMidPoint() const
{
    return (GetKnotTransform(0).m_location + GetTailKnot().m_location) / 2;
}

Vector3 Spline::PointOnSpline(float t) const
{
    if (t >= 1) return GetTailKnot().m_location;
    // With curves of 10 and 30 and t = 0.5, 20 is wanted. The first curve ends at 10, so the point
    // lies 10 into the second, a third of its length.
    float wanted = m_totalLength * t, behind = 0;
    for (int i = 0; t > 0 && i < KnotCount(); ++i) {
        float length = GetKnotLength(i);
        if (wanted <= behind + length) {
            Vector3 point, tangent;
            PointAndTangentAlongSpline(point, tangent, i, LengthRatio(wanted - behind, length));
            return point;
        }
        behind += length;
    }
    return GetKnotTransform(0).m_location;
}

float Spline::PointAndTangentAlongSpline(Vector3& point, Vector3& tangent, int knot, float t, bool reverse) const
{
    float length = PointAndTangentAlongSpline(point, tangent, knot, t);
    // Only the direction is turned. The point stays, and t still counts from the given knot, not
    // from the far end.
    if (reverse) tangent = -tangent;
    return length;
}

} // namespace Krell
