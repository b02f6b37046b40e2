// FrontEnd: answers what a run asks of the screens around it. So far it has no adverts to show.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/views/front_end_view.h"

namespace Krell {

class FrontEnd : public SceneSingleton<FrontEnd>, public FrontEndView {
    TYPE(FrontEnd)
public:
    void AskToReconnect(std::function<void()> tryAgain) override;
    void OnCreate() override;
};

} // namespace Krell
