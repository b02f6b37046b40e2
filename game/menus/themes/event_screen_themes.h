// How the screens of timed events look: colours and pictures for each event that has a theme of its own, and for each
// state that a screen shows. What an event's theme leaves out comes from the theme "default".
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/scene_singleton.h"
#include "game/ui/effects/mesh_effects.h"

namespace Krell {

struct EventStateThemeSetting {
    bool m_banner_prizeImageActive = true;
    bool m_banner_typeImageActive = true;
    bool m_banner_specialImageActive = true;
    Asset<Picture> m_banner_specialImage;
    Colour m_banner_background_StartColour{0, 0, 0, 1};
    Colour m_banner_background_EndColour{0, 0, 0, 1};
    Colour m_banner_typeColour{1, 1, 1, 1};
    Colour m_banner_startColour{0, 0, 1, 1};
    Colour m_banner_endColour{0, 0, 1, 1};
    Colour m_banner_insetColour{0, 1, 1, 1};
    Colour m_banner_textColour{1, 1, 1, 1};
    Colour m_banner_textEffectColour{0, 0, 0, 1};
    Colour m_banner_textSecondaryColour{1, 1, 1, 1};
    Colour m_banner_textTertiaryColour{0, 1, 0, 1};
    bool m_page_prizeImageActive = true;
    bool m_page_specialImageActive = true;
    bool m_page_backgroundImageActive = true;
    bool m_page_backgroundTemplateActive = true;
    Asset<Template> m_page_backgroundTemplate;
    Asset<Picture> m_page_backgroundImage;
    float m_page_specialImageScale = 1;
    Colour m_page_background_startColour{0, 0, 1, 1};
    Colour m_page_background_endColour{0, 0, 1, 1};
    Colour m_page_header_StartColour{0, 0, 1, 1};
    Colour m_page_header_EndColour{0, 0, 1, 1};
    Colour m_page_progressMarkerComplete_TextColour{0, 0, 1, 1};
    Colour m_page_progressMarker_StartColour{0, 0, 1, 1};
    Colour m_page_progressMarker_EndColour{0, 0, 1, 1};
    Colour m_page_progressMarkerComplete_StartColour{0, 0, 1, 1};
    Colour m_page_progressMarkerComplete_EndColour{0, 0, 1, 1};
    Colour m_page_progressMarkerOutline_StartColour{0, 0, 1, 1};
    Colour m_page_progressMarkerOutline_EndColour{0, 0, 1, 1};
};
RECORD(EventStateThemeSetting, m_banner_prizeImageActive, m_banner_typeImageActive, m_banner_specialImageActive,
       m_banner_specialImage, m_banner_background_StartColour, m_banner_background_EndColour, m_banner_typeColour,
       m_banner_startColour, m_banner_endColour, m_banner_insetColour, m_banner_textColour, m_banner_textEffectColour,
       m_banner_textSecondaryColour, m_banner_textTertiaryColour, m_page_prizeImageActive, m_page_specialImageActive,
       m_page_backgroundImageActive, m_page_backgroundTemplateActive, m_page_backgroundTemplate,
       m_page_backgroundImage, m_page_specialImageScale, m_page_background_startColour, m_page_background_endColour,
       m_page_header_StartColour, m_page_header_EndColour, m_page_progressMarkerComplete_TextColour,
       m_page_progressMarker_StartColour, m_page_progressMarker_EndColour, m_page_progressMarkerComplete_StartColour,
       m_page_progressMarkerComplete_EndColour, m_page_progressMarkerOutline_StartColour,
       m_page_progressMarkerOutline_EndColour)

struct EventThemeContainer {
    std::string m_name = "EventTheme"; // the state
    EventStateThemeSetting m_visualSettings;
};
RECORD(EventThemeContainer, m_name, m_visualSettings)

struct EventTheme {
    std::string m_name = "EventTheme", m_themeId = "default";
    std::vector<EventThemeContainer> m_themeSettings;
};
RECORD(EventTheme, m_name, m_themeId, m_themeSettings)

class EventThemeController : public SceneSingleton<EventThemeController> {
    TYPE(EventThemeController)
public:
    static constexpr const char* m_eventInfoMenuStateId = "info"; // what the event information page asks for

    // None when neither the theme nor the default one has the state.
    const EventStateThemeSetting* GetThemeSettings(std::string_view state, std::string_view themeId) const;

private:
    const EventStateThemeSetting* Find(std::string_view state, std::string_view themeId) const;
    bool m_enableThemePreview = false;    // these two are for the authoring tools
    std::string m_overideThemeId = "ossik";
    std::vector<EventTheme> m_eventThemes;
    std::string m_defaultThemeId = "default";
};

// --- what takes the colours. Parts may be missing ----------------------------------------------------------------------

class EventInfoProgressThemeUpdater : public Component { // on a progress marker
    TYPE(EventInfoProgressThemeUpdater)
public:
    void SetContent(const EventStateThemeSetting& setting);

private:
    Ref<Gradient> m_complete_innerCircle, m_complete_outerCircle, m_inProgress_innerCircle;
    Ref<Text> m_complete_numberText, m_inProgress_numberText;
};

class EventInfoRewardThemeUpdate : public Component { // on a reward row
    TYPE(EventInfoRewardThemeUpdate)
public:
    void SetContent(const EventStateThemeSetting& setting);

private:
    Ref<Gradient> m_bannerGradient, m_bannerProgressMarker, m_bannerInnerCircle, m_bannerCompleteOuterCircle,
        m_bannerCompleteInnerCircle;
    Ref<Image> m_bannerInset;
    Ref<Text> m_bannerProgressAmountText, m_bannerPercentRewardText, m_bannerRewardNumberText, m_bannerRewardNameText,
        m_bannerCompleteRewardNumberText, m_bannerCompleteRewardText;
    Ref<Shadow> m_bannerPercentRewardTextOutline;
};

class EventInfoThemeUpdater : public Component { // on the event information page
    TYPE(EventInfoThemeUpdater)
public:
    void ApplyTheme(const EventStateThemeSetting* setting); // nothing for none

private:
    void ApplyHeader(const EventStateThemeSetting& setting);
    void ApplyBackgroundTemplate(const EventStateThemeSetting& setting);

    Ref<SceneObject> m_eventRewardsContainer, m_eventProgressArrowContainer, m_eventProgressComplete;
    Ref<Image> m_header_specialBackgroundImage, m_header_specialImage;
    Ref<Gradient> m_header_backgroundGradient, m_header_specialBackgroundGradient, m_page_backgroundGradient;
    Ref<SceneObject> m_header_prizeContainer, m_header_customTemplateContainerObject;
    Ref<Text> m_header_titleText, m_header_percentCompleteText, m_header_rewardText;
    Ref<SceneObject> m_header_instancedTemplate;
    Asset<Template> m_lastTemplateInstanced; // which that is a copy of
};

// Which reward a marker on the progress bar stands for.
class EventRewardProgressMarker : public Component {
    TYPE(EventRewardProgressMarker)
public:
    int RewardIndex() const { return m_rewardIndex; }
    void SetRewardIndex(int index) { m_rewardIndex = index; }

private:
    int m_rewardIndex = 0;
};

class EventInfoThemeTest : public Component { // for the authoring tools
    TYPE(EventInfoThemeTest)
    bool m_forceDebugThemeUpdate = false;
};

} // namespace Krell
