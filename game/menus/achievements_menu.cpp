#include "game/menus/achievements_menu.h"
#include "game/foundation/localised_text.h"
#include "game/platform/social/social_plugin.h"

namespace Krell {

DESCRIBE(AchievementEntry, Component)
{
    READONLY(Title, Title)
    READONLY(Info, Info)
    READONLY(Image, Image)
    READONLY(Unlocked, Unlocked)
    READONLY(IsUnderWay, IsUnderWay)
    READONLY(Share, Share)
}
DESCRIBE(AchievementsMenu, MenuPage)
{
    MEMBERS(m_achievementEntry, m_achievementsPanel, m_countText, m_countLocalisedText, DisplayAchievements)
    READONLY(HasPlatformPage, HasPlatformPage)
}

void AchievementsMenu::DisplayAchievements()
{
    if (auto manager = AchievementsManager::Instance()) manager->ReportAllProgress();
    WQPluginSocial::DisplayAchievements();
}

bool AchievementsMenu::HasPlatformPage() const
{
    return WQPluginSocial::LocalLoggedIn(WQSocialNetworkType::GameCenter);
}

void AchievementsMenu::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    Rebuild();
    m_refreshText = true;
}

void AchievementsMenu::Rebuild()
{
    if (!m_achievementsPanel || !m_achievementEntry) return;
    auto entries = m_achievementsPanel->ChildrenWithTag("Achievement Menu Entry");
    if (entries.empty()) return;
    auto manager = AchievementsManager::Instance();
    int count = manager ? manager->GetNumAchievements() : 0;
    for (int i = 0; i < std::max(count, int(entries.size())); ++i) {
        if (i >= count) {
            entries[size_t(i)]->SetParent(nullptr);
            Destroy(*entries[size_t(i)]);
            continue;
        }
        auto& object =
            i < int(entries.size()) ? *entries[size_t(i)] : Copy(m_achievementEntry, m_achievementsPanel.Get());
        if (auto entry = object.Get<AchievementEntry>()) entry->Setup(manager->GetAchievement(i));
    }
}

void AchievementsMenu::OnFrame()
{
    if (!m_refreshText) return;
    m_refreshText = false;
    auto manager = AchievementsManager::Instance();
    auto label = m_countText.TargetObject();
    auto text = label ? label->Get<QXLocalisedString>() : nullptr;
    if (!manager || !text || !m_countLocalisedText.IsValid()) return;
    text->FormatString(ToText(manager->CalcNumAchievementsUnlocked()), ToText(manager->GetNumAchievements()));
}

} // namespace Krell
