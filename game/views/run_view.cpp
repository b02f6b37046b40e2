#include "game/views/run_view.h"

namespace Krell {

static Session<Ref<RunView>> s_runView;

const RunView& RunView::Current()
{
    static const struct NoRun final : RunView {
    } s_none;
    const RunView* current = s_runView->Get();
    return current ? *current : s_none;
}
void RunView::SetCurrent(Ref<RunView> run) { s_runView = run; }

} // namespace Krell
