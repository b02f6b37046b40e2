#include "game/views/adverts_view.h"

namespace Krell {

static Session<Ref<AdvertsView>> s_advertsView;

AdvertsView& AdvertsView::Current()
{
    static struct NoAdverts final : AdvertsView {
    } s_none;
    AdvertsView* current = s_advertsView->Get();
    return current ? *current : s_none;
}
void AdvertsView::SetCurrent(Ref<AdvertsView> adverts) { s_advertsView = adverts; }

} // namespace Krell
