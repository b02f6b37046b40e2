// LightWeightRingStreak: a row of rings along a lane, over an obstacle, or below the grapple beam. It belongs to its
// section, because the row may be longer than a segment.
//
// So far the rings lie where the template has them, and nobody collects them.
#pragma once
#include "engine/render/mesh_renderer.h"
#include "game/run/magnetizer.h"
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"

namespace Krell {

struct Ring {
    enum class Type { Gold, Green, Pink, Blue };
    Vector3 m_offset; // from the streak's start
    Vector3 m_up{0, 1, 0};
    Type m_type = Type::Gold;
    Vector3 m_position; // in the world
    bool m_active = true;
};
ENUM(Ring::Type, Gold, Green, Pink, Blue)
RECORD(Ring, m_offset, m_up, m_type)

class LightWeightRingStreak : public Component, public Visitable {
    TYPE(LightWeightRingStreak)
public:
    static Ref<LightWeightRingStreak> Spawn(LightWeightRingStreak& source, const ObjectPlacement& placement);
    static void Despawn(LightWeightRingStreak& streak);
    // Hands new streaks from their segment over to the section.
    static void FixUp(std::vector<Ref<TrackObject>>& objects, TrackSection& section);
    static void UpdateRingPositions(TrackSection& section);
    // Draws near rings to the runner over that time.
    static void MagnetizeRingsAtDistanceFromCharacter(Vector3 /*runner*/, float /*distance*/, float /*seconds*/,
                                                      Magnetizer::MagneticObject)
    {
    }
    // The same in a narrow column along the runner's way.
    static void MagnetizeRingsAheadAndBehindAtDistanceFromCharacter(Magnetizer::MagneticObject, Vector3 /*runner*/,
                                                                    float /*distance*/, float /*seconds*/,
                                                                    Vector3 /*forward*/, float /*width*/)
    {
    }
    void SetRingPositions();
    int GetNumOfActiveRings() const;
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    std::vector<Ring> m_ringPoints;
    Vector3 m_endPointOffset;       // the streak's other end, in its own frame
    Ref<SceneObject> m_ownerSpring; // whose arc the rings follow
    bool m_isGrapnelStreak = false;
    float m_beamStartAngle = 0, m_beamEndAngle = 0; // degrees, from the first to the last ring
};

// Shows the rings of the streak beside it, turning.
class RingDrawing : public Renderer {
    TYPE(RingDrawing)
public:
    void AddTo(FramePicture& frame) override;

private:
    Asset<Mesh> m_ring;
};

} // namespace Krell
