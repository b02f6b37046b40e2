#include "game/ui/property_binding.h"
#include "game/core/output.h"

namespace Krell {

DESCRIBE(PropertyBinding, Component) { MEMBERS(source, target, direction, update, editMode, UpdateTarget) }

void PropertyBinding::OnStart()
{
    UpdateTarget();
    if (update == UpdateCondition::OnFirstFrame) SetEnabled(false);
}

void PropertyBinding::UpdateTarget()
{
    if (!source.Resolve() || !target.Resolve()) return;
    switch (direction) {
    case Direction::SourceUpdatesTarget: TryUpdate(source, target); return;
    case Direction::TargetUpdatesSource: TryUpdate(target, source); return;
    case Direction::BiDirectional:
        if (source.GetPropertyType() == target.GetPropertyType() && !TryUpdate(source, target))
            TryUpdate(target, source);
        return;
    }
    QXOutput::LogError(Format("Unsupported Direction {0}.", int(direction)), this);
}

bool PropertyBinding::TryUpdate(const PropertyReference& from, const PropertyReference& to)
{
    if (from.StillHolds(m_lastValue)) return false;
    Value value = from.Get();
    if (!m_lastValue.IsNone() && m_lastValue == value) return false;
    m_lastValue = value;
    to.Set(value);
    return true;
}

} // namespace Krell
