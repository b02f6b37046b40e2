#include "game/views/adverts_view.h"

namespace Krell {

static Session<Ref<AdvertsView>> s_current;

AdvertsView& AdvertsView::Current()
{
    static struct NoAdverts final : AdvertsView {
    } s_none;
    AdvertsView* current = s_current->Get();
    return current ? *current : s_none;
}
void AdvertsView::SetCurrent(Ref<AdvertsView> adverts) { s_current = adverts; }

} // namespace Krell
