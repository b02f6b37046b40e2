// LightweightTransform: a placement in the world as a plain value, to compute and blend without touching scene objects.
#pragma once
#include "game/namespaces.h"

namespace Krell {

struct LightweightTransform {
    Vector3 m_location;
    Quaternion m_orientation{0, 0, 0, 0}; // all zero, as an unset placement is; it turns nothing

    LightweightTransform() = default;
    explicit LightweightTransform(const SceneObject& object)
        : m_location(object.Position()), m_orientation(object.Rotation())
    {}
    LightweightTransform(Vector3 pos, Quaternion rot) : m_location(pos), m_orientation(rot) {}

    Vector3 Forwards() const { return m_orientation * Vector3(0, 0, 1); }
    Vector3 Right() const { return m_orientation * Vector3(1, 0, 0); }
    Vector3 Up() const { return m_orientation * Vector3(0, 1, 0); }

    static LightweightTransform Lerp(const LightweightTransform& from, const LightweightTransform& to, float factor)
    {
        return {engine::Lerp(from.m_location, to.m_location, factor),
                engine::Lerp(from.m_orientation, to.m_orientation, factor)};
    }
    // One step of at most so many units and degrees. A negative step moves away from the target; a rotation of 0 or
    // less keeps the orientation unless it snaps.
    void SmoothTowards(const LightweightTransform& target, float maxPositionBlend, float maxRotation, bool snapRotation)
    {
        m_location = MoveTowards(m_location, target.m_location, maxPositionBlend);
        if (snapRotation)
            m_orientation = target.m_orientation;
        else if (maxRotation > 0)
            m_orientation = RotateTowards(m_orientation, target.m_orientation, maxRotation);
    }
    void ApplyTo(SceneObject& t) const { t.SetPositionAndRotation(m_location, m_orientation); }

    bool operator==(const LightweightTransform&) const = default;
};

} // namespace Krell
