// Spline: a path authored in the scene. Its knots are components on children of its object and are read where they
// stand, so that it may be moved at any time.
//
// Knots without a length or length table are measured when the spline is created.
#pragma once
#include "game/track/splines/base_spline.h"

namespace Krell {

class Spline;

class Knot : public Component {
    TYPE(Knot)
public:
    static constexpr int numDiv = Bezier::kTableDivisions;

    void OnCreate() override { UpVector = Owner().Up(); }

    Vector3 ControlPointNextWorld() const { return Owner().PointToWorld(m_controlPointNext); }
    Vector3 ControlPointPrevWorld() const { return Owner().PointToWorld(m_controlPointPrev); }
    void SetControlPointNextWorld(Vector3 point) { m_controlPointNext = Owner().PointToLocal(point); }
    void SetControlPointPrevWorld(Vector3 point) { m_controlPointPrev = Owner().PointToLocal(point); }
    void ResetControlPoints();

    Vector3 GetPosition() const { return Owner().Position(); }
    Vector3 GetTangentNext() const { return ControlPointNextWorld() - GetPosition(); }
    Vector3 GetTangentPrev() const { return ControlPointPrevWorld() - GetPosition(); }
    int GetLUTLength() const { return int(m_tLUT.size()); }
    float GetLUTValue(int index) const { return Bezier::ReadTable(m_tLUT, index); }
    Ref<Spline> GetSpline() const; // on the parent of the knot's object

    Vector3 m_controlPointNext{0, 0, 1}, m_controlPointPrev{0, 0, -1}; // in the knot's own space
    float m_length = 0;        // of the curve to the next knot; the last knot's counts into the total
    std::vector<float> m_tLUT; // see Bezier::MeasureCurve
    Vector3 UpVector{0, 1, 0}; // as the knot stood when it was created
};

class Spline : public BaseSpline {
    TYPE(Spline)
public:
    static constexpr int MinSplineId = 0, MaxSplineId = 10;
    static constexpr float LaneToPavementDistance = 2.25f;
    enum class LaneSurfaceTag { Grass };
    LaneSurfaceTag GetLaneSurfaceTag(bool) const { return LaneSurfaceTag::Grass; }

    void OnCreate() override;
    // Fills in missing lengths and tables and the total. For splines whose knots are set by code after creation.
    void MeasureKnots();
    float CalculateTotalLength() const;

    // --- as every spline
    int KnotCount() const override { return int(m_knots.size()); }
    float TotalLength() const override { return m_totalLength; }
    LightweightTransform GetKnotTransform(int index) const override
    {
        return LightweightTransform((*this)[index].Owner());
    }
    KnotTrackType::Type GetKnotType(int index) const override;
    float GetKnotLength(int knotIndex) const override { return (*this)[knotIndex].m_length; }
    Bezier::BezierControls GetBezierControlsForKnots(int knot0Index, int knot1Index) const override;
    void RecalulatePositions() override; // std::logic_error: only pooled splines are placed anew

    // --- its knots
    const std::vector<Ref<Knot>>& Knots() const { return m_knots; }
    Knot& operator[](int index) const { return *m_knots.at(size_t(index)); }
    Ref<Knot> GetHeadKnot() const { return m_knots.empty() ? nullptr : m_knots.front(); }
    bool ContainsKnot(const Knot& knot) const;
    // std::invalid_argument for a knot that is not one of these; none beyond the ends.
    int GetKnotIndex(const Knot& knot) const;
    Ref<Knot> GetKnotBefore(const Knot& knot) const;
    Ref<Knot> GetKnotAfter(const Knot& knot) const;

    // --- points
    Vector3 GetApproximateMidPoint() const; // half-way between the first and the last knot
    // At a part of the whole length, from 0 to 1. Within one curve not quite even.
    Vector3 PointOnSpline(float t) const;
    using BaseSpline::PointAndTangentAlongSpline;
    float PointAndTangentAlongSpline(Vector3& point, Vector3& tangent, int knot, float t, bool reverse) const;

    int RouteNodeIndex = 0; // the route node that the spline belongs to
    int m_UID = 0;
    std::vector<Ref<Knot>> m_knots; // first to last

protected:
    const std::vector<float>& LengthTable(int knotIndex) const override { return (*this)[knotIndex].m_tLUT; }

private:
    float m_totalLength = 0;
};

} // namespace Krell
