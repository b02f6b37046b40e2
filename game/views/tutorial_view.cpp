#include "game/views/tutorial_view.h"

namespace Krell {

static Session<Ref<TutorialView>> s_current;

TutorialView& TutorialView::Current()
{
    struct NoTutorial final : TutorialView {};
    static Session<NoTutorial> s_none;
    TutorialView* current = s_current->Get();
    return current ? *current : *s_none;
}
void TutorialView::SetCurrent(Ref<TutorialView> tutorial) { s_current = tutorial; }

} // namespace Krell
