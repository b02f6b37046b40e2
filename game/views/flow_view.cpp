#include "game/views/flow_view.h"
#include "game/vaz/messages/player_state_messages.h"

namespace Krell {

static Session<Ref<FlowView>> s_current;

const FlowView& FlowView::Current()
{
    static const struct NoFlow final : FlowView {
    } s_none;
    const FlowView* current = s_current->Get();
    return current ? *current : s_none;
}
void FlowView::SetCurrent(Ref<FlowView> flow) { s_current = flow; }
VJVazTypes::PlayerSnapshot FlowView::GetStartingTeam() const { return {}; }

} // namespace Krell
