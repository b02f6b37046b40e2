// Cubic Bézier curves: points, lengths, and what else the track asks of a single one.
//
// The parameter t runs from 0 to 1, but not evenly along the curve. MeasureCurve makes the table that does.
#pragma once
#include "engine/maths/vector.h"
#include "game/namespaces.h"
#include <array>

namespace Krell::Bezier {

struct BezierControls {
    Vector3 controlPt0, controlPt1, controlPt2, controlPt3;
};

Vector3 PointAlongBezier(float t, const BezierControls& controls);
Vector3 TangentAlongBezier(float t, const BezierControls& controls); // length 1; zero where the curve stands still
// Both at once. Returns the length that the tangent had.
float PointAndTangentAlongBezier(Vector3& point, Vector3& tangent, float t, const BezierControls& controls);
Vector3 DerivativeAlongBezier(float t, const BezierControls& controls);
Vector3 SecondDerivativeAlongBezier(float t, const BezierControls& controls);

float FindNearestPointOnSpline(Vector3 point, const BezierControls& controls, float epsilon = 0.001f); // its t
// The t at which a plane through the position cuts the curve.
float FindAdjacentPointOnSegment(Vector3 forward, Vector3 position, const BezierControls& controls);

float CalculateLength(const BezierControls& controls);
float CalculateSegmentLengthRecursive(float start, float end, const BezierControls& controls);
float CalculateLengthBruteForce(const BezierControls& controls, int iterations);

inline constexpr int kTableDivisions = 128;
// Entry i is the t at which i/128 of the length lie behind; 129 entries. Returns the length.
float MeasureCurve(const BezierControls& controls, std::vector<float>& table);
// Reads such a table beyond its ends as well: 0 before it and without a table, 1 behind it.
inline float ReadTable(const std::vector<float>& table, int index)
{
    return table.empty() || index < 0 ? 0 : size_t(index) < table.size() ? table[size_t(index)] : 1;
}
// The t at a fraction of the length between 0 and 1.
float EvenParameter(const std::vector<float>& table, float ratio);

void SplitSpline(BezierControls& spline0, BezierControls& spline1, const BezierControls& controls, float ratio);
// One curve through the ends and the joint of two; in between it only comes near them.
BezierControls CombineSplines(const BezierControls& spline0, const BezierControls& spline1);

// A t near the start point where the curve turns round along x or z; 0 when none is found.
float NewtonRaphsonIterationX(float startPoint, const BezierControls& controls);
float NewtonRaphsonIterationZ(float startPoint, const BezierControls& controls);
// Exact in x and z; in y only as far as the turning points of those two and the ends reach.
void CalculateBoundsAxisAligned(Vector3& min, Vector3& max, int numSteps, const BezierControls& controls);
// The corners of a box along the chord of the curve, four below and four above.
void CalculateBounds(std::array<Vector3, 8>& box, int numSteps, const BezierControls& controls);

} // namespace Krell::Bezier
