#include "game/views/flow_view.h"
#include "game/vaz/messages/player_state_messages.h"

namespace Krell {

static Session<Ref<FlowView>> s_flowView;

const FlowView& FlowView::Current()
{
    static const struct NoFlow final : FlowView {
    } s_none;
    const FlowView* current = s_flowView->Get();
    return current ? *current : s_none;
}
bool FlowView::Exists() { return s_flowView->Get(); }
void FlowView::SetCurrent(Ref<FlowView> flow) { s_flowView = flow; }
VJVazTypes::PlayerSnapshot FlowView::GetStartingTeam() const { return {}; }

} // namespace Krell
