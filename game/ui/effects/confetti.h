// Confetti: bits of paper that fly from the middle of the object's rectangle and sink, each time it is switched on. For
// pages; in the world the effect "confetti" does the same.
#pragma once
#include "engine/ui/graphic.h"
#include "game/namespaces.h"

namespace Krell {

class Confetti : public Graphic {
    TYPE(Confetti)
public:
    void OnEnable() override { m_time = -m_delay; }
    void OnFrame() override;

protected:
    void Note(Fingerprint& print) const override;
    void BuildMesh(MeshBuilder& mesh, float pixelsPerUnit) override;

private:
    void AddBit(MeshBuilder& mesh, int number) const;
    int m_bits = 40;
    float m_speed = 900, m_size = 22, m_seconds = 1.4f; // units a second, units
    float m_delay = 0;                                  // seconds
    float m_time = 0;
};

} // namespace Krell
