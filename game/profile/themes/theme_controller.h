// ThemeController: which theme of each kind is current. Events ask for themes; a change waits for a safe moment, so that
// no screen changes its skin while somebody looks at it. The choice is remembered until its event has ended.
#pragma once
#include "engine/base/signal.h"
#include "engine/ui/image.h"
#include "game/profile/themes/ui_theme.h"

namespace Krell {

class ThemeController final : public Object {
    TYPE(ThemeController)
public:
    static ThemeController& Instance(); // made on first use
    ThemeController();
    ~ThemeController();

    const UITheme* GetCurrentTheme(ThemeType type) const; // none for a kind without settings
    Routine TryApplyThemes();                             // what waits becomes current, unless the first tutorial still runs
    Signal<ThemeType, const UITheme&> OnNewTheme;

private:
    void InitialiseThemeType(ThemeTypeSettings& settings);
    void SetNewTheme(ThemeTypeSettings& settings, UITheme& theme, DateTime expiry);
    void Apply(ThemeTypeSettings& settings);
    void Event_EventDefinitionsUpdated();

    Asset<UIThemeSettings> m_settings;
    std::map<ThemeType, UITheme*> m_currentThemes, m_newThemes; // of the settings
};

// Shows the pictures of the current theme.
class UIThemeUpdater : public Component {
    TYPE(UIThemeUpdater)
public:
    struct UIThemeImage {
        Ref<Image> m_image;
        ThemedImageType m_type{};
    };
    void OnEnable() override;
    void OnDisable() override { m_newTheme.Cut(); }

private:
    void UpdateFrom(const UITheme* theme);
    ThemeType m_themeType{};
    std::vector<UIThemeImage> m_themeImages;
    Connection m_newTheme;
};
RECORD(UIThemeUpdater::UIThemeImage, m_image, m_type)

// Shows objects for one theme only, or for all others.
class UIThemeToggler : public Component {
    TYPE(UIThemeToggler)
public:
    enum class TogglerAction { DoNothing, Enable, Disable };
    void OnEnable() override;
    void OnDisable() override { m_newTheme.Cut(); }

private:
    void UpdateFrom(const UITheme* theme);
    ThemeType m_themeType{};
    std::string m_identifier; // in any letter case
    TogglerAction m_onTheme = TogglerAction::DoNothing;
    std::vector<Ref<SceneObject>> m_toggleTargets;
    Connection m_newTheme;
};
ENUM(UIThemeToggler::TogglerAction, DoNothing, Enable, Disable)

} // namespace Krell
