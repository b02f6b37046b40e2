// Themes: pictures by which timed events dress up parts of the game. What there is stands in one file, the asset
// "Assets/UIThemeSettings".
#pragma once
#include "engine/render/picture.h"
#include "game/core/generics.h"
#include "game/platform/analytics/project_enums.h"

namespace Krell {

using OstrelProject::ThemedImageType, OstrelProject::ThemeType;

class UITheme {
public:
    struct UIThemeItem { // a picture that is loaded with its theme, by its path
        std::string m_reference;
        ThemedImageType m_type{};
    };
    struct UIThemeSprite {
        Asset<Picture> m_reference;
        ThemedImageType m_type{};
    };

    Asset<Picture> GetImage(ThemedImageType type) const; // none when the theme leaves that picture alone
    void Load();                                         // themes that name the same path share its picture
    void Unload();
    bool Loaded() const { return m_loaded; }
    bool HasDuplicates() const; // two items for one picture
    bool Equals(const UITheme* other) const { return other && other->m_identifier == m_identifier; }

    std::string m_identifier; // "default" for the one that always fits
    std::vector<UIThemeItem> m_themeItems;
    std::vector<UIThemeSprite> m_themeSprites;

private:
    std::map<ThemedImageType, std::pair<Asset<Picture>, std::string>> m_resourceSprites; // with their paths
    bool m_loaded = false;
};
RECORD(UITheme::UIThemeItem, m_reference, m_type)
RECORD(UITheme::UIThemeSprite, m_reference, m_type)
RECORD(UITheme, m_identifier, m_themeItems, m_themeSprites)

struct ThemeTypeSettings {
    static constexpr const char* DefaultThemeId = "default";
    // The first in the order of the themes, not of the identifiers; else the default one.
    UITheme* GetFirstTheme(const std::vector<std::string>& identifiers);

    ThemeType m_themeType{};
    std::string m_themeKey;           // under which an event names its theme
    bool m_useResourceThemes = false; // pictures are there only while their theme is
    std::vector<UITheme> m_themes;
};
RECORD(ThemeTypeSettings, m_themeType, m_themeKey, m_useResourceThemes, m_themes)

class UIThemeSettings : public AssetObject {
    TYPE(UIThemeSettings)
public:
    static Asset<UIThemeSettings> Instance(); // without themes when there is no file
    std::vector<ThemeTypeSettings>& GetConfiguredThemes() { return m_themeSettings; }
    ThemeTypeSettings* Find(ThemeType type);
    UITheme* GetFirstTheme(ThemeType type, const std::vector<std::string>& identifiers);
    void Validate() const; // logs names that occur twice

    std::vector<ThemeTypeSettings> m_themeSettings;
};

} // namespace Krell
