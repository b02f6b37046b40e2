#include "game/profile/themes/ui_theme.h"
#include "engine/app/session.h"
#include "game/util/assets.h"
#include <set>

namespace Krell {

DESCRIBE(UIThemeSettings, AssetObject) { MEMBERS(m_themeSettings) }

// --- one theme -------------------------------------------------------------------------------------------------------

namespace {
class SpriteRef : public RefCounter<Asset<Picture>> {
public:
    explicit SpriteRef(std::string path) : m_resourcePath(path.substr(0, path.rfind('.'))) {}

protected:
    void OnFirstAcquire() override { m_reference = Resources::Load<Picture>(m_resourcePath); }
    void OnLastRelease() override { m_reference = nullptr; }

private:
    std::string m_resourcePath;
};
} // namespace

static SpriteRef& ReferenceTo(const std::string& path)
{
    static Session<std::map<std::string, SpriteRef>> s_references;
    return s_references->try_emplace(path, path).first->second;
}

void UITheme::Load()
{
    if (std::exchange(m_loaded, true)) return;
    for (auto& item : m_themeItems) {
        if (m_resourceSprites.contains(item.m_type)) continue;
        m_resourceSprites[item.m_type] = {ReferenceTo(item.m_reference).Acquire(), item.m_reference};
    }
}

void UITheme::Unload()
{
    if (!std::exchange(m_loaded, false)) return;
    for (auto& [type, sprite] : m_resourceSprites) ReferenceTo(sprite.second).Release();
    m_resourceSprites.clear();
}

Asset<Picture> UITheme::GetImage(ThemedImageType type) const
{
    if (auto loaded = m_resourceSprites.find(type); loaded != m_resourceSprites.end()) return loaded->second.first;
    auto sprite = std::ranges::find(m_themeSprites, type, &UIThemeSprite::m_type);
    return sprite == m_themeSprites.end() ? nullptr : sprite->m_reference;
}

bool UITheme::HasDuplicates() const
{
    std::set<ThemedImageType> types;
    return std::ranges::any_of(m_themeItems, [&](auto& item) { return !types.insert(item.m_type).second; });
}

// --- all of them -----------------------------------------------------------------------------------------------------

UITheme* ThemeTypeSettings::GetFirstTheme(const std::vector<std::string>& identifiers)
{
    UITheme* fallback = nullptr;
    for (auto& theme : m_themes) {
        if (std::ranges::find(identifiers, theme.m_identifier) != identifiers.end()) return &theme;
        if (theme.m_identifier == DefaultThemeId) fallback = &theme;
    }
    return fallback;
}

Asset<UIThemeSettings> UIThemeSettings::Instance()
{
    static Session<Asset<UIThemeSettings>> s_settings([] {
        auto settings = Assets::Load<UIThemeSettings>();
        if (!settings) return Asset<UIThemeSettings>(std::make_shared<UIThemeSettings>());
        settings->Validate();
        return settings;
    });
    return *s_settings;
}

ThemeTypeSettings* UIThemeSettings::Find(ThemeType type)
{
    auto found = std::ranges::find(m_themeSettings, type, &ThemeTypeSettings::m_themeType);
    return found == m_themeSettings.end() ? nullptr : &*found;
}

UITheme* UIThemeSettings::GetFirstTheme(ThemeType type, const std::vector<std::string>& identifiers)
{
    auto* settings = Find(type);
    return settings ? settings->GetFirstTheme(identifiers) : nullptr;
}

void UIThemeSettings::Validate() const
{
    for (auto& settings : m_themeSettings) {
        std::set<std::string> seen;
        for (auto& theme : settings.m_themes)
            if (!seen.insert(theme.m_identifier).second)
                Log::Error("UIThemeSettings contains duplicate theme IDs: '" + theme.m_identifier + "'.");
    }
}

} // namespace Krell
