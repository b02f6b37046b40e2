// PropertyBinding: copies a value from one member to another, each time it has changed. See docs/interface.md.
#pragma once
#include "game/ui/property_reference.h"

namespace Krell {

class PropertyBinding : public Component {
    TYPE(PropertyBinding)
public:
    enum class Direction { SourceUpdatesTarget, TargetUpdatesSource, BiDirectional };
    enum class UpdateCondition { OnFirstFrame, OnEachFrame, OnAfterFrame, OnPhysicsStep, OnActivation };

    PropertyReference source, target;
    Direction direction = Direction::SourceUpdatesTarget; // both ways only between members of one type
    // Besides this every binding runs once before it is first seen.
    UpdateCondition update = UpdateCondition::OnEachFrame;
    float interval = 0;   // seconds between two frames that look, for texts that a getter writes anew each time
    bool editMode = true; // for previews of the authoring tools

    void UpdateTarget();
    bool TryUpdate(const PropertyReference& from, const PropertyReference& to); // whether a value was copied

    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnAfterFrame() override { UpdateIf(UpdateCondition::OnAfterFrame); }
    void OnStep() override { UpdateIf(UpdateCondition::OnPhysicsStep); }
    void OnDisable() override { m_lastValue = {}; } // what is shown again is copied again

private:
    void UpdateIf(UpdateCondition condition)
    {
        if (update == condition) UpdateTarget();
    }
    Value m_lastValue;
    float m_wait = 0;
};
ENUM(PropertyBinding::Direction, SourceUpdatesTarget, TargetUpdatesSource, BiDirectional)
ENUM(PropertyBinding::UpdateCondition, OnFirstFrame, OnEachFrame, OnAfterFrame, OnPhysicsStep, OnActivation)

} // namespace Krell
