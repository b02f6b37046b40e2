#include "game/menus/leaderboards/social_bar_controller.h"
#include "engine/app/time.h"
#include "game/platform/social/social_plugin.h"

namespace Krell {

DESCRIBE(SocialBarController, Component) { MEMBERS(m_cycleFrequencyInSeconds, m_contentList) }

void SocialBarController::OnEnable()
{
    m_enabledContent.clear();
    for (int i = 0; i < int(m_contentList.size()); ++i)
        if (m_contentList[size_t(i)].m_includeInCycle) m_enabledContent.push_back(i);
    ShowNext();
}

void SocialBarController::OnFrame()
{
    if (m_enabledContent.size() < 2) return;
    if (m_timer < 0) {
        m_timer = m_cycleFrequencyInSeconds;
        ShowNext();
    } else
        m_timer -= Time::Delta();
}

void SocialBarController::ShowNext()
{
    if (!WQPluginSocial::OffersSignIn())
        std::erase_if(m_enabledContent, [this](int i) { return m_contentList[size_t(i)].m_ageGated; });
    if (m_enabledContent.empty()) return;
    if (++m_currentContent >= int(m_enabledContent.size())) m_currentContent = 0;
    ShowContent(m_enabledContent[size_t(m_currentContent)]);
}

void SocialBarController::ShowContent(int index)
{
    for (int i = 0; i < int(m_contentList.size()); ++i) {
        auto& content = m_contentList[size_t(i)];
        if (i == index)
            content.m_showContent.Fire();
        else if (content.m_sceneObject && content.m_sceneObject->IsActive())
            content.m_hideContent.Fire();
    }
}

} // namespace Krell
