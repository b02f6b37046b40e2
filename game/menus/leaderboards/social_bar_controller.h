// SocialBarController: a strip that shows one of its panels after the other. Panels about signing in are left out for
// those who have done so, may not, or can't.
#pragma once
#include "engine/objects/callback_list.h"
#include "engine/objects/component.h"
#include "game/namespaces.h"

namespace Krell {

class SocialBarController : public Component {
    TYPE(SocialBarController)
public:
    enum class SocialBarLocation { None, ProgressLadder, LeaderBoard };
    struct SocialBarContent {
        std::string m_contentName;
        bool m_includeInCycle = true, m_ageGated = false; // age-gated: it is about signing in
        Ref<SceneObject> m_sceneObject;
        CallbackList m_showContent, m_hideContent;
    };

    void OnEnable() override;
    void OnFrame() override;

private:
    void ShowNext();
    void ShowContent(int index);

    float m_cycleFrequencyInSeconds = 15;
    std::vector<SocialBarContent> m_contentList;
    std::vector<int> m_enabledContent; // of the list, in the cycle
    int m_currentContent = 0;          // of these
    float m_timer = -1;
};
ENUM(SocialBarController::SocialBarLocation, None, ProgressLadder, LeaderBoard)
RECORD(SocialBarController::SocialBarContent, m_contentName, m_includeInCycle, m_ageGated, m_sceneObject, m_showContent,
       m_hideContent)

} // namespace Krell
