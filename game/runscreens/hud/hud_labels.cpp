#include "game/runscreens/hud/hud_labels.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/run/power_up_manager.h"

namespace Krell {

DESCRIBE(DistanceRunLabel, SingletonComponent) { MEMBERS(Distance, Deactivate) }
DESCRIBE(ComboScoreLabel, Component) { MEMBERS(Score, Deactivate) }
DESCRIBE(GarnetRingsLabel, Component) { MEMBERS(m_Text, UpdateText) }
DESCRIBE(GenericTextBox, OverlayPage) { MEMBERS(m_textProperty, SetText) }

void ComboScoreLabel::OnEnable()
{
    if (m_text) m_text->text = Score;
}

void GarnetRingsLabel::OnEnable()
{
    if (!m_Text) m_Text = Get<Text>();
    UpdateText();
}

void GarnetRingsLabel::UpdateText()
{
    auto powerUps = PowerUpManager::Instance();
    auto strings = QXLanguage::Strings();
    if (!powerUps || !strings || !m_Text) return;
    m_Text->text = Format(strings->GetString(LanguageStringIdentifier::GARNET_RING_DAILY_GOAL).value_or("{0}/{1}"),
                          powerUps->GRNCollectedToday(), powerUps->GRNMaxPerDay());
}

} // namespace Krell
