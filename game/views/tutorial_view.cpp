#include "game/views/tutorial_view.h"

namespace Krell {

static Session<Ref<TutorialView>> s_tutorialView;

TutorialView& TutorialView::Current()
{
    struct NoTutorial final : TutorialView {};
    static Session<NoTutorial> s_none;
    TutorialView* current = s_tutorialView->Get();
    return current ? *current : *s_none;
}
void TutorialView::SetCurrent(Ref<TutorialView> tutorial) { s_tutorialView = tutorial; }

} // namespace Krell
