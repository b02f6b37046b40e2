// ScenicSegment: a large piece of scenery beside the main track. It covers several segments.
//
// A piece in the pool is there, but can't be seen: switching parts of it on and off is cheaper than making it anew.
#pragma once
#include "game/namespaces.h"

namespace engine {
class ParticleSystem;
} // namespace engine

namespace Krell {

class ScenicSegment : public Component {
    TYPE(ScenicSegment)
public:
    enum class Type { Straight, TurnLeft, TurnRight, Fork, Start };
    static constexpr size_t kTypes = 5;
    static constexpr int NumSegmentsStraightScenicCovers = 4, NumSegmentsForkScenicCovers = 4,
                         NumSegmentsStartScenicCovers = 6;

    int NumSegmentsCovered() const
    {
        return m_type == Type::Start ? NumSegmentsStartScenicCovers : NumSegmentsStraightScenicCovers;
    }
    void ActivateScenic();
    void DeactivateScenic();

    Type m_type = Type::Straight;

    void OnCreate() override;
    void OnStart() override;

private:
    void Show(bool shown);
    std::vector<Ref<Component>> m_visible; // renderers and projectors
    std::vector<Ref<ParticleSystem>> m_particles;
    bool m_isPlaced = false;
};
ENUM(ScenicSegment::Type, Straight, TurnLeft, TurnRight, Fork, Start)

} // namespace Krell
