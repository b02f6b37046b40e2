// EmailRegistrationRewardDialog: thanks for signing up to the newsletter.
#pragma once
#include "engine/ui/text.h"
#include "game/ui/gui_group.h"

namespace OstrelProject {

class EmailRegistrationRewardDialog : public Krell::DialogPage {
    TYPE(EmailRegistrationRewardDialog)
public:
    void Show(const engine::Value& parameters = {}) override;
    void Action_ClaimReward();

private:
    engine::Ref<engine::Text> m_collect, m_rewardDescription;
};

} // namespace OstrelProject
