// Ring: one of the hundreds of rings and orbs along the track. Plain values, no scene objects: streaks and explosions
// keep them, and Rings::Render draws all of a frame at once.
#pragma once
#include "engine/maths/vector.h"
#include "game/run/presentation/namespaces.h"

namespace Velox::Rings {

struct Ring {
    enum class Type { Gold, Green, Pink, Blue }; // rings; two that only vanish; orbs, which charge the lunge
    static constexpr int TypeLength = 4;

    // As what it counts now: during a lunge orbs are gold.
    Type RingType() const;
    // Takes it when the runner has come close or run past since the last frame, with all that follows for him.
    bool CheckCollection(Vector3 previousPosition, Vector3 currentPosition);
    void Magnetize(float seconds);
    void MoveToRunner(Vector3 runner, float seconds); // the next bit of its way to him

    // --- authored
    Vector3 m_offset; // from the streak's start, in its frame
    Vector3 m_up{0, 1, 0};
    Type m_type = Type::Gold;

    // --- while it lives
    Vector3 m_position; // in the world
    bool Active = true; // nobody has taken it
    bool m_magnetized = false;
    Vector3 m_originalPosition;                   // where the pull began
    float m_timeMoving = 0, m_attractionTime = 1; // seconds since then, and 1 / those that the way takes
};
ENUM(Ring::Type, Gold, Green, Pink, Blue)
RECORD(Ring, m_offset, m_up, m_type)

// How rings lie and look: one asset for the game, by type where there are several values.
class Settings : public AssetObject {
    TYPE(Settings)
public:
    static const Settings& Get(); // the authored one, else these defaults

    float Offset() const { return m_ringYOffset; }
    Vector3 Scale(Ring::Type type) const;
    float AnimationSpeed(Ring::Type type) const;
    float StreakCullDistance() const { return m_streakCullDistance; }

private:
    float m_ringYOffset = 0.4f;          // above its spot, along its up direction
    float m_streakCullDistance = 200;    // from the runner; what is farther away rests
    std::vector<Vector3> m_ringScale;    // (1, 1, 1) beyond the end
    std::vector<float> m_animationSpeed; // pictures a second; 25 beyond the end
};

} // namespace Velox::Rings

namespace Krell {
using Velox::Rings::Ring;
}
