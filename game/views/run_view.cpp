#include "game/views/run_view.h"

namespace Krell {

static Session<Ref<RunView>> s_current;

const RunView& RunView::Current()
{
    static const struct NoRun final : RunView {
    } s_none;
    const RunView* current = s_current->Get();
    return current ? *current : s_none;
}
void RunView::SetCurrent(Ref<RunView> run) { s_current = run; }

} // namespace Krell
