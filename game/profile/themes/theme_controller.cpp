#include "game/profile/themes/theme_controller.h"
#include "engine/app/session.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/content/resources.h"
#include "engine/files/preferences.h"
#include "engine/log/guard.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(ThemeController, Object) { PRIVATE_MEMBERS(Event_EventDefinitionsUpdated) }
DESCRIBE(UIThemeUpdater, Component) { MEMBERS(m_themeType, m_themeImages) }
DESCRIBE(UIThemeToggler, Component) { MEMBERS(m_themeType, m_identifier, m_onTheme, m_toggleTargets) }

// --- the choice that outlives the program ----------------------------------------------------------------------------

static std::string SavedKey(ThemeType type, const char* ending)
{
    return "Krell_" + std::string(OstrelProject::OstrelEnumExtensions::GetString(type)) + ending;
}
static constexpr const char *kId = "_LastUsedThemeId", *kExpiry = "_LastUsedThemeExpiry";

// Empty when there is none any more.
static std::string LastUsedTheme(ThemeType type)
{
    auto id = Preferences::Get(SavedKey(type, kId)).value_or("");
    if (IsBlank(id)) return "";
    auto ticks = Parse<int64_t>(Preferences::Get(SavedKey(type, kExpiry)).value_or(""));
    bool isValid = ticks && *ticks >= 0 && *ticks <= DateTime::Max().Ticks();
    if (!isValid) Log::Error("Theme not set up correctly - it should have an expiry time.");
    if (isValid && QXTime::GetCurrentTime().CurrentTime.Ticks() <= *ticks) return id;
    Preferences::Delete(SavedKey(type, kId));
    return "";
}

// --- the controller --------------------------------------------------------------------------------------------------

static Session<std::unique_ptr<ThemeController>> s_controller([] { return std::make_unique<ThemeController>(); });
ThemeController& ThemeController::Instance() { return **s_controller; }

ThemeController::ThemeController() : m_settings(UIThemeSettings::Instance())
{
    for (auto& settings : m_settings->GetConfiguredThemes()) InitialiseThemeType(settings);
    Resources::ReleaseUnused();
    QXEventDispatch::RegisterInterest("EventDefinitionsUpdated", this);
}
ThemeController::~ThemeController()
{
    for (auto& [type, theme] : m_currentThemes) theme->Unload();
}

void ThemeController::InitialiseThemeType(ThemeTypeSettings& settings)
{
    auto* standard = settings.GetFirstTheme({ThemeTypeSettings::DefaultThemeId});
    if (!standard) {
        Log::Error("Requested theme type is not defined: " + std::string(NameOf(settings.m_themeType)));
        return;
    }
    if (settings.m_useResourceThemes) standard->Load();
    m_currentThemes[settings.m_themeType] = standard;
    auto last = LastUsedTheme(settings.m_themeType);
    auto* theme = last.empty() ? nullptr : settings.GetFirstTheme({last});
    if (!theme || theme == standard) return;
    m_newThemes[settings.m_themeType] = theme;
    Apply(settings);
}

const UITheme* ThemeController::GetCurrentTheme(ThemeType type) const
{
    auto theme = m_currentThemes.find(type);
    return theme == m_currentThemes.end() ? nullptr : theme->second;
}

void ThemeController::Event_EventDefinitionsUpdated()
{
    auto server = ServerDispatchEvents::Instance();
    auto definitions = server ? server->EventDefinitions() : std::vector<EventDefinition>();
    for (auto& settings : m_settings->GetConfiguredThemes()) {
        std::vector<std::string> asked;
        std::map<std::string, DateTime> expiry{{ThemeTypeSettings::DefaultThemeId, DateTime::Max()}};
        for (auto& definition : definitions) {
            auto id = definition.IsValid() && definition.IsOpen() ? definition.GetTheme(settings.m_themeKey) : "";
            if (IsBlank(id)) continue;
            asked.push_back(id);
            auto [entry, isNew] = expiry.try_emplace(id, definition.Expiry());
            if (!isNew) entry->second = std::max(entry->second, definition.Expiry());
        }
        if (auto* theme = settings.GetFirstTheme(asked)) SetNewTheme(settings, *theme, expiry[theme->m_identifier]);
    }
}

void ThemeController::SetNewTheme(ThemeTypeSettings& settings, UITheme& theme, DateTime expiry)
{
    auto type = settings.m_themeType;
    if (theme.Equals(GetCurrentTheme(type))) return;
    Preferences::Set(SavedKey(type, kId), theme.m_identifier);
    Preferences::Set(SavedKey(type, kExpiry), ToText(expiry.Ticks()));
    m_newThemes[type] = &theme;
}

Routine ThemeController::TryApplyThemes()
{
    if (!TutorialView::Current().IsPhaseComplete(TutorialView::Phase::FTUE_Run_With_Second_Character)) co_return;
    for (auto& settings : m_settings->GetConfiguredThemes()) {
        if (!m_newThemes.contains(settings.m_themeType)) continue;
        Apply(settings);
        co_await NextFrame(); // pictures take their time
    }
    Resources::ReleaseUnused();
}

void ThemeController::Apply(ThemeTypeSettings& settings)
{
    auto waiting = m_newThemes.extract(settings.m_themeType);
    if (!waiting) return;
    UITheme& theme = *waiting.mapped();
    if (settings.m_useResourceThemes) theme.Load();
    Guard("who shows a theme", [&] { OnNewTheme.Fire(settings.m_themeType, theme); });
    auto* previous = std::exchange(m_currentThemes[settings.m_themeType], &theme);
    if (settings.m_useResourceThemes && previous && previous != &theme) previous->Unload();
}

// --- widgets ---------------------------------------------------------------------------------------------------------

void UIThemeUpdater::OnEnable()
{
    UpdateFrom(ThemeController::Instance().GetCurrentTheme(m_themeType)); // it may have changed meanwhile
    m_newTheme = ThemeController::Instance().OnNewTheme.Add([this](ThemeType type, const UITheme& theme) {
        if (type == m_themeType) UpdateFrom(&theme);
    });
}
void UIThemeUpdater::UpdateFrom(const UITheme* theme)
{
    if (!theme) return;
    for (auto& image : m_themeImages)
        if (auto picture = image.m_image ? theme->GetImage(image.m_type) : nullptr) image.m_image->picture = picture;
}

void UIThemeToggler::OnEnable()
{
    UpdateFrom(ThemeController::Instance().GetCurrentTheme(m_themeType));
    m_newTheme = ThemeController::Instance().OnNewTheme.Add([this](ThemeType type, const UITheme& theme) {
        if (type == m_themeType) UpdateFrom(&theme);
    });
}
void UIThemeToggler::UpdateFrom(const UITheme* theme)
{
    if (!theme || m_onTheme == TogglerAction::DoNothing) return;
    bool matches = EqualIgnoringCase(theme->m_identifier, m_identifier);
    for (auto& target : m_toggleTargets)
        if (target) target->SetActive(matches == (m_onTheme == TogglerAction::Enable));
}

} // namespace Krell
