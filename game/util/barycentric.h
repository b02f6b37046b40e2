// Barycentric: a point as the weights of a triangle's three corners, and anything else blended by those weights.
#pragma once
#include "engine/maths/colour.h"
#include "engine/maths/vector.h"
#include "game/namespaces.h"

namespace Krell {

struct Barycentric {
    float u, v, w; // of the first, second and third corner; of a point they add up to 1

    Barycentric(float aU, float aV, float aW) : u(aU), v(aV), w(aW) {}
    // The corners, then the point. Of colours only red, green and blue count. Not finite when the corners lie in a
    // line.
    Barycentric(Vector2 aV1, Vector2 aV2, Vector2 aV3, Vector2 aP) { Weigh(aV1 - aV3, aV2 - aV3, aP - aV3); }
    Barycentric(Vector3 aV1, Vector3 aV2, Vector3 aV3, Vector3 aP) { Weigh(aV1 - aV3, aV2 - aV3, aP - aV3); }
    Barycentric(Vector4 aV1, Vector4 aV2, Vector4 aV3, Vector4 aP) { Weigh(aV1 - aV3, aV2 - aV3, aP - aV3); }
    Barycentric(Colour aV1, Colour aV2, Colour aV3, Colour aP) : Barycentric(Rgb(aV1), Rgb(aV2), Rgb(aV3), Rgb(aP)) {}

    bool IsInside() const { return IsNormalisedRange(u) && IsNormalisedRange(v) && IsNormalisedRange(w); }
    // Vectors or colours, alpha included.
    template<class T> T Interpolate(T first, T second, T third) const { return first * u + second * v + third * w; }

private:
    static bool IsNormalisedRange(float t) { return -0.0001f < t && t < 1.0001f; } // points on an edge are inside
    static Vector3 Rgb(Colour c) { return {c.r, c.g, c.b}; }
    template<class V> void Weigh(V d1, V d2, V dp) // all from the third corner
    {
        float a = Dot(d2, d2), b = Dot(d1, dp), c = Dot(d2, d1), d = Dot(d2, dp), e = Dot(d1, d1);
        float denominator = a * e - c * c;
        u = (a * b - c * d) / denominator;
        v = (e * d - c * b) / denominator;
        w = 1 - u - v;
    }
};

} // namespace Krell
