#include "game/views/front_end_view.h"

namespace Krell {

static Session<Ref<FrontEndView>> s_current;

FrontEndView& FrontEndView::Current()
{
    struct NoFrontEnd final : FrontEndView {};
    static Session<NoFrontEnd> s_none;
    FrontEndView* current = s_current->Get();
    return current ? *current : *s_none;
}
void FrontEndView::SetCurrent(Ref<FrontEndView> frontEnd) { s_current = frontEnd; }

} // namespace Krell
