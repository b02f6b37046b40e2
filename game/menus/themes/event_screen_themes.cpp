#include "game/menus/themes/event_screen_themes.h"
#include "game/ui/parts.h"

namespace Krell {

DESCRIBE(EventThemeController, SingletonComponent)
{
    MEMBERS(m_enableThemePreview, m_overideThemeId, m_eventThemes, m_defaultThemeId)
}
DESCRIBE(EventInfoProgressThemeUpdater, Component)
{
    MEMBERS(m_complete_innerCircle, m_complete_outerCircle, m_complete_numberText, m_inProgress_innerCircle,
            m_inProgress_numberText)
}
DESCRIBE(EventInfoRewardThemeUpdate, Component)
{
    MEMBERS(m_bannerGradient, m_bannerInset, m_bannerProgressAmountText, m_bannerPercentRewardText,
            m_bannerRewardNumberText, m_bannerRewardNameText, m_bannerPercentRewardTextOutline, m_bannerProgressMarker,
            m_bannerInnerCircle, m_bannerCompleteOuterCircle, m_bannerCompleteInnerCircle,
            m_bannerCompleteRewardNumberText, m_bannerCompleteRewardText)
}
DESCRIBE(EventInfoThemeUpdater, Component)
{
    MEMBERS(m_eventRewardsContainer, m_eventProgressArrowContainer, m_eventProgressComplete,
            m_header_specialBackgroundImage, m_header_backgroundGradient, m_header_specialBackgroundGradient,
            m_header_prizeContainer, m_header_specialImage, m_header_titleText, m_header_percentCompleteText,
            m_header_rewardText, m_header_customTemplateContainerObject, m_page_backgroundGradient)
}
DESCRIBE(EventRewardProgressMarker, Component)
{
    MEMBERS(m_rewardIndex)
    PROPERTY(RewardIndex, RewardIndex, SetRewardIndex)
}
DESCRIBE(EventInfoThemeTest, Component) { MEMBERS(m_forceDebugThemeUpdate) }

// --- choice ----------------------------------------------------------------------------------------------------------

const EventStateThemeSetting* EventThemeController::Find(std::string_view state, std::string_view themeId) const
{
    for (auto& theme : m_eventThemes)
        if (theme.m_themeId == themeId)
            for (auto& container : theme.m_themeSettings)
                if (container.m_name == state) return &container.m_visualSettings;
    return nullptr;
}

const EventStateThemeSetting* EventThemeController::GetThemeSettings(std::string_view state,
                                                                     std::string_view themeId) const
{
    auto* own = Find(state, themeId);
    return own ? own : Find(state, m_defaultThemeId);
}

// --- colouring -------------------------------------------------------------------------------------------------------

void EventInfoProgressThemeUpdater::SetContent(const EventStateThemeSetting& s)
{
    Paint(m_complete_numberText, s.m_page_progressMarkerComplete_TextColour);
    Paint(m_complete_innerCircle, s.m_page_progressMarkerComplete_StartColour,
          s.m_page_progressMarkerComplete_EndColour);
    Paint(m_complete_outerCircle, s.m_page_progressMarkerOutline_StartColour, s.m_page_progressMarkerOutline_EndColour);
    Paint(m_inProgress_numberText, s.m_banner_textSecondaryColour);
    Paint(m_inProgress_innerCircle, s.m_page_progressMarker_StartColour, s.m_page_progressMarker_EndColour);
}

void EventInfoRewardThemeUpdate::SetContent(const EventStateThemeSetting& s)
{
    Paint(m_bannerGradient, s.m_banner_startColour, s.m_banner_endColour);
    Paint(m_bannerInset, s.m_banner_insetColour);
    Paint(m_bannerPercentRewardText, s.m_banner_textColour);
    Paint(m_bannerProgressAmountText, s.m_banner_textSecondaryColour);
    if (m_bannerPercentRewardTextOutline) m_bannerPercentRewardTextOutline->SetColour(s.m_banner_textEffectColour);
    Paint(m_bannerRewardNumberText, s.m_banner_textSecondaryColour);
    Paint(m_bannerInnerCircle, s.m_page_progressMarker_StartColour, s.m_page_progressMarker_EndColour);
    Paint(m_bannerProgressMarker, s.m_page_progressMarkerOutline_StartColour, s.m_page_progressMarkerOutline_EndColour);
    Paint(m_bannerRewardNameText, s.m_banner_textTertiaryColour);
    Paint(m_bannerCompleteRewardNumberText, s.m_page_progressMarkerComplete_TextColour);
    Paint(m_bannerCompleteRewardText, s.m_banner_textSecondaryColour);
    Paint(m_bannerCompleteOuterCircle, s.m_page_progressMarkerOutline_StartColour,
          s.m_page_progressMarkerOutline_EndColour);
    Paint(m_bannerCompleteInnerCircle, s.m_page_progressMarkerComplete_StartColour,
          s.m_page_progressMarkerComplete_EndColour);
}

void EventInfoThemeUpdater::ApplyTheme(const EventStateThemeSetting* setting)
{
    if (!setting) return;
    ApplyHeader(*setting);
    auto toChildren = [&]<class T>(const Ref<SceneObject>& container, std::type_identity<T>) {
        if (!container) return;
        for (auto& child : container->Children())
            if (auto updater = child->template Get<T>()) updater->SetContent(*setting);
    };
    toChildren(m_eventProgressArrowContainer, std::type_identity<EventInfoProgressThemeUpdater>());
    auto complete = m_eventProgressComplete ? m_eventProgressComplete->Get<EventInfoProgressThemeUpdater>() : nullptr;
    if (complete) complete->SetContent(*setting);
    toChildren(m_eventRewardsContainer, std::type_identity<EventInfoRewardThemeUpdate>());
    Paint(m_page_backgroundGradient, setting->m_page_background_startColour, setting->m_page_background_endColour);
}

void EventInfoThemeUpdater::ApplyHeader(const EventStateThemeSetting& s)
{
    ApplyBackgroundTemplate(s);
    SafeSetActive(m_header_specialBackgroundImage, s.m_page_backgroundImageActive);
    if (m_header_specialBackgroundImage && s.m_page_backgroundImage)
        m_header_specialBackgroundImage->picture = s.m_page_backgroundImage;
    Paint(m_header_backgroundGradient, s.m_page_header_StartColour, s.m_page_header_EndColour);
    Paint(m_header_specialBackgroundGradient, s.m_page_header_StartColour, s.m_page_header_EndColour);

    bool isSpecial = s.m_page_specialImageActive && s.m_banner_specialImage;
    SafeSetActive(m_header_specialImage, isSpecial);
    SafeSetActive(m_header_prizeContainer, !isSpecial && s.m_page_prizeImageActive);
    if (isSpecial && m_header_specialImage) {
        m_header_specialImage->picture = s.m_banner_specialImage;
        m_header_specialImage->Owner().SetLocalScale({s.m_page_specialImageScale, s.m_page_specialImageScale, 1});
    }
    for (auto* text : {&m_header_titleText, &m_header_percentCompleteText, &m_header_rewardText})
        Paint(*text, s.m_banner_textColour);
}

void EventInfoThemeUpdater::ApplyBackgroundTemplate(const EventStateThemeSetting& s)
{
    auto wanted = s.m_page_backgroundTemplateActive ? s.m_page_backgroundTemplate : nullptr;
    if (m_header_instancedTemplate && m_lastTemplateInstanced == wanted) return;
    Destroy(m_header_instancedTemplate);
    m_header_instancedTemplate = wanted ? &Copy(wanted, m_header_customTemplateContainerObject.Get()) : nullptr;
    m_lastTemplateInstanced = wanted;
}

} // namespace Krell
