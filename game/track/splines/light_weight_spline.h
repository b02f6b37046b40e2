// LightWeightSpline: the path of one pooled track piece. Its knots are plain records that keep their pose relative to
// the piece; call RecalulatePositions whenever the piece has been placed or the world has moved, and before any query.
//
// Knots without a length table are measured when the piece is created. To spare its copies the work, measure the
// template once.
#pragma once
#include "game/track/splines/base_spline.h"

namespace Krell {

class LightWeightSpline final : public BaseSpline {
    TYPE(LightWeightSpline)
public:
    struct LightWeightKnot {
        // In the world; written by RecalulatePositions.
        LightweightTransform Transform;
        Vector3 TangentNext, TangentPrev; // from the knot to its control points

        // Authored.
        Matrix4 m_localtransform; // below the spline's object
        KnotTrackType::Type m_type = KnotTrackType::Type::Track;
        float m_length = 0;                                                // of the curve to the next knot
        Vector3 m_controlPointNext{0, 0, 1}, m_controlPointPrev{0, 0, -1}; // in the knot's own space
        std::vector<float> m_tLut;                                         // see Bezier::MeasureCurve

        void Initialise(const Matrix4& localTransform, KnotTrackType::Type knotType, float length,
                        Vector3 controlPointPrev, Vector3 controlPointNext, std::vector<float> lut);
        float GetLUTValue(int index) const { return Bezier::ReadTable(m_tLut, index); }
    };

    void OnCreate() override { MeasureKnots(); }
    void MeasureKnots(); // fills in what is missing of lengths and tables; works on templates, too

    int KnotCount() const override { return int(m_knots.size()); }
    float TotalLength() const override { return m_totalLength; }
    LightweightTransform GetKnotTransform(int index) const override { return Knot(index).Transform; }
    KnotTrackType::Type GetKnotType(int index) const override { return Knot(index).m_type; }
    float GetKnotLength(int knotIndex) const override { return Knot(knotIndex).m_length; }
    Bezier::BezierControls GetBezierControlsForKnots(int knot0Index, int knot1Index) const override;
    void RecalulatePositions() override;

    std::vector<LightWeightKnot> m_knots;
    float m_totalLength = 0;

protected:
    const std::vector<float>& LengthTable(int knotIndex) const override { return Knot(knotIndex).m_tLut; }

private:
    const LightWeightKnot& Knot(int index) const { return m_knots.at(size_t(index)); }
};
RECORD(LightWeightSpline::LightWeightKnot, m_localtransform, m_type, m_length, m_controlPointNext, m_controlPointPrev,
       m_tLut)

} // namespace Krell
