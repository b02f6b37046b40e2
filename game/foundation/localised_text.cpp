/*
 * Puts localised texts on the label beside the component. Both kinds take the label when first
 * enabled and write to it then, or on a later frame if the texts weren't there yet. The single
 * text is written again when its identifier changes; the one picked by chance is drawn once and
 * kept.
 */
#include "game/foundation/localised_text.h"
#include "engine/app/random.h"

namespace Ostrel::Localisation {

DESCRIBE(QXLocalisedString, Component)
{
    MEMBERS(m_stringID)
    PROPERTY(StringID, GetStringID, SetStringID)
}
DESCRIBE(QXLocalisedMultiString, Component) { MEMBERS(m_stringIDs, m_platformExcludes) }

void QXLocalisedString::OnEnable()
{
    if (m_targetLabel) return;
    m_targetLabel = Get<engine::Text>();
    UpdateTarget(State::Start);
}

void QXLocalisedString::UpdateString(LanguageStringIdentifier stringID)
{
    m_stringID = stringID;
    UpdateTarget(State::Start);
}

void QXLocalisedString::UpdateTarget(State currentState)
{
    // m_oldStringID changes only after a text was written, so a change made before the strings
    // exist is still shown later. An unchanged identifier leaves the label alone, which keeps what
    // FormatString wrote.
    if (!m_targetLabel || !QXLanguage::Strings() || (currentState == State::Update && m_stringID == m_oldStringID))
        return;
    auto text = Text();
    m_targetLabel->text = m_format ? m_format(text) : text;
    m_oldStringID = m_stringID;
}

// --- one of several --------------------------------------------------------------------------------------------------

void QXLocalisedMultiString::OnEnable()
{
    if (m_targetLabel) return;
    m_targetLabel = Get<engine::Text>();
    if (m_targetLabel) Update();
}

void QXLocalisedMultiString::Update()
{
    if (!m_targetLabel) return;
    m_targetLabel->text.clear();
    // Returning here leaves m_stringSet false, so OnFrame tries again; once past it, even an empty
    // choice counts as done.
    if (m_stringIDs.empty() || !QXLanguageStrings::IsLoaded()) return;
    auto available = Available();
    if (auto* chosen = Random::Pick(available))
        m_targetLabel->text = QXLanguage::Strings()->GetString(*chosen).value_or("");
    m_stringSet = true;
}

std::vector<LanguageStringIdentifier> QXLocalisedMultiString::Available() const
{
    auto available = m_stringIDs;
    auto filter = std::ranges::find_if(m_platformExcludes, [](auto& excludes) {
        return OstrelProject::Platform::HasPlatformFlag(excludes.m_excludePlatforms);
    });
    if (filter != m_platformExcludes.end())
        std::erase_if(available, [&](auto id) { return std::ranges::count(filter->m_stringIDs, id) > 0; });
    return available;
}

} // namespace Ostrel::Localisation
