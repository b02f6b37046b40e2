// InterstitialTriggerManager: lets one rule at a time tell of a timed event: that of the most important one which has
// begun and whose rule is due.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/menus/prompts/interstitial_trigger_controller.h"

namespace Krell {

class InterstitialTriggerManager : public SceneSingleton<InterstitialTriggerManager> {
    TYPE(InterstitialTriggerManager)
public:
    void RegisterDialogTriggers(Ref<InterstitialTriggerController> trigger);
    void CheckDialogTriggers();
    Ref<InterstitialTriggerController> GetInterstitialTriggerControllerFromId(std::string_view contentId) const;

    void OnCreate() override;

private:
    void Event_EventDataUpdated(const Value& response);
    void Event_EventDefinitionsUpdated() { CheckDialogTriggers(); }
    void Event_EventDataUpToDate() { CheckDialogTriggers(); }
    void Event_MenuSystemPageOpened(const Value& page);
    std::vector<Ref<InterstitialTriggerController>> m_interstitialTriggers;
};

} // namespace Krell
