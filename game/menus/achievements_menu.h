// AchievementsMenu: the page that lists the achievements. Its scene has at least one entry, tagged "Achievement Menu
// Entry".
#pragma once
#include "game/profile/progression/achievement.h"
#include "game/ui/gui_group.h"
#include "game/ui/property_reference.h"

namespace Krell {

class AchievementEntry : public Component {
    TYPE(AchievementEntry)
public:
    void Setup(Ref<Achievement> achievement) { m_theAchievement = achievement; }

    std::string Title() const { return m_theAchievement ? m_theAchievement->Title() : "Title Text"; }
    std::string Info() const { return m_theAchievement ? m_theAchievement->Info() : "Info Text"; }
    Asset<Picture> Image() const { return m_theAchievement ? m_theAchievement->Image() : nullptr; }
    bool Unlocked() const { return m_theAchievement && m_theAchievement->Unlocked(); }
    bool IsUnderWay() const { return !Unlocked() && Share() > 0; }
    float Share() const { return m_theAchievement ? m_theAchievement->Progress() / 100 : 0; } // of the way to it

private:
    Ref<Achievement> m_theAchievement;
};

class AchievementsMenu : public MenuPage {
    TYPE(AchievementsMenu)
public:
    void DisplayAchievements(); // those of the platform's own service
    bool HasPlatformPage() const;

    void Show(const Value& parameters = {}) override;
    void OnFrame() override;

private:
    void Rebuild();
    Asset<Template> m_achievementEntry;
    Ref<SceneObject> m_achievementsPanel;
    PropertyReference m_countText, m_countLocalisedText;
    bool m_refreshText = false;
};

} // namespace Krell
