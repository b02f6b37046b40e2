#include "game/ui/property_binding.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/log/guard.h"
#include "game/core/output.h"

namespace Krell {

DESCRIBE(PropertyBinding, Component) { MEMBERS(source, target, direction, update, interval, editMode, UpdateTarget) }

// Those switched on in this frame. It shows them, though their own first frame is the next one.
static Session<std::vector<Ref<PropertyBinding>>> s_newBindings;
static const FramePart s_newBindingsPart(
    Phase::AfterFrame, "new bindings",
    [] {
        for (size_t i = 0; i < s_newBindings->size(); ++i) // one may switch on others
            if (auto binding = (*s_newBindings)[i]; binding && binding->IsActiveAndEnabled())
                Guard("a binding", [&] { binding->UpdateTarget(); });
        s_newBindings->clear();
    },
    1);

void PropertyBinding::OnEnable()
{
    m_wait = 0;
    s_newBindings->push_back(this);
    UpdateIf(UpdateCondition::OnActivation);
}
void PropertyBinding::OnFrame()
{
    if (interval > 0 && (m_wait -= float(Time::UnscaledDelta())) > 0) return;
    m_wait = interval;
    UpdateIf(UpdateCondition::OnEachFrame);
}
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
