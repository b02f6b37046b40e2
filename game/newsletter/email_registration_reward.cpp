#include "game/newsletter/email_registration_reward.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/newsletter/email_registration_plugin.h"

namespace OstrelProject {

using Krell::KrellEmailRegistrationPlugin, Krell::TextOf;

DESCRIBE(EmailRegistrationRewardDialog, DialogPage) { MEMBERS(m_collect, m_rewardDescription, Action_ClaimReward) }

void EmailRegistrationRewardDialog::Show(const engine::Value& parameters)
{
    using enum Ostrel::Localisation::LanguageStringIdentifier;
    DialogPage::Show(parameters);
    if (m_collect) m_collect->text = TextOf(LABEL_EMAIL_REGISTRATION_REWARD_CONFIRMATION);
    if (m_rewardDescription)
        m_rewardDescription->text =
            TextOf(LABEL_EMAIL_REGISTRATION_REWARD_DESC, KrellEmailRegistrationPlugin::RewardQuantity);
}

void EmailRegistrationRewardDialog::Action_ClaimReward() { KrellEmailRegistrationPlugin::RewardPlayer(); }

} // namespace OstrelProject
