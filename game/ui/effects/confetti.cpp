/*
 * Works out the place, turn and tone of each bit afresh from m_time and the bit's number, so
 * nothing is stored per bit. OnFrame moves the time on, Note puts it into the print, and BuildMesh
 * draws only between 0 and m_seconds.
 */
#include "game/ui/effects/confetti.h"
#include "game/foundation/game_clock.h"
#include <numbers>

namespace Krell {

DESCRIBE(Confetti, Graphic) { MEMBERS(m_bits, m_speed, m_size, m_seconds, m_delay) }

void Confetti::OnFrame()
{
    if (m_time < m_seconds) m_time += TimeDelta::Independent();
}

// Clamped, so the print stays the same during the delay and after the end, when there is nothing
// to draw.
void Confetti::Note(Fingerprint& print) const { print.Add(std::clamp(m_time, 0.0f, m_seconds)).Add(colour); }

void Confetti::BuildMesh(MeshBuilder& mesh, float)
{
    for (int i = 0; i < m_bits && m_time > 0 && m_time < m_seconds; ++i) AddBit(mesh, i);
}

// From 0 to 1, always the same for one bit: looks are no part of the game's chance.
static float Share(int number, int which)
{
    uint32_t bits = uint32_t(number * 7 + which + 1) * 2654435761u;
    bits ^= bits >> 15;
    return float((bits * 2246822519u) >> 8) / float(1 << 24);
}

void Confetti::AddBit(MeshBuilder& mesh, int number) const
{
    static const Colour32 colours[] = {Colour(1, 0.27f, 0.41f), Colour(1, 0.76f, 0.1f), Colour(0.18f, 0.75f, 1),
                                       Colour(0.44f, 0.84f, 0.24f), Colour(0.62f, 0.42f, 0.95f)};
    float angle = Share(number, 0) * 2 * std::numbers::pi_v<float>,
          speed = m_speed * (0.35f + 0.65f * Share(number, 1));
    // Integral of exp(-3.2t): the way covered nears 1/3.2 of the starting speed, about 281 units
    // at 900. The fall grows with the square of the time and so wins in the end.
    float slowed = (1 - std::exp(-3.2f * m_time)) / 3.2f; // the air holds paper back
    Vector2 middle(std::cos(angle) * speed * slowed,
                   std::sin(angle) * speed * slowed + 260 * slowed - 330 * m_time * m_time);
    float turn = angle + m_time * (4 + 9 * Share(number, 2)), flutter = std::cos(m_time * (7 + 8 * Share(number, 3)));
    Vector2 along = Vector2(std::cos(turn), std::sin(turn)) * m_size * 0.5f;
    Vector2 across = Vector2(-std::sin(turn), std::cos(turn)) * m_size * 0.3f * flutter;
    Colour32 tone = colours[size_t(number) % std::size(colours)];
    // Opaque for the first two thirds of m_seconds, then fading evenly to 0.
    tone.a = uint8_t(255 * std::min(1.0f, 3 * (1 - m_time / m_seconds)));
    auto corner = [&](Vector2 at) { return MeshVertex{{at.x, at.y, 0}, {}, {}, tone}; };
    mesh.Quad(corner(middle - along - across), corner(middle - along + across), corner(middle + along + across),
              corner(middle + along - across));
}

} // namespace Krell
