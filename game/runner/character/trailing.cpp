/*
 * Swings a hanging piece such as hair by simulating one tip at a fixed distance from its joint.
 * After each frame the speed of the body becomes a smoothed wind, Swing moves the tip in short
 * steps, and the object is turned towards it. Tip and velocity are kept in the body's space.
 */
#include "game/runner/character/trailing.h"
#include "engine/app/time.h"
#include "engine/objects/scene_object.h"
#include "engine/render/frame_picture.h"

namespace Velox::Player {

DESCRIBE(Trailing, Component) { MEMBERS(m_body, m_length, m_stiffness, m_lightness) }

// Read once, as OnAfterFrame overwrites the rotation later.
void Trailing::OnCreate() { m_restRotation = Owner().LocalRotation(); }

float Trailing::Wind(float seconds)
{
    constexpr float kStrongest = 60; // a body that is put elsewhere doesn't make a storm
    Vector3 place = m_body->Position();
    float speed = Distance(place, std::exchange(m_bodyWas, place)) / seconds;
    // Eases by time, not by frames: about 12% of the way in 1/60 s.
    m_wind = Lerp(m_wind, std::min(speed, kStrongest), 1 - std::exp(-8 * seconds));
    return m_wind * m_lightness;
}

void Trailing::Swing(float seconds, float wind, Vector3 joint, Vector3 rest)
{
    constexpr float kDrag = 12, kWeight = 16, kLift = 0.028f; // the last of its length, for each unit of wind
    m_flutter = std::fmod(m_flutter + seconds * (4 + wind * 0.5f), 6.2831853f);
    Vector3 blown(std::sin(m_flutter) * 0.25f, 0.1f + std::sin(m_flutter * 2) * 0.15f, -1);
    Vector3 goal = rest + blown * (wind * kLift * m_length);
    m_velocity += ((goal - m_tip) * m_stiffness - Vector3(0, kWeight, 0)) * seconds;
    m_velocity *= std::exp(-kDrag * seconds);
    Vector3 way = m_tip + m_velocity * seconds - joint;
    Vector3 tip = joint + (way.Length() > 0.001f ? way.Normalised() * m_length : rest - joint);
    // Taken from the way really gone, so that pull along the fixed length doesn't build up.
    m_velocity = (tip - m_tip) * (1 / seconds);
    m_tip = tip;
}

void Trailing::OnAfterFrame()
{
    float seconds = std::min(Time::Delta(), 0.1f);
    if (!m_body || seconds <= 0 || !Drawing::HasPainter()) return; // only there to be seen
    Quaternion toBody = m_body->Rotation().Inverse(), rest = toBody * Owner().Parent()->Rotation() * m_restRotation;
    Vector3 joint = toBody * (Owner().Position() - m_body->Position()), down = rest * Vector3(0, -1, 0);
    if (std::exchange(m_isAtRest, false)) {
        m_tip = joint + down * m_length;
        m_velocity = {};
        m_bodyWas = m_body->Position();
    }
    float wind = Wind(seconds);
    constexpr float kLongestStep = 1 / 60.f;
    // The 0.01 keeps rounding from adding a step: 1/60 s gives one, 0.1 s gives six.
    int steps = int(std::ceil(seconds / kLongestStep - 0.01f));
    for (int i = 0; i < steps; ++i) Swing(seconds / float(steps), wind, joint, joint + down * m_length);
    Owner().SetRotation(m_body->Rotation() * Quaternion::FromTo(down, (m_tip - joint).Normalised()) * rest);
}

} // namespace Velox::Player
